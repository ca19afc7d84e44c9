/*
 * Fills one toast from a message or an invitation. Each public method first calls Show, which sets
 * colour, name and text and switches both pictures off, and then switches on the one that suits: a
 * face for a direct message, an icon for a group or party. The order matters, since Show would
 * hide a picture set before it.
 */
#include "features/chat/toaster/TalkToasterItemView.h"

#include "features/chat/talk_tab/TalkLook.h"
#include "features/social/GroupUtility.h"
#include "features/social/characters/CharacterBarBase.h"
#include "platform/scene/ComponentFields.h"
#include "ui/cards/RecordExtensions.h"

namespace Tovanel::UI {

COMPONENT(TalkToasterItemView);

using World::ChatSubstance;
using World::TalkType;

namespace {

constexpr int32_t GroupInvitationTextId = 100084020, PartyInvitationTextId = 100084030;

// A system message has no sender to picture, so its toast stays without a face or an icon.
bool HasSender(const ChatSubstance& message) {
    return message.Type != World::ChatSubstanceType::SystemMessage;
}

}

void TalkToasterItemView::Setup(const ChatSubstance& message) {
    Show(message.TalkValue.Type, message.CharacterName.value_or(""), TalkLook::Summary(message));
    _faceIconView->Object().SetActive(HasSender(message));
    // The avatar may be missing even when there is a sender. The face is then shown without being
    // set up here.
    if (HasSender(message) && message.Avatar) _faceIconView->Setup(*message.Avatar);
}

void TalkToasterItemView::Setup(const ChatSubstance& message, const Types::Group& group) {
    Show(message.TalkValue.Type, group.Name, TalkLook::Summary(message));
    if (HasSender(message)) ShowGroupIcon(group.MasterGroupIconId);
}

void TalkToasterItemView::Setup(const ChatSubstance& message, const Types::PartyGroup& party) {
    Show(message.TalkValue.Type, party.Name, TalkLook::Summary(message));
    if (HasSender(message)) ShowGroupIcon(PartyGroupExt::MasterPartyIconId());
}

void TalkToasterItemView::SetupGroupInvitation(const Types::Group& group) {
    Show(TalkType::Group, group.Name, TalkLook::Text(GroupInvitationTextId));
    ShowGroupIcon(group.MasterGroupIconId);
}

void TalkToasterItemView::SetupPartyInvitation(const Types::PartyGroup& party) {
    Show(TalkType::Party, party.Name, TalkLook::Text(PartyInvitationTextId));
    ShowGroupIcon(PartyGroupExt::MasterPartyIconId());
}

void TalkToasterItemView::Show(TalkType type, const std::string& name, const std::string& content) {
    // The tint is worked out from the colour that the base has at this moment, so a second call on
    // the same view would start from the tinted colour.
    _contentBase->SetColor(TalkLook::Tinted(_contentBase->GetColor(), type, _tint));
    _nameText->SetText(name);
    ShowOnOneLine(*_contentText, content);
    _faceIconView->Object().SetActive(false);
    _groupIconView->Object().SetActive(false);
}

void TalkToasterItemView::ShowGroupIcon(int64_t iconId) {
    _groupIconView->Object().SetActive(true);
    _groupIconView->Setup(GroupUtility::IconAddress(iconId));
}

}
