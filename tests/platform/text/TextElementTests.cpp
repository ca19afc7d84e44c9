/*
 * Checks which changes a text element reports, when its preferred size and its mesh are up to
 * date, and how long corners set by hand last. Each test works on the one PlainText of the
 * fixture, and the last adds a RichText to the same object. Handlers count the notices, and steps
 * of the loop let new glyphs arrive.
 */
#include <gtest/gtest.h>

#include "platform/frame/Loop.h"
#include "platform/scene/SceneObject.h"
#include "platform/text/Glyphs.h"
#include "platform/text/PlainText.h"
#include "platform/text/RichText.h"
#include "platform/ui/Rectangle.h"

namespace Platform {

namespace {

class TextElements : public testing::Test {
  protected:
    ~TextElements() override {
        Destroy(&_text.Object());
        Loop::Step(0);
    }
    PlainText& _text = *Create("text")->Add<PlainText>();
};

TEST_F(TextElements, ReportEachChangeOnceInsideTheSetterAndNothingForAnEqualValue) {
    int layout = 0, vertices = 0, material = 0;
    _text.OnLayoutDirty.Add([&] { ++layout; }).Forever();
    _text.OnVerticesDirty.Add([&] { ++vertices; }).Forever();
    _text.OnMaterialDirty.Add([&] { ++material; }).Forever();
    _text.SetText("装備");
    EXPECT_EQ(std::tuple(layout, vertices, material), std::tuple(1, 1, 0));
    _text.SetText("装備");
    _text.SetFontSize(24);
    // White and size 24 are what the element already has, so neither setter is a change and the
    // counts stay at 1, 1, 0.
    _text.SetColor(Color(1));
    EXPECT_EQ(std::tuple(layout, vertices, material), std::tuple(1, 1, 0));
    _text.SetColor({1, 0, 0, 1});
    EXPECT_EQ(std::tuple(layout, vertices, material), std::tuple(1, 2, 0));
}

TEST_F(TextElements, AHandlerMayShortenTheText) {
    const Subscription shortens = _text.OnLayoutDirty.Add([&] {
        // SetText raises this notice again from inside the handler; the check of the length ends
        // that, as the second call finds 3 bytes.
        if (_text.Text().size() > 3) _text.SetText(_text.Text().substr(0, 3));
    });
    _text.SetText("123456");
    EXPECT_EQ(_text.Text(), "123");
}

TEST_F(TextElements, TheirPreferredSizeIsRightAsSoonAsTheTextIsSet) {
    _text.GetRectangle().SetSize({48, 100});
    // At size 24 a width of 48 holds two characters, so six take three lines, while the preferred
    // width ignores the wrapping.
    _text.SetText("装備中の武器");
    EXPECT_FLOAT_EQ(_text.PreferredWidth(), 6 * 24);
    const float three = _text.PreferredHeight();
    _text.SetText("装備");
    EXPECT_NEAR(three, _text.PreferredHeight() * 3, 0.1f);
}

TEST_F(TextElements, ShowTheFormerMeshUntilAllNewGlyphsAreThere) {
    _text.SetText("あ");
    ASSERT_EQ(_text.Mesh().Characters, 1);
    _text.GetRectangle().SetSize({0, 0});
    std::string many;
    // Each round adds one different three-byte UTF-8 character; both remainders stay below 64, as
    // the trailing bytes require.
    for (int i = 0; i < 200; ++i) many += {char(0xe7), char(0x80 + i / 60), char(0x80 + i % 60)};
    _text.SetText(many);
    EXPECT_EQ(_text.Mesh().Characters, 1);
    int dirty = 0;
    const Subscription vertices = _text.OnVerticesDirty.Add([&] { ++dirty; });
    Loop::Step(1 / 60.);
    Loop::Step(1 / 60.);
    EXPECT_GT(dirty, 0);
    EXPECT_EQ(_text.Mesh().Characters, 200);
}

TEST_F(TextElements, MovedCornersStayUntilTheTextChanges) {
    RichText& text = *_text.Object().Add<RichText>();
    text.SetText("Lv.35");
    text.UpdateNow();
    std::vector<TextCorner> corners = text.Corners();
    // Five characters have four corners each, so corner 4 is the first of the "v", which the next
    // text leaves in place.
    ASSERT_EQ(corners.size(), 20u);
    const glm::vec3 former = corners[4].Place;
    corners[4].Place.y += 10;
    text.SetCorners(corners);
    text.Mesh();
    EXPECT_EQ(text.Corners()[4].Place, corners[4].Place);
    text.SetText("Lv.36");
    text.UpdateNow();
    EXPECT_EQ(text.Corners()[4].Place, former);
}

}

}
