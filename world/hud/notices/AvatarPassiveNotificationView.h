#pragma once

#include "network/records/Obtained.h"
#include "platform/text/TextElement.h"

namespace Tovanel::UI {

using namespace Platform;

// Announces a passive that the avatar's wardrobe has earned. The animation beside it has the state "Notify".
class AvatarPassiveNotificationView : public Component {
  public:
    // Ends when it is gone again; at once where a master row is missing.
    Routine<> Notify(Types::DisplayAvatarPassive displayAvatarPassive);
    // One after the other.
    Routine<> Show(std::vector<Types::DisplayAvatarPassive> passives);
    // Nothing uses it yet.
    bool IsPlayingAnimation() const;

    FIELDS(_passiveNameText, _passiveApplyConditionText);

  private:
    Ref<TextElement> _passiveNameText, _passiveApplyConditionText;
};

}
