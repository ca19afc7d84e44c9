/*
 * Fills the visible parts of the shop pages: banners, the description, pictures, ware cells and
 * the shelf tabs. A Setup overwrites what its component showed before, since a component can be
 * given another shop or ware later. Banners and cells keep what they were given and pass it to
 * their click handler, while the pages decide what a click leads to.
 */
#include "features/shop/ShopViews.h"

#include "data/masterdata/MasterDataTable.h"
#include "ui/cards/MasterDataTableUtility.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

COMPONENT(ShopListItemView);
COMPONENT(ShopDescriptionView);
COMPONENT(ShopContentIcon);
COMPONENT(ShopContentListItemView);
COMPONENT(ShopContentTabs);

namespace {

const std::string BannerFolder = "Assets/Tovanel/UI/Icons/Shop/Banner/",
                  ThumbnailFolder = "Assets/Tovanel/UI/Icons/Shop/Thumbnail/";

const Data::ShopContentTable& Contents() { return *Data::Master().ShopContentTable; }

}

void ShopListItemView::Setup(const Types::Shop& shop) {
    // Kept for OnClick, which hands a copy of it to the handler.
    _model = shop;
    const auto& record = MasterShopTable::Find(int32_t(shop.MasterShopId));
    Show(record.Name, BannerFolder + record.Banner, shop.EventSchedule, shop.ContentStop);
}

void ShopDescriptionView::Setup(const Types::Shop& shop) {
    const std::string& description = MasterShopTable::Find(int32_t(shop.MasterShopId)).Description;
    text->SetText(description);
    Object().SetActive(!description.empty());
}

// Takes the ware by value, as the routine is still running after its caller has moved on.
Routine<> ShopContentIcon::SetupRoutine(Types::ShopContent model) {
    const auto* const row = Contents().Find(int32_t(model.MasterShopContentId));
    _fadeGroup->SetAlpha(row ? 1 : 0);
    if (!row) co_return;
    const std::vector<SetElement> elements = Shop::ConvertToSetElements(model);
    const bool isSet = row->ItemCategory == Types::ShopItemCategory::SetItem;
    // A thumbnail of its own wins over the card. With neither thumbnail nor elements, the card,
    // the amount and the frame are all off.
    const bool showsCard = row->Thumbnail.empty() && !elements.empty();
    _viewOne->Object().SetActive(showsCard);
    _textAmount->Object().SetActive(showsCard && isSet);
    _setFrame->SetActive(!row->Thumbnail.empty());
    if (!row->Thumbnail.empty()) _viewSet->Setup(ThumbnailFolder + row->Thumbnail);
    if (!showsCard) co_return;

    const SetElement& first = elements.front();
    _textAmount->SetText(std::to_string(first.Amount));
    // The cell may have shown another ware, and this one may have no card.
    _viewOne->Release();
    // A set whose first element counts 3 passes 3; a ware that is no set passes 0.
    co_await _viewOne->SetupReward(first.ItemCategory, first.ItemId, isSet ? first.Amount : 0);
}

void ShopContentListItemView::OnCreated() {
    // Wired once, but _model is read at the click, so a cell that was set up again reports its
    // present ware.
    Wire(_button, WhileAlive(*this, [this] { OnClickHandler(_model); }));
}

void ShopContentListItemView::Setup(ShopContentModelPtr src, OwnedAmount haveCurrencyItem) {
    _model = src;
    _icon.Start(*this, _viewOneCard->SetupRoutine(src->Content));
    _textName->SetText(src->Name());

    const ItemValue currency = src->Currency();
    UiItem::Setup(*_viewCostIcon, UiItem::SmallIconPathOrSprite(currency.Category, currency.Id));
    _textCostValue->Format(src->Price());
    _textCostValue->SetColor(haveCurrencyItem.IsShortOf(src->Price()) ? _colorCostBad : _colorCostGood);

    _held->SetActive(src->IsHeld());
    _stock->SetActive(src->Stock() > 0);
    _textStockStatus->Format(src->Stock(), src->Content.PaymentCountLimit);

    const std::string unavailable = src->UnavailableText();
    _overlay->SetActive(!unavailable.empty());
    _textDisable->SetText(unavailable);
}

void ShopContentTabs::OnCreated() { _radioGroup->OnSelect += Bind<&ShopContentTabs::OnSelect>(this); }

void ShopContentTabs::Setup(const std::vector<int32_t>& groupIds) {
    using Group = Data::ShopContentTable::ContentGroup;
    const std::vector<Group>& known = Contents().groups;
    _groups.clear();
    // The ids come from the wares, and those the master table does not know get no tab.
    for (const int32_t id : groupIds)
        if (auto* const group = FirstWith(known, &Group::Id, id)) _groups.push_back(*group);
    std::ranges::stable_sort(_groups, std::greater(), &Group::ViewPriority);

    // The buttons are a given number and none is made here: with 2 groups and 4 buttons the first
    // two are named and shown, the others hidden.
    for (size_t i = 0; i < _radioButtons.size(); ++i) {
        SceneObject& tab = _radioButtons[i]->Object();
        tab.SetActive(i < _groups.size());
        // Inactive ones are searched too, because the bar may still be hidden from a shop with a
        // single group.
        if (i < _groups.size()) Need(tab.GetBelow<TextElement>(Inactive::Include)).SetText(_groups[i].Name);
    }
    _radioGroup->Select(0);
    Object().SetActive(_groups.size() > 1);
}

int32_t ShopContentTabs::GetGroupId(int32_t index) const {
    // The cast makes a negative index too large, so it gives -1 as well.
    return size_t(index) < _groups.size() ? _groups[size_t(index)].Id : -1;
}

}
