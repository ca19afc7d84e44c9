/*
 * Turns a creature's drop message into one event for treasure and one for experience. The message
 * tells of the treasure twice: as boxes, and as sets that show the player's holdings before and
 * after. Merge makes one entry for each different item in the boxes, and Complete fills it in from
 * the sets, using FindChange to look the item up in the list of its kind. Depending on the
 * category, the final amount comes from the boxes or from the change in the holding.
 */
#include <algorithm>

#include "data/records/RecordConverters.h"
#include "network/tcp/FieldFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/ObtainedChange.h"
#include "world/mediators/Provider.h"
#include "world/mediators/battle/DropMediator.h"

namespace World {

namespace {

using namespace Data;
using namespace Network;
using namespace Types;
using DropItemInfo = TreasureDropInfo::DropItemInfo;

// Finds an item by its master id; the member that holds the id is passed in, as each kind names it
// differently. The Change refers into the list, so it must not outlive the set.
template <class Obtained, class Item>
std::optional<Change<Item>> FindChange(const std::vector<Obtained>& list, int64_t Item::* id,
                                       int32_t masterId) {
    for (const Obtained& obtained : list) {
        if (int32_t(ChangeOf(obtained).After.*id) == masterId) return ChangeOf(obtained);
    }
    return std::nullopt;
}

// What one has or has not: another of it raises its level.
bool CompleteLevelled(DropItemInfo& drop, const auto& list, auto id) {
    const auto change = FindChange(list, id, drop.MasterItemId);
    if (!change) return false;
    // DropAmount stays as the box had it. A weapon going from level 2 to 3 is a level-up; one not
    // held before is new and not a level-up.
    drop.IsNew = change->IsNew();
    drop.IsLevelUp = change->IsLevelUp();
    return true;
}

// What one has a stack of.
bool CompleteStacked(DropItemInfo& drop, const auto& list, auto id) {
    const auto change = FindChange(list, id, drop.MasterItemId);
    if (!change) return false;
    // The box's amount gives way to the growth of the stack. With 7 before and 10 after, 10 are
    // available and 3 were dropped; with none before, all 10 were.
    drop.AvailableAmount = change->After.Amount;
    drop.DropAmount = change->Gained();
    // A ticket is not marked as new, even when the player had none.
    drop.IsNew = change->IsNew() && drop.ItemCategory != ItemCategory::Ticket;
    return true;
}

// False where the set says nothing of this item.
bool Complete(DropItemInfo& drop, const ObtainedItemSet& set) {
    switch (drop.ItemCategory) {
        case ItemCategory::Weapon:
            return CompleteLevelled(drop, set.ObtainedWeapons, &Weapon::MasterWeaponId);
        case ItemCategory::Armor:
            return CompleteLevelled(drop, set.ObtainedArmors, &Armor::MasterArmorId);
        case ItemCategory::Accessory:
            return CompleteLevelled(drop, set.ObtainedAccessories, &Accessory::MasterAccessoryId);
        case ItemCategory::FoodRecipe:
            return CompleteLevelled(drop, set.ObtainedFoodRecipes, &FoodRecipe::MasterFoodRecipeId);
        case ItemCategory::Food:
            return CompleteStacked(drop, set.ObtainedFoods, &Food::MasterFoodId);
        case ItemCategory::FoodMaterial:
            return CompleteStacked(drop, set.ObtainedFoodMaterials, &FoodMaterial::MasterFoodMaterialId);
        case ItemCategory::Ticket:
            return CompleteStacked(drop, set.ObtainedTickets, &Ticket::MasterTicketId);
        case ItemCategory::GuildCoin:
            // Guild coins are one total and not a list, so there is no id to look up: 100 before
            // and 150 after make a drop of 50.
            if (!set.ObtainedGuildCoin) return false;
            drop.AvailableAmount = set.ObtainedGuildCoin->AfterGuildCoin;
            drop.DropAmount = Gain(set.ObtainedGuildCoin->BeforeGuildCoin, drop.AvailableAmount);
            return true;
        // The drop keeps its box's amount, and Merge goes on to the next set.
        default:
            return false;
    }
}

// For the others the grant tells the whole amount, however many boxes it came in.
bool AddsUp(ItemCategory category) {
    using enum ItemCategory;
    // Complete leaves the box's amount in place for these, so further boxes have to be added. A
    // stacked kind must stay out: with food boxes of 3 and 2 and a stack going from 10 to 15, the
    // first box already yields 5, and adding the second would make 7.
    constexpr ItemCategory counted[] = {Weapon, Armor, Accessory, FoodRecipe, SpecialItem, Relic, RozizIvuvo};
    return std::ranges::find(counted, category) != std::end(counted);
}

std::vector<DropItemInfo> Merge(const std::vector<GmclDropItem>& boxes,
                                const std::vector<ObtainedItemSet>& sets) {
    std::vector<DropItemInfo> drops;
    for (const GmclDropItem& box : boxes) {
        // The category counts as well as the id: the same id in two categories makes two entries.
        const auto same = std::ranges::find_if(drops, [&](const DropItemInfo& drop) {
            return drop.MasterItemId == int32_t(box.MasterItemId) && drop.ItemCategory == box.ItemCategory;
        });
        if (same != drops.end()) {
            if (AddsUp(box.ItemCategory)) same->DropAmount += box.Amount;
            continue;
        }
        // The icon and the visual kit are those of the first box with this item; later boxes add
        // at most their amount.
        DropItemInfo drop{.MasterItemId = int32_t(box.MasterItemId),
                          .OverwriteDropIconId = box.OverwriteDropIconId,
                          .TreasureBoxVisualKitId = int32_t(box.TreasureBoxVisualKitId),
                          .ItemCategory = box.ItemCategory,
                          .DropAmount = box.Amount};
        // Sets granted for other reasons are passed over, and the first battle set that has the
        // item ends the search. Where none has it, the drop keeps what the box said.
        for (const ObtainedItemSet& set : sets) {
            if (set.ObtainedReason == ObtainedReason::BattleDrop && Complete(drop, set)) break;
        }
        drops.push_back(drop);
    }
    return drops;
}

struct DropProvider : Provider {
    explicit DropProvider(DropMediator& mediator) {
        Keep(GameServer::Instance().CreatureProtocol().OnCreatureDropNotification.Add(
            [&](int64_t unitId, int64_t masterCreatureId, const GmclPosition& position,
                const std::vector<GmclDropItem>& boxes, const std::vector<GmclDropExperience>& balls,
                const std::vector<ObtainedItemSet>& sets) {
                const glm::vec3 place = ToVector3(position);
                const int32_t masterId = int32_t(masterCreatureId);
                // Treasure is raised before experience, and either event is left out when its list
                // is empty.
                if (!boxes.empty())
                    mediator.NotifyDropTreasure.Raise({unitId, place, masterId, Merge(boxes, sets)});
                if (!balls.empty()) mediator.NotifyDropExp.Raise({unitId, place, masterId, balls});
            }));
    }
};
PROVIDER(DropProvider, DropMediator);

}

}
