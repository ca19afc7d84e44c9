#include "tools/models/things/Things.h"

#include "tools/models/areas/Props.h"
#include "tools/models/kit/Shapes.h"

namespace Models {

namespace {

Mesh FruitBush(const Mesh& fruit, int dark, int light) {
    Mesh bush;
    for (const vec4& ball : {vec4(0, .5f, .05f, .36f), vec4(-.3f, .26f, 0, .28f), vec4(.3f, .28f, 0, .3f),
                             vec4(0, .22f, -.16f, .26f)})
        bush += Ball(ball, ball.w, 0).Shaded([=](const Vertex& vertex) {
            return mix(Rgb(dark), Rgb(light), vertex.Place.y);
        });
    for (const vec3& at : {vec3(-.13f, .66f, -.25f), vec3(.2f, .52f, -.27f), vec3(-.38f, .36f, -.24f),
                           vec3(.02f, .28f, -.42f), vec3(.43f, .26f, -.26f)})
        bush += fruit.Moved(at);
    return bush;
}

Mesh Tomatoes() {
    return FruitBush(
        Ball({}, {.1f, .09f, .1f}, 0xf04a38, 8) + Lens(StarEdge(5, .06f, .025f), {}, .02f, 0x62b04a, 0x62b04a)
                                                      .Turned({70, 0, 0})
                                                      .Moved({0, .085f, -.02f}),
        0x2f8f52, 0x9ad84e);
}

Mesh Cabbage() {
    return Ball({0, .13f, 0}, {.13f, .12f, .13f}, 0xb8e878, 8) +
           Ball({.1f, .09f, 0}, {.06f, .1f, .11f}, 0x6cbc52, 6).Circled(5);
}

Mesh Beehive() {
    Mesh hive = Ball({0, .2f, -.15f}, {.05f, .05f, .03f}, 0x6a4420, 6);
    for (const vec2& ring : {vec2(.07f, .14f), vec2(.18f, .18f), vec2(.29f, .15f), vec2(.38f, .09f)})
        hive += Ball({0, ring.x, 0}, {ring.y, .075f, ring.y}, 0xf0b040, 10);
    return hive;
}

}

// What grows at a place is to be seen there, all of it.
Mesh TomatoBush() {
    return Tomatoes() + Cabbage().Moved({-.52f, 0, -.4f}) + Cabbage().Scaled(.85f).Moved({.56f, 0, -.42f});
}

Mesh PepperBush() {
    const Mesh pepper = Horn({0, .09f, 0}, {.02f, -.02f, 0}, {-.05f, -.14f, 0}, {.05f, .006f}, 0xf23a2a, 6) +
                        Horn({0, .08f, 0}, {0, .12f, 0}, {.03f, .16f, 0}, {.026f, .01f}, 0x62b04a, 5, 3);
    return FruitBush(pepper, 0x5f7a3a, 0xc8c85a) + Tomatoes().Scaled(.5f).Moved({.6f, 0, -.3f});
}

Mesh SaltRock() {
    Seed(12);
    return Rock({.9f, .3f, .6f}, 0x8a90c0, 0xdfe8ff) +
           Crystals(0xf6f0ff).Scaled(.62f).Moved({-.05f, .16f, .02f}) +
           Crystals(0xffdfe8).Scaled(.36f).Moved({.36f, .08f, -.12f});
}

Mesh MushroomRing() {
    Mesh ring = Beehive().Moved({.66f, 0, -.2f});
    for (int i = 0; i < 5; ++i)
        ring += Toadstool(i % 2 ? 0xc8844a : 0xe8a858)
                    .Scaled(.65f + .13f * (i * 3 % 5))
                    .Moved(OnGround(Round(i / 5.f + .1f) * vec2(.42f, .36f)));
    return ring;
}

Mesh Pond() {
    Seed(7);
    const auto lying = [](const Mesh& mesh, float height) {
        return mesh.Turned({90, 0, 0}).Moved(Up * height);
    };
    Mesh pond = lying(Disc({.95f, .8f}, 0x2f9ee8, 0x7fe3f0, 16), .03f);
    pond += lying(Disc({.24f, .1f}, 0x1f68a8, 0x1f68a8) +
                      Fan({{.14f, .1f}, {.14f, -.1f}}, 0x1f68a8, 0x1f68a8).Moved({.2f, 0, 0}),
                  .04f);
    for (int i = 0; i < 12; ++i)
        pond += Ball(OnGround(Round(i / 12.f) * vec2(.98f, .84f), .02f),
                     vec3(1, .55f, .9f) * Among(.15f, .24f), Rgb(0xc4c6d0) * Among(.85f, 1.05f), 6);
    for (const vec3& tip : {vec3(-.85f, .7f, .6f), vec3(-.65f, .85f, .7f), vec3(-.5f, .6f, .75f)})
        pond += Spike(tip * vec3(.9f, 0, 1), tip + Up * .1f, .025f, 0x62b04a) +
                Ball(tip - Up * .08f, {.035f, .1f, .035f}, 0x8a5c3e, 6);
    return pond;
}

Mesh FishingRod() {
    const vec3 tip(0, 1.15f, -.2f), bob = tip + Turn({55, 0, 0}) * Up * -1.02f;
    return Horn(Up * -.15f, Up * .7f, tip, {.022f, .006f}, 0xd8b060, 5) +
           Rod(tip, bob, .002f, 0xffffff, 3).Smoothed() + Ball(bob, .045f, 0xf04a38, 6);
}

Mesh CookingPot() {
    Mesh pot =
        Lathe({{0, .18f}, {.3f, .22f}, {.44f, .45f}, {.38f, .72f}, {.44f, .76f}, {.36f, .75f}}, 0x565e78)
            .Smoothed() +
        Lathe({{.38f, .72f}, {0, .73f}}, 0xffb040) +
        Rod({.25f, .25f, 0}, {.36f, 0, 0}, .04f, Iron).Circled(3);
    for (const vec4& bit : {vec4(.15f, .74f, -.1f, 0), vec4(-.16f, .74f, 0, 1), vec4(0, .74f, .15f, 0)})
        pot += Ball(bit, .07f, bit.w ? 0x8fd060 : 0xf04a38, 6);
    return pot;
}

Mesh TreasureBox(Rarity rarity, float open) {
    constexpr int colors[][2] = {{0xb98550, 0x7a8498},
                                 {0x5a86c8, 0xe8f0f8},
                                 {0xd8483a, 0xffd040},
                                 {0x2aa8a0, 0xd9fff6},
                                 {0, 0xfff0a0}};
    const int wood = colors[int(rarity)][0], metal = colors[int(rarity)][1];
    const auto painted = [&](const Mesh& planks) {
        if (rarity != Rarity::Rainbow) return planks;
        return planks.Shaded(
            [](const Vertex& vertex) { return Rainbow(vertex.Place.x * .9f + vertex.Place.y * .3f); });
    };
    // Half a barrel between two values of x.
    const auto arch = [](float from, float to, float radius, int color) {
        const Mesh barrel = Rod({from, 0, 0}, {to, 0, 0}, radius, color, 16);
        return barrel.Where([](vec3 at) { return at.y > 0; }) +
               Box({(from + to) / 2, -.02f, 0}, {to - from, .02f, 2 * radius}, color);
    };
    Mesh box, lid;
    for (float x = -.5f; x < .45f; x += .125f) {
        box += painted(Box({x + .0625f, 0, 0}, {.125f, .46f, .64f}, wood));
        lid += painted(arch(x, x + .125f, .32f, wood));
    }
    box += Box({.41f, -.01f, 0}, {.12f, .47f, .69f}, metal).WithMirrorImage() +
           Box({0, .41f, 0}, {1.05f, .06f, .7f}, metal);
    box += Box({0, .47f, 0}, {.92f, .005f, .56f}, 0xfff0a0);
    lid += arch(.35f, .47f, .345f, metal).Moved(Up * -.012f).WithMirrorImage() +
           Ball({0, -.03f, -.35f}, {.11f, .13f, .04f}, metal) +
           Ball({0, -.04f, -.385f}, {.03f, .05f, .015f}, 0x3a2c3c, 6);
    return box + lid.Moved({0, 0, -.33f}).Turned({open * 105, 0, 0}).Moved({0, .49f, .33f});
}

}
