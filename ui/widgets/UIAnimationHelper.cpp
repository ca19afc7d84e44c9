/*
 * Turns the entries of a state into motions and runs them side by side in one sequence. For each
 * entry Play asks PropertyOf for the present value and a setter, which Move makes into a motion;
 * waits and clips become timed intervals instead. The helper keeps the sequence, and the object
 * whose clip it started, so that Stop can end both. A new Play first completes the former one,
 * callbacks included, unless Stop(false) was called before.
 */
#include "ui/widgets/UIAnimationHelper.h"

#include <functional>
#include <optional>

#include "platform/animation/ClipAnimation.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Graphic.h"
#include "platform/ui/Rectangle.h"

namespace Tovanel::UI {

DATA_ASSET(UIAnimationPreset);
DATA_ASSET(UIRelatableAnimationPreset);

// The number 0.5 gives (0.5, 0.5, 0.5, 0.5) and the list [10, 20] gives (10, 20, 0, 0). A list of
// more than four, or an element that is no number, returns false.
bool ReadJson(const JsonValue& from, TweenValue& to) {
    if (float all; from.Get(all)) {
        to.Value = glm::vec4(all);
        return true;
    }
    bool good = from.IsList() && from.Size() <= 4;
    to.Value = glm::vec4(0);
    for (size_t i = 0; good && i < from.Size(); ++i) good = from.Element(i).Get(to.Value[int(i)]);
    return good;
}

namespace {

using glm::vec2, glm::vec3, glm::vec4;
using PropertyType = UITweenData::PropertyType;

struct Property {
    // With which it ends.
    const Identified* Owner;
    // As it was when the property was looked up, before any start value was set. Relative ends and
    // restoreOnComplete both go back to it.
    vec4 Value;
    std::function<void(const vec4&)> Set;
};

// Gives nothing for Wait and Animation, or where the needed component is missing. The setters hold
// bare pointers, so a motion that uses one must be bound to Owner, as Move does.
std::optional<Property> PropertyOf(SceneObject* object, PropertyType type) {
    auto* const area = object->Get<Rectangle>();
    auto* const graphic = object->Get<Graphic>();
    auto* const group = object->Get<CanvasGroup>();
    switch (type) {
        // An object with a Rectangle is moved by its anchored place, others by their local
        // position.
        case PropertyType::Position:
            if (area)
                return {{area, {area->AnchoredPlace(), 0}, [=](vec4 v) { area->SetAnchoredPlace(vec3(v)); }}};
            return {
                {object, {object->LocalPosition(), 0}, [=](vec4 v) { object->SetLocalPosition(vec3(v)); }}};
        case PropertyType::Rotation:
            return {{object, {object->LocalEuler(), 0}, [=](vec4 v) { object->SetLocalEuler(vec3(v)); }}};
        case PropertyType::Scale:
            return {{object, {object->LocalScale(), 0}, [=](vec4 v) { object->SetLocalScale(vec3(v)); }}};
        case PropertyType::Size:
            if (!area) return {};
            return {{area, {area->SizeDelta(), 0, 0}, [=](vec4 v) { area->SetSizeDelta(vec2(v)); }}};
        case PropertyType::Fade:
            // The group comes first, so an object with both fades as a group and its graphic's own
            // alpha stays untouched.
            if (group) return {{group, vec4(group->Alpha()), [=](vec4 v) { group->SetAlpha(v.x); }}};
            if (!graphic) return {};
            // The colour is read again at each step, so only the alpha is written and a change of
            // hue meanwhile is kept.
            return {{graphic, vec4(graphic->GetColor().a),
                     [=](vec4 v) { graphic->SetColor({vec3(graphic->GetColor()), v.x}); }}};
        case PropertyType::Color:
            if (!graphic) return {};
            return {{graphic, graphic->GetColor(), [=](vec4 v) { graphic->SetColor(v); }}};
        default:
            return {};
    }
}

// If x is 100 when the state is played, a relative from of -50 and a relative to of 0 move it from
// 50 to 100.
Animation Move(const Property& property, const UITweenData& data) {
    const vec4 from = data.from.Value + (data.relFrom ? property.Value : vec4(0));
    const vec4 to = data.to.Value + (data.relTo ? property.Value : vec4(0));
    property.Set(from);
    // The start is fixed to from and not read from the property, so whatever is written to it
    // during the delay does not shift the motion.
    auto motion = Animate([from] { return from; }, property.Set, to, data.duration);
    motion.Target(property.Owner).Delay(data.delay).Loops(data.loopCount, LoopMode(data.loopType));
    if (data.ease == Ease::Custom) {
        motion.Ease(data.curve);
    } else {
        motion.Ease(data.ease);
    }
    if (data.restoreOnComplete) motion.OnComplete([property] { property.Set(property.Value); });
    return motion;
}

// The clip runs by itself; the sequence only lasts as long as the clip does, so that the whole
// waits for it.
Animation PlayClip(ClipAnimation& clips, const std::string& name) {
    return MakeSequence()
        .AppendInterval(clips.Length(name))
        .Target(&clips)
        .OnStart([&clips, name] { clips.Play(name); })
        .OnComplete([&clips] { clips.Stop(); });
}

}

Sequence UIAnimationHelper::Play(SceneObject& target, const std::vector<UITweenData>& datas,
                                 bool ignoreTimeScale, Delegate<void()> onStart, Delegate<void()> onComplete,
                                 float delay) {
    Stop(true);
    Sequence sequence = MakeSequence();
    if (ignoreTimeScale) sequence.RealTime();
    for (const UITweenData& data : datas) {
        if (data.propertyType == PropertyType::Wait) {
            // Moves nothing but makes the sequence last at least this long: a delay of 0.1 and a
            // duration of 0.2 hold it for 0.3.
            sequence.JoinAtStart(MakeSequence().AppendInterval(data.delay + data.duration));
        } else if (const auto property = PropertyOf(&target, data.propertyType)) {
            sequence.JoinAtStart(Move(*property, data));
        } else if (auto* clips = target.Get<ClipAnimation>();
                   clips && data.propertyType == PropertyType::Animation) {
            sequence.JoinAtStart(PlayClip(*clips, data.animation));
            _playsClip = target;
        }
    }
    if (delay != 0) sequence.PrependInterval(delay);
    return _sequence = sequence.Target(&target).OnStart(std::move(onStart)).OnComplete(std::move(onComplete));
}

void UIAnimationHelper::Stop(bool withCallback) {
    // Emptied first, so IsPlaying is false while the callbacks run. UIAnimation::OnFinishOne needs
    // that to tell whether a new state has begun.
    const Sequence running = std::exchange(_sequence, {});
    if (withCallback) {
        running.Complete();
    } else {
        running.Complete(Silent);
    }
    // The object may be gone by now, or may have lost its clips, so both are looked up again.
    if (const SceneObject* object = std::exchange(_playsClip, nullptr).Get())
        if (auto* clips = object->Get<ClipAnimation>()) clips->Stop();
}

}
