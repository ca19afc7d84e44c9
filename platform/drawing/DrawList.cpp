/*
 * Gathers flat, coloured and textured triangles and draws them in few calls. Added elements are
 * clipped here on the processor, then join a batch with the same picture and look if the order of
 * overlapping elements allows it. Batches have their own indices but share one list of vertices;
 * Send copies both to the device when something has changed since the last Draw. Masks are shapes
 * drawn into the stencil, once to raise it and once to lower it, and must be closed in reverse
 * order. Drawing keeps the content, so it can be repeated until Clear.
 */
#include "platform/drawing/DrawList.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/core/Error.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/materials/Program.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/system/Device.h"

namespace Platform {

// Slots are used again after Clear, with the memory of their vectors; `_count` tells how many are
// in use.
struct DrawList::Batch {
    std::shared_ptr<Texture> Picture;
    std::shared_ptr<const Material> Look;
    Gl::Stencil Masking = Gl::Stencil::Test;
    // How many masks were open around this batch when it was begun.
    int MaskDepth = 0;
    std::vector<Rect> Elements;
    // Around all Elements, as a quick first test. Means nothing while Elements is empty.
    Rect Bounds;
    // Indices into the vertices of the whole list, not of this batch.
    std::vector<uint32_t> Triangles;
    // Where its indices begin in the index buffer, counted in indices. Set by Send.
    size_t First = 0;
};

// EndMask has to draw the same shape again to undo it in the stencil, so the corners are kept
// until then.
struct DrawList::OpenMask {
    std::vector<Vertex> Corners;
    Brush Look;
};

namespace {

const std::shared_ptr<const Material>& UsualLook() {
    // Made at first use and never deleted, so nothing of it is torn down when the program exits.
    static const auto& look =
        *new std::shared_ptr<const Material>(std::make_shared<Material>(Shader::Find("UI/Default")));
    return look;
}

// Such as a plate that is only there to be hit, or has faded out.
bool IsClear(std::span<const DrawList::Vertex> vertices, const Material* look) {
    // Another shader may show something even where the alpha is zero, so only the usual one is
    // judged by colour.
    if (look && look->GetShader() != UsualLook()->GetShader()) return false;
    return std::ranges::all_of(vertices, [](const auto& vertex) { return vertex.Color >> 24 == 0; });
}

Rect BoundsOf(std::span<const DrawList::Vertex> vertices) {
    glm::vec2 min(INFINITY), max(-INFINITY);
    for (const auto& vertex : vertices) {
        min = glm::min(min, glm::vec2(vertex.Position));
        max = glm::max(max, glm::vec2(vertex.Position));
        // What leaves the plane may cover anything, depending on where it is seen from.
        if (vertex.Position.z != 0) return {-1e9f, -1e9f, 2e9f, 2e9f};
    }
    return Rect::Between(min, max);
}

Rect Around(const Rect& a, const Rect& b) {
    return Rect::Between(glm::min(a.Min(), b.Min()), glm::max(a.Max(), b.Max()));
}

// Mixes byte by byte, rounding to the nearest: 0 and 255 at 0.5 give 128. `part` must be within 0
// to 1, or a byte would spill into its neighbours.
uint32_t Mix(uint32_t a, uint32_t b, float part) {
    uint32_t mixed = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        const float from = float(a >> shift & 255), to = float(b >> shift & 255);
        mixed |= uint32_t(from + (to - from) * part + 0.5f) << shift;
    }
    return mixed;
}

DrawList::Vertex Mix(const DrawList::Vertex& a, const DrawList::Vertex& b, float part) {
    return {a.Position + (b.Position - a.Position) * part, a.TexCoord + (b.TexCoord - a.TexCoord) * part,
            a.Color == b.Color ? a.Color : Mix(a.Color, b.Color, part),
            a.TexCoord2 + (b.TexCoord2 - a.TexCoord2) * part};
}

// A straight line beyond which nothing is kept.
struct Side {
    // A point is kept while its dot product with Out is at most Reach. Out need not have length 1,
    // but only then is Inside a true distance.
    glm::vec2 Out;
    float Reach;

    float Inside(const DrawList::Vertex& vertex) const {
        return Reach - (Out.x * vertex.Position.x + Out.y * vertex.Position.y);
    }

    // Goes around the edges of a convex shape, keeps the corners inside and adds a point where an
    // edge crosses the line. A triangle that loses one corner becomes a quad; a shape wholly
    // outside becomes empty.
    void Cut(std::vector<DrawList::Vertex>& shape) const {
        if (std::ranges::all_of(shape, [&](const auto& corner) { return Inside(corner) >= 0; })) return;
        // Shared by all calls to save allocations, so only one thread may cut at a time.
        static std::vector<DrawList::Vertex> kept;
        kept.clear();
        for (size_t i = 0; i < shape.size(); ++i) {
            const DrawList::Vertex &a = shape[i], &b = shape[(i + 1) % shape.size()];
            const float insideA = Inside(a), insideB = Inside(b);
            if (insideA >= 0) kept.push_back(a);
            // Exactly one end is inside here, so the divisor can't be zero. With 3 inside and 1
            // outside, the new point lies at 3 / (3 + 1) = 0.75 of the way from a to b.
            if ((insideA >= 0) != (insideB >= 0)) kept.push_back(Mix(a, b, insideA / (insideA - insideB)));
        }
        shape = kept;
    }
};

// What lies between the middles of the four corners' circles.
Rect CoreOf(const RoundRect& round) {
    const float radius = round.FittingRadius();
    return Rect::Between(round.Area.Min() + radius, round.Area.Max() - radius);
}

bool ReachesCorner(const Rect& bounds, const RoundRect& round) {
    // Only what sticks out of the core both sideways and up or down can touch a rounded corner.
    // With a core from 10 to 90 each way, bounds of 0 to 50 by 20 to 80 reach just the straight
    // left edge.
    const Rect core = CoreOf(round);
    return (bounds.XMin() < core.XMin() || bounds.XMax() > core.XMax()) &&
           (bounds.YMin() < core.YMin() || bounds.YMax() > core.YMax());
}

std::vector<Side> TangentsOf(const RoundRect& round, float wider) {
    constexpr int count = 32;
    const Rect core = CoreOf(round);
    std::vector<Side> tangents;
    for (int i = 0; i < count; ++i) {
        // The half step keeps directions off the axes, so their signs pick the corner: eight
        // tangents for each, 11.25 degrees apart.
        const float angle = (float(i) + 0.5f) * 2 * std::numbers::pi_v<float> / count;
        const glm::vec2 out{std::cos(angle), std::sin(angle)};
        const glm::vec2 middle{out.x < 0 ? core.XMin() : core.XMax(), out.y < 0 ? core.YMin() : core.YMax()};
        tangents.push_back({out, glm::dot(out, middle) + round.FittingRadius() + wider});
    }
    return tangents;
}

}

uint32_t DrawList::Pack(const Color& color) {
    uint32_t packed = 0;
    // The first component goes into the lowest byte and the fourth, alpha, into the highest, where
    // IsClear looks for it. Values outside 0 to 1 are clamped, and 0.5 becomes 128.
    for (int i = 0; i < 4; ++i) packed |= uint32_t(std::clamp(color[i], 0.0f, 1.0f) * 255 + 0.5f) << (i * 8);
    return packed;
}

DrawList::DrawList() = default;

DrawList::~DrawList() {
    Gl::Free(Gl::Kind::VertexArray, _array);
    Gl::Free(Gl::Kind::Buffer, _vertexBuffer);
    Gl::Free(Gl::Kind::Buffer, _indexBuffer);
}

void DrawList::Clear() {
    // The slots stay for reuse, but must not keep pictures and materials alive.
    for (size_t i = 0; i < _count; ++i) {
        _batches[i].Picture = nullptr;
        _batches[i].Look = nullptr;
    }
    _vertices.clear();
    _masks.clear();
    _count = _barrier = 0;
    _sent = false;
}

void DrawList::AddQuads(std::span<const Vertex> corners, const Brush& brush) {
    Add(corners, TrianglesOf(corners), brush);
}

std::span<const uint32_t> DrawList::TrianglesOf(std::span<const Vertex> quads) {
    // The indices of quads are the same for every caller, so one list is kept and only grows. The
    // second quad is 4, 5, 6, 4, 6, 7. The returned span is good until a later call makes the list
    // longer.
    if (quads.size() % 4) throw ArgumentError("A quad has four corners");
    for (uint32_t first = uint32_t(_quadTriangles.size() / 6 * 4); first < quads.size(); first += 4)
        for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) _quadTriangles.push_back(first + corner);
    return std::span(_quadTriangles).first(quads.size() / 4 * 6);
}

void DrawList::AddRect(const Rect& place, const Color& color, const Brush& brush, const Rect& texCoords) {
    const uint32_t packed = Pack(color);
    // Around the rectangle, as the two triangles 0, 1, 2 and 0, 2, 3 need it.
    const Vertex corners[] = {
        {{place.XMin(), place.YMin(), 0}, {texCoords.XMin(), texCoords.YMin()}, packed},
        {{place.XMin(), place.YMax(), 0}, {texCoords.XMin(), texCoords.YMax()}, packed},
        {{place.XMax(), place.YMax(), 0}, {texCoords.XMax(), texCoords.YMax()}, packed},
        {{place.XMax(), place.YMin(), 0}, {texCoords.XMax(), texCoords.YMin()}, packed},
    };
    AddQuads(corners, brush);
}

void DrawList::Add(std::span<const Vertex> vertices, std::span<const uint32_t> triangles,
                   const Brush& brush) {
    if (IsClear(vertices, brush.Look.get())) return;
    Rect bounds = BoundsOf(vertices);
    if (triangles.empty() || (brush.Clip && !brush.Clip->Overlaps(bounds))) return;
    const Rect* clip = brush.Clip;
    // Rounding costs much more than a straight cut, so it is left out for elements away from the
    // corners.
    const RoundRect* const corners =
        brush.Corners && ReachesCorner(bounds, *brush.Corners) ? brush.Corners : nullptr;
    // An element wholly inside needs no cutting. With corners the clip must stay, since Append
    // looks at them only when it has one.
    if (clip && !corners && clip->Cut(bounds) == bounds) clip = nullptr;
    // Only the visible part counts for overlaps, so hidden parts don't keep later elements out of
    // a batch.
    if (clip) bounds = clip->Cut(bounds);
    Append(BatchFor(bounds, brush), vertices, triangles, clip, corners);
}

// The last batch that looks alike, unless something in between covers a part of the new element.
DrawList::Batch& DrawList::BatchFor(const Rect& bounds, const Brush& brush) {
    const auto covers = [&](const Rect& element) { return element.Overlaps(bounds); };
    Batch* found = nullptr;
    // From the newest batch back to the last change of masks. Joining an older batch draws the
    // element before all those in between, which looks the same only if none of them overlaps it.
    // So a text may join the texts below a plate, unless it touches that plate.
    for (size_t i = _count; i-- > _barrier && !found;) {
        Batch& batch = _batches[i];
        // Comes before the test for overlaps: within one batch later triangles are drawn later, so
        // covering its own batch does no harm.
        if (batch.Picture == brush.Picture && batch.Look == brush.Look) found = &batch;
        if (covers(batch.Bounds) && std::any_of(batch.Elements.begin(), batch.Elements.end(), covers)) break;
    }
    if (!found) found = &NewBatch(brush, Gl::Stencil::Test);
    // A reused slot still has the bounds of its former content, so a batch without elements takes
    // the new ones alone.
    found->Bounds = found->Elements.empty() ? bounds : Around(found->Bounds, bounds);
    found->Elements.push_back(bounds);
    return *found;
}

DrawList::Batch& DrawList::NewBatch(const Brush& brush, Gl::Stencil stencil) {
    // Growing may move the batches, so references to earlier ones don't outlast this call.
    if (_count == _batches.size()) _batches.emplace_back();
    Batch& batch = _batches[_count++];
    batch.Picture = brush.Picture;
    batch.Look = brush.Look;
    batch.Masking = stencil;
    batch.MaskDepth = int(_masks.size());
    batch.Elements.clear();
    batch.Triangles.clear();
    return batch;
}

void DrawList::Append(Batch& batch, std::span<const Vertex> vertices, std::span<const uint32_t> triangles,
                      const Rect* clip, const RoundRect* corners) {
    _sent = false;
    if (!clip) {
        // Vertices go in as they are, and indices move up by the number already there: index 2
        // after 100 vertices becomes 102.
        const uint32_t first = uint32_t(_vertices.size());
        _vertices.insert(_vertices.end(), vertices.begin(), vertices.end());
        batch.Triangles.reserve(batch.Triangles.size() + triangles.size());
        for (const uint32_t index : triangles) batch.Triangles.push_back(first + index);
        return;
    }
    // Left, right, bottom and top. For XMin = 10 the left side has Reach -10, and x = 12 gives -10
    // + 12 = 2, which is inside.
    const Side sides[] = {
        {{-1, 0}, -clip->XMin()}, {{1, 0}, clip->XMax()}, {{0, -1}, -clip->YMin()}, {{0, 1}, clip->YMax()}};
    std::vector<Vertex> shape;
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        // Triangles are cut one by one and share no corners afterwards. Each of the four cuts adds
        // at most one corner, so up to seven remain.
        shape = {vertices[triangles[i]], vertices[triangles[i + 1]], vertices[triangles[i + 2]]};
        for (const Side& side : sides) side.Cut(shape);
        // Asked again for the single triangle, as a large element may reach a corner with only a
        // few of its triangles.
        if (corners && !shape.empty() && ReachesCorner(BoundsOf(shape), *corners)) {
            AppendRounded(batch, shape, *corners);
        } else {
            AppendShape(batch, shape);
        }
    }
}

void DrawList::AppendShape(Batch& batch, std::span<const Vertex> shape) {
    const uint32_t first = uint32_t(_vertices.size());
    // What has been cut down to fewer than three corners adds neither vertices nor indices.
    if (shape.size() >= 3) _vertices.insert(_vertices.end(), shape.begin(), shape.end());
    for (uint32_t i = 2; i < shape.size(); ++i) {
        // A fan around the first corner, which works because the shape is convex: five corners
        // give 0, 1, 2, then 0, 2, 3, then 0, 3, 4.
        for (const uint32_t corner : {0u, i - 1, i}) batch.Triangles.push_back(first + corner);
    }
}

// Along each tangent of the corners a thin strip is taken off, which fades towards the outside. It ends where
// the next tangent is nearer.
void DrawList::AppendRounded(Batch& batch, std::vector<Vertex>& shape, const RoundRect& corners) {
    // One and a half pixels, in the units of the list. The tangents lie half a strip outside the
    // true edge, so the fade is at one half on the edge itself.
    const float strip = 1.5f / Graphics::ScreenScale();
    const std::vector<Side> tangents = TangentsOf(corners, strip / 2);
    for (const Side& tangent : tangents) tangent.Cut(shape);
    // Each strip is cut from this copy. `shape` shrinks with every strip taken off, and would lack
    // the ends that the next strips need.
    const std::vector<Vertex> whole = shape;
    std::vector<Vertex> rim;
    for (size_t i = 0; i < tangents.size(); ++i) {
        const Side& tangent = tangents[i];
        // Nothing of the shape lies within the strip of this tangent, so there is nothing to fade.
        if (std::ranges::all_of(whole, [&](const Vertex& corner) { return tangent.Inside(corner) >= strip; }))
            continue;
        rim = whole;
        // The tangent turned around and moved in by a strip: it keeps only what is less than a
        // strip from the outer edge.
        Side{-tangent.Out, strip - tangent.Reach}.Cut(rim);
        for (const size_t next : {i + 1, i + tangents.size() - 1}) {
            const Side& other = tangents[next % tangents.size()];
            // The difference of two sides is the line where both are equally near. Cutting there
            // lets neighbouring strips meet without overlap, which would blend twice and show as a
            // seam.
            Side{other.Out - tangent.Out, other.Reach - tangent.Reach}.Cut(rim);
        }
        for (Vertex& corner : rim)
            corner.Color = Mix(corner.Color & 0xffffff, corner.Color,
                               std::clamp(tangent.Inside(corner) / strip, 0.0f, 1.0f));
        AppendShape(batch, rim);
        Side{tangent.Out, tangent.Reach - strip}.Cut(shape);
    }
    // What is left inside the strips keeps its full colour.
    AppendShape(batch, shape);
}

void DrawList::BeginMask(std::span<const Vertex> corners, const Brush& brush, bool show) {
    // The visible picture of the mask is an ordinary element, clipped like others and subject only
    // to the masks outside it.
    if (show) AddQuads(corners, brush);
    OpenMask mask{{corners.begin(), corners.end()}, brush};
    // The rectangle that the brush points to may be gone when the mask ends.
    mask.Look.Clip = nullptr;
    mask.Look.Corners = nullptr;
    // Made before the mask is pushed, so its depth counts only the masks around it. The shape goes
    // in whole, without clip or corners.
    Append(NewBatch(mask.Look, Gl::Stencil::Raise), corners, TrianglesOf(corners), nullptr);
    _masks.push_back(std::move(mask));
    // Later elements must not join a batch from before the stencil was raised, or they would be
    // drawn unmasked.
    _barrier = _count;
}

void DrawList::EndMask() {
    if (_masks.empty()) throw InvalidOperation("EndMask without BeginMask");
    const OpenMask mask = std::move(_masks.back());
    // Popped before the new batch is made, so that lowering gets the same depth as raising did.
    _masks.pop_back();
    Append(NewBatch(mask.Look, Gl::Stencil::Lower), mask.Corners, TrianglesOf(mask.Corners), nullptr);
    // What follows must not join batches inside the mask that has just ended.
    _barrier = _count;
}

void DrawList::Send() {
    _sent = true;
    // Made at the first sending, so a list can be constructed without touching the device.
    if (!_array) {
        glGenVertexArrays(1, &_array);
        glGenBuffers(1, &_vertexBuffer);
        glGenBuffers(1, &_indexBuffer);
        Gl::UseVertices(_array);
        glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
        // The vertex array remembers this binding, but not that of GL_ARRAY_BUFFER, which is
        // therefore bound again below for each upload.
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
        const auto add = [](GLuint attribute, GLint size, GLenum type, size_t offset) {
            Gl::DescribeField(attribute, size, type, sizeof(Vertex), offset);
        };
        add(0, 3, GL_FLOAT, offsetof(Vertex, Position));
        add(1, 2, GL_FLOAT, offsetof(Vertex, TexCoord));
        add(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, Color));
        add(3, 2, GL_FLOAT, offsetof(Vertex, TexCoord2));
    }
    // Must come before the indices are uploaded, as they go to the index buffer of the current
    // vertex array.
    Gl::EditVertices(_array);
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(_vertices.size() * sizeof(Vertex)), _vertices.data(),
                 GL_DYNAMIC_DRAW);
    size_t total = 0;
    for (size_t i = 0; i < _count; ++i) {
        // Batches lie one after the other: with 6 and 12 indices they begin at 0 and 6.
        _batches[i].First = total;
        total += _batches[i].Triangles.size();
    }
    // Only reserves the room. Each batch has its own vector, so the parts are filled in one by
    // one.
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(total * sizeof(uint32_t)), nullptr, GL_DYNAMIC_DRAW);
    for (size_t i = 0; i < _count; ++i) {
        const Batch& batch = _batches[i];
        glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, GLintptr(batch.First * sizeof(uint32_t)),
                        GLsizeiptr(batch.Triangles.size() * sizeof(uint32_t)), batch.Triangles.data());
    }
}

void DrawList::Draw() {
    const RenderTexture* active = Graphics::ActiveTarget();
    Draw(active ? View::OfPixels(float(active->Width()), float(active->Height()))
                : View::OfPixels(float(Device::ScreenWidth()), float(Device::ScreenHeight())));
}

void DrawList::Draw(const View& view, const glm::mat4& place, const PropertyBlock* block) {
    static const Material maskLook(Shader::Find("UI/Mask"));
    if (!_count) return;
    Gl::Start();
    // Drawing again with another view or place reuses what is on the device.
    if (!_sent) Send();
    Gl::SetView(view);
    for (size_t i = 0; i < _count; ++i) {
        const Batch& batch = _batches[i];
        const bool shape = batch.Masking != Gl::Stencil::Test;
        // Mask shapes go through their own shader whatever their brush says; other batches without
        // a look get the usual one.
        const Material& look = shape ? maskLook : batch.Look ? *batch.Look : *UsualLook();
        Gl::Use({.Look = look, .Block = block, .MainTexture = batch.Picture.get()}, place);
        Gl::UseVertices(_array);
        Gl::UseStencil(batch.Masking, batch.MaskDepth);
        Gl::DrawTriangles(batch.First, batch.Triangles.size());
    }
    // Otherwise what is drawn after this list would still be tested against its last mask depth.
    Gl::UseStencil(Gl::Stencil::Test, 0);
}

}
