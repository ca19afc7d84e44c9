/*
 * Shows an amount of experience as text whose material follows the amount's rarity and whose size
 * grows with both rarities.
 */
#include "world/hud/drops/ExpText.h"

#include "platform/core/Format.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/CanvasAnimations.h"

namespace World {

COMPONENT(ExpText);

namespace {

constexpr float MinFontSize = 36, FontSizeCoEfficient = 4;

// The place of a rarity in the list. One that is not listed gives the length, which the remainder
// turns into 0, the first step.
template <class Rarity>
size_t StepAmong(std::initializer_list<Rarity> steps, Rarity rarity) {
    return size_t(std::ranges::find(steps, rarity) - steps.begin()) % steps.size();
}

}

size_t StepOf(Types::DropExperienceBallRarity rarity) {
    using enum Types::DropExperienceBallRarity;
    return StepAmong({Blue, Green, Red, Silver, Gold, Rainbow}, rarity);
}

void ExpText::Show(Types::DropExperienceBallRarity expBallRarity,
                   Types::DropExperienceAmountRarity expTextRarity, int64_t value) {
    using enum Types::DropExperienceAmountRarity;
    const size_t step = StepAmong({Common, Silver, Gold, Rainbow}, _expTextRarity = expTextRarity);
    text->SetMaterial(rarityMaterials.at(step).Shared());
    // A Gold ball is step 4 and a Silver amount step 1, which makes 36 + 16 + 1 = 53.
    text->SetFontSize(MinFontSize + FontSizeCoEfficient * float(StepOf(expBallRarity)) + float(step));
    text->SetText(Format("+{0}", value));
    // Brings back the alpha that an earlier fade has taken away.
    text->SetColor(Color(glm::vec3(text->GetColor()), 1));
    SetIsEnable(true);
}

void ExpText::Hide() {
    text->Object().SetLocalPosition(glm::vec3(0));
    SetIsEnable(false);
}

// Hide follows the fade, so the text is switched off and put back in its place once it is clear.
void ExpText::FadeOut() { AnimateAlpha(*text, 0, 0.3).OnComplete(Bind<&ExpText::Hide>(this)); }

}
