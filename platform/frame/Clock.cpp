/*
 * Keeps the frame's clocks in one struct that Advance moves, and derives real time, tick count and
 * wall clock from a single count of nanoseconds. That count is the time passed by hand plus, once
 * RunLive has been called, what the system's clock has run since. Ticks and UTC are only offsets
 * to it, so setting one leaves the other and real time alone. The calendar functions split and
 * join UTC milliseconds through the C library and carry the two extreme values through as "never".
 */
#include "platform/frame/Clock.h"

#include <atomic>
#include <chrono>
#include <cmath>
#include <ctime>
#include <limits>

namespace Platform::Clock {

namespace {

constexpr int64_t EarliestTime = std::numeric_limits<int64_t>::min();
constexpr int64_t LatestTime = std::numeric_limits<int64_t>::max();
constexpr int64_t UnixEpochTicks = 621'355'968'000'000'000;
constexpr int64_t TicksPerMillisecond = 10'000;

int64_t SystemUtcMilliseconds() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

// Goes on while the machine sleeps: what has a deadline is late then, and the wall clock stays right.
int64_t SystemNanoseconds() {
    std::timespec now;
    clock_gettime(CLOCK_BOOTTIME, &now);
    return now.tv_sec * int64_t(1'000'000'000) + now.tv_nsec;
}

// Plain values without a lock, unlike the atomics below, so one thread has to do all reading and
// writing of them.
struct State {
    int64_t frame = 0;
    double gameTime = 0, gameDelta = 0;
    double unscaledTime = 0, unscaledDelta = 0;
    double sceneLoadedAt = 0;
    double gameSpeed = 1;
    int64_t endsOfFrame = 0;
};
State s_state;

// Read from every thread.
std::atomic<bool> s_live = false;
std::atomic<int64_t> s_liveSince = 0;  // the system's nanoseconds
std::atomic<int64_t> s_passed = 0;     // nanoseconds passed by hand
std::atomic<int64_t> s_utcAtZero = SystemUtcMilliseconds();
std::atomic<int64_t> s_tickAtZero = 0;

int64_t RealNanoseconds() { return s_passed + (s_live ? SystemNanoseconds() - s_liveSince : 0); }

bool IsNever(int64_t milliseconds) { return milliseconds == EarliestTime || milliseconds == LatestTime; }

// The sign alone picks the end of the calendar, so Split can also use this for a time whose year
// the C library cannot express. The last number is the weekday, counted from Sunday as 0.
CalendarTime Never(int64_t milliseconds) {
    if (milliseconds < 0) return {1, 1, 1, 0, 0, 0, 0, 1};
    return {9999, 12, 31, 23, 59, 59, 999, 5};
}

CalendarTime Split(int64_t utcMilliseconds, std::tm* (*convert)(const std::time_t*, std::tm*)) {
    if (IsNever(utcMilliseconds)) return Never(utcMilliseconds);
    // Division rounds towards zero, so times before 1970 need care: -1 gives a rest of 999 here
    // and second -1 below, which is 23:59:59.999 on 31 December 1969.
    const int rest = int(((utcMilliseconds % 1000) + 1000) % 1000);
    const std::time_t seconds = utcMilliseconds / 1000 - (utcMilliseconds % 1000 < 0);
    std::tm t{};
    if (!convert(&seconds, &t)) return Never(utcMilliseconds);
    return {t.tm_year + 1900, t.tm_mon + 1, t.tm_mday, t.tm_hour, t.tm_min, t.tm_sec, rest, t.tm_wday};
}

int64_t Join(const CalendarTime& time, std::time_t (*convert)(std::tm*)) {
    // The dates that stand for "never" have to be caught before the conversion, which would make
    // ordinary times of them.
    for (const int64_t never : {EarliestTime, LatestTime}) {
        if (time == Never(never)) return never;
    }
    std::tm t{};
    t.tm_year = time.Year - 1900;
    t.tm_mon = time.Month - 1;
    t.tm_mday = time.Day;
    t.tm_hour = time.Hour;
    t.tm_min = time.Minute;
    t.tm_sec = time.Second;
    t.tm_isdst = -1;  // whatever holds there on that day
    return int64_t(convert(&t)) * 1000 + time.Millisecond;
}

}

int64_t Frame() { return s_state.frame; }
double GameTime() { return s_state.gameTime; }
double GameDelta() { return s_state.gameDelta; }
double UnscaledTime() { return s_state.unscaledTime; }
double UnscaledDelta() { return s_state.unscaledDelta; }
double SinceSceneLoad() { return s_state.gameTime - s_state.sceneLoadedAt; }

// A negative speed or NaN fails the comparison and becomes 0, so game time is never turned
// backwards by its speed.
void SetGameSpeed(double speed) { s_state.gameSpeed = speed > 0 ? speed : 0; }

double RealTime() { return double(RealNanoseconds()) * 1e-9; }
int64_t RealMilliseconds() { return RealNanoseconds() / 1'000'000; }

// Keeps the low 32 bits: one millisecond after 2'147'483'647 comes -2'147'483'648.
int32_t TickMilliseconds() { return int32_t(uint32_t(uint64_t(s_tickAtZero + RealMilliseconds()))); }

int64_t UtcMilliseconds() { return s_utcAtZero + RealMilliseconds(); }

CalendarTime UtcTime(int64_t utcMilliseconds) { return Split(utcMilliseconds, gmtime_r); }
CalendarTime LocalTime(int64_t utcMilliseconds) { return Split(utcMilliseconds, localtime_r); }

CalendarTime JapanTime(int64_t utcMilliseconds) {
    constexpr int64_t nineHours = 9 * 3'600'000;
    int64_t inJapan;
    // Has to come before the addition: the earliest time plus nine hours would no longer be
    // recognised as "never".
    if (IsNever(utcMilliseconds)) return Never(utcMilliseconds);
    // Only the upper end can overflow, as the hours are positive. The result then counts as
    // "never" in UtcTime.
    if (__builtin_add_overflow(utcMilliseconds, nineHours, &inJapan)) inJapan = LatestTime;
    return UtcTime(inJapan);
}

int64_t FromCalendar(const CalendarTime& utc) { return Join(utc, timegm); }
int64_t FromLocalCalendar(const CalendarTime& local) { return Join(local, mktime); }

int64_t ToTicks(int64_t utcMilliseconds) {
    int64_t ticks;
    if (IsNever(utcMilliseconds)) return utcMilliseconds;
    // Millisecond 0 gives the epoch's ticks and millisecond 1 gives 10'000 more. After an overflow
    // the product is useless, so the sign of the input decides which end is returned.
    if (__builtin_mul_overflow(utcMilliseconds, TicksPerMillisecond, &ticks) ||
        __builtin_add_overflow(ticks, UnixEpochTicks, &ticks)) {
        return utcMilliseconds < 0 ? EarliestTime : LatestTime;
    }
    return ticks;
}

// Rounded to whole nanoseconds: a sixtieth of a second adds 16'666'667.
void PassRealTime(double seconds) { s_passed += std::llround(seconds * 1e9); }
// Solves for the offset that makes UtcMilliseconds give this value right now. With 5'000 ms of
// real time and 1'000'000 asked for it is 995'000, and a second later the clock reads 1'001'000.
void SetUtcMilliseconds(int64_t now) { s_utcAtZero = now - RealMilliseconds(); }
void SetTickMilliseconds(int32_t now) { s_tickAtZero = int64_t(now) - RealMilliseconds(); }

void Advance(double seconds) {
    ++s_state.frame;
    s_state.unscaledDelta = seconds;
    s_state.unscaledTime += seconds;
    // At speed 0.5 a step of 0.02 s moves game time by 0.01 s and unscaled time by the full 0.02
    // s.
    s_state.gameDelta = seconds * s_state.gameSpeed;
    s_state.gameTime += s_state.gameDelta;
    // Live, the system's clock already counts this time, and adding it here would count it twice.
    if (!s_live) PassRealTime(seconds);
}

void CountEndOfFrame() { ++s_state.endsOfFrame; }
int64_t EndsOfFrame() { return s_state.endsOfFrame; }
void SceneLoaded() { s_state.sceneLoadedAt = s_state.gameTime; }

void RunLive() {
    // Stored before the flag, so that a thread which sees the flag set does not measure from an
    // old start. Time passed by hand stays in the count, so real time does not jump back.
    s_liveSince = SystemNanoseconds();
    s_live = true;
    // Starting took its time.
    SetUtcMilliseconds(SystemUtcMilliseconds());
}
bool IsLive() { return s_live; }

void ResetForTests() {
    // Also puts the game speed back to 1. The live start may stay as it is, since it is not read
    // until RunLive has set it anew.
    s_state = {};
    s_live = false;
    s_passed = 0;
    // Noon in Japan on 1 December 2026: no test depends on when it runs.
    s_utcAtZero = 1'796'094'000'000;
    s_tickAtZero = 0;
}

}
