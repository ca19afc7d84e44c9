#pragma once

#include <string>

#include "platform/text/TextElement.h"
#include "world/hud/panel/InformationWindow.h"

namespace World {

// Explains the skill of the weapon or the food that is held.
class ActiveDeckSkillInformationView final : public InformationWindow {
  public:
    // Level 0 is not written.
    void SetSkill(const std::string& name, const std::string& nameKana, const std::string& description,
                  int32_t skillLevel);

    FIELDS_AFTER(InformationWindow, _skillNameText, _skillNameKanaText, _skillDescriptionText);

  private:
    Ref<TextElement> _skillNameText, _skillNameKanaText, _skillDescriptionText;
};

}
