/*
 * Paints the screen into a device buffer that stays mapped, so that another thread can read the
 * pixels where they lie. Paint draws one triangle into a framebuffer without attachments, and the
 * fragment shader itself writes each pixel to the buffer. A fence then marks the end of the work,
 * and Painted waits for it before giving out the pointer. Both share that one fence, so each Paint
 * must be followed by exactly one Painted before the next Paint.
 */
#include "platform/drawing/MemoryPicture.h"

#include <EGL/egl.h>
#include <GLES3/gl31.h>
// After the others.
#include <GLES2/gl2ext.h>
#include <string_view>
#include <utility>

#include "platform/core/Error.h"
#include "platform/drawing/Gl.h"
#include "platform/drawing/Graphics.h"

namespace Platform {

namespace {

// A triangle that covers the whole picture.
constexpr char s_coverText[] = R"(#version 310 es
void main() { gl_Position = vec4(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0, 0.0, 1.0); }
)";

// Its looks at the screen are those of the shaders that show it in a window.
constexpr char s_keepText[] = R"(#version 310 es
precision highp float;
precision highp int;
precision highp sampler2D;
uniform sampler2D u_Screen;
uniform vec4 u_Place;
uniform ivec2 u_Size;
uniform bool u_Smaller;
layout(std430, binding = 0) writeonly buffer Memory { uint Pixels[]; };
void main() {
    vec2 at = (gl_FragCoord.xy - u_Place.xy) / u_Place.zw;
    vec3 color = vec3(0.0);
    if (at == clamp(at, 0.0, 1.0)) {
        if (u_Smaller) {
            vec2 step = 0.25 / u_Place.zw;
            color = 0.25 * (texture(u_Screen, at + step).rgb + texture(u_Screen, at - step).rgb +
                            texture(u_Screen, at + vec2(step.x, -step.y)).rgb +
                            texture(u_Screen, at + vec2(-step.x, step.y)).rgb);
        } else {
            color = texture(u_Screen, at).rgb;
        }
    }
    ivec2 pixel = ivec2(gl_FragCoord.xy);
    Pixels[(u_Size.y - 1 - pixel.y) * u_Size.x + pixel.x] = packUnorm4x8(vec4(color.bgr, 1.0));
}
)";

struct KeepProgram {
    GLuint Name = glCreateProgram();
    GLint Place, Size, Smaller;

    KeepProgram() {
        for (const auto& [kind, text] :
             {std::pair(GL_VERTEX_SHADER, s_coverText), std::pair(GL_FRAGMENT_SHADER, s_keepText)}) {
            const GLuint shader = glCreateShader(GLenum(kind));
            glShaderSource(shader, 1, &text, nullptr);
            glCompileShader(shader);
            glAttachShader(Name, shader);
            glDeleteShader(shader);
        }
        glLinkProgram(Name);
        GLint linked = 0;
        // A shader that does not compile is noticed here as well, because the program then cannot
        // link.
        glGetProgramiv(Name, GL_LINK_STATUS, &linked);
        if (!linked) throw Error("The shader for pictures in memory does not link");
        Place = glGetUniformLocation(Name, "u_Place");
        Size = glGetUniformLocation(Name, "u_Size");
        Smaller = glGetUniformLocation(Name, "u_Smaller");
    }
};

}

bool MemoryPicture::IsPossible() {
    GLint major = 0, minor = 0, buffers = 0;
    glGetIntegerv(GL_MAJOR_VERSION, &major);
    glGetIntegerv(GL_MINOR_VERSION, &minor);
    // Pairs compare the major number first, so 3.0 fails while 3.1 and 3.2 pass. This comes before
    // the next question, which devices below 3.1 do not know.
    if (!Gl::ProcessorPaints() || std::pair(major, minor) < std::pair(3, 1)) return false;
    glGetIntegerv(GL_MAX_FRAGMENT_SHADER_STORAGE_BLOCKS, &buffers);
    const auto* const extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    // OpenGL ES 3.1 allows a device to offer no storage blocks to fragment shaders, so the version
    // alone is not enough.
    return buffers > 0 &&
           std::string_view(extensions).find("GL_EXT_buffer_storage") != std::string_view::npos;
}

bool MemoryPicture::StartDevice() { return Gl::StartBesideWindow(&IsPossible); }

void MemoryPicture::TakeRoom(int width, int height) {
    // The same size keeps buffer and mapping. Another size needs a new buffer, as storage made by
    // glBufferStorageEXT cannot be resized, and a pointer from an earlier Painted must not be used
    // after that.
    if (width == _width && height == _height) return;
    _width = width;
    _height = height;
    GiveRoomBack();
    glGenBuffers(1, &_memory);
    glBindBuffer(GL_SHADER_STORAGE_BUFFER, _memory);
    static const auto store =
        reinterpret_cast<PFNGLBUFFERSTORAGEEXTPROC>(eglGetProcAddress("glBufferStorageEXT"));
    const GLsizeiptr bytes = GLsizeiptr(width) * height * 4;
    // Persistent lets the buffer stay mapped while the shader writes to it; coherent lets the
    // processor see those writes once the fence has passed, without mapping it again.
    constexpr GLbitfield access = GL_MAP_READ_BIT | GL_MAP_PERSISTENT_BIT_EXT | GL_MAP_COHERENT_BIT_EXT;
    store(GL_SHADER_STORAGE_BUFFER, bytes, nullptr, access);
    _pixels = glMapBufferRange(GL_SHADER_STORAGE_BUFFER, 0, bytes, access);
    glGenFramebuffers(1, &_framebuffer);
    Gl::UseFramebuffer(_framebuffer, width, height);
    // With nothing attached, the framebuffer takes its size from these two values; at zero it
    // would be incomplete and could not be drawn to.
    glFramebufferParameteri(GL_FRAMEBUFFER, GL_FRAMEBUFFER_DEFAULT_WIDTH, width);
    glFramebufferParameteri(GL_FRAMEBUFFER, GL_FRAMEBUFFER_DEFAULT_HEIGHT, height);
}

void MemoryPicture::GiveRoomBack() {
    Gl::Free(Gl::Kind::Buffer, _memory);
    Gl::Free(Gl::Kind::Framebuffer, _framebuffer);
}

void MemoryPicture::Paint(int width, int height, const Rect& place, bool muchSmaller) {
    static const KeepProgram program;
    TakeRoom(width, height);
    Gl::Use(program.Name);
    glUniform4f(program.Place, place.X, place.Y, place.Width, place.Height);
    // The shader finds a pixel's place in memory with this, turning the rows over: at 4 by 3,
    // pixel (1, 0) of the lowest row goes to (3 - 1 - 0) * 4 + 1 = 9.
    glUniform2i(program.Size, width, height);
    glUniform1i(program.Smaller, muchSmaller);
    Gl::UseTexture(0, Graphics::Screen().DeviceName());
    Gl::Use(PassState{.Culling = Cull::None}, false);
    Gl::UseVertices(0);
    Gl::UseFramebuffer(_framebuffer, width, height);
    glBindBufferBase(GL_SHADER_STORAGE_BUFFER, 0, _memory);
    // No vertex data is read: the numbers 0, 1 and 2 become the corners (-1, -1), (3, -1) and (-1,
    // 3), which enclose the whole view.
    glDrawArrays(GL_TRIANGLES, 0, 3);
    // Kept for Painted, whose thread may have no current display to ask for.
    _display = eglGetCurrentDisplay();
    _painted = eglCreateSync(_display, EGL_SYNC_FENCE, nullptr);
    // Sends the fence on its way. The wait in Painted does not flush, so without this it might
    // never end.
    glFlush();
}

const void* MemoryPicture::Painted() {
    eglClientWaitSync(_display, _painted, 0, EGL_FOREVER);
    eglDestroySync(_display, _painted);
    return _pixels;
}

}
