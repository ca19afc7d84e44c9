/*
 * Lists the parties or groups that have invited the player and opens the description of the one
 * tapped. The shared template shows what is already known, loads the list anew, draws the rows and
 * keeps the marks for unread invitations current; the derived classes say how to load and how to
 * describe. Coming back from a description runs the setup again, as the player may have answered
 * the invitation there.
 */
#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "features/chat/records/ReceivedInvitationRecords.h"
#include "features/social/DescriptionOrders.h"
#include "features/social/circles/CircleBars.h"
#include "features/social/circles/InvitationRules.h"
#include "network/ServerTime.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/lists/ScrollListExt.h"
#include "world/mediators/Asking.h"
#include "world/mediators/social/GroupCacheMediator.h"
#include "world/mediators/social/PartyCacheMediator.h"

namespace Tovanel::UI {

namespace {

using namespace Types;

constexpr int32_t InvitationsLostNotification = 131010510;

// Lists who invites the player, with a mark on those that were not looked at.
template <class Circle, class Row, class ReadMarks>
class ReceivedInvitations : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    bool IsInitialized() const final { return _isInitialized; }
    void OnCloseTriggered() final { CloseWindow(); }

    void OnStart() final {
        if (auto* const marks = ReadMarks::Instance())
            _marksChange = marks->Listen([this](const std::vector<int64_t>&) {
                // A mark can change before there are rows, and then there is nothing to refresh.
                if (_scrollListView->IsInitialized()) _scrollListView->RefreshAll();
            });
        Start(SetupRoutine());
    }
    // The listener holds a pointer to this window, so it must not outlast it.
    void OnEnd() final { _marksChange.End(); }

    FIELDS_AFTER(ModalWindowViewBase, _scrollListView, AS(_goZeroContentsText, "zeroContents"));

  protected:
    Routine<> SetupRoutine() {
        // Touches are blocked only while there is nothing to show. With a known list the player
        // can use it during loading; otherwise the block is set up here and lasts until the
        // routine ends.
        std::optional<TouchBlock> block;
        if (std::optional<std::vector<Circle>> known = Known()) {
            _items = std::move(*known);
            ShowItems();
            // Set early, so a window with a known list needn't wait for the servers to appear.
            _isInitialized = true;
        } else {
            block.emplace();
        }
        const BusyIfSlow slow;
        co_await World::InTime(_loading.Start(*this, Show()));
        // Loading may have brought nothing. The list is then set up from what _items holds, so
        // that the window can still open.
        if (!_scrollListView->IsInitialized()) ShowItems();
        _isInitialized = true;
    }

  private:
    // Stands while they are asked for anew.
    virtual std::optional<std::vector<Circle>> Known() { return std::nullopt; }
    // None where they can't be had.
    virtual Routine<std::optional<std::vector<Circle>>> Load() = 0;
    virtual void Describe(int64_t circleId) = 0;

    Routine<> Show() {
        std::optional<std::vector<Circle>> circles = co_await Load();
        // A failed load leaves the items and rows that were there, and only notifies the player.
        if (!circles) co_return Events::NotifyNotLoaded();
        _goZeroContentsText->SetActive(circles->empty());
        _items = std::move(*circles);
        ShowItems();
    }

    void ShowItems() {
        ScrollListExt::Initialize(*_scrollListView, int32_t(_items.size()),
                                  Bind<&ReceivedInvitations::OnGetItemByIndex>(this));
    }

    VirtualRow* OnGetItemByIndex(VirtualList& list, int index) {
        // A negative index turns into a very large number in the cast, so this one test covers
        // both ends of the range.
        if (size_t(index) >= _items.size()) return nullptr;
        const Circle& circle = _items[size_t(index)];
        VirtualRow* const row = list.NewRow(0);
        Row& view = Need(row->Object().Get<Row>());
        view.Setup(circle);
        auto* const marks = ReadMarks::Instance();
        // Without an instance of the marks no row gets one.
        view.SetVisiblePlusMark(marks && marks->IsUnRead(circle.Id));
        view.OnClickAction = Bind<&ReceivedInvitations::OnClickItem>(this);
        return row;
    }

    void OnClickItem(const Circle& circle) {
        if (auto* const marks = ReadMarks::Instance()) marks->Read(circle.Id);
        Describe(circle.Id);
    }

    Ref<VirtualList> _scrollListView;
    Ref<SceneObject> _goZeroContentsText;

    // Rows are made from this on demand, by index, so it has to match the count given to the list.
    // ShowItems must follow each change.
    std::vector<Circle> _items;
    bool _isInitialized = false;
    RoutineSlot _loading;
    Subscription _marksChange;
};

// Asks the servers each time, and turns down for the player what has lapsed.
class ReceivedPartyInvitationMainState final
    : public ReceivedInvitations<PartyGroup, PartyListItem, ReceivedPartyInvitationRecord> {
    // Splits the invitations into those still open, which are returned, and those lapsed, which
    // are turned down together with the reason for each. Returns none only if the list itself
    // can't be had.
    Routine<std::optional<std::vector<PartyGroup>>> Load() override {
        World::Receiver<World::PartyCacheMediator> cache;
        cache.Register();
        std::vector<PartyGroup> parties;
        const auto listed = co_await Ask(cache->RequestPartyInvitationList, true);
        if (!listed) co_return std::nullopt;
        const auto& [invitations, losts] = *listed;
        std::vector<PartyGroupInvitationRejectionRequest> lapsed;
        for (const PartyGroupInvitation& invitation : invitations) {
            if (const auto reason = WhyLapsed(invitation, App::ServerNow())) {
                lapsed.insert(lapsed.begin(), {invitation.PartyGroup.Id, *reason});
            } else {
                parties.push_back(invitation.PartyGroup);
            }
        }
        // The answer isn't looked at: the lapsed ones stay out of the list whether or not the
        // rejection succeeds.
        if (!lapsed.empty()) co_await Ask(cache->RequestPartyInvitationReject, lapsed);
        // One notification covers both those turned down here and those the servers reported as
        // lost.
        if (!lapsed.empty() || !losts.empty())
            Events::SimpleNotificationEvent::Post(InvitationsLostNotification);
        co_return parties;
    }

    // Takes the list at hand without waiting. Lapsed invitations are just left out here; turning
    // them down and telling the player is left to Load, which follows.
    std::optional<std::vector<PartyGroup>> Known() override {
        World::Receiver<World::PartyCacheMediator> cache;
        cache.Register();
        const auto invitations = World::AskNow(cache->RequestPartyInvitationList, false);
        if (!invitations) return std::nullopt;
        std::vector<PartyGroup> parties;
        for (const PartyGroupInvitation& invitation : *invitations)
            if (!WhyLapsed(invitation, App::ServerNow())) parties.push_back(invitation.PartyGroup);
        return parties;
    }

    void Describe(int64_t partyId) override {
        // A second tap while a description is still running is ignored, so only one is opened at a
        // time.
        if (!_description.Running()) _description.Start(*this, DescribeRoutine(partyId));
    }

    Routine<> DescribeRoutine(int64_t partyId) {
        co_await OpenWindow(
            "PartyDescriptionUI", this,
            PartyDescriptionOrder{partyId, PartyDescriptionOrder::Relation::ReceivedInvitation});
        // Started rather than awaited, so this routine ends and the next tap isn't held up by the
        // reload.
        Start(SetupRoutine());
    }

    RoutineSlot _description;
};

// Lists group invitations. It has no known list to offer, so touches are blocked during each load.
// The description doesn't get its order passed in, as with a party, but fetches it through
// GetGroupDescriptionOrder.
class InvitedGroupMainState final
    : public ReceivedInvitations<Group, GroupListItem, ReceivedGroupInvitationRecord>,
      public IGroupDescriptionOrderGet,
      public ITransitionEndFromSubWindowNode {
  public:
    GroupDescriptionOrder GetGroupDescriptionOrder() override { return {_groupForDescription}; }
    void OnTransitionEndFromSubWindowNode() override { Start(SetupRoutine()); }

    FIELDS_AFTER(ReceivedInvitations, AS(_toGroupDescription, "toDescription"));

  private:
    Routine<std::optional<std::vector<Group>>> Load() override {
        World::Receiver<World::GroupCacheMediator> cache;
        cache.Register();
        const auto listed = co_await Ask(cache->RequestGroupInvitationList);
        if (!listed) co_return std::nullopt;
        // Groups have no rule for lapsing here, so the answer is passed on whole.
        co_return *listed;
    }

    void Describe(int64_t groupId) override {
        // Stored before the transition starts, because the order for the description is built from
        // it.
        _groupForDescription = groupId;
        Transition(_toGroupDescription);
    }

    UITransitionDestination _toGroupDescription;
    int64_t _groupForDescription = -1;
};

COMPONENT(ReceivedPartyInvitationMainState);
COMPONENT(InvitedGroupMainState);

}

}
