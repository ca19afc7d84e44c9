/*
 * Applies the DATA_ASSET macro to EmotionKit, whose fields the header lists.
 */
#include "world/views/EmotionKit.h"

namespace World {

DATA_ASSET(EmotionKit);

}
