#pragma once

#include "platform/motion/Animation.h"
#include "platform/ui/Image.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

// One line of the list of a quest's targets in the field. As its headline it shows them in turn.
class QuestInformationTargetItem final : public Component {
  public:
    void Setup(const std::string& targetName, const std::string& progressText,
               std::shared_ptr<Sprite> categorySprite, bool isClear, bool isDisplayCounter);
    // Whether its counter shows stays as it is.
    void Setup(const QuestInformationTargetItem& otherItem);
    void SetProgressText(const std::string& text) { _counter->SetText(text); }
    void SetClearMark(bool isClear) { _clearMark->Object().SetActive(isClear); }
    void SetActive(bool isActive) { Object().SetActive(isActive); }

    // Fades out, calls back for the next content, fades in and rests, over and over.
    void StartAnimation(Delegate<void()> changeInformation);
    // Changes now, or as soon as it has faded in.
    void RewindAnimation();
    void DestroyAnimation();

    FIELDS(_clearMark, _subjectLabel, _targetNameText, _counter, _changeItemSeconds);

  private:
    Animation Fade(float from, float to);
    void SetAlpha(float alpha);
    void OnFadedIn();

    Ref<Image> _clearMark, _subjectLabel;
    Ref<UITextReference> _targetNameText, _counter;
    float _changeItemSeconds = 3;
    Animation _animationSequence;
    bool _animationChangeable = true, _changeRequestCalled = false;
};

}
