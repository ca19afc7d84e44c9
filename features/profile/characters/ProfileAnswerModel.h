#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "network/records/Profiles.h"

namespace Tovanel::UI {

// What a player has answered to one question of the profile, in the order of choosing.
struct ProfileAnswerModel {
    int32_t QuestionId = 0;
    std::vector<int32_t> Answers;
    bool operator==(const ProfileAnswerModel&) const = default;
};

// The word beside an answer's picture.
std::string AnswerCaption(int32_t answerId);

namespace ProflieAnswerModelExt {

// One for each question of the master data, in its order.
std::vector<ProfileAnswerModel> ToModels(const std::vector<Types::ProfileAnswer>& answers);
// Without repeats, answers to other questions, and more than the question takes.
ProfileAnswerModel ToModel(const Types::ProfileAnswer& answer);
Types::ProfileAnswer ToProfileAnswer(const ProfileAnswerModel& model);

}

}
