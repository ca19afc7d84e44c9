/*
 * Files questions under their function ids, finds the one a message asks for and sends its answer.
 * Actions handed to AfterAnswer meanwhile wait until that answer is sent.
 */
#include "server/Family.h"

#include <utility>
#include <vector>

#include "platform/core/Error.h"
#include "server/Player.h"

namespace Server {

namespace {

std::vector<std::function<void()>>* s_afterAnswer = nullptr;

}

void AfterAnswer(std::function<void()> action) {
    if (s_afterAnswer) {
        s_afterAnswer->push_back(std::move(action));
    } else {
        action();
    }
}

Question::Question(Family& family, std::string_view name, std::string_view there, std::string_view back)
    : Name(family.Word + "." + std::string(name)),
      _familyId(family.Id),
      _backId(Network::FunctionId(name, back)) {
    // The family keeps the bare address, so a question must stay where it was built.
    family._questions.emplace(Network::FunctionId(name, there), this);
}

void Question::AnswerRubbish(Player& player) const {
    player.Link.Send(_familyId, Network::Encode(_backId, nullptr));
}

Hero* Question::HeroOf(const Player& player) { return player.Hero; }

void Question::Send(Player& player, const std::function<CircularBuffer()>& answer) const {
    std::vector<std::function<void()>> later;
    s_afterAnswer = &later;
    try {
        player.Link.Send(_familyId, answer());
    } catch (...) {
        s_afterAnswer = nullptr;
        throw;
    }
    // Cleared before the actions run: one that calls AfterAnswer itself is then done at once
    // instead of growing the list being walked. If the answer throws, the waiting actions are
    // dropped.
    s_afterAnswer = nullptr;
    for (const auto& action : later) action();
}

Question& Family::Find(CircularBuffer& message) const {
    uint32_t functionId;
    message.Pop(functionId);
    const auto found = _questions.find(functionId);
    if (found == _questions.end())
        throw Platform::ArgumentError(Word + " knows no function " + std::to_string(functionId));
    return *found->second;
}

}
