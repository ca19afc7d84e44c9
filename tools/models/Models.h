/*
 * Declares the builders, each of which returns a whole model file.
 */
#pragma once

#include "tools/models/ModelFile.h"

namespace Models {

ModelFile MakeHuman();
ModelFile MakeMeadow();

}
