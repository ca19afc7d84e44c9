/*
 * Draws one card of the menu and moves it, within the list and to and from the full screen.
 * Initialize comes first, as it records the card's own scale; then a thumbnail or an illustration
 * fixes the picture's size and with it _baseScale, on which the later scales rest.
 * UpdateAsScrolling places the card in the list, while FadeIn and FadeOut slide it aside or, for
 * the focused card, blend through Enlarge between its place and the whole screen. These ways end
 * in SetScale, which keeps the shadow in step.
 */
#include "features/menus/main/MenuItem.h"

#include <numbers>

#include "features/menus/main/MenuScroll.h"
#include "platform/drawing/pictures/Texture.h"
#include "platform/scene/ComponentFields.h"
#include "platform/system/Device.h"
#include "platform/ui/CanvasAnimations.h"

namespace Tovanel::UI {

COMPONENT(MenuItem);

namespace {

constexpr glm::vec2 CardSize(MenuScroll::CardWidth, MenuScroll::CardHeight);
// So far the round corners of the frame's head reach below the picture's upper edge.
constexpr float HeadCorner = 24;

// At which the whole of one size fits into another.
float CalculateMaximumScale(const glm::vec2& target, const glm::vec2& size) {
    // A size of 200 by 800 fits into 100 by 200 at 0.25: the smaller ratio wins, and an empty size
    // gives 0.
    return size.x > 0 && size.y > 0 ? std::min(target.x / size.x, target.y / size.y) : 0;
}

glm::vec2 ScreenSize() { return {Device::ScreenWidth(), Device::ScreenHeight()}; }

}

Rect MenuItem::CropOf(const glm::vec2& textureSize) {
    const glm::vec2 screen = ScreenSize();
    const Device::Area safe = Device::SafeArea();
    // Turns screen units into card units, so that the margins outside the safe area can be added
    // to the crop.
    const float scale = CardSize.x / screen.x;
    // The extra width that gives a picture of the card's height the screen's shape: were the card
    // 900 by 1600, a screen of 1000 by 1600 would give 100.
    const float wider = std::max(screen.x / screen.y * CardSize.y - CardSize.x, 0.0f);
    Rect crop;
    crop.X = std::max(90 - scale * safe.xMin - wider / 2, 0.0f);
    crop.Y = std::max(80 - scale * (screen.y - safe.yMax), 0.0f);
    crop.Width = std::min(CardSize.x + scale * (screen.x - safe.Width()) + wider, textureSize.x);
    crop.Height = std::min(CardSize.y + scale * (screen.y - safe.Height()), textureSize.y - crop.Y);
    return crop;
}

void MenuItem::Initialize(const MenuInfo& info) {
    _menuType = info.MenuType;
    _originalMenuScale = Object().LocalScale().y;
    _title->SetText(info.Title);
    _icon->SetSprite(info.Icon.Shared());
    _icon->SetColor(info.IconColor);
    Object().SetName(NameOf(info.MenuType) + "Card");
}

void MenuItem::Reset(size_t index, MenuItem* nextItem) {
    _index = index;
    _nextItem = nextItem;
    // A fade still running would go on moving the card to its old place.
    _fade.Kill();
}

void MenuItem::SetThumbnail(std::shared_ptr<Texture> texture) {
    SetPictureSize({texture->Width(), texture->Height()});
    _thumbnailImage->SetTexture(std::move(texture));
    _dummyImage->SetSprite(nullptr);
    Visible(true);
}

void MenuItem::SetIllustration(const Sprite* illustration) {
    std::shared_ptr<Sprite> shown;
    float width = CardSize.x;
    if (illustration) {
        const std::shared_ptr<Texture>& texture = illustration->Texture();
        Rect crop = CropOf({texture->Width(), texture->Height()});
        SpriteBorder border = illustration->Border();
        if (border == SpriteBorder()) {
            // Nothing in it is meant to stretch: a taller screen sees less of its sides, a wider one less of
            // its height.
            const float shape = ScreenSize().x / ScreenSize().y;
            // At most one of the two is above zero. A crop of 1000 by 1000 on a screen half as
            // wide as high loses 250 on either side and keeps its full height.
            const glm::vec2 spare(std::max(crop.Width - crop.Height * shape, 0.0f),
                                  std::max(crop.Height - crop.Width / shape, 0.0f));
            crop.X += spare.x / 2;
            crop.Width -= spare.x;
            crop.Y += spare.y / 2;
            crop.Height -= spare.y;
        }
        // Borders count from the texture's edges, so what the crop took off is subtracted: 100
        // with crop.Y at 60 leaves 40, and a border cut off whole leaves 0.
        border.Bottom = std::max(border.Bottom - crop.Y, 0.0f);
        border.Top = std::max(border.Top - (float(texture->Height()) - crop.Height - crop.Y), 0.0f);
        shown = std::make_shared<Sprite>(texture, crop, illustration->Pivot(), border,
                                         illustration->PixelsPerUnit());
        width = crop.Width;
    }
    SetPictureSize({width, width * ScreenSize().y / ScreenSize().x});
    _dummyImage->SetSprite(shown);
    // Cleared before Visible, which would otherwise prefer the old thumbnail.
    _thumbnailImage->SetTexture(nullptr);
    Visible(true);
}

void MenuItem::ForgetPicture() {
    _thumbnailImage->SetTexture(nullptr);
    _dummyImage->SetSprite(nullptr);
}

void MenuItem::SetPictureSize(const glm::vec2& size) {
    Area().SetSizeDelta(size);
    _baseScale = CalculateMaximumScale(CardSize, size);
    // The frame is drawn in the screen's own units, so that its edges and its text are sharp.
    const float toScreen = _originalMenuScale * _baseScale * Object().Parent()->LocalScale().y;
    // At a toScreen of 0.5 the frame is scaled by 2 and its size halved, so it still covers the
    // picture.
    _frame->Object().SetLocalScale({1 / toScreen, 1 / toScreen, 1});
    _frame->SetSizeDelta(size * toScreen);
}

void MenuItem::Visible(bool shown) {
    _thumbnailImage->SetEnabled(shown && _thumbnailImage->GetTexture());
    _dummyImage->SetEnabled(shown && !_thumbnailImage->GetTexture());
    _frame->Object().SetActive(shown);
    _shadow->Object().SetActive(shown);
}

void MenuItem::UpdateAsScrolling(float position) {
    Area().SetAnchoredPosition({0, MenuScroll::HeightOf(position, Offset)});
    SetScale(MenuScroll::ScaleAt(PosY()) * _originalMenuScale * _baseScale);
}

void MenuItem::SetScale(float scale) {
    Object().SetLocalScale({scale, scale, 1});
    UpdateShadow();
}

void MenuItem::UpdateShadow() {
    if (!_nextItem) return _shadow->Object().SetLocalScale({0, 0, 1});
    // With the base and original scales divided out, a list scale of 0.9 gives no shadow, 0.95
    // gives the sine of 45 degrees, about 0.71, and 1 the full height.
    const float own = Object().LocalScale().x;
    // It grows as the card leaves the pile.
    const float grown = std::min((own / _baseScale / _originalMenuScale - 0.9f) * 10, 1.0f);
    // The next card's width and scale, with this card's own scale divided out, make the shadow as
    // wide as that next card.
    _shadow->SetWidth(_nextItem->Area().Width());
    _shadow->Object().SetLocalScale({_nextItem->Object().LocalScale().x / own,
                                     std::sin(grown * std::numbers::pi_v<float> / 2) / _baseScale, 1});
}

bool MenuItem::IsDragTarget(const glm::vec2& point) const {
    // The card hangs down from its position: at y 100, 200 high and scaled by 0.5, it takes points
    // between 0 and 100, whatever their x.
    const float below = Object().LocalPosition().y - point.y;
    return below > 0 && below < Area().Height() * Object().LocalScale().y;
}

bool MenuItem::IsTapTarget(const glm::vec2& point) const {
    return IsDragTarget(point) &&
           std::abs(point.x - Object().LocalPosition().x) < Area().Width() * Object().LocalScale().x / 2;
}

void MenuItem::Enlarge(float position, float part) {
    // The list may be scaled, and begins below the header; what it lies in is the screen.
    const SceneObject& list = *Object().Parent();
    const Rectangle& screen = Need(list.Parent()->Get<Rectangle>());
    // Divided by the list's scale, which multiplies the card's own: a screen 1000 wide counts as
    // 2000 in a list scaled by 0.5.
    const float whole = CalculateMaximumScale(screen.Size() / list.LocalScale().y, Area().Size());
    const float top = list.ToLocal(screen.WorldCorners()[1]).y;

    const float height = MenuScroll::HeightOf(position, Offset);
    Area().SetAnchoredPosition({0, std::lerp(height, top, part)});
    // At part 0 this is the scale for the card's place in the list, so it passes to scrolling
    // without a jump.
    SetScale(std::lerp(MenuScroll::ScaleAt(height) * _originalMenuScale * _baseScale, whole, part));
    // The picture has a header of its own.
    Need(_frame->Object().Get<CanvasGroup>()).SetAlpha(1 - part);
    // The cut is measured in the frame's units, turned into the card's, and shrinks to nothing as
    // part reaches 1.
    CutPicture((1 - part) * HeadCorner * _frame->Object().LocalScale().y);
}

// It would be seen beside the corners.
void MenuItem::CutPicture(float height) {
    // Image and picture lose the same share, so nothing is squeezed: 24 off a height of 240 leaves
    // 0.9 of both.
    _thumbnailImage->GetRectangle().SetOffsetMax({0, -height});
    _thumbnailImage->SetPart({0, 0, 1, 1 - height / Area().Height()});
}

float MenuItem::AsideOf(float position, size_t focusedIndex) const {
    // With the focus on 2, cards 0 and 1 go one way, and 2 with those after it the other.
    return position + (_index < focusedIndex ? MenuScroll::MenuOffset : -MenuScroll::MenuOffset);
}

void MenuItem::Slide(float from, float to, float alpha, double duration) {
    const auto place = [this](float position) { UpdateAsScrolling(position); };
    // While they come, the cards behind would be seen through those in front.
    const double fadeSeconds = alpha > 0 ? duration / 4 : duration;
    // Joined to _fade, which the caller must have made anew; place and alpha start together.
    _fade.JoinAtStart(Animate([from] { return from; }, place, to, duration))
        .JoinAtStart(AnimateAlpha(*_group, alpha, fadeSeconds));
}

// The start of FadeIn without its motion: a focused card that is to be animated is enlarged and
// opaque, any other aside and invisible.
void MenuItem::PrepareFadeIn(float position, size_t focusedIndex, bool needsFocusedAnimation) {
    const bool isInFocus = needsFocusedAnimation && _index == focusedIndex;
    _fade.Kill();
    _group->SetAlpha(isInFocus ? 1 : 0);
    Enlarge(isInFocus ? position : AsideOf(position, focusedIndex), isInFocus ? 1 : 0);
}

void MenuItem::FadeIn(float position, size_t focusedIndex, double duration, bool needsFocusedAnimation) {
    PrepareFadeIn(position, focusedIndex, needsFocusedAnimation);
    _fade = MakeSequence().Target(this);
    if (!needsFocusedAnimation || _index != focusedIndex)
        return Slide(AsideOf(position, focusedIndex), position, 1, duration);
    const auto enlarge = [this, position](float part) { Enlarge(position, part); };
    _fade.Append(Animate([] { return 1.0f; }, enlarge, 0, duration).Ease(Ease::OutQuart));
}

void MenuItem::FadeOut(float position, size_t focusedIndex, double duration) {
    _fade.Kill();
    // The killed fade may have left it half transparent.
    _group->SetAlpha(1);
    _fade = MakeSequence().Target(this);
    if (_index != focusedIndex) return Slide(position, AsideOf(position, focusedIndex), 0, duration);
    const auto enlarge = [this, position](float part) { Enlarge(position, part); };
    _fade.Append(Animate([] { return 0.0f; }, enlarge, 1, duration).Ease(Ease::OutQuart));
}

}
