#include "tools/models/areas/Props.h"
#include "tools/models/kit/Output.h"
#include "tools/models/kit/Shapes.h"
#include "tools/models/pictures/Cast.h"
#include "tools/models/things/Things.h"

// The actors and backdrops of the story scenes.
namespace Models::Cast {

using namespace People;

namespace {

const std::string Folder = BuiltIn + "skits/pictures/";
constexpr int BackdropWidth = 720, BackdropHeight = 1560;

// One whole figure for each mood, all from the same place.
void WriteActor(const std::string& name, const Person& who) {
    const Posture downcast{.Body = {6, 0, 0}, .Head = {12, 0, 0}, .Right = {-.02f, -.2f, .16f}};
    const std::tuple<const char*, Posture, Expression> moods[] = {{"Calm", {}, Calm},
                                                                  {"Happy", Waving(.2f), Happy},
                                                                  {"Sad", downcast, Sad},
                                                                  {"Keen", Cheering(.02f), Shouting}};
    for (auto [mood, posture, face] : moods) {
        posture.Facing = 20;
        Studio studio;
        studio.Add(who.Figure(who.PoseIn(posture), face));
        studio.Add(BlobShadow(.42f), {.Place = Up * -.03f, .Scale = {1, 1, 2}});
        studio.View = 12;
        studio.Frame({0, .98f, 0}, 1.1f, 3);
        WritePicture(Folder + name + mood, studio.Shoot(600, 840));
    }
}

void WriteActors() {
    WriteActor("Olga", Olga);
    WriteActor("Toto", Toto);
    WriteActor("Leene", Leene);
    WriteActor("Sedo", Sedo);
    WriteActor("Garo", Garo);
    for (const auto& [mood, clip, part] : {std::tuple("Calm", "Idle0", 0.f), {"Happy", "Roar", .5f}}) {
        Studio studio;
        Put(studio, "Polka", clip, part, {}, 1, Right);
        studio.View = 12;
        studio.Frame({0, .65f, 0}, 1, 5);
        WritePicture(Folder + "Polka" + mood, studio.Shoot(512, 512));
    }
}

Studio SleepingDragon() {
    Studio studio;
    Put(studio, "Dragonet", "Idle0", 0, Up * .001f, 1.5f, Right);
    // Its eyes are painted on: lids cover them.
    const vec3 head(.1f, 1.31f, -.11f);
    for (const vec3& way : {vec3(.17f, .18f, -.97f), vec3(.94f, .18f, -.27f)}) {
        const vec3 lid = head + way * .46f, aside = normalize(cross(Up, way)) * .1f;
        Put(studio, Ball(head + way * .3f + Up * .06f, .19f, 0xf2683e, 16), {});
        Put(studio, Horn(lid - aside, head + way * .54f - Up * .08f, lid + aside, {.012f, .012f}, 0x2b2038),
            {});
    }
    return studio;
}

// Afloat, with the island on its back.
void WriteDragon() {
    Seed(13);
    Studio studio;
    studio.Add(SleepingDragon().Shown,
               {.Place = {-.68f, .48f, 0}, .Turn = glm::angleAxis(glm::radians(-62.f), vec3(0, 0, 1))});
    const Leaves green{0x3f9a52, 0x9ade6a};
    const vec3 island(-.48f, 1.08f, -.1f);
    Put(studio, Ball({}, {.62f, .14f, .42f}, 0x8fd060, 16), island);
    Put(studio, Tree(green, Seen::FromAfar), island + vec3(-.4f, .06f, 0), .1f);
    Put(studio, Tree(green, Seen::FromAfar), island + vec3(-.2f, .1f, .15f), .12f);
    Put(studio, House({}), island + vec3(-.05f, .09f, -.2f), .08f, -15);
    Put(studio, Lighthouse(), island + vec3(.25f, .09f, -.15f), .05f);
    studio.View = 12;
    studio.Frame({0, 1.05f, 0}, 1.3f, 8);
    WritePicture(Folder + "Dragon", studio.Shoot(900, 900));
}

void WritePot() {
    Studio studio;
    Put(studio, CookingPot().Smoothed(), {});
    studio.Add(BlobShadow(.5f), {.Place = Up * -.03f, .Scale = {1, 1, 2}});
    studio.Frame({0, .42f, 0}, .56f, 14);
    WritePicture(Folder + "Pot", studio.Shoot(512, 512));
}

// What everybody dreams at the end: the dragon behind them, and one pot for all. The player stands in front.
void WriteDream() {
    Studio studio = Near(Place::Valley, 8, 68);
    studio.Eye = {8, 3, -8};
    studio.Looks = {8, 0, 0};
    studio.Add(SleepingDragon().Shown, {.Place = {8.3f, -.4f, 9}, .Scale = vec3(4.4f)});
    Put(studio, CookingPot().Smoothed(), {8, 0, -.5f}, 1.2f);
    const std::tuple<const Person&, Posture, vec3, Side> guests[] = {
        {Olga, Waving(.2f), {6.4f, 0, 1.8f}, Right},   {Leene, Waving(.1f), {7.2f, 0, 1.3f}, Right},
        {Toto, Cheering(.02f), {8.1f, 0, 1.5f}, Left}, {Jin, Cheering(.1f), {9, 0, 1.2f}, Left},
        {Meifa, Waving(.2f), {9.7f, 0, .4f}, Left},    {Sedo, Waving(.1f), {6.f, 0, .2f}, Right},
        {Garo, Waving(.1f), {9.8f, 0, 1.9f}, Left}};
    for (const auto& [who, posture, place, side] : guests) Put(studio, who, posture, Happy, place, side);
    Put(studio, "Polka", "Roar", .5f, {9.2f, 0, -.9f}, .8f);
    studio.Add(BlobShadow(.45f), {{6.9f, 0, -.8f}});
    WriteBackdrop(Folder + "Dream", studio.Shoot(BackdropWidth, BackdropHeight));
}

// Rows of round clouds, the nearer ones lower and larger.
vec4 CloudsAt(vec2 at, float top, int rows) {
    vec4 color{1, 1, 1, 0};
    for (int row = 0; row < rows; ++row) {
        const float puffs = 5.5f - row * .7f, along = at.x * puffs + row * .37f;
        const float side = glm::fract(along) * 2 - 1;
        const float edge = top * (1 - row / (rows + .6f)) + std::sqrt(1.1f - side * side) * .17f / puffs +
                           Wave(at.x + row * .3f) * .008f;
        const vec3 shade = mix(Rgb(0xffffff), Rgb(0xb8d4f4), glm::clamp((edge - at.y) * 7, 0.f, 1.f));
        const float cover = Inside(at.y - edge, .002f);
        color = {mix(color.a > 0 ? vec3(color) : shade, shade, cover), std::max(color.a, cover)};
    }
    return color;
}

void WriteBackdrops() {
    WriteBackdrop(Folder + "Sky", Paint(BackdropWidth, BackdropHeight, [](vec2 at) {
                      const vec3 sky = mix(Rgb(0xffeccc), Rgb(0x3f94ec), glm::smoothstep(.4f, .9f, at.y));
                      const vec4 clouds = CloudsAt(at, .5f, 5);
                      return vec4(mix(sky, vec3(clouds), clouds.a), 1);
                  }));
    WritePicture(Folder + "Clouds",
                 Paint(BackdropWidth / 2, BackdropHeight / 2, [](vec2 at) { return CloudsAt(at, .39f, 4); }));
    const std::tuple<const char*, Place, float> places[] = {{"Guild", Place::Town, -11},
                                                            {"Harbour", Place::Town, 1},
                                                            {"Gate", Place::Meadow, 11},
                                                            {"Wood", Place::Wood, 3},
                                                            {"Valley", Place::Valley, 8}};
    for (const auto& [name, place, x] : places) {
        Studio studio = Near(place, x, 62);
        studio.Eye = {x, 2.4f, -8};
        studio.Looks = {4, 0, 0};
        WriteBackdrop(Folder + name, studio.Shoot(BackdropWidth, BackdropHeight));
    }
}

const Work s_actors(&WriteActors), s_dragon(&WriteDragon), s_pot(&WritePot), s_dream(&WriteDream),
    s_backdrops(&WriteBackdrops);

}

}
