/*
 * Builds the meshes of images: a plain rectangle, nine slices that keep a sprite's border in
 * shape, a bar filled from one side, or a sector filled around the middle. MeshGraphic::Paint
 * calls MakeMesh with an empty mesh when the old one no longer fits, and draws the result with the
 * texture from MeshPicture. Corners carry the image's own colour, while tint and alpha come in
 * only when the canvas paints.
 */
#include "platform/ui/Image.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "platform/drawing/Graphics.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/Rectangle.h"

namespace Platform {

COMPONENT(Image);
COMPONENT(RawImage);
COMPONENT(CanvasRenderer);

namespace {

constexpr Rect WholeSprite{0, 0, 1, 1};

// The part is given in shares of the whole: from 0.5 with a width of 0.5, in a whole that starts
// at 10 and is 20 wide, gives 20 and a width of 10.
Rect PartOf(const Rect& whole, const Rect& part) {
    return {whole.X + part.X * whole.Width, whole.Y + part.Y * whole.Height, part.Width * whole.Width,
            part.Height * whole.Height};
}

Rect Fitted(const glm::vec2& size, const Rect& area) {
    if (size.x <= 0 || size.y <= 0) return area;
    // The tighter side decides: 200 by 100 in an area of 100 by 100 becomes 100 by 50, in the
    // middle.
    const glm::vec2 half = size * std::min(area.Width / size.x, area.Height / size.y) * 0.5f;
    return Rect::Between(area.Center() - half, area.Center() + half);
}

// Shown much smaller than it is, a picture would lose its thin lines. On a screen half as wide as the
// device's that is so in its own size. One that is squeezed into a bar would be blurred along it.
void PrepareToShrink(Texture& texture, const glm::vec2& pixels, const Rect& area) {
    const glm::vec2 part = area.Size() / pixels;
    const float most = std::max(part.x, part.y), limit = Graphics::ScreenScale() < 0.6f ? 1.1f : 0.6f;
    // 400 by 400 pixels shown at 100 by 100 give 0.25 both ways and get levels at a limit of 0.6.
    // Shown at 200 by 20 they give 0.5 and 0.05, which is too uneven.
    if (most < limit && most < 2 * std::min(part.x, part.y) && !texture.HasMipLevels())
        texture.MakeMipLevels();
}

// Canvas units for each pixel of a sprite.
float UnitsPerPixel(const Sprite& sprite) { return 100 / sprite.PixelsPerUnit(); }

}

std::shared_ptr<Texture> Image::MeshPicture() const {
    const Sprite* const sprite = Shown();
    return sprite ? sprite->Texture() : nullptr;
}

void Image::SetNativeSize() {
    const Sprite* const sprite = Shown();
    if (sprite) GetRectangle().SetSize(sprite->Rectangle().Size() * UnitsPerPixel(*sprite));
}

void Image::MakeMesh(GraphicMesh& mesh) {
    Rect area = GetRectangle().Own();
    const Sprite* const sprite = Shown();
    // Without a sprite there are no proportions to keep, and nothing is drawn.
    if (_keepProportions && !sprite) return;
    if (_keepProportions) area = Fitted(sprite->Rectangle().Size(), area);
    const bool hasBorder = sprite && sprite->Border() != SpriteBorder{};
    if (sprite && !hasBorder) PrepareToShrink(*sprite->Texture(), sprite->Rectangle().Size(), area);
    const Rect texCoords = sprite ? sprite->TexCoords() : WholeSprite;
    const uint32_t color = DrawList::Pack(GetColor());
    if (_kind == ImageKind::Sliced && sprite) return AddSlices(mesh, *sprite, area, color);
    if (_kind != ImageKind::Filled) return mesh.AddRect(area, texCoords, color);

    const float fill = std::clamp(_fill, 0.0f, 1.0f);
    Rect part = WholeSprite;
    switch (_fillFrom) {
        case FillFrom::Right:
            // Filling from the right or the top moves the start and then falls through to set the
            // length: 0.25 from the right starts at 0.75 and is 0.25 wide.
            part.X = 1 - fill;
            [[fallthrough]];
        case FillFrom::Left:
            part.Width = fill;
            break;
        case FillFrom::Top:
            part.Y = 1 - fill;
            [[fallthrough]];
        case FillFrom::Bottom:
            part.Height = fill;
            break;
        default:
            // The round ways of filling. A full one leaves the switch with the whole part and is
            // drawn as a simple rectangle.
            if (fill < 1) return AddSector(mesh, area, texCoords, color);
    }
    // Written this way round, it also stops a fill that is not a number.
    if (!(fill > 0)) return;
    // The slices are laid into the shortened area, so a bar keeps both its ends instead of being
    // cut off.
    if (hasBorder) return AddSlices(mesh, *sprite, PartOf(area, part), color);
    mesh.AddRect(PartOf(area, part), PartOf(texCoords, part), color);
}

void Image::AddSlices(GraphicMesh& mesh, const Sprite& sprite, const Rect& area, uint32_t color) const {
    const SpriteBorder& border = sprite.Border();
    // In a small area the border shrinks, and round corners stay round.
    const float scale =
        std::min({UnitsPerPixel(sprite), area.Width / std::max(border.Left + border.Right, 1e-6f),
                  area.Height / std::max(border.Bottom + border.Top, 1e-6f)});
    // Where the area and the sprite are cut, from the lower left corner.
    const auto cuts = [&](float length, float pixels, float first, float last) {
        // At a length of 100, a sprite 30 pixels wide, borders of 10 and a scale of 1, the area is
        // cut at 0, 10, 90 and 100, the sprite at 0, 1/3, 2/3 and 1.
        return std::pair(std::array{0.0f, first * scale, length - last * scale, length},
                         std::array{0.0f, first / pixels, 1 - last / pixels, 1.0f});
    };
    const Rect& texCoords = sprite.TexCoords();
    const auto [x, u] = cuts(area.Width, sprite.Rectangle().Width, border.Left, border.Right);
    const auto [y, v] = cuts(area.Height, sprite.Rectangle().Height, border.Bottom, border.Top);
    for (size_t row = 0; row < 3; ++row) {
        for (size_t column = 0; column < 3; ++column) {
            const Rect place = Rect::Between({x[column], y[row]}, {x[column + 1], y[row + 1]});
            // Sides without a border, and a middle squeezed out by the shrunken border, have no
            // size.
            if (place.Width <= 0 || place.Height <= 0) continue;
            mesh.AddRect({place.X + area.X, place.Y + area.Y, place.Width, place.Height},
                         PartOf(texCoords, Rect::Between({u[column], v[row]}, {u[column + 1], v[row + 1]})),
                         color);
        }
    }
}

// A fan round the middle, through the corners on its way.
void Image::AddSector(GraphicMesh& mesh, const Rect& area, const Rect& texCoords, uint32_t color) const {
    if (!(_fill > 0)) return;
    // Counted in eighths of a turn, clockwise from the top, so the corners of the area lie at 1,
    // 3, 5 and 7. Half a fill ends at 4 and passes 0, 1, 3 and 4.
    const float end = _fill * 8;
    std::vector<float> eighths{0};
    for (float corner = 1; corner < end; corner += 2) eighths.push_back(corner);
    eighths.push_back(end);
    const auto add = [&](glm::vec2 at) {
        // The other direction is the same fan mirrored, with the picture itself left unmirrored.
        if (_fillFrom == FillFrom::CounterClockwise) at.x = 1 - at.x;
        mesh.Vertices.push_back(
            {{area.Min() + at * area.Size(), 0}, texCoords.Min() + at * texCoords.Size(), color});
    };
    add({0.5f, 0.5f});
    for (const float eighth : eighths) {
        const float angle = eighth * std::numbers::pi_v<float> / 4;
        const glm::vec2 way{std::sin(angle), std::cos(angle)};
        // Dividing by the longer part stretches the direction to the edge of the square: at 45
        // degrees both parts become 0.5, which is the corner.
        add(0.5f + way * (0.5f / std::max(std::abs(way.x), std::abs(way.y))));
    }
    // Corner 0 has to be the middle, so the mesh must be empty when this begins.
    for (uint32_t i = 2; i < mesh.Vertices.size(); ++i)
        for (const uint32_t corner : {0u, i - 1, i}) mesh.Triangles.push_back(corner);
}

void RawImage::SetNativeSize() {
    if (_texture) GetRectangle().SetSize(glm::vec2(_texture->Width(), _texture->Height()) * _part.Size());
}

void RawImage::MakeMesh(GraphicMesh& mesh) {
    const Rect area = GetRectangle().Own();
    if (_texture) {
        // A part that reaches beyond the texture shows it several times, which needs the wrap to
        // repeat. This is set on the texture itself.
        if (_part.Cut({0, 0, 1, 1}) != _part) _texture->SetWrap(Wrap::Repeat);
        const glm::vec2 pixels = glm::vec2(_texture->Width(), _texture->Height()) * _part.Size();
        PrepareToShrink(*_texture, pixels, area);
    }
    mesh.AddRect(area, _part, DrawList::Pack(GetColor()));
}

void CanvasRenderer::SetMesh(GraphicMesh mesh) {
    _given = std::move(mesh);
    // Any mesh that is given counts as new, without a comparison with the last one.
    MeshChanged();
}

}
