/*
 * Counts who holds a touch block, and keeps the root canvas enabled while the sum of both counts
 * is above zero. A normal block remembers the period it was taken in; Cleanup zeroes the normal
 * count and begins a new period, so that older blocks release nothing. All blocks share one
 * deadline, which OnUpdate watches.
 */
#include "ui/framework/overlays/TouchBlocker.h"

#include "app/session/SceneDirector.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/Canvas.h"

namespace Tovanel::UI {

COMPONENT(TouchBlocker);

namespace {

constexpr int32_t TimedOutDialogId = 805000000;

// Shared by successive blockers, so that a new one does not repeat a former period. It is raised
// before use, which leaves 0 to mean that nothing was taken.
int64_t s_lastPeriod = 0;

}

TouchBlock::TouchBlock(float timeOut) {
    TouchBlocker* const blocker = TouchBlocker::Get();
    if (!blocker) return;
    blocker->Block(blocker->_normalBlockingCount, timeOut);
    _period = blocker->_period;
}

TouchBlock::TouchBlock(StrongType, float timeOut) : _isStrong(true) {
    TouchBlocker* const blocker = TouchBlocker::Get();
    if (!blocker) return;
    blocker->Block(blocker->_strongBlockingCount, timeOut);
    _period = blocker->_period;
}

void TouchBlock::Release() {
    // Zeroed first, so that the destructor after an early Release gives nothing back twice.
    const int64_t period = std::exchange(_period, 0);
    TouchBlocker* const blocker = period ? TouchBlocker::Get() : nullptr;
    if (!blocker) return;
    if (_isStrong) {
        blocker->Unblock(blocker->_strongBlockingCount);
    } else if (period == blocker->_period) {
        // A block from period 3 that ends in period 4 skips this: its count is gone, and lowering
        // it would end another's block.
        blocker->Unblock(blocker->_normalBlockingCount);
    }
}

bool TouchBlocker::IsBlocking() {
    const TouchBlocker* const blocker = Get();
    return blocker && blocker->_normalBlockingCount + blocker->_strongBlockingCount > 0;
}

float TouchBlocker::DefaultTimeoutSec() {
    const auto* const masterData = Data::MasterDataTable::Get();
    const int32_t seconds =
        masterData ? masterData->CommonParametersTable->TouchBlockerDefaultTimeoutSec() : 0;
    return seconds > 0 ? float(seconds) : 30;
}

void TouchBlocker::OnCreated() {
    SingletonComponent::OnCreated();
    Cleanup();
}

void TouchBlocker::Cleanup() {
    _normalBlockingCount = 0;
    _period = ++s_lastPeriod;
    ReleaseIfFree();
}

void TouchBlocker::Block(int32_t& count, float timeOut) {
    ++count;
    _rootCanvas->SetEnabled(true);
    // The deadline only moves later: at time 100, a block of 5 seconds leaves an existing 130 as
    // it is.
    _blockTimeOut =
        std::max(_blockTimeOut, Clock::RealTime() + (timeOut == 0 ? DefaultTimeoutSec() : timeOut));
}

void TouchBlocker::Unblock(int32_t& count) {
    count = std::max(count - 1, 0);
    ReleaseIfFree();
}

void TouchBlocker::ReleaseIfFree() {
    // While any block is left, the deadline stays too, even if the block that set it has ended.
    if (_normalBlockingCount + _strongBlockingCount > 0) return;
    _blockTimeOut = 0;
    _hasTimedOut = false;
    if (_rootCanvas) _rootCanvas->SetEnabled(false);
}

void TouchBlocker::OnUpdate() {
    // The exchange comes last, so the flag is set only past the deadline, and later frames stop
    // here.
    if (_blockTimeOut == 0 || Clock::RealTime() <= _blockTimeOut || std::exchange(_hasTimedOut, true)) return;
    App::SceneDirector::MoveToErrorScene(TimedOutDialogId);
}

}
