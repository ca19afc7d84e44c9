#pragma once

#include "features/menus/contents/ContentBase.h"
#include "platform/ui/CanvasGroup.h"

// What the screens of the shops and of the gachas share: a list of banners, and a page for the one chosen.
namespace Tovanel::UI {

// Until its one button is pressed. The title is a format too.
Routine<> ShowOfferNotice(int32_t dialogId, std::vector<FormatArgument> comment = {},
                          std::vector<FormatArgument> title = {});

// The frame of either screen. Its back button closes it, unless a page has asked for that button.
class OfferScreen : public ContentBase {
  public:
    void SetBackButton(ExitButtonType type, Delegate<void()> action);
    void ResetBackButton();

    void OnClickBackButton() override;

    FIELDS_AFTER(ContentBase);

  private:
    Delegate<void()> _onBackButton;
};

// One page of such a screen. It stays in sight behind a window that it has opened.
class OfferPage : public UIBehaviour {
  public:
    void OnEnd() override;

    FIELDS_AFTER(UIBehaviour, _fadeGroup);

  protected:
    OfferScreen& Screen() const { return Need(FindUIBehaviour<OfferScreen>()); }
    void FadeIn() { Fade(true); }
    // The page is left for another, or with its screen.
    virtual void OnLeave() {}

    // Ends with the page's turn.
    RoutineSlot _loading;

  private:
    void Fade(bool isShown);

    Ref<CanvasGroup> _fadeGroup;
    Animation _fade;
};

}
