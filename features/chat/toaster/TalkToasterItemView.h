#pragma once

#include "network/records/Groups.h"
#include "platform/text/TextElement.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/FaceIconView.h"
#include "world/mediators/talk/ChatSubstance.h"

namespace Tovanel::UI {

// One toast: who has written or invited, and a line of it.
class TalkToasterItemView final : public Component {
  public:
    // Said directly, in a group, in the party.
    void Setup(const World::ChatSubstance& message);
    void Setup(const World::ChatSubstance& message, const Types::Group& group);
    void Setup(const World::ChatSubstance& message, const Types::PartyGroup& party);
    void SetupGroupInvitation(const Types::Group& group);
    void SetupPartyInvitation(const Types::PartyGroup& party);

    FIELDS(_contentBase, _tint, _contentText, _nameText, AS(_faceIconView, "faceIcon"),
           AS(_groupIconView, "groupIcon"));

  private:
    // Without any picture.
    void Show(World::TalkType type, const std::string& name, const std::string& content);
    void ShowGroupIcon(int64_t iconId);

    Ref<Graphic> _contentBase;
    float _tint = 0;
    Ref<TextElement> _contentText, _nameText;
    Ref<FaceIconView> _faceIconView;
    Ref<AssetImage> _groupIconView;
};

}
