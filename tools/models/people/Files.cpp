/*
 * Collects the shapes, pictures and clips that the other code here makes and writes them out as
 * models, PNG pictures and JSON assets. Four writers do this for the body, the faces, the moves
 * and the accessories, and each is handed to a Work object at the end. The assets refer to meshes,
 * clips and pictures by address, so the same string has to be used where a thing is stored and
 * where it is named. A writer with a model fills it completely before writing its file.
 */
#include "tools/models/kit/Templates.h"
#include "tools/models/people/Moves.h"

// What the master rows of races, armour, hair, faces, accessories and emotes name.
namespace Models::People {

namespace {

// BodyFile and MovesFile are built from Folder, so Folder has to come first. All of these also
// stand before the Work objects, since objects of one source file are constructed in order.
const std::string Folder = "units/people/", BodyFile = Folder + "body.glb", MovesFile = Folder + "moves.glb";
const Look HairLook{"Hair", Shader::Hair}, ArmorLook{"Armor", Shader::Unit};

Mesh Together(const Pieces& pieces) {
    Mesh all;
    for (const auto& [slot, mesh] : pieces) all += mesh;
    return all;
}

// Stores the mesh under its name and writes a small asset that points to it inside the body file.
// A second part of the same name would replace the first, so callers put a style, an outfit or a
// word like "Skin" before the slot.
void AddPart(Model& model, const std::string& name, const Mesh& mesh) {
    model.Meshes[name] = {{mesh, ArmorLook}};
    WriteJson(BuiltIn + Folder + name, {{"CharacterComponent", {{"mesh", BodyFile + '/' + name + ".mesh"}}}});
}

void WriteBody() {
    Model model{.Shown = "Body", .Bones = Bones()};
    // The index is cast to the enum, so the names have to stand in the order of its values. The
    // same holds for the faces, outfits, eyes and mouths below.
    for (int i = 0; i < int(std::size(HairNames)); ++i)
        for (const auto& [slot, mesh] : HairPieces(Hair(i)))
            AddPart(model, HairNames[i] + ("Hair" + slot), mesh);
    Write(BuiltIn + Folder + "Hair.png", PaintHair().Png());
    for (const auto& [slot, mesh] : SkinPieces()) AddPart(model, "Skin" + slot, mesh);
    AddPart(model, "Mouth", MouthDecal());
    for (int i = 0; i < int(std::size(FaceNames)); ++i) {
        AddPart(model, FaceNames[i] + std::string("Eyes"), EyesDecal(Face(i)));
        Write(BuiltIn + Folder + FaceNames[i] + "Face.png", PaintSkin(Face(i)).Png());
    }
    // Gathers the Traveller's garments while the outfits are written, to serve as the fifth
    // material of the whole body.
    Mesh clothes;
    for (int i = 0; i < int(std::size(OutfitNames)); ++i)
        for (const auto& [slot, garment] : Garments(Outfit(i))) {
            AddPart(model, OutfitNames[i] + slot, garment.Shape);
            Write(BuiltIn + Folder + OutfitNames[i] + slot + ".png", garment.Painted.Png());
            if (Outfit(i) == Outfit::Traveller) clothes += garment.Shape;
        }
    // The game takes these five materials, and puts its own mesh in this one's place.
    model.Meshes["Body"] = {{Together(HairPieces(Hair::Short)), HairLook},
                            {Together(SkinPieces()), ArmorLook},
                            {EyesDecal(Face::Round), {"Eyes", Shader::Eyes}},
                            {MouthDecal(), {"Mouth", Shader::Mouth}},
                            {clothes, ArmorLook}};
    // The file comes after the last mesh, because File() can hold no more than the model has by
    // then.
    Write(BuiltIn + BodyFile, model.File());

    for (const Race& race : {Man, Woman, Big, Small})
        WriteJson(BuiltIn + Folder + race.Name, {{"template", BodyFile},
                                                 {"UnitController", Json::object()},
                                                 {"set",
                                                  {{"Root", {{"scale", race.BodySize}}},
                                                   {"Head", {{"scale", vec3(race.HeadSize)}}},
                                                   {"BraidTip", {{"BoneJiggler", Swaying}}}}}});
}

std::string EyeAddress(Eyes eyes, bool lashes, bool left) {
    // Open and fierce eyes alone have a picture with lashes. For the others both calls give the
    // same address, and WriteFaces takes that as the sign to paint no second picture.
    const bool differs = lashes && (eyes == Eyes::Open || eyes == Eyes::Fierce);
    return Folder + (left ? "Left" : "Right") + EyesNames[int(eyes)] + (differs ? "Lashed" : "") + ".png";
}

Json BothEyes(Eyes eyes) {
    Json both;
    for (const bool left : {true, false}) {
        // The first decal names no race and is the plain one; Woman and Small then add their own.
        // Where such a race has no lashes, its entry repeats the plain address.
        Json decals = ListOf({{"Texture", EyeAddress(eyes, false, left)}});
        for (const Race& race : {Woman, Small})
            decals.push_back({{"Race", race.Name}, {"Texture", EyeAddress(eyes, race.Lashes, left)}});
        both[left ? "LeftEye" : "RightEye"] = {{"Decals", decals}};
    }
    return both;
}

void WriteFaces() {
    for (int i = 0; i < int(std::size(EyesNames)); ++i)
        for (const bool left : {true, false}) {
            const std::string plain = EyeAddress(Eyes(i), false, left),
                              lashed = EyeAddress(Eyes(i), true, left);
            Write(BuiltIn + plain, PaintEye(Eyes(i), false, left).Png());
            if (lashed != plain) Write(BuiltIn + lashed, PaintEye(Eyes(i), true, left).Png());
        }
    const auto mouthAddress = [](Mouth mouth) { return Folder + "Mouth" + MouthNames[int(mouth)] + ".png"; };
    for (int i = 0; i < int(std::size(MouthNames)); ++i)
        Write(BuiltIn + mouthAddress(Mouth(i)), PaintMouth(Mouth(i)).Png());
    for (const auto& [name, eyes, mouth] : Expressions) {
        Json expression{{"type", "FaceExpressionData"},
                        {"Mouth", {{"Decals", ListOf({{"Texture", mouthAddress(mouth)}})}}}};
        // Adds LeftEye and RightEye beside the type and the mouth, which stay as they are because
        // the keys differ.
        expression.update(BothEyes(eyes));
        WriteJson(BuiltIn + Folder + name + ".asset", expression);
    }
    Json blink = BothEyes(Eyes::Closed);
    blink["Duration"] = 4;
    WriteJson(BuiltIn + Folder + "Blink.asset", {{"type", "FaceAnimationData"}, {"Frames", ListOf(blink)}});
}

void WriteMoves() {
    Model model{.Bones = Bones()};
    const auto add = [&](std::vector<Clip> clips, const std::string& prefix) {
        // This has to run before the loop: it gets the bare clip names and the prefix separately,
        // and the loop then renames the clips and moves them away into the model.
        const Json animations = AnimationsOf(MovesFile, clips, prefix);
        for (Clip& clip : clips) {
            clip.Name = prefix + clip.Name;
            model.Clips.push_back(std::move(clip));
        }
        return animations;
    };
    // Who has no weapon fights with the race's own clips.
    const Json peaceful = add(PeacefulClips(), "");
    for (const Style& style : Styles()) {
        Json animations = add(CombatClips(style), style.Name + std::string("-"));
        // Comparing addresses works because Styles() returns a reference to one lasting vector.
        // With a vector returned by value, the peaceful clips would not be found a home here.
        if (&style == &Styles()[Unarmed])
            animations.insert(animations.end(), peaceful.begin(), peaceful.end());
        WriteKit(Folder + style.Name, animations);
    }
    WriteKit(Folder + "Aged", add(AgedClips(), "Aged-"));
    for (const auto& [name, clips] : Emotes()) {
        Json kit{{"type", "EmotionKit"},
                 {"HideWeapons", true},
                 {"CharacterAnimations", {{"Animations", add(clips, name + '-')}}}};
        kit["Skill"] = "skills/" + name;
        WriteJson(BuiltIn + "emotes/" + name + ".asset", kit);
    }
    Write(BuiltIn + MovesFile, model.File());
}

void WriteAccessories() {
    const std::string folder = "accessories/", file = folder + "shapes.glb";
    Model model;
    for (const auto& [name, mesh] : Accessories()) {
        // Moves the shape so that its bone lies at the origin. The bone is read from the first
        // vertex, so an accessory needs at least one vertex and should hang on a single bone.
        model.Meshes[name] = {{mesh.Moved(-Bones()[mesh.Vertices[0].Bones[0]].Place), ThingLook}};
        WriteJson(BuiltIn + folder + name, {{"MeshRenderer", RendererOf(file, model, name)},
                                            {"LegacyAccessoryComponent", Json::object()}});
    }
    Write(BuiltIn + file, model.File());
}

// Nothing else here refers to the four writers, so a new one needs its own Work object in this
// list.
const Work s_body(&WriteBody), s_faces(&WriteFaces), s_moves(&WriteMoves), s_accessories(&WriteAccessories);

}

}
