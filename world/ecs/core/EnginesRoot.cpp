#include "world/ecs/core/EnginesRoot.h"

#include <algorithm>

#include "platform/core/Log.h"
#include "world/ecs/core/EngineId.h"

namespace World {

void EnginesRoot::AddEngine(EngineId id, std::unique_ptr<Engine> engine) {
    engine->_id = id;
    _engines.insert(std::ranges::upper_bound(_engines, id, {}, &Engine::Id), std::move(engine));
}

Engine* EnginesRoot::FindEngine(EngineId id) const {
    const auto found = std::ranges::lower_bound(_engines, id, {}, &Engine::Id);
    return found != _engines.end() && (*found)->Id() == id ? found->get() : nullptr;
}

void EnginesRoot::RegisterMediators() {
    for (const auto& engine : _engines) {
        _memoryManager.NotifyLowMemory += Bind<&Engine::OnLowMemory>(engine.get());
        engine->RegisterMediators();
    }
}

void EnginesRoot::BroadcastFrameworkInitialized() {
    for (const auto& engine : _engines) engine->OnFrameworkInitialized();
}

bool EnginesRoot::Update() {
    _nodesDB.Sweep();
    for (const auto& engine : _engines) {
        if (_isDisposed) return false;
        try {
            engine->Update();
        } catch (...) {
            Log::Exception(std::current_exception(), "Update of " + NameOf(engine->Id()));
            return false;
        }
    }
    return true;
}

void EnginesRoot::Dispose() {
    if (std::exchange(_isDisposed, true)) return;
    for (const auto& engine : _engines) {
        try {
            engine->Dispose();
        } catch (...) {
            Log::Exception(std::current_exception(), "Dispose of " + NameOf(engine->Id()));
        }
    }
    for (const auto& engine : _engines) engine->EndLife();
    _nodesDB.Clear();
}

}
