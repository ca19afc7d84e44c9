#pragma once

#include <deque>

#include "platform/animation/Animator.h"
#include "platform/motion/Animation.h"
#include "platform/scene/ComponentFields.h"
#include "platform/text/TextElement.h"
#include "platform/ui/CanvasGroup.h"
#include "ui/widgets/AssetImage.h"
#include "world/ecs/components/HarvestObtainedItemInfo.h"
#include "world/ecs/components/HarvestToolInformation.h"

namespace World {

using namespace Platform;

// Shows over a character what it has just harvested, one material after another.
class HeadUpDisplayHarvestBalloonView final : public Component {
  public:
    // It waits for those before it.
    void Show(const HarvestObtainedItemInfo& obtainedItemInfo);
    // When nothing more waits.
    Delegate<void()> OnShowCompleted;

    void OnCreated() override { _animator->Object().SetActive(false); }
    void OnDisabled() override;

    FIELDS(_animator, _icon, _counterText, _shineEffect);

  private:
    Routine<> ShowQueued();
    Routine<> Popup(HarvestObtainedItemInfo info);
    Routine<> Play(const char* state, bool showsImage);

    Ref<Animator> _animator;
    Ref<Tovanel::UI::AssetImage> _icon;
    Ref<TextElement> _counterText;
    Ref<SceneObject> _shineEffect;
    std::deque<HarvestObtainedItemInfo> _queue;
    RoutineSlot _popups;
};

// On the point that the player harvests: the tool, how much it can still bear, and when it recovers next.
class HeadUpDisplayHarvestGaugeView final : public Component {
  public:
    using Tool = std::shared_ptr<HarvestToolInformation>;

    void Show(SceneObject& target, Tool harvestTool);
    void Hide(bool hideImmediate);
    void UpdateGauge(Tool harvestTool);

    void OnUpdate() override;

    FIELDS(_gaugeGroup, _durabilityBar, _toolImage, _countdown, _counterText, _timeUnitText);

  private:
    Routine<> FadeInWithTool();
    ValueAnimation<float> FadeTo(float alpha);
    void UpdateCountdown();

    Ref<CanvasGroup> _gaugeGroup;
    Ref<Image> _durabilityBar;
    Ref<Tovanel::UI::AssetImage> _toolImage;
    Ref<SceneObject> _countdown;
    Ref<TextElement> _counterText, _timeUnitText;
    Tool _harvestTool, _gaugedTool;
    Animation _fade;
    RoutineSlot _loading;
};

}
