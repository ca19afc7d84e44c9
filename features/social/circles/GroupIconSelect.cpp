/*
 * Shows a grid of the icons from the master data and lets the player choose one. Whoever opens it
 * sets the current icon, which fills the list and places the cursor; a tap on a row then moves the
 * cursor and the pending choice. The apply button turns that choice into the answer, while the
 * other ways of closing leave the answer alone.
 */
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Social.h"
#include "features/social/circles/Circles.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/lists/GridLayoutListViewController.h"

namespace Tovanel::UI {

namespace {

using GroupIconModel = Data::GroupIconTable::GroupIconRecord;

class GroupIconListItem final : public ListViewItem<GroupIconModel> {
  public:
    Delegate<void(const GroupIconModel&)> OnClickAction;

    void Setup(const GroupIconModel& model) override {
        ListViewItem::Setup(model);
        _iconView->Setup(model.Icon);
    }
    void OnCreated() override {
        // Asks for the model at the time of the tap, so a row that was set up anew reports what it
        // shows now.
        Wire(_button, [this] { OnClickAction(Data()); });
    }

    FIELDS(_button, _iconView);

  private:
    Ref<UIButton> _button;
    Ref<AssetImage> _iconView;
};

class GroupIconListViewController final
    : public GridLayoutListViewController<GroupIconModel, GroupIconListItem> {};

// Chooses the icon of a party or a group. Closed without its button, it answers with the one it was given.
class GroupIconSelectStationary final : public ModalWindowViewBase,
                                        public ICloseTriggerReceiver,
                                        public IGroupIconIdGet,
                                        public IGroupIconIdSet {
  public:
    bool IsInitialized() const override { return _isInitialized; }
    void OnCloseTriggered() override { CloseWindow(); }
    int32_t GetGroupIconId() override { return _srcIconId; }

    void SetGroupIconId(int32_t src) override {
        // Normalized before it is kept, so cancelling also gives back the normalized id.
        _srcIconId = GroupUtility::NormalizeGroupIconId(src);
        // Filled before the cursor moves, because MoveCursor asks the list for the position of a
        // row.
        _listViewController->SetData(Models());
        MoveCursor(_srcIconId);
        _isInitialized = true;
    }

    void OnCreated() override {
        Wire(_applyButton, [this] {
            _srcIconId = _nowIconId;
            CloseWindow();
        });
        Wire(_cancelButton, [this] { CloseWindow(); });
        _listViewController->BuildItemFunc = [this](const GroupIconListItem& original, SceneObject& parent) {
            GroupIconListItem* const item = Instantiate(original, &parent);
            item->OnClickAction = [this](const GroupIconModel& model) { MoveCursor(model.ID); };
            return item;
        };
    }

    FIELDS_AFTER(ModalWindowViewBase, AS(_listViewController, "iconList"), _cursor, _applyButton,
                 _cancelButton);

  private:
    static const std::vector<GroupIconModel>& Models() { return Data::Master().GroupIconTable->items; }

    void MoveCursor(int32_t iconId) {
        _nowIconId = iconId;
        const auto model = std::ranges::find(Models(), iconId, &GroupIconModel::ID);
        // The position in the table is the position in the grid. With the ids 3, 5 and 8, id 5
        // gives index 1; an id that isn't found puts the cursor on the first icon.
        const int32_t index = model == Models().end() ? 0 : int32_t(model - Models().begin());
        _cursor->SetAnchoredPosition(_listViewController->ItemPosition(index));
    }

    Ref<GroupIconListViewController> _listViewController;
    Ref<Rectangle> _cursor;
    Ref<UIButton> _applyButton, _cancelButton;

    bool _isInitialized = false;
    // The first is the answer, the second the icon under the cursor. They differ until the apply
    // button copies one to the other.
    int32_t _srcIconId = 0, _nowIconId = 0;
};

COMPONENT(GroupIconListItem);
COMPONENT(GroupIconListViewController);
COMPONENT(GroupIconSelectStationary);

}

}
