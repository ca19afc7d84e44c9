#pragma once

#include "platform/core/Bounds.h"
#include "platform/core/Rect.h"
#include "platform/drawing/View.h"
#include "platform/scene/Component.h"

namespace Platform {

class Camera;
class CameraPass;
class Material;

// A component that cameras draw, as one part or several.
class Drawable : public Component {
  public:
    // Among what is see-through, a higher layer is drawn later, then a higher order, then what is nearer.
    int32_t sortingLayer = 0;
    int32_t sortingOrder = 0;

    // In the view of any camera in this frame or the one before; also without a window.
    bool IsVisible() const;

    // By the layer of its object.
    virtual bool IsFor(const Camera& camera) const;
    // What lies outside a camera's view is not drawn by it.
    virtual Bounds3 WorldBounds() const = 0;
    virtual int PartCount() const { return 1; }
    // None is see-through.
    virtual const Material* PartLook(int part) const = 0;
    // Before any camera of a frame draws it.
    virtual void Prepare() {}
    virtual void Draw(int part, CameraPass& pass) = 0;
    // A part of the view, from 0 to 1, in which nothing that was drawn before shows through.
    virtual Rect Covers(const View&) const { return {}; }

    void OnEnabled() override;
    void OnDisabled() override;

    // All that are active and enabled, in no order.
    static const std::vector<Drawable*>& All();

  private:
    friend class CameraPass;
    int64_t _seenInFrame = -2;
    int64_t _preparedIn = 0;
    int32_t _slot = -1;
    int32_t _place = 0;
    bool _failed = false;
};

// For components beside a Drawable: once a frame, before the first camera draws it.
class TakesWillRender {
  public:
    virtual void OnWillRender() = 0;

  protected:
    ~TakesWillRender() = default;
};

// "Default" is the lowest. -1 for an unknown name.
int SortingLayerByName(std::string_view name);

}
