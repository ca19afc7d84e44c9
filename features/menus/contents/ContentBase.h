#pragma once

#include "features/menus/contents/HeaderView.h"
#include "world/ecs/components/MenuType.h"

namespace Platform {
class RenderTexture;
}

namespace Tovanel::UI {

using World::MenuType;

class FooterView;

struct IMenu {
    virtual UI::MenuType MenuType() const = 0;
};

// The main behaviour of a full-screen content, such as the deck or the shop. The frame around it, with
// ground, header, back button and menu button, is that of the root "ContentsUI": its window draws only what
// is its own, and leaves the upper 144 and the two lower corners free.
class ContentBase : public UIBehaviour, public IMenu, public ICloseTriggerReceiver, public IPresetCaption {
  public:
    static constexpr const char* MainMenuExit = "MainMenu";

    // It is uncovered once this is true.
    virtual bool IsInitialized() const { return true; }
    // False while it shows what the servers have refused: its card is not to show that.
    virtual bool IsSaved() const { return true; }

    // The back key and the back button; the menu button.
    virtual void OnClickBackButton() { CloseWindow(); }
    virtual void OnClickMainMenuButton() { OpenMainMenu(); }
    virtual void OpenMainMenu() { CloseWindow(MainMenuExit); }
    void OnCloseTriggered() override { OnClickBackButton(); }

    // Takes the picture for its card in the main menu, unless that was done.
    using UIBehaviour::CloseWindow;
    void CloseWindow(const std::string& exitParam) override;
    void CaptureThumbnail();
    // For a content that saves as it leaves. The routine tells whether the servers have agreed.
    Routine<> CloseAfter(Routine<bool> saving, std::string exitParam);
    void InitializeBaseSystem() { _isCaptured = false; }

    // Without a frame these do nothing.
    void SetPresetCaption() override { SetCaption(_caption); }
    void SetCaption(const Caption& caption);
    // Nothing uses it yet.
    void ShowHeader();
    void HideHeader();
    void ShowFooter(bool offersMainMenu = true);
    void HideFooter();
    void PushExitButton(ExitButtonType type);
    void PopExitButton();

    FIELDS_AFTER(UIBehaviour, _caption);

  protected:
    FooterView* Footer() const;

  private:
    // In its own screen, or the nearest one above.
    template <class T>
    T* FindInFrame() const;
    std::shared_ptr<RenderTexture> TakePicture() const;
    void KeepPicture(std::shared_ptr<RenderTexture> picture) const;

    Caption _caption;
    bool _isCaptured = false;
};

}
