#pragma once

#include "data/savedata/TalkRecords.h"

namespace World {

using Data::TalkType;
using Data::TalkValue;

}
