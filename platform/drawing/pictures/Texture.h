#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "platform/core/Color.h"
#include "platform/core/Identified.h"
#include "platform/drawing/pictures/Picture.h"

namespace Platform {

class Sprite;

enum class Wrap { Repeat, Clamp };

// A picture on the graphics device. Rows count from the bottom. Made and used on the main thread; the last
// holder may let go of it on any.
class Texture : public Identified {
  public:
    // Without bytes the contents are transparent black. Alpha textures are white where they are drawn.
    Texture(int width, int height, std::span<const uint8_t> bytes = {},
            PixelFormat format = PixelFormat::Rgba);
    explicit Texture(const Picture& picture);
    Texture(const Texture&) = delete;
    virtual ~Texture();

    static const std::shared_ptr<Texture>& White();
    static const std::shared_ptr<Texture>& Black();
    static const std::shared_ptr<Texture>& Clear();
    // Shown in place of a picture that is missing or broken.
    static const std::shared_ptr<Texture>& Missing();

    int Width() const { return _width; }
    int Height() const { return _height; }
    PixelFormat Format() const { return _format; }

    void SetWrap(Wrap wrap);
    // Off shows the single pixels when the picture is drawn larger.
    void SetSmooth(bool smooth);
    // Smaller copies, so that a picture drawn much smaller than it is does not flicker. A camera renews those
    // of its target.
    void MakeMipLevels();
    bool HasMipLevels() const { return _mipLevels; }

    void Update(int x, int y, int width, int height, std::span<const uint8_t> bytes);

    // The bytes of all pixels. Throws after DropPixels, when only the device has them.
    const std::vector<uint8_t>& Pixels();
    Color PixelAt(int x, int y);
    void DropPixels();

    // Whether no pixel is see-through.
    bool IsSolid() { return DeviceName() && _solid; }
    // The device's name for it, good for one drawing call.
    virtual uint32_t DeviceName() { return _name; }

  protected:
    struct Empty {};
    Texture(Empty, int width, int height, PixelFormat format = PixelFormat::Rgba);
    void Allocate(const void* bytes);
    void Free();

    void ForgetPixels() { _pixels.clear(); }

    uint32_t _name = 0;

  private:
    friend class Sprite;
    void SetParameter(uint32_t parameter, int value);

    int _width;
    int _height;
    PixelFormat _format;
    Wrap _wrap = Wrap::Clamp;
    bool _smooth = true;
    bool _mipLevels = false;
    bool _dropped = false;
    bool _solid = false;
    std::vector<uint8_t> _pixels;
    std::weak_ptr<Sprite> _whole;
};

}
