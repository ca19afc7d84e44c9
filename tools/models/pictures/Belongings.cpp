/*
 * Draws weapons, clothes and goods as square icons, and the drops of the field once more in the
 * metal of their rarity. A Presented function turns a mesh to its best view and gives it a
 * surface; WriteThing then sets the outline, lets Fitted shoot the picture and writes it. For
 * drops, Gilded comes in between and recolours its own copy of the parts. The Work objects at the
 * end take the four writers.
 */
#include <algorithm>

#include "tools/models/goods/Goods.h"
#include "tools/models/kit/Output.h"
#include "tools/models/kit/Shapes.h"
#include "tools/models/pictures/Cast.h"
#include "tools/models/things/Things.h"
#include "tools/models/things/Weapons.h"

// Whatever one can own, alone, as its card shows it. What has a model is shown by that: a new thing gets its
// picture with it.
namespace Models::Cast {

using namespace People;

namespace {

void WriteThing(const std::string& path, Parts thing, float tilt, int size = 192) {
    // Only the first part is measured, so the main shape has to come first; gloss and steam do not
    // change the outline.
    const vec3 extent = ExtentOf(thing[0].Shape).Size();
    // Fitted makes small and large things fill the card alike, so the line must grow with the
    // thing: one that is 2 high and 1 wide gets .014 * 2 = .028. An outline of 0 stays 0.
    for (Part& part : thing)
        if (part.Surface.Outline > 0) part.Surface.Outline = .014f * std::max(extent.x, extent.y);
    WritePicture(BuiltIn + path, Fitted({.Shown = std::move(thing)}, size, tilt));
}

// What is long leans to the right, so that it fills the card and leaves room for its cost.
Parts PresentedWeapon(const std::string& name) {
    const Mesh weapon = Displayed(name);
    const vec3 size = ExtentOf(weapon).Size();
    // What is less than one and a half times as high as wide stays upright: at .6 wide and .8
    // high, .8 < .9 holds.
    if (size.y < size.x * 1.5f) return {{weapon, ThingLook}};
    const auto byHeight = [](const Vertex& vertex) { return vertex.Place.y; };
    const auto [foot, tip] = std::ranges::minmax(weapon.Vertices, {}, byHeight);
    const vec3 along = tip.Place - foot.Place;
    // The arc tangent is the lean from upright, in degrees. A weapon that leans by 45 is turned
    // back by 8, one that stands straight by -37, and both end at a lean of 37.
    return {{weapon.Turned({0, 0, glm::degrees(std::atan2(along.x, along.y)) - 37}), ThingLook}};
}

// From the side on which it is worn.
Parts PresentedAccessory(const Mesh& accessory) {
    const vec3 size = ExtentOf(accessory).Size(), middle = ExtentOf(accessory).Middle();
    const bool isInFront = std::max(std::abs(middle.x), middle.z) < .15f,
               isLong = size.z > .5f && size.z > size.x;
    // A thing whose middle is at x 0 and z .3 is worn behind and gets 180 + 0, which shows its
    // back; the 25 degrees added below give it some depth. What is long ignores this and takes
    // -68.
    const float side = isInFront ? 0 : 180 + glm::degrees(std::atan2(-middle.x, middle.z));
    return {{accessory.Turned({0, isLong ? -68 : side + 25, 0}), ThingLook}};
}

// A pair, fingers up.
Mesh Gloves(const Mesh& arms) {
    const vec3 fingers = normalize(vec3(.66f, -.75f, 0));
    const Mesh glove = arms.Where([&](vec3 at) { return at.x > 0 && dot(at, fingers) > -.3f; });
    // The order matters: the hand is first brought near the origin, so that it turns about itself,
    // and only then pushed aside, so that its mirror image lands next to it.
    return glove.Moved({-.35f, -.64f, 0})
        .Turned(quat(fingers, normalize(vec3(-.25f, 1, 0))))
        .Moved({.085f, 0, 0})
        .WithMirrorImage();
}

Parts PresentedGarment(Outfit outfit, const std::string& slot) {
    Garment garment = Garments(outfit).at(slot);
    // Where the player's skin would show there is leather.
    for (vec4& pixel : garment.Painted.Pixels)
        if (pixel.a < .5f) pixel = Tone(0xa8683c).Value;
    const Mesh shape = slot == "Arms" ? Gloves(garment.Shape) : garment.Shape;
    return {{shape.Turned({0, 25, 0}), {"", Shader::Unit, Share(garment.Painted), .009f, {.2f, .12f, .14f}}}};
}

// Steam may stay empty, as it does for the balls of experience below; an empty part adds no
// vertices to what Fitted measures.
Parts PresentedGood(const Good& good) {
    return {{good.Shape, ThingLook},
            {good.Gloss, {"Gloss", Shader::Plain}},
            {good.Steam, {"Steam", Shader::Effect}}};
}

void WriteWeapons() {
    for (const auto& [name, mesh] : Weapons()) WriteThing("icons/weapons/" + name, PresentedWeapon(name), 8);
}

void WriteClothes() {
    for (const auto& [name, mesh] : Accessories())
        WriteThing("icons/accessories/" + name, PresentedAccessory(mesh), 16);
    for (const Outfit outfit : {Outfit::Traveller, Outfit::Knight, Outfit::Dragon})
        for (const char* slot : {"Chest", "Arms", "Pants", "Boots"})
            WriteThing(std::string("icons/armor/") + OutfitNames[int(outfit)] + slot,
                       PresentedGarment(outfit, slot), 8);
}

// A name may carry its own folder: relics/FirstStar ends up under icons/relics.
void WriteGoods() {
    for (const auto& goods : {Ingredients(), Dishes(), Items()})
        for (const auto& [name, good] : goods) WriteThing("icons/" + name, PresentedGood(good), 24);
}

// What lies in the field tells its kind and, by its metal, its rarity: which one it is, only who takes it
// sees.
Parts Gilded(Parts thing, Rarity rarity) {
    // The dark and the light end of a metal, picked by the rarity's number. Rainbow reads no row,
    // as its colour comes from the place.
    constexpr int metals[][2] = {
        {0x7a4a28, 0xf0c898}, {0x5a6a88, 0xffffff}, {0xa85a10, 0xfff0a0}, {0x1f8a94, 0xe8fffa}, {0, 0}};
    const auto gilded = [&](vec4 color, float at) {
        // The weights add up to 1, so a grey of .525 lies midway between .1 and .95 and gets the
        // even mix of both ends. Alpha is kept, so that see-through places stay so.
        const float light = smoothstep(.1f, .95f, dot(vec3(color), vec3(.3f, .55f, .15f)));
        const vec3 metal = rarity == Rarity::Rainbow
                               ? Rainbow(at) * mix(.6f, 1.25f, light)
                               : mix(Rgb(metals[int(rarity)][0]), Rgb(metals[int(rarity)][1]), light);
        return vec4(metal, color.a);
    };
    for (Part& part : thing) {
        if (part.Surface.Texture) {
            // The parts are a copy, but their texture is only pointed to. Without a copy of the
            // pixels the next rarity would start from metal already laid on.
            Picture painted = *part.Surface.Texture;
            // The place runs through the rows from 0 to 1: in 100 by 100 pixels, number 5000 gets
            // .5.
            for (size_t i = 0; i < painted.Pixels.size(); ++i)
                painted.Pixels[i] = gilded(painted.Pixels[i], float(i) / float(painted.Pixels.size()));
            part.Surface.Texture = Share(std::move(painted));
        } else {
            const Extent extent = ExtentOf(part.Shape);
            for (Vertex& vertex : part.Shape.Vertices)
                vertex.Color = gilded(vertex.Color, (vertex.Place.y - extent.Low.y) / extent.Size().y);
        }
    }
    return thing;
}

void WriteDrops() {
    // One thing speaks for its kind. It is prepared once and serves for each rarity, since Gilded
    // takes it by value.
    const std::pair<std::string, Parts> kinds[] = {
        {"Weapon", PresentedWeapon("Sword101")},
        {"Armor", PresentedGarment(Outfit::Knight, "Chest")},
        {"Accessory", PresentedAccessory(Accessories().at("FeatherCap"))},
        {"Relic", PresentedGood(Items().at("relics/FirstStar"))},
        {"Ticket", PresentedGood(Items().at("items/TicketWeapon"))}};
    for (const auto& [kind, thing] : kinds)
        for (int i = 0; i < int(std::size(RarityNames)); ++i)
            WriteThing("field/drops/icons/" + kind + RarityNames[i], Gilded(thing, Rarity(i)), 12, 128);

    const std::pair<const char*, int> experience[] = {{"Blue", 0x3f9cf0}, {"Green", 0x4cc46a},
                                                      {"Red", 0xff6a48},  {"Silver", 0xc8d4e4},
                                                      {"Gold", 0xffc030}, {"Rainbow", 0}};
    for (const auto& [name, color] : experience) {
        const Mesh ball = Ball({}, .5f, 0, 24).Shaded([&](const Vertex& vertex) {
            // A colour of 0 marks the rainbow ball, which is coloured by height instead.
            const vec3 own = color ? Rgb(color) : Rainbow(vertex.Place.y);
            return mix(own, vec3(1), .55f * smoothstep(-.2f, 1.f, vertex.Normal.y));
        });
        WriteThing(std::string("field/drops/icons/Ball") + name,
                   PresentedGood({ball, Gloss({-.18f, .24f, -.5f}, {.1f, .06f}, 40)}), 12, 128);
    }
}

const Work s_weapons(&WriteWeapons), s_clothes(&WriteClothes), s_goods(&WriteGoods), s_drops(&WriteDrops);

}

}
