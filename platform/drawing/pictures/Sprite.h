#pragma once

#include <array>
#include <cstdint>
#include <memory>

#include "platform/core/Bounds.h"
#include "platform/core/Identified.h"
#include "platform/core/Rect.h"
#include "platform/drawing/pictures/Texture.h"

namespace Platform {

// Widths of the edges that keep their size when a picture is stretched, in pixels.
struct SpriteBorder {
    float Left = 0, Bottom = 0, Right = 0, Top = 0;
    FIELDS(Left, Bottom, Right, Top);
    bool operator==(const SpriteBorder&) const = default;
};

// A part of a texture as a picture of its own. It holds the texture.
class Sprite : public Identified {
  public:
    // The rectangle is in pixels; the pivot, from 0 to 1 in it, is where the sprite stands.
    Sprite(std::shared_ptr<Platform::Texture> texture, const Rect& rectangle, glm::vec2 pivot = {0.5f, 0.5f},
           const SpriteBorder& border = {}, float pixelsPerUnit = 100);
    // All of the texture.
    explicit Sprite(std::shared_ptr<Platform::Texture> texture);
    // The same, one for everybody, as long as anybody holds it.
    static std::shared_ptr<Sprite> Whole(const std::shared_ptr<Platform::Texture>& texture);

    const std::shared_ptr<Platform::Texture>& Texture() const { return _texture; }
    const Rect& Rectangle() const { return _rectangle; }
    glm::vec2 Pivot() const { return _pivot; }
    const SpriteBorder& Border() const { return _border; }
    float PixelsPerUnit() const { return _pixelsPerUnit; }

    // The rectangle in texture coordinates.
    const Rect& TexCoords() const { return _texCoords; }

    // In world units, around the pivot.
    const std::array<glm::vec2, 4>& Vertices() const { return _vertices; }
    const std::array<uint16_t, 6>& Triangles() const;
    Bounds3 Bounds() const;

  private:
    std::shared_ptr<Platform::Texture> _texture;
    Rect _rectangle;
    glm::vec2 _pivot;
    SpriteBorder _border;
    float _pixelsPerUnit;
    Rect _texCoords;
    std::array<glm::vec2, 4> _vertices;
};

}
