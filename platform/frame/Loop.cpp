/*
 * Plays frames: modules register functions for a stage through Turn, and RunFrame moves the clock
 * and then runs the stages in the order of the enum. Step plays one frame for its caller, while
 * Run repeats them on live time. A quit asked for within a frame is only a flag, so that frame is
 * played to its end before the Quit and Join stages run.
 */
#include "platform/frame/Loop.h"

#include <algorithm>
#include <array>
#include <utility>
#include <vector>

#include "platform/core/Error.h"
#include "platform/core/Guarded.h"
#include "platform/frame/Clock.h"

namespace Platform::Loop {

namespace {

// One long load does not throw agents and fades forward.
constexpr double LongestMeasuredFrame = 1.0 / 3;

constexpr size_t StageCount = size_t(Stage::Join) + 1;

// Filled by static objects of other files, so it is made on first use.
std::array<std::vector<void (*)()>, StageCount>& Turns() {
    static std::array<std::vector<void (*)()>, StageCount> turns;
    return turns;
}

bool s_inFrame = false;
bool s_quitAsked = false, s_quitting = false;
int s_putOff = 0;
std::function<void()> s_pacer;

void RunStage(Stage stage) {
    // Turns of one stage run in the order they were registered. Between source files that order is
    // not fixed, so they must not depend on each other.
    for (void (*run)() : Turns()[size_t(stage)]) Guarded("A turn of the frame", run);
}

void RunFrame(double seconds) {
    // Clears the flag even when an exception leaves the frame; otherwise each later Step would
    // throw.
    struct InFrame {
        InFrame() { s_inFrame = true; }
        ~InFrame() { s_inFrame = false; }
    } const inFrame;
    Clock::Advance(seconds);
    for (Stage stage = ByHand() ? Stage::ByHand : Stage::Input; stage <= Stage::Destruction;
         stage = Stage(int(stage) + 1)) {
        // Raised before the stage's turns, which therefore already see the new count.
        if (stage == Stage::EndOfFrame) Clock::CountEndOfFrame();
        RunStage(stage);
    }
}

void End() {
    s_quitting = true;
    RunStage(Stage::Quit);
    RunStage(Stage::Join);
}

}

Turn::Turn(Stage stage, void (*run)()) { Turns()[size_t(stage)].push_back(run); }

void Step(double seconds) {
    if (s_inFrame) throw InvalidOperation("A frame is under way");
    RunFrame(seconds);
    if (s_quitAsked) End();
}

void Run() {
    Clock::RunLive();
    double last = Clock::RealTime();
    while (!s_quitAsked) {
        const double now = Clock::RealTime();
        // After a load of 2 s the next frame gets a third of a second. The rest is dropped, not
        // caught up, because the next measurement starts from now.
        RunFrame(std::clamp(now - last, 0.0, LongestMeasuredFrame));
        last = now;
        if (s_pacer && !s_quitAsked) Guarded("Pacing the frames", s_pacer);
    }
    End();
}

void Quit() {
    if (std::exchange(s_quitAsked, true)) return;
    // In all other cases the end is left to Run or to the Step that finishes next.
    if (ByHand() && !s_inFrame && s_putOff == 0) End();
}

PutOffQuitting::PutOffQuitting() { ++s_putOff; }
PutOffQuitting::~PutOffQuitting() { --s_putOff; }

bool IsQuitting() { return s_quitting; }
void SetPacer(std::function<void()> pacer) { s_pacer = std::move(pacer); }
bool ByHand() { return !Clock::IsLive(); }
bool InFrame() { return s_inFrame; }

// The registered turns stay: the static objects that made them are constructed only once.
void ResetForTests() {
    s_quitAsked = s_quitting = false;
    s_pacer = nullptr;
    Clock::ResetForTests();
}

}
