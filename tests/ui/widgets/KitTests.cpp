/*
 * Checks small interface widgets by building them from JSON templates, driving them with simulated
 * fingers and time, and reading back places, texts and colours. Show puts a scene on the screen,
 * Part finds an object in it by name and PlaceOf turns its corners into screen coordinates, so
 * expected places can be worked out by hand on a screen 1080 wide and 1920 high. Templates that
 * others refer to are registered with Author before they are shown or opened. The picture test
 * stands apart from the fixture and does its own resetting.
 */
#include <gmock/gmock.h>

#include "foundation/Reset.h"
#include "platform/drawing/Graphics.h"
#include "platform/scene/Template.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Mask.h"
#include "platform/ui/Plate.h"
#include "tests/Pictures.h"
#include "tests/ui/UiTest.h"
#include "tools/viewer/Viewer.h"
#include "ui/framework/UIWindow.h"
#include "ui/framework/graph/SimplyToNextState.h"
#include "ui/widgets/Gauge.h"
#include "ui/widgets/TypedText.h"
#include "ui/widgets/UITextReference.h"
#include "ui/widgets/helpers/Interactions.h"
#include "ui/widgets/switches/Accordion.h"
#include "ui/widgets/switches/StateButtons.h"

namespace Tovanel::UI {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class Kit : public UiTest {
  protected:
    template <class T = Rectangle>
    static T& Part(const SceneObject& top, std::string_view name) {
        // The first match in the order of the children wins, so a name that is looked up should be
        // unique below top. An unknown name ends the test with an exception that carries it.
        for (SceneObject* object : top.Children(true, true))
            if (object->Name() == name) return Need(object->Get<T>());
        throw ArgumentError(std::string(name));
    }
    // From the upper left corner of the screen.
    static Rect PlaceOf(const SceneObject& top, std::string_view name) {
        const Rectangle& area = Part(top, name);
        // Corner 1 is the upper left one. World y grows upwards, so a corner at 1850 lies 70 below
        // the top edge.
        return {area.WorldCorners()[1].x, 1920 - area.WorldCorners()[1].y, area.Width(), area.Height()};
    }
};

// Without the icons, which are plain ones where none could be fetched.
TEST(KitSamples, LookAsTheyShould) {
    Foundation::ResetForTests();
    {
        // The block ends the life of the content before the closing reset runs.
        Viewer::Content content;
        std::vector<Picture> pictures;
        for (const std::string name : {"Controls", "Parts", "Quest"}) {
            const auto sample = content.Template("docs/samples/" + name + ".json");
            ASSERT_TRUE(sample) << sample.Error();
            SceneObject& canvas = Viewer::Show(**sample);
            for (Image* icon : canvas.GetAllBelow<Image>()) icon->SetEnabled(false);
            Graphics::DrawFrame();
            pictures.push_back(Graphics::ReadPixels());
            // Otherwise the next sample would be drawn with this one still on the screen.
            Destroy(&canvas);
        }
        ExpectPicture(Viewer::SheetOf(pictures), "kit");

        const auto errorOf = [&](const char* json) { return ReadTemplate("f", json, content).Error(); };
        EXPECT_THAT(errorOf(R"({"style": "body", "text": "@Common/7"})"),
                    HasSubstr("there is no text 7 in UiCommonText"));
        EXPECT_THAT(errorOf(R"({"style": "body", "text": "@Comon/7"})"),
                    HasSubstr("the nearest is \"Common\""));
        EXPECT_THAT(errorOf(R"({"text": "a"})"), HasSubstr("a text needs a style"));
    }
    Foundation::ResetForTests();
}

TEST_F(Kit, ShortFormsPlaceWhatTheySay) {
    // The insets are left, top, right and bottom: the panel spans x 10 to 1010 and y 20 to 1020,
    // and the padding leaves 60 to 960 by 70 to 970. Children with "at" take no room in the
    // column, so Fixed follows Bar at 70 + 100 + 10 = 180. Badge is measured from the panel's
    // corner, without the padding: 1010 - 5 - 40 = 965 and 1020 - 6 - 30 = 984.
    const SceneObject& top = Show(R"({"fill": [10, 20, 70, 900], "column": 10, "padding": 50, "children": [
        {"name": "Bar", "Plate": {}, "height": 100},
        {"name": "Badge", "size": [40, 30], "at": ["LowerRight", 5, 6]},
        {"name": "Fixed", "style": "body", "text": "a", "size": [200, 60]},
        {"row": 20, "grow": 1, "children": [{"name": "Left", "width": 280}, {"name": "Third", "grow": 1}, {"name": "Rest", "grow": 2}]},
        {"name": "Foot", "fill": 8, "height": 20, "at": ["LowerCenter", 0, 4]}]})");
    const std::pair<const char*, Rect> places[] = {
        {"Bar", {60, 70, 900, 100}},   {"Badge", {965, 984, 40, 30}}, {"Fixed", {410, 180, 200, 60}},
        {"Left", {60, 250, 280, 720}}, {"Foot", {18, 996, 984, 20}},
    };
    for (const auto& [name, place] : places) EXPECT_EQ(ToJson(PlaceOf(top, name)), ToJson(place)) << name;
    // Growing children share what the row has left, 900 - 280 - 2 * 20 = 580. That is about 193.3
    // for Third and 386.7 for Rest, hence the tolerance.
    EXPECT_NEAR(Part(top, "Rest").Width(), 2 * Part(top, "Third").Width(), 0.01);
}

TEST_F(Kit, TextsComeByTheirIdsAndFormatsWaitForCode) {
    Author("Base", R"({"template": "kit/Button", "text": "@Common/10010000"})");
    const SceneObject& top = Show(
        R"({"UITextBind": {"table": "UiCommonText", "texts": [{"UITextReference": "#Bound", "Id": 10010010}]},
        "children": [{"template": "Base"}, {"template": "Base", "name": "Other", "text": "ことば"},
                     {"name": "Bound", "style": "body"}, {"name": "Level", "style": "body", "text": "@Common/10000051 {}"}]})");
    Part<UITextReferenceBind>(top, "Level").Format(12);
    // Gathered in the order of the children. The first Base keeps the text of its template, Other
    // overrides it, Bound has none until UITextBind supplies it by id, and Level has a placeholder
    // that Format fills.
    std::vector<std::string> texts;
    for (const TextElement* text : top.GetAllBelow<TextElement>()) texts.push_back(text->Text());
    EXPECT_THAT(texts, ElementsAre("ノーマル", "ことば", "シルバー", "Lv.12"));
}

TEST_F(Kit, WhatIsTypedOutAppearsWhereItStays) {
    TextElement& element = Need(Show(R"({
        "style": "body", "size": [300, 400], "PlainText": {"anchor": "MiddleLeft"}
    })")
                                    .Get<TextElement>());
    const std::string text = "港町の\nギルドへようこそ。冒険者さんを、みんなで待っていました。";
    const TypedText typed(&element, text);
    const auto pensWith = [&](int units) {
        element.SetText(typed.First(units));
        std::vector<glm::vec2> pens;
        for (const TextGlyph& glyph : element.Layout().Glyphs) pens.push_back(glyph.Pen);
        return pens;
    };
    // The finished text is the yardstick. The anchor centres the lines vertically and the width is
    // limited, so a partial text laid out by itself could sit lower or break elsewhere. The pens
    // of each partial text must therefore equal the start of this list.
    const std::vector<glm::vec2> all = pensWith(typed.Length());
    EXPECT_EQ(element.Text(), text);
    for (int units = 0; units < typed.Length(); ++units) {
        const std::vector<glm::vec2> pens = pensWith(units);
        EXPECT_TRUE(std::ranges::equal(pens, std::span(all).first(pens.size()))) << element.Text();
    }
}

TEST_F(Kit, AButtonSinksUnderTheFingerAndGetsItsColoursBack) {
    const SceneObject& top = Show(R"({"template": "kit/Button", "style": "primary", "text": "決定"})");
    // Kept by value, so that it still holds the first colours after the plate has changed.
    const Shades gold = top.Get<Plate>()->Fill();
    const Rect rest = PlaceOf(top, "Caption");
    // The check runs while the finger is down. Y counts from the top, so 8 more means lower.
    Fingers::Hold("決定", 0.02, [&] { EXPECT_EQ(PlaceOf(top, "Caption").Y, rest.Y + 8); });
    EXPECT_EQ(PlaceOf(top, "Caption"), rest);
    top.Get<UIButton>()->SetInteractable(false);
    EXPECT_NE(top.Get<Plate>()->Fill(), gold);
    top.Get<UIButton>()->SetInteractable(true);
    EXPECT_EQ(top.Get<Plate>()->Fill(), gold);
}

TEST_F(Kit, GaugesAndNumbersRunToTheirValues) {
    const SceneObject& top =
        Show(R"({"children": [{"template": "kit/Gauge", "width": 408}, {"template": "kit/Currency"}]})");
    auto& coins = Part<RunningNumber>(top, "Caption");
    const auto words = [](int64_t value) { return Format("{0:N0}枚", value); };
    coins.RunTo(0, words);
    // Too large for 32 bits, so a counter that narrowed the value would never show the awaited
    // words.
    coins.RunTo(9'000'000'001, words);
    Part<Gauge>(top, "Gauge").RunTo(7);
    Fingers::Wait(0.1);
    // Shortly after the start the bar must be on its way, neither empty nor at its final 400.
    EXPECT_THAT(Part(top, "Bar").Width(), testing::AllOf(testing::Gt(0), testing::Lt(400)));
    Fingers::WaitFor("9,000,000,001枚");
    // There is no separate wait for the bar: it has to be done by the time the number is.
    EXPECT_EQ(Part(top, "Bar").Width(), 400);
}

TEST_F(Kit, AnAccordionPushesAwayWhatIsBelowIt) {
    const SceneObject& top = Show(R"({"column": 0, "children": [
        {"template": "kit/Accordion", "text": "くわしく", "into": {"Body": [{"Plate": {}, "height": 300}]}},
        {"name": "Below", "Plate": {}, "height": 10}]})");
    // The first tap opens and the second closes, so Below is at 108 + 8 + 300 = 416 and then back
    // at 116.
    for (const float open : {300, 0}) {
        Fingers::Tap("くわしく");
        Fingers::Wait(0.2);
        EXPECT_EQ(PlaceOf(top, "Below").Y, 108 + 8 + open);
    }
}

TEST_F(Kit, StateButtonsShowWhatTheirOwnersSet) {
    const SceneObject& top = Show(R"({"UISwitchButton": {}, "Animator": {},
        "OrnamentStateButton": {"button": "#", "states": [{"State": 1, "Objects": ["#Mark"]}]},
        "children": [{"name": "NodeOn"}, {"name": "NodeOff"}, {"name": "Mark"}]})");
    UISwitchButton& button = *top.Get<UISwitchButton>();
    std::vector<bool> told;
    button.OnValueChanged += [&](bool on) { told.push_back(on); };
    button.Press();
    button.Animator_OnStateExit(*top.Get<Animator>(), 0, "");
    button.SetOn(true);
    // The three calls above must give exactly two notices between them, both of them true.
    EXPECT_THAT(told, ElementsAre(true, true));
    EXPECT_TRUE(top.ChildByName("NodeOn")->IsActive() && !top.ChildByName("NodeOff")->IsActive());
    // Mark is listed under state 1 and stays hidden until that state is set.
    EXPECT_FALSE(top.ChildByName("Mark")->IsActive());
    top.Get<OrnamentStateButton>()->Set(1);
    EXPECT_TRUE(top.ChildByName("Mark")->IsActive());
}

TEST_F(Kit, APopupHearsWhetherAnyFingerCameDownOutside) {
    std::vector<bool> outside;
    Show(R"({"size": [200, 200], "OutsideTouchListener": {"areas": ["#"]}})")
        .Get<OutsideTouchListener>()
        ->OnNotify += [&](bool is) { outside.push_back(is); };
    Fingers::Tap({540, 960});
    // This press and the tap after it are told as one notice. It is true although the tap itself
    // lands inside, because one of the touches came down outside.
    Input::Press({10, 10});
    Fingers::Tap({540, 960});
    EXPECT_THAT(outside, ElementsAre(false, true));
}

TEST_F(Kit, ComponentsAreSwitchedByWhatCoversThemAndByTime) {
    const SceneObject& top = Show(R"({"Canvas": {}, "Plate": {}, "Mask": {}, "CanvasGroup": {},
        "InterruptedSwitcher": {"canvasRoot": "#", "target": {"object": "#", "type": "Mask"}},
        "TimeSpanEnabler": {"targets": [{"object": "#", "type": "CanvasGroup"}]}})");
    EXPECT_TRUE(top.Get<Mask>()->IsEnabled());
    // A canvas on top of the first one switches the mask off. Destroying it brings the mask back,
    // which the loop below checks.
    SceneObject& cover = Show(R"({"Plate": {}})");
    EXPECT_FALSE(top.Get<Mask>()->IsEnabled());
    Destroy(&cover);
    // Each Execute starts the span anew. At the last check 0.18 has passed since the first call
    // and the group is still enabled, yet 0.16 after the last call it is off, so a span counted
    // from the first call alone would fail here.
    for (int i = 0; i < 3; ++i) {
        top.Get<TimeSpanEnabler>()->Execute();
        Fingers::Wait(0.06);
        EXPECT_TRUE(top.Get<CanvasGroup>()->IsEnabled() && top.Get<Mask>()->IsEnabled());
    }
    Fingers::Wait(0.1);
    EXPECT_FALSE(top.Get<CanvasGroup>()->IsEnabled());
}

TEST_F(Kit, AGripMakesItsPanelTallerAndNeverLessThanNothing) {
    const SceneObject& top = Show(R"({"children": [{"name": "TargetRect", "height": 400, "at": "UpperCenter"},
        {"name": "Grip", "Plate": {}, "size": [200, 96], "AdjusterButton": {"touchArea": "#Grip", "targetRect": "#TargetRect"}}]})");
    Fingers::Drag({540, 1520}, {540, 1000});
    // The finger travels 520, so 400 can become 920 at most. The lower bound lets the drag lose
    // some of its travel.
    EXPECT_THAT(Part(top, "TargetRect").Height(), testing::AllOf(testing::Gt(850), testing::Le(920)));
    Part(top, "TargetRect").SetHeight(100);
    // The other way by 380, which would take a height of 100 below zero if it were not held at 0.
    Fingers::Drag({540, 1520}, {540, 1900});
    EXPECT_EQ(Part(top, "TargetRect").Height(), 0);
    EXPECT_EQ(Part(top, "Grip").Height(), 96);
}

TEST_F(Kit, AStateThatOnlyLeadsOnDoesSoUnlessItIsManual) {
    Author("Leads", R"({"UIWindow": {}, "components": [{"type": "SimplyToNextState", "toNext": "Second"},
        {"type": "SimplyToNextState", "node": "Second", "toNext": "Third", "atEndOfFrame": true},
        {"type": "SimplyToNextState", "node": "Third", "toNext": "Exit", "isManual": true}]})");
    // The last component is the manual state on Third.
    SimplyToNextState& last = *Open("Leads").Object().GetAll<SimplyToNextState>().back();
    // Time enough for the first two states to lead on by themselves. The manual one must then
    // still be enabled, and the window ends only after the request.
    Fingers::Wait(0.5);
    ASSERT_TRUE(last.IsEnable());
    last.RequestTransition();
    Fingers::WaitUntil([&] { return exit.has_value(); }, "the window's end");
}

}

}
