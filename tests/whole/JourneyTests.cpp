/*
 * Plays the game from an empty download folder to the win over the lord of the meadow, and then
 * starts it a second time to see what was kept. The one test calls the steps in a fixed order, and
 * each relies on what those before it have left: the rewards, the jobs, the deck, the packed meal
 * and the page or area he is in. A step waits until a text or an object shows before it touches
 * anything, and takes pictures on the way. The servers' records give the targets for the touches
 * and the figures for the checks.
 */
#include "data/sound/SoundManager.h"
#include "features/equipment/deck/WeaponDeckEditController.h"
#include "platform/system/Device.h"
#include "tests/features/tutorial/NewPlayerTest.h"
#include "tests/whole/Tour.h"
#include "tools/fingers/OpenContent.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldPointNodes.h"

namespace World {

namespace {

using namespace Fingers;

constexpr int32_t Swordsman = 2, Guardian = 3, Wizard = 4, GuardsShield = 202, Omelette = 4, Tomato = 2,
                  ReviveFeather = 3;
constexpr int32_t Welcome = 201, Slimes = 202, Tomatoes = 203, Wolves = 204, Lord = 1001;
constexpr const char *FirstChapter = "港町の冒険者", *Hunt = "草原のぬし";

// A first evening with the game. Fingers do all of it, and nothing is given that is not earned: the insides
// of game and servers are only looked at, to aim and to check.
class Journey : public NewPlayerTest {
  protected:
    void Begin() {
        ForgetDownloads();
        // Must be on before the login, since ArriveInTown waits for the windows of the bonus.
        servers->GivesLoginBonuses = true;
        servers->Stage.BringResidents();
        SetStep([this] { Step(0.05); });
        EnterTitle();
        AgreeToTheTerms();
        See("Small");
        NotePicture("a character is made", 2);
        MakeCharacter("ルカ");
        See("SkipSkit");
        NotePicture("the opening", 3);
        SkipStory();
        EXPECT_EQ(Kept().Name, "ルカ");
    }

    void LearnToFight() {
        WalkToTheEnemy();
        See("敵をタッチして攻撃！", 60);
        while (!Shows("WayBack")) ExpectToWalk(2.2f);
        // He is led past the enemy until the way back shows, and then returns in shorter steps
        // until it is gone, so that the lesson has to take him up again after a detour.
        NotePicture("past the first enemy");
        while (Shows("WayBack")) ExpectToWalk(-1.6f);
        Follow("敵をタッチして攻撃！");
        // The wrong card first: he is shown the right one again.
        See("カードをタッチしてスキル発動！");
        Tap("MainCardSlot/WeaponCard");
        // The hint must first go away. Otherwise the next See would be content with the one that
        // is still on the screen, and would not prove that it came again.
        WaitUntilGone("カードをタッチしてスキル発動！");
        See("カードをタッチしてスキル発動！");
        // A reference to the live component: slime.Hp changes with the blow, while the copy in
        // before keeps the old value.
        const IHpComponent& slime = *Need(NodesDB().TryQueryNode<BattleStatusHpNode>(Foe())).Hp;
        const int64_t before = slime.Hp;
        Follow("カードをタッチしてスキル発動！");
        See("ここをタッチして武器を引こう");
        EXPECT_LT(slime.Hp, before) << "the right card is seen to strike too";
        Follow("ここをタッチして武器を引こう");
        PassTheResult();

        // The hand is there before the map has ended its show, which chooses the quest: a touch sets out.
        See("次のクエストへ出発しよう！");
        // The place itself is not used. The call only holds back the touch until the quest's node
        // is there.
        PlaceOf("QuestMapNode_102");
        Follow("次のクエストへ出発しよう！");
        Follow("敵をタッチして攻撃！");
        // With just one creature left, Foe() can only mean the second enemy.
        HurryUntil([&] { return servers->Stage.CreaturesAround(Player()).size() == 1; }, "the first's end",
                   90);
        Pass(3);
        WalkUpAndTap(Foe());
        PassTheResult();
    }

    void LearnToLookAndToTalk() {
        See("データのダウンロード");
        NotePicture("the download is offered");
        Tap("ダウンロード");
        See("なぞってまわりを見よう");
        NotePicture("the camera's lesson");
        Drag({800, 580}, {300, 580});
        See("いいながめだね！");
        See("ホイールか指2本で近づこう");
        NotePicture("the zoom's lesson");
        // The button must not be there before the lessons are over; it is pressed further down,
        // after the greeting.
        EXPECT_FALSE(Shows("冒険に出発！"));
        TurnWheel(2);
        Follow("トークを開いてみよう");
        See("ひとことあいさつすれば");
        Type("こんにちは");
        Return();
        See("こんにちは");
        NotePicture("ready to set out");
        Press("冒険に出発！");
        // Two stories follow each other, and each has to be waited for and skipped by itself.
        for (const char* story : {"the guild", "the harbour"}) {
            See("SkipSkit");
            NotePicture(story, 3);
            SkipStory();
        }
        WaitForField();

        // Looks at both sides: the progress is in the servers' record, while race and job are what
        // the client holds about its account.
        EXPECT_EQ(Kept().Tutorial, Types::TutorialProgress::Completed);
        EXPECT_EQ(App::AccountAgent::CurrentCharacterRace(), Types::Race::Small);
        EXPECT_EQ(App::AccountAgent::CurrentMasterJobId(), Swordsman);
        using namespace Tovanel::Sound;
        EXPECT_GT(SoundManager::Get(false)->GetCategoryVolume(SoundCategory::Foley), 0);
    }

    void ArriveInTown() {
        See("今日");
        Press("RewardEffect");
        See("あした");
        Tap("閉じる");
        WaitUntilGone("ようこそ、ルルカへ！");
        NotePicture("the town, for the first time");
        Tap("プレゼント");
        See("ようこそ、港町ルルカへ！");
        GoBackFrom("プレゼント履歴");
    }

    void WinAgainstTheSlimes() {
        Tap("QuestBoardButton");
        CloseTheHelp();
        NotePicture("the board");
        Press(FirstChapter);
        Press("QuestMapNode_201");
        See("物語を見る");
        NotePicture("the first chapter", 2);
        Tap("物語を見る");
        See("SkipSkit");
        NotePicture("the first errand", 3);
        SkipStory();
        // Taken before he sets out, so that the check below sees only what this quest has brought.
        const int64_t before = Kept().CurrentJob().ExperiencePoint;
        SetOutOn(Slimes);
        NotePicture("slimes: the start");
        FightAndWin();
        NotePicture("slimes: cleared", 2);
        EXPECT_EQ(Kept().Clears.Of(Slimes), 1);
        EXPECT_GT(Kept().CurrentJob().ExperiencePoint, before);
    }

    void PickTomatoes() {
        // Goes on from the end of the quest before, where the button leads to the next one;
        // DriveOffTheWolves begins in the same way.
        Press("NextButton");
        SetOutOn(Tomatoes);
        NotePicture("tomatoes: the start");
        FollowTheArrow();
        NotePicture("tomatoes: where the arrow leads");
        // Only points in sight can be touched, so the arrow must have led him to where enough of
        // them stand for the three tomatoes below.
        for (const HarvestViewNode& point : NodesDB().QueryNodes<HarvestViewNode>()) {
            if (IsInSight(point.ID)) TapUnit(point.ID);
        }
        NotePicture("tomatoes: picking", 4);
        PassTheResult();
        EXPECT_GE(AmountOf(Kept().FoodMaterials, &Types::FoodMaterial::MasterFoodMaterialId, Tomato), 3);
    }

    void DriveOffTheWolves() {
        Press("NextButton");
        SetOutOn(Wolves);
        FollowTheArrow();
        NotePicture("wolves: where the arrow leads");
        FightAndWin();
        Press("ReturnButton");
        WaitForArea(Town);
        // PolishTheShieldAndTakeItAlong and the last check need this shield. A failed ASSERT
        // leaves only this step, and the test goes on with the next.
        ASSERT_TRUE(Kept().FindWeapon(GuardsShield));
    }

    // With what he has learned on the way.
    void TryAnotherJob() {
        for (const int32_t job : {Wizard, Guardian}) ASSERT_TRUE(Kept().FindJob(job));
        OpenContent("Job");
        CloseTheHelp();
        // One page on from the swordsman is the guardian, and one page back is the swordsman
        // again. The job changes when the page is left, and he ends with the job he had, which the
        // fights to come count on.
        Tap("NextButton");
        Pass(0.6);
        NotePicture("a new job");
        GoBackFrom("Reel");
        See("ジョブがガーディアンになりました");
        EXPECT_EQ(Kept().JobId, Guardian);
        OpenContent("Job");
        Tap("PreviousButton");
        GoBackFrom("Reel");
        See("ジョブがソードマンになりました");
    }

    void LoseToTheLord() {
        ChallengeTheLord(true);
        Fall();
        NotePicture("the lord: fallen");
        Press("GiveupButton");
        Press("はい");
        See("クエスト失敗…");
        Press("ReturnTownButton");
        WaitForArea(Town);
        // A lost quest must leave no clear. FightAndWin relies on this too when it meets the lord
        // again, as it waits for the first one.
        EXPECT_EQ(Kept().Clears.Of(Lord), 0);
        See("もう一度：草原のぬし・初級");
        NotePicture("the recommendations");
        Press("閉じる");
    }

    void PolishTheShieldAndTakeItAlong() {
        OpenContent("WeaponDeckEdit");
        CloseTheHelp();
        auto& deck = Need(Find<Tovanel::UI::WeaponDeckEditController>());
        PlaceOf("RecommendButton");
        NotePicture("the first deck");
        Tap(ShieldInTheStock(deck));
        Tap("DetailButton");
        Tap("WeaponDescription/BuildupButton");
        NotePicture("the first build-up");
        Tap("WeaponBuildup/BuildupButton");
        See("UniversalRewardEffect");
        WaitUntil(
            [] {
                // One tap need not be enough to end the reveal, so the condition itself taps each
                // time it is asked.
                Tap(glm::vec2(540, 200));
                return !Shows("UniversalRewardEffect");
            },
            "the reveal", 20);
        GoBackFrom("WeaponBuildup");
        GoBackFrom("WeaponDescription");
        PlaceOf("DetailButton");
        // Card 1 is the place right after the main weapon. The shield chosen above goes there, and
        // FindItAllAgain looks for it in the same place.
        Tap(MiddleOf(deck.WeaponDeckView().FindView(*deck.EditDeckModel().Cards()[1])->Object()));
        NotePicture("the shield is in the deck");
        GoBackFrom("EditedDeck");
    }

    void CookAnOmeletteAndPackIt() {
        OpenContent("Cook");
        CloseTheHelp();
        NotePicture("the kitchen");
        Tap("FilterToggle");
        Pass(1);
        Tap("FoodItem", 1);
        See("草原オムレツ");
        for (int i = 0; i < 2; ++i) Tap("PlusButton");
        NotePicture("an omelette");
        Tap("CreateButton");
        See("ができました！");
        GoBackFrom("FoodSuccess");
        GoBackFrom("FoodCreate");
        Tap("DeckTab");
        Pass(1);
        Tap("FoodItem", 1);
        // The same slot matters twice more: he eats from it in the fight with the lord, and it is
        // opened again after the second start.
        Tap("Slot2");
        NotePicture("the omelette is packed");
        GoBackFrom("DeckPage");
    }

    void EatFallAndBeatTheLord() {
        // Counted beforehand, because the fight must use up exactly one omelette and one feather.
        const int64_t omelettes = Omelettes(), feathers = Feathers();
        ChallengeTheLord(false);
        // Waits for the first wound, so that the meal has something to heal.
        HurryUntil([] { return Health().Hp < Health().MaxHp; }, "his blows", 90);
        Tap("ToFoodsButton");
        Pass(1);
        Tap("Food2");
        HurryUntil([&] { return Omelettes() == omelettes - 1; }, "the meal");
        NotePicture("the lord: a meal");
        Tap("ToWeaponsButton");

        Fall();
        Tap("ReviveButton");
        Press("はい");
        // Both must hold: the button is gone from the screen, and the player's state is no longer
        // that of the dead.
        HurryUntil([] { return !Shows("ReviveButton") && State() != PlayerState::Dead; }, "the revival");
        EXPECT_EQ(Feathers(), feathers - 1);
        // As if friends had fought beside him: alone he would need more than one card.
        servers->Stage.SetHp(Foe(), 300);
        FightAndWin();
        Press("ReturnButton");
        WaitForArea(Town);
    }

    void FindItAllAgain() {
        // Copied before the restart, since Kept reads from the servers and afterwards shows only
        // what they have loaded again.
        const int64_t player = Player(), coins = Kept().GuildCoins, omelettes = Omelettes();
        const int64_t level = Kept().CurrentJob().Level;
        Quit();
        RestartServers();
        // The switch is set again for the restarted servers, before the login as in Begin.
        servers->GivesLoginBonuses = true;
        EnterTitle();
        Tap("StartGameButton");
        WaitForField();
        NotePicture("the next start");
        EXPECT_EQ(Player(), player);
        for (const int32_t quest : {Welcome, Slimes, Tomatoes, Wolves, Lord})
            EXPECT_EQ(Kept().Clears.Of(quest), 1);
        EXPECT_EQ(Kept().CurrentJob().Level, level);
        EXPECT_EQ(Omelettes(), omelettes);

        OpenContent("WeaponDeckEdit");
        PlaceOf("RecommendButton");
        const auto& lead = *Need(Find<Tovanel::UI::WeaponDeckEditController>()).EditDeckModel().Cards()[1];
        EXPECT_EQ(lead.MasterWeaponId(), GuardsShield);
        // Level 2 is what the build-up in PolishTheShieldAndTakeItAlong has made of it, so that
        // must have been saved as well.
        EXPECT_EQ(lead.WeaponInfo()->Level(), 2);
        OpenContent("Cook");
        Tap("DeckTab");
        Pass(1);
        Tap("Slot2");
        See("草原オムレツ");
        Back();
        GoBackFrom("DeckPage");
        Tap("CurrencySwitch");
        See(Format("GuildCoin/{0:N0}", coins).c_str());
    }

  private:
    // The member pointer names the id's field, so one method serves foods, materials and tickets.
    // What is not in the bag counts as 0, so using up the last one does not break a comparison.
    template <class Item>
    static int64_t AmountOf(const std::vector<Item>& bag, int64_t Item::* masterId, int64_t id) {
        const Item* const item = FirstWith(bag, masterId, id);
        return item ? item->Amount : 0;
    }
    int64_t Omelettes() const { return AmountOf(Kept().Foods, &Types::Food::MasterFoodId, Omelette); }
    int64_t Feathers() const {
        return AmountOf(Kept().Tickets, &Types::Ticket::MasterTicketId, ReviveFeather);
    }
    // Throws when no creature is around, so it is to be asked only while one is there.
    int64_t Foe() const { return servers->Stage.CreaturesAround(Player()).at(0); }
    static const IHpComponent& Health() { return *Field().Own<BattleStatusHpNode>()->Hp; }

    static glm::vec2 MiddleOf(const SceneObject& object) { return Sight::PlaceOf(object)->Center(); }
    static glm::vec2 ShieldInTheStock(Tovanel::UI::WeaponDeckEditController& deck) {
        const auto& card = *deck.Editor().StockModel().SearchWeapon(GuardsShield);
        return MiddleOf(Need(deck.WeaponStockView().FindView(card)).Object());
    }

    // No finger reaches beyond the screen's edge.
    static bool IsInSight(int64_t unit) {
        const float x = PlaceOf(Unit(unit), 0).x;
        return x > 0 && x < float(Device::ScreenWidth());
    }
    void WalkUpAndTap(int64_t unit) {
        // Walks 1.5 towards the unit at a time. After ten steps without success it throws, so that
        // a unit which cannot be reached does not hold up the test forever.
        for (int steps = 0; !IsInSight(unit); ++steps) {
            if (steps == 10) throw Error("It does not come into sight");
            TapGround(Place() + glm::vec3(Place().x < Unit(unit).WorldPosition().x ? 1.5f : -1.5f, 0, 0));
            Pass(1.5);
        }
        TapUnit(unit);
    }

    // The key is deaf while a window comes or goes.
    void GoBackFrom(const char* window) {
        Pass(0.8);
        Back();
        WaitUntilGone(window);
    }
    // To be called only where the help comes by itself, since See waits for it. The second visit
    // to the jobs in TryAnotherJob goes without.
    void CloseTheHelp() {
        See("WebView");
        NotePicture("help comes by itself", 2);
        GoBackFrom("WebView");
        Pass(0.5);
    }

    // The map leads him there by itself.
    void SetOutOn(int32_t quest) {
        See(Data::Master().QuestTable->Find(quest)->QuestDescriptor.c_str());
        NotePicture("the map");
        Press("出発する");
        See("クエスト開始！");
        See("クリア条件");
        // The banner must have been seen before its end is awaited; otherwise this would be true
        // at once, before it had come.
        HurryUntil([] { return !Shows("クリア条件"); }, "the banner's end");
    }
    void FollowTheArrow() {
        Press("NavigationButton");
        // The walk needs a moment to begin. If asked at once, the commands might not be busy yet,
        // and the wait would end before the first step.
        Pass(1);
        HurryUntil([] { return !Commands().IsBusy(); }, "the end of the walk");
    }

    // He leaves the plain blows to the game, and plays his sword's card whenever it may be ready.
    void FightAndWin() {
        // Taken at the start, because the loop goes on until the quest is cleared, and by then it
        // may no longer be in the record. Without a quest, value() throws.
        const int64_t quest = Kept().Quest.value().MasterQuestId;
        Pass(1);
        Tap("AutoCombatButton");
        // Waits for the first clear, so it suits only quests that he has not won before. A revive
        // button means that he has fallen, and is reported at once instead of after 300 rounds.
        for (int seconds = 0; Kept().Clears.Of(quest) == 0; ++seconds) {
            if (seconds > 300 || Shows("ReviveButton")) throw Error("He does not win\n" + Sight::Tree());
            // A card that is not ready is no failure, hence TryTap.
            if (Field().IsUnitInCombat(Player())) TryTap("MainCardSlot/WeaponCard");
            Pass(1);
        }
        PassTheResult();
    }

    void ChallengeTheLord(bool isFirstTime) {
        Tap("QuestBoardButton");
        Press("Hunter");
        Press(Hunt);
        // Only the first time: a tap on the quest at which he stands would set out.
        if (isFirstTime) Press("QuestMapNode_1001");
        SetOutOn(Lord);
        FollowTheArrow();
        NotePicture("the lord");
        WalkUpAndTap(Foe());
        HurryUntil([] { return Field().IsUnitInCombat(Player()); }, "the fight");
    }
    // A step aside ends his own blows, but not the fight. A tap close to the foe counts as one on it.
    void Fall() {
        // With the foe at 10 and himself at 9, he taps at 7.2, away from it. He tries this up to
        // ten times, until he no longer strikes, and then waits for the foe to bring him down.
        for (int tries = 0; tries < 10 && IsStriking(); ++tries) {
            const float away = Place().x < Unit(Foe()).WorldPosition().x ? -1.8f : 1.8f;
            TapGround(Place() + glm::vec3(away, 0, 0));
            Pass(2);
        }
        See("ReviveButton", 120);
    }
    static bool IsStriking() {
        // Any mode but Manual counts as striking, not only auto combat.
        return NodesDB().TryGetSingletonNode<PlayerAINode>()->AI->AIType != PlayerAIType::Manual;
    }
};

TEST_F(Journey, FromAnEmptyFolderToTheLordOfTheMeadowAndASecondStart) {
    Begin();
    LearnToFight();
    LearnToLookAndToTalk();
    ArriveInTown();
    WinAgainstTheSlimes();
    PickTomatoes();
    DriveOffTheWolves();
    TryAnotherJob();
    LoseToTheLord();
    PolishTheShieldAndTakeItAlong();
    CookAnOmeletteAndPackIt();
    EatFallAndBeatTheLord();
    FindItAllAgain();
    // Compared with an empty list rather than by its size, so that a failure prints the complaints
    // themselves.
    EXPECT_EQ(complaints, std::vector<std::string>());
}

}

}
