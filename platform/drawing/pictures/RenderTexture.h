#pragma once

#include "platform/drawing/pictures/Texture.h"

namespace Platform {

// A texture that cameras, copies and draw lists draw into. The device has contents for it from the first
// drawing, or Create, until Release.
class RenderTexture : public Texture {
  public:
    // At least 1 x 1. With depth bits it has a depth buffer of at least as many.
    RenderTexture(int width, int height, int depthBits = 0);
    ~RenderTexture() override;

    // One from a pool, with whatever it showed last. It goes back when its last holder lets go of it.
    static std::shared_ptr<RenderTexture> Borrow(int width, int height, int depthBits = 0);

    int DepthBits() const { return _depthBits; }
    void Create();
    void Release();
    // What it shows is not needed any more.
    void Discard();

    uint32_t DeviceName() override;

    // What is drawn from now on goes here.
    void Use();
    // Takes over all that another of the same kind has: what it shows, its depths and masks.
    void CopyFrom(RenderTexture& other);

    // Nothing has been drawn into its depth since that was wiped: there is nothing to test against.
    bool HasClearDepth = false;

  private:
    int _depthBits;
    uint32_t _framebuffer = 0;
    uint32_t _depth = 0;
};

}
