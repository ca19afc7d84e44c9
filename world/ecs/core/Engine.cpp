#include "world/ecs/core/Engine.h"

#include "app/session/AccountAgent.h"
#include "world/ecs/core/Composition.h"
#include "world/ecs/core/TaskRunner.h"

namespace World {

namespace {

std::vector<EngineType>& Registered() {
    static std::vector<EngineType> types;
    return types;
}

}

EngineId EngineIdOf(std::string_view name) {
    if (const auto id = FromName<EngineId>(name)) return *id;
    throw InvalidOperation(Format("{0} needs a row in EngineId.h", name));
}

bool EngineType::Register() const {
    Registered().push_back(*this);
    return true;
}

const std::vector<EngineType>& EngineType::All() { return Registered(); }

Engine::Engine(Composition& world) : nodesDB(world.NodesDB()), _world(world), _parts(world) {}
Engine::~Engine() = default;

int64_t Engine::PlayerId() { return App::AccountAgent::CurrentCharacterId(); }
bool Engine::IsTutorial() const { return _world.Kind() == WorldKind::Tutorial; }

Task Engine::StartTask(Routine<> routine) { return _world.Tasks().StartTask(std::move(routine)); }

Task Engine::StartTask(Routine<> routine, std::any userData) {
    return _world.Tasks().StartTask(std::move(routine), {}, std::move(userData));
}

Task Engine::StartTask(Routine<> routine, std::stop_token cancelToken, std::any userData) {
    return _world.Tasks().StartTask(std::move(routine), std::move(cancelToken), std::move(userData));
}

Task Engine::StartTask(Routine<> routine, std::stop_token cancelToken) {
    return _world.Tasks().StartUntickedTask(std::move(routine), std::move(cancelToken));
}

void Engine::CleanUpMemory() { _world.Memory().CleanUpMemory(); }

}
