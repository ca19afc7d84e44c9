#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <span>

#include "platform/core/Color.h"

// Shapes made of debug lines. What is given no axes lies flat; angles are radians. Nothing uses it yet.
namespace Foundation::XGizmos {

using Point = const glm::vec3&;

constexpr float DefaultSpacing = 1;

const Platform::Color& GetColor();
void SetColor(const Platform::Color& color);
// Between the lines that fill the next hatched or stacked shape, and no other. Never less than 1.
float SpaceSize();
void SetSpaceSize(float size);

void DrawPolyLine(std::span<const glm::vec3> points);
void DrawPolygon(std::span<const glm::vec3> points);

// Hatched, five times as densely when filled.
void DrawTriangle(Point p0, Point p1, Point p2, bool filled);
void DrawQuad(Point p0, Point p1, Point p2, Point p3, bool filled);
void DrawRectangle(Point center, const glm::vec2& size, bool filled);
void DrawRectangle(const Platform::Color& color, Point center, const glm::vec2& size, bool filled);

void DrawArc(Point center, float radius, float startAngle, float endAngle, int segments);
void DrawAngleRange(Point position, float minAngle, float maxAngle, float radius);
void DrawCircle(Point center, float radius, int segmentCount);
void DrawCircle(Point center, Point x, Point y, float radius, int segments);
// From +x through +y to -x, turned on by `from`.
void DrawHalfCircle(Point center, Point x, Point y, float radius, int segments, float from = 0);
void DrawRing(Point center, float radius, float innerRadius, int segmentCount);

void DrawWireStar(Point center, float size);
void DrawWireCapsule(Point from, Point to, float radius, int segments);
void DrawWireArrow(Point from, Point to, float size);

// Stacks of at most circleCount circles.
void DrawCone(Point origin, float height, float radius, Point direction, int circleCount, int segmentCount);
// A cone on its tip, sunk by `time` times the step between its circles.
void DrawPortal(Point origin, float time, float height, float radius, int circleCount, int segmentCount);
void DrawCylinder(Point center, float height, float radius, int circleCount, int segmentCount);

}
