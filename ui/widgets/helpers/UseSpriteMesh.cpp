/*
 * Replaces a graphic's mesh with the vertices and triangles of a sprite. Positions are scaled from
 * the sprite's units to the rectangle's size, and texture coordinates are taken from the same
 * vertices. Without a sprite the mesh stays as it was.
 */
#include "platform/drawing/pictures/Sprite.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/Graphic.h"
#include "platform/ui/Rectangle.h"

namespace Tovanel::UI {

using namespace Platform;

namespace {

// Has the graphic beside it draw a sprite's own mesh, stretched over its rectangle. Nothing uses it yet.
class UseSpriteMesh final : public Component, public ChangesMesh {
  public:
    void ChangeMesh(GraphicMesh& mesh) override {
        if (!_sprite) return;
        const Graphic& graphic = Need(Object().Get<Graphic>());
        const glm::vec2 size = graphic.GetRectangle().Size();
        // Makes up for differing pivots: with a width of 200, a rectangle pivot of 0 and a sprite
        // pivot of 0.5 it is -100, so the left edge, at -0.5 * 200, lands on 0.
        const glm::vec2 offset = (graphic.GetRectangle().Pivot() - _sprite->Pivot()) * size;
        const glm::vec2 bounds =
            glm::vec2(_sprite->Rectangle().Width, _sprite->Rectangle().Height) / _sprite->PixelsPerUnit();
        const Rect& picture = _sprite->TexCoords();

        mesh.Clear();
        for (const glm::vec2& vertex : _sprite->Vertices()) {
            // Vertices count from the sprite's pivot; adding it gives the share of the picture,
            // from 0 to 1.
            const glm::vec2 part = vertex / bounds + _sprite->Pivot();
            mesh.Vertices.push_back(
                {{vertex / bounds * size - offset, 0},
                 {picture.X + part.x * picture.Width, picture.Y + part.y * picture.Height},
                 DrawList::Pack(graphic.GetColor())});
        }
        mesh.Triangles.assign(_sprite->Triangles().begin(), _sprite->Triangles().end());
    }

    FIELDS(_sprite);

  private:
    Asset<Sprite> _sprite;
};

COMPONENT(UseSpriteMesh);

}

}
