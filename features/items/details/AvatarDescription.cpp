/*
 * Fills the description window for one piece of armor, accessory or relic. SetAvatarOrder finds
 * the concrete model type and starts Tell, which may first ask the player's bag for the owned
 * record. The Setup overload of that type then picks the class icon and hands card, status row and
 * record to the shared Show. Setup starts a fresh _item and Show adds the level, so the bonus
 * block and GetBonusOrder work from the same order. Show also reads _asReward and
 * _isOwnershipKnown, so both must be set before Setup runs.
 */
#include "features/items/details/BonusBlock.h"
#include "features/items/details/DescriptionTextReference.h"
#include "features/items/details/DescriptionWindow.h"
#include "features/items/details/ItemLevelView.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/cards/CardViewBase.h"
#include "world/ecs/components/RelicInfo.h"
#include "world/mediators/equipment/PlayerAccessoryBagMediator.h"
#include "world/mediators/equipment/PlayerArmorBagMediator.h"
#include "world/mediators/equipment/PlayerRelicBagMediator.h"

namespace Tovanel::UI {

namespace {

// The slot's enum value is added to the first id, so armor slot 3 reads 70002003. The armor run
// has room for ten values before it meets the accessory names.
constexpr int32_t FirstArmorSlotName = 70002000, FirstAccessorySlotName = 70002010, RelicName = 70002020;

// Armor, an accessory or a relic: they differ only in where their values stand.
class AvatarDescriptionMainState final : public DescriptionWindow,
                                         public IAvatarDescriptionOrderSet,
                                         public IRelicDescriptionOrderSet,
                                         public IBonusOrderGet {
  public:
    void OnCreated() override {
        DescriptionWindow::OnCreated();
        Wire(_bonusBlock->DescriptionButton(), [this] { Transition(_toBonusDescription); });
    }

    void SetAvatarOrder(const AvatarDescriptionOrder& order) override {
        using namespace World;
        _asReward = order.AsReward;
        // A null model fails all three casts, as dynamic_cast of null yields null, and so closes
        // the window just like an unknown type.
        ItemModel* const item = order.AvatarItemModel.get();
        if (const auto* armor = dynamic_cast<ArmorItemModel*>(item)) {
            OpenWith(Tell(*armor, &ArmorItemModel::ArmorRef, &PlayerArmorBagMediator::RequestPlayerArmorBag,
                          [id = armor->ArmorCardModel->MasterArmorId()](const Types::Armor& own) {
                              // The id is captured by value, so the search in the bag doesn't
                              // depend on the order, which may be gone by the time the answer
                              // comes.
                              return own.MasterArmorId == id;
                          }));
        } else if (const auto* accessory = dynamic_cast<AccessoryItemModel*>(item)) {
            OpenWith(Tell(*accessory, &AccessoryItemModel::AccessoryRef,
                          &PlayerAccessoryBagMediator::RequestPlayerAccessoryBag,
                          [id = accessory->AccessoryCardModel->MasterAccessoryId()](
                              const Types::Accessory& own) { return own.MasterAccessoryId == id; }));
        } else if (const auto* relic = dynamic_cast<RelicItemModel*>(item)) {
            OpenWith(Tell(*relic, &RelicItemModel::RelicRef, &PlayerRelicBagMediator::RequestPlayerRelicBag,
                          [id = relic->RelicCardModel->MasterRelicId()](
                              const std::shared_ptr<RelicInfo>& own) { return own->Id() == id; }));
        } else {
            CloseWindow();
        }
    }
    void SetRelicOrder(const RelicDescriptionOrder& order) override {
        SetAvatarOrder({order.RelicItemModel, order.AsReward});
    }
    BonusOrder GetBonusOrder() override { return _item; }

    FIELDS_AFTER(DescriptionWindow, _card, _unknownMark, _classIcon, _classText, _level, _bonusBlock,
                 _toBonusDescription);

  private:
    static CardModelBuilder& Cards() { return Need(CardModelBuilder::Get()); }

    // Who shows a reward doesn't know what the player has of it: its record is the one in the bag.
    template <class Model, class Record, class Bag, class Request, class IsOwn>
    Routine<> Tell(Model item, Record Model::* record, Request Bag::* request, IsOwn isOwn) {
        // Outside a reward, an empty record already means that the item isn't owned. For a reward
        // only a record that came with the model settles it.
        _isOwnershipKnown = !_asReward || item.*record;
        if (!_isOwnershipKnown) {
            // A local of the coroutine, so the receiver stays alive over the wait below.
            World::Receiver<Bag> bag;
            bag.Register();
            auto asked = Ask(bag.operator->()->*request);
            // While the answer is pending the window is filled once with ownership unknown. An
            // answer that is ready at once skips this, and the window is filled a single time.
            if (!asked.Ready()) Setup(item);
            if (const auto records = co_await asked) {
                const auto own = std::ranges::find_if(*records, isOwn);
                // Written into the coroutine's own copy of the model; the one in the order stays
                // as it was. Without a match the item is known not to be owned, while a request
                // without an answer leaves that unknown.
                if (own != records->end()) item.*record = *own;
                _isOwnershipKnown = true;
            }
        }
        Setup(item);
    }

    void Setup(const ArmorItemModel& armor) {
        const ArmorCardModel& card = *armor.ArmorCardModel;
        // A whole new order replaces the old one, so no pointer to an item of another type shown
        // earlier is left in it.
        _item = {.MasterArmor = &card.ArmorStatus};
        ShowClass(Cards().GetArmorClassSprite(card.ArmorSlot()),
                  FirstArmorSlotName + int32_t(card.ArmorSlot()));
        Show(card, card.ArmorStatus, card.GetIconPath(armor.Race), armor.ArmorRef);
    }

    void Setup(const AccessoryItemModel& accessory) {
        const AccessoryCardModel& card = *accessory.AccessoryCardModel;
        _item = {.MasterAccessory = &card.AccessoryStatus};
        ShowClass(Cards().GetAccessoryClassSprite(card.AccessorySlot()),
                  FirstAccessorySlotName + int32_t(card.AccessorySlot()));
        Show(card, card.AccessoryStatus, card.GetIconPath(accessory.Race), accessory.AccessoryRef);
    }

    void Setup(const RelicItemModel& relic) {
        const RelicCardModel& card = *relic.RelicCardModel;
        _item = {.MasterRelic = &card.AccessoryStatus};
        ShowClass(card.Visual.Category, RelicName);
        std::optional<Types::Accessory> owned;
        if (relic.RelicRef) owned = relic.RelicRef->Relic;
        // Only this local copy loses its points, not the bag's record. The level still comes from
        // the record.
        if (owned && _asReward) owned->ExperiencePoint = 0;
        Show(card, card.AccessoryStatus, card.IconPath(), owned);
    }

    void ShowClass(SpritePtr icon, int32_t nameId) {
        _classIcon->SetSprite(std::move(icon));
        _classText->SetText(DescriptionTextReference::ToItemDetailText(nameId));
    }

    template <class Card, class Row, class Record>
    void Show(const Card& card, const Row& row, const std::string& iconPath,
              const std::optional<Record>& owned) {
        // A reward shows its face even if the player has none of it.
        const bool isSecret = !owned && !_asReward;
        // No record, or a record at level 0, counts as level 1.
        _item.Level = owned ? std::max(int32_t(owned->Level), 1) : 1;
        _title->SetText(row.Name);

        const UnknownCardSprite& unknown = Cards().GetUnknownCardSprite();
        // The icon path is passed for a secret item too, since its outline is still drawn as a
        // silhouette.
        _card->SetFace({isSecret
                            ? CardVisualData{unknown.Background.Shared(), unknown.Frame.Shared(), nullptr}
                            : card.Visual,
                        iconPath});
        _card->SetSilhouette(isSecret);
        _unknownMark->SetEnabled(isSecret);

        // Ownership has three answers here: owned, not owned, or nullopt when it isn't known.
        _level->Setup({row.GrowthType, _item.Level, row.MaxLevel, owned ? owned->ExperiencePoint : 0},
                      _isOwnershipKnown ? std::optional(owned.has_value()) : std::nullopt);
        _bonusBlock->Setup(_item, card, isSecret);
    }

    Ref<CardViewBase> _card;
    Ref<Graphic> _unknownMark;
    Ref<Image> _classIcon;
    Ref<TextElement> _classText;
    Ref<ItemLevelView> _level;
    Ref<BonusBlock> _bonusBlock;
    UITransitionDestination _toBonusDescription;

    // Points at the card's status row and doesn't copy it, so the row has to outlive this order.
    BonusOrder _item;
    bool _asReward = false, _isOwnershipKnown = false;
};
COMPONENT(AvatarDescriptionMainState);

}

}
