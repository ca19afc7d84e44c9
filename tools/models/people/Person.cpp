/*
 * Builds a drawable person: meshes are paired with looks, then set on the skeleton in the given
 * pose. Most of the painted pictures serve as masks, whose channels Figure mixes with the person's
 * own colours. Figure and FaceAt both size the pose by race first, so the face is found where it
 * is drawn.
 */
#include "tools/models/people/Person.h"

#include "tools/models/things/Weapons.h"

namespace Models::People {

namespace {

Look Painted(Picture picture, Shader kind, const std::function<vec4(vec4)>& color) {
    for (vec4& pixel : picture.Pixels) pixel = color(pixel);
    return {"", kind, Share(std::move(picture)), kind == Shader::Unit ? .009f : 0, {.2f, .12f, .14f}};
}

Pose Sized(Pose pose, const Race& race) {
    pose[Root].Scale = race.BodySize;
    pose[Head].Scale = vec3(race.HeadSize);
    return pose;
}

Picture BothEyes(Eyes eyes, bool lashes) {
    const Picture left = PaintEye(eyes, lashes, true), right = PaintEye(eyes, lashes, false);
    return Paint(2 * left.Width, left.Height,
                 [&](vec2 at) { return (at.x < .5f ? left : right).At({at.x * 2, at.y}); });
}

}

Parts Person::Figure(const Pose& pose, Expression expression) const {
    const vec3 skin = Rgb(SkinColor), hair = Rgb(HairColor), iris = Rgb(EyeColor);
    // Red moves the skin towards a redder tone, and alpha lays the picture's own colour over that:
    // at alpha 0 only skin shows, at 1 only the picture.
    const auto withSkin = [&](vec4 pixel) {
        return vec4(mix(mix(skin, skin * vec3(1, .68f, .66f), pixel.r), vec3(pixel), pixel.a), pixel.a);
    };
    const auto withHair = [&](vec4 pixel) {
        return vec4(mix(mix(hair, mix(hair, vec3(1, .95f, .85f), .45f), pixel.r), vec3(pixel), pixel.a), 1);
    };
    const auto withIris = [&](vec4 pixel) {
        return vec4(iris * (pixel.r + pixel.g * .7f) + pixel.b, pixel.a);
    };
    // Expressions are numbered from 1, the table from 0.
    const ExpressionParts& face = Expressions[expression - 1];

    Parts parts;
    const Look skinLook = Painted(PaintSkin(FaceStyle), Shader::Unit, withSkin),
               hairLook = Painted(PaintHair(), Shader::Unit, withHair);
    for (auto& [slot, mesh] : SkinPieces()) parts.push_back({mesh, skinLook});
    for (auto& [slot, mesh] : HairPieces(HairStyle)) {
        // Only the first thing worn is looked at, so a hat has to lead the list to hide this piece
        // of hair.
        const bool underHat =
            slot == "Aho" && !Wears.empty() && (Wears[0].ends_with("Hat") || Wears[0].ends_with("Cap"));
        if (!underHat) parts.push_back({mesh, hairLook});
    }
    for (auto& [slot, garment] : Garments(Clothes))
        parts.push_back({garment.Shape, Painted(garment.Painted, Shader::Unit, withSkin)});
    parts.push_back(
        {EyesDecal(FaceStyle), Painted(BothEyes(face.EyesShown, Build.Lashes), Shader::Eyes, withIris)});
    parts.push_back({MouthDecal(), {"", Shader::Mouth, Share(PaintMouth(face.MouthShown))}});
    for (const std::string& name : Wears) parts.push_back({Accessories().at(name), ThingLook});
    if (!Weapon.empty()) {
        // "Bow502" goes to the left hand, while "Book1001" does not match and goes to the right.
        const int hand = Weapon.starts_with("Bow") ? LeftWeapon : RightWeapon;
        parts.push_back({Weapons().at(Weapon).Moved(Bones()[hand].Place).On(hand), ThingLook});
    }
    return Posed(std::move(parts), Bones(), Sized(pose, Build));
}

// The offset is in the head's own space, so it grows and turns with the head.
vec3 Person::FaceAt(const Pose& pose) const {
    return InModel(Bones(), Sized(pose, Build))[Head] * vec4(0, .26f, 0, 1);
}

}
