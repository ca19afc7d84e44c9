/*
 * Turns a plate's settings into coloured triangles. MakeMesh() describes the face as a Shape, asks
 * it for outlines at growing insets and hands them to Rings, which joins an outline to the one
 * before it. That works because a Shape and its copy with another area give equally many points in
 * the same order. Face() settles where the face lies and HalfRim() how softly its border fades;
 * MakeMesh() and Solid() both build on them, so a change to either moves the drawing and the
 * opaque area together.
 */
#include "platform/ui/Plate.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <numbers>

#include "platform/drawing/Graphics.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Rectangle.h"

namespace Platform {

COMPONENT(Plate);

Color Shades::At(float part) const {
    if (Steps.size() < 2) return Steps.empty() ? Color(0) : Steps.front();
    // The comparison sends NaN to 0 as well as negative parts. With three steps, part 0.75 gives
    // place 1.5: halfway between the second and the third.
    const float place = (part > 0 ? std::min(part, 1.0f) : 0) * float(Steps.size() - 1);
    // At part 1 the place is the last index, which has no next step. Holding back to the last pair
    // gives that pair a weight of 1 instead.
    const size_t step = std::min(size_t(place), Steps.size() - 2);
    return glm::mix(Steps[step], Steps[step + 1], place - float(step));
}

void Shades::ReadAuthored(const JsonValue& from, AuthoredReader& reader) {
    float number;
    // A list that begins with a number is handed over whole as one value. Other lists, the empty
    // one too, are read step by step.
    if (!from.IsList() || (from.Size() > 0 && from.Element(0).Get(number))) {
        Steps = reader.ReadShades(from);
    } else {
        reader.Read(from, Steps);
    }
}

namespace {

using Outline = std::vector<glm::vec2>;

// Keeps the red, green and blue, so that across a soft rim the alpha alone runs out.
Color Clear(const Color& color) { return {glm::vec3(color), 0}; }

// Gives outlines of equally many points, against the clock from the lower left corner: their first half is
// the lower one.
struct Shape {
    Rect Area;
    float Radius;
    RoundCorners Corners;
    int ArcSteps, SideSteps;

    bool IsRound(int corner) const {
        // One bit for each corner, the lowest for the lower left, then against the clock. 0b1100
        // is thus the upper two corners and 0b1001 the left two.
        constexpr int round[] = {0b1111, 0b1100, 0b0011, 0b1001, 0b0110};
        return round[int(Corners) % 5] >> corner & 1;
    }

    // A positive inset shrinks the outline and a negative one grows it. The radius changes by the
    // same amount, which keeps the outlines parallel: radius 10 at inset 3 becomes 7, and a square
    // corner at inset -3 gets a radius of 3.
    Outline Inset(float inset) const {
        constexpr glm::vec2 sides[] = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
        const glm::vec2 half = glm::max(Area.Size() * 0.5f - inset, 0.0f);
        const auto point = [&](int corner, int step) {
            const float radius =
                std::clamp((IsRound(corner) ? Radius : 0) - inset, 0.0f, std::min(half.x, half.y));
            const float angle =
                (float(corner + 2) + float(step) / float(ArcSteps)) * std::numbers::pi_v<float> / 2;
            return Area.Center() + sides[corner] * (half - radius) +
                   radius * glm::vec2(std::cos(angle), std::sin(angle));
        };
        Outline points;
        for (int corner = 0; corner < 4; ++corner) {
            // A corner without a radius still gives ArcSteps + 1 points, all in one place, since
            // Rings pairs points by their index. The side then adds what lies strictly between two
            // corners, which makes 4 * (ArcSteps + SideSteps) points in all.
            for (int step = 0; step <= ArcSteps; ++step) points.push_back(point(corner, step));
            const glm::vec2 from = points.back(), to = point((corner + 1) % 4, 0);
            for (int step = 1; step < SideSteps; ++step)
                points.push_back(glm::mix(from, to, float(step) / float(SideSteps)));
        }
        return points;
    }
    // Two arcs of ArcSteps + 1 points and the SideSteps - 1 between them: with 4 and 1 that is 10
    // of the 20.
    size_t LowerPoints() const { return size_t(2 * ArcSteps + SideSteps + 1); }
};

// Lays rings of triangles between one outline and the next.
class Rings {
  public:
    Rings(GraphicMesh& mesh, const Color& color) : _mesh(mesh), _color(color) {}

    // An open band has only so many points of each outline.
    void Begin(size_t openPoints = 0) {
        _open = openPoints;
        _count = 0;
    }

    template <class ColorAt>
    void To(const Outline& points, const ColorAt& colorAt) {
        const auto first = uint32_t(_mesh.Vertices.size()), count = uint32_t(_open ? _open : points.size());
        for (uint32_t i = 0; i < count; ++i) Add(points[i], colorAt(points[i]));
        // The first ring after Begin() finds _count at 0 and lays no triangles. Later ones reach
        // back by count to the previous ring, so its vertices must come directly before these and
        // be as many. An open band leaves out the piece that would join its last point to its
        // first.
        for (uint32_t i = 0; _count && i < count - (_open ? 1 : 0); ++i) {
            const uint32_t a = first + i, b = first + (i + 1) % count;
            _mesh.Triangles.insert(_mesh.Triangles.end(), {a, b, b - count, a, b - count, a - count});
        }
        _count = count;
    }

    void Close(const glm::vec2& middle, const Color& color) {
        const auto last = uint32_t(_mesh.Vertices.size()), first = last - _count;
        Add(middle, color);
        for (uint32_t i = 0; i < _count; ++i)
            _mesh.Triangles.insert(_mesh.Triangles.end(), {first + i, first + (i + 1) % _count, last});
    }

  private:
    void Add(const glm::vec2& place, const Color& color) {
        // The colour of the whole graphic is multiplied in here, so it tints and fades every part
        // alike.
        _mesh.Vertices.push_back({{place, 0}, {}, DrawList::Pack(color * _color)});
    }

    GraphicMesh& _mesh;
    const Color _color;
    size_t _open = 0;
    uint32_t _count = 0;
};

// The light comes from above.
void AddShadow(Rings& rings, const Shape& shape, float reach, const Color& color) {
    // The casting shape is moved down by a third of the reach, and the shade ends two thirds
    // beyond it. With a reach of 12 the shadow ends 12 below the plate but 4 above it.
    const RoundRect cast{{shape.Area.X, shape.Area.Y - reach / 3, shape.Area.Width, shape.Area.Height},
                         shape.Radius};
    const auto shade = [&](const glm::vec2& point) {
        const float dark = 1 - glm::smoothstep(-reach * 2 / 3, reach * 2 / 3, cast.Outside(point));
        return Color(glm::vec3(color), color.a * dark);
    };
    rings.Begin();
    for (const float part : {1.0f, 0.7f, 0.45f, 0.2f}) rings.To(shape.Inset(-reach * part), shade);
    // The last ring goes one unit under the rim and the middle stays open, so a see-through fill
    // has no shadow behind it.
    rings.To(shape.Inset(1), shade);
}

}

// Without the foot.
Rect Plate::Face() const {
    const Rect area = GetRectangle().Own();
    // The foot takes at most half the height. With a height of 100 and a foot of 8 the face covers
    // 8 to 100, or sunk 0 to 92.
    const float foot = std::clamp(_footHeight, 0.0f, std::max(area.Height / 2, 0.0f));
    return {area.X, _sunk ? area.Y : area.Y + foot, area.Width, area.Height - foot};
}

// Rims are smoothed over a little more than a pixel of the screen; a plain rectangle meets its neighbours
// without a seam.
float Plate::HalfRim() const {
    const Canvas* const canvas = GetCanvas();
    return _radius > 0 ? 0.75f / Graphics::ScreenScale() / (canvas ? canvas->PixelsPerUnit() : 1) : 0;
}

Rect Plate::Solid() const {
    const auto isSolid = [](const Color& color) { return color.a >= 1; };
    // Edges need no test: rimAt() lays them on the fill, and over an opaque fill the alpha stays
    // 1, as in 0.5 + 1 * (1 - 0.5).
    if (_fill.Steps.empty() || !std::ranges::all_of(_fill.Steps, isSolid) || !isSolid(GetColor())) return {};
    const Rect face = Face();
    // Leaves out the full strips in which round corners lie, but at the sides just the soft rim.
    // The result is a band across the face, not the largest possible area.
    const float rim = HalfRim(), lower = _corners == RoundCorners::Top ? rim : std::max(_radius, rim),
                upper = _corners == RoundCorners::Bottom ? rim : std::max(_radius, rim);
    return Rect::Between(face.Min() + glm::vec2(rim, lower), face.Max() - glm::vec2(rim, upper));
}

void Plate::MakeMesh(GraphicMesh& mesh) {
    // It is only there to be hit, or to be coloured later.
    if (_fill.Steps.empty() && !(_edgeWidth > 0)) return;
    const Rect area = GetRectangle().Own(), top = Face();
    if (!(top.Width > 0 && top.Height > 0)) return;

    const float radius = std::clamp(_radius, 0.0f, std::min(top.Width, top.Height) / 2);
    // The outlines of a shadow are wider arcs, so its reach counts too. A radius of 16 without a
    // shadow gives 1.3 * 4 = 5.2, so 6 steps.
    const int arcSteps =
        std::clamp(int(std::ceil(1.3f * std::sqrt(radius + std::max(_shadow, 0.0f)))), 1, 14);
    // Two shades are exact from corner to corner.
    const bool bends = _glow || _fill.Steps.size() > 2;
    const Shape face{top, radius, _corners, arcSteps, bends || _edge.Steps.size() > 2 ? 6 : 1};
    Shape whole = face;
    // With a visible foot the shadow is cast by face and foot together, otherwise by the face
    // alone.
    if (!_sunk && _foot.a > 0) whole.Area = area;
    const float soft = HalfRim();

    Rings rings(mesh, GetColor());
    if (_shadow > 0) AddShadow(rings, whole, _shadow, _shadowColor);
    // Drawn before the face and up to the inside of its soft rim, so that the rim blends into the
    // foot and not into what is behind the plate.
    if (whole.Area != top) {
        rings.Begin(face.LowerPoints());
        rings.To(whole.Inset(-soft), [&](glm::vec2) { return Clear(_foot); });
        rings.To(whole.Inset(soft), [&](glm::vec2) { return _foot; });
        rings.To(face.Inset(soft), [&](glm::vec2) { return _foot; });
    }

    const auto fillAt = [&](const glm::vec2& point) {
        const glm::vec2 part = (point - top.Center()) / top.Size();
        // At the middle of a side the glow is at 0.5 * 1.35 = 0.675 of its steps, in a corner at
        // about 0.95.
        return _fill.At(_glow ? glm::length(part) * 1.35f : 0.5f - part.y);
    };
    const bool hasEdge = _edgeWidth > 0 && !_edge.Steps.empty();
    const auto rimAt = [&](const glm::vec2& point) {
        const glm::vec2 part = (point - top.Center()) / top.Size();
        if (!hasEdge) return fillAt(point);
        // An edge that is see-through lies on the fill.
        const Color edge = _edge.At(0.5f + (part.x - part.y) / 2), fill = fillAt(point);
        // An edge and a fill of 0.5 each give an alpha of 0.75, in which the edge weighs two
        // thirds. If both are clear there is nothing to divide by.
        const float alpha = edge.a + fill.a * (1 - edge.a);
        return Color(glm::mix(glm::vec3(fill), glm::vec3(edge), alpha > 0 ? edge.a / alpha : 1), alpha);
    };
    rings.Begin();
    if (soft > 0) rings.To(face.Inset(-soft), [&](const glm::vec2& point) { return Clear(rimAt(point)); });
    Outline inner = face.Inset(soft);
    rings.To(inner, rimAt);
    if (hasEdge) {
        // Edge and fill blend over a rim's width around _edgeWidth. The lower bound keeps a very
        // thin edge from folding back over the previous ring. With soft at 0 the next ring lies in
        // the same place, which makes a sharp step.
        rings.To(face.Inset(std::max(_edgeWidth - soft, soft)), rimAt);
        inner = face.Inset(_edgeWidth + soft);
        rings.To(inner, [&](const glm::vec2& point) {
            return _fill.Steps.empty() ? Clear(rimAt(point)) : fillAt(point);
        });
    }
    // Without a fill the last ring has already run out to clear, and the middle stays open.
    if (_fill.Steps.empty()) return;
    for (int left = bends ? 3 : 1; left > 1; --left) {
        // Goes a third of the way to the middle, then half of the rest, so the rings stand at two
        // thirds and one third.
        for (glm::vec2& point : inner) point = glm::mix(point, top.Center(), 1 / float(left));
        rings.To(inner, fillAt);
    }
    // Slivers from the middle to all points of the rim would take long to draw on a large face. What lies in
    // its corners falls together into one point each.
    const float corner = std::max(radius, _edgeWidth + soft);
    const Rect core = Rect::Between(top.Min() + corner, top.Max() - corner);
    // A pill has no core: the clamp needs its lower bound below its upper one, so the fan then
    // starts from the rim itself.
    if (!bends && core.Width > 0 && core.Height > 0) {
        for (glm::vec2& point : inner) point = glm::clamp(point, core.Min(), core.Max());
        rings.To(inner, fillAt);
    }
    rings.Close(top.Center(), fillAt(top.Center()));
}

}
