#pragma once

#include "platform/core/Enum.h"

namespace Platform {

// How a value goes from its start to its end. Authored data holds the numbers.
ENUM(Ease, (Default, 0), (Linear, 1),                               // Default is OutQuad
     (InSine, 2), (OutSine, 3), (InOutSine, 4),                     //
     (InQuad, 5), (OutQuad, 6), (InOutQuad, 7),                     //
     (InCubic, 8), (OutCubic, 9), (InOutCubic, 10),                 //
     (InQuart, 11), (OutQuart, 12), (InOutQuart, 13),               //
     (InQuint, 14), (OutQuint, 15), (InOutQuint, 16),               //
     (InExpo, 17), (OutExpo, 18), (InOutExpo, 19),                  //
     (InCirc, 20), (OutCirc, 21), (InOutCirc, 22),                  //
     (InElastic, 23), (OutElastic, 24), (InOutElastic, 25),         //
     (InBack, 26), (OutBack, 27), (InOutBack, 28),                  //
     (InBounce, 29), (OutBounce, 30), (InOutBounce, 31),            //
     (Flash, 32), (InFlash, 33), (OutFlash, 34), (InOutFlash, 35),  // there and back, and there again
     (Reserved, 36),                                                // as Linear
     (Custom, 37));                                                 // a curve

// The part of the way that is done after this part of the time; 0 at 0 and 1 at 1. A custom ease is linear
// here: its curve is the caller's.
double EaseAt(Ease ease, double t);

}
