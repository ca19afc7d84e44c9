/*
 * Turns the profile answers of the servers into models for the views and back. The master data
 * leads on the way in: it decides which questions appear, in what order, and which choices are
 * accepted. On the way out a model is copied as it stands.
 */
#include "features/profile/characters/ProfileAnswerModel.h"

#include <algorithm>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Social.h"
#include "ui/cards/UiCommonText.h"

// Captions lie at a fixed offset in the text table, so answer 7 has text 10032007.
std::string Tovanel::UI::AnswerCaption(int32_t answerId) {
    constexpr int32_t captionTexts = 10032000;
    return UiCommunicationText::Reference(captionTexts + answerId);
}

namespace Tovanel::UI::ProflieAnswerModelExt {

using Platform::Need;

std::vector<ProfileAnswerModel> ToModels(const std::vector<Types::ProfileAnswer>& answers) {
    std::vector<ProfileAnswerModel> models;
    for (const auto& question : Data::Master().ProfileQuestionTable->items) {
        auto* const answer = FirstWith(answers, &Types::ProfileAnswer::MasterProfileQuestionId, question.ID);
        // A question not yet answered gets a model without answers, so it still has a row. Answers
        // to questions missing from the table are left out.
        models.push_back(answer ? ToModel(*answer) : ProfileAnswerModel{question.ID, {}});
    }
    return models;
}

ProfileAnswerModel ToModel(const Types::ProfileAnswer& answer) {
    const Data::MasterDataTable& master = Data::Master();
    ProfileAnswerModel model{int32_t(answer.MasterProfileQuestionId), {}};
    const int32_t limit = master.ProfileQuestionTable->FindOrDefault(model.QuestionId).SelectableNum;
    for (const Types::ProfileAnswerChoice& choice : answer.ProfileAnswerChoices) {
        const auto* const row = master.ProfileAnswerTable->Find(int32_t(choice.MasterProfileAnswerChoiceId));
        // The first valid choices win and keep their order. With a limit of 2, the choices 11, 11,
        // 14, 17 of one question become 11, 14: the repeat is skipped, and 17 finds no room.
        if (row && row->questionId == model.QuestionId && std::ssize(model.Answers) < limit &&
            !std::ranges::count(model.Answers, row->ID))
            model.Answers.push_back(row->ID);
    }
    return model;
}

Types::ProfileAnswer ToProfileAnswer(const ProfileAnswerModel& model) {
    Types::ProfileAnswer answer{model.QuestionId, {}};
    for (const int32_t id : model.Answers) answer.ProfileAnswerChoices.push_back({id});
    return answer;
}

}
