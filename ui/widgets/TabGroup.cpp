/*
 * Keeps one tab of a strip selected and a cursor on it. A tap or SelectTab makes the tab raise its
 * event, and OnTabSelected then deselects the former tab, slides the cursor, tells listeners and
 * plays the sound. InitializeTabGroup stores the index first, so this handler finds nothing new
 * and stays quiet. The tabs are gathered at first use, and subscriptions last from enabling to
 * disabling.
 */
#include "ui/widgets/TabGroup.h"

#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/motion/ObjectAnimations.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/Layout.h"
#include "ui/framework/UISound.h"

namespace Tovanel::UI {

COMPONENT(TabGroup);

const std::vector<Ref<Tab>>& TabGroup::Tabs() {
    // An empty result is not remembered: while there are no tabs, each call searches again.
    if (_tabs.empty())
        for (Tab* tab : Object().GetAllBelow<Tab>(Inactive::Include)) _tabs.emplace_back(tab);
    return _tabs;
}

Tab* TabGroup::GetTab(int32_t index) {
    // TabCount goes through Tabs, so the list is filled before it is indexed here.
    return index >= 0 && index < TabCount() ? _tabs[size_t(index)].Get() : nullptr;
}

Tab* TabGroup::NeedTab(int32_t index) {
    Tab* const tab = GetTab(index);
    if (!tab) Log::Error(Format("Do not found tab from index <{0}>", index));
    return tab;
}

std::optional<int32_t> TabGroup::TryGetTabIndex(const Tab& tab) {
    for (int32_t index = 0; index < TabCount(); ++index)
        if (GetTab(index) == &tab) return index;
    return {};
}

void TabGroup::OnEnabled() {
    // Subscribes at each enabling; OnDisabled clears the list, so no tab is heard twice.
    for (const Ref<Tab>& tab : Tabs())
        if (tab) _subscriptions.push_back(tab->OnTabSelected.Add(Bind<&TabGroup::OnTabSelected>(this)));
    PutCursorOnSelected();
}

void TabGroup::OnStart() {
    // A screen starts before its widgets do, and what it has chosen stands.
    if (Tabs().empty() || (SelectedTab() && SelectedTab()->IsOn())) return;
    Tab* const tab = GetTab(_selectedIndexOnStart);
    if (!tab) return Log::Error(Format("selected tab on start is null index<{0}>", _selectedIndexOnStart));
    // With start index 0 the stored index already matches and the handler returns early; with 2 it
    // runs in full, event and sound included.
    tab->Select();
    // Still needed when Select raised nothing, as for a disabled tab.
    _selectedTabIndex = _selectedIndexOnStart;
}

void TabGroup::SelectTab(int32_t index) {
    // The index is not set here but in OnTabSelected, so a disabled tab leaves it unchanged.
    if (index == _selectedTabIndex) return;
    if (Tab* tab = NeedTab(index)) tab->Select();
}

void TabGroup::InitializeTabGroup(int32_t index) {
    // Must use the old index, before the next line replaces it.
    if (Tab* former = SelectedTab(); former && index != _selectedTabIndex) former->Deselect();
    _selectedTabIndex = index;
    if (Tab* tab = SelectedTab()) tab->Select();
    PutCursorOnSelected();
}

void TabGroup::SetEnableTab(int32_t index, bool isEnable) {
    if (Tab* tab = NeedTab(index)) tab->SetEnable(isEnable);
}

void TabGroup::OnTabSelected(Tab& tab) {
    const std::optional<int32_t> index = TryGetTabIndex(tab);
    // Also ends the call for a tab that is not in the list.
    if (!index || *index == _selectedTabIndex) return;
    if (Tab* former = SelectedTab()) former->Deselect();
    // Set before the event, so listeners read the new index and tab from the group.
    _selectedTabIndex = *index;
    MoveCursorTo(tab);
    NotifySelectedTabChanged.Raise(tab, *index);
    PlayUISound(_tabChangedUISoundName);
}

void TabGroup::MoveCursorTo(Tab& tab) {
    if (!_tabCursor) return;
    // Brings a slide still running to its end before the next one starts from there.
    _moveCursorTween.Complete();
    // In the strip's own places: the window around it may be growing.
    SceneObject& cursor = _tabCursor->Object();
    _moveCursorTween = AnimateLocalPosition(cursor, cursor.Parent()->ToLocal(tab.Object().WorldPosition()),
                                            _cursorMoveDuration);
}

void TabGroup::PutCursorOnSelected() {
    // The rows around the strip may not have their sizes yet.
    if (_tabCursor) AfterLayout(Bind<&TabGroup::FitCursor>(this));
}

void TabGroup::FitCursor() {
    // Looked up now and not when the call was queued, since the selection may have changed before
    // layout.
    Tab* const tab = SelectedTab();
    if (!tab || !tab->Object().IsActiveInHierarchy()) return;
    // Stopped without completing: the position is set below, and a running slide would overwrite
    // it. Unlike a slide, this also fits the cursor's size to the tab.
    _moveCursorTween.Kill();
    _tabCursor->SetSizeDelta(Need(tab->Object().Get<Rectangle>()).Size());
    _tabCursor->Object().SetWorldPosition(tab->Object().WorldPosition());
}

}
