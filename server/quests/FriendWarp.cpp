#include "network/tcp/FieldFamilies.h"
#include "network/tcp/QuestsFamilies.h"
#include "server/Subjects.h"
#include "server/battle/Death.h"
#include "server/field/Realm.h"
#include "server/field/Teleport.h"
#include "server/quests/Quests.h"

// To where another character is, and into its quest. What happens follows from the two quests, whatever
// pattern the game names; progress is each character's own.
namespace Server {

namespace {

using Code = TeleportByFriendWarpResultCode;

Code Translate(QuestAcceptanceResultCode code) {
    switch (code) {
        using enum QuestAcceptanceResultCode;
        case Success:
            return Code::Success;
        case LackReleaseCondition:
        case LackGroupReleaseCondition:
            return Code::NotReleaseQuest;
        case LackAcceptingCondition:
            return Code::InvalidQuestCondition;
        case LackAcceptanceResource:
            return Code::NotEnoughQuestCost;
        default:
            return Code::QuestAcceptFailure;
    }
}

Code JoinQuest(Hero& hero, const Hero& target, const std::optional<QuestAcceptanceResource>& offered,
               std::optional<QuestAcceptanceResourceResult>& left) {
    const Run& theirs = *target.Quest;
    const QuestRow& quest = Platform::Need(RowOf(Rows().QuestTable, theirs.Record.MasterQuestId));
    if (theirs.IsDecided) return Code::Failure;
    if (theirs.Row->CannotFriendWarpFlag || quest.CannotFriendWarpFlag) return Code::WarpProhibitionQuest;
    if (!IsReleased(hero.Character, quest)) return Code::NotReleaseQuest;
    // Who is on it plays what he has drawn to its end, also when another week has begun.
    const bool isOnIt = hero.Quest && hero.Quest->Record.MasterQuestId == quest.ID && hero.Quest->IsInPlay();
    if (!isOnIt && quest.RandomQuestFlag && !hero.Change([&] { DrawLot(hero.Character, quest); }))
        return Code::Failure;
    if ((isOnIt ? hero.Quest->Row : PlayedRow(hero.Character, quest)) != theirs.Row)
        return Code::LottedDifferentQuest;

    // Who is in the same copy only comes closer.
    if (isOnIt && hero.Quest->Areas == theirs.Areas) return Code::Success;
    if (isOnIt) {
        // It is paid for, and goes on where it was.
        hero.Tell(hero.Game.Quest->OnQuestEndNotification, quest.ID);
        hero.Quest->Record.State = QuestState::Startup;
        hero.Quest->Next.Stop();
    } else if (const Code code = Translate(Accept(hero, quest.ID, offered, left)); code != Code::Success) {
        return code;
    }
    Accompany(hero, target);
    hero.Quest->SkipsFirstSkit = true;
    return Code::Success;
}

Code Warp(Hero& hero, int64_t targetId, std::optional<int64_t> questId,
          const std::optional<QuestAcceptanceResource>& offered,
          std::optional<QuestAcceptanceResourceResult>& left) {
    Collect(hero);
    Realm& realm = hero.Servers.Realm;
    const Hero* target = realm.Find(targetId);
    if (!target) return Code::TargetLogout;
    if (target == &hero || !hero.Area || !hero.IsAlive() || target->NextTeleport) return Code::Failure;
    if (hero.Foe) return Code::IsBattling;
    if (hero.HarvestPointId) return Code::IsCollecting;
    // The game has a code for these, of which it tells its player nothing.
    if (hero.IsDeparting() || target->IsDeparting()) return Code::Failure;
    // Its reward is still to come.
    if (hero.Quest && hero.Quest->IsDecided && hero.Quest->Record.State < QuestState::Success)
        return Code::Failure;
    // A story or a chest on the map has no place of its own.
    const Run* const theirs = target->Quest && target->Quest->Areas ? target->Quest.get() : nullptr;
    if (questId != (theirs ? std::optional(theirs->Record.MasterQuestId) : std::nullopt))
        return Code::DifferentQuest;

    const Destination destination{target->Whereabouts, target->Position()};
    const Area& area = *destination.Area;
    if (!realm.HasRoom(hero, area.Row().FieldId, area.Channel)) return Code::ChannelFully;
    if (theirs) {
        if (const Code code = JoinQuest(hero, *target, offered, left); code != Code::Success) return code;
    } else if (!area.IsShared()) {
        // He is about to leave the quest that he has won there.
        return Code::Failure;
    } else if (MayEnter(hero.Character, area.Plan.Id)) {
        Drop(hero);
    } else {
        return Code::NotReleaseWarpArea;
    }
    AfterAnswer([&hero, destination] { Teleport(hero, destination); });
    return Code::Success;
}

}

void AnswerFriendWarp(Servers& servers) {
    servers.Game.Teleport->SendTeleportByFriendWarpRequest.Serve(
        [](Hero& hero, int64_t targetId, TeleportByFriendWarpPattern, std::optional<int64_t> questId,
           const std::optional<QuestAcceptanceResource>& offered, Code& result,
           std::optional<AcceptingQuest>& record, std::optional<QuestAcceptanceResourceResult>& left) {
            result = Warp(hero, targetId, questId, offered, left);
            if (result == Code::Success && hero.Quest && hero.Quest->Record.State == QuestState::Startup)
                record = hero.Quest->Record;
        });
}

}
