/*
 * Sorts the game server's battle messages into the mediator's events. Status updates, revivals and
 * enchants that are added, removed or take effect all end in TellStatus, which decides between the
 * character's and the creature's event. Anima comes with an appearing creature or as an update,
 * both through TellAnimas, and debug statuses have a path and events of their own. Nothing is
 * remembered between messages: each is converted and raised as it comes.
 */
#include "app/session/AccountAgent.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "data/records/RecordConverters.h"
#include "network/tcp/BattleFamilies.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/FieldFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "network/tcp/SessionFamilies.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/battle/BattleStatusMediator.h"

namespace World {

namespace {

using namespace Data;
using namespace Network;
using namespace Types;
using App::AccountAgent;

CharacterBattleStatusUpdateInfo OfCharacter(int64_t unitId, const GmclBattleStatus& status) {
    return {.Hp = status.BattleHp.NowHp,
            .MaxHp = status.BattleHp.MaxHp,
            .MaxMp = status.BattleMp.MaxMp,
            .Mp = status.BattleMp.NowMp,
            .UnitId = unitId};
}

// Takes over HP only; a creature's MP serves TellStatus and TellDebugStatus just to tell it from a
// character.
CreatureBattleStatusUpdateInfo OfCreature(int64_t unitId, const GmclBattleStatus& status) {
    return {.Hp = status.BattleHp.NowHp, .MaxHp = status.BattleHp.MaxHp, .UnitId = unitId};
}

class BattleStatusProvider : public Provider {
  public:
    explicit BattleStatusProvider(BattleStatusMediator& mediator) : _mediator(mediator) {
        GameServer& game = GameServer::Instance();
        Keep(game.TeleportProtocol().OnAppearCreatureNotification.Add(
            [this](int64_t, const GmclAppearCreature& creature, std::optional<int32_t>) {
                // Only this path skips an empty list; an anima update is passed on even when it is
                // empty.
                if (!creature.Animas.empty()) TellAnimas(creature.Unit.Id, creature.Animas);
            }));

        auto& battle = game.BattleProtocol();
        Keep(battle.OnStatusUpdateNotification.Add(Bind<&BattleStatusProvider::TellStatus>(this)));
        Keep(battle.OnAnimaStatusUpdateNotification.Add(Bind<&BattleStatusProvider::TellAnimas>(this)));
        Keep(Relay(battle.OnDyingNotification, mediator.NotifyDead));
        Keep(battle.OnReviveNotification.Add(
            [this](int64_t unitId, const GmclPosition& position, const GmclBattleStatus& status) {
                // The status goes first, so that whoever hears of the revival has already been
                // told the unit's new HP.
                TellStatus(unitId, status);
                _mediator.NotifyRevive.Raise(unitId, ToVector3(position));
            }));

        auto& enchant = game.EnchantProtocol();
        // The trailing pack swallows whatever else a message carries, so one lambda fits messages
        // of different lengths. They have to begin with the unit's id and its status.
        const auto tellStatus = [this](int64_t unitId, const GmclBattleStatus& status, const auto&...) {
            TellStatus(unitId, status);
        };
        // This message has the caster in front; without it, the rest begins as tellStatus expects.
        // The lambda copies tellStatus, a local that is gone once the constructor returns.
        Keep(enchant.OnAddEnchantNotification.Add(
            [=](int64_t /*casterId*/, const auto&... rest) { tellStatus(rest...); }));
        Keep(enchant.OnRemoveEnchantNotification.Add(tellStatus));
        Keep(enchant.OnEnchantEffectNotification.Add(tellStatus));

        auto& character = game.CharacterProtocol();
        Keep(character.OnSystemInvincibleStartNotification.Add([this] { TellInvincible(true); }));
        Keep(character.OnSystemInvincibleEndNotification.Add([this] { TellInvincible(false); }));
        Keep(game.DebugProtocol().OnBattleStatusUpdateNotification.Add(
            Bind<&BattleStatusProvider::TellDebugStatus>(this)));
    }

  private:
    // The message does not say what the unit is: only characters have the players' maximum of MP.
    void TellStatus(int64_t unitId, const GmclBattleStatus& status) {
        // The maximum is compared, not the present MP, so a character that has spent all its MP is
        // still told as one. The match is exact: any other maximum makes the unit a creature.
        if (status.BattleMp.MaxMp == Master().CommonParametersTable->PlayerMaxMp()) {
            _mediator.NotifyCharacterBattleStatusUpdate.Raise(OfCharacter(unitId, status));
        } else {
            _mediator.NotifyCreatureBattleStatusUpdate.Raise(OfCreature(unitId, status));
        }
    }

    void TellDebugStatus(int64_t unitId, const GmclBattleStatus& status) {
        // Here any MP at all makes a character, whatever the players' maximum is: MaxMp 0 with
        // NowMp 5 counts as one, 0 with 0 as a creature.
        if (status.BattleMp.MaxMp > 0 || status.BattleMp.NowMp > 0) {
            _mediator.NotifyDebugCharacterBattleStatusUpdate.Raise(OfCharacter(unitId, status));
        } else {
            _mediator.NotifyDebugCreatureBattleStatusUpdate.Raise(OfCreature(unitId, status));
        }
    }

    void TellAnimas(int64_t unitId, const std::vector<GmclAnima>& sent) {
        std::vector<Data::Anima> animas;
        for (const GmclAnima& anima : sent) {
            // An unknown element costs only its own entry: of three sent with one unknown, two are
            // told.
            if (IsKnown(anima.AnimaElement)) {
                animas.push_back({anima.AnimaElement, int32_t(anima.AnimaCount)});
            } else {
                Log::Error(
                    Format("Unit {0} has anima of the unknown element {1}", unitId, anima.AnimaElement));
            }
        }
        // Raised even if no entry is left. The list is a local, so a hearer that wants to keep it
        // has to copy it.
        _mediator.NotifyAnimaStatusUpdate.Raise(unitId, animas);
    }

    void TellInvincible(bool isInvincible) {
        // The start and end messages name no unit, so the player's current character is looked up
        // when they arrive.
        _mediator.NotifyInvincibleStatusUpdate.Raise(AccountAgent::CurrentCharacterId(), isInvincible);
    }

    BattleStatusMediator& _mediator;
};
PROVIDER(BattleStatusProvider, BattleStatusMediator);

}

}
