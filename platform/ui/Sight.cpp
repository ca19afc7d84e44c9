/*
 * Reports what of the canvases can be seen at the moment: as a list, as matches for a text or
 * path, or as an indented tree. The walks start at the root canvases and drop a branch at the
 * first hidden object, so what they reach has no hidden object above it up to that root. PlaceOf()
 * gives the box on the screen, and Find() and Tree() use it to pass over what lies outside. It can
 * also be called alone, and therefore checks the objects above by itself.
 */
#include "platform/ui/Sight.h"

#include <algorithm>

#include "platform/core/Format.h"
#include "platform/drawing/Camera.h"
#include "platform/system/Device.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Rectangle.h"
#include "platform/ui/controls/Pressable.h"

namespace Platform::Sight {

namespace {

constexpr float Faintest = 0.02f;

bool IsHiddenHere(const SceneObject& object) {
    const auto* const canvas = object.Get<Canvas>();
    const auto* const group = object.Get<CanvasGroup>();
    // Looks at this object's own components; callers cover those above. A disabled canvas hides,
    // whereas a disabled group has no say over the alpha.
    return !object.IsActiveInHierarchy() || object.IsDying() || (canvas && !canvas->IsEnabled()) ||
           (group && group->IsEnabled() && group->Alpha() < Faintest);
}

// Without its markup.
std::string TextOf(const SceneObject& object) {
    const auto* const element = object.Get<TextElement>();
    if (!element || !element->IsEnabled() || element->GetColor().a < Faintest) return {};
    std::string plain;
    const std::string& text = element->Text();
    for (size_t i = 0; i < text.size(); ++i) {
        // Skips from a bracket to its partner, so "a<b>c" reads "ac". A bracket that is not closed
        // stays in the text.
        const size_t end = element->HasMarkup() && text[i] == '<' ? text.find('>', i) : std::string::npos;
        if (end != std::string::npos) {
            i = end;
        } else {
            // A line break would split the object's single line in Tree().
            plain += text[i] == '\n' ? ' ' : text[i];
        }
    }
    return plain;
}

void Collect(SceneObject& object, std::vector<SceneObject*>& to) {
    if (IsHiddenHere(object)) return;
    to.push_back(&object);
    for (SceneObject* child : object.Children()) Collect(*child, to);
}

std::vector<SceneObject*> Roots() {
    Canvas::FollowAll();
    std::vector<SceneObject*> roots;
    for (Canvas* canvas : Canvas::Shown()) {
        // Nested canvases are met on the way down from their root and would otherwise be listed
        // twice.
        if (canvas->IsRoot()) roots.push_back(&canvas->Object());
    }
    return roots;
}

bool StandsBelow(const SceneObject& object, std::string_view path) {
    for (const SceneObject* above = object.Parent(); above && !path.empty(); above = above->Parent()) {
        // Compares the path from its end upwards and may skip objects in between: "Shop/List" fits
        // below List, Panel, Shop. Without a slash, npos + 1 wraps to 0 and the whole rest is the
        // name. An empty path fits everywhere.
        const size_t slash = path.rfind('/');
        if (above->Name() != path.substr(slash + 1)) continue;
        path = path.substr(0, slash == std::string_view::npos ? 0 : slash);
    }
    return path.empty();
}

std::string WhyOff(const SceneObject& object) {
    const auto* const control = object.Get<Pressable>();
    if (!control || control->IsInteractable()) return {};
    // A group is looked for if the control itself is switched on; otherwise its own switch is the
    // reason.
    const CanvasGroup* const group = control->Interactable() ? CanvasGroup::Forbidding(object) : nullptr;
    return group ? "  off by " + group->Object().Name() : "  off";
}

std::string Lines(SceneObject& object, size_t depth) {
    if (IsHiddenHere(object)) return {};
    std::string below;
    // The children come first, as an object that shows nothing itself gets a line just to hold
    // theirs.
    for (SceneObject* child : object.Children()) below += Lines(*child, depth + 1);
    const std::optional<Rect> place = PlaceOf(object);
    const auto* const graphic = object.Get<Graphic>();
    const bool shows = place && graphic && graphic->IsEnabled();
    if (!shows && below.empty()) return {};
    std::string line = std::string(depth, ' ') + object.Name();
    if (const std::string text = TextOf(object); !text.empty()) line += " \"" + text + '"';
    if (shows) {
        line += Format("  {0},{1} {2}x{3}", std::lround(place->X),
                       std::lround(Device::ScreenHeight() - place->YMax()), std::lround(place->Width),
                       std::lround(place->Height));
    }
    return line + WhyOff(object) + '\n' + below;
}

}

std::optional<Rect> PlaceOf(const SceneObject& object) {
    const auto* const rectangle = object.Get<Rectangle>();
    const auto* const canvas = object.GetAbove<Canvas>();
    if (!rectangle || !canvas) return {};
    for (const SceneObject* at = &object; at; at = at->Parent()) {
        if (IsHiddenHere(*at)) return {};
    }
    const Camera* camera = canvas->TouchCamera();
    // A canvas in the world without a touch camera is seen through the main one. For an overlay
    // the camera stays null, and world places are taken as points of the screen.
    if (!camera && !canvas->IsOverlay()) camera = Camera::Main();
    glm::vec2 min(1e9f), max(-1e9f);
    for (const glm::vec3& corner : rectangle->WorldCorners()) {
        const glm::vec2 point = camera ? camera->ToScreen(corner) : corner;
        // The upright box around the corners, so a turned rectangle gets a larger one. It is not
        // cut at the screen's border.
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    const Rect place = Rect::Between(min, max);
    const Rect screen{0, 0, float(Device::ScreenWidth()), float(Device::ScreenHeight())};
    return screen.Overlaps(place) ? std::optional(place) : std::nullopt;
}

std::vector<SceneObject*> All() {
    std::vector<SceneObject*> all;
    for (SceneObject* root : Roots()) Collect(*root, all);
    return all;
}

std::vector<SceneObject*> Find(std::string_view what) {
    std::vector<SceneObject*> exact, containing;
    const size_t slash = what.rfind('/');
    const std::string_view last = what.substr(slash + 1);
    const std::string_view path = what.substr(0, slash == std::string_view::npos ? 0 : slash);
    for (SceneObject* object : All()) {
        const std::string text = TextOf(*object);
        // The whole text is compared first, since it may contain a slash itself. Otherwise
        // "Shop/Buy" looks for the name or text "Buy" somewhere below "Shop".
        const bool is =
            text == what || ((object->Name() == last || text == last) && StandsBelow(*object, path));
        const bool contains = text.find(what) != std::string::npos ||
                              (text.find(last) != std::string::npos && StandsBelow(*object, path));
        if ((is || contains) && PlaceOf(*object)) (is ? exact : containing).push_back(object);
    }
    // Partial matches count when there is no exact one, so "Buy" does not also return "Buy all".
    return exact.empty() ? containing : exact;
}

std::string Tree() {
    std::string tree;
    // A branch that shows nothing gives an empty string, so the tree holds no lines for it.
    for (SceneObject* root : Roots()) tree += Lines(*root, 0);
    return tree;
}

}
