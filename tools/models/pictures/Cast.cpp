/*
 * Sets the stage for the pictures: who appears, where they stand and how the result is shot. Near
 * hands out a studio with an area already in it, Put and Shine add figures, things and effects,
 * and the caller shoots it. Fitted instead places the camera itself around whatever was added. The
 * areas are shared between pictures and made once per place; what callers receive is a copy.
 */
#include "tools/models/pictures/Cast.h"

#include <algorithm>
#include <mutex>

#include "tools/models/areas/Area.h"
#include "tools/models/creatures/Clay.h"
#include "tools/models/kit/Output.h"
#include "tools/models/things/Weapons.h"

namespace Models::Cast {

using namespace People;

namespace {

// Three palettes, in the order in which the people below take them: as their third, fourth and
// fifth value.
constexpr int Black = 0x40343c, Brown = 0x8a5230, Blond = 0xf0c860, Red = 0xd0583c, Blue = 0x6a88d0,
              White = 0xdcdce8;
constexpr int Hazel = 0x9a5c30, Azure = 0x3a82d8, Green = 0x3f9a62, Violet = 0x9a58c0;
constexpr int Fair = 0xffdcc0, Tanned = 0xf2c096, Bronze = 0xc88c5c;

}

const Person Hero{Man, Hair::Short, Brown, Green};
const Person Mage{Woman, Hair::Long, Blond, Azure, Fair, Face::Freckled};
const Person Knight{Small, Hair::Braids, Red, Violet, Fair, Face::Round, Outfit::Knight};

const Person Olga{Woman, Hair::Braids, Blond, Azure, Tanned, Face::Keen, Outfit::Knight, {"FeatherCap"}};
const Person Toto{Man, Hair::Short, White, Hazel, Fair, Face::Round, Outfit::Traveller, {"ChefHat"}};
const Person Leene{Woman, Hair::Long, Blue, Green, Fair, Face::Round, Outfit::Traveller, {"SunHat"}};
const Person Jin{Man, Hair::Wild, Brown, Azure, Bronze, Face::Keen, Outfit::Traveller, {"BluePack"}};
const Person Garo{Big, Hair::Short, Black, Hazel, Tanned, Face::Keen, Outfit::Knight};
const Person Meifa{Small,           Hair::Braids, Red, Violet, Fair, Face::Freckled, Outfit::Traveller,
                   {"RoundGlasses"}};
const Person Sedo{Man,        Hair::Wreath,   White,     Hazel,      Tanned,
                  Face::Aged, Outfit::Dragon, {"Beard"}, "Staff301", true};

Studio Near(Place place, float x, float view) {
    // In the order of the enum Place, whose value is the index here. A new place needs its maker
    // at the same position.
    static constexpr Area (*makers[])() = {&Town, &Meadow, &Wood, &Cave, &Valley};
    static std::once_flag once[std::size(makers)];
    static Studio sets[std::size(makers)];
    const auto i = size_t(place);
    // Pictures may ask for a place at the same time: one makes it, the others wait until it is
    // done. After that the set is only read.
    std::call_once(once[i], [&] {
        Area area = makers[i]();
        // What stands in front of the way would fill the picture.
        std::erase_if(area.Things, [](const Area::Thing& thing) { return thing.Place.z < WalkableFrom.y; });
        sets[i].Enter(area);
    });
    // Whichever picture has made the area, all go on from the same chance.
    Seed(11);
    // A copy, so that what a picture adds does not show up in the next one of the same place.
    Studio studio = sets[i];
    studio.Eye = {x, 1.9f, -6.2f};
    studio.Looks = {5, 0, 0};
    studio.View = view;
    return studio;
}

void Put(Studio& studio, const Person& who, const Posture& posture, Expression face, vec3 at, Side looks) {
    // Left is -1, so the scale mirrors the figure to make it look the other way. Depth is pressed
    // to .7.
    studio.Add(who.Figure(who.PoseIn(posture), face), {.Place = at, .Scale = {int(looks), 1, .7f}});
    studio.Add(BlobShadow(.45f), {at});
}

void Put(Studio& studio, const std::string& creature, const std::string& clip, float part, vec3 at,
         float size, Side looks) {
    const Model& model = Creatures::ModelOf(creature);
    // The creature must have a clip of this name, as what is found is used at once.
    const Pose pose = std::ranges::find(model.Clips, clip, &Clip::Name)->PoseAt(part);
    studio.Add(Posed(model.Meshes.at("Body"), model.Bones, pose),
               {.Place = at, .Scale = vec3(int(looks), 1, 1) * size});
    // Only what stands on the ground gets a shadow. The dragon of the films hovers at .1 and
    // higher and has none.
    if (at.y == 0) studio.Add(BlobShadow(.6f * size), {at});
}

void Put(Studio& studio, const Mesh& thing, vec3 at, float size, float turn) {
    studio.Add({{thing, ThingLook}}, {at, Turn(Up * turn), vec3(size)});
}

void Shine(Studio& studio, const Mesh& shape, vec3 at, vec3 size) {
    studio.Add({{shape, {"Effect", Shader::Effect}}}, {.Place = at, .Scale = size});
}

// Turns each vertex into the camera's view and takes the bounds there, because a tilted thing
// covers another area than its upright box. The middle is turned back into the world for the
// camera to look at. Half the larger span would just fit; .54 leaves a margin, so a span of 2 is
// framed with 1.08 to either side. The studio is taken by value, and the caller's view stays as it
// was.
Picture Fitted(Studio studio, int size, float tilt) {
    vec3 low(9), high(-9);
    const quat toCamera = inverse(Turn({tilt, 0, 0}));
    for (const Part& part : studio.Shown)
        for (const Vertex& vertex : part.Shape.Vertices) {
            const vec3 seen = toCamera * vertex.Place;
            low = min(low, seen);
            high = max(high, seen);
        }
    studio.View = 10;
    studio.Frame(inverse(toCamera) * ((low + high) / 2.f), std::max(high.x - low.x, high.y - low.y) * .54f,
                 tilt);
    return studio.Shoot(size, size);
}

Person Armed(Person who, std::string weapon) {
    who.Weapon = std::move(weapon);
    return who;
}

// Low starts at 9 and High at -9, so that the first vertex replaces both. This holds for places
// between -9 and 9; an empty mesh keeps the start values and has a size of -18.
Extent ExtentOf(const Mesh& mesh) {
    Extent extent;
    for (const Vertex& vertex : mesh.Vertices) {
        extent.Low = min(extent.Low, vertex.Place);
        extent.High = max(extent.High, vertex.Place);
    }
    return extent;
}

Mesh Displayed(const std::string& weapon) {
    const Mesh& held = Weapons().at(weapon);
    const vec3 size = ExtentOf(held).Size();
    // A book is looked into; what is flat is carried with its edge forwards.
    const float turn = weapon.starts_with("Book") ? 165 : size.z > size.x * 1.2f ? -68 : 18;
    return held.Turned({0, turn, 0});
}

// PNG keeps the transparency around a thing. A backdrop goes out as JPEG, which has no alpha.
void WritePicture(const std::string& path, const Picture& picture) {
    Write(path + ".picture.png", picture.Png());
}
void WriteBackdrop(const std::string& path, const Picture& picture) {
    Write(path + ".picture.jpg", picture.Jpeg());
}

}
