/*
 * Plays a named state on a tree of objects as one joined sequence. Play ends what ran before, then
 * Enlist walks down through _children and collects a sequence from each animation that has the
 * state; Play joins these side by side and keeps the result in _sequenceAll. FindParent and
 * SetParent hold the tree together by linking parent and child in both directions. OnStartOne and
 * OnFinishOne serve one object's entries, while OnComplete serves the whole play.
 */
#include "ui/widgets/UIAnimation.h"

#include <algorithm>

#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(UIAnimation);
COMPONENT(ShowHideUIAnimation);

namespace {

void Apply(RequestSceneObjectActive request, SceneObject& object) {
    if (request != RequestSceneObjectActive::Keep)
        object.SetActive(request == RequestSceneObjectActive::Active);
}

// A descending order is the same key negated: sibling 3 gives -3 and so comes before sibling 1
// with -1.
float SortKey(const SceneObject& object, SortChildrenBy order) {
    using enum SortChildrenBy;
    const float key = order == Hierarchy || order == HierarchyDesc   ? float(object.SiblingIndex())
                      : order == PositionX || order == PositionXDesc ? object.WorldPosition().x
                                                                     : object.WorldPosition().y;
    return order == HierarchyDesc || order == PositionXDesc || order == PositionYDesc ? -key : key;
}

}

// Following the hierarchy forgets _permanentParent, so ignoring it afterwards leaves no parent
// until SetParent names one.
void UIAnimation::FindParent() {
    if (_ignoreHierarchy) return SetParent(_permanentParent.Get());
    _permanentParent = nullptr;
    const SceneObject* const above = Object().Parent();
    SetParent(above ? above->GetAbove<UIAnimation>(Inactive::Include) : nullptr);
}

void UIAnimation::SetParent(UIAnimation* newParent) {
    if (newParent == this || newParent == _runtimeParent.Get()) return;
    if (_runtimeParent) {
        std::erase_if(_runtimeParent->_children,
                      [this](const Ref<UIAnimation>& child) { return !child || child == this; });
    }
    _runtimeParent = newParent;
    if (newParent) newParent->_children.emplace_back(this);
}

void UIAnimation::SetIgnoreHierarchy(bool ignore) {
    if (std::exchange(_ignoreHierarchy, ignore) != ignore) FindParent();
}

void UIAnimation::OnDestroyed() {
    Stop(false);
    SetParent(nullptr);
}

// Gives a copy, so that _children may change while the caller goes through the result.
std::vector<Ref<UIAnimation>> UIAnimation::ChildrenBy(SortChildrenBy order) const {
    std::vector<Ref<UIAnimation>> children = _children;
    std::erase_if(children,
                  [](const Ref<UIAnimation>& child) { return !child || child->Object().IsDying(); });
    if (order != SortChildrenBy::None) {
        std::ranges::stable_sort(
            children, {}, [&](const Ref<UIAnimation>& child) { return SortKey(child->Object(), order); });
    }
    return children;
}

// A preset hides the own states altogether: a state that it lacks is not looked for in them.
const UIAnimationData* UIAnimation::DataOf(const std::string& state) const {
    const std::vector<UIAnimationData>& all = preset ? preset->states : states;
    return FirstWith(all, &UIAnimationData::state, state);
}

const UIAnimation::StateOption& UIAnimation::OptionOf(const std::string& state) const {
    static const StateOption usual;
    auto* const option = FirstWith(options, &StateOption::state, state);
    return option ? *option : usual;
}

void UIAnimation::Play(const std::string& reqState, PlayMode mode, float delay, Delegate<void()> callback) {
    Stop(false);
    std::vector<Sequence> enlisted;
    Enlist(enlisted, reqState, mode, delay);
    // An object that was switched on may have played this one meanwhile.
    _sequenceAll.Kill();
    if (TouchBlockDuringPlaying) _touchBlock.emplace();
    _actionCallback = std::move(callback);
    _sequenceAll = MakeSequence();
    for (const Sequence& own : enlisted) _sequenceAll.JoinAtStart(own);
    // With delay 0.5 and an additionalDelay of 0.1, this object's own entries begin at 0.5 + 0.1 +
    // 0.5 = 1.1.
    if (delay != 0) _sequenceAll.PrependInterval(delay);
    _sequenceAll.Target(this).OnComplete(Bind<&UIAnimation::OnComplete>(this));
}

void UIAnimation::Enlist(std::vector<Sequence>& enlisted, const std::string& reqState, PlayMode mode,
                         float delay) {
    // What still runs here jumps to its end first, even if the new state is lacking, so relative
    // values are not measured from the middle of a motion.
    _helper.Stop(false);
    const UIAnimationData* const data = DataOf(reqState);
    if (!data) return;
    const StateOption& option = OptionOf(reqState);
    Apply(data->before, Object());
    _state = reqState;
    enlisted.push_back(_helper.Play(Object(), data->TweenDatas(), false, Bind<&UIAnimation::OnStartOne>(this),
                                    Bind<&UIAnimation::OnFinishOne>(this), option.additionalDelay + delay));

    const bool inTurns = mode != PlayMode::Skip && option.sortChildrenBy != SortChildrenBy::None;
    float turn = 0;
    for (const Ref<UIAnimation>& child : ChildrenBy(option.sortChildrenBy)) {
        if (!child) continue;
        const bool waits = inTurns && !child->OptionOf(reqState).ignoreParent;
        // The first child waits too: with a childDelay of 0.05 the children begin at 0.05, 0.10
        // and 0.15. One that ignores its parent gets 0 and uses up no turn. Grandchildren count
        // from 0 again.
        child->Enlist(enlisted, reqState, mode, waits ? turn += option.childDelay : 0);
    }
}

void UIAnimation::OnStartOne() {
    for (const AuthoredCall& call : OptionOf(_state).onStart) call.Run();
}

void UIAnimation::OnFinishOne() {
    // Copied, because a call in onEnd may play another state and so change _state.
    const std::string finished = _state;
    for (const AuthoredCall& call : OptionOf(finished).onEnd) call.Run();
    // Unless one of those calls has begun the next state.
    if (const UIAnimationData* data = DataOf(finished); data && !IsPlayingSelf())
        Apply(data->after, Object());
}

// The callback runs last, when the play is marked as done and its touch block is gone, so it may
// begin another play with a block of its own.
void UIAnimation::OnComplete() {
    _isPlayed = true;
    _touchBlock.reset();
    TakeOut(_actionCallback)();
}

void UIAnimation::Stop(bool complete) {
    _isPlayed = false;
    // Emptied before the sequence is ended, so a play begun by the callback is not overwritten.
    // When completing, OnComplete lifts the block and calls back; otherwise both are dropped here.
    const Sequence running = std::exchange(_sequenceAll, {});
    if (complete) return running.Complete();
    _touchBlock.reset();
    _actionCallback = {};
    running.Kill();
}

}
