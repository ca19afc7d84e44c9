#pragma once

#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/lists/ScrollListExt.h"

namespace Tovanel::UI {

// A modal window that is one list, and stays unseen until that is filled.
class ListPopup : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    bool IsInitialized() const override { return _scrollListView->IsInitialized(); }
    void OnCloseTriggered() override { CloseWindow(); }

    FIELDS_AFTER(ModalWindowViewBase, _scrollListView, _empty, _notLoaded);

  protected:
    // Without any it shows its empty state.
    void ShowRows(size_t count) {
        _empty->SetActive(count == 0);
        _notLoaded->SetActive(false);
        ScrollListExt::Initialize(*_scrollListView, int32_t(count), Bind<&ListPopup::BuildRow>(this));
    }
    // Where the rows could not be had, or take long.
    void ShowFailure() {
        ShowRows(0);
        _empty->SetActive(false);
        _notLoaded->SetActive(true);
    }
    virtual VirtualRow* BuildRow(VirtualList& list, int index) = 0;

  private:
    Ref<VirtualList> _scrollListView;
    Ref<SceneObject> _empty, _notLoaded;
};

}
