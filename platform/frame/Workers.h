#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>

#include "platform/core/Delegate.h"
#include "platform/core/Error.h"

// Work away from the main thread. A job gets copies and touches no scene object, catalog or index: it gives
// a new one back, which the main thread puts in place.
namespace Platform {

// Runs the action on the main thread, early in a frame, in the order posted. From any thread.
void PostToMain(std::function<void()> action);

// What a job gives that was taken out of its queue before it began.
struct WorkDiscarded : Error {
    WorkDiscarded() : Error("The job was discarded") {}
};

// What a job gave, or what it threw.
template <class T>
class WorkResult {
  public:
    explicit WorkResult(std::exception_ptr error) : _error(std::move(error)) {}
    template <class... V>
    explicit WorkResult(std::in_place_t, V&&... value) : _value(std::in_place, std::forward<V>(value)...) {}

    explicit operator bool() const { return !_error; }
    const std::exception_ptr& Error() const { return _error; }
    T& Value() {
        if (_error) std::rethrow_exception(_error);
        return *_value;
    }

  private:
    std::optional<T> _value;
    std::exception_ptr _error;
};

template <>
class WorkResult<void> {
  public:
    explicit WorkResult(std::exception_ptr error = nullptr) : _error(std::move(error)) {}
    explicit operator bool() const { return !_error; }
    const std::exception_ptr& Error() const { return _error; }
    void Value() const {
        if (_error) std::rethrow_exception(_error);
    }

  private:
    std::exception_ptr _error;
};

namespace Details {

struct Job {
    virtual ~Job() = default;
    virtual void Work() = 0;     // on a worker
    virtual void Discard() = 0;  // in place of that
    virtual void Finish() = 0;   // on the main thread
};

// Skipped where it is bound to something that has gone meanwhile.
template <class F>
using DoneOf = Delegate<void(WorkResult<std::invoke_result_t<F&>>)>;

template <class F>
struct JobOf final : Job {
    using T = std::invoke_result_t<F&>;
    F work;
    DoneOf<F> done;
    std::optional<WorkResult<T>> result;

    JobOf(F f, DoneOf<F> d) : work(std::move(f)), done(std::move(d)) {}
    void Work() override {
        try {
            if constexpr (std::is_void_v<T>) {
                work();
                result.emplace();
            } else {
                result.emplace(std::in_place, work());
            }
        } catch (...) {
            result.emplace(std::current_exception());
        }
    }
    void Discard() override { result.emplace(std::make_exception_ptr(WorkDiscarded())); }
    void Finish() override { done(std::move(*result)); }
};

}

class WorkQueue {
  public:
    // Runs job() on a worker and done(WorkResult) on the main thread in a later frame.
    template <class F>
    void Run(F job, Details::DoneOf<F> done) {
        Add(std::make_unique<Details::JobOf<F>>(std::move(job), std::move(done)));
    }

    // Jobs that wait for their turn end with WorkDiscarded. In the pool none has to wait for one.
    void StopAll();

  private:
    friend struct WorkerThreads;
    explicit WorkQueue(bool inOrder) : _inOrder(inOrder) {}
    void Add(std::unique_ptr<Details::Job> job);

    const bool _inOrder;
};

namespace Workers {

WorkQueue& Pool();     // jobs run as they come
WorkQueue& InOrder();  // one job at a time, in the order given

template <class F>
void Run(F job, Details::DoneOf<F> done) {
    Pool().Run(std::move(job), std::move(done));
}

void ResetForTests();

}

// auto value = co_await OnWorker([copy] { return Digest(copy); });
// Jobs that read and write the same file go to Workers::InOrder().
template <class F>
class OnWorker {
  public:
    using T = std::invoke_result_t<F&>;

    explicit OnWorker(F job, WorkQueue& queue = Workers::Pool())
        : _result(std::make_shared<std::optional<WorkResult<T>>>()) {
        queue.Run(std::move(job), [result = _result](WorkResult<T> r) { result->emplace(std::move(r)); });
    }
    bool Ready() const { return _result->has_value(); }
    T Result() {
        if constexpr (std::is_void_v<T>) {
            (*_result)->Value();
        } else {
            return std::move((*_result)->Value());
        }
    }

  private:
    std::shared_ptr<std::optional<WorkResult<T>>> _result;
};

}
