#include "tools/models/things/Weapons.h"

#include "tools/models/kit/Shapes.h"

namespace Models {

namespace {

constexpr int Steel = 0xdfe9f5, Gold = 0xffc84a, Wood = 0xb98550, DarkWood = 0x74492f, Iron = 0x6a7490,
              Ivory = 0xfff3d6;
constexpr int Water = 0x5cc0ff, Fire = 0xff7040, Wind = 0x6ad888, Light = 0xffe88a, Dark = 0x9a62d8;

// Flat things are drawn as the viewer sees them, and carried with their edge forwards.
Mesh EdgeOn(const Mesh& mesh) { return mesh.Turned({0, 90, 0}); }

Mesh Shaft(float from, float to, float radius, int color) {
    return Rod(Up * from, Up * to, radius, color).Smoothed();
}

Mesh Star(vec3 at, float size, int color) {
    return Lens(StarEdge(5, size, size / 2), {}, size * .6f, 0xffffff, color).Moved(at);
}

Mesh Sword(float length, float wide, int edge, int guard, float curve = 0) {
    const Mesh blade = Lens({{-wide * .8f, .1f},
                             {-wide, length * .45f},
                             {-wide, length * .8f},
                             {0, length},
                             {wide, length * .8f},
                             {wide, length * .45f},
                             {wide * .8f, .1f}},
                            {0, length / 2}, .05f, 0xffffff, edge);
    const Mesh bent =
        blade.Changed([=](Vertex& vertex) { vertex.Place.x -= curve * vertex.Place.y * vertex.Place.y; });
    const Mesh hilt =
        Horn({0, .08f, 0}, {wide + .04f, .06f, 0}, {wide + .09f, .14f, 0}, {.035f, .018f}, guard, 6, 3)
            .WithMirrorImage();
    return EdgeOn(bent + hilt + Ball({0, .1f, 0}, .042f, edge, 6)) + Shaft(-.1f, .08f, .022f, DarkWood) +
           Ball({0, -.11f, 0}, .036f, guard, 6);
}

Mesh Katana(int blade, int edge, int grip) {
    const Mesh steel = Lens(
        {{-.025f, .08f}, {-.04f, .45f}, {-.085f, .8f}, {-.13f, 1}, {-.02f, .86f}, {.03f, .45f}, {.04f, .08f}},
        {-.005f, .45f}, .04f, blade, edge);
    return EdgeOn(steel) + Ball({0, .08f, 0}, {.07f, .016f, .08f}, Gold, 8) + Shaft(-.17f, .08f, .026f, grip);
}

Mesh Shield(bool round, int face, int rim, const Mesh& emblem) {
    const std::vector<vec2> edge =
        round ? StarEdge(7, .27f, .27f)
              : std::vector<vec2>{{0, .31f},  {-.24f, .25f}, {-.25f, 0}, {-.16f, -.22f},
                                  {0, -.36f}, {.16f, -.22f}, {.25f, 0},  {.24f, .25f}};
    const Mesh shield = Lens(edge, {}, .07f, rim, rim) +
                        Lens(edge, {}, .13f, face, face).Scaled({.82f, .84f, 1}).Moved({0, 0, -.012f});
    return (shield + emblem.Moved({0, 0, -.075f})).Moved({0, 0, -.09f});
}

Mesh Crescent(float radius, int color) {
    const Mesh half = Horn({0, -radius, 0}, {radius * 1.7f, -radius * .7f, 0}, {radius * .6f, radius, 0},
                           {radius * .3f, .003f}, color, 6, 6);
    return half.WithMirrorImage();
}

Mesh Staff(int wood, const Mesh& head) {
    return Shaft(-.5f, .62f, .024f, wood) + head.Turned({0, 45, 0}).Moved(Up * .74f);
}

Mesh Mace(const Mesh& head) {
    return Shaft(-.12f, .5f, .024f, DarkWood) + Ball({0, -.12f, 0}, .036f, Gold, 6) + head.Moved(Up * .56f);
}

Mesh Bow(int wood, const Mesh& tip) {
    const Mesh limb = Horn({}, {0, .32f, -.03f}, {0, .46f, .19f}, {.034f, .014f}, wood, 6, 5) +
                      EdgeOn(tip).Moved({0, .46f, .19f});
    return limb + limb.Scaled({1, -1, 1}) + Shaft(-.07f, .07f, .038f, DarkWood) +
           Shaft(-.46f, .46f, .004f, Ivory).Moved({0, 0, .19f});
}

Mesh Broom(int stick, int straw, int ribbon) {
    return Shaft(-.3f, .6f, .022f, stick) + Hoop(.06f, .022f, ribbon, 8).Moved(Up * .6f) +
           Lathe({{0, .52f}, {.06f, .56f}, {.055f, .62f}, {.14f, .78f}, {.15f, .96f}, {0, .93f}}, straw, 9)
               .Smoothed();
}

Mesh Hammer(float size, int head, int bands) {
    const Mesh half = Lathe({{.12f, 0}, {.11f, .14f}}, head, 8) +
                      Lathe({{.11f, .14f}, {.14f, .15f}, {.14f, .22f}, {0, .23f}}, bands, 8);
    return Shaft(-.18f, .66f, .028f, Wood) +
           (half + half.Scaled({1, -1, 1})).Smoothed().Scaled(size).Turned({90, 0, 0}).Moved(Up * .66f);
}

Mesh Pistol() {
    const Mesh barrel = Lathe({{0, -.04f}, {.045f, -.02f}, {.035f, .3f}, {.075f, .42f}, {0, .38f}}, Gold, 8)
                            .Smoothed()
                            .Moved({0, 0, .08f});
    return barrel + Horn({0, .2f, .04f}, {0, -.04f, .09f}, {0, -.05f, -.08f}, {.035f, .04f}, DarkWood) +
           Ball({0, -.05f, -.09f}, .045f, Gold, 6);
}

Mesh Book(int cover, int emblem) {
    const Mesh half = Box({.11f, -.15f, 0}, {.22f, .3f, .02f}, cover) +
                      Box({.1f, -.135f, .028f}, {.19f, .27f, .04f}, Ivory);
    return (half.Smoothed() + Star({.11f, 0, -.018f}, .065f, emblem))
        .Turned({0, -24, 0})
        .WithMirrorImage()
        .Turned({-20, 0, 0})
        .Moved({0, .1f, -.09f});
}

Mesh Lyre() {
    Mesh side = Horn({}, {.26f, .04f, 0}, {.12f, .32f, 0}, {.04f, .025f}, Gold) +
                Horn({.12f, .32f, 0}, {.09f, .4f, 0}, {.17f, .44f, 0}, {.025f, .012f}, Gold);
    side += Rod({0, .35f, 0}, {.12f, .35f, 0}, .016f, DarkWood).Smoothed();
    for (const float x : {.022f, .066f}) side += Shaft(.02f, .35f, .003f, Ivory).Moved({x, 0, 0});
    return side.WithMirrorImage().Moved({0, -.04f, -.05f});
}

Mesh Flute() {
    Mesh flute =
        Lathe({{0, -.14f}, {.024f, -.13f}, {.03f, .32f}, {.065f, .42f}, {0, .39f}}, Ivory, 8).Smoothed();
    for (const float y : {-.08f, .12f, .3f}) flute += Hoop(.03f, .01f, 0x3fb6c6, 8).Moved(Up * y);
    return flute.Turned({-50, 0, 0});
}

Mesh Orb(int color, int claws) {
    const Mesh ball = Ball({0, .19f, 0}, .125f, 0, 12).Shaded([=](const Vertex& vertex) {
        return mix(Rgb(color), vec3(1), smoothstep(.3f, 1.1f, vertex.Normal.y));
    });
    return (ball +
            Horn({0, .03f, 0}, {.17f, .05f, 0}, {.13f, .22f, 0}, {.028f, .006f}, claws, 5, 4).Circled(4))
        .Moved({0, 0, -.04f});
}

std::map<std::string, Mesh> MakeWeapons() {
    const Mesh knob = Ball({}, .024f, DarkWood, 6);
    const Mesh flange =
        Lens({{0, -.13f}, {.13f, -.04f}, {.13f, .05f}, {0, .14f}}, {.04f, 0}, .05f, Steel, Light);
    const Mesh bell =
        Lathe({{0, -.02f}, {.17f, -.06f}, {.12f, .02f}, {.1f, .15f}, {0, .2f}}, Gold).Smoothed() +
        Star({0, .26f, 0}, .06f, Light);
    const Mesh drop = Lathe({{0, -.1f}, {.08f, -.06f}, {.09f, .01f}, {0, .18f}}, Water, 8).Smoothed();
    return {
        {"Sword101", Sword(.82f, .06f, Steel, Gold)},
        {"Sword102", Sword(.88f, .055f, Water, Steel, .16f)},
        {"Sword103", Sword(1, .07f, Fire, Gold)},
        {"Sword104", Sword(1.08f, .115f, Dark, Ivory, .05f)},
        {"Shield201", Shield(true, Wood, Iron, Ball({}, {.07f, .07f, .04f}, Iron, 8))},
        {"Shield202", Shield(false, 0x3a68c0, Steel, Star({}, .11f, Steel))},
        {"Shield203", Shield(false, 0x39407a, Gold, Crescent(.1f, Light))},
        {"Staff301", Staff(Wood, Crescent(.11f, Wood) + Ball({}, .06f, Fire, 8))},
        {"Staff302", Staff(Ivory, drop + Hoop(.1f, .016f, Gold, 10).Moved(Up * -.1f))},
        {"Staff303", Staff(0x4a3c68, Crescent(.15f, Gold) + Ball({0, .01f, 0}, .09f, Dark))},
        {"Mace401", Mace(Shaft(-.42f, .08f, .07f, 0xf0cc90) + Shaft(.08f, .2f, .024f, DarkWood))},
        {"Mace402", Mace(flange.Circled(6))},
        {"Mace403", Mace(bell)},
        {"Bow501", Bow(Wood, knob)},
        {"Bow502", Bow(Wind, Lens({{0, -.04f}, {-.05f, .04f}, {0, .16f}, {.05f, .04f}}, {0, .04f}, .03f,
                                  0xffffff, Wind))},
        {"Bow503", Bow(Gold, Star({}, .09f, 0xff9cf0))},
        {"Katana601", Katana(0xe0b478, Wood, DarkWood)},
        {"Katana602", Katana(0xffffff, Water, 0x28407a)},
        {"Broom701", Broom(Wood, 0xf0d070, Wind)},
        {"Broom702", Broom(0x4a3c68, Dark, Fire)},
        {"Hammer801", Hammer(.85f, Iron, Fire)},
        {"Hammer802", Hammer(1.3f, 0xa89078, Gold)},
        {"Gun901", Pistol()},
        {"Book1001", Book(0x4fa860, Gold)},
        {"Book1002", Book(0x4a86d8, 0xc8f6ff)},
        {"Gakki1101", Lyre()},
        {"Gakki1102", Flute()},
        {"Orb1201", Orb(Water, Steel)},
        {"Orb1202", Orb(Dark, Gold)},
    };
}

}

const std::map<std::string, Mesh>& Weapons() {
    static const std::map<std::string, Mesh> all = MakeWeapons();
    return all;
}

}
