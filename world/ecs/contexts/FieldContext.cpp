/*
 * Runs the life of a world that is bound to a scene object. OnCreated publishes the context and
 * builds the composition, OnStart waits until the world may start and initializes it, and OnUpdate
 * ticks it from then on. An exception or a wait that runs out leads to Fail, which shows the error
 * scene. Every way to the end goes through TearDown, which does its work once.
 */
#include "world/ecs/contexts/FieldContext.h"

#include <malloc.h>

#include "app/session/SceneDirector.h"
#include "foundation/ServiceRegistry.h"
#include "platform/core/Waits.h"
#include "platform/frame/Loop.h"
#include "platform/scene/InstancePool.h"
#include "platform/system/Resources.h"
#include "platform/system/System.h"
#include "world/ecs/core/Composition.h"
#include "world/ecs/entities/ContextTemplateHolder.h"

namespace World {

using Foundation::ServiceRegistry;

namespace {

constexpr double StartLimitSeconds = 30;

// Until it is torn down, which comes later than its destruction is asked for.
FieldContext* s_present = nullptr;

}

// Defined here and not in the header, since the unique_ptr member needs the full Composition type.
FieldContext::FieldContext() = default;

FieldContext::~FieldContext() {
    if (s_present == this) s_present = nullptr;
}

Composition& FieldContext::GetComposition() const { return Need(_composition); }

void FieldContext::OnCreated() {
    // A scene that makes its world anew does so in one step, and the former must not undo what this one does.
    if (s_present && s_present->Object().IsDying()) s_present->TearDown();
    try {
        ServiceRegistry::RegisterService<IContext>(this);
        // Published before the composition is built, so that code run while building can already
        // find the context.
        s_present = this;
        CreateBuilder();
        _composition = std::make_unique<Composition>(Plan(), *this, *this, Templates.Get());
        _composition->OnContextCreated();
    } catch (...) {
        Log::Exception(std::current_exception(), "Making the world");
        Fail();
    }
}

void FieldContext::CreateBuilder() {
    Create("InstancePool", &Object())->Add<InstancePool>();
    Instantiate(Templates->FaceIconManager, &Object());
}

void FieldContext::OnStart() {
    // OnCreated catches its exceptions, so OnStart can be reached without a composition; the flag
    // keeps such a world from starting.
    if (!_hasFailed) Start(StartWorld());
}

Routine<> FieldContext::StartWorld() {
    // A wait that begins at game time 12 ends at 42 at the latest.
    const double limit = Clock::GameTime() + StartLimitSeconds;
    co_await Until([&] { return MayStart() || Clock::GameTime() >= limit; });
    // Asked again because the wait ends for either reason; a world that becomes ready just at the
    // limit still starts.
    if (!MayStart()) {
        Log::Error("The world cannot start: the game server is not connected");
        co_return Fail();
    }
    co_await EndOfFrame();
    try {
        co_await _composition->OnContextInitialized();
    } catch (...) {
        Log::Exception(std::current_exception(), "Starting the world");
        co_return Fail();
    }
    // Set only after initialization has finished, since OnUpdate ticks the composition as soon as
    // it sees this.
    _isInitialized = true;
    _lowMemory = System::OnLowMemory.Add(Bind<&FieldContext::OnLowMemory>(this));
}

void FieldContext::Fail() {
    _hasFailed = true;
    App::SceneDirector::MoveToErrorScene(App::SceneDirector::GeneralErrorDialogId);
}

void FieldContext::OnUpdate() {
    // The tasks run only in frames where the composition's update returns true.
    if (_isInitialized && _composition->Update()) UpdateTasks();
}

void FieldContext::OnLowMemory() {
    NotifyLowMemory.RaiseSafely();
    CleanUpMemory();
}

void FieldContext::CleanUpMemory() {
    // One clearing at a time: a request that comes while another runs is dropped.
    if (!_resourceClear.Running()) _resourceClear.Start(*this, ClearResources());
}

Routine<> FieldContext::ClearResources() {
    co_await Resources::UnloadUnused();
    // With the next frame the device has let go of its pictures too. The C library would keep their memory.
    co_await NextFrame();
    malloc_trim(0);
}

void FieldContext::OnQuit() {
    Log::Info("OnApplicationQuit");
    _lowMemory.End();
}

void FieldContext::Dispose() {
    // Done at once, so that the context cannot be found in the time before the object is really
    // destroyed.
    Unpublish();
    Destroy(&Object());
}

void FieldContext::OnDestroyed() { TearDown(); }

void FieldContext::Unpublish() {
    if (_composition) _composition->Unpublish();
    // By now another context may be registered, and that one must stay.
    if (ServiceRegistry::GetService<IContext>() == this) ServiceRegistry::UnregisterService<IContext>();
}

void FieldContext::TearDown() {
    // A successor's OnCreated may have torn this world down already, and OnDestroyed then calls
    // this a second time.
    if (std::exchange(_isTornDown, true)) return;
    if (s_present == this) s_present = nullptr;
    _lowMemory.End();
    Unpublish();
    EndTasks();
    StopRoutines();
    // Told last, when the tasks and routines have been stopped and no longer work on it.
    if (_composition) _composition->OnContextDestroyed();
}

}
