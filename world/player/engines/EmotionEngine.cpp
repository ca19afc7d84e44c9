/*
 * Passes four server notifications on to the field's emotion sequencer and the player's emotion
 * bag, and takes the player's own commands the other way. A wish to use an emote goes through the
 * bag check, starts on the field, then goes to the server, whose answer comes back to the player
 * sequencer as a success or a failure. A refusal also undoes the local start, by the same path as
 * a stop sent by the server.
 */
#include "world/ecs/entities/holdings/EmotionHoldings.h"
#include "world/ecs/sequencers/EmotionSequencer.h"
#include "world/ecs/sequencers/PlayerUseEmotionSequencer.h"
#include "world/mediators/units/EmotionMediator.h"
#include "world/player/AwaitedAnswer.h"

namespace World {

namespace {

using enum PlayerUseEmotionCondition::Value;
using enum ExecuteEmotionCondition::Value;

// Carries emotes between the server and the field. The player's own begins before the server has heard of it.
class EmotionEngine : public Engine, public Steps<PlayerUseEmotionCommand> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _server.NotifyPlayerEmotionBag += Bind<&EmotionEngine::OnReceivePlayerEmotionBagNotify>(this);
        _server.NotifyCharacterExecuteEmotion +=
            Bind<&EmotionEngine::OnReceiveCharacterExecuteEmotionNotify>(this);
        _server.NotifyCharacterExecutingEmotion +=
            Bind<&EmotionEngine::OnReceiveCharacterExecutingEmotionNotify>(this);
        _server.NotifyCharacterStopEmotion += Bind<&EmotionEngine::OnReceiveCharacterStopEmotionNotify>(this);
    }

    void Step(PlayerUseEmotionCommand& command, int condition) override {
        // Whatever is not RequestUseEmotion is taken as a wish to stop. Nothing ends on the field
        // here; the answer only becomes an outcome.
        if (condition == RequestUseEmotion) return StartEmotion(command);
        AskServer(
            *this, _server.RequestPlayerStopEmotion,
            [this, command] { Tell(command, RequestCancelEmotionSuccess); },
            [this, command](int64_t) { Tell(command, RequestCancelEmotionFailed); });
    }

  private:
    void StartEmotion(const PlayerUseEmotionCommand& command) {
        const auto* const bag = nodesDB.TryQueryNode<EmotionBagNode>(PlayerId());
        if (!bag || !bag->EmotionBag->ContainsEmotion(command.MasterEmotionId)) {
            // Not inside this step: the player's state hears of the request after this engine.
            CallAfter(0, [this, command] { Tell(command, RequestUseEmotionFailed); }).Target(this);
            return;
        }
        // Raised before the request goes out, so that a refusal, however soon it comes, stops an
        // emote that has already begun.
        _emotions.Next(this, ExecuteEmotionInfo{command.MasterEmotionId, PlayerId()}, StartExecuteEmotion);
        const auto refused = [this, command](int64_t) {
            OnReceiveCharacterStopEmotionNotify(PlayerId());
            Tell(command, RequestUseEmotionFailed);
        };
        AskServer(
            *this, _server.RequestPlayerStartEmotion,
            [this, command] { Tell(command, RequestUseEmotionSuccess); }, refused, command.MasterEmotionId);
    }

    // Takes a copy because the commands captured by the lambdas are const inside them.
    void Tell(PlayerUseEmotionCommand command, int outcome) { _playerEmotion.Next(this, command, outcome); }

    void OnReceivePlayerEmotionBagNotify(const std::vector<int32_t>& emotions) {
        // A list that finds no node yet has one built for it; later lists go into that bag.
        EmotionBagNode* const bag = nodesDB.TryQueryNode<EmotionBagNode>(PlayerId());
        (bag ? *bag : _factory.Build(PlayerId())).EmotionBag->SetBag(emotions);
    }

    void OnReceiveCharacterExecuteEmotionNotify(int64_t unitId, int32_t masterEmotionId) {
        // StartEmotion has already begun the player's own, so a second start is left out.
        if (unitId != PlayerId())
            _emotions.Next(this, ExecuteEmotionInfo{masterEmotionId, unitId}, StartExecuteEmotion);
    }

    void OnReceiveCharacterExecutingEmotionNotify(int64_t unitId, int32_t masterEmotionId) {
        // Not filtered like the start, since StartEmotion does not raise ExecutingEmotion for the
        // player.
        _emotions.Next(this, ExecuteEmotionInfo{masterEmotionId, unitId}, ExecutingEmotion);
    }

    void OnReceiveCharacterStopEmotionNotify(int64_t unitId) {
        _emotions.Next(this, StopEmotionInfo{unitId}, StopEmotion);
    }

    EmotionMediator& _server = Get<EmotionMediator>();
    EmotionBagFactory& _factory = Get<EmotionBagFactory>();
    EmotionSequencer& _emotions = Get<EmotionSequencer>();
    PlayerUseEmotionSequencer& _playerEmotion = Get<PlayerUseEmotionSequencer>();
};
ENGINE(EmotionEngine);

}

}
