#include <set>

#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "platform/ui/Sight.h"
#include "tests/TestGame.h"
#include "tools/fingers/OpenContent.h"
#include "ui/framework/overlays/TouchBlocker.h"

// What the servers refuse or tell late is no "none", no 0 and no "no": a walk to some screens is walked again
// for each thing that is asked on it, with only that answer missing, and in the end the screen says nothing
// that it doesn't say otherwise. Nor does it ever take no touches without a sign that it waits.
namespace {

using namespace Platform;

struct Walk {
    const char* Name;
    // A card of the menu, or what is tapped in the town.
    const char* Card;
    std::vector<const char*> Taps;
};

const Walk Walks[] = {
    {"Gacha", "Gacha", {"竜の宝箱ガチャ"}},
    {"Shop", "Shop", {"よろず屋メイファ", "ShopContentListItem"}},
    {"Cook", "Cook", {}},
    {"Collection", "CollectionBonus", {}},
    {"Profile", "CharacterProfile", {"RankingButton", "RankingButton/ミナ"}},
    {"Things", "SubMenu", {"その他のアイテム"}},
    {"Quest", "", {"QuestBoardButton", "QuestBanner_2", "QuestMapNode_203", "DetailsButton"}},
    {"Balance", "SubMenu", {"RozizIvuvoButton"}},
    {"Friends", "", {"フレンド"}},
    {"Party", "", {"トーク", "PartyChannel"}},
};

class Answers : public TestGame, public testing::WithParamInterface<Walk> {
  protected:
    using Lines = std::set<std::string>;

    Answers() {
        Fingers::SetStep([this] {
            constexpr double step = 0.1;
            Step(step);
            using namespace Tovanel::UI;
            const bool isDead = TouchBlocker::IsBlocking() && !ProcessingScreen::Get()->IsShowing();
            _deadSeconds = isDead ? _deadSeconds + step : 0;
            _longestDead = std::max(_longestDead, _deadSeconds);
        });
    }

    // Each text and each grey button, without its place.
    static Lines Seen() {
        Lines seen;
        const std::string tree = Sight::Tree();
        for (size_t at = 0; at < tree.size();) {
            const size_t end = tree.find('\n', at);
            std::string line = tree.substr(at, end - at);
            at = end + 1;
            line.erase(0, line.find_first_not_of(' '));
            const size_t quote = line.rfind('"'), off = line.find("  off");
            const std::string grey = off == line.npos ? "" : " (off)";
            if (quote != line.npos) {
                seen.insert(line.substr(0, quote + 1) + grey);
            } else if (off != line.npos) {
                seen.insert(line.substr(0, line.find("  ")) + grey);
            }
        }
        return seen;
    }

    Lines Play(const std::string& trouble, Lines* onTheWay = nullptr) {
        RestartGame();
        Enter();
        Fingers::Wait(3);
        _longestDead = 0;
        servers->Troubles.OnAsked = [this](std::string_view place) { _asked.emplace(place); };
        if (!trouble.empty()) servers->Tell(trouble);
        const auto look = [&] {
            if (!onTheWay) return;
            Fingers::Wait(4);
            onTheWay->merge(Seen());
        };
        try {
            if (*GetParam().Card) OpenContent(GetParam().Card);
            look();
            for (const char* what : GetParam().Taps) {
                Fingers::Tap(what);
                look();
            }
        } catch (const Error&) {
            // What has not come can't be tapped.
            if (trouble.empty()) throw;
        }
        Fingers::Wait(18);
        const Lines seen = Seen();
        servers->Troubles.OnAsked = {};
        servers->Forget();
        return seen;
    }

    // Dashes and the word that something could not be loaded are true; where one stands, grey buttons are
    // explained.
    static std::string WhatIsNew(const Lines& seen, const Lines& known) {
        std::string texts, buttons;
        bool isTold = false;
        for (const std::string& line : seen) {
            if (known.contains(line)) continue;
            if (line.ends_with("\"―\"") || line.find("読み込めませんでした") != line.npos) {
                isTold = true;
            } else {
                (line.ends_with(" (off)") ? buttons : texts) += "  " + line + '\n';
            }
        }
        return isTold ? texts : texts + buttons;
    }

    // In seconds. Some screens take as long to come in.
    static constexpr double LongestDead = 3;

    std::set<std::string> _asked;
    double _deadSeconds = 0, _longestDead = 0;
};

TEST_P(Answers, ThatAreMissingAreNotTakenForNone) {
    servers->Stage.BringResidents();
    Enter();
    servers->Stage.MarkAllCleared(App::AccountAgent::CurrentCharacterId());
    Lines known;
    known.merge(Play("", &known));
    std::set<std::string> asked = std::exchange(_asked, {});
    // It has no code to refuse with.
    asked.erase("System.GetServerTime");
    known.merge(Play("", &known));
    for (const std::string& place : asked) {
        for (const char* trouble : {" error 1", " late 12"}) {
            const std::string told = WhatIsNew(Play(place + trouble), known);
            if (!told.empty()) ADD_FAILURE() << place << trouble << " makes the screen say\n" << told;
            EXPECT_LT(_longestDead, LongestDead) << place << trouble << " leaves the screen dead";
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Walk, Answers, testing::ValuesIn(Walks),
                         [](const auto& info) { return std::string(info.param.Name); });

}
