/*
 * Teaches swiping, pinching and opening the chat, one after the other. Execute starts a lesson by
 * showing its mention; when the guide reaches a certain word, OnShowMentionWord puts up the hand
 * and opens the lesson for the player's action. The gesture and click handlers all go through
 * Pass, which closes the lesson, shows the praise and names the next step. Execute takes up that
 * step once the praise has ended.
 */
#include "data/masterdata/Parameters.h"
#include "features/tutorial/lessons/TutorialProgress.h"
#include "platform/ui/Rectangle.h"
#include "ui/framework/GestureRecognizer.h"
#include "ui/framework/UIManager.h"
#include "ui/widgets/UIButton.h"

namespace World {

namespace {

using namespace Tovanel::UI;

// From the middle of the screen: on the ground in front of the player, below the button that starts the game.
constexpr glm::vec2 SwipeCursorPosition{270, -570}, PinchCursorPosition{0, -570};

// Inactive buttons are searched too, so the chat button is found even while it is hidden. The
// result is null when the input bar's screen has not been created.
UIButton* FindChatButton() {
    constexpr const char* key = "CommunicationInputBar";
    const UIManager* const screens = UIManager::Get();
    if (!screens || !screens->HasUIRootInstance(key)) return nullptr;
    for (UIButton* button : screens->GetUIRoot(key)->Object().GetAllBelow<UIButton>(Inactive::Include)) {
        if (button->Object().Name() == "ChatButtons") return button;
    }
    return nullptr;
}

class TutorialProgressAssetDownloadStage final : public TutorialProgress {
    using Self = TutorialProgressAssetDownloadStage;

  public:
    explicit TutorialProgressAssetDownloadStage(ITutorialProgressor& parent) : TutorialProgress(parent) {
        GestureRecognizer::OnDrag += Bind<&Self::OnSwipe>(this);
        // A drag and a flick both count as a swipe. Whichever comes first passes the lesson, and
        // Pass turns the later ones away.
        GestureRecognizer::OnFlick += Bind<&Self::OnSwipe>(this);
        GestureRecognizer::OnPinch += Bind<&Self::OnPinch>(this);
    }

    void Execute() override {
        // The next lesson would cut the praise for the last one short.
        if (_currentStep == _nextStep || IsShowingMention()) return;
        const Data::TutorialParameterTable& p = Parameter();
        _currentStep = _nextStep;
        // End is reached and logged like the other steps but has no mention, and after it the two
        // steps stay equal, so nothing more happens.
        Log::Info(Format("Tutorial Progress AssetDownload Stage Step {0}", _currentStep));
        if (_currentStep == Step::MoveCamera) ShowMention(p.AssetDownloadStageTellToMoveCameraMentionId());
        if (_currentStep == Step::ZoomCamera) ShowMention(p.AssetDownloadStageTellToPinchCameraMentionId());
        if (_currentStep == Step::Chat) ShowMention(p.AssetDownloadStageTellToChatMentionId());
    }

  private:
    ENUM(Step, (Begin, 0), (MoveCamera, 1), (ZoomCamera, 2), (Chat, 3), (End, 4));

    void OnShowMentionWord(int32_t wordId) override {
        const Data::TutorialParameterTable& p = Parameter();
        const TutorialCursorMediator& cursors = Parent.Cursors();
        if (wordId == p.AssetDownloadStageShowMoveCameraCursorWordId() && _currentStep == Step::MoveCamera) {
            _shownStep = _currentStep;
            cursors.NotifyShowSwipeCursorAtScreenPosition.Raise(
                SwipeCursorPosition, p.AssetDownloadStageTellToMoveCameraCursorText(), _cursor.Replace());
        } else if (wordId == p.AssetDownloadStageShowPinchCameraCursorWordId() &&
                   _currentStep == Step::ZoomCamera) {
            _shownStep = _currentStep;
            cursors.NotifyShowPinchCursorAtScreenPosition.Raise(
                PinchCursorPosition, p.AssetDownloadStageTellToPinchCameraCursorText(), _cursor.Replace());
        } else if (wordId == p.AssetDownloadStageShowChatCursorWordId() && _chatButton) {
            _shownStep = Step::Chat;
            // The click is listened to only from this word on. A tap on the chat button before the
            // hand appears does not count.
            _chatClick = _chatButton->OnClick.Add(Bind<&Self::OnClickChatButton>(this));
            SceneObject& button = _chatButton->Object();
            cursors.NotifyShowCursorAtUI.Raise(button, false, Need(button.Get<Rectangle>()).Own().Center(),
                                               p.AssetDownloadStageTellToTapChatCursorText(),
                                               CursorType::TopDownArrow, CursorSize::Chat, _cursor.Replace());
        }
    }

    void OnSwipe(const glm::vec2&) {
        Pass(Step::MoveCamera, Step::ZoomCamera, Parameter().AssetDownloadStageSuccessMoveCameraMentionId());
    }

    void OnPinch(float) {
        // Pass returns true a single time for this lesson, so the end of the camera part is
        // reported once even though a pinch may raise many events.
        if (Pass(Step::ZoomCamera, Step::Chat, Parameter().AssetDownloadStageSuccessPinchCameraMentionId()))
            Parent.NotifyCameraTutorialCompleted();
    }

    void OnClickChatButton() {
        Pass(Step::Chat, Step::End, Parameter().AssetDownloadStageSuccessTellToChatMentionId());
    }

    // What the player does counts once, and only when it has been shown to him.
    bool Pass(Step lesson, Step next, int32_t praise) {
        if (_shownStep != lesson) return false;
        // Begin stands for no open lesson. After a swipe passes MoveCamera, _shownStep goes from 1
        // to 0 and _nextStep becomes 2, so further drags fail the test above until the pinch hand
        // has been shown.
        _shownStep = Step::Begin;
        _cursor.Hide();
        ShowMention(praise);
        _nextStep = next;
        return true;
    }

    // _nextStep runs ahead of _currentStep while praise is being spoken, and the difference is
    // what makes Execute act. Starting at 0 and 1 lets the first lesson begin on the first frame.
    Step _currentStep = Step::Begin, _nextStep = Step::MoveCamera, _shownStep = Step::Begin;
    Cursor _cursor{Parent};
    // Looked up once, when the stage is made. If it is null, the chat word brings no hand.
    Ref<UIButton> _chatButton = FindChatButton();
    Subscription _chatClick;
};

}

std::shared_ptr<TutorialProgress> MakeAssetDownloadStage(ITutorialProgressor& parent) {
    return std::make_shared<TutorialProgressAssetDownloadStage>(parent);
}

}
