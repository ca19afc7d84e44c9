/*
 * Server notifications fill and empty the lists of enchantments that a unit's node holds by
 * effect, and pass accepted changes on through one sequencer. An enchantment can also end here
 * before the server says so: a stun when its unit dies, a timed one when Update finds its end
 * passed. Such an end is noted in _expired, so that the server's later removal is still recognised
 * and told. When the unit disappears, its node and its notes go together.
 */
#include "data/masterdata/Enchantments.h"
#include "data/masterdata/MasterDataTable.h"
#include "network/ServerTime.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/EnchantFactory.h"
#include "world/ecs/sequencers/EnchantEffectSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/mediators/battle/EnchantMediator.h"

namespace World {

namespace {

using Types::EnchantEffect;

// Keeps the enchantments that each unit carries, and tells of every change that the server reports.
class EnchantUpdateEngine : public Engine, public Steps<UnitDeadInfo, UnitDisappearedInfo> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _server.NotifyEnchantAdd += Bind<&EnchantUpdateEngine::OnReceiveEnchantAddNotify>(this);
        _server.NotifyEnchantEffect += Bind<&EnchantUpdateEngine::OnReceiveEnchantEffectNotify>(this);
        _server.NotifyEnchantRemove += Bind<&EnchantUpdateEngine::OnReceiveEnchantRemoveNotify>(this);
        _server.NotifyAppearEnchant += Bind<&EnchantUpdateEngine::OnReceiveAppearEnchantNotify>(this);
    }

    void Step(UnitDeadInfo& unit, int) override {
        std::vector<EnchantInfo>* const stuns = FindEnchants(unit.UnitId, EnchantEffect::Stun);
        if (!stuns) return;
        // The list is emptied while its old content is walked through, and each instance is noted
        // for the server's later removal. What is told names no instance: one message ends all
        // stuns of the unit.
        for (const EnchantInfo& stun : std::exchange(*stuns, {}))
            _expired.emplace(unit.UnitId, stun.EnchantInstanceId);
        _sequencer.Next(this, EnchantRemoveInfo{.EffectType = EnchantEffect::Stun, .UnitId = unit.UnitId},
                        EnchantCondition::RemoveEnchant);
    }

    void Step(UnitDisappearedInfo& unit, int) override {
        if (auto* node = nodesDB.TryQueryNode<EnchantNode>(unit.UnitId)) node->RemoveEntity();
        // Notes for a unit that has gone would otherwise stay until the server removed those
        // enchantments.
        std::erase_if(_expired, [&](const auto& enchant) { return enchant.first == unit.UnitId; });
    }

    // What has run out no longer counts here; what shows it waits for the server's word.
    void Update() override {
        if (!_nextUpdateTime) return;
        const int64_t now = App::ServerNow();
        if (now < *_nextUpdateTime) return;
        // CheckAt keeps the smaller time, so the old one has to go before the sweep. With ends at
        // 5000 and 8000 and the time at 5000, the first runs out, as an end counts as passed when
        // it is reached, and 8000 becomes the next time.
        _nextUpdateTime.reset();
        for (const EnchantNode& unit : nodesDB.QueryNodes<EnchantNode>()) {
            for (auto& [effect, enchants] : unit.Enchant->Enchants) {
                std::erase_if(enchants, [&](const EnchantInfo& enchant) {
                    if (!enchant.EnchantEndTime) return false;
                    const bool hasExpired = *enchant.EnchantEndTime <= now;
                    if (hasExpired) _expired.emplace(unit.ID, enchant.EnchantInstanceId);
                    if (!hasExpired) CheckAt(*enchant.EnchantEndTime);
                    return hasExpired;
                });
            }
        }
    }

  private:
    void OnReceiveEnchantAddNotify(int64_t casterUnitId, int64_t targetUnitId, const EnchantInfo& enchant) {
        GetOrBuild(targetUnitId).Enchants[enchant.EffectType].push_back(enchant);
        _sequencer.Next(this,
                        EnchantAddInfo{casterUnitId, enchant.EffectType, enchant.EnchantInstanceId,
                                       targetUnitId, enchant.MasterEnchantId, enchant.EnchantVisualKitId},
                        EnchantCondition::AddEnchant);
    }

    // Of a stun the amount is its new end.
    void OnReceiveEnchantEffectNotify(int64_t unitId, int64_t enchantInstanceId, EnchantEffect effectType,
                                      int64_t amount) {
        if (auto* stuns = effectType == EnchantEffect::Stun ? FindEnchants(unitId, effectType) : nullptr) {
            if (auto* const stun = FirstWith(*stuns, &EnchantInfo::EnchantInstanceId, enchantInstanceId))
                stun->EnchantEndTime = amount;
            // A longer stun needs no special care: with 5000 noted and a new end of 7000, 5000
            // stays, and the sweep at that time finds the stun still running and notes 7000.
            CheckAt(amount);
        }
        _sequencer.Next(this,
                        EnchantEffectInfo{.EffectAmount = amount, .EffectType = effectType, .UnitId = unitId},
                        EnchantCondition::EnchantEffect);
    }

    void OnReceiveEnchantRemoveNotify(int64_t unitId, const EnchantInfo& ended) {
        std::vector<EnchantInfo>* const enchants = FindEnchants(unitId, ended.EffectType);
        if (!enchants) return;
        const size_t held = std::erase_if(*enchants, [&](const EnchantInfo& enchant) {
            return enchant.EnchantInstanceId == ended.EnchantInstanceId;
        });
        // Adds what was in the list to what had ended here already. For one that ran out before, 0
        // + 1 passes and is told; a second removal gives 0 + 0 and is dropped, as is an unknown
        // one. The sum also sees to it that the note is erased in either case.
        if (held + _expired.erase({unitId, ended.EnchantInstanceId}) == 0) return;
        _sequencer.Next(this,
                        EnchantRemoveInfo{ended.EffectType, ended.EnchantInstanceId, unitId,
                                          ended.MasterEnchantId, ended.EnchantVisualKitId},
                        EnchantCondition::RemoveEnchant);
    }

    void OnReceiveAppearEnchantNotify(int64_t unitId, const std::vector<Types::GmclAppearEnchant>& enchants) {
        IEnchantComponent& unit = GetOrBuild(unitId);
        EnchantAppearInfo appeared{unitId, {}};
        for (const Types::GmclAppearEnchant& enchant : enchants) {
            const auto* const row = Data::Master().EnchantTable->TryFind(int32_t(enchant.MasterEnchantId));
            // The effect and the visual kit come from the master row, so an enchantment without
            // one is neither kept nor told.
            if (!row) continue;
            appeared.Enchants.push_back(
                {row->EnchantEffect, enchant.ExpiredTime, enchant.EnchantId, row->VisualKitId, row->ID});
            unit.Enchants[row->EnchantEffect].push_back(appeared.Enchants.back());
        }
        if (!appeared.Enchants.empty()) _sequencer.Next(this, appeared, EnchantCondition::AppearEnchant);
    }

    IEnchantComponent& GetOrBuild(int64_t unitId) {
        const auto* const node = nodesDB.TryQueryNode<EnchantNode>(unitId);
        return *(node ? *node : _factory.BuildEnchantNode(unitId)).Enchant;
    }

    // Unlike GetOrBuild it leaves a unit without a node as it is and gives null, which the callers
    // take as no list to change.
    std::vector<EnchantInfo>* FindEnchants(int64_t unitId, EnchantEffect effect) const {
        const auto* const node = nodesDB.TryQueryNode<EnchantNode>(unitId);
        return node ? node->Enchant->Enchants.Find(effect) : nullptr;
    }

    void CheckAt(int64_t time) { _nextUpdateTime = std::min(time, _nextUpdateTime.value_or(time)); }

    EnchantMediator& _server = Get<EnchantMediator>();
    EnchantFactory& _factory = Get<EnchantFactory>();
    EnchantEffectSequencer& _sequencer = Get<EnchantEffectSequencer>();
    std::optional<int64_t> _nextUpdateTime;
    // Unit and instance of those that have ended here before the server has removed them.
    std::set<std::pair<int64_t, int64_t>> _expired;
};

ENGINE(EnchantUpdateEngine);

}

}
