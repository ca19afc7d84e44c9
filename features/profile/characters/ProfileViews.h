#pragma once

#include "features/profile/characters/ProfileAnswerModel.h"
#include "platform/text/TextElement.h"
#include "ui/cards/WeaponCardView.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/UIButton.h"
#include "world/mediators/social/CharacterProfileMediator.h"

// What the player's own profile and those of others are made of.
namespace Tovanel::UI {

// Job, weapon, power and rank.
class ProfileStatusView final : public Component {
  public:
    // Until the profile has come.
    void Clear();
    void Show(const World::CharacterProfileGetResponseData& profile);

    FIELDS(AS(_viewWeaponCard, "weaponCard"), AS(_imageJobIcon, "jobIcon"), AS(_textJobName, "jobName"),
           AS(_textJobLv, "jobLevel"), AS(_textWeaponName, "weaponName"), AS(_textCombatPower, "combatPower"),
           AS(_textRankingRank, "rank"), AS(_textRankingLastUpdate, "lastUpdate"));

  private:
    void SetJob(int32_t id, int64_t level);
    void SetWeapon(int32_t id);
    void SetRanking(const std::optional<Types::CharacterRankingForProfile>& ranking);

    Ref<WeaponCardView> _viewWeaponCard;
    Ref<Image> _imageJobIcon;
    Ref<TextElement> _textJobName, _textJobLv, _textWeaponName, _textCombatPower, _textRankingRank,
        _textRankingLastUpdate;
};

// The place of one answer. Only the player's own profile has empty ones.
class AnswerListItem final : public Component {
  public:
    void Setup(std::optional<int32_t> answerId);

    FIELDS(_frame, _iconImage, _caption);

  private:
    Ref<SceneObject> _frame;
    Ref<AssetImage> _iconImage;
    Ref<TextElement> _caption;
};

// A question with its answers.
class QuestionListItem final : public Component {
  public:
    Delegate<void(QuestionListItem&)> OnClickEditAction;

    void Setup(const ProfileAnswerModel& model, bool editable);
    const ProfileAnswerModel& Data() const { return _model; }

    void OnCreated() override;

    FIELDS(_answerTemplate, _answerNode, _unanswered, _editButton, _iconView, _nameText);

  private:
    Asset<AnswerListItem> _answerTemplate;
    Ref<SceneObject> _answerNode, _unanswered;
    Ref<UIButton> _editButton;
    Ref<AssetImage> _iconView;
    Ref<TextElement> _nameText;

    ProfileAnswerModel _model;
    std::vector<Ref<AnswerListItem>> _answers;
};

// A row for each question, below its own object.
class QuestionListView final : public Component {
  public:
    // With a handler the rows can be edited.
    void Show(const std::vector<ProfileAnswerModel>& models, Delegate<void(QuestionListItem&)> onEdit = {});

    FIELDS(_questionTemplate);

  private:
    Asset<QuestionListItem> _questionTemplate;
    std::vector<Ref<QuestionListItem>> _questItems;
};

}
