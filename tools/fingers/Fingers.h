#pragma once

#include <functional>
#include <glm/vec2.hpp>
#include <string>
#include <string_view>
#include <vector>

namespace Platform {
class SceneObject;
}

// Plays as a player does, through the real way of the input, and steps the loop meanwhile. A thing on the
// screen is named as for Sight::Find. What is still coming, moving or covered is waited for a few seconds;
// then the call throws, with all that is on the screen. Places are pixels from the lower left corner.
namespace Fingers {

bool Shows(std::string_view what);
Platform::SceneObject& WaitFor(std::string_view what, double seconds = 10);
void WaitUntilGone(std::string_view what, double seconds = 10);
void WaitUntil(const std::function<bool()>& condition, std::string_view what, double seconds = 10);
void Wait(double seconds);

// Where a finger reaches it; of several that can be reached, the one with this number.
glm::vec2 PlaceOf(std::string_view what, size_t number = 0);
// Where the main camera shows a thing of the field, at this height above its feet.
glm::vec2 PlaceOf(const Platform::SceneObject& thing, float height = 0);

struct Touchable {
    std::string Path;
    glm::vec2 Place;
    bool CanBeDragged;
};
// All that would answer a finger now.
std::vector<Touchable> Touchables();

// Of a button that is off it throws too. Tap(PlaceOf("Invite")) taps it all the same.
void Tap(std::string_view what, size_t number = 0);
void Tap(glm::vec2 place);
// Does not wait: false where no finger reaches it now.
bool TryTap(std::string_view what);
void Hold(std::string_view what, double seconds = 1, const std::function<void()>& beforeLifting = {});
void Drag(glm::vec2 from, glm::vec2 to, double seconds = 0.3);
// In the middle of the screen: away from the player brings things closer.
void TurnWheel(float notches);
void Type(std::string_view text);
void Return();
void Back();

// Draws the frame into a PNG file.
void SavePicture(const std::string& file);

// What makes one frame pass: a sixtieth of a second by hand, unless another is set.
void SetStep(std::function<void()> step);

}
