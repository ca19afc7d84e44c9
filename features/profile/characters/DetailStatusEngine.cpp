/*
 * Answers two requests for a character's status in one common form, so that a screen can treat the
 * player and others alike. The player's is put together at once from nodes of the field, while
 * another's is asked of the servers and copied over when it comes. Both report failure without a
 * reason.
 */
#include "app/session/AccountAgent.h"
#include "platform/core/Log.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/entities/holdings/WeaponHoldings.h"
#include "world/mediators/social/CharacterProfileMediator.h"
#include "world/mediators/social/DetailStatusMediator.h"

namespace World {

namespace {

// Tells the player's status from the field, and another character's from the servers.
class DetailStatusEngine : public Engine {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _screens.RequestPlayerStatus = Bind<&DetailStatusEngine::OnReceivePlayerStatusRequest>(this);
        _screens.RequestCharacterStatus = Bind<&DetailStatusEngine::OnReceiveCharacterStatusRequest>(this);
    }

  private:
    void OnReceivePlayerStatusRequest(RequestCharacterStatusResponse success, LogicFailedResponse failed) {
        const auto* const character = nodesDB.TryQueryNode<CharacterStatusNode>(PlayerId());
        const auto* const collection = nodesDB.TryQueryNode<CollectionStatusNode>(PlayerId());
        const auto* const view = nodesDB.TryQueryNode<CharacterViewNode>(PlayerId());
        const auto* const deck = nodesDB.TryGetSingletonNode<ActiveWeaponDeckNode>();
        // All four are needed: if one is missing, the request fails as a whole instead of giving a
        // status with gaps.
        if (!character || !collection || !view || !deck) {
            Log::Error("Required nodes are not found. : DetailStatusEngine.OnReceivePlayerStatusRequest");
            return failed();
        }
        const auto& status = character->Status->Status();
        // Weapon and avatar may be absent without failing the request; they are told as id 0 and
        // an empty digest.
        const auto& weapon = deck->ActiveDeck->MainWeapon;
        const auto& avatar = view->View->AvatarInfo;
        success({.Id = PlayerId(),
                 .Name = App::AccountAgent::CurrentCharacterName(),
                 .MasterMainWeaponId = weapon ? weapon->MasterWeaponId : 0,
                 .OverallPower = status.OverallPower,
                 .Hp = status.Hp,
                 .Attack = status.Attack,
                 .Critical = status.Critical,
                 .DamageLimit = status.DamageLimit,
                 .HealLimit = status.HealLimit,
                 .CollectionLevel = collection->Status->CollectionLevel,
                 .AvatarDigest = avatar ? avatar->AvatarDigest : ""});
    }

    // A profile tells neither the power nor the collection's level.
    void OnReceiveCharacterStatusRequest(int64_t characterId, RequestCharacterStatusResponse success,
                                         LogicFailedResponse failed) {
        // OverallPower and CollectionLevel are left out and keep the defaults of the response
        // type, so they must not be read as real values here. The fields have to stay in the order
        // of their declaration, as designated initializers demand. The callback holds only success
        // and nothing of the engine.
        const auto answer = [success](const CharacterProfile& profile) {
            success({.Id = profile.Id,
                     .Name = profile.Name,
                     .MasterMainWeaponId = profile.MasterMainWeaponId,
                     .Hp = profile.Hp,
                     .Attack = profile.Attack,
                     .Critical = profile.Critical,
                     .DamageLimit = profile.DamageLimit,
                     .HealLimit = profile.HealLimit,
                     .AvatarDigest = profile.AvatarDigest});
        };
        // The servers' code is dropped, because a LogicFailedResponse takes none.
        _server.RequestCharacterProfile(PlayerId(), characterId, answer, [failed](int64_t) { failed(); });
    }

    DetailStatusMediator& _screens = Get<DetailStatusMediator>();
    CharacterProfileMediator& _server = Get<CharacterProfileMediator>();
};
ENGINE(DetailStatusEngine);

}

}
