/*
 * Declares the panel as the place that other views find through Find and align themselves with.
 * Its anchors are handed out by reference, partly through interfaces, while the colour of the edge
 * and the mission mark are driven from within by notices of the two mediators. The queue for the
 * mark lives from OnStart to OnEnd.
 */
#pragma once

#include <optional>

#include "data/util/RoutineQueue.h"
#include "features/notices/Telop.h"
#include "features/quest/field/QuestAnchors.h"
#include "platform/ui/Plate.h"
#include "ui/framework/graph/SimplyToNextState.h"
#include "world/mediators/quests/MissionViewMediator.h"
#include "world/mediators/talk/TalkAgencyMediator.h"

namespace Tovanel::UI {

// The panel at the top of the field: its edge in the colour of the current talk, the mark on the missions'
// tab, and the places below it where other things hang.
class GeneralInformationView final : public UIBehaviour, public IQuestAnchors, public IAdjusterAnchor {
  public:
    // Null where the field has no panel.
    static GeneralInformationView* Find();

    // This and the getters below refer to objects set through the fields. Those who follow an
    // anchor look the panel up anew in each update rather than keep the reference, since the panel
    // may be gone by then.
    Rectangle& AdjusterAnchor() override { return *_adjusterAnchor; }
    Rectangle& CurrentChannelViewAnchor() const { return *_currentChannelViewAnchor; }
    Rectangle& InprogressQuestAnchor() const override { return *_inprogressQuestAnchor; }
    Rectangle& BelowProgressQuestAnchor() const override { return *_belowProgressQuestAnchor; }
    Rectangle& QuestTimeLimitGationAnchor() const override { return *_questTimeLimitAnchor; }
    Rectangle& QuestNaviGationAnchor() const override { return *_questNavigationAnchor; }

    void OnStart() override;
    void OnEnd() override;

    FIELDS_AFTER(UIBehaviour, _baseState, _edge, _edgeColors, _adjusterAnchor, _currentChannelViewAnchor,
                 _inprogressQuestAnchor, _questNavigationAnchor, _questTimeLimitAnchor,
                 _belowProgressQuestAnchor, _missionStateBadge);

  private:
    // Called from OnStart while the tutorial isn't completed; the first talk afterwards brings the
    // panel back.
    void CollapseUntilSomebodyTalks();
    void OnReceiveSetCurrentTalkNotify(World::TalkValue talkValue);

    template <class... Told>
    void UpdateMissionBadgeOn(Event<Told...> World::MissionViewMediator::* notification);
    // May be called at any time: without a queue it does nothing.
    void UpdateMissionBadge();
    Routine<> RequestMissionRecods();
    // Takes the two requests as members of the mediator, so that field and event missions share
    // one routine.
    template <class Groups, class OfGroup>
    Routine<> RequestGroups(Groups World::MissionViewMediator::* request,
                            OfGroup World::MissionViewMediator::* missions);
    Routine<> UpdateMissionStateBadge();
    Routine<bool> HasReceivableReward();

    Ref<SimplyToNextState> _baseState;
    Ref<Plate> _edge;
    // Needs a colour for each type that can become current, since the lookup is checked and
    // throws.
    std::vector<Shades> _edgeColors;  // by TalkType
    Ref<Rectangle> _adjusterAnchor, _currentChannelViewAnchor, _inprogressQuestAnchor, _questNavigationAnchor,
        _questTimeLimitAnchor, _belowProgressQuestAnchor;
    Ref<SceneObject> _missionStateBadge;

    World::Receiver<World::TalkAgencyMediator> _talk;
    World::Receiver<World::MissionViewMediator> _missions;
    // Empty outside OnStart to OnEnd, which is how a late notice is told from one that still
    // matters.
    std::optional<Data::RoutineQueue> _routineQueue;
};

}
