/*
 * Builds the human model from tubes: rings of a centre, radii and bones, listed from one end to
 * the other. Each entry of s_parts has a function that makes one mesh. MakeHuman adds each mesh by
 * itself, for outfits put together later, and also appends it to one body whose texture is a sheet
 * of all part pictures. Skeleton, skin and moves come last. Before the final turn the model faces
 * negative z, and the hair and face parts measure their way around in turns, with 0.5 at the
 * front.
 */
#include "tools/models/Human.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>

#include "platform/scene/Rotation.h"
#include "tools/models/Models.h"
#include "tools/models/Shape.h"

// A young adventurer: made in parts, as clothes and hair are chosen one by one, and once more as a whole.
namespace Models {

using namespace Platform;

namespace {

// The left side is to the viewer's right. Feet have two names, because both are asked for.
const BoneAtRest s_bones[] = {
    {"Root", -1, {0, 0, 0}},
    {"Hips", Root, {0, 0.56f, 0}},
    {"Belt", Hips, {0, 0.62f, 0}},
    {"L_Skirt0", Belt, {0.09f, 0.56f, -0.04f}},
    {"R_Skirt0", Belt, {-0.09f, 0.56f, -0.04f}},
    {"L_UpperLeg", Hips, {0.075f, 0.52f, 0}},
    {"L_LowerLeg", L_UpperLeg, {0.08f, 0.3f, 0}},
    {"L_Foot", L_LowerLeg, {0.08f, 0.08f, 0}},
    {"L_foot", L_Foot, {0.08f, 0.01f, -0.03f}},
    {"R_UpperLeg", Hips, {-0.075f, 0.52f, 0}},
    {"R_LowerLeg", R_UpperLeg, {-0.08f, 0.3f, 0}},
    {"R_Foot", R_LowerLeg, {-0.08f, 0.08f, 0}},
    {"R_foot", R_Foot, {-0.08f, 0.01f, -0.03f}},
    {"Spine", Hips, {0, 0.66f, 0}},
    {"Chest", Spine, {0, 0.8f, 0}},
    {"Head", Chest, {0, 1, 0}},
    {"L_ShoulderArmor", Chest, {0.15f, 0.93f, 0}},
    {"L_UpperArm", Chest, {0.13f, 0.9f, 0}},
    {"L_LowerArm", L_UpperArm, {0.23f, 0.77f, 0}},
    {"L_Hand", L_LowerArm, {0.32f, 0.64f, 0}},
    {"L_Weapon", L_Hand, {0.35f, 0.6f, -0.02f}},
    {"R_ShoulderArmor", Chest, {-0.15f, 0.93f, 0}},
    {"R_UpperArm", Chest, {-0.13f, 0.9f, 0}},
    {"R_LowerArm", R_UpperArm, {-0.23f, 0.77f, 0}},
    {"R_Hand", R_LowerArm, {-0.32f, 0.64f, 0}},
    {"R_Weapon", R_Hand, {-0.35f, 0.6f, -0.02f}},
};

// The same bone of the other side.
int Other(int bone) {
    // A bone is its index in s_bones, so the constants that name the bones must keep the table's
    // order.
    const std::string name = s_bones[bone].Name;
    // Bones in the middle, such as Hips, are their own counterpart. L_Hand finds R_Hand; case
    // counts, so L_Foot and L_foot stay apart.
    if (name[1] != '_') return bone;
    for (int i = 0; i < int(std::size(s_bones)); ++i)
        if (name.substr(1) == std::string(s_bones[i].Name).substr(1) && i != bone &&
            s_bones[i].Name[1] == '_')
            return i;
    return bone;
}

// For the left side, and mirrored for the right.
void AddPair(Mesh& mesh, Tube tube) {
    // The tube is a copy of the caller's, so its rings can be mirrored in place once the left side
    // is added.
    Add(mesh, tube);
    for (Ring& ring : tube.Rings) {
        ring.Center.x = -ring.Center.x;
        ring.Bone = Other(ring.Bone);
        ring.Other = Other(ring.Other);
    }
    Add(mesh, tube);
}

// From the crown down. MakeDecal and AddLock search it by falling height, and others pick rings by
// index, so a new ring must keep the order and shifts those indices.
const std::vector<Ring> s_skull = {
    {{0, 1.52f, 0.01f}, {0, 0}, Head},           {{0, 1.49f, 0.01f}, {0.12f, 0.12f}, Head},
    {{0, 1.4f, 0.01f}, {0.215f, 0.215f}, Head},  {{0, 1.28f, 0}, {0.24f, 0.235f}, Head},
    {{0, 1.17f, -0.01f}, {0.215f, 0.21f}, Head}, {{0, 1.08f, -0.025f}, {0.14f, 0.15f}, Head},
    {{0, 1.03f, -0.02f}, {0.05f, 0.06f}, Head},  {{0, 1.02f, -0.01f}, {0, 0}, Head},
};

// A part of the skull's surface, or a layer above it.
Tube OnSkull(size_t from, size_t to, float above) {
    // Both ends are included: 2 and 4 give three rings.
    Tube tube{.Rings = {s_skull.begin() + ptrdiff_t(from), s_skull.begin() + ptrdiff_t(to) + 1},
              .Corners = 24};
    for (Ring& ring : tube.Rings)
        if (ring.Radius.x > 0) ring.Radius += above;
    return tube;
}

// Its upper edge goes under what is above it, so that no gap can show.
void TuckIn(Tube& tube) {
    // For the back hair the ring at height 1.4 with radius 0.24 gets one before it at 1.44 with
    // 0.22.
    Ring inner = tube.Rings.front();
    inner.Center.y += 0.04f;
    inner.Radius -= 0.02f;
    tube.Rings.insert(tube.Rings.begin(), inner);
}

// The upper or the lower half of the skull: a mask hides one without the other.
void MakeFace(Mesh& mesh, bool upper) {
    Add(mesh, OnSkull(0, s_skull.size() - 1, 0));
    // 1.28 is the height of the skull's widest ring, so the cut follows an edge. The test for one
    // half is the negation of that for the other, so they neither overlap nor leave a gap.
    Keep(mesh, [=](const glm::vec3& middle) { return (middle.y > 1.28f) == upper; });
}

void PaintPlain(Mesh& mesh) {
    // One point of the picture for the whole mesh, which gives it a single colour.
    for (glm::vec2& place : mesh.TexCoords) place = {0.03f, 0.5f};
}

void MakeEars(Mesh& mesh) {
    for (const float side : {-1.0f, 1.0f})
        AddBall(mesh, {side * 0.222f, 1.23f, 0.01f}, {0.03f, 0.045f, 0.03f}, Head, 8);
    PaintPlain(mesh);
}

void MakeNeck(Mesh& mesh) {
    // The upper ring follows the head and the lower one the chest, so the neck stretches between
    // them when the head turns.
    Add(mesh, {.Rings = {{{0, 1.08f, 0}, {0.055f, 0.055f}, Head},
                         {{0, 0.93f, 0}, {0.06f, 0.055f}, Models::Chest}}});
    PaintPlain(mesh);
}

// Pictures that lie on the face.
void MakeDecal(Mesh& mesh, float halfWidth, float top, float bottom) {
    // The strip is centred on the front: a half width of 0.155 runs from 0.345 to 0.655 of the way
    // around.
    Tube tube{.From = 0.5f - halfWidth, .To = 0.5f + halfWidth, .Corners = 12, .Between = 0};
    const std::vector<Ring>& skull = s_skull;
    for (int i = 0; i <= 6; ++i) {
        const float y = top + (bottom - top) * float(i) / 6;
        // Starts at 1 so that there is a ring above. At height 1.265 the search ends between the
        // rings at 1.28 and 1.17, with part about 0.14 and a radius of 0.237 before the rounding.
        size_t below = 1;
        while (skull[below].Center.y > y) ++below;
        const Ring &a = skull[below - 1], &b = skull[below];
        const float part = (a.Center.y - y) / (a.Center.y - b.Center.y);
        // The skull is rounder than a straight way between its rings.
        const float round = 0.012f + 0.03f * part * (1 - part);
        tube.Rings.push_back({{0, y, a.Center.z + (b.Center.z - a.Center.z) * part},
                              a.Radius + (b.Radius - a.Radius) * part + round,
                              Head});
    }
    Add(mesh, tube);
    // Stretches the strip's share of the way around to the full width, so that the whole picture
    // lies on it.
    for (glm::vec2& place : mesh.TexCoords) place.x = (place.x - tube.From) / (tube.To - tube.From);
}

void MakeHairTop(Mesh& mesh) {
    Tube tube = OnSkull(0, 2, 0.025f);
    // The upper two rings rise more than the layer's own thickness, for fuller hair at the crown.
    tube.Rings[0].Center.y += 0.035f;
    tube.Rings[1].Center.y += 0.03f;
    tube.Bottom = 0.5f;
    Add(mesh, tube);
}

void MakeHairBack(Mesh& mesh) {
    Tube tube = OnSkull(2, 4, 0.025f);
    TuckIn(tube);
    tube.Rings.push_back({{0, 1.08f, 0.01f}, {0.2f, 0.19f}, Head});
    tube.Rings.push_back({{0, 1.03f, 0.02f}, {0.1f, 0.1f}, Head});
    // Runs around the back, which is at 1, in one piece and leaves the face open between 0.32 and
    // 0.68.
    tube.From = 0.68f;
    tube.To = 1.32f;
    tube.Top = 0.5f;
    Add(mesh, tube);
}

// A lock that runs over the skull from the crown and ends in a tip.
void AddLock(Mesh& mesh, float around, float bottom, float width, float lean) {
    constexpr int steps = 6;
    constexpr float top = 1.53f;
    Tube tube{.Corners = 8, .Between = 1, .Top = 0.95f, .Bottom = 0.1f};
    for (int i = 0; i <= steps; ++i) {
        // The square makes the lock fall slowly at first, so it lies over the crown before it
        // hangs down.
        const float part = float(i) / steps, y = top + (bottom - top) * part * part;
        const float angle = (around + lean * part) * glm::two_pi<float>();
        size_t below = 1;
        while (s_skull[below].Center.y > y) ++below;
        const Ring &a = s_skull[below - 1], &b = s_skull[below];
        const float way = (a.Center.y - y) / (a.Center.y - b.Center.y);
        // Below 1.3 the lock hangs at no less than 0.235 and doesn't follow the skull in to the
        // chin. The first ring, at 1.53, is above the skull, where the radius would come out at
        // -0.04; the 0 stops that.
        const float out =
            std::max(a.Radius.x + (b.Radius.x - a.Radius.x) * way, y < 1.3f ? 0.235f : 0.0f) + 0.03f;
        // Thin at the crown, full in the middle, nothing at the tip: a width of 0.075 gives 0.026,
        // then 0.065 halfway, then 0.
        const float thick =
            width * std::sqrt(std::max(0.0f, 1 - part * part)) * (0.35f + 0.65f * std::min(1.0f, part * 2));
        tube.Rings.push_back({{-std::sin(angle) * out, y, std::cos(angle) * out},
                              {thick, std::min(thick * 0.5f, 0.028f)},
                              Head});
    }
    Add(mesh, tube);
}

void MakeHairFront(Mesh& mesh) {
    // Places below 0.5 lean down and those above lean up, so the tips spread from the middle of
    // the forehead. The first entry is spelled out as a tuple to give the others their type.
    for (const auto& [around, bottom, lean] : {std::tuple(0.35f, 1.25f, -0.03f),
                                               {0.42f, 1.31f, -0.03f},
                                               {0.485f, 1.28f, -0.03f},
                                               {0.55f, 1.32f, 0.02f},
                                               {0.61f, 1.29f, 0.03f},
                                               {0.67f, 1.24f, 0.03f}})
        AddLock(mesh, around, bottom, 0.075f, lean);
}

void MakeHairSides(Mesh& mesh) {
    // The two places add up to 1 and the leans are opposite, which makes the locks mirror each
    // other.
    AddLock(mesh, 0.29f, 1.02f, 0.06f, 0.01f);
    AddLock(mesh, 0.71f, 1.02f, 0.06f, -0.01f);
}

void MakePonytail(Mesh& mesh) {
    // Positive z is behind the head. The last ring has no radius and closes the tip.
    Add(mesh, {.Rings = {{{0, 1.44f, 0.18f}, {0.03f, 0.03f}, Head},
                         {{0, 1.47f, 0.27f}, {0.05f, 0.05f}, Head},
                         {{0, 1.36f, 0.38f}, {0.075f, 0.065f}, Head},
                         {{0, 1.16f, 0.4f}, {0.06f, 0.05f}, Head},
                         {{0, 0.98f, 0.34f}, {0, 0}, Head}},
               .Corners = 10,
               .Between = 2});
}

void MakeChest(Mesh& mesh) {
    Add(mesh, {.Rings = {{{0, 0.965f, 0}, {0.055f, 0.05f}, Models::Chest},
                         {{0, 0.93f, 0}, {0.115f, 0.075f}, Models::Chest},
                         {{0, 0.85f, 0}, {0.14f, 0.1f}, Models::Chest, Spine, 0.1f},
                         {{0, 0.75f, 0}, {0.12f, 0.095f}, Models::Chest, Spine, 0.6f},
                         {{0, 0.66f, 0}, {0.105f, 0.085f}, Spine, Hips, 0.4f},
                         {{0, 0.58f, 0}, {0.13f, 0.11f}, Hips},
                         {{0, 0.49f, 0}, {0.165f, 0.14f}, Hips},
                         {{0, 0.41f, 0}, {0.195f, 0.165f}, Hips}},
               .Corners = 20});
    // The hem swings with the two halves of the skirt.
    for (size_t i = 0; i < mesh.Vertices.size(); ++i) {
        const glm::vec3& at = mesh.Vertices[i];
        // Above 0.57 and at the back the weights from the rings stay.
        if (at.y > 0.57f || at.z > 0) continue;
        // Grows from 0 at height 0.57 to 1 at about 0.43, so the hem at 0.41 has let go of the
        // hips entirely.
        const float share = std::min(1.0f, (0.57f - at.y) * 7);
        // Fades from one half to the other within 0.083 of the middle, so that the cloth doesn't
        // tear there.
        const float left = std::clamp(0.5f + at.x * 6, 0.0f, 1.0f);
        // The weights add up to 1: with a share of 0.7 and left at 0.8 they are 0.3, 0.56 and
        // 0.14.
        mesh.BoneWeights[i] = {{Hips, L_Skirt0, R_Skirt0, 0},
                               {1 - share, share * left, share * (1 - left), 0}};
    }
}

void MakeArms(Mesh& mesh) {
    // The ring at the elbow lies on the joint of the lower arm and hangs on both bones, so that
    // the sleeve bends there and doesn't break.
    AddPair(mesh, {.Rings = {{{0.1f, 0.925f, 0}, {0.03f, 0.04f}, Models::Chest},
                             {{0.14f, 0.9f, 0}, {0.052f, 0.052f}, L_UpperArm},
                             {{0.19f, 0.83f, 0}, {0.048f, 0.048f}, L_UpperArm},
                             {{0.23f, 0.77f, 0}, {0.042f, 0.042f}, L_UpperArm, L_LowerArm, 0.5f},
                             {{0.27f, 0.715f, 0}, {0.045f, 0.045f}, L_LowerArm},
                             {{0.315f, 0.65f, 0}, {0.052f, 0.05f}, L_LowerArm}},
                   .Corners = 12,
                   .Bottom = 0.3f});
    // The hand begins above the sleeve's end and is narrower, so the wrist shows no gap.
    AddPair(mesh, {.Rings = {{{0.305f, 0.665f, 0}, {0.028f, 0.028f}, L_LowerArm},
                             {{0.335f, 0.62f, 0}, {0.036f, 0.042f}, L_Hand},
                             {{0.36f, 0.58f, -0.005f}, {0.032f, 0.04f}, L_Hand},
                             {{0.375f, 0.555f, -0.005f}, {0, 0}, L_Hand}},
                   .Corners = 10,
                   .Top = 0.2f});
}

void MakePants(Mesh& mesh) {
    // The trousers end at 0.18, inside the boots, which reach up to 0.255 and are wider there.
    AddPair(mesh, {.Rings = {{{0.06f, 0.56f, 0}, {0.068f, 0.075f}, Hips},
                             {{0.075f, 0.48f, 0}, {0.076f, 0.072f}, L_UpperLeg},
                             {{0.08f, 0.3f, 0}, {0.062f, 0.066f}, L_UpperLeg, L_LowerLeg, 0.5f},
                             {{0.08f, 0.18f, 0}, {0.055f, 0.058f}, L_LowerLeg}},
                   .Corners = 12});
}

void MakeBoots(Mesh& mesh) {
    AddPair(mesh, {.Rings = {{{0.08f, 0.255f, 0}, {0.072f, 0.075f}, L_LowerLeg},
                             {{0.08f, 0.225f, 0}, {0.066f, 0.07f}, L_LowerLeg},
                             {{0.08f, 0.1f, 0.005f}, {0.05f, 0.055f}, L_LowerLeg, L_Foot, 0.6f},
                             {{0.08f, 0.045f, -0.03f}, {0.06f, 0.095f}, L_Foot},
                             {{0.08f, 0.012f, -0.035f}, {0.062f, 0.1f}, L_Foot},
                             {{0.08f, 0, -0.035f}, {0, 0}, L_Foot}},
                   .Corners = 14});
}

// An empty Picture means that the part has none in the shared sheet. Make fills a new mesh whose
// triangles are all in its first sub-mesh, the only one that Append reads.
struct Part {
    const char* Name;
    const char* Picture;
    void (*Make)(Mesh& mesh);
    // Which sub-mesh of the whole body, and where in its texture.
    int Group;
    // Column and row, then the size of a cell as a part of the sheet. Boots, at 2, 1, 0.25, 0.5,
    // begin at pixel 256, 128 of 512 by 256.
    glm::vec4 Cell;
};

// The cells lie as the game's own merge of the parts puts them.
const glm::vec4 s_hairCell(0, 1, 0.25f, 0.5f), s_faceCell(3, 3, 0.25f, 0.25f), s_whole(0, 0, 1, 1);
// The group is also the place in the material list that MakeHuman gives the body; change both
// together.
const Part s_parts[] = {
    {"HairTop", "Hair", &MakeHairTop, 0, s_hairCell},
    {"HairUnder", "Hair", &MakeHairBack, 0, s_hairCell},
    {"HairFront", "Hair", &MakeHairFront, 0, s_hairCell},
    {"HairSides", "Hair", &MakeHairSides, 0, s_hairCell},
    {"HairPonytail", "Hair", &MakePonytail, 0, s_hairCell},
    {"FaceEyes", "Face", [](Mesh& mesh) { MakeFace(mesh, true); }, 1, s_faceCell},
    {"FaceMouth", "Face", [](Mesh& mesh) { MakeFace(mesh, false); }, 1, s_faceCell},
    {"FaceEars", "Face", &MakeEars, 1, s_faceCell},
    {"FaceNeck", "Face", &MakeNeck, 1, s_faceCell},
    {"Eyes", "", [](Mesh& mesh) { MakeDecal(mesh, 0.155f, 1.295f, 1.115f); }, 2, s_whole},
    {"Mouth", "", [](Mesh& mesh) { MakeDecal(mesh, 0.05f, 1.105f, 1.055f); }, 3, s_whole},
    {"Chest", "Chest", &MakeChest, 4, {0, 0, 0.25f, 0.5f}},
    {"Pants", "Pants", &MakePants, 4, {1, 0, 0.25f, 0.5f}},
    {"Arms", "Arms", &MakeArms, 4, {2, 0, 0.25f, 0.5f}},
    {"Boots", "Boots", &MakeBoots, 4, {2, 1, 0.25f, 0.5f}},
};

void Append(Mesh& to, const Mesh& part, size_t group) {
    // A part counts its vertices from 0. Behind 100 vertices of the body, its index 3 becomes 103,
    // so the count is taken before the lists are joined.
    const int first = int(to.Vertices.size());
    const auto join = [](auto& list, const auto& more) { list.insert(list.end(), more.begin(), more.end()); };
    join(to.Vertices, part.Vertices);
    join(to.Normals, part.Normals);
    join(to.TexCoords, part.TexCoords);
    join(to.BoneWeights, part.BoneWeights);
    for (const int index : part.SubMeshes[0]) to.SubMeshes[group].push_back(first + index);
}

}

std::span<const BoneAtRest> HumanBones() { return s_bones; }

ModelFile MakeHuman() {
    ModelFile file;
    const std::map<std::string, Picture> pictures = PaintHuman();
    for (const auto& [name, picture] : pictures) file.AddPicture(name, picture);

    Mesh body;
    body.Name = "Body";
    // One for each group of s_parts; Append writes into them without a check.
    body.SubMeshes.resize(5);
    Picture whole{.Width = 512, .Height = 256, .Bytes = std::vector<uint8_t>(512 * 256 * 4)};
    for (const Part& part : s_parts) {
        const glm::vec4& cell = part.Cell;
        Mesh mesh;
        part.Make(mesh);
        mesh.Name = part.Name;
        // Before the mesh is used in either place, so that the single part and the body face the
        // same way.
        Turn(mesh, LooksRight);
        file.AddMesh(mesh, {});
        // Only after the part was added by itself, since that one uses its picture in full. In the
        // cell of the boots the point 0.5, 0.5 moves to 0.625, 0.75.
        for (glm::vec2& place : mesh.TexCoords) place = (place + glm::vec2(cell)) * glm::vec2(cell.z, cell.w);
        Append(body, mesh, size_t(part.Group));
        if (!*part.Picture) continue;
        const Picture& picture = pictures.at(part.Picture);
        // The copy takes 128 pixels of each row, a quarter of the sheet, so a part's picture must
        // be that wide and no higher than its cell. Parts that share a cell write the same pixels
        // again.
        const auto row = size_t(cell.y * cell.w * 256), column = size_t(cell.x * cell.z * 512);
        for (size_t y = 0; y < size_t(picture.Height); ++y)
            std::copy_n(picture.Bytes.data() + y * 128 * 4, 128 * 4,
                        whole.Bytes.data() + ((row + y) * 512 + column) * 4);
    }

    const Json outline{{"_OutlineColor", {0.16f, 0.09f, 0.1f, 1}}, {"_OutlineThickness", 0.008f}};
    // A picture of -1 stands for none: the eyes and the mouth name their textures in the extras
    // instead, where they can be exchanged.
    const auto look = [&](const char* name, const char* shader, int picture, Json values,
                          Json textures = nullptr) {
        Json extras{{"shader", shader}, {"values", std::move(values)}};
        if (!textures.is_null()) extras["textures"] = std::move(textures);
        return file.AddMaterial(name, picture, std::move(extras));
    };
    const auto with = [](Json values, const Json& more) {
        values.update(more);
        return values;
    };
    const int picture = file.AddPicture("Body", whole);
    const int hair =
        look("Hair", "Tovanel/Unit Hair", picture,
             with({{"_HairBase", {0.5f, 0.27f, 0.16f, 1}}, {"_HairHighlights", {0.86f, 0.58f, 0.34f, 1}}},
                  outline));
    const int armor =
        look("Armor", "Tovanel/Unit", picture,
             with({{"_SkinBase", {1, 0.85f, 0.74f, 1}}, {"_SkinMarks", {0.96f, 0.62f, 0.52f, 1}}}, outline));
    const int eyes =
        look("Eyes", "Tovanel/Unit Eyes", -1,
             {{"_EyeColor", {0.16f, 0.5f, 0.36f, 1}}, {"_EyeHighlights", {0.5f, 0.85f, 0.55f, 1}}},
             {{"_LeftEyeTex", "LeftEye"}, {"_RightEyeTex", "RightEye"}});
    const int mouth = look("Mouth", "Tovanel/Unit Mouth", -1, Json::object(), {{"_MouthTex", "Mouth"}});

    // The bones need the same turn as the meshes, or the joints would lie outside the limbs.
    const glm::quat turn = FromEuler({0, LooksRight, 0});
    std::vector<int> bones;
    // Places are measured from the ground and not from the parent. Parents are indices into the
    // table handed on as node numbers, so the bones must be the first nodes of the file.
    for (const BoneAtRest& bone : s_bones)
        bones.push_back(file.AddNode(bone.Name, bone.Parent, turn * bone.Place));
    file.AddSkin(bones);
    // Materials in the order of the groups. Armor stands there twice, for the face and for the
    // clothes, as both need its skin colours.
    file.UseSkin(file.AddNode("Body", -1, {0, 0, 0}, file.AddMesh(body, {hair, armor, eyes, mouth, armor})));
    AddHumanMoves(file);
    return file;
}

}
