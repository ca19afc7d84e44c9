/*
 * Loads the master data through AssetSystem and publishes it with Set once it has arrived. The
 * handle is kept, so that the next load can release it and a reset can drop it.
 */
#include "data/masterdata/MasterDataTable.h"

#include "assets/AssetSystem.h"
#include "data/masterdata/AllTables.h"
#include "data/util/ErrorReport.h"
#include "foundation/Reset.h"

namespace Data {

using namespace Foundation;

namespace {

AsyncOperationHandle<Platform::Asset<MasterDataTable>> s_operationHandle;

const OnReset s_reset([] {
    MasterDataTable::Set(nullptr);
    s_operationHandle = {};
});

}

AsyncOperationHandle<> MasterDataTable::Initialize() {
    if (s_operationHandle.IsValid()) s_operationHandle.Release();
    s_operationHandle = AssetSystem::LoadAssetAsync<MasterDataTable>(AssetName);
    s_operationHandle.CompletedT([](const auto& load) {
        if (load.Result()) return Set(load.Result().Shared());
        ErrorReport::AddError("Could not load the master data");
    });
    return s_operationHandle;
}

// Defined here because Table creates and deletes its T, which needs the full types from
// AllTables.h.
MasterDataTable::MasterDataTable() = default;
MasterDataTable::~MasterDataTable() = default;

void MasterDataTable::OnLoaded() {
    Platform::EachField(*this, [](const char*, auto& table) { table->OnLoaded(); });
}

}
