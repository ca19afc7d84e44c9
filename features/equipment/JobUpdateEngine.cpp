/*
 * Answers the job, deck and favourite menus from the player's components, and keeps these in step
 * with the server. A request first makes sure that the data is there, through NeedJobs or
 * NeedCurrentJob, and then answers, at once or after a fetch. Changes are stored before the caller
 * is told of success, so that it reads the new state. Fetches take a token from the job
 * component's News when they start and hand it back with the reply, and several of the server's
 * notices are applied through the same News.
 */
#include <algorithm>

#include "app/session/AccountAgent.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/equipment/JobList.h"
#include "features/equipment/OwnedWeapons.h"
#include "features/equipment/RecommendDeckGenerator.h"
#include "foundation/EventBus.h"
#include "platform/core/Waits.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/sequencers/CollectionStatusUpSequencer.h"
#include "world/ecs/sequencers/JobChangeSequencer.h"
#include "world/mediators/Answers.h"
#include "world/mediators/equipment/FavoriteDeckWindowMediator.h"
#include "world/mediators/equipment/JobWindowMediator.h"
#include "world/mediators/equipment/WeaponDeckMediator.h"

namespace World {

namespace {

using Tovanel::Events::JobLevelUpRewardInfo;
using Types::Job;
using Types::JobWithDeck;
using Types::ObtainedJob;

// Keeps the player's jobs with their decks, and the favourite decks. The login tells only the current job:
// the whole list is fetched when a menu needs it and it is not known to be whole.
class JobUpdateEngine : public Engine {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        using Self = JobUpdateEngine;
        // Notices are added to whatever handlers are there, while the requests further down are
        // assigned, so that each has one handler to answer it.
        _server.NotifyCharacterCurrentJob += Bind<&Self::OnReceiveCharacterCurrentJobNotify>(this);
        _server.NotifyPlayerJobChanged += Bind<&Self::OnReceivePlayerJobChangedNotify>(this);
        _server.NotifyPlayerObtainedJob += Bind<&Self::OnReceivePlayerObtainedJobNotify>(this);
        _server.NotifyPlayerObtainedJobLevelUpReward += OnReceivePlayerObtainedJobLevelUpRewardNotify;
        _server.NotifyDebugPlayerJobLevelUp += Bind<&Self::OnReceiveDebugPlayerJobLevelUpNotify>(this);
        _server.NotifyDebugPlayerJobExpGain += Bind<&Self::OnReceiveDebugPlayerJobExpGainNotify>(this);
        _server.NotifyDeckUpdate += Bind<&Self::AddOrUpdateDeck>(this);
        _server.NotifyPlayerCurrentJobStatusUpdate +=
            Bind<&Self::OnReceivePlayerCurrentJobStatusUpdateNotify>(this);
        _server.NotifyPlayerCurrentJobAvatarPassivesUpdate +=
            Bind<&Self::OnReceivePlayerCurrentJobAvatarPassivesUpdateNotify>(this);

        _jobWindow.RequestPlayerJobInformation = Bind<&Self::OnReceivePlayerJobInformationRequest>(this);
        _jobWindow.RequestPlayerChangeJob = Bind<&Self::OnReceivePlayerChangeJobRequest>(this);

        _editor.RequestPlayerCurrentJobInfo = Bind<&Self::OnReceivePlayerCurrentJobInformationRequest>(this);
        _editor.RequestPlayerJobInfo = Bind<&Self::OnReceivePlayerJobInfoRequest>(this);
        _editor.RequestPlayerUpdateWeaponDeck = Bind<&Self::OnReceivePlayerUpdateWeaponDeckRequest>(this);
        _editor.RequestPlayerRecommendDeckInfo = Bind<&Self::OnReceivePlayerRecommendDeckInfoRequest>(this);

        _favorites.RequestPlayerFavoriteDeckList = Bind<&Self::OnReceivePlayerFavoriteDeckListRequest>(this);
        _favorites.RequestSavePlayerFavoriteDeck = Bind<&Self::OnReceiveSavePlayerFavoriteDeckRequest>(this);
        _favorites.RequestLoadPlayerFavoriteDeck = Bind<&Self::OnReceiveLoadPlayerFavoriteDeckRequest>(this);
        _favorites.RequestChangePlayerFavoriteDeckName =
            Bind<&Self::OnReceiveChangePlayerFavoriteDeckNameRequest>(this);
    }

  private:
    // Makes the node when there is none, for any character. Code that must not create one by
    // asking uses FindJobs instead.
    IJobComponent& JobsOf(int64_t characterId) {
        auto* node = nodesDB.TryQueryNode<JobNode>(characterId);
        return *(node ? *node : _jobFactory.Build(characterId)).Jobs;
    }
    IJobComponent& Jobs() { return JobsOf(PlayerId()); }

    // These two are null before the login has told the job.
    IJobComponent* FindJobs() const {
        auto* node = nodesDB.TryQueryNode<JobNode>(PlayerId());
        return node ? &*node->Jobs : nullptr;
    }
    std::shared_ptr<JobInfo> CurrentJob() const { return FindJobs() ? FindJobs()->CurrentJob() : nullptr; }

    // It comes with the deck that the login sends.
    IWeaponBagComponent* FindBag(
        const char* logLine = "Do not found weaponBag's node for characterId<{0}>") const {
        auto* node = nodesDB.TryQueryNode<WeaponBagNode>(PlayerId());
        if (!node) Log::Error(Format(logLine, PlayerId()));
        return node ? &*node->WeaponBag : nullptr;
    }

    void FetchJobs(SuccessResponse there, LogicFailedResponse failed) {
        // The token is taken as the lambda is made, before the request goes out. Taken inside the
        // reply, it could not mark what happened in between.
        const auto loaded = [=, this, asked = Jobs().News.Ask()](
                                const std::vector<JobWithDeck>& jobs,
                                const std::vector<Types::AvatarPassive>& passives,
                                const std::vector<Types::JobStatus>& statuses) {
            Jobs().News.Answer(asked, [=, this] {
                if (IWeaponBagComponent* bag = FindBag()) SetJobInfos(Jobs(), *bag, jobs, passives, statuses);
            });
            // Called whether or not there was a bag to store the list with, so what runs next
            // can't take for granted that a certain job is there.
            there();
        };
        // The callback uses this engine, hence WhileAlive. WithoutCode fits a failure callback
        // without arguments to a request that reports a code.
        _server.RequestJobList(PlayerId(), WhileAlive(*this, loaded), WithoutCode(failed));
    }

    // When the list is whole, the callback runs before this returns; otherwise it runs after the
    // server's reply. Callers must work with both.
    void NeedJobs(SuccessResponse there, LogicFailedResponse failed) {
        if (FindJobs() && !FindJobs()->NeedUpdateJobInfos) {
            there();
        } else {
            FetchJobs(there, failed);
        }
    }

    void NeedCurrentJob(PlayerJobInfoResponse success, LogicFailedResponse failed) {
        NeedJobs(
            [=, this] {
                // Looks anew, since a successful fetch doesn't prove that there is a current job.
                // Those who pass a success callback can therefore use the job without testing for
                // null.
                if (CurrentJob()) {
                    success(CurrentJob());
                } else {
                    failed();
                }
            },
            failed);
    }

    void SetCurrentJob(int64_t unitId, const Job& job, bool isLogin) {
        const auto masterJobId = int32_t(job.MasterJobId);
        IJobComponent& jobs = JobsOf(unitId);
        // The job is stored before it is made current, and both come before the notices, so that
        // CurrentJob() already gives the new one to the listeners.
        jobs.AddOrUpdateJob(job);
        jobs.SetCurrentJob(masterJobId);
        _jobChange.Next(this,
                        JobChangeInfo{job.ExperiencePoint, int32_t(job.Level), masterJobId, isLogin, unitId});
        _editor.NotifyPlayerCurrentJobChanged.Raise(jobs.CurrentJob());
        // Other characters' jobs pass through here as well, and they must not replace the job of
        // the account's own character.
        if (unitId == PlayerId()) App::AccountAgent::Get().SetCurrentMasterJobId(masterJobId);
    }

    // One that can't be formed leaves the job's deck as it was.
    void AddOrUpdateDeck(const JobWithDeck& job) {
        IWeaponBagComponent* const bag = FindBag();
        // Without a bag there is nothing to take the weapons from, so no deck is tried and the
        // stored one stays.
        if (auto deck = bag ? CreateWeaponDeckInfo(*bag, job) : nullptr)
            Jobs().AddOrUpdateDeck(std::move(deck));
    }

    void OnReceiveCharacterCurrentJobNotify(int64_t characterId, const Job& job) {
        SetCurrentJob(characterId, job, true);
    }

    void OnReceivePlayerJobChangedNotify(int32_t masterJobId) {
        // Before the login has told a job there is no list to change, and none is made for this
        // notice.
        if (!FindJobs()) return;
        const auto makeCurrent = [=, this] { Jobs().SetCurrentJob(masterJobId); };
        // The notice carries just an id. A job that is not in the list can't be made from it, so
        // the list is fetched first and the job made current afterwards.
        if (Jobs().FindJob(masterJobId)) {
            makeCurrent();
        } else {
            FetchJobs(makeCurrent, {});
        }
    }

    void OnReceivePlayerObtainedJobNotify(const ObtainedJob& job) { Jobs().AddOrUpdateJob(job.AfterJob); }

    static void OnReceivePlayerObtainedJobLevelUpRewardNotify(
        const std::vector<JobLevelUpRewardInfo>& rewards) {
        Foundation::EventBus::Post(Tovanel::Events::PlayerJobLevelUpRewardObtainEvent{rewards});
    }

    bool IsChangeOfCurrentJob(const ObtainedJob& job) const {
        // A job without an earlier state gives false. The two handlers below rely on that when
        // they read BeforeJob.
        return job.BeforeJob && FindJobs() && FindJobs()->CurrentMasterJobId == job.AfterJob.MasterJobId;
    }

    void OnReceiveDebugPlayerJobLevelUpNotify(const ObtainedJob& job) {
        if (!IsChangeOfCurrentJob(job)) return;
        _jobChange.Next(this, DebugPlayerJobLevelUpInfo{.ToLevel = int32_t(job.AfterJob.Level),
                                                        .FromLevel = int32_t(job.BeforeJob->Level),
                                                        .MasterJobId = int32_t(job.AfterJob.MasterJobId)});
    }

    void OnReceiveDebugPlayerJobExpGainNotify(const ObtainedJob& job) {
        if (!IsChangeOfCurrentJob(job)) return;
        // The gain is the difference of the two totals: from 1200 to 1500 it is 300.
        _jobChange.Next(
            this, DebugPlayerJobExpGainInfo{job.AfterJob.ExperiencePoint - job.BeforeJob->ExperiencePoint});
    }

    // The job is looked up when the change is applied and not held from before, because
    // SetJobInfos puts new JobInfo objects in the place of the old ones. A job that is gone is
    // passed over.
    void TellOf(int32_t masterJobId, std::function<void(JobInfo&)> change) {
        Jobs().News.Tell([=, this] {
            if (const auto job = Jobs().FindJob(masterJobId)) change(*job);
        });
    }

    void OnReceivePlayerCurrentJobStatusUpdateNotify(const CharacterStatus& status,
                                                     const std::optional<CharacterStatus>& limit) {
        const auto job = CurrentJob();
        if (!job) return;
        // This comes before the update, while the job still has its old status. After it, Before
        // and After could no longer differ.
        _statusUp.Next(this, CollectionStatusUpInfo{
                                 .After = status, .Before = job->CollectionStatus, .UnitId = PlayerId()});
        // An update without a limit keeps the job's present one.
        TellOf(job->MasterJobId,
               [=](JobInfo& job) { job.UpdateStatus(status, limit.value_or(job.LimitStatus)); });
    }

    void OnReceivePlayerCurrentJobAvatarPassivesUpdateNotify(const std::vector<int32_t>& addedIds,
                                                             const std::vector<int32_t>& removedIds) {
        const auto job = CurrentJob();
        if (!job) return;
        TellOf(job->MasterJobId, [=](JobInfo& job) {
            // A list that was never set can't be amended. AnswerWithPassives loads it whole when
            // it is needed.
            if (!job.AlreadySetAvatarPassive) return;
            AvatarPassives passives = job.AvatarPassiveList;
            // Added ids are taken out too, so that one already in the list is not there twice.
            // With 5, 7, 9 in the list, 7, 8 added and 9 removed, 5 is left and the result is 5,
            // 7, 8.
            std::erase_if(passives, [&](const auto* passive) {
                return std::ranges::count(removedIds, passive->ID) ||
                       std::ranges::count(addedIds, passive->ID);
            });
            for (const auto* passive : GetAvatarPassiveList({addedIds.begin(), addedIds.end()}))
                passives.push_back(passive);
            job.UpdateAvatarPassives(std::move(passives));
        });
    }

    void OnReceivePlayerJobInformationRequest(JobInformationResponse success, LogicFailedResponse failed) {
        NeedJobs(
            [=, this] {
                success(Jobs().CurrentMasterJobId, Jobs().Jobs, CalcurateCharacterStatusLimit(Jobs()));
            },
            failed);
    }

    void OnReceivePlayerChangeJobRequest(int32_t masterJobId, JobChangeResponse success,
                                         FailedResponse failed) {
        // Nothing changes here until the server has agreed, so a refusal needs no undoing.
        const auto changed = [=, this](const Job& job) {
            SetCurrentJob(PlayerId(), job, false);
            success(job);
        };
        _server.RequestPlayerChangeJob(masterJobId, WhileAlive(*this, changed), failed);
    }

    void OnReceivePlayerCurrentJobInformationRequest(PlayerJobInfoResponse success,
                                                     LogicFailedResponse failed) {
        NeedJobs([=, this] { AnswerWithPassives(CurrentJob(), success, failed); }, failed);
    }

    void OnReceivePlayerJobInfoRequest(int32_t masterJobId, PlayerJobInfoResponse success,
                                       LogicFailedResponse failed) {
        NeedJobs([=, this] { AnswerWithPassives(Jobs().FindJob(masterJobId), success, failed); }, failed);
    }

    void AnswerWithPassives(std::shared_ptr<JobInfo> job, PlayerJobInfoResponse success,
                            LogicFailedResponse failed) {
        if (!job) return failed();
        // Passives that are already set are served without a request.
        if (job->AlreadySetAvatarPassive) return success(job);
        // The shared pointer is captured by value and keeps the job alive until the reply, even if
        // the list is replaced meanwhile.
        const auto loaded = [=, this, asked = Jobs().News.Ask()](const Types::AvatarPassive& passives) {
            Jobs().News.Answer(asked, [=] {
                job->UpdateAvatarPassives(GetAvatarPassiveList(passives.MasterAvatarPassiveEnchantIds));
            });
            success(job);
        };
        _server.RequestJobAvatarPassiveList(PlayerId(), WhileAlive(*this, loaded), WithoutCode(failed));
    }

    void OnReceivePlayerUpdateWeaponDeckRequest(const WeaponDeckInfo& deck, SuccessResponse success,
                                                LogicFailedResponse failed) {
        // What is stored is the deck in the server's reply, not the one that was sent.
        const auto stored = [=, this](const JobWithDeck& job) {
            AddOrUpdateDeck(job);
            success();
        };
        _deckServer.RequestUpdateWeaponDeck(deck, WhileAlive(*this, stored), WithoutCode(failed));
    }

    void OnReceivePlayerRecommendDeckInfoRequest(int32_t masterJobId, int32_t mainWeaponId,
                                                 bool changesMainWeapon, WeaponDeckInfoResponse success,
                                                 RecommendDeckFailedResponse failed) {
        StartTask(RecommendDeckGenerateTask(masterJobId, mainWeaponId, changesMainWeapon, success, failed));
    }

    // The editor waits behind an overlay: it is answered whatever happens.
    Routine<> RecommendDeckGenerateTask(int32_t masterJobId, int32_t mainWeaponId, bool changesMainWeapon,
                                        WeaponDeckInfoResponse success, RecommendDeckFailedResponse failed) {
        std::optional<WeaponDeckInfo> deck;
        std::optional<RecommendDeckError> error;
        // Whatever is thrown leaves the deck empty, and so ends in failed with LogicError, as
        // missing candidates do. The callbacks are called outside the try block, so that their own
        // exceptions are not taken for a failed recommendation.
        try {
            if (const auto candidates = CandidatesFor(masterJobId)) {
                RecommendDeckGenerator generator(candidates);
                // The work is spread over frames to keep each one short: candidates, main weapon,
                // sub weapons, lead weapons and completion each get their own.
                co_await NextFrame();
                error = changesMainWeapon ? generator.RandomSelectMainWeapon()
                                          : generator.KeepMainWeapon(mainWeaponId);
                if (!error) deck = co_await FillSlots(generator);
            }
        } catch (...) {
            Log::Exception(std::current_exception(), "Recommending a deck");
        }
        if (deck) {
            success(*deck);
        } else {
            failed(error.value_or(RecommendDeckError::LogicError));
        }
    }

    // Takes the generator by value, so the routine owns what it works on across its waits.
    static Routine<WeaponDeckInfo> FillSlots(RecommendDeckGenerator generator) {
        co_await NextFrame();
        generator.RandomSelectSubWeapons();
        co_await NextFrame();
        generator.RandomSelectLeadWeapons();
        co_await NextFrame();
        co_return generator.Complete();
    }

    // Sorted anew only when the job, its level or the bag has changed. Null where one of them is missing.
    std::shared_ptr<const RecommendCandidates> CandidatesFor(int32_t masterJobId) {
        const auto* bag = nodesDB.TryQueryNode<WeaponBagNode>(PlayerId());
        // FindJobs is asked first because Jobs() would make an empty node for a player who has
        // none.
        const auto job = FindJobs() ? Jobs().FindJob(masterJobId) : nullptr;
        const auto* jobData = Data::Master().JobTable->Find(masterJobId);
        if (!bag || !job || !jobData) return nullptr;
        const std::tuple madeFor(masterJobId, job->Level, bag->WeaponBag->LastUpdatedTimeStamp);
        // One set is kept. Job 3 at level 10 asked for twice is sorted once; level 11, another job
        // or a changed bag replaces it. A task still running keeps the old set through its shared
        // pointer.
        if (!_candidates || madeFor != _candidatesMadeFor) {
            _candidates = std::make_shared<RecommendCandidates>(*job, *jobData, bag->WeaponBag->Weapons);
            _candidatesMadeFor = madeFor;
        }
        return _candidates;
    }

    IFavoriteWeaponDeckComponent& FavoriteDecks() {
        auto* node = nodesDB.TryQueryNode<FavoriteWeaponDeckNode>(PlayerId());
        return *(node ? *node : _deckFactory.BuildFavoriteDeck(PlayerId())).FavoriteDecks;
    }

    // Only the slots of the server's list exist.
    std::shared_ptr<FavoriteWeaponDeckInfo> FindFavoriteDeck(int32_t slot) const {
        const auto* node = nodesDB.TryQueryNode<FavoriteWeaponDeckNode>(PlayerId());
        // No node means that the list was never asked for, which is not logged, unlike a slot that
        // is missing from it.
        if (!node) return nullptr;
        auto deck = node->FavoriteDecks->FindFavoriteDeck(slot);
        if (!deck) Log::Error(Format("Do not found favorite deck from deckSlotNumber<{0}>", slot));
        return deck;
    }

    void OnReceivePlayerFavoriteDeckListRequest(PlayerFavoriteDeckWindowDataResponse success,
                                                LogicFailedResponse failed) {
        const auto answer = [=, this](const std::shared_ptr<JobInfo>& job) {
            success(job, FavoriteDecks().FavoriteDecks);
        };
        // The decks and the current job are needed for one answer. They are fetched one after the
        // other, and decks that are already set skip the first request.
        if (FavoriteDecks().AlreadySetDecks) return NeedCurrentJob(answer, failed);
        const auto loaded = [=, this,
                             asked = Jobs().News.Ask()](const std::vector<Types::FavoriteDeck>& decks) {
            Jobs().News.Answer(asked, [=, this] { SetFavoriteWeaponDecks(decks); });
            NeedCurrentJob(answer, failed);
        };
        _deckServer.RequestFavoriteDeckList(PlayerId(), WhileAlive(*this, loaded), WithoutCode(failed));
    }

    // All or none: the next who asks then has the server asked again.
    void SetFavoriteWeaponDecks(const std::vector<Types::FavoriteDeck>& decks) {
        IWeaponBagComponent* const bag = FindBag("Do not found weaponBag for unitId {0}");
        if (!bag) return;
        std::vector<std::shared_ptr<FavoriteWeaponDeckInfo>> infos;
        for (const Types::FavoriteDeck& sent : decks) {
            const Types::Deck deck{.MainWeapons = sent.MainWeapons,
                                   .LeadWeapons = sent.LeadWeapons,
                                   .SubWeapons = sent.SubWeapons};
            // A favourite has no job record with slot counts here, so the lengths of its own lists
            // stand in: 3 lead and 5 sub weapons ask for 3 and 5 slots.
            const auto weapons =
                StoreDeck(*bag, deck, std::ssize(deck.LeadWeapons), std::ssize(deck.SubWeapons));
            // The decks built so far are in a local list and vanish with it. The component is left
            // untouched, since it gets its decks after the loop.
            if (!weapons) return;
            infos.push_back(std::make_shared<FavoriteWeaponDeckInfo>(int32_t(sent.MasterJobId),
                                                                     int32_t(sent.SlotNumber), sent.Name));
            infos.back()->UpdateWeapons(weapons->MainWeapon, weapons->LeadWeapons, weapons->SubWeapons);
        }
        FavoriteDecks().SetFavoriteDecks(std::move(infos));
    }

    // Favourites share the News of the jobs, and the slot is looked up at the time of the change
    // for the same reason as in TellOf.
    void TellOfFavorite(int32_t slot, std::function<void(FavoriteWeaponDeckInfo&)> change) {
        Jobs().News.Tell([=, this] {
            if (const auto favorite = FindFavoriteDeck(slot)) change(*favorite);
        });
    }

    // The server takes the current job's deck, and so does the slot here.
    void OnReceiveSavePlayerFavoriteDeckRequest(int32_t slot, SuccessResponse success,
                                                LogicFailedResponse failed) {
        // An unknown slot is refused before the server is asked.
        if (!FindFavoriteDeck(slot)) return failed();
        const auto mirror = [=, this](const std::shared_ptr<JobInfo>& job) {
            if (!job->DeckInfo) return failed();
            // The deck is copied into the lambda, so the favourite gets the deck as it is now even
            // if the job's deck is replaced before the change is applied.
            TellOfFavorite(slot, [deck = *job->DeckInfo](FavoriteWeaponDeckInfo& favorite) {
                favorite.UpdateJob(deck.MasterJobId);
                favorite.UpdateWeapons(deck.MainWeapon, deck.LeadWeapons, deck.SubWeapons);
            });
            success();
        };
        const auto saved = [=, this] { NeedCurrentJob(mirror, failed); };
        _deckServer.RequestSaveFavoriteDeck(slot, WhileAlive(*this, saved), WithoutCode(failed));
    }

    void OnReceiveLoadPlayerFavoriteDeckRequest(int32_t slot, SuccessResponse success,
                                                LogicFailedResponse failed) {
        // The bag is checked up front because the loaded deck takes its weapons from there.
        if (!FindFavoriteDeck(slot) || !FindBag()) return failed();
        const auto loaded = [=, this](const JobWithDeck& job) {
            const auto takeUp = [=, this] {
                // The deck goes in before the job is made current, so that the listeners of that
                // change find the job with its new deck.
                AddOrUpdateDeck(job);
                SetCurrentJob(PlayerId(), job.Job, false);
                success();
            };
            // The job list is made whole first. Otherwise a later fetch would be needed before the
            // menus could show the job that was just loaded.
            NeedJobs(takeUp, failed);
        };
        _deckServer.RequestLoadFavoriteDeck(slot, WhileAlive(*this, loaded), WithoutCode(failed));
    }

    void OnReceiveChangePlayerFavoriteDeckNameRequest(int32_t slot, const std::string& name,
                                                      SuccessResponse success, FailedResponse failed) {
        // This callback expects a code and the server was not asked, so -1 is passed in place of
        // one.
        if (!FindFavoriteDeck(slot)) return failed(-1);
        const auto renamed = [=, this] {
            // The name is copied into both lambdas, as the caller's string need not last until the
            // reply.
            TellOfFavorite(slot, [=](FavoriteWeaponDeckInfo& favorite) { favorite.UpdateName(name); });
            success();
        };
        _deckServer.RequestChangeFavoriteDeckName(slot, name, WhileAlive(*this, renamed), failed);
    }

    JobFactory& _jobFactory = Get<JobFactory>();
    WeaponDeckFactory& _deckFactory = Get<WeaponDeckFactory>();
    JobChangeSequencer& _jobChange = Get<JobChangeSequencer>();
    CollectionStatusUpSequencer& _statusUp = Get<CollectionStatusUpSequencer>();
    JobMediator& _server = Get<JobMediator>();
    WeaponDeckMediator& _deckServer = Get<WeaponDeckMediator>();
    JobWindowMediator& _jobWindow = Get<JobWindowMediator>();
    WeaponDeckEditWindowMediator& _editor = Get<WeaponDeckEditWindowMediator>();
    FavoriteDeckWindowMediator& _favorites = Get<FavoriteDeckWindowMediator>();

    std::shared_ptr<const RecommendCandidates> _candidates;
    // Job id, level and the bag's time stamp that the candidates were sorted for. It means nothing
    // while there are no candidates.
    std::tuple<int32_t, int32_t, double> _candidatesMadeFor;
};
ENGINE(JobUpdateEngine);

}

}
