/*
 * Fills one target line and, as a headline, plays an endless loop that swaps its content while it
 * is invisible. Two flags keep an early change from cutting into the fade-in: _animationChangeable
 * is false from the swap until the fade-in is over, and _changeRequestCalled holds a request made
 * in that time.
 */
#include "features/quest/information/QuestInformationTargetItem.h"

#include "foundation/numbers/ColorExtensions.h"
#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(QuestInformationTargetItem);

// Each of the two fades takes this long, so with the default rest of 3 seconds a round lasts 0.7 +
// 0.7 + 3 = 4.4 seconds.
constexpr double HeadlineFadeSeconds = 0.7;

void QuestInformationTargetItem::Setup(const std::string& targetName, const std::string& progressText,
                                       std::shared_ptr<Sprite> categorySprite, bool isClear,
                                       bool isDisplayCounter) {
    _targetNameText->SetText(targetName);
    SetProgressText(progressText);
    SetClearMark(isClear);
    _subjectLabel->SetSprite(std::move(categorySprite));
    _counter->Object().SetActive(isDisplayCounter);
}

// The counter's text is copied even if the counter is hidden here.
void QuestInformationTargetItem::Setup(const QuestInformationTargetItem& otherItem) {
    Setup(otherItem._targetNameText->Text(), otherItem._counter->Text(), otherItem._subjectLabel->GetSprite(),
          otherItem._clearMark->Object().IsActive(), _counter->Object().IsActive());
}

void QuestInformationTargetItem::StartAnimation(Delegate<void()> changeInformation) {
    DestroyAnimation();
    _animationSequence = MakeSequence()
                             .Append(Fade(1, 0))
                             .AppendCallback([this, changeInformation] {
                                 changeInformation();
                                 _animationChangeable = false;
                             })
                             .Append(Fade(0, 1))
                             .AppendCallback(Bind<&QuestInformationTargetItem::OnFadedIn>(this))
                             .AppendInterval(_changeItemSeconds)
                             .Loops(-1)
                             .Target(this);
}

void QuestInformationTargetItem::RewindAnimation() {
    if (_animationChangeable) return _animationSequence.Restart();
    _changeRequestCalled = true;
}

// StartAnimation calls this first, so that no older loop goes on writing the alpha beside the new
// one.
void QuestInformationTargetItem::DestroyAnimation() {
    std::exchange(_animationSequence, {}).Kill();
    _animationChangeable = true;
    _changeRequestCalled = false;
    // It may have been anywhere in a fade.
    SetAlpha(1);
}

// Begins at the given value and not at the current alpha, so every round looks the same.
Animation QuestInformationTargetItem::Fade(float from, float to) {
    return Animate([from] { return from; }, [this](float alpha) { SetAlpha(alpha); }, to,
                   HeadlineFadeSeconds);
}

void QuestInformationTargetItem::SetAlpha(float alpha) {
    for (const auto& text : {_targetNameText, _counter})
        if (text) text->SetColor(Foundation::Alpha(text->GetColor(), alpha));
    for (const auto& image : {_clearMark, _subjectLabel})
        if (image) image->SetColor(Foundation::Alpha(image->GetColor(), alpha));
}

void QuestInformationTargetItem::OnFadedIn() {
    _animationChangeable = true;
    // Several requests during one fade-in end in a single restart.
    if (std::exchange(_changeRequestCalled, false)) _animationSequence.Restart();
}

}
