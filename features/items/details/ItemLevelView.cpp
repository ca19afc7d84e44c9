#include "features/items/details/ItemLevelView.h"

#include "data/masterdata/Growth.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/items/details/DescriptionTextReference.h"
#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(ItemLevelView);

namespace {

constexpr int32_t MaxLevelFormat = 70000010, RemainingFormat = 70000011;

}

int64_t ItemLevelView::Growth::GetRequiredExp() const {
    if (Level >= MaxLevel) return 0;
    return Data::Master().ItemGrowthTypeTable->RequiredExperience(GrowthType, Level);
}

void ItemLevelView::Setup(const Growth& growth, bool isContained) {
    using DescriptionTextReference::ToItemDetailText;
    _levelRoot->SetActive(isContained);
    _notContainedRoot->SetActive(!isContained);
    if (!isContained) return;

    const int64_t required = growth.GetRequiredExp();
    _levelText->SetText(std::to_string(growth.Level));
    _maxLevelText->SetText(Format(ToItemDetailText(MaxLevelFormat), growth.MaxLevel));
    // A rich material leaves a weapon with more than its level asks for.
    const int64_t remaining = std::max<int64_t>(required - growth.ExperiencePoint, 0);
    _expText->SetText(Format(ToItemDetailText(RemainingFormat), remaining));
    _expText->Object().SetActive(required > 0);
    _expMaxLabel->SetActive(required == 0);
    _expGauge->Set(required > 0 ? std::clamp(float(growth.ExperiencePoint) / float(required), 0.0f, 1.0f)
                                : 1);
}

}
