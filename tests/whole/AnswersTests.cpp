#include <set>

#include "app/session/AccountAgent.h"
#include "platform/ui/Sight.h"
#include "tests/TestGame.h"
#include "tools/fingers/OpenContent.h"

// What the servers refuse or tell late is no "none", no 0 and no "no": a walk to some screens is walked again
// for each thing that is asked on it, with only that answer missing, and in the end the screen says nothing
// that it doesn't say otherwise.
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
    {"Friends", "", {"フレンド"}},
    {"Party", "", {"トーク", "PartyChannel"}},
};

class Answers : public TestGame, public testing::WithParamInterface<Walk> {
  protected:
    using Lines = std::set<std::string>;

    Answers() {
        Fingers::SetStep([this] { Step(0.1); });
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
        Pass(3);
        servers->Troubles.OnAsked = [this](std::string_view place) { _asked.emplace(place); };
        if (!trouble.empty()) servers->Tell(trouble);
        const auto look = [&] {
            if (!onTheWay) return;
            Pass(4);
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
        Pass(18);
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

    std::set<std::string> _asked;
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
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Walk, Answers, testing::ValuesIn(Walks),
                         [](const auto& info) { return std::string(info.param.Name); });

}
