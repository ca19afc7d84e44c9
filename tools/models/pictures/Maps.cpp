/*
 * Paints the maps of six lands, each as one wide picture that is then cut into three sheets. A
 * Land describes its height, growth, landmarks and river as data and small functions. MakeDrawings
 * turns meshes into drawings one unit high, shared by the lands; PaintLand plants them in a
 * studio, shoots them, and lays the shot over the colours that Ground computes for each pixel.
 * Chance is seeded, so the order in which numbers are drawn decides what a map looks like.
 */
#include <algorithm>

#include "tools/models/areas/Props.h"
#include "tools/models/kit/Output.h"
#include "tools/models/kit/Shapes.h"
#include "tools/models/pictures/Cast.h"
#include "tools/models/things/Things.h"

// The lands behind the quests, in the colours of their parchment: three sheets side by side, which end in it.
namespace Models::Cast {

namespace {

// Of one sheet. Places are in its widths, from the middle of all three.
constexpr int Width = 375, Height = 780;
// 780 / 375 / 2 = 1.04. The three sheets thus span -1.5 to 1.5 across and -1.04 to 1.04 in height,
// and the middle one ends at -.5 and .5.
constexpr float Half = float(Height) / Width / 2;

vec4 PaintParchment(vec2 at) {
    // Coarse, middle and fine stains as a weighted mean: the weights add up to 1.
    const float stains = .5f * Cells(at, 3, 1).x + .3f * Cells(at, 9, 1).x + .2f * Cells(at, 40, 1).z;
    return {mix(Rgb(0xf3e2b4), Rgb(0xe6cc94), stains), 1};
}

// Soft hills between -1 and 1, with smaller ones on them.
float Hills(vec2 at) {
    // Turns the place by 45 degrees as well as scaling it, so that the grids of the three layers
    // do not line up.
    const auto turned = [&](float size, float shift) {
        return vec2(at.x + at.y, at.y - at.x) * size + shift;
    };
    return 2 * (.56f * Noise(at) + .29f * Noise(turned(1.4f, 7)) + .15f * Noise(turned(3.3f, 3))) - 1;
}

// A drawing stands here, this high.
struct Mark {
    // A key of the drawings; at() throws for a name that MakeDrawings has not made.
    std::string Drawing;
    // The foot of the drawing, not its middle.
    vec2 Place;
    float Size;
};

// One map as data. Growth needs at least one name, and a name given twice comes up twice as often,
// like the firs of the forest. A River is a chain of points; without any there is none.
struct Land {
    std::string Name;
    int Green;
    // What is below 0 lies under the sea.
    std::function<float(vec2)> Rise;
    // What grows there, and how many of its places have something.
    std::vector<std::string> Growth;
    // Gives the chance, from 0 to 1, that something grows at a place.
    std::function<float(vec2)> Wild;
    std::vector<Mark> Marks;
    std::vector<vec2> River = {};
};

using Drawings = std::map<std::string, Parts>;

// One unit high, in ink.
Parts Drawn(const Mesh& mesh) {
    const Extent extent = ExtentOf(mesh);
    // Centred sideways, but not in height: the foot is expected at 0, and the top is scaled to 1.
    // A mark's size is therefore its height in widths of a sheet.
    const Mesh upright = mesh.Moved(-vec3(extent.Middle().x, 0, 0)).Scaled(1 / extent.High.y);
    return {{upright.Turned({0, -20, 0}), {"Drawn", Shader::Scenery, nullptr, .0035f, vec3(.45f)}}};
}

float FromRiver(const Land& land, vec2 at) {
    // Bends the place instead of the river, so that straight pieces between the points meander by
    // up to .035.
    at += .035f * vec2(Hills(at * 5.f), Hills(at * 5.f + 20.f));
    // Far from everything: this is the answer for a land with fewer than two river points.
    float away = 9;
    for (size_t i = 1; i < land.River.size(); ++i)
        away = std::min(away, Stroke(at, land.River[i - 1], land.River[i]));
    return away;
}

// Colours one place of the bare land or sea, without the drawings. Everything near the shore is
// measured by fromCoast, which is positive on land and negative at sea.
vec3 Ground(const Land& land, vec2 at) {
    constexpr float step = .012f;
    const float rise = land.Rise(at);
    const vec2 slope =
        vec2(land.Rise(at + vec2(step, 0)) - rise, land.Rise(at + vec2(0, step)) - rise) / step;
    // Height divided by steepness is about the distance to the shore, so lines along it keep their
    // width on steep and gentle ground: a rise of .07 at a slope of 1.4 gives .05. Taking at least
    // .7 avoids a division by 0 where the land is flat.
    const float fromCoast = rise / std::max(length(slope), .7f);
    const vec3 ink = Rgb(0x8a6436), water = Rgb(0xa9c2b4);
    vec3 color;
    if (rise < 0) {
        // Shallow water is pale and gets its full colour a quarter of a sheet out.
        color = mix(Rgb(0xcfd3b0), water, smoothstep(0.f, .25f, -fromCoast));
        // Waves run along the coast.
        for (const float line : {.016f, .036f, .062f})
            color = mix(color, Rgb(0x7f9a90),
                        (.6f - line * 6) * Inside(std::abs(fromCoast + line) - .0013f, .004f));
    } else {
        // The first .005 from the shore stays bare as a beach; the green then sets in up to .08,
        // in patches.
        const float grown = smoothstep(.005f, .08f, fromCoast) * (.5f + .3f * Hills(at * 5.f));
        color =
            mix(mix(Rgb(0xf2deaa), Rgb(land.Green), grown), Rgb(0xd6b478), .7f * smoothstep(.4f, 1.f, rise));
        // Light from one side: a slope of (1, 0) brightens by 3 percent, the opposite one darkens
        // by as much. The limits keep cliffs from turning black or white.
        color *= 1 + std::clamp(dot(slope, vec2(.5f, -.8f)) * .06f, -.1f, .08f);
        const float river = FromRiver(land, at) - .011f;
        // The ink is laid .003 wider than the water and then covered by it, which leaves a thin
        // line on both banks. Rivers are drawn on land only, so they end at the coast.
        color = mix(mix(color, ink, .6f * Inside(river - .003f, .004f)), water, Inside(river, .004f));
    }
    // The distance without its sign puts the coastline on both sides of the shore. It comes last,
    // over land and water alike.
    return mix(color, ink, .75f * Inside(std::abs(fromCoast) - .002f, .004f));
}

// Plants the landmarks first and the growth around them, shoots all three sheets in one go so that
// nothing breaks at their borders, and then composes ground, shadow and drawings per pixel. The
// result is see-through towards its outer edge.
Picture PaintLand(const Land& land, const Drawings& drawings) {
    Studio studio{.View = 4};
    studio.Frame({}, Half, 18);
    const auto put = [&](const std::string& drawing, vec2 place, float size) {
        // What stands lower hides what is behind it.
        studio.Add(drawings.at(drawing),
                   {.Place = Turn(studio.Looks) * vec3(place, place.y), .Scale = vec3(size)});
    };
    Seed(9);
    for (const Mark& mark : land.Marks) put(mark.Drawing, mark.Place, mark.Size);
    constexpr float gap = .062f;
    // Rows are closer than columns, .043 against .062, since what grows in front overlaps what is
    // behind.
    for (float y = Half; y > -Half; y -= gap * .7f)
        for (float x = -1.5f; x < 1.5f; x += gap) {
            const vec2 at = vec2(x, y) + gap * vec2(Among(-.45f, .45f), Among(-.3f, .3f));
            // Taking off .01 keeps the index in range: two kinds give a number from 0 to 1.99,
            // hence 0 or 1.
            const std::string& kind = land.Growth[size_t(Among(0, float(land.Growth.size()) - .01f))];
            const float size = Among(.065f, .095f);
            // Keeps a box around each landmark free, from a quarter of its height below the foot
            // to just above the top. For a size of .2 this is .1 to either side, .05 down and .21
            // up.
            const bool isFree = std::ranges::none_of(land.Marks, [&](const Mark& mark) {
                const vec2 away = abs(at - mark.Place - vec2(0, mark.Size * .4f));
                return away.x < mark.Size * .5f && away.y < mark.Size * .65f;
            });
            // The chance is drawn only where the place is free and high enough. Moving a mark or
            // changing a height therefore shifts the numbers that follow, and with them the growth
            // in the rest of the land.
            if (isFree && land.Rise(at) > .07f && land.Wild(at) > Among(0, 1) &&
                (land.River.empty() || FromRiver(land, at) > .04f))
                put(kind, at, size);
        }
    const Picture drawn = studio.Shoot(3 * Width, Height);
    return Paint(3 * Width, Height, [&](vec2 part) {
        const vec2 at = (part - .5f) * vec2(3, 2 * Half);
        vec3 color = Ground(land, at);
        const vec4 object = drawn.At(part);
        // Looks up the same shot a little aside, by about 1.8 pixels across and 2.7 in height.
        // Where something stands there, this place lies in its shadow.
        const float shade = drawn.At(part + vec2(-.0016f, .0035f)).a;
        color *= 1 - .16f * shade;
        const float light = dot(vec3(object), vec3(.3f, .55f, .15f));
        // The drawing is reduced to its brightness between two browns and keeps 38 percent of its
        // own colour, so that it seems drawn on the parchment.
        const vec3 sepia = mix(Rgb(0x6a4a28), Rgb(0xfff2cc), light);
        color = mix(color, mix(sepia, vec3(object), .38f), .85f * object.a);
        // The painting has a ragged end.
        const float edge = std::min(Half - std::abs(at.y), 1.5f - std::abs(at.x)) + .06f * Hills(at * 9.f);
        return vec4(color, .82f * smoothstep(.03f, .13f, edge));
    });
}

Drawings MakeDrawings() {
    Seed(9);
    const Leaves green{0x2f7f52, 0x9ad84e}, autumn{0xa8483c, 0xffb050};
    Drawings all;
    all["Tree"] = Drawn(Tree(green, Seen::FromAfar));
    all["Oak"] = Drawn(Tree(green, Seen::FromAfar, .8f));
    all["Fir"] =
        Drawn(Lathe({{.1f, 0}, {.1f, .3f}}, 0x8a5c3e, 6) + Lathe({{.55f, .3f}, {.12f, 1.1f}}, 0x2f7f52, 9) +
              Lathe({{.42f, .9f}, {0, 1.9f}}, 0x4c9a52, 9));
    all["Autumn"] = Drawn(Tree(autumn, Seen::FromAfar));
    // Colours a mesh by height, from foot to top. The limits are in the mesh's own units, because
    // Drawn scales it only afterwards.
    const auto shaded = [](const Mesh& mesh, int foot, int top, float from, float to) {
        return mesh.Shaded([=](const Vertex& vertex) {
            return mix(Rgb(foot), Rgb(top), smoothstep(from, to, vertex.Place.y));
        });
    };
    all["Hill"] =
        Drawn(shaded(Lathe({{1, 0}, {.92f, .3f}, {.68f, .6f}, {.3f, .8f}, {0, .84f}}, 0, 16).Smoothed(),
                     0x7f9a48, 0xd8e088, 0, .8f));
    const Mesh peak = Lathe({{.95f, 0}, {.6f, .55f}, {.26f, 1.05f}, {0, 1.5f}}, 0, 7);
    // Above a height of .5 the peak turns pale, and from 1.1 on it is white, with its top at 1.5.
    // The smaller copy beside it makes a group.
    all["Peak"] = Drawn(shaded(peak + peak.Scaled({.6f, .62f, .6f}).Turned({0, 25, 0}).Moved({.75f, 0, -.2f}),
                               0x9a7858, 0xffffff, .5f, 1.1f));
    all["Crag"] = Drawn(Rock({.7f, .9f, .6f}, 0xb9a088, 0xd8c8a0));
    all["House"] = Drawn(House({}));
    all["Inn"] = Drawn(House({.Floors = 2}));
    all["Windmill"] = Drawn(Windmill() + WindmillSails().Moved(WindmillAxle));
    all["Lighthouse"] = Drawn(Lighthouse());
    all["Tower"] = Drawn(Tower(0x3f7fc0));
    all["Ship"] = Drawn(Ship());
    // A star of four points with a smaller one, turned by 45 degrees, at another depth. It is
    // built around the origin, so it is lifted by 1 before Drawn, which counts height from 0.
    const Mesh point = Lens(StarEdge(4, 1, .22f), {}, .1f, 0xfff2cc, 0xd8784a);
    all["Rose"] = Drawn((point + point.Scaled(.62f).Turned({0, 0, 45}).Moved({0, 0, .05f})).Moved(Up * 1.f));
    all["Ribs"] = Drawn(Ribs());
    all["Toadstool"] = Drawn(Toadstool(0xee5140));
    all["Stall"] = Drawn(Stall(0xea5a4c, 0xffa630));
    all["Fountain"] = Drawn(Fountain());
    all["Box"] = Drawn(TreasureBox(Rarity::Common, 0));
    all["Crystals"] = Drawn(Crystals(0x9fe0ff));
    return all;
}

std::vector<Land> Lands() {
    // A larger share means more woods. With -.1, growth starts where the hills are above 0 and is
    // certain from .25 on. The share is captured by value, since the function outlives this call.
    const auto woods = [](float share) {
        return [=](vec2 at) { return smoothstep(-.1f, .15f, Hills(at * 2.3f + 11.f) + share); };
    };
    return {
        {.Name = "Beginning",
         .Green = 0xbcc070,
         .Rise = [](vec2 at) { return .55f + .3f * Hills(at * 2.f) + .45f * at.x; },
         .Growth = {"Tree", "Oak"},
         .Wild = woods(-.1f),
         .Marks = {{"Windmill", {.28f, .42f}, .24f},
                   {"House", {-.36f, -.5f}, .13f},
                   {"House", {-.23f, -.55f}, .12f},
                   {"Hill", {-.33f, .24f}, .09f},
                   {"Hill", {-.24f, .18f}, .075f},
                   {"Hill", {.38f, -.3f}, .08f},
                   {"Ship", {-1.25f, -.2f}, .2f},
                   {"Hill", {.9f, .2f}, .1f},
                   {"Tower", {1.1f, -.3f}, .22f}},
         .River = {{.05f, 1.1f}, {.1f, .3f}, {-.12f, -.15f}, {-.8f, -.6f}, {-1.5f, -.7f}}},
        {.Name = "Harbor",
         .Green = 0xbcc070,
         .Rise = [](vec2 at) { return .3f + .4f * Hills(at * 1.9f + 4.f) + .6f * at.y - .35f * at.x; },
         .Growth = {"Tree", "Oak"},
         .Wild = woods(-.15f),
         .Marks = {{"Lighthouse", {.22f, -.36f}, .22f},
                   {"Ship", {.03f, -.78f}, .2f},
                   {"Ship", {.8f, -.3f}, .18f},
                   {"Ship", {.4f, -.12f}, .13f},
                   {"House", {-.38f, -.12f}, .12f},
                   {"Inn", {-.27f, -.06f}, .16f},
                   {"House", {-.15f, -.14f}, .12f},
                   {"Windmill", {.3f, .5f}, .22f},
                   {"Tower", {-.3f, .55f}, .22f},
                   {"Rose", {.38f, -.66f}, .18f}}},
        {.Name = "Forest",
         .Green = 0x9fb068,
         .Rise =
             [](vec2 at) {
                 // The smaller of hills and a funnel around (.28, -.5): within about .1 of that
                 // point the height falls below 0 and makes a lake. The river of this land starts
                 // at the same point, so both must be moved together.
                 return std::min(.6f + .3f * Hills(at * 2.f + 9.f),
                                 2 * (length(at - vec2(.28f, -.5f)) + .05f * Hills(at * 9.f) - .1f));
             },
         .Growth = {"Fir", "Fir", "Tree"},
         .Wild = woods(.1f),
         .Marks = {{"Ribs", {-.25f, .38f}, .18f},
                   {"Toadstool", {.34f, .2f}, .13f},
                   {"Toadstool", {.43f, .16f}, .09f},
                   {"Toadstool", {-.36f, -.3f}, .1f},
                   {"Crag", {.9f, .3f}, .14f},
                   {"Crag", {.05f, .78f}, .13f}},
         .River = {{.28f, -.5f}, {.1f, -.7f}, {-.6f, -.8f}, {-1.5f, -1.1f}}},
        {.Name = "Valley",
         .Green = 0xd0b86a,
         .Rise = [](vec2 at) { return .6f + .4f * Hills(at * 2.f + 2.f) + .3f * std::abs(at.x); },
         .Growth = {"Autumn", "Autumn", "Oak"},
         .Wild = woods(-.1f),
         .Marks = {{"Peak", {-.4f, .62f}, .24f},
                   {"Peak", {-.24f, .7f}, .2f},
                   {"Peak", {.36f, .36f}, .26f},
                   {"Crag", {.22f, .3f}, .13f},
                   {"Ribs", {-.3f, -.1f}, .17f},
                   {"Peak", {.42f, -.42f}, .22f},
                   {"Crag", {-.4f, -.55f}, .14f},
                   {"Peak", {-.9f, .2f}, .3f},
                   {"Peak", {-1.1f, .1f}, .24f},
                   {"Peak", {.95f, 0}, .28f},
                   {"Crystals", {.3f, -.12f}, .15f}},
         .River = {{.1f, 1.1f}, {-.05f, .5f}, {.08f, .1f}, {-.1f, -.4f}, {.1f, -1.1f}}},
        {.Name = "Hunt",
         .Green = 0xc4bf6c,
         .Rise =
             [](vec2 at) {
                 // Scaling x by .7 makes the lake an oval, about .19 to either side and .13 up and
                 // down. The hills added below roughen its shore.
                 const float fromLake = length((at - vec2(-.2f, .35f)) * vec2(.7f, 1)) - .13f;
                 return std::min(.5f + .4f * Hills(at * 2.f + 14.f), 1.5f * fromLake + .1f * Hills(at * 6.f));
             },
         .Growth = {"Tree", "Oak"},
         .Wild = woods(-.2f),
         .Marks = {{"Hill", {.3f, .2f}, .1f},
                   {"Hill", {.4f, .14f}, .08f},
                   {"Hill", {-.35f, -.2f}, .09f},
                   {"Crag", {.25f, -.4f}, .13f},
                   {"Crag", {.36f, -.44f}, .1f},
                   {"Crag", {-.36f, .68f}, .12f},
                   {"Box", {-.2f, -.62f}, .09f},
                   {"Hill", {1, .3f}, .12f},
                   {"Hill", {-1, 0}, .12f}}},
        {.Name = "Feast",
         .Green = 0xbcc070,
         .Rise =
             [](vec2 at) {
                 // An island, about .4 to either side and .69 up and down before the hills change
                 // its shore. The second height raises land towards the outer sheets: in the
                 // middle it needs hills above .74, at x 1.5 hardly any.
                 const float island = .5f - length(at * vec2(1.25f, .72f)) + .35f * Hills(at * 3.f + 31.f);
                 return std::max(island, .5f * Hills(at * 2.5f + 5.f) - .37f + .3f * std::abs(at.x));
             },
         .Growth = {"Tree", "Oak"},
         .Wild = woods(-.1f),
         .Marks = {{"Stall", {-.3f, .12f}, .13f},
                   {"Stall", {-.14f, .06f}, .12f},
                   {"Fountain", {.06f, .2f}, .12f},
                   {"Inn", {.26f, .1f}, .16f},
                   {"House", {-.1f, -.34f}, .12f},
                   {"Ship", {-.4f, -.52f}, .17f},
                   {"Ship", {.32f, .82f}, .18f},
                   {"Rose", {.06f, -.87f}, .18f}}}};
}

void WriteMaps() {
    // Made once and only read by the lands, whose painting seeds chance anew.
    const Drawings drawings = MakeDrawings();
    for (const Land& land : Lands()) {
        const Picture whole = PaintLand(land, drawings);
        for (int i = 0; const char* side : {"Left", "Center", "Right"}) {
            Picture sheet(Width, Height);
            // Copies row by row, as a sheet's rows lie apart in the wide picture: the middle sheet
            // takes columns 375 to 749.
            for (int y = 0; y < Height; ++y) std::copy_n(&whole(i * Width, y), Width, &sheet(0, y));
            WritePicture(BuiltIn + "maps/" + land.Name + side, sheet);
            ++i;
        }
    }
    WritePicture(BuiltIn + "maps/Parchment", Paint(512, 512, &PaintParchment));
}

const Work s_maps(&WriteMaps);

}

}
