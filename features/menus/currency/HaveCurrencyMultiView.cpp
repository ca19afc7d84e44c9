/*
 * Shows several currencies in a limited number of places, and turns pages when they don't all fit.
 * The item views are spread over the nodes once, at creation; Setup then gives the first of them
 * their items, asks for the amounts and builds the fading sequence. Answers come back through
 * ApplyValue, which finds the view by its item. Slot, node and page all follow from a view's
 * index, so the order of the values decides where each appears.
 */
#include "features/menus/currency/HaveCurrencyMultiView.h"

#include "platform/ui/CanvasAnimations.h"
#include "ui/cards/ItemModel.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/Gauge.h"

namespace Tovanel::UI {

using Types::ItemCategory;

COMPONENT(HaveCurrencyItemView);
COMPONENT(HaveCurrencyMultiView);

namespace {

constexpr double PageSeconds = 2;

}

void HaveCurrencyItemView::OnCreated() { Wire(_button, Bind<&HaveCurrencyItemView::OnClick>(this)); }

void HaveCurrencyItemView::Setup(const ItemValue& item, OwnedAmount amount) {
    _itemAmount = amount;
    // The number must not run from one currency's amount to another's. This has to stand before
    // the exchange below, which overwrites the former item.
    if (item != _item) Need(_text->Object().Get<RunningNumber>()).Forget();
    RunAmount(*_text, amount);
    _storeMark->SetActive(item.Category == ItemCategory::RozizIvuvo);
    // The icon is set up only when the item changes, not with each new amount.
    if (std::exchange(_item, item) != item)
        UiItem::Setup(*_imageIcon, UiItem::SmallIconPathOrSprite(item.Category, item.Id));
}

void HaveCurrencyItemView::OnClick() {
    if (_item.Category == ItemCategory::RozizIvuvo) {
        OpenPurchaseWindow(PurchaseWindowFrom);
    } else {
        ShowWindow("OtherDescriptionUI", this);
    }
}

OtherItemOrder HaveCurrencyItemView::GetOtherItemOrder() {
    const int64_t* const known = _itemAmount.IfKnown();
    // An unknown amount is passed on as 0.
    return {std::make_shared<OtherItemModel>(_item.Category, _item.Id, known ? *known : 0, true)};
}

bool HaveCurrencyMultiView::ComesBefore(const ItemValue& x, const ItemValue& y) {
    // Priority decides first and the id only within the same priority: a guild coin with id 50
    // comes before an item of a third category with id 3.
    const auto key = [](const ItemValue& item) {
        const int priority = item.Category == ItemCategory::RozizIvuvo  ? 0
                             : item.Category == ItemCategory::GuildCoin ? 1
                                                                        : 2;
        return std::pair(priority, item.Id);
    };
    return key(x) < key(y);
}

void HaveCurrencyMultiView::OnCreated() {
    for (size_t i = 0; i < _haveCurrencyItems.size(); ++i) {
        // With 3 nodes, views 0, 3 and 6 share the first. The maximum avoids a remainder by zero;
        // without nodes, at() fails instead.
        _haveCurrencyItems[i]->Object().SetParent(
            &_nodes.at(i % std::max<size_t>(_nodes.size(), 1))->Object(), Keep::Local);
        _haveCurrencyItems[i]->PurchaseWindowFrom = _purchaseWindowFrom;
    }
    FlipItemSet(0);
}

void HaveCurrencyMultiView::Setup(const std::vector<ItemValue>& values) {
    Initialize();
    _slotsInUse = std::min(values.size(), _haveCurrencyItems.size());
    // Every view has its item before the first request goes out, so an answer that comes at once
    // can't match an item left from the former setup. Values beyond the number of views are
    // dropped.
    for (size_t i = 0; i < _slotsInUse; ++i) _haveCurrencyItems[i]->Setup(values[i], {});
    for (size_t i = 0; i < _slotsInUse; ++i) UpdateCurrency(values[i].Category, values[i].Id);
    FlipItemSet(0);

    // The former sequence would go on turning pages beside the new one.
    _sequence.Kill();
    _group->SetAlpha(0);
    _sequence = MakeSequence().Target(this).Append(AnimateAlpha(*_group, 1, _easeInTime).Ease(_easeInType));
    if (_slotsInUse <= _nodes.size()) return;
    // Rounded up: 7 slots on 3 nodes give (7 + 2) / 3 = 3 pages.
    const size_t pages = (_slotsInUse + _nodes.size() - 1) / _nodes.size();
    // The page turns while the group is invisible, and the next round begins with the fade in.
    // After page 2 of 3 comes (2 + 1) % 3 = 0.
    _sequence.AppendInterval(PageSeconds)
        .Append(AnimateAlpha(*_group, 0, _easeOutTime).Ease(_easeOutType))
        .AppendCallback([this, pages] { FlipItemSet((_page + 1) % pages); })
        .Loops(-1);
}

void HaveCurrencyMultiView::FlipItemSet(size_t page) {
    _page = page;
    // With 3 nodes, view 4 is on page 4 / 3 = 1. Unused views are switched off on every page; at
    // creation no slot is in use, so that covers all of them.
    for (size_t i = 0; i < _haveCurrencyItems.size(); ++i)
        _haveCurrencyItems[i]->Object().SetActive(i < _slotsInUse && i / _nodes.size() == page);
}

void HaveCurrencyMultiView::ApplyValue(ItemCategory category, int32_t masterId, OwnedAmount amount) {
    const ItemValue item{category, masterId};
    // An answer for a currency that is no longer shown finds no view and changes nothing.
    for (size_t i = 0; i < _slotsInUse; ++i)
        if (_haveCurrencyItems[i]->Item() == item) return _haveCurrencyItems[i]->Setup(item, amount);
}

}
