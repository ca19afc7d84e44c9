#pragma once

#include <map>
#include <optional>

#include "features/menus/main/MenuItem.h"
#include "features/menus/main/MenuScroll.h"
#include "platform/scene/Calls.h"
#include "platform/ui/touch/PointerEvent.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

class ThumbnailCache;

// A button that tells how many cards are unseen, and wears their mark.
class UnseenMenus final : public Component {
  public:
    void Show(size_t count, bool hasNewMark);

    FIELDS(_caption, _newMark);

  private:
    Ref<UITextReferenceBind> _caption;
    Ref<SceneObject> _newMark;
};

// The main menu's stack of cards, which follows the finger and coasts on. Its pivot is the middle of its
// upper edge.
class MenuList final : public Component,
                       public TakesBeginDrag,
                       public TakesDrag,
                       public TakesEndDrag,
                       public TakesPointerClick,
                       public TakesWheel {
  public:
    // A finger does something only in SelectMenu.
    enum class StateType { UnInitialized, Initializing, Ready, FadeIn, SelectMenu, FadeOut };

    // A tap beside all cards gives None. The second callback comes when the cards have come in.
    void Setup(ThumbnailCache& thumbnailCache, const std::vector<MenuInfo>& infos,
               Delegate<void(World::MenuType)> onTapMenu, Delegate<void()> onAnimationEnd);

    // From the field no card is in focus.
    Routine<> FadeInStep1(World::MenuType focusedMenu);
    void FadeInStep2(World::MenuType focusedMenu);
    Routine<> FadeOutStep1(World::MenuType focusedMenu);
    Routine<> FadeOutStep2(bool needFadeAnimation);
    // Once they are not seen any more: together they are large.
    void ForgetPictures();

    // Null for a menu that has not been listed yet.
    MenuItem* CardOf(World::MenuType menuType);

    StateType State() const { return _state; }
    bool IsReady() const { return _state >= StateType::Ready; }

    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent&) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnWheel(float notches) override;

    void OnEnabled() override;
    void OnUpdate() override;

    FIELDS(AS(_menuItemTemplate, "card"), _fadeGroup, _more, _earlier);
    CALLS(ShowMore, ShowEarlier);

  private:
    struct DragInfo {
        int64_t Id;
        float Y;
    };

    Routine<> SetupLayout(std::vector<Routine<>> pictures);
    Routine<> WaitAnimation();
    // Brings that card to the front, and gives its index: 0 where there is none.
    size_t Focus(World::MenuType menuType);
    glm::vec2 ConvertToLocalPosition(const PointerEvent& event) const;
    void UpdateMenu();
    // How much of a card is seen above the one in front of it.
    float HeightAboveNext(size_t index) const;
    void TellOfUnseen();
    // Lets the next cards fall out of the pile.
    void ShowMore() { OnWheel(3); }
    void ShowEarlier() { OnWheel(-3); }

    Asset<MenuItem> _menuItemTemplate;
    Ref<CanvasGroup> _fadeGroup;
    // In the pile and below the screen.
    Ref<UnseenMenus> _more, _earlier;

    // All cards ever made; those of this opening, the front one first.
    std::map<World::MenuType, Ref<MenuItem>> _menuCache;
    std::vector<Ref<MenuItem>> _menuItems;
    Delegate<void(World::MenuType)> _onTapMenu;
    Delegate<void()> _onAnimationEnd;

    StateType _state = StateType::UnInitialized;
    MenuScroll _scroll;
    std::optional<DragInfo> _dragInfo;
    // Also by a finger that has begun to, too early, while the cards came in.
    bool _isDragged = false;
    RoutineSlot _step;
    // The real time of the next step.
    double _nowTime = 0;
};

}
