#pragma once

#include "platform/core/Rect.h"

struct SDL_Rect;

namespace Platform {
class Texture;
}

// The one window. The drawing surface takes its shape as far as that is a phone's, and is shown scaled, with
// bars beside it where it does not fit. Without a display there is none, and everything runs the same.
namespace Platform::Window {

// Before anything is drawn, since the window brings the graphics device. Answers false, and logs why, when
// there will be no window.
bool Open(const char* title);
bool IsOpen();
void SetIcon(Texture& icon);

// A box of the system, for what stops the game before it can show anything. Needs no window.
void Alert(const char* title, const char* text);

// For Input.
void Poll();
SDL_Rect FromSurface(const Rect& place);

}
