/*
 * Shows the calendars of the received login bonuses one after the other and reveals the day's
 * rewards in each. An outer window holds the list and awaits one calendar window per model, then
 * closes. The calendar window passes its model to LoginBonusMainState, whose setup builds the
 * cells and remembers today's and the next one. When the opening transition has ended, the reveal
 * uses those two cells, so setup has to be finished by then; IsInitialized reports this. The
 * transitions at the end hand the models to the two windows.
 */
#include <algorithm>

#include "data/masterdata/MasterDataTable.h"
#include "features/rewards/RewardCardView.h"
#include "features/rewards/UniversalRewardEffect.h"
#include "features/rewards/gifts/LoginBonusModel.h"
#include "platform/core/Waits.h"
#include "platform/scene/Template.h"
#include "platform/ui/LayoutGroup.h"
#include "platform/ui/controls/ScrollView.h"
#include "ui/framework/UISound.h"
#include "ui/framework/overlays/HandsRest.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/UITextReference.h"
#include "world/mediators/Asking.h"

namespace Tovanel::UI {

namespace {

constexpr const char* BackgroundFolder = "Assets/Tovanel/UI/Icons/LoginBonus/";

// One day of the calendar.
class LoginBonusContentListItemView final : public Component {
  public:
    enum class BackgroundStyle { Default, Current, Next };

    Ref<RewardCardView> viewCard;
    Ref<UITextReferenceBind> textDayNumber;
    Ref<UIAnimation> goDone;
    Ref<Graphic> background;
    Color defaultBgColor{1}, currentBgColor{1}, nextBgColor{1};
    FIELDS(viewCard, textDayNumber, goDone, background, defaultBgColor, currentBgColor, nextBgColor);

    void Setup(const LoginBonusContentModel& model) {
        // The card fills in a routine of its own; the rest of the cell is set without waiting for
        // it.
        Start(viewCard->SetupReward(model.ItemCategory, model.ItemId, model.Amount));
        textDayNumber->Format(model.LoginCount);
        goDone->Object().SetActive(model.Done);
        SetBackgroundStyle(BackgroundStyle::Default);
    }

    void Received() {
        goDone->Play("Stamp");
        PlayUISound("QuestMapStamp");
    }

    void SetBackgroundStyle(BackgroundStyle style) {
        using enum BackgroundStyle;
        background->SetColor(style == Current ? currentBgColor
                             : style == Next  ? nextBgColor
                                              : defaultBgColor);
    }
};
COMPONENT(LoginBonusContentListItemView);

// The calendar of one campaign: it marks today, reveals what today has brought and points at tomorrow.
class LoginBonusMainState final : public UIBehaviour, public IItemDetailPopupLookup {
  public:
    using Cell = LoginBonusContentListItemView;

    UITransitionDestination toItemDescription;
    Asset<Cell> templateContentItem;
    Ref<SceneObject> instanceEmphasisNow, instanceEmphasisNext;
    Ref<ScrollView> scrollRect;
    Ref<AssetRawImage> imageBackground;
    Ref<UITextReference> textHeaderText, textHeaderName;
    Ref<UITextReferenceBind> textValidPeriod;
    Ref<GridLayout> layoutContents;
    // The first covers the window while it waits.
    Ref<UIButton> skipButton, closeButton;
    // The reveal first waits secUnskippable whatever the player does, and then up to secSkippable
    // for a skip.
    float secUnskippable = 0.3f, secSkippable = 1;
    FIELDS_AFTER(UIBehaviour, toItemDescription, templateContentItem, instanceEmphasisNow,
                 instanceEmphasisNext, scrollRect, imageBackground, textHeaderText, textHeaderName,
                 textValidPeriod, layoutContents, skipButton, closeButton, secUnskippable, secSkippable);

    void OnCreated() override {
        Wire(skipButton, WhileAlive(*this, [this] { _skipRequest = true; }));
        Wire(closeButton, WhileAlive(*this, [this] { CloseWindow(); }));
        // Stays barred until RevealRoutine is through. The window also reads this flag to decide
        // what the back key does.
        closeButton->SetInteractable(false);
    }

    // Takes the model by value, because a coroutine can outlive a reference held by its caller. It
    // is kept in _model, where RevealRoutine finds the item sets later.
    Routine<> SetupRoutine(LoginBonusModel model) {
        _model = std::move(model);
        // ToLoginBonusModels has dropped receipts without a master row, so a model from there
        // finds its own row here.
        const auto& row = Data::Master().LoginBonusTable->FindOrDefault(int32_t(_model.LoginBonusGroupId));
        imageBackground->Setup(BackgroundFolder + row.BackgroundImage);
        textHeaderText->SetText(row.Caption);
        textHeaderName->SetText(row.Name);
        textValidPeriod->Format(Clock::LocalTime(_model.StartAt), Clock::LocalTime(_model.EndAt));

        int index = 0;
        for (const LoginBonusContentModel& day : ToLoginBonusContents(row, _model.NumberOfLoginBonus)) {
            Cell& cell = *Instantiate(templateContentItem, &layoutContents->Object());
            cell.viewCard->OnClick += Bind<&LoginBonusMainState::OnClickItem>(this);
            cell.Setup(day);
            // This check stands before the one for today, so that today's cell cannot be taken for
            // the next one as well. With days 1 to 7 and today 3, the turn of day 3 sets _now and
            // the turn of day 4 sets _next. When today is the last day, _next stays empty.
            if (_now && !_next) _next = &cell;
            if (day.LoginCount == _model.NumberOfLoginBonus) {
                _now = &cell;
                // Scrolls today's row to the top. The division drops the remainder and so gives
                // the row: index 9 with 4 cells in a row is row 2, and with a cell height of 100
                // and a spacing of 10 the content moves by 220. limitCount must not be 0.
                const float rowHeight = layoutContents->cellSize.y + layoutContents->spacing.y;
                scrollRect->content->SetAnchoredPosition(
                    {0, rowHeight * float(index / layoutContents->limitCount)});
            }
            ++index;
        }
        if (_now) Emphasize(*_now, *instanceEmphasisNow, Cell::BackgroundStyle::Current);
        // The window counts as initialized only when this routine has ended, so it also waits for
        // the picture.
        co_await imageBackground->Handle();
    }

    Routine<> RevealRoutine() {
        co_await Seconds(secUnskippable);
        // A tap during the first wait is not lost: it has already set _skipRequest, which is
        // looked at here.
        co_await World::HappensInTime([this] { return _skipRequest; }, secSkippable);
        // Not awaited: the first reward window can open while the mark is still there for its last
        // half second.
        CallAfter(0.5, [this] { instanceEmphasisNow->SetActive(false); }).RealTime().Target(this);

        // One window for each item set, in order. If the calendar has no cell for today, no set is
        // shown, as there would be nothing to stamp.
        for (size_t i = 0; _now && i < _model.LatestObtainedItemSets.size(); ++i) {
            if (i > 0) co_await Seconds(0.1);
            co_await OpenWindow(UniversalRewardEffectsOrder::WindowKey, this,
                                UniversalRewardEffectsOrder{_model.LatestObtainedItemSets[i]});
            // Runs once for each set, so two sets stamp the cell twice. The highlight is gone
            // after the first.
            _now->Received();
            _now->SetBackgroundStyle(Cell::BackgroundStyle::Default);
        }
        if (_next) Emphasize(*_next, *instanceEmphasisNext, Cell::BackgroundStyle::Next);
        // Who hurries through the rewards would close the calendar unread.
        co_await HandsRest();
        // The cover goes and closing is allowed together, at the very end. From here on the back
        // key closes the window instead of pressing the skip button.
        skipButton->Object().SetActive(false);
        closeButton->SetInteractable(true);
    }

    std::shared_ptr<ItemModel> GetItemModel() override { return _forItemDescription; }

  private:
    // The calendar has a single mark of each kind, which is moved under the cell. Keeping its
    // local placement gives it the same position relative to whichever cell it lands on.
    static void Emphasize(Cell& cell, SceneObject& mark, Cell::BackgroundStyle style) {
        mark.SetParent(&cell.Object(), Keep::Local);
        mark.SetActive(true);
        cell.SetBackgroundStyle(style);
    }

    void OnClickItem(const std::shared_ptr<ItemModel>& item) {
        // Stored before the transition, since GetItemModel hands out this item to whoever looks it
        // up.
        _forItemDescription = item;
        Transition(toItemDescription);
    }

    LoginBonusModel _model;
    // Today's cell and the one after it, where the calendar has them.
    Ref<Cell> _now, _next;
    // Once set it stays set. After the wait in RevealRoutine, further taps have no effect.
    bool _skipRequest = false;
    std::shared_ptr<ItemModel> _forItemDescription;
};
COMPONENT(LoginBonusMainState);

class LoginBonusStationaryState final : public ModalWindowViewBase,
                                        public ICloseTriggerReceiver,
                                        public ITransitionEndToSubWindowNodeReceiver {
  public:
    Ref<LoginBonusMainState> stateMain;
    FIELDS_AFTER(ModalWindowViewBase, stateMain);

    void SetLoginBonusOrder(const LoginBonusModel& order) { _setup = Start(stateMain->SetupRoutine(order)); }
    // False before an order has come as well as while the setup is still running.
    bool IsInitialized() const override { return _setup && !_setup->Running(); }
    void OnReceiveTransitionEndToSubWindowNode() override { Start(stateMain->RevealRoutine()); }

    // Until the day's bonus has been seen it only hurries.
    void OnCloseTriggered() override {
        if (stateMain->closeButton->Interactable()) return CloseWindow();
        // Goes through the button, so the key has the same effect as a tap: it sets _skipRequest
        // in the main state.
        stateMain->skipButton->Press();
    }

  private:
    std::optional<RoutineHandle> _setup;
};
COMPONENT(LoginBonusStationaryState);

// Unseen itself, it opens one calendar after the other.
class LoginBonusesStationaryState final : public ModalWindowViewBase,
                                          public ICloseTriggerReceiver,
                                          public ITransitionEndToSubWindowNodeReceiver {
  public:
    Door loginBonus;
    FIELDS_AFTER(ModalWindowViewBase, loginBonus);

    void SetLoginBonusesOrder(const std::vector<LoginBonusModel>& order) { _sequence = order; }
    bool IsInitialized() const override { return _sequence.has_value(); }
    void OnReceiveTransitionEndToSubWindowNode() override { Start(ShowAll()); }
    // Between two calendars the back key is not to reach the field.
    void OnCloseTriggered() override {}

  private:
    Routine<> ShowAll() {
        co_await NextFrame();
        // The loop holds a reference into _sequence while a calendar is open, so the list must not
        // be replaced before ShowAll has ended.
        for (const LoginBonusModel& model : *_sequence) co_await OpenWindow(loginBonus, this, model);
        CloseWindow();
    }

    std::optional<std::vector<LoginBonusModel>> _sequence;
};
COMPONENT(LoginBonusesStationaryState);

struct LoginBonusOpenTransition : ModalWindowWithArgTransition {
    // Hands over the model that the window was opened with. Until this has happened _setup is
    // empty and the window does not count as initialized.
    void OnStart() override {
        ModalWindowTransition::OnStart();
        Need(ISet<LoginBonusStationaryState>()).SetLoginBonusOrder(Need(TrySourceValue<LoginBonusModel>()));
    }
};
COMPONENT(LoginBonusOpenTransition);

struct LoginBonusesOpenTransition : ModalWindowWithArgTransition {
    void OnStart() override {
        ModalWindowTransition::OnStart();
        // The value is looked up by its type, so the caller has to open the window with exactly
        // such a vector, not with a single model.
        Need(ISet<LoginBonusesStationaryState>())
            .SetLoginBonusesOrder(Need(TrySourceValue<std::vector<LoginBonusModel>>()));
    }
};
COMPONENT(LoginBonusesOpenTransition);

}

}
