/*
 * Paints the pictures of the human from formulas. PaintHuman hands a function for each picture to
 * Paint, which asks it for the colour at a place; the functions lay shapes over one another, so
 * later ones cover earlier ones. Clothes carry their own colours, while skin and hair have no
 * alpha and leave the colour to the unit through Own. Eyes and mouths are painted in an open and a
 * closed state.
 */
#include <algorithm>
#include <cmath>

#include "tools/models/Human.h"
#include "tools/models/Shape.h"

namespace Models {

using namespace Platform;

namespace {

const Color s_teal(0.16f, 0.46f, 0.55f, 1), s_cream(0.96f, 0.92f, 0.8f, 1), s_gold(0.9f, 0.7f, 0.25f, 1),
    s_leather(0.42f, 0.26f, 0.16f, 1), s_dark(0.22f, 0.2f, 0.28f, 1);

// Where a texture has no alpha, red says how much of the unit's second colour there is.
Color Own(float second) { return {second, 0, 0, 0}; }

// The larger of the two differences is below 0 between the limits and above 0 beyond either.
float Band(float v, float from, float to) { return Inside(std::max(from - v, v - to), 0.01f); }

Color PaintChest(glm::vec2 at) {
    Color color = Over(s_teal * Color(0.82f, 0.82f, 0.86f, 1), s_teal, at.y);
    color = Over(color, s_cream, Band(at.y, 0.9f, 0.96f));
    // A front of two halves, with buttons.
    color = Over(color, s_cream, Inside(std::abs(at.x - 0.5f) - 0.035f, 0.01f) * Band(at.y, 0.5f, 0.92f));
    // The buttons lie within the cream strip, which runs from 0.5 to 0.92.
    for (const float y : {0.62f, 0.7f, 0.78f})
        color = Over(color, s_gold, Inside(Ellipse(at, {0.5f, y}, {0.012f, 0.018f})));
    color = Over(color, s_leather, Band(at.y, 0.42f, 0.49f));
    // A smaller ellipse of leather over the gold one leaves a ring as the buckle. Both are centred
    // on the belt, halfway between 0.42 and 0.49.
    color = Over(color, s_gold, Inside(Ellipse(at, {0.5f, 0.455f}, {0.03f, 0.045f})));
    color = Over(color, s_leather, Inside(Ellipse(at, {0.5f, 0.455f}, {0.015f, 0.025f})));
    color = Over(color, s_gold, Band(at.y, 0.03f, 0.06f));
    // The topmost strip is chosen outright, not mixed in, as alpha here is a switch between two
    // meanings of red.
    return at.y > 0.975f ? Own(0.2f) : color;
}

Color PaintArms(glm::vec2 at) {
    if (at.y < 0.22f) return Own(0.1f);
    const Color color = Over(s_cream * Color(0.85f, 0.84f, 0.86f, 1), s_cream, at.y);
    return Over(Over(color, s_leather, Band(at.y, 0.3f, 0.44f)), s_gold, Band(at.y, 0.43f, 0.46f));
}

Color PaintPants(glm::vec2 at) { return Over(s_dark * Color(0.8f, 0.8f, 0.8f, 1), s_dark * 1.25f, at.y); }

Color PaintBoots(glm::vec2 at) {
    const Color color = Over(s_leather * Color(0.75f, 0.75f, 0.75f, 1), s_leather * 1.15f, at.y);
    // Limits beyond 0 and 1 keep the soft edge of a band away from the border of the picture.
    return Over(Over(color, s_cream, Band(at.y, 0.83f, 1.1f)), s_dark, Band(at.y, -1, 0.22f));
}

Color PaintHead(glm::vec2 at) {
    float warm = 0;
    for (const float x : {0.4f, 0.6f}) warm += 0.55f * Inside(Ellipse(at, {x, 0.4f}, {0.035f, 0.05f}), 0.08f);
    // A nose is a dot of shade here.
    warm += 0.7f * Inside(Ellipse(at, {0.5f, 0.43f}, {0.006f, 0.014f}), 0.012f);
    return Own(warm);
}

Color PaintHair(glm::vec2 at) {
    // Many cells across and few along stretch the noise into strands. They also shift the shine,
    // whose middle moves from 0.66 up to 0.69 where strands is 1, so its edge is ragged.
    const float strands = Noise({at.x * 60, at.y * 2}),
                shine = Inside(std::abs(at.y - 0.66f - 0.03f * strands) - 0.05f, 0.05f);
    // The two shares reach 1 together, and the limit keeps it there.
    return Own(std::min(1.0f, 0.25f * strands + 0.75f * shine));
}

// Red is the iris, green its highlights, blue the white of the eye; lines have none.
Color PaintEye(glm::vec2 at, bool open, bool isLeft) {
    // Kept from before the mirroring, so that the highlight is on the same side in both eyes.
    const glm::vec2 light = at;
    // From here on the nose is to the left.
    if (isLeft) at.x = 1 - at.x;
    const Color line(0, 0, 0, 1), white(0, 0, 1, 1);
    Color color(0);
    if (open) {
        const float inside = Inside(Ellipse(at, {0.52f, 0.45f}, {0.27f, 0.36f}));
        color = Over(color, white, inside);
        // Multiplying by inside cuts the iris off at the outline of the eye.
        color = Over(color, {0.6f, 0, 0, 1}, inside * Inside(Ellipse(at, {0.5f, 0.45f}, {0.19f, 0.32f})));
        color =
            Over(color, {0.9f, 0.5f, 0, 1}, inside * Inside(Ellipse(at, {0.5f, 0.3f}, {0.13f, 0.13f}), 0.1f));
        color = Over(color, line, inside * Inside(Ellipse(at, {0.5f, 0.47f}, {0.08f, 0.14f})));
        color = Over(color, white, Inside(Ellipse(light, {0.44f, 0.6f}, {0.06f, 0.075f})));
        color = Over(color, line, Inside(Bow(at, {0.26f, 0.72f}, {0.88f, 0.6f}, -0.13f) - 0.04f));
    } else {
        color = Over(color, line, Inside(Bow(at, {0.24f, 0.42f}, {0.84f, 0.42f}, 0.12f) - 0.035f));
    }
    // The brow belongs to both states and stays in place when the eye closes.
    return Over(color, line, 0.8f * Inside(Bow(at, {0.3f, 0.96f}, {0.78f, 0.92f}, -0.02f) - 0.018f));
}

Color PaintMouth(glm::vec2 at, bool open) {
    // Both have the same red, green and blue, so a soft edge changes only the alpha.
    const Color line(0.45f, 0.16f, 0.14f, 1), none(0.45f, 0.16f, 0.14f, 0);
    if (!open) return Over(none, line, Inside(Bow(at, {0.22f, 0.62f}, {0.78f, 0.62f}, 0.09f) - 0.03f));
    // The larger value keeps what is in the ellipse and also below 0.65, a mouth with a flat top.
    const float outside = std::max(Ellipse(at, {0.5f, 0.65f}, {0.26f, 0.45f}), at.y - 0.65f);
    return Over(Over(none, line, Inside(outside - 0.05f)), {0.85f, 0.42f, 0.4f, 1}, Inside(outside));
}

}

std::map<std::string, Picture> PaintHuman() {
    std::map<std::string, Picture> pictures{
        {"Chest", Paint(128, 128, &PaintChest)}, {"Pants", Paint(128, 128, &PaintPants)},
        {"Arms", Paint(128, 128, &PaintArms)},   {"Boots", Paint(128, 128, &PaintBoots)},
        {"Face", Paint(128, 64, &PaintHead)},    {"Hair", Paint(128, 128, &PaintHair)}};
    for (const bool open : {true, false}) {
        // The plain name means open for the eyes, but closed for the mouth.
        const std::string how = open ? "" : "Closed";
        const auto eye = [=](bool left) {
            return Paint(64, 64, [=](glm::vec2 at) { return PaintEye(at, open, left); });
        };
        pictures["LeftEye" + how] = eye(true);
        pictures["RightEye" + how] = eye(false);
        pictures[open ? "MouthOpen" : "Mouth"] =
            Paint(64, 32, [=](glm::vec2 at) { return PaintMouth(at, open); });
    }
    return pictures;
}

}
