/*
 * Lays out the scene of an area and bakes its light into two pictures. The Define and Add methods
 * store meshes by name in Scenery, while Things and Clouds hold where those names stand; Whole
 * joins both in world space, and SunMap casts the shadows from that. Height, Colors and Paved have
 * to be set first, because building the ground and placing things read them at once. SunMap and
 * LampMap belong at the end, when everything stands and the lamps are listed.
 */
#include "tools/models/areas/Area.h"

#include <algorithm>

#include "tools/models/kit/Shapes.h"

namespace Models {

namespace {

const Look Lit{"Lit"}, Shining{"Shining", Shader::Plain}, Far{"Far", Shader::Background};
// How far a shadow falls for each unit of height.
const vec2 ShadowWay(.31f, .43f);
constexpr float PieceWidth = 6, FrontEdge = -13;

// Stays between -1.3 and .7 in z. The drawn path and FromWay both use it, so that plants keep
// clear of the path where it is seen.
float WayMiddle(float x) { return .7f * std::sin(x * .4f) + .3f * std::sin(x * .17f + 1) - .3f; }

vec4 PaintPaving(vec2 at) {
    const vec3 cell = Cells(at, 7, .7f);
    // Where cell.y and cell.x differ by less than .03 the joint is darkest, at .76; from .11 on
    // the stone has its own tint, which cell.z varies.
    return {vec3(mix(.76f, .89f + .11f * cell.z, smoothstep(.03f, .11f, cell.y - cell.x))), 1};
}

vec4 PaintSoil(vec2 at) { return {vec3(.93f + .04f * Cells(at, 22, 1).z + .03f * Cells(at, 7, 1).z), 1}; }

// Its alpha frays the path's edge.
vec4 PaintWay(vec2 at) {
    const vec3 cell = Cells(at, 16, 1);
    // Only cells with a z above .8 have a pebble.
    const float pebble = cell.z > .8f ? Inside(cell.x - .26f, .08f) : 0;
    return {vec3(mix(.96f + .04f * Cells(at, 6, 1).z, .85f, pebble)),
            .62f + .38f * std::min(1.f, cell.x * 1.3f)};
}

vec4 PaintWater(vec2 at) {
    const vec3 cell = Cells(at, 6, 1);
    return {mix(vec3(1), vec3(.72f, .88f, .94f), smoothstep(.02f, .12f, cell.y - cell.x)), 1};
}

Mesh Tuft(vec3 color) {
    Mesh tuft;
    // Five blades of one triangle each, spread at the foot and more so at the tip. Normals point
    // up, so that a blade takes the light as the level ground does.
    for (float blade = -2; blade <= 2; ++blade) {
        const vec3 foot(blade * .035f, 0, Among(-.04f, .04f));
        const uint32_t first = tuft.Add(foot - vec3(.028f, 0, 0), Up, color * .8f);
        tuft.Add(foot + vec3(.028f, 0, 0), Up, color * .8f);
        tuft.Add(foot + vec3(blade * .05f + .03f, Among(.14f, .3f), 0), Up, color * vec3(1.25f, 1.14f, 1.1f));
        tuft.Join(first, first + 1, first + 2, ToViewer);
    }
    return tuft;
}

Mesh Flower(int petals) {
    const Mesh head = Fan(StarEdge(5, .07f, .042f), 0xffc838, petals).Turned({38, 0, 0});
    // Set after the turn, so that the tilt of the head does not reach the normals.
    return head.Changed([](Vertex& vertex) { vertex.Normal = Up; });
}

Mesh Cloud() {
    Mesh cloud;
    // From the ends to the middle: the discs all lie at z 0, so the largest comes last. Before
    // chance has its say, radii go from 2.05 at the ends to 5.2.
    for (const float i : {-3, 3, -2, 2, -1, 1, 0}) {
        const float radius = (5.2f - std::abs(i) * 1.05f) * Among(.75f, 1.1f);
        cloud += Disc({radius, radius * .8f}, 0, 0, 20).Moved({i * 3.4f, radius * .55f, 0});
    }
    return cloud.Shaded([](const Vertex& vertex) {
        return mix(Rgb(0xcfe4f8), vec3(1), smoothstep(-1.f, 3.f, vertex.Place.y));
    });
}

void Darken(Picture& map, const vec2 (&corners)[3]) {
    // Kept within the map; for a triangle wholly beside it, low ends up past high and the loops do
    // nothing.
    const vec2 low = max(min(corners[0], min(corners[1], corners[2])), 0.f);
    const vec2 high = min(max(corners[0], max(corners[1], corners[2])), vec2(map.Width, map.Height) - 1.f);
    for (int y = int(low.y); y <= high.y; ++y)
        for (int x = int(low.x); x <= high.x; ++x) {
            int side = 0;
            for (int i = 0; i < 3; ++i) {
                const vec2 edge = corners[(i + 1) % 3] - corners[i], to = vec2(x, y) + .5f - corners[i];
                side += edge.x * to.y > edge.y * to.x ? 1 : -1;
            }
            // Each edge adds 1 or -1 for the side on which the pixel's middle lies. Only three
            // alike, 3 or -3, mean inside, whichever way the triangle runs. Setting 0 instead of
            // subtracting keeps overlapping shadows equally dark.
            if (std::abs(side) == 3) map(x, y) = vec4(0);
        }
}

}

vec3 Area::GroundColor(vec2 place) const {
    const float patches = .65f * Noise(place * .22f) + .35f * Noise(place * .8f);
    return mix(Rgb(Colors.GroundDark), Rgb(Colors.GroundLight), smoothstep(.2f, .7f, patches));
}

// Measured along z alone, not square to the path.
float Area::FromWay(vec2 place) const { return std::abs(place.y - WayMiddle(place.x)); }

void Area::Define(const std::string& name, const Mesh& lit, const Mesh& shining) {
    // A second call with the same name adds to its parts, whereas DefineFading replaces them.
    Parts& parts = Scenery.Meshes[name];
    if (lit.TriangleCount()) parts.push_back({lit, Lit});
    if (shining.TriangleCount()) parts.push_back({shining, Shining});
}

void Area::DefineFading(const std::string& name, const Mesh& lit) {
    Scenery.Meshes[name] = {{lit, {.Name = "Fading", .Fades = true}}};
}

void Area::Put(const std::string& name, float x, float z, float size, float turn) {
    // Takes the height of the ground now, so a later change of Height leaves the thing where it
    // is. The name may still be defined later, but before Whole looks it up.
    Things.push_back({name, At(x, z), turn, size});
}

void Area::Add(const std::string& name, Parts parts) {
    Scenery.Meshes[name] = std::move(parts);
    // Stands at the origin, as its mesh is in world places already. A name used twice would show
    // the second mesh twice.
    Things.push_back({name, {}});
}

void Area::AddPieces(const std::string& name, const Mesh& mesh, const Look& look) {
    // They widen with the view.
    const auto pieceOf = [](vec3 place) {
        // Eight pieces across and two in depth, split at z 12. A triangle at x 7, z 0 is in piece
        // 5; at z 50 pieces are twice as wide, so there x 7 falls in 4, and with the 8 for the
        // back in 12. The outermost take all that lies beyond.
        const float across = place.x / (1 + std::max(place.z, 0.f) * .02f) / PieceWidth;
        return std::clamp(int(std::floor(across)) + 4, 0, 7) + (place.z > 12 ? 8 : 0);
    };
    for (int piece = 0; piece < 16; ++piece) {
        Mesh part = mesh.Where([&](vec3 middle) { return pieceOf(middle) == piece; });
        if (part.TriangleCount()) Add(name + std::to_string(piece), {{std::move(part), look}});
    }
}

void Area::AddGround(float depth) {
    const Mesh ground = Sheet(60, Paved ? 20 : 44, [&](float u, float v) {
        // Rows crowd towards the camera: with a depth of 40, half of them lie before z 1.6.
        const float z = FrontEdge + (depth - FrontEdge) * v * (.4f + .6f * v * v);
        const float x = (u - .5f) * (40 + (z - FrontEdge) * .9f);
        const vec3 place = At(x, z),
                   normal = normalize(cross(At(x, z + .2f) - place, At(x + .2f, z) - place));
        return Vertex{place, normal, {GroundColor({x, z}), 1}, vec2(x, z) / (Paved ? 3.f : 4.f)};
    });
    const SharedPicture tile = Share(Paved ? Paint(512, 512, &PaintPaving) : Paint(256, 256, &PaintSoil));
    AddPieces("Ground", ground, {.Name = "Ground", .Texture = tile, .Shadowed = true});
    // Paved areas get no drawn path, though FromWay measures from its middle all the same.
    if (Paved) return;
    const Mesh way = Sheet(60, 6, [&](float u, float v) {
        const float x = (u - .5f) * 50, z = WayMiddle(x) + (v - .5f) * 3.4f, inside = std::min(v, 1 - v) * 2;
        // Alpha is .25 at the rim and full from a bit over halfway in. AddGrass lets tufts come
        // within 1.2 of the middle, where it is about .63, so they grow into the frayed edge.
        const vec4 color(Rgb(Colors.Way) * (.84f + .16f * inside), std::min(1.f, .25f + inside * 1.3f));
        // Lifted a little, or path and ground would flicker through each other.
        return Vertex{At(x, z) + Up * .008f, Up, color, vec2(x, z) / 4.f};
    });
    Add("Way", {{way, {.Name = "Way", .Texture = Share(Paint(256, 256, &PaintWay)), .Shadowed = true}}});
}

void Area::AddWater(float level, float from, int near, int far) {
    const Mesh water = Sheet(1, 12, [&](float u, float v) {
        // Squaring v puts more rows near the shore. The far end at 145 stays just in front of the
        // sky at 150.
        const vec2 place((u - .5f) * 220, from + v * v * (145 - from));
        return Vertex{
            OnGround(place, level), Up, {mix(Rgb(near), Rgb(far), smoothstep(0.f, .45f, v)), 1}, place / 9.f};
    });
    Add("Water", {{water, {.Name = "Water", .Texture = Share(Paint(256, 256, &PaintWater))}}});
}

void Area::AddSky() {
    const Mesh sky = Sheet(1, 12, [&](float u, float v) {
        // The horizon's colour holds up to y 1, and the top colour is reached at y 46.
        const vec3 color = mix(Rgb(Colors.Horizon), Rgb(Colors.SkyTop), smoothstep(.125f, .5f, v));
        return Vertex{{(u - .5f) * 300, -14 + v * 120, 150}, ToViewer, {color, 1}};
    });
    Add("Sky", {{sky, Far}});
}

void Area::AddClouds() {
    const vec3 tint = mix(vec3(1), Rgb(Colors.Sun), .8f);
    for (int i = 0; i < 3; ++i)
        Scenery.Meshes["Cloud" + std::to_string(i)] = {
            {Cloud().Shaded([&](const Vertex& vertex) { return vec3(vertex.Color) * tint; }), Far}};
    for (int i = 0; i < 12; ++i) {
        // i * 7 % 4 runs 0, 3, 2, 1, so neighbours hang at different heights. Each has a depth of
        // its own, between the mountains and the sky.
        const vec3 place(-104 + i * 19 + Among(-4, 4), 12 + i * 7 % 4 * 7.5f + Among(-2, 2), 128 + i);
        Clouds.push_back({"Cloud" + std::to_string(i % 3), place, 0, Among(.75f, 1.1f)});
    }
}

void Area::AddMountains(int far, int near, const std::function<float(float)>& share) {
    Mesh ridges;
    for (const float layer : {0, 1})
        ridges += Sheet(130, 1, [&](float u, float v) {
            const float x = (u - .5f) * 200;
            const float peak = .15f + .75f * Noise({x * .07f, layer * 7 + 2}) + .16f * Noise({x * .35f, 3});
            // The foot is at -2 and the crest at layer height times peak times share, so a share
            // of 0 brings the ridge down to y 0. Towards the foot it fades into the horizon.
            return Vertex{{x, v * (mix(18, 10, layer) * peak * share(x) + 2) - 2, 120 - layer * 20},
                          ToViewer,
                          {mix(Rgb(Colors.Horizon), Rgb(layer ? near : far), .25f + .75f * v), 1}};
        });
    Add("Mountains", {{ridges, Far}});
}

void Area::AddGrass(int tufts, int flowers, const std::vector<int>& petals) {
    const auto anywhere = [] { return vec2(Among(-20, 20), Among(-8, 11)); };
    Mesh plants;
    for (int i = 0; i < tufts; ++i) {
        const vec2 place = anywhere();
        // Tufts counts the tries, not the plants: those near the path or where the noise is low
        // are dropped, which leaves clumps.
        if (FromWay(place) > 1.2f && Noise(place * .9f) > .42f)
            plants += Tuft(GroundColor(place)).Moved(At(place.x, place.y));
    }
    for (int i = 0; i < flowers; ++i) {
        const vec2 patch = anywhere();
        for (int flower = 0; flower < 5; ++flower) {
            const vec2 place = patch + vec2(Among(-.35f, .35f), Among(-.35f, .35f));
            if (FromWay(place) < 1.3f) continue;
            // One colour for a patch of up to five. Petals must not be empty if flowers are asked
            // for.
            plants += Flower(petals[i % petals.size()]).Moved(At(place.x, place.y) + Up * Among(.08f, .2f));
        }
    }
    AddPieces("Grass", plants, {.Name = "Grass", .Shadowed = true});
}

Parts Area::Whole() const {
    Parts all;
    for (const auto* list : {&Things, &Clouds})
        for (const Thing& thing : *list)
            for (Part& part : Placed(Scenery.Meshes.at(thing.Name),
                                     {thing.Place, Turn(Up * thing.Turn), vec3(thing.Size)}))
                all.push_back(std::move(part));
    return all;
}

Picture Area::SunMap() const {
    constexpr float pixelsPerUnit = 12;
    Picture sharp(int(MapSize.x * pixelsPerUnit), int(MapSize.y * pixelsPerUnit), vec4(1));
    for (const auto& [shape, look] : Whole()) {
        // What shines or lies in the background casts no shadow, nor does what receives this map,
        // such as ground and grass, or has a texture, such as water.
        if (look.Kind != Shader::Scenery || look.Shadowed || look.Texture) continue;
        for (size_t i = 0; i < shape.Corners.size(); i += 3) {
            vec2 corners[3];
            float highest = 0;
            for (int corner = 0; corner < 3; ++corner) {
                const vec3 place = shape.Vertices[shape.Corners[i + corner]].Place;
                const float above = std::max(0.f, place.y - Height({place.x, place.z}));
                // Each corner slides along the ground by its height. One at 0, 2, 0 over level
                // ground falls on .62, .86, which is pixel 295, 154.
                corners[corner] = (vec2(place.x, place.z) + ShadowWay * above - MapFrom) * pixelsPerUnit;
                highest = std::max(highest, above);
            }
            if (highest > .05f) Darken(sharp, corners);
        }
    }
    const vec2 pixel = 1.f / vec2(sharp.Width, sharp.Height);
    return Paint(sharp.Width, sharp.Height, [&](vec2 at) {
        float sun = 0;
        // Four samples, .65 of a pixel to each side, soften the steps of the sharp map.
        for (int i = 0; i < 4; ++i) sun += sharp.At(at + pixel * (vec2(i % 2, i / 2) - .5f) * 1.3f).r / 4;
        const vec2 place = MapFrom + at * MapSize;
        if (Dappled) {
            const float gaps = .55f * Noise(place * .7f) + .45f * Noise(place * 2.6f);
            // Sunlit places vary from .4 to 1 under leaves, and shadows keep .25.
            sun = mix(.25f, mix(.4f, 1, smoothstep(.36f, .5f, gaps)), sun);
        }
        // Its edge goes on for ever.
        const vec2 toEdge = min(at, 1.f - at) * MapSize;
        // Within .2 units of the edge the map is even, at 1 or at .5 when dappled, and from 1.5
        // inwards it is as painted. A shadow at the edge would otherwise be drawn out beyond it.
        return vec4(vec3(mix(Dappled ? .5f : 1.f, sun, smoothstep(0.2f, 1.5f, std::min(toEdge.x, toEdge.y)))),
                    1);
    });
}

Picture Area::LampMap() const {
    return Paint(192, 144, [&](vec2 at) {
        vec3 light;
        for (const auto& [place, color] : Lamps) {
            const float near =
                1 - smoothstep(0.f, 2.6f, distance(MapFrom + at * MapSize, vec2(place.x, place.z)));
            // Only the distance along the ground counts. At 1.3 units near is .5, so a quarter of
            // the colour is left; from 2.6 on nothing is.
            light += color * near * near;
        }
        return vec4(light, 1);
    });
}

}
