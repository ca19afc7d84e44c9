/*
 * Runs jobs on worker threads, or on the main thread when the loop is stepped by hand, and brings
 * their results back at a fixed stage of the frame. A job moves from a waiting queue through Take
 * and RunOne to the finished queue, from which HandOver calls its Finish. One lock guards the
 * queues and flags; it is let go while a job works or finishes and while a posted action runs, so
 * these may add jobs or post. Ordered jobs share the threads with the others, and a flag keeps two
 * of them from overlapping.
 */
#include "platform/frame/Workers.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

#include "platform/core/Guarded.h"
#include "platform/frame/Loop.h"

namespace Platform {

using Details::Job;

struct WorkerThreads {
    std::mutex lock;
    std::condition_variable work;
    std::deque<std::unique_ptr<Job>> waiting, waitingInOrder, finished;
    std::deque<std::function<void()>> posted;
    std::vector<std::thread> threads;
    bool runsInOrder = false;
    bool ending = false;

    WorkQueue pool{false}, inOrder{true};

    static WorkerThreads& Get() {
        // Never destroyed: threads may still post while the program ends.
        static WorkerThreads& all = *new WorkerThreads;
        return all;
    }

    // Also for jobs that were given before the loop began to run. Call with the lock held.
    void UseThreads() {
        if (Loop::ByHand() || !threads.empty() || (waiting.empty() && waitingInOrder.empty())) return;
        // Gives 2 to 7 threads: an unknown processor count is reported as 0 and makes 2, and 16
        // processors make 7.
        const unsigned count = std::clamp(std::thread::hardware_concurrency(), 3u, 8u) - 1;
        for (unsigned i = 0; i < count; ++i) threads.emplace_back([this] { Live(); });
    }

    // Takes the next job that may run; call with the lock held.
    std::unique_ptr<Job> Take(bool& ordered) {
        // An ordered job goes first unless another one is running; then only the pool's queue is
        // looked at. The caller must pass the flag on to RunOne, which frees the turn again.
        ordered = !runsInOrder && !waitingInOrder.empty();
        auto& from = ordered ? waitingInOrder : waiting;
        if (from.empty()) return nullptr;
        std::unique_ptr<Job> job = std::move(from.front());
        from.pop_front();
        runsInOrder |= ordered;
        return job;
    }

    // Expects the lock held and returns with it held. Work has to keep exceptions to itself, as
    // JobOf does, or the job would never reach the finished queue.
    void RunOne(std::unique_lock<std::mutex>& hold, std::unique_ptr<Job> job, bool ordered) {
        hold.unlock();
        job->Work();
        hold.lock();
        finished.push_back(std::move(job));
        if (ordered) {
            // A worker may have gone to sleep because the next ordered job was blocked by this
            // one, so it has to be woken.
            runsInOrder = false;
            work.notify_one();
        }
    }

    void Live() {
        std::unique_lock hold(lock);
        while (!ending) {
            bool ordered;
            if (auto job = Take(ordered)) {
                RunOne(hold, std::move(job), ordered);
            } else {
                // Looking for a job and falling asleep happen under the same lock, so no job slips
                // in between unnoticed. Waking without cause does no harm, as the loop looks
                // again.
                work.wait(hold);
            }
        }
    }

    // Goes on until nothing waits, including jobs added by those it runs. The results are handed
    // over in the same frame, since the Finished stage comes later.
    void Pass() {
        std::unique_lock hold(lock);
        bool ordered;
        while (auto job = Take(ordered)) RunOne(hold, std::move(job), ordered);
    }

    void HandOver() {
        std::deque<std::unique_ptr<Job>> done;
        {
            const std::lock_guard hold(lock);
            UseThreads();
            // The whole batch is taken out, so Finish runs without the lock and what is finished
            // meanwhile waits for the next frame.
            done.swap(finished);
        }
        for (const auto& job : done) Guarded("Taking a worker's result", [&] { job->Finish(); });
    }

    // Gives out one action at a time, so one that is posted by a running action still has its turn
    // in the same stage.
    std::optional<std::function<void()>> TakePosted() {
        const std::lock_guard hold(lock);
        if (posted.empty()) return std::nullopt;
        std::optional action(std::move(posted.front()));
        posted.pop_front();
        return action;
    }

    void RunPosted() {
        while (const auto action = TakePosted()) {
            Guarded("An action posted to the main thread", *action);
        }
    }

    void Join() {
        // What the jobs hold ends without the lock: its end may post something.
        std::deque<std::unique_ptr<Job>> unbegun, unbegunInOrder;
        {
            const std::lock_guard hold(lock);
            // Set under the lock: a worker is then either asleep and woken below, or reads the
            // flag before it sleeps. Jobs under way are waited for; those not begun get neither
            // Discard nor Finish.
            ending = true;
            unbegun.swap(waiting);
            unbegunInOrder.swap(waitingInOrder);
        }
        work.notify_all();
        for (std::thread& thread : threads) thread.join();
        threads.clear();
        // Lets UseThreads start new workers later, which would otherwise end at once.
        ending = false;
    }
};

namespace {

const Loop::Turn s_pass(Stage::ByHand, [] { WorkerThreads::Get().Pass(); });
const Loop::Turn s_handOver(Stage::Finished, [] { WorkerThreads::Get().HandOver(); });
const Loop::Turn s_posted(Stage::Posted, [] { WorkerThreads::Get().RunPosted(); });
const Loop::Turn s_join(Stage::Join, [] { WorkerThreads::Get().Join(); });

}

void WorkQueue::Add(std::unique_ptr<Job> job) {
    WorkerThreads& all = WorkerThreads::Get();
    const std::lock_guard hold(all.lock);
    (_inOrder ? all.waitingInOrder : all.waiting).push_back(std::move(job));
    all.UseThreads();
    all.work.notify_one();
}

void WorkQueue::StopAll() {
    if (!_inOrder) return;
    WorkerThreads& all = WorkerThreads::Get();
    const std::lock_guard hold(all.lock);
    for (std::unique_ptr<Job>& job : std::exchange(all.waitingInOrder, {})) {
        // Only stores the result; the callback comes with the next HandOver. A job already at work
        // is left alone, and its result may arrive after those of the discarded ones.
        job->Discard();
        all.finished.push_back(std::move(job));
    }
}

WorkQueue& Workers::Pool() { return WorkerThreads::Get().pool; }
WorkQueue& Workers::InOrder() { return WorkerThreads::Get().inOrder; }

void PostToMain(std::function<void()> action) {
    WorkerThreads& all = WorkerThreads::Get();
    const std::lock_guard hold(all.lock);
    all.posted.push_back(std::move(action));
}

void Workers::ResetForTests() {
    WorkerThreads& all = WorkerThreads::Get();
    all.Join();
    // Declared before the lock is taken, so they are destroyed after it is released: what they
    // hold may post something as it ends. Join comes first because it takes the same lock itself.
    std::deque<std::unique_ptr<Job>> finished;
    std::deque<std::function<void()>> posted;
    const std::lock_guard hold(all.lock);
    finished.swap(all.finished);
    posted.swap(all.posted);
}

}
