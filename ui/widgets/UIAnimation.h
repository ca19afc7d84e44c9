#pragma once

#include <optional>

#include "platform/scene/Calls.h"
#include "platform/scene/OptionalRef.h"
#include "ui/framework/overlays/TouchBlock.h"
#include "ui/widgets/UIAnimationHelper.h"

namespace Tovanel::UI {

// Skip starts all children at once.
ENUM(PlayMode, (Play, 0), (Replay, 1), (Skip, 2));

// None also means: all at once.
ENUM(SortChildrenBy, (None, 0), (Hierarchy, 1), (HierarchyDesc, 2), (PositionX, 3), (PositionXDesc, 4),
     (PositionY, 5), (PositionYDesc, 6));

// Plays an authored state, by its name, on its object and on all animations below it that have been active.
// One that lacks the state does not hand it on.
class UIAnimation : public Component {
  public:
    struct StateOption {
        std::string state;
        float additionalDelay = 0;
        // It takes no turn among its parent's children.
        bool ignoreParent = false;
        SortChildrenBy sortChildrenBy = SortChildrenBy::None;
        // From each child to the next.
        float childDelay = 0;
        // Called when its own entries begin and end.
        std::vector<AuthoredCall> onStart, onEnd;
        FIELDS(state, additionalDelay, ignoreParent, sortChildrenBy, childDelay, onStart, onEnd);
    };

    // A preset stands in place of the own states.
    Asset<UIRelatableAnimationPreset> preset;
    std::vector<UIAnimationData> states;
    std::vector<StateOption> options;
    bool TouchBlockDuringPlaying = false;

    // The callback comes when all are through, in a later turn even where nothing moves; never for a play
    // that is stopped or replaced. The delay holds twice for this object's own entries.
    virtual void Play(const std::string& reqState, PlayMode mode = PlayMode::Play, float delay = 0,
                      Delegate<void()> callback = {});
    void Show(Delegate<void()> callback = {}) { Play("Show", PlayMode::Play, 0, std::move(callback)); }
    void Hide(Delegate<void()> callback = {}) { Play("Hide", PlayMode::Play, 0, std::move(callback)); }
    // Jumps to the end and calls back, or leaves all where it is.
    void Stop(bool complete);

    // co_await animation->Played();
    Animation Played() const { return _sequenceAll; }
    bool IsPlaying() const { return _sequenceAll.IsActive(); }
    bool IsPlayingSelf() const { return _helper.IsPlaying(); }
    // The last play has come to its end.
    bool IsPlayed() const { return _isPlayed; }
    // The last one that it had and played.
    const std::string& State() const { return _state; }

    // The nearest one above; or, where the hierarchy is ignored, the one that the template names, if any.
    UIAnimation* Parent() const { return _runtimeParent.Get(); }
    void SetParent(UIAnimation* newParent);
    bool IgnoreHierarchy() const { return _ignoreHierarchy; }
    void SetIgnoreHierarchy(bool ignore);
    // Those whose parent it is. Nothing uses it yet.
    const std::vector<Ref<UIAnimation>>& Children() const { return _children; }

    void OnCreated() override { FindParent(); }
    void OnParentChanged() override { FindParent(); }
    void OnDestroyed() override;

    FIELDS(preset, states, options, AS(TouchBlockDuringPlaying, "blocksTouches"), _ignoreHierarchy,
           _permanentParent);
    CALLS(PlayState);

  private:
    void PlayState(const std::string& reqState) { Play(reqState); }
    void FindParent();
    const UIAnimationData* DataOf(const std::string& state) const;
    const StateOption& OptionOf(const std::string& state) const;
    std::vector<Ref<UIAnimation>> ChildrenBy(SortChildrenBy order) const;
    void Enlist(std::vector<Sequence>& enlisted, const std::string& reqState, PlayMode mode, float delay);
    void OnStartOne();
    void OnFinishOne();
    void OnComplete();

    bool _ignoreHierarchy = false;
    OptionalRef<UIAnimation> _permanentParent;

    Ref<UIAnimation> _runtimeParent;
    std::vector<Ref<UIAnimation>> _children;
    UIAnimationHelper _helper;
    std::string _state;
    Sequence _sequenceAll;
    Delegate<void()> _actionCallback;
    std::optional<TouchBlock> _touchBlock;
    bool _isPlayed = false;
};

// Slides a banner in and out, to either side.
class ShowHideUIAnimation : public Component {
  public:
    void ShowFromRight() { _uiAnimation->Play("ShowFromRight"); }
    void ShowFromLeft() { _uiAnimation->Play("ShowFromLeft"); }
    void HideToRight() { _uiAnimation->Play("HideToRight"); }
    void HideToLeft() { _uiAnimation->Play("HideToLeft"); }
    // Goes out as the next one comes in behind it, from the left or from the right.
    void GiveWayTo(ShowHideUIAnimation& next, bool fromLeft) {
        if (fromLeft) {
            HideToRight();
            next.ShowFromLeft();
        } else {
            HideToLeft();
            next.ShowFromRight();
        }
    }
    bool IsHideToLeft() const { return _uiAnimation->State() == "HideToLeft"; }

    FIELDS(_uiAnimation);

  private:
    Ref<UIAnimation> _uiAnimation;
};

}
