#pragma once

#include "tools/models/kit/Model.h"

// People are built looking at the viewer, so that their left is +x. The game merges a body of the parts that
// a player has chosen; vertex colours are lost on the way, so the parts are painted. Where a picture has no
// alpha, its red says how much of the second skin or hair colour there is.
namespace Models::People {

enum Joint {
    Root,
    Stance,
    Hips,
    Belt,
    LeftSkirt,
    RightSkirt,
    LeftThigh,
    LeftShin,
    LeftFoot,
    RightThigh,
    RightShin,
    RightFoot,
    Spine,
    Chest,
    Head,
    LeftShoulder,
    LeftArm,
    LeftForearm,
    LeftHand,
    LeftWeapon,
    RightShoulder,
    RightArm,
    RightForearm,
    RightHand,
    RightWeapon,
    BraidJoint,
    BraidTip,
};
const Skeleton& Bones();

// All races have the one skeleton, in other sizes.
struct Race {
    const char* Name;
    vec3 BodySize;
    float HeadSize;
    bool Lashes;
};
inline const Race Man{"Man", {1.04f, 1, 1.04f}, .98f, false}, Woman{"Woman", {.96f, .98f, .96f}, 1.04f, true},
    Big{"Big", {1.3f, 1.18f, 1.3f}, .85f, false}, Small{"Small", {.8f, .74f, .8f}, 1.24f, true};

// A point of the head: so many rounds from the nose towards +x, from 0 at the crown to 1 at the chin.
Vertex OnSkull(float around, float down, float above = 0);

// By the names of their slots.
using Pieces = std::map<std::string, Mesh>;

enum class Hair { Short, Braids, Long, Wild, Wreath };
constexpr const char* HairNames[] = {"Short", "Braids", "Long", "Wild", "Wreath"};
Pieces HairPieces(Hair style);
Picture PaintHair();

enum class Face { Round, Keen, Freckled, Aged };
constexpr const char* FaceNames[] = {"Round", "Keen", "Freckled", "Aged"};
// A mask hides one without the other.
Pieces SkinPieces();
Mesh EyesDecal(Face face);
Mesh MouthDecal();
Picture PaintSkin(Face face);

enum class Eyes { Open, Fierce, Closed, Glad, Hurt, Crying };
constexpr const char* EyesNames[] = {"Open", "Fierce", "Closed", "Glad", "Hurt", "Crying"};
// Red is the iris, green its highlights, blue the white.
Picture PaintEye(Eyes eyes, bool lashes, bool onTheLeft);
enum class Mouth { Smile, Firm, Laugh, Wail, Round };
constexpr const char* MouthNames[] = {"Smile", "Firm", "Laugh", "Wail", "Round"};
Picture PaintMouth(Mouth mouth);

// The rows of FaceExpressionTable, from 1.
enum Expression { Calm = 1, Fighting, Happy, Pained, Sad, Asleep, Shouting };
struct ExpressionParts {
    const char* Name;
    Eyes EyesShown;
    Mouth MouthShown;
};
constexpr ExpressionParts Expressions[] = {
    {"Calm", Eyes::Open, Mouth::Smile},      {"Fighting", Eyes::Fierce, Mouth::Firm},
    {"Happy", Eyes::Glad, Mouth::Laugh},     {"Pained", Eyes::Hurt, Mouth::Wail},
    {"Sad", Eyes::Crying, Mouth::Wail},      {"Asleep", Eyes::Closed, Mouth::Round},
    {"Shouting", Eyes::Fierce, Mouth::Laugh}};

// Linen is worn where there is nothing else, and nobody owns it.
enum class Outfit { Traveller, Knight, Dragon, Linen };
constexpr const char* OutfitNames[] = {"Traveller", "Knight", "Dragon", "Linen"};
struct Garment {
    Mesh Shape;
    Picture Painted;
};
// Chest, Arms, Pants and Boots.
std::map<std::string, Garment> Garments(Outfit outfit);

// Rigid things with vertex colours, each on one bone, where they sit on the body at rest.
const std::map<std::string, Mesh>& Accessories();

}
