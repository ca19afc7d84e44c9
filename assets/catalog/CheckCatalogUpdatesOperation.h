#pragma once

#include <vector>

#include "assets/catalog/ResourceLocatorInfo.h"
#include "assets/operations/AsyncOperation.h"

namespace Foundation {

// Brings whether the server has another version of any catalog in use than the one that was loaded.
class CheckCatalogUpdatesOperation final : public AsyncOperationBase<bool> {
  public:
    // Starts behind the load of the servers' hashes.
    static AsyncOperationHandle<bool> Start(const std::vector<ResourceLocatorInfo>& catalogs);

    // The next check reports a change without asking anybody.
    static void ForceChanged(bool force = true);
    // Nothing uses it yet.
    static bool IsChangeForced();

    CheckCatalogUpdatesOperation(std::vector<std::string> current, AsyncOperationHandle<> remote)
        : _current(std::move(current)), _remote(remote) {}

  private:
    void Execute() override;
    void Destroy() override { _remote.Release(); }

    const std::vector<std::string> _current;
    AsyncOperationHandle<> _remote;
};

}
