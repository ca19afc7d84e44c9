// Precompiled for the tests.
#pragma once

#include <gmock/gmock.h>

#include "tools/precompiled/Game.h"
