/*
 * Turns a part of the time into a part of the way. EaseAt settles the exact ends first, then the
 * flashes, and splits the remaining numbers into a family and a form. Only the In form of a family
 * is a formula; Out and InOut are mirrored from it.
 */
#include "platform/motion/Ease.h"

#include <cmath>
#include <numbers>

namespace Platform {

namespace {

constexpr double Pi = std::numbers::pi;
// Odd, so that the last leg runs upwards and arrives at 1.
constexpr int FlashLegs = 5;

// Each family by its In form; the others are that one turned round.
double In(int family, double t) {
    switch (family) {
        case 0:
            return 1 - std::cos(t * Pi / 2);
        case 1:
            return t * t;
        case 2:
            return t * t * t;
        case 3:
            return t * t * t * t;
        case 4:
            return t * t * t * t * t;
        case 5:
            // This is 2^-10 at 0, not 0; EaseAt answers for the ends itself and hides the small
            // jump.
            return std::pow(2, 10 * (t - 1));
        case 6:
            return 1 - std::sqrt(1 - t * t);
        case 7:
            return -std::pow(2, 10 * (t - 1)) * std::sin((t - 1.075) * 2 * Pi / 0.3);
        case 8:
            return t * t * (2.70158 * t - 1.70158);
    }
    // A ball let go at the end and seen backwards: four bounces, each lower.
    double left = 1 - t;
    constexpr double unit = 1 / 2.75;
    double middle = 0, floor = 0;
    if (left >= 2.5 * unit) {
        middle = 2.625 * unit;
        floor = 0.984375;
    } else if (left >= 2 * unit) {
        middle = 2.25 * unit;
        floor = 0.9375;
    } else if (left >= unit) {
        middle = 1.5 * unit;
        floor = 0.75;
    }
    // At t = 0.5, left is 0.5 and lies in the bounce around 1.5 / 2.75: 7.5625 * 0.0455^2 + 0.75 =
    // 0.7656, so the result is 0.2344.
    left -= middle;
    return 1 - (7.5625 * left * left + floor);
}

double Out(int family, double t) { return 1 - In(family, 1 - t); }

double InOut(int family, double t) {
    return t < 0.5 ? In(family, t * 2) / 2 : 0.5 + Out(family, t * 2 - 1) / 2;
}

double ThereAndBack(double t) {
    const double legs = t * FlashLegs;
    const double leg = std::floor(legs);
    // Even legs rise and odd ones fall: t = 0.3 is 1.5 legs, halfway down the second, hence 0.5.
    return std::fmod(leg, 2) == 0 ? legs - leg : 1 - (legs - leg);
}

}

double EaseAt(Ease ease, double t) {
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    constexpr int quad = 1;
    const int number = static_cast<int>(ease);
    switch (ease) {
        case Ease::Default:
            return Out(quad, t);
        case Ease::Flash:
            return ThereAndBack(t);
        case Ease::InFlash:
            return ThereAndBack(In(quad, t));
        case Ease::OutFlash:
            return ThereAndBack(Out(quad, t));
        case Ease::InOutFlash:
            return ThereAndBack(InOut(quad, t));
        default:
            break;
    }
    if (number < static_cast<int>(Ease::InSine) || number > static_cast<int>(Ease::InOutBounce)) return t;
    // The numbers run in threes from InSine = 2: InOutCubic = 10 gives family 2, form 2.
    // Reordering the enum breaks this.
    const int family = (number - 2) / 3;
    const int form = (number - 2) % 3;
    return form == 0 ? In(family, t) : form == 1 ? Out(family, t) : InOut(family, t);
}

}
