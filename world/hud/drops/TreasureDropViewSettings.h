#pragma once

#include <optional>

#include "network/records/Items.h"
#include "platform/scene/DataAsset.h"
#include "platform/ui/Image.h"

namespace World {

using namespace Platform;

// What is seen of an item when its box opens.
class TreasureDropViewSettings : public DataAsset {
  public:
    struct DropSprites {
        Types::Rarity Rarity{};
        Asset<Sprite> WeaponDrop, ArmorDrop, AccessoryDrop, RelicDrop, TicketDrop, AuraEffect;
        FIELDS(Rarity, WeaponDrop, ArmorDrop, AccessoryDrop, RelicDrop, TicketDrop, AuraEffect);
    };

    // A picture that is at hand, or the address of one, or neither.
    struct DropItemInfo {
        Types::Rarity Rarity{};
        Asset<Sprite> Icon;
        std::string IconPath{};
    };

    std::vector<DropSprites> dropSprites;
    Asset<Sprite> foodRecipeSprite, mileSprite, guildCoinSprite;
    FIELDS(dropSprites, foodRecipeSprite, mileSprite, guildCoinSprite);

    // None for an item that is not shown, or not known.
    std::optional<DropItemInfo> TryGetDropItemInfo(Types::ItemCategory itemCategory, int32_t masterItemId,
                                                   std::optional<int32_t> overwriteDropIconId) const;
    Asset<Sprite> GetAuraRarityEffectSprite(Types::Rarity rarity) const {
        return ByRarity(rarity, &DropSprites::AuraEffect).Icon;
    }

  private:
    std::optional<DropItemInfo> OwnInfoOf(Types::ItemCategory itemCategory, int32_t masterItemId) const;
    DropItemInfo ByRarity(Types::Rarity rarity, Asset<Sprite> DropSprites::* kind) const;
};

}
