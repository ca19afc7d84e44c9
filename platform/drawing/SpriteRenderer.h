#pragma once

#include "platform/core/Fields.h"
#include "platform/drawing/Renderer.h"
#include "platform/drawing/pictures/Sprite.h"

namespace Platform {

// A sprite where its object stands. Its first material, if it has one, draws it; the texture is the sprite's.
class SpriteRenderer : public Renderer {
  public:
    Asset<Sprite> sprite;
    Color color{1, 1, 1, 1};
    FIELDS(sprite, color, AS(SharedMaterials, "materials"), sortingLayer, sortingOrder);

    Bounds3 WorldBounds() const override;
    int PartCount() const override { return sprite ? 1 : 0; }
    const Material* PartLook(int part) const override;
    void Draw(int part, CameraPass& pass) override;
};

}
