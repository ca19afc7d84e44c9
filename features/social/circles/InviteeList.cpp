/*
 * Keeps the people to invite in step with the rows, the count and the text for an empty list.
 * Additions come through SetCharacters and removals through a row's delete button; both end in
 * UpdateList, which derived windows extend.
 */
#include "features/social/circles/InviteeList.h"

#include "data/events/DialogEvents.h"

namespace Tovanel::UI {

namespace {

constexpr int64_t MostAtOnce = 49;

}

void InviteeList::OnCreated() {
    Wire(_addButton, [this] { Transition(_toSelectNewGroupMember); });
    Wire(_cancelButton, [this] { CloseWindow(); });
    _characterListController->OnClickAction = [this](auto character) {
        ToProfile(character->Simple.CharacterId);
    };
    _characterListController->OnClickDeleteAction = [this](auto character) {
        // The handler has its own copy of the entry, so erasing can't change the value it compares
        // with.
        std::erase(_listInvite, character);
        UpdateList();
    };
}

void InviteeList::SetCharacters(CharacterList src) {
    // Adds without looking for duplicates, relying on the picker to leave out whom GetInviteOrder
    // already lists.
    _listInvite.insert(_listInvite.end(), src.begin(), src.end());
    UpdateList();
}

void InviteeList::UpdateList() {
    _characterListController->SetData(_listInvite);
    _capacityText->Format(_listInvite.size());
    _goZeroContentsText->SetActive(_listInvite.empty());
}

bool InviteeList::CheckCount() const {
    // 49 people pass, 50 are refused.
    if (std::ssize(_listInvite) <= MostAtOnce) return true;
    Events::SimpleNotificationEvent::Post(_kind.TooManyInvited, {MostAtOnce});
    return false;
}

Routine<> InviteeList::TellNotInvited(std::vector<int64_t> failedCharacterIds) {
    if (failedCharacterIds.empty()) co_return;
    std::string names;
    for (const auto& character : GroupUtility::Intersect(_listInvite, failedCharacterIds))
        names += (names.empty() ? "" : "\n") + character->Simple.CharacterName;
    co_await Events::DialogEvent::ShowAsync({.MasterDialogNotificationId = _kind.NotInvited,
                                             .CommentFormatParameter = {names},
                                             .MasterButtonIds = {Events::CommonButton::Ok}});
}

}
