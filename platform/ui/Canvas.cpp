/*
 * Fits canvases to the screen or to a camera's view, follows what changes below them and draws
 * them in order. Enabled canvases stand in one shared list. FollowAll fits each of them, then lets
 * marked layouts and the canvases' trees follow until nothing changes. A canvas that stands alone
 * gets its tree on demand from Tree, and the bounds and the drawing use that tree, so nothing is
 * drawn before it exists. Overlays are drawn by DrawOverlays, the others as one part for their
 * cameras. A nested canvas takes mode, camera and scale from its root.
 */
#include "platform/ui/Canvas.h"

#include <algorithm>
#include <cmath>

#include "platform/core/GiveBack.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/CameraPass.h"
#include "platform/drawing/Graphics.h"
#include "platform/frame/Loop.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Search.h"
#include "platform/system/Device.h"
#include "platform/ui/CanvasTree.h"
#include "platform/ui/LayoutTurn.h"
#include "platform/ui/Rectangle.h"

namespace Platform {

COMPONENT(Canvas);
COMPONENT(CanvasScaler);

namespace {

std::vector<Canvas*>& Enabled() {
    static std::vector<Canvas*> canvases;
    return canvases;
}

}

// The smaller ratio wins, so the whole reference area fits: for 1080 by 1920 on 2160 by 1920
// pixels the ratios are 2 and 1, and the scale is 1.
float CanvasScaler::ScaleFor(const glm::vec2& pixels) const {
    return std::min(pixels.x / reference.x, pixels.y / reference.y);
}

Canvas::Canvas() = default;
Canvas::~Canvas() = default;

// Fit tells of a new place only if the size differs from the last one fitted, so a change of mode
// is told here in any case. In the mode World Fit does nothing, and the object stays where it was.
void Canvas::SetMode(CanvasMode mode) {
    _mode = mode;
    // Its size comes from elsewhere now.
    Object().PlaceChanged();
    Fit();
}

void Canvas::SetCamera(Platform::Camera* camera) {
    _camera = camera;
    Fit();
}

// The search starts at the parent, or the canvas would find itself. Inactive ones count, so
// switching a canvas off does not turn those below it into roots.
const Canvas* Canvas::Above() const {
    const SceneObject* const parent = Object().Parent();
    return parent ? parent->GetAbove<Canvas>(Inactive::Include) : nullptr;
}

const Canvas& Canvas::Root() const {
    const Canvas* root = this;
    while (const Canvas* above = root->Above()) root = above;
    return *root;
}

Camera* Canvas::TouchCamera() const {
    const Canvas& root = Root();
    return root._mode == CanvasMode::Overlay ? nullptr : root._camera.Get();
}

bool Canvas::IsOverlay() const {
    const Canvas& root = Root();
    return root._mode != CanvasMode::World && !root.TouchCamera();
}

// Reads this canvas's own mode and camera, which count only on a root.
glm::vec2 Canvas::PixelSize() const {
    if (const Platform::Camera* camera = _mode == CanvasMode::Camera ? _camera.Get() : nullptr)
        return {camera->PixelWidth(), camera->PixelHeight()};
    return {Device::ScreenWidth(), Device::ScreenHeight()};
}

float Canvas::PixelsPerUnit() const {
    const Canvas& root = Root();
    if (root._mode == CanvasMode::World) return root._pixelsPerUnit;
    const CanvasScaler* const scaler = root.Object().Get<CanvasScaler>();
    return scaler ? scaler->ScaleFor(root.PixelSize()) : 1;
}

glm::vec2 Canvas::ScreenArea() const { return PixelSize() / PixelsPerUnit(); }

void Canvas::Fit() {
    if (!FillsScreen()) return;
    SceneObject& object = Object();
    const glm::vec2 pixels = PixelSize();
    const float scale = PixelsPerUnit();
    // Fit runs on every FollowAll, so only a size that really changed is passed on.
    if (_fitted != pixels / scale) {
        _fitted = pixels / scale;
        object.PlaceChanged();
    }

    const Platform::Camera* const camera = TouchCamera();
    const Rectangle* const area = object.Get<Rectangle>();
    const glm::vec2 pivot = area ? area->Pivot() : glm::vec2(0.5f);
    // Of a pixel, in the world.
    float size = 1;
    if (camera) {
        object.SetWorldRotation(camera->Object().WorldRotation());
        const float half = camera->orthographic
                               ? camera->halfHeight
                               : std::tan(glm::radians(camera->fieldOfView) / 2) * _planeDistance;
        // World units per pixel at the plane: an orthographic half height of 5 on 1000 pixels
        // gives 0.01. In perspective the half height grows with the distance of the plane.
        size = 2 * half / pixels.y;
        // The camera looks at the middle, so the pivot counts from there: a pivot of 0 lies half a
        // view to the left and below.
        const glm::vec2 place = (pivot - 0.5f) * pixels * size;
        object.SetWorldPosition(camera->Object().WorldPosition() +
                                camera->Object().WorldRotation() * glm::vec3(place, _planeDistance));
    } else {
        object.SetWorldRotation({1, 0, 0, 0});
        object.SetWorldPosition({pixels * pivot, 0});
    }
    const glm::vec3 above = object.Parent() ? object.Parent()->WorldScale() : glm::vec3(1);
    // Dividing by the parent's scale cancels it, so that a unit of the canvas measures size *
    // scale in the world whatever stands above.
    object.SetLocalScale(size * scale / above);
}

void Canvas::OnCreated() {
    // Must come before Fit, which reads the pivot from the rectangle.
    if (!Object().Get<Rectangle>()) Object().Add<Rectangle>();
    Fit();
}

void Canvas::OnEnabled() {
    Drawable::OnEnabled();
    Enabled().push_back(this);
    Fit();
}

void Canvas::OnDisabled() {
    Drawable::OnDisabled();
    std::erase(Enabled(), this);
    _tree = nullptr;
}

// The tree goes as soon as the canvas becomes part of another or is dying, and a later call makes
// a new one if it stands alone again.
std::shared_ptr<CanvasTree> Canvas::Tree() {
    if (!StandsAlone() || Object().IsDying()) {
        _tree = nullptr;
    } else if (!_tree) {
        _tree = std::make_shared<CanvasTree>(*this);
    }
    return _tree;
}

// Answers whether anything had changed.
bool Canvas::FollowOnce() {
    bool changed = LayoutTurn::ArrangeMarked();
    // A copy, since following a tree may switch canvases on or off and so change the list.
    const std::vector<Canvas*> all = Enabled();
    for (Canvas* canvas : all) {
        // Somebody who was told of a new size may have switched it off.
        if (std::ranges::find(Enabled(), canvas) == Enabled().end()) continue;
        if (const auto tree = canvas->Tree()) changed |= tree->Follow();
    }
    return changed;
}

// Passes repeat while something changes, but end after the eleventh, so that layouts which keep
// changing each other cannot hang the frame. What CallAfter sets off gets one more pass.
void Canvas::FollowAll() {
    static bool s_following = false;
    // Somebody who is told of a new size may draw a picture.
    if (std::exchange(s_following, true)) return;
    const GiveBack done([] { s_following = false; });
    const std::vector<Canvas*> fitted = Enabled();
    for (Canvas* canvas : fitted) canvas->Fit();
    // Whoever hears of a new size may change others.
    for (int round = 0; FollowOnce() && round < 10; ++round) {
    }
    if (LayoutTurn::CallAfter()) FollowOnce();
}

// Climbs to the top and stops at the first canvas that is off, so `at` is null only if all of them
// are on.
bool Canvas::IsShown() const {
    const Canvas* at = this;
    while (at && at->IsActiveAndEnabled()) at = at->Above();
    return !at && StandsAlone() && !Object().IsDying();
}

std::vector<Canvas*> Canvas::Shown() {
    std::vector<Component*> placed;
    for (Canvas* canvas : Enabled())
        if (canvas->IsShown()) placed.push_back(canvas);
    TypeIndex::SortByTree(placed);
    std::vector<Canvas*> canvases;
    for (Component* component : placed) canvases.push_back(static_cast<Canvas*>(component));
    // Overlays come last, then depth, layer and order decide. The sort is stable, so equals keep
    // their order in the tree.
    const auto key = [](const Canvas* canvas) {
        const Platform::Camera* const camera = canvas->TouchCamera();
        return std::tuple(canvas->IsOverlay(), camera ? camera->depth : 0, canvas->sortingLayer,
                          canvas->sortingOrder);
    };
    std::ranges::stable_sort(canvases, [&](const Canvas* a, const Canvas* b) { return key(a) < key(b); });
    return canvases;
}

// One that fills a camera's view is that camera's, on whatever layer.
bool Canvas::IsFor(const Platform::Camera& camera) const {
    const Canvas& root = Root();
    return root.FillsScreen() ? root.TouchCamera() == &camera : Drawable::IsFor(camera);
}

// Overlays have no part here, or cameras would draw them as well as DrawOverlays.
int Canvas::PartCount() const { return StandsAlone() && !IsOverlay() && IsShown() ? 1 : 0; }

Bounds3 Canvas::WorldBounds() const {
    if (!_tree || IsOverlay()) return {Object().WorldPosition(), glm::vec3(0)};
    // In front of its camera a canvas is in view whatever it shows.
    if (Root().FillsScreen()) return {Object().WorldPosition(), glm::vec3(1e9f)};
    const Rect& bounds = _tree->Bounds();
    const glm::mat4& world = Object().WorldMatrix();
    // The sides of the upright box around the turned rectangle: each axis adds its share, so after
    // a quarter turn the width counts along y.
    const glm::vec3 reach =
        glm::abs(glm::vec3(world[0])) * bounds.Width + glm::abs(glm::vec3(world[1])) * bounds.Height;
    return {Object().ToWorld({bounds.Center(), 0}), reach};
}

Rect Canvas::Covers(const Platform::View& view) const {
    if (!_tree || !PartCount() || !Root().FillsScreen()) return {};
    const glm::mat4 toView = view.ViewProjection * Object().WorldMatrix();
    const auto inView = [&](const glm::vec2& point) {
        const glm::vec4 place = toView * glm::vec4(point, 0, 1);
        // From -1 to 1 in clip space to 0 to 1 across the view: the middle, 0, becomes 0.5.
        return glm::vec2(place) / place.w * 0.5f + 0.5f;
    };
    const Rect& solid = _tree->Solid();
    return Rect::Between(inView(solid.Min()), inView(solid.Max()));
}

void Canvas::Draw(int, CameraPass& pass) {
    if (!_tree) return;
    pass.DrawLoose();
    _tree->Picture().Draw(pass.View(), Object().WorldMatrix());
}

void Canvas::DrawOverlays() {
    // One unit is one pixel, which matches how Fit places a canvas without a camera.
    const View screen = View::OfPixels(float(Device::ScreenWidth()), float(Device::ScreenHeight()));
    for (Canvas* canvas : Shown())
        if (canvas->IsOverlay() && canvas->_tree)
            canvas->_tree->Picture().Draw(screen, canvas->Object().WorldMatrix());
}

namespace {

// FollowAll is called from two places, so a call with nothing new must change nothing.
const Loop::Turn s_layout(Stage::Layout, &Canvas::FollowAll);
const Graphics::BeforeDrawing s_beforeDrawing(&Canvas::FollowAll);
const Graphics::OnTop s_overlays(&Canvas::DrawOverlays);

}

}
