/*
 * Fixes the numbers of the diagnostic event kinds, from 0 to 11, the last six concerning
 * asynchronous operations.
 */
#pragma once

#include "platform/core/Enum.h"

namespace Foundation {

ENUM(DiagnosticEventType, (EventCount, 0), (FrameRate, 1), (HeapSize, 2), (PoolCount, 3), (InstanceCount, 4),
     (QueueCount, 5), (AsyncOperationFail, 6), (AsyncOperationCreate, 7), (AsyncOperationProgress, 8),
     (AsyncOperationCompleted, 9), (AsyncOperationReferenceCount, 10), (AsyncOperationDestroyed, 11));

}
