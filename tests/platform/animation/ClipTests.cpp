/*
 * Checks how clips are read, how a ClipPlayer writes their curves into objects, components and
 * materials, and when their events are called. Evaluate moves the player on by the seconds it is
 * given and applies the pose at once, while Step lets whole frames of a tenth of a second do so.
 * ClipAnimation is tested on top of this, as the component that starts a clip by itself and finds
 * others by name. The last tests feed in clips that must be refused, in text and in packed form.
 */
#include "platform/animation/ClipAnimation.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/core/Id.h"
#include "platform/drawing/SpriteRenderer.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/Image.h"
#include "tests/platform/animation/AnimationFixture.h"

namespace Platform {

namespace {

// Offers the clips a struct, an integer and a flag to animate and a method for events to call. It
// records each Ring and counts the calls of OnAnimated, so the tests can see how often it was
// told.
class Bell : public Component {
  public:
    Rect area;
    int32_t count = 0;
    bool isLoud = false;
    FIELDS(area, count, isLoud);
    CALLS(Ring);

    void Ring(int32_t tone) { rung.push_back(tone); }
    void OnAnimated() override { ++changes; }

    std::vector<int32_t> rung;
    int changes = 0;
};
COMPONENT(Bell);

class Clips : public AnimationTest {};

}

TEST_F(Clips, PropertiesOfObjectsAndComponentsFollowTheirCurves) {
    SceneObject* const top = Create("Top");
    auto* const bell = Create("Bell", top)->Add<Bell>();
    auto* const sprite = top->Add<SpriteRenderer>();
    bell->area = {1, 1, 1, 1};
    auto* const player = top->Add<ClipPlayer>();
    ASSERT_TRUE(player->Play(Read<Clip>(R"({
        "curves": [
            { "property": "position.y", "keys": [ { "value": 0 }, { "time": 1, "value": 8, "ease": "InQuad" } ] },
            { "property": "SpriteRenderer.color",
              "keys": [ { "value": [1, 0, 0, 1] }, { "time": 1, "value": [0, 1, 0, 1] } ] },
            { "path": "Bell", "property": "rotation", "keys": [ { "value": [0, 0, 0] }, { "time": 1, "value": [0, 0, 90] } ] },
            { "path": "Bell", "property": "Bell.area.Width", "keys": [ { "value": 2 }, { "time": 1, "value": 4 } ] },
            { "path": "Bell", "property": "Bell.count", "keys": [ { "value": 0 }, { "time": 1, "value": 3 } ] },
            { "path": "Bell", "property": "Bell.isLoud", "keys": [ { "value": false }, { "time": 0.5, "value": true } ] },
            { "path": "Bell", "property": "active", "keys": [ { "value": true }, { "time": 1, "value": false } ] } ] })")));
    // Set after Play, so that x and z show that a curve for position.y leaves the other two parts
    // alone.
    top->SetLocalPosition({5, 5, 5});

    player->Evaluate(0.5);
    // InQuad squares the progress: half the time gives a quarter of the way, 8 * 0.25 = 2.
    EXPECT_EQ(top->LocalPosition(), glm::vec3(5, 2, 5));
    EXPECT_EQ(sprite->color, Color(0.5, 0.5, 0, 1));
    EXPECT_NEAR(bell->Object().LocalEuler().z, 45, 0.01);
    // One member inside a struct is written and its neighbours keep their 1. The width is halfway
    // from 2 to 4.
    EXPECT_EQ(bell->area, (Rect{1, 1, 3, 1}));
    // Halfway to 3 is 1.5, and an integer field gets it cut down to 1.
    EXPECT_EQ(bell->count, 1);
    // Flags do not blend but jump at the key, and a time equal to the key's already counts.
    EXPECT_TRUE(bell->isLoud);
    // Three fields of the bell changed, yet it is told once for the whole pose.
    EXPECT_EQ(bell->changes, 1);
    // Evaluate adds to the time, so 0 stays at half a second and writes the same values again.
    player->Evaluate(0);
    EXPECT_EQ(bell->changes, 1) << "what holds still is not told again";

    // The time is now 3.5, far past the last key at 1. The curves hold their last values.
    player->Evaluate(3);
    EXPECT_EQ(top->LocalPosition().y, 8);
    EXPECT_FALSE(bell->Object().IsActive());
}

TEST_F(Clips, ValuesOfMaterialsChangeOnlyForWhatIsAnimated) {
    const auto shared = std::make_shared<Material>(Shader::Plain());
    auto* const image = Create("Image")->Add<Image>();
    auto* const other = Create("Other")->Add<Image>();
    for (Image* one : {image, other}) one->SetMaterial(shared);
    auto* const player = image->Object().Add<ClipPlayer>();
    player->Play(Read<Clip>(R"({ "curves": [
        { "property": "Image._Color.w", "keys": [ { "value": 1 }, { "time": 1, "value": 0 } ] },
        { "property": "Image.color", "keys": [ { "value": [0, 0, 1, 1] } ] } ] })"));
    player->Evaluate(0.25);
    // Animating a material's value gives the image a material of its own, as the shared one would
    // change for every user. The second Evaluate must go on with that copy and not make another.
    const auto own = image->GetMaterial();
    player->Evaluate(0.25);
    EXPECT_EQ(own, image->GetMaterial());
    // Two steps of 0.25 have brought the time to 0.5, and w of the colour is its alpha.
    EXPECT_FLOAT_EQ(own->GetColor(Id("_Color")).a, 0.5f);
    EXPECT_EQ(image->GetColor(), Color(0, 0, 1, 1));
    EXPECT_EQ(other->GetMaterial(), shared);
    EXPECT_EQ(shared->GetColor(Id("_Color")), Color(1));
}

TEST_F(Clips, ALoopCallsItsEventsWheneverTimeRunsOverThem) {
    SceneObject* const top = Create("Top");
    auto* const bell = top->Add<Bell>();
    auto* const player = top->Add<ClipPlayer>();
    // Without a clip the player counts as being at the end, so whoever waits for 1 does not wait
    // forever.
    EXPECT_EQ(player->NormalizedTime(), 1);
    const auto clip = Read<Clip>(
        R"({ "length": 1, "loop": true, "events": [ { "time": 0.5, "call": "Ring", "number": 7 } ] })");
    player->Play(clip);
    EXPECT_EQ(player->NormalizedTime(), 0);
    Step(26);
    // For a loop the whole part counts the finished rounds. The event at 0.5 was passed at 0.5,
    // 1.5 and 2.5 seconds, which makes three calls.
    EXPECT_NEAR(player->NormalizedTime(), 2.6, 1e-6);
    EXPECT_EQ(bell->rung, (std::vector{7, 7, 7}));
    // A jump in time calls no events, not even those it leaps over.
    player->SetTime(0);
    EXPECT_EQ(bell->rung.size(), 3);

    player->SetEnabled(false);
    Step(6);
    EXPECT_EQ(player->Time(), 0);
    player->SetEnabled(true);
    player->speed = 2;
    // Three frames at double speed are 0.6 seconds, enough to pass the event at 0.5 once more.
    Step(3);
    EXPECT_EQ(bell->rung.size(), 4);
    // Playing nothing is refused and leaves the clip that was there.
    EXPECT_FALSE(player->Play(nullptr));
    EXPECT_EQ(player->Current(), clip.get());
}

TEST_F(Clips, AWidgetPlaysItsClipsByName) {
    SceneObject* const original = Create("Widget");
    auto* const authored = original->Add<ClipAnimation>();
    authored->clip = Read<Clip>(
        R"({ "curves": [ { "property": "position.x", "keys": [ { "value": 1 }, { "time": 0.2, "value": 2 } ] } ] })");
    authored->clips = {
        {"FadeOut", Read<Clip>(R"({ "events": [ { "time": 0.3, "call": "Ring", "number": 1 } ] })")}};
    original->Add<Bell>();

    // The copy starts its main clip without being asked, since nothing here calls Play on it
    // before the first check.
    auto* const widget = Instantiate(*authored);
    EXPECT_TRUE(widget->IsPlaying());
    EXPECT_EQ(widget->Object().LocalPosition().x, 1) << "the first pose is there at once";
    Step();
    EXPECT_TRUE(widget->IsPlaying());
    // The clip is 0.2 seconds long and half over. Had this call begun it anew, it would still be
    // playing after the next frame.
    EXPECT_TRUE(widget->Play()) << "does not begin anew";
    Step();
    EXPECT_FALSE(widget->IsPlaying());
    EXPECT_EQ(widget->Object().LocalPosition().x, 2);

    // With no curves and no length given, the time of the last event makes the length.
    EXPECT_FLOAT_EQ(widget->Length("FadeOut"), 0.3f);
    EXPECT_FALSE(widget->Play("FadeIn"));
    EXPECT_TRUE(widget->Play("FadeOut"));
    Step(3);
    EXPECT_FALSE(widget->IsPlaying());
    EXPECT_EQ(widget->Object().Get<Bell>()->rung.size(), 1) << "an event at the very end is called";
    // The clip is over, so its last event must not be called a second time.
    Step();
    EXPECT_EQ(widget->Object().Get<Bell>()->rung.size(), 1);

    widget->Object().SetActive(false);
    EXPECT_FALSE(widget->Play("FadeOut"));
    widget->Object().SetActive(true);
    // Showing the object plays the main clip again, not FadeOut, which was played last.
    EXPECT_EQ(widget->Object().LocalPosition().x, 1) << "it appears from the beginning";
}

TEST_F(Clips, ALoopWithEventsAndNoLengthIsRefused) {
    EXPECT_THROW(Read<Clip>(R"({"loop": true, "events": [{"time": 0, "call": "Ring"}]})"),
                 std::runtime_error);
    // The packed form does not pass through the text, so the same rule is tried there as well.
    Clip packed;
    packed.loop = true;
    packed.events = {{.call = "Ring"}};
    EXPECT_THROW(Read<Clip>(packed.Pack()), std::runtime_error);
}

TEST_F(Clips, DamagedClipsOfModelsAreRefusedOrHarmless) {
    Clip packed;
    packed.length = 0.5f;
    packed.Bones = {{.Path = "Arm", .Positions = {{1, 2, 3}}, .Rotations = {{1, 0, 0, 0}, {0, 1, 0, 0}}}};
    packed.events = {{.time = 0.2f, .call = "Ring", .number = 4}};
    const std::string bytes = packed.Pack();
    SceneObject* const top = Create("Body");
    SceneObject* const arm = Create("Arm", top);
    auto* const bell = top->Add<Bell>();
    auto* const player = top->Add<ClipPlayer>();
    player->Play(Read<Clip>(bytes));
    player->Evaluate(0.3);
    EXPECT_EQ(arm->LocalPosition(), glm::vec3(1, 2, 3));
    // The event at 0.2 lies within the 0.3 seconds just passed and is called once.
    EXPECT_EQ(bell->rung, std::vector{4});

    // Each cut and each damaged byte starts from a fresh copy, and the first five bytes stay whole
    // throughout.
    for (size_t i = 5; i < bytes.size(); ++i) {
        // A packed clip that ends early must be refused at any length tried here.
        EXPECT_THROW(Read<Clip>(bytes.substr(0, i)), std::exception);
        // The masks flip the lowest bit, all but the highest, and all eight.
        for (const char damage : {'\x01', '\x7f', '\xff'}) {
            std::string damaged = bytes;
            damaged[i] ^= damage;
            try {
                // A changed byte may still give a readable clip, such as one with another number
                // in a key. Then playing it must do no harm. Any exception but a runtime_error
                // fails the test.
                player->Play(Read<Clip>(damaged));
            } catch (const std::runtime_error&) {
                continue;
            }
            player->Evaluate(0.3);
        }
    }
}

}
