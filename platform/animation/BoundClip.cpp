/*
 * Ties a clip to an object and those below it, and writes the clip's values for a given time. The
 * constructor resolves the path and property of each curve once into a Target, so showing needs no
 * search by name. Show poses the bones, then goes through the targets sorted by component: each
 * finds the keys around the time, blends them and puts the result in its place. A component with
 * newly changed fields gets one OnAnimated after its last target.
 */
#include "platform/animation/BoundClip.h"

#include <algorithm>
#include <cmath>

#include "platform/core/Id.h"
#include "platform/core/Log.h"
#include "platform/core/Rect.h"
#include "platform/core/VectorRules.h"
#include "platform/drawing/Renderer.h"
#include "platform/drawing/materials/Material.h"
#include "platform/motion/Between.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/Graphic.h"

namespace Platform {

namespace {

// Fields that are nothing but so many numbers.
const std::pair<const std::type_info&, int> s_numberFields[] = {{typeid(float), 1},
                                                                {typeid(glm::vec2), 2},
                                                                {typeid(glm::vec3), 3},
                                                                {typeid(glm::vec4), 4},
                                                                {typeid(Rect), 4}};

// Only what is new is written: a clip that holds still causes no work further on.
template <class T>
bool Write(void* field, const T& value) {
    // The cast is unchecked: T must be the type that FindField found at this place.
    T& to = *static_cast<T*>(field);
    if (to == value) return false;
    to = value;
    return true;
}

template <class T>
T Between(const std::vector<T>& steps, size_t step, float part) {
    // Past the last step its value stays. The list must not be empty, which ShowBones checks
    // beforehand.
    if (step + 1 >= steps.size()) return steps.back();
    return steps[step] + (steps[step + 1] - steps[step]) * part;
}

// Neighbours are so near that the straight way does.
glm::quat Between(const std::vector<glm::quat>& steps, size_t step, float part) {
    if (step + 1 >= steps.size()) return steps.back();
    const glm::quat &from = steps[step], &to = steps[step + 1];
    // A quaternion and its negative are the same rotation. A negative dot product means that the
    // blend would go the long way round, so the second one is turned over.
    const float sign = glm::dot(from, to) < 0 ? -part : part;
    return glm::normalize(from * (1 - part) + to * sign);
}

}

BoundClip::BoundClip(std::shared_ptr<const Clip> clip, SceneObject& top) : _clip(std::move(clip)) {
    for (const ClipCurve& curve : _clip->curves) {
        Target target{.Curve = &curve};
        // Curves without keys are left out here, because Target::Show relies on there being a
        // first key.
        if (!curve.keys.empty() && target.Find(top)) {
            _targets.push_back(std::move(target));
        } else if (!std::exchange(curve.Warned, true)) {
            // The mark is on the curve, not on this binding, so a clip bound to many objects warns
            // once for each curve.
            Log::Warning(top.Path() + " has no \"" + curve.property + "\" to animate at \"" + curve.path +
                         '"');
        }
    }
    // Brings the targets of one component together, as Show needs to find the last of them.
    // Stable, so that of two curves for the same field the later one still writes last.
    std::ranges::stable_sort(_targets, {}, [](const Target& target) { return target.On.Id(); });
    // A missing bone gets an entry too, so that _bones and the clip's Bones share their indexes.
    for (const BoneTrack& track : _clip->Bones) _bones.emplace_back(top.ChildByPath(track.Path));
}

bool BoundClip::Target::Find(SceneObject& top) {
    SceneObject* const object = Curve->path.empty() ? &top : top.ChildByPath(Curve->path);
    if (!object) return false;
    Of = object;
    const std::string_view name = Curve->property;
    if (FindProperty(name)) return true;
    // One number of several: "position.x", "Image.color.w".
    if (name.size() < 3 || name[name.size() - 2] != '.') return false;
    // The place in "xyzw" is the index of the number: "Image.color.w" gives First 3 and Count 1,
    // and the search goes on for "Image.color".
    const size_t part = std::string_view("xyzw").find(name.back());
    if (part == std::string_view::npos) return false;
    First = int(part);
    Count = 1;
    return FindProperty(name.substr(0, name.size() - 2));
}

bool BoundClip::Target::FindProperty(std::string_view name) {
    static constexpr std::pair<std::string_view, Kind> ofObjects[] = {{"position", Kind::Position},
                                                                      {"rotation", Kind::Rotation},
                                                                      {"scale", Kind::Scale},
                                                                      {"active", Kind::Active}};
    const auto known = std::ranges::find(ofObjects, name, [](const auto& pair) { return pair.first; });
    if (known != std::end(ofObjects)) {
        What = known->second;
        // Objects have three numbers here: "position.w" has First 3, which leaves 3 - 3 = 0, and
        // is refused.
        Count = std::min(Count, 3 - First);
        return Count > 0;
    }
    const size_t dot = name.find('.');
    if (dot == std::string_view::npos) return false;
    for (Component* component : Of->Components()) {
        // The first component of this type decides; a second one of the same type on the object is
        // not tried.
        if (component->Type().name != name.substr(0, dot)) continue;
        On = component;
        return FindField(name.substr(dot + 1));
    }
    return false;
}

bool BoundClip::Target::FindField(std::string_view name) {
    if (name == "enabled") {
        What = Kind::Enabled;
        return true;
    }
    const bool hasLook = On.As<Renderer>() || On.As<Graphic>();
    // On a renderer or graphic, a name that begins with an underscore is a property of the
    // material and not a field of the component.
    if (hasLook && name.starts_with('_') && name.find('.') == std::string_view::npos) {
        What = Kind::Look;
        Property = Id(name);
        return true;
    }
    const AuthoredType* const authored = On->Type().authored;
    const FieldPlace place = authored ? authored->find(*On, name) : FieldPlace();
    if (!place.at) return false;
    // Points into the component itself, so it may be used only while On is still there.
    Field = place.at;
    for (const auto& [type, count] : s_numberFields) {
        if (*place.type != type) continue;
        What = Kind::Numbers;
        // The same limit as for objects: ".z" on a glm::vec2 leaves 2 - 2 = 0 and is refused.
        Count = std::min(Count, count - First);
        return Count > 0;
    }
    if (*place.type == typeid(int32_t)) {
        What = Kind::Whole;
    } else if (*place.type == typeid(bool)) {
        What = Kind::Switch;
    } else if (*place.type == typeid(Asset<Sprite>)) {
        What = Kind::Picture;
    } else {
        return false;
    }
    return true;
}

bool BoundClip::Target::Show(float time) const {
    const std::vector<ClipKey>& keys = Curve->keys;
    // Finds the first key later than the time, which requires keys sorted by time. Before the
    // first key and after the last, the nearest one holds.
    const auto next = std::ranges::upper_bound(keys, time, {}, &ClipKey::time);
    if (next == keys.begin()) return Put(*next, next->value.Numbers, next->value.Count);
    const ClipKey& from = *(next - 1);
    if (next == keys.end()) return Put(from, from.value.Numbers, from.value.Count);
    // The ease belongs to the key ahead. Between keys at 1 and 3 seconds, time 2 gives (2 - 1) /
    // (3 - 1) = 0.5 before easing. The key ahead is strictly later than the one behind, so the
    // divisor is never 0.
    const double part = EaseAt(next->ease, (time - from.time) / (next->time - from.time));
    return Put(from, Between(from.value.Numbers, next->value.Numbers, part), from.value.Count);
}

// Only on this very object, whoever else has the same material.
void BoundClip::Target::PutLook(const std::function<void(Material&)>& put) const {
    if (Graphic* const graphic = On.As<Graphic>().Get()) {
        put(*graphic->OwnMaterial());
    } else if (Renderer* const renderer = On.As<Renderer>().Get()) {
        for (const Asset<Material>& material : renderer->OwnMaterials())
            if (material) put(*material);
    }
}

// Returns true only when a field was written directly with a new value; what goes through a setter
// or a material returns false and causes no OnAnimated.
bool BoundClip::Target::Put(const ClipKey& key, const glm::vec4& numbers, int count) const {
    count = std::min(count, Count);
    const auto changed = [&](auto value) {
        // Writes only the animated numbers and keeps the rest: for "position.y" First is 1, so
        // numbers[0] goes into y.
        for (int i = 0; i < count; ++i) value[First + i] = numbers[i];
        return value;
    };
    // Taken from the key and not from the blended numbers, so a switch holds until the next key.
    // Pictures do the same.
    const bool on = key.value.Numbers.x != 0;
    switch (What) {
        case Kind::Position:
            Of->SetLocalPosition(changed(Of->LocalPosition()));
            return false;
        case Kind::Rotation:
            // Three angles replace the rotation as they are; with fewer, the others must be read
            // back from the object.
            Of->SetLocalEuler(count == 3 ? glm::vec3(numbers) : changed(Of->LocalEuler()));
            return false;
        case Kind::Scale:
            Of->SetLocalScale(changed(Of->LocalScale()));
            return false;
        case Kind::Active:
            Of->SetActive(on);
            return false;
        case Kind::Enabled:
            On->SetEnabled(on);
            return false;
        case Kind::Numbers: {
            bool isNew = false;
            for (int i = 0; i < count; ++i)
                isNew |= Write(static_cast<float*>(Field) + First + i, numbers[i]);
            return isNew;
        }
        case Kind::Whole:
            // Whole numbers are blended and then rounded down: 2.9 becomes 2, and -0.5 becomes -1.
            return Write(Field, ToInt(std::floor(numbers.x)));
        case Kind::Switch:
            return Write(Field, on);
        case Kind::Picture:
            return Write(Field, key.sprite);
        case Kind::Look:
            PutLook([&](Material& look) { look.SetVector(Property, changed(look.GetVector(Property))); });
            return false;
    }
    return false;
}

void BoundClip::Show(float time) {
    // Bones go first, so a curve that moves the same object has the last word.
    if (!_bones.empty()) ShowBones(time);
    bool isNew = false;
    for (size_t i = 0; i < _targets.size(); ++i) {
        const Target& target = _targets[i];
        // A target on the object itself has no component id. One that has an id but whose
        // component is gone is skipped, as its field pointer no longer holds.
        if (target.Of && (target.On || !target.On.Id())) isNew |= target.Show(time);
        const bool isLast = i + 1 == _targets.size() || _targets[i + 1].On != target.On;
        // The exchange also clears the mark, so that a change in one component is not reported to
        // the next.
        if (isLast && std::exchange(isNew, false) && target.On) target.On->OnAnimated();
    }
}

void BoundClip::ShowBones(float time) {
    // Time below 0 counts as 0, because a negative number cannot become a step. At 30 steps a
    // second, 0.55 seconds are 16.5 steps: step 16 and part 0.5.
    const float steps = std::max(time, 0.0f) * _clip->StepsPerSecond;
    const auto step = size_t(steps);
    const float part = steps - float(step);
    for (size_t i = 0; i < _bones.size(); ++i) {
        SceneObject* const bone = _bones[i].Get();
        if (!bone) continue;
        const BoneTrack& track = _clip->Bones[i];
        // A track may lack positions, rotations or scales; the bone then keeps its own.
        if (!track.Positions.empty()) bone->SetLocalPosition(Between(track.Positions, step, part));
        if (!track.Rotations.empty()) bone->SetLocalRotation(Between(track.Rotations, step, part));
        if (!track.Scales.empty()) bone->SetLocalScale(Between(track.Scales, step, part));
    }
}

}
