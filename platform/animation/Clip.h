#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <string>
#include <vector>

#include "platform/core/Fields.h"
#include "platform/drawing/pictures/Sprite.h"
#include "platform/motion/Ease.h"
#include "platform/scene/DataAsset.h"

namespace Platform {

// One to four numbers. An authored text gives them as 2, true or [1, 2, 3].
struct ClipValue {
    glm::vec4 Numbers{0};
    int Count = 0;
};
bool ReadJson(const JsonValue& from, ClipValue& to);

struct ClipKey {
    float time = 0;
    ClipValue value;
    // For a curve of pictures.
    Asset<Sprite> sprite;
    // How the value gets here from the key before. Two keys at one time make a jump.
    Ease ease = Ease::Linear;
    FIELDS(time, value, sprite, ease);
};

// How one property changes. Of an object: "position", "rotation" (degrees), "scale", "active". Of a
// component: "Image.color", "Image.enabled" and every other authored field, and "SpriteRenderer._GrayScale"
// for a value of its materials. "position.x" leaves the rest alone.
struct ClipCurve {
    // From the animated object down; empty for itself.
    std::string path;
    std::string property;
    std::vector<ClipKey> keys;
    FIELDS(path, property, keys);

    // The log has told that an object lacks it.
    mutable bool Warned = false;
};

// Calls what has this name on the components of the animated object.
struct ClipEvent {
    float time = 0;
    std::string call;
    int32_t number = 0;
    FIELDS(time, call, number);

    // The log has told that nobody has this call.
    mutable bool Warned = false;
};

// Where a bone stands in its parent, at even steps of time. A list with one entry holds all the time, an
// empty one leaves the bone alone.
struct BoneTrack {
    std::string Path;
    std::vector<glm::vec3> Positions;
    std::vector<glm::quat> Rotations;
    std::vector<glm::vec3> Scales;
};

// An authored movement:
//
//     { "loop": false,
//       "curves": [ { "path": "Panel", "property": "scale", "keys": [
//           { "value": [0, 0, 1] },
//           { "time": 0.2, "value": [1, 1, 1], "ease": "OutBack" } ] } ],
//       "events": [ { "time": 0.2, "call": "PlayParticle", "number": 1 } ] }
class Clip : public DataAsset {
  public:
    // Seconds; at least until the last key and event.
    float length = 0;
    bool loop = false;
    std::vector<ClipCurve> curves;
    std::vector<ClipEvent> events;
    FIELDS(length, loop, curves, events);

    // How the bones of a model move.
    std::vector<BoneTrack> Bones;
    float StepsPerSecond = 30;

    // As bundles hold those of models: bones and events, no curves.
    std::string Pack() const;

    // Puts keys and events in their order, and makes the clip long enough for them.
    void OnLoaded() override;
};

}
