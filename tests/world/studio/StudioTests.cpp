/*
 * Tests how characters are pictured away from the field: lending rooms with a camera and a
 * texture, building the character a menu shows, and taking face icons. Answers come back by
 * ticket, event or callback, and the last two may need frames, so those tests step the world until
 * the answers are there.
 */
#include "platform/drawing/Graphics.h"
#include "platform/scene/Layers.h"
#include "platform/scene/Template.h"
#include "tests/platform/scene/SceneFixture.h"
#include "tests/world/TestWorld.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/mediators/units/CaptureStudioCharacterViewMediator.h"
#include "world/studio/CaptureStudio.h"
#include "world/studio/FaceIconManager.h"

namespace World {

namespace {

// The digest holds the two values that vary, so equal arguments give looks that count as the same.
CharacterAvatarInformation Looks(Types::Race race, int32_t hair = 1) {
    CharacterAvatarInformation avatar{.AvatarDigest = Format("{0} {1}", race, hair), .Race = race};
    avatar.FaceId = avatar.EyeColorId = avatar.HairColorId = avatar.SkinColorId = AvatarPartId(1);
    avatar.HairStyleId = AvatarPartId(hair);
    return avatar;
}

TEST_F(SceneTest, TheStudioLendsTwoRoomsAndKeepsTheirTextures) {
    CaptureStudio& studio = *CaptureStudio::Get(true);
    const CaptureStudio::Wish small{.TextureWidth = 8};
    const auto stage = MakeTemplate("stage");
    // A stage without a camera is refused and takes up no room, for two locks succeed right after.
    EXPECT_EQ(studio.Lock(small, stage.get()), CaptureStudio::InvalidTicket);
    stage->Add<Camera>();
    const int32_t first = studio.Lock(small, stage.get()), second = studio.Lock({});
    EXPECT_EQ(studio.Lock(small), CaptureStudio::InvalidTicket);
    EXPECT_EQ(studio.GetTexture(second)->Width(), 1080);

    const auto texture = studio.GetTexture(first);
    const Ref camera = studio.GetCamera(first);
    EXPECT_EQ(camera->target, texture);
    EXPECT_EQ(camera->cullingMask, Layers::Mask(camera->Object().Layer()));
    studio.Unlock(first);
    EXPECT_FALSE(camera);
    // The next wish of that size gets the same texture under a new ticket, and the old ticket
    // finds nothing.
    EXPECT_EQ(studio.GetTexture(studio.Lock(small)), texture);
    EXPECT_FALSE(studio.GetTexture(first));
}

using StudioTest = WorldTest;

TEST_F(StudioTest, AMenusCharacterIsBuiltOnceForItsLooksAndRemoved) {
    MakeWorld({EngineId::CaptureStudioViewBuildEngine, EngineId::CharacterViewBuildEngine});
    auto& menus = Get<CaptureStudioCharacterViewMediator>();
    std::string told;
    menus.NotifyCharacterViewBuildComplete +=
        [&](bool built, int64_t, LegacyCharacter*, const auto&) { told += built ? 'y' : 'n'; };
    menus.RequestBuildCharacterView(5, Looks(Types::Race::Woman), false);
    StepUntil([&] { return !told.empty(); });
    menus.RequestBuildCharacterView(5, Looks(Types::Race::Woman), false);
    // No frame lies between the second request and this check, so known looks must be answered
    // within the call.
    EXPECT_EQ(told, "yy");
    menus.RequestBuildCharacterView(5, Looks(Types::Race::None), false);
    StepUntil([&] { return told == "yyn"; });
    menus.RequestRemoveCharacterView(5);
    EXPECT_TRUE(NodesDB().QueryNodes<CaptureStudioCharacterViewNode>().empty());
}

TEST_F(StudioTest, AFaceIsTakenOnceForAllWhoStillWantIt) {
    MakeWorld();
    FaceIconManager& faces = Need(FaceIconManager::Get(false));
    std::vector<std::shared_ptr<Texture>> icons;
    const auto keep = [&](std::shared_ptr<Texture> icon) { icons.push_back(icon); };
    // A cancelled request must not reach keep: the wait ends at exactly three icons, one for each
    // of the next three requests.
    faces.CancelRequest(faces.RequestIcon(Looks(Types::Race::Man, 2), keep));
    faces.RequestIcon(Looks(Types::Race::Man), keep);
    faces.RequestIcon(Looks(Types::Race::Woman, 2), keep);
    faces.RequestIcon(Looks(Types::Race::Man), keep);
    StepUntil([&] { return icons.size() == 3; });
    faces.RequestIcon(Looks(Types::Race::Man), keep);
    ASSERT_EQ(icons.size(), 4u);
    EXPECT_TRUE(icons[0] == icons[1] && icons[0] == icons[3] && icons[0] != icons[2]);

    const Graphics::UseTarget target(static_cast<RenderTexture*>(icons[2].get()));
    const Picture face = Graphics::ReadPixels();
    // Alpha of the middle pixel, in rows of 128 with four bytes a pixel: (64 * 128 + 64) * 4 + 3 =
    // 33027.
    EXPECT_EQ(face.Bytes[(64 * 128 + 64) * 4 + 3], 255);
    EXPECT_EQ(face.Bytes.back(), 0);
}

}

}
