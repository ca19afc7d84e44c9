/*
 * Paints the art of cards by formula, pixel by pixel, without any mesh. Depth tells how far a
 * pixel lies inside the card's outline, and Deeper turns that into a soft mask; grounds, rims,
 * slots and costs are built from these two. WriteCards holds the colours and calls the writers,
 * and the name it passes becomes the start of the picture's name. The last pictures are plain
 * white, with their shape in alpha alone.
 */
#include "tools/models/kit/Output.h"
#include "tools/models/pictures/Cast.h"

// The grounds and frames of cards. Lengths are those of a card that is 168 wide.
namespace Models::Cast {

namespace {

const std::string Folder = BuiltIn + "ui/cards/art/";
const vec2 CardSize(168, 224);
const vec3 Night = Rgb(0x17303f);

using Steps = std::vector<int>;

// Runs through the colours evenly and needs at least two. With three, a part of .25 gives at = .5,
// halfway from the first to the second. Stopping at .999 keeps the index of the next colour in
// range.
vec3 Along(const Steps& steps, float part) {
    const float at = glm::clamp(part, 0.f, .999f) * float(steps.size() - 1);
    return mix(Rgb(steps[size_t(at)]), Rgb(steps[size_t(at) + 1]), at - std::floor(at));
}

// How far a place lies inside a rectangle with round corners.
float Depth(vec2 at, vec2 size = CardSize, float radius = 20) {
    // Measured from the centre of the nearest corner's circle. In the middle of a card this is
    // (-64, -92), so the depth is 20 - 0 + 64 = 84, half the width; at the very corner it is (20,
    // 20), and 20 - 28.3 puts the place outside.
    const vec2 beyond = glm::abs(at - .5f) * size - (size / 2.f - radius);
    return radius - length(glm::max(beyond, vec2(0))) - std::min(std::max(beyond.x, beyond.y), 0.f);
}

// Close to 1 where the depth is beyond the limit, close to 0 before it. One of these minus another
// leaves a band between two depths.
float Deeper(float depth, float than) { return Inside(than - depth, .8f); }

// Its edge lies under the frame, so that few pixels will do.
void WriteGround(const std::string& name, int middle, vec3 edge = Night) {
    WritePicture(Folder + name + "Ground", Paint(84, 112, [&](vec2 at) {
                     const float away = length((at - vec2(.5f, .54f)) * vec2(1.15f, 1.3f));
                     const vec3 lit = mix(Rgb(middle), vec3(1), .25f * (1 - glm::smoothstep(0.f, .5f, away)));
                     // At most 85 percent of the edge's colour is reached, so that a trace of the
                     // ground's own remains at the corners. The alpha ends around 3 deep, well
                     // within the rim, which spans .4 to 7.5.
                     return vec4(mix(lit, edge, glm::smoothstep(.05f, .85f, away) * .85f),
                                 Inside(3 - Depth(at), 2));
                 }));
}

// A recipe's has a second, thin line.
void WriteFrame(const std::string& name, const Steps& steps, bool isDouble = false) {
    WritePicture(Folder + name + "Frame", Paint(252, 336, [&](vec2 at) {
                     const float depth = Depth(at), rim = Deeper(depth, .4f) - Deeper(depth, 7.5f);
                     const float line = isDouble ? Deeper(depth, 11) - Deeper(depth, 13) : 0;
                     // The colours run diagonally, from the corner at x 0 and y 1 to the one
                     // opposite. Both borders of the rim are darkened to .8, which makes it look
                     // raised.
                     const vec3 metal = Along(steps, (at.x + 1 - at.y) / 2) *
                                        (depth < 1.4f || (depth > 6.4f && depth < 9) ? .8f : 1);
                     // The two bands, .4 to 7.5 and 11 to 13, do not touch, so their sum stays
                     // within 1.
                     return vec4(metal, rim + line);
                 }));
}

void WriteSlot(const std::string& name, int fill, int edge) {
    WritePicture(Folder + name + "Slot", Paint(168, 224, [&](vec2 at) {
                     return vec4(mix(Rgb(edge), Rgb(fill), Deeper(Depth(at), 4)), Deeper(Depth(at), .4f));
                 }));
}

void WriteCost(const std::string& name, const Steps& steps) {
    WritePicture(Folder + name + "Cost", Paint(84, 84, [&](vec2 at) {
                     // A radius of half the size makes the rounded square a circle: 56 wide,
                     // radius 28. The outer 3.5 remain white as a ring.
                     const float depth = Depth(at, vec2(56), 28);
                     return vec4(mix(vec3(1), Along(steps, 1 - at.y), Deeper(depth, 3.5f)),
                                 Deeper(depth, .4f));
                 }));
}

void WriteCards() {
    struct Rarity {
        const char* Name;
        int Ground, FoodGround;
        Steps Frame;
    };
    const Rarity rarities[] = {
        {"Common", 0x9aa7b0, 0xd09a62, {0xc9a27a, 0x8a6240}},
        {"Silver", 0x6fa8dc, 0xe8a058, {0xf2f6f8, 0x93a3b0}},
        {"Gold", 0xe8b93d, 0xf59a3c, {0xffe58a, 0xe0961e}},
        {"Platinum", 0x4cc9c0, 0xf0784c, {0xd9fff6, 0x58bfc9}},
        {"Rainbow", 0xb07ae8, 0xf0688c, {0xff8a9a, 0xffd867, 0x8af0a8, 0x6fc8ff, 0xc08aff}},
    };
    // Four pictures come of one rarity, for instance CommonGround, CommonFoodGround, CommonFrame
    // and CommonRecipeFrame.
    for (const Rarity& rarity : rarities) {
        const std::string name = rarity.Name;
        WriteGround(name, rarity.Ground);
        WriteGround(name + "Food", rarity.FoodGround, Rgb(0x48280d));
        WriteFrame(name, rarity.Frame);
        WriteFrame(name + "Recipe", rarity.Frame, true);
    }
    const std::pair<const char*, int> elements[] = {{"Normal", 0x9aa7b0}, {"Fire", 0xf0603c},
                                                    {"Water", 0x3b9cf0},  {"Wind", 0x4cc46a},
                                                    {"Light", 0xf5cd3d},  {"Dark", 0x9a62d8}};
    // Elements and rarities share the ending Ground, so no name may be in both lists, or one
    // picture would take the other's path.
    for (const auto& [name, color] : elements) WriteGround(name, color);
    WriteGround("Recipe", 0xfff6dc, Rgb(0xcfae72));
    WriteGround("Unknown", 0x7d8a94, Rgb(0x3c4a55));
    WriteFrame("Unknown", {0xa5b4bc, 0x6b7880});

    WriteSlot("Main", 0xebdfc4, 0xf7a829);
    WriteSlot("Lead", 0xebdfc4, 0x3fb6c6);
    WriteSlot("Sub", 0xebdfc4, 0xd9c49a);
    WriteSlot("Locked", 0xcfd4d2, 0xa5b4bc);
    WriteCost("Ep", {0x7fe3ff, 0x2a7fe0});
    WriteCost("Food", {0xffd867, 0xe0781e});

    // Filled, not hollow: only the outer outline is cut, and the whole area has an alpha of .85.
    WritePicture(Folder + "AnimaFrame", Paint(36, 72, [](vec2 at) {
                     return vec4(1, 1, 1, .85f * Deeper(Depth(at, {36, 72}, 14), .4f));
                 }));
    // White, to be laid over a ground: rays, a sheen, and the light of a card that is drawn.
    WritePicture(Folder + "Rays", Paint(84, 112, [](vec2 at) {
                     // Back in card lengths, so that the angles are true and the rays not
                     // stretched with the card.
                     const vec2 way = (at - .5f) * CardSize;
                     // Twelve waves in a full turn make twelve rays, 30 degrees apart.
                     const float ray = glm::smoothstep(-.3f, .3f, std::sin(std::atan2(way.y, way.x) * 12));
                     return vec4(
                         1, 1, 1,
                         .22f * ray * (1 - glm::smoothstep(20.f, 120.f, length(way))) * Deeper(Depth(at), 4));
                 }));
    WritePicture(Folder + "Sheen", Paint(84, 112, [](vec2 at) {
                     return vec4(
                         1, 1, 1,
                         .25f * glm::smoothstep(.55f, 1.f, (at.y + 1 - at.x) / 2) * Deeper(Depth(at), 4));
                 }));
    WritePicture(Folder + "Glow", Paint(84, 112, [](vec2 at) {
                     // The light is full at the edge and sinks to .2 from 50 inwards; 25 deep it
                     // is 1 - .8 * .5 = .6.
                     return vec4(1, 1, 1,
                                 (1 - .8f * glm::smoothstep(0.f, 50.f, Depth(at))) * Deeper(Depth(at), 2));
                 }));
}

const Work s_cards(&WriteCards);

}

}
