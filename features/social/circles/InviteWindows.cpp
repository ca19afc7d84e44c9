/*
 * Sends invitations into a party or group that exists and tells the player who couldn't be
 * invited. One template holds the whole flow; its parameters supply the mediator, the request and
 * the kind of circle. The order must be set first, as it brings the circle's id, name and present
 * members.
 */
#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "features/social/circles/InviteeList.h"
#include "world/mediators/social/GroupCacheMediator.h"
#include "world/mediators/social/PartyCacheMediator.h"

namespace Tovanel::UI {

namespace {

using Events::SimpleNotificationEvent;

// Invites more people into a party or a group that exists. Where that fails it stays open, for another try.
template <class Mediator, auto Invite, const CircleKind& Kind>
class CircleInviteMainState : public InviteeList, public IInviteOrderSet {
  public:
    CircleInviteMainState() : InviteeList(Kind) {}

    void SetInviteOrder(InviteOrder order) final {
        _order = std::move(order);
        // GetInviteOrder passes these on to the picker, which leaves them out.
        _existing = _order.Existing;
        UpdateList();
        _isInitialized = true;
    }

    void OnCreated() final {
        InviteeList::OnCreated();
        WireRoutine(_inviteButton, Bind<&CircleInviteMainState::OnClickInvite>(this));
    }

    FIELDS_AFTER(InviteeList, _inviteButton);

  private:
    void UpdateList() final {
        InviteeList::UpdateList();
        _inviteButton->SetInteractable(!_listInvite.empty());
    }

    Routine<> OnClickInvite() {
        if (!CheckCount()) co_return;
        World::Receiver<Mediator> cache;
        cache.Register();
        Busy busy;
        // The arrow is called by name because the built-in ->* needs a plain pointer, which the
        // receiver itself isn't.
        const auto failedIds =
            co_await Ask(cache.operator->()->*Invite, _order.CircleId, GroupUtility::IdsOf(_listInvite));
        busy.Hide();
        if (!failedIds) co_return SimpleNotificationEvent::Post(NotInvitedNotification);
        // Posted if at least one invitation got through. With 5 invited and 2 failed, both
        // messages appear; with all 5 failed, only the dialog does.
        if (failedIds->size() != _listInvite.size())
            SimpleNotificationEvent::Post(InvitedNotification, {_order.CircleName});
        co_await TellNotInvited(*failedIds);
        CloseWindow();
    }

    Ref<UIButton> _inviteButton;
    InviteOrder _order;
};

class PartyInviteMainState final
    : public CircleInviteMainState<World::PartyCacheMediator, &World::PartyRequests::RequestPartyInvite,
                                   PartyKind> {};
class GroupInviteMainState final
    : public CircleInviteMainState<World::GroupCacheMediator, &World::GroupRequests::RequestGroupInvite,
                                   GroupKind> {};

COMPONENT(PartyInviteMainState);
COMPONENT(GroupInviteMainState);

}

}
