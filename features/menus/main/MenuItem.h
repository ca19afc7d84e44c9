#pragma once

#include "features/menus/main/MenuInfo.h"
#include "platform/motion/Animation.h"
#include "platform/text/TextElement.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Rectangle.h"

namespace Tovanel::UI {

using namespace Platform;

// One card of the main menu. It hangs by the middle of its upper edge.
class MenuItem final : public Component {
  public:
    // The part of an illustration of this size that a card shows on this device.
    static Rect CropOf(const glm::vec2& textureSize);

    void Initialize(const MenuInfo& info);
    // For each opening, with the card behind it.
    void Reset(size_t index, MenuItem* nextItem);
    void SetThumbnail(std::shared_ptr<Texture> texture);
    // Without one it shows its ground.
    void SetIllustration(const Sprite* illustration);
    void ForgetPicture();
    // Which points to it.
    void ShowHand(bool isShown) { _hand->SetActive(isShown); }
    void ShowNewMark(bool isShown) { _newMark->SetActive(isShown); }
    bool HasNewMark() const { return _newMark->IsActive(); }

    World::MenuType MenuType() const { return _menuType; }
    float PosY() const { return Area().AnchoredPosition().y; }
    // The scroll position at which the card lies.
    float Offset = 0;

    void UpdateAsScrolling(float position);
    void Visible(bool shown);
    // For a point of the list.
    bool IsDragTarget(const glm::vec2& point) const;
    bool IsTapTarget(const glm::vec2& point) const;

    // The card in focus comes from filling the screen, or goes there; the others slide by one place and fade.
    void PrepareFadeIn(float position, size_t focusedIndex, bool needsFocusedAnimation);
    void FadeIn(float position, size_t focusedIndex, double duration, bool needsFocusedAnimation);
    void FadeOut(float position, size_t focusedIndex, double duration);

    FIELDS(_group, _dummyImage, _thumbnailImage, _frame, _shadow, _title, _icon, _hand, _newMark);

  private:
    Rectangle& Area() const { return Need(Object().Get<Rectangle>()); }
    void SetPictureSize(const glm::vec2& size);
    void SetScale(float scale);
    // From 0, in the stack at this position, to 1, over the whole screen.
    void Enlarge(float position, float part);
    void CutPicture(float height);
    void UpdateShadow();
    void Slide(float from, float to, float alpha, double duration);
    float AsideOf(float position, size_t focusedIndex) const;

    Ref<CanvasGroup> _group;
    Ref<Image> _dummyImage;
    Ref<RawImage> _thumbnailImage;
    Ref<SceneObject> _hand, _newMark;
    Ref<Rectangle> _frame;
    // The shadow falls on the card behind.
    Ref<Rectangle> _shadow;
    Ref<TextElement> _title;
    Ref<Image> _icon;

    World::MenuType _menuType{};
    size_t _index = 0;
    Ref<MenuItem> _nextItem;
    // As it is authored; and what fits its picture into a card.
    float _originalMenuScale = 1, _baseScale = 1;
    Sequence _fade;
};

}
