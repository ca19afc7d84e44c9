/*
 * Answers requests for the player's accessories, relics, armors and outfits out of bags that are
 * loaded on first demand. A request goes through one of the Need methods, which answers at once
 * from a filled bag or else joins the askers and sends a load; the caller's answer is read from
 * the bag, not from the load. Changes to the bags pass through _news, as Answer for a whole load
 * and as Tell for a single change. The Try methods only look and start no load.
 */
#include "data/masterdata/Icons.h"
#include "data/masterdata/Items.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/belongings/Askers.h"
#include "foundation/Chronicle.h"
#include "platform/core/Waits.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/entities/holdings/AvatarHoldings.h"
#include "world/mediators/Answers.h"
#include "world/mediators/equipment/PlayerAccessoryBagMediator.h"
#include "world/mediators/equipment/PlayerArmorBagMediator.h"
#include "world/mediators/equipment/PlayerAvatarBagMediator.h"
#include "world/mediators/equipment/PlayerRelicBagMediator.h"

namespace World {

namespace {

using Types::Accessory;
using Types::AccessoryItemKind;
using Types::Armor;

// The log tells of one that is missing.
const RelicInfo::Row* FindRow(const Accessory& accessory) {
    // Rows are looked up by master id. Callers skip an item whose row is null, so one unknown id
    // does not spoil the rest of a list.
    const auto* row = Data::Master().ExcelAccessoryTable->Find(int32_t(accessory.MasterAccessoryId));
    if (!row)
        Log::Error(
            Format("Error : Don't Found Accessory from masterAccessoryId<{0}>", accessory.MasterAccessoryId));
    return row;
}

const Data::ExcelArmorTable::Armor* FindRow(const Armor& armor) {
    const auto* row = Data::Master().ExcelArmorTable->Find(int32_t(armor.MasterArmorId));
    if (!row) Log::Error(Format("Error : Don't Found Armor from masterArmorId<{0}>", armor.MasterArmorId));
    return row;
}

// Keeps what the character can wear or collect, and its saved outfits: each loaded when somebody first asks.
class AvatarBagEngine : public Engine {
  public:
    using Engine::Engine;

    // Notices from the server are added beside other listeners, while the requests are assigned,
    // so this engine is the one that answers them.
    void RegisterMediators() override {
        using Self = AvatarBagEngine;
        _server.NotifyPlayerGetNewAccessories += Bind<&Self::OnReceivePlayerGetNewAccessoriesNotify>(this);
        _server.NotifyPlayerGetNewArmors += Bind<&Self::OnReceivePlayerGetNewArmorsNotify>(this);

        _accessories.RequestPlayerAccessoryBag = Bind<&Self::OnReceivePlayerAccessoryBagRequest>(this);
        _accessories.TryGetAccessoryFromPlayerAccessoryBag = Bind<&Self::TryGetAccessory>(this);
        _relics.RequestPlayerRelicBag = Bind<&Self::OnReceivePlayerRelicBagRequest>(this);
        _relics.TryGetRelicFromPlayerRelicBag = Bind<&Self::TryGetRelic>(this);
        _armors.RequestPlayerArmorBag = Bind<&Self::OnReceivePlayerArmorBagRequest>(this);
        _armors.TryGetArmorFromPlayerArmorBag = Bind<&Self::TryGetArmor>(this);
        _dressing.RequestPlayerAvatarBag = Bind<&Self::OnReceivePlayerAvatarBagRequest>(this);
        _dressing.RequestPlayerUpdateAvatar = Bind<&Self::OnReceivePlayerUpdateAvatarRequest>(this);
        _dressing.RequestPlayerAvatarSetChange = Bind<&Self::OnReceivePlayerAvatarSetChangeRequest>(this);
    }

  private:
    // Null until the node has been built. Used where absence is an answer in itself and nothing
    // should be created by asking.
    template <class N>
    N* Own() const {
        return nodesDB.TryQueryNode<N>(PlayerId());
    }
    // Builds the node on first use, so the accessors below can always hand out a reference. A
    // built bag is not yet a filled one: that is what AlreadySetBag and AlreadySet tell.
    template <class N>
    N& OwnOr(N& (AvatarBagFactory::*build)(int64_t)) {
        N* const node = Own<N>();
        return node ? *node : (_factory.*build)(PlayerId());
    }
    IAccessoryBagComponent& AccessoryBag() {
        return *OwnOr(&AvatarBagFactory::BuildAccessoryBag).AccessoryBag;
    }
    // Uses the builder of the accessory bag because both bags sit in the same node.
    IRelicBagComponent& RelicBag() { return *OwnOr(&AvatarBagFactory::BuildAccessoryBag).RelicBag; }
    IArmorBagComponent& ArmorBag() { return *OwnOr(&AvatarBagFactory::BuildArmorBag).ArmorBag; }
    IAvatarSetComponent& Outfits() { return *OwnOr(&AvatarBagFactory::BuildAvatarSet).AvatarSet; }

    void OnReceivePlayerAccessoryBagRequest(AccessoryBagResponse success, LogicFailedResponse failed) {
        // The bag is read when the load is done, not when the request comes in, so the caller gets
        // what it then holds.
        NeedAccessories([=, this] { success(AccessoryBag().Accessories); }, failed);
    }

    void OnReceivePlayerRelicBagRequest(RelicBagResponse success, LogicFailedResponse failed) {
        NeedAccessories([=, this] { success(RelicBag().Relics); }, failed);
    }

    void OnReceivePlayerArmorBagRequest(ArmorBagResponse success, LogicFailedResponse failed) {
        NeedArmors([=, this] { success(ArmorBag().Armors); }, failed);
    }

    // Accessories and relics come in one list.
    void NeedAccessories(SuccessResponse there, LogicFailedResponse failed) {
        // One flag serves accessories and relics, since a single load sets both bags.
        if (AccessoryBag().AlreadySetBag) return there();
        // Joined before the load is sent, so that even an immediate answer finds the asker. The
        // delegate that comes back reports this asker's failure only while it is still waiting.
        const auto lost = _accessoryAskers.Add(there, failed);
        // Ask runs while the lambda is being made, so before the request leaves; its result goes
        // back to _news together with the answer.
        const auto loaded = [=, this, asked = _news.Ask()](const std::vector<Accessory>& all) {
            // Two askers may each have a load under way. The first answer fills the bags and
            // serves both, and the second stops here.
            if (AccessoryBag().AlreadySetBag) return;
            std::vector<Accessory> accessories;
            std::vector<std::shared_ptr<RelicInfo>> relics;
            for (const Accessory& accessory : all) {
                const auto* row = FindRow(accessory);
                if (!row) continue;
                // What is not of the kind Accessory goes to the relics, but only if its
                // DisplayInfoId has a row there; otherwise it is left out without a log entry.
                if (row->AccessoryItemKind == AccessoryItemKind::Accessory) {
                    accessories.push_back(accessory);
                } else if (const auto* visual = Data::Master().RelicInfoTable->Find(row->DisplayInfoId)) {
                    relics.push_back(std::make_shared<RelicInfo>(accessory, *row, *visual));
                }
            }
            _news.Answer(asked, [=, this] {
                AccessoryBag().SetBag(accessories);
                RelicBag().SetRelicBag(relics);
            });
            // Comes after the bags are set, because the askers' callbacks read from them.
            _accessoryAskers.Answer();
        };
        // The load may outlive the engine, so its answer is bound to the engine's life. The
        // server's failure carries a code that the askers do not take, so it is dropped.
        _server.RequestAccessoryBag(PlayerId(), WhileAlive(*this, loaded), WithoutCode(lost));
    }

    void NeedArmors(SuccessResponse there, LogicFailedResponse failed) {
        if (ArmorBag().AlreadySetBag) return there();
        const auto lost = _armorAskers.Add(there, failed);
        const auto loaded = [=, this, asked = _news.Ask()](std::vector<Armor> armors) {
            // Armors without a row in the master data are dropped before the bag is set, so later
            // lookups need not expect them from a load.
            std::erase_if(armors, [](const Armor& armor) { return !FindRow(armor); });
            _news.Answer(asked, [=, this] { ArmorBag().SetBag(armors); });
            _armorAskers.Answer();
        };
        _server.RequestArmorBag(PlayerId(), WhileAlive(*this, loaded), WithoutCode(lost));
    }

    void NeedOutfits(SuccessResponse there, LogicFailedResponse failed) {
        if (Outfits().AlreadySet) return there();
        const auto lost = _outfitAskers.Add(there, failed);
        const auto loaded = [=, this, asked = _news.Ask()](
                                int64_t currentSetId, const std::vector<CharacterAvatarInformation>& sets) {
            if (Outfits().AlreadySet) return;
            _news.Answer(asked, [=, this] {
                // The sets and the current id are changed in one step, so the id is not left
                // pointing into an older list.
                Outfits().SetAvatars(sets);
                Outfits().CurrentSetId = currentSetId;
            });
            _outfitAskers.Answer();
        };
        _server.RequestAvatarSet(PlayerId(), WhileAlive(*this, loaded), WithoutCode(lost));
    }

    // Gives none both when the accessory is not owned and when the bag has not been built yet; the
    // caller can't tell the two apart.
    std::optional<Accessory> TryGetAccessory(int32_t masterId) const {
        const auto* node = Own<AccessoryBagNode>();
        return IfAny(node ? node->AccessoryBag->FindAccessory(masterId) : nullptr);
    }

    std::shared_ptr<RelicInfo> TryGetRelic(int32_t masterId) const {
        const auto* node = Own<AccessoryBagNode>();
        return node ? node->RelicBag->FindRelic(masterId) : nullptr;
    }

    std::optional<Armor> TryGetArmor(int32_t masterId) const {
        const auto* node = Own<ArmorBagNode>();
        return IfAny(node ? node->ArmorBag->FindArmor(masterId) : nullptr);
    }

    void OnReceivePlayerAvatarBagRequest(PlayerAvatarBagResponse success, LogicFailedResponse failed) {
        StartTask(GetAvatarBag(success, failed));
    }

    // Waits for three loads side by side and for the character in the field. The callbacks come in
    // by value because the routine outlives the request that started it.
    Routine<> GetAvatarBag(PlayerAvatarBagResponse success, LogicFailedResponse failed) {
        struct Loads {
            // One for each of the three Need calls below; a new one there needs a higher count
            // here. A bag that is already filled counts down at once, so with two of them filled
            // only 1 is left to wait for.
            int missing = 3;
            bool hasFailed = false;
        };
        // Shared with the callbacks, because after a first failure the routine ends while the
        // other loads may still answer.
        const auto loads = std::make_shared<Loads>();
        const auto there = [loads] { --loads->missing; };
        const auto lost = [loads] { loads->hasFailed = true; };
        NeedArmors(there, lost);
        NeedAccessories(there, lost);
        NeedOutfits(there, lost);
        // A single failure ends the wait, whatever is still under way. Without one, all three
        // loads and the look are needed, so WornLook can be dereferenced below.
        co_await Until([&] { return loads->hasFailed || (loads->missing == 0 && WornLook()); });
        if (loads->hasFailed) co_return failed();
        success(Outfits().CurrentSetId, Outfits().Avatars, WornLook()->MainWeaponId, ArmorBag().Armors,
                AccessoryBag().Accessories);
    }

    // Outfits have no weapon: only the character in the field tells which it carries. Null until it is there.
    const CharacterAvatarInformation* WornLook() const {
        const auto* node = Own<CharacterViewNode>();
        return node && node->View->AvatarInfo ? &*node->View->AvatarInfo : nullptr;
    }

    void OnReceivePlayerUpdateAvatarRequest(const CharacterAvatarInformation& outfit, SuccessResponse success,
                                            FailedResponse failed) {
        const auto saved = [=, this] {
            // The node is asked for directly, because Outfits() would build an empty one and the
            // outfit would then be stored in a set that was never loaded.
            if (!Own<AvatarSetNode>()) return failed(-1);
            // Changed here only after the server has accepted it, so a refusal leaves the outfits
            // as they were.
            _news.Tell([=, this] { Outfits().AddOrUpdate(outfit); });
            success();
        };
        _server.RequestPlayerUpdateAvatar(outfit, WhileAlive(*this, saved), failed);
    }

    void OnReceivePlayerAvatarSetChangeRequest(int64_t setId, SuccessResponse success,
                                               LogicFailedResponse failed) {
        // Before the outfits exist here there is no set to change to, so no request is sent.
        if (!Own<AvatarSetNode>()) return failed();
        const auto changed = [=, this] {
            // The old id stays current until the server agrees.
            _news.Tell([=, this] { Outfits().CurrentSetId = setId; });
            success();
        };
        _server.RequestAvatarSetChange(setId, WhileAlive(*this, changed), WithoutCode(failed));
    }

    void OnReceivePlayerGetNewAccessoriesNotify(const std::vector<Types::ObtainedAccessory>& accessories) {
        for (const Types::ObtainedAccessory& obtained : accessories) {
            const auto* row = FindRow(obtained.AfterAccessory);
            if (!row) continue;
            // Kind and accessory are copied into the step, so it does not depend on the notice's
            // list, which is only lent to this method. A kind other than these two changes
            // nothing.
            _news.Tell([this, kind = row->AccessoryItemKind, accessory = obtained.AfterAccessory] {
                if (kind == AccessoryItemKind::Accessory) AccessoryBag().AddOrUpdateAccessory(accessory);
                if (kind == AccessoryItemKind::Relic) RelicBag().AddOrUpdateRelic(accessory);
            });
        }
    }

    void OnReceivePlayerGetNewArmorsNotify(const std::vector<Types::ObtainedArmor>& armors) {
        for (const Types::ObtainedArmor& obtained : armors) {
            // The same rule as for a load: an armor without a row does not enter the bag.
            if (FindRow(obtained.AfterArmor))
                _news.Tell([this, armor = obtained.AfterArmor] { ArmorBag().AddOrUpdateArmor(armor); });
        }
    }

    // Shared by the three loads and by the single changes to the bags.
    Foundation::Chronicle _news;
    Askers _accessoryAskers, _armorAskers, _outfitAskers;
    AvatarBagFactory& _factory = Get<AvatarBagFactory>();
    AvatarBagMediator& _server = Get<AvatarBagMediator>();
    PlayerAccessoryBagMediator& _accessories = Get<PlayerAccessoryBagMediator>();
    PlayerRelicBagMediator& _relics = Get<PlayerRelicBagMediator>();
    PlayerArmorBagMediator& _armors = Get<PlayerArmorBagMediator>();
    PlayerAvatarBagMediator& _dressing = Get<PlayerAvatarBagMediator>();
};
ENGINE(AvatarBagEngine);

}

}
