/*
 * Checks how a list is filtered and sorted, from bare settings up to a player's taps. The first
 * two tests feed plain numbers to FilterSetting and SortSetting2, which pair the ids they hold
 * with functions handed to Process and rewrite the list in place. The later tests go through
 * SortFilter::Create, which loads a setting by its key from what is saved for the current
 * character. SortedList plays the screen that owns such a setting, opens the window that edits it
 * and is told how the window was left.
 */
#include "data/savedata/SaveData.h"
#include "platform/system/Preferences.h"
#include "tests/ui/cards/CardTest.h"
#include "ui/cards/sorting/CharacterCatalog.h"
#include "ui/cards/sorting/ItemUpdateLog.h"
#include "ui/cards/sorting/SortFilterBar.h"
#include "ui/framework/UIBehaviour.h"

namespace Tovanel::UI {

namespace {

using Numbers = std::vector<int>;

TEST(SortFilter, ElementsJoinByOrAndGroupsByAnd) {
    const auto multipleOf = [](int n) { return [n](const int& number) { return number % n == 0; }; };
    // A group with an element off keeps what one of its remaining known elements matches, while an
    // untouched group lets everything pass. So 1, a multiple of none of the four, stays in the
    // first case. With 2 and 5 off, a number must be a multiple of 3 and of 4, which leaves 12.
    // With 2 and 3 off, element 9 is still on but has no function here, so nothing passes.
    const FilterItemFuncs<int> funcs = {{10, {{2, multipleOf(2)}, {3, multipleOf(3)}}},
                                        {20, {{4, multipleOf(4)}, {5, multipleOf(5)}}}};
    const std::pair<std::vector<std::pair<int, int>>, Numbers> cases[] = {
        {{}, {1, 2, 3, 4, 6, 12}},
        {{{10, 2}}, {3, 6, 12}},
        {{{10, 2}, {20, 5}}, {12}},
        {{{10, 2}, {10, 3}}, {}},
        // The screen knows neither this element nor this group.
        {{{10, 9}, {30, 1}}, {1, 2, 3, 4, 6, 12}},
    };
    for (const auto& [switchedOff, expected] : cases) {
        FilterSetting filter;
        filter.Set(std::vector<FilterGroup>{{.id = 10, .Elements = {{.id = 2}, {.id = 3}, {.id = 9}}},
                                            {.id = 20, .Elements = {{.id = 4}, {.id = 5}}},
                                            {.id = 30, .Elements = {{.id = 1}}}});
        for (const auto& [group, item] : switchedOff) filter.Enable(group, item, false);
        Numbers list = {1, 2, 3, 4, 6, 12};
        filter.Process(list, funcs);
        EXPECT_EQ(list, expected);
    }
}

TEST(SortFilter, RulesBreakTiesAndAreReversedWithTheRest) {
    // A negative result puts a before b. Item 3 below has no function here, and as a rule it is
    // passed over.
    const SortItemFuncs<int> funcs = {{1, [](int a, int b) { return a / 10 - b / 10; }},
                                      {2, [](int a, int b) { return a - b; }}};
    SortSetting2 sort;
    sort.Set(std::vector<SortItem>{{.id = 1, .Flip = true}, {.id = 2}, {.id = 3}});
    sort.Rules = {3, 2};
    Numbers list = {12, 21, 11, 22};
    // Flip turns item 1 round even without Reverse, so the twenties come first. Rule 2 has no Flip
    // and breaks the ties upwards, 21 before 22 and 11 before 12.
    sort.Set(SortValue{1, false});
    sort.Process(list, funcs);
    EXPECT_EQ(list, (Numbers{21, 22, 11, 12}));
    // Reverse turns the whole order round, ties included, so 12 now stands before 11.
    sort.Set(SortValue{1, true});
    sort.Process(list, funcs);
    EXPECT_EQ(list, (Numbers{12, 11, 22, 21}));
}

TEST_F(UiTest, SavedChoicesSurviveAChangeOfTheTable) {
    Preferences::SetText(
        Data::SaveData::GetSaveDataName("Filter.CharacterCatalog"),
        R"({"Name":"","Data":[{"id":40,"Items":[{"id":10001,"disable":true},{"id":5,"disable":true}]},{"id":99,"Items":[]}]})");
    Preferences::SetText(Data::SaveData::GetSaveDataName("Sort2.CharacterCatalog"),
                         R"({"id":12345,"Reverse":true})");
    // An unknown saved sort id, 12345, gives way to the default of the group instead of spoiling
    // the load.
    const auto setting = SortFilter::Create("CharacterCatalog");
    EXPECT_EQ(setting->Sort2.Value().id, SortFilter::SortGroup("CharacterCatalog").Default.id);

    const auto character = [](std::string name, std::vector<Types::ProfileAnswer> answers) {
        return std::make_shared<SimpleProfilePlus>(
            SimpleProfilePlus{{.CharacterName = name, .ProfileAnswers = answers}});
    };
    std::vector list = {character("かな", {}), character("ひとり", {{1, {{1}}}}),
                        character("アイ", {{1, {{2}}}})};
    setting->Filter.Process(list, CharacterCatalog::NewFilterItemFuncs("CharacterCatalog"));
    // アイ went in last, so it can come out first only through this sort.
    setting->Sort2.Set(SortValue{30});
    setting->Sort2.Process(list, CharacterCatalog::SortItemFuncs());
    ASSERT_EQ(list.size(), 2u);
    EXPECT_EQ(list[0]->Simple.CharacterName, "アイ");

    const FilterShortcut shortcut{setting, CharacterCatalog::TagGroup, CharacterCatalog::TagArea};
    EXPECT_FALSE(shortcut.Apply(true));
    EXPECT_TRUE(shortcut.Apply(false));
    // A setting created anew already has the item off, so Apply has stored the change by itself.
    EXPECT_FALSE(SortFilter::Create("CharacterCatalog")->Filter.Enable(shortcut.Group, shortcut.Item));
}

TEST_F(CardTest, NobodyMeetsWhatAnotherCharacterHasChosenOrSeen) {
    int64_t character = 1;
    // The lambda reads character by reference, so the assignments below switch the player. The
    // variable is declared before the subscription and therefore outlives it.
    const Subscription plays = Data::SaveData::CurrentCharacterId.Bind([&] { return character; });
    Data::OfCharacter<int> remembered;
    const auto look = [&] {
        const bool isFiltered = SortFilter::Create("Weapon-DeckEdit")->Filter.IsActive();
        return std::tuple(isFiltered, ItemUpdateLog::HasUpdate("ItemLog.Test", {{1, 1}}), *remembered);
    };
    const auto setting = SortFilter::Create("Weapon-DeckEdit");
    // The outer parentheses keep the commas inside the braces from splitting the macro's argument.
    EXPECT_TRUE((FilterShortcut{setting, 10, 1}.Apply(false)));
    // Asking for the updates also marks them as seen, so HasUpdate turns false for character 1.
    ItemUpdateLog::GetUpdateSet("ItemLog.Test", {{1, 1}});
    *remembered = 7;
    EXPECT_EQ(look(), std::tuple(true, false, 7));
    character = -1;
    EXPECT_EQ(*remembered, 7) << "a lost link keeps him out for a moment";
    character = 2;
    EXPECT_EQ(look(), std::tuple(false, true, 0));
    // The filter and the log are stored per character and come back, while the remembered value
    // was dropped at the switch and starts from 0.
    character = 1;
    EXPECT_EQ(look(), std::tuple(true, false, 0)) << "what is kept is there again";
}

// Told gets one entry for each time the window is left, in order. Setting is not listed in
// FIELDS_AFTER, so the test fills it in by hand.
struct SortedList final : UIBehaviour,
                          ISortFilterSettingProperty,
                          ISortFilterSettingExitTransitionBeginHandler {
    std::shared_ptr<SortFilterSetting> GetSortFilterSetting() override { return Setting; }
    void OnSortFilterSettingExitTransitionBegin(bool dirty) override { Told.push_back(dirty); }
    void Edit() { Transition(UITransitionDestination("SortFilter")); }

    std::shared_ptr<SortFilterSetting> Setting;
    std::vector<bool> Told;
    FIELDS_AFTER(UIBehaviour);
};
COMPONENT(SortedList);

TEST_F(CardTest, ThePlayerSortsAndFiltersThroughTheBar) {
    SceneObject& screen = Show(R"({"SortedList": {}, "UIRoot": {"doors": [
        {"window": "ui/common/SortFilter", "in": "SortFilterSettingEditTransition", "blocker": false}]}})");
    SortedList& list = *screen.GetBelow<SortedList>();
    SortFilterBar& bar = *Make("ui/common/SortFilterBar", &list.Object()).Get<SortFilterBar>();
    list.Setting = SortFilter::Create("Weapon-DeckEdit");
    bar.OnClickSortAction = bar.OnClickFilterAction = Bind<&SortedList::Edit>(&list);
    bar.Apply(list.Setting);
    // Waits until the window is gone, so that the next tap does not fall on a screen that is still
    // changing.
    const auto leaveBy = [](const char* button) {
        Fingers::Tap(button);
        Fingers::WaitUntilGone(button);
        Settle();
    };

    // The direction is turned on the bar, outside the window, yet it is saved together with the
    // sort chosen inside.
    Fingers::Tap("DirectionButton");
    Fingers::Tap("SortButton");
    Fingers::Tap("消費MP");
    leaveBy("ApplyButton");
    EXPECT_EQ(Preferences::GetText(Data::SaveData::GetSaveDataName("Sort2.Weapon-DeckEdit")),
              R"({"id":60,"Reverse":true})");

    Fingers::Tap("FilterButton");
    Fingers::Tap("ゴールド");
    // Leaving by CloseButton drops what was tapped in the window, so the filter stays inactive and
    // the list is told false.
    leaveBy("CloseButton");
    EXPECT_FALSE(list.Setting->Filter.IsActive());

    Fingers::Tap("FilterButton");
    Fingers::Tap("HideAllButton");
    // Such a group does not fold.
    Fingers::Tap("GateButton");
    Fingers::Wait(0.2);
    Fingers::Tap("ゴールド");
    Fingers::Tap("FilterIcon", 1);
    leaveBy("ApplyButton");
    // A copy, since nothing here holds on to the setting that Create returns. With two arguments
    // Enable asks, with three it sets.
    const FilterSetting saved = SortFilter::Create("Weapon-DeckEdit")->Filter;
    EXPECT_TRUE(saved.Enable(10, 3));
    EXPECT_FALSE(saved.Enable(10, 1));
    EXPECT_FALSE(saved.Enable(40, 2));
    EXPECT_EQ(list.Told, (std::vector{true, false, true}));

    bar.Apply(list.Setting);
    EXPECT_TRUE(Fingers::Shows("絞り込み中"));
}

}

}
