/*
 * Numbers run from 0 without gaps, because PerCategory uses them as array places.
 */
#pragma once

#include "platform/core/Enum.h"

namespace Tovanel::Sound {

ENUM(SoundCategory, (None, 0), (Spell, 1), (Ambient, 2), (Music, 3), (CombatMusic, 4), (Narration, 5),
     (NarrationMusic, 6), (UI, 7), (Errors, 8), (Foley, 9), (Voice, 10));

}
