/*
 * Carries out one script line on the servers, mostly by changing the stage around a given player.
 * TakeShortCut builds a table from words to actions that all read from the same Line, takes the
 * first word off it and runs the matching action, which then reads its own arguments. Most actions
 * are done when the call returns, but the chatter leaves timers behind that go on using the
 * servers.
 */
#include "tools/script/ShortCuts.h"

#include <iterator>

#include "platform/core/Format.h"
#include "server/Servers.h"
#include "tools/script/Script.h"

namespace Scripts {

using namespace Platform;
using Server::Servers, Server::Stage;

namespace {

Types::GmclPosition Beside(const Stage& stage, int64_t unitId, float right, float behind = 0) {
    Types::GmclPosition place = stage.PositionOf(unitId);
    place.X += right;
    place.Z += behind;
    return place;
}

void Give(Stage& stage, int64_t player, Line& line) {
    const auto category = FromName<Types::ItemCategory>(line.Next<std::string>());
    if (!category) throw ArgumentError("There is no such kind of item", "line");
    // Kept in a variable so that it is read before the last number; inside one call the order of
    // the two reads would be open.
    const auto id = line.Next<int64_t>();
    stage.Give(player, *category, id, line.Next<int64_t>());
}

void MarkCleared(Stage& stage, int64_t player, Line& line) {
    std::istringstream rest(line.Rest());
    // Reads numbers up to the end of the line or the first word that is not one. An empty list
    // stands for everything.
    const std::vector<int64_t> ids{std::istream_iterator<int64_t>(rest), {}};
    if (ids.empty()) {
        stage.MarkAllCleared(player);
    } else {
        stage.MarkCleared(player, ids);
    }
}

void Brawl(Stage& stage, int64_t player, Line& line) {
    const auto area = line.Next<int64_t>(), kind = line.Next<int64_t>();
    const int friends = line.Next<int>(), foes = line.Next<int>();
    // Every friend needs a foe of his own, so the larger count decides: 6 friends and 4 foes bring
    // 6 foes, while 4 friends and 6 foes leave two foes without an opponent.
    for (int i = 0; i < std::max(friends, foes); ++i) {
        // The fighters stand in rows of five, 0.6 apart. For i = 7, behind is 1.2 and the foe
        // stands 2 to the right, in the second row; friends keep to one row on the left.
        const float behind = 0.6f * float(i % 5);
        const int64_t foe = stage.SpawnNear(player, kind, Beside(stage, player, 1 + float(i / 5), behind));
        if (i >= friends) continue;
        stage.Fight(stage.AddPlayer(Format("戦士{0}", i + 1), area, Beside(stage, player, -1, behind)), foe);
    }
}

void Chatter(Servers& servers, Line& line) {
    static const auto always = std::make_shared<char>();
    const int64_t talker = servers.Stage.AddPlayer("おしゃべり", line.Next<int64_t>());
    // The second number is a duration in seconds: 3 per second for 10 seconds makes 30 lines, and
    // the one with i = 4 is due after 1.33 seconds. A rate of 0 gives no lines, so the division
    // below is not reached.
    const int perSecond = line.Next<int>(), lines = perSecond * line.Next<int>();
    for (int i = 0; i < lines; ++i) {
        // Runs after this function has returned, so talker and i are copied; the servers are held
        // by reference and must outlive the timers.
        servers.Timers.After(double(i) / perSecond, always, [&servers, talker, i] {
            servers.Stage.Say(talker, Format("今日は{0}匹めのスライムをたおしたよ！", i + 1));
        });
    }
}

}

void TakeShortCut(Servers& servers, int64_t player, const std::string& text) {
    Line line(text);
    Stage& stage = servers.Stage;
    const auto number = [&] { return line.Next<int64_t>(); };
    // The actions hold references to locals and must not be kept beyond this call. Nothing is read
    // from the line while the table is built.
    const std::map<std::string, std::function<void()>> words{
        {"area", [&] { stage.SendTo(player, number()); }},
        {"quest", [&] { stage.StartQuest(player, number()); }},
        {"win", [&] { stage.WinQuest(player); }},
        {"lose", [&] { stage.LoseQuest(player); }},
        {"creature", [&] { stage.SpawnNear(player, number(), Beside(stage, player, 2)); }},
        {"residents", [&] { stage.BringResidents(); }},
        {"give", [&] { Give(stage, player, line); }},
        {"level", [&] { stage.RaiseToLevel(player, number()); }},
        {"cleared", [&] { MarkCleared(stage, player, line); }},
        {"walkers",
         [&] {
             const int64_t area = number();
             stage.AddWalkers(area, line.Next<int>());
         }},
        {"brawl", [&] { Brawl(stage, player, line); }},
        {"chatter", [&] { Chatter(servers, line); }},
        {"trouble", [&] { servers.Tell(line.Rest()); }},
        {"calm", [&] { servers.Forget(); }},
    };
    // Has to be read before the action runs, or the action would take the word for its first
    // argument.
    const auto word = line.Next<std::string>();
    if (!words.contains(word)) throw Error("There is no \"" + word + '"');
    words.at(word)();
}

}
