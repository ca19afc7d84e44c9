#pragma once

#include <optional>
#include <string>

#include "data/events/GameEvents.h"

namespace Tovanel::UI {

// What a toast says.
struct ToasterInfo {
    enum class Category { Mission, ObtainItem };
    enum class BackgroundStyle { None, Rare };
    enum class BalloonStyle { None, Progress, Clear, New, LevelUp, Rare };

    Category Kind = Category::Mission;
    BackgroundStyle Background = BackgroundStyle::None;
    std::string Description;
    // The same without the total, which may have changed by the time that a late one is seen.
    std::string LateDescription;
    BalloonStyle Balloon = BalloonStyle::None;
    // For the text of the balloon.
    int32_t CurrentProgress = 0, NecessaryProgress = 0;
};

// None for what is worth no toast, or lacks its master row.
std::optional<ToasterInfo> ToastFor(const Events::MissionProgressUpdateEvent& event);
std::optional<ToasterInfo> ToastFor(const Events::MissionClearEvent& event);
std::optional<ToasterInfo> ToastFor(const Events::ConsumeDropItemCompleteEvent& event);
std::optional<ToasterInfo> ToastFor(const Events::HarvestObtainedFoodMaterialInfo& material);

}
