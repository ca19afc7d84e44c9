/*
 * Turns a chat room into a row of a list. ToChatRoomPlus picks the name and the other player out
 * of the raw room, the shared Show fills in all but the last message, and the two kinds of row add
 * that in their own way. A row keeps the model it last showed, and clicks and incoming messages
 * are judged by it.
 */
#include "features/chat/talk_tab/PrivateListItems.h"

#include "app/session/AccountAgent.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/chat/talk_tab/TalkLook.h"
#include "features/social/GroupUtility.h"
#include "features/social/characters/CharacterBarBase.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "ui/cards/MasterDataTableUtility.h"
#include "ui/cards/RecordExtensions.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

COMPONENT(PrivateListItemMiniView);
COMPONENT(PrivateListItem);

using Types::ChatCategory;

ChatRoomPlus ChatRoomPlusExt::ToChatRoomPlus(const Types::ChatRoom& room,
                                             std::optional<Types::SimpleProfile> profile) {
    ChatRoomPlus plus{.Room = room, .Profile = std::move(profile)};
    if (room.Category == ChatCategory::Group) plus.Name = room.Name;
    const auto* const other = ChatRoomExt::OtherCharacter(room, App::AccountAgent::CurrentCharacterId());
    // A direct room whose other player can't be found keeps an empty name and the id -1, which
    // callers take for "no player".
    if (room.Category == ChatCategory::Direct && other) {
        plus.Name = other->Name;
        plus.CharacterId = other->CharacterId;
    }
    return plus;
}

void PrivateListItemBase::OnCreated() {
    // The handler gets a copy, so its argument stays whole even if the click leads to this row
    // being set up for another room.
    Wire(_button, [this] { OnClick(ChatRoomPlus(_model)); });
    Wire(_optionButton, [this] { OnClickOption(ChatRoomPlus(_model)); });
}

void PrivateListItemBase::Show(const ChatRoomPlus& src, std::string_view jobLevelPrefix) {
    _model = src;
    const bool isGroup = src.Room.Category == ChatCategory::Group;
    const bool isDirect = src.Room.Category == ChatCategory::Direct;
    _nodeGroup->SetActive(isGroup);
    _nodeDirect->SetActive(isDirect);
    if (isGroup) {
        _nameGroup->SetText(src.Name);
        _iconGroup->Setup(GroupUtility::IconAddress(src.Room.IconId));
    }
    if (!isDirect) return;

    _nameDirect->SetText(src.Name);
    // Rows are used again for other rooms. Without this, a player whose profile has not come would
    // wear the job icon of the one shown before.
    _jobDirect->SetSprite(nullptr);
    if (!src.Profile) {
        _iconDirect->Unsetup();
        return _levelDirect->SetText("");
    }
    const auto* const job = Data::Master().JobTable->Find(int32_t(src.Profile->MasterJobId));
    _jobDirect->SetSprite(MasterDataTableUtility::JobVisual(job).JobIcon.Shared());
    _iconDirect->Setup(src.Profile->Avatar);
    // The prefix goes straight before the number: "LV." and level 60 give "LV.60".
    _levelDirect->SetText(std::string(jobLevelPrefix) + std::to_string(src.Profile->JobLevel));
}

void PrivateListItemMiniView::SetupItem(const ChatRoomPlus& src) {
    Show(src, "<cspace=-3>Lv.<cspace=-2>");
    ShowOnOneLine(*_messageText, src.Room.LastMessage.value_or(""));
}

void PrivateListItemMiniView::OnReceiveTalkNotify(World::TalkValue room,
                                                  const World::ChatSubstance& substance) {
    // Compared with the model of the moment, so a row that now shows another room follows that one
    // without subscribing anew.
    if (room.Type == World::TalkType::Party || room != ChatRoomExt::TalkValue(&_model.Room)) return;
    const bool isSystems = substance.Type == World::ChatSubstanceType::SystemMessage;
    ShowOnOneLine(*_messageText, isSystems ? "" : TalkLook::Summary(substance));
}

void PrivateListItem::SetupItem(const ChatRoomPlus& src) {
    Show(src, "LV.");
    _messageText->SetText(src.Room.LastMessage.value_or(""));
    // A time without words would say nothing, so both must be there.
    const bool hasTime = !_messageText->Text().empty() && src.Room.LastMessagedAt;
    _timeText->SetText(hasTime ? FormatDate("MM/dd HH:mm", Clock::LocalTime(*src.Room.LastMessagedAt)) : "");
}

}
