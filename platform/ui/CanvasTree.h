#pragma once

#include <glm/mat4x4.hpp>
#include <map>
#include <vector>

#include "platform/core/Ray.h"
#include "platform/core/Rect.h"
#include "platform/drawing/DrawList.h"

namespace Platform {

class Canvas;
class CanvasGroup;
class Graphic;
class LayoutGroup;
class Mask;
class Rectangle;
class SceneObject;

// What lies on a canvas that stands alone, in drawing order, as it was when it was last followed.
class CanvasTree {
  public:
    explicit CanvasTree(Canvas& canvas) : _canvas(canvas) {}

    // Takes over what has changed, and costs little when nothing has. Tells those who wait for a new size,
    // and answers whether there was any change.
    bool Follow();
    DrawList& Picture();
    // The largest part of the canvas through which nothing shows.
    const Rect& Solid();

    // Around all graphics, in units of the canvas.
    const Rect& Bounds() const { return _bounds; }

    // The graphics that a ray in the places of the canvas meets, the one on top first.
    void Hit(const Ray& ray, std::vector<Graphic*>& hits) const;

  private:
    struct Node {
        SceneObject* Object;
        int Parent;
        int End = 0;                // behind the last node below
        Rectangle* Area = nullptr;  // none for plain objects
        const CanvasGroup* Group = nullptr;
        const Mask* Cuts = nullptr;
        const LayoutGroup* Layout = nullptr;
        const Canvas* Part = nullptr;  // a canvas below this one
        bool PartStandsAlone = false;
        bool TakesSize = false;
        int FirstElement = 0, EndElement = 0;

        uint32_t Moves = 0, TreeChanges = 0;
        glm::mat4 Place{1};  // to the canvas
        bool OnlyMoved = true;
        Rect Own{};
        float GroupAlpha = 1, Alpha = 1;
        bool GroupIsGrey = false, IsGrey = false;
        Rect Clip{};          // in units of the canvas
        RoundRect Corners{};  // of the nearest mask that has round ones
        int MaskAbove = -1;
    };

    bool HasChanged();
    void Collect(SceneObject& object, int parent);
    void PlaceAll();
    void PlaceNode(Node& node);
    void TellSizes();

    void Paint();
    void PaintElement(const Node& node, int element, bool isMask);
    std::shared_ptr<Material> Greyed(const std::shared_ptr<Material>& material);
    void BeginMask(const Node& node);

    Canvas& _canvas;
    std::vector<Node> _nodes;
    std::vector<Graphic*> _elements;
    Rect _bounds, _solid;
    DrawList _picture;
    std::map<int32_t, std::shared_ptr<Material>> _greyed;  // by the id of the coloured one
    bool _repaint = true;
    float _screenScale = 0;  // for which it was painted
};

}
