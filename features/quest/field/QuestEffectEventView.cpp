/*
 * Waits for notices from the quest effect mediator and answers a start, failure or success by
 * playing a sound and an animated template under one parent object. One effect runs at a time, and
 * its object and its sender's callback are shared fields. Finish clears both when the animation
 * has played, when another effect replaces it and when the view ends, so the sender gets its
 * callback in all three cases.
 */
#include "features/quest/QuestUtility.h"
#include "platform/core/Waits.h"
#include "platform/scene/Template.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/UISound.h"
#include "ui/widgets/UIAnimation.h"
#include "world/ecs/sequencers/QuestProgressSequencer.h"
#include "world/mediators/quests/QuestEffectMediator.h"

namespace Tovanel::UI {

namespace {

// The kitchen has to close first.
constexpr double CookingDelay = 0.5;

// Plays the effects of a quest's start, clear and failure. Each template has the state "Play".
class QuestEffectEventView final : public UIBehaviour {
  public:
    void OnStart() override { _registration.Start(*this, Listen()); }
    // Hearing stops first, so no new effect can come in. The routine stops before Finish, so that
    // it can't go on with an object that Finish has destroyed.
    void OnEnd() override {
        _registration.Stop();
        _effects.Unregister();
        _effect.Stop();
        Finish();
    }

    FIELDS_AFTER(UIBehaviour, _questEffectParent, _questStartTemplate, _questClearTemplate,
                 _questFailedTemplate);

  private:
    Routine<> Listen() {
        co_await _effects.Registered();
        _effects.Hear(&World::QuestEffectMediator::NotifyShowQuestEffect,
                      Bind<&QuestEffectEventView::OnReceiveQuestEffectNotify>(this));
    }

    void OnReceiveQuestEffectNotify(int32_t condition, int32_t masterQuestId,
                                    const Delegate<void()>& onCompleted) {
        using Step = World::QuestProgressStep;
        const auto show = [&](const char* sound, const Asset<UIAnimation>& effect, bool isDelayed = false) {
            // The effect before this one is closed and its sender called before the new callback
            // is stored. The other way round, Finish would call the new sender too early and the
            // old one would never hear.
            _effect.Stop();
            Finish();
            _onCompleted = onCompleted;
            _effect.Start(*this, DoQuestEffect(sound, effect, isDelayed));
        };
        if (condition == Step::Start) show("QuestStart", _questStartTemplate);
        if (condition == Step::Failure) show("QuestFailed", _questFailedTemplate);
        if (condition != Step::Success) return;
        const QuestRow* const quest = QuestUtility::FindQuest(masterQuestId);
        // The delay applies only to a success whose quest has a food-making trigger. A quest
        // without a row is played at once.
        show("QuestSucceeded", _questClearTemplate,
             quest &&
                 QuestUtility::ContaintsEventTriggerKind(*quest, Types::QuestEventTriggerKind::CreateFood));
    }

    Routine<> DoQuestEffect(const char* sound, Asset<UIAnimation> effect, bool isDelayed) {
        // During this wait there is no effect object yet, so a Finish that comes now has just the
        // callback to deal with.
        if (isDelayed) co_await Seconds(CookingDelay);
        PlayUISound(sound);
        _questEffectObject = Instantiate(effect, _questEffectParent.Get());
        _questEffectObject->Play("Play");
        co_await _questEffectObject->Played();
        Finish();
    }

    void Finish() {
        if (_questEffectObject) Destroy(&_questEffectObject->Object());
        _questEffectObject = {};
        // The field is emptied before the call, so a callback runs once even if it leads back
        // here. Finish also runs when nothing is pending and relies on an empty Delegate being
        // callable.
        std::exchange(_onCompleted, {})();
    }

    Ref<SceneObject> _questEffectParent;
    Asset<UIAnimation> _questStartTemplate, _questClearTemplate, _questFailedTemplate;

    Ref<UIAnimation> _questEffectObject;
    Delegate<void()> _onCompleted;
    World::Receiver<World::QuestEffectMediator> _effects;
    RoutineSlot _registration, _effect;
};

COMPONENT(QuestEffectEventView);

}

}
