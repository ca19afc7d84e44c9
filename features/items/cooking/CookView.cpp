#include "app/session/ProcessingScreen.h"
#include "data/events/GameEvents.h"
#include "features/items/cooking/FoodSharedValue.h"
#include "features/items/lists/PagedContent.h"
#include "foundation/EventBus.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "ui/framework/windows/SaveBeforeQuitting.h"
#include "world/mediators/Asking.h"
#include "world/mediators/food/FoodOperationMediator.h"
#include "world/mediators/menus/ContentsUIMediator.h"

namespace Tovanel::UI {

namespace {

using Events::WindowCloseEvent;

// The dish that has won a quest is still to be shown.
constexpr double CloseWaitSeconds = 5;

// The kitchen: the frame of its four pages, which saves the food deck on the way out.
class CookView final : public PagedContent {
  public:
    UI::MenuType MenuType() const override { return MenuType::Cook; }

    void OnStart() override {
        _menus.Register();
        _menus.Hear(&World::ContentsUIMediator::NotifyCloseMenuWindow,
                    Bind<&CookView::OnReceiveCloseMenuWindow>(this));
        Foundation::EventBus::Subscribe<WindowCloseEvent>(Bind<&CookView::OnCloseWindowEvent>(this));
        _quitting = SaveBeforeQuitting(*this, Bind<&CookView::SaveNow>(this));
    }

    void OnEnd() override {
        _quitting.End();
        _menus.Unregister();
        Foundation::EventBus::Unsubscribe<WindowCloseEvent>(Bind<&CookView::OnCloseWindowEvent>(this));
    }

    void OnClickMainMenuButton() override { Start(TransitionToExit(MainMenuExit)); }

    void OnClickBackButton() override {
        _closeReserve = false;
        auto* const page = GetCurrentNodeUIBehaviour<ContentPage>();
        if (!page || page->OnClickBackButton()) Start(TransitionToExit({}));
    }

  private:
    Routine<> TransitionToExit(std::string transitionTo) { return CloseAfter(SaveFoodDeck(), transitionTo); }

    Routine<bool> SaveFoodDeck() {
        FoodSharedValue& deck = Need(FindUIBehaviour<FoodSharedValue>());
        if (!deck.IsFoodDeckDirty()) co_return true;
        const Busy busy;
        Reply<bool> saved;
        deck.FlushPlayerUpdateActiveFoodDeck(saved.Callback());
        const auto answer = co_await saved;
        co_return answer && *answer;
    }

    // A page that was left, or the way out, may have sent it just before.
    Routine<> SaveNow() {
        co_await SaveFoodDeck();
        co_await Until([this] { return !Need(FindUIBehaviour<FoodSharedValue>()).IsOnItsWay(); });
    }

    void OnReceiveCloseMenuWindow() {
        _closeReserve = true;
        Start(CloseLater());
    }

    Routine<> CloseLater() {
        co_await Seconds(CloseWaitSeconds);
        // What the player looks at is closed by the player.
        co_await Until([this] { return !GetUIParent().CurrentSubWindow(); });
        if (_closeReserve) OnClickBackButton();
    }

    bool OnCloseWindowEvent(WindowCloseEvent&) {
        if (_closeReserve) OnClickBackButton();
        return true;
    }

    World::Receiver<World::ContentsUIMediator> _menus;
    Subscription _quitting;
    bool _closeReserve = false;
};

// Has the bags and the food deck fetched before any page opens. The pages deal with what is missing.
class DataSyncState final : public UIBehaviour {
  public:
    void OnStart() override { Start(Sync()); }

    FIELDS_AFTER(UIBehaviour, _toNext);

  private:
    Routine<> Sync() {
        const Busy busy;
        World::Receiver<World::FoodOperationMediator> kitchen;
        kitchen.Register();
        co_await Ask(kitchen->RequestFoodOperationInformation).Within(World::AnswerSeconds);
        co_await Need(FindUIBehaviour<FoodSharedValue>()).Load();
        Transition(_toNext);
    }

    UITransitionDestination _toNext;
};

COMPONENT(CookView);
COMPONENT(DataSyncState);

}

}
