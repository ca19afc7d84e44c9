#include "app/session/ProcessingScreen.h"
#include "features/items/lists/PagedContent.h"
#include "platform/scene/ComponentFields.h"
#include "platform/text/TextElement.h"
#include "world/ecs/components/RelicInfo.h"
#include "world/ecs/components/WeaponInfo.h"
#include "world/mediators/equipment/PlayerAvatarBagMediator.h"
#include "world/mediators/equipment/PlayerRelicBagMediator.h"
#include "world/mediators/equipment/PlayerWeaponBagMediator.h"
#include "world/mediators/food/FoodOperationMediator.h"

namespace Tovanel::UI {

namespace {

struct Totals {
    template <class Bag, class Level>
    void Add(const Bag& bag, Level level) {
        Amount += std::ssize(bag);
        for (const auto& item : bag) Levels += std::invoke(level, item);
    }

    int64_t Amount = 0, Levels = 0;
};

// The frame of the collection: its six tabs, and how much the player has collected.
class CollectionBonusView final : public PagedContent {
  public:
    UI::MenuType MenuType() const override { return MenuType::CollectionBonus; }

    void OnStart() override { Start(ShowTotals()); }

    FIELDS_AFTER(PagedContent, _amount, _level);

  private:
    // A bag that can't be had counts as empty.
    Routine<> ShowTotals() {
        const Busy busy;
        World::Receiver<World::PlayerWeaponBagMediator> weaponBag;
        World::Receiver<World::PlayerAvatarBagMediator> avatarBag;
        World::Receiver<World::FoodOperationMediator> kitchen;
        World::Receiver<World::PlayerRelicBagMediator> relicBag;
        Register(weaponBag, avatarBag, kitchen, relicBag);
        auto askedWeapons = Ask(weaponBag->RequestPlayerWeaponBag);
        auto askedAvatar = Ask(avatarBag->RequestPlayerAvatarBag);
        auto askedFood = Ask(kitchen->RequestFoodOperationInformation);
        auto askedRelics = Ask(relicBag->RequestPlayerRelicBag);

        Totals totals;
        if (const auto weapons = co_await std::move(askedWeapons))
            totals.Add(*weapons, &World::WeaponInfo::Level);
        if (const auto avatar = co_await std::move(askedAvatar)) {
            const auto& [currentSetId, sets, mainWeaponId, armors, accessories] = *avatar;
            totals.Add(armors, &Types::Armor::Level);
            totals.Add(accessories, &Types::Accessory::Level);
        }
        if (const auto food = co_await std::move(askedFood)) {
            const auto& [foods, materials, recipes] = *food;
            totals.Add(materials, &Types::FoodMaterial::Level);
            totals.Add(recipes, &Types::FoodRecipe::Level);
        }
        if (const auto relics = co_await std::move(askedRelics))
            totals.Add(*relics, &World::RelicInfo::Level);
        _amount->SetText(std::to_string(totals.Amount));
        _level->SetText(std::to_string(totals.Levels));
    }

    Ref<TextElement> _amount, _level;
};

COMPONENT(CollectionBonusView);

}

}
