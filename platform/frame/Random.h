#pragma once

#include <cstdint>
#include <glm/vec3.hpp>

// The main thread's one source of chance.
namespace Platform::Random {

void Seed(uint64_t seed);

// Both ends can come, and the first may be above the second.
double Uniform();
float Range(float from, float to);
double Range(double from, double to);

// Never gives the upper end; equal bounds give the lower one.
int32_t Range(int32_t from, int32_t below);
int64_t Range(int64_t from, int64_t below);

glm::vec3 InUnitSphere();

}
