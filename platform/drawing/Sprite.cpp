/*
 * Works out the corners and texture coordinates of a sprite once, in the constructor, so that
 * drawing only has to read them.
 */
#include "platform/drawing/Sprite.h"

#include "platform/core/Error.h"

namespace Platform {

// The texture is copied, not moved, since Need reads it in the same argument list.
Sprite::Sprite(std::shared_ptr<Platform::Texture> texture)
    : Sprite(texture, {0, 0, float(Need(texture).Width()), float(Need(texture).Height())}) {}

Sprite::Sprite(std::shared_ptr<Platform::Texture> texture, const Rect& rectangle, glm::vec2 pivot,
               const SpriteBorder& border, float pixelsPerUnit)
    : _texture(std::move(texture)),
      _rectangle(rectangle),
      _pivot(pivot),
      _border(border),
      _pixelsPerUnit(pixelsPerUnit > 0 ? pixelsPerUnit : 100) {
    // The parameter has been moved from by now; only the member holds the texture.
    const float width = float(Need(_texture).Width()), height = float(_texture->Height());
    _texCoords = {rectangle.X / width, rectangle.Y / height, rectangle.Width / width,
                  rectangle.Height / height};
    // 200 by 100 pixels at 100 per unit with a pivot of (0.5, 0.5) span (-1, -0.5) to (1, 0.5).
    // Corners run lower left, upper left, upper right, lower right, and Triangles relies on that
    // order.
    const glm::vec2 size = rectangle.Size() / _pixelsPerUnit, min = -pivot * size, max = min + size;
    _vertices = {min, {min.x, max.y}, max, {max.x, min.y}};
}

const std::array<uint16_t, 6>& Sprite::Triangles() const {
    static constexpr std::array<uint16_t, 6> triangles{0, 1, 2, 0, 2, 3};
    return triangles;
}

Bounds3 Sprite::Bounds() const {
    return {glm::vec3((_vertices[0] + _vertices[2]) * 0.5f, 0), glm::vec3(_vertices[2] - _vertices[0], 0)};
}

}
