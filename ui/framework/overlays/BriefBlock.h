#pragma once

#include <optional>

#include "app/session/ProcessingScreen.h"
#include "platform/scene/SceneObject.h"
#include "ui/framework/overlays/TouchBlock.h"
#include "world/mediators/Asking.h"

namespace Tovanel::UI {

// For pages that stand in the field: touches wait for what a page loads, but a silent server must not take
// the field from the player.
//     co_await BlockBriefly(_loading.Start(*this, Load()));
template <class Wait>
Platform::Routine<> BlockBriefly(Wait loading) {
    constexpr double longestSeconds = 1;
    const TouchBlock block;
    co_await World::EndsInTime(loading, longestSeconds);
}

// Shows that such a page is awaited, as long as the player looks at it: he may go on to another.
//     co_await BusyWhileSeen(_sheet->Object(), loading);
template <class Wait>
Platform::Routine<> BusyWhileSeen(Platform::Ref<Platform::SceneObject> page, Wait loading) {
    std::optional<BusyIfSlow> slow;
    const auto isOver = [&] {
        const bool isSeen = page && page->IsActiveInHierarchy();
        if (!isSeen) slow.reset();
        if (isSeen && !slow) slow.emplace();
        return loading.Ready();
    };
    co_await World::HappensInTime(isOver, World::AnswerSeconds);
}

}
