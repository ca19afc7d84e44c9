/*
 * Runs the window of one party or group, while the derived class supplies the requests to the
 * servers. Setup fills the sheet, lists the members by bare id and then loads their profiles;
 * ApplyRelation chooses captions and buttons. Each button or edit starts a routine that asks, then
 * shows the answer or posts why it failed. For members, a system line in the circle's talk starts
 * a quiet renewal, which must not disturb what they are reading or typing.
 */
#include "features/social/circles/CircleDescription.h"

#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "features/social/GroupWordCheck.h"
#include "ui/framework/overlays/HandsRest.h"
#include "world/mediators/Asking.h"
#include "world/mediators/social/CharacterProfileCacheMediator.h"

namespace Tovanel::UI {

namespace {

using Events::SimpleNotificationEvent;

constexpr int32_t LeaveButton = 130010010;

}

void CircleDescription::OnCreated() {
    Wire(_addButton, [this] {
        // Members count here even before their profiles have come, since SetMembers makes an entry
        // for each id. A party of 4 opens the choice of people; one of 5 gets the notice.
        if (std::ssize(_listModel) < _kind.Capacity) return Transition(_toCollectPlayer);
        // As one who would join it is told, in the same words for both kinds.
        SimpleNotificationEvent::Post(
            *NotificationOf(Types::PartyGroupJoinResultCode::PartyGroupReachLimit, _kind.FirstJoinFailure));
    });
    WireRoutine(_leaveButton, Bind<&CircleDescription::LeaveRoutine>(this));
    WireRoutine(_acceptButton, Bind<&CircleDescription::AcceptRoutine>(this));
    WireRoutine(_rejectButton, Bind<&CircleDescription::RejectRoutine>(this));
    _sheet->OnClickIcon = [this] { Transition(_toSelectGroupIcon); };
    _sheet->OnCommentEntered = [this](const std::string& text) { Start(OnGroupCommentChanged(text)); };
    _characterListController->OnClickAction = [this](auto member) {
        OnClickCharacter(member->Simple.CharacterId);
    };
}

Routine<> CircleDescription::Setup(Circle circle, std::vector<int64_t> memberIds, Relation relation) {
    // Only a member edits, and the icon also needs a door to the window of icons.
    const bool mayEdit = relation == Relation::Belong;
    _sheet->SetEditable({.Comment = mayEdit, .Icon = mayEdit && _toSelectGroupIcon});
    _id = circle.Id;
    _sheet->SetName(circle.Name);
    _sheet->SetComment(circle.Comment);
    _sheet->SetIcon(circle.IconId);
    // Others do not listen to the talk, so their window is not renewed from here.
    if (mayEdit) {
        _talk.Register();
        _talk.Hear(&World::TalkAgencyMediator::NotifyTalk,
                   Bind<&CircleDescription::OnReceiveTalkNotify>(this));
    }
    // Reads the ids before they are moved into the load below. The capacity text and the invite
    // order are thus right while the profiles are still on their way.
    SetMembers(memberIds);
    co_await World::InTime(Start(LoadMembers(std::move(memberIds))));
}

void CircleDescription::Renew(const Circle& circle) {
    _sheet->SetName(circle.Name);
    // Not SetComment, which would overwrite what the player is typing.
    _sheet->RenewComment(circle.Comment);
    _sheet->SetIcon(circle.IconId);
}

void CircleDescription::SetMembers(const std::vector<int64_t>& ids) {
    _capacityText->Format(ids.size(), _kind.Capacity);
    std::vector<Types::SimpleProfile> unnamed;
    for (const int64_t id : ids) unnamed.push_back({.CharacterId = id});
    // The list controller is not told yet: rows are drawn only when LoadMembers has the profiles.
    _listModel = ListOf(unnamed);
}

// The system says in its talk who comes and goes.
void CircleDescription::OnReceiveTalkNotify(World::TalkValue room, const World::ChatSubstance& line) {
    // Talk of other rooms and ordinary chat lines pass without a request.
    if (room.Id == _id && line.Type == World::ChatSubstanceType::SystemMessage)
        _renewing.Start(*this, RenewQuietly());
}

Routine<> CircleDescription::RenewMembers(std::vector<int64_t> ids) {
    SetMembers(ids);
    co_await LoadMembers(std::move(ids), /*isQuiet*/ true);
}

Routine<> CircleDescription::LoadMembers(std::vector<int64_t> ids, bool isQuiet) {
    World::Receiver<World::CharacterProfileCacheMediator> cache;
    cache.Register();
    const auto profiles =
        co_await Ask(isQuiet ? cache->RequestSimpleProfileQuietly : cache->RequestSimpleProfile, ids);
    if (!profiles && !isQuiet) Events::NotifyNotLoaded();
    // The bare ids from SetMembers stay in the model, and the rows on screen stay as they were.
    if (!profiles) co_return;
    // A quiet renewal comes unasked, so it waits until the list is at rest before it changes the
    // rows.
    if (isQuiet) co_await ListRests(_characterListController->ScrollRect());
    _listModel = ListOf(*profiles);
    _characterListController->SetData(_listModel);
}

void CircleDescription::ApplyRelation(Relation relation, std::optional<int32_t> whyNoJoining) {
    // He may be the last for whom there was room.
    if (_isJoining) return;
    const bool belongs = relation == Relation::Belong;
    if (belongs) whyNoJoining.reset();
    // The mask is tested by bit: a caption with 1 is set for members, with 2 for others, and with
    // 3 for both. For one who can't join, the reason replaces each caption that he reads. Captions
    // of the other side keep their text.
    for (const auto& caption : _captions)
        if (caption.Value & (belongs ? 1 : 2))
            caption.UITextReference->SetText(
                UiText::Format(UiTextType::UiPartyGroup, whyNoJoining.value_or(caption.Id)));
    _addButton->Object().SetActive(belongs);
    _leaveButton->Object().SetActive(belongs);
    _acceptButton->Object().SetActive(!belongs);
    // The button stays in sight but can't be pressed, with the reason in the caption.
    _acceptButton->SetInteractable(!whyNoJoining);
    // Without an invitation there is nothing to reject, though joining is still offered.
    _rejectButton->Object().SetActive(relation == Relation::ReceivedInvitation);
}

void CircleDescription::CloseWith(int32_t notificationId) {
    SimpleNotificationEvent::Post(notificationId);
    CloseWindow();
}

// The window of icons always answers, and with the default for an icon that this client does not know. Who
// has only looked leaves the one that another member has chosen meanwhile.
void CircleDescription::SetGroupIconId(int32_t src) {
    // Compared with the icon that GetGroupIconId gave out, not with the one on the sheet now. If a
    // known icon 5 was offered and 5 comes back, nothing is sent, even when the sheet has been
    // renewed to 7 meanwhile.
    if (src != GroupUtility::NormalizeGroupIconId(_offeredIcon)) Start(UpdateRoutine({}, src));
}

Routine<> CircleDescription::OnGroupCommentChanged(std::string text) {
    const auto comment =
        co_await GroupWordCheck::WordCheckRoutine(text, Types::SystemWordCheckCategory::Post);
    // The former one takes the place of what is refused. What could not be checked or saved stays, to be sent
    // again.
    if (!comment) co_return _sheet->SetComment(_sheet->Comment());
    // Sends the text that the check gave back, not the one that was typed.
    if (comment->AreChecked) co_await UpdateRoutine(comment->Text, {});
}

Routine<> CircleDescription::UpdateRoutine(std::optional<std::string> comment,
                                           std::optional<int64_t> iconId) {
    // Held until the routine ends, so each way out releases it.
    const Busy busy;
    const auto updated = co_await AskUpdate(comment, iconId);
    if (!updated) co_return Events::NotifyNotSaved();
    // What was not sent stays as he has written it.
    if (comment) _sheet->SetComment(updated->Comment);
    // The sheet takes the server's answer, not the value sent, and only for the part that was
    // sent.
    if (iconId) _sheet->SetIcon(updated->IconId);
}

Routine<> CircleDescription::LeaveRoutine() {
    const int32_t button = co_await Events::DialogEvent::ShowAsync({
        .MasterDialogNotificationId = _kind.ConfirmLeave,
        .CommentFormatParameter = {_sheet->Name()},
        .MasterButtonIds = {Events::CommonButton::Cancel, LeaveButton},
        .DefaultButton = Events::CommonButton::Cancel,
    });
    // Any answer but the leave button, such as the default Cancel, ends it here with nothing asked
    // of the server.
    if (button != LeaveButton) co_return;
    // Taken only after the dialog has been answered, so that it does not last while the question
    // is open.
    const Busy busy;
    if (!co_await AskLeave()) co_return SimpleNotificationEvent::Post(_kind.NotLeft);
    SimpleNotificationEvent::Post(_kind.Left, {_sheet->Name()});
    CloseWindow();
}

Routine<> CircleDescription::AcceptRoutine() {
    const Busy busy;
    // Set before the request, for ApplyRelation can be called while the answer is awaited. A
    // failure clears it, so the buttons can change again; after a success it stays set while the
    // window closes.
    _isJoining = true;
    if (const auto failure = co_await AskJoin()) {
        _isJoining = false;
        co_return SimpleNotificationEvent::Post(*failure);
    }
    SimpleNotificationEvent::Post(_kind.Joined, {_sheet->Name()});
    CloseWindow();
}

Routine<> CircleDescription::RejectRoutine() {
    const Busy busy;
    // On failure the window stays open for another try. A success closes it without a notice.
    if (!co_await AskReject()) co_return SimpleNotificationEvent::Post(_kind.NotRejected);
    CloseWindow();
}

}
