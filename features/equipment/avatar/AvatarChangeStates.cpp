/*
 * Runs the dressing screen as two states that share the controller, the sort setting, the category
 * group and the preview. The first waits for the data, sets up the preview and the tabs, and hands
 * over to the second. There a chosen category rebuilds the card list, while a clicked card changes
 * the outfit in the controller and then refreshes preview, frames and slots from it.
 */
#include "app/session/AccountAgent.h"
#include "features/equipment/avatar/AvatarCardList.h"
#include "features/equipment/avatar/AvatarCategoryGroup.h"
#include "features/equipment/avatar/AvatarChangeViewController.h"
#include "features/equipment/avatar/AvatarPreviewRenderObject.h"
#include "platform/core/Waits.h"
#include "ui/cards/sorting/SortFilterBar.h"
#include "ui/framework/UISound.h"

namespace Tovanel::UI {

namespace {

// Each key picks a comparison: master id, rarity or the time of obtaining. Hair and colour cards
// are made without a time, so they compare as equal at 0 under the last one.
const SortItemFuncs<AvatarChangeCard> s_sortItemFuncs{
    {10, [](const AvatarChangeCard& a,
            const AvatarChangeCard& b) { return Compare(a->MasterId(), b->MasterId()); }},
    {20,
     [](const AvatarChangeCard& a, const AvatarChangeCard& b) { return Compare(a->Rarity(), b->Rarity()); }},
    {50, [](const AvatarChangeCard& a,
            const AvatarChangeCard& b) { return Compare(a->ObtainedAt, b->ObtainedAt); }},
};

// The order of the cards. They are never filtered.
class AvatarChangeSortFilterSetting final : public UIBehaviour {
  public:
    const std::shared_ptr<SortFilterSetting>& Setting() {
        // Made at the first request and then shared, so the bar, the sort window and the sorting
        // of the cards all work on one object.
        if (!_setting) _setting = SortFilter::Create("AvatarChange");
        return _setting;
    }
    void ApplySortFilter(AvatarChangeCards& cards) { Setting()->Sort2.Process(cards, s_sortItemFuncs); }
    void ActivateSortFilter(bool isActive) { _shield->SetActive(!isActive); }

    const UI::FilterItemFuncs<AvatarChangeCard> FilterItemFuncs{{30, {}}, {40, {}}, {50, {}}};

    FIELDS_AFTER(UIBehaviour, _shield);

  private:
    Ref<SceneObject> _shield;
    std::shared_ptr<SortFilterSetting> _setting;
};
COMPONENT(AvatarChangeSortFilterSetting);

class AvatarChangeStateBase : public UIBehaviour {
  public:
    FIELDS_AFTER(UIBehaviour, _sortFilterBar);

  protected:
    // These are looked up anew at every call, so a state holds no reference to them between calls.
    auto& Controller() const { return Need(FindUIBehaviour<AvatarChangeViewController>()); }
    auto& Sorting() const { return Need(FindUIBehaviour<AvatarChangeSortFilterSetting>()); }
    auto& CategoryGroup() const { return Need(FindUIBehaviour<AvatarCategoryGroup>()); }
    auto& AvatarPreview() const { return Need(FindUIBehaviour<AvatarPreviewRenderObject>()); }

    Ref<SortFilterBar> _sortFilterBar;
};

// Until the outfits and the bags have come.
class AvatarChangeInitializeState final : public AvatarChangeStateBase {
  public:
    void OnStart() override {
        _sortFilterBar->SetFilterOperationEnabled(false);
        Start(Initialize());
    }

    FIELDS_AFTER(AvatarChangeStateBase, _toSelectState);

  private:
    Routine<> Initialize() {
        // CurrentAvatarSet follows the edit model, which exists only once the bag has been read.
        // If loading fails it never comes, and this state goes no further.
        co_await Until([this] { return Controller().IsInitialized(); });
        AvatarPreview().Initialize(App::AccountAgent::CurrentCharacterId(), Controller().CurrentAvatarSet());
        // Has to come before the transition, because the next state asks for the current category
        // as soon as it starts.
        CategoryGroup().Initialize();
        Transition(_toSelectState);
    }

    UITransitionDestination _toSelectState;
};
COMPONENT(AvatarChangeInitializeState);

// Trying things on.
class AvatarChangeSelectState final : public AvatarChangeStateBase, public ISortFilterSettingProperty {
    using Self = AvatarChangeSelectState;

  public:
    // Wired once for the life of the object, unlike the subscriptions in OnStart, which OnEnd
    // drops and the next start makes again.
    void OnCreated() override {
        Wire(_resetButton, Bind<&Self::OnClickResetButton>(this));
        Wire(_previewButton, [this] { AvatarPreview().ToggleInCombat(); });
    }

    // Also when the sort window has closed.
    void OnStart() override {
        _categorySelected =
            CategoryGroup().NotifySelectAvatarCategory.Add(Bind<&Self::OnSelectCategory>(this));
        _cardClicked = _cardListView->NotifyClickAvatarChangeCardView.Add(Bind<&Self::OnClickCardView>(this));
        _sortFilterBar->OnClickSortAction = WhileAlive(*this, [this] { Transition(_toSortFilterWindow); });
        // Turning the direction needs no window: the list is sorted again on the spot.
        _sortFilterBar->OnClickSortDirectionAction = Bind<&Self::SetupCardList>(this);
        _sortFilterBar->Apply(Sorting().Setting());
        // Fills the list by hand, as the category was chosen before this state subscribed. After
        // the sort window it also brings in the new order.
        OnSelectCategory(CategoryGroup().CurrentAvatarCategory());
    }

    void OnEnd() override {
        _categorySelected = {};
        _cardClicked = {};
        if (_sortFilterBar)
            _sortFilterBar->OnClickSortAction = _sortFilterBar->OnClickSortDirectionAction = {};
    }

    std::shared_ptr<SortFilterSetting> GetSortFilterSetting() override { return Sorting().Setting(); }

    FIELDS_AFTER(AvatarChangeStateBase, _toSortFilterWindow, _resetButton, _changeNote, _previewButton,
                 _cardListView, _empty);

  private:
    void OnSelectCategory(const AvatarCategoryInfo& category) {
        // Hair and colour cards can't be re-sorted by the player, yet SetupCardList still puts
        // them through the current setting.
        Sorting().ActivateSortFilter(category.CardType == AvatarCardType::Armor ||
                                     category.CardType == AvatarCardType::Accesory);
        SetupCardList();
        UpdateView();
    }

    void SetupCardList() {
        AvatarChangeCards cards = Controller().GetCards(CategoryGroup().CurrentAvatarCategory());
        Sorting().ApplySortFilter(cards);
        // Set before the early return: an empty category on the first run equals the still empty
        // _filteredCardModels and would otherwise never reach this.
        _empty->SetActive(cards.empty());
        // Compares the same card objects in the same order. A mere change of direction usually
        // differs and goes through, while an unchanged list keeps its items as they are.
        if (cards == _filteredCardModels) return;
        _filteredCardModels = cards;
        _cardListView->SetData(std::move(cards), {}, true);
    }

    // Reads everything back from the controller, so it has to run after the outfit or the list has
    // changed. Frames and slots get the same worn cards and can't disagree.
    void UpdateView() {
        const AvatarChangeCards worn = Controller().GetSelectedCards();
        _cardListView->SelectCard(worn);
        CategoryGroup().SetEquippedCards(worn);
        _resetButton->SetInteractable(Controller().IsChanged());
        _changeNote->SetActive(Controller().IsChanged());
    }

    void OnClickCardView(const AvatarChangeCard& card) {
        // A click on a card that is already worn takes it off where that is possible. The list
        // itself stays, since wearing a card doesn't move it to another category.
        Controller().SelectAvatarCard(*card);
        ShowOutfit();
        PlayUISound("SetCard");
    }

    void OnClickResetButton() {
        Controller().ResetAvatarSet();
        ShowOutfit();
    }

    void ShowOutfit() {
        AvatarPreview().UpdateCharacter(Controller().CurrentAvatarSet());
        UpdateView();
    }

    UITransitionDestination _toSortFilterWindow;
    Ref<UIButton> _resetButton, _previewButton;
    Ref<AvatarCardList> _cardListView;
    Ref<SceneObject> _empty, _changeNote;
    AvatarChangeCards _filteredCardModels;
    Subscription _categorySelected, _cardClicked;
};
COMPONENT(AvatarChangeSelectState);

}

}
