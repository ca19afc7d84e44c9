/*
 * Lays out texts and checks their line breaks, widths, heights, anchors, tags and fitting by
 * numbers, then checks the fonts that give the glyphs. Most tests pass a text, settings and the
 * size of an element to TextLayout::Make and read the lines, characters and glyphs of the result.
 * A size of zero sets no limit to the width. An ideograph is as wide as the font size, so most
 * expected numbers can be counted by hand.
 */
#include <gtest/gtest.h>

#include "platform/scene/Asset.h"
#include "platform/scene/NoAssets.h"
#include "platform/system/Files.h"
#include "platform/text/FontFace.h"
#include "platform/text/TextLayout.h"

namespace Platform {

namespace {

// The lines of a text as it is laid out.
std::vector<std::u16string> LinesOf(std::u16string_view text, const TextSettings& settings, glm::vec2 size) {
    const TextLayout layout = TextLayout::Make(text, settings, size);
    std::vector<std::u16string> lines;
    for (size_t i = 0; i < layout.Lines.size(); ++i) {
        // A line reaches to the first unit of the next one, so line breaks and hanging spaces
        // belong to the line they end. A text that ends with a break has an empty last line, whose
        // First equals the size of the text.
        const size_t end = i + 1 < layout.Lines.size() ? size_t(layout.Lines[i + 1].First) : text.size();
        lines.emplace_back(text.substr(size_t(layout.Lines[i].First), end - size_t(layout.Lines[i].First)));
    }
    return lines;
}

TEST(TextLayout, HasOneEntryForEach16BitUnitAndTheFirstOfAPairHasTheWidth) {
    // The last sign is か with a mark that joins it.
    const std::u16string text = u"ab\U00020B9Fcか\u3099";
    const TextLayout layout = TextLayout::Make(text, {.FontSize = 20}, {});
    // a and b take units 0 and 1, the pair 2 and 3, c 4, か 5 and its mark 6. The second unit of
    // the pair and the mark have entries of no width, so an index into the text is also an index
    // into Characters.
    ASSERT_EQ(layout.Characters.size(), 7u);
    EXPECT_FLOAT_EQ(layout.Characters[2].Width, 20);
    EXPECT_EQ(layout.Characters[3].Width, 0);
    EXPECT_FLOAT_EQ(layout.Characters[4].X, layout.Characters[2].X + 20);
    EXPECT_FLOAT_EQ(layout.Characters[5].Width, 20);
    EXPECT_EQ(layout.Characters[6].Width, 0);
    // Place 7 is behind the last unit, so the caret stands at the end of the text.
    EXPECT_FLOAT_EQ(layout.CaretX(7), layout.PreferredWidth);
    // UTF-8 input is counted in 16-bit units as well: four bytes of emoji become a pair, which
    // makes five with a, b and c.
    EXPECT_EQ(TextLayout::Make("ab\U0001F600c", {}, {}).Characters.size(), 5u);
}

TEST(TextLayout, BreaksLinesByTheJapaneseRules) {
    struct Case {
        std::u16string_view Text;
        // The width in ideographs: at size 20, 4 columns are an element 80 wide. In the second
        // case 剣と魔法 fills these 80, but the full stop may not begin a line, so 法 goes down with
        // it.
        int Columns;
        std::vector<std::u16string> Lines;
    };
    const Case cases[] = {
        {u"剣と魔法の世界", 4, {u"剣と魔法", u"の世界"}},
        {u"剣と魔法。次へ", 4, {u"剣と魔", u"法。次へ"}},  // no mark begins a line,
        {u"剣と魔「法」を", 4, {u"剣と魔", u"「法」を"}},  // no opening bracket ends one,
        {u"あのパーティーへ", 4, {u"あのパー", u"ティーへ"}},
        {u"行けシャッター", 3, {u"行け", u"シャッ", u"ター"}},  // nor do small kana and long marks begin one
        {u"武器 Sword 剣", 4, {u"武器 ", u"Sword ", u"剣"}},    // words stay whole, spaces hang over
        {u"あとには火の粉が残り",
         5,
         {u"あとには", u"火の粉が", u"残り"}},  // a full line may end with a phrase
        // and leaves no bits behind
        {u"雲の海のまん中を、一頭の大きな竜が泳いでいる。",
         21,
         {u"雲の海のまん中を、一頭の大きな竜が", u"泳いでいる。"}},
        {u"島の人びとは、ただ困りはてるばかりだった。",
         20,
         {u"島の人びとは、ただ", u"困りはてるばかりだった。"}},
        // Words in kana are as whole as others.
        {u"冒険のごほうびは、お問い合わせください。", 14, {u"冒険のごほうびは、", u"お問い合わせください。"}},
        {u"HP+30/ダメージ上限+100/攻撃力+2", 16, {u"HP+30/ダメージ上限+100/", u"攻撃力+2"}},
        {u"一行\n\n二行\n", 9, {u"一行\n", u"\n", u"二行\n", u""}},
        {u"MMMMMM", 4, {u"MMMM", u"MM"}},  // but one longer than the line is cut
    };
    for (const Case& c : cases) {
        EXPECT_EQ(LinesOf(c.Text, {.FontSize = 20}, {20.f * float(c.Columns), 0}), c.Lines)
            << c.Lines.size() << " lines in " << c.Columns << " columns";
    }
}

TEST(TextLayout, PunctuationGivesUpItsEmptyHalfBesideOtherAndAtTheEndOfAFullLine) {
    const TextSettings settings{.FontSize = 20};
    // Each mark alone is 20 wide with one half empty. Side by side they give up one half between
    // them, so 30 remain of 40.
    EXPECT_FLOAT_EQ(TextLayout::Make(u"。」", settings, {}).PreferredWidth, 30);
    EXPECT_FLOAT_EQ(TextLayout::Make(u"」「", settings, {}).PreferredWidth, 30);
    // Four characters take 80 and the full stop 10 at the end of the line, which is just the 90
    // there are.
    EXPECT_EQ(LinesOf(u"剣と魔法。次", settings, {90, 0}),
              (std::vector<std::u16string>{u"剣と魔法。", u"次"}));
}

TEST(TextLayout, AWidthThatWasMeasuredHoldsTheTextInTheSameLines) {
    for (const float scale : {1.f, 0.7f, 1.3f}) {
        const TextSettings settings{.FontSize = 23, .CharacterSpacing = 1.5f, .Scale = scale};
        const std::u16string text = u"Lv.35 「アイスブレイド」を装備した。";
        // The measured width includes the scale and the width passed in does not, so it is divided
        // before it is used again.
        const float width = TextLayout::Make(text, settings, {}).PreferredWidth / scale;
        EXPECT_EQ(TextLayout::Make(text, settings, {width, 0}).Lines.size(), 1u);
        // The last full stop can give up 11.5, half of its 23, before the line has to break, so 12
        // are taken away.
        EXPECT_GT(TextLayout::Make(text, settings, {width - 12, 0}).Lines.size(), 1u);
    }
}

TEST(TextLayout, LinesStandBelowEachOtherAndTheHeightCountsNoSpaceBelowTheLast) {
    const TextSettings settings{.FontSize = 20, .LineSpacing = 1.5f};
    // An empty text still has one line, which gives the height of a line for comparison.
    const float one = TextLayout::Make(u"", settings, {}).PreferredHeight;
    EXPECT_NEAR(one, 29, 1);
    const TextLayout two = TextLayout::Make(u"上\n下", settings, {100, 0});
    // The first line takes 1.5 heights with its spacing and the last only 1, so together 2.5.
    EXPECT_NEAR(two.PreferredHeight, one * 2.5f, 1);
    EXPECT_FLOAT_EQ(two.Lines[0].Top - two.Lines[0].Height, two.Lines[1].Top);
    // Height includes the spacing, which is Leading; it is added back for the last line to reach
    // the bottom of the text. Tops begin at 0 and fall, hence the negative height.
    EXPECT_FLOAT_EQ(two.Lines[1].Top - two.Lines[1].Height + two.Lines[1].Leading, -two.PreferredHeight);
    // Unit 1 is the line break itself, which counts to the line it ends.
    EXPECT_EQ(two.LineOf(1), 0);
    EXPECT_EQ(two.LineOf(2), 1);
}

TEST(TextLayout, CharactersBelowTheElementAreInvisibleUnlessAskedFor) {
    TextSettings settings{.FontSize = 20};
    const std::u16string text = u"一二三四五六七八九";
    const float line = TextLayout::Make(u"", settings, {}).PreferredHeight;
    // Three ideographs fit into 60, so nine make three lines, and a height of two lines shows six
    // of them. Lines and PreferredHeight still count the third, so a caller can tell how much room
    // the whole text needs.
    const TextLayout cut = TextLayout::Make(text, settings, {60, line * 2});
    EXPECT_EQ(cut.VisibleCharacters, 6);
    EXPECT_EQ(cut.Glyphs.size(), 6u);
    EXPECT_EQ(cut.Lines.size(), 3u);
    EXPECT_FLOAT_EQ(cut.PreferredHeight, line * 3);
    settings.Outside = true;
    EXPECT_EQ(TextLayout::Make(text, settings, {60, line * 2}).VisibleCharacters, 9);
    // An element lower than one line still shows its text.
    settings.Outside = false;
    EXPECT_EQ(TextLayout::Make(u"一", settings, {60, line / 2}).VisibleCharacters, 1);
}

TEST(TextLayout, AnchorsPlaceTheTextInItsElement) {
    TextSettings settings{.FontSize = 20, .Pivot = {0.5f, 0.5f}};
    const auto first = [&](TextAnchor anchor) {
        settings.Anchor = anchor;
        const TextLayout layout = TextLayout::Make(u"一二", settings, {100, 80});
        return glm::vec2(layout.Characters[0].X, layout.Lines[0].Top);
    };
    const float line = TextLayout::Make(u"", settings, {}).PreferredHeight;
    // With the pivot in the middle, an element of 100 by 80 reaches from -50 to 50 and from -40 to
    // 40. The text is 40 wide, so it begins at -20 when centred and at 50 - 40 = 10 on the right.
    EXPECT_EQ(first(TextAnchor::UpperLeft), glm::vec2(-50, 40));
    EXPECT_NEAR(first(TextAnchor::MiddleCenter).x, -20, 0.5f);
    EXPECT_NEAR(first(TextAnchor::MiddleCenter).y, line / 2, 0.5f);
    EXPECT_EQ(first(TextAnchor::LowerRight), glm::vec2(10, -40 + line));
}

TEST(TextLayout, TagsTakeNoRoomAndHoldUntilTheyAreClosed) {
    const TextSettings settings{.FontSize = 20, .Markup = Markup::Rich};
    const TextLayout layout = TextLayout::Make(u"<color=#FF000080>一</color>二<size=150%>三", settings, {});
    // The tags are 17, 8 and 11 units long and keep their entries without width; with the three
    // letters this makes 39. The first letter therefore is unit 17, and Glyphs, which leaves the
    // tags out, points back to it by Character.
    ASSERT_EQ(layout.Characters.size(), 39u);
    EXPECT_FLOAT_EQ(layout.PreferredWidth, 20 + 20 + 30);
    EXPECT_EQ(layout.Characters[0].Width, 0);
    EXPECT_FLOAT_EQ(layout.Characters[17].Width, 20);
    ASSERT_EQ(layout.Glyphs.size(), 3u);
    EXPECT_EQ(layout.Glyphs[0].Character, 17);
    EXPECT_EQ(layout.Glyphs[0].Color, Color(1, 0, 0, 128 / 255.f));
    EXPECT_FALSE(layout.Glyphs[1].HasColor);
}

TEST(TextLayout, ALongNameShrinksALittleAndThenEndsInDots) {
    const struct {
        const char* Text;
        float Size;
        size_t Glyphs;
    } cases[] = {{"一二三四五", 40, 5}, {"一二三四五六", 32, 6}, {"一二三四五六七八九十", 32, 6}};
    for (const auto& c : cases) {
        // Five letters of 40 fill 200 exactly. Six would need 240 and shrink to 32, which makes
        // 192. Ten would need 320 even then, so five stay and the dots are the sixth glyph.
        const TextLayout layout = TextLayout::MakeFitting(c.Text, {.FontSize = 40, .Wrap = false}, {200, 60});
        ASSERT_EQ(layout.Glyphs.size(), c.Glyphs) << c.Text;
        EXPECT_EQ(layout.Glyphs[0].Size, c.Size);
        EXPECT_LE(layout.EndX, 200);
        const bool isCut = layout.Glyphs.back().Glyph == Font::Default()->Regular().GlyphOf(U'…');
        // Only the third case is cut. It is known by its address, so c has to be a reference and
        // not a copy.
        EXPECT_EQ(isCut, &c == &cases[2]);
    }
}

TEST(TextLayout, BoldTakesTheFontsOwnBoldFace) {
    const TextLayout layout = TextLayout::Make(u"a<b>b</b>c", {.Markup = Markup::Plain}, {});
    ASSERT_EQ(layout.Glyphs.size(), 3u);
    EXPECT_EQ(layout.Glyphs[1].Face, Font::Default()->Bold());
    EXPECT_EQ(layout.Glyphs[2].Face, &Font::Default()->Regular());
}

TEST(TextLayout, WhatIsNoTagIsShownAsItStands) {
    struct Case {
        std::u16string_view Text;
        Markup Markup;
        size_t Shown;
    };
    // Shown counts glyphs: 1 means the tag was taken in, and 12 that its eleven characters stand
    // there beside the a. Plain knows colours but neither sizes in percent nor cspace. A value
    // that cannot be used leaves the tag visible, while a closing tag without an opening one still
    // vanishes.
    const Case cases[] = {
        {u"<color=red>a", Markup::Off, 12},   {u"<color=red>a", Markup::Plain, 1},
        {u"<size=150%>a", Markup::Plain, 12}, {u"<cspace=-3>a", Markup::Plain, 12},
        {u"<cspace=-3>a", Markup::Rich, 1},   {u"<color=wrong>a", Markup::Rich, 14},
        {u"<u>a</u>", Markup::Rich, 8},       {u"1<2", Markup::Rich, 3},
        {u"<size=1e9>a", Markup::Rich, 11},   {u"a</size>", Markup::Rich, 1},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(TextLayout::Make(c.Text, {.Markup = c.Markup}, {}).Glyphs.size(), c.Shown) << c.Text.size();
    }
}

TEST(Font, KnowsWhichCharactersItCanShow) {
    for (const char32_t shown : U"aあ漢ー〜①♪…髙﨑𠮟😀") {
        // The loop also meets the zero that ends the literal.
        if (shown) EXPECT_TRUE(Font::Default()->HasGlyph(shown)) << std::hex << uint32_t(shown);
    }
    EXPECT_FALSE(Font::Default()->HasGlyph(0x0378));
    EXPECT_FALSE(Font::FromBytes("no font"));
    NoAssets none;
    const auto make = AssetType::ByName("Font")->decode("fonts/broken.otf", "no font");
    // Unlike FromBytes, which gives nothing for such bytes, the asset falls back to the default
    // font.
    EXPECT_EQ((*make)(none), Font::Default());
}

TEST(Font, EmojiAreColouredPicturesAsLargeAsIdeographs) {
    struct Case {
        std::u16string_view Text;
        bool IsEmoji;
    };
    // Most of these are several code points that make one picture, so each text must be as wide as
    // a single ideograph. The same heart is a plain letter alone and an emoji with the selector
    // behind it.
    const Case cases[] = {
        {u"😀", true}, {u"👍🏽", true}, {u"👨‍👩‍👧", true}, {u"🇯🇵", true}, {u"♥", false},
        {u"♥️", true},  {u"1️⃣", true},
    };
    for (const Case& c : cases) {
        const TextLayout layout = TextLayout::Make(c.Text, {.FontSize = 32}, {});
        EXPECT_NEAR(layout.PreferredWidth, 32, 1) << c.Text.size();
        const TextGlyph& glyph = layout.Glyphs.at(0);
        EXPECT_EQ(glyph.Face->IsColored(), c.IsEmoji) << c.Text.size();
        if (!c.IsEmoji) continue;
        const GlyphPicture picture = glyph.Face->Draw(glyph.Glyph, {.Size = 32});
        EXPECT_EQ(picture.Width, 32);
        // Coloured pictures have four bytes for each pixel.
        EXPECT_EQ(picture.Pixels.size(), size_t(picture.Width * picture.Height * 4));
    }
}

TEST(Font, ADamagedFileIsRefusedOrShowsWhatIsLeft) {
    const std::string whole = *Files::ReadAll("/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc");
    EXPECT_FALSE(Font::FromBytes(whole.substr(0, 300'000)));
    for (const size_t step : {7, 31}) {
        std::string damaged = whole;
        // The first 200 bytes stay whole; after them one byte in 679 or in 3007 is overwritten by
        // a value taken from its position, so each run does the same damage.
        for (size_t at = 200; at < 40'000; at += step * 97) damaged[at] = char(at);
        const auto font = Font::FromBytes(std::move(damaged));
        // Both outcomes are accepted. If the font loads, laying out and drawing must get through
        // whatever its tables now say.
        if (!font) continue;
        for (const TextGlyph& glyph : TextLayout::Make(u"装備 Lv.35", {.Font = font}, {50, 0}).Glyphs)
            glyph.Face->Draw(glyph.Glyph, {.Size = 24});
    }
}

TEST(Font, WithoutAnyFileEachCharacterIsABox) {
    const auto boxes = FontFace::OfBoxes();
    EXPECT_FALSE(boxes->GlyphOf(u'a'));
    const GlyphPicture box = boxes->Draw(0, {.Size = 20});
    EXPECT_GT(box.Width, 5);
    EXPECT_EQ(box.Pixels.front(), 255);
    // Row 5, column 5 lies inside the outline, so it is empty while the corner is inked.
    EXPECT_EQ(box.Pixels[size_t(box.Width * 5 + 5)], 0);
}

}

}
