#pragma once

#include "features/menus/main/MenuList.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/overlays/UIMenuBg.h"
#include "ui/widgets/UIAnimation.h"
#include "world/mediators/quests/QuestBoardMediator.h"

namespace Tovanel::UI {

// The main menu's bar and its way out, which come and go with the states "FadeIn" and "FadeOut".
class MenuCaption final : public Component {
  public:
    Event<> OnClickCloseButtonEvent;

    void Show() { _animation->Play("FadeIn"); }
    void Hide() { _animation->Play("FadeOut"); }
    void HideAtOnce();

    void OnCreated() override;

    FIELDS(_animation, _closeButton);

  private:
    Ref<UIAnimation> _animation;
    Ref<UIButton> _closeButton;
};

// The main menu: which cards it has, and where a tap leads.
class MainMenuView final : public UIBehaviour, public ICloseTriggerReceiver, public ISubWindowFailedReceiver {
  public:
    // For its edges: the way in, from this content or the field, and the rest of the way out.
    Routine<> FadeInStep1(World::MenuType from);
    void FadeInStep2() { _menuList->FadeInStep2(_from); }
    Routine<> FadeOutStep2();

    void OnCreated() override;
    void OnStart() override;
    void OnEnd() override;
    void OnCloseTriggered() override { Transition(_toField); }
    void OnSubWindowFailed() override;

    FIELDS_AFTER(UIBehaviour, AS(_menuInfos, "menus"), _menuList, _mainMenu, _menuCaption, _toField);

  private:
    // Active and not sealed, the front one first.
    std::vector<MenuInfo> ShowableMenuInfos() const;
    void OnTapMenu(World::MenuType tappedMenu);
    void CheckCloseMenu();
    Routine<> FadeOutStep1();

    std::vector<MenuInfo> _menuInfos;
    Ref<MenuList> _menuList;
    Ref<SceneObject> _mainMenu;
    Ref<MenuCaption> _menuCaption;
    UITransitionDestination _toField;

    World::Receiver<World::QuestBoardMediator> _questBoard;
    Ref<UIMenuBg> _background;
    // Where it was opened from, and what was last tapped.
    World::MenuType _from{}, _to{};
    // In this opening.
    bool _hasChosen = false;
};

}
