#include "world/ecs/core/Composition.h"

#include <algorithm>

#include "foundation/ServiceRegistry.h"
#include "platform/core/GiveBack.h"
#include "platform/scene/SceneObject.h"
#include "world/ecs/core/TaskRunner.h"

namespace World {

using Foundation::ServiceRegistry;
using Orders::Row;

namespace {

const Row& RowOf(const std::type_info& type) {
    const std::string name = ShortTypeName(type);
    for (const std::span<const Row> rows : {Orders::Mediators(), Orders::Sequencers(), Orders::Factories()}) {
        if (auto* const row = FirstWith(rows, &Row::Name, name)) return *row;
    }
    throw InvalidOperation(name + " is in no list of a world: it needs a row in Orders.cpp");
}

}

Composition::Composition(WorldPlan plan, TaskRunner& context, IMemoryManager& memoryManager,
                         const ContextTemplateHolder* templates)
    : _plan(std::move(plan)),
      _context(context),
      _memoryManager(memoryManager),
      _templates(templates),
      _enginesRoot(memoryManager) {}

Composition::~Composition() = default;

void Composition::OnContextCreated() {
    CreateProviders(Orders::EarlyProvider);
    for (const EngineId id : Values<EngineId>()) {
        if (!IsIn(Kind(), id)) continue;
        auto* const type = FirstWith(_plan.Engines, &EngineType::id, id);
        if (!type) {
            NoteMissing(NameOf(id));
        } else {
            _enginesRoot.AddEngine(id, std::unique_ptr<Engine>(type->make(*this)));
        }
    }
}

Routine<> Composition::OnContextInitialized() {
    CreateProviders(Orders::OwnProvider);
    NoteUnlistedProviders();
    _enginesRoot.RegisterMediators();
    ServiceRegistry::RegisterService<IMediators>(this);
    SetUpSequencers();
    for (size_t i = 0; i < _persistentAssetHandlers.size(); ++i) {
        co_await _persistentAssetHandlers[i]->LoadAssets();
    }
    _enginesRoot.BroadcastFrameworkInitialized();
}

void Composition::Unpublish() {
    if (ServiceRegistry::GetService<IMediators>() == this) ServiceRegistry::UnregisterService<IMediators>();
}

void Composition::OnContextDestroyed() {
    Unpublish();
    for (const OwnMediator& own : _mediators) own.type->renew(*own.mediator);
    for (auto& provider : _providers) provider.reset();
    _providers.clear();
    _enginesRoot.Dispose();
    for (IPersistentAssetHandler* handler : std::exchange(_persistentAssetHandlers, {})) {
        GiveBack([&] { handler->ReleaseAssets(); }).Now();
    }
}

void Composition::CreateProviders(Orders::Trait trait) {
    for (const Row& row : Orders::Mediators()) {
        if (!row.IsIn(Kind()) || !(row.Traits & trait)) continue;
        auto* const type = FirstWith(_plan.Providers, &ProviderType::mediatorName, row.Name);
        if (!type) {
            NoteMissing(Format("The provider of {0}", row.Name));
        } else {
            _providers.emplace_back(type->make(GetMediator(*type->mediator)));
        }
    }
}

void Composition::NoteUnlistedProviders() {
    for (const ProviderType& type : _plan.Providers) {
        const auto row = std::ranges::find(Orders::Mediators(), type.mediatorName, &Row::Name);
        if (row == Orders::Mediators().end() ||
            !(row->Traits & (Orders::OwnProvider | Orders::EarlyProvider)))
            NoteMissing(Format("A row for the provider of {0}", type.mediatorName));
    }
}

void Composition::SetUpSequencers() {
    _areGraphsSetUp = true;
    for (const Row& row : Orders::Sequencers()) {
        if (const auto own = _sequencers.find(&row); own != _sequencers.end()) SetUp(*own->second);
    }
}

void Composition::SetUp(Sequencer& sequencer) {
    sequencer._world = this;
    if (!sequencer._isAbsent) sequencer.Setup();
}

const ContextTemplateHolder& Composition::Templates() const {
    if (!_templates) throw NullReference("This world was given no templates");
    return *_templates;
}

SceneObject& Composition::Object() const { return _context.Object(); }

void Composition::NoteMissing(std::string what) {
    if (std::ranges::find(_missing, what) == _missing.end()) _missing.push_back(std::move(what));
}

Mediator* Composition::FindPublished(const std::type_info& type) {
    if (Object().IsDying()) return nullptr;
    for (const OwnMediator& own : _mediators) {
        if (own.row->IsPublishedIn(Kind()) && own.type->info == type) return own.mediator.get();
    }
    return nullptr;
}

bool Composition::Has(const std::type_info& type) const { return RowOf(type).IsIn(Kind()); }

Mediator& Composition::GetMediator(const MediatorType& type) {
    for (const OwnMediator& own : _mediators) {
        if (own.type == &type && own.row->IsIn(Kind())) return *own.mediator;
    }
    const Row& row = RowOf(type.info);
    _mediators.push_back({std::unique_ptr<Mediator>(type.make()), &type, &row});
    return *_mediators.back().mediator;
}

Sequencer& Composition::GetSequencer(const std::type_info& type, Sequencer* (*make)()) {
    const Row& row = RowOf(type);
    std::unique_ptr<Sequencer>& sequencer = _sequencers[&row];
    if (!sequencer) {
        sequencer.reset(make());
        sequencer->_isAbsent = !row.IsIn(Kind());
        if (_areGraphsSetUp) SetUp(*sequencer);
    }
    return *sequencer;
}

Factory& Composition::GetFactory(const std::type_info& type, Factory* (*make)(Composition&)) {
    if (const auto own = _factories.find(type); own != _factories.end()) return *own->second;
    if (!Has(type)) throw InvalidOperation("This world has no " + ShortTypeName(type));
    Factory& factory = *_factories.emplace(type, std::unique_ptr<Factory>(make(*this))).first->second;
    if (auto* handler = dynamic_cast<IPersistentAssetHandler*>(&factory)) {
        _persistentAssetHandlers.push_back(handler);
    }
    return factory;
}

}
