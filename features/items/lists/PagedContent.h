#pragma once

#include "features/menus/contents/ContentBase.h"
#include "ui/widgets/RadioGroup.h"

namespace Tovanel::UI {

// A content whose pages stand behind a row of tabs. Each page is a node, and every change of page passes
// through the node of a HubState.
class PagedContent : public ContentBase {
  public:
    // The page that is shown or wanted, counted as the tabs are.
    int32_t ViewType() const { return _viewType; }
    // The page that is shown already is left and entered again.
    void ChangeViewTo(int32_t viewType);
    // Hides all others.
    void Visible(int32_t viewType);
    // Something new waits on that page. Its tab says so until the page is open.
    void MarkTab(int32_t viewType, bool hasNew);
    // True for the first page that asks after a change.
    bool PopChangeViewFlag() { return std::exchange(_flagChangeView, false); }

    void OnCreated() override;

    FIELDS_AFTER(ContentBase, _viewType, _radioGroup, _pageGroup, _tabMarks,
                 AS(_flagChangeView, "animatesFirstPage"));

  private:
    void OnSelectRadio(RadioButton&, int32_t index) { ChangeViewTo(index); }

    int32_t _viewType = 0;
    Ref<RadioGroup> _radioGroup;
    std::vector<Ref<SceneObject>> _pageGroup, _tabMarks;
    bool _flagChangeView = false;
};

// One page of it.
class ContentPage : public UIBehaviour {
  public:
    void TransitionToHub() { Transition(_toHub); }
    // False where the page has used the way back itself, and the content is to stay.
    virtual bool OnClickBackButton() { return true; }

    FIELDS_AFTER(UIBehaviour, AS(_type, "page"), _toHub);

  protected:
    PagedContent& Content() const { return Need(FindUIBehaviour<PagedContent>()); }
    // For when it has something to show.
    void ShowPage() const { Content().Visible(_type); }

  private:
    int32_t _type = 0;
    UITransitionDestination _toHub = "Hub";
};

}
