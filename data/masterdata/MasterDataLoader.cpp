/*
 * Waits for the asset system before it asks for the master data, which is loaded through that
 * system.
 */
#include "data/masterdata/MasterDataLoader.h"

#include "assets/AssetSystem.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/scene/ComponentFields.h"

namespace Data {

using namespace Platform;

Routine<> MasterDataLoader::Load() {
    co_await Foundation::AssetSystem::InitializeAsync();
    co_await MasterDataTable::Initialize();
}

COMPONENT(MasterDataLoader);

}
