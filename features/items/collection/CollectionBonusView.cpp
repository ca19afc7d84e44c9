/*
 * Adds up how many things the player has collected and the sum of their levels, and marks the tabs
 * that have something new. A count runs at the start and again whenever the collection's status is
 * reported as updated. It asks four mediators, which between them cover the six tabs, and writes
 * the totals only when all four have answered.
 */
#include "features/items/collection/CollectionLists.h"
#include "features/items/lists/PagedContent.h"
#include "platform/scene/ComponentFields.h"
#include "platform/text/TextElement.h"
#include "ui/cards/sorting/ItemUpdateLog.h"
#include "world/ecs/components/RelicInfo.h"
#include "world/ecs/components/WeaponInfo.h"
#include "world/mediators/equipment/PlayerAvatarBagMediator.h"
#include "world/mediators/equipment/PlayerCollectionStatusMediator.h"
#include "world/mediators/equipment/PlayerRelicBagMediator.h"
#include "world/mediators/equipment/PlayerWeaponBagMediator.h"
#include "world/mediators/food/FoodOperationMediator.h"

namespace Tovanel::UI {

namespace {

// The frame of the collection: its six tabs, and how much the player has collected.
class CollectionBonusView final : public PagedContent {
  public:
    UI::MenuType MenuType() const override { return MenuType::CollectionBonus; }

    void OnStart() override {
        _collection.Register();
        // A weapon can be built up from here.
        _collection.Hear(&World::PlayerCollectionStatusMediator::NotifyPlayerCollectionStatusUpdated,
                         WhileAlive(*this, [this](int64_t) { _counting.Start(*this, ShowTotals()); }));
        // The first count. It shares its slot with the recounts, since they all write to the same
        // two totals.
        _counting.Start(*this, ShowTotals());
    }

    FIELDS_AFTER(PagedContent, AS(_amountText, "amount"), AS(_levelText, "level"));

  private:
    // Dashes stand there until all bags have told.
    Routine<> ShowTotals() {
        World::Receiver<World::PlayerWeaponBagMediator> weaponBag;
        World::Receiver<World::PlayerAvatarBagMediator> avatarBag;
        World::Receiver<World::FoodOperationMediator> kitchen;
        World::Receiver<World::PlayerRelicBagMediator> relicBag;
        Register(weaponBag, avatarBag, kitchen, relicBag);
        // All four questions are put before the first answer is awaited, so that none has to wait
        // for another bag. The answers are then taken in a fixed order, whichever comes first.
        auto askedWeapons = Ask(weaponBag->RequestPlayerWeaponBag);
        auto askedAvatar = Ask(avatarBag->RequestPlayerAvatarBag);
        auto askedFood = Ask(kitchen->RequestFoodOperationInformation);
        auto askedRelics = Ask(relicBag->RequestPlayerRelicBag);

        // The totals are members and this routine runs again after an update. Without the reset a
        // second count would turn 120 into 240.
        _amount = _levels = 0;
        const auto weapons = co_await askedWeapons;
        if (weapons)
            Count(CollectionLists::Weapons, *weapons, &World::WeaponInfo::MasterWeaponId,
                  &World::WeaponInfo::Level);
        const auto avatar = co_await askedAvatar;
        if (avatar) {
            const auto& [currentSetId, sets, mainWeaponId, armors, accessories] = *avatar;
            Count(CollectionLists::Armors, armors, &Types::Armor::MasterArmorId, &Types::Armor::Level);
            Count(CollectionLists::Accessories, accessories, &Types::Accessory::MasterAccessoryId,
                  &Types::Accessory::Level);
        }
        const auto food = co_await askedFood;
        if (food) {
            // Cooked foods are bound but not counted, since the collection has tabs for materials
            // and recipes only.
            const auto& [foods, materials, recipes] = *food;
            Count(CollectionLists::FoodMaterials, materials, &Types::FoodMaterial::MasterFoodMaterialId,
                  &Types::FoodMaterial::Level);
            Count(CollectionLists::FoodRecipes, recipes, &Types::FoodRecipe::MasterFoodRecipeId,
                  &Types::FoodRecipe::Level);
        }
        const auto relics = co_await askedRelics;
        if (relics) Count(CollectionLists::Relics, *relics, &World::RelicInfo::Id, &World::RelicInfo::Level);
        // A part of the sum would pass for the whole, so the texts stay as they were if one bag is
        // missing. The tabs of the bags that did come are marked all the same.
        if (!weapons || !avatar || !food || !relics) co_return;
        _amountText->SetText(std::to_string(_amount));
        _levelText->SetText(std::to_string(_levels));
    }

    // The id and level are pointers to members, which lets one template read bags of different
    // element types.
    template <class Bag, class Id, class Level>
    void Count(CollectionLists::Page page, const Bag& bag, Id id, Level level) {
        const std::vector<ItemUpdateLog::Entry> entries = ItemUpdateLog::EntriesOf(bag, id, level);
        // Three entries of levels 1, 5 and 10 add 3 to the amount and 16 to the levels. An empty
        // bag adds nothing, but its tab is still brought up to date.
        _amount += std::ssize(entries);
        for (const ItemUpdateLog::Entry& entry : entries) _levels += entry.Level;
        MarkTab(page, ItemUpdateLog::HasUpdate(CollectionLists::LogKeys[page], entries));
    }

    Ref<TextElement> _amountText, _levelText;
    int64_t _amount = 0, _levels = 0;

    World::Receiver<World::PlayerCollectionStatusMediator> _collection;
    RoutineSlot _counting;
};

COMPONENT(CollectionBonusView);

}

}
