/*
 * Shows the player's own profile and lets him edit the comment and the answers. Setup fills the
 * header from the account, then waits for the profile before it opens the comment for editing. A
 * changed comment and a changed answer both go through RequestProfileUpdateRoutine, and the view
 * takes on the new state after the server has accepted it. For an answer, the clicked row is
 * remembered, the selecting state reads its model from here, and the result comes back when that
 * state has left.
 */
#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "features/equipment/avatar/AvatarPreviewRenderObject.h"
#include "features/menus/contents/ContentBase.h"
#include "features/menus/currency/CurrencyHeader.h"
#include "features/profile/characters/AnswerSelect.h"
#include "features/profile/characters/ProfileViews.h"
#include "platform/core/Log.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/helpers/UsualUtility.h"
#include "ui/widgets/input/EditBoxes.h"
#include "ui/widgets/input/UISearchId.h"
#include "world/mediators/Asking.h"
#include "world/mediators/equipment/AvatarDataConverter.h"
#include "world/mediators/social/CharacterProfileCacheMediator.h"

namespace Tovanel::UI {

namespace {

using App::AccountAgent;

// The player's own profile. Every change of the comment or of an answer is sent at once.
class OwnCharacterProfileMainState final : public ContentBase,
                                           public IProfileAnswerModelGet,
                                           public IAnswerSelectExitTransitionEndHandler {
    using Self = OwnCharacterProfileMainState;

  public:
    UI::MenuType MenuType() const override { return UI::MenuType::CharacterProfile; }
    bool IsInitialized() const override { return _isInitialized; }
    // Compares with what the server last confirmed, so a text that is still being typed, sent or
    // was refused counts as unsaved.
    bool IsSaved() const override { return _editComment->InputField().Text() == _comment; }

    void OnCreated() override {
        _editComment->OnEndEditAction = Bind<&Self::OnCommentChanged>(this);
        Wire(_purchaseButton, [] { OpenPurchaseWindow(Types::PurchaseRoute::Profile); });
        Wire(_rankingButton, [] { ShowWindow("CombatPowerRankingUI"); });
        Wire(_followListButton, [this] { Transition(_toFollowList); });
    }

    void OnStart() override {
        _profiles.Register();
        Start(Setup());
    }

    void OnEnd() override { _profiles.Unregister(); }

    // Reads the row set by OnClickQuestionEdit, so a question must have been clicked before this
    // is called.
    ProfileAnswerModel GetProfileAnswerModel() override { return _questionViewForEdit->Data(); }

    // An unchanged selection sends nothing. The model is copied into the routine, which outlives
    // this call.
    void OnAnswerSelectExitTransitionEnd(const ProfileAnswerModel& model, bool dirty) override {
        if (dirty) Start(UpdateAnswer(_questionViewForEdit, model));
    }

    FIELDS_AFTER(ContentBase, _preview, _nameText, AS(_viewStatus, "status"), _searchId,
                 AS(_editComment, "comment"), _questions, _unread, _purchaseButton, _rankingButton,
                 _followListButton, _toAnswerSelect, _toFollowList);

  private:
    static constexpr int CommentCharacters = 50, CommentLines = 2;

    Routine<> Setup() {
        Busy busy;
        const int64_t id = AccountAgent::CurrentCharacterId();
        _nameText->SetText(AccountAgent::CurrentCharacterName());
        _viewStatus->Clear();
        _searchId->Apply(AccountAgent::CurrentSearchCode());
        _editComment->SetCharacterLimit(CommentCharacters);
        _editComment->InputField().SetLineLimit(CommentLines);
        // What can't be read must not be written over.
        _editComment->SetInteractable(false);

        // The callback lets the screen go on without a profile: it counts as initialized, shows
        // _unread and frees the input. Should a profile still come after that, the lines below
        // hide _unread again and fill the view.
        const auto profile = co_await World::Loaded(Ask(_profiles->RequestCharacterProfileGet, id, id), [&] {
            _unread->SetActive(true);
            _isInitialized = true;
            busy.Hide();
        });
        // Without a profile the comment stays locked, so an empty box can't replace a comment that
        // was never seen.
        if (!profile) co_return;
        _isInitialized = true;
        _unread->SetActive(false);
        _viewStatus->Show(*profile);
        _editComment->SetInteractable(true);
        // The box and _comment take the same text in one step; otherwise IsSaved would report a
        // change that the player never made.
        _editComment->SetString(_comment = profile->Comment);
        _questions->Show(ProflieAnswerModelExt::ToModels(profile->ProfileAnswers),
                         Bind<&Self::OnClickQuestionEdit>(this));
        _preview->Initialize(id, World::AvatarDataConverter::BuildCharacterViewInformation(profile->Avatar));
    }

    void OnCommentChanged(const std::string& text, bool wasCancel) {
        // A cancelled edit and one that ends with the stored text need no request.
        if (wasCancel || text == _comment) return;
        TextElement& label = Need(_editComment->InputField().TextComponent());
        // The limit is in lines as well as characters, and where a line breaks depends on the
        // label, so the text is cut with the label at hand before it is sent.
        Start(UpdateComment(UsualUtility::TrimStringByLinage(label, text, CommentLines)));
    }

    Routine<> UpdateComment(std::string comment) {
        // The server's text is shown, which may differ from the one sent. After a refusal the box
        // keeps what the player typed and _comment keeps the old text, so nothing typed is lost
        // from view.
        if (const auto stored = co_await RequestProfileUpdateRoutine(std::move(comment), {}))
            _editComment->SetString(_comment = *stored);
    }

    void OnClickQuestionEdit(QuestionListItem& row) {
        // Must come before the transition, since GetProfileAnswerModel reads this row.
        _questionViewForEdit = row;
        Transition(_toAnswerSelect);
    }

    // The row is passed by value, because _questionViewForEdit may point to another question by
    // the time the reply comes.
    Routine<> UpdateAnswer(Ref<QuestionListItem> row, ProfileAnswerModel model) {
        // The comment is left out here, which is not the same as an empty text: that would be a
        // comment the player has cleared. UpdateComment in turn passes no answers. The row changes
        // only on success, so a refused answer is not shown as stored.
        if (co_await RequestProfileUpdateRoutine({}, {ProflieAnswerModelExt::ToProfileAnswer(model)}))
            row->Setup(model, true);
    }

    // Gives the comment as the server has it now; none where it has refused.
    Routine<std::optional<std::string>> RequestProfileUpdateRoutine(
        std::optional<std::string> comment, std::vector<Types::ProfileAnswer> answers) {
        const Busy busy;
        auto stored = co_await Ask(_profiles->RequestCharacterProfileAnswerUpdate,
                                   AccountAgent::CurrentCharacterId(), comment, answers);
        if (stored) co_return stored.Value();
        // The error's number goes to the log, while the player gets a general notice.
        Log::Error(Format("The profile was not saved: {0}", int64_t(stored.Error())));
        Events::NotifyNotSaved();
        co_return std::nullopt;
    }

    Ref<AvatarPreviewRenderObject> _preview;
    Ref<TextElement> _nameText;
    Ref<ProfileStatusView> _viewStatus;
    Ref<UISearchId> _searchId;
    Ref<CharacterCommentEditBox> _editComment;
    Ref<QuestionListView> _questions;
    Ref<SceneObject> _unread;
    Ref<UIButton> _purchaseButton, _rankingButton, _followListButton;
    UITransitionDestination _toAnswerSelect, _toFollowList;

    World::Receiver<World::CharacterProfileCacheMediator> _profiles;
    // As the servers have it.
    std::string _comment;
    // The row whose answer is being chosen, or was chosen last.
    Ref<QuestionListItem> _questionViewForEdit;
    // Also set when the profile could not be read, so that the screen doesn't wait for it without
    // end.
    bool _isInitialized = false;
};
COMPONENT(OwnCharacterProfileMainState);

}

}
