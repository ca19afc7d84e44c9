#pragma once

#include "platform/text/TextElement.h"
#include "ui/widgets/Gauge.h"

namespace Tovanel::UI {

// How far an item has grown; or that the player doesn't have it.
class ItemLevelView final : public Component {
  public:
    struct Growth {
        std::string GrowthType;
        int32_t Level = 1, MaxLevel = 1;
        int64_t ExperiencePoint = 0;

        // For the next level; 0 at the last.
        int64_t GetRequiredExp() const;
    };
    void Setup(const Growth& growth, bool isContained);

    FIELDS(AS(_levelRoot, "levelRoot"), AS(_notContainedRoot, "notContainedRoot"),
           AS(_levelText, "levelText"), AS(_maxLevelText, "maxLevelText"), AS(_expText, "expText"),
           AS(_expMaxLabel, "expMaxLabel"), AS(_expGauge, "expGauge"));

  private:
    Ref<SceneObject> _levelRoot, _notContainedRoot, _expMaxLabel;
    Ref<TextElement> _levelText, _maxLevelText, _expText;
    Ref<Gauge> _expGauge;
};

}
