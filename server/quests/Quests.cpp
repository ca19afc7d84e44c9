/*
 * Takes a character through a quest, from acceptance and payment to the result and the way back.
 * Accept checks and pays, Start sends him to the area or opens a story or chest at once, and
 * StartOnLoading, PlayOnArrival and the game's own requests move the state on to Play. There
 * Proceed takes in new progress and Judge decides, after which Succeed or Fail leads to a waiting
 * state that allows another go or the end. The running quest is hero.Quest, while
 * hero.Character.Quest is the saved record from which Resume restores it. One timer, Next, serves
 * departure, time limit and closing delay in turn, so each step stops or replaces the one before.
 */
#include "server/quests/Quests.h"

#include <algorithm>

#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/QuestsFamilies.h"
#include "server/Subjects.h"
#include "server/battle/Casts.h"
#include "server/battle/Death.h"
#include "server/battle/Skirmishes.h"
#include "server/belongings/Grants.h"
#include "server/belongings/Status.h"
#include "server/field/Harvest.h"
#include "server/field/Realm.h"
#include "server/field/Teleport.h"
#include "server/quests/Missions.h"

namespace Server {

using Platform::Need;

namespace {

constexpr double LastBlowShows = 2;  // seconds
// The figure on the map draws its weapon, and the map fades, before the loading screen may cover them.
constexpr double DepartureShows = 1.8;

// Quests of these kinds are done without travelling: Hold gives them no areas, Take saves no
// record to resume, and Start doesn't teleport.
bool IsAtBoard(const QuestRow& row) {
    return row.QuestKind == QuestKind::Skit || row.QuestKind == QuestKind::Reward ||
           row.QuestKind == QuestKind::Box;
}

// The states in which a quest stays held after its result: the first follows a success, the second
// a failure. In them the player may begin again or leave.
bool IsWaiting(const Run& run) {
    return run.Record.State == QuestState::ReAcceptWaiting || run.Record.State == QuestState::EndWaiting;
}

Goal GoalOf(int64_t eventId) { return Goal(Rows().ExcelQuestEventTable->FindOrDefault(int32_t(eventId))); }

AcceptingQuest NewRecord(Hero& hero, const QuestRow& quest, const QuestRow& played) {
    // Here quest is the one that was asked for, and played the one drawn in its place, or the
    // same. Limits, goals and prices come from the played one. Times are in milliseconds, so a
    // limit of 180 seconds puts the end 180000 after the start.
    AcceptingQuest record{.Id = hero.Servers.Realm.NewId(),
                          .MasterQuestId = quest.ID,
                          .StartAt = Now(),
                          .EndAt = Now() + 1000 * int64_t(played.TimeLimitSecond)};
    // A negative count leaves the limit unset, and Continue then sets no bound.
    if (played.QuestContinueCount >= 0) record.ContinueCountLimit = played.QuestContinueCount;
    if (const auto price = ContinuePriceOf(hero.Character, played))
        record.ContinueResources.push_back(
            {played.QuestContinueResourcesKind, Distributable(*price).MasterId, price->Amount});
    // Goals for success and for failure share one list. Its order stays the same for the whole
    // run, and Proceed relies on that when it compares by position.
    for (const auto& events : {played.SuccessQuestEventIds, played.FailureQuestEventIds}) {
        for (const int32_t id : events) record.QuestEventProgresses.push_back({id, 0});
    }
    // The rows are compared by address, so both have to be the table's own and not copies.
    if (&played != &quest) record.LottedMasterQuestId = played.ID;
    return record;
}

void Hold(Hero& hero, const AcceptingQuest& record, const QuestRow& played) {
    hero.Quest =
        std::make_unique<Run>(record, &played, IsAtBoard(played) ? nullptr : std::make_shared<QuestAreas>());
    // A saved record may say Play, as it is copied from a running quest. It has to start over from
    // Startup, since the area must be loaded again.
    hero.Quest->Record.State = QuestState::Startup;
}

// Tells the end of the quest that is held, and leaves what is saved to the caller.
void Close(Hero& hero) {
    if (!hero.Quest) return;
    // The id is kept, because the run is gone before the game is told.
    const int64_t questId = hero.Quest->Record.MasterQuestId;
    hero.Quest = nullptr;
    if (std::exchange(hero.IsInvincible, false))
        hero.Tell(hero.Game.Character->OnSystemInvincibleEndNotification);
    hero.Tell(hero.Game.Quest->OnQuestEndNotification, questId);
}

// What can't be saved here is only resumed once more.
void NoLongerResume(Hero& hero) {
    if (hero.Character.Quest) (void)hero.Change([&] { hero.Character.Quest.reset(); });
}

bool Take(Hero& hero, const QuestRow& quest, const QuestRow& played, const std::function<void()>& pay) {
    const AcceptingQuest record = NewRecord(hero, quest, played);
    // The price and the record are saved in one change, so that nobody pays for a quest that he
    // doesn't have.
    const bool isSaved = hero.Change([&] {
        pay();
        hero.Character.Quest = IsAtBoard(played) ? std::nullopt : std::optional(record);
        // The start time also serves as the mark of a company. Accompany replaces it with the
        // other's, and Resume looks for those who share it.
        hero.Character.QuestCompany = record.StartAt;
        hero.Character.HasFallen = false;
    });
    if (!isSaved) return false;
    // The former quest is closed after the new one is saved; where saving fails it goes on
    // untouched.
    Close(hero);
    Hold(hero, record, played);
    return true;
}

// Changes the running record and tells the game, but saves nothing.
void SetState(Hero& hero, QuestState state) {
    AcceptingQuest& record = hero.Quest->Record;
    record.State = state;
    hero.Tell(hero.Game.Quest->OnQuestStateUpdateNotification, record.MasterQuestId, state);
}

void Shield(Hero& hero) {
    if (!std::exchange(hero.IsInvincible, true))
        hero.Tell(hero.Game.Character->OnSystemInvincibleStartNotification);
}

// From here on the outcome is settled. It stops the timer, so those who want a delay afterwards
// must start theirs after this call.
void Decide(Hero& hero) {
    hero.Quest->IsDecided = true;
    hero.Quest->Next.Stop();
    EndHarvest(hero);
}

void EndFighting(Hero& hero) {
    CancelChargesAround(hero);
    LeaveSkirmish(hero);
    if (!hero.IsAlive()) Revive(hero);
}

// The game says so only after the result: who quits before that would have to win the quest again.
TutorialProgress ProgressAfter(int64_t questId) {
    const Data::TutorialParameterTable& tutorial = *Rows().TutorialParameterTable;
    if (questId == tutorial.TutorialStage1MasterQuestId()) return TutorialProgress::TutorialQuestMapV2;
    if (questId == tutorial.TutorialStage2MasterQuestId()) return TutorialProgress::TutorialQuestV2;
    return TutorialProgress::Unstarted;
}

void GiveResult(Hero& hero) {
    Character& character = hero.Character;
    const int64_t questId = hero.Quest->Record.MasterQuestId;
    // The status and the first clear have to be read before the change below, which alters both.
    const CharacterStatus before = StatusOf(character);
    const bool isFirst = character.Clears.Of(questId) == 0;
    std::vector<Deed> deeds{{QuestEventTriggerKind::QuestClear, questId}};
    if (isFirst) deeds.push_back({QuestEventTriggerKind::QuestFirstClear, questId});
    Progress progress(hero, deeds);
    Grants grants(hero);
    const bool isSaved = hero.Change([&] {
        character.Quest.reset();
        // The clears are raised before the progress is saved, because missions read quest clears
        // from this count and not from the deeds.
        const int64_t clears = ++character.Clears[questId];
        // A drawn quest counts under its own id as well: when 103 was played for 100, both go up
        // by one. Where they are the same it counts once.
        if (hero.Quest->Row->ID != questId) ++character.Clears[hero.Quest->Row->ID];
        // The larger one is kept, so winning an early or an ordinary quest again doesn't set the
        // tutorial back.
        character.Tutorial = std::max(character.Tutorial, ProgressAfter(questId));
        grants.Grant(ObtainedReason::QuestReward, RewardsOf(Need(RowOf(Rows().QuestTable, questId)), clears));
        progress.Save();
    });
    // What was won can't be kept then, so the quest ends as a failure and no reward is told.
    if (!isSaved) return Fail(hero, ReasonToFailQuest::FailureCondition);

    SetState(hero, QuestState::Success);
    grants.Tell(hero);
    hero.Tell(hero.Game.Quest->OnQuestSucceedNotification, questId, before, StatusOf(character));
    // This state lets the player ask for another go or leave, so it comes after the reward and the
    // result were told.
    SetState(hero, QuestState::ReAcceptWaiting);
    if (isFirst) TellReleasedBy(hero, questId);
    progress.Tell();
}

bool IsComplete(const AcceptingQuest& record, int32_t eventId) {
    const auto* event =
        FirstWith(record.QuestEventProgresses, &QuestEventProgress::MasterQuestEventId, eventId);
    // A goal that the record doesn't list counts as not reached.
    return event && event->Progress >= GoalOf(eventId).Necessary;
}

bool HasReachedAllGoals(const AcceptingQuest& record, const QuestRow& played) {
    const auto& goals = played.SuccessQuestEventIds;
    // Without the first check a quest that has no goals for success would be won as soon as play
    // begins, since all_of holds for an empty list.
    return !goals.empty() && std::ranges::all_of(goals, [&](int32_t id) { return IsComplete(record, id); });
}

void Judge(Hero& hero) {
    const Run& run = *hero.Quest;
    // Success is looked at first, so deeds that complete both a success and a failure goal win the
    // quest.
    if (HasReachedAllGoals(run.Record, *run.Row)) return Succeed(hero);
    if (std::ranges::none_of(run.Row->FailureQuestEventIds,
                             [&](int32_t id) { return IsComplete(run.Record, id); }))
        return;
    // He is to see himself fall before he reads that he has lost.
    Decide(hero);
    hero.Quest->Next.Start(hero.Servers.Timers, LastBlowShows,
                           [&hero] { Fail(hero, ReasonToFailQuest::FailureCondition); });
}

// Its time has run out before it was won. A search is there to be used up.
bool IsLost(const AcceptingQuest& record, const QuestRow& played) {
    // A limit of 0 means none. A record with all goals reached is not lost even after its time:
    // who left between the last blow and the result still gets it when Play judges him.
    return played.TimeLimitSecond > 0 && record.EndAt <= Now() && played.QuestKind != QuestKind::Search &&
           !HasReachedAllGoals(record, played);
}

void Play(Hero& hero) {
    Run& run = *hero.Quest;
    // As the story was read.
    if (IsLost(run.Record, *run.Row)) return Fail(hero, ReasonToFailQuest::Timeout);
    SetState(hero, QuestState::Play);
    if (run.Row->TimeLimitSecond > 0) {
        // The rest of the time is counted from the saved end, so leaving and resuming gains none.
        // With 90500 milliseconds left the timer runs for 90.5 seconds.
        run.Next.Start(hero.Servers.Timers, double(run.Record.EndAt - Now()) / 1000, [&hero] {
            // A blow that fell in time counts.
            Collect(hero);
            // What was just collected may have decided the quest, and then its own timer leads to
            // the result.
            if (!hero.Quest->IsInPlay()) return;
            if (hero.Quest->Row->QuestKind == QuestKind::Search) {
                Succeed(hero);
            } else {
                Fail(hero, ReasonToFailQuest::Timeout);
            }
        });
    }
    // One that is resumed may be complete.
    Judge(hero);
}

void End(Hero& hero) {
    Drop(hero);
    const Area& area = *hero.Whereabouts;
    // Who stands in a shared town already, and is not on his way elsewhere, can stay there.
    if (!area.IsShared() || !area.IsTown() || hero.NextTeleport) TeleportToTown(hero);
}

// What the game offers must match the price exactly: for a price of 3, an offer of 5 is refused.
// For tickets it must also be the same ticket. The member pointer lets acceptance and continuing
// share this check.
bool IsOffered(const Item& price, const auto& offered, auto kind, auto offeredKind) {
    return offered && (*offered).*offeredKind == kind && offered->Amount == price.Amount &&
           (price.Category != ItemCategory::Ticket || offered->MasterId == price.Id);
}

// Both requests have the same codes, but for the one that they check themselves.
template <class Code>
void AnswerAcceptance(Hero& hero, int64_t questId, const std::optional<QuestAcceptanceResource>& offered,
                      Code& result, std::optional<AcceptingQuest>& record,
                      std::optional<QuestAcceptanceResourceResult>& left, bool& needsTeleport) {
    // It has to be read before Accept, which replaces the held quest.
    const bool isAnotherGo = hero.Quest && hero.Quest->Record.MasterQuestId == questId;
    result = Code(Accept(hero, questId, offered, left));
    if (result != Code::Success) return;
    record = hero.Quest->Record;
    needsTeleport = !IsAtBoard(*hero.Quest->Row);
    if (needsTeleport && !isAnotherGo && !hero.Character.IsInTutorial()) {
        // The delay uses the timer of the new quest, which is free until play begins. Another go,
        // the tutorial and quests at the board start right after the answer instead.
        hero.Quest->Next.Start(hero.Servers.Timers, DepartureShows, [&hero] { Start(hero); });
    } else {
        AfterAnswer([&hero] { Start(hero); });
    }
}

QuestAdvanceStateResultCode Advance(Hero& hero, int64_t questId, QuestState state) {
    using enum QuestAdvanceStateResultCode;
    const Run* run = hero.Quest.get();
    if (!run || run->Record.MasterQuestId != questId) return NotAcceptQuest;
    // The state is the one that the game believes it is leaving. A late or repeated request no
    // longer matches and changes nothing.
    if (run->Record.State != state) return NotMatchState;
    void (*next)(Hero&) = nullptr;
    // The board's stories lead straight to the result, while in other quests play begins once the
    // story was read.
    if (state == QuestState::FirstSkit) next = IsAtBoard(*run->Row) ? GiveResult : Play;
    if (state == QuestState::SuccessSkit) next = GiveResult;
    if (IsWaiting(*run)) next = End;
    // A search ends when the player has had enough, and he may say so as its time runs out.
    if (state == QuestState::Play && run->Row->QuestKind == QuestKind::Search) {
        // While the closing delay runs the state is still Play. The request is then answered as a
        // success, without winning a second time.
        if (!run->IsInPlay()) return Success;
        next = Succeed;
    }
    if (!next) return NotAdvanceFromRequest;
    // The step runs after the answer, so that the game has its reply before it hears of the new
    // state.
    AfterAnswer([&hero, next] { next(hero); });
    return Success;
}

void Retire(Hero& hero, int64_t questId, QuestRetireResultCode& result) {
    // Blows that are still to be counted may win or lose the quest, and that goes before giving
    // up.
    Collect(hero);
    if (!hero.Quest || hero.Quest->Record.MasterQuestId != questId) {
        result = QuestRetireResultCode::NotAcceptQuest;
    } else if (!hero.Quest->IsInPlay()) {
        result = QuestRetireResultCode::NotAcceptRetire;
    } else {
        AfterAnswer([&hero] { Fail(hero, ReasonToFailQuest::Retire); });
    }
}

QuestContinueResultCode Continue(Hero& hero, const std::optional<QuestContinueResource>& offered,
                                 std::optional<QuestContinueResourceResult>& left) {
    using Code = QuestContinueResultCode;
    Collect(hero);
    if (!hero.Quest || !hero.Quest->IsInPlay() || hero.IsAlive()) return Code::Failure;
    // The changes are made in a copy, which becomes the running record after it was saved. A
    // failed write thus uses up no attempt.
    AcceptingQuest record = hero.Quest->Record;
    // With a limit of 3 he may continue while the count is 0, 1 or 2, and is refused at 3.
    if (record.ContinueCountLimit && record.ContinueCount >= *record.ContinueCountLimit)
        return Code::OverContinueCountLimit;
    const std::optional<Item> price = ContinuePriceOf(hero.Character, *hero.Quest->Row);
    const QuestContinueResourceKind kind = hero.Quest->Row->QuestContinueResourcesKind;
    Grants grants(hero);
    if (price && !grants.CanPay(*price)) return Code::LackContinueResource;
    if (price && !IsOffered(*price, offered, kind, &QuestContinueResource::QuestContinueResourceKind))
        return Code::ContinueResourceMismatch;
    ++record.ContinueCount;
    const bool isSaved = hero.Change([&] {
        if (price) grants.Pay(*price);
        hero.Character.Quest = record;
        hero.Character.HasFallen = false;
    });
    if (!isSaved) return Code::Failure;
    hero.Quest->Record = record;
    // This is what remains after the payment, so it must be read after the change.
    if (price) left = {kind, Distributable(*price).MasterId, grants.Held(*price)};
    AfterAnswer([&hero] { Revive(hero); });
    return Code::Success;
}

}

QuestAcceptanceResultCode Accept(Hero& hero, int64_t questId,
                                 const std::optional<QuestAcceptanceResource>& offered,
                                 std::optional<QuestAcceptanceResourceResult>& left) {
    using Code = QuestAcceptanceResultCode;
    // The order of the checks decides which code the game gets when several things are lacking.
    // Conditions are those of the quest asked for, the price that of the one played. It ends with
    // the quest held in Startup; starting it is left to the caller.
    const Character& character = hero.Character;
    const QuestRow* quest = RowOf(Rows().QuestTable, questId);
    if (!quest) return Code::Failure;
    const Menus::Offer terms = TermsOfGroup(hero.Servers.Menus, quest->QuestGroupId);
    if (terms.Stopped) return Code::ContentStop;
    if (!terms.IsInSchedule()) return Code::NotPlayable;
    if (!IsGroupReleased(character, quest->QuestGroupId)) return Code::LackGroupReleaseCondition;
    if (!IsReleased(character, *quest)) return Code::LackReleaseCondition;
    if (!AcceptanceConditionOf(character, *quest).IsAchieved) return Code::LackAcceptingCondition;
    const QuestRow* played = PlayedRow(character, *quest);
    // A quest that is drawn by lot can't be accepted before the draw.
    if (!played) return Code::RandomQuestLotteryRequired;

    const std::optional<Item> price = PriceOf(character, *played);
    const QuestAcceptanceResourceKind kind = played->QuestAcceptanceResourcesKind;
    Grants grants(hero);
    if (price && !grants.CanPay(*price)) return Code::LackAcceptanceResource;
    if (price && !IsOffered(*price, offered, kind, &QuestAcceptanceResource::QuestAcceptanceResourceKind))
        return Code::AcceptanceResourceMismatch;
    const auto pay = [&] {
        if (price) grants.Pay(*price);
    };
    if (!Take(hero, *quest, *played, pay)) return Code::Failure;
    if (price) left = {kind, Distributable(*price).MasterId, grants.Held(*price)};
    return Code::Success;
}

void Accompany(Hero& hero, const Hero& other) {
    // Both now share one set of areas, so they arrive in the same copy. Both characters must hold
    // a quest here.
    hero.Quest->Areas = other.Quest->Areas;
    (void)hero.Change([&] { hero.Character.QuestCompany = other.Character.QuestCompany; });
}

// Takes a quest without a price and without the checks of Accept. False where nothing is drawn yet
// or saving fails.
bool Take(Hero& hero, const QuestRow& quest) {
    const QuestRow* played = PlayedRow(hero.Character, quest);
    return played && Take(hero, quest, *played, [] {});
}

bool Resume(Hero& hero) {
    // A copy, as the saved record may be cleared below.
    const std::optional<AcceptingQuest> record = hero.Character.Quest;
    // Where a quest was drawn its row is the one to play, otherwise that of the quest asked for.
    const QuestRow* played =
        record ? RowOf(Rows().QuestTable, record->LottedMasterQuestId.value_or(record->MasterQuestId))
               : nullptr;
    if (!played || IsLost(*record, *played)) {
        NoLongerResume(hero);
        return false;
    }
    Hold(hero, *record, *played);
    // Who were together are so again, also where all had left. (Of who was in a quest before companies were
    // kept, with 0, nobody knows.)
    for (const auto& other : hero.Servers.Realm.Heroes()) {
        if (hero.Character.QuestCompany != 0 && other.get() != &hero && other->Quest &&
            other->Quest->Row == played && other->Character.QuestCompany == hero.Character.QuestCompany)
            hero.Quest->Areas = other->Quest->Areas;
    }
    hero.Quest->SkipsFirstSkit = true;
    return true;
}

void Start(Hero& hero) {
    const QuestRow& row = *hero.Quest->Row;
    // The state stays at Startup on the way; StartOnLoading moves it on when the area loads.
    if (!IsAtBoard(row)) return Teleport(hero, hero.Servers.Realm.AreaFor(hero, row.StartAreaId));
    SetState(hero, QuestState::Start);
    if (row.QuestKind == QuestKind::Skit) {
        // It waits here until the game reports that the story was read; rewards and chests give
        // their result at once.
        SetState(hero, QuestState::FirstSkit);
    } else {
        GiveResult(hero);
    }
}

void StartOnLoading(Hero& hero) {
    const Run* run = hero.Quest.get();
    // Arrivals later in the quest also end here, because its state has moved on from Startup.
    if (!run || run->Record.State != QuestState::Startup || hero.IsDeparting()) return;
    SetState(hero, QuestState::Start);
    // It then loads behind the loading screen.
    if (run->Row->FirstSkitId > 0 && !run->SkipsFirstSkit) SetState(hero, QuestState::FirstSkit);
}

void PlayOnArrival(Hero& hero) {
    // With a first story the state is FirstSkit instead, and play begins through Advance when it
    // was read.
    if (hero.Quest && hero.Quest->Record.State == QuestState::Start) Play(hero);
}

std::optional<AcceptingQuest> QuestAfter(const Hero& hero, const std::vector<Deed>& deeds) {
    if (!hero.Quest || !hero.Quest->IsInPlay()) return std::nullopt;
    // The progress is worked out in a copy, so that the caller can save it before Proceed makes it
    // the running record.
    AcceptingQuest record = hero.Quest->Record;
    bool hasChanged = false;
    for (QuestEventProgress& event : record.QuestEventProgresses) {
        const int64_t progress = GoalOf(event.MasterQuestEventId).After(deeds, event.Progress);
        // exchange returns the former progress, so this notes whether the deeds changed anything.
        // A goal that is already full stays as it is, and then there is nothing to save or tell.
        hasChanged |= std::exchange(event.Progress, progress) != progress;
    }
    return hasChanged ? std::optional(record) : std::nullopt;
}

void Proceed(Hero& hero, const AcceptingQuest& record) {
    const auto &before = hero.Quest->Record.QuestEventProgresses, &after = record.QuestEventProgresses;
    std::vector<QuestEventProgress> changed;
    for (size_t i = 0; i < after.size(); ++i) {
        // The positions match because the record is a changed copy of the running one. This must
        // be done before the assignment below, as before refers into the record that it
        // overwrites.
        if (after[i].Progress != before[i].Progress) changed.push_back(after[i]);
    }
    hero.Quest->Record = record;
    hero.Tell(hero.Game.Quest->OnQuestEventProgressUpdateNotification, record.MasterQuestId, changed);
    // Who has all that he came for gathers no more, unless he begins anew.
    const auto isFound = [](const QuestEventProgress& event) {
        const Goal goal = GoalOf(event.MasterQuestEventId);
        return goal.Kind == QuestEventTriggerKind::ObtainedItem && event.Progress >= goal.Necessary;
    };
    if (std::ranges::any_of(changed, isFound)) EndHarvest(hero);
    Judge(hero);
}

void Succeed(Hero& hero) {
    // This comes first, since it stops the time limit and the same timer is started again below.
    // The state stays Play until the delay is over.
    Decide(hero);
    // A friend may have won it for him: he need not pay to stand up.
    if (!hero.IsAlive()) Revive(hero);
    Shield(hero);
    CancelChargesAround(hero);
    hero.Quest->Next.Start(hero.Servers.Timers, LastBlowShows, [&hero] {
        EndFighting(hero);
        const QuestRow& row = *hero.Quest->Row;
        // With a closing story the result waits until the game says that it was read; without one
        // it is given right away.
        const bool hasSkit = row.QuestKind == QuestKind::Quest && row.SuccessSkitId > 0;
        if (hasSkit) {
            SetState(hero, QuestState::SuccessSkit);
        } else {
            GiveResult(hero);
        }
    });
}

void Fail(Hero& hero, ReasonToFailQuest reason) {
    // The saved record goes first, so that leaving at this point doesn't bring the lost quest
    // back.
    NoLongerResume(hero);
    Decide(hero);
    EndFighting(hero);
    Shield(hero);
    SetState(hero, QuestState::Failure);
    hero.Tell(hero.Game.Quest->OnQuestFailNotification, hero.Quest->Record.MasterQuestId, reason);
    // The quest stays held, so that the player can ask for another go or for the way back.
    SetState(hero, QuestState::EndWaiting);
}

void Drop(Hero& hero) {
    NoLongerResume(hero);
    Close(hero);
}

void AnswerQuests(Servers& servers) {
    using Offered = std::optional<QuestAcceptanceResource>;
    auto& family = *servers.Game.Quest;
    family.SendQuestAcceptRequest.Serve(
        [](Hero& hero, int64_t questId, const Offered& offered, auto& result, auto&... answer) {
            // The tutorial has no way on from a refusal.
            if (hero.Quest && !hero.Character.IsInTutorial()) {
                result = QuestAcceptanceResultCode::AlreadyAcceptedQuest;
            } else {
                AnswerAcceptance(hero, questId, offered, result, answer...);
            }
        });
    family.SendQuestReacceptRequest.Serve([](Hero& hero, int64_t formerId, int64_t questId,
                                             const Offered& offered, auto& result, auto&... answer) {
        // Another go needs the result of the former quest to be in, and the request must name that
        // quest. A running one can't be replaced this way.
        if (!hero.Quest || hero.Quest->Record.MasterQuestId != formerId || !IsWaiting(*hero.Quest)) {
            result = QuestReacceptanceResultCode::LackClosingCondition;
        } else {
            AnswerAcceptance(hero, questId, offered, result, answer...);
        }
    });
    family.SendQuestAdvanceStateRequest.Serve(
        [](Hero& hero, int64_t questId, QuestState state, QuestAdvanceStateResultCode& result) {
            result = Advance(hero, questId, state);
        });
    family.SendQuestRetireRequest.Serve(Retire);
    family.SendQuestContinueRequest.Serve([](Hero& hero, const std::optional<QuestContinueResource>& offered,
                                             QuestContinueResultCode& result, int32_t& continues,
                                             std::optional<QuestContinueResourceResult>& left) {
        result = Continue(hero, offered, left);
        // The count is told for a refusal too, as long as there is a quest.
        if (hero.Quest) continues = int32_t(hero.Quest->Record.ContinueCount);
    });
}

}
