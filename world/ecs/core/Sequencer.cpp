/*
 * Routes a payload raised by one engine to the engines that a flow's graph lists for it, in the
 * listed order. On() looks up the receivers' step pointers while the graph is set up, so
 * Dispatch() has only to find the branch and call through them. A branch is found by its source,
 * payload type and condition together, and no two branches of a sequencer share all three.
 */
#include "world/ecs/core/Sequencer.h"

#include <algorithm>

#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "world/ecs/core/Composition.h"

namespace World {

struct Sequencer::Branch {
    struct Receiver {
        EngineId id;
        void* step;  // null where the engine lacks it
    };

    // Compared by address, which works because each payload type has a single PayloadTypeOf
    // object.
    const PayloadType* payload;
    EngineId source;
    int condition;
    std::vector<Receiver> receivers;
};

// Cuts the payload's bare name out of the step's type: "World::IStep<World::Foo>" gives "Foo", the
// text between the last ':' or '<' and the closing '>'.
std::string Sequencer::PayloadType::Name() const {
    const std::string name = TypeName(step);
    const size_t first = name.find_last_of(":<") + 1;
    return name.substr(first, name.size() - first - 1);
}

Sequencer::Sequencer() = default;
Sequencer::~Sequencer() = default;

EngineId Sequencer::IdOf(const Engine* engine) { return engine->Id(); }

bool Sequencer::IsTutorial() const { return _world->Kind() == WorldKind::Tutorial; }

Sequencer::Branches& Sequencer::Branches::On(int condition, Receivers receivers) {
    Composition& world = *sequencer._world;
    // A source that this kind of world lacks adds no branch, so one Setup() can describe the flow
    // for both worlds.
    if (!IsIn(world.Kind(), source)) return *this;
    // Dispatch() takes the first match, so a second branch with the same key would never run.
    for (const Branch& other : sequencer._branches) {
        if (other.source != source || other.payload != &payload || other.condition != condition) continue;
        throw InvalidOperation(Format("{0} has the branch {1}, {2}, {3} twice",
                                      ShortTypeName(typeid(sequencer)), source, payload.Name(), condition));
    }
    Branch branch{&payload, source, condition, {}};
    for (const EngineId id : receivers) {
        Engine* const engine = world.FindEngine(id);
        // A missing engine is left out silently. One that exists but lacks the step stays in the
        // list with a null step, is noted here, and is logged at every dispatch.
        if (!engine) continue;
        void* const step = stepOf(*engine);
        if (!step) world.NoteMissing(Format("{0}::Step({1})", id, payload.Name()));
        branch.receivers.push_back({id, step});
    }
    sequencer._branches.push_back(std::move(branch));
    return *this;
}

Sequencer::Branches& Sequencer::Branches::On(std::initializer_list<int> conditions, Receivers receivers) {
    for (const int condition : conditions) On(condition, receivers);
    return *this;
}

void Sequencer::Dispatch(EngineId source, const PayloadType& type, void* payload, int condition) const {
    if (_isAbsent) return;
    // Names the source until a receiver is entered, so that the log below tells whose code threw.
    EngineId running = source;
    try {
        const auto branch = std::ranges::find_if(_branches, [&](const Branch& b) {
            return b.payload == &type && b.condition == condition && b.source == source;
        });
        // Thrown inside the try, so a missing branch ends up in the log and not with the raiser.
        if (branch == _branches.end()) ThrowNoBranch(source, type, condition);
        for (const Branch::Receiver& receiver : branch->receivers) {
            running = receiver.id;
            if (receiver.step) {
                type.call(receiver.step, payload, condition);
            } else {
                Log::Error(Format("Has null listener. sequencer<{0}> step<{1}> branches<{2}> condition<{3}>",
                                  ShortTypeName(typeid(*this)), source, type.Name(), condition));
            }
        }
    } catch (...) {
        Log::Exception(std::current_exception(),
                       Format("{0}, in {1}", ShortTypeName(typeid(*this)), running));
    }
}

// Picks the message by how far the search got: the source is unknown, the source is known but not
// with this payload, or only the condition is missing. The loop goes on after a mere source match,
// since a later branch may match the payload too.
void Sequencer::ThrowNoBranch(EngineId source, const PayloadType& type, int condition) const {
    if (!_world) throw NullReference("The graph is not set up yet");
    const char* text = "failed to get branches. sequencer<{0}> step<{1}>";
    for (const Branch& branch : _branches) {
        if (branch.source != source) continue;
        if (branch.payload == &type) {
            text = "failed to get branch. sequencer<{0}> step<{1}> branches<{2}> condition<{3}>";
            break;
        }
        text = "failed to get to. sequencer<{0}> step<{1}> branches<{2}>";
    }
    throw Error(Format(text, ShortTypeName(typeid(*this)), source, type.Name(), condition));
}

}
