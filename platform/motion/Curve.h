#pragma once

#include <vector>

#include "platform/core/Color.h"
#include "platform/core/Fields.h"

namespace Platform {

struct CurveKey {
    float Time = 0;
    float Value = 0;
    // Value by time, before and after the key.
    float InSlope = 0;
    float OutSlope = 0;
    FIELDS(Time, Value, InSlope, OutSlope);
};

// An authored course of a value over time, smooth between its keys, which are in the order of time.
struct Curve {
    std::vector<CurveKey> Keys;
    // Outside its keys it starts over instead of holding its end.
    bool Repeats = false;
    FIELDS(Keys, Repeats);

    float At(float time) const;
    // 0 without keys.
    float LastTime() const;
};

struct GradientKey {
    float Time = 0;
    Color Value = Color(1);
    FIELDS(Time, Value);
};

// Colours from 0 to 1, mixed evenly between the keys.
struct Gradient {
    std::vector<GradientKey> Keys;
    FIELDS(Keys);

    // White without keys.
    Color At(float t) const;
};

}
