/*
 * Models the items, relics, tools, currencies and store offers, and defines the Gloss highlight
 * that the ingredients use as well. Items puts the map together by calling the helpers in the
 * unnamed namespace, several of which share parts: Coin serves the pile and the medal, Gem the
 * heaps and the chest, Star the cards, the pouch and a whetstone. Flat marks are drawn facing the
 * viewer, who looks from negative z, and are then laid or shifted onto what carries them. Layers
 * are told apart by small steps in z, the nearer one being the more negative.
 */
#include <algorithm>

#include "tools/models/areas/Props.h"
#include "tools/models/effects/Effect.h"
#include "tools/models/goods/Food.h"
#include "tools/models/goods/Goods.h"
#include "tools/models/kit/Shapes.h"
#include "tools/models/things/Things.h"
#include "tools/models/things/Weapons.h"

namespace Models {

namespace {

constexpr int White = 0xffffff, Brass = 0xd89a3a, Wicker = 0xb87a3a, Steel = 0xc4d0e0, Paper = 0xfff0c8;

// The inner corners lie half as far out as the points, and the thickness grows with the size.
Mesh Star(float size) { return Lens(StarEdge(5, size, size / 2), {}, size * .35f, White, 0xffe88a); }

// Worn hollow, on its stand. Its colour may change from one end to the other.
Mesh Whetstone(const std::function<vec3(float)>& color, int stand, const Mesh& mark = {}) {
    // One sheet makes the front wall, the top and the back wall. Its first and last rows are the
    // feet at height 0; for v = .2 the clamp gives .02 and z is -.22, almost above the foot at
    // -.23, so the wall is steep. Feet and ends are found by exact comparison, which relies on
    // Sheet passing precisely 0 and 1 at its borders.
    Mesh stone = Sheet(10, 5, [&](float u, float v) {
        const bool isFoot = v == 0 || v == 1, isEdge = u == 0 || u == 1;
        return Vertex{{u - .5f, isFoot ? 0 : .28f - .06f * Wave(u / 2),
                       .46f * (std::clamp(v * 1.6f - .3f, 0.f, 1.f) - .5f)},
                      isFoot ? vec3(0, .2f, v - .5f) : Up,
                      Tone(mix(color(u), vec3(!isFoot),
                               isFoot   ? .18f
                               : isEdge ? .6f
                                        : .35f))
                          .Value};
    });
    // The sheet leaves both ends open, and these two faces close them. The comparison turns into 0
    // or 1, so an end has the colour the stone has there, a little darker.
    for (const float side : {-1.f, 1.f})
        stone += Sheet(1, 1, [&](float u, float v) {
            return Vertex{
                {side * .5f, v * .28f, (u - .5f) * .46f}, {side, 0, 0}, Tone(color(side > 0) * .85f).Value};
        });
    // The mark comes facing the viewer; the turn by 90 degrees lays it face up in the hollow. The
    // last turn takes stone, stand and mark together.
    return (stone + Box({0, -.12f, 0}, {1.14f, .12f, .58f}, stand) +
            mark.Turned({90, 0, 0}).Moved({0, .25f, 0}))
        .Turned({-12, 30, 0});
}
Mesh Whetstone(int color, int stand, const Mesh& mark = {}) {
    // A plain colour is a function that ignores its place along the stone.
    return Whetstone([=](float) { return Rgb(color); }, stand, mark);
}

Mesh ClawMarks() {
    Mesh marks;
    for (const float x : {-.14f, 0.f, .14f})
        marks += Horn({x - .06f, -.14f, 0}, {x, 0, -.03f}, {x + .1f, .15f, 0}, {.026f, .01f}, 0x8a2a2c, 5, 4);
    return marks;
}

Mesh Ticket(int paper, int trim, const Mesh& mark) {
    // The points at x .42 and -.42 are the notches in the two ends.
    const std::vector<vec2> edge{{-.5f, .3f}, {.5f, .3f},   {.5f, .1f},   {.42f, 0},  {.5f, -.1f},
                                 {.5f, -.3f}, {-.5f, -.3f}, {-.5f, -.1f}, {-.42f, 0}, {-.5f, .1f}};
    // The same outline twice: the trim behind, the smaller paper .02 in front of it, so an even
    // border is left that follows the notches too. The mark has to be made round the origin, as it
    // is only moved forward.
    return (Lens(edge, {}, .05f, trim, trim) +
            Lens(edge, {}, .05f, mix(Rgb(paper), vec3(1), .4f), paper)
                .Scaled({.88f, .8f, 1})
                .Moved({0, 0, -.02f}) +
            mark.Moved({0, 0, -.07f}))
        .Turned({0, 0, 18});
}

Mesh Skull() {
    // One eye socket and one horn; the mirror image adds the others.
    const Mesh side = Ball({.06f, .01f, -.045f}, {.038f, .042f, .02f}, 0x3a2c3c, 8) +
                      Horn({.09f, .1f, 0}, {.24f, .12f, 0}, {.2f, .26f, 0}, {.04f, .01f}, 0xffd867, 6, 5);
    return Ball({0, .03f, 0}, {.15f, .13f, .05f}, Bone, 14) + Box({0, -.13f, 0}, {.15f, .08f, .05f}, Bone) +
           side.WithMirrorImage();
}

// Of a bird that rises from its ashes.
Mesh Feather() {
    const Mesh half = Sheet(6, 20, [](float u, float v) {
        // Runs from -1 at the left edge to 1 at the right, with the quill at 0.
        const float side = 2 * u - 1, fromQuill = std::abs(side);
        // Here and there its barbs part.
        const long row = std::lround(v * 20);
        // Rounding may bring the wave just below zero at the tip, where the root would not be a
        // number, so it is held at 0. In rows 6 and 13 only the outermost points are drawn in, to
        // 55 percent, which makes the notches.
        const float wide = .2f * std::sqrt(std::max(Wave(std::pow(v, .8f) / 2), 0.f)) *
                           (fromQuill > .9f && (row == 6 || row == 13) ? .55f : 1);
        const vec3 color = mix(Rgb(0xf0502e), Rgb(0xffd040), smoothstep(.05f, .75f, v));
        // The square of v bends the feather to the left more and more towards its tip, and the
        // barbs slope down as they leave the quill.
        return Vertex{
            {side * wide - .32f * v * v, v * 1.2f - .3f - fromQuill * .16f, -.05f * (1 - fromQuill)},
            normalize(vec3(side, 0, -.8f)),
            Tone(color * (side < -.1f ? 1.1f : .95f)).Value};
    });
    // The sheet bulges towards the viewer; its reflection in z makes the back.
    return (half + half.Scaled({1, 1, -1}) +
            Horn({.1f, -.72f, 0}, {.08f, .2f, -.06f}, {-.28f, .78f, -.06f}, {.036f, .012f}, Paper, 6, 10))
        .Turned({0, 0, -36});
}

Good Compass() {
    // Half a needle, from the pivot up to its point. The white copy is turned to the other side
    // and the red one stays.
    const Mesh half = Lens({{0, .24f}, {-.06f, 0}, {.06f, 0}}, {0, .04f}, .04f, White, Steel);
    const Mesh needle = half.Turned({0, 0, 180}) + half.Shaded([](const Vertex&) { return Rgb(0xf04a38); });
    // The paper lies inside the rim at .12, with the needle above it at .15. The needle is laid
    // flat before it is turned to its heading. One mark is made at z .27 and repeated round the
    // dial.
    Mesh compass =
        Lathe({{0, 0}, {.4f, 0}, {.44f, .05f}, {.44f, .12f}, {.38f, .16f}, {.34f, .12f}}, Brass, 24)
            .Smoothed() +
        Lathe({{.35f, .11f}, {0, .12f}}, Paper, 24) + needle.Turned({90, 35, 0}).Moved(Up * .15f) +
        Ball({0, .16f, 0}, .04f, Brass, 8) + Box({0, .12f, .27f}, {.03f, .01f, .07f}, 0x6a4a30).Circled(4);
    // The ring's centre is .09, its own radius, beyond the case of radius .44, so the two touch.
    // The tilt below brings it to the top.
    compass += Hoop(.09f, .024f, Brass).Moved({0, .08f, .53f});
    return {compass.Turned({-48, 0, 0}), Gloss({-.2f, .3f, -.5f}, {.07f, .03f}, 40)};
}

// Like tiles, each row over the one below it.
Good DragonScales() {
    const std::vector<vec2> edge{{-.23f, .2f},  {-.23f, -.02f}, {-.15f, -.17f}, {0, -.25f},
                                 {.15f, -.17f}, {.23f, -.02f},  {.23f, .2f}};
    Mesh scales;
    for (int row = 0; row < 4; ++row) {
        // From the lowest row up there are 1, 2, 3 and 2 scales, in two alternating colours.
        const int count = row == 3 ? 2 : row + 1, color = row % 2 ? 0xe8482e : 0xff8a30;
        const Mesh scale =
            Lens(edge, {0, -.04f}, .16f, mix(Rgb(color), vec3(1), .45f), color).Turned({8, 0, 0});
        // Centres the row: three scales stand at x -.4, 0 and .4, two at -.2 and .2, so scales
        // cover the gaps of the next row. Higher rows are also nearer to the viewer, by .03 each.
        for (int i = 0; i < count; ++i)
            scales += scale.Moved({(i - (count - 1) / 2.f) * .4f, -.4f + row * .25f, row * -.03f});
    }
    return {scales.Turned({0, 12, -8}), Gloss({-.08f, .2f, -.4f}, {.06f, .025f}, 50)};
}

Good FirstStar() {
    // Goes in with the gloss, so these glints get no outline while the star itself does.
    const Mesh glint = Effects::Star(White);
    return {Lens(StarEdge(5, .55f, .25f), {}, .34f, White, 0xffb8f0).Turned({0, 16, -12}),
            glint.Scaled(.07f).Moved({.44f, .42f, -.2f}) + glint.Scaled(.05f).Moved({-.48f, -.32f, -.2f})};
}

Mesh Basket() {
    // Half the handle rises from the rim to x 0 and its mirror image meets it there; equal
    // thickness at both ends hides the joint.
    Mesh basket =
        Lathe({{0, 0}, {.34f, 0}, {.42f, .3f}, {.46f, .34f}, {.4f, .34f}}, 0xd8a058, 20).Smoothed() +
        Horn({-.44f, .32f, 0}, {-.36f, .95f, 0}, {0, .84f, 0}, vec2(.035f), Wicker).WithMirrorImage();
    // Radius, height and thickness of a ring.
    for (const vec3& ring : {vec3(.44f, .33f, .035f), vec3(.38f, .12f, .02f), vec3(.405f, .22f, .02f)})
        basket += Hoop(ring.x, ring.z, Wicker, 20).Moved(Up * ring.y);
    return basket + Ball({-.18f, .36f, -.06f}, .16f, TomatoRed, 12) +
           Ball({.16f, .34f, -.12f}, {.15f, .13f, .15f}, Sprout, 12) +
           Ball({.02f, .4f, .14f}, .16f, 0xffc838, 12);
}

// With a catch.
Mesh Angling() {
    // Rod, line and fish all hang on this point, so they move together when it does. The line is
    // .54 long. The fish, scaled to .52 and turned by 78 degrees, has its nose .23 above its
    // middle, and .78 less .23 is about where the line ends.
    const vec3 tip(.5f, .56f, 0);
    return Horn({-.6f, -.5f, 0}, {0, .3f, 0}, tip, {.05f, .02f}, 0xd8b060, 8, 10) +
           Rod({-.62f, -.54f, 0}, {-.4f, -.24f, 0}, .06f, Timber, 8).Smoothed() +
           Ball({-.28f, -.16f, -.06f}, {.1f, .1f, .05f}, Steel) +
           Rod(tip, tip - Up * .54f, .012f, White, 5).Smoothed() +
           Fish(0x4a9af0, 0xd8f0ff, 0x3a7ad8).Scaled(.52f).Turned({0, 0, -78}).Moved(tip - Up * .78f);
}

// A cut stone, of eight sides.
Mesh Gem() {
    constexpr int color = 0x58d0f8;
    // The half step turns a flat side, not a corner, to the front. Corner 8 falls on corner 0, so
    // the ring closes.
    const auto corner = [](int i, float radius, float y) {
        return OnGround(Round((i + .5f) / 8) * radius, y);
    };
    Mesh gem;
    // One eighth of the stone: a piece of the flat top, two triangles for the slope from radius .3
    // to .5, and one running down to the point at -.42. Lighter and darker eighths take turns, so
    // the facets stay distinct without smoothing.
    for (int i = 0; i < 8; ++i) {
        const vec3 a = corner(i, .3f, .3f), b = corner(i + 1, .3f, .3f), c = corner(i, .5f, .1f),
                   d = corner(i + 1, .5f, .1f), out = c + d;
        const vec3 bright = mix(Rgb(color), vec3(1), i % 2 ? .55f : .3f);
        gem += Triangle(Up * .3f, a, b, Up, mix(Rgb(color), vec3(1), .75f)) + Triangle(a, b, c, out, bright) +
               Triangle(b, c, d, out, bright) +
               Triangle(c, d, Up * -.42f, out, Rgb(color) * (i % 2 ? 1.f : .82f));
    }
    return gem;
}

// Each at a place, leaning by so much.
Mesh Gems(const std::vector<vec4>& places) {
    Mesh gems;
    // The fourth number is the lean in degrees: 20 turns a gem by 20 sideways and by 6 forwards or
    // back.
    for (const vec4& at : places) gems += Gem().Scaled(.5f).Turned({at.w * .3f, 0, at.w}).Moved(at);
    return gems;
}

Mesh ChestOfGems() {
    // Only the chest is turned, so the places of the gems are not measured along its sides.
    return TreasureBox(Rarity::Gold, .9f).Smoothed().Turned({0, -22, 0}) + Gems({{-.3f, .6f, .02f, 20},
                                                                                 {.28f, .62f, -.06f, -24},
                                                                                 {0, .72f, .02f, 6},
                                                                                 {-.04f, .56f, -.22f, -10}});
}

Mesh Coin() {
    // The profile stands on y 0 and is .09 high at the rim, while the field inside lies at .075.
    const Mesh coin = Lathe(
        {{0, 0}, {.3f, 0}, {.32f, .02f}, {.32f, .07f}, {.3f, .09f}, {.25f, .09f}, {.24f, .075f}, {0, .075f}},
        0xffc830, 20);
    return coin.Smoothed() +
           Lens(StarEdge(5, .16f, .08f), {}, .05f, 0xfff0a0, 0xe89a20).Turned({90, 0, 0}).Moved(Up * .09f);
}

Mesh Coins() {
    // One coin leans beside the pile.
    Mesh pile = Coin().Turned({-62, 8, 0}).Moved({.2f, .3f, -.12f});
    // Each step up is the thickness of a coin, so they rest on one another; the middle one is
    // shifted by .03.
    for (int i = 0; i < 3; ++i) pile += Coin().Moved({-.2f + i % 2 * .03f, i * .09f, .1f});
    return pile;
}

Mesh Present() {
    constexpr int paper = 0xf06a8a, ribbon = 0xffd867;
    Mesh present = Box({}, {.7f, .5f, .7f}, paper) + Box(Up * .48f, {.8f, .16f, .8f}, 0xf8809c);
    // The ribbon is .02 longer than the box and the lid, so it stands out by .01 on both sides.
    // Turning it by 90 degrees fits only because the box is square.
    for (const float turn : {0.f, 90.f})
        present += (Box({}, {.14f, .5f, .72f}, ribbon) + Box(Up * .48f, {.15f, .17f, .82f}, ribbon))
                       .Turned({0, turn, 0});
    const Mesh loop = Horn({0, .64f, 0}, {.44f, .98f, 0}, {.3f, .62f, 0}, {.05f, .06f}, ribbon, 7, 8);
    return (present + loop.WithMirrorImage() + Ball({0, .68f, 0}, .07f, ribbon, 8)).Turned({0, 28, 0});
}

Mesh Cards() {
    const auto sheet = [](vec2 half, int middle, int edge) {
        return Lens({half, {half.x, -half.y}, -half, {-half.x, half.y}}, {}, .04f, middle, edge);
    };
    // Border, face and star are stacked towards the viewer. The second card below stands .14
    // nearer than the first and covers part of it.
    const Mesh card = sheet({.3f, .42f}, 0xffd867, 0xf0a830) +
                      sheet({.24f, .36f}, 0x6fd0dc, 0x1f8aa3).Moved({0, 0, -.02f}) +
                      Star(.14f).Moved({0, 0, -.06f});
    return card.Turned({0, 0, 24}).Moved({-.2f, 0, .1f}) + card.Turned({0, 0, -12}).Moved({.14f, 0, -.04f});
}

Mesh Medal() {
    // A slanting band whose mirror image crosses it. Its lower end is hidden behind the coin,
    // which is turned by -90 degrees to show its starred side.
    const Mesh ribbon = Lens({{-.26f, .6f}, {-.06f, .6f}, {.1f, .16f}, {-.1f, .16f}}, {-.06f, .38f}, .05f,
                             0x5a9cf0, 0x3a6ad8);
    return ribbon.WithMirrorImage() + Coin().Turned({-90, 0, 0}).Scaled(1.25f).Moved({0, -.08f, 0});
}

// Whatever a quest has somebody look for.
Mesh Pouch() {
    // The profile is drawn in to .13 at height .6 and flares above; the cord goes round just below
    // that.
    const Mesh bag = Lathe({{0, 0},
                            {.3f, .02f},
                            {.4f, .16f},
                            {.36f, .38f},
                            {.15f, .56f},
                            {.13f, .6f},
                            {.26f, .76f},
                            {.2f, .77f},
                            {0, .7f}},
                           0xc8884a, 16);
    const Mesh knot =
        Hoop(.15f, .035f, 0xffd867).Moved(Up * .58f) + Ball({0, .57f, -.17f}, .06f, 0xffd867, 8);
    return bag.Smoothed() + knot + Star(.17f).Moved({0, .26f, -.4f});
}

Mesh Scroll() {
    // Runs from top to bottom, bent by .05 times a wave. The writing lies at z -.07 to stay clear
    // of the bend.
    Mesh scroll = Sheet(1, 6, [](float u, float v) {
        return Vertex{{(u - .5f) * .7f, .4f - v * .8f, -.05f * Wave(v)}, ToViewer, Tone(Paper).Value};
    });
    for (const float y : {-.42f, .42f})
        scroll += Rod({-.42f, y, 0}, {.42f, y, 0}, .075f, 0xe8c890, 10).Smoothed();
    for (const float y : {.2f, .08f, -.18f}) scroll += Box({0, y, -.07f}, {.44f, .035f, .01f}, 0x9a7a58);
    return scroll.Turned({0, 14, 14});
}

}

Mesh Gloss(vec3 at, vec2 size, float roll) {
    // A white disc that leans back by 20 degrees, as if lit from above, after it has been rolled
    // in its own plane. The default roll is in the header.
    return Disc(size, White, White).Turned({20, 0, roll}).Moved(at);
}

std::map<std::string, Good> Items() {
    const Mesh drop =
        Lens({{0, .16f}, {-.1f, -.02f}, {0, -.12f}, {.1f, -.02f}}, {0, -.02f}, .04f, White, 0x9fe0ff);
    // Throws if there is no such weapon. The sword is lowered before it is scaled, so the shift of
    // .34 shrinks to .17 with it; depth is cut to a fifth so that it lies flat on the ticket.
    const Mesh sword = Weapons().at("Sword101").Turned({0, -90, 0}).Moved(Up * -.34f).Scaled({.5f, .5f, .2f});
    // Rainbow is a function and so picks the whetstone that changes colour along its length; the
    // plain numbers pick the other.
    return {
        {"items/Material1", {Whetstone(0xa0a8b4, Timber)}},
        {"items/Material2", {Whetstone(0x4a8cf0, Timber, drop)}},
        {"items/Material3", {Whetstone(0xff8a3a, 0x6a2a2c, ClawMarks())}},
        {"items/Material4", {Whetstone(0xc8d8f8, 0x3a4a8a, Moon(.15f, 0xffe070).Scaled({1, 1, .3f}))}},
        {"items/Material5", {Whetstone(&Rainbow, 0x6a3a8a, Star(.14f))}},
        {"items/TicketWeapon", {Ticket(0xb088f0, 0xf0e8ff, sword.Turned({0, 0, -45}))}},
        {"items/TicketSearch", {Ticket(0x4cb878, 0xe8ffe8, Skull())}},
        {"items/TicketFeather", {Feather()}},
        {"items/Recipe", {Scroll()}},
        {"items/Find", {Pouch()}},
        {"items/Slot", {Cards()}},
        {"items/Exp", {Medal()}},
        {"relics/OldCompass", Compass()},
        {"relics/DragonScale", DragonScales()},
        {"relics/FirstStar", FirstStar()},
        {"tools/Basket", {Basket()}},
        {"tools/FishingRod", {Angling()}},
        {"currencies/Gem", {Gem()}},
        {"currencies/GuildCoin", {Coins()}},
        {"store/Gems1", {Gems({{-.2f, 0, 0, 20}, {.24f, -.04f, -.1f, -24}})}},
        {"store/Gems2", {Gems({{-.34f, 0, 0, 24}, {.34f, 0, 0, -24}, {0, .3f, 0, 8}, {0, -.02f, -.3f, -6}})}},
        {"store/Gems3", {ChestOfGems()}},
        {"store/Bonus", {Present()}}};
}

}
