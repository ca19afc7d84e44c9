#pragma once

#include <string>
#include <vector>

#include "platform/animation/Clip.h"

namespace Platform {

// The states of an animator and what leads from one to another:
//
//     { "triggers": [ "show" ], "values": [ { "name": "rarity", "value": 2 } ],
//       "layers": [ {
//           "states": [ { "name": "Idle" }, { "name": "Show", "clip": "ui/show.clip" } ],
//           "transitions": [ { "to": "Show", "when": [ "show", "rarity > 1" ] },
//                            { "from": "Show", "to": "Idle", "atEnd": true } ] } ] }
class AnimatorGraph : public DataAsset {
  public:
    struct State {
        std::string name;
        Asset<Clip> clip;
        float speed = 1;
        FIELDS(name, clip, speed);

        int32_t Id = 0;
        // In seconds.
        float Length() const { return clip && speed > 0 ? clip->length / speed : 0; }
    };

    struct Condition {
        enum Kind { Set, NotSet, Equal, NotEqual, Above, Below };
        size_t Parameter;
        Kind Is;
        float Value;
    };

    struct Transition {
        // None is any state. These come first.
        std::string from;
        std::string to;
        // All must hold: "show", "!isWeapon", "rarity = 2", and so with !=, < and >.
        std::vector<std::string> when;
        // In the frame after the state's clip has come to its end.
        bool atEnd = false;
        FIELDS(from, to, when, atEnd);

        int From = -1, To = 0;
        std::vector<Condition> Conditions;
        // A state begins anew only when a trigger asks for it.
        bool HasTrigger = false;
    };

    struct Layer {
        // At 0 it runs without being seen.
        float weight = 1;
        // The start in front.
        std::vector<State> states;
        std::vector<Transition> transitions;
        FIELDS(weight, states, transitions);

        int Find(int32_t state) const;
    };

    struct Value {
        std::string name;
        float value = 0;
        FIELDS(name, value);
    };

    // Triggers are parameters that a transition uses up. The values are whatever else it may ask for.
    std::vector<std::string> triggers;
    std::vector<Value> values;
    std::vector<Layer> layers;
    FIELDS(triggers, values, layers);

    // By Id(name), triggers in front.
    std::vector<int32_t> Parameters;

    // Throws for a name that stands nowhere, and leaves out the transition that has it.
    void OnLoaded() override;

  private:
    void Resolve(Transition& transition, const Layer& layer) const;
    Condition Read(const std::string& text) const;
};

}
