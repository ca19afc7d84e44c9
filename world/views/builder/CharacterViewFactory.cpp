/*
 * Loads the template of each race in the master data, in turn, and keeps the finished handles by
 * race, from which Create makes new scene objects; a template that fails is logged and leaves its
 * race without a model.
 */
#include "world/views/builder/CharacterViewFactory.h"

#include "assets/AssetSystem.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Races.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/scene/Template.h"

namespace World {

Routine<> CharacterViewFactory::Initialize() {
    if (!Data::MasterDataTable::IsLoaded()) co_return;
    // A copy, as the loop waits between rows and must not hang on a table that may be replaced
    // meanwhile.
    const auto races = Data::Master().RaceInfoTable->items;
    for (const auto& race : races) {
        Foundation::OwnedHandle load(Foundation::AssetSystem::LoadAssetAsync<SceneObject>(race.TemplatePath));
        co_await *load;
        if (load.HasSucceeded()) {
            _raceSpecificFactories[race.Race] = std::move(load);
        } else {
            Log::Error(Format("Failed to load RaceInfo template {0}", race.Race));
        }
    }
}

SceneObject* CharacterViewFactory::Create(Types::Race race) const {
    const auto found = _raceSpecificFactories.find(race);
    if (found == _raceSpecificFactories.end() || !found->second.HasSucceeded()) return nullptr;
    return Instantiate(*found->second->Result());
}

}
