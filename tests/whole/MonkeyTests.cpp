/*
 * Plays the game at random for a span of minutes and fails on logged errors, dead ends and states
 * that differ from the servers'. Play prepares a newcomer or a furnished player, then goes through
 * rounds: perhaps a quest, a new login if the line is bad, a romp of random deeds, the search for
 * a way out and a comparison. Choices are drawn from one seeded Monkey, so a draw added, dropped
 * or moved changes what a seed plays. Health decides which troubles come and how strictly the log
 * is judged, so it has to be set before Listen.
 */
#include <iostream>
#include <set>

#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "app/session/SceneDirector.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/system/Device.h"
#include "platform/ui/Sight.h"
#include "platform/ui/touch/Pointers.h"
#include "server/quests/Board.h"
#include "tests/TestGame.h"
#include "tests/whole/BadLine.h"
#include "tests/whole/Ledger.h"
#include "tests/whole/Monkey.h"
#include "ui/framework/overlays/TouchBlocker.h"

namespace {

using namespace Platform;
using Types::ItemCategory, Types::TutorialProgress;

// Late servers are sound, on a bad line: answers and news overtake each other.
enum class Health { Sound, Troubled, Late };

// MakeTrouble puts one of these before one of Troubles, as in "Quest late 4", and tells the
// servers the whole.
constexpr const char* TroubledPlaces[] = {
    "game",   "chat",      "http",      "all",        "Quest",         "Mission", "Follow", "Group",
    "Battle", "Skill",     "Food",      "Gacha",      "PartyGroup",    "Item",    "Shop",   "Teleport",
    "Move",   "Character", "Word",      "/character", "CharacterDeck", "/chat",   "/gacha", "/mission",
    "/quest", "/shop",     "/purchase", "/group",     "/party_group",
};
// Refusing stands here twice, so it is drawn two times in seven and each of the others once.
constexpr const char* Troubles[] = {"late 1", "late 4", "late 25", "refuse", "refuse", "silent", "hang-up"};

// Logged as errors, though all is well: the player has asked for what he can't have, or the fight was
// quicker.
constexpr const char* Refusals[] = {"Not supported type<",
                                    "Failed to request DrawWeaponCard",
                                    "Use Weapon Skill Request Failed",
                                    "Request use weapon skill failed",
                                    "Failed to change favoriteDeckName",
                                    "SwitchChannelRequest failed(BadRequest)",
                                    "[StopMove] BeginMoveUnitRequest Failed : NotMoveState",
                                    "Target is dead"};

// One fixture plays one game. The monkey, the complaints and what has been learned last through
// the restarts within it.
class MonkeyTest : public TestGame {
  protected:
    // The sink writes to this fixture's members, so it has to go before they do.
    ~MonkeyTest() override { Log::RemoveSink(_sink); }

    // Rounds last two minutes, the last one perhaps less: 5 minutes make 120, 120 and 60 seconds
    // of romping. One seed in four starts as a newcomer, but not on a bad line, since BadLine is
    // given the character of a player who has entered.
    void Play(uint32_t seed, double minutes, Health health) {
        _monkey.emplace(seed);
        _health = health;
        if (seed % NewcomersAmong == 0 && health != Health::Late) {
            BeginAnew();
        } else {
            Enter();
            Furnish();
            Listen();
            if (health == Health::Late) _line.emplace(*servers, *_monkey, Player());
        }
        for (double left = minutes; left > 0; left -= MinutesOfARound) {
            if (_monkey->OneIn(2)) SendOnAQuest();
            if (_line) LogInOnABadLine();
            Romp(60 * std::min(left, MinutesOfARound));
            servers->Forget();
            if (_line) _line->End();
            // FAIL returns from Play, so a dead end ends the rounds. A difference found below is
            // only noted, and the next round goes on.
            if (!FindsTheWayOut()) {
                FAIL() << "A dead end, after\n" << _monkey->LastDeeds() << Sight::Tree();
            }
            // Troubles may have cost the game an answer.
            if (health != Health::Troubled && (SceneName() == "Main" || SceneName() == "Tutorial"))
                EXPECT_EQ(FindDifference(), "") << "after\n" << _monkey->LastDeeds();
        }
    }

    // Empty until Play, which is told the seed.
    std::optional<Monkey> _monkey;

  private:
    static constexpr double MinutesOfARound = 2;
    static constexpr uint32_t NewcomersAmong = 4;
    static constexpr int32_t FirstQuestAfterTheTutorial = 201;

    static int64_t Player() { return App::AccountAgent::CurrentCharacterId(); }

    // From the first start, with nothing downloaded and no terms agreed to.
    void BeginAnew() {
        ForgetDownloads();
        servers->SkipsTutorial = false;
        servers->GivesLoginBonuses = true;
        servers->Stage.BringResidents();
        // Learned() never falls, so it has to start from the bottom here. With the default,
        // Completed, the search would not follow the lessons at all.
        _learned = TutorialProgress::Unstarted;
        // Before StartGame, so that what the first start logs is judged too.
        Listen();
        StartGame();
    }

    // A beginner's empty bags would leave most buttons grey.
    void Furnish() {
        Server::Stage& stage = servers->Stage;
        stage.BringResidents();
        if (_monkey->OneIn(4)) return;
        const auto& master = Data::Master();
        // Each row has one chance in two, drawn row by row, so the order of the tables below is
        // part of what a seed means.
        const auto giveSome = [&](ItemCategory category, const auto& table, int amount) {
            for (const auto& row : table->items) {
                if (_monkey->OneIn(2)) stage.Give(Player(), category, row.ID, amount);
            }
        };
        giveSome(ItemCategory::Job, master.JobTable, 1);
        giveSome(ItemCategory::Weapon, master.WeaponTable, 1);
        giveSome(ItemCategory::Armor, master.ExcelArmorTable, 1);
        giveSome(ItemCategory::Food, master.ExcelFoodTable, 5);
        giveSome(ItemCategory::FoodMaterial, master.ExcelFoodMaterialTable, 20);
        giveSome(ItemCategory::FoodRecipe, master.ExcelFoodRecipeTable, 1);
        giveSome(ItemCategory::ExperienceMaterial, master.ExperienceMaterialTable, 20);
        giveSome(ItemCategory::Ticket, master.TicketTable, 3);
        stage.Give(Player(), ItemCategory::GuildCoin, 0, 50'000);
        stage.Give(Player(), ItemCategory::RozizIvuvo, 0, 5'000);
        // Two in three of the furnished have cleared all. As three in four are furnished, that
        // makes about half of those who come here, and only they are sent on quests.
        _hasClearedAll = !_monkey->OneIn(3);
        if (_hasClearedAll) stage.MarkAllCleared(Player());
        servers->GivesLoginBonuses = true;
        // The gifts were made on the servers' side, so the game starts anew and enters again to
        // load them.
        RestartGame();
        Enter();
    }

    // With answers under way that belong to this session.
    void BeThrownOut() {
        // Needs _line, so it is called only from LogInOnABadLine. The line turns bad before the
        // ten deeds, not after them.
        _line->Begin();
        for (int i = 0; i < 10 && !Loop::IsQuitting(); ++i) {
            _monkey->DoSomething();
            Pass(0.2);
        }
        StartAgainIfQuit();
        // He is thrown out only from Main. Elsewhere, as after a new start, tapping the title
        // already makes the new login.
        if (SceneName() != "Main") return TapTheTitle();
        _monkey->Note("is thrown out of the game");
        App::SceneDirector::MoveToErrorScene(App::SceneDirector::GeneralErrorDialogId);
        // Or the game ends, because its last question has just been answered so.
        HurryUntil([] { return Loop::IsQuitting() || Fingers::TryTap("再接続"); }, "the way back");
        if (Loop::IsQuitting()) {
            StartAgain();
            return TapTheTitle();
        }
        // Without this wait the caller's WaitForField could still meet the old field and be
        // content with it.
        HurryUntil([] { return SceneName() != "Main"; }, "the way out");
    }

    // While the game loads all that the player has, more comes.
    void LogInOnABadLine() {
        if (SceneName() == "Main" && _monkey->OneIn(2)) {
            BeThrownOut();
        } else {
            StartAgain();
            TapTheTitle();
            // Only now, so that the start up to the title is spared and the login isn't. The line
            // stays bad through the romp, until Play ends it.
            _line->Begin();
        }
        WaitForField(100);
        CompareWithServers(*servers);
    }

    // By itself it would seldom find its way through the board.
    void SendOnAQuest() {
        if (!_hasClearedAll || SceneName() != "Main" || !Fingers::Shows("TownUI")) return;
        const auto& quest = _monkey->AnyOf(Data::Master().QuestTable->items);
        // An unfit quest isn't replaced by another draw: the round then goes on without one.
        if (quest.ID < FirstQuestAfterTheTutorial || quest.QuestKind != Types::QuestKind::Quest ||
            quest.QuestGroupId == 0 ||
            !Server::TermsOfGroup(servers->Menus, quest.QuestGroupId).IsInSchedule())
            return;
        _monkey->Note(Format("is sent on quest {0}", quest.ID));
        servers->Stage.StartQuest(Player(), quest.ID);
        Pass(1);
    }

    // Troubles are logged as errors; nothing excuses an exception.
    void Listen() {
        // Unless the servers are sound, errors pass and only exceptions count. What begins like
        // one of Refusals passes at any level.
        const Log::Level worst = _health == Health::Sound ? Log::Level::Error : Log::Level::Exception;
        _sink = Log::AddSink([this, worst](Log::Level level, std::string_view text, std::string_view calls) {
            const auto isMeant = [text](const char* refusal) { return text.starts_with(refusal); };
            if (level < worst || std::ranges::any_of(Refusals, isMeant)) return;
            // A first start that the servers refuse is tried again.
            if (_health == Health::Troubled &&
                (isMeant("Setting up the content") || isMeant("Loading for the tutorial")))
                return;
            // Each text is reported once in a test, with the deeds before its first appearance,
            // even if it comes again after a restart.
            if (_complaints.emplace(text).second)
                ADD_FAILURE() << "Logged: " << text << '\n' << calls << "\nafter\n" << _monkey->LastDeeds();
        });
    }

    void Romp(double seconds) {
        // Counts by the clock and not by deeds, since deeds take time of their own. The restarts
        // below come after the subtraction and before the next reading, so their time isn't
        // charged to the romp.
        for (double left = seconds; left > 0;) {
            const double before = Clock::RealTime();
            if (_health == Health::Troubled) MakeTrouble();
            if (_line && _monkey->OneIn(10)) _line->BringNews();
            const bool listens = SceneName() == "Tutorial" && _monkey->OneIn(2);
            if (listens) {
                _monkey->FollowTheLesson();
            } else {
                _monkey->DoSomething();
            }
            // One wait in twenty lasts 5 seconds, the others 0 to 0.7, short enough to tap into
            // what is still moving.
            Pass(_monkey->OneIn(20) ? 5 : 0.1 * _monkey->Below(8));
            left -= Clock::RealTime() - before;
            if (SceneName() == "Tutorial" && _monkey->OneIn(150)) StartAgain();
            StartAgainIfQuit();
        }
    }

    void MakeTrouble() {
        // Forget is drawn once in 12 deeds and a new trouble once in 20, each for itself. If both
        // fall into one call, Forget comes first and the new trouble stays.
        if (_monkey->OneIn(12)) servers->Forget();
        if (!_monkey->OneIn(20)) return;
        const std::string place = _monkey->AnyOf(TroubledPlaces);
        // Place and trouble are drawn in statements of their own. Within one sum the compiler
        // could choose which draw comes first, and a seed would not mean the same everywhere.
        const std::string trouble = place + " " + _monkey->AnyOf(Troubles);
        _monkey->Note("the servers: " + trouble);
        servers->Tell(trouble);
    }

    void StartAgainIfQuit() {
        if (Loop::IsQuitting()) StartAgain();
    }

    void StartAgain() {
        _monkey->Note("starts the game again");
        RestartGame();
        // After the restart but before the start, so that the sink hears what the start itself
        // logs.
        Listen();
        StartGame();
    }

    static bool IsFree() {
        // What covers the screen is asked first, since buttons may show beneath it. At the title
        // the start button is enough; in Main the menu button has to show and the field has to lie
        // open at one of two points.
        if (Tovanel::UI::TouchBlocker::IsBlocking()) return false;
        const auto* const busy = Tovanel::UI::ProcessingScreen::Get();
        if (busy && busy->IsShowing()) return false;
        if (SceneName() == "Title") {
            return std::ranges::any_of(Fingers::Touchables(), [](const Fingers::Touchable& thing) {
                return thing.Path.ends_with("StartGameButton");
            });
        }
        // On a screen of 1000 by 2000 the points are (100, 720) and (100, 1240).
        const glm::vec2 screen(Device::ScreenWidth(), Device::ScreenHeight());
        // The information panel may be drawn out over the upper of these.
        const auto isField = [screen](float down) { return Hits(screen * glm::vec2(0.1f, down)).empty(); };
        return SceneName() == "Main" && (isField(0.36f) || isField(0.62f)) && Fingers::Shows("MenuButton");
    }

    // A character who fights or gathers by himself may earn something during the comparison. He may do so at
    // regular intervals: with equal waits each comparison could meet the next gain.
    std::string FindDifference() {
        // Compares at once, after 1 second and after 3, and stops at the first agreement. Only a
        // difference met all three times is reported.
        std::string difference = CompareWithServers(*servers);
        for (const double wait : {1, 2}) {
            if (difference.empty()) break;
            Pass(wait);
            difference = CompareWithServers(*servers);
        }
        return difference;
    }

    // What the player has reached in the tutorial, also while the game, started again, doesn't know it yet.
    TutorialProgress Learned() {
        return _learned = std::max(_learned, App::AccountAgent::Get().CurrentTutorialProgress());
    }

    // The way out of the tutorial is through it: each search must bring a new player a step further.
    bool FindsTheWayOut() {
        const TutorialProgress before = Learned();
        // Looks before it acts, so a player who is free already does nothing. A thousand tries
        // with waits of 0.8 seconds give up after some 800 seconds. Who finishes the last lesson
        // during the search must then be free as well.
        for (int tries = 0; tries < 1000; ++tries) {
            const bool isLearning = Learned() < TutorialProgress::Completed;
            if (isLearning ? Learned() > before : IsFree()) return true;
            if (isLearning) {
                _monkey->FollowTheLesson();
            } else {
                _monkey->LookForTheWayOut();
            }
            Pass(0.8);
            StartAgainIfQuit();
        }
        return false;
    }

    Health _health{};
    // Filled only for Health::Late; Play and Romp ask whether it is there.
    std::optional<BadLine> _line;
    // A player who comes by Enter counts as taught from the beginning.
    TutorialProgress _learned = TutorialProgress::Completed;
    bool _hasClearedAll = false;
    int64_t _sink = 0;
    std::set<std::string, std::less<>> _complaints;
};

class ShortMonkey : public MonkeyTest, public testing::WithParamInterface<uint32_t> {};

TEST_P(ShortMonkey, FindsNothing) { Play(GetParam(), 1, Health::Sound); }
TEST_P(ShortMonkey, FindsNothingWithTroubledServers) { Play(GetParam() + 2, 1, Health::Troubled); }
TEST_P(ShortMonkey, FindsNothingOnABadLine) { Play(GetParam() + 4, 1, Health::Late); }
// With the offsets above, the sound runs get seeds 1, 2 and 4, the troubled ones 3, 4 and 6, the
// late ones 5, 6 and 8. Seed 4 brings a newcomer to the first two kinds; 8 would too, but for the
// bad line.
INSTANTIATE_TEST_SUITE_P(Seeds, ShortMonkey, testing::Values(1, 2, 4));

// What tools/monkey runs.
TEST_F(MonkeyTest, DISABLED_PlaysLong) {
    // All three variables have to be set. The health is given as a number: 0 is Sound, 1 Troubled,
    // 2 Late.
    const auto setting = [](const char* name) { return std::stoi(&Need(std::getenv(name))); };
    Play(uint32_t(setting("DRAVIK_SEED")), setting("DRAVIK_MINUTES"), Health(setting("DRAVIK_HEALTH")));
    // Printed after a dead end too, since FAIL leaves only Play.
    for (const auto& [path, times] : _monkey->Touched()) std::cout << "touched " << path << '\n';
}

}
