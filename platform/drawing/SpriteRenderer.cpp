/*
 * Draws sprites as quads whose corners are put into the world here already, so that sprites of
 * different objects can share one list.
 */
#include "platform/drawing/SpriteRenderer.h"

#include "platform/drawing/CameraPass.h"
#include "platform/drawing/DrawList.h"
#include "platform/drawing/materials/Material.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/SceneObject.h"

namespace Platform {

COMPONENT(SpriteRenderer);

Bounds3 SpriteRenderer::WorldBounds() const {
    const glm::mat4& world = Object().WorldMatrix();
    if (!sprite) return {world[3], {}};
    const Bounds3 local = sprite->Bounds();
    // A sprite is flat, so the third axis adds nothing.
    const glm::vec3 reach =
        glm::abs(glm::vec3(world[0])) * local.Extents.x + glm::abs(glm::vec3(world[1])) * local.Extents.y;
    return {world * glm::vec4(local.Center, 1), reach * 2.0f};
}

// Null without a material, where the base class would give the plain one.
const Material* SpriteRenderer::PartLook(int) const { return FirstMaterial().Get(); }

void SpriteRenderer::Draw(int, CameraPass& pass) {
    const glm::mat4& world = Object().WorldMatrix();
    const Rect& part = sprite->TexCoords();
    // In the order of the sprite's vertices, with which they are paired below.
    const glm::vec2 texCoords[] = {
        part.Min(), {part.XMin(), part.YMax()}, part.Max(), {part.XMax(), part.YMin()}};
    const uint32_t packed = DrawList::Pack(color);
    DrawList::Vertex corners[4];
    for (size_t i = 0; i < 4; ++i)
        corners[i] = {world * glm::vec4(sprite->Vertices()[i], 0, 1), texCoords[i], packed};
    // With values of its own it can't be joined.
    if (Block()) pass.DrawLoose();
    pass.Loose().AddQuads(corners, {.Picture = sprite->Texture(), .Look = FirstMaterial().Shared()});
    // What was gathered before has gone out without the block, so the list now holds this sprite
    // alone.
    if (Block()) pass.DrawLoose(Block());
}

}
