#include "features/profile/characters/ProfilePartyView.h"

#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "features/social/DescriptionOrders.h"
#include "features/social/circles/Circles.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/windows/OpenWindow.h"
#include "world/mediators/Asking.h"

namespace Tovanel::UI {

COMPONENT(ProfilePartyView);

namespace {

using Events::CommonButton, Events::DialogEvent, Events::DisplayPriority;

constexpr int32_t ConfirmInviteDialogId = 130030010;
constexpr int32_t InviteButtonId = 130010030;
constexpr const char* DescriptionKey = "PartyDescriptionUI";

// What is said where a button can't be used.
enum PartyNotice : int32_t {
    None = 0,
    NeedsOwnParty = 130030030,
    IsAway = 130030031,
    IsInvited = 130030032,
    IsInAParty = 130030033,
    IsFull = 130030034,
    IsByInvitation = 130030035,
    NotLoaded = 130030036,
};

void Explain(int32_t obstacle) {
    if (obstacle != None) Events::SimpleNotificationEvent::Post(obstacle);
}

}

void ProfilePartyView::OnCreated() {
    WireRoutine(_buttonPartyInvite, Bind<&ProfilePartyView::PartyInviteRoutine>(this));
    WireRoutine(_buttonPartyJoin, Bind<&ProfilePartyView::OnClickPartyJoin>(this));
    _buttonPartyInvite->OnDisableButtonClick += WhileAlive(*this, [this] { Explain(WhyNoInvitation()); });
    _buttonPartyJoin->OnDisableButtonClick += WhileAlive(*this, [this] { Explain(WhyNoJoining()); });
}

int32_t ProfilePartyView::WhyNoInvitation() const {
    if (!_isLoaded) return NotLoaded;
    if (_donePartyInvite) return IsInvited;
    if (!_partyOwn) return NeedsOwnParty;
    if (_partyOwn->NumberOfMembers >= PartyKind.Capacity) return IsFull;
    return _target.IsLoggedIn ? None : IsAway;
}

int32_t ProfilePartyView::WhyNoJoining() const {
    if (!_isLoaded) return NotLoaded;
    if (_partyOwn) return IsInAParty;
    if (_partyTarget->NumberOfMembers >= PartyKind.Capacity) return IsFull;
    const bool isOpen = _partyTarget->RecruitmentState == Types::PartyGroupRecruitmentState::DirectJoin;
    return isOpen ? None : IsByInvitation;
}

Routine<> ProfilePartyView::SetupPartyRoutine(Character target) {
    const Busy busy;
    _target = target;
    auto askOwn = Ask(_parties->RequestPartyMyAffiliation).Within(World::AnswerSeconds);
    auto askTheirs = Ask(_parties->RequestPartyAffiliation, target.Id).Within(World::AnswerSeconds);
    const auto own = co_await std::move(askOwn);
    const auto theirs = co_await std::move(askTheirs);
    if (_target.Id != target.Id) co_return;
    _partyOwn = own ? *own : std::nullopt;
    _partyTarget = theirs ? *theirs : std::nullopt;
    _isLoaded = own && theirs;

    _textPartyUnbelong->SetActive(!_partyTarget);
    _textPartyName->Object().SetActive(bool(_partyTarget));
    if (_partyTarget) _textPartyName->SetText(_partyTarget->Name);
    // Only one of the two can ever be used.
    _buttonPartyInvite->Object().SetActive(!_partyTarget);
    _buttonPartyJoin->Object().SetActive(bool(_partyTarget));
    _buttonPartyInvite->SetInteractable(WhyNoInvitation() == None);
    _buttonPartyJoin->SetInteractable(_partyTarget && WhyNoJoining() == None);
}

Routine<> ProfilePartyView::PartyInviteRoutine() {
    const Types::PartyGroup party = _partyOwn.value();
    const Character invitee = _target;
    const int32_t button =
        co_await DialogEvent::ShowAsync({.DisplayPriority = DisplayPriority::Contents,
                                         .MasterDialogNotificationId = ConfirmInviteDialogId,
                                         .CommentFormatParameter = {party.Name},
                                         .MasterButtonIds = {CommonButton::Cancel, InviteButtonId},
                                         .DefaultButton = CommonButton::Cancel});
    if (button != InviteButtonId) co_return;

    Busy busy;
    const auto failedIds = co_await Ask(_parties->RequestPartyInvite, party.Id, std::vector{invitee.Id});
    busy.Hide();
    if (!failedIds) co_return Events::SimpleNotificationEvent::Post(NotInvitedNotification);
    _donePartyInvite = true;
    _buttonPartyInvite->SetInteractable(false);
    if (failedIds->empty())
        co_return Events::SimpleNotificationEvent::Post(InvitedNotification, {party.Name});
    co_await DialogEvent::ShowAsync({.DisplayPriority = DisplayPriority::Contents,
                                     .MasterDialogNotificationId = PartyKind.NotInvited,
                                     .CommentFormatParameter = {invitee.Name},
                                     .MasterButtonIds = {CommonButton::Ok}});
}

Routine<> ProfilePartyView::OnClickPartyJoin() {
    if (Need(UIManager::Get()).HasUIRootInstance(DescriptionKey)) co_return OnBackToParty();
    const int64_t shownId = _target.Id;
    co_await OpenWindow(DescriptionKey, this, PartyDescriptionOrder{.PartyId = _partyTarget.value().Id});
    if (_target.Id == shownId) co_await SetupPartyRoutine(_target);
}

}
