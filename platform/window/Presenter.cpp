#include "platform/window/Presenter.h"

#include <GLES3/gl3.h>
// After the other.
#include <GLES2/gl2ext.h>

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

    void Take(int width, int height, const void* pixels) {
        if (width != _width || height != _height)
            glTexImage2D(GL_TEXTURE_2D, 0, GL_BGRA_EXT, width, height, 0, GL_BGRA_EXT, GL_UNSIGNED_BYTE,
                         pixels);
        else
            glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, width, height, GL_BGRA_EXT, GL_UNSIGNED_BYTE, pixels);
        _width = width;
        _height = height;
    }

    // The first row is the uppermost.
    void Copy() const {
        glBlitFramebuffer(0, 0, _width, _height, 0, _height, _width, 0, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }

  private:
    int _width = 0, _height = 0;
};

}

Presenter::Presenter(SDL_Window* window, SDL_GLContext context)
    : _window(window), _context(context), _thread([this] { Live(); }) {}

Presenter::~Presenter() {
    WaitWhile(Work::Show);
    Set(Work::End);
    _thread.join();
}

Presenter::Work Presenter::WaitWhile(Work work) {
    std::unique_lock hold(_lock);
    _changed.wait(hold, [&] { return _work != work; });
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
    WaitWhile(Work::Show);
    Graphics::Present(width, height, place, &_picture);
    Set(Work::Show);
}

void Presenter::Live() {
    SDL_GL_MakeCurrent(_window, _context);
    for (Copier copier; WaitWhile(Work::None) == Work::Show;) {
        const void* const pixels = _picture.Painted();
        copier.Take(_picture.Width(), _picture.Height(), pixels);
        Set(Work::None);
        copier.Copy();
        SDL_GL_SwapWindow(_window);
    }
    SDL_GL_MakeCurrent(_window, nullptr);
}

}
