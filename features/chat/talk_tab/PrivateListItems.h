#pragma once

#include <optional>

#include "network/records/Chat.h"
#include "network/records/Profiles.h"
#include "platform/text/TextElement.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/FaceIconView.h"
#include "ui/widgets/UIButton.h"
#include "world/mediators/talk/ChatSubstance.h"

namespace Tovanel::UI {

// A room as the lists show it.
struct ChatRoomPlus {
    Types::ChatRoom Room;
    std::string Name;          // the group's, or the other player's
    int64_t CharacterId = -1;  // the other player
    std::optional<Types::SimpleProfile> Profile{};
};

namespace ChatRoomPlusExt {
ChatRoomPlus ToChatRoomPlus(const Types::ChatRoom& room, std::optional<Types::SimpleProfile> profile = {});
}

// A row for a group or a direct room.
class PrivateListItemBase : public Component {
  public:
    Delegate<void(const ChatRoomPlus&)> OnClick, OnClickOption;

    void OnCreated() override;
    FIELDS(_button, _optionButton, _nodeGroup, _nameGroup, _iconGroup, _nodeDirect, _nameDirect, _jobDirect,
           _levelDirect, _iconDirect, _messageText);

  protected:
    // All but the last message.
    void Show(const ChatRoomPlus& src, std::string_view jobLevelPrefix);

    ChatRoomPlus _model;
    Ref<TextElement> _messageText;

  private:
    Ref<UIButton> _button, _optionButton;
    Ref<SceneObject> _nodeGroup, _nodeDirect;
    Ref<TextElement> _nameGroup, _nameDirect, _levelDirect;
    Ref<AssetImage> _iconGroup;
    Ref<Image> _jobDirect;
    Ref<FaceIconView> _iconDirect;
};

// With the last message on one line, which it keeps up to date, and a new mark.
class PrivateListItemMiniView final : public PrivateListItemBase {
  public:
    void SetupItem(const ChatRoomPlus& src);
    void SetVisibleNewMark(bool visible) { _imageNewMark->SetActive(visible); }
    // Hears of every room, and takes what is its own.
    void OnReceiveTalkNotify(World::TalkValue room, const World::ChatSubstance& substance);

    FIELDS_AFTER(PrivateListItemBase, _imageNewMark);

  private:
    Ref<SceneObject> _imageNewMark;
};

// With the whole last message, and its time.
class PrivateListItem final : public PrivateListItemBase {
  public:
    // Nothing uses it yet.
    void SetupItem(const ChatRoomPlus& src);

    FIELDS_AFTER(PrivateListItemBase, _timeText);

  private:
    Ref<TextElement> _timeText;
};

}
