/*
 * Writes a skill's name, kana and description into three labels, and switches off the object of a
 * label whose text is empty, so that no old text stays and an unused label does not show.
 */
#include "world/hud/panel/ActiveDeckSkillInformationView.h"

#include "ui/widgets/helpers/UsualUtility.h"

namespace World {

COMPONENT(ActiveDeckSkillInformationView);

void ActiveDeckSkillInformationView::SetSkill(const std::string& name, const std::string& nameKana,
                                              const std::string& description, int32_t skillLevel) {
    const auto write = [](TextElement& label, const std::string& text) {
        label.Object().SetActive(!text.empty());
        label.SetText(text);
    };
    write(*_skillNameText, Tovanel::UI::UsualUtility::GetSkillName(name, skillLevel));
    write(*_skillNameKanaText, nameKana);
    write(*_skillDescriptionText, description);
}

}
