/*
 * Registers the sprite sheet type through the DATA_ASSET macro.
 */
#include "platform/text/SpriteSheet.h"

namespace Platform {

DATA_ASSET(SpriteSheet);

}
