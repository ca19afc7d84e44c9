/*
 * Carries messages between the contents' root and the world's mediator. OnStart launches Register,
 * which waits until the mediator is registered and then adds handlers that switch the menu button,
 * allow the quit dialog or open quests from the field. The other way round, the transition methods
 * show or hide the menu ground and report whether a content shows.
 */
#include "features/menus/contents/ContentsUIController.h"

#include "app/session/SkitStatus.h"
#include "features/menus/contents/FieldView.h"
#include "features/menus/contents/FooterView.h"

namespace Tovanel::UI {

COMPONENT(ContentsUIController);

Routine<> ContentsUIController::Register() {
    co_await _contents.Registered();
    using M = World::ContentsUIMediator;
    _contents.Hear(&M::NotifyBlockMainMenuAccess, [this] { AllowMainMenu(false); });
    _contents.Hear(&M::NotifyUnblockMainMenuAccess, [this] { AllowMainMenu(true); });
    _contents.Hear(&M::NotifyBlockAppQuitDialogAccess, [this] { _enbaledAppQuitDialog = false; });
    // The flag starts out false, so the quit dialog stays off until this message comes.
    _contents.Hear(&M::NotifyUnblockAppQuitDialogAccess, [this] { _enbaledAppQuitDialog = true; });
    _contents.Hear(&M::NotifyOpenQuestBoard, [this] {
        // A request that comes while the current node has no FieldView is dropped, not kept for
        // later.
        if (auto* field = GetCurrentNodeUIBehaviour<FieldView>()) field->OpenQuestBoard();
    });
    _contents.Hear(&M::NotifyOpenQuestMap, [this](int32_t masterQuestId) {
        if (auto* field = GetCurrentNodeUIBehaviour<FieldView>()) field->OpenQuestMap(masterQuestId);
    });
}

void ContentsUIController::OnEnd() {
    // Stopped first, so that a Register still waiting cannot add handlers after Unregister.
    _registration.Stop();
    _contents.Unregister();
}

bool ContentsUIController::EnbaledAppQuitDialog() const {
    return _enbaledAppQuitDialog && GetCurrentNodeUIBehaviour<FieldView>() && !App::SkitStatus::IsPlaying();
}

void ContentsUIController::AllowMainMenu(bool isAllowed) const {
    Need(FindUIBehaviour<FooterView>()).SetOpenMainMenuButtonInteractable(isAllowed);
}

UIMenuBg& ContentsUIController::MenuBg() {
    // Created on first use, even if that use is only to hide it.
    if (!_menuBg) _menuBg = UIMenuBg::Create(Object());
    return *_menuBg;
}

void ContentsUIController::OnTransitionToContent() {
    MenuBg().Show();
    _contents->NotifyContentsUIShowingState(true);
}

void ContentsUIController::OnTransitionToFieldView() {
    MenuBg().Hide();
    _contents->NotifyContentsUIShowingState(false);
}

}
