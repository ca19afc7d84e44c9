/*
 * Puts pixels on the graphics device as textures and reads them back on demand. A picture file
 * becomes a maker, which gives either a texture filled at once or a LateTexture, whose pixels wait
 * as the file or compressed until DeviceName is first called. Both end in Allocate, which makes
 * the device's texture and applies the wrapping, smoothing and smaller copies remembered until
 * then. The setters therefore work before there are contents. Pixels caches what it reads, and
 * whatever changes the contents has to drop that cache.
 */
#include "platform/drawing/pictures/Texture.h"

#include <algorithm>
#include <functional>
#include <glm/vec2.hpp>
#include <snappy.h>
#include <string>
#include <utility>

#include "platform/core/Error.h"
#include "platform/drawing/Gl.h"
#include "platform/drawing/pictures/LateTextures.h"
#include "platform/scene/Asset.h"

namespace Platform {

namespace {

struct DeviceFormat {
    GLint Internal;
    GLenum Format;
};
DeviceFormat ForDevice(PixelFormat format) {
    switch (format) {
        case PixelFormat::Alpha:
            return {GL_R8, GL_RED};
        case PixelFormat::Rgb:
            return {GL_RGB8, GL_RGB};
        case PixelFormat::Rgba:
            break;
    }
    return {GL_RGBA8, GL_RGBA};
}

size_t BytesOf(int width, int height, PixelFormat format) {
    return size_t(width) * size_t(height) * size_t(format);
}

bool AreSolid(std::span<const uint8_t> pixels, PixelFormat format) {
    // RGB has no alpha and is solid whatever it holds; a texture of alpha alone counts as not
    // solid without a look at its bytes.
    if (format != PixelFormat::Rgba) return format == PixelFormat::Rgb;
    for (size_t alpha = 3; alpha < pixels.size(); alpha += 4)
        if (pixels[alpha] != 255) return false;
    return true;
}

std::shared_ptr<Texture> Plain(uint8_t value, uint8_t alpha = 255) {
    const std::vector<uint8_t> bytes{value, value, value, alpha};
    return std::make_shared<Texture>(1, 1, bytes);
}

std::optional<Picture> Decode(const std::string& file) {
    return DecodePicture({reinterpret_cast<const uint8_t*>(file.data()), file.size()});
}

// DecodeTexture looks at this for each file, so a change affects only files that are decoded
// afterwards.
bool s_decodesLate = false;
// In pixels. A larger one would hold up the frame in which it is first seen.
constexpr int LargestLate = 100'000;

// As the head of a PNG or JPEG file has it.
std::optional<glm::ivec2> SizeOf(std::string_view file) {
    // Two bytes, the higher first. The casts matter where char is signed: 0xff would otherwise
    // become -1.
    const auto word = [&](size_t at) { return uint8_t(file[at]) << 8 | uint8_t(file[at + 1]); };
    // Width and height are four bytes each, from 16 and from 20, and their lower halves are read.
    // The bytes 02 80 give 2 * 256 + 128 = 640.
    if (file.starts_with("\x89PNG") && file.size() >= 24) return glm::ivec2(word(18), word(22));
    if (!file.starts_with("\xff\xd8")) return {};
    constexpr int baselineFrame = 0xffc0;
    // Goes from segment to segment. The length after a marker counts itself but not the marker: a
    // segment at 2 with length 16 leads to 20. In a frame segment the height is at 5 and the width
    // at 7, hence the 9 bytes that must be there. If no such segment turns up, the file is decoded
    // at once.
    for (size_t at = 2; at + 9 <= file.size(); at += 2 + size_t(word(at + 2)))
        if (word(at) == baselineFrame) return glm::ivec2(word(at + 7), word(at + 5));
    return {};
}

// Has its pixels made when it is first drawn. Of the pictures that screens name, most are never seen.
class LateTexture final : public Texture {
  public:
    LateTexture(glm::ivec2 size, std::function<Picture()> make)
        : Texture(Empty{}, size.x, size.y), _make(std::move(make)) {}

    uint32_t DeviceName() override {
        if (_name) return _name;
        // The Picture is a temporary that lives until Allocate returns, by which time the device
        // has its copy.
        Allocate(_make().Bytes.data());
        // Lets go of the file or the packed pixels that the function holds.
        _make = nullptr;
        return _name;
    }

  private:
    std::function<Picture()> _make;
};

AssetType::Maker MakerOf(glm::ivec2 size, std::function<Picture()> make) {
    return [size, make = std::move(make)](AssetFinder&) {
        return std::shared_ptr<Texture>(std::make_shared<LateTexture>(size, make));
    };
}

}

void DecodeTexturesLate(bool late) { s_decodesLate = late; }

namespace {

Result<AssetType::Maker> DecodeTexture(const std::string& address, std::string bytes) {
    // Shared, because copying a function copies what it captures: this way the copies point to one
    // buffer.
    const auto held = std::make_shared<std::string>();
    if (const auto size = s_decodesLate ? SizeOf(bytes) : std::nullopt) {
        *held = std::move(bytes);
        // Only the head has been read by now. The rest is decoded when the texture is first drawn.
        return MakerOf(*size, [held] { return Need(Decode(*held)); });
    }
    auto picture = Decode(bytes);
    if (!picture) return Failure{address + " is no picture"};
    // 400 x 250 is exactly the limit and still waits in compressed form; 400 x 251 is kept whole
    // and goes to the device as soon as the maker runs.
    if (picture->Width * picture->Height > LargestLate)
        return AssetType::Maker(
            [whole = std::move(*picture)](AssetFinder&) { return std::make_shared<Texture>(whole); });
    // The file would take too long to read while a frame is drawn.
    snappy::Compress(reinterpret_cast<const char*>(picture->Bytes.data()), picture->Bytes.size(), held.get());
    held->shrink_to_fit();
    return MakerOf(
        {picture->Width, picture->Height}, [held, width = picture->Width, height = picture->Height] {
            // Snappy writes without asking for room, so the bytes must have their full size before
            // it starts.
            Picture unpacked{width, height, PixelFormat::Rgba, {}};
            unpacked.Bytes.resize(BytesOf(width, height, PixelFormat::Rgba));
            snappy::RawUncompress(held->data(), held->size(), reinterpret_cast<char*>(unpacked.Bytes.data()));
            return unpacked;
        });
}
const RegisterAsset<Texture> s_texture("Texture", &DecodeTexture);

}

Texture::Texture(int width, int height, std::span<const uint8_t> bytes, PixelFormat format)
    : _width(width), _height(height), _format(format) {
    if (width < 1 || height < 1) throw ArgumentOutOfRange("size of a texture");
    const size_t needed = BytesOf(width, height, format);
    if (!bytes.empty() && bytes.size() != needed)
        throw ArgumentError("A texture of " + std::to_string(width) + " x " + std::to_string(height) +
                            " needs " + std::to_string(needed) + " bytes, not " +
                            std::to_string(bytes.size()));
    // Without bytes the texture starts with zeros: clear in RGBA, black in RGB. The temporary
    // vector lives until Allocate is done.
    Allocate(bytes.empty() ? std::vector<uint8_t>(needed).data() : bytes.data());
}

Texture::Texture(const Picture& picture)
    : Texture(picture.Width, picture.Height, picture.Bytes, picture.Format) {}

// Leaves the device alone: _name stays 0 until a derived class calls Allocate. Sizes below 1 are
// raised here, where the public constructor throws.
Texture::Texture(Empty, int width, int height, PixelFormat format)
    : _width(std::max(width, 1)), _height(std::max(height, 1)), _format(format) {}

Texture::~Texture() { Free(); }

// Made once and never destroyed, like the device itself.
const std::shared_ptr<Texture>& Texture::White() {
    static const auto& white = *new std::shared_ptr<Texture>(Plain(255));
    return white;
}

const std::shared_ptr<Texture>& Texture::Black() {
    static const auto& black = *new std::shared_ptr<Texture>(Plain(0));
    return black;
}

const std::shared_ptr<Texture>& Texture::Clear() {
    static const auto& clear = *new std::shared_ptr<Texture>(Plain(0, 0));
    return clear;
}

const std::shared_ptr<Texture>& Texture::Missing() {
    static const auto make = [] {
        const std::vector<uint8_t> bytes{150, 150, 160, 255, 110, 110, 120, 255,
                                         110, 110, 120, 255, 150, 150, 160, 255};
        auto texture = std::make_shared<Texture>(2, 2, bytes);
        texture->SetSmooth(false);
        return texture;
    };
    static const auto& missing = *new std::shared_ptr<Texture>(make());
    return missing;
}

// To be called only while there is no name, as the old one would be overwritten and lost. Null
// reserves the memory without filling it, as render targets need.
void Texture::Allocate(const void* bytes) {
    Gl::Start();
    Gl::FreeNames();
    glGenTextures(1, &_name);
    Gl::EditTexture(_name);
    const DeviceFormat device = ForDevice(_format);
    glTexImage2D(GL_TEXTURE_2D, 0, device.Internal, _width, _height, 0, device.Format, GL_UNSIGNED_BYTE,
                 bytes);
    // What the device holds after null is unknown, so such a texture does not count as solid.
    _solid =
        bytes && AreSolid({static_cast<const uint8_t*>(bytes), BytesOf(_width, _height, _format)}, _format);
    // The device keeps these bytes in red. Shaders are to see white with that value as alpha,
    // which is also what PixelAt returns.
    if (_format == PixelFormat::Alpha) {
        for (const GLenum channel : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B})
            SetParameter(channel, GL_ONE);
        SetParameter(GL_TEXTURE_SWIZZLE_A, GL_RED);
    }
    // Only now, with a name, do these reach the device. The smaller copies come last because they
    // are made from the pixels and the format above.
    SetWrap(_wrap);
    SetSmooth(_smooth);
    if (_mipLevels) glGenerateMipmap(GL_TEXTURE_2D);
}

void Texture::Free() {
    Gl::Free(Gl::Kind::Texture, _name);
    _name = 0;
}

void Texture::SetParameter(uint32_t parameter, int value) {
    // Nothing is lost without a name: the setters keep their values in fields, which Allocate
    // applies.
    if (!_name) return;
    Gl::EditTexture(_name);
    glTexParameteri(GL_TEXTURE_2D, parameter, value);
}

void Texture::SetWrap(Wrap wrap) {
    _wrap = wrap;
    const GLint value = wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    SetParameter(GL_TEXTURE_WRAP_S, value);
    SetParameter(GL_TEXTURE_WRAP_T, value);
}

void Texture::SetSmooth(bool smooth) {
    _smooth = smooth;
    const GLint value = smooth ? GL_LINEAR : GL_NEAREST;
    SetParameter(GL_TEXTURE_MAG_FILTER, value);
    // A filter that asks for smaller copies where there are none makes the texture incomplete, and
    // it would be drawn black.
    if (!_mipLevels) return SetParameter(GL_TEXTURE_MIN_FILTER, value);
    // Without a graphics card to mix two levels costs twice the looks, and hardly anybody sees it.
    SetParameter(GL_TEXTURE_MIN_FILTER,
                 Gl::IsWithoutCard() ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR);
}

void Texture::MakeMipLevels() {
    _mipLevels = true;
    // What has no pixels yet gets them with these.
    if (!_name) return;
    // Called again for its other branch: only with _mipLevels set does it choose a filter that
    // uses the copies.
    SetSmooth(_smooth);
    glGenerateMipmap(GL_TEXTURE_2D);
}

void Texture::Update(int x, int y, int width, int height, std::span<const uint8_t> bytes) {
    // Subtracting, instead of adding x and width, cannot overflow, as both are known not to be
    // negative by then. In a texture 64 wide, a part 8 wide may start at 56 but not at 57.
    if (x < 0 || y < 0 || width < 0 || height < 0 || x > _width - width || y > _height - height)
        throw ArgumentOutOfRange("part of a texture");
    if (bytes.size() != BytesOf(width, height, _format))
        throw ArgumentError("Bytes that do not fit the part of a texture");
    // DeviceName, not _name: a late texture has to get its own pixels first, or they would later
    // replace this part.
    if (bytes.empty() || !DeviceName()) return;
    Gl::EditTexture(_name);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, ForDevice(_format).Format, GL_UNSIGNED_BYTE,
                    bytes.data());
    if (_mipLevels) glGenerateMipmap(GL_TEXTURE_2D);
    // Solid can be lost here but not won back: the new part says nothing about the rest.
    _solid = _solid && AreSolid(bytes, _format);
    _pixels.clear();
}

// The reference is to the cache, which Update empties, so a caller must not hold on to it across
// changes.
const std::vector<uint8_t>& Texture::Pixels() {
    if (_dropped) throw InvalidOperation("The pixels of this texture are on the graphics device only");
    if (!_pixels.empty()) return _pixels;
    // It may be the first that the device is asked for.
    const GLuint name = DeviceName();
    const Gl::KeepFramebuffer keep;
    GLuint framebuffer = 0;
    glGenFramebuffers(1, &framebuffer);
    Gl::UseFramebuffer(framebuffer, _width, _height);
    // Pixels are read from a framebuffer, so the texture is attached to one made just for this.
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, name, 0);
    std::vector<uint8_t> rgba(BytesOf(_width, _height, PixelFormat::Rgba));
    // RGBA with bytes can be read whatever the texture's format is, and its rows need no padding.
    // Reading goes past the swizzle, so the values of an alpha texture arrive in red, the channel
    // that FromRgba keeps.
    glReadPixels(0, 0, _width, _height, GL_RGBA, GL_UNSIGNED_BYTE, rgba.data());
    Gl::Free(Gl::Kind::Framebuffer, framebuffer);
    _pixels = FromRgba(rgba, _format);
    return _pixels;
}

Color Texture::PixelAt(int x, int y) {
    if (x < 0 || y < 0 || x >= _width || y >= _height) throw ArgumentOutOfRange("pixel");
    // In an RGB texture 4 wide, pixel (1, 2) starts at byte (2 * 4 + 1) * 3 = 27. Row 0 is the
    // bottom one.
    const uint8_t* pixel = &Pixels()[(size_t(y) * size_t(_width) + size_t(x)) * size_t(_format)];
    if (_format == PixelFormat::Alpha) return {1, 1, 1, float(pixel[0]) / 255};
    const float alpha = _format == PixelFormat::Rgba ? float(pixel[3]) / 255 : 1;
    return {float(pixel[0]) / 255, float(pixel[1]) / 255, float(pixel[2]) / 255, alpha};
}

void Texture::DropPixels() {
    // From here on Pixels throws, and PixelAt with it, while the texture on the device can still
    // be drawn.
    _dropped = true;
    _pixels = {};
}

}
