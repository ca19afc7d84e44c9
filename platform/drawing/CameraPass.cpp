#include "platform/drawing/CameraPass.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <glm/gtc/matrix_access.hpp>
#include <optional>

#include "platform/core/Log.h"
#include "platform/core/VectorRules.h"
#include "platform/drawing/BoneMatrices.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/DrawList.h"
#include "platform/drawing/Drawable.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/Trace.h"
#include "platform/drawing/materials/Program.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/frame/Clock.h"
#include "platform/scene/Search.h"

namespace Platform {

namespace {

// Counts frames drawn and single renderings: what has been prepared for one need not be again.
int64_t s_drawing = 1;

// Distances are whole numbers: fine enough for what overlaps, and equal for what stands in one plane.
constexpr int64_t StepsInAUnit = 1024;
// Beyond this an outline is thinner than half a pixel, and breaks into dots.
constexpr int64_t FarthestDetail = 40 * StepsInAUnit;
// Each draws its body a second time. Enough for all who take part in a fight.
constexpr size_t MostDetailsWithoutCard = 40;

// The six planes that bound what is seen; their insides are positive.
class Frustum {
  public:
    explicit Frustum(const glm::mat4& viewProjection) {
        const glm::vec4 last = glm::row(viewProjection, 3);
        for (int axis = 0; axis < 3; ++axis) {
            const glm::vec4 row = glm::row(viewProjection, axis);
            _planes[size_t(axis) * 2] = last + row;
            _planes[size_t(axis) * 2 + 1] = last - row;
        }
    }

    bool Meets(const Bounds3& box) const {
        return std::none_of(_planes.begin(), _planes.end(), [&](const glm::vec4& plane) {
            const glm::vec3 normal(plane);
            return glm::dot(normal, box.Center) + glm::dot(glm::abs(normal), box.Extents) + plane.w < 0;
        });
    }

  private:
    std::array<glm::vec4, 6> _planes;
};

bool IsShownByXRay(const Material* look) { return look && !look->GetShader()->TagValue("XRay").empty(); }

// Seen from the eye, a box shrinks towards it: does it meet the other on the way?
bool MayHide(const Bounds3& other, const Bounds3& box, const glm::vec3& eye) {
    const glm::vec3 way = box.Center - eye;
    float from = 0, to = 1 - BodyThickness / glm::length(way);
    const auto limit = [&](float slope, float least) {
        if (slope > 0) from = std::max(from, least / slope);
        if (slope < 0) to = std::min(to, least / slope);
        if (slope == 0 && least > 0) to = -1;
    };
    for (int axis = 0; axis < 3; ++axis) {
        limit(box.Extents[axis] + way[axis], other.Min()[axis] - eye[axis]);
        limit(box.Extents[axis] - way[axis], eye[axis] - other.Max()[axis]);
    }
    return from <= to;
}

// Scenery that may stand between the viewer and others.
class Obstacles {
  public:
    Obstacles(const std::vector<Drawable*>& seen, const glm::vec3& eye) : _eye(eye) {
        const auto isSolid = [](const Material* look) {
            return look && !look->IsTransparent() && !IsShownByXRay(look);
        };
        for (const Drawable* drawable : seen)
            for (int i = 0; i < drawable->PartCount(); ++i) {
                if (!isSolid(drawable->PartLook(i))) continue;
                _boxes.push_back(drawable->WorldBounds());
                break;
            }
    }

    bool Hide(const Bounds3& box) const {
        return std::ranges::any_of(_boxes, [&](const Bounds3& other) { return MayHide(other, box, _eye); });
    }

  private:
    const glm::vec3 _eye;
    std::vector<Bounds3> _boxes;
};

void CallWillRender(const SceneObject& object) {
    for (Component* component : object.Components()) {
        TakesWillRender* const taker = ComponentAs<TakesWillRender>(component);
        if (!taker || !component->IsActiveAndEnabled()) continue;
        try {
            taker->OnWillRender();
        } catch (...) {
            Log::Exception(std::current_exception(), object.Path() + " is about to be drawn");
        }
    }
}

}

void CameraPass::PrepareAll() {
    ++s_drawing;
    BoneMatrices::Begin();
    Graphics::RunBeforeDrawing();
}

CameraPass::CameraPass(Camera& camera) : _camera(camera), _view(camera.View()) { Find(); }

void CameraPass::Find() {
    const Frustum frustum(_view.ViewProjection);
    const int64_t frame = Clock::Frame();
    std::vector<SceneObject*> told;
    for (Drawable* drawable : Drawable::All()) {
        SceneObject& object = drawable->Object();
        if (!drawable->IsFor(_camera) || object.IsDying()) continue;
        if (!frustum.Meets(drawable->WorldBounds())) continue;
        if (drawable->_seenInFrame != frame) told.push_back(&object);
        drawable->_seenInFrame = frame;
        _seen.push_back(drawable);
    }
    // These may switch anything on or off, so the list is complete before.
    for (const SceneObject* object : told) CallWillRender(*object);
}

void CameraPass::AddParts() {
    const auto add = [&](Drawable* who, int index, const Material* look, const glm::vec3& center) {
        const bool seeThrough = !look || look->IsTransparent();
        const auto distance =
            ToInt<int64_t>(std::round(glm::dot(center - _view.Eye, _view.Forward) * StepsInAUnit));
        _parts.push_back({who && seeThrough ? who->sortingLayer : 0,
                          who && seeThrough ? who->sortingOrder : 0, distance, look, who, index, seeThrough,
                          !seeThrough && IsShownByXRay(look)});
    };
    const std::string& tag = _camera._replacementTag;
    const auto takes = [&](const Material* look) {
        if (!_camera._replacement) return true;
        const std::string_view value = look ? look->GetShader()->TagValue(tag) : "";
        return !value.empty() && value == _camera._replacement->TagValue(tag);
    };
    std::optional<Obstacles> obstacles;
    if (_camera._replacement && _camera._replacement->State(0).Behind) obstacles.emplace(_seen, _view.Eye);
    for (Drawable* drawable : _seen) {
        if (!drawable->IsActiveAndEnabled() || drawable->Object().IsDying()) continue;
        if (obstacles && !obstacles->Hide(drawable->WorldBounds())) continue;
        if (std::exchange(drawable->_preparedIn, s_drawing) != s_drawing) drawable->Prepare();
        const glm::vec3 center = drawable->WorldBounds().Center;
        for (int i = 0; i < drawable->PartCount(); ++i)
            if (const Material* look = drawable->PartLook(i); takes(look)) add(drawable, i, look, center);
    }
    if (_camera._meshesFrame != Clock::Frame()) return;
    for (size_t i = 0; i < _camera._meshes.size(); ++i) {
        const auto& mesh = _camera._meshes[i];
        if (_camera.cullingMask >> mesh.Layer & 1 && takes(mesh.Look.get()))
            add(nullptr, int(i), mesh.Look.get(), mesh.Place[3]);
    }
}

int64_t CameraPass::ReachOfDetails() const {
    const int64_t farthest = _camera.orthographic ? INT64_MAX : FarthestDetail;
    if (!Gl::IsWithoutCard()) return farthest;
    std::vector<int64_t> distances;
    for (const Part& part : _parts) {
        if (part.Look && part.Look->GetShader()->IsDetail(part.Look->PassCount() - 1))
            distances.push_back(part.Distance);
    }
    if (distances.size() <= MostDetailsWithoutCard) return farthest;
    std::ranges::nth_element(distances, distances.begin() + MostDetailsWithoutCard - 1);
    return std::min(farthest, distances[MostDetailsWithoutCard - 1]);
}

// What is see-through goes far ones first. What is solid goes by look, to change the device's state seldom,
// and what x-rays show is the last of it, so that its marks stand only where it is seen.
void CameraPass::Sort() {
    const auto key = [](const Part& part) {
        const Material* const look = part.SeeThrough ? nullptr : part.Look;
        return std::tuple(part.SeeThrough, part.Layer, part.Order, part.IsUnit,
                          part.SeeThrough ? -part.Distance : 0, look ? look->GetShader().get() : nullptr,
                          look);
    };
    std::ranges::stable_sort(_parts, {}, key);
    const auto solid = [](const Part& part) { return !part.SeeThrough; };
    for (auto first = std::ranges::find_if_not(_parts, solid); first != _parts.end();) {
        const auto differs = [&](const Part& part) { return key(part) != key(*first); };
        const auto end = std::find_if(first, _parts.end(), differs);
        SortByTree({first, end});
        first = end;
    }
}

// What stands at one distance goes by its place in the tree.
void CameraPass::SortByTree(std::span<Part> parts) {
    std::vector<Component*> owners;
    for (const Part& part : parts)
        if (part.Who && (owners.empty() || owners.back() != part.Who)) owners.push_back(part.Who);
    if (owners.size() < 2) return;
    TypeIndex::SortByTree(owners);
    for (size_t i = 0; i < owners.size(); ++i) static_cast<Drawable*>(owners[i])->_place = int32_t(i);
    std::ranges::stable_sort(parts, {}, [](const Part& part) { return part.Who ? part.Who->_place : -1; });
}

void CameraPass::Draw(float height) {
    const Graphics::UseTarget use(_camera.target.get());
    AddParts();
    Sort();
    Gl::SetView(_view);
    RenderTexture& target = _camera.target ? *_camera.target : Graphics::Screen();
    // Without a graphics card each pixel costs.
    const bool copiesScenery = Gl::IsWithoutCard() && !_camera.target && _camera.clear == CameraClear::Color;
    if (copiesScenery) {
        DrawStillScenery();
    } else {
        Clear();
    }
    std::optional<Gl::KeepBelow> cut;
    if (height < 1) cut.emplace(int(std::ceil(height * float(target.Height()))));
    const int64_t reach = ReachOfDetails();
    // On a screen of few pixels an outline is thinner than one. It covers a part of that, or would show
    // steps.
    const float outlineAlpha = _camera.target ? 1 : std::min(1.3f * Graphics::ScreenScale(), 1.f);
    Graphics::SetGlobalVector("_OutlineAlpha", glm::vec4(outlineAlpha));
    for (const Part& part : _parts) {
        _drawsDetails = part.Distance <= reach;
        if (!part.IsDrawn) DrawPart(part);
    }
    DrawLoose();
    cut.reset();
    for (const Asset<Material>& look : _camera.imagePasses) {
        if (!look) continue;
        const auto copy = RenderTexture::Borrow(target.Width(), target.Height());
        Graphics::Copy(target, copy.get());
        Graphics::Copy(*copy, &target, *look);
    }
    if (target.HasMipLevels()) target.MakeMipLevels();
}

void CameraPass::Clear() {
    if (_camera.clear == CameraClear::Color) Graphics::Clear(_camera.background);
    if (_camera.clear == CameraClear::Depth) Graphics::ClearDepth();
}

// Clears, and draws the scenery that stands as in the last frame, seen from the same place. The picture of
// that is kept, and copied as long as it would be the same.
void CameraPass::DrawStillScenery() {
    using Sums = std::vector<uint64_t>;
    static Sums s_last, s_kept;
    Sums all, still{Gl::Trace::SumOf([&] { Clear(); })};
    for (Part& part : _parts) {
        // What others look like isn't all in their sums.
        if (part.SeeThrough || part.IsUnit || !dynamic_cast<MeshRenderer*>(part.Who)) continue;
        all.push_back(Gl::Trace::SumOf([&] { DrawPart(part); }));
        part.IsDrawn = std::ranges::binary_search(s_last, all.back());
        if (part.IsDrawn) still.push_back(all.back());
    }
    Gl::Trace::AddBytes(still.data(), still.size() * sizeof still[0]);
    if (!Gl::Trace::MayDraw()) return;
    std::ranges::sort(all);
    s_last = std::move(all);
    // The frame's sum has `still` by now, and must be the same whether that is drawn or copied.
    const Gl::Trace::KeepSum keep;
    if (still == s_kept && Graphics::ShowKeptScreen()) return;
    Clear();
    for (const Part& part : _parts)
        if (part.IsDrawn) DrawPart(part);
    if (still.size() == 1) return;
    Graphics::KeepScreen();
    s_kept = std::move(still);
}

void CameraPass::DrawPart(const Part& part) {
    static const Material plain(Shader::Plain());
    try {
        if (part.Who) return part.Who->Draw(part.Index, *this);
        const auto& mesh = _camera._meshes[size_t(part.Index)];
        Draw(*mesh.What, mesh.SubMesh, mesh.Look ? *mesh.Look : plain, nullptr, mesh.Place);
    } catch (...) {
        // Once: the next frame would say the same.
        if (!part.Who || !std::exchange(part.Who->_failed, true))
            Log::Exception(std::current_exception(),
                           "Drawing " + (part.Who ? part.Who->Object().Path() : "a mesh"));
    }
}

DrawList& CameraPass::Loose() {
    static auto& list = *new DrawList;
    return list;
}

void CameraPass::DrawLoose(const PropertyBlock* block) {
    DrawList& list = Loose();
    if (list.IsEmpty()) return;
    list.Draw(_view, glm::mat4(1), block);
    list.Clear();
}

void CameraPass::Draw(Mesh& mesh, int subMesh, const Material& look, const PropertyBlock* block,
                      const glm::mat4& place, bool skinned) {
    DrawLoose();
    const Shader* const instead = _camera._replacement.get();
    const int passes = instead ? instead->PassCount() : look.PassCount();
    // X-rays go through scenery only: in a crowd they would lie over the faces in front.
    const bool isMarked = IsShownByXRay(&look);
    if (isMarked) Gl::UseMarks(instead ? Gl::Marks::Avoid : Gl::Marks::Leave);
    for (int i = 0; i < passes; ++i) {
        if (!instead && !_drawsDetails && look.GetShader()->IsDetail(i)) continue;
        const Gl::Surface surface{.Look = look,
                                  .Pass = i,
                                  .Block = block,
                                  .Instead = instead,
                                  .Skinned = skinned,
                                  .SolidCorners = mesh.IsSolid()};
        if (Gl::Use(surface, place)) mesh.Draw(subMesh);
    }
    if (isMarked) Gl::UseMarks(Gl::Marks::Ignore);
}

}
