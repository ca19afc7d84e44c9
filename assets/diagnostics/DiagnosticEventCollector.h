#pragma once

#include <map>
#include <span>
#include <string_view>

#include "assets/diagnostics/DiagnosticEvent.h"
#include "assets/operations/DelegateList.h"
#include "platform/scene/Singletons.h"

namespace Foundation {

// Hands the events of the asset system to whoever watches it, with frame rate and heap size four times a
// second.
class DiagnosticEventCollector final : public SingletonComponent<DiagnosticEventCollector> {
  public:
    static constexpr SingletonOptions Options{.Persistent = true, .CreateOnRequest = true};
    static constexpr std::string_view PlayerConnectionGuid = "00000001-0002-0003-1401-20200409062c";

    using Handler = Delegate<void(const DiagnosticEvent&)>;
    // A handler hears first how each operation that still lives was created. Nothing uses these yet.
    static void RegisterEventHandler(Handler handler);
    static void UnregisterEventHandler(const Handler& handler);

    // The way to a profiling tool, which gets every event serialized.
    Delegate<void(std::string_view messageId, std::span<const uint8_t> bytes)> Connection;

    void PostEvent(const DiagnosticEvent& event);
    // For when it will not be told of their ends.
    void ForgetOperations() { _createdEvents.clear(); }

    void OnUpdate() override;

  private:
    std::map<int32_t, DiagnosticEvent> _createdEvents;
    DelegateList<const DiagnosticEvent&> _eventHandlers;
    double _lastTickSent = 0;
    int64_t _lastFrame = 0;
    double _fpsAvg = 30;
};

}
