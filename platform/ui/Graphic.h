#pragma once

#include <memory>
#include <vector>

#include "platform/core/Color.h"
#include "platform/core/Fields.h"
#include "platform/drawing/DrawList.h"
#include "platform/drawing/materials/Material.h"
#include "platform/motion/Animation.h"
#include "platform/scene/Asset.h"
#include "platform/scene/Component.h"

namespace Platform {

class Canvas;
class CanvasPainter;
class Rectangle;

// What is seen on a canvas: it draws into the rectangle of its object, which it brings along if there is
// none. Shown is its colour times the tint times the alpha of the groups above. A setter that is given an
// equal value does nothing.
class Graphic : public Component {
  public:
    const Color& GetColor() const { return _color; }
    void SetColor(const Color& color) { Change(_color, color, Look); }

    // A second colour that looks of buttons and the like use, so that they never touch the first.
    const Color& Tint() const { return _tint; }
    void SetTint(const Color& tint);
    // In real time.
    void FadeTint(const Color& to, double seconds);

    // None is the usual look.
    std::shared_ptr<Material> GetMaterial() const { return _material.Shared(); }
    virtual void SetMaterial(std::shared_ptr<Material> material);
    // The one it is drawn with. To change only this graphic's, give it a copy first.
    std::shared_ptr<Material> RenderedMaterial() const;
    // A copy of its material for this graphic alone, made when it is first asked for.
    std::shared_ptr<Material> OwnMaterial();

    // Whether a finger hits it, however transparent it is.
    bool TakesHits() const { return _takesHits; }
    void SetTakesHits(bool takes) { _takesHits = takes; }

    Platform::Rectangle& GetRectangle() const;
    // The nearest one, on its object or above.
    Canvas* GetCanvas() const;

    // For the canvas.
    virtual void Paint(CanvasPainter& painter) = 0;
    // The part, seen from the pivot, through which nothing shows as long as the graphic itself is not faded.
    virtual Rect Solid() const { return {}; }

    void OnCreated() override;
    void OnAnimated() override { Changed(Size); }

    FIELDS(_color, _material, _takesHits);

  protected:
    // Size: what it asks of a layout may have changed too.
    enum Dirty { Look, Size };
    template <class T>
    void Change(T& field, T value, Dirty dirty) {
        if (field == value) return;
        field = std::move(value);
        Changed(dirty);
    }
    virtual void Changed(Dirty dirty);
    virtual std::shared_ptr<Material> UsualMaterial() const;
    void Repaint() { _repaint = true; }

    Color _color{1, 1, 1, 1};
    Asset<Material> _material;

  private:
    friend class CanvasTree;

    bool _takesHits = true;
    bool _repaint = true;
    int32_t _ownMaterial = 0;
    Color _tint{1, 1, 1, 1};
    Animation _fade;
};

// The corners and triangles of a graphic, seen from the pivot of its rectangle. Without triangles four
// corners each are a quad.
struct GraphicMesh {
    std::vector<DrawList::Vertex> Vertices;
    std::vector<uint32_t> Triangles;

    void Clear();
    void AddRect(const Rect& place, const Rect& texCoords, uint32_t color);
};

// A component beside a graphic that changes what it draws.
class ChangesMesh {
  public:
    virtual void ChangeMesh(GraphicMesh& mesh) = 0;

  protected:
    ~ChangesMesh() = default;
};

// A graphic whose mesh follows from its fields and its rectangle.
class MeshGraphic : public Graphic {
  public:
    void Paint(CanvasPainter& painter) final;
    // For a component that changes the mesh in another way than before.
    void MeshChanged() { Changed(Look); }

  protected:
    virtual void MakeMesh(GraphicMesh& mesh) = 0;
    virtual std::shared_ptr<Texture> MeshPicture() const = 0;
    void Changed(Dirty dirty) override;

  private:
    GraphicMesh _mesh;
    Rect _madeFor;
    bool _made = false;
};

}
