/*
 * Turns an authored distribution into one number, by its mode. The shorter Evaluate supplies the
 * chance and leaves all but a single curve to the longer one.
 */
#include "foundation/numbers/MinMaxDistribution.h"

#include "platform/core/VectorRules.h"
#include "platform/frame/Random.h"

namespace Foundation {

float MinMaxDistribution::Evaluate(float time) const {
    // A single curve may be longer than 1.
    if (Mode == MinMaxDistributionMode::Curve) return CurveMax.At(time);
    // Random::Uniform is called for a constant too, though its result is unused there.
    return Evaluate(time, float(Random::Uniform()));
}

float MinMaxDistribution::Evaluate(float time, float lerpFactor) const {
    time = Clamp(time, 0, 1);
    switch (Mode) {
        case MinMaxDistributionMode::TwoConstants:
            return Lerp(ConstantMin, ConstantMax, lerpFactor);
        case MinMaxDistributionMode::Curve:
            return CurveMax.At(time);
        case MinMaxDistributionMode::TwoCurves:
            return Lerp(CurveMin.At(time), CurveMax.At(time), lerpFactor);
        default:
            return ConstantMax;
    }
}

}
