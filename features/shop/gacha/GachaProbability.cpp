/*
 * Shows how likely each prize of a gacha is, as one flat list in a popup. GachaIdTransition hands
 * over the id, and Load fetches the rates, which ToRows flattens into rows that are a note, a
 * heading or a prize. BuildRow lets the kind of a row pick the template, and the view on it
 * unpacks that same kind. A press on a weapon travels back through OnClickAction, and its model is
 * kept for whoever looks it up by GetItemModel.
 */
#include <variant>

#include "app/session/ProcessingScreen.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/shop/gacha/Gacha.h"
#include "platform/text/TextElement.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/cards/CardViewBase.h"
#include "ui/cards/ItemModel.h"
#include "ui/cards/UiCommonText.h"
#include "ui/framework/windows/ListPopup.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "world/mediators/Asking.h"
#include "world/mediators/shops/GachaMediator.h"

namespace Tovanel::UI {

namespace {

constexpr int32_t NoteTextId = 10151001, FirstRarityTextId = 10010000;

std::string Percent(int64_t probability) { return Gacha::ProbabilityStr10000(probability, 4) + "%"; }

// The note at the top, a rarity's heading or a prize; in the order of the list's templates.
struct RarityHeading {
    Types::Rarity Rarity;
    int64_t Probability;
};
using ListItemModel = std::variant<std::string, RarityHeading, Types::GachaItemProbability>;

// Rates for rarity 3 with two prizes and rarity 5 with one give six rows: the note, heading 5 and
// its prize, heading 3 and its two. A rarity without prizes still gets its heading.
std::vector<ListItemModel> ToRows(std::vector<Types::GachaRarityProbability> rates) {
    std::ranges::stable_sort(rates, std::greater(), &Types::GachaRarityProbability::Rarity);
    std::vector<ListItemModel> rows{UiCommunicationText::Reference(NoteTextId)};
    for (const Types::GachaRarityProbability& rate : rates) {
        rows.push_back(RarityHeading{rate.Rarity, rate.Probability});
        rows.insert(rows.end(), rate.GachaItemProbabilities.begin(), rate.GachaItemProbabilities.end());
    }
    return rows;
}

class ListItemView : public Component {
  public:
    Delegate<void(std::shared_ptr<ItemModel>)> OnClickAction;

    // The model must hold the kind this view is made for, since std::get throws
    // std::bad_variant_access on any other.
    virtual void Setup(const ListItemModel& model) = 0;
};

class ListItemViewNote final : public ListItemView {
  public:
    Ref<TextElement> text;
    FIELDS(text);

    void Setup(const ListItemModel& model) override { text->SetText(std::get<std::string>(model)); }
};
COMPONENT(ListItemViewNote);

class ListItemViewRarity final : public ListItemView {
  public:
    Ref<TextElement> text;
    FIELDS(text);

    void Setup(const ListItemModel& model) override {
        const auto& [rarity, probability] = std::get<RarityHeading>(model);
        // The text ids follow the numbers of the rarities: a rarity of value 3 takes 10010003.
        text->SetText(UiCommonText::Reference(FirstRarityTextId + int32_t(rarity)) + "：" +
                      Percent(probability));
    }
};
COMPONENT(ListItemViewRarity);

// Empty for what is no weapon.
class ListItemViewItem final : public ListItemView {
  public:
    void Setup(const ListItemModel& model) override {
        const auto& prize = std::get<Types::GachaItemProbability>(model);
        const int32_t id = int32_t(prize.MasterItemId);
        // Only a weapon is looked up, so a prize of another category never matches a weapon that
        // has the same id.
        const auto* const row = prize.ItemCategory == Types::ItemCategory::Weapon
                                    ? Data::Master().WeaponTable->Find(id)
                                    : nullptr;
        _elementRoot->SetActive(row);
        // Set anew on each Setup, to null where there is no weapon, because a press hands on
        // whatever is held here.
        _weapon = row ? Need(CardModelBuilder::Get()).GetWeaponCardModel(id) : nullptr;
        if (!row) return;
        _textName->SetText(row->Name);
        _textProbability->SetText(Percent(prize.Probability));
        // A weapon that is in the table but has no card model keeps its name and chance and loses
        // only the card and the class icon.
        _card->Object().SetActive(bool(_weapon));
        _imageCategory->SetEnabled(bool(_weapon));
        if (!_weapon) return;
        const auto& visual = _weapon->Visual;
        _card->SetFace(
            {{visual.CardBackground, visual.CardFrame, visual.Category}, _weapon->WeaponIconPath()});
        _imageCategory->SetSprite(visual.WeaponClassIcon);
    }

    void OnCreated() override {
        Wire(_button, WhileAlive(*this, [this] {
                 if (_weapon) OnClickAction(std::make_shared<WeaponItemModel>(_weapon));
             }));
    }

    FIELDS(_elementRoot, _button, _card, _imageCategory, _textName, _textProbability);

  private:
    Ref<SceneObject> _elementRoot;
    Ref<UIButton> _button;
    Ref<CardViewBase> _card;
    Ref<Image> _imageCategory;
    Ref<TextElement> _textName, _textProbability;

    std::shared_ptr<WeaponCardModel> _weapon;
};
COMPONENT(ListItemViewItem);

// Lists what a gacha can bring, the rarest first, and how likely each is.
class GachaProbabilityStationaryState final : public ListPopup, public IItemDetailPopupLookup {
    using Self = GachaProbabilityStationaryState;

  public:
    void SetGachaId(int64_t gachaId) { Start(Load(gachaId)); }
    std::shared_ptr<ItemModel> GetItemModel() override { return _itemModel; }

    FIELDS_AFTER(ListPopup, _toDescription);

  private:
    Routine<> Load(int64_t gachaId) {
        Busy busy;
        World::Receiver<World::GachaMediator> gachas;
        gachas.Register();
        const auto rates =
            co_await World::Loaded(Ask(gachas->RequestGachaProbabilityListHandler, gachaId), [&] {
                ShowFailure();
                // busy itself lasts until the coroutine ends, so it is hidden by hand here.
                busy.Hide();
            });
        if (!rates) co_return;
        // Stored before ShowRows, as BuildRow reads the rows from here by index.
        _rows = ToRows(*rates);
        ShowRows(_rows.size());
    }

    VirtualRow* BuildRow(VirtualList& list, int index) override {
        const ListItemModel& model = _rows.at(size_t(index));
        // index() gives 0 for the note, 1 for a heading and 2 for a prize; reordering
        // ListItemModel would pick the wrong template.
        VirtualRow* const row = list.NewRow(int(model.index()));
        ListItemView& view = Need(row->Object().Get<ListItemView>());
        view.Setup(model);
        view.OnClickAction = Bind<&Self::OnClickListItem>(this);
        return row;
    }

    void OnClickListItem(std::shared_ptr<ItemModel> model) {
        // Stored before the transition, so that GetItemModel already returns it when the next
        // popup asks.
        _itemModel = std::move(model);
        Transition(_toDescription);
    }

    UITransitionDestination _toDescription;

    std::vector<ListItemModel> _rows;
    std::shared_ptr<ItemModel> _itemModel;
};
COMPONENT(GachaProbabilityStationaryState);

struct GachaIdTransition : OrderTransition<&IGachaIdGet::GetGachaId,
                                           &GachaProbabilityStationaryState::SetGachaId, HandOver::Last> {};
COMPONENT(GachaIdTransition);

}

}
