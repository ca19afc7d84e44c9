/*
 * Keeps textures that can be drawn into, together with their framebuffer and depth buffer, and
 * lends them out from a pool. Create makes the device's part on first use, since Use, DeviceName
 * and CopyFrom all go through it, and Release gives it up while size and depth bits stay, so that
 * it can be made again. Borrowed targets carry PutBack as their deleter, which returns them to the
 * pool instead of destroying them.
 */
#include "platform/drawing/pictures/RenderTexture.h"

#include <algorithm>

#include "platform/drawing/Gl.h"
#include "platform/drawing/Graphics.h"

namespace Platform {

namespace {

// Targets that wait for their next borrower, the one given back last at the end.
std::vector<std::unique_ptr<RenderTexture>>& Pool() {
    // Never destroyed, so that a target let go while the program ends still finds its pool.
    static auto& pool = *new std::vector<std::unique_ptr<RenderTexture>>;
    return pool;
}
constexpr size_t MostWaiting = 6;

void PutBack(RenderTexture* target) {
    auto& pool = Pool();
    // A waiting target must not stay the active one, or drawing would go into what the next
    // borrower gets.
    if (Graphics::ActiveTarget() == target) Graphics::SetActiveTarget(nullptr);
    pool.emplace_back(target);
    if (pool.size() > MostWaiting) pool.erase(pool.begin());
}

}

RenderTexture::RenderTexture(int width, int height, int depthBits)
    : Texture(Empty(), width, height), _depthBits(depthBits > 0 ? 24 : 0) {}

RenderTexture::~RenderTexture() { Release(); }

std::shared_ptr<RenderTexture> RenderTexture::Borrow(int width, int height, int depthBits) {
    auto& pool = Pool();
    const auto fits = [&](const auto& target) {
        // The same clamping as in the constructor: a request for 0 x 0 finds a target of 1 x 1.
        // Depth bits count only as some or none, since some become 24.
        return target->Width() == std::max(width, 1) && target->Height() == std::max(height, 1) &&
               (target->DepthBits() > 0) == (depthBits > 0);
    };
    const auto found = std::find_if(pool.rbegin(), pool.rend(), fits);
    if (found == pool.rend()) return {new RenderTexture(width, height, depthBits), PutBack};
    std::unique_ptr<RenderTexture> target = std::move(*found);
    // A reverse iterator's base is one element further on; std::next makes up for that, so that
    // the element found is the one erased.
    pool.erase(std::next(found).base());
    target->SetWrap(Wrap::Clamp);
    return {target.release(), PutBack};
}

void RenderTexture::Create() {
    if (_name) return;
    const Gl::KeepFramebuffer keep;
    Allocate(nullptr);
    // One smaller copy does, and is soon made. It may be renewed in every frame.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 1);
    glGenFramebuffers(1, &_framebuffer);
    Gl::UseFramebuffer(_framebuffer, Width(), Height());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _name, 0);
    if (_depthBits) {
        glGenRenderbuffers(1, &_depth);
        glBindRenderbuffer(GL_RENDERBUFFER, _depth);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, Width(), Height());
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, _depth);
    }
}

void RenderTexture::Release() {
    if (Graphics::ActiveTarget() == this) Graphics::SetActiveTarget(nullptr);
    if (!_name) return;
    Gl::Free(Gl::Kind::Framebuffer, _framebuffer);
    Gl::Free(Gl::Kind::Renderbuffer, _depth);
    _framebuffer = _depth = 0;
    Free();
    ForgetPixels();
}

void RenderTexture::Discard() {
    if (!_name) return;
    const Gl::KeepFramebuffer keep;
    Use();
    // Depth is named second, so that a count of 1 leaves it out for a target that has none.
    const GLenum parts[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_STENCIL_ATTACHMENT};
    glInvalidateFramebuffer(GL_FRAMEBUFFER, _depthBits ? 2 : 1, parts);
}

uint32_t RenderTexture::DeviceName() {
    Create();
    return _name;
}

void RenderTexture::Use() {
    Create();
    // Pixels keeps what it once read, and drawing makes that out of date.
    ForgetPixels();
    Gl::UseFramebuffer(_framebuffer, Width(), Height());
}

void RenderTexture::CopyFrom(RenderTexture& other) {
    other.Create();
    Use();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, other._framebuffer);
    // Both rectangles have this target's size, so the other must be as large. Depth and stencil
    // can only be copied with GL_NEAREST.
    glBlitFramebuffer(0, 0, Width(), Height(), 0, 0, Width(), Height(),
                      GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _framebuffer);
    HasClearDepth = other.HasClearDepth;
}

}
