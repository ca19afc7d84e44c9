/*
 * Helpers for deferred actions, loading pictures, wording and measuring texts, and bounds. The
 * text functions lay a string out with a copy of the element's settings, so that the element
 * itself is not changed, and then read lines, character places or sizes from the result. Layout
 * works in canvas pixels while callers give and get the element's units, hence the scaling by
 * PixelsPerUnit.
 */
#include "ui/widgets/helpers/UsualUtility.h"

#include <cmath>

#include "assets/AssetSystem.h"
#include "assets/operations/OwnedHandle.h"
#include "platform/core/Text.h"
#include "platform/core/Waits.h"
#include "platform/drawing/pictures/Sprite.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Rectangle.h"
#include "ui/widgets/UiText.h"

namespace Tovanel::UI::UsualUtility {

namespace {

constexpr int32_t DistanceFormat = 10000040, SkillNameWithLevelFormat = 10000050;

Routine<> AtEndOfFrame(Delegate<void()> action) {
    co_await EndOfFrame();
    action();
}

template <class Picture>
void Load(const std::string& filePath, Delegate<void(std::shared_ptr<Picture>)> onComplete) {
    using Handle = Foundation::AsyncOperationHandle<Asset<Picture>>;
    Foundation::AssetSystem::LoadAssetAsync<Picture>(filePath).CompletedT([onComplete](Handle done) {
        // Owns the handle from here on, so a failed load is let go as well when this callback is
        // done with it.
        const auto owner = std::make_shared<Foundation::OwnedHandle<Asset<Picture>>>(done);
        if (!owner->HasSucceeded()) return onComplete(nullptr);
        // The last holder of the picture gives the load back.
        const auto both = std::make_shared<std::pair<decltype(owner), Asset<Picture>>>(owner, done.Result());
        // This shared pointer points to the picture but counts references on the pair, so handle
        // and asset live exactly as long as the picture has holders.
        onComplete(std::shared_ptr<Picture>(both, both->second.Get()));
    });
}

// In the pixels of the element's canvas, from its left edge.
TextLayout LayOut(TextElement& text, const std::string& str, float width, bool wraps) {
    TextSettings settings = text.Settings();
    settings.Anchor = TextAnchor::UpperLeft;
    settings.Pivot = {0, 1};
    settings.Wrap = wraps;
    return TextLayout::Make(str, settings, {width, 0});
}

}

void EndOfFrameAction(Component& self, Delegate<void()> action) {
    self.Start(AtEndOfFrame(std::move(action)));
}

void LoadSprite(const std::string& filePath, Delegate<void(std::shared_ptr<Sprite>)> onComplete) {
    Load(filePath, std::move(onComplete));
}

void LoadTexture(const std::string& filePath, Delegate<void(std::shared_ptr<Texture>)> onComplete) {
    Load(filePath, std::move(onComplete));
}

std::string GetDistanceText(float distance) {
    // Rounds down, so 12.7 gives 12 and -0.5 gives -1. Infinity, NaN and values too large for the
    // conversion fail the comparison and give 0.
    const int64_t whole = std::abs(distance) < 1e18f ? int64_t(std::floor(distance)) : 0;
    return Format(UiText::Reference(UiTextType::UiCommonText, DistanceFormat).value_or("{0}"), whole);
}

std::string GetSkillName(const std::string& skillName, int32_t skillLevel) {
    const auto format = UiText::Reference(UiTextType::UiCommonText, SkillNameWithLevelFormat);
    return format && skillLevel > 0 ? Format(*format, skillName, skillLevel) : skillName;
}

std::string TrimStringByLinage(TextElement& text, const std::string& str, int32_t lmLine) {
    const TextLayout layout = LayOut(text, str, text.GetRectangle().Width(), text.Wraps());
    // `lmLine` is the number of lines to keep, as the line with that index is the first to go. A
    // text with no more lines than that comes back whole.
    if (lmLine < 0 || lmLine >= int32_t(layout.Lines.size())) return str;
    return std::string(CutUtf16(str, std::max(layout.Lines[size_t(lmLine)].First - 1, 0)));
}

std::optional<std::string> GetStringWithinHorizontalRange(TextElement& text, const std::string& str,
                                                          float width) {
    // One font size is held back, then the rest is turned into layout pixels: width 200, font size
    // 20 and 2 pixels per unit give 360.
    const float limit = text.PixelsPerUnit() * (width - text.FontSize());
    // Wrapping has to be off, or characters would start again at the left and never reach the
    // limit.
    const TextLayout layout = LayOut(text, str, width, false);
    for (size_t i = 0; i < layout.Characters.size(); ++i)
        if (layout.Characters[i].X + layout.Characters[i].Width > limit)
            return std::string(CutUtf16(str, int(i)));
    return std::nullopt;
}

std::string TruncateAsSingleLine(TextElement& text, const std::string& str, const std::string& separator,
                                 float width, const std::string& suffix) {
    constexpr const char* LineBreaks = "\r\n";
    std::string joined;
    // Runs of line breaks become one separator, and those at either end vanish: "\na\r\n\nb" with
    // ", " gives "a, b". After the last piece `to` is npos; substr then takes the rest, and the
    // next search ends the loop.
    for (size_t from = str.find_first_not_of(LineBreaks); from != std::string::npos;) {
        const size_t to = str.find_first_of(LineBreaks, from);
        joined += (joined.empty() ? "" : separator) + str.substr(from, to - from);
        from = str.find_first_not_of(LineBreaks, to);
    }
    const std::optional<std::string> cut = GetStringWithinHorizontalRange(text, joined, width);
    // The suffix is added only after a cut and is not measured itself.
    return cut ? *cut + suffix : joined;
}

glm::vec2 CalcTextSize(TextElement& text, const std::string& str, std::optional<float> maxWidth) {
    const float width = maxWidth.value_or(text.GetRectangle().Width()), scale = text.PixelsPerUnit();
    const TextLayout layout = LayOut(text, str, width, text.Wraps());
    // The width never exceeds the one allowed, even if the layout would like more.
    return {std::min(layout.PreferredWidth / scale, width), str.empty() ? 0 : layout.PreferredHeight / scale};
}

Bounds3 CalculateRelativeRectTransformBounds(const SceneObject& root,
                                             std::span<const Component* const> behaviours) {
    std::vector<const Rectangle*> rectangles;
    // Components that are switched off are skipped before their rectangle is asked for, so only
    // enabled ones need to have one.
    for (const Component* behaviour : behaviours)
        if (behaviour->IsEnabled()) rectangles.push_back(&Need(behaviour->Object().Get<Rectangle>()));
    return BoundsFrom(root, rectangles);
}

}
