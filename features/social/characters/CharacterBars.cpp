/*
 * Fills the one-line cards of players: a shared part first, then icons for the profile's answers
 * or a recommendation mark. Both Setup() methods begin with Show(), which copies the profile into
 * the card. The comment goes to a OneLine component on the text's object, which cuts it to the
 * present width and again whenever a late update finds another width.
 */
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Social.h"
#include "features/social/characters/CharacterBarMiniView.h"
#include "features/social/characters/CharacterBarView.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/GetOrAdd.h"
#include "platform/ui/Rectangle.h"
#include "ui/cards/MasterDataTableUtility.h"
#include "ui/cards/UiCommonText.h"
#include "ui/widgets/Wire.h"
#include "ui/widgets/helpers/UsualUtility.h"

namespace Tovanel::UI {

COMPONENT(CharacterBarView);
COMPONENT(CharacterBarMiniView);

namespace {

constexpr float AnswerIconStep = 60;

// A row is filled before its list has given it its width, so the whole text is kept and cut again.
class OneLine final : public Component {
  public:
    void Show(std::string whole) {
        _whole = std::move(whole);
        Cut();
    }
    void OnLateUpdate() override {
        // A text shown at width 0 is blank with _cutFor at 0; once the row is 300 wide the two
        // differ and it is cut. While the width stays the same nothing is done.
        if (Width() != _cutFor) Cut();
    }

  private:
    TextElement& Text() const { return Need(Object().Get<TextElement>()); }
    float Width() const { return Text().GetRectangle().Width(); }

    void Cut() {
        _cutFor = Width();
        Text().SetText(_cutFor > 0 ? UsualUtility::TruncateAsSingleLine(Text(), _whole, " ", _cutFor, "...")
                                   : "");
    }

    std::string _whole;
    float _cutFor = 0;
};

}

void ShowOnOneLine(TextElement& text, const std::string& comment) {
    // A second call reuses the component of the first, so one text never has two of them cutting
    // different comments.
    GetOrAdd<OneLine>(text.Object()).Show(comment);
}

void CharacterBarBase::OnCreated() {
    // The handler gets a copy, so refilling this card while it runs does not change what it was
    // given.
    Wire(_button, [this] { OnClickAction(SimpleProfilePlus(_model)); });
}

void CharacterBarBase::Show(const SimpleProfilePlus& src, JobIcon jobIcon, std::string_view jobLevelPrefix) {
    _model = src;
    const Types::SimpleProfile& profile = _model.Simple;
    const auto& job =
        MasterDataTableUtility::JobVisual(Data::Master().JobTable->Find(int32_t(profile.MasterJobId)));
    const auto& picture = jobIcon == JobIcon::WithBase ? job.JobIconWithBase : job.JobIcon;
    // Of whom there is no profile, only that he is there is known.
    _nameText->SetText(profile.CharacterName.empty() ? UnknownText() : profile.CharacterName);
    _jobImage->SetSprite(picture.Shared());
    _jobImage->SetEnabled(bool(picture));
    _faceIcon->Setup(profile.Avatar);
    _levelText->SetText(profile.JobLevel > 0 ? std::string(jobLevelPrefix) + std::to_string(profile.JobLevel)
                                             : "");
    ShowOnOneLine(*_commentText, profile.Comment);
}

void CharacterBarView::Setup(const SimpleProfilePlus& src) {
    Show(src, JobIcon::WithBase, "<cspace=-5>Lv.<cspace=0> <size=26><cspace=-2>");
    // Icons are kept between calls; without this, a profile with fewer answers would still show
    // the last ones of the previous.
    UsualUtility::HideAll(_answerIcons);
    // From the right edge leftwards, so that they read in the profile's order.
    size_t count = 0;
    const auto& answers = src.Simple.ProfileAnswers;
    // With answers A (a1, a2) and B (b1), b1 stands at 0, a2 at -60 and a1 at -120, which reads
    // a1, a2, b1 from the left.
    for (auto answer = answers.rbegin(); answer != answers.rend(); ++answer) {
        const auto& choices = answer->ProfileAnswerChoices;
        for (auto choice = choices.rbegin(); choice != choices.rend(); ++choice) {
            const auto* const row =
                Data::Master().ProfileAnswerTable->Find(int32_t(choice->MasterProfileAnswerChoiceId));
            // Skipped before count goes up, so a choice without a row leaves no gap.
            if (!row) continue;
            AssetImage& icon =
                UsualUtility::RecycleInstantiate(_answerIcons, count, _answerIconTemplate, *_answerIconNode);
            Rectangle& place = Need(icon.Object().Get<Rectangle>());
            place.SetAnchoredPosition({-AnswerIconStep * float(count++), place.AnchoredPosition().y});
            icon.Setup(row->Sprite);
        }
    }
}

void CharacterBarMiniView::Setup(const SimpleProfilePlus& src) {
    Show(src, JobIcon::Plain, "<cspace=-3>Lv.<cspace=-2>");
    _attentionMark->SetActive(src.TagRecommend);
}

}
