/*
 * Holds one shared asset in a static slot: Initialize loads it, by a callback if it is not there
 * yet, and Get reads it.
 */
#include "ui/widgets/UIPreloadResources.h"

#include "assets/AssetSystem.h"
#include "foundation/Reset.h"

namespace Tovanel::UI {

DATA_ASSET(UIPreloadResources);

namespace {

Asset<UIPreloadResources> s_instance;
// Lets go of the asset on a reset; Get gives null again until another Initialize has completed.
const Foundation::OnReset s_reset([] { s_instance = {}; });

}

Foundation::AsyncOperationHandle<> UIPreloadResources::Initialize() {
    const auto load = Foundation::AssetSystem::LoadAssetAsync<UIPreloadResources>(AssetName);
    // Whoever waits for what is loaded already goes on before the callback comes.
    if (load.IsCompleted()) {
        s_instance = load.Result();
    } else {
        load.CompletedT([](Foundation::AsyncOperationHandle<Asset<UIPreloadResources>> done) {
            s_instance = done.AwaitedResult();
        });
    }
    return load;
}

const UIPreloadResources* UIPreloadResources::Get() { return s_instance.Get(); }

}
