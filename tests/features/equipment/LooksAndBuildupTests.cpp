/*
 * Tests trying on looks and building up a weapon, from the screen through to what the server
 * keeps. One test works on the edit model alone, while the two tours tap through the windows and
 * compare cards, field and server. In both tours a change must be visible where it was made, reach
 * the server when accepted and leave things as they were when refused. The servers' stage is used
 * to give items beforehand and to script errors before the request that is to fail.
 */
#include "app/session/AccountAgent.h"
#include "features/equipment/avatar/AvatarCardList.h"
#include "features/equipment/avatar/AvatarPreviewRenderObject.h"
#include "features/menus/gauges/StatusGauges.h"
#include "platform/scene/Search.h"
#include "server/belongings/Character.h"
#include "tests/TestGame.h"
#include "tests/whole/Tour.h"
#include "tools/fingers/Fingers.h"
#include "tools/fingers/OpenContent.h"
#include "world/area/SceneSettings.h"
#include "world/ecs/contexts/FieldContext.h"
#include "world/ecs/core/Composition.h"
#include "world/ecs/entities/UnitNodes.h"

using namespace Platform;
using namespace Fingers;
using namespace Tovanel::UI;
using Types::ItemCategory;

namespace {

TEST(AvatarChangeEditModel, EachOutfitKeepsItsEditsAndGoesBackToWhatWasSaved) {
    // Two outfits, of which the one at index 0 is selected, and one main weapon that both of them
    // show.
    const auto model =
        std::make_shared<AvatarChangeEditModel>(0,
                                                std::vector<World::CharacterAvatarInformation>{
                                                    {.Race = Types::Race::Man}, {.Race = Types::Race::Big}},
                                                World::AvatarPartId(101));
    const auto hair = [&](int32_t id) {
        return AvatarChangeCardModel(
            model, std::make_shared<HairStyleCardModel>(ShapeCardModel{id, id + 10, "", {}}));
    };
    const AvatarChangeCardModel first = hair(1), second = hair(2);
    model->SetParts(first);
    model->UnsetParts(first);
    EXPECT_TRUE(model->IsSelectedCard(first)) << "hair stays on";
    // Putting on what is already worn changes nothing, so IsChanged speaks of this last call
    // alone, while NeedsCommit still remembers the first one.
    model->SetParts(first);
    EXPECT_FALSE(model->IsChanged());
    EXPECT_TRUE(model->NeedsCommit()) << "a change that did nothing loses no earlier one";

    model->SelectAvatarSet(1);
    // The card was made while outfit 0 was selected, yet it answers with the race of outfit 1,
    // because it asks the model each time. The pending edit stays with outfit 0.
    EXPECT_EQ(first.Race(), Types::Race::Big);
    EXPECT_EQ(model->CurrentAvatarSet().MainWeaponId.MasterId, 101);
    EXPECT_FALSE(model->NeedsCommit());
    model->SelectAvatarSet(0);
    // The commit makes the first hair the saved state. The reset after trying the second must
    // therefore return to the first hair and not to the look the model was built with.
    model->EndCommit(0);
    model->SetParts(second);
    model->ResetCurrentAvatarSet();
    EXPECT_TRUE(model->IsSelectedCard(first));
    EXPECT_FALSE(model->NeedsCommit());
}

class Looks : public TestGame {
  protected:
    static int64_t Player() { return App::AccountAgent::CurrentCharacterId(); }
    const Server::Character& Kept() const { return servers->Stage.Of(Player()); }
    // Returns a copy of what the player's character wears in the field, as opposed to the preview
    // in the window. The field and the character must be there already, since this does not wait.
    static World::CharacterAvatarInformation InField() {
        auto& nodes = Need(Find<World::FieldContext>()).GetComposition().NodesDB();
        return Need(nodes.TryQueryNode<World::CharacterViewNode>(Player())).View->AvatarInfo.value();
    }

    static bool CanTap(const char* button) { return WaitFor(button).Get<UIButton>()->IsInteractable(); }

    // A worn one is negative.
    std::vector<int32_t> Cards() {
        // Gives the list time to settle after a tap before its cards are read.
        Pass(0.8);
        std::vector<int32_t> ids;
        for (const auto* item : WaitFor("CardListView").GetAllBelow<AvatarChangeCardViewItem>())
            ids.push_back(item->Data()->MasterId() *
                          (item->Object().ChildByName("SelectFrame")->IsActive() ? -1 : 1));
        return ids;
    }
};

using Ids = std::vector<int32_t>;

TOUR(Looks, WhatIsTriedOnIsWornOnLeavingAndAfterARestart) {
    Enter();
    servers->Stage.Give(Player(), ItemCategory::Armor, 31);
    servers->Stage.Give(Player(), ItemCategory::Accessory, 2);
    OpenContent("AvatarChange");
    PlaceOf("上着");
    EXPECT_EQ(Cards(), (Ids{31, -11}));
    EXPECT_FALSE(CanTap("ResetButton"));
    const auto& preview = Need(Find<AvatarPreviewRenderObject>());
    StepUntil([&] { return preview.IsCharacterViewActive(); });
    NotePicture("avatar");
    // Turns the order round, so from here on card 0 is 11, the worn one, and card 1 is 31.
    Tap("DirectionButton");
    EXPECT_EQ(Cards(), (Ids{-11, 31}));
    // A tap on a worn card takes it off, so no card is negative until the reset puts 11 back on.
    Tap("Card", 0);
    EXPECT_EQ(Cards(), (Ids{11, 31})) << "taken off";
    Tap("ResetButton");
    EXPECT_EQ(Cards(), (Ids{-11, 31}));
    Tap("Card", 1);
    Tap("SortButton");
    PlaceOf("新しい順");
    NotePicture("avatar: sort");
    // Closes only the choice of order. The cards read next show that 31 is still tried on.
    Back();
    EXPECT_EQ(Cards(), (Ids{11, -31}));
    EXPECT_TRUE(Shows("閉じると、この姿になります"));
    NotePicture("avatar: tried on");

    Tap("アクセサリー");
    EXPECT_EQ(Cards(), Ids{2});
    Tap("Card");
    NotePicture("avatar: accessories");
    Tap("Accessories/Second");
    EXPECT_EQ(Cards(), Ids{});
    EXPECT_TRUE(Shows("Empty"));
    NotePicture("avatar: none of this kind");
    Tap("髪と色");
    // Chance has given a new player one of them.
    const Ids hairs = Cards();
    // Picks a hair that is not worn: the third card unless it is negative, otherwise the second,
    // as only one can be worn. The id is thus positive and can be compared with the field's later.
    const int choice = hairs.at(2) > 0 ? 2 : 1;
    const int32_t hair = hairs.at(size_t(choice));
    EXPECT_TRUE(Shows("Shield"));
    Tap("Card", choice);
    NotePicture("avatar: hair");
    Tap("PreviewButton");
    StepUntil([&] { return !preview.IsRequestingAvatar(); });
    NotePicture("avatar: the other view");
    EXPECT_EQ(InField().GetArmorId(Types::ArmorSlot::Chest).MasterId, 11) << "only tried on";

    Back();
    WaitUntilGone("Wardrobe");
    // Looks the field up anew at each call, because it is used again after the restart, when the
    // earlier objects are gone.
    const auto isDressed = [&] {
        const World::CharacterAvatarInformation worn = InField();
        return worn.GetArmorId(Types::ArmorSlot::Chest).MasterId == 31 &&
               worn.GetAccessoryId(Types::AccessorySlot::Head).MasterId == 2 &&
               worn.HairStyleId.MasterId == hair;
    };
    EXPECT_TRUE(StepUntil(isDressed));
    EXPECT_TRUE(World::SceneSettings::Get()->IsEnabled()) << "the field has its light back";
    // Game and servers both start again, so the look has to come from what was stored.
    RestartGame();
    RestartServers();
    Enter();
    EXPECT_TRUE(isDressed());

    servers->Tell("Character.AvatarSetUpdate error 1000");
    OpenContent("AvatarChange");
    Tap("Card", 0);
    Back();
    WaitFor("見た目を保存できませんでした");
    WaitUntilGone("Wardrobe");
    Pass(1);
    EXPECT_TRUE(isDressed()) << "refused";

    // The same message is awaited again below, so the old one has to go first or it would be taken
    // for the new one.
    WaitUntilGone("見た目を保存できませんでした");
    servers->Forget();
    servers->Tell("Character.CurrentAvatarSetChange error 1000");
    OpenContent("AvatarChange");
    Pass(2);
    Back();
    WaitFor("見た目を保存できませんでした");
}

TOUR(Looks, AWeaponGrowsAsItWasPredicted) {
    Enter();
    const auto openBuildup = [] {
        Tap("WeaponCard");
        Tap("WeaponDescription/BuildupButton");
        PlaceOf("WeaponBuildup/CloseButton");
    };
    // Reads the level off the screen. The text has to begin with a number, or std::stoi throws.
    const auto level = [](const std::string& gauge) {
        return std::stoi(WaitFor(gauge + "/TextLv").Get<TextElement>()->Text());
    };
    // Joins all the texts of the gauges into one string, enough to tell that something changed
    // without naming which value.
    const auto gauges = [] {
        std::string all;
        for (const auto* text :
             Need(Find<CharacterParameterGaugeController>()).Object().GetAllBelow<TextElement>())
            all += text->Text();
        return all;
    };
    OpenContent("Job");
    Pass(2);
    const std::string before = gauges();
    openBuildup();
    EXPECT_FALSE(CanTap("WeaponBuildup/BuildupButton")) << "no material";
    // Taps the place of the disabled button, which still has to explain itself with a message.
    Tap(PlaceOf("WeaponBuildup/BuildupButton"));
    WaitFor("といしが足りません");
    NotePicture("build-up: no material");
    // Closes from the top down, as the build-up window lies over the description.
    for (const char* window : {"WeaponBuildup", "WeaponDescription"}) {
        Back();
        WaitUntilGone(window);
    }

    servers->Stage.Give(Player(), ItemCategory::ExperienceMaterial, 1, 12);
    openBuildup();
    EXPECT_TRUE(Shows("12 → 11"));
    // One piece is chosen at the start. Minus cannot go below that, so three times plus makes four
    // and 12 becomes 8; had minus reached zero, 9 would be left.
    for (const char* button : {"MinusButton", "PlusButton", "PlusButton", "PlusButton"}) Tap(button);
    EXPECT_TRUE(Shows("12 → 8"));
    const int predicted = level("LvexpAfter");
    EXPECT_GT(predicted, level("LvexpBefore"));
    Tap("WeaponBuildup/BuildupButton");
    WaitFor("UniversalRewardEffect");
    // Keeps tapping until the reveal has gone, since it may take more than one tap.
    WaitUntil(
        [] {
            Tap(glm::vec2(540, 200));
            return !Shows("UniversalRewardEffect");
        },
        "the end of the reveal", 20);
    EXPECT_EQ(Kept().FindWeapon(101)->Level, predicted);
    EXPECT_EQ(level("LvexpBefore"), predicted);
    // After a success the choice is back at one piece, out of the 8 left. The refused attempt
    // below must show the same numbers, as it used up nothing.
    EXPECT_TRUE(Shows("8 → 7"));

    servers->Tell("Character.ExperienceMaterialWeaponConsume error 1001");
    Tap("WeaponBuildup/BuildupButton");
    WaitFor("武器を強化できませんでした");
    Pass(1);
    EXPECT_TRUE(Shows("8 → 7"));
    Tap("WeaponBuildup/CloseButton");
    WaitUntilGone("WeaponBuildup");
    EXPECT_TRUE(Shows("次のレベルまで 120")) << "the description has followed";
    Back();
    WaitUntilGone("WeaponDescription");
    Pass(1);
    EXPECT_NE(gauges(), before) << "and so has the job";
}

}
