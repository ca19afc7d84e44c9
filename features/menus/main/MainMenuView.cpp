/*
 * Runs the main menu from opening to leaving. FadeInStep1 fills the list with the cards that may
 * be shown and brings in the background and the bar; a tap goes to OnTapMenu, which either refuses
 * with a notification or starts FadeOutStep1. That picks the transition, FadeOutStep2 clears the
 * screen, and OnEnd passes the choice to the contents controller. _to carries the tapped menu
 * through these steps, with None meaning back to the field, and _hasChosen tells whether a card
 * was found for it.
 */
#include "features/menus/main/MainMenuView.h"

#include "app/session/AccountAgent.h"
#include "data/events/DialogEvents.h"
#include "data/events/GameEvents.h"
#include "features/menus/contents/ContentsUIController.h"
#include "features/menus/contents/FooterView.h"
#include "features/menus/contents/ThumbnailCache.h"
#include "foundation/EventBus.h"
#include "platform/core/Waits.h"
#include "ui/framework/UISound.h"

namespace Tovanel::UI {

using App::AccountAgent;
using Events::ContentType;
using World::MenuType;

COMPONENT(MenuCaption);
COMPONENT(MainMenuView);

namespace {

// The menus that can be closed to the player. Some are not even listed while they are sealed.
constexpr struct Gate {
    MenuType Menu;
    ContentType Content;
    bool HidesWhileSealed;
} Gates[] = {
    {MenuType::CollectionBonus, ContentType::CollectionBonusWindow, false},
    {MenuType::AvatarChange, ContentType::AvatarChangeWindow, false},
    {MenuType::Gacha, ContentType::GachaMenu, true},
    {MenuType::Shop, ContentType::ShopMenu, true},
};

const Gate* GateOf(MenuType menu) { return FirstWith(Gates, &Gate::Menu, menu); }

bool IsShowableMenu(MenuType menu) {
    // A menu without a gate is shown. CollectionBonus and AvatarChange stay listed even when
    // sealed, and a tap on them is checked in OnTapMenu.
    const Gate* const gate = GateOf(menu);
    return !gate || !gate->HidesWhileSealed || !AccountAgent::IsContentSealed(gate->Content);
}

}

void MenuCaption::OnCreated() {
    Wire(_closeButton, WhileAlive(*this, [this] { OnClickCloseButtonEvent.Raise(); }));
}

void MenuCaption::HideAtOnce() {
    Hide();
    _animation->Stop(true);
}

void MainMenuView::OnCreated() {
    _menuCaption->OnClickCloseButtonEvent += WhileAlive(*this, [this] { OnTapMenu(MenuType::None); });
}

void MainMenuView::OnStart() {
    // A choice left from the last opening would make OnEnd open that content again.
    _hasChosen = false;
    _questBoard.Register();
}

void MainMenuView::OnEnd() {
    if (_hasChosen) Need(FindUIBehaviour<ContentsUIController>()).OnOpenContentsMenu(_to);
    _questBoard.Unregister();
}

std::vector<MenuInfo> MainMenuView::ShowableMenuInfos() const {
    std::vector<MenuInfo> infos = _menuInfos;
    std::erase_if(infos,
                  [](const MenuInfo& info) { return !info.IsActive || !IsShowableMenu(info.MenuType); });
    // Stable, so cards of equal priority keep their configured order.
    std::ranges::stable_sort(infos, {}, &MenuInfo::SortPriority);
    return infos;
}

Routine<> MainMenuView::FadeInStep1(MenuType from) {
    _from = from;
    _mainMenu->SetActive(true);
    if (!_background) _background = UIMenuBg::Create(*_mainMenu);
    // The back key has left them as they were.
    _background->ForceHide();
    _menuCaption->HideAtOnce();

    _menuList->Setup(Need(FindUIBehaviour<ThumbnailCache>()), ShowableMenuInfos(),
                     Bind<&MainMenuView::OnTapMenu>(this), Bind<&MainMenuView::CheckCloseMenu>(this));
    // The mark at the menu's button means this card.
    if (MenuItem* const deck = _menuList->CardOf(MenuType::WeaponDeckEdit))
        deck->ShowNewMark(Need(FindUIBehaviour<FooterView>()).TellsOfNewWeapon());
    // The background and the bar wait until this step of the cards is done.
    co_await _menuList->FadeInStep1(from);
    _background->Show();
    co_await Seconds(0.2);
    _menuCaption->Show();
}

// The end of a quest, which came while the menu opened, is to be seen.
void MainMenuView::CheckCloseMenu() {
    using enum Types::QuestState;
    const auto quest = _questBoard->RequestTryGetCurrentQuestState();
    if (quest && (quest->QuestState == Success || quest->QuestState == Failure ||
                  quest->QuestState == ReAcceptWaiting))
        OnTapMenu(MenuType::None);
}

void MainMenuView::OnTapMenu(MenuType tappedMenu) {
    _to = tappedMenu;
    const Gate* const gate = GateOf(tappedMenu);
    // A stopped menu posts its notification and leaves the list open; a menu without a gate, None
    // among them, gets an empty stop and goes on.
    if (const App::ContentStop stop = gate ? AccountAgent::IsContentStop(gate->Content) : App::ContentStop())
        return Events::SimpleNotificationEvent::Post(stop.SimpleNotificationId, stop.FormatParameter);
    PlayUISound(tappedMenu == MenuType::None ? "Cancel" : "Decision");
    Start(FadeOutStep1());
}

Routine<> MainMenuView::FadeOutStep1() {
    _menuCaption->Hide();
    if (_to != MenuType::None) {
        // Lasts until this step of the cards is done, so that no second tap starts another way out
        // meanwhile.
        const TouchBlock block;
        co_await _menuList->FadeOutStep1(_to);
    }
    _background->Hide();
    // Null when no card bears _to, as when closing, and that leads to the field.
    auto* const chosen = FirstWith(_menuInfos, &MenuInfo::MenuType, _to);
    _hasChosen = chosen;
    Transition(_hasChosen ? chosen->TransitionTo : _toField);
    if (_to == MenuType::WeaponDeckEdit)
        Foundation::EventBus::Post(Events::NewWeaponEvent{.haveNewWeapon = false});
}

Routine<> MainMenuView::FadeOutStep2() {
    const TouchBlock block;
    co_await _menuList->FadeOutStep2(_to == MenuType::None);
    _mainMenu->SetActive(false);
    // After the menu is hidden, so that no card is seen losing its picture.
    _menuList->ForgetPictures();
}

// The chosen card covers the screen, and would stay there.
void MainMenuView::OnSubWindowFailed() {
    // Both are cleared before the transition, so OnEnd opens nothing and FadeOutStep2 treats this
    // as closing without a choice.
    _hasChosen = false;
    _to = MenuType::None;
    Transition(_toField);
}

}
