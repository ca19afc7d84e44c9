/*
 * Each teleport creates the UI root that suits the destination, unless it exists, and destroys the
 * other; as creating runs as a task, the last choice is kept and compared again once the root has
 * loaded.
 */
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "ui/framework/UIManager.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Engine.h"

namespace World {

namespace {

using Tovanel::UI::UIManager;

constexpr std::string_view TOWN_UI_ROOT_KEY = "TownUI", BATTLE_UI_ROOT_KEY = "BattleUI";

// Docks the battle panel below the field, or in a town the town's.
class BattleDockEngine : public Engine, public Steps<TeleportInformation> {
  public:
    using Engine::Engine;

    void Step(TeleportInformation& teleport, int) override {
        UIManager* const manager = UIManager::Get();
        if (!manager) return;
        const bool town = Data::Master().CommonParametersTable->IsTownAreaId(teleport.NextMasterAreaId);
        _keptRoot = town ? TOWN_UI_ROOT_KEY : BATTLE_UI_ROOT_KEY;
        if (!manager->HasUIRootInstance(_keptRoot)) StartTask(CreateRoot(_keptRoot));
        manager->DestroyUIRoot(std::string(town ? BATTLE_UI_ROOT_KEY : TOWN_UI_ROOT_KEY));
    }

  private:
    // Takes the key by value, as _keptRoot may change meanwhile: if TownUI is loading when a
    // teleport picks BattleUI, the two differ and TownUI goes.
    Routine<> CreateRoot(std::string key) {
        co_await UIManager::Get()->CreateUIRootRoutine(key);
        // The next teleport may have begun while it was loading.
        if (key != _keptRoot) UIManager::Get()->DestroyUIRoot(key);
    }

    std::string _keptRoot;
};

ENGINE(BattleDockEngine);

}

}
