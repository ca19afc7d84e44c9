/*
 * Turns the server's enchantment notifications into events of the mediator. An addition and a
 * removal both go through a lookup in master data, which supplies the effect type and the visual
 * kit that these notifications do not carry; when the lookup fails, no event is raised. An effect
 * and the enchantments on appearance go on without a lookup.
 */
#include "data/masterdata/Enchantments.h"
#include "data/masterdata/MasterDataTable.h"
#include "network/tcp/BattleFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/battle/EnchantMediator.h"

namespace World {

namespace {

using namespace Data;
using namespace Network;
using namespace Types;

auto& Enchants() { return GameServer::Instance().EnchantProtocol(); }

// Empty, after an error in the log, when master data has no row for the id; both callers then drop
// their notification.
std::optional<EnchantInfo> Describe(int64_t enchantId, int64_t masterEnchantId,
                                    std::optional<int64_t> endTime) {
    const auto* row = Master().EnchantTable->TryFind(int32_t(masterEnchantId));
    if (!row) {
        Log::Error(Format("missing enchant from masterEnchantId<{0}>", masterEnchantId));
        return std::nullopt;
    }
    return EnchantInfo{.EffectType = row->EnchantEffect,
                       .EnchantEndTime = endTime,
                       .EnchantInstanceId = enchantId,
                       .EnchantVisualKitId = row->VisualKitId,
                       .MasterEnchantId = row->ID};
}

// The handlers refer to the mediator itself, so it must outlive the subscriptions made here.
struct EnchantProvider : Provider {
    explicit EnchantProvider(EnchantMediator& mediator) {
        Keep(Enchants().OnAddEnchantNotification.Add([&](int64_t casterId, int64_t targetId,
                                                         const GmclBattleStatus&, int64_t enchantId,
                                                         int64_t masterEnchantId, int64_t expiredTime) {
            if (const auto enchant = Describe(enchantId, masterEnchantId, expiredTime)) {
                mediator.NotifyEnchantAdd.Raise(casterId, targetId, *enchant);
            }
        }));
        Keep(Enchants().OnRemoveEnchantNotification.Add(
            [&](int64_t unitId, const GmclBattleStatus&, int64_t enchantId, int64_t masterEnchantId) {
                // The same lookup as for an addition, so an enchantment that master data lacks is
                // announced neither when it comes nor when it goes.
                if (const auto enchant = Describe(enchantId, masterEnchantId, std::nullopt)) {
                    mediator.NotifyEnchantRemove.Raise(unitId, *enchant);
                }
            }));
        Keep(Enchants().OnEnchantEffectNotification.Add(
            [&](int64_t unitId, const GmclBattleStatus&, int64_t enchantId, const GmclEnchantEffect& effect) {
                // Not tied to the lookup: a listener can get an effect for an instance whose
                // addition was dropped, and must cope with an unknown id.
                mediator.NotifyEnchantEffect.Raise(unitId, enchantId, effect.EffectType, effect.Amount);
            }));
        Keep(Relay(Enchants().OnAppearEnchantNotification, mediator.NotifyAppearEnchant));
    }
};
PROVIDER(EnchantProvider, EnchantMediator);

}

}
