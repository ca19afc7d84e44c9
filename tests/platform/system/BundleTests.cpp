/*
 * Writes small bundles into a temporary folder and loads texts, pictures, templates, scenes and
 * sounds from them. Open writes and opens a bundle, and Wait steps the loop until a load is done,
 * since results are handed out in a later step. The folder is also set as the content folder,
 * which is where Resources finds its bundle. Much of the rest is about lifetime: what an open
 * bundle keeps, what its closing lets go, and what a holder may still use.
 */
#include <filesystem>
#include <gtest/gtest.h>

#include "platform/drawing/pictures/Texture.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Workers.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Scene.h"
#include "platform/scene/Template.h"
#include "platform/sound/SoundClip.h"
#include "platform/system/Bundle.h"
#include "platform/system/Resources.h"
#include "tests/platform/sound/MadeMedia.h"
#include "tests/platform/system/TemporaryFolder.h"

using namespace Platform;

namespace {

// Has one field for an asset and one for another object, the two kinds of reference a template has
// to resolve. Its name is what the templates below give as "type".
struct Caption : Component {
    Asset<std::string> Text;
    Ref<SceneObject> Partner;
    FIELDS(Text, Partner);
};
COMPONENT(Caption);

struct BundleTest : testing::Test {
    BundleTest() {
        Loop::ResetForTests();
        Scenes::ResetForTests();
        Folders::SetContent(folder.Path);
    }
    ~BundleTest() override {
        Resources::ResetForTests();
        Scenes::ResetForTests();
        Workers::ResetForTests();
        Loop::ResetForTests();
    }

    std::shared_ptr<Bundle> Open(const std::vector<BundleItem>& items) {
        // The files are numbered from 1 in the order of opening; the last test relies on that to
        // find its own.
        const std::string path = folder.Path + "/" + std::to_string(++bundles) + ".bundle";
        EXPECT_TRUE(WriteBundle(path, items));
        return Wait(Bundle::Open(path)).Result();
    }

    template <class L>
    L Wait(L later) {
        // Not even an asset that is already loaded may be done at once. Ten steps are the limit,
        // so a load that never ends fails here and does not hang.
        EXPECT_FALSE(later.Done());
        for (int i = 0; i < 10 && !later.Done(); ++i) Loop::Step(0.01);
        EXPECT_TRUE(later.Done());
        return later;
    }

    TemporaryFolder folder;
    int bundles = 0;
};

}

TEST_F(BundleTest, AnAssetComesOnceAndOnlyAsWhatItIs) {
    const auto bundle = Open({{"greeting", "Text", "こんにちは"}, {"odd", "Unheard", "x"}});
    const Asset<std::string> text = Wait(bundle->Load<std::string>("greeting")).Result();
    EXPECT_EQ(*text, "こんにちは");
    // Equal to the first, so the second load gave the same asset and not another copy.
    EXPECT_EQ(Wait(bundle->Load<std::string>("greeting")).Result(), text);
    // A text asked for as an object gives none, just like an unknown name, an unknown type or a
    // missing file.
    EXPECT_FALSE(Wait(bundle->Load<SceneObject>("greeting")).Result());
    EXPECT_FALSE(Wait(bundle->Load("none")).Result());
    EXPECT_FALSE(Wait(bundle->Load("odd")).Result());
    EXPECT_FALSE(Wait(Bundle::Open(folder.Path + "/none")).Result());
}

TEST_F(BundleTest, WhatATemplateNamesIsLoadedWithItAcrossBundles) {
    const auto texts = Open({{"texts/ok", "Text", "OK"}});
    // The window names the button and the button a text from the other bundle, so loading the
    // window has to go through both steps.
    const auto bundle = Open(
        {{"ui/button", "Template", R"({"components":[{"type":"Caption","Text":"texts/ok"}]})", {"texts/ok"}},
         {"ui/window", "Template", R"({"children":[{"template":"ui/button","name":"Ok"}]})"}});
    const auto window = Wait(bundle->Load<SceneObject>("ui/window")).Result();
    ASSERT_TRUE(window);
    EXPECT_EQ(*window->Children()[0]->Get<Caption>()->Text, "OK");
    // Asking for a component gives the one on the template's object.
    EXPECT_EQ(*Wait(bundle->Load<Caption>("ui/button")).Result()->Text, "OK");
}

TEST_F(BundleTest, PicturesAreDecodedAheadAndABrokenOneIsNone) {
    const std::vector<uint8_t> png =
        EncodePng({.Width = 2, .Height = 1, .Bytes = std::vector<uint8_t>(8, 200)});
    const std::string bytes(png.begin(), png.end());
    // The broken one has the beginning of a GIF and no picture after it.
    const auto bundle = Open({{"icon", "Texture", bytes}, {"broken", "Texture", "GIF89a"}});
    const Asset<Texture> icon = Wait(bundle->Load<Texture>("icon")).Result();
    ASSERT_TRUE(icon);
    EXPECT_EQ(icon->Width(), 2);
    EXPECT_EQ(icon->Pixels(), std::vector<uint8_t>(8, 200));
    EXPECT_FALSE(Wait(bundle->Load("broken")).Result());
}

TEST_F(BundleTest, ATemplateThatNamesItselfIsNone) {
    // Loading a needs b, which needs a again; this must end with no asset and within the ten steps
    // of Wait.
    const auto bundle = Open({{"a", "Template", R"({"children":[{"template":"b"}]})", {"b"}},
                              {"b", "Template", R"({"children":[{"template":"a"}]})", {"a"}}});
    EXPECT_FALSE(Wait(bundle->Load("a")).Result());
}

TEST_F(BundleTest, ClosingForgetsAllButWhatIsStillHeld) {
    auto bundle = Open({{"kept", "Text", "kept"}, {"dropped", "Text", "dropped"}});
    const Asset<std::string> kept = Wait(bundle->Load<std::string>("kept")).Result();
    // Only a weak pointer is left of this one, so the bundle alone keeps it alive until it is
    // closed.
    const std::weak_ptr<std::string> dropped = Wait(bundle->Load<std::string>("dropped")).Result().Shared();
    const auto underWay = bundle->Load("dropped");
    EXPECT_FALSE(dropped.expired());
    bundle->Close();
    EXPECT_TRUE(dropped.expired());
    EXPECT_EQ(*kept, "kept");
    // Close does not finish the load under way: it is still open here and comes to nothing in a
    // later step.
    EXPECT_FALSE(Wait(underWay).Result());
    // The text is still held, but a closed bundle does not give it out again.
    EXPECT_FALSE(Wait(bundle->Load("kept")).Result());
}

TEST_F(BundleTest, ASceneIsFoundWhileItsBundleIsOpen) {
    const auto bundle = Open({{"Field", "Scene", R"({"children":[
        {"name":"A","components":[{"type":"Caption","Partner":"#B"}]}, {"name":"B"}]})"}});
    // Steps the loop itself, because LoadScene gives a pointer and Wait takes the load by value.
    const auto load = LoadScene("Field");
    for (int i = 0; i < 10 && !load->Done(); ++i) Loop::Step(0.01);
    ASSERT_FALSE(load->Failed());
    const auto& tops = ActiveScene()->TopObjects();
    ASSERT_EQ(tops.size(), 2u);
    // "#B" is found although B comes after A in the text.
    EXPECT_EQ(tops[0]->Get<Caption>()->Partner, tops[1]);
    bundle->Close();
    EXPECT_TRUE(LoadScene("Field")->Failed());
}

TEST_F(BundleTest, ResourcesAreThereAtOnceAndUnusedOnesCanGo) {
    // There is no such file yet. This must not be remembered, as the same name has to be found
    // once the bundle is written.
    EXPECT_FALSE(Resources::Load<std::string>("info"));
    ASSERT_TRUE(
        WriteBundle(folder.Path + "/Resources.bundle", {{"info", "Text", "1.0"}, {"bg", "Template", "{}"}}));
    Asset<std::string> info = Resources::Load<std::string>("info");
    EXPECT_EQ(*info, "1.0");
    EXPECT_EQ(Wait(Resources::LoadLater<std::string>("info")).Result(), info);
    const std::weak_ptr<std::string> watched = info.Shared();
    // Nothing goes here, as info still holds the text; after it is emptied the same call lets the
    // text go.
    Wait(Resources::UnloadUnused());
    EXPECT_EQ(Resources::Load<std::string>("info"), info);
    info = {};
    Wait(Resources::UnloadUnused());
    EXPECT_TRUE(watched.expired());
    EXPECT_EQ(*Resources::Load<std::string>("info"), "1.0");
}

TEST_F(BundleTest, ALongSoundIsReadFromItsFileAsItPlays) {
    const auto sound = Tests::MakeSound("ogg", {.Seconds = 12});
    // The sound lies between two other items, so reading it has to begin at its offset and end
    // with its length.
    const auto bundle = Open({{"first", "Text", "1"}, {"long", "SoundClip", *sound}, {"last", "Text", "3"}});
    const auto clip = Wait(bundle->Load<SoundClip>("long")).Result().Shared();
    const auto play = [](const std::shared_ptr<const SoundClip>& what) {
        // Room for 13 seconds of one channel, more than the 12 there are, so that a single Read
        // reaches the end; then cut to what was read.
        std::vector<int16_t> samples(size_t(what->Rate()) * 13);
        samples.resize(SoundReader(what, 0).Read(samples.data(), samples.size(), false));
        return samples;
    };
    const auto whole = play(*SoundClip::Read("in memory", sound));
    EXPECT_EQ(play(clip), whole);

    const std::string path = folder.Path + "/1.bundle";
    // Halves the file under the clip that is already loaded. The other two items are a byte each,
    // so about half of the sound is left. Had the clip been taken into memory it would still play
    // whole.
    std::filesystem::resize_file(path, std::filesystem::file_size(path) / 2);
    const size_t left = play(clip).size();
    EXPECT_GT(left, whole.size() / 4);
    EXPECT_LT(left, whole.size() * 3 / 4);
}
