/*
 * Checks how a Chronicle merges lists that arrive late with news told meanwhile. Ask marks a point
 * in time, Tell applies a change and keeps it for open questions, and Answer applies the list,
 * then repeats what came after its question.
 */
#include <gtest/gtest.h>
#include <map>
#include <vector>

#include "foundation/Chronicle.h"

namespace Foundation {

namespace {

// Amounts by name, as a store would keep them.
struct Chronicles : testing::Test {
    using Amounts = std::map<std::string, int>;

    void Tell(const std::string& name, int amount) {
        // Captured by value, because the change may run again long after Tell has returned.
        news.Tell([=, this] {
            if (amount) {
                held[name] = amount;
            } else {
                held.erase(name);
            }
        });
    }
    void Answer(const Chronicle::Question& question, const Amounts& list) {
        news.Answer(question, [=, this] { held = list; });
    }

    Amounts held;
    Chronicle news;
};

TEST_F(Chronicles, WhatIsToldWhileAListIsOnItsWayHoldsOverIt) {
    Tell("old", 1);
    const auto question = news.Ask();
    Tell("risen", 2);
    Tell("used up", 0);
    Tell("new", 1);
    Tell("new", 3);
    // "old" was told before the question, so the list, which lacks it, removes it. The later news
    // is repeated over the list: "risen" goes back to 2 and "used up" disappears.
    Answer(question, {{"risen", 1}, {"used up", 1}, {"same", 1}});
    EXPECT_EQ(held, (Amounts{{"risen", 2}, {"same", 1}, {"new", 3}}));
}

TEST_F(Chronicles, OfTwoListsTheOneThatWasAskedForLaterHolds) {
    for (const bool isInOrder : {true, false}) {
        const auto first = news.Ask();
        Tell("a", 1);
        const auto second = news.Ask();
        Tell("b", 2);
        const auto answerFirst = [&] { Answer(first, {}); };
        if (isInOrder) answerFirst();
        // By now the servers count more, and have not told it yet.
        Answer(second, {{"a", 5}});
        if (!isInOrder) answerFirst();
        EXPECT_EQ(held, (Amounts{{"a", 5}, {"b", 2}})) << isInOrder;
    }
}

TEST_F(Chronicles, AnswersThatComeInTheOppositeOrderDoNotGrow) {
    std::vector<Chronicle::Question> questions;
    for (int i = 0; i < 16; ++i) questions.push_back(news.Ask());
    int done = 0;
    for (; !questions.empty(); questions.pop_back()) news.Answer(questions.back(), [&] { ++done; });
    // The first answer runs alone, the next repeats one newer, the last fifteen: 1 + 2 + ... + 16
    // = 136.
    EXPECT_EQ(done, 16 * 17 / 2) << "each once more after every older one";
}

TEST_F(Chronicles, AQuestionThatIsGivenUpKeepsNothing) {
    const auto kept = std::make_shared<int>();
    auto question = news.Ask();
    news.Tell([kept] {});
    EXPECT_EQ(kept.use_count(), 2);
    for (int i = 0; i < 100'000; ++i) news.Tell([] {});
    question.reset();
    EXPECT_EQ(kept.use_count(), 1);
}

}

}
