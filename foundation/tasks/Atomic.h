#pragma once

#include <atomic>

// Flags that several threads change at once. Nothing uses it yet.
namespace Foundation::inline Threading::Atomic {

// False, with nothing changed, where one of `notExpected` is set.
template <class T>
bool SetFlags(std::atomic<T>& flags, T flagsToSet, T notExpected) {
    T seen = flags;
    do {
        if (seen & notExpected) return false;
    } while (!flags.compare_exchange_weak(seen, seen | flagsToSet));
    return true;
}
// Only the first who sets them.
template <class T>
bool SetFlags(std::atomic<T>& flags, T flagsToSet) {
    return SetFlags(flags, flagsToSet, flagsToSet);
}

// False, with nothing changed, where none of `expected` is set.
template <class T>
bool ClearFlags(std::atomic<T>& flags, T flagsToClear, T expected) {
    T seen = flags;
    do {
        if (!(seen & expected)) return false;
    } while (!flags.compare_exchange_weak(seen, seen & ~flagsToClear));
    return true;
}

}
