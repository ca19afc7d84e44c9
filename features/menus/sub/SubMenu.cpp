/*
 * Wires the buttons of the sub menu page. Options and backup go through transitions set in the
 * fields, the solo windows are opened by their key, and the title button asks before it leaves the
 * game. SubMenuStationary merely tells which menu type the page stands for.
 */
#include "app/session/SceneDirector.h"
#include "data/events/DialogEvents.h"
#include "features/menus/contents/ContentBase.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/framework/windows/WindowKey.h"

namespace Tovanel::UI {

namespace {

constexpr int32_t ToTitleTextId = 190000000;

class SubMenuStationary final : public ContentBase {
  public:
    UI::MenuType MenuType() const override { return UI::MenuType::SubMenu; }
};

// The page of all that has no card of its own in the main menu.
class SubMenu final : public UIBehaviour {
  public:
    void OnCreated() override {
        Wire(_optionButton, WhileAlive(*this, [this] { Transition(_openOptionWindow); }));
        Wire(_backupButton, WhileAlive(*this, [this] { Transition(_openBackupWindow); }));
        WireRoutine(_titleButton, Bind<&SubMenu::OnTitle>(this));
        // The key is copied into the handler, which therefore does not depend on the loop's
        // reference.
        for (const SoloWindow& window : _soloWindows)
            WireRoutine(window.button, [this, key = window.key] { return OpenSoloWindow(key); });
    }

    // A button and the key of the window that it opens, so that further windows need an entry in
    // the fields and no code.
    struct SoloWindow {
        Ref<UIButton> button;
        WindowKey key;
        FIELDS(button, key);
    };
    FIELDS_AFTER(UIBehaviour, _optionButton, _backupButton, _titleButton, _soloWindows, _openOptionWindow,
                 _openBackupWindow);

  private:
    // Takes the key by value, because the routine needs it while it is suspended.
    Routine<> OpenSoloWindow(std::string key) { co_await OpenWindow(key, this); }

    Routine<> OnTitle() {
        const int32_t answer = co_await Events::DialogEvent::ShowAsync(
            {.MasterDialogNotificationId = ToTitleTextId,
             .MasterButtonIds = {Events::CommonButton::Cancel, Events::CommonButton::ToTitle},
             .DefaultButton = Events::CommonButton::Cancel});
        // Whatever is not a clear yes keeps the player in the game.
        if (answer != Events::CommonButton::ToTitle) co_return;
        App::SceneDirector& director = Need(App::SceneDirector::Get());
        // Must come before the move: leaving for the title may cut the connection, and that should
        // not be reported as a loss.
        director.IgnoreDisconnectMessageOneTime();
        director.MoveToTitleScene();
    }

    Ref<UIButton> _optionButton, _backupButton, _titleButton;
    std::vector<SoloWindow> _soloWindows;
    UITransitionDestination _openOptionWindow, _openBackupWindow;
};

COMPONENT(SubMenuStationary);
COMPONENT(SubMenu);

}

}
