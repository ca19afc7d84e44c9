#pragma once

#include <optional>

#include "platform/text/TextElement.h"
#include "ui/widgets/Gauge.h"

namespace Tovanel::UI {

// How far an item has grown; or that the player doesn't have it. Dashes stand there while neither is known.
class ItemLevelView final : public Component {
  public:
    struct Growth {
        std::string GrowthType;
        int32_t Level = 1, MaxLevel = 1;
        int64_t ExperiencePoint = 0;

        // For the next level; 0 at the last.
        int64_t GetRequiredExp() const;
    };
    void Setup(const Growth& growth, std::optional<bool> isContained);

    FIELDS(_levelRoot, _notContainedRoot, _levelText, _maxLevelText, _expText, _expMaxLabel, _expGauge);

  private:
    Ref<SceneObject> _levelRoot, _notContainedRoot, _expMaxLabel;
    Ref<TextElement> _levelText, _maxLevelText, _expText;
    Ref<Gauge> _expGauge;
};

}
