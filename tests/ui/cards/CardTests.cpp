/*
 * Checks the card models, their views and the small helpers around them. Tests on CardTest or
 * UiTest run against the built-in master data and a live UI, while the plain ones build their rows
 * by hand and need neither. Where the outcome depends on what came before, such as a reused card,
 * an item log or a held sprite, the steps within a test build on each other and cannot be
 * reordered.
 */
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Races.h"
#include "data/savedata/SaveData.h"
#include "platform/system/Preferences.h"
#include "platform/text/PlainText.h"
#include "platform/ui/controls/ScrollView.h"
#include "tests/ui/cards/CardTest.h"
#include "ui/cards/AvatarCardModel.h"
#include "ui/cards/BonusUtility.h"
#include "ui/cards/RecordExtensions.h"
#include "ui/cards/WeaponCardView.h"
#include "ui/cards/sorting/ItemUpdateLog.h"
#include "ui/widgets/UIPreloadResources.h"
#include "ui/widgets/helpers/UsualUtility.h"

namespace Tovanel::UI {

namespace {

using Types::Element;
using Types::Race;

TEST_F(CardTest, EveryRowHasOneModelWithItsArtwork) {
    // One weapon is asked for before the full list, so that a model made singly and the models
    // made together can be compared. The list must contain the very same object, at its front
    // although its row is the last, and must not hold a second one for that row.
    const int32_t lastWeapon = Data::Master().WeaponTable->items.back().ID;
    const auto askedFirst = Cards().GetWeaponCardModel(lastWeapon);
    ASSERT_EQ(Cards().GetAllWeaponCardModel().size(), Data::Master().WeaponTable->items.size());
    EXPECT_EQ(Cards().GetAllWeaponCardModel().front(), askedFirst);
    EXPECT_EQ(Cards().GetWeaponCardModel(lastWeapon), askedFirst);
    EXPECT_FALSE(Cards().GetWeaponCardModel(999999));

    // Relics and accessories share one table. Their numbers add up to its rows, and a relic's ID
    // finds nothing among the accessories, so no row counts as both.
    const auto& relics = Cards().GetAllRelicCardModel();
    EXPECT_EQ(relics.size() + Cards().GetAllAccessoryCardModel().size(),
              Data::Master().ExcelAccessoryTable->items.size());
    EXPECT_FALSE(Cards().GetAccessoryCardModel(relics.at(0)->MasterRelicId()));

    // ASSERT_TRUE leaves only this lambda, so a row without a face ends the check of its category
    // and the next category still runs.
    const auto expectFaces = [](Types::ItemCategory category, const auto& rows) {
        for (const auto& row : rows) {
            const auto face = CardFace::Of(category, row.ID);
            ASSERT_TRUE(face) << NameOf(category) << row.ID;
            EXPECT_TRUE(face->Visual.Background && face->Visual.Frame && !face->IconPath.empty())
                << NameOf(category) << row.ID;
        }
    };
    using enum Types::ItemCategory;
    expectFaces(Weapon, Data::Master().WeaponTable->items);
    expectFaces(Armor, Data::Master().ExcelArmorTable->items);
    expectFaces(Food, Data::Master().ExcelFoodTable->items);
    expectFaces(FoodMaterial, Data::Master().ExcelFoodMaterialTable->items);
    expectFaces(FoodRecipe, Data::Master().ExcelFoodRecipeTable->items);
    expectFaces(ExperienceMaterial, Data::Master().ExperienceMaterialTable->items);
    expectFaces(Ticket, Data::Master().TicketTable->items);
    expectFaces(Job, Data::Master().JobTable->items);
    // The coin has no row, hence the -1, and yet it has an icon. The category None gives no face
    // at all.
    EXPECT_TRUE(CardFace::Of(GuildCoin, -1).value().Icon);
    EXPECT_FALSE(CardFace::Of(None, -1));

    EXPECT_EQ(Cards().GetAllEyeColorCardModel().size(), Data::Master().ExcelEyeColorTable->items.size());
    EXPECT_NE(Cards().GetAllSkinColorCardModel().at(0)->IconPath, "");
    // Equality looks at what the card stands for and not at the race: the same hair style for Man
    // and Small is equal, a hair colour is not.
    const AvatarCardModel hair(Cards().GetAllHairStyleCardModel().at(0), Race::Man);
    const AvatarCardModel sameHair(Cards().GetAllHairStyleCardModel().at(0), Race::Small);
    const AvatarCardModel colour(Cards().GetAllHairColorCardModel().at(0), Race::Man);
    EXPECT_TRUE(hair.Equals(&sameHair));
    EXPECT_FALSE(hair.Equals(&colour));
    // A slot has no meaning for hair, so even Boots does not make the card invalid.
    EXPECT_TRUE(hair.IsValidCard({AvatarCardType::HairStyle, Types::ArmorSlot::Boots}));
}

// The entry at 20 repeats the limit 2, so from level 10 the next rise is at 30 and not at 20.
// Level 0 lies before the first entry: the limit is already 1, and the next level is 1. At 30
// nothing follows, so the answer is empty.
TEST(CardModels, TheDuplicateLimitCountsOnlyWhereItChanges) {
    const Data::WeaponTable::Weapon row{.WeaponDuplicateLimits = {{1, 1}, {10, 2}, {20, 2}, {30, 3}}};
    const Data::WeaponInfoTable::WeaponInfo display;
    const Data::SkillTable::Skill skill{};
    const WeaponCardModel model{{}, row, display, skill, skill, {}};
    const struct {
        int32_t level, limit;
        std::optional<int32_t> next;
    } cases[] = {{0, 1, 1}, {9, 1, 10}, {10, 2, 30}, {29, 2, 30}, {30, 3, {}}};
    for (const auto& [level, limit, next] : cases) {
        EXPECT_EQ(model.GetDuplicateLimit(level), limit) << level;
        EXPECT_EQ(model.FindDuplicateLimitNextUpLevel(level), next) << level;
    }
}

TEST(CardModels, ArmorFitsOnlyItsSlotAndTheRacesThatHaveAnIcon) {
    const Data::ExcelArmorTable::Armor row;
    // Covers three situations: Man has an icon, Big has an entry with an empty icon, and Woman has
    // no entry. The last two must both make the card invalid.
    const Data::ArmorTable::Armor display{
        1, {{Race::Man, 1, "man"}, {Race::Big, 1, ""}}, Types::ArmorSlot::Chest};
    const auto armor = std::make_shared<ArmorCardModel>(ArmorCardModel{{}, row, display, {}});
    const AvatarCategoryInfo chest{AvatarCardType::Armor, Types::ArmorSlot::Chest};
    EXPECT_TRUE(AvatarCardModel(armor, Race::Man).IsValidCard(chest));
    EXPECT_FALSE(
        AvatarCardModel(armor, Race::Man).IsValidCard({AvatarCardType::Armor, Types::ArmorSlot::Arms}));
    EXPECT_FALSE(AvatarCardModel(armor, Race::Big).IsValidCard(chest));
    EXPECT_FALSE(AvatarCardModel(armor, Race::Woman).IsValidCard(chest));
}

TEST_F(CardTest, AWeaponCardShowsAnimaAndCostAndForgetsTheWeaponBefore) {
    WeaponCardView& card = *Make("ui/cards/WeaponCard", &Show("{}")).Get<WeaponCardView>();
    const WeaponCardModel& real = *Cards().GetAllWeaponCardModel().at(0);
    // Takes everything but the skill from a real weapon, so that the artwork exists while cost and
    // animas are known numbers. The same skill fills both places.
    const auto with = [&](const Data::SkillTable::Skill& skill) {
        return std::make_shared<WeaponCardModel>(
            WeaponCardModel{{}, real.WeaponStatus, real.WeaponDisplay, skill, skill, real.Visual});
    };
    // Counts only views that are active, unlike the check with Inactive::Include further down.
    const auto animas = [&] {
        std::vector<Element> shown;
        for (const AnimaView* view : card.Object().GetAllBelow<AnimaView>()) shown.push_back(view->Element());
        return shown;
    };
    const RichText& cost = *card.Object().GetBelow<RichText>();
    const auto green = UIPreloadResources::Get()->FontStandard_D_SDF_GreenMaterial.Shared();
    const Data::SkillTable::Skill three{.Cost = 3,
                                        .RequireAnimas = {{Element::Fire, 2}, {Element::Water, 1}}};
    const Data::SkillTable::Skill one{.Cost = 3, .RequireAnimas = {{Element::Wind, 1}}};

    // The cost of 3 less 5 would be -2; it is shown as 0 and in green, because it is lower than
    // usual. Two of Fire and one of Water give three views, one for each anima.
    card.SetupCard(with(three), 7, false, -5);
    EXPECT_EQ(animas(), (std::vector{Element::Fire, Element::Fire, Element::Water}));
    EXPECT_EQ(cost.Text(), "0");
    EXPECT_EQ(cost.GetMaterial(), green);
    EXPECT_TRUE(Fingers::Shows("LevelText"));

    // The same card without the last argument must hide all that the call before has shown.
    card.SetupCard(with(three), 7, false);
    EXPECT_TRUE(animas().empty());
    EXPECT_FALSE(cost.IsEnabled());
    EXPECT_FALSE(Fingers::Shows("LevelText"));

    card.SetupCard(with(one));
    EXPECT_EQ(animas(), std::vector{Element::Wind});
    // Only one anima is visible, but the three views from before are still there: the card
    // switches off those it does not need and uses them again.
    EXPECT_EQ(card.Object().GetAllBelow<AnimaView>(Inactive::Include).size(), 3u);
    EXPECT_TRUE(cost.IsEnabled());
    EXPECT_EQ(cost.Text(), "3");
    EXPECT_NE(cost.GetMaterial(), green);
}

// A passive named in the level-up list is switched: on if it is off, off if it is on. The weapon
// starts with A and B; its "Z" has no row and drops out without an error.
TEST(BonusUtility, EveryListingSwitchesAPassive) {
    const auto master = std::make_shared<Data::MasterDataTable>();
    // The letter serves as the ID as well as the name, so the lists below can be written with
    // characters.
    for (const char name : std::string("ABCDE"))
        master->ExcelPassiveTable->items.push_back({.ID = name, .Name = {name}});
    // Has to follow the filling of the table, which here is done by hand instead of by loading.
    master->ExcelPassiveTable->OnLoaded();
    // Traced for the weapon below: C comes on at 5, A goes off at 10, nothing happens at 12, A
    // returns with D at 15, and at 20 B goes off as E takes its place, which is written "~E".
    master->PassiveLevelUpTable->items = {
        {1, "Grows", {{5, {'C'}}, {10, {'A'}}, {12, {}}, {15, {'A', 'D'}}, {20, {'B', 'E'}}}}};
    Data::MasterDataTable::Set(master);
    const BonusUtility::Weapon weapon{.PassiveEnchantIds = {'A', 'B', 'Z'}, .PassiveLevelUpType = "Grows"};

    // The number of the type picks the sign, so the order "+-~" has to match that of its values.
    const auto written = [](const std::vector<PassiveLevelUpInfo>& infos) {
        std::string text;
        for (const PassiveLevelUpInfo& info : infos) text += "+-~"[int(info.Type)] + info.Passive->Name;
        return text;
    };
    std::string all;
    for (const auto& [level, infos] : BonusUtility::GetPassiveLevelUpInfos(weapon, true))
        all += Format("{0}{1} ", level, written(infos));
    EXPECT_EQ(all, "1+A+B 5+C 10-A 12 15+A+D 20-B~E ");

    // Each case gives a level, the passives in force and the next change. Level 10 skips the empty
    // entry at 12 and answers 15. At 15 the answer is "~E" alone, though the full listing has "-B"
    // beside it. After 20 nothing follows, which gives level 0. A, back on at 15, stands first
    // again and not behind C.
    const std::tuple<int32_t, std::string, std::string> cases[] = {
        {0, "", "5+C"}, {1, "AB", "5+C"}, {10, "BC", "15+A+D"}, {15, "ABCD", "20~E"}, {20, "ACDE", "0"}};
    for (const auto& [level, inForce, next] : cases) {
        const auto current = BonusUtility::FindCurrentLevelPassives(weapon, level);
        std::string names;
        for (const auto* passive : current) names += passive->Name;
        EXPECT_EQ(names, inForce);
        const auto changes = BonusUtility::FindCurrentNextLevelPassives(weapon, current, level, true);
        EXPECT_EQ(std::to_string(changes.Level) + written(changes.Infos), next);
    }
    // The tables are shared by the whole program, so the ones made here are taken out again for
    // the tests that follow.
    Data::MasterDataTable::Set(nullptr);
}

// A room without another member answers -1, and a category that is not known gives the talk type
// None but keeps the room's ID. A question answered with an empty list counts as not answered.
TEST(RecordExtensions, WhatIsMissingHasAnAnswer) {
    const Types::ChatRoom alone{
        .Id = 4, .Category = Types::ChatCategory(9), .ChatMembers = {{.CharacterId = 1}}};
    EXPECT_EQ(ChatRoomExt::OtherCharacterId(alone, 1), -1);
    EXPECT_EQ(ChatRoomExt::OtherCharacterId(alone, 2), 1);
    EXPECT_EQ(ChatRoomExt::TalkValue(&alone), (World::TalkValue{World::TalkType::None, 4}));
    EXPECT_EQ(ObtainedExt::BlanceAmount(Types::ObtainedFood{.AfterFood = {.Amount = 3}}), 3);
    const std::vector<Types::ProfileAnswer> answers = {{1, {}}, {2, {{7}}}};
    EXPECT_TRUE(ProfileAnswerExt::NotSetAnswerChoice(answers, 1));
    EXPECT_FALSE(ProfileAnswerExt::NotSetAnswerChoice(answers, 2));
    EXPECT_TRUE(ProfileAnswerExt::IsExistAnswerChoice(answers, 7));
}

TEST_F(UiTest, AnItemIsMarkedOnceWhenItIsNewOrHasGrown) {
    using Ids = std::set<int32_t>;
    // Each call both compares with the log and updates it, so the order of the calls below is part
    // of the test.
    const auto look = [](std::vector<ItemUpdateLog::Entry> items) {
        return ItemUpdateLog::GetUpdateSet("ItemLog.Test", items);
    };
    EXPECT_EQ(look({{1, 1}, {2, 1}}), (Ids{1, 2}));
    EXPECT_EQ(look({{1, 1}}), Ids{});
    const std::string key = Data::SaveData::GetSaveDataName("ItemLog.Test");
    // Item 2 is still in the log although the second call left it out; only so can it stay
    // unmarked in the next one.
    EXPECT_EQ(Preferences::GetText(key), R"([{"Item1":1,"Item2":1},{"Item1":2,"Item2":1}])");
    EXPECT_EQ(look({{1, 2}, {2, 1}}), Ids{1});
    // A log that cannot be read counts as empty. Item 1 with the value 2 was known before, and is
    // now marked as new again.
    Preferences::SetText(key, "[{");
    EXPECT_EQ(look({{1, 2}}), Ids{1});
}

TEST_F(UiTest, ASpriteStaysLoadedWhileItIsHeld) {
    std::vector<SpritePtr> loaded;
    // The second address has no picture. Its callback must come all the same, with null, or the
    // wait for two answers would never end.
    for (const char* address : {"ui/cards/art/GoldFrame", "ui/cards/art/Nothing"})
        UsualUtility::LoadSprite(address, [&](SpritePtr sprite) { loaded.push_back(sprite); });
    Fingers::WaitUntil([&] { return loaded.size() == 2; }, "both answers");
    ASSERT_EQ(std::erase(loaded, nullptr), 1u);
    // A weak pointer watches the texture without keeping it. Once the last sprite is dropped it
    // has to expire, possibly some frames later, hence the wait.
    const std::weak_ptr<Texture> texture = loaded[0]->Texture();
    loaded.clear();
    Fingers::WaitUntil([&] { return texture.expired(); }, "the picture's end");
}

TEST_F(UiTest, ANestedListLeavesADragAcrossToWhatIsAroundIt) {
    const auto views =
        Show(R"({"Plate": {}, "ScrollView": {"content": "#Pages", "horizontal": true, "vertical": false},
        "children": [{"name": "Pages", "width": 3000, "children": [{"Plate": {}, "NestedScrollRect": {"content": "#Rows"},
            "children": [{"name": "Rows", "height": 6000}]}]}]})")
            .GetAllBelow<ScrollView>();
    // The outer list comes first: it moves only sideways, and the list nested in its content
    // scrolls up and down.
    const Rectangle &pages = *views.at(0)->content, &rows = *views.at(1)->content;
    // This drag goes 500 across and 100 down, so it belongs to the outer list and the inner one
    // must not move at all. The second goes 100 across and 700 down and stays with the inner one.
    Fingers::Drag({800, 900}, {300, 1000});
    EXPECT_LT(pages.AnchoredPosition().x, -300);
    EXPECT_EQ(rows.AnchoredPosition().y, 0);
    Fingers::Drag({500, 500}, {600, 1200});
    EXPECT_GT(rows.AnchoredPosition().y, 300);
}

TEST_F(UiTest, TextsAreCutToTheirRoom) {
    TextElement& text = *Show(R"({"style": "body", "size": [360, 200], "text": "-"})").GetBelow<PlainText>();
    // The whole run of line breaks becomes a single separator, not one for each break.
    EXPECT_EQ(UsualUtility::TruncateAsSingleLine(text, "あ\r\n\r\nい", " ", 360, "..."), "あ い");
    // The dots count towards the room of 200, so only four characters remain before them.
    EXPECT_EQ(UsualUtility::TruncateAsSingleLine(text, "あいうえおかきくけこさ", " ", 200, "..."),
              "あいうえ...");
    EXPECT_EQ(UsualUtility::TrimStringByLinage(text, "あ\nい\nう", 2), "あ\nい");
    EXPECT_EQ(UsualUtility::TrimStringByLinage(text, "あ\nい", 2), "あ\nい");
    EXPECT_EQ(UsualUtility::CalcTextSize(text, "").y, 0);
    // The long text measures 360, the width of the element, while an empty text has no height.
    EXPECT_EQ(UsualUtility::CalcTextSize(text, "あいうえおかきくけこさ").x, 360);
    EXPECT_EQ(UsualUtility::GetDistanceText(-0.5f), "-1m");
}

}

}
