#pragma once

#include "features/menus/contents/ContentBase.h"
#include "platform/motion/Curve.h"

namespace Tovanel::UI {

class ContentsUIController;

// The quest whose map the board is to open with, or -1; and the board's view that does so.
struct ITransitionToQuestMapLookUp {
    virtual int32_t MasterQuestId() const = 0;
};
struct IQuestMapOpener {
    virtual void OpenQuestMap(int32_t masterQuestId) = 0;
};

// The content that is current while none is open: all ways into the menus start here, and the back key asks
// whether to quit.
class FieldView final : public ContentBase,
                        public ITransitionToQuestMapLookUp,
                        public ISubWindowFailedReceiver {
  public:
    UI::MenuType MenuType() const override { return UI::MenuType::None; }

    void OpenMainMenu() override { Transition(_toMainMenu); }
    void OpenQuestBoard() { OpenQuestMap(-1); }
    void OpenQuestMap(int32_t masterQuestId) { Start(TransitionToQuestBoard(masterQuestId)); }
    // The shop or the gacha; no other.
    void OpenByMenuType(UI::MenuType menuType);
    int32_t MasterQuestId() const override { return _masterQuestId; }

    // The picture of the content that was left covers its end, and then dissolves into the field.
    Routine<> WaitFadeoutMenuStep1(UI::MenuType menuType);
    Routine<> WaitFadeoutMenuStep2();

    void OnStart() override;
    void OnEnd() override;
    void OnClickBackButton() override;
    void OnSubWindowFailed() override;

    // The fader's alpha from 0 to 1 of the curve's time, which passes at this speed.
    struct Fade {
        float speed = 1;
        Curve curve;
        FIELDS(speed, curve);
    };
    FIELDS_AFTER(ContentBase, _toMainMenu, _toQuestBoard, _toGacha, _toShop, _menuFader,
                 AS(_step1, "menuFadeOutStep1"), AS(_step2, "menuFadeOutStep2"));

  private:
    ContentsUIController& Controller() const;
    Routine<> TransitionToQuestBoard(int32_t masterQuestId);
    Routine<> EvaluateFadeOutAnimation(Fade fade);
    Routine<> OfferToQuit();

    UITransitionDestination _toMainMenu, _toQuestBoard, _toGacha, _toShop;
    Ref<RawImage> _menuFader;
    Fade _step1, _step2;

    int32_t _masterQuestId = -1;
};

}
