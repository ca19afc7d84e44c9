/*
 * Fills the widgets of a profile from the server's data and the master tables. The status view
 * sets its texts and images directly, while the question list makes a row for each question and
 * each row makes the places for its answers. Rows and places are used again by the next call, so
 * each Setup sets all that it shows. A click on edit goes from the row to the handler that was
 * given to the list.
 */
#include "features/profile/characters/ProfileViews.h"

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Social.h"
#include "platform/core/Date.h"
#include "platform/scene/ComponentFields.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/cards/MasterDataTableUtility.h"
#include "ui/cards/UiCommonText.h"
#include "ui/widgets/Wire.h"
#include "ui/widgets/helpers/UsualUtility.h"

namespace Tovanel::UI {

COMPONENT(ProfileStatusView);
COMPONENT(AnswerListItem);
COMPONENT(QuestionListItem);
COMPONENT(QuestionListView);

namespace {

enum ProfileTextId : int32_t {
    Rank = 10051003,
    Unranked = 10051004,
    UpdatePattern = 10051005,
    NotCounted = 10051006
};

}

// The negative level leaves the level text empty, and the negative weapon id hides the card.
void ProfileStatusView::Clear() {
    SetJob(-1, -1);
    SetWeapon(-1);
    for (const Ref<TextElement>& figure : {_textCombatPower, _textRankingRank})
        figure->SetText(UnknownText());
    _textRankingLastUpdate->SetText("");
}

void ProfileStatusView::Show(const World::CharacterProfileGetResponseData& profile) {
    SetJob(int32_t(profile.CurrentJob.MasterJobId), profile.CurrentJob.Level);
    _textCombatPower->SetText(Format("{0:N0}", profile.OverallPower));
    SetWeapon(int32_t(profile.Avatar.MasterWeaponId));
    SetRanking(profile.OverallPowerRanking);
}

void ProfileStatusView::SetJob(int32_t id, int64_t level) {
    const auto* const job = Data::Master().JobTable->Find(id);
    _textJobName->SetText(MasterDataTableUtility::JobName(job));
    _textJobLv->SetText(level < 1 ? "" : Format("Lv.{0}", level));
    _imageJobIcon->SetSprite(MasterDataTableUtility::JobVisual(job).JobIcon.Shared());
}

// The card is also hidden where the builder has no model for the id, and it is set up only with a
// model.
void ProfileStatusView::SetWeapon(int32_t id) {
    const auto model = id < 0 ? nullptr : Need(CardModelBuilder::Get()).GetWeaponCardModel(id);
    _viewWeaponCard->Object().SetActive(bool(model));
    _textWeaponName->SetText(model ? model->Name() : "");
    if (model) _viewWeaponCard->SetupCard(model);
}

// A missing ranking and a missing rank differ. Without a ranking the second text says that nothing
// was counted, while a ranking without a rank still shows its date.
void ProfileStatusView::SetRanking(const std::optional<Types::CharacterRankingForProfile>& ranking) {
    using Text = UiCommunicationText;
    _textRankingRank->SetText(ranking && ranking->Rank ? Text::Format(Rank, *ranking->Rank)
                                                       : Text::Reference(Unranked));
    _textRankingLastUpdate->SetText(
        ranking ? FormatDate(Text::Reference(UpdatePattern), Clock::LocalTime(ranking->LastUpdatedAt))
                : Text::Reference(NotCounted));
}

void AnswerListItem::Setup(std::optional<int32_t> answerId) {
    _frame->SetActive(!answerId);
    _iconImage->Setup(answerId ? Data::Master().ProfileAnswerTable->FindOrDefault(*answerId).Sprite : "");
    _caption->SetText(answerId ? AnswerCaption(*answerId) : "");
}

// The delegate is read at the click, so the list can set it after the row was made and replace it
// later.
void QuestionListItem::OnCreated() {
    Wire(_editButton, WhileAlive(*this, [this] { OnClickEditAction(*this); }));
}

void QuestionListItem::Setup(const ProfileAnswerModel& model, bool editable) {
    _model = model;
    const auto& question = Need(Data::Master().ProfileQuestionTable->Find(model.QuestionId));
    _iconView->Setup(question.Sprite);
    _nameText->SetText(question.Name);
    UsualUtility::HideAll(_answers);
    // An editable row shows as many places as can be chosen: with 3 of them and 1 answer, two stay
    // empty. Otherwise there is a place for each answer only, and without any the unanswered mark
    // shows.
    const size_t places = editable ? size_t(question.SelectableNum) : model.Answers.size();
    _unanswered->SetActive(places == 0);
    for (size_t i = 0; i < places; ++i) {
        UsualUtility::RecycleInstantiate(_answers, i, _answerTemplate, *_answerNode)
            .Setup(i < model.Answers.size() ? std::optional(model.Answers[i]) : std::nullopt);
    }
    _editButton->Object().SetActive(editable);
}

void QuestionListView::Show(const std::vector<ProfileAnswerModel>& models,
                            Delegate<void(QuestionListItem&)> onEdit) {
    // Rows left from a longer list would otherwise stay visible.
    UsualUtility::HideAll(_questItems);
    for (size_t i = 0; i < models.size(); ++i) {
        QuestionListItem& row = UsualUtility::RecycleInstantiate(_questItems, i, _questionTemplate, Object());
        row.Setup(models[i], bool(onEdit));
        // Set on each call, so a row that is used again does not keep the handler from before.
        row.OnClickEditAction = onEdit;
    }
}

}
