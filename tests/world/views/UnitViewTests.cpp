/*
 * Checks what a unit shows around its animations: attachment points, weapons, hit and fade
 * effects, and the face. Positions follow from the fixture's model, whose chest is one unit up,
 * and from where the unit was placed. Weapons are read as a string of bone names, one entry for
 * each piece, so one comparison covers both place and visibility. Colours and textures are read
 * from the property block of the body, which has the values the renderer is given.
 */
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/pictures/Texture.h"
#include "tests/world/views/ViewFixture.h"
#include "world/views/FaceAnimator.h"
#include "world/views/equipment/LegacyWeapon.h"
#include "world/views/materials/Uniforms.h"
#include "world/views/skeleton/Skeleton.h"

namespace World {

namespace {

class UnitView : public ViewTest {
  protected:
    // Expects that the body already has a block. A new unit has one even before any effect is set,
    // which the fade test relies on when it looks for a value that is not there yet.
    static const PropertyBlock& LookOf(const LegacyUnit& unit) {
        return *unit.GetModelObject()->GetBelow<Renderer>()->Block();
    }

    // A blade that goes from the back to the hand, and a sheath that is seen only while it is drawn.
    LegacyWeapon& MakeWeapon() {
        LegacyWeapon& weapon = *Create("Sword")->Add<LegacyWeapon>();
        const auto at = [](const char* bone, Types::Race race = {}) {
            return ItemAttachment{race, true, bone, {}, {1, 0, 0, 0}, {1, 1, 1}};
        };
        auto& blade = *Create("Blade", &weapon.Object())->Add<LegacyWeaponComponent>();
        blade.ActiveStates = Data::WeaponState(3);
        // The first entry has no race and serves whoever has no entry of their own; the second is
        // for the race Small alone. The sheath has only the general kind, so it goes to the chest
        // for both.
        blade.DrawnAttachments = {at("R_Weapon"), at("L_Weapon", Types::Race::Small)};
        blade.WithdrawnAttachments = {at("Chest")};
        auto& sheath = *Create("Sheath", &weapon.Object())->Add<LegacyWeaponComponent>();
        sheath.ActiveStates = Data::WeaponState::Drawn;
        sheath.DrawnAttachments = {at("Chest")};
        // The order of adding gives the index: the blade is 0 and the sheath is 1. Events address
        // the pieces by it, and Seen lists them in it.
        weapon.AddComponent(blade);
        weapon.AddComponent(sheath);
        return weapon;
    }

    // Where its pieces are seen.
    static std::string Seen(const LegacyWeapon& weapon) {
        // A hidden piece gives a dash. "R_Weapon Chest " thus means the blade in the right hand
        // and the sheath on the chest, and "Chest - " the blade on the chest with no sheath to be
        // seen.
        std::string bones;
        for (const auto& piece : weapon.Components())
            bones += piece->Object().IsActiveInHierarchy() ? piece->Object().Parent()->Name() + ' ' : "- ";
        return bones;
    }
};

TEST_F(UnitView, PointsComeFromItsTableOrItsBonesAndOffsetsAreMirrored) {
    LegacyUnit& unit = AddUnit(5);
    // Head is at the chest plus half a unit, so 1.5 up. Chest is not in the table and is found as
    // the bone of that name. Hips names a bone that the model lacks, so the point is the unit's
    // own origin and the offset of 9 is dropped.
    unit.SetAttachments(
        {{AttachmentName::Head, "Chest", {0, 0.5f, 0}}, {AttachmentName::Hips, "Tail", {9, 9, 9}}});
    EXPECT_EQ(unit.GetAttachmentPosition(AttachmentName::Head), glm::vec3(5, 1.5f, 0));
    EXPECT_EQ(unit.GetAttachmentPosition(AttachmentName::Chest), glm::vec3(5, 1, 0));
    EXPECT_EQ(unit.GetAttachmentPosition(AttachmentName::Hips), glm::vec3(5, 0, 0));

    SceneObject& effect = *Create("Effect");
    unit.FaceTowards(effect);
    // The offset of 2 is taken away from x instead of added, so the effect lands at 5 - 2 = 3.
    unit.MoveTo(effect, AttachmentName::Chest, {.Offset = {2, 0, 0}});
    EXPECT_EQ(effect.WorldPosition(), glm::vec3(3, 1, 0));
    unit.AttachTo(effect, AttachmentName::Head, {.Offset = {2, 0, 0}}, true);
    EXPECT_EQ(effect.WorldPosition(), glm::vec3(3, 1.5f, 0));

    unit.RemoveModel();
    EXPECT_EQ(unit.GetAttachmentPosition(AttachmentName::Head), glm::vec3(5, 0, 0));
    // There is no result to compare for these two calls. They only have to get through without a
    // model.
    unit.AttachTo(effect, AttachmentName::Root, {}, true);
    unit.PlayState(UnitControllerState::Spawn);
}

TEST_F(UnitView, WhatHangsAtAScaledBoneCanKeepItsSize) {
    SceneObject& model = *Instantiate(*Author("giant", R"({"name": "b", "scale": [2, 2, 2],
        "Skeleton": {"root": "#", "bones": ["#c", "#Head"]}, "children": [{"name": "Head"}, {"name": "c"}]})"));
    AttachmentHelper helper(std::make_shared<LegacySkeleton>(model), {});
    SceneObject& hat = *Create("Hat");
    helper.AttachTo(hat, "Head", {}, true);
    // The bone is twice as large, so without the last argument the hat would be too. It keeps its
    // size of 1 in the world.
    EXPECT_EQ(hat.WorldScale(), glm::vec3(1));
    // Names are matched by case, so "head" finds nothing and the root of the model, named b, is
    // given instead.
    EXPECT_EQ(helper.GetBone("head").Name, "b");

    const Skeleton& table = *model.Get<Skeleton>();
    // Each step multiplies the hash by 31 and adds the next character: 97 * 31 + 98 = 3105. Tables
    // that hold hashes depend on exactly this result.
    EXPECT_EQ(Skeleton::StringToHash("ab"), 3105);
    EXPECT_EQ(table.GetBone("Head"), hat.Parent());
    // The table lists its bones in another order than the children stand in the model, so a lookup
    // that mixed up the two would give the wrong object here.
    EXPECT_EQ(table.GetBone("c"), model.Child(1));
    EXPECT_EQ(table.GetBoneOrRoot("L_ShoulderArmor"), &model);
}

TEST_F(UnitView, AWeaponMovesWithItsStatesAndTheRace) {
    LegacyUnit& unit = AddUnit<LegacyCharacter>();
    LegacyWeapon& sword = MakeWeapon();
    unit.SetMainWeapon(&sword, false);
    EXPECT_EQ(Seen(sword), "Chest - ");
    unit.OnAnimationEvent(EventName::DrawWeaponEvent);
    EXPECT_EQ(Seen(sword), "R_Weapon Chest ");
    EXPECT_EQ(unit.RightWeapon, sword.Components()[0]);
    // This event hides the piece with index 1, the sheath, and leaves the blade in the hand.
    unit.OnAnimationEvent(EventName(1201));
    EXPECT_EQ(Seen(sword), "R_Weapon - ");
    unit.RaiseCurrentWeapon();
    EXPECT_EQ(Seen(sword), "- - ");

    // The race is changed while the weapon is raised and out of sight. Lowering it chooses the
    // attachments again, so the blade comes back in the left hand, and the sheath hidden by the
    // event is seen again.
    unit.Race = Types::Race::Small;
    unit.LowerCurrentWeapon();
    EXPECT_EQ(Seen(sword), "L_Weapon Chest ");
    EXPECT_TRUE(unit.LeftWeapon && !unit.RightWeapon);

    unit.OnAnimationEvent(EventName(1102));
    unit.OnAnimationEvent(EventName(10600));
    // An index past the last piece and an unknown event are logged and otherwise ignored, so bad
    // data in a clip does not stop the unit.
    EXPECT_EQ(log.Text(), "Sword - invalid component index: 2\nUnsupported event: 10600\n");
}

TEST_F(UnitView, AnotherWeaponHidesTheMainOneAndEndsWhenThatComesBack) {
    LegacyUnit& unit = AddUnit<LegacyCharacter>();
    // These references turn false when their object is destroyed, which is how the test sees that
    // a replaced weapon is gone.
    const Ref<LegacyWeapon> first = MakeWeapon(), main = MakeWeapon(), other = MakeWeapon();
    unit.SetMainWeapon(first.Get(), false);
    unit.SetMainWeapon(main.Get(), false);
    EXPECT_FALSE(first);
    EXPECT_EQ(unit.CurrentWeapon(), main.Get());

    unit.SetCurrentWeapon(other.Get());
    unit.DrawWeapon();
    EXPECT_EQ(Seen(*main) + Seen(*other), "- - R_Weapon Chest ");
    // Null means back to the main weapon. It comes back drawn, since drawing applied to the unit
    // and not only to the weapon it held then.
    unit.SetCurrentWeapon(nullptr);
    EXPECT_EQ(Seen(*main), "R_Weapon Chest ");
    EXPECT_FALSE(other);
    // The pieces hang at the bones and not below their weapon, so this count would show a blade
    // that outlived its owner.
    EXPECT_EQ(unit.GetAttachmentTransform(AttachmentName::HandRight).ChildCount(), 1);
}

TEST_F(UnitView, AHitDuringAHitEndsAtRestAndInItsOwnColours) {
    LegacyUnit& unit = AddUnit();
    unit.OnHitAction(9, {1, 0, 0, 1}, true, Facing::Right);
    Step(3);
    EXPECT_FLOAT_EQ(unit.unitViewHolder->LocalPosition().x, -0.5f);
    // The second hit comes while the first still has most of its 9 seconds to go and has moved the
    // unit by half a unit. It brings no push of its own, so the old shift must not be left
    // standing when it ends.
    unit.OnHitAction(0.35f, {1, 1, 1, 1}, false, Facing::Right);
    Step(3);
    EXPECT_EQ(*LookOf(unit).FindVector(Uniforms::HitColor), Color(1));
    Step(3);
    EXPECT_EQ(*LookOf(unit).FindVector(Uniforms::HitColor), Color(0));
    EXPECT_EQ(unit.unitViewHolder->LocalPosition(), glm::vec3(0));
}

TEST_F(UnitView, AFadeThatIsInterruptedJumpsToItsEndFirst) {
    LegacyUnit& unit = AddUnit();
    EXPECT_FALSE(LookOf(unit).FindVector(Uniforms::DitherAlpha));
    unit.SetDitherAlpha(1, 0);
    unit.SetDitherAlpha(0.3f, 0.5f);
    Step(3);
    unit.SetDitherAlpha(1, 0.5f);
    // Three of the five steps have passed, so the fade to 0.3 was not yet done. The new call
    // finishes it at once, and its own fade starts from 0.3 with no step in between.
    EXPECT_FLOAT_EQ(LookOf(unit).FindVector(Uniforms::DitherAlpha)->x, 0.3f);
    Step(7);
    EXPECT_FLOAT_EQ(LookOf(unit).FindVector(Uniforms::DitherAlpha)->x, 1);
}

TEST_F(UnitView, AFaceBlinksOverItsExpressionButNotWhenDead) {
    const auto decal = [](const std::shared_ptr<Texture>& texture, Types::Race race = {}) {
        const auto data = std::make_shared<FaceDecalData>();
        data->Decals = {{race, texture}};
        return data;
    };
    const auto calm = std::make_shared<FaceExpressionData>();
    calm->LeftEye = calm->Mouth = decal(Texture::White());
    const auto blink = std::make_shared<FaceAnimationData>();
    // The second black decal is for the race Big, which this unit is not. That is why the mouth is
    // expected to stay white through every blink.
    blink->Frames = {{{decal(Texture::Black()), {}, decal(Texture::Black(), Types::Race::Big)}, 5}};
    LegacyUnit& unit = AddUnit<LegacyCharacter>();
    unit.GetFaceAnimator().Init({}, calm, blink);
    const auto framesClosed = [&] {
        int closed = 0;
        // Returns in how many of 95 frames, or 9.5 seconds, the left eye was black. The moment of
        // a blink is not fixed, so the caller checks a range instead of a number.
        for (int frame = 0; frame < 95; ++frame) {
            Step();
            closed += *LookOf(unit).FindTexture(Uniforms::LeftEyeTex) == Texture::Black();
            EXPECT_EQ(*LookOf(unit).FindTexture(Uniforms::MouthTex), Texture::White());
        }
        return closed;
    };
    const int closed = framesClosed();
    EXPECT_TRUE(closed >= 2 && closed <= 8) << closed;
    unit.SetDead(true);
    // Gives a blink that was under way at the moment of death time to end before the frames are
    // counted.
    Step(3);
    EXPECT_EQ(framesClosed(), 0);
}

}

}
