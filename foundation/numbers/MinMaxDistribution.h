#pragma once

#include "platform/core/Enum.h"
#include "platform/core/Fields.h"
#include "platform/motion/Curve.h"

namespace Foundation {

using namespace Platform;

ENUM(MinMaxDistributionMode, (Constant, 0), (TwoConstants, 1), (Curve, 2), (TwoCurves, 3));

// An authored value: fixed, by chance between two limits, or either of them changing over time.
struct MinMaxDistribution {
    MinMaxDistributionMode Mode = MinMaxDistributionMode::Constant;
    Curve CurveMin;
    float ConstantMin = 0;
    Curve CurveMax;         // the curve where there is one
    float ConstantMax = 0;  // the constant where there is one
    FIELDS(Mode, CurveMin, ConstantMin, CurveMax, ConstantMax);

    MinMaxDistribution() = default;
    MinMaxDistribution(float constant) : ConstantMax(constant) {}
    MinMaxDistribution(float min, float max)
        : Mode(MinMaxDistributionMode::TwoConstants), ConstantMin(min), ConstantMax(max) {}
    explicit MinMaxDistribution(Curve curve)
        : Mode(MinMaxDistributionMode::Curve), CurveMax(std::move(curve)) {}
    MinMaxDistribution(Curve min, Curve max)
        : Mode(MinMaxDistributionMode::TwoCurves), CurveMin(std::move(min)), CurveMax(std::move(max)) {}

    // Between two limits by chance, anew with each call.
    float Evaluate(float time) const;
    // Both arguments are held between 0 and 1.
    float Evaluate(float time, float lerpFactor) const;
};

}
