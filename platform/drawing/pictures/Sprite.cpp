/*
 * Makes sprites from authored JSON or from whole textures, and works out their texture coordinates
 * and corners once, in the constructor. ReadSprite fills the fields, puts in defaults for a
 * missing texture or rectangle, and passes them to that constructor. Whole gives everybody the
 * same sprite for a texture, and is also registered as the way from a texture to a sprite.
 */
#include "platform/drawing/pictures/Sprite.h"

#include "platform/core/Error.h"
#include "platform/scene/Authored.h"

namespace Platform {

namespace {

struct SpriteFields {
    Asset<Texture> texture;
    // All of the texture, when it has no size.
    Rect rectangle;
    glm::vec2 pivot{0.5f, 0.5f};
    SpriteBorder border;
    float pixelsPerUnit = 100;
    FIELDS(texture, rectangle, pivot, border, pixelsPerUnit);
};

Result<std::shared_ptr<void>> ReadSprite(const std::string& address, std::string_view bytes,
                                         AssetFinder& assets) {
    const JsonText json(bytes);
    if (!json.Error().empty()) return Failure{address + ", " + json.Error()};
    SpriteFields fields;
    AuthoredReader reader(address, assets, nullptr);
    reader.ReadFields(json.Root(), fields);
    if (!reader.Error().empty()) return Failure{reader.Error()};
    const std::shared_ptr<Texture>& texture = fields.texture ? fields.texture.Shared() : Texture::Missing();
    Rect part = fields.rectangle;
    // A rectangle without width or height counts as not given, whatever its position says.
    if (part.Width <= 0 || part.Height <= 0) part = {0, 0, float(texture->Width()), float(texture->Height())};
    return std::shared_ptr<void>(
        std::make_shared<Sprite>(texture, part, fields.pivot, fields.border, fields.pixelsPerUnit));
}

const RegisterAsset<Sprite> s_sprite("Sprite", &ReadSprite);
const AlsoAsset<Texture, Sprite> s_whole(&Sprite::Whole);

}

std::shared_ptr<Sprite> Sprite::Whole(const std::shared_ptr<Platform::Texture>& texture) {
    // The texture remembers its sprite only weakly. As the sprite holds the texture, a strong
    // pointer here would keep both alive for good.
    std::weak_ptr<Sprite>& known = Need(texture)._whole;
    if (auto sprite = known.lock()) return sprite;
    const auto sprite = std::make_shared<Sprite>(texture);
    known = sprite;
    return sprite;
}

Sprite::Sprite(std::shared_ptr<Platform::Texture> texture)
    : Sprite(texture, {0, 0, float(Need(texture).Width()), float(Need(texture).Height())}) {}

Sprite::Sprite(std::shared_ptr<Platform::Texture> texture, const Rect& rectangle, glm::vec2 pivot,
               const SpriteBorder& border, float pixelsPerUnit)
    : _texture(std::move(texture)),
      _rectangle(rectangle),
      _pivot(pivot),
      _border(border),
      _pixelsPerUnit(pixelsPerUnit > 0 ? pixelsPerUnit : 100) {
    const float width = float(Need(_texture).Width()), height = float(_texture->Height());
    _texCoords = {rectangle.X / width, rectangle.Y / height, rectangle.Width / width,
                  rectangle.Height / height};
    // With 200 x 100 pixels, 100 to the unit and the pivot in the middle, the size is 2 x 1 and
    // the corners run from (-1, -0.5) to (1, 0.5).
    const glm::vec2 size = rectangle.Size() / _pixelsPerUnit, min = -pivot * size, max = min + size;
    // Bottom left, top left, top right, bottom right: Triangles and Bounds rely on this order.
    _vertices = {min, {min.x, max.y}, max, {max.x, min.y}};
}

const std::array<uint16_t, 6>& Sprite::Triangles() const {
    static constexpr std::array<uint16_t, 6> triangles{0, 1, 2, 0, 2, 3};
    return triangles;
}

Bounds3 Sprite::Bounds() const {
    // Corners 0 and 2 lie opposite each other, so they give the middle and the full size; the
    // depth is 0.
    return {glm::vec3((_vertices[0] + _vertices[2]) * 0.5f, 0), glm::vec3(_vertices[2] - _vertices[0], 0)};
}

}
