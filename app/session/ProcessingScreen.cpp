#include "app/session/ProcessingScreen.h"

#include <numbers>

#include "app/session/LoadingScreenController.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/Canvas.h"
#include "ui/framework/UIManager.h"
#include "ui/widgets/UIAnimation.h"

namespace Tovanel::UI {

COMPONENT(ProcessingScreen);

namespace {

// Of one turn of the symbol.
constexpr double AnimationDuration = 1;
constexpr double MininumShowDuration = 0.4;
// What an answer may take without a word.
constexpr double SlowAfterSeconds = 0.6;

int64_t s_lastPeriod = 0;

// The loading screen has a symbol of its own.
bool IsLoading() {
    const LoadingScreenController* const loading = LoadingScreenController::Get();
    return loading && loading->IsShowing();
}

}

Busy::Busy(float patience) {
    ProcessingScreen* const screen = ProcessingScreen::Get();
    if (!screen) return;
    _period = screen->_period;
    ++screen->_busyCount;
    screen->Show();
    if (!screen->_touchBlock) screen->_touchBlock.emplace();
    // Each has its own time, also where one follows on the other: the latest asked for holds as long as the
    // overlay's own block.
    const TouchBlock longer(patience);
}

void Busy::Hide() {
    ProcessingScreen* const screen = ProcessingScreen::Get();
    if (const int64_t period = std::exchange(_period, 0); screen && period == screen->_period)
        --screen->_busyCount;
}

BusyIfSlow::BusyIfSlow() {
    ProcessingScreen* const screen = ProcessingScreen::Get();
    if (!screen) return;
    _period = screen->_period;
    if (screen->_slowCount++ > 0) return;
    // One that follows on another is the same wait to the player.
    if (screen->IsShowing()) {
        screen->_isSlow = true;
    } else {
        screen->_slowWait.Start(*screen, screen->ShowLater());
    }
}

void BusyIfSlow::Hide() {
    ProcessingScreen* const screen = ProcessingScreen::Get();
    if (const int64_t period = std::exchange(_period, 0); screen && period == screen->_period)
        if (--screen->_slowCount == 0) screen->EndSlow();
}

void ProcessingScreen::OnCreated() {
    SingletonComponent::OnCreated();
    Cleanup();
}

void ProcessingScreen::OnEnabled() {
    // Much is asked behind a fade.
    if (const UIManager* manager = UIManager::Get())
        _rootCanvas->sortingOrder = manager->SortOrderBase(SortOrderLevel::Fade) + 1;
}

void ProcessingScreen::Cleanup() {
    _uiAnimation->Stop(true);
    EndSlow();
    _routineHandler.Stop();
    _rootCanvas->SetEnabled(false);
    UnblockTouchOperation();
    _busyCount = _slowCount = 0;
    _period = ++s_lastPeriod;
}

void ProcessingScreen::Show() {
    if (!IsShowing()) _routineHandler.Start(*this, ShowRoutine());
}

Routine<> ProcessingScreen::ShowRoutine() {
    _uiAnimation->Show();
    const double start = Clock::GameTime();
    for (double shown = 0; _busyCount > 0 || _isSlow || shown < MininumShowDuration;
         shown = Clock::GameTime() - start) {
        if (_busyCount == 0 && _isSlow) UnblockTouchOperation();
        _rootCanvas->SetEnabled(!IsLoading());
        if (const UIManager* manager = UIManager::Get()) _rootCanvas->SetCamera(manager->CurrentCamera());
        _symbol->SetLocalScale({std::cos(2 * std::numbers::pi * shown / AnimationDuration), 1, 1});
        co_await NextFrame();
    }
    // A new display drops this callback, and keeps the block.
    _uiAnimation->Hide([this] {
        _rootCanvas->SetEnabled(false);
        UnblockTouchOperation();
    });
}

Routine<> ProcessingScreen::ShowLater() {
    co_await RealSeconds(SlowAfterSeconds);
    _isSlow = true;
    Show();
}

void ProcessingScreen::EndSlow() {
    _slowWait.Stop();
    _isSlow = false;
}

}
