#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/core/Bounds.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/Template.h"

namespace Platform {
class Sprite;
class TextElement;
class Texture;
}

// Small things that many screens need.
namespace Tovanel::UI::UsualUtility {

using namespace Platform;

// A pool grows to the longest list that was shown: hide all, then take them from 0 upwards.
template <class T>
T& RecycleInstantiate(std::vector<Ref<T>>& pool, size_t index, const Asset<T>& original,
                      SceneObject& parent) {
    if (index >= pool.size()) {
        index = pool.size();
        pool.emplace_back(Instantiate(original, &parent));
    }
    pool[index]->Object().SetActive(true);
    return *pool[index];
}
template <class T>
void HideAll(const std::vector<Ref<T>>& pool) {
    for (const Ref<T>& view : pool) view->Object().SetActive(false);
}

// Not if its object is switched off before.
void EndOfFrameAction(Component& self, Delegate<void()> action);

// Null where the load has failed. The picture stays loaded while anybody holds it.
void LoadSprite(const std::string& filePath, Delegate<void(std::shared_ptr<Sprite>)> onComplete);
// Nothing uses it yet.
void LoadTexture(const std::string& filePath, Delegate<void(std::shared_ptr<Texture>)> onComplete);

std::string GetDistanceText(float distance);
// With its level, from 1 on.
std::string GetSkillName(const std::string& skillName, int32_t skillLevel);

// These measure `str` as `text` would lay it out.
std::string TrimStringByLinage(TextElement& text, const std::string& str, int32_t lmLine);
// What fits with a character to spare; none where all of it does.
std::optional<std::string> GetStringWithinHorizontalRange(TextElement& text, const std::string& str,
                                                          float width);
std::string TruncateAsSingleLine(TextElement& text, const std::string& str, const std::string& separator,
                                 float width, const std::string& suffix);
// An empty text has no height. Without a width, that of the element counts.
glm::vec2 CalcTextSize(TextElement& text, const std::string& str, std::optional<float> maxWidth = {});

// Around those that are switched on, in the places of `root`. Nothing uses it yet.
Bounds3 CalculateRelativeRectTransformBounds(const SceneObject& root,
                                             std::span<const Component* const> behaviours);

}
