/*
 * Turns a job for the workers into an operation. Start enters it in the table of operations and
 * gives a typed handle; Execute hands the job over, and its result or exception later completes
 * the operation found by id.
 */
#pragma once

#include <functional>
#include <utility>

#include "assets/operations/AsyncOperation.h"
#include "platform/frame/Workers.h"

namespace Foundation {

// Brings what a job gives that runs beside the frame, or fails with what it throws.
template <class T>
class BackgroundOperation final : public AsyncOperationBase<T> {
  public:
    explicit BackgroundOperation(std::string name, std::function<T()> run)
        : _name(std::move(name)), _run(std::move(run)) {}
    std::string DebugName() const override { return _name + '<' + std::to_string(this->Id()) + '>'; }

    static AsyncOperationHandle<T> Start(std::string name, std::function<T()> run) {
        return AsyncOperation::StartAsync(
                   std::make_unique<BackgroundOperation>(std::move(name), std::move(run)))
            .template Convert<T>();
    }

  private:
    void Execute() override {
        Workers::Run(std::move(_run), [id = this->Id()](WorkResult<T> result) {
            // Looked up by id rather than captured, because the operation may be gone when the job
            // ends; the result is then dropped.
            auto* const self = static_cast<BackgroundOperation*>(AsyncOperation::Find(id));
            if (!self) return;
            if (result) {
                self->Complete(std::move(result.Value()), true);
            } else {
                self->Fail(result.Error());
            }
        });
    }

    const std::string _name;
    std::function<T()> _run;
};

}
