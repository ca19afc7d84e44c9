/*
 * Carries one shared SortFilterSetting from a list through its editors and back. A window in
 * between takes the setting, clears its dirty flag and moves on to the sort or the filter editor
 * by EditType. The editor builds its rows from the setting and writes to it only when the player
 * applies, which also raises dirty and saves. The closing transition reads that flag and reports
 * it to the list twice, as it begins and when it has ended.
 */
#include "platform/scene/Template.h"
#include "platform/ui/controls/Toggle.h"
#include "ui/cards/sorting/FilterGroupView.h"
#include "ui/cards/sorting/SortFilterBar.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"

namespace Tovanel::UI {

namespace {

struct SortFilterSettingEditTransition : OrderTransition<&ISortFilterSettingProperty::GetSortFilterSetting,
                                                         &ISortFilterSettingSet::SetSortFilterSetting> {};
COMPONENT(SortFilterSettingEditTransition);

// A window that nobody sees: it opens the editor that the setting asks for, and closes with it.
class SortFilterMediationState final : public UIBehaviour,
                                       public ISortFilterSettingProperty,
                                       public ISortFilterSettingSet,
                                       public ISubWindowFailedReceiver {
  public:
    // Without a setting there is nothing to edit, so the window closes before anything reads it.
    void SetSortFilterSetting(std::shared_ptr<SortFilterSetting> src) override {
        _setting = std::move(src);
        if (!_setting) return CloseWindow();
        // The setting outlives the editor: a flag left from an earlier visit would report a change
        // though the player only closed the window.
        _setting->dirty = false;
        // Whatever is not Filter goes to the sort editor. Both destinations have to be filled in,
        // since Transition does nothing for an empty one.
        Transition(_setting->EditType == EditType::Filter ? _toFilterEdit : _toSortEdit);
    }
    std::shared_ptr<SortFilterSetting> GetSortFilterSetting() override { return _setting; }
    // Without this, a failed editor would leave the unseen window standing over the list.
    void OnSubWindowFailed() override { CloseWindow(); }

    FIELDS_AFTER(UIBehaviour, _toSortEdit, _toFilterEdit);

  private:
    UITransitionDestination _toSortEdit, _toFilterEdit;
    std::shared_ptr<SortFilterSetting> _setting;
};
COMPONENT(SortFilterMediationState);

// Tells the list whether anything was applied.
class SortFilterSettingEditExitTransition final : public ModalWindowWithArgTransition {
  public:
    // The flag is read once here, so both reports carry the same value even if the setting changes
    // in between. A missing source or setting counts as unchanged.
    void OnStart() override {
        auto* const source = GetSourceParentUIBehaviour<ISortFilterSettingProperty>();
        const auto setting = source ? source->GetSortFilterSetting() : nullptr;
        _isDirty = setting && setting->dirty;
        // Cleared on each start, so that a transition that runs again reports its end again.
        _hasEnded = false;
        if (auto* list = ISet<ISortFilterSettingExitTransitionBeginHandler>())
            list->OnSortFilterSettingExitTransitionBegin(_isDirty);
        ModalWindowTransition::OnStart();
    }

    bool IsFinished() override {
        if (!ModalWindowTransition::IsFinished()) return false;
        // IsFinished can be asked again after it was true. The flag is raised before the list is
        // called, so the end is reported once for each start.
        if (std::exchange(_hasEnded, true)) return true;
        if (auto* list = ISet<ISortFilterSettingExitTransitionEndHandler>())
            list->OnSortFilterSettingExitTransitionEnd(_isDirty);
        return true;
    }

  private:
    bool _isDirty = false, _hasEnded = false;
};
COMPONENT(SortFilterSettingEditExitTransition);

// What the two editors share: nothing reaches the setting before the player applies it.
class EditorState : public ModalWindowViewBase, public ISortFilterSettingSet, public ICloseTriggerReceiver {
  public:
    void OnCreated() override {
        Wire(_applyButton, Bind<&EditorState::OnClickApply>(this));
        Wire(_closeButton, Bind<&EditorState::OnCloseTriggered>(this));
    }
    // The setting must not be null, as Show gets it dereferenced. The layout comes after Show,
    // because Show adds the rows that it has to measure.
    void SetSortFilterSetting(std::shared_ptr<SortFilterSetting> src) override {
        _setting = std::move(src);
        Show(*_setting);
        LayoutNow(Object());
    }
    bool IsInitialized() const override { return _setting != nullptr; }
    void OnCloseTriggered() override { CloseWindow(); }

    FIELDS_AFTER(ModalWindowViewBase, _content, _applyButton, _closeButton);

  protected:
    virtual void Show(const SortFilterSetting& setting) = 0;
    // False where nothing is chosen.
    virtual bool AssignTo(SortFilterSetting& setting) const = 0;

    Ref<Rectangle> _content;

  private:
    // Applying an unchanged choice also raises dirty, as nothing is compared with the old values.
    // Where AssignTo returns false, the setting is neither marked nor saved, and the window closes
    // all the same.
    void OnClickApply() {
        if (AssignTo(*_setting)) {
            _setting->dirty = true;
            SortFilter::Save(*_setting);
        }
        CloseWindow();
    }

    Ref<UIButton> _applyButton, _closeButton;
    std::shared_ptr<SortFilterSetting> _setting;
};

class SortEditMainState final : public EditorState {
  public:
    FIELDS_AFTER(EditorState, _templateSortItem, _toggleGroup, _grid);

  private:
    // Keeps the id beside its toggle, since skipped items make the index here differ from the one
    // in Sort2.Items().
    struct Choice {
        Ref<Platform::Toggle> Toggle;
        int32_t Id;
    };

    void Show(const SortFilterSetting& setting) override {
        // The rows are placed within _content, so its size has to be settled before the first one.
        LayoutNow(Object());
        for (const SortItem& item : setting.Sort2.Items()) {
            if (item.Invisible) continue;
            Toggle& toggle = *Instantiate(_templateSortItem, &_content->Object());
            SceneObject& row = toggle.Object();
            Need(row.GetBelow<TextElement>()).SetText(SortFilter::DisplayText(item.Name));
            toggle.SetSilently(item.id == setting.Sort2.Value().id);
            toggle.SetGroup(_toggleGroup.Get());
            // The count of choices so far is the row's place, so hidden items leave no gap: of A,
            // hidden B and C, A gets place 0 and C place 1. Each row sets the fixed size anew, and
            // the last one's value stays.
            Need(_content->Object().Get<LayoutElement>())
                .SetFixed(1, PlaceInGrid(Need(row.Get<Rectangle>()), *_content, _choices.size(), _grid));
            _choices.push_back({toggle, item.id});
        }
    }

    // Only the id is replaced, and the direction is kept: with id 2 reversed, choosing 5 gives id
    // 5, still reversed.
    bool AssignTo(SortFilterSetting& setting) const override {
        for (const Choice& choice : _choices) {
            if (!choice.Toggle->IsOn()) continue;
            setting.Sort2.Set(SortValue{choice.Id, setting.Sort2.Value().Reverse});
            return true;
        }
        return false;
    }

    Asset<Toggle> _templateSortItem;
    Ref<ToggleGroup> _toggleGroup;
    // Only the grid numbers of this group are of use here; unless authored otherwise, they make
    // three columns of 280 by 96.
    FilterGroup _grid;
    std::vector<Choice> _choices;
};
COMPONENT(SortEditMainState);

class FilterEditMainState final : public EditorState {
  public:
    FIELDS_AFTER(EditorState, _groupTemplate);

  private:
    void Show(const SortFilterSetting& setting) override {
        const FilterSetting& filter = setting.Filter;
        // Maps each view to its group: if group 1 of three is invisible, this holds 0 and 2, and
        // view 1 shows group 2.
        std::vector<size_t> shown;
        for (size_t i = 0; i < filter.Groups().size(); ++i) {
            if (filter.Groups()[i].Invisible) continue;
            shown.push_back(i);
            _groupViews.emplace_back(Instantiate(_groupTemplate, &_content->Object()));
        }
        // The groups place their elements by their own width.
        LayoutNow(Object());
        // Counts on Groups() and Values() running in parallel, index for index.
        for (size_t i = 0; i < shown.size(); ++i)
            _groupViews[i]->Setup(filter.Groups()[shown[i]], filter.Values()[shown[i]]);
    }

    // Invisible groups have no view, so nothing is set for them here. The result is true even
    // where no element is chosen, since an empty filter is a choice too.
    bool AssignTo(SortFilterSetting& setting) const override {
        for (const Ref<FilterGroupView>& view : _groupViews) setting.Filter.Set(std::vector{view->Value()});
        return true;
    }

    Asset<FilterGroupView> _groupTemplate;
    std::vector<Ref<FilterGroupView>> _groupViews;
};
COMPONENT(FilterEditMainState);

}

}
