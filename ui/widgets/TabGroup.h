#pragma once

#include <optional>

#include "platform/motion/Animation.h"
#include "platform/ui/Hooks.h"
#include "platform/ui/Rectangle.h"
#include "ui/widgets/Tab.h"

namespace Tovanel::UI {

// A strip of tabs of which one is selected, with a cursor that slides to it.
class TabGroup : public Component, public TakesSizeChange {
  public:
    Event<Tab&, int32_t> NotifySelectedTabChanged;

    int32_t SelectedTabIndex() const { return _selectedTabIndex; }
    Tab* SelectedTab() { return GetTab(_selectedTabIndex); }
    int32_t TabCount() { return int32_t(Tabs().size()); }
    // Null for an index that has none.
    Tab* GetTab(int32_t index);
    std::optional<int32_t> TryGetTabIndex(const Tab& tab);

    // As a tap does; without event, sound and slide.
    void SelectTab(int32_t index);
    void InitializeTabGroup(int32_t index);
    // Nothing uses it yet.
    void SetEnableTab(int32_t index, bool isEnable);

    void OnEnabled() override;
    void OnStart() override;
    void OnDisabled() override { _subscriptions.clear(); }
    void OnSizeChanged() override { PutCursorOnSelected(); }

    FIELDS(_tabs, _selectedIndexOnStart, _tabCursor, _cursorMoveDuration,
           AS(_tabChangedUISoundName, "sound"));

  protected:
    virtual void MoveCursorTo(Tab& tab);
    virtual void OnTabSelected(Tab& tab);

  private:
    const std::vector<Ref<Tab>>& Tabs();
    Tab* NeedTab(int32_t index);
    void PutCursorOnSelected();
    void FitCursor();

    // All below it where the template names none.
    std::vector<Ref<Tab>> _tabs;
    int32_t _selectedIndexOnStart = 0;
    OptionalRef<Rectangle> _tabCursor;
    float _cursorMoveDuration = 0.2414f;
    std::string _tabChangedUISoundName = "TabChanged";

    int32_t _selectedTabIndex = 0;
    Animation _moveCursorTween;
    std::vector<Subscription> _subscriptions;
};

}
