/*
 * Plays the kitchen, the food deck and the collection as a player does, by tapping named parts and
 * waiting for texts. Items, quests and failures are set on the servers' side, the change is made
 * on the screen, and the result is often read back from the servers' record of the character. The
 * fixture holds the gestures that the tours share, and a guard bends one recipe's chances while
 * its scope lasts. The steps of a tour build on each other: amounts, slots and windows left by one
 * are what the next starts from.
 */
#include "data/masterdata/Foods.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/items/cooking/RecipeDevelopState.h"
#include "platform/window/Input.h"
#include "server/Servers.h"
#include "server/Stage.h"
#include "server/belongings/Character.h"
#include "server/belongings/Status.h"
#include "server/content/Rows.h"
#include "tests/features/rewards/Reveal.h"
#include "tests/whole/Tour.h"
#include "tests/world/player/PlayerTest.h"
#include "ui/framework/UIParent.h"

namespace World {

namespace {

using namespace Fingers;
using Types::ItemCategory;
using Ids = std::vector<int64_t>;

// Sandwich and Omelette serve both as recipe ids and as ids of the dishes, while FlourRecipe
// yields a material, so its product has an id of its own.
constexpr int32_t Sandwich = 1, Potage = 2, Omelette = 4, Grill = 11, FlourRecipe = 101, Wheat = 10;
constexpr int32_t FirstFeast = 205;

// While it lives, the servers' cook always succeeds or always fails with this recipe, and always learns.
class Luck {
  public:
    // The row is the one in the servers' shared table, so the change reaches whatever reads it
    // until the destructor runs. The recipe must exist, because what Find gives is dereferenced at
    // once.
    Luck(int32_t recipeId, bool succeeds)
        : _row(const_cast<Row&>(*Server::Rows().ExcelFoodRecipeTable->Find(recipeId))), _before(_row) {
        // The upper limit is moved together with the base rate, so that a sure success isn't
        // capped by the row's own limit.
        _row.BaseSuccessRate = _row.SuccessRateUpperLimit = succeeds ? 1000 : 0;
        _row.MasteryLevelUpRateOnSuccess = _row.MasteryLevelUpRateOnFailed = 1000;
    }
    // Puts the whole row back. Two guards on the same recipe must therefore not overlap unless the
    // later one ends first, or the earlier values return too soon.
    ~Luck() { _row = _before; }

  private:
    using Row = Data::ExcelFoodRecipeTable::FoodRecipe;
    Row& _row;
    // Declared after _row, since members are initialised in this order: the copy is taken from the
    // bound row before the constructor's body changes it.
    const Row _before;
};

class ItemScreens : public PlayerTest {
  protected:
    void See(const char* what) {
        HurryUntil([&] { return Shows(what); }, what);
    }
    // The content is the card's name without its ending: "Cook" taps "CookCard/Title". The menu
    // gets half a second to settle between finding a card and tapping one.
    void Open(const std::string& content) {
        Tap("MenuButton");
        PlaceOf("WeaponDeckEditCard/Title");
        Pass(0.5);
        Tap(content + "Card/Title");
    }
    // The window must be seen first. Otherwise one that had not come yet would already count as
    // gone.
    void Close(const char* window) {
        See(window);
        Tap(std::string(window) + "/CloseButton");
        WaitUntilGone(window);
    }
    // Holds the finger still before moving, so that the touch is taken as picking up and not as a
    // swipe. From x = 0 to x = 300 it stops at 90, 180 and 300; the last part must be 1, so that
    // the release happens over the target. With equal ends it is just a slow tap.
    static void Carry(glm::vec2 from, glm::vec2 to) {
        const int64_t finger = Input::Press(from);
        Wait(0.3);
        for (const float part : {0.3f, 0.6f, 1.0f}) {
            Input::Move(finger, glm::mix(from, to, part));
            Wait(0.05);
        }
        Input::Release(finger);
        Wait(0.2);
    }

    // This is the servers' view of the player. An expectation on it shows that a change was saved,
    // and not merely drawn.
    const Server::Character& Kept() const { return servers->Stage.Of(Player()); }
    int64_t AmountOf(int32_t masterId) const {
        return Need(FirstWith(Kept().Foods, &Types::Food::MasterFoodId, masterId)).Amount;
    }
    // Gives a copy with one id for each slot in order, where 0 stands for an empty slot.
    Ids Carried() const { return Kept().FoodSlots; }
};

// Goes through the stages of one cooking quest: a material, a refused request, a burnt dish and at
// last a success. Only the last may end the quest, so the failures have to come before it.
TOUR(ItemScreens, TheQuestForADishIsWonAtTheStove) {
    Enter();
    // The quests before the feast and everything that it needs are set before it starts, so that
    // the player enters it with the state of someone who played that far.
    servers->Stage.MarkCleared(Player(), {201, 202, 203, 204});
    servers->Stage.Give(Player(), ItemCategory::FoodRecipe, FlourRecipe);
    // Two pieces of wheat are just enough for one portion of flour, which leaves none for the
    // second attempt below.
    servers->Stage.Give(Player(), ItemCategory::FoodMaterial, Wheat, 2);
    servers->Stage.StartQuest(Player(), FirstFeast);
    See("クリア条件");
    HurryUntil([] { return !Shows("クリア条件"); }, "the banner's end");
    See("メニューを開いて、「料理」を選んでね。");
    Open("Cook");

    PlaceOf("FoodItem", 1);
    NotePicture("kitchen: recipes");
    Tap("FoodItem", 1);
    See("レシピを手に入れると");
    NotePicture("kitchen: an unknown recipe");
    Close("FoodDescription");

    Tap("MaterialTab");
    See("MaterialPage");
    NotePicture("kitchen: materials");
    // Cards are counted from 0, so the wheat with id 10 is card 9.
    Tap("FoodItem", Wheat - 1);
    See("金色小麦");
    NotePicture("kitchen: a material");
    Close("FoodDescription");
    servers->Stage.Give(Player(), ItemCategory::FoodRecipe, Omelette);
    Tap("DevelopTab");
    See("レシピは、集めて覚えるもの");
    NotePicture("kitchen: development");
    // No tap leads to its workbench or to its results.
    auto& develop = Need(WaitFor("DevelopPage").GetAbove<Tovanel::UI::RecipeDevelopState>());
    // The routine must be finished by the time Start returns; nothing here would wait for one that
    // is still running.
    EXPECT_FALSE(develop.Start(develop.SetupRoutine(true)).Running());
    develop.OnClickDevelop();
    EXPECT_EQ(develop.Workbench().slotAnchors.size(), Tovanel::UI::RecipeWorkbench::SlotCount);
    EXPECT_FALSE(Shows("Workbench"));
    // The result has to be set before the transition, because the success window takes the
    // recipe's name from it. The first half stays empty and the second carries the omelette's
    // recipe.
    develop.SetFoodRecipeCreateResult({.ObtainedFoodRecipe = {{{}, {.MasterFoodRecipeId = Omelette}}}});
    develop.Transition(develop.toCreateSuccess);
    See("RecipeSuccess/草原オムレツ");
    NotePicture("kitchen: a new recipe", 1.5);
    Close("RecipeSuccess");
    Pass(0.3);
    develop.Transition(develop.toCreateFailed);
    NotePicture("kitchen: no new recipe", 1.5);
    Close("RecipeFailed");
    Tap("CookTab");
    See("CookPage");

    Tap("FilterToggle");
    Pass(0.5);
    Tap("FoodItem", 2);
    {
        // The guard must live until the result is on the screen, since the servers decide the
        // outcome while the request is under way, not at the tap.
        const Luck luck(FlourRecipe, true);
        Tap("CreateButton");
        See("小麦粉×");
        NotePicture("kitchen: a material is made", 1.5);
    }
    Close("FoodSuccess");
    // Two were given and one portion takes two: 0 are left, and another portion would lead to -2.
    EXPECT_TRUE(Shows("必要2") && Shows("0 → -2"));
    Tap(PlaceOf("CreateButton"));
    See("材料が足りません");
    NotePicture("kitchen: nothing left to cook with");
    Close("FoodCreate");

    Tap("FoodItem");
    See("成功率 100%");
    // A refusal is not a burnt dish. The stove appears and goes, then an error text follows, and
    // no result window may open.
    servers->Tell("Food refuse");
    Tap("CreateButton");
    See("Stove");
    WaitUntilGone("Stove");
    See("料理を始められませんでした");
    // Without this the next cooking would be refused as well.
    servers->Forget();
    EXPECT_FALSE(Shows("FoodFailed")) << "nothing was cooked";
    {
        const Luck luck(Sandwich, false);
        Tap("CreateButton");
        See("こげてしまいました");
    }
    EXPECT_TRUE(Shows("熟練度が上がりました！"));
    NotePicture("kitchen: burnt", 1.5);
    Close("FoodFailed");
    // The burnt attempt raised the mastery but added no sandwich to the five that the player had.
    EXPECT_EQ(AmountOf(Sandwich), 5);

    // Starting from 1, three steps up and one down make 3. Each sandwich takes one piece, so 9
    // becomes 6, and the five sandwiches become 8.
    for (const char* button : {"PlusButton", "PlusButton", "PlusButton", "MinusButton"}) Tap(button);
    EXPECT_TRUE(Shows("9 → 6"));
    NotePicture("kitchen: how many");
    const Luck luck(Sandwich, true);
    // The place is kept because the result window later covers the button. The same spot is tapped
    // again to show that impatient taps neither cook once more nor close the result.
    const glm::vec2 stove = PlaceOf("CreateButton");
    Tap(stove);
    NotePicture("kitchen: on the stove");
    See("ができました！");
    for (int i = 0; i < 4; ++i) {
        Tap(stove);
        Pass(0.3);
    }
    NotePicture("kitchen: done", 1);
    EXPECT_TRUE(Shows("TextSuccess/3"));
    EXPECT_FALSE(Shows("TextFailed"));
    EXPECT_EQ(AmountOf(Sandwich), 8);
    Pass(20, 0.25);
    EXPECT_FALSE(Shows("クエストクリア！")) << "the dish is looked at for as long as the player likes";
    // Closing the dish is what sets the quest's end going: the kitchen then closes without another
    // tap.
    Tap("FoodSuccess/CloseButton");
    WaitUntilGone("CookPage", 2);
    See("クエストクリア！");
    EXPECT_FALSE(Shows("メニューを開いて、「料理」を選んでね。")) << "it has been done";
    HurryUntil(RevealLeadsTo("クエストの報酬"), "the reward");
    Tap("CloseButton");
    See("街に残る");
    Tap("NextButton");
    See("オルガが、駆け出しの冒険者に支給品を用意してくれた。");
    NotePicture("the chapter's chest");
    Tap("StartButton");
    HurryUntil(RevealLeadsTo("クエストの報酬"), "the chest");
    Tap("CloseButton");
    See("ChapterEnd");
    EXPECT_TRUE(Shows("次は、クエストボードの第2章「竜骨の森の声」へ！"));
    NotePicture("a chapter opens the next", 1);
    HurryUntil([] { return Shows("MenuButton"); }, "the town");
    Tap("QuestBoardButton");
    See("QuestBanner_3");
    NotePicture("the next chapter", 1);
    Tap("竜骨の森の声");
    See("QuestMapNode_301");
}

// Arranges three slots and leaves the page in several ways: by a tab, by the menu and by a forced
// close. The slots are compared after leaving, as that is when the arrangement is expected on the
// servers.
TOUR(ItemScreens, DishesArePutIntoTheDeckAndEatenInTheField) {
    Enter();
    servers->Stage.Give(Player(), ItemCategory::Food, Potage, 2);
    servers->Stage.Give(Player(), ItemCategory::Food, Omelette, 2);
    const auto openDeck = [&] {
        Open("Cook");
        Tap("DeckTab");
        See("DeckPage");
    };

    servers->Tell("/character/food_material/list error 1");
    openDeck();
    See("FailedNote");
    EXPECT_FALSE(Shows("Slot1")) << "an empty slot would say that nothing is carried";
    NotePicture("food deck: not loaded");
    Tap("CookTab");
    See("CookPage");
    Back();
    WaitUntilGone("CookPage");
    // Gives a wrong save the time to arrive. Checked at once, the old slots would prove nothing.
    Pass(1);
    EXPECT_EQ(Carried(), (Ids{Sandwich, 0, 0})) << "a failed load must not empty the deck";
    servers->Forget();

    openDeck();
    NotePicture("food deck");
    Tap("FoodItem", 1);
    See("竜いものポタージュ");
    NotePicture("food deck: a dish is chosen");
    Tap("DescriptionButton");
    NotePicture("food deck: a dish");
    Close("FoodDescription");
    // The chosen potage goes to the second slot, giving {Sandwich, Potage, 0}. Moving slot 1 to
    // slot 3 gives {0, Potage, Sandwich}, and the omelette from the list then fills slot 1.
    Tap("Slot2");
    Carry(PlaceOf("Slot1"), PlaceOf("Slot3"));
    Carry(PlaceOf("FoodItem", 2), PlaceOf("Slot1"));
    Tap("MaterialTab");
    Pass(0.5);
    EXPECT_EQ(Carried(), (Ids{Omelette, Potage, Sandwich}));

    Tap("DeckTab");
    Pass(0.8);
    Carry(PlaceOf("Slot3"), PlaceOf("RemoveArea"));
    Tap("Slot1");
    // Back takes the navigation away but leaves the deck open, for Slot1 is used right afterwards.
    Back();
    WaitUntilGone("TopNavigation");
    // A slow tap picks the dish up for a moment.
    Carry(PlaceOf("Slot1"), PlaceOf("Slot1"));
    Tap("UnsetButton");
    Pass(0.2);
    EXPECT_FALSE(Shows("DragCard")) << "what was put down hangs in the air";
    Tap("Slot2");
    Tap("MenuButton");
    See("MainMenu");
    EXPECT_EQ(Carried(), (Ids{0, Potage, 0}));

    Pass(1);
    Tap("CookCard/Title");
    Tap("DeckTab");
    Pass(0.8);
    Carry(PlaceOf("Slot2"), PlaceOf("RemoveArea"));
    // The refusal starts after the drag and before the description opens, which is when the save
    // is tried. Had the drag itself been sent, the servers would hold three empty slots. After the
    // failure the potage is back in Slot2, and the second attempt to unset it is refused too.
    servers->Tell("Food refuse");
    Tap("FoodItem");
    Tap("DescriptionButton");
    See("持ち歩く料理を保存できませんでした");
    Close("FoodDescription");
    Tap("Slot2");
    See("竜いものポタージュ");
    Tap("UnsetButton");
    Tap("MenuButton");
    See("MainMenu");
    EXPECT_EQ(Carried(), (Ids{0, Potage, 0}));
    servers->Forget();

    // What was arranged is kept also when the game closes the screen.
    Pass(1);
    Tap("CookCard/Title");
    Tap("DeckTab");
    Pass(0.8);
    // Turns {0, Potage, 0} into {Potage, 0, 0}. The page is then closed from outside, with the
    // slot still chosen.
    Carry(PlaceOf("Slot2"), PlaceOf("Slot1"));
    Tap("Slot1");
    Need(WaitFor("Slot1").GetAbove<Tovanel::UI::UIParent>()).ForceCloseToRoot();
    servers->Stage.SendTo(Player(), Meadow);
    WaitForArea(Meadow);
    WaitForField();
    EXPECT_FALSE(Shows("DeckPage"));
    EXPECT_EQ(Carried(), (Ids{Potage, 0, 0}));

    // The player is hurt before he eats. Of the two potages one is left after the meal.
    servers->Stage.SetHp(Player(), 1);
    Tap("ToFoodsButton");
    Pass(0.5);
    Tap("Food1");
    HurryUntil([&] { return AmountOf(Potage) == 1; }, "the meal");
}

TOUR(ItemScreens, ADishTellsWhichEffectLasts) {
    Enter();
    servers->Stage.Give(Player(), ItemCategory::Food, Grill);
    Open("Cook");
    Tap("DeckTab");
    PlaceOf("Slot1");
    Tap("FoodItem");
    NotePicture("food deck: a dish with a long text");
    Tap("DescriptionButton");
    Tap("EfficacyDescriptionButton");
    See("攻撃力アップ");
    NotePicture("food deck: a lasting effect");
    // The effect's window lies over the dish's, so they are closed from the top down.
    Close("SkillEnchant");
    Close("FoodDescription");
}

TOUR(ItemScreens, TheCollectionCountsWhatIsOwnedAndDescribesEachKind) {
    Enter();
    Open("CollectionBonus");
    // The total counts entries and not amounts: two pieces of the same material add one.
    const Server::Character& kept = Kept();
    const size_t owned = kept.Weapons.size() + kept.Armors.size() + kept.Accessories.size() +
                         kept.FoodMaterials.size() + kept.Recipes.size();
    PlaceOf("WeaponItem");
    EXPECT_TRUE(Shows(Format("Totals/{0}", owned)));

    // Weapons come last on purpose of order: the steps after the loop need the weapon cards on the
    // screen.
    const struct {
        const char *tab, *page, *card, *window;
    } pages[] = {{"ArmorTab", "Armors", "AvatarItem", "AvatarDescription"},
                 {"AccessoryTab", "Accessories", "AvatarItem", "AvatarDescription"},
                 {"MaterialTab", "Materials", "FoodItem", "FoodDescription"},
                 {"RecipeTab", "Recipes", "FoodItem", "FoodDescription"},
                 {"RelicTab", "Relics", "AvatarItem", "RelicDescription"},
                 {"WeaponTab", "Weapons", "WeaponItem", "WeaponDescription"}};
    for (const auto& [tab, page, card, window] : pages) {
        Tap(tab);
        See(page);
        NotePicture(Format("collection: {0}", page), 1);
        Tap(card);
        NotePicture(Format("collection: one of the {0}", page));
        Close(window);
    }

    // Reads the servers' level anew at each call, so the text kept before the buildup can be
    // compared with later ones.
    const auto levels = [&] { return Format("Totals/{0}", Server::StatusOf(Kept()).CollectionBonus.Level); };
    const std::string before = levels();
    EXPECT_TRUE(Shows(before));
    servers->Stage.Give(Player(), ItemCategory::ExperienceMaterial, 1, 2);
    Tap("SortButton");
    Tap("レベル");
    Tap("ApplyButton");
    WaitUntilGone("SortEdit");
    Tap("WeaponItem", 1);
    Tap("WeaponDescription/BuildupButton");
    Tap("PlusButton");
    Tap("WeaponBuildup/BuildupButton");
    WaitUntil([&] { return levels() != before; }, "the next level");
    See(levels().c_str());
    Close("WeaponBuildup");
    Close("WeaponDescription");
    Tap("WeaponItem");
    See("木の盾");
    Close("WeaponDescription");

    // The mark must be there first, or its absence after the toggle would say nothing about the
    // filter.
    EXPECT_TRUE(Shows("UnknownMark"));
    Tap("FilterToggle");
    WaitUntilGone("UnknownMark");
    Tap("FilterButton");
    NotePicture("collection: the filter");
    Tap("キャンセル");
    WaitUntilGone("FilterEdit");
    PlaceOf("WeaponItem");
}

// When the list of materials fails, the totals show a dash instead of a number and the screen
// closes by itself. Walking and opening the menu show that no touch blocker or half-closed window
// stays behind.
TEST_F(ItemScreens, ACollectionWithoutItsBagLeadsBackToTheField) {
    Enter();
    servers->Tell("/character/food_material/list error 1");
    Open("CollectionBonus");
    See("Totals/―");
    Tap("MaterialTab");
    See("読み込めませんでした");
    WaitUntilGone("Totals");
    Pass(1);
    ExpectToWalk(1);
    Tap("MenuButton");
    See("MainMenu");
}

}

}
