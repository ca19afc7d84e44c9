/*
 * Remembers a lost fight and later offers ways to do better. RecommendAfterFailure hears that a
 * quest has failed, keeps its id and name, and waits for an area update in town, then for skits
 * and the loading screen to end, before it opens the window. FailedQuestTransition hands the quest
 * to QuestFailRecommendView, which builds the banners and closes itself with the choice. The
 * opener reads that choice and leads to the map or the gacha.
 */
#include "app/session/AccountAgent.h"
#include "app/session/LoadingScreenController.h"
#include "app/session/SkitStatus.h"
#include "data/events/GameEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "features/menus/contents/FieldView.h"
#include "features/quest/QuestUtility.h"
#include "foundation/EventBus.h"
#include "platform/core/Waits.h"
#include "platform/scene/Template.h"
#include "platform/ui/Rectangle.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/overlays/HandsRest.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/UITextReference.h"
#include "ui/widgets/Wire.h"
#include "world/mediators/quests/QuestInprogressMediator.h"

namespace Tovanel::UI {

namespace {

// The view closes with one of these and Recommend compares against them, so both sides have to use
// the same constants.
constexpr const char *ToQuest = "Quest", *ToGacha = "Gacha";
constexpr int32_t OnceMoreTextId = 80000022, TrainTextId = 80000023, GachaTextId = 80000024;

struct FailedQuest {
    // -1 means that no loss is waiting to be shown.
    int32_t Id = -1;
    std::string Name = {};  // of the one that was drawn for it, if one was
};
struct IFailedQuestGet {
    virtual FailedQuest Failed() const = 0;
};
struct IFailedQuestSet {
    virtual void SetFailedQuest(FailedQuest failed) = 0;
};
// Joins the two interfaces: Failed is read on the opener's side and its result passed to
// SetFailedQuest on the window's.
struct FailedQuestTransition final
    : OrderTransition<&IFailedQuestGet::Failed, &IFailedQuestSet::SetFailedQuest> {};

class QuestRecommend final : public Component {
  public:
    void Setup(const std::string& text, Delegate<void()> onClick) {
        _caption->SetText(text);
        Wire(_recommendButton, std::move(onClick));
    }

    FIELDS(_recommendButton, _caption);

  private:
    Ref<UIButton> _recommendButton;
    Ref<UITextReference> _caption;
};

// What helps next time, for ten seconds: the quest itself, one to grow by, and the gacha.
class QuestFailRecommendView final : public UIBehaviour,
                                     public IFailedQuestSet,
                                     public ICloseTriggerReceiver {
  public:
    void OnCloseTriggered() override { CloseWindow(); }
    void OnCreated() override {
        Wire(_returnTownButton, [this] { CloseWindow(); });
    }
    void OnStart() override {
        // The gacha banner needs both: the flag set for this view and a gacha menu that isn't
        // sealed.
        const bool showsGacha =
            _isGachaRecommend && !App::AccountAgent::IsContentSealed(Events::ContentType::GachaMenu);
        // Hidden until SetFailedQuest has filled it, which is why the height starts at that of one
        // banner.
        _recommendQuestObject->SetActive(false);
        _recommendGachaObject->SetActive(showsGacha);
        _viewRect->SetHeight(OneBannarHeight);
        if (showsGacha)
            AddBanner(_gachaRecommendTemplate, *_recommendGachaObject, QuestUtility::Text(GachaTextId),
                      [this] { CloseWindow(ToGacha, std::any()); });
        _count.Start(*this, Count());
        // It comes by itself, below a finger that may already walk.
        Start(BlockUntilHandsRest());
    }

    // It comes after the start.
    void SetFailedQuest(FailedQuest failed) override {
        if (!_isQuestRecommend) return;
        for (const QuestRow* quest : RecommendedQuests(failed.Id)) {
            // The lost quest goes by its remembered name, which may be that of the drawn one; the
            // others go by their row's. The id travels as int64_t, because Recommend reads it back
            // as that type before it narrows it.
            AddBanner(_questRecommendTemplate, *_recommendQuestObject,
                      quest->ID == failed.Id ? QuestUtility::Text(OnceMoreTextId, failed.Name)
                                             : QuestUtility::Text(TrainTextId, quest->Name),
                      [this, id = int64_t(quest->ID)] { CloseWindow(ToQuest, id); });
        }
        _recommendQuestObject->SetActive(true);
        // With the gacha showing too, the window needs room for both. This reads what OnStart
        // decided, so it relies on running after it.
        if (_recommendGachaObject->IsActive()) _viewRect->SetHeight(TwoBannarHeight);
    }

    void OnEnd() override {
        // Stopped with the view, so that the count can't close a window that has already ended.
        _count.Stop();
        // The list is emptied as it is handed to the loop, so the next start begins without old
        // banners. A banner that is gone already is passed over.
        for (const Ref<QuestRecommend>& banner : std::exchange(_banners, {})) {
            if (banner) Destroy(&banner->Object());
        }
    }

    FIELDS_AFTER(UIBehaviour, AS(_viewRect, "view"), _countDownText, _returnTownButton,
                 AS(_recommendQuestObject, "quests"), AS(_recommendGachaObject, "gacha"), _isQuestRecommend,
                 _isGachaRecommend, _recommendQuestCount, _questRecommendTemplate, _gachaRecommendTemplate);

  private:
    static constexpr int32_t CountDownCounter = 10;
    static constexpr float TwoBannarHeight = 1120, OneBannarHeight = 750;

    // The one that was lost, then those with a fight that stand before it in its chapter.
    std::vector<const QuestRow*> RecommendedQuests(int32_t failedQuestId) const {
        std::vector<const QuestRow*> quests;
        const auto& rows = Data::Master().QuestTable->items;
        const auto failed = std::ranges::find(rows, failedQuestId, &QuestRow::ID);
        // Walks back from the lost quest in table order. With a count of 3 and rows 4 to 8 in one
        // group, of which 6 is no fight, a loss at 8 gives 8, 7 and 5. The count includes the lost
        // quest itself, and an id that isn't in the table starts at the end and yields nothing.
        for (auto quest = failed; quest != rows.end() && std::ssize(quests) < _recommendQuestCount; --quest) {
            if (quest == failed ||
                (quest->QuestGroupId == failed->QuestGroupId && QuestUtility::IsFight(quest->ID)))
                quests.push_back(&*quest);
            // No row stands before the first, and stepping back from it would be undefined.
            if (quest == rows.begin()) break;
        }
        return quests;
    }

    // Each banner is kept in _banners, from where OnEnd destroys it.
    void AddBanner(const Asset<QuestRecommend>& banner, SceneObject& parent, const std::string& text,
                   Delegate<void()> onClick) {
        _banners.emplace_back(Instantiate(banner, &parent))->Setup(text, std::move(onClick));
    }

    // Writes 10 at once and waits a second after each number but 0, so the window closes about ten
    // seconds later, as soon as 0 is written.
    Routine<> Count() {
        for (int32_t left = CountDownCounter; left >= 0; --left) {
            _countDownText->SetText(std::to_string(left));
            if (left > 0) co_await Seconds(1);
        }
        CloseWindow();
    }

    Ref<Rectangle> _viewRect;
    Ref<UITextReference> _countDownText;
    Ref<UIButton> _returnTownButton;
    Ref<SceneObject> _recommendQuestObject, _recommendGachaObject;
    bool _isQuestRecommend = false, _isGachaRecommend = false;
    int32_t _recommendQuestCount = 0;
    Asset<QuestRecommend> _questRecommendTemplate, _gachaRecommendTemplate;

    std::vector<Ref<QuestRecommend>> _banners;
    RoutineSlot _count;
};

// Opens the recommendations where a lost quest has brought the player: in the town, once it is seen.
class RecommendAfterFailure final : public UIBehaviour, public IFailedQuestGet {
  public:
    void OnCreated() override {
        Foundation::EventBus::Subscribe<Events::QuestCompletedEvent>(
            Bind<&RecommendAfterFailure::OnQuestCompleted>(this));
        Foundation::EventBus::Subscribe<Events::AreaInformationUpdateEvent>(
            Bind<&RecommendAfterFailure::OnAreaInformationUpdated>(this));
    }
    FailedQuest Failed() const override { return _failed; }

    FIELDS_AFTER(UIBehaviour, _recommendations);

  private:
    bool OnQuestCompleted(Events::QuestCompletedEvent& completed) {
        // Strength helps with nothing but fights, and a lesson begins again by itself.
        if (completed.Result == Events::QuestCompletedEvent::QuestResult::Failed &&
            QuestUtility::IsFight(completed.MasterQuestId) && App::AccountAgent::Get().IsTutorialCompleted())
            Remember(completed.MasterQuestId);
        return true;
    }

    bool OnAreaInformationUpdated(Events::AreaInformationUpdateEvent&) {
        // The id tells whether a loss is pending. Recommend clears it at its end, so later updates
        // in town open nothing.
        if (_failed.Id >= 0 && IsInTown()) _showing.Start(*this, Recommend());
        return true;
    }

    static std::string NameOf(int32_t masterQuestId) {
        return Data::Master().QuestTable->FindOrDefault(masterQuestId).Name;
    }

    // While the quest is still held.
    void Remember(int32_t masterQuestId) {
        World::Receiver<World::QuestInprogressMediator> inprogress;
        inprogress.Register();
        const int32_t lottedId = inprogress->TryGetAcceptedLottedMasterId().value_or(0);
        // The id stays that of the accepted quest, since the map is opened with it; the name is
        // that of the quest the player was shown.
        _failed = {masterQuestId, NameOf(QuestUtility::ShownQuestId(masterQuestId, lottedId))};
        inprogress->RequestQuestTimeLimit(
            WhileAlive(*this, [this](const World::QuestTimeLimitData& limit) { _startAt = limit.StartAt; }),
            {});
    }

    static bool IsInTown() {
        return Data::Master().CommonParametersTable->IsTownAreaId(App::AccountAgent::CurrentMasterAreaId());
    }

    Routine<> Recommend() {
        // Holds back while a skit plays or the loading screen shows. Where there is no loading
        // controller, nothing counts as loading.
        co_await Until([] {
            const LoadingScreenController* const loading = LoadingScreenController::Get();
            return !App::SkitStatus::IsPlaying() && !(loading && loading->IsShowing());
        });
        // The button leads to the one that has been drawn meanwhile.
        if (QuestUtility::IsDrawnAnewSince(_failed.Id, Clock::JapanTime(_startAt)))
            _failed.Name = NameOf(_failed.Id);
        // Town is checked again, as the player may have left during the wait. In that case an
        // empty WindowExit stands in for a choice, and the loss is forgotten just as after a shown
        // window.
        const bool isFree = IsInTown() && GetCurrentNodeUIBehaviour<FieldView>();
        const WindowExit exit = isFree ? co_await OpenWindow(_recommendations, this) : WindowExit();
        _failed = {};
        // Looked up anew after the window, because the place may have changed while it was open.
        // Without one, the choice leads nowhere.
        auto* const place = GetCurrentNodeUIBehaviour<FieldView>();
        if (!place) co_return;
        if (exit.Param == ToQuest) place->OpenQuestMap(int32_t(Need(exit.Value<int64_t>())));
        if (exit.Param == ToGacha) place->OpenByMenuType(World::MenuType::Gacha);
    }

    Door _recommendations;
    FailedQuest _failed;
    // Filled by the callback in Remember; Recommend uses it to tell whether another quest has been
    // drawn since.
    int64_t _startAt = 0;
    RoutineSlot _showing;
};

COMPONENT(FailedQuestTransition);
COMPONENT(QuestRecommend);
COMPONENT(QuestFailRecommendView);
COMPONENT(RecommendAfterFailure);

}

}
