/*
 * Renders small scenes and reads the pixels back to check cameras, renderers, shaders and the
 * reuse of pictures that did not change. The fixture makes a camera at the origin looking along +z
 * into a 100 x 100 target; Add places coloured squares, Draw renders once and returns the pixels,
 * and Count and Middle judge them. Later tests set the target to null and draw whole frames to the
 * screen instead, where ScreenVersion tells whether anything was drawn. Those that set the screen
 * size put the device back themselves.
 */
#include <gtest/gtest.h>

#include "platform/core/Log.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Gl.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/LineRenderer.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/SpriteRenderer.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/frame/Loop.h"
#include "platform/scene/Scene.h"
#include "platform/system/Device.h"

using namespace Platform;

namespace {

class CameraTest : public testing::Test {
  protected:
    CameraTest() {
        Loop::ResetForTests();
        Scenes::ResetForTests();
        Sight = Create("Camera")->Add<Camera>();
        Sight->target = std::make_shared<RenderTexture>(100, 100, 24);
        // At 90 degrees the view reaches as far to each side as it is deep. At z 2 it is 4 units
        // wide, which makes 25 pixels per unit, and many expected counts follow from that.
        Sight->fieldOfView = 90;
    }
    ~CameraTest() override {
        Scenes::ResetForTests();
        Graphics::ResetForTests();
    }

    static std::shared_ptr<Material> Look(const Color& color) {
        auto look = std::make_shared<Material>(Shader::Plain());
        look->SetColor(Id("_Color"), color);
        return look;
    }

    // A square of the world's x and y from -1 to 1, seen from in front.
    static std::shared_ptr<Mesh> Square() {
        auto mesh = std::make_shared<Mesh>();
        // The corner order decides which side is the front, and back sides are not drawn.
        mesh->Vertices = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}};
        mesh->SubMeshes = {{0, 1, 2, 0, 2, 3}};
        // The bounds follow from the vertices, so this has to come after they are set.
        mesh->RecalculateBounds();
        return mesh;
    }

    static MeshRenderer* Add(const Color& color, const glm::vec3& place) {
        SceneObject* const object = Create("Square");
        object->SetLocalPosition(place);
        auto* const renderer = object->Add<MeshRenderer>();
        // A new mesh and material are made for every square, so a test can change or break one
        // without touching the others.
        renderer->mesh = Square();
        renderer->SharedMaterials = {Look(color)};
        return renderer;
    }

    Picture Draw() {
        Sight->RenderOnce();
        Graphics::SetActiveTarget(Sight->target.get());
        Picture picture = Graphics::ReadPixels(PixelFormat::Rgb);
        // Back to the screen, so that later reading or drawing does not land in the camera's
        // target.
        Graphics::SetActiveTarget(nullptr);
        return picture;
    }
    // After a look from elsewhere nothing stands as in the last frame, so that all of it is drawn.
    std::vector<uint8_t> DrawScreenAnew() const {
        SceneObject& eye = Sight->Object();
        const glm::vec3 place = eye.LocalPosition();
        for (const glm::vec3& from : {place + glm::vec3(0, 1, 0), place}) {
            eye.SetLocalPosition(from);
            Graphics::DrawFrame();
        }
        return Graphics::ReadPixels().Bytes;
    }
    static int Count(const Picture& picture, const std::vector<uint8_t>& color) {
        int count = 0;
        // Three bytes per pixel: this works for pictures read as Rgb and for colours of three
        // values.
        for (size_t i = 0; i < picture.Bytes.size(); i += 3)
            count += std::equal(color.begin(), color.end(), &picture.Bytes[i]);
        return count;
    }
    static std::vector<uint8_t> Middle(const Picture& picture) {
        // Row 50, column 50 of a picture that must be 100 pixels wide; the byte offset is 5050 * 3
        // = 15150.
        const uint8_t* at = &picture.Bytes[size_t(50 * 100 + 50) * 3];
        return {at, at + 3};
    }

    // Belongs to its scene object and is dangling once the scenes are reset.
    Camera* Sight;
};

const Color s_red{1, 0, 0, 1}, s_green{0, 1, 0, 1};
const std::vector<uint8_t> s_redPixel{255, 0, 0}, s_greenPixel{0, 255, 0};

}

TEST_F(CameraTest, PlacesOnTheScreenAndInTheWorldFollowFromEachOther) {
    Sight->target = std::make_shared<RenderTexture>(1000, 1000);
    // At depth 2 the view reaches 2 units to the right, so x 1 is halfway from the centre at 500
    // to the edge: 750. The z of the result is the depth in world units.
    const glm::vec3 seen = Sight->ToScreen({1, 0, 2});
    EXPECT_NEAR(seen.x, 750, 0.01);
    EXPECT_NEAR(seen.y, 500, 0.01);
    EXPECT_EQ(seen.z, 2);
    EXPECT_EQ(Sight->ToWorld({750, 500}, 0), glm::vec3(0));
    EXPECT_LT(Sight->ToScreen({0, 0, -3}).z, 0);

    Sight->Object().SetLocalPosition({5, 1, 0});
    Sight->Object().SetLocalEuler({0, 90, 0});
    const Ray ray = Sight->Ray({750, 500});
    // Turned by 90 degrees about y, the camera looks along +x and its right is -z. The pixel lies
    // half as far right as forward, which gives (2, 0, -1).
    EXPECT_NEAR(glm::distance(ray.Direction, glm::normalize(glm::vec3(2, 0, -1))), 0, 1e-5);
    // The depth from ToScreen has to be passed on, since a pixel alone stands for a whole ray.
    const glm::vec3 back = Sight->ToWorld(Sight->ToScreen({9, 2, 1}), Sight->ToScreen({9, 2, 1}).z);
    EXPECT_NEAR(glm::distance(back, {9, 2, 1}), 0, 1e-4);
}

TEST_F(CameraTest, AMirroredMeshIsNotDrawnInsideOut) {
    MeshRenderer* const square = Add(s_red, {0, 0, 2});
    const int before = Count(Draw(), s_redPixel);
    // 2 units at 25 pixels each make 50 x 50; the tolerance is for the edges.
    EXPECT_NEAR(before, 2500, 60);
    // A negative scale reverses the corner order on the screen. The culled side has to be swapped
    // with it, or the square would vanish.
    square->Object().SetLocalScale({-1, 1, 1});
    EXPECT_EQ(Count(Draw(), s_redPixel), before);
    square->Object().SetLocalEuler({0, 180, 0});
    EXPECT_EQ(Count(Draw(), s_redPixel), 0);
}

TEST_F(CameraTest, ABlockIsCopiedAndReplacesTheFormerOneWhole) {
    MeshRenderer* const square = Add({1, 1, 1, 1}, {0, 0, 2});
    PropertyBlock block;
    block.SetColor(Id("_Color"), s_red);
    square->SetBlock(block);
    // SetBlock has taken a copy, so clearing the original leaves the square red.
    block.Clear();
    EXPECT_EQ(Middle(Draw()), s_redPixel);
    block.SetColor(Id("_OutlineColor"), s_green);
    square->SetBlock(block);
    // The new block says nothing about _Color. Blocks are not merged, so the white of the material
    // is back.
    EXPECT_EQ(Middle(Draw()), (std::vector<uint8_t>{255, 255, 255}));
}

TEST_F(CameraTest, SeeThroughThingsGoByLayerOrderDistanceAndPlaceInTheTree) {
    const auto picture =
        std::make_shared<Sprite>(Texture::White(), Rect{0, 0, 1, 1}, glm::vec2(0.5f), SpriteBorder(), 0.5f);
    const auto add = [&](const Color& color, float distance) {
        SceneObject* const object = Create("Sprite");
        object->SetLocalPosition({0, 0, distance});
        auto* const sprite = object->Add<SpriteRenderer>();
        sprite->sprite = picture;
        sprite->color = color;
        return sprite;
    };
    SpriteRenderer* const red = add(s_red, 4);
    SpriteRenderer* const green = add(s_green, 4);
    // With everything else equal, the one later in the tree is drawn on top.
    EXPECT_EQ(Middle(Draw()), s_greenPixel);
    red->Object().MoveToLast();
    EXPECT_EQ(Middle(Draw()), s_redPixel);
    green->Object().SetLocalPosition({0, 0, 3});
    EXPECT_EQ(Middle(Draw()), s_greenPixel);
    // Level again with red, which is last in the tree, so that the sorting order alone must bring
    // green to the front.
    green->Object().SetLocalPosition({0, 0, 4});
    green->sortingOrder = 1;
    EXPECT_EQ(Middle(Draw()), s_greenPixel);
    // The layer outweighs the sorting order, where green is still ahead.
    red->sortingLayer = SortingLayerByName("CombatText");
    EXPECT_EQ(Middle(Draw()), s_redPixel);
}

TEST_F(CameraTest, SeesOnlyItsLayersAndWhatStandsInView) {
    MeshRenderer* const square = Add(s_red, {0, 0, 2});
    MeshRenderer* const behind = Add(s_red, {0, 0, -4});
    square->Object().SetLayer(8);
    Loop::Step(0.02);
    EXPECT_TRUE(square->IsVisible());
    EXPECT_FALSE(behind->IsVisible());
    Sight->cullingMask = ~(1u << 8);
    // IsVisible speaks of frames already drawn. One step is enough to become visible here, while
    // the check that it has ceased comes after two.
    Loop::Step(0.02);
    Loop::Step(0.02);
    EXPECT_FALSE(square->IsVisible());
    EXPECT_EQ(Count(Draw(), s_redPixel), 0);
}

TEST_F(CameraTest, AMeshFollowsItsBonesAndBearsMissingOnes) {
    SceneObject* const object = Create("Body");
    object->SetLocalPosition({0, 0, 2});
    SceneObject* const bone = Create("Bone", object);
    auto* const body = object->Add<SkinnedMeshRenderer>();
    body->mesh = Square();
    // Every corner names bone 0 with the full weight and bone 47 with none. There are 48 bind
    // poses but a single bone, so 47 points past the list and must do no harm.
    body->mesh->BoneWeights.assign(4, {{0, 47, 0, 0}, {1, 0, 0, 0}});
    body->mesh->BindPoses.assign(48, glm::mat4(0));
    body->mesh->BindPoses[0] = glm::mat4(1);
    body->SharedMaterials = {Look(s_red)};
    body->bones = {*bone};
    EXPECT_EQ(Middle(Draw()), s_redPixel);
    // At 1.5 to the right the square covers x 0.5 to 2.5 and leaves the middle free.
    bone->SetLocalPosition({1.5f, 0, 0});
    EXPECT_NE(Middle(Draw()), s_redPixel);
    Destroy(bone);
    // Without its bone the square is again where it was before the move, with no Step in between.
    EXPECT_EQ(Middle(Draw()), s_redPixel);
}

TEST_F(CameraTest, ABrokenMeshIsToldOnceAndTheRestIsDrawn) {
    // One normal for four vertices does not fit, so this mesh is left out and the green square
    // behind it shows.
    Add(s_red, {0, 0, 2})->mesh->Normals.resize(1);
    Add(s_green, {0, 0, 3});
    int errors = 0;
    const int64_t sink = Log::AddSink([&](Log::Level, std::string_view, std::string_view) { ++errors; });
    EXPECT_EQ(Middle(Draw()), s_greenPixel);
    EXPECT_EQ(Middle(Draw()), s_greenPixel);
    // The sink refers to the local counter and must be gone before the test returns.
    Log::RemoveSink(sink);
    EXPECT_EQ(errors, 1);
}

TEST_F(CameraTest, DrawsAMeshGivenForThisFrameOnly) {
    Sight->DrawMesh(Square(), glm::translate(glm::mat4(1), {0, 0, 2}), Look(s_green));
    EXPECT_EQ(Middle(Draw()), s_greenPixel);
    // The next frame forgets meshes given this way; drawing twice within a frame would still show
    // it.
    Loop::Step(0.02);
    EXPECT_NE(Middle(Draw()), s_greenPixel);
}

TEST_F(CameraTest, ALineIsAsWideAsItSaysFromAnySide) {
    auto* const line = Create("Line")->Add<LineRenderer>();
    line->SharedMaterials = {Look(s_red)};
    line->startWidth = line->endWidth = 0.2f;
    // The repeated point gives a stretch of length zero, which has no direction to widen across.
    // The ends lie far outside the view of 2 units to each side.
    line->points = {{-9, 0, 2}, {0, 0, 2}, {0, 0, 2}, {9, 0, 2}};
    // 0.2 units at 25 pixels each are 5 pixels, across the full width of 100.
    EXPECT_NEAR(Count(Draw(), s_redPixel), 500, 100);
}

TEST_F(CameraTest, WhoIsFarAwayOrAtTheBackOfACrowdHasNoOutline) {
    auto look = std::make_shared<Material>(Shader::Find("Tovanel/Unit"));
    look->SetFloat(Id("_OutlineThickness"), 0.01f);
    look->SetColor(Id("_OutlineColor"), {1, 0, 0, 1});
    // Of a square that is turned away only the outline is drawn.
    const auto add = [&](const glm::vec3& place) {
        MeshRenderer* const body = Add({}, place);
        body->SharedMaterials = {look};
        body->Object().SetLocalEuler({0, 180, 0});
        return body;
    };
    const std::vector<uint8_t> outline{255, 0, 0};
    SceneObject& watched = add({0, 0, 50})->Object();
    // The distance alone decides here: no outline at 50, but one at 20.
    EXPECT_NE(Middle(Draw()), outline);
    watched.SetLocalPosition({0, 0, 20});
    EXPECT_EQ(Middle(Draw()), outline);
    // The crowd stands nearer but off to the side. At z 10 it covers about columns 70 to 80 and
    // leaves the middle to the watched unit.
    for (int i = 0; i < 50; ++i) add({5, 0, 10});
    // The limit on outlines applies when drawing without a graphics card; with a card the outline
    // stays in the crowd.
    EXPECT_EQ(Middle(Draw()) != outline, Gl::IsWithoutCard());
}

TEST_F(CameraTest, AUnitFadesByLeavingOutPixels) {
    auto look = std::make_shared<Material>(Shader::Find("Tovanel/Unit"));
    look->SetColor(Id("_HitColor"), s_red);
    Add({}, {0, 0, 2})->SharedMaterials = {look};
    const int whole = Count(Draw(), s_redPixel);
    look->SetFloat(Id("_DitherAlpha"), 0.5f);
    // At one half, about every second pixel is left out whole instead of being blended, so those
    // drawn still have the exact red that Count looks for.
    EXPECT_NEAR(Count(Draw(), s_redPixel), whole / 2, whole / 10);
    look->SetFloat(Id("_DitherAlpha"), 0);
    EXPECT_EQ(Count(Draw(), s_redPixel), 0);
    look->SetFloat(Id("_DitherAlpha"), 1);
    EXPECT_EQ(Count(Draw(), s_redPixel), whole);
}

TEST_F(CameraTest, SceneryHidesNothingWhereItIsClear) {
    const std::vector<uint8_t> white(4, 255), clear(4, 0);
    Add(s_green, {0, 0, 3});
    MeshRenderer* const pane = Add({}, {0, 0, 2});
    const auto mesh = Square();
    pane->mesh = mesh;
    // The pane stands in front of the green square. Where it is clear it must leave no depth
    // either, or a square drawn after it would be hidden.
    const auto isSeenThrough = [&] { return Middle(Draw()) == s_greenPixel; };
    for (const char* shader : {"Tovanel/Scenery", "Tovanel/Background"}) {
        SCOPED_TRACE(shader);
        const auto look = std::make_shared<Material>(Shader::Find(shader));
        pane->SharedMaterials = {look};
        const auto picture = std::make_shared<Texture>(1, 1, white);
        look->SetMainTexture(picture);
        EXPECT_FALSE(isSeenThrough());
        picture->Update(0, 0, 1, 1, clear);
        EXPECT_TRUE(isSeenThrough());

        // Back to a solid picture, so that the next check rests on the alpha of the colour alone;
        // the vertex colours follow in the same way.
        look->SetMainTexture(Texture::White());
        EXPECT_FALSE(isSeenThrough());
        look->SetColor(Id("_Color"), {1, 1, 1, 0});
        EXPECT_TRUE(isSeenThrough());
        look->SetColor(Id("_Color"), Color(1));
        mesh->Colors.assign(4, {1, 1, 1, 0});
        mesh->Upload();
        EXPECT_TRUE(isSeenThrough());
        // The mesh serves both shaders, so it has to be plain again before the second round.
        mesh->Colors.clear();
        mesh->Upload();
    }
}

TEST_F(CameraTest, AnXRayCameraShowsUnitsBehindWallsOnly) {
    MeshRenderer* const unit = Add(s_red, {0, 0, 6});
    unit->SharedMaterials = {std::make_shared<Material>(Shader::Find("Tovanel/Unit"))};
    Camera* const xRay = Create("X Ray Camera")->Add<Camera>();
    xRay->CopyFrom(*Sight);
    // Set after CopyFrom, which would overwrite it. The second camera draws onto the first one's
    // picture and needs the depth left there to know what is hidden.
    xRay->clear = CameraClear::Nothing;
    const auto shader = Shader::Find("Hidden/Tovanel/Internal-XRay");
    xRay->SetReplacement(shader, "XRay");
    Graphics::SetGlobalColor("_XRayColor", s_green);

    const auto draw = [&](const Rect& part) {
        // The order matters: the normal view must be complete before the X-ray camera compares
        // against it.
        Sight->RenderOnce();
        xRay->RenderOnce();
        Graphics::SetActiveTarget(Sight->target.get());
        const Picture picture = Graphics::ReadPixels(part, PixelFormat::Rgb);
        Graphics::SetActiveTarget(nullptr);
        return picture;
    };
    const auto middle = [&] { return draw({51, 50, 1, 1}).Bytes; };
    EXPECT_EQ(middle(), (std::vector<uint8_t>{255, 255, 255}));
    MeshRenderer* const wall = Add(s_red, {1.4f, 0, 3});
    // The unit at z 6 ends near column 58, and the wall at z 3 begins at x 0.4, near column 57.
    // Just that narrow strip is hidden.
    EXPECT_GT(Count(draw({0, 0, 100, 100}), s_greenPixel), 0) << "its edge hides an edge";
    wall->Object().SetLocalPosition({0, 0, 3});
    EXPECT_EQ(middle(), s_greenPixel);
    MeshRenderer* const inFront = Add(s_red, {0, 0, 2});
    inFront->SharedMaterials = unit->SharedMaterials;
    EXPECT_EQ(middle(), (std::vector<uint8_t>{255, 255, 255})) << "not over another unit";
    // With both units gone the plain wall shows; the replacement pass must not have touched it.
    Destroy(&inFront->Object());
    Destroy(&unit->Object());
    EXPECT_EQ(middle(), s_redPixel);
    EXPECT_TRUE(wall->IsVisible());
}

TEST_F(CameraTest, APictureThatStandsStillIsNotDrawnAgainAndEveryChangeIs) {
    Device::SetScreen({.Width = 100, .Height = 100});
    Sight->target = nullptr;
    MeshRenderer* const square = Add({1, 1, 1, 1}, {0, 0, 4});
    // Refers to the material held by the renderer, so the list must not be replaced while the
    // changes run.
    Material& look = *square->SharedMaterials[0];
    const auto picture = std::make_shared<Texture>(1, 1, std::vector<uint8_t>{255, 255, 0, 255});
    const auto drawnOn = std::make_shared<RenderTexture>(4, 4, 0);
    const auto fill = [](RenderTexture* target, const Color& color) {
        // Makes the target active until the end of the scope; null stands for the screen.
        const Graphics::UseTarget use(target);
        Graphics::Clear(color);
    };
    // The changes pile up and depend on their order. New pixels can be noticed only after the
    // picture is in use, and the same goes for what is drawn on the render texture.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"nothing", [] {}},
        {"a place", [&] { square->Object().SetLocalPosition({1, 0, 4}); }},
        {"the view", [&] { Sight->fieldOfView = 70; }},
        {"the background", [&] { Sight->background = {0, 0, 1, 1}; }},
        {"a value", [&] { look.SetColor(Id("_Color"), {1, 0.5f, 1, 1}); }},
        {"a picture", [&] { look.SetTexture(Id("_MainTex"), picture); }},
        {"its pixels", [&] { picture->Update(0, 0, 1, 1, std::vector<uint8_t>{0, 255, 0, 255}); }},
        {"another picture",
         [&] {
             look.SetTexture(Id("_MainTex"), drawnOn);
             fill(drawnOn.get(), Color(1));
         }},
        {"what is drawn there", [&] { fill(drawnOn.get(), {1, 0, 0, 1}); }},
        {"vertices",
         [&] {
             square->mesh->Vertices[0].x = -2;
             square->mesh->Upload();
         }},
        {"the screen itself", [&] { fill(nullptr, Color(1)); }},
        {"what is there", [&] { square->SetEnabled(false); }},
    };
    for (const auto& [what, change] : changes) {
        change();
        Graphics::DrawFrameIfChanged();
        const std::vector<uint8_t> shown = Graphics::ReadPixels().Bytes;
        // Compared inside EXPECT_TRUE so that a failure names the change and does not print every
        // byte.
        EXPECT_TRUE(shown == DrawScreenAnew()) << what;

        // The comparison moved the camera away and back. These frames let the picture settle
        // before standing still is measured.
        for (int i = 0; i < 2; ++i) Graphics::DrawFrameIfChanged();
        const uint64_t version = Graphics::ScreenVersion();
        // Time alone goes by here, and that must not cause a new drawing.
        Loop::Step(0.1);
        Graphics::DrawFrameIfChanged();
        EXPECT_EQ(Graphics::ScreenVersion(), version) << what;
    }
    Device::ResetForTests();
}

TEST_F(CameraTest, SceneryThatStandsStillIsCopiedAndLooksAsIfDrawnAnew) {
    if (!Gl::IsWithoutCard()) GTEST_SKIP() << "A graphics card draws it in every frame";
    Device::SetScreen({.Width = 100, .Height = 100});
    Sight->target = nullptr;
    MeshRenderer* const wall = Add(Color(1), {0, 0, 4});
    Material& look = *wall->SharedMaterials[0];
    look.SetMainTexture(std::make_shared<Texture>(1, 1, std::vector<uint8_t>{255, 255, 0, 255}));
    const auto poster = std::make_shared<RenderTexture>(4, 4, 0);
    Add(Color(1), {-2, 0, 4})->SharedMaterials[0]->SetMainTexture(poster);
    // Moves in every frame, so there is always something to draw while the scenery around it
    // stands still.
    SceneObject& passer = Add(s_red, {-1, -2, 5})->Object();
    const auto fill = [](RenderTexture* target, const Color& color) {
        const Graphics::UseTarget use(target);
        Graphics::Clear(color);
    };
    const auto showIn = [](int width) {
        std::vector<uint8_t> window(size_t(width) * size_t(width) * 4);
        Graphics::Present(width, width, {0, 0, float(width), float(width)}, window.data(), width * 4);
    };
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"nothing", [] {}},
        {"pixels", [&] { look.MainTexture()->Update(0, 0, 1, 1, std::vector<uint8_t>{0, 0, 255, 255}); }},
        {"what is drawn on a picture", [&] { fill(poster.get(), s_green); }},
        {"vertices",
         [&] {
             wall->mesh->Vertices[0].x = 0;
             wall->mesh->Upload();
         }},
        {"the screen itself", [&] { fill(nullptr, s_green); }},
        {"a smaller window", [&] { showIn(70); }},
        {"a larger window", [&] { showIn(100); }},
    };
    // Returns by how much the screen version rose, which serves as the measure of how much was
    // drawn.
    const auto draw = [&] {
        passer.SetLocalPosition(passer.LocalPosition() + glm::vec3(0.1f, 0, 0));
        const uint64_t before = Graphics::ScreenVersion();
        Graphics::DrawFrame();
        return Graphics::ScreenVersion() - before;
    };
    // Nothing can be reused in the first frame, so this is the full cost to compare with.
    const uint64_t allCalls = draw();
    for (const auto& [what, change] : changes) {
        // After the previous comparison the view has to stand still for a moment before the
        // scenery is copied again.
        for (int i = 0; i < 2; ++i) draw();
        EXPECT_LT(draw(), allCalls);
        change();
        draw();
        const std::vector<uint8_t> shown = Graphics::ReadPixels().Bytes;
        EXPECT_TRUE(shown == DrawScreenAnew()) << what;
    }
    Device::ResetForTests();
}

TEST_F(CameraTest, WhatMovesBehindACameraThatWipesTheScreenIsNoChange) {
    Sight->target = nullptr;
    MeshRenderer* const square = Add({1, 1, 1, 1}, {0, 0, 4});
    auto* const menu = Create("Menu")->Add<Camera>();
    menu->depth = 1;
    // The menu camera comes later because of its greater depth and shows no layer, so all it does
    // is clear.
    menu->cullingMask = 0;
    for (const CameraClear clear : {CameraClear::Color, CameraClear::Depth}) {
        menu->clear = clear;
        for (int i = 0; i < 2; ++i) Graphics::DrawFrameIfChanged();
        const uint64_t version = Graphics::ScreenVersion();
        // Doubling moves the square from z 4 to 8 and then to 16, a real change in both rounds.
        square->Object().SetLocalPosition(square->Object().LocalPosition() * 2.f);
        Graphics::DrawFrameIfChanged();
        // A cleared colour covers whatever the first camera drew, so no new frame is needed.
        // Clearing the depth leaves the square in sight.
        EXPECT_EQ(Graphics::ScreenVersion() == version, clear == CameraClear::Color);
    }
}

TEST_F(CameraTest, TheFinishedPictureGoesThroughItsPasses) {
    Add(s_red, {0, 0, 2});
    const auto grey = std::make_shared<Material>(Shader::Find("Hidden/Tovanel/Internal-ColorShift"));
    grey->SetVector(Id("_ColorShiftControl"), {0, 1, 0, 0});
    Sight->imagePasses = {grey};
    // Full red becomes a grey by its usual share of brightness: 0.299 * 255 is about 76.
    EXPECT_EQ(Middle(Draw()), (std::vector<uint8_t>{76, 76, 76}));
}

TEST_F(CameraTest, WhatItDrewLastIsSeenAlsoWhereThatIsShownSmall) {
    // Shrinking 100 pixels to 10 reads from the smaller levels, which must follow what was drawn
    // last.
    Sight->target->MakeMipLevels();
    RenderTexture small(10, 10);
    // The second colour is the real test: levels left over from the first would still give red.
    for (const Color& color : {s_red, s_green}) {
        Sight->background = color;
        Sight->RenderOnce();
        Graphics::Copy(*Sight->target, &small);
        const Graphics::UseTarget use(&small);
        EXPECT_EQ(Count(Graphics::ReadPixels(PixelFormat::Rgb), color == s_red ? s_redPixel : s_greenPixel),
                  100);
    }
}
