/*
 * Flattens the scene objects below a canvas into a list of nodes, each parent in front of its
 * children, and from that list places, paints and hit-tests the graphics. Follow comes first: it
 * collects the nodes anew if the tree has changed, hands places, alpha, grey and clips down from
 * parent to child, and tells components of new sizes. Picture and Solid then paint only if
 * something has asked for it since the last time. Hit works on the places that the last Follow
 * left behind.
 */
#include "platform/ui/CanvasTree.h"

#include <cmath>
#include <glm/gtc/matrix_inverse.hpp>
#include <optional>

#include "platform/core/Id.h"
#include "platform/core/Log.h"
#include "platform/drawing/Graphics.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/CanvasPainter.h"
#include "platform/ui/Graphic.h"
#include "platform/ui/Hooks.h"
#include "platform/ui/LayoutGroup.h"
#include "platform/ui/Mask.h"
#include "platform/ui/Rectangle.h"

namespace Platform {

namespace {

// Finite, so that cutting it with a mask is plain arithmetic. PaintElement compares a clip with
// exactly this value to find out that nothing cuts.
constexpr Rect Endless{-1e9f, -1e9f, 2e9f, 2e9f};

// The upright box around a rectangle after it is placed. Each axis adds the absolute share of its
// length to the reach: 4 by 2 after a quarter turn reaches (1, 2) from the center, so the box is 2
// wide and 4 high.
Rect Around(const glm::mat4& place, const Rect& own) {
    const glm::vec2 center = place * glm::vec4(own.Center(), 0, 1);
    const glm::vec2 reach =
        (glm::abs(glm::vec2(place[0])) * own.Width + glm::abs(glm::vec2(place[1])) * own.Height) * 0.5f;
    return Rect::Between(center - reach, center + reach);
}

// Whether a rectangle of the canvas can cut instead of this one.
bool IsUpright(const glm::mat4& place) {
    // The zeros must be exact. Even a quarter turn fails here and goes the way of the stencil,
    // though its edges are parallel to the canvas again.
    return place[0][1] == 0 && place[1][0] == 0 && place[0][2] == 0 && place[1][2] == 0 && place[3][2] == 0;
}

bool NeedsStencil(const Mask& mask, const glm::mat4& place) { return mask.byPicture || !IsUpright(place); }

glm::mat4 LocalMatrix(const SceneObject& object) {
    // Scaling the columns of the rotation makes the scale act first, then the rotation, then the
    // move in the last column.
    glm::mat4 local = glm::mat4_cast(object.LocalRotation());
    const glm::vec3 scale = object.LocalScale();
    for (int i = 0; i < 3; ++i) local[i] *= scale[i];
    local[3] = glm::vec4(object.LocalPosition(), 1);
    return local;
}

// What the groups above a canvas make of it.
template <class Get, class Combine>
void AskAbove(const SceneObject& object, const Get& get, const Combine& combine) {
    // Starts at the parent, because the group on the object itself is the caller's business. A
    // group that ignores those above it still counts itself before the walk ends.
    for (const SceneObject* at = object.Parent(); at; at = at->Parent()) {
        const CanvasGroup* const group = at->Get<CanvasGroup>();
        if (!group || !group->IsEnabled()) continue;
        combine(get(*group));
        if (group->IgnoresGroupsAbove()) break;
    }
}

}

bool CanvasTree::Follow() {
    const bool changed = HasChanged();
    if (changed) {
        // Places come before sizes, since TellSizes compares the rectangles that PlaceNode has
        // just noted.
        PlaceAll();
        TellSizes();
        _repaint = true;
    }
    // The exchange runs for every graphic, even when a repaint is already certain. Otherwise a
    // flag left standing would cause another repaint the next time.
    for (Graphic* graphic : _elements) _repaint |= std::exchange(graphic->_repaint, false);
    const float scale = Graphics::ScreenScale();
    _repaint |= std::exchange(_screenScale, scale) != scale;
    return changed;
}

// An object that is gone is noticed at its parent, before anything looks at it.
bool CanvasTree::HasChanged() {
    bool changed = false;
    for (const Node& node : _nodes) {
        // Clearing the list is the sign to collect anew. The loop must end right there, as its
        // node is gone with the list.
        if (node.TreeChanges != node.Object->TreeChanges() ||
            (node.Part && node.PartStandsAlone != node.Part->sortsAlone)) {
            _nodes.clear();
            break;
        }
        // The canvas itself may stand anywhere.
        changed |= node.Parent < 0 ? node.Own != node.Area->Own() : node.Moves != node.Object->Moves();
        // Only the group's own values are compared. What nodes below inherit is worked out again
        // by PlaceAll, which goes through all nodes after any change.
        changed |= node.Group &&
                   (node.GroupAlpha != node.Group->Alpha() || node.GroupIsGrey != node.Group->IsGrey());
    }
    if (!_nodes.empty()) return changed;
    _elements.clear();
    Collect(_canvas.Object(), -1);
    return true;
}

// Adds the object and then, depth first, its active children. The graphics of one object lie side
// by side in _elements, and all nodes below it lie between its index and End.
void CanvasTree::Collect(SceneObject& object, int parent) {
    const size_t index = _nodes.size();
    Node node{.Object = &object, .Parent = parent};
    node.TreeChanges = object.TreeChanges();
    node.FirstElement = int(_elements.size());
    for (Component* component : object.Components()) {
        if (component->IsDying()) continue;
        // Rectangle and canvas are noted before the test for being enabled: a disabled canvas must
        // still be found, because it hides everything below it.
        if (auto* area = ComponentAs<Rectangle>(component)) node.Area = area;
        if (auto* part = ComponentAs<Canvas>(component); part && part != &_canvas) node.Part = part;
        if (!component->IsEnabled()) continue;
        if (ComponentAs<TakesSizeChange>(component)) node.TakesSize = true;
        if (auto* group = ComponentAs<CanvasGroup>(component)) node.Group = group;
        if (auto* layout = ComponentAs<LayoutGroup>(component)) node.Layout = layout;
        if (auto* mask = ComponentAs<Mask>(component)) node.Cuts = mask;
        if (auto* graphic = ComponentAs<Graphic>(component)) _elements.push_back(graphic);
    }
    bool shown = true;
    if (node.Part) {
        node.PartStandsAlone = node.Part->sortsAlone;
        shown = !node.PartStandsAlone && node.Part->IsEnabled();
        // Takes back the graphics on the object of a canvas that is disabled or stands alone. The
        // node itself stays, so HasChanged can see when sortsAlone flips.
        if (!shown) _elements.resize(size_t(node.FirstElement));
    }
    node.EndElement = int(_elements.size());
    _nodes.push_back(node);
    for (int i = 0; shown && i < object.ChildCount(); ++i)
        if (SceneObject* const child = object.Child(i); child->IsActive()) Collect(*child, int(index));
    // Reached by index, because the children were appended to the same vector and may have moved
    // its contents.
    _nodes[index].End = int(_nodes.size());
}

void CanvasTree::PlaceAll() {
    // The first node is the canvas itself and must have a rectangle; the bounds grow from there.
    _bounds = _nodes.front().Area->Own();
    for (Node& node : _nodes) {
        PlaceNode(node);
        if (node.FirstElement == node.EndElement) continue;
        // A text may run over its rectangle.
        const Rect area = Around(node.Place, node.Own);
        // Each side gets the full size of the area as a margin: a graphic from 0 to 100 counts as
        // reaching from -100 to 200.
        _bounds = Rect::Between(glm::min(_bounds.Min(), area.Min() - area.Size()),
                                glm::max(_bounds.Max(), area.Max() + area.Size()));
    }
}

// Relies on the parent being placed already, which the order of the list ensures. The first node
// keeps the identity as its place, so all others come out in units of the canvas.
void CanvasTree::PlaceNode(Node& node) {
    node.Moves = node.Object->Moves();
    node.Own = node.Area ? node.Area->Own() : Rect{};
    node.GroupAlpha = node.Group ? node.Group->Alpha() : 1;
    node.IsGrey = node.GroupIsGrey = node.Group && node.Group->IsGrey();
    const bool ignoresAbove = node.Group && node.Group->IgnoresGroupsAbove();
    if (node.Parent < 0) {
        node.Alpha = node.GroupAlpha;
        if (!ignoresAbove)
            AskAbove(
                *node.Object, [](const CanvasGroup& group) { return group.Alpha(); },
                [&](float alpha) { node.Alpha *= alpha; });
        node.Clip = Endless;
    } else {
        const Node& parent = _nodes[size_t(node.Parent)];
        // Alpha multiplies downwards: a group of 0.5 below 0.8 gives 0.4, but stays at 0.5 if it
        // ignores the groups above.
        node.Alpha = node.GroupAlpha * (ignoresAbove ? 1 : parent.Alpha);
        node.IsGrey |= parent.IsGrey && !ignoresAbove;
        node.Clip = parent.Clip;
        node.Corners = parent.Corners;
        // Links each node to the nearest mask above it. Hit follows these links from mask to mask.
        node.MaskAbove = parent.Cuts ? node.Parent : parent.MaskAbove;
        // First asks about this object alone; the parent's answer replaces it below. It therefore
        // stays true only if nothing up to the canvas is turned or scaled.
        node.OnlyMoved = node.Object->LocalRotation() == glm::quat(1, 0, 0, 0) &&
                         node.Object->LocalScale() == glm::vec3(1);
        if (node.OnlyMoved) {
            node.Place = parent.Place;
            // Without turn or scale only the last column differs from the parent's, which saves a
            // full matrix product.
            node.Place[3] = parent.Place * glm::vec4(node.Object->LocalPosition(), 1);
            node.OnlyMoved = parent.OnlyMoved;
        } else {
            node.Place = parent.Place * LocalMatrix(*node.Object);
        }
    }
    // A mask that needs the stencil leaves the clip alone, as Paint opens and closes it around the
    // nodes below.
    if (!node.Cuts || NeedsStencil(*node.Cuts, node.Place)) return;
    const Rect area = Around(node.Place, node.Own);
    node.Clip = node.Clip.Cut(area);
    // The radius is given in the mask's own units and must grow with its scale: 8 at a scale of
    // 1.5 becomes 12 on the canvas.
    if (node.Cuts->radius > 0) node.Corners = {area, node.Cuts->radius * std::abs(node.Place[0][0])};
}

void CanvasTree::TellSizes() {
    // The objects are gathered first and called afterwards, because a callback may remove objects.
    // A reference that has become empty is skipped.
    std::vector<Ref<SceneObject>> resized;
    for (const Node& node : _nodes) {
        if (node.Layout && node.Layout->IsOutdated()) MarkForLayout(*node.Object);
        if (!node.TakesSize || !node.Area) continue;
        // The size last told is kept at the rectangle, so it outlives a new collection of nodes.
        // The first size is only noted and calls nobody.
        const auto told = std::exchange(node.Area->_told, node.Own.Size());
        if (told && *told != node.Own.Size()) resized.emplace_back(node.Object);
    }
    for (const Ref<SceneObject>& object : resized) {
        if (!object) continue;
        for (TakesSizeChange* taker : object->GetAll<TakesSizeChange>()) {
            // One component that throws is logged, and the others still hear of the new size.
            try {
                taker->OnSizeChanged();
            } catch (...) {
                Log::Exception(std::current_exception(), object->Path() + " has a new size");
            }
        }
    }
}

DrawList& CanvasTree::Picture() {
    if (std::exchange(_repaint, false)) Paint();
    return _picture;
}

const Rect& CanvasTree::Solid() {
    // _solid is a by-product of painting, so a pending repaint has to happen first.
    Picture();
    return _solid;
}

void CanvasTree::Paint() {
    _picture.Clear();
    _solid = {};
    // Grey copies last for one painting, so that the next one takes over what has changed in the
    // coloured materials.
    _greyed.clear();
    // A stack of the node indices at which open masks end. A mask at node 2 with an End of 5
    // covers nodes 2 to 4 and is closed before node 5 is drawn.
    std::vector<int> maskEnds;
    for (int i = 0; i < int(_nodes.size()); ++i) {
        while (!maskEnds.empty() && maskEnds.back() <= i) {
            _picture.EndMask();
            maskEnds.pop_back();
        }
        const Node& node = _nodes[size_t(i)];
        int first = node.FirstElement;
        if (node.Cuts && NeedsStencil(*node.Cuts, node.Place)) {
            // The first graphic of the object becomes the shape and is not drawn again as a normal
            // one. Without any graphic the rectangle cuts instead.
            if (node.Cuts->byPicture && first < node.EndElement) {
                PaintElement(node, first++, true);
            } else {
                BeginMask(node);
            }
            maskEnds.push_back(node.End);
        }
        while (first < node.EndElement) PaintElement(node, first++, false);
    }
    // Masks that reach to the last node have no later node to close them.
    for (size_t i = 0; i < maskEnds.size(); ++i) _picture.EndMask();
}

std::shared_ptr<Material> CanvasTree::Greyed(const std::shared_ptr<Material>& material) {
    // Graphics that share a material also share its grey copy.
    std::shared_ptr<Material>& grey = _greyed[material->InstanceId()];
    if (!grey) {
        grey = material->Copy();
        grey->SetFloat(Id("_GrayScale"), 1);
    }
    return grey;
}

void CanvasTree::PaintElement(const Node& node, int element, bool isMask) {
    Graphic& graphic = *_elements[size_t(element)];
    Color tint = graphic._tint;
    tint.a *= node.Alpha;
    // A mask goes on even if it is transparent or clipped away, because Paint ends one mask for it
    // in any case.
    if (!isMask && (tint.a <= 0 || node.Clip.Width <= 0 || node.Clip.Height <= 0)) return;
    CanvasPainter painter(
        _picture, {.Place = node.Place,
                   .OnlyMoved = node.OnlyMoved,
                   .Tint = tint,
                   .Clip = node.Clip == Endless ? nullptr : &node.Clip,
                   .Corners = node.Corners.Radius > 0 ? &node.Corners : nullptr,
                   .Look = node.IsGrey ? Greyed(graphic.RenderedMaterial()) : graphic.RenderedMaterial(),
                   .LowerLeft = _nodes.front().Own.Min(),
                   .PixelsPerUnit = _canvas.PixelsPerUnit(),
                   .IsMask = isMask,
                   .ShowMask = isMask && node.Cuts->showPicture && tint.a > 0});
    try {
        graphic.Paint(painter);
    } catch (...) {
        Log::Exception(std::current_exception(), "Drawing " + node.Object->Path());
    }
    // A graphic counts as hiding what is behind it only if nothing fades, cuts, turns or scales it
    // and it has no material set.
    if (!isMask && !node.Cuts && node.MaskAbove < 0 && tint.a >= 1 && node.OnlyMoved &&
        !graphic.GetMaterial()) {
        const Rect solid = Around(node.Place, graphic.Solid());
        // Keeps the largest single rectangle and joins none: 80 by 80 wins over 100 by 50.
        if (solid.Width * solid.Height > _solid.Width * _solid.Height) _solid = solid;
    }
    // A shape without anything hides all.
    if (isMask) painter.AddQuads({}, nullptr);
}

void CanvasTree::BeginMask(const Node& node) {
    GraphicMesh shape;
    shape.AddRect(node.Own, {}, 0xffffffff);
    for (auto& corner : shape.Vertices) corner.Position = node.Place * glm::vec4(corner.Position, 1);
    _picture.BeginMask(shape.Vertices, {}, false);
}

void CanvasTree::Hit(const Ray& ray, std::vector<Graphic*>& hits) const {
    const auto touches = [&](const Node& node) {
        const glm::mat4 toLocal = glm::affineInverse(node.Place);
        const glm::vec3 from = toLocal * glm::vec4(ray.Origin, 1),
                        way = toLocal * glm::vec4(ray.Direction, 0);
        // Follows the ray to the plane where z is 0 in the node's own space: from z = -10 with a
        // direction of z = 1 it goes 10 steps. The radius of a mask is therefore used unscaled
        // here, unlike in PlaceNode.
        const glm::vec2 point = from - way * (from.z / way.z);
        return node.Own.Contains(point) &&
               (!node.Cuts || RoundRect{node.Own, node.Cuts->radius}.Outside(point) <= 0);
    };
    // Worked out from front to back, so that the parent's answer is ready for each child. The
    // search below runs backwards, because what is drawn last lies on top.
    std::vector<bool> takes(_nodes.size());
    for (size_t i = 0; i < _nodes.size(); ++i) {
        const Node& node = _nodes[i];
        const bool ignoresAbove = node.Group && node.Group->IgnoresGroupsAbove();
        bool above = true;
        if (node.Parent >= 0) {
            above = takes[size_t(node.Parent)];
        } else {
            AskAbove(
                *node.Object, [](const CanvasGroup& group) { return group.TakesHits(); },
                [&](bool let) { above = above && let; });
        }
        takes[i] = (above || ignoresAbove) && (!node.Group || node.Group->TakesHits());
    }
    for (size_t i = _nodes.size(); i-- > 0;) {
        const Node& node = _nodes[i];
        if (!takes[i] || node.FirstElement == node.EndElement || !touches(node)) continue;
        bool cut = false;
        // The point must lie within every mask above, whether that mask cuts by clip or by
        // stencil.
        for (int mask = node.MaskAbove; mask >= 0 && !cut; mask = _nodes[size_t(mask)].MaskAbove)
            cut = !touches(_nodes[size_t(mask)]);
        for (int element = node.EndElement; !cut && element-- > node.FirstElement;)
            if (Graphic* const graphic = _elements[size_t(element)]; graphic->TakesHits())
                hits.push_back(graphic);
    }
}

}
