#pragma once

#include "ui/framework/UIBehaviour.h"
#include "ui/framework/overlays/UIMenuBg.h"
#include "world/mediators/menus/ContentsUIMediator.h"

namespace Tovanel::UI {

// Joins the root of the contents to the world: it tells which of them shows, and does what the world asks
// for.
class ContentsUIController final : public UIBehaviour {
  public:
    // True only in the field, with no story playing, and once the world has allowed it.
    bool EnbaledAppQuitDialog() const;

    void OnOpenContentsMenu(World::MenuType menuType) { _contents->NotifyContentsUIOpenMenuState(menuType); }
    void OnTransitionToContent();
    void OnTransitionToFieldView();

    void OnStart() override { _registration.Start(*this, Register()); }
    void OnEnd() override;

  private:
    Routine<> Register();
    UIMenuBg& MenuBg();
    void AllowMainMenu(bool isAllowed) const;

    World::Receiver<World::ContentsUIMediator> _contents;
    RoutineSlot _registration;
    Ref<UIMenuBg> _menuBg;
    bool _enbaledAppQuitDialog = false;
};

}
