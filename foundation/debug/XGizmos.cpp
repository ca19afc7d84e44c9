/*
 * Builds shapes out of straight debug lines in the current colour. Outlines go through DrawLine,
 * round shapes through DrawCurve, and fillings through Hatch. The colour stays until it is
 * changed, but the spacing serves one use: the next hatching, stack of circles or ring takes it
 * and puts the default back. So SetSpaceSize belongs right before the shape it is meant for.
 */
#include "foundation/debug/XGizmos.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/quaternion.hpp>
#include <numbers>
#include <utility>

#include "foundation/Reset.h"
#include "foundation/debug/DebugLines.h"
#include "platform/core/VectorRules.h"

namespace Foundation::XGizmos {

using glm::vec3;
using Platform::Color;

namespace {

constexpr float Pi = std::numbers::pi_v<float>;
constexpr vec3 Right{1, 0, 0}, Up{0, 1, 0}, Forward{0, 0, 1};
constexpr Color White{1, 1, 1, 1};

Color s_color = White;
float s_spacing = DefaultSpacing;
const OnReset s_reset([] {
    s_color = White;
    s_spacing = DefaultSpacing;
});

float TakeSpacing() { return std::exchange(s_spacing, DefaultSpacing); }
void DrawLine(Point from, Point to) { DebugLines::Draw(from, to, s_color); }
// A zero vector stays as it is, since normalizing it would divide by zero.
vec3 Unit(Point v) { return v == vec3(0) ? v : glm::normalize(v); }

// Angles are in radians, from x towards y. A full turn in 4 segments joins the points at 0, a
// quarter, a half, three quarters and back at the start; with no segments nothing is drawn.
void DrawCurve(Point center, Point x, Point y, float radius, float from, float to, int segments) {
    const auto at = [&](int i) {
        const float angle = from + (to - from) * float(i) / float(segments);
        return center + radius * (x * std::cos(angle) + y * std::sin(angle));
    };
    for (int i = 0; i < segments; ++i) DrawLine(at(i), at(i + 1));
}

// Lines from the edge a to the edge b, as many as fit into `length`.
void Hatch(Point a0, Point a1, Point b0, Point b1, float length, bool filled) {
    // With length 10 and spacing 1 this gives 10 lines when filled and 2 when not.
    const int count = Platform::ToInt<int32_t>(length / (TakeSpacing() * (filled ? 1 : 5)));
    // Starts at 1 because the line at 0, from a0 to b0, adds nothing to the outline the callers
    // have drawn.
    for (int k = 1; k <= count; ++k) {
        const float along = float(k) / float(count);
        DrawLine(glm::mix(a0, a1, along), glm::mix(b0, b1, along));
    }
}

struct Stack {
    int Count;
    float Step;
};
Stack StackOf(float height, int circleCount) {
    // Taken before the early return, so the spacing is used up even when no circle is drawn.
    const float spacing = TakeSpacing();
    if (circleCount < 1) return {0, spacing};
    const float step = height / float(circleCount);
    // The spacing is a lower limit for the step. Height 10 with spacing 1: 20 circles would be 0.5
    // apart, so 10 circles 1 apart are drawn; 4 circles keep their step of 2.5.
    return spacing > step ? Stack{Platform::ToInt<int32_t>(height / spacing), spacing}
                          : Stack{circleCount, step};
}

void DrawTapering(Point origin, Point direction, float radius, Stack stack, int segmentCount) {
    for (int i = 0; i < stack.Count; ++i) {
        // Radius 2 with 4 circles gives 2, 1.5, 1 and 0.5: the tip itself gets no circle.
        DrawCircle(origin + direction * stack.Step * float(i),
                   radius - radius / float(stack.Count) * float(i), segmentCount);
    }
}

}

const Color& GetColor() { return s_color; }
void SetColor(const Color& color) { s_color = color; }
float SpaceSize() { return s_spacing; }
// The floor of 1 keeps Hatch and StackOf from dividing by zero and lets the loop in DrawRing move
// on.
void SetSpaceSize(float size) { s_spacing = std::max(1.f, size); }

void DrawPolyLine(std::span<const vec3> points) {
    for (size_t i = 1; i < points.size(); ++i) DrawLine(points[i - 1], points[i]);
}

void DrawPolygon(std::span<const vec3> points) {
    DrawPolyLine(points);
    if (!points.empty()) DrawLine(points.back(), points.front());
}

void DrawTriangle(Point p0, Point p1, Point p2, bool filled) {
    DrawPolygon(std::array{p0, p1, p2});
    // Both edges start at p0, so the lines run parallel to the third side and grow towards it.
    Hatch(p0, p1, p0, p2, std::min(glm::distance(p0, p1), glm::distance(p0, p2)), filled);
}

void DrawQuad(Point p0, Point p1, Point p2, Point p3, bool filled) {
    DrawPolygon(std::array{p0, p1, p2, p3});
    // The corners go round the outline, so p0 faces p3 and p1 faces p2; any other pairing would
    // cross the lines.
    Hatch(p0, p1, p3, p2, std::max(glm::distance(p0, p1), glm::distance(p3, p2)), filled);
}

void DrawRectangle(Point center, const glm::vec2& size, bool filled) {
    // The rectangle lies flat: size.y runs along the z axis.
    const vec3 x = Right * size.x / 2.f, z = Forward * size.y / 2.f;
    DrawQuad(center - x + z, center + x + z, center + x - z, center - x - z, filled);
}

void DrawRectangle(const Color& color, Point center, const glm::vec2& size, bool filled) {
    const Color before = std::exchange(s_color, color);
    DrawRectangle(center, size, filled);
    s_color = before;
}

void DrawArc(Point center, float radius, float startAngle, float endAngle, int segments) {
    DrawCurve(center, Right, Forward, radius, startAngle, endAngle, segments);
}

void DrawAngleRange(Point position, float minAngle, float maxAngle, float radius) {
    // Taking the angles from Pi mirrors them: 0 points along negative x, and a quarter turn along
    // positive z.
    DrawArc(position, radius, Pi - minAngle, Pi - maxAngle, 16);
}

void DrawCircle(Point center, float radius, int segmentCount) {
    DrawArc(center, radius, 0, 2 * Pi, segmentCount);
}

void DrawCircle(Point center, Point x, Point y, float radius, int segments) {
    DrawCurve(center, x, y, radius, 0, 2 * Pi, segments);
}

void DrawHalfCircle(Point center, Point x, Point y, float radius, int segments, float from) {
    DrawCurve(center, x, y, radius, from, from + Pi, segments);
}

void DrawRing(Point center, float radius, float innerRadius, int segmentCount) {
    const float spacing = TakeSpacing();
    // Inner radius 1, radius 4 and spacing 2 give circles at 1 and 3; the outer edge is drawn only
    // when a step lands on it.
    for (int i = 0; innerRadius + spacing * float(i) <= radius; ++i)
        DrawCircle(center, innerRadius + spacing * float(i), segmentCount);
}

void DrawWireStar(Point center, float size) {
    for (Point axis : {Right, Up, Forward}) DrawLine(center + size * axis, center - size * axis);
}

void DrawWireCapsule(Point from, Point to, float radius, int segments) {
    // Equal ends have no direction, so Forward stands in and the capsule becomes a sphere.
    const vec3 along = from == to ? Forward : Unit(to - from);
    const glm::quat turn(Forward, along);
    const vec3 x = turn * Right, y = turn * Up;
    for (Point end : {from, to}) DrawCircle(end, x, y, radius, segments);
    for (Point side : {y, x}) {
        // Starting at a quarter turn, the curve runs from side through -along to -side, so the
        // dome bulges away from the other end. The signs below turn the second dome the opposite
        // way.
        DrawHalfCircle(from, along, side, radius, segments / 2, Pi / 2);
        DrawHalfCircle(to, -along, -side, radius, segments / 2, Pi / 2);
    }
    for (Point side : {y, -y, x, -x}) DrawLine(from + radius * side, to + radius * side);
}

void DrawWireArrow(Point from, Point to, float size) {
    DrawLine(from, to);
    const vec3 along = Unit(to - from), base = to - size * along;
    const vec3 side = glm::cross(Up, along) * size / 2.f;
    // Two triangles at right angles share the tip, so the head shows from more than one side.
    for (Point wing : {side, glm::cross(side, along)}) DrawTriangle(to, base + wing, base - wing, false);
}

void DrawCone(Point origin, float height, float radius, Point direction, int circleCount, int segmentCount) {
    // The direction is used as it comes: one of length 2 doubles the distance between the circles.
    DrawTapering(origin, direction, radius, StackOf(height, circleCount), segmentCount);
}

void DrawPortal(Point origin, float time, float height, float radius, int circleCount, int segmentCount) {
    const Stack stack = StackOf(height, circleCount);
    // The stack hangs downwards from the top. As time goes from 0 to 1 it sinks by one step, which
    // brings each circle to the height where the next one began.
    DrawTapering(origin + Up * (height - stack.Step * time), -Up, radius, stack, segmentCount);
}

void DrawCylinder(Point center, float height, float radius, int circleCount, int segmentCount) {
    const Stack stack = StackOf(height, circleCount);
    // Height 10 with 4 circles at a wide enough step puts them at 0, 2.5, 5 and 7.5 above the
    // center, none at the top.
    for (int i = 0; i < stack.Count; ++i)
        DrawCircle(center + Up * stack.Step * float(i), radius, segmentCount);
}

}
