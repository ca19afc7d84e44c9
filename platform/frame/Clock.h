#pragma once

#include <cstdint>

#include "platform/core/Date.h"

// The game's clocks. The first group stands still within a frame; all of them can be set.
namespace Platform::Clock {

int64_t Frame();
double GameTime();
double GameDelta();
double UnscaledTime();
double UnscaledDelta();
double SinceSceneLoad();

// How fast game time runs; 0 stops it, and with it fades, music ramps and waits for game seconds.
// Nothing uses it yet.
void SetGameSpeed(double speed);

// Seconds since the start, read live: for deadlines, touch blocks and pacing.
double RealTime();
int64_t RealMilliseconds();

// Wraps around: subtract as uint32_t.
int32_t TickMilliseconds();

int64_t UtcMilliseconds();

// The smallest and the largest value mean "never" and survive every conversion.
CalendarTime UtcTime(int64_t utcMilliseconds);
CalendarTime LocalTime(int64_t utcMilliseconds);
CalendarTime JapanTime(int64_t utcMilliseconds);
int64_t FromCalendar(const CalendarTime& utc);
// Nothing uses it yet.
int64_t FromLocalCalendar(const CalendarTime& local);

// 100 ns since 0001-01-01, UTC.
int64_t ToTicks(int64_t utcMilliseconds);

// Plays a slow frame: real time and the wall clock go on, the frame's own clocks do not.
void PassRealTime(double seconds);
void SetUtcMilliseconds(int64_t now);
void SetTickMilliseconds(int32_t now);

// For the loop and the scenes.
void Advance(double seconds);
void CountEndOfFrame();
int64_t EndsOfFrame();
void SceneLoaded();
// Until this is called the clocks move only by Advance and PassRealTime.
void RunLive();
bool IsLive();

void ResetForTests();

}
