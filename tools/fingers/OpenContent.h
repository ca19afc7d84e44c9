#pragma once

#include <string>

#include "platform/core/Error.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Sight.h"
#include "tools/fingers/Fingers.h"

// Opens the main menu, leafs through its stack of cards and taps the one of this content, such as "Job". The
// stack begins at the content that was last open, so it is leafed through both ways.
inline void OpenContent(const std::string& content) {
    using namespace Platform;
    const auto tapIfUncovered = [&] {
        const std::vector<SceneObject*> own = Sight::Find(content + "Card/Head");
        if (own.empty()) return false;
        const glm::vec2 middle = Sight::PlaceOf(*own.front())->Center();
        const std::vector<SceneObject*> heads = Sight::Find("MenuList/Head");
        const auto inFront = std::ranges::find(heads, own.front()) + 1;
        if (inFront != heads.end() && Sight::PlaceOf(**inFront)->Max().y >= middle.y) return false;
        Fingers::Tap(middle);
        return true;
    };
    constexpr int Leafings = 8;
    constexpr glm::vec2 Upper{20, 1700}, Lower{20, 1100};
    Fingers::Tap("MenuButton");
    Fingers::WaitFor("MenuHeader");
    for (int i = 0; i < 3 * Leafings; ++i) {
        Fingers::Wait(1);
        if (tapIfUncovered()) return;
        if (i < Leafings) {
            Fingers::Drag(Upper, Lower, 0.6);
        } else {
            Fingers::Drag(Lower, Upper, 0.6);
        }
    }
    throw Error("The menu has no card for " + content + '\n' + Sight::Tree());
}
