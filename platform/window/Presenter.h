#pragma once

#include <SDL2/SDL_video.h>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "platform/core/Rect.h"
#include "platform/drawing/pictures/Picture.h"

namespace Platform {

// Shows the screen where there is no graphics card. The window's context belongs to a thread of its own: the
// game goes on while a picture is copied and handed to the display.
class Presenter {
  public:
    // The context must be no thread's.
    Presenter(SDL_Window* window, SDL_GLContext context);
    Presenter(const Presenter&) = delete;
    ~Presenter();

    // Returns when the picture is painted. The arguments are those of Graphics::Present.
    void Show(int width, int height, const Rect& place);

  private:
    enum class Work { None, Show, End };

    void Live();
    // For the game.
    void WaitForThread();
    // For the thread.
    Work WaitForWork();
    void Set(Work work);

    SDL_Window* const _window;
    const SDL_GLContext _context;
    // Of the thread while there is work, else of the game.
    Picture _picture;

    std::mutex _lock;
    std::condition_variable _changed;
    Work _work = Work::None;
    std::thread _thread;
};

}
