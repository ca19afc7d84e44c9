/*
 * Runs screen changes as routines that decide themselves when the screen may move. OnStart
 * launches Run, and IsFinished reports what Finish has set, which may be before the routine ends.
 * TransitionToField and OpenMainMenu split their fades around Finish, while CloseMainMenu fades
 * out completely first. The edges into a content set up header and footer before they finish.
 */
#include "app/session/ProcessingScreen.h"
#include "features/menus/contents/FieldView.h"
#include "features/menus/contents/FooterView.h"
#include "features/menus/main/MainMenuView.h"
#include "platform/core/Waits.h"
#include "ui/framework/UIWindow.h"
#include "ui/framework/graph/UITransitionBehaviour.h"

// The edges between the field, the main menu and the contents.
namespace Tovanel::UI {

namespace {

// An edge whose work is a routine, which may go on after it has let the screen move.
class RoutineTransition : public UITransitionBehaviour {
  public:
    void OnStart() override {
        // Reset before the start, since a Run without waits, like that of
        // TransitionToContentInDirect, may finish at once and its flag must not be overwritten.
        _isFinished = false;
        Start(Run());
    }
    bool IsFinished() override { return _isFinished; }

  protected:
    virtual Routine<> Run() = 0;
    void Finish() { _isFinished = true; }

    // Of the content that is being left.
    MenuType SourceMenuType() const {
        // Without a sub-window, or with one that holds no ContentBase, the answer is None.
        const UIWindow* const window = SourceParent().CurrentSubWindow();
        const ContentBase* const content = window ? window->FindUIBehaviour<ContentBase>() : nullptr;
        return content ? content->MenuType() : MenuType::None;
    }

  private:
    bool _isFinished = false;
};

// Straight from the field.
class TransitionToContentInDirect : public RoutineTransition {
  public:
    FIELDS_AFTER(UITransitionBehaviour, _showHeader, _showFooter, _showCloseButton);

  protected:
    Routine<> Run() override {
        SetUpFrame();
        Finish();
        co_return;
    }

    void SetUpFrame() const {
        if (auto* footer = SourceParent().GetEnabledBehaviour<FooterView>()) {
            // Independent of _showFooter: the button is pushed even onto a footer that is then
            // hidden.
            if (_showCloseButton) footer->PushExitButton(ExitButtonType::Close);
            if (_showFooter) {
                footer->Show();
            } else {
                footer->Hide();
            }
        }
        if (auto* header = GetSourceParentUIBehaviour<HeaderView>()) {
            if (_showHeader) {
                header->Show();
            } else {
                header->Hide();
            }
        }
    }

  private:
    bool _showHeader = true, _showFooter = true, _showCloseButton = true;
};

class TransitionToGachaInDirect final : public TransitionToContentInDirect {};
class TransitionToShopInDirect final : public TransitionToContentInDirect {};

class TransitionToQuestBoardInDirect final : public TransitionToContentInDirect {
    Routine<> Run() override {
        // The base routine has called Finish by the time it returns, so the quest map opens after
        // this edge has reported itself done.
        co_await TransitionToContentInDirect::Run();
        const auto* const asked = GetSourceNodeUIBehaviour<ITransitionToQuestMapLookUp>();
        // An id of 0 is a quest, a negative one means that none was asked for. Only with a quest
        // must the destination node have an IQuestMapOpener.
        if (asked && asked->MasterQuestId() >= 0)
            Need(GetDestinationNodeUIBehaviour<IQuestMapOpener>()).OpenQuestMap(asked->MasterQuestId());
    }
};

// From the main menu, whose card covers the content until that is ready.
class TransitionToContentsBase final : public TransitionToContentInDirect {
    Routine<> Run() override {
        SetUpFrame();
        // Lives to the end of the routine, so it also covers the fade after Finish.
        const TouchBlock block;
        BusyIfSlow slow;
        const Ref<MainMenuView> menu = GetSourceNodeUIBehaviour<MainMenuView>();
        const Ref<ContentBase> content = GetDestinationParentUIBehaviour<ContentBase>();
        // Lets the content take a new picture when it closes after this visit.
        if (content) content->InitializeBaseSystem();
        // Passes at once if there is no content. The check of IsClosing releases the wait for a
        // content that closes before it is ready, which might otherwise never end.
        co_await Until(
            [&] { return !content || content->IsInitialized() || content->GetUIParent().IsClosing(); });
        // Hidden by hand, because its scope lasts through the fade below.
        slow.Hide();
        Finish();
        co_await menu->FadeOutStep2();
    }
};

class TransitionToField final : public RoutineTransition {
    Routine<> Run() override {
        const Ref<FieldView> field = GetDestinationNodeUIBehaviour<FieldView>();
        // The source's type is read before Finish, while the screen has not yet been let go.
        co_await field->WaitFadeoutMenuStep1(SourceMenuType());
        Finish();
        co_await field->WaitFadeoutMenuStep2();
    }
};

class OpenMainMenu final : public RoutineTransition {
    Routine<> Run() override {
        const Ref<MainMenuView> menu = GetDestinationNodeUIBehaviour<MainMenuView>();
        co_await menu->FadeInStep1(SourceMenuType());
        Finish();
        // Not awaited, unlike the first step: nothing in this routine depends on its end.
        menu->FadeInStep2();
    }
};

class CloseMainMenu final : public RoutineTransition {
    Routine<> Run() override {
        if (auto* footer = SourceParent().GetEnabledBehaviour<FooterView>()) footer->HideExitButton();
        // Awaited before Finish, so the edge holds until the menu has faded out.
        co_await Need(GetSourceNodeUIBehaviour<MainMenuView>()).FadeOutStep2();
        Finish();
    }
};

COMPONENT(TransitionToGachaInDirect);
COMPONENT(TransitionToShopInDirect);
COMPONENT(TransitionToQuestBoardInDirect);
COMPONENT(TransitionToContentsBase);
COMPONENT(TransitionToField);
COMPONENT(OpenMainMenu);
COMPONENT(CloseMainMenu);

}

}
