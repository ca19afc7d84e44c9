/*
 * Forwards loading and unloading of the built-in bundle to the one AssetLoader and keeps no state
 * itself.
 */
#include "platform/system/Resources.h"

#include "platform/frame/Workers.h"
#include "platform/system/AssetLoader.h"

namespace Platform {

AnyAsset Resources::LoadAny(const std::string& path) {
    AssetLoader& loader = AssetLoader::Get();
    const auto& bundle = loader.Resources();
    // Without the bundle the answer is an empty asset.
    return bundle ? loader.LoadNow(*bundle, path) : AnyAsset();
}

Later<AnyAsset> Resources::LoadAnyLater(const std::string& path) {
    AssetLoader& loader = AssetLoader::Get();
    return loader.Load(loader.Resources(), path);
}

void Resources::Unload(const AnyAsset& asset) { AssetLoader::Get().Unload(asset); }

Later<bool> Resources::UnloadUnused() {
    const Later<bool> later;
    // The lambda holds its own copy of the handle, so the result can be finished after this
    // function has returned.
    PostToMain([later] {
        AssetLoader::Get().UnloadUnused();
        later.Finish(true);
    });
    return later;
}

void Resources::ResetForTests() { AssetLoader::Get().ResetForTests(); }

}
