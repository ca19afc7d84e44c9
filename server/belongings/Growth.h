#pragma once

#include <string>

#include "network/records/Characters.h"
#include "server/content/Rows.h"

// How things and jobs rise in level.
namespace Server {

int64_t LastLevel(const std::string& growthType);

// Adds the experience of one unit, for one level at most. The game computes the same, and must agree.
void Step(int64_t& level, int64_t& experience, int64_t gain, const std::string& growthType);

// Sets what follows from its level.
void Ripen(Weapon& weapon);

// As many levels as it reaches. Answers with how much of the experience counted.
int64_t AddExperience(Job& job, int64_t gain);

}
