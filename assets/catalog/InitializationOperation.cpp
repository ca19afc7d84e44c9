/*
 * Registers the resource providers, then loads the settings document and through it the content
 * catalogs, one after the other. Execute does the immediate part and hands the waiting to the
 * routine Load, which _loading holds. Load collects the catalogs in a local list and gives them to
 * AssetSystem only when the last one has arrived. Failures of the catalogs go through FailWith,
 * and OnComplete then clears up according to how the operation ended.
 */
#include "assets/catalog/InitializationOperation.h"

#include "assets/AssetSystem.h"
#include "assets/cache/UnbundledAssetCache.h"
#include "assets/catalog/InitializationData.h"
#include "assets/diagnostics/ResourceManagerDiagnostics.h"
#include "assets/manager/ResourceManager.h"
#include "assets/operations/AssetErrors.h"
#include "assets/providers/AssetBundleProvider.h"
#include "assets/providers/CatalogDataProvider.h"
#include "assets/providers/DataProviders.h"
#include "assets/providers/NullProvider.h"
#include "assets/providers/UnbundledAssetProvider.h"
#include "platform/core/Format.h"
#include "platform/core/GiveBack.h"
#include "platform/core/Log.h"
#include "platform/system/NewFile.h"

namespace Foundation {

namespace {

constexpr const char* Source = "InitializationOperation";

// Teaches the asset system to turn the text of the settings into an InitializationData; text that
// does not parse becomes a Failure naming the address.
const RegisterAsset<InitializationData> s_settings(
    "InitializationData",
    [](const std::string& address, std::string_view text, AssetFinder&) -> Result<std::shared_ptr<void>> {
        const auto data = std::make_shared<InitializationData>();
        if (!FromJson(text, *data)) return Failure{address + " is no settings document"};
        return std::shared_ptr<void>(data);
    });

}

InitializationOperation::InitializationOperation(std::string settingsPath, InitializationMode mode,
                                                 bool isOffline)
    : _settingsPath(std::move(settingsPath)), _mode(mode), _isOffline(isOffline) {}

std::string InitializationOperation::DebugName() const {
    return Format("Initialization<{0}>({1}, {2})", Id(), _mode, _isOffline ? "Offline" : "Online");
}

void InitializationOperation::Execute() {
    ResourceManager& manager = ResourceManager::Get();
    // The providers must stand before Load starts, since it asks for "JsonDataProvider" by name
    // and the catalogs need theirs.
    manager.AddProvider(std::make_shared<JsonDataProvider>(true));
    manager.AddProvider(std::make_shared<TextDataProvider>(true));
    manager.AddProvider(std::make_shared<CatalogDataProvider>(_isOffline));
    manager.AddProvider(std::make_shared<AssetBundleProvider>());
    manager.AddProvider(std::make_shared<BundledAssetProvider>());
    manager.AddProvider(std::make_shared<UnbundledAssetProvider>());
    manager.AddProvider(std::make_shared<LegacyResourcesProvider>());
    manager.AddProvider(std::make_shared<NullProvider>());
    // What a game that was killed had begun to write.
    RemoveUnfinished(AssetSystem::PersistentDataPath());
    RemoveUnfinished(UnbundledAssetCache::CachePath());
    _loading.Start(Guarded(Load()));
}

Routine<> InitializationOperation::Load() {
    // No catalog exists yet that could name the settings, so their location is made by hand.
    const auto location = std::make_shared<ResourceLocation>();
    location->LoadPath = _settingsPath;
    location->ProviderName = "JsonDataProvider";
    auto settings = ResourceManager::Get().ProvideResourceAsync<InitializationData>(location, false);
    // Gives the handle back on every way out of the routine, be it the throw, an early co_return
    // or the end.
    const GiveBack releaseSettings([settings]() mutable { settings.Release(); });
    co_await settings;
    if (settings.Status() != AsyncOperationStatus::Succeeded) {
        AssetSystem::LogWarning(Source, Format("AssetSystem - Unable to load runtime data at location {0}.",
                                               settings.DebugName()));
        throw DependencyFailedException(settings.Exception());
    }
    // Kept in a field because OnComplete needs it after the settings are released. When they fail
    // to load it stays false and diagnostics remain registered.
    _endsDiagnostics = !settings.Result()->PostDiagnosticEvents;
    const auto catalogs = settings.Result()->Catalog.CreateLocator(&AssetSystem::ResolvePath);

    std::vector<ResourceLocatorInfo> loaded;
    std::vector<std::string> keys{InitializationData::BuiltInCatalogKey};
    // The built-in catalog comes first and so is also added first. Any mode but Default stops at
    // that one.
    if (_mode == InitializationMode::Default) keys.push_back(InitializationData::NotBuiltInCatalogKey);
    for (const std::string& key : keys) {
        const LocationPtr place = catalogs->LocateFirst(key, WantedType::Of<ResourceLocatorInfo>());
        if (!place) {
            const char* const error = "Unable to locate the player data catalog";
            // FailWith completes the operation but does not leave the routine; without the
            // co_return the loop would go on with a null place.
            FailWith(error, error);
            co_return;
        }
        auto catalog = ResourceManager::Get().ProvideResourceAsync<ResourceLocatorInfo>(place, false);
        const GiveBack releaseCatalog([catalog]() mutable { catalog.Release(); });
        co_await catalog;
        if (catalog.Status() != AsyncOperationStatus::Succeeded) {
            FailWith("Failed to load content catalog from " + catalog.DebugName(),
                     "Failed to load catalog data", catalog.Exception());
            co_return;
        }
        // A copy, because the handle is released at the end of this pass.
        loaded.push_back(*catalog.Result());
        // Valid only until the next push_back, which may move the list.
        const ResourceLocatorInfo& info = loaded.back();
        Log::Info(Format(">>>>>>>>>>>>>>>> {0} {1}", info.CatalogHash,
                         info.CatalogHashLocation ? info.CatalogHashLocation->LoadPath : ""));
    }
    // Added only after the whole loop: if the second catalog fails, the first is not registered
    // either.
    for (ResourceLocatorInfo& info : loaded) AssetSystem::AddLocator(std::move(info));
    Complete(InitializationMode::None, true);
}

void InitializationOperation::FailWith(const std::string& warning, const std::string& error,
                                       std::exception_ptr inner) {
    // The warning goes to the log with the details, while the shorter error and its cause travel
    // in the exception.
    AssetSystem::LogWarning(Source, warning);
    Complete(_mode, false, std::make_exception_ptr(InitializationException(error, std::move(inner))));
}

void InitializationOperation::OnComplete() {
    // Only an end with an exception resets the asset system.
    if (Exception()) AssetSystem::Reset();
    if (_endsDiagnostics) ResourceManagerDiagnostics::Unregister();
}

void InitializationOperation::Supersede() {
    if (IsCompleted()) return;
    // Stopped before completing, so that the routine cannot complete the operation a second time.
    // Unlike FailWith, this passes no exception on.
    _loading.Stop();
    Complete(_mode, false);
}

}
