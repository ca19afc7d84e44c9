/*
 * Builds the pages from which stamps or emotes are chosen. The rows of the master data are first
 * turned into plain page and slot models, so that both kinds share the same views. Initialize then
 * makes one toggle and one page for each model, and a tapped slot's id travels through the page's
 * delegate to OnInputCallback. Toggles and pages are matched by index alone, so they must be
 * created in the same order.
 */
#include "features/chat/input/LauncherWindow.h"

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Social.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

namespace {

struct LauncherSlotModel {
    int32_t Id;
    std::string Icon;
};

struct LauncherPageModel {
    std::string Icon;
    std::vector<LauncherSlotModel> Slots{};
};

// The two member pointers name the icon field in each table's records, which lets one function
// read both tables. A category without items still gives a page, with no slots.
template <class Table, class Category, class Item>
std::vector<LauncherPageModel> PagesOf(const Table& table, std::string Category::* categoryIcon,
                                       std::string Item::* icon) {
    std::vector<LauncherPageModel> pages;
    for (const Category& category : table.categories) {
        LauncherPageModel& page = pages.emplace_back(category.*categoryIcon);
        for (const Item& item : table.GetItems(category.ID)) page.Slots.push_back({item.ID, item.*icon});
    }
    return pages;
}

std::vector<LauncherPageModel> CreateLauncherPages(LauncherWindow::SourceType source) {
    using Stamps = Data::StampTable;
    using Emotions = Data::EmotionTable;
    const Data::MasterDataTable& rows = Data::Master();
    if (source == LauncherWindow::SourceType::Stamp)
        return PagesOf(*rows.StampTable, &Stamps::StampCategoryRecord::Sprite, &Stamps::StampRecord::Sprite);
    return PagesOf(*rows.EmotionTable, &Emotions::EmotionCategory::Icon, &Emotions::Emotion::Icon);
}

// One stamp or emote.
class LauncherSlotEvent final : public Component {
  public:
    void Setup(const LauncherSlotModel& model, Delegate<void(int32_t)> onClick) {
        _id = model.Id;
        _view->Setup(model.Icon);
        Wire(_button, [this, onClick] { onClick(_id); });
    }
    int32_t SlotId() const { return _id; }

    FIELDS(_view, _button);

  private:
    Ref<AssetImage> _view;
    Ref<UIButton> _button;
    int32_t _id = 0;
};
COMPONENT(LauncherSlotEvent);

}

// The slots of one category.
class LauncherPageView final : public Component {
  public:
    void SetupModel(const LauncherPageModel& src, Delegate<void(int32_t)> onClick, bool slotActive) {
        for (const LauncherSlotModel& model : src.Slots) {
            // Slots are added to those already there, so a page is to be set up once.
            LauncherSlotEvent& slot = *_slots.emplace_back(Instantiate(_slotTemplate, &Object()));
            slot.Setup(model, onClick);
            slot.Object().SetActive(slotActive);
        }
    }

    void EnableSlot(int32_t id, bool enable) {
        // The search doesn't stop at the first match: every slot with this id is switched.
        for (const Ref<LauncherSlotEvent>& slot : _slots)
            if (slot->SlotId() == id) slot->Object().SetActive(enable);
    }

    FIELDS(_slotTemplate);

  private:
    Asset<LauncherSlotEvent> _slotTemplate;
    std::vector<Ref<LauncherSlotEvent>> _slots;
};
COMPONENT(LauncherPageView);
COMPONENT(LauncherWindow);

void LauncherWindow::Initialize() {
    // OnEnabled and EnableSlot both call this; whichever comes first builds the pages, and later
    // calls return here.
    if (std::exchange(_isInitialized, true)) return;
    const auto onTapSlot = WhileAlive(*this, [this](int32_t id) { OnInputCallback.Raise(id); });
    for (const LauncherPageModel& model : CreateLauncherPages(_source)) {
        // Taken before the page is added, so it is the new page's own index: 0 for the first
        // category, 1 for the second.
        const int index = int(_viewPages.size());
        ClickableToggle& toggle =
            *_categoryToggles.emplace_back(Instantiate(_categoryIconTemplate, &_pagination->Object()));
        toggle.SetGroup(_pagination.Get());
        toggle.OnClicked = WhileAlive(*this, [this, index] { _pagingView->GoTo(index); });
        Need(toggle.Object().GetBelow<AssetImage>(Inactive::Include)).Setup(model.Icon);

        SceneObject& page = *Instantiate(*_pageTemplate, &Object());
        _pagingView->Append(page);
        // With _preenabledSlot false, all slots start hidden and appear one by one through
        // EnableSlot.
        _viewPages.emplace_back(page.Get<LauncherPageView>())->SetupModel(model, onTapSlot, _preenabledSlot);
    }
}

// The icons also follow a page that is turned by hand.
void LauncherWindow::OnUpdate() {
    // Set silently, so that following the page isn't taken for a click that turns it. Without
    // categories there is no toggle to set.
    if (!_categoryToggles.empty()) _categoryToggles[size_t(_pagingView->CurrentPage())]->SetSilently(true);
}

void LauncherWindow::EnableSlot(int32_t id, bool enable) {
    // The pages must exist first: a slot built afterwards would start from _preenabledSlot, and
    // this change would be lost.
    Initialize();
    for (const Ref<LauncherPageView>& page : _viewPages) page->EnableSlot(id, enable);
}

}
