#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <type_traits>

// A checksum of all that decides what a frame looks like, by which it is known to be the last one again. For
// platform/drawing alone.
namespace Platform::Gl::Trace {

void AddBytes(const void* bytes, size_t size);
template <class... T>
    requires(std::is_trivially_destructible_v<T> && ...)
void Add(const T&... values) {
    (AddBytes(&values, sizeof values), ...);
}

// For what is not summed up.
void NoteChange();

// Asked before each call that clears the active target or draws into it: whether that call is to be made.
bool MayDraw();

// While frames repeat, each is first gone through without drawing on the screen, and drawn only if it
// differs.
void DrawUnlessShown(void (*drawFrame)());

uint64_t DrawCallsOnScreen();

// Meanwhile the checksum stays as it is, whatever is drawn.
class KeepSum {
  public:
    KeepSum();
    KeepSum(const KeepSum&) = delete;
    ~KeepSum();

  private:
    const uint64_t _sum;
};

// The checksum of what this would draw on the screen.
uint64_t SumOf(const std::function<void()>& draw);

}
