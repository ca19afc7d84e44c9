/*
 * Shows an item's level, its top level and how far its experience has come toward the next one.
 * Setup gets the goal from GetRequiredExp, where 0 means the last level, and picks the texts,
 * labels and gauge from that and from whether the player has the item.
 */
#include "features/items/details/ItemLevelView.h"

#include "data/masterdata/Growth.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/items/details/DescriptionTextReference.h"
#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(ItemLevelView);

namespace {

constexpr int32_t MaxLevelFormat = 70000010, RemainingFormat = 70000011, IsDueText = 70000012;

}

int64_t ItemLevelView::Growth::GetRequiredExp() const {
    if (Level >= MaxLevel) return 0;
    return Data::Master().ItemGrowthTypeTable->RequiredExperience(GrowthType, Level);
}

void ItemLevelView::Setup(const Growth& growth, std::optional<bool> isContained) {
    using DescriptionTextReference::EmptyMark, DescriptionTextReference::ToItemDetailText;
    const bool isKnown = isContained.has_value();
    // An empty isContained differs from false, so an unknown state keeps the level part up, with
    // dashes in it.
    _levelRoot->SetActive(isContained != false);
    _notContainedRoot->SetActive(isContained == false);

    const int64_t required = growth.GetRequiredExp();
    _levelText->SetText(isKnown ? std::to_string(growth.Level) : EmptyMark());
    _maxLevelText->SetText(Format(ToItemDetailText(MaxLevelFormat), growth.MaxLevel));
    // A rich material leaves a weapon with more than its level asks for.
    const int64_t remaining = required - growth.ExperiencePoint;
    _expText->SetText(remaining > 0 ? Format(ToItemDetailText(RemainingFormat), remaining)
                                    : ToItemDetailText(IsDueText));
    _expText->Object().SetActive(isKnown && required > 0);
    _expMaxLabel->SetActive(isKnown && required == 0);
    // 130 points of 100 give 1.3, clamped to a full gauge. At the last level required is 0, so the
    // division is skipped and the gauge is full.
    const float grown = required > 0 ? float(growth.ExperiencePoint) / float(required) : 1;
    _expGauge->Set(isKnown ? std::clamp(grown, 0.0f, 1.0f) : 0);
}

}
