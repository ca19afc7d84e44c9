/*
 * Leads a task through its states and runs the worker of an AsyncTask. Each step calls the method
 * for the current state, and its result decides the next state. The worker is a thread, or an
 * entry in a list whose turns the frame takes; StopWorker ends either.
 */
#include "network/engine/Task.h"

#include <algorithm>
#include <string>

#include "platform/core/Guarded.h"
#include "platform/core/Log.h"
#include "platform/frame/Loop.h"

namespace ixengine::foundation {

namespace {

// Those whose worker's turns the frame takes.
std::vector<AsyncTask*> s_byHand;

}

void Task::Destroy() { ChangeState(TASK_STATE_END); }

void Task::ChangeState(State next) {
    State state = _state;
    // A failed exchange reloads the state, so a removal that comes in between is seen and stays
    // final.
    while (state != TASK_STATE_REMOVE && !_state.compare_exchange_weak(state, next)) {
    }
}

void Task::UpdateTaskState() {
    State state = _state;
    // Stands for onPreStart, which gives no result.
    Result result = TASK_COMPLETE;
    try {
        switch (state) {
            case TASK_STATE_PRE_START:
                onPreStart();
                break;
            case TASK_STATE_START:
                result = onStart();
                break;
            case TASK_STATE_EXECUTE:
                result = onExecute();
                break;
            case TASK_STATE_END:
                result = onEnd();
                break;
            case TASK_STATE_REMOVE:
            case TASK_STATE_SUSPEND:
                return;
        }
    } catch (...) {
        result = TASK_ERROR;
        Platform::Log::Exception(std::current_exception(), "A step of network task " + std::to_string(_id));
    }
    if (result == TASK_PROCESSING) return;
    // Adding 1 relies on the order of the enum: START (1) leads to EXECUTE (2). From END (3) it
    // goes on to REMOVE (4) even after an error, or a failing onEnd would be repeated forever.
    const bool goesOn = result == TASK_COMPLETE || state == TASK_STATE_END;
    // Who ended or removed the task during the step has the last word.
    _state.compare_exchange_strong(state, goesOn ? State(state + 1) : TASK_STATE_END);
}

void AsyncTask::onPreStart() {
    if (Platform::Loop::ByHand()) {
        s_byHand.push_back(this);
    } else {
        _thread = std::thread([this] {
            constexpr int longestWait = 10;
            while (!_isStop) TakeTurn(longestWait);
        });
    }
}

Task::Result AsyncTask::onEnd() {
    StopWorker();
    return TASK_COMPLETE;
}

void AsyncTask::StopWorker() {
    std::erase(s_byHand, this);
    // Makes further calls harmless; onEnd, Dispose and a destructor may each make one.
    if (!_thread.joinable()) return;
    // Set before the wake, or the worker could wake, see no stop and wait once more.
    _isStop = true;
    Wake();
    _thread.join();
}

void AsyncTask::TakeTurn(int longestWait) {
    Platform::Guarded("A turn of the network", [&] { asyncExecute(longestWait); });
}

void AsyncTask::TakeTurnsByHand() {
    // Goes through a copy, because a turn may start or stop workers and so change the list.
    for (AsyncTask* task : std::vector(s_byHand)) task->TakeTurn(0);
}

namespace {

const Platform::Loop::Turn s_turns(Platform::Stage::ByHand, &AsyncTask::TakeTurnsByHand);

}

}
