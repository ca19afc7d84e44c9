/*
 * Passes diagnostic events on to a connected tool and to registered handlers. PostEvent also
 * remembers the creation of operations still alive, so that a handler that registers late can be
 * told of them. OnUpdate adds frame rate and heap size at intervals through the same path.
 */
#include "assets/diagnostics/DiagnosticEventCollector.h"

#include <malloc.h>

#include "platform/frame/Clock.h"

namespace Foundation {

void DiagnosticEventCollector::RegisterEventHandler(Handler handler) {
    if (!handler) throw ArgumentNull("handler");
    DiagnosticEventCollector* const collector = Get(true);
    if (!collector) return;
    collector->_eventHandlers.Add(handler);
    // A copy, since the handler may load and release.
    for (const auto& [id, created] : std::map(collector->_createdEvents)) handler(created);
}

void DiagnosticEventCollector::UnregisterEventHandler(const Handler& handler) {
    if (handler == nullptr) throw ArgumentNull("handler");
    // With no collector there is nothing to remove, and none is created for it.
    if (!Exists()) return;
    Log::Info("UnregisterEventHandlerInternal " + ShortTypeName(typeid(handler)));
    Get(false)->_eventHandlers.Remove(handler);
}

void DiagnosticEventCollector::PostEvent(const DiagnosticEvent& event) {
    // Forgotten once destroyed, or late handlers would hear of operations that are gone.
    if (event.Stream == DiagnosticEventType::AsyncOperationDestroyed) _createdEvents.erase(event.ID);
    if (event.Stream == DiagnosticEventType::AsyncOperationCreate)
        _createdEvents.try_emplace(event.ID, event);
    if (Connection) Connection(PlayerConnectionGuid, event.Serialize());
    _eventHandlers.Invoke(event);
}

void DiagnosticEventCollector::OnUpdate() {
    constexpr double period = 0.25;
    const double now = Clock::RealTime(), elapsed = now - _lastTickSent;
    if (elapsed <= period) return;
    // Each measurement weighs half, the past the other half: 30 frames in 0.5 seconds are 60,
    // which after an average of 40 gives 50. Done even when nobody listens, so the average stays
    // current.
    _fpsAvg = (double(Clock::Frame() - _lastFrame) / elapsed + _fpsAvg) * 0.5;
    _lastFrame = Clock::Frame();
    _lastTickSent = now;
    // Measuring the heap walks through it: no player pays for that.
    if (!Connection && _eventHandlers.Count() == 0) return;

    PostEvent({.ID = WellKnownDiagnosticEventIds::FrameRate,
               .Stream = DiagnosticEventType::FrameRate,
               .Frame = int32_t(_lastFrame),
               .Value = int32_t(_fpsAvg),
               .Graph = GraphNames::FrameCount,
               .DisplayName = "FPS"});
    // Bytes in use in the heap plus those mapped directly, sent in units of 1024: 2097152 bytes
    // become 2048.
    const struct mallinfo2 heap = mallinfo2();
    PostEvent({.ID = WellKnownDiagnosticEventIds::HeapSize,
               .Stream = DiagnosticEventType::HeapSize,
               .Frame = int32_t(_lastFrame),
               .Value = int32_t((heap.uordblks + heap.hblkhd) / 1024),
               .Graph = GraphNames::MemoryCount,
               .DisplayName = "Heap Size"});
}

}
