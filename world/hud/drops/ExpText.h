#pragma once

#include "network/records/Drops.h"
#include "platform/drawing/materials/Material.h"
#include "platform/text/RichText.h"

namespace World {

using namespace Platform;

// "+120": the rarer the drop, the larger and the more precious.
class ExpText final : public Component {
  public:
    Ref<RichText> text;
    // Common, silver, gold, rainbow.
    std::vector<Asset<Material>> rarityMaterials;
    FIELDS(text, rarityMaterials);

    void Show(Types::DropExperienceBallRarity expBallRarity, Types::DropExperienceAmountRarity expTextRarity,
              int64_t value);
    void Hide();
    void FadeOut();

    bool IsEnable() const { return text->IsEnabled(); }
    void SetIsEnable(bool isEnable) { text->SetEnabled(isEnable); }
    Types::DropExperienceAmountRarity Rarity() const { return _expTextRarity; }

  private:
    Types::DropExperienceAmountRarity _expTextRarity{};
};

// From 0 for blue to 5 for rainbow. Platinum has no look of its own.
size_t StepOf(Types::DropExperienceBallRarity rarity);

}
