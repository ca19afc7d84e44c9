#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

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
    using Kept = std::shared_ptr<const std::function<void()>>;
    struct Asked {
        int64_t Number;
        std::vector<Kept> Since{};
    };

  public:
    // Done at once, and perhaps again later: it sets what is so, adds up nothing and tells nobody.
    using Change = std::function<void()>;
    // Held by the answerer. One that is let go is never answered.
    using Question = std::shared_ptr<Asked>;

    void Tell(const Change& change) { Do(std::make_shared<Change>(change), INT64_MAX); }

    Question Ask() {
        const auto question = std::make_shared<Asked>(Asked{++_count});
        _open.push_back(question);
        return question;
    }
    void Answer(const Question& question, const Change& list) {
        Do(std::make_shared<Change>(list), question->Number);
        for (const Kept& change : std::exchange(question->Since, {})) Do(change, question->Number);
    }

  private:
    // It is newer than what was asked before this number.
    void Do(const Kept& change, int64_t number) {
        std::erase_if(_open, [](const auto& open) { return open.expired(); });
        for (const auto& open : _open) {
            const Question question = open.lock();
            if (question->Number >= number) continue;
            // Kept twice, it would be kept four times after the next answer.
            std::erase(question->Since, change);
            question->Since.push_back(change);
        }
        (*change)();
    }

    std::vector<std::weak_ptr<Asked>> _open;
    int64_t _count = 0;
};

}
