#pragma once

#include <memory>
#include <string>

#include "network/records/Items.h"
#include "network/records/Shops.h"

namespace Platform {
class Sprite;
}

namespace Tovanel::UI {

class AssetImage;

// A kind of item. Currencies go by the id -1.
struct ItemValue {
    static ItemValue From(const Types::ShopConsumedResource& src);

    Types::ItemCategory Category{};
    int32_t Id = -1;

    bool operator==(const ItemValue&) const = default;
};

// What players are told of an item of any category. One without its master row is named by its kind and id.
namespace UiItem {

std::string ToName(Types::ItemCategory category, int64_t masterId);
std::string ToName(const Types::DistributableObject& src);
std::string ToDescription(Types::ItemCategory category, int64_t masterId);

// An accessory or a relic, whichever of the two others call it.
Types::ItemCategory KindOfAccessory(int64_t masterId);

// -1 where no limit is known.
int64_t MaxAmount(Types::ItemCategory category);
int32_t FoodMaxAmount();
int32_t FoodMaterialMaxAmount();

// Currencies have a picture that is loaded already, tickets an address, all others neither.
struct SmallIcon {
    std::string Path;
    std::shared_ptr<Platform::Sprite> Sprite;
};
std::string SmallIconPath(Types::ItemCategory category, int32_t masterId);
SmallIcon SmallIconPathOrSprite(Types::ItemCategory category, int32_t masterId);
void Setup(AssetImage& image, const SmallIcon& icon, bool setNativeSize = false);

}

}
