/*
 * Shows the party of the character whose profile is open, with a button to invite him or one to
 * join his party. Two states steer it, the player's own party and the character's, and each may be
 * unknown, none or a party. When they change, UpdateView sets the texts and buttons by
 * WhyNoInvitation and WhyNoJoining, and the same two explain a click on a disabled button. Loading
 * runs in the single slot _loading, which Reset stops before it turns to another character.
 */
#include "features/profile/characters/ProfilePartyView.h"

#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "features/social/DescriptionOrders.h"
#include "features/social/circles/Circles.h"
#include "ui/cards/UiCommonText.h"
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
    // Means that nothing stands in the way. The other values are themselves the ids of the notices
    // that Explain posts.
    None = 0,
    NeedsOwnParty = 130030030,
    IsAway = 130030031,
    IsInvited = 130030032,
    IsInAParty = 130030033,
    IsFull = 130030034,
    IsByInvitation = 130030035,
    NotLoaded = 130030036,
    IsTogether = 130030037,
};

}

void ProfilePartyView::OnCreated() {
    WireRoutine(_buttonPartyInvite, Bind<&ProfilePartyView::PartyInviteRoutine>(this));
    WireRoutine(_buttonPartyJoin, Bind<&ProfilePartyView::OnClickPartyJoin>(this));
    // The obstacle is worked out at the click and not when the button was disabled, so the notice
    // fits the present state.
    _buttonPartyInvite->OnDisableButtonClick += WhileAlive(*this, [this] { Explain(WhyNoInvitation()); });
    _buttonPartyJoin->OnDisableButtonClick += WhileAlive(*this, [this] { Explain(WhyNoJoining()); });
}

void ProfilePartyView::OnStart() {
    _parties.Register();
    // He may come into the player's party, or leave it, while his profile is open.
    _parties.Hear(&World::PartyCacheMediator::NotifyPartyUpdate, [this](const Types::PartyGroup& own) {
        _partyOwn = own;
        // The player's own party came with the notification, so only the other one is asked for
        // again.
        _loading.Start(*this, AskForTheirParty());
    });
}

void ProfilePartyView::Explain(int32_t obstacle) {
    if (obstacle != None) Events::SimpleNotificationEvent::Post(obstacle);
    // When the obstacle is missing data, the click also serves as a retry, unless a request is
    // already under way.
    if (obstacle == NotLoaded && !_loading.Running()) _loading.Start(*this, AskForParties());
}

// Advice comes last: who follows it must not meet another obstacle.
int32_t ProfilePartyView::WhyNoInvitation() const {
    // Both are optionals within optionals: an empty outer one means not known, an empty inner one
    // means no party.
    if (!_partyOwn || !_partyTarget) return NotLoaded;
    // While the character himself is not yet known, he isn't taken to be away.
    if (_target && !_target->IsLoggedIn) return IsAway;
    if (!*_partyOwn) return NeedsOwnParty;
    if ((*_partyOwn)->NumberOfMembers >= PartyKind.Capacity) return IsFull;
    return _invitedIds.contains(_targetId) ? IsInvited : None;
}

int32_t ProfilePartyView::WhyNoJoining() const {
    if (!_partyOwn) return NotLoaded;
    // Needs a known party in _partyTarget. UpdateView checks that before it calls, and shows the
    // join button only when there is one.
    const Types::PartyGroup& party = **_partyTarget;
    // Comes before the check for room, so that a full party which the player is in himself is not
    // reported as full.
    if (*_partyOwn && (*_partyOwn)->Id == party.Id) return IsTogether;
    if (party.NumberOfMembers >= PartyKind.Capacity) return IsFull;
    if (party.RecruitmentState != Types::PartyGroupRecruitmentState::DirectJoin) return IsByInvitation;
    return *_partyOwn ? IsInAParty : None;
}

void ProfilePartyView::Reset(int64_t characterId) {
    // Stopped first, or a late answer about the former character would be shown as the new one's
    // party. _invitedIds is kept, so someone invited earlier is still known as such when his
    // profile is opened again.
    _loading.Stop();
    _targetId = characterId;
    _target.reset();
    _partyOwn.reset();
    _partyTarget.reset();
    UpdateView();
}

void ProfilePartyView::SetCharacter(Character character) {
    _target = std::move(character);
    UpdateView();
}

Routine<> ProfilePartyView::Load() { co_await _loading.Start(*this, AskForParties()); }

Routine<> ProfilePartyView::AskForParties() {
    auto askOwn = Ask(_parties->RequestPartyMyAffiliation);
    const auto theirs = co_await Ask(_parties->RequestPartyAffiliation, _targetId);
    // What was known before may no longer be so.
    _partyTarget.reset();
    if (theirs) _partyTarget = *theirs;
    // Their party is shown without waiting for the player's own; until that is known, the buttons
    // give NotLoaded as the obstacle.
    UpdateView();
    const auto own = co_await std::move(askOwn);
    // A failed answer leaves _partyOwn as it was, whereas _partyTarget was emptied above.
    if (own) _partyOwn = *own;
    UpdateView();
    if (!own || !theirs) Events::NotifyNotLoaded();
}

Routine<> ProfilePartyView::AskForTheirParty() {
    // The player hasn't asked for this, so a failure brings no notice. The party then counts as
    // unknown, and a click on the disabled invite button loads both again.
    const auto theirs = co_await Ask(_parties->RequestPartyAffiliationQuietly, _targetId);
    _partyTarget.reset();
    if (theirs) _partyTarget = *theirs;
    UpdateView();
}

void ProfilePartyView::UpdateView() {
    // Null both for no party and for an unknown one; hasNone tells the two apart, and an unknown
    // one gets the placeholder text as its name.
    const auto* const party = _partyTarget && *_partyTarget ? &**_partyTarget : nullptr;
    // Who joins a party answers all his invitations with it.
    if (party) _invitedIds.erase(_targetId);
    const bool hasNone = _partyTarget && !party;
    _textPartyUnbelong->SetActive(hasNone);
    _textPartyName->Object().SetActive(!hasNone);
    _textPartyName->SetText(party ? party->Name : UnknownText());
    // Only one of the two can ever be used, and none by the player himself.
    const bool isOther = _targetId != App::AccountAgent::CurrentCharacterId();
    _buttonPartyInvite->Object().SetActive(isOther && !party);
    _buttonPartyJoin->Object().SetActive(isOther && party);
    _buttonPartyInvite->SetInteractable(WhyNoInvitation() == None);
    // The test for a party must come first, because WhyNoJoining reads it unchecked.
    _buttonPartyJoin->SetInteractable(party && WhyNoJoining() == None);
}

Routine<> ProfilePartyView::PartyInviteRoutine() {
    // The button can be used only while WhyNoInvitation finds nothing, which includes having a
    // party of one's own. Party, id and name are copied, as the members may change while the
    // dialog is open.
    const Types::PartyGroup party = _partyOwn.value().value();
    const int64_t inviteeId = _targetId;
    const std::string name = _target ? _target->Name : "";
    const int32_t button =
        co_await DialogEvent::ShowAsync({.DisplayPriority = DisplayPriority::Contents,
                                         .MasterDialogNotificationId = ConfirmInviteDialogId,
                                         .CommentFormatParameter = {party.Name},
                                         .MasterButtonIds = {CommonButton::Cancel, InviteButtonId},
                                         .DefaultButton = CommonButton::Cancel});
    if (button != InviteButtonId) co_return;

    Busy busy;
    const auto failedIds = co_await Ask(_parties->RequestPartyInvite, party.Id, std::vector{inviteeId});
    busy.Hide();
    if (!failedIds) co_return Events::SimpleNotificationEvent::Post(NotInvitedNotification);
    // The reply names those who could not be invited, so an empty list is the success.
    if (failedIds->empty()) {
        // Disables the button against a second invitation, until UpdateView sees the character in
        // a party and forgets the entry.
        _invitedIds.insert(inviteeId);
        UpdateView();
        co_return Events::SimpleNotificationEvent::Post(InvitedNotification, {party.Name});
    }
    co_await DialogEvent::ShowAsync({.DisplayPriority = DisplayPriority::Contents,
                                     .MasterDialogNotificationId = PartyKind.NotInvited,
                                     .CommentFormatParameter = {name},
                                     .MasterButtonIds = {CommonButton::Ok}});
    // He may have left the game, or joined a party, since his profile was read.
    if (_targetId != inviteeId) co_return;
    OnOutdated();
    _loading.Start(*this, AskForParties());
}

Routine<> ProfilePartyView::OnClickPartyJoin() {
    // If the description is already open, the player came here from it, and a second one must not
    // be opened.
    if (Need(UIManager::Get()).HasUIRootInstance(DescriptionKey)) co_return OnBackToParty();
    const int64_t shownId = _targetId;
    co_await OpenWindow(DescriptionKey, this,
                        PartyDescriptionOrder{.PartyId = _partyTarget.value().value().Id});
    // Another character may be shown by now, and the reload below is meant for the one whose party
    // was opened.
    if (_targetId != shownId) co_return;
    const Busy busy;
    // Either party may have changed while the description was open, so both are read again.
    co_await World::InTime(_loading.Start(*this, AskForParties()));
}

}
