/*
 * Runs coroutines step by step. A list steps its root frames; each step asks the pending wait and,
 * once that is over, resumes the innermost awaited frame, which Await and Return move down and up
 * the chain. Stopping or freeing a frame during its own step only marks it, and it is destroyed
 * after the step returns. The shared state has no locks, so all calls belong on one thread.
 */
#include "platform/core/Routine.h"

#include <algorithm>
#include <unordered_map>

#include "platform/core/HeldRoutine.h"
#include "platform/core/Log.h"
#include "platform/frame/Loop.h"

namespace Platform {

namespace Details {

namespace {

RoutineFrame* s_stepping = nullptr;

std::vector<RoutineList*>& AllLists() {
    // Never destroyed: lists are static too.
    static auto& lists = *new std::vector<RoutineList*>;
    return lists;
}

// Where routines are that are in no list, since others step them.
struct Held {
    // Rewritten at each StepHeld, so that FreeOrphans can take the routine out of its holder.
    Routine<>* place;
    Life life;
};
std::unordered_map<RoutineFrame*, Held>& AllHeld() {
    static auto& held = *new std::unordered_map<RoutineFrame*, Held>;
    return held;
}

}

RoutineFrame* RoutineFrame::Stepping() { return s_stepping; }

// True while the routine wants more steps. The former s_stepping is put back afterwards because
// one routine may step another inside its own step.
bool RoutineFrame::Step() {
    if (_ended || IsStopped()) return false;
    if (_stepping) throw InvalidOperation("A routine cannot step itself");
    _stepping = true;
    RoutineFrame* const before = std::exchange(s_stepping, this);
    Resume();
    s_stepping = before;
    _stepping = false;
    // Free was called during the step. Nothing of the frame may be read after destroy, so this
    // comes before the look at _ended and error.
    if (_freeAfterStep) {
        self.destroy();
        return false;
    }
    if (_ended && error) std::rethrow_exception(error);
    return !_ended && !IsStopped();
}

// Walks from the leaf up to the root and keeps the last match. If A awaits B, B awaits C, and the
// objects of B and C are gone, it gives B, whose end covers C too.
RoutineFrame* RoutineFrame::OutermostWithoutObject() const {
    RoutineFrame* gone = nullptr;
    for (RoutineFrame* at = _leaf; at; at = at->awaiter) {
        if (!at->object) gone = at;
    }
    return gone;
}

// Goes on within one step until a wait is pending or the routine is over. An exception from _ask
// is kept in _waitError and ends the wait just as Poll::Now does.
void RoutineFrame::Resume() {
    while (!_ended && !IsStopped()) {
        // Whoever's object is gone ends here, with all that he awaits.
        if (RoutineFrame* const gone = OutermostWithoutObject()) {
            // The pending wait belongs to the leaf, which ends along with the gone frame; its
            // awaiter must not inherit it.
            _ask = nullptr;
            _waitError = nullptr;
            gone->Return();
            continue;
        }
        if (_ask) {
            try {
                _poll = _ask(_wait);
                if (_poll != Poll::Now) return;
            } catch (...) {
                _waitError = std::current_exception();
            }
            _ask = nullptr;
            // Whoever was asked may have stopped this routine, or ended its object.
            continue;
        }
        _leaf->self.resume();
        // A new wait is first asked in a later step. Without one, the leaf has awaited a child or
        // returned, and the new leaf runs at once.
        if (_ask) return;
    }
}

void RoutineFrame::Free() {
    if (_stepping) {
        _stopped = _freeAfterStep = true;
        EndLife();
    } else {
        self.destroy();
    }
}

// The wait is stored at the root, as only the root is stepped. What `wait` points to must stay
// valid until it is over; `next` decides which pass asks first.
void RoutineFrame::WaitFor(void* wait, Poll (*ask)(void*), Poll next) {
    if (IsStopped()) return;
    root->_wait = wait;
    root->_ask = ask;
    root->_poll = next;
}

void RoutineFrame::Await(RoutineFrame& child, void* holder, void (*drop)(void*)) {
    child._holder = holder;
    child._drop = drop;
    // A child that was stepped by hand before goes on where it stands.
    root->_leaf = child._leaf;
    // A wait that the child already had is taken over, since from now on only this root is asked.
    root->_wait = child._wait;
    root->_ask = child._ask;
    root->_poll = child._poll;
    // Every frame from the child's leaf up to the child gets the new root. The child's own awaiter
    // is set only after this.
    for (RoutineFrame* at = child._leaf;; at = at->awaiter) {
        at->root = root;
        if (at == &child) break;
    }
    child.awaiter = this;
    // A child that ended before being awaited has nothing left to run, so the awaiter stays the
    // leaf.
    if (child._ended) root->_leaf = this;
}

void RoutineFrame::Return() noexcept {
    if (awaiter) {
        root->_leaf = awaiter;
    } else {
        _ended = true;
    }
}

RoutineList::RoutineList() { AllLists().push_back(this); }

RoutineList::~RoutineList() {
    StopAll();
    std::erase(AllLists(), this);
}

void RoutineList::FreeOrphans() {
    const auto orphanIn = [](const RoutineFrame& root) {
        return root._stepping || root.self.done() ? nullptr : root.OutermostWithoutObject();
    };
    // Its awaiter goes on at the next step. What the orphan gives back may end the root that holds it: as in
    // a step, that waits for the return.
    const auto freeAwaited = [](RoutineFrame& root, RoutineFrame& orphan) {
        // The wait was the orphan's. Return moves the leaf to the awaiter before _drop frees the
        // orphan, so the root never points at a freed frame.
        root._ask = nullptr;
        root._poll = Poll::NextFrame;
        orphan.Return();
        root._stepping = true;
        orphan._drop(orphan._holder);
        root._stepping = false;
        if (root._freeAfterStep) {
            root.self.destroy();
        } else if (root._stopped) {
            // With _stepping false again, this takes the root out of its list and destroys it,
            // which the earlier Stop had put off.
            root.Stop();
        }
    };
    // Both loops go by index and read the size anew, because what is given back may start routines
    // and let the vectors grow.
    for (size_t at = 0; at < AllLists().size(); ++at) {
        const std::vector<RoutineFrame*>& frames = AllLists()[at]->_frames;
        for (size_t i = 0; i < frames.size(); ++i) {
            RoutineFrame* const root = frames[i];
            RoutineFrame* const orphan = root ? orphanIn(*root) : nullptr;
            if (!orphan) continue;
            if (orphan == root) {
                root->Stop();
            } else {
                freeAwaited(*root, *orphan);
            }
        }
    }

    // Collected first, since giving back may step held routines and so change the map during the
    // walk.
    std::vector<std::pair<RoutineFrame*, Held>> withOrphans;
    std::erase_if(AllHeld(), [&](const auto& held) {
        // Tested before the frame is touched: once its life has ended, the pointer may lead
        // nowhere.
        if (!held.second.life) return true;
        if (orphanIn(*held.first)) withOrphans.push_back(held);
        return false;
    });
    for (const auto& [root, held] : withOrphans) {
        // What one of them gives back may end another.
        RoutineFrame* const orphan = held.life ? orphanIn(*root) : nullptr;
        if (!orphan) continue;
        if (orphan == root) {
            // Its place may go with what it gives back.
            const Routine<> taken = std::move(*held.place);
        } else {
            freeAwaited(*root, *orphan);
        }
    }
}

RoutineHandle RoutineList::Start(Routine<> routine, RoutineOwner* owner, bool now) {
    if (!routine) return {};
    RoutineFrame& frame = *routine.TakeFrame();
    // Made before the first step, which may already end and destroy the frame.
    const RoutineHandle handle(frame);
    frame._list = this;
    frame._slot = _frames.size();
    _frames.push_back(&frame);
    if (owner) {
        frame._owner = owner;
        frame._previousOfOwner = owner->_last;
        (owner->_last ? owner->_last->_nextOfOwner : owner->_first) = &frame;
        owner->_last = &frame;
    }
    if (now) StepOne(frame);
    return handle;
}

// An exception is logged and ends only this routine. The frame leaves its list before it is
// destroyed, so code run by its destruction no longer finds it there.
void RoutineList::StepOne(RoutineFrame& frame) {
    bool goesOn = false;
    try {
        goesOn = frame.Step();
    } catch (...) {
        Log::Exception(std::current_exception(),
                       frame.objectType ? "A routine of " + ShortTypeName(*frame.objectType) : "A routine");
    }
    if (goesOn) return;
    Remove(frame);
    frame.self.destroy();
}

void RoutineList::Step(bool endOfFrame) {
    ++_walks;
    // Routines started during this walk lie beyond count and wait for the next one.
    const size_t count = _frames.size();
    for (size_t i = 0; i < count; ++i) {
        RoutineFrame* const frame = _frames[i];
        if (!frame || frame->_stepping || (frame->_owner && frame->_owner->_paused)) continue;
        // Poll::Both is stepped in either pass, Poll::EndOfFrame only in the last, all others only
        // in the ordinary one.
        const bool wantsEnd = frame->_poll == Poll::EndOfFrame || frame->_poll == Poll::Both;
        if (endOfFrame ? wantsEnd : frame->_poll != Poll::EndOfFrame) StepOne(*frame);
    }
    // Only the outermost walk closes gaps, as walks around it still use their indices. From A,
    // null, C it makes A, C and sets C's slot to 1.
    if (--_walks == 0 && _gaps) {
        _gaps = false;
        size_t kept = 0;
        for (RoutineFrame* frame : _frames) {
            if (!frame) continue;
            frame->_slot = kept;
            _frames[kept++] = frame;
        }
        _frames.resize(kept);
    }
}

// Takes the routine out of all lists; whoever calls frees it.
void RoutineList::Remove(RoutineFrame& frame) {
    // The slot is emptied, not erased, so the other frames' _slot values and running walks stay
    // right.
    _frames[frame._slot] = nullptr;
    _gaps = true;
    frame.LeaveOwner();
}

// Unlinks from the owner's doubly linked list without a search. A second call finds no owner and
// unlinks nothing.
void RoutineFrame::LeaveOwner() {
    EndLife();
    if (RoutineOwner* owner = std::exchange(_owner, nullptr)) {
        (_previousOfOwner ? _previousOfOwner->_nextOfOwner : owner->_first) = _nextOfOwner;
        (_nextOfOwner ? _nextOfOwner->_previousOfOwner : owner->_last) = _previousOfOwner;
        _nextOfOwner = _previousOfOwner = nullptr;
    }
}

// A running frame cannot be destroyed, so it leaves its owner now and StepOne does the rest.
// Otherwise the frame must be a root that Start put into a list.
void RoutineFrame::Stop() {
    if (_stepping) {
        _stopped = true;
        LeaveOwner();
    } else {
        _list->Remove(*this);
        self.destroy();
    }
}

// Reading the size each time also catches routines started meanwhile; those already stopped but
// still in their step are skipped.
void RoutineList::StopAll() {
    for (size_t i = 0; i < _frames.size(); ++i) {
        if (_frames[i] && !_frames[i]->_stopped) _frames[i]->Stop();
    }
}

size_t RoutineList::Count() const { return _frames.size() - size_t(std::ranges::count(_frames, nullptr)); }

void RoutineOwner::StopAll() {
    // What a routine gives back may start another one.
    while (_first) _first->Stop();
}

}

namespace {

// Created on first use, so starting a task does not depend on the order in which statics are set
// up.
Details::RoutineList& AllTasks() {
    static Details::RoutineList list;
    return list;
}

const Loop::Turn s_tasks(Stage::Tasks, [] { AllTasks().Step(false); });
const Loop::Turn s_tasksAtEnd(Stage::EndOfFrameTasks, [] { AllTasks().Step(true); });
// What they hold comes back while all that it belongs to is still there.
const Loop::Turn s_endOfTasks(Stage::Join, [] { AllTasks().StopAll(); });

}

void RoutineHandle::Stop() const {
    if (Running()) _frame->Stop();
}

bool StepHeld(Routine<>& held) {
    if (!held) return false;
    Details::RoutineFrame& frame = *held.Frame();
    // Entered before the step, so FreeOrphans knows the routine even while it waits; the entry
    // goes there once the life has ended.
    Details::AllHeld().insert_or_assign(&frame, Details::Held{&held, frame.GetLife()});
    frame.outer = Details::RoutineFrame::Stepping();
    return held.Step();
}

RoutineHandle Tasks::Start(Routine<> routine) { return AllTasks().Start(std::move(routine), nullptr, false); }

void Tasks::ResetForTests() { AllTasks().StopAll(); }

}
