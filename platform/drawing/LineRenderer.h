#pragma once

#include <algorithm>

#include "platform/core/Fields.h"
#include "platform/drawing/Renderer.h"

namespace Platform {

// A band through points of the world, turned towards whoever looks. Its first material gives its colour.
class LineRenderer : public Renderer {
  public:
    float startWidth = 1;
    float endWidth = 1;
    std::vector<glm::vec3> points;
    FIELDS(startWidth, endWidth, points, AS(SharedMaterials, "materials"), sortingLayer, sortingOrder);

    // Keeps the points that are there; new ones are zero.
    void SetPointCount(int count) { points.resize(size_t(std::max(count, 0))); }
    void SetPoint(int index, const glm::vec3& point) { points.at(size_t(index)) = point; }

    Bounds3 WorldBounds() const override;
    int PartCount() const override { return points.size() > 1 ? 1 : 0; }
    void Draw(int part, CameraPass& pass) override;
};

// A band along the way that the object has just gone. Switching it off empties it.
class TrailRenderer : public Renderer {
  public:
    float seconds = 0.5f;
    float startWidth = 1;  // at the object
    float endWidth = 0;
    float smallestStep = 0.1f;
    FIELDS(seconds, startWidth, endWidth, smallestStep, AS(SharedMaterials, "materials"), sortingLayer,
           sortingOrder);

    void OnLateUpdate() override;
    void OnDisabled() override;

    Bounds3 WorldBounds() const override;
    int PartCount() const override { return _points.size() > 1 ? 1 : 0; }
    void Draw(int part, CameraPass& pass) override;

  private:
    // The newest last.
    std::vector<glm::vec3> _points;
    std::vector<double> _times;
};

}
