/*
 * Checks that widgets which load their picture in the background end with the one asked for last,
 * show nothing of an earlier item meanwhile and give back what they loaded. The fixture writes
 * small pictures and moves the loading on with Step, so a test can look at the moments before and
 * after a picture arrives. The last test puts its own builder of face icons into the service
 * registry and answers the requests in the wrong order.
 */
#include "foundation/ServiceRegistry.h"
#include "network/records/Characters.h"
#include "tests/assets/AssetFixture.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/FaceIconView.h"

namespace Tovanel::UI {

namespace {

// Pictures "1.png" to "3.png", each as wide as its name says.
class PicturesByAddress : public Foundation::AssetTest {
  protected:
    PicturesByAddress() {
        for (int width = 1; width <= 3; ++width) {
            // One row of RGB pixels, three bytes for each; the content does not matter because a
            // picture is told by its width.
            const auto png = EncodePng({width, 1, PixelFormat::Rgb, std::vector<uint8_t>(size_t(width) * 3)});
            Author("built-in/" + std::to_string(width) + ".png", std::string(png.begin(), png.end()));
        }
        Begin();
        image = Create("Icon")->Add<Image>();
    }
    // 0 while nothing shows.
    int Shown() const { return image->IsEnabled() ? int(image->GetSprite()->Rectangle().Width) : 0; }

    Image* image;
};

TEST_F(PicturesByAddress, TheLatestWinsAndAllAreGivenBack) {
    AssetImage& icon = *image->Object().Add<AssetImage>();
    std::vector<AssetImage::Load> loads;
    for (const char* address : {"1.png", "2.png", "3.png", "3.png"}) {
        icon.Setup(address);
        loads.push_back(icon.Handle());
        EXPECT_EQ(Shown(), 0);
    }
    Step(10);
    EXPECT_EQ(Shown(), 3);
    // Asking again for the address that is already loading keeps the same load, whereas the
    // overtaken ones are given back.
    EXPECT_EQ(loads[2], loads[3]);
    EXPECT_FALSE(loads[0].IsValid());
    Destroy(&icon.Object());
    Step(3);
    for (const auto& load : loads) EXPECT_FALSE(load.IsValid());
}

TEST_F(PicturesByAddress, ThePictureOfAnotherItemIsNeverShown) {
    AssetImage& icon = *image->Object().Add<AssetImage>();
    icon.Setup("1.png");
    Step(10);
    icon.Setup("2.png");
    icon.Setup("2.png");
    // Neither the repeated address nor switching off and on may bring back picture 1, which the
    // image had before.
    icon.SetIsShow(false);
    icon.SetIsShow(true);
    EXPECT_EQ(Shown(), 0);
    icon.Setup("");
    Step(10);
    EXPECT_EQ(Shown(), 0) << "it came when nobody wanted it any more";
    icon.Setup("2.png");
    Step(10);
    EXPECT_EQ(Shown(), 2);
    icon.Setup("3.png");
    Step(10);
    icon.Setup("2.png");
    // No Step lies between Setup and this line, so the picture has to be there within the call.
    EXPECT_EQ(Shown(), 2) << "it is loaded still";

    icon.Setup("none.png");
    const AssetImage::Load failed = icon.Handle();
    Step(10);
    icon.Setup("none.png");
    EXPECT_EQ(Shown(), 0);
    EXPECT_NE(icon.Handle(), failed) << "it is tried again";
}

TEST_F(PicturesByAddress, AViewThatGoesWhileItLoadsKeepsNothing) {
    LoadSpriteView& view = *image->Object().Add<LoadSpriteView>();
    view.Show("2.png");
    Step(10);
    EXPECT_EQ(Shown(), 2);
    EXPECT_EQ(view.SizeDelta(), glm::vec2(2, 1));
    view.Show("3.png");
    Destroy(&view.Object());
    Step(10);
    // Loading it here takes one reference. A count of 2 would mean that the destroyed view still
    // holds its own.
    for (const char* address : {"2.png", "3.png"})
        EXPECT_EQ(Wait(Foundation::AssetSystem::LoadAssetAsync<Sprite>(address)).ReferenceCount(), 1)
            << address;
}

TEST_F(PicturesByAddress, AFaceThatWasAskedForEarlierDoesNotReplaceTheNewOne) {
    struct Studio : IFaceIconManager, Alive {
        int32_t RequestIcon(const Types::Avatar&, FaceIconBuildCallback callback) override {
            asked.push_back(callback);
            // Counted after the request is added, so the first token is 1 and 0 stands for no
            // cancelling yet.
            return int32_t(asked.size());
        }
        void CancelRequest(int32_t token) override { cancelled = token; }
        std::vector<FaceIconBuildCallback> asked;
        int32_t cancelled = 0;
    } studio;
    const Types::Avatar avatar{.Race = Types::Race::Man};
    RawImage& face = *Create("Face")->Add<RawImage>();
    FaceIconView& view = *face.Object().Add<FaceIconView>();
    view.Setup(avatar);
    EXPECT_FALSE(view.IsWork() || face.IsEnabled()) << "without a builder";

    Foundation::ServiceRegistry::RegisterService<IFaceIconManager>(&studio);
    view.Setup(avatar);
    view.Setup(avatar);
    // The second Setup gives up the request of the first.
    EXPECT_EQ(studio.cancelled, 1);
    // The newer request is answered first. The older answer comes in spite of its cancelling and
    // must change nothing.
    studio.asked[1](Texture::Black());
    studio.asked[0](Texture::White());
    EXPECT_EQ(face.GetTexture(), Texture::Black());
    EXPECT_TRUE(face.IsEnabled() && !view.IsWork());
    // The builder lives on the stack of this test, so the registry must not keep its address.
    Foundation::ServiceRegistry::UnregisterService<IFaceIconManager>();
}

}

}
