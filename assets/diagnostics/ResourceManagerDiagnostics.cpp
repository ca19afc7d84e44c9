/*
 * Turns what operations report into diagnostic events and passes them to the collector. Register
 * creates the collector and installs a handler object in AsyncOperation; that object remembers a
 * filled-in event for each operation id and copies it for later reports. Posting for operations
 * and for other things alike ends in Post, which drops the event when no collector exists.
 */
#include "assets/diagnostics/ResourceManagerDiagnostics.h"

#include <unordered_map>

#include "assets/diagnostics/DiagnosticEventCollector.h"
#include "assets/operations/AsyncOperation.h"
#include "platform/frame/Clock.h"

namespace Foundation::ResourceManagerDiagnostics {

namespace {

void Post(DiagnosticEvent event, DiagnosticEventType type, int32_t value) {
    // Asks first and then gets without creating, so a late event cannot bring the collector back
    // to life.
    if (!DiagnosticEventCollector::Exists()) return;
    event.Stream = type;
    event.Frame = int32_t(Clock::Frame());
    event.Value = value;
    DiagnosticEventCollector::Get(false)->PostEvent(event);
}

DiagnosticEvent InfoOf(const AsyncOperation& operation) {
    std::vector<int32_t> dependencies;
    for (const AsyncOperationHandle<>& dependency : operation.Handle().GetDependencies())
        dependencies.push_back(dependency.Id());
    return {.Dependencies = std::move(dependencies),
            .ID = operation.Id(),
            .Graph = GraphNames::ResourceManager,
            .DisplayName = operation.DebugName()};
}

// An operation keeps the name and the dependencies that it had at its first event.
class OperationEvents {
  public:
    void operator()(const AsyncOperation& operation, DiagnosticEventType type, int32_t value) {
        if (type == DiagnosticEventType::AsyncOperationDestroyed) {
            // Taking the entry out posts the remembered event and forgets it in one step. An
            // operation whose first report is its end has no entry, and nothing is posted for it.
            if (auto known = _infos.extract(operation.Id())) Post(std::move(known.mapped()), type, value);
            return;
        }
        if (!_infos.contains(operation.Id())) _infos.emplace(operation.Id(), InfoOf(operation));
        Post(_infos.at(operation.Id()), type, value);
    }

  private:
    std::unordered_map<int32_t, DiagnosticEvent> _infos;
};

}

void Register() {
    DiagnosticEventCollector::Get(true);
    AsyncOperation::SetDiagnosticHandler(OperationEvents());
}

void Unregister() {
    AsyncOperation::SetDiagnosticHandler(nullptr);
    if (DiagnosticEventCollector::Exists()) DiagnosticEventCollector::Get(false)->ForgetOperations();
}

void PostEvent(std::string graph, std::string displayName, int32_t id, DiagnosticEventType eventType,
               int32_t value) {
    Post({.ID = id, .Graph = std::move(graph), .DisplayName = std::move(displayName)}, eventType, value);
}

}
