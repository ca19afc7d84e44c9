#include "platform/window/Presenter.h"

#include <GLES3/gl3.h>
// After the other.
#include <GLES2/gl2ext.h>
#include <SDL2/SDL_events.h>
#include <chrono>

#include "platform/drawing/Graphics.h"

namespace Platform {

namespace {

// Takes a picture into the window's context, and copies it into the window as it is.
class Copier {
  public:
    Copier() {
        GLuint texture = 0, framebuffer = 0;
        glGenTextures(1, &texture);
        glBindTexture(GL_TEXTURE_2D, texture);
        glGenFramebuffers(1, &framebuffer);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
        glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    }

    void Take(const Picture& picture) {
        const uint8_t* const bytes = picture.Bytes.data();
        if (picture.Width != _width || picture.Height != _height) {
            _width = picture.Width;
            _height = picture.Height;
            glTexImage2D(GL_TEXTURE_2D, 0, GL_BGRA_EXT, _width, _height, 0, GL_BGRA_EXT, GL_UNSIGNED_BYTE,
                         bytes);
        } else {
            glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, _width, _height, GL_BGRA_EXT, GL_UNSIGNED_BYTE, bytes);
        }
    }

    void Copy() const {
        glBlitFramebuffer(0, 0, _width, _height, 0, 0, _width, _height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }

  private:
    int _width = 0, _height = 0;
};

}

Presenter::Presenter(SDL_Window* window, SDL_GLContext context)
    : _window(window), _context(context), _thread([this] { Live(); }) {}

Presenter::~Presenter() {
    WaitForThread();
    Set(Work::End);
    _thread.join();
}

void Presenter::WaitForThread() {
    using namespace std::chrono_literals;
    std::unique_lock hold(_lock);
    // A driver may never come back from a display that is gone. Whoever looks for events hears of that, and
    // the program ends.
    while (!_changed.wait_for(hold, 1s, [this] { return _work == Work::None; })) SDL_PumpEvents();
}

Presenter::Work Presenter::WaitForWork() {
    std::unique_lock hold(_lock);
    _changed.wait(hold, [this] { return _work != Work::None; });
    return _work;
}

void Presenter::Set(Work work) {
    {
        const std::lock_guard hold(_lock);
        _work = work;
    }
    _changed.notify_all();
}

void Presenter::Show(int width, int height, const Rect& place) {
    // What has been drawn is painted while this waits.
    glFlush();
    WaitForThread();
    Graphics::Present(width, height, place, _picture);
    Set(Work::Show);
}

void Presenter::Live() {
    SDL_GL_MakeCurrent(_window, _context);
    for (Copier copier; WaitForWork() == Work::Show;) {
        copier.Take(_picture);
        Set(Work::None);
        copier.Copy();
        SDL_GL_SwapWindow(_window);
    }
    SDL_GL_MakeCurrent(_window, nullptr);
}

}
