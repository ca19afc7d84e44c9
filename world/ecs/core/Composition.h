#pragma once

#include <memory>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "world/ecs/core/EnginesRoot.h"
#include "world/ecs/core/Orders.h"
#include "world/mediators/Provider.h"

namespace World {

class TaskRunner;

// Who is to be in a world. What its kind does not list is left out.
struct WorldPlan {
    // All that the program has.
    static WorldPlan Whole(WorldKind kind) { return {kind, EngineType::All(), ProviderType::All()}; }

    WorldKind Kind;
    std::vector<EngineType> Engines;
    std::vector<ProviderType> Providers;
};

// Owns the engines, providers, mediators, sequencers and factories of one world, and knows in which order
// they are made, started and ended. Its context calls the steps.
class Composition final : public IWorldParts, public IMediators, public Alive {
  public:
    Composition(WorldPlan plan, TaskRunner& context, IMemoryManager& memoryManager,
                const ContextTemplateHolder* templates);
    ~Composition();

    void OnContextCreated();
    Routine<> OnContextInitialized();
    // False when an engine has thrown.
    bool Update() { return _enginesRoot.Update(); }
    void OnApplicationQuit() { _enginesRoot.Dispose(); }
    // Screens find no mediator of this world any more.
    void Unpublish();
    // Whatever has happened before, and whatever one of its steps throws.
    void OnContextDestroyed();

    WorldKind Kind() const { return _plan.Kind; }
    Entities& NodesDB() { return _enginesRoot.NodesDB(); }
    const ContextTemplateHolder& Templates() const;
    SceneObject& Object() const;
    TaskRunner& Tasks() const { return _context; }
    IMemoryManager& Memory() const { return _memoryManager; }

    // Null where this world has none.
    Engine* FindEngine(EngineId id) const { return _enginesRoot.FindEngine(id); }

    // The engines, providers and steps that are listed and not there, and the providers that are there and
    // not listed. Whole once the world has started.
    const std::vector<std::string>& Missing() const { return _missing; }
    void NoteMissing(std::string what);

    Mediator* FindPublished(const std::type_info& type) override;

  private:
    struct OwnMediator {
        std::unique_ptr<Mediator> mediator;
        const MediatorType* type;
        const Orders::Row* row;
    };

    bool Has(const std::type_info& type) const override;
    Mediator& GetMediator(const MediatorType& type) override;
    Sequencer& GetSequencer(const std::type_info& type, Sequencer* (*make)()) override;
    Factory& GetFactory(const std::type_info& type, Factory* (*make)(Composition&)) override;

    void CreateProviders(Orders::Trait trait);
    void NoteUnlistedProviders();
    void SetUpSequencers();
    void SetUp(Sequencer& sequencer);

    const WorldPlan _plan;
    TaskRunner& _context;
    IMemoryManager& _memoryManager;
    const ContextTemplateHolder* const _templates;
    std::vector<std::string> _missing;
    bool _areGraphsSetUp = false;

    // Engines hold references to these, and so go first.
    std::vector<OwnMediator> _mediators;
    std::unordered_map<const Orders::Row*, std::unique_ptr<Sequencer>> _sequencers;
    std::unordered_map<std::type_index, std::unique_ptr<Factory>> _factories;
    std::vector<IPersistentAssetHandler*> _persistentAssetHandlers;
    std::vector<std::unique_ptr<Provider>> _providers;
    EnginesRoot _enginesRoot;
};

}
