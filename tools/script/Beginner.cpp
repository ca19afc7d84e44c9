#include "tools/script/Beginner.h"

#include <cmath>

#include "platform/core/Error.h"
#include "platform/frame/Clock.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Sight.h"
#include "tools/fingers/Fingers.h"

namespace Scripts {

using namespace Fingers;
using namespace Platform;

namespace {

constexpr double Patience = 600, Glance = 0.4;  // seconds

// What lies on top comes first.
constexpr const char* WaysOn[] = {
    "Dialog/決定",     "Dialog/ダウンロード",
    "Dialog/再接続",   "Dialog/タイトルへ",
    "Dialog/OK",       "SkipSkit",
    "RewardEffect",    "CloseButton",
    "閉じる",          "出発する",
    "冒険に出発！",    "ReviveButton",
    "StartGameButton", "DownloadStandby/TouchToStart",
};

// The name of one who has gone lingers in a corner, shrunk to nothing.
std::optional<glm::vec2> MiddleOf(const char* what) {
    for (const SceneObject* seen : Sight::Find(what))
        if (const Rect place = *Sight::PlaceOf(*seen); place.Height > 10) return place.Center();
    return {};
}

bool HasArrived() {
    return ActiveScene()->Name() == "Main" && Shows("TownUI") && !Shows("Loading") && !Shows("Blocker");
}

bool DoWhatIsAsked(const std::string& name) {
    if (TryTap("AgreementCheckBox")) {
        Tap("同意する");
        return true;
    }
    if (std::ranges::any_of(WaysOn, [](const char* way) { return TryTap(way); })) return true;
    if (Shows("DecideButton") && TryTap("InputField")) {
        Type(name.empty() ? "ルカ" : name);
        Return();
        Wait(1);
        return TryTap("DecideButton");
    }
    if (Shows("なぞってまわりを見よう")) {
        Drag({800, 580}, {300, 580});
        return true;
    }
    if (Shows("ホイールか指2本で近づこう")) {
        TurnWheel(2);
        return true;
    }
    if (const auto pointedAt = MiddleOf("FrameRect")) {
        Tap(*pointedAt);
        return true;
    }
    // The store's question outlasts the servers that would have sold.
    if (ActiveScene()->Name() == "Main" && (TryTap("Blocker/Close") || TryTap("Dialog/DialogQuietButton")))
        return true;
    // After a restart the map has no hand, only its one open quest.
    return TryTap("TextBalloon") || TryTap("QuestMapNode_102");
}

// Without a hint he attacks what he sees. Else he lets the quest lead him, or searches to and fro, ever
// farther.
void TryOnHisOwn(int& stepsInVain) {
    // Where the choices after a quest are about to appear, a tap would choose.
    if (!Shows("BattleUI") || Shows("QuestClear")) return;
    if (const auto name = MiddleOf("UnitName/スライム")) {
        stepsInVain = 0;
        return Tap(*name - glm::vec2(0, 130));
    }
    if (TryTap("NavigationButton")) return;
    const bool goesRight = int(std::sqrt(stepsInVain++ / 3)) % 2 == 0;
    Tap(glm::vec2(goesRight ? 900 : 60, 780));
}

}

void FollowTheGuideToTheTown(const std::string& name) {
    const double latest = Clock::RealTime() + Patience;
    for (int idle = 0, stepsInVain = 0; !HasArrived(); Wait(Glance)) {
        if (Clock::RealTime() > latest) throw Error("The beginner is lost. On the screen:\n" + Sight::Tree());
        idle = DoWhatIsAsked(name) ? 0 : idle + 1;
        if (idle % 4 == 3) TryOnHisOwn(stepsInVain);
    }
}

}
