#include "server/Family.h"

#include <utility>

#include "platform/core/Error.h"
#include "server/Player.h"

namespace Server {

Question::Question(Family& family, std::string_view name, std::string_view there, std::string_view back)
    : Name(family.Word + "." + std::string(name)),
      _familyId(family.Id),
      _backId(Network::FunctionId(name, back)) {
    family._questions.emplace(Network::FunctionId(name, there), this);
}

void Question::AnswerRubbish(Player& player) const {
    player.Send(_familyId, Network::Encode(_backId, nullptr));
}

void Question::Send(Player& player, const std::function<CircularBuffer()>& answer) const {
    player._isAnswering = true;
    CircularBuffer message = answer();
    player._isAnswering = false;
    player.Send(_familyId, std::move(message));
    for (auto& [family, later] : std::exchange(player._afterTheAnswer, {}))
        player.Send(family, std::move(later));
}

Question& Family::Find(CircularBuffer& message) const {
    uint32_t functionId;
    message.Pop(functionId);
    const auto found = _questions.find(functionId);
    if (found == _questions.end())
        throw Platform::ArgumentError(Word + " knows no function " + std::to_string(functionId));
    return *found->second;
}

void Player::Send(uint32_t familyId, CircularBuffer message) {
    if (_isAnswering) {
        _afterTheAnswer.emplace_back(familyId, std::move(message));
    } else {
        Link.Send(familyId, std::move(message));
    }
}

}
