/*
 * Loads the templates of combat texts, speech balloons and warp buttons, shows them in a test
 * world and checks what a player would see: text, size, place on the screen and time of hiding.
 * Make waits for a template and hands out the wanted component. The tests then call the view, step
 * frames or let time pass, and read its parts, its callback or the events it sends.
 */
#include "assets/AssetSystem.h"
#include "data/events/DialogEvents.h"
#include "data/events/GameEvents.h"
#include "foundation/EventBus.h"
#include "platform/drawing/Camera.h"
#include "platform/scene/Template.h"
#include "platform/text/RichText.h"
#include "platform/ui/Plate.h"
#include "platform/ui/Rectangle.h"
#include "tests/world/TestWorld.h"
#include "tools/fingers/Fingers.h"
#include "world/hud/balloons/BalloonViews.h"
#include "world/views/text/CombatTextViews.h"
#include "world/views/warp/Warp.h"

namespace World {

namespace {

// With the game's own templates.
class FieldSigns : public WorldTest {
  protected:
    template <class T>
    T& Make(const std::string& address) {
        const auto made = Foundation::AssetSystem::InstantiateAsync(address);
        StepUntil([&] { return made.IsCompleted(); });
        // The component may sit on an object below the template's root, so the whole branch is
        // searched.
        return Need(made.Result()->GetBelow<T>());
    }
};

// The template's address is built from the type's name, so each type except None must have a
// template of that name, and its view must report the same type.
TEST_F(FieldSigns, EveryKindOfCombatTextHidesItselfOnceHoweverOftenItIsShown) {
    for (const CombatTextType type : Values<CombatTextType>()) {
        if (type == CombatTextType::None) continue;
        SCOPED_TRACE(NameOf(type));
        auto& view = Make<ICombatTextView>("field/text/" + NameOf(type));
        EXPECT_EQ(view.TextType(), type);
        int hidden = 0;
        view.NotifyHide = [&] { ++hidden; };
        view.Show({}, "1", {});
        Pass(0.3);
        // Shown again after 0.3, while still visible. At 0.5 nothing has hidden yet, and at 1.7
        // the callback has come once, not once for each call of Show.
        view.Show({}, "248", CombatTextStyle::Limit);
        Pass(0.2);
        EXPECT_EQ(hidden, 0);
        Pass(1.2);
        EXPECT_EQ(hidden, 1);

        view.Show({}, "5", {});
        // Hiding by hand counts as the second time. The wait after it shows that the hiding
        // planned by Show doesn't follow as a third.
        view.Hide();
        Pass(1.2);
        EXPECT_EQ(hidden, 2);
    }
    EXPECT_EQ(log->Text(), "");
}

TEST_F(FieldSigns, ANumbersFontAndPlateGrowWithIt) {
    const struct {
        const char *Kind, *Value, *Shown;
        // Five digits of healing take font size 32 and a plate 272 wide; fifteen take 52 and 504.
        // The kind matters as well: the same five digits as damage need 368, and MpRegen puts a
        // plus sign in front.
        float FontSize, Width;
    } cases[] = {{"Damage", "12345", "12345", 32, 368},
                 {"Heal", "12345", "12345", 32, 272},
                 {"Heal", "123456789012345", "123456789012345", 52, 504},
                 {"MpRegen", "45", "+45", 28, 164}};
    for (const auto& one : cases) {
        auto& view = Make<CombatTextViewBase>(std::string("field/text/") + one.Kind);
        view.Show({}, one.Value, CombatTextStyle::Weak);
        EXPECT_EQ(view.text->Text(), one.Shown);
        EXPECT_EQ(view.text->FontSize(), one.FontSize);
        EXPECT_EQ(view.background->GetRectangle().Width(), one.Width);
        // Not each template has a limit or a weak mark, so a missing one passes. Where they exist,
        // the weak style must show its own mark and not the other.
        EXPECT_FALSE(view.limit && view.limit->IsEnabled());
        EXPECT_TRUE(!view.weak || view.weak->IsEnabled());
    }
}

TEST_F(FieldSigns, WhatIsSaidAtTheEdgeOfTheScreenCanBeReadWhole) {
    Camera& camera = *Create("Camera")->Add<Camera>();
    camera.isMain = true;
    camera.Object().SetLocalPosition({0, 0, -10});
    const auto width = float(camera.PixelWidth());
    const auto expectWhole = [&](BalloonView& balloon, const Rectangle& body) {
        // The middle comes last on purpose: after both edges have pushed the body aside, the check
        // below the loop expects it back at 0.
        for (const float part : {0.05f, 0.95f, 0.5f}) {
            const glm::vec3 place = camera.ToWorld({width * part, 0}, 10);
            balloon.Object().SetLocalPosition({place.x, 0, 0});
            // Each frame is checked, the first after the move included, so the text may not be cut
            // off even for a moment. Corners 0 and 2 lie opposite each other and give the left and
            // right ends.
            for (int frame = 0; frame < 3; ++frame) {
                Step(1);
                EXPECT_GT(camera.ToScreen(body.WorldCorners()[0]).x, 0) << part;
                EXPECT_LT(camera.ToScreen(body.WorldCorners()[2]).x, width) << part;
            }
        }
        EXPECT_NEAR(body.AnchoredPosition().x, 0, 1e-4f);
    };
    auto& talk = Make<HeadUpDisplayChatBalloonView>("field/hud/ChatBalloon");
    talk.Show(TalkType::Area, "いっしょに行こう！", false);
    expectWhole(talk, *talk.Object().GetBelow<Plate>()->Object().Get<Rectangle>());
    auto& skill = Make<HeadUpDisplaySkillBalloonView>("field/hud/SkillBalloon");
    skill.Show({.SkillNameFontSize = 60, .SkillNameKanaFontSize = 30}, "つばめがえし", "", 1);
    expectWhole(skill, *skill.Object().Child(0)->Get<Rectangle>());
}

TEST_F(FieldSigns, AWarpButtonNamesItsAreaIsTappedAndSaysWhyItIsClosed) {
    struct Ears : Alive {
        bool OnClick(Tovanel::Events::QuestWarpButtonClickEvent& click) {
            walks.push_back(click.Destination);
            return true;
        }
        bool OnDialog(Tovanel::Events::DialogEvent& dialog) {
            dialogs.push_back(dialog.MasterDialogNotificationId);
            return true;
        }
        std::vector<glm::vec3> walks;
        std::vector<int32_t> dialogs;
    } ears;
    Foundation::EventBus::Subscribe<Tovanel::Events::QuestWarpButtonClickEvent>(Bind<&Ears::OnClick>(&ears));
    Foundation::EventBus::Subscribe<Tovanel::Events::DialogEvent>(Bind<&Ears::OnDialog>(&ears));
    Camera& camera = *Create("Camera")->Add<Camera>();
    camera.isMain = true;
    camera.Object().SetLocalPosition({2, 1, -10});
    auto& warp = Make<Warp>("field/units/WarpPoint");
    auto& button = Make<WarpButton>("field/warp/Button");
    // The view has to be set first, as the calls after it change what this button shows.
    warp.SetView(button);
    warp.DisplayNoEntry(false);
    // The last argument says whether the warp is open. With false the mark for no entry appears,
    // even though DisplayNoEntry(false) came just before.
    warp.SetButton(3, {2, 0, 0}, &camera, Types::WarpPointType::ButtonRignt, false);

    EXPECT_EQ(button.warpName->Text(), "竜骨の森");
    EXPECT_TRUE(button.noEntryMark->IsActive() && button.rightArrow->IsActive() &&
                !button.leftArrow->IsActive());
    Step(2);
    // Two taps must send one event only, so that a hasty player doesn't set off twice.
    for (int tap = 0; tap < 2; ++tap) Fingers::Tap(Fingers::PlaceOf(*button.buttonViewRoot));
    ASSERT_EQ(ears.walks.size(), 1u);
    EXPECT_EQ(ears.walks[0].x, 2);

    // A closed warp answers true and sends a dialog. Once SetButton has opened it, the same call
    // answers false and sends none, so one dialog is expected in all.
    EXPECT_TRUE(warp.WarpProhibitionDialog());
    warp.SetButton(1, {}, &camera, Types::WarpPointType::ButtonRignt, true);
    EXPECT_FALSE(warp.WarpProhibitionDialog() || button.noEntryMark->IsActive());
    EXPECT_EQ(ears.dialogs, std::vector{30010000});
}

}

}
