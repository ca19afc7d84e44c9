/*
 * Plays the server's side by hand to test how the client keeps the player's jobs, decks, passives,
 * status limits and favourite decks. The fixture logs in with job 1, then a test raises
 * notifications or scripts answers with Grants and Refuses on the server-facing mediators. It asks
 * its questions through the window mediators with AnswerTo and checks the answers or the events
 * that Heard has collected. The job list is fetched at the first question about a job, so master
 * rows, passives, statuses or the second job must be changed before that question, or the list
 * must be made stale again.
 */
#include "app/session/AccountAgent.h"
#include "tests/features/belongings/Belongings.h"
#include "world/ecs/sequencers/CollectionStatusUpSequencer.h"
#include "world/ecs/sequencers/JobChangeSequencer.h"
#include "world/mediators/equipment/FavoriteDeckWindowMediator.h"
#include "world/mediators/equipment/JobWindowMediator.h"
#include "world/mediators/equipment/PlayerWeaponBagMediator.h"
#include "world/mediators/equipment/WeaponBagMediator.h"
#include "world/mediators/equipment/WeaponDeckEditWindowMediator.h"
#include "world/mediators/equipment/WeaponDeckMediator.h"

using namespace Types;
using namespace World;

namespace {

using Ids = std::vector<int32_t>;

// Logged in with job 1 of two.
struct Jobs : Belongings {
    // The passive rows exist before Begin, and the raised notifications follow it. Only the main
    // weapon of the first deck is synced into the bag, so weapons 2 and 3 are in the deck but not
    // yet in the bag.
    Jobs() {
        for (const int32_t id : {3, 5, 7, 9}) masters->ExcelPassiveTable->items.push_back({.ID = id});
        Begin({EngineId::JobUpdateEngine, EngineId::WeaponBagEngine,
               Listener<JobChangeInfo, DebugPlayerJobExpGainInfo>(EngineId::HeadUpDisplayExpGaugeEngine),
               Listener<JobChangeInfo>(EngineId::OverallPowerStatusNotificationEngine),
               Listener<CollectionStatusUpInfo>(EngineId::HeadUpDisplayStatusUpNotifyEngine)});
        Server().NotifyCharacterCurrentJob.Raise(Player, first.Job);
        Get<WeaponBagMediator>().NotifyPlayerSyncWeaponBag.Raise(first.Deck.MainWeapons);
        // Reads the fields at the time of the call, not now, which is why a test can still change
        // them after this constructor.
        Server().RequestJobList = [this](int64_t, JobListResponse success, FailedResponse) {
            ++fetches;
            success({first, second}, passives, statuses);
        };
    }

    // The leads are not matched to the two lead slots, so a caller can send too few or too many.
    // Sub weapons are left out although there is one slot for them.
    static JobWithDeck JobWith(int64_t id, int64_t main, const Ids& leads) {
        JobWithDeck job{{.MasterJobId = id, .Level = 1, .LeadDeckSlotCount = 2, .SubDeckSlotCount = 1},
                        {.MasterJobId = id, .MainWeapons = {WeaponOf(main)}}};
        for (const int32_t lead : leads) job.Deck.LeadWeapons.push_back(WeaponOf(lead));
        return job;
    }

    JobMediator& Server() { return Get<JobMediator>(); }
    WeaponDeckEditWindowMediator& Editor() { return Get<WeaponDeckEditWindowMediator>(); }
    // Dereferences the answer, so it is only for cases where the job list can be had. Where the
    // fetch may fail, ask with AnswerTo and check the result instead.
    std::shared_ptr<JobInfo> Current() { return *AnswerTo(Editor().RequestPlayerCurrentJobInfo); }
    Ids PassiveIds() {
        Ids ids;
        for (const auto* passive : Current()->AvatarPassiveList) ids.push_back(passive->ID);
        return ids;
    }

    JobWithDeck first = JobWith(1, 1, {2, 3}), second = JobWith(2, 4, {2});
    std::vector<AvatarPassive> passives;
    std::vector<JobStatus> statuses;
    int fetches = 0;
};

}

TEST_F(Jobs, TheListIsFetchedOnceUntilAnUnknownJobComes) {
    EXPECT_TRUE(Heard<JobChangeInfo>().at(0).Payload.IsLoginEvent);
    EXPECT_EQ(IdsOf(Current()->LeadWeapons()), (Ids{2, 3}));
    // Asking for a job that is not in the list gives no answer and causes no second fetch, as the
    // count of 1 below confirms.
    EXPECT_FALSE(AnswerTo(Editor().RequestPlayerJobInfo, 3));
    Server().NotifyPlayerObtainedJob.Raise({first.Job, first.Job});
    Current();
    EXPECT_EQ(fetches, 1);

    // Job 3 is unknown, so the list becomes stale, but nothing is fetched yet. Had the fetch been
    // made here, the fixture's handler would have granted it and the last question would have
    // found a job.
    Server().NotifyPlayerObtainedJob.Raise({{}, {.MasterJobId = 3}});
    Refuses(Server().RequestJobList);
    EXPECT_FALSE(AnswerTo(Editor().RequestPlayerCurrentJobInfo));
}

TEST_F(Jobs, ADeckHasTheJobsSlotsWhateverTheServerSends) {
    // Raising the unknown job 3 makes the list stale, so the question after it fetches again and
    // receives the deck just put into second. An empty slot shows as id 0.
    const auto deckOf = [&](const JobWithDeck& sent) {
        second = sent;
        Server().NotifyPlayerObtainedJob.Raise({{}, {.MasterJobId = 3}});
        const auto job = *AnswerTo(Editor().RequestPlayerJobInfo, int32_t(sent.Job.MasterJobId));
        return std::tuple(IdsOf(std::vector{job->MainWeapon()})[0], IdsOf(job->LeadWeapons()),
                          IdsOf(job->SubWeapons()));
    };
    // One lead for two slots is filled up with an empty one, and three are cut to the first two.
    EXPECT_EQ(deckOf(JobWith(2, 4, {2})), std::tuple(4, Ids{2, 0}, Ids{0}));
    EXPECT_EQ(deckOf(JobWith(2, 4, {1, 2, 3})), std::tuple(4, Ids{1, 2}, Ids{0}));
    // A lead without a master row spoils the whole deck, main weapon included, so the deck of the
    // step before stays: main 4 and leads 1 and 2. Job 5 below has no earlier deck to fall back on
    // and gets empty slots.
    EXPECT_EQ(deckOf(JobWith(2, 1, {NoSuchRow})), std::tuple(4, Ids{1, 2}, Ids{0}));
    EXPECT_EQ(deckOf(JobWith(5, NoSuchRow, {})), std::tuple(0, Ids{0, 0}, Ids{0}));
    // A slot count of INT32_MAX is taken as 0 rather than used as a size, so the deck has no lead
    // slots at all.
    EXPECT_EQ(deckOf({{.MasterJobId = 6, .LeadDeckSlotCount = INT32_MAX}, {.MasterJobId = 6}}),
              std::tuple(0, Ids{}, Ids{}));
    EXPECT_EQ((*AnswerTo(Editor().RequestPlayerJobInfo, 6))->LeadDeckSlotCount, 0);
}

// The job is taken before the bag is loaded and held throughout. Its main weapon must still show
// level 6 afterwards, so the deck has to be tied to the weapons of the bag that came later.
TEST_F(Jobs, DecksSeeTheirWeaponsGrowAlsoWhenTheBagWasLoadedLater) {
    const auto job = Current();
    Grants(Get<WeaponBagMediator>().RequestWeaponBag, std::vector{WeaponOf(1), WeaponOf(2), WeaponOf(3)});
    AnswerTo(Get<PlayerWeaponBagMediator>().RequestPlayerWeaponBag);
    Get<WeaponBagMediator>().NotifyPlayerGetNewWeapons.Raise({RisenWeapon(1, 6)});
    EXPECT_EQ(job->MainWeapon()->Level(), 6);
}

TEST_F(Jobs, TheJobsOwnPassivesLeadAndLaterOnesFollowAsTheyCome) {
    masters->JobTable->items[0].DefaultAvatarPassiveEnchantIds = {7, 3};
    // The entry for job 2 must not reach job 1, and the id without a row is dropped. The job's own
    // 7 and 3 keep their order in front, then come 5 and 9.
    passives = {{2, {3}}, {1, {9, NoSuchRow, 5}}};
    EXPECT_EQ(PassiveIds(), (Ids{7, 3, 5, 9}));
    // The second list is taken away before the first is added: 7, 3, 5, 9 without 3 and 5 leaves
    // 7, 9, and then 3 comes back at the end.
    Server().NotifyPlayerCurrentJobAvatarPassivesUpdate.Raise({3}, {3, 5});
    EXPECT_EQ(PassiveIds(), (Ids{7, 9, 3}));
}

TEST_F(Jobs, AMissingOwnPassiveLeavesNoGap) {
    masters->JobTable->items[0].DefaultAvatarPassiveEnchantIds = {NoSuchRow, 3};
    EXPECT_EQ(PassiveIds(), Ids{3});
    EXPECT_TRUE(Logged("Missing PassiveId<404>!"));
}

// The gauge ends take, field by field, the greater of the last level's limit and the server's:
// attack is 50 against 10, health 50 against 70. The 900 of the first level does not count.
TEST_F(Jobs, AStatusWithoutALimitKeepsTheOldOneAndTheGaugesEndAtTheHighest) {
    masters->JobTable->items[0].jobLevelInformation = {{.Limit = {.Attack = 900}},
                                                       {.Limit = {.Attack = 50, .HealthPoint = 50}}};
    statuses = {{1, {.UnitStatus = {.Hp = 5}}, {.Hp = 70, .Attack = 10}}};
    EXPECT_EQ(AnswerTo(Get<JobWindowMediator>().RequestPlayerJobInformation).Value<2>(),
              (World::CharacterStatus{.Attack = 50, .Hp = 70}));
    // The empty second argument carries no limit, so 70 must remain while health rises from 5 to
    // 8.
    Server().NotifyPlayerCurrentJobStatusUpdate.Raise({.Hp = 8}, {});
    const CollectionStatusUpInfo& up = Heard<CollectionStatusUpInfo>().at(0).Payload;
    EXPECT_EQ(std::tie(up.Before.Hp, up.After.Hp, Current()->LimitStatus.Hp), std::tuple(5, 8, 70));
}

TEST_F(Jobs, AChangeThatThePlayerAskedForIsToldAndOneByTheServerOnlyTaken) {
    Ids told;
    Editor().NotifyPlayerCurrentJobChanged += [&](const auto& job) { told.push_back(job->MasterJobId); };
    // The current job changes without a word to the listener. The list told holds only job 1 at
    // the end, so neither this change nor the refused request reached it.
    Server().NotifyPlayerJobChanged.Raise(2);
    EXPECT_EQ(Current()->MasterJobId, 2);

    auto& change = Get<JobWindowMediator>().RequestPlayerChangeJob;
    Refuses(Server().RequestPlayerChangeJob, 1001);
    EXPECT_EQ(AnswerTo(change, 1).Error(), 1001);
    Grants(Server().RequestPlayerChangeJob, first.Job);
    EXPECT_TRUE(AnswerTo(change, 1));
    EXPECT_EQ(told, Ids{1});
    EXPECT_FALSE(Heard<JobChangeInfo>().back().Payload.IsLoginEvent);

    // This pair shows no gain and is for job 2 while job 1 is current, so only the next one may be
    // heard.
    Server().NotifyDebugPlayerJobExpGain.Raise({second.Job, second.Job});
    Server().NotifyDebugPlayerJobExpGain.Raise({first.Job, {.MasterJobId = 1, .ExperiencePoint = 30}});
    ASSERT_EQ(Heard<DebugPlayerJobExpGainInfo>().size(), 1u);
    EXPECT_EQ(Heard<DebugPlayerJobExpGainInfo>()[0].Payload.Exp, 30);
}

// The client sends its present deck, but the answer holds leads 3 and 3, and those are what the
// held job must show.
TEST_F(Jobs, TheDeckKeptIsTheServersNotTheOneSent) {
    const auto job = Current();
    Grants(Get<WeaponDeckMediator>().RequestUpdateWeaponDeck, JobWith(1, 4, {3, 3}));
    EXPECT_TRUE(AnswerTo(Editor().RequestPlayerUpdateWeaponDeck, *job->DeckInfo));
    EXPECT_EQ(IdsOf(job->LeadWeapons()), (Ids{3, 3}));
}

TEST_F(Jobs, FavouritesAreKeptWholeOrNotAtAllAndFollowWhatTheServerAccepts) {
    auto& server = Get<WeaponDeckMediator>();
    auto& window = Get<FavoriteDeckWindowMediator>();
    const auto decks = [&] { return AnswerTo(window.RequestPlayerFavoriteDeckList).Value<1>(); };
    const FavoriteDeck bows{.Name = "弓", .SlotNumber = 2, .MasterJobId = 2, .MainWeapons = {WeaponOf(4)}};
    // One deck with an unknown weapon makes the whole list fail, the good deck included. The
    // failure is not remembered, so the next question loads again.
    Grants(server.RequestFavoriteDeckList, std::vector{bows, {.MainWeapons = {WeaponOf(NoSuchRow)}}});
    EXPECT_TRUE(decks().empty());
    const auto loads = Grants(server.RequestFavoriteDeckList, std::vector{bows, {.SlotNumber = 3}});
    const auto favorite = decks().at(0);

    const auto saves = Grants(server.RequestSaveFavoriteDeck);
    // No favourite has slot 9, so this must fail before anything is sent: only one save is counted
    // at the end. Saving into slot 2 replaces job and weapons but keeps the name, and the
    // favourite held from before sees it.
    EXPECT_FALSE(AnswerTo(window.RequestSavePlayerFavoriteDeck, 9));
    EXPECT_TRUE(AnswerTo(window.RequestSavePlayerFavoriteDeck, 2));
    Refuses(server.RequestChangeFavoriteDeckName);
    EXPECT_FALSE(AnswerTo(window.RequestChangePlayerFavoriteDeckName, 2, "だめ"));
    EXPECT_EQ(std::tuple(favorite->DeckName, favorite->MasterJobId, IdsOf(favorite->LeadWeapons)),
              std::tuple("弓", 1, Ids{2, 3}));
    Grants(server.RequestChangeFavoriteDeckName);
    EXPECT_TRUE(AnswerTo(window.RequestChangePlayerFavoriteDeckName, 2, "剣"));
    EXPECT_EQ(std::tuple(decks().at(0)->DeckName, *loads, *saves), std::tuple("剣", 1, 1));

    // The favourite in slot 3 is empty, so the job and leads checked here can only come from the
    // server's answer.
    Grants(server.RequestLoadFavoriteDeck, JobWith(2, 3, {1, 1}));
    EXPECT_TRUE(AnswerTo(window.RequestLoadPlayerFavoriteDeck, 3));
    EXPECT_EQ(IdsOf(Current()->LeadWeapons()), (Ids{1, 1}));
    EXPECT_EQ(App::AccountAgent::CurrentMasterJobId(), 2);
}

// Job 9 does not exist and gets an error instead of silence. With only the main weapon in the bag
// the sub weapons are empty, and once weapon 2 arrives the same question offers it.
TEST_F(Jobs, ARecommendationIsAlwaysAnsweredAndFollowsTheBag) {
    auto& job = masters->JobTable->items[0];
    job.EquippableMainWeaponClasses = job.RecommendDeck.RecommendWeaponClasses = {WeaponClass::Sword};
    EXPECT_EQ(AnswerTo(Editor().RequestPlayerRecommendDeckInfo, 9, 1, false).Error(),
              RecommendDeckError::LogicError);
    EXPECT_TRUE(AnswerTo(Editor().RequestPlayerRecommendDeckInfo, 1, 1, false)->SubWeapons.empty());
    Get<WeaponBagMediator>().NotifyPlayerGetNewWeapons.Raise({NewWeapon(2)});
    EXPECT_EQ(IdsOf(AnswerTo(Editor().RequestPlayerRecommendDeckInfo, 1, 1, false)->SubWeapons), Ids{2});
}
