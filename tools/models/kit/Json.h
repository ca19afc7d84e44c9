/*
 * Turns the kit's numbers into ordered JSON: floats are rounded to four decimals as doubles, so
 * .1f is written as 0.1, and float vectors become plain arrays.
 */
#pragma once

#include <cmath>
#include <nlohmann/json.hpp>

#include "tools/models/kit/Numbers.h"

namespace Models {

using Json = nlohmann::ordered_json;

// As short as a person would write it.
inline double Short(float number) { return std::round(double(number) * 10000) / 10000; }

inline Json ListOf(Json one) { return Json::array({std::move(one)}); }

}

template <glm::length_t Count>
struct nlohmann::adl_serializer<glm::vec<Count, float>> {
    static void to_json(Models::Json& list, const glm::vec<Count, float>& numbers) {
        for (int i = 0; i < Count; ++i) list.push_back(Models::Short(numbers[i]));
    }
};
