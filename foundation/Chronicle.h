#pragma once

#include <functional>
#include <memory>
#include <utility>

namespace Foundation {

// Keeps a store in the order in which its servers knew things. They tell of changes over one line and answer
// questions for whole lists over another, so that a list may be older than what was told since its question:
// that is done once more on top of it.
//
//     _news.Tell([=, this] { _amounts[ticket.Id] = ticket.Amount; });
//
//     _server.RequestTickets([=, this, asked = _news.Ask()](const Amounts& all) {
//         _news.Answer(asked, [=, this] { _amounts = all; });
//     });
class Chronicle {
    // Each holds the next, so that only what is newer than an open question is kept.
    struct Entry {
        std::function<void()> Do{};
        std::shared_ptr<Entry> Next{};

        // A long row would overflow the stack if each ended the next.
        ~Entry() {
            while (Next.use_count() == 1) Next = std::exchange(Next->Next, nullptr);
        }
    };

  public:
    // Done at once, and perhaps again later: it sets what is so, adds up nothing and tells nobody.
    using Change = std::function<void()>;
    // Held by the answerer. One that is let go is never answered.
    using Question = std::shared_ptr<Entry>;

    void Tell(const Change& change) { Answer(Ask(), change); }

    Question Ask() { return std::exchange(_next, _next->Next = std::make_shared<Entry>()); }
    void Answer(const Question& question, const Change& list) {
        question->Do = list;
        for (const Entry* entry = question.get(); entry; entry = entry->Next.get())
            if (entry->Do) entry->Do();
    }

  private:
    // Still empty.
    std::shared_ptr<Entry> _next = std::make_shared<Entry>();
};

}
