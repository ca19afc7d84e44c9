/*
 * Shows one quest target with icon, caption, counter and check mark. Setup chooses the target, and
 * ShowProgress can then refresh the counter and the mark alone.
 */
#pragma once

#include "ui/widgets/AssetImage.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

// One target in the description of a quest.
class QuestTargetIconView final : public Component {
  public:
    // A negative progress shows the goal alone.
    void Setup(int32_t masterQuestEventId, int32_t progress);
    // Works on the target of the latest Setup; before that the id is still 0.
    void ShowProgress(int32_t progress);
    int32_t MasterQuestEventId() const { return _masterQuestEventId; }
    // Reads the check mark itself, so it tells the outcome of the latest ShowProgress.
    bool Cleared() const { return _checkMarkImage->IsActive(); }
    Event<int32_t /*masterQuestEventId*/> OnClick;

    void OnCreated() override;
    FIELDS(_button, AS(_targetIconImage, "icon"), AS(_categoryLabelImage, "category"),
           AS(_targetText, "caption"), AS(_counterText, "counter"), AS(_checkMarkImage, "checkMark"));

  private:
    Ref<UIButton> _button;
    Ref<AssetImage> _targetIconImage, _categoryLabelImage;
    Ref<UITextReference> _targetText, _counterText;
    Ref<SceneObject> _checkMarkImage;
    int32_t _masterQuestEventId = 0;
};

}
