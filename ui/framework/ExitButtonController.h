#pragma once

#include "platform/scene/Asset.h"
#include "platform/scene/Singletons.h"
#include "platform/ui/Rectangle.h"
#include "ui/framework/ExitButtonType.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {

class UIAnimation;

// One way out, which comes and goes with the states "Show" and "Hide".
class ExitButton final : public Component {
  public:
    void Show();
    void Hide();
    bool IsHiding() const;
    UIButton& Button() const;

    void OnCreated() override;

  private:
    UIAnimation& Appearance() const;
};

// The exit buttons of all screens, as a stack of sets: the newest set is the one that is shown. There is one
// button of each kind, which moves to wherever it is wanted.
class ExitButtonController final : public SingletonComponent<ExitButtonController> {
  public:
    struct TransitionInfo {
        ExitButtonType buttonType = ExitButtonType::Close;
        Ref<Rectangle> buttonHolder;
        Delegate<void()> onClick;
    };
    struct ExitButtonInfo {
        ExitButtonType type{};
        Asset<SceneObject> buttonTemplate;
        std::string soundName;
        FIELDS(type, AS(buttonTemplate, "button"), soundName);

        Ref<ExitButton> button;
    };

    // Null before the UI manager is there.
    static ExitButtonController* Get() { return Exists() ? SingletonComponent::Get(false) : nullptr; }

    void Push(ExitButtonType type, Rectangle& buttonHolder, Delegate<void()> onClick);
    void Push(std::vector<TransitionInfo> infos);
    void Pop();
    void PopAll();
    // In the newest set.
    void ReplaseExitButtonType(size_t index, ExitButtonType type);
    void ResetTrigger();

    // For the set that stands in this holder, wherever in the stack it is: windows close in any order.
    void ReplaceIn(const Rectangle& buttonHolder, ExitButtonType type);
    void RemoveFrom(const Rectangle& buttonHolder);

    FIELDS(AS(_exitButtonInfos, "buttons"));

  private:
    using Set = std::vector<TransitionInfo>;

    ExitButtonInfo& GetButtonInfo(ExitButtonType type);
    std::vector<Set>::iterator FindSet(const Rectangle& buttonHolder);
    // Hides the set, and shows the newest one that is left.
    void Hide(const Set& set);
    Routine<> WaitForHideAnimation(std::vector<Ref<ExitButton>> buttons);
    void OnCompleteHideAnimation();
    void OnClickExitButton(ExitButtonType type);

    std::vector<ExitButtonInfo> _exitButtonInfos;
    std::vector<Set> _history;
    RoutineSlot _change;
};

}
