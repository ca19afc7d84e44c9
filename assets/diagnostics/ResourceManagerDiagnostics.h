#pragma once

#include <cstdint>
#include <string>

#include "assets/diagnostics/DiagnosticEventType.h"

// Makes diagnostic events of what happens to operations.
namespace Foundation::ResourceManagerDiagnostics {

void Register();
void Unregister();

// Tells of something that is no operation.
void PostEvent(std::string graph, std::string displayName, int32_t id, DiagnosticEventType eventType,
               int32_t value);

}
