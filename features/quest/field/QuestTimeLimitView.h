#pragma once

#include "ui/framework/UIBehaviour.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "ui/widgets/Gauge.h"
#include "ui/widgets/UITextReference.h"
#include "world/mediators/quests/QuestInprogressMediator.h"

namespace Tovanel::UI {

// The time that is left of a quest: in minutes, or to the second where the quest is a race against it.
class QuestTimeLimitView final : public UIBehaviour, public IUpdatableBehaviour {
  public:
    // The part of the time that is left, from Unix milliseconds.
    static float PartLeft(const World::QuestTimeLimitData& limit, int64_t now);
    static std::string TextFor(int64_t seconds, bool isEmphasised);

    void RunTimer(bool emphasisable);
    void StopTimer();

    void OnStart() override { _registration.Start(*this, Listen()); }
    void OnEnd() override;
    void OnUpdate() override;

    struct Look {
        Ref<SceneObject> view;
        Ref<UITextReference> text;
        Ref<Gauge> gauge;
        FIELDS(view, text, gauge);
    };
    FIELDS_AFTER(UIBehaviour, _standard, _emphasis);

  private:
    Routine<> Listen();
    Routine<> Tick();
    const Look& Shown() const { return _emphasisable ? _emphasis : _standard; }

    Look _standard, _emphasis;
    bool _emphasisable = false;
    World::Receiver<World::QuestInprogressMediator> _inprogress;
    RoutineSlot _registration, _tick;
};

}
