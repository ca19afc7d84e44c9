#pragma once

#include "platform/core/Fields.h"
#include "platform/drawing/Mesh.h"
#include "platform/drawing/Renderer.h"

namespace Platform {

// A mesh where its object stands. Sub-mesh i takes material i.
class MeshRenderer : public Renderer {
  public:
    Asset<Mesh> mesh;
    FIELDS(mesh, AS(SharedMaterials, "materials"), sortingLayer, sortingOrder);

    Bounds3 WorldBounds() const override;
    int PartCount() const override;
    void Draw(int part, CameraPass& pass) override;
};

// A mesh that follows its bones.
class SkinnedMeshRenderer : public Renderer {
  public:
    Asset<Mesh> mesh;
    // In the order of the mesh's bind poses. One that is missing or gone stands where the renderer does.
    std::vector<Ref<SceneObject>> bones;
    FIELDS(mesh, AS(SharedMaterials, "materials"), bones, sortingLayer, sortingOrder);

    Bounds3 WorldBounds() const override;
    int PartCount() const override;
    void Prepare() override;
    void Draw(int part, CameraPass& pass) override;

  private:
    size_t _matrices = 0;
};

}
