#include "tools/models/pictures/Studio.h"

#include <algorithm>
#include <array>

#include "tools/models/areas/Area.h"
#include "tools/models/kit/Shapes.h"

namespace Models {

namespace {

const vec3 ToSun(-.35f, .8f, -.49f);
constexpr float Nearest = .2f;

// A pixel is coloured once for each triangle, and covered at these places.
constexpr int Samples = 4;
using PerSample = float __attribute__((ext_vector_type(Samples)));
const PerSample SampleX{.375f, .875f, .125f, .625f}, SampleY{.125f, .375f, .625f, .875f};

// From 0 to 255, times their alpha.
using Channels = float __attribute__((ext_vector_type(4)));
using Bytes = uint8_t __attribute__((ext_vector_type(4)));
Bytes Packed(Channels color) {
    return __builtin_convertvector(__builtin_elementwise_min(color + .5f, Channels(255)), Bytes);
}

bool IsSeeThrough(Shader kind) {
    return kind != Shader::Scenery && kind != Shader::Plain && kind != Shader::Unit && kind != Shader::Hair;
}

class Exposure {
  public:
    Exposure(const Studio& studio, int width, int height)
        : _studio(studio),
          _size(width, height),
          _toCamera(inverse(Turn(studio.Looks))),
          _focal(height / 2.f / std::tan(glm::radians(studio.View / 2))) {
        Pixel empty;
        const vec4 color = studio.Background;
        empty.Color.fill(Packed(Channels{color.r, color.g, color.b, 1} * color.a * 255));
        _pixels.assign(width * height, empty);
    }

    void Draw(const Part& part) {
        const Look& look = part.Surface;
        DrawMesh(part.Shape, look, [&](const Vertex& point) { return ColorOf(point, look); });
        if (look.Outline <= 0) return;
        Mesh hull = part.Shape.Changed([&](Vertex& vertex) { vertex.Place += vertex.Normal * look.Outline; });
        std::ranges::reverse(hull.Corners);
        DrawMesh(hull, look, [&](const Vertex& point) {
            return vec4(InFog(look.OutlineColor * vec3(point.Color), point.Place), 1);
        });
    }

    Picture Developed() const {
        Picture picture(_size.x, _size.y);
        for (size_t i = 0; i < _pixels.size(); ++i) {
            Channels sum = 0;
            for (const Bytes sample : _pixels[i].Color) sum += __builtin_convertvector(sample, Channels);
            const Channels color = sum / std::max(sum.a, 1.f);
            picture.Pixels[i] = {color.r, color.g, color.b, sum.a / (255 * Samples)};
        }
        return picture;
    }

  private:
    struct Pixel {
        std::array<Bytes, Samples> Color;
        PerSample Nearness = 0;
    };

    vec3 Light(vec3 place, vec3 normal, vec2 edge, float shadowed) const {
        const vec2 onMap = clamp((vec2(place.x, place.z) - MapFrom) / MapSize, .005f, .995f);
        float lit = smoothstep(edge.x, edge.y, dot(normal, ToSun));
        if (_studio.SunMap && shadowed > 0) lit *= mix(1, _studio.SunMap->At(onMap).r, shadowed);
        return mix(_studio.Shade, _studio.Sun * 1.03f, lit) +
               (_studio.LampMap ? vec3(_studio.LampMap->At(onMap)) : vec3());
    }

    vec3 InFog(vec3 color, vec3 place) const {
        const vec2 range = _studio.FogRange;
        const float far =
            std::clamp((distance(place, _studio.Eye) - range.x) / (range.y - range.x), 0.f, 1.f);
        return mix(color, vec3(_studio.Fog), mix(1, _studio.Fog.a, far) * far * (_studio.Fog.a > 0));
    }

    vec4 ColorOf(const Vertex& point, const Look& look) const {
        const vec4 painted = look.Texture ? look.Texture->At(point.OnPicture) : vec4(1),
                   color = painted * point.Color;
        const vec3 normal = normalize(point.Normal);
        if (look.Kind == Shader::Scenery)
            return {InFog(vec3(color) * Light(point.Place, normal, {-.1f, .55f}, look.Shadowed), point.Place),
                    color.a >= .5f};
        const bool onFace = look.Kind == Shader::Eyes || look.Kind == Shader::Mouth;
        if (look.Kind != Shader::Unit && !onFace) return color;
        const float bare = onFace ? 1 : 1 - painted.a;
        const vec3 toEye = normalize(_studio.Eye - point.Place);
        const vec3 light =
            Light(point.Place, normalize(normal + toEye * .25f + ToSun * bare), {.08f, .2f}, .4f);
        const float rim =
            .14f * smoothstep(.62f, .72f, 1 - dot(normal, toEye)) * smoothstep(0.f, .5f, normal.y);
        return {InFog(vec3(color) * mix(light, vec3(1), .2f + .3f * bare) + rim, point.Place),
                onFace ? color.a : 1};
    }

    template <class Shade>
    void DrawMesh(const Mesh& mesh, const Look& look, Shade shade) {
        // Pixels, and 1 / depth.
        std::vector<vec3> seen;
        for (const Vertex& vertex : mesh.Vertices) {
            const vec3 place = _toCamera * (vertex.Place - _studio.Eye);
            seen.push_back(place.z < Nearest
                               ? vec3(-1)
                               : vec3(vec2(_size) / 2.f + vec2(place) * _focal / place.z, 1 / place.z));
        }
        for (size_t i = 0; i < mesh.Corners.size(); i += 3) {
            const uint32_t* const corner = &mesh.Corners[i];
            const Vertex &a = mesh.Vertices[corner[0]], &b = mesh.Vertices[corner[1]],
                         &c = mesh.Vertices[corner[2]];
            Fill(seen[corner[0]], seen[corner[1]], seen[corner[2]], look.Kind, [&](vec3 share) {
                const auto between = [&](auto what) {
                    return a.*what * share.x + b.*what * share.y + c.*what * share.z;
                };
                return shade({between(&Vertex::Place), between(&Vertex::Normal), between(&Vertex::Color),
                              between(&Vertex::OnPicture)});
            });
        }
    }

    template <class Shade>
    void Fill(vec3 a, vec3 b, vec3 c, Shader kind, Shade shade) {
        const float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
        const bool twoSided = kind == Shader::Effect, seeThrough = IsSeeThrough(kind);
        const vec3 nearness(a.z, b.z, c.z);
        if (std::min({a.z, b.z, c.z}) < 0 || (twoSided ? std::abs(area) : -area) < 1e-4f) return;
        // How the corners' shares change along the picture's axes.
        const vec3 byX = vec3(b.y - c.y, c.y - a.y, a.y - b.y) / area,
                   byY = vec3(c.x - b.x, a.x - c.x, b.x - a.x) / area;
        PerSample offsets[3];
        for (int i = 0; i < 3; ++i) offsets[i] = byX[i] * SampleX + byY[i] * SampleY;
        const glm::ivec2 low = max(vec2(min(a, min(b, c))), 0.f),
                         high = min(vec2(max(a, max(b, c))), vec2(_size - 1));
        for (int y = low.y; y <= high.y; ++y) {
            const vec3 rowStart = vec3(1, 0, 0) + byY * (y - a.y) - byX * a.x,
                       slack = rowStart + abs(byX) + abs(byY);
            float from = low.x, to = high.x;
            for (int i = 0; i < 3; ++i) {
                if (byX[i] > 0) from = std::max(from, -slack[i] / byX[i]);
                if (byX[i] < 0) to = std::min(to, -slack[i] / byX[i]);
            }
            for (int x = int(std::min(from, 1e5f)); x <= to; ++x) {
                Pixel& pixel = _pixels[y * _size.x + x];
                const vec3 corner = rowStart + byX * float(x);
                const PerSample first = corner.x + offsets[0], second = corner.y + offsets[1],
                                third = corner.z + offsets[2];
                const PerSample near = first * a.z + second * b.z + third * c.z;
                const auto covered =
                    first > -1e-5f && second > -1e-5f && third > -1e-5f && near > pixel.Nearness;
                int inside = 0;
                while (inside < Samples && !covered[inside]) ++inside;
                if (inside == Samples) continue;
                const vec4 color =
                    shade(vec3(first[inside], second[inside], third[inside]) * nearness / near[inside]);
                if (color.a <= 0) continue;
                if (!seeThrough) pixel.Nearness = covered ? near : pixel.Nearness;
                const Channels own = Channels{color.r, color.g, color.b, 1} * color.a * 255;
                for (int i = inside; i < Samples; ++i)
                    if (covered[i])
                        pixel.Color[i] =
                            Packed(own + __builtin_convertvector(pixel.Color[i], Channels) * (1 - color.a));
            }
        }
    }

    const Studio& _studio;
    const glm::ivec2 _size;
    const quat _toCamera;
    const float _focal;
    std::vector<Pixel> _pixels;
};

}

void Studio::Add(const Parts& parts, const Placement& placement) {
    for (Part& part : Placed(parts, placement)) Shown.push_back(std::move(part));
}

void Studio::Enter(const Area& area, vec3 hero) {
    Eye = hero + CameraOffset;
    Looks = {CameraTilt, 0, 0};
    View = CameraView;
    Background = Tone(area.Colors.Horizon).Value;
    Sun = Rgb(area.Colors.Sun);
    Shade = Rgb(area.Colors.Shade);
    Fog = {Rgb(area.Colors.Horizon), area.Colors.FogMost};
    FogRange = {area.Colors.FogStart, area.Colors.FogEnd};
    SunMap = Share(area.SunMap());
    LampMap = area.Lamps.empty() ? nullptr : Share(area.LampMap());
    Shown = area.Whole();
}

void Studio::Frame(vec3 middle, float radius, float tilt) {
    Looks = {tilt, 0, 0};
    Eye = middle + Turn(Looks) * ToViewer * (radius / std::tan(glm::radians(View / 2)));
}

Picture Studio::Shoot(int width, int height) const {
    // What is solid from near to far, which saves work; the rest from far to near.
    std::vector<std::pair<float, const Part*>> order;
    for (const Part& part : Shown) {
        if (part.Shape.Vertices.empty()) continue;
        const float depth = 1000 + part.Shape.Vertices[0].Place.z;
        order.emplace_back(IsSeeThrough(part.Surface.Kind) ? 5000 - depth : depth, &part);
    }
    std::ranges::sort(order);
    Exposure exposure(*this, width, height);
    for (const auto& [depth, part] : order) exposure.Draw(*part);
    return exposure.Developed();
}

Parts BlobShadow(float radius) {
    const Mesh spot = Sheet(20, 2, [=](float u, float v) {
        return Vertex{OnGround(Round(u) * vec2(1, .8f) * std::sqrt(v) * radius, .03f), Up,
                      Tone(0x202048, v < 1 ? .3f : 0).Value};
    });
    return {{spot, {"Shadow", Shader::Effect}}};
}

}
