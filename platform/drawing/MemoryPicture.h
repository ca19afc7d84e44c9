#pragma once

#include <cstdint>

#include "platform/core/Rect.h"

namespace Platform {

// The screen as the window shows it, in memory. Where there is no graphics card, the processor paints it
// while the game goes on with the next frame.
class MemoryPicture {
  public:
    // Whether what this thread draws is painted by the processor, and can be painted into memory.
    static bool IsPossible();
    // Starts a device beside that of the window, which this thread must have let go. Answers false, and
    // starts none, when it could not do it.
    static bool StartDevice();

    MemoryPicture() = default;
    MemoryPicture(const MemoryPicture&) = delete;
    ~MemoryPicture() { GiveRoomBack(); }

    // For Graphics::Present, whose arguments these are. Nobody may read meanwhile.
    void Paint(int width, int height, const Rect& place, bool muchSmaller);

    // For one other thread. Waits until it is painted: four bytes a pixel, blue first, from the upper left
    // corner.
    const void* Painted();
    int Width() const { return _width; }
    int Height() const { return _height; }

  private:
    void TakeRoom(int width, int height);
    void GiveRoomBack();

    int _width = 0, _height = 0;
    uint32_t _framebuffer = 0, _memory = 0;
    const void* _pixels = nullptr;
    void *_display = nullptr, *_painted = nullptr;
};

}
