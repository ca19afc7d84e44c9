#pragma once

#include <SDL2/SDL_video.h>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "platform/drawing/MemoryPicture.h"

namespace Platform {

// Shows the screen where there is no graphics card. The window's context belongs to a thread of its own,
// which waits for each picture: while the processor still paints one, the game goes on with the next.
class Presenter {
  public:
    // The context must be no thread's.
    Presenter(SDL_Window* window, SDL_GLContext context);
    Presenter(const Presenter&) = delete;
    ~Presenter();

    // Waits only until the picture before is painted. The arguments are those of Graphics::Present.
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
    MemoryPicture _picture;

    std::mutex _lock;
    std::condition_variable _changed;
    Work _work = Work::None;
    std::thread _thread;
};

}
