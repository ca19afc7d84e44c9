/*
 * Fills the player's weapon bag from the server and hands its weapons to the screens. A request
 * that comes before the bag is set waits in _askers until the server's list is stored; later ones
 * are answered at once from the component. Notifications write single weapons into the same bag
 * through StoreWeapon.
 */
#include "data/events/GameEvents.h"
#include "features/belongings/Askers.h"
#include "features/equipment/OwnedWeapons.h"
#include "foundation/EventBus.h"
#include "world/ecs/core/Engine.h"
#include "world/mediators/Answers.h"
#include "world/mediators/equipment/PlayerWeaponBagMediator.h"
#include "world/mediators/equipment/WeaponBagMediator.h"

namespace World {

namespace {

using Types::ObtainedWeapon;
using Types::Weapon;

// Keeps the player's weapons: loaded when somebody first asks, then brought up to date one by one.
class WeaponBagEngine : public Engine {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _server.NotifyPlayerGetNewWeapons += Bind<&WeaponBagEngine::OnReceivePlayerGetNewWeaponsNotify>(this);
        _server.NotifyPlayerSyncWeaponBag += Bind<&WeaponBagEngine::OnReceivePlayerSyncWeaponBagNotify>(this);
        _screens.RequestPlayerWeaponBag = Bind<&WeaponBagEngine::OnReceivePlayerWeaponBagRequest>(this);
    }

  private:
    IWeaponBagComponent& Bag() {
        auto* node = nodesDB.TryQueryNode<WeaponBagNode>(PlayerId());
        return *(node ? *node : _factory.Build(PlayerId())).WeaponBag;
    }

    void OnReceivePlayerWeaponBagRequest(PlayerWeaponBagResponse success, LogicFailedResponse failed) {
        if (Bag().AlreadySetBag) return success(Bag().Weapons);
        // Reads the bag only when it is called, so a waiting caller gets the weapons as they are
        // after loading.
        const auto lost = _askers.Add([=, this] { success(Bag().Weapons); }, failed);
        const auto loaded = [this](const std::vector<Weapon>& weapons) {
            // Must come before Answer(), because the waiting callbacks read the bag.
            SetWeaponBag(weapons);
            _askers.Answer();
        };
        _server.RequestWeaponBag(PlayerId(), WhileAlive(*this, loaded), WithoutCode(lost));
    }

    void SetWeaponBag(const std::vector<Weapon>& weapons) {
        std::vector<std::shared_ptr<WeaponInfo>> known;
        for (const Weapon& weapon : weapons) {
            // A weapon for which no row is found is left out of the bag.
            if (const auto* row = FindWeaponRow(weapon))
                known.push_back(std::make_shared<WeaponInfo>(*row, weapon));
        }
        Bag().SetBag(std::move(known));
    }

    void OnReceivePlayerGetNewWeaponsNotify(const std::vector<ObtainedWeapon>& weapons) {
        IWeaponBagComponent& bag = Bag();
        bool haveNewWeapon = false;
        for (const ObtainedWeapon& obtained : weapons) {
            // StoreWeapon stands first so that it runs for every entry, also for one with a
            // BeforeWeapon, which is stored but does not count as new.
            if (StoreWeapon(bag, obtained.AfterWeapon) && !obtained.BeforeWeapon) haveNewWeapon = true;
        }
        // Posted once for the batch: three new weapons give one event, and none if all had a
        // BeforeWeapon.
        if (haveNewWeapon) Foundation::EventBus::Post(Tovanel::Events::NewWeaponEvent{haveNewWeapon});
    }

    void OnReceivePlayerSyncWeaponBagNotify(const std::vector<Weapon>& weapons) {
        IWeaponBagComponent& bag = Bag();
        for (const Weapon& weapon : weapons) StoreWeapon(bag, weapon);
    }

    Askers _askers;
    WeaponBagFactory& _factory = Get<WeaponBagFactory>();
    WeaponBagMediator& _server = Get<WeaponBagMediator>();
    PlayerWeaponBagMediator& _screens = Get<PlayerWeaponBagMediator>();
};
ENGINE(WeaponBagEngine);

}

}
