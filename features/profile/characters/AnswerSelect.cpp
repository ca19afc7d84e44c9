/*
 * Runs a modal window in which the player ticks answers to one profile question, up to the limit
 * in the question's master row. The incoming transition hands a model to SetProfileAnswerModel,
 * which builds one icon per answer and keeps the model as a working copy. A tap edits that copy
 * and redraws the icons, and Apply only marks the window dirty before closing it. The exit
 * transition then reads the copy and the mark from the window and passes both to the opener's
 * handlers, so that they can tell an applied choice from an abandoned one.
 */
#include "features/profile/characters/AnswerSelect.h"

#include "data/events/DialogEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Social.h"
#include "platform/scene/Template.h"
#include "platform/ui/CanvasGroup.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

namespace {

// One answer to choose.
class AnswerIconListItemView final : public Component {
  public:
    Ref<UIButton> button;
    Ref<AssetImage> iconView;
    Ref<TextElement> caption;
    Ref<CanvasGroup> look;
    Ref<SceneObject> selectedFrame;
    FIELDS(button, iconView, caption, look, selectedFrame);

    int32_t AnswerId = 0;
};
COMPONENT(AnswerIconListItemView);

// Lets the player choose the answers to one question. It sends nothing itself.
class AnswerSelectMainState final : public ModalWindowViewBase,
                                    public ICloseTriggerReceiver,
                                    public IProfileAnswerModelGet {
  public:
    void OnCreated() override { Wire(_applyButton, Bind<&AnswerSelectMainState::OnClickApply>(this)); }
    bool IsInitialized() const override { return _model.has_value(); }
    void OnCloseTriggered() override { CloseWindow(); }

    // The question must have a master row, since Need is applied to the lookup. Icons are added
    // without clearing earlier ones, so this expects one call per window.
    void SetProfileAnswerModel(ProfileAnswerModel model) {
        const Data::MasterDataTable& master = Data::Master();
        const auto& question = Need(master.ProfileQuestionTable->Find(model.QuestionId));
        _selectableNum = question.SelectableNum;
        _questionText->Format(question.Name);
        _limitText->Format(_selectableNum);
        for (const auto& answer : master.ProfileAnswerTable->GetItems(question.ID)) {
            AnswerIconListItemView& view = *Instantiate(_iconViewTemplate, _icons.Get());
            view.AnswerId = answer.ID;
            view.iconView->Setup(answer.Sprite);
            view.caption->SetText(AnswerCaption(answer.ID));
            UI::Wire(view.button, WhileAlive(*this, [this, id = answer.ID] { OnClickIcon(id); }));
            _iconViews.emplace_back(view);
        }
        // RefreshIconView dereferences _model, so the model has to be in place before it. Setting
        // it also turns IsInitialized true.
        _model = std::move(model);
        RefreshIconView();
    }

    // Returns the edited copy whether or not it was applied, and an empty model if none was ever
    // given.
    ProfileAnswerModel GetProfileAnswerModel() override { return _model.value_or(ProfileAnswerModel()); }
    bool IsDirty() const { return _isDirty; }

    FIELDS_AFTER(ModalWindowViewBase, _questionText, _limitText, _iconViewTemplate, _icons, _applyButton);

  private:
    static constexpr int32_t LimitReachedNoticeId = 130030010;

    // The comparison is >=, so a model that arrives with more answers than the limit counts as
    // full too. Needs _model to be set.
    bool IsFull() const { return std::ssize(_model->Answers) >= _selectableNum; }

    void OnClickIcon(int32_t answerId) {
        // Erasing comes first, so a chosen answer can be taken back even at the limit. With a
        // limit of 2 and answers {5, 7}, a tap on 7 leaves {5}, a tap on 9 gives {5, 9}, and
        // another tap on 7 only posts the notice.
        if (!std::erase(_model->Answers, answerId)) {
            if (IsFull()) return Events::SimpleNotificationEvent::Post(LimitReachedNoticeId);
            _model->Answers.push_back(answerId);
        }
        RefreshIconView();
    }

    // Goes through all icons, because one tap can reach or leave the limit and so change the grey
    // of the others. Chosen ones keep their colour.
    void RefreshIconView() {
        for (const Ref<AnswerIconListItemView>& view : _iconViews) {
            const bool isSelected = std::ranges::count(_model->Answers, view->AnswerId);
            view->selectedFrame->SetActive(isSelected);
            view->look->SetGrey(!isSelected && IsFull());
        }
    }

    void OnClickApply() {
        // Set before closing, because the exit transition reads the flag as it starts.
        _isDirty = true;
        CloseWindow();
    }

    Ref<UITextReferenceBind> _questionText, _limitText;
    Asset<AnswerIconListItemView> _iconViewTemplate;
    Ref<SceneObject> _icons;
    Ref<UIButton> _applyButton;

    std::optional<ProfileAnswerModel> _model;
    int32_t _selectableNum = 0;
    bool _isDirty = false;
    std::vector<Ref<AnswerIconListItemView>> _iconViews;
};
COMPONENT(AnswerSelectMainState);

struct AnswerSelectTransition final : OrderTransition<&IProfileAnswerModelGet::GetProfileAnswerModel,
                                                      &AnswerSelectMainState::SetProfileAnswerModel> {};
COMPONENT(AnswerSelectTransition);

// Hands the choice back to the opener.
class AnswerSelectExitTransition final : public ModalWindowWithArgTransition {
  public:
    void OnStart() override {
        // Model and flag are copied here, so the end handler gets the same values as the begin
        // handler without asking the window again.
        AnswerSelectMainState& window = Need(IGet<AnswerSelectMainState>());
        _isDirty = window.IsDirty();
        _model = window.GetProfileAnswerModel();
        if (auto* const handler = ISet<IAnswerSelectExitTransitionBeginHandler>())
            handler->OnAnswerSelectExitTransitionBegin(*_model, _isDirty);
        ModalWindowTransition::OnStart();
    }

    bool IsFinished() override {
        if (!ModalWindowTransition::IsFinished()) return false;
        // Emptying _model makes the end handler run at most once per start, even if IsFinished is
        // asked again afterwards.
        const auto model = std::exchange(_model, {});
        auto* const handler = ISet<IAnswerSelectExitTransitionEndHandler>();
        if (model && handler) handler->OnAnswerSelectExitTransitionEnd(*model, _isDirty);
        return true;
    }

  private:
    std::optional<ProfileAnswerModel> _model;
    bool _isDirty = false;
};
COMPONENT(AnswerSelectExitTransition);

}

}
