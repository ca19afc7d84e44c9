/*
 * Plays a random but repeatable game against the platform and collects broken rules. Act draws a
 * deed from a table, deeds set off hooks, routines and callbacks, and these call Act again, until
 * the frame's budget or the depth limit stops them. All of it works on one Run, reached through
 * s_run, which must be set before the first deed and stay until the last witness is freed. Every
 * eighth frame the deeds pause and the witnesses still in memory are checked, and at the end
 * nothing may be left over.
 */
#include <cstdlib>
#include <random>
#include <set>

#include "foundation/Reset.h"
#include "foundation/tasks/Task.h"
#include "platform/core/GiveBack.h"
#include "platform/core/Request.h"
#include "platform/core/Waits.h"
#include "platform/frame/Workers.h"
#include "platform/motion/ObjectAnimations.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "platform/states/StateMachine.h"
#include "tests/platform/scene/SceneFixture.h"

// Every hook, routine, callback and destructor does something at random to whatever exists. The sanitizers
// watch the memory, the components the order of their own hooks. tools/stress runs it long.
namespace Platform {

namespace {

class Witness;
class WitnessState;

// All that one seed has made, and its dice.
struct Run {
    explicit Run(int seed) : Dice(uint32_t(seed)) {}

    std::mt19937 Dice;
    int DeedsLeft = 0;  // in this frame
    int Depth = 0;      // of deeds that deeds have led to
    bool IsEnding = false;
    // A set, so a fault that happens many times in one run is reported once.
    std::set<std::string> Faults;

    // These lists may hold things that have gone and may hold the same thing twice. AnyOf drops
    // dead entries as it comes across them.
    std::vector<Ref<SceneObject>> Objects;
    std::vector<Ref<Witness>> Witnesses;
    std::vector<Ref<WitnessState>> States;
    std::vector<RoutineHandle> Routines;
    std::vector<Animation> Animations;
    std::vector<Subscription> Subscriptions;
    std::vector<Delegate<void()>> Answers;
    // Behind a pointer, so that EndEvent can put a new event in its place, even from a handler
    // that the old one is just calling.
    std::unique_ptr<Event<>> Bell = std::make_unique<Event<>>();
    Query<void(Delegate<void()>, Delegate<void(int64_t)>)> Question;
    RoutineSlot Slot;
    TaskSlot SlotOfNobody;

    // Plain pointers, entered by the constructor and removed by the destructor, so none of them
    // dangles. The size also limits how many objects are made.
    std::set<const Witness*> Unfreed;
    int UnfreedRoutines = 0;
};
// Points to a local of Play. Destructors and GiveBacks use it too, so everything a run has made
// must be gone before this is set to null.
Run* s_run = nullptr;

// The count must not be 0, as the remainder would be undefined. All chance comes from this one
// generator, so a seed draws the same numbers each time.
int Below(size_t count) { return int(s_run->Dice() % count); }
bool OneIn(int count) { return Below(size_t(count)) == 0; }
void Demand(bool holds, const char* fault) {
    if (!holds) s_run->Faults.insert(fault);
}

// May throw, as anybody's code may.
void Act();
// For places an exception must not leave, such as a destructor, where it would end the program.
void ActWithoutThrowing() {
    try {
        Act();
    } catch (const Error&) {
    }
}

// None where a few tries find only what has gone.
template <class T>
T* AnyOf(std::vector<Ref<T>>& all) {
    for (int tries = 0; tries < 4 && !all.empty(); ++tries) {
        Ref<T>& one = all[size_t(Below(all.size()))];
        if (one) return one.Get();
        // The last entry fills the gap and the list gets shorter by one, which is cheap because
        // the order doesn't matter here.
        one = all.back();
        all.pop_back();
    }
    return nullptr;
}
SceneObject* AnyObject() { return AnyOf(s_run->Objects); }
Witness* AnyWitness() { return AnyOf(s_run->Witnesses); }

// Those are the likeliest to be still running.
template <class Handle>
Handle OneOfTheLatest(const std::vector<Handle>& all) {
    // With 20 entries it picks one of the indices 12 to 19. An empty list gives an empty handle,
    // so callers also try out what such a handle does.
    return all.empty() ? Handle() : all[all.size() - 1 - size_t(Below(std::min<size_t>(8, all.size())))];
}

// The caller keeps the result as a local of its routine, so the count goes down when the frame is
// freed, whether the routine has finished or was stopped. That moment is used for one more deed.
auto CountRoutine() {
    ++s_run->UnfreedRoutines;
    return GiveBack([] {
        --s_run->UnfreedRoutines;
        Act();
    });
}

// A witness's work, or nobody's.
Routine<> WorkOfAnybody(int depth);

Routine<> Wander(int depth) {
    const auto counted = CountRoutine();
    for (int steps = Below(3); steps >= 0; --steps) {
        Act();
        // From depth 3 on only the first five cases can come up. They start no further routines,
        // which keeps the nesting finite.
        switch (Below(depth > 2 ? 5 : 10)) {
            case 0:
                co_await NextFrame();
                break;
            case 1:
                co_await EndOfFrame();
                break;
            case 2:
                co_await Seconds(0.2);
                break;
            case 3:
                co_await Until([] {
                    Act();
                    return OneIn(2);
                });
                break;
            case 4:
                // Answers are only put aside and given by chance, so without the limit this wait
                // could last until the run ends.
                co_await Ask(s_run->Question).Within(0.3);
                break;
            case 5:
                co_await Wander(depth + 1);
                break;
            case 6:
                // Both parts may belong to different witnesses, or to none, so one of them can be
                // stopped while the other goes on.
                co_await All(WorkOfAnybody(depth + 1), WorkOfAnybody(depth + 1));
                break;
            case 7:
                co_await Any(WorkOfAnybody(depth + 1), WorkOfAnybody(depth + 1));
                break;
            case 8:
                co_await OneOfTheLatest(s_run->Routines);
                break;
            case 9:
                co_await OneOfTheLatest(s_run->Animations);
                break;
        }
    }
}

class Witness : public Component {
  public:
    Ref<SceneObject> other;
    FIELDS(other);

    Witness() { s_run->Unfreed.insert(this); }
    ~Witness() override {
        s_run->Unfreed.erase(this);
        // Both or neither: a witness whose object was not active in its whole life gets neither
        // hook.
        Demand(_created == _destroyed, "freed without OnDestroyed");
        Demand(!_enabled, "freed while enabled");
        ActWithoutThrowing();
    }

    void OnCreated() override {
        Demand(!std::exchange(_created, true), "created twice");
        // Witnesses from copies and from built scenes are known to the run only through this hook.
        // Those made by a deed are entered a second time there, which just makes them likelier to
        // be picked.
        s_run->Witnesses.emplace_back(this);
        s_run->Objects.emplace_back(&Object());
        Act();
    }
    void OnEnabled() override {
        Demand(_created && !_destroyed, "enabled outside its life");
        Demand(!std::exchange(_enabled, true), "enabled twice");
        Act();
    }
    void OnStart() override {
        Demand(_enabled, "started while off");
        Demand(!std::exchange(_started, true), "started twice");
        Act();
    }
    void OnUpdate() override {
        Demand(_started, "updated before its start");
        Demand(_enabled && IsActiveAndEnabled() && !IsGoing(), "updated while off");
        // Stores the current frame and compares it with the one stored before, so a second update
        // in the same frame is noticed. CheckAtRest reads the same number.
        Demand(std::exchange(_updatedIn, Clock::Frame()) != Clock::Frame(), "updated twice in a frame");
        if (OneIn(6)) Act();
    }
    void OnLateUpdate() override {
        Demand(_started, "updated before its start");
        if (OneIn(12)) Act();
    }
    void OnParentChanged() override {
        Demand(!_destroyed, "told of a new parent after OnDestroyed");
        if (OneIn(3)) Act();
    }
    void OnDisabled() override {
        Demand(std::exchange(_enabled, false), "disabled twice");
        Act();
    }
    void OnDestroyed() override {
        Demand(!_enabled, "destroyed while enabled");
        Demand(!std::exchange(_destroyed, true), "destroyed twice");
        Act();
    }

    Routine<> Work(int depth) {
        const auto counted = CountRoutine();
        // For the sanitizers: its object must still be there.
        const GiveBack note([this] { ++_stepsWorked; });
        for (int steps = Below(4); steps >= 0; --steps) {
            Act();
            co_await Wander(depth + 1);
            ++_stepsWorked;
        }
    }

    // A component can be destroyed alone or along with its object, so both have to be asked.
    bool IsGoing() const { return IsDying() || Object().IsDying(); }

    // After frames in which nobody did anything.
    void CheckAtRest(const std::vector<Witness*>& found) const {
        const bool active = Object().IsActiveInHierarchy();
        Demand(!IsGoing() && !_destroyed, "outlives its destruction");
        Demand(_created || !active, "active and not created");
        Demand(_enabled == IsActiveAndEnabled(), "its hooks disagree with its switches");
        Demand(!_enabled || _updatedIn == Clock::Frame(), "enabled and not updated");
        // The search goes by the object's switch and not by the component's own, so a disabled
        // witness on an active object must be found too. Finding it twice is as wrong as missing
        // it.
        Demand(active == (std::ranges::count(found, this) == 1), "the search disagrees with its switches");
    }

  private:
    bool _created = false, _enabled = false, _started = false, _destroyed = false;
    int64_t _updatedIn = -1;
    int _stepsWorked = 0;
};
COMPONENT(Witness);

struct EarlyWitness : Witness {
    static constexpr int Order = -3;
};
COMPONENT(EarlyWitness);

class WitnessState : public StateBehaviour {
  public:
    StateLink next;
    FIELDS(next);

    ~WitnessState() override { Demand(!_entered, "a state was never left"); }
    void LeadOn() { Follow(next, OneIn(2) ? Now : InTurn); }

    void OnEnter() override {
        // The flag is set before LeadOn and Act, either of which may make the machine leave this
        // state before the hook has returned.
        Demand(!std::exchange(_entered, true), "a state was entered twice");
        if (OneIn(3)) LeadOn();
        Act();
    }
    void OnUpdate() override {
        Demand(_entered, "a state was updated from outside");
        if (OneIn(4)) LeadOn();
        if (OneIn(3)) Act();
    }
    void OnLeave() override {
        Demand(std::exchange(_entered, false), "a state was left twice");
        Act();
    }

  private:
    bool _entered = false;
};
COMPONENT(WitnessState);

Routine<> WorkOfAnybody(int depth) {
    // Falls back to Wander in half of the cases, and also when no living witness turns up.
    Witness* const witness = OneIn(2) ? AnyWitness() : nullptr;
    return witness ? witness->Work(depth) : Wander(depth);
}

// Counts witnesses still in memory, so those destroyed but not yet freed take up room as well.
bool HasRoomForObjects() { return s_run->Unfreed.size() < 70; }
// Nothing would end what nobody owns and begins while the run ends.
bool HasRoomForRoutines() { return s_run->UnfreedRoutines < 100 && !s_run->IsEnding; }

void MakeObject() {
    if (!HasRoomForObjects()) return;
    SceneObject* const object = Create(OneIn(2) ? "a" : "b", OneIn(3) ? nullptr : AnyObject());
    s_run->Objects.emplace_back(object);
    if (OneIn(4)) object->SetActive(false);
    s_run->Witnesses.emplace_back(OneIn(2) ? object->Add<Witness>() : object->Add<EarlyWitness>());
}

void AddComponent() {
    SceneObject* const object = AnyObject();
    if (object && HasRoomForObjects()) s_run->Witnesses.emplace_back(object->Add<Witness>());
}

void CopyObject() {
    const SceneObject* const original = AnyObject();
    if (!original || !HasRoomForObjects() || original->Children(true).size() >= 8) return;
    SceneObject* const parent = AnyObject();
    s_run->Objects.emplace_back(
        Instantiate(*original, parent, {}, OneIn(3) ? Begin::Inactive : Begin::Active));
}

void MoveObject() {
    SceneObject *const object = AnyObject(), *const parent = OneIn(4) ? nullptr : AnyObject();
    // A parent that hangs below the object would close the tree into a ring.
    if (!object || (parent && parent->IsBelow(*object))) return;
    object->SetParent(parent, OneIn(2) ? Keep::Local : Keep::World);
}

void SwitchObject() {
    if (SceneObject* const object = AnyObject()) object->SetActive(!OneIn(3));
}
void SwitchComponent() {
    if (Witness* const witness = AnyWitness()) witness->SetEnabled(!OneIn(3));
}
void DestroyObject() { Destroy(AnyObject()); }
// Passes null on purpose in half of the cases, so that Destroy is tried with nothing as well.
void DestroyComponent() { Destroy(OneIn(2) ? AnyWitness() : nullptr); }

void Search() {
    for (const Witness* witness : FindAll<Witness>())
        Demand(!witness->IsGoing() && witness->Object().IsActiveInHierarchy(),
               "the search finds what is off");
    const SceneObject* const named = FindByName("a");
    Demand(!named || (!named->IsDying() && named->IsActiveInHierarchy()), "a name finds what is off");
    if (SceneObject* const object = AnyObject()) {
        // The results don't matter. The calls are made to have them walk the tree in whatever
        // state it is.
        object->WorldPosition();
        object->Path();
        object->SetSiblingIndex(Below(3));
    }
}

void StartRoutine() {
    Witness* const witness = AnyWitness();
    if (!witness || !HasRoomForRoutines()) return;
    // The witness whose work this is needn't be the one that starts it below, so a routine can
    // lose the object it works on while its owner lives.
    Routine<> routine = WorkOfAnybody(0);
    if (OneIn(6)) {
        Foundation::Task::Start(std::move(routine)).OnTaskCompleted([](const auto&) { Act(); });
        return;
    }
    const RoutineHandle started =
        OneIn(3) ? Tasks::Start(std::move(routine)) : witness->Start(std::move(routine));
    s_run->Routines.push_back(started);
}

// Both slots are used again and again, so a start often has to stop the routine that is still in
// there, whose GiveBack may act in turn.
void StartInSlot() {
    Witness* const witness = AnyWitness();
    if (!witness || !HasRoomForRoutines()) return;
    if (OneIn(3)) {
        s_run->SlotOfNobody.Start(Wander(1));
    } else {
        s_run->Slot.Start(*witness, Wander(1));
    }
}

void StopRoutine() {
    Witness* const owner = OneIn(4) ? AnyWitness() : nullptr;
    if (owner) {
        owner->StopRoutines();
    } else {
        OneOfTheLatest(s_run->Routines).Stop();
    }
}

Animation MakeAnimation(int depth) {
    // Sequences are made at depths 0 and 1 only, so one can hold another, but that one holds just
    // simple animations.
    if (depth < 2 && OneIn(3)) {
        Sequence sequence = MakeSequence();
        for (int parts = Below(3); parts >= 0; --parts) {
            switch (Below(4)) {
                case 0:
                    sequence.Append(MakeAnimation(depth + 1));
                    break;
                case 1:
                    sequence.Join(MakeAnimation(depth + 1));
                    break;
                case 2:
                    sequence.AppendInterval(0.1);
                    break;
                case 3:
                    sequence.AppendCallback(&Act);
                    break;
            }
        }
        // The parts were entered into the list when they were made, so DisturbAnimation can also
        // hit an animation that belongs to a sequence.
        return s_run->Animations.emplace_back(sequence.Loops(Below(3), LoopMode(Below(2))).OnComplete(&Act));
    }
    SceneObject* const object = AnyObject();
    if (!object) return CallAfter(0.1, &Act);
    // The duration is 0, 0.1, 0.2 or 0.3 s, so one in four has to be complete as soon as it
    // starts.
    auto scaling = AnimateScale(*object, {1, 2, 1}, Below(4) * 0.1);
    scaling.Delay(Below(2) * 0.1).Loops(Below(3), LoopMode(Below(3))).OnStart(&Act).OnComplete(&Act);
    scaling.OnStep([](const glm::vec3&) {
        if (OneIn(4)) Act();
    });
    return s_run->Animations.emplace_back(scaling);
}

void StartAnimation() {
    if (!s_run->IsEnding) MakeAnimation(0);
}

void DisturbAnimation() {
    const Animation animation = OneOfTheLatest(s_run->Animations);
    switch (Below(6)) {
        case 0:
            return animation.Complete();
        case 1:
            return animation.Complete(Silent);
        case 2:
            return animation.Restart();
        case 3:
            return animation.Kill();
        case 4:
            return animation.Resume();
        case 5:
            if (const SceneObject* const object = AnyObject()) KillAllOf(*object);
    }
}

void Subscribe() {
    if (s_run->Subscriptions.size() < 20) s_run->Subscriptions.push_back(s_run->Bell->Add(&Act));
}
void Unsubscribe() {
    auto& all = s_run->Subscriptions;
    if (!all.empty()) {
        if (OneIn(5)) {
            all.clear();
        } else {
            // An ended subscription stays in the list. It can be ended again, and it counts
            // towards the limit of 20 until the list is cleared.
            all[size_t(Below(all.size()))].End();
        }
    }
}
void Ring() {
    if (OneIn(2)) {
        s_run->Bell->Raise();
    } else {
        s_run->Bell->RaiseSafely();
    }
}
void EndEvent() {
    if (OneIn(8)) s_run->Bell->Clear();
    if (OneIn(8)) s_run->Bell = std::make_unique<Event<>>();
}
// Answers are not taken off the list, so one may be given several times, or long after the routine
// that asked has gone.
void GiveAnswer() { OneOfTheLatest(s_run->Answers)(); }
void Post() {
    if (!s_run->IsEnding) PostToMain(&Act);
}

void MakeMachine() {
    if (!OneIn(3) || !HasRoomForObjects()) return;
    SceneObject* const machine = Create("machine", AnyObject());
    auto *const one = Create("one", machine)->Add<WitnessState>(), *const other = Create("other", machine)
                                                                                      ->Add<WitnessState>();
    // The two states lead to each other, so the machine doesn't run out of links to follow. It is
    // added last, when both links are in place.
    one->next = &other->Object();
    other->next = &one->Object();
    s_run->States.insert(s_run->States.end(), {one, other});
    s_run->Objects.emplace_back(machine);
    machine->Add<StateMachine>();
}

void FollowLink() {
    if (WitnessState* const state = AnyOf(s_run->States)) state->LeadOn();
}

std::shared_ptr<Scene> AnyScene() {
    const auto scenes = LoadedScenes();
    return scenes.empty() ? nullptr : scenes[size_t(Below(scenes.size()))];
}

void ChangeScenes() {
    if (!OneIn(6) || s_run->IsEnding) return;
    if (OneIn(3)) {
        UnloadScene(AnyScene());
    } else {
        LoadScene("next", OneIn(2) ? LoadMode::Add : LoadMode::Single);
    }
}

void MoveBetweenScenes() {
    SceneObject* const object = OneIn(3) ? AnyObject() : nullptr;
    if (object) {
        if (OneIn(2)) {
            KeepAcrossScenes(*object);
        } else {
            MoveToScene(*object, AnyScene());
        }
    }
}

// Stands in the table like any other deed, so an exception can come out of every hook or callback
// that calls Act directly.
void Throw() { throw Error("Thrown on purpose"); }

// What stands twice is done twice as often.
constexpr void (*Deeds[])() = {
    MakeObject,    MakeObject,       MakeObject,   AddComponent,   CopyObject,
    MoveObject,    MoveObject,       SwitchObject, SwitchObject,   SwitchComponent,
    DestroyObject, DestroyComponent, Search,       StartRoutine,   StartRoutine,
    StartRoutine,  StartInSlot,      StopRoutine,  StartAnimation, DisturbAnimation,
    Subscribe,     Unsubscribe,      Ring,         EndEvent,       GiveAnswer,
    Post,          MakeMachine,      FollowLink,   ChangeScenes,   MoveBetweenScenes,
    Throw,
};

void Act() {
    // Outside any deed the draw goes ahead while the budget lasts. Inside one it is skipped half
    // of the time, and from depth 5 on it is refused, so chains of deeds stay short and the stack
    // small.
    if (s_run->DeedsLeft == 0 || s_run->Depth > 4 || (s_run->Depth > 0 && OneIn(2))) return;
    // Paid before the deed runs, because the deed may lead to others that draw on the same budget.
    --s_run->DeedsLeft;
    ++s_run->Depth;
    // Lowers the depth even when the deed throws. Otherwise a few exceptions would push it over
    // the limit and silence the rest of the run.
    const GiveBack rise([] { --s_run->Depth; });
    Deeds[Below(std::size(Deeds))]();
}

class StressTest : public SceneTest {
  protected:
    void Play(int seed) {
        // Spelled out in full because the test class inherits a member called Run from GoogleTest,
        // which would be found first.
        Platform::Run run(seed);
        s_run = &run;
        SetTheStage();
        for (int frame = 1; frame <= Frames; ++frame) {
            run.DeedsLeft = DeedsInAFrame;
            // At most six deeds begin here, between frames. What is left of the 60 goes to the
            // hooks and routines that run within Step.
            for (int i = 0; i < 6; ++i) ActWithoutThrowing();
            Step();
            if (frame % 8 == 0) Rest();
        }
        End();
        for (const std::string& fault : run.Faults) ADD_FAILURE() << "Seed " << seed << ": " << fault;
        s_run = nullptr;
    }

  private:
    static constexpr int Frames = 40, DeedsInAFrame = 60;

    static void SetTheStage() {
        Scenes::AddBuilt("next", [] {
            SceneObject* const top = Create("a");
            top->Add<Witness>();
            Create("b", top)->Add<EarlyWitness>();
        });
        Scenes::OnUnloaded += [](const Scene&) { Act(); };
        Scenes::OnLoaded += [](const Scene&) { Act(); };
        // Puts the answer aside instead of giving it. GiveAnswer may call it later, or the
        // question's time runs out.
        s_run->Question = [](Delegate<void()> answer, Delegate<void(int64_t)>) {
            s_run->Answers.push_back(answer);
            Act();
        };
    }

    void Rest() {
        // Without a budget Act does nothing, so whatever still changes is the platform finishing
        // its work.
        s_run->DeedsLeft = 0;
        // Two frames, because what begins late in the first gets its first update only in the
        // second, and CheckAtRest demands an update in the latest frame.
        Step(2);
        const std::vector<Witness*> found = FindAll<Witness>();
        for (const Witness* witness : s_run->Unfreed) witness->CheckAtRest(found);
    }

    static void End() {
        s_run->IsEnding = true;
        // A fresh budget, so that the last hooks also meet with deeds while the scenes are torn
        // down. IsEnding keeps those from starting routines, animations or posts that nothing
        // would end.
        s_run->DeedsLeft = DeedsInAFrame;
        Scenes::ResetForTests();
        // From here on nothing new may begin, or the two counts below could not be relied on to
        // reach zero.
        s_run->DeedsLeft = 0;
        Foundation::ResetForTests();
        Demand(s_run->Unfreed.empty(), "components were never freed");
        Demand(s_run->UnfreedRoutines == 0, "routines were never freed");
    }
};

TEST_F(StressTest, AFewSeeds) {
    for (int seed = 1; seed <= 10; ++seed) Play(seed);
}

// GoogleTest skips names with this prefix unless disabled tests are asked for. Both ends of the
// range are played, so 5 and 7 give the seeds 5, 6 and 7.
TEST_F(StressTest, DISABLED_TheSeedsThatAreAskedFor) {
    const int last = std::atoi(&Need(std::getenv("DRAVIK_LAST_SEED")));
    for (int seed = std::atoi(&Need(std::getenv("DRAVIK_SEED"))); seed <= last; ++seed) {
        // Written before the seed is played, so that after a crash the last line tells which one
        // it was.
        std::fprintf(stderr, "Playing seed %d\n", seed);
        Play(seed);
    }
}

}

}
