/*
 * Runs the information panel: it builds the pages on demand, colours the edge by the current talk
 * and keeps the mark for mission rewards up to date. OnStart registers with the talk and mission
 * mediators, listens, and then makes its requests. Mission notices, like the login's own requests,
 * end in UpdateMissionBadge, which puts a check of the rewards on a queue. OnEnd unregisters,
 * drops the queue and discards the built pages.
 */
#include "features/profile/panel/GeneralInformationView.h"

#include "app/session/AccountAgent.h"
#include "features/profile/panel/GeneralInformationAdjuster.h"
#include "platform/core/Waits.h"
#include "world/mediators/Asking.h"

namespace Tovanel::UI {

using namespace World;
using Missions = MissionViewMediator;

namespace {

// Builds a page when its node first starts. The page keeps its own root and graph; what it shows moves into
// the panel.
class ContentByTemplate final : public UIBehaviour {
  public:
    void OnStart() override {
        // Coming back to the node keeps a page that is built or under way. After a failed build
        // _instance is still null, so the next start tries again.
        if (!_instance && !_building.Running()) _building.Start(*this, Build());
    }

    // The page's behaviours end while what they show is still there.
    void Discard() {
        // Stopped first, so that a build still waiting can't move its contents into the panel
        // after the cleanup.
        _building.Stop();
        if (!std::exchange(_instance, nullptr)) return;
        if (UIManager* const manager = UIManager::Get()) manager->DestroyUIRoot(_uiRootName);
        // These were moved out of the page's root, so destroying that root doesn't reach them.
        if (_parent) _parent->DestroyChildren();
    }

    FIELDS_AFTER(UIBehaviour, _parent, AS(_uiRootName, "root"));

  private:
    Routine<> Build() {
        _instance = co_await Need(UIManager::Get()).CreateUIRootRoutine(_uiRootName);
        if (!_instance) co_return;
        for (SceneObject* child : _instance->Object().Children())
            child->SetParent(_parent.Get(), Keep::Local);
    }

    Ref<SceneObject> _parent;
    std::string _uiRootName;

    Ref<UIRoot> _instance;
    RoutineSlot _building;
};
COMPONENT(ContentByTemplate);

}

COMPONENT(GeneralInformationView);

GeneralInformationView* GeneralInformationView::Find() {
    // The manager may be absent too; callers get null then, as they do where the panel isn't
    // found.
    const UIManager* const manager = UIManager::Get();
    return manager ? manager->GetUIBehaviour<GeneralInformationView>("GeneralInformationWindow") : nullptr;
}

// Accepts a notice with whatever arguments it carries and ignores them, since the check asks for
// the records anew.
template <class... Told>
void GeneralInformationView::UpdateMissionBadgeOn(Event<Told...> Missions::* notification) {
    _missions.Hear(notification, WhileAlive(*this, [this](Told...) { UpdateMissionBadge(); }));
}

void GeneralInformationView::OnStart() {
    Register(_talk, _missions);
    _talk.Hear(&TalkAgencyMediator::NotifySetCurrentTalkHandler,
               Bind<&GeneralInformationView::OnReceiveSetCurrentTalkNotify>(this));
    UpdateMissionBadgeOn(&Missions::NotifyRefreshFieldMissionItemView);
    UpdateMissionBadgeOn(&Missions::NotifyUpdateFieldMissionItemView);
    UpdateMissionBadgeOn(&Missions::NotifyRefreshEventMissionItemView);
    UpdateMissionBadgeOn(&Missions::NotifyUpdateEventMissionItemView);
    UpdateMissionBadgeOn(&Missions::NotifyRefreshPlayerMissionItemView);
    UpdateMissionBadgeOn(&Missions::NotifyUpdatePlayerMissionItemView);
    UpdateMissionBadgeOn(&Missions::NotifyShowFieldMissionView);
    UpdateMissionBadgeOn(&Missions::NotifyShowEventMissionView);
    UpdateMissionBadgeOn(&Missions::NotifyShowPlayerMissionView);
    UpdateMissionBadgeOn(&Missions::NotifyReceivedObtainedItemView);

    // The tutorial is judged once, at the start. The listener for the talk is already in place
    // when the area talk is requested below, so the answer can colour the edge.
    if (!App::AccountAgent::Get().IsTutorialCompleted()) CollapseUntilSomebodyTalks();
    _talk->RequestSetCurrentTalk({TalkType::Area, 0});
    _baseState->RequestTransition();
    // Needed before any badge update can run: UpdateMissionBadge does nothing while there is no
    // queue.
    _routineQueue.emplace(1, [this](Routine<> routine) { Start(std::move(routine)); });
    Start(RequestMissionRecods());
}

void GeneralInformationView::OnEnd() {
    Unregister(_talk, _missions);
    _routineQueue.reset();
    for (ContentByTemplate* page : Object().GetAll<ContentByTemplate>()) page->Discard();
}

// A new player has nothing to read there, and needs the room for the first fights.
void GeneralInformationView::CollapseUntilSomebodyTalks() {
    Need(Object().GetBelow<GeneralInformationAdjuster>()).StartCollapsed();
    _talk.Hear(&TalkAgencyMediator::NotifyTalk, [this](TalkValue, const ChatSubstance&) {
        // Later talk calls this again, but BringBack resizes just when the panel has been put away
        // since.
        Need(Object().GetBelow<GeneralInformationAdjuster>()).BringBack();
    });
}

void GeneralInformationView::OnReceiveSetCurrentTalkNotify(TalkValue talkValue) {
    // A talk type beyond the end of the colours makes at() throw.
    _edge->SetFill(_edgeColors.at(size_t(talkValue.Type)));
}

void GeneralInformationView::UpdateMissionBadge() {
    if (_routineQueue) _routineQueue->Run(UpdateMissionStateBadge());
}

// For the mark on their tab. What the servers fail to give at the login comes later.
Routine<> GeneralInformationView::RequestMissionRecods() {
    // The requests wait for the character's information. The two kinds of groups are then asked
    // for side by side, and the mark is updated once they are through and again after the player's
    // missions.
    co_await Until([] { return App::AccountAgent::HasCharacterInfo(); });
    _missions->RequestPlayerMissionRecords(false, {}, {});
    co_await All(
        RequestGroups(&Missions::RequestFieldMissionGroupRecords, &Missions::RequestFieldMissionRecords),
        RequestGroups(&Missions::RequestEventMissionGroupRecords, &Missions::RequestEventMissionRecords));
    UpdateMissionBadge();
    co_await KeepAsking([this] { return Ask(_missions->RequestPlayerMissionRecords, true); });
    UpdateMissionBadge();
}

// Asks for the groups, then for the missions of each one: three groups give three further
// requests. If no groups come back, none are made. The plain pointer is fetched through operator->
// because the member is chosen by a pointer to member.
template <class Groups, class OfGroup>
Routine<> GeneralInformationView::RequestGroups(Groups Missions::* request, OfGroup Missions::* missions) {
    const auto groups = co_await KeepAsking([=, this] { return Ask(_missions.operator->()->*request); });
    if (!groups) co_return;
    for (const auto& group : *groups)
        (_missions.operator->()->*missions)(group->MasterMissionGroupId, {}, {});
}

Routine<> GeneralInformationView::UpdateMissionStateBadge() {
    // The mark keeps its former state until the answer is there.
    const bool dispMark = co_await HasReceivableReward();
    _missionStateBadge->SetActive(dispMark);
}

// Asks in turn for the player's, the field's and the event's records and stops at the first reward
// that can be received. An answer that fails counts as no reward there, and the search goes on.
Routine<bool> GeneralInformationView::HasReceivableReward() {
    auto player = co_await Ask(_missions->RequestPlayerMissionRecords, true);
    if (player && player.Value<2>()) co_return true;
    const auto canReceive = [](const Missions::GroupRecord& group) { return group->CanReceiveReward; };
    const auto fields = co_await Ask(_missions->RequestFieldMissionGroupRecords);
    if (fields && std::ranges::any_of(*fields, canReceive)) co_return true;
    const auto events = co_await Ask(_missions->RequestEventMissionGroupRecords);
    co_return (events && std::ranges::any_of(*events, canReceive));
}

}
