/*
 * Asks the servers for the hash of each updatable catalog and compares it with the hash that was
 * loaded. Start keeps the known hashes and the handles of the loads in two lists of equal order;
 * Execute pairs them by index and completes with one bool.
 */
#include "assets/catalog/CheckCatalogUpdatesOperation.h"

#include "assets/OperationManager.h"
#include "assets/manager/ResourceManager.h"

namespace Foundation {

namespace {

bool s_forceChanged = false;

}

void CheckCatalogUpdatesOperation::ForceChanged(bool force) { s_forceChanged = force; }
bool CheckCatalogUpdatesOperation::IsChangeForced() { return s_forceChanged; }

AsyncOperationHandle<bool> CheckCatalogUpdatesOperation::Start(
    const std::vector<ResourceLocatorInfo>& catalogs) {
    // Reading the flag also clears it, so a forced change answers one check and the next one asks
    // the servers again.
    if (std::exchange(s_forceChanged, false)) return OperationManager::CreateCompletedOperation(true);
    std::vector<std::string> current;
    GroupMembers::Handles loads;
    for (const ResourceLocatorInfo& catalog : catalogs) {
        // Skipped before either list grows, or the indices in Execute would no longer match.
        if (!catalog.CanUpdateContent()) continue;
        current.push_back(catalog.CatalogHash);
        loads.push_back(
            ResourceManager::Get().ProvideResourceAsync<std::string>(catalog.CatalogHashLocation));
    }
    const auto remote = OperationManager::JoinOperations(std::move(loads));
    auto check = std::make_unique<CheckCatalogUpdatesOperation>(std::move(current), remote);
    return AsyncOperation::StartAsync(std::move(check), remote).Convert<bool>();
}

void CheckCatalogUpdatesOperation::Execute() {
    const auto& loads = _remote.Convert<GroupMembers::Handles>().Result();
    bool isChanged = false;
    for (size_t i = 0; i < loads.size(); ++i) {
        const std::string& remote = *loads[i].Convert<Asset<std::string>>().Result();
        // An empty answer counts as no change: loaded "a1" against "b2" gives true, against ""
        // false.
        isChanged = isChanged || (!remote.empty() && remote != _current[i]);
    }
    Complete(isChanged, true);
}

}
