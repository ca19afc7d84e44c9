#pragma once

#include <glm/vec4.hpp>
#include <string>
#include <vector>

#include "platform/motion/Animation.h"
#include "platform/scene/Asset.h"
#include "platform/scene/DataAsset.h"

namespace Tovanel::UI {

using namespace Platform;

// Up to four numbers. In a template one number stands for all of them, and a shorter list leaves the rest 0.
struct TweenValue {
    glm::vec4 Value{0};
};
bool ReadJson(const JsonValue& from, TweenValue& to);

// How one property of an object moves.
struct UITweenData {
    // Fade is that of the canvas group, else of the graphic; Animation plays a clip by its name.
    ENUM(PropertyType, (Wait, 0), (Position, 1), (Rotation, 2), (Scale, 3), (Size, 4), (Fade, 5), (Color, 6),
         (Animation, 7));
    ENUM(LoopType, (Restart, 0), (BackAndForth, 1), (Incremental, 2));

    PropertyType propertyType = PropertyType::Wait;
    TweenValue from, to;
    // That end is an offset from where the property is when the state is played.
    bool relFrom = false, relTo = false;
    float duration = 0.2f, delay = 0;
    Ease ease = Ease::Default;
    Curve curve;  // for Ease::Custom
    std::string animation;
    LoopType loopType = LoopType::Restart;
    int32_t loopCount = 0;  // without end where it is negative
    bool restoreOnComplete = false;

    FIELDS(AS(propertyType, "property"), from, to, relFrom, relTo, duration, delay, ease, curve, animation,
           loopType, loopCount, restoreOnComplete);
};

// Entries that many states share.
struct UIAnimationPreset : DataAsset {
    std::vector<UITweenData> tweens;
    FIELDS(tweens);
};

ENUM(RequestSceneObjectActive, (Inactive, -1), (Keep, 0), (Active, 1));

// What one object does in a state: all its entries side by side.
struct UIAnimationData {
    std::string state;
    // What becomes of the object when the state is played, and when its own entries are through.
    RequestSceneObjectActive before = RequestSceneObjectActive::Keep, after = RequestSceneObjectActive::Keep;
    Asset<UIAnimationPreset> preset;
    std::vector<UITweenData> tweens;
    FIELDS(state, before, after, preset, tweens);

    const std::vector<UITweenData>& TweenDatas() const { return preset ? preset->tweens : tweens; }
};

// States that many objects share.
struct UIRelatableAnimationPreset : DataAsset {
    std::vector<UIAnimationData> states;
    FIELDS(states);
};

}
