/*
 * Runs the job screen on a list of job models and one index into it, the focus. Arrows, swipes and
 * the reel come in as events and move that index, and the four views are then given the model in
 * focus. The server side is asked to change the job when the window is left, or through the
 * quitting hook, and not while browsing. The base state keeps the order for the window that opens
 * next, which can fetch it through the getters. Coming back from a weapon's description has the
 * jobs asked for again, so that the details show its present state.
 */
#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "features/equipment/jobs/JobChange.h"
#include "features/equipment/jobs/JobReel.h"
#include "features/equipment/jobs/JobRewardOrder.h"
#include "features/equipment/jobs/JobViews.h"
#include "features/items/details/AvatarPassiveList.h"
#include "features/menus/contents/ContentBase.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/cards/ItemOrders.h"
#include "ui/framework/windows/SaveBeforeQuitting.h"
#include "world/ecs/components/WeaponInfo.h"
#include "world/mediators/Asking.h"
#include "world/mediators/equipment/JobWindowMediator.h"

namespace Tovanel::UI {

namespace {

constexpr int32_t NotLoadedNotificationId = 40020001;

// Leads to the windows that tell more about the focused job.
class JobWindowBaseState final : public UIBehaviour,
                                 public IWeaponOrderGet,
                                 public IAvatarPassiveListGet,
                                 public IJobRewardOrderGet {
  public:
    // The order is stored before the transition, since the destination gets no arguments and has
    // to fetch it through GetJobRewardOrder. The two methods below keep the same order of steps.
    void OnClickJobRewardListButton(const JobRewardOrder& order) {
        _rewardOrder = order;
        Transition(_toJobRewardList);
    }
    void OnClickWeaponCard(std::shared_ptr<WeaponItemModel> weaponModel) {
        _weaponModel = std::move(weaponModel);
        Transition(_toWeaponInformation);
    }
    void OnClickAvatarPassiveDescriptionButton(AvatarPassiveList passiveList) {
        _passiveList = std::move(passiveList);
        Transition(_toAvatarPassiveDescription);
    }

    // Back from a weapon's description, where it may have been built up.
    Event<> WeaponMayHaveGrown;
    // Taking the model out makes the event fire once for a visit to the weapon. A first start, or
    // a return from the rewards or the passives, finds no model and raises nothing.
    void OnStart() override {
        if (std::exchange(_weaponModel, {})) WeaponMayHaveGrown.Raise();
    }

    JobRewardOrder GetJobRewardOrder() override { return _rewardOrder; }
    WeaponOrder GetWeaponOrder() override { return {_weaponModel}; }
    AvatarPassiveList GetAvatarPassiveList() override { return _passiveList; }

    FIELDS_AFTER(UIBehaviour, _toJobRewardList, _toWeaponInformation, _toAvatarPassiveDescription);

  private:
    UITransitionDestination _toJobRewardList, _toWeaponInformation, _toAvatarPassiveDescription;

    JobRewardOrder _rewardOrder;
    std::shared_ptr<WeaponItemModel> _weaponModel;
    AvatarPassiveList _passiveList;
};

// The job screen. Browsing only moves a focus: the job changes when the player leaves with another one.
class JobWindowBehaviour final : public ContentBase {
    using Self = JobWindowBehaviour;

  public:
    UI::MenuType MenuType() const override { return UI::MenuType::Job; }
    // Stays false when no job could be loaded, because Initialize then closes the window before
    // setting it.
    bool IsInitialized() const override { return _isInitialized; }
    void OnClickBackButton() override { Start(Leave({})); }
    void OnClickMainMenuButton() override { Start(Leave(MainMenuExit)); }

    void OnCreated() override {
        Wire(_jobRewardButton, Bind<&Self::OnClickJobRewardListButton>(this));
        Wire(_avatarPassiveButton, Bind<&Self::OnClickAvatarPassiveListButton>(this));
        _detailController->OnClickWeaponCard += Bind<&Self::OnClickWeaponCard>(this);
        _baseState->WeaponMayHaveGrown += WhileAlive(*this, [this] { Start(RefreshJobs()); });
        _reelController->ChangeJob += Bind<&Self::ChangeJob>(this);
        _bannerController->NextJob += Bind<&Self::Next>(this);
        _bannerController->PreviousJob += Bind<&Self::Previous>(this);
    }
    void OnStart() override {
        _quitting = SaveBeforeQuitting(*this, Bind<&Self::SaveChoice>(this));
        Start(Initialize());
    }
    // The hook goes first, because SaveChoice sends its request through _jobs, which is
    // unregistered right after.
    void OnEnd() override {
        _quitting.End();
        _jobs.Unregister();
    }

    FIELDS_AFTER(ContentBase, _detailController, _overviewController, _bannerController, _reelController,
                 _baseState, _jobRewardButton, _avatarPassiveButton, _currentNote, _changeNote);

  private:
    const JobModel& CurrentJobModel() const { return _jobModels.at(_focusedIndex); }
    // The order of the test matters. _hasChosen becomes true only once there are models, so a
    // window left before the answer does not reach at() with an empty list. It also protects a
    // player whose job is not listed: the first job is in focus and differs from the opening one,
    // yet leaving without a choice changes nothing.
    bool ChangesOnLeaving() const { return _hasChosen && CurrentJobModel().Id != _jobIdWhenOpened; }
    // An unknown id gives the size of the list, which callers must check or wrap. With three jobs
    // it gives 3, and Initialize turns that into 3 % 3 = 0, the first job.
    size_t IndexOf(int32_t jobId) const {
        return size_t(std::ranges::find(_jobModels, jobId, &JobModel::Id) - _jobModels.begin());
    }

    Routine<> Initialize() {
        _jobs.Register();
        const Busy busy;
        auto answer = co_await Ask(_jobs->RequestPlayerJobInformation).Within(World::AnswerSeconds);
        if (answer)
            for (const auto& job : answer.Value<1>())
                if (auto model = JobModel::Of(*job, answer.Value<2>())) _jobModels.push_back(*model);
        // No answer in time and an answer without a usable job both end here. The check also
        // guards the modulo below, which needs a size above zero.
        if (_jobModels.empty()) {
            Log::Error("The job screen has no jobs to show.");
            Events::SimpleNotificationEvent::Post(NotLoadedNotificationId);
            co_return CloseWindow();
        }

        // Models exist only if an answer came, so its values can be read from here on.
        _jobIdWhenOpened = answer.Value<0>();
        Log::Info(Format("Current Job is {0}", _jobIdWhenOpened));
        // A novice is not listed, and sees the first job.
        _focusedIndex = IndexOf(_jobIdWhenOpened) % _jobModels.size();
        const JobModel& model = CurrentJobModel();
        const bool hasOthers = _jobModels.size() > 1;
        // With a single job the reel is hidden and never initialized, and Focus does nothing, so
        // the reel is not reached later either.
        _reelController->Object().SetActive(hasOthers);
        if (hasOthers) _reelController->Initialize(model.Id, _jobModels);
        _bannerController->OfferOthers(hasOthers);
        _overviewController->SetInformation(nullptr, model, false);
        _bannerController->Initialize(model);
        _detailController->SetInformation(nullptr, model, false);
        ShowNotes();
        // Set last, since Focus turns requests away until the views have had their first model.
        _isInitialized = true;
    }

    // Models are replaced in place, which keeps their order and so the meaning of _focusedIndex. A
    // job that is not in the list yet is passed over, and without an answer the old models stay.
    // The detail view alone is told, as it shows the main weapon.
    Routine<> RefreshJobs() {
        auto answer = co_await World::Loaded(Ask(_jobs->RequestPlayerJobInformation));
        if (!answer) co_return;
        for (const auto& job : answer.Value<1>()) {
            const size_t index = IndexOf(job->MasterJobId);
            const auto model = JobModel::Of(*job, answer.Value<2>());
            if (model && index < _jobModels.size()) _jobModels[index] = *model;
        }
        _detailController->SetInformation(nullptr, CurrentJobModel(), false);
    }

    void ChangeJob(IJobChangeOperator* cause, int32_t jobId, bool fromLeft) {
        const size_t index = IndexOf(jobId);
        if (index == _jobModels.size()) return;
        // Set even when the job is already in focus. A player whose own job is not listed sees the
        // first one from the start, and picking it must still count as a choice.
        _hasChosen = true;
        if (index != _focusedIndex) Focus(cause, index, fromLeft);
        ShowNotes();
    }
    void Next(IJobChangeOperator* cause) { Focus(cause, _focusedIndex + 1, false); }
    // The size is added before 1 is taken away, because the index is unsigned and must not fall
    // below zero. With three jobs and the focus on 0 this gives 0 + 3 - 1 = 2, the last job, while
    // Next from 2 gives 3, which Focus wraps to 0.
    void Previous(IJobChangeOperator* cause) { Focus(cause, _focusedIndex + _jobModels.size() - 1, true); }

    void Focus(IJobChangeOperator* cause, size_t index, bool fromLeft) {
        // Once leaving has begun the focus must stay put, as the request has been made for the job
        // it was on. Before initialization the list may be empty, and the modulo below would
        // divide by zero.
        if (!_isInitialized || _isLeaving || _jobModels.size() == 1) return;
        _hasChosen = true;
        _focusedIndex = index % _jobModels.size();
        IJobChangeViewer* const viewers[] = {_overviewController.Get(), _reelController.Get(),
                                             _bannerController.Get(), _detailController.Get()};
        // The viewers include the banner, which can itself be the cause, so the cause is handed on
        // for them to compare. The index is already the new one here.
        for (IJobChangeViewer* viewer : viewers) viewer->SetInformation(cause, CurrentJobModel(), fromLeft);
        ShowNotes();
    }

    // Whether this is the player's job, or becomes it by leaving.
    void ShowNotes() {
        // The two notes are never shown together, since one needs the ids to be equal and the
        // other needs them to differ. Both are off for a player with an unlisted job who has not
        // chosen yet.
        _currentNote->SetActive(CurrentJobModel().Id == _jobIdWhenOpened);
        _changeNote->SetActive(ChangesOnLeaving());
    }

    Routine<> SaveChoice() {
        if (ChangesOnLeaving()) co_await RequestJobChange(_jobs, CurrentJobModel().Id);
    }

    Routine<> Leave(std::string exitParam) {
        // The first press wins. A second one, on either button, ends here, so the request is not
        // sent twice and the first exit parameter holds.
        if (std::exchange(_isLeaving, true)) co_return;
        if (!ChangesOnLeaving()) co_return CloseWindow(exitParam);
        // Its card would go on promising what has been done.
        _changeNote->SetActive(false);
        co_await CloseAfter(RequestJobChange(_jobs, CurrentJobModel().Id), exitParam);
    }

    void OnClickJobRewardListButton() {
        _baseState->OnClickJobRewardListButton({CurrentJobModel().Id, CurrentJobModel().Level});
    }
    void OnClickAvatarPassiveListButton() {
        _baseState->OnClickAvatarPassiveDescriptionButton(CurrentJobModel().AvatarPassives);
    }
    void OnClickWeaponCard() {
        const auto& weapon = CurrentJobModel().MainWeapon;
        // Without a card for the weapon the tap does nothing. The model pairs the card with the
        // weapon of the job in focus, which need not be the player's present job.
        if (auto card = Need(CardModelBuilder::Get()).GetWeaponCardModel(Need(weapon).MasterWeaponId()))
            _baseState->OnClickWeaponCard(std::make_shared<WeaponItemModel>(card, weapon));
    }

    Ref<JobDetailController> _detailController;
    Ref<JobOverviewController> _overviewController;
    Ref<JobBannerController> _bannerController;
    Ref<JobReelController> _reelController;
    Ref<JobWindowBaseState> _baseState;
    Ref<UIButton> _jobRewardButton, _avatarPassiveButton;
    Ref<SceneObject> _currentNote, _changeNote;

    World::Receiver<World::JobWindowMediator> _jobs;
    std::vector<JobModel> _jobModels;
    size_t _focusedIndex = 0;
    // Keeps the job from the first answer. RefreshJobs leaves it alone, so the comparison on
    // leaving is against the job at opening.
    int32_t _jobIdWhenOpened = 0;
    Subscription _quitting;
    bool _isInitialized = false, _hasChosen = false, _isLeaving = false;
};

COMPONENT(JobWindowBaseState);
COMPONENT(JobWindowBehaviour);

}

}
