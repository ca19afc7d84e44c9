/*
 * Turns layouts into meshes of quads, compares what they look like when drawn, and checks how
 * meshes wait for glyphs, hold pages and take in sprites. MakePlainMesh gets its colours as ink,
 * while MakeFieldMesh is drawn with a material of the distance field shader that carries outline,
 * underlay and glow. Both tell by their result whether the mesh is complete; with true as the last
 * argument it is complete at once, even after a reset. The picture tests set a target, clear it,
 * draw and read the pixels before they unset it.
 */
#include <gtest/gtest.h>
#include <set>

#include "platform/drawing/Graphics.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/frame/Loop.h"
#include "platform/text/Glyphs.h"
#include "platform/text/SpriteSheet.h"
#include "platform/text/TextMesh.h"
#include "tests/Pictures.h"

namespace Platform {

namespace {

// Moves the corners of the mesh itself, so adding the same mesh twice would move it twice. Each
// part has a picture of its own and so needs its own call.
void Add(TextMesh& mesh, const glm::vec3& place, const std::shared_ptr<Material>& look, DrawList& list) {
    for (TextMesh::Part& part : mesh.Parts) {
        for (auto& corner : part.Corners) corner.Position += place;
        list.AddQuads(part.Corners, {.Picture = part.Picture, .Look = look});
    }
}

void DrawPlain(DrawList& list, std::string_view text, const TextSettings& settings, const PlainInk& ink,
               const Rect& place) {
    TextMesh mesh;
    // A failure here leaves only this helper; the test goes on and its picture lacks the text.
    ASSERT_TRUE(MakePlainMesh(TextLayout::Make(text, settings, place.Size()), ink, 1, mesh, true));
    // A layout starts at its upper left corner and runs down into negative y, so that corner of
    // the place is its origin.
    Add(mesh, {place.XMin(), place.YMax(), 0}, nullptr, list);
}

TEST(TextPictures, JapaneseReadsWell) {
    RenderTexture target(640, 420);
    Graphics::SetActiveTarget(&target);
    Graphics::Clear({0.96f, 0.95f, 0.92f, 1});
    DrawList list;
    const PlainInk ink{.Color = {0.15f, 0.13f, 0.12f, 1}};
    DrawPlain(list,
              "「ドラヴィク物語」へようこそ。あなたは今、サンセールの港町に降り立ったばかりの旅人です（名前は"
              "まだない）。「『剣と魔法』、どちらを選びますか？」と、案内人のティナがたずねました。",
              {.FontSize = 24}, ink, {20, 230, 600, 170});
    DrawPlain(list,
              "HP 1,250 / 2,400 になりました。<color=red>Lv.35</color>の「アイスブレイド」を装備すると、"
              "攻撃力が<size=30>150</size>%上昇！",
              {.FontSize = 20, .Markup = Markup::Plain}, ink, {20, 130, 600, 80});
    // The dark band goes into the list before the two light texts that stand on it.
    list.AddRect({0, 0, 640, 110}, {0.12f, 0.16f, 0.25f, 1}, {});
    DrawPlain(list, "鬱蒼たる森を抜けて、魔剣の眠る遺跡へ。",
              {.FontSize = 28, .Anchor = TextAnchor::MiddleCenter}, {}, {20, 55, 600, 50});
    DrawPlain(list, "装備中の武器を強化します", {.FontSize = 24, .Anchor = TextAnchor::MiddleCenter},
              {.Color = {1, 0.95f, 0.6f, 1}, .Outline = {0.28f, 0.16f, 0.05f, 1}}, {20, 5, 600, 50});
    list.Draw();
    ExpectPicture(Graphics::ReadPixels(), "text-plain");
    // The target lives only as long as the test, so it is unset before it goes.
    Graphics::SetActiveTarget(nullptr);
}

TEST(TextPictures, FieldsStaySharpAndTakeOutlineUnderlayAndGlow) {
    RenderTexture target(640, 300);
    Graphics::SetActiveTarget(&target);
    Graphics::Clear({0.35f, 0.5f, 0.45f, 1});
    const auto draw = [](std::string_view text, float size, float y, const char* color, float width) {
        // Each text has its own material, so an outline or glow set for one does not reach the
        // next.
        const auto look = std::make_shared<Material>(Shader::Find("UI/DistanceField"));
        // An empty name stands for no effect, and no colour is set.
        if (*color) look->SetColor(Id(color), {0.2f, 0.1f, 0.3f, 1});
        look->SetFloat(Id("_OutlineWidth"), width);
        TextMesh mesh;
        const TextLayout layout =
            TextLayout::Make(text, {.FontSize = size, .Markup = Markup::Rich}, {600, 0});
        ASSERT_TRUE(MakeFieldMesh(layout, {1, 1, 0.9f, 1}, nullptr, 1, mesh, true));
        DrawList list;
        Add(mesh, {20, y, 0}, look, list);
        list.Draw();
    };
    draw("ドラヴィク物語", 80, 300, "", 0);
    draw("<cspace=-5>Lv.<cspace=0> <size=36><cspace=-2>35</size> 剣士", 28, 180, "_OutlineColor", 0.08f);
    draw("魔剣の眠る遺跡", 32, 120, "_UnderlayColor", 0);
    draw("魔剣の眠る遺跡", 32, 60, "_GlowColor", 0);
    ExpectPicture(Graphics::ReadPixels(), "text-rich");
    Graphics::SetActiveTarget(nullptr);
}

TEST(TextPictures, TheShadowOfALetterShowsNothingOfOtherLetters) {
    const auto draw = [] {
        RenderTexture target(300, 100);
        Graphics::SetActiveTarget(&target);
        Graphics::Clear({1, 1, 1, 1});
        const auto look = std::make_shared<Material>(Shader::Find("UI/DistanceField"));
        look->SetColor(Id("_UnderlayColor"), {0, 0, 0, 1});
        look->SetVector(Id("_UnderlayOffset"), {0.04f, -0.12f, 0, 0});
        TextMesh mesh;
        EXPECT_TRUE(MakeFieldMesh(TextLayout::Make("ソードマン", {.FontSize = 40}, {}), {1, 1, 1, 1}, nullptr,
                                  1, mesh, true));
        DrawList list;
        Add(mesh, {20, 80, 0}, look, list);
        list.Draw();
        auto pixels = Graphics::ReadPixels();
        Graphics::SetActiveTarget(nullptr);
        return pixels;
    };
    // Both pictures start from reset glyphs. Before the second, seven ideographs in six sizes are
    // made, so the letters may get other neighbours than they had alone. If the shadow, which
    // reads the page beside its letter, touched any of these, the bytes would differ.
    Glyphs::ResetForTests();
    const auto alone = draw();
    Glyphs::ResetForTests();
    TextMesh others;
    for (int size = 36; size < 60; size += 4)
        MakePlainMesh(TextLayout::Make("鬱蒼魔剣眠遺跡", {.FontSize = float(size)}, {}), {}, 1, others, true);
    EXPECT_EQ(draw().Bytes, alone.Bytes);
}

TEST(TextMesh, ManyNewGlyphsComeFromWorkersAndTheMeshWaitsForAll) {
    std::u16string text;
    // Each of the 300 is a different character, so no glyph can serve twice.
    for (int i = 0; i < 300; ++i) text += char16_t(0x5e00 + i);
    const TextLayout layout = TextLayout::Make(text, {}, {600, 0});
    TextMesh mesh;
    // Without the last argument the call does not wait: it asks for the glyphs, returns false and
    // leaves the mesh empty instead of half filled.
    EXPECT_FALSE(MakePlainMesh(layout, {}, 1, mesh));
    EXPECT_TRUE(mesh.Parts.empty());
    int arrivals = 0;
    const Subscription arrived = Glyphs::OnArrived.Add([&] { ++arrivals; });
    Loop::Step(1 / 60.);
    Loop::Step(1 / 60.);
    EXPECT_GT(arrivals, 0);
    // The layout is still good, as only the pictures of the glyphs were missing.
    EXPECT_TRUE(MakePlainMesh(layout, {}, 1, mesh));
    EXPECT_EQ(mesh.Characters, 300);
}

TEST(TextMesh, PagesOfGlyphsAreUsedAnewOnceNoTextHoldsThem) {
    const auto fill = [](int size) {
        TextMesh mesh;
        EXPECT_TRUE(
            MakePlainMesh(TextLayout::Make("鬱蒼魔剣", {.FontSize = float(size)}, {}), {}, 1, mesh, true));
        return mesh;
    };
    Glyphs::ResetForTests();
    // Some twenty of these glyphs fill a page.
    std::set<Texture*> pages;
    // This mesh lives to the end of the test, so its page must never be given to others.
    const TextMesh held = fill(180);
    for (int size = 150; size < 170; ++size) {
        // The mesh from fill lives just through this inner loop, so its pages are let go before
        // the next size. Twenty sizes of four glyphs are 80, enough for several pages.
        for (const auto& part : fill(size).Parts) pages.insert(part.Picture.get());
    }
    EXPECT_GT(pages.size(), 2u);
    // Nearly twelve seconds pass, as pages are not used anew at once.
    for (int i = 0; i < 700; ++i) Loop::Step(1 / 60.);
    // These sizes are new, so their glyphs have to be drawn and need room, which must come from
    // the former pages.
    for (int size = 100; size < 120; ++size) {
        for (const auto& part : fill(size).Parts) {
            EXPECT_TRUE(pages.contains(part.Picture.get()));
            EXPECT_NE(part.Picture, held.Parts[0].Picture);
        }
    }
}

TEST(TextMesh, SpritesStandAmongTheLettersAndAMissingOneIsSeen) {
    const auto sheet = std::make_shared<SpriteSheet>();
    const auto picture = std::make_shared<Texture>(20, 10);
    sheet->Sprites.push_back(std::make_shared<Sprite>(picture));
    const TextLayout layout = TextLayout::Make(
        u"火<sprite=0>水<sprite=7>", {.FontSize = 20, .Markup = Markup::Rich, .Sprites = sheet}, {});
    // The sprite is twice as wide as high, so at size 20 it takes 40. The sheet has no sprite 7,
    // and a square of 20 stands in its place.
    EXPECT_FLOAT_EQ(layout.PreferredWidth, 20 + 40 + 20 + 20);
    TextMesh mesh;
    ASSERT_TRUE(MakeFieldMesh(layout, Color(1), sheet.get(), 1, mesh, true));
    EXPECT_EQ(mesh.Characters, 4);
    const TextMesh::Part& last = mesh.Parts.back();
    // The parts of the sprites come behind those of the letters, so the last two are sprites 0 and
    // 7.
    const TextMesh::Part& first = mesh.Parts[mesh.Parts.size() - 2];
    EXPECT_TRUE(first.IsColored);
    EXPECT_EQ(first.Picture, picture);
    // Corners 0 and 2 lie opposite each other, so their difference in x is the width.
    EXPECT_EQ(first.Corners[2].Position.x - first.Corners[0].Position.x, 40);
    EXPECT_EQ(last.Picture, Texture::Missing());
}

}

}
