/*
 * Passes presses on the footer's buttons to the contents on screen, and decides whether the main
 * menu may be opened from here. Requests to enable the menu button go through one method, which
 * adds the rules of the stopped menu and of the accepted quest. The mark for a new weapon follows
 * an event, and its flag is saved so that the next OnStart can show it again. What OnStart
 * subscribes, OnEnd takes back.
 */
#include "features/menus/contents/FooterView.h"

#include "app/session/AccountAgent.h"
#include "data/events/Notices.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Quests.h"
#include "features/menus/contents/ContentBase.h"
#include "foundation/EventBus.h"
#include "platform/scene/Template.h"
#include "ui/framework/ExitButtonController.h"
#include "ui/framework/UIWindow.h"

namespace Tovanel::UI {

using App::AccountAgent;
using Events::NewWeaponEvent;

COMPONENT(OpenMainMenuButton);
COMPONENT(FooterView);

void OpenMainMenuButton::OnCreated() {
    Wire(_button, WhileAlive(*this, [this] { OpenMainMenu.Raise(); }));
    _button->OnDisableButtonClick += &Events::NotifyNotNow;
}

// The badge's animation is chosen by Interactable(), so it is played anew after the button has
// changed.
void OpenMainMenuButton::SetInteractable(bool interactable) {
    _button->SetInteractable(interactable);
    PlayBadge();
}

void OpenMainMenuButton::SetActiveNewWeaponBadge(bool isActive) {
    // Whether the clone exists is the only record of the badge being shown. A repeated value ends
    // here, and so never makes a second clone.
    if (isActive == bool(_cloneWeaponGetBadge)) return;
    if (!isActive) return Destroy(&_cloneWeaponGetBadge->Object());
    _cloneWeaponGetBadge = Instantiate(_weaponGetBadgeTemplate, &Object());
    PlayBadge();
}

void OpenMainMenuButton::PlayBadge() const {
    if (_cloneWeaponGetBadge) _cloneWeaponGetBadge->Play(Interactable() ? "Badge" : "Disable");
}

void FooterView::OnStart() {
    _menuButton = _openMainMenuButton->OpenMainMenu.Add(Bind<&FooterView::OnOpenMainMenu>(this));
    Foundation::EventBus::Subscribe<NewWeaponEvent>(Bind<&FooterView::OnNewWeaponReceived>(this));
    // Has to come before the badge is set, which takes its state from the loaded flag.
    _hasNewWeapon.Load();
    _openMainMenuButton->SetActiveNewWeaponBadge(*_hasNewWeapon);
}

void FooterView::OnEnd() {
    _quest.Unregister();
    _menuButton.End();
    Foundation::EventBus::Unsubscribe<NewWeaponEvent>(Bind<&FooterView::OnNewWeaponReceived>(this));
}

void FooterView::Show(bool offersMainMenu) {
    _footer->SetActive(true);
    _openMainMenuButton->Object().SetActive(offersMainMenu && AccountAgent::Get().IsTutorialCompleted());
    // The button's present state serves as the request, so this can turn the button off by the
    // rules but never on.
    SetOpenMainMenuButtonInteractable(_openMainMenuButton->Interactable());
}

void FooterView::SetOverField(bool isOverField) {
    Need(_footer->Get<Rectangle>()).SetAnchoredPosition(isOverField ? _fieldOffset : glm::vec2(0));
}

// The holder places the button in this footer, and its press comes back to ClickBackButton.
// Without a controller, pushing and popping do nothing.
void FooterView::PushExitButton(ExitButtonType type) {
    if (ExitButtonController* buttons = ExitButtonController::Get())
        buttons->Push(type, *_exitButtonHolder, Bind<&FooterView::ClickBackButton>(this));
}

void FooterView::PopExitButton() {
    if (ExitButtonController* buttons = ExitButtonController::Get()) buttons->Pop();
}

void FooterView::HideExitButton() {
    if (ExitButtonController* buttons = ExitButtonController::Get()) buttons->PopAll();
}

std::vector<ContentBase*> FooterView::GetContents() const {
    std::vector<ContentBase*> contents;
    // The walk follows the current sub window from screen to screen and stops at the first that
    // yields contents. If the chain runs out the list is empty, and presses on back or menu reach
    // nobody.
    for (const UIParent* screen = &GetUIParent(); screen && contents.empty();
         screen = screen->CurrentSubWindow())
        contents = screen->GetEnabledBehaviours<ContentBase>();
    return contents;
}

void FooterView::ClickBackButton() {
    for (ContentBase* content : GetContents()) content->OnClickBackButton();
}

void FooterView::OnOpenMainMenu() {
    for (ContentBase* content : GetContents()) content->OnClickMainMenuButton();
}

bool FooterView::OnNewWeaponReceived(NewWeaponEvent& event) {
    _openMainMenuButton->SetActiveNewWeaponBadge(event.haveNewWeapon);
    *_hasNewWeapon = event.haveNewWeapon;
    // The flag is written and saved with each event, not at the end, so it outlasts a run that
    // ends without OnEnd.
    _hasNewWeapon.Write();
    Preferences::Save();
    return true;
}

void FooterView::SetOpenMainMenuButtonInteractable(bool requested) {
    // The quest is looked up last, and only if the request and the stop both let the button
    // through.
    _openMainMenuButton->SetInteractable(
        requested && !AccountAgent::IsContentStop(Events::ContentType::MainMenuButton) && QuestAllowsMenu());
}

bool FooterView::QuestAllowsMenu() {
    // Its world may have come after it.
    _quest.Register();
    const std::optional<int32_t> accepted = _quest->TryGetAcceptedQuestMasterId();
    // The menu is forbidden only by a regulation row that says so. No accepted quest, or a quest
    // without a row, allows it.
    const auto* const rules = accepted ? Data::Master().QuestRegulationTable->Find(*accepted) : nullptr;
    return !rules || rules->MenuEnable;
}

}
