#pragma once

#include <vector>

#include "assets/operations/AsyncOperation.h"

namespace Foundation {

// Waits for all its members. It takes their handles over and releases them when it ends.
class GroupMembers : public AsyncOperation {
  public:
    using Handles = std::vector<AsyncOperationHandle<>>;

    explicit GroupMembers(Handles members) : _members(std::move(members)) {}
    float Progress() const override;
    std::string ToString() const override;
    void GetDependencies(Handles& list) const override;

  protected:
    void Execute() override;
    void Destroy() override;
    virtual void OnAllCompleted() = 0;

    const Handles& Members() const { return _members; }
    // The error of the first failed member that has one.
    std::exception_ptr FirstError() const;

  private:
    void OnMemberCompleted(AsyncOperationHandle<>);

    Handles _members;
    size_t _awaited = 0;
};

// Brings the members themselves, and succeeds when all did.
class GroupOperation final : public AsyncOperationBase<GroupMembers::Handles, GroupMembers> {
  public:
    explicit GroupOperation(Handles members);
    std::string DebugName() const override { return "Group ID=" + std::to_string(Id()); }

  private:
    void OnAllCompleted() override;
};

// Brings what the members brought, with gaps where one failed. It fails only with a member's error: one that
// failed without a reason leaves its gap.
template <class T>
class GroupOperationOf final : public AsyncOperationBase<std::vector<T>, GroupMembers> {
  public:
    explicit GroupOperationOf(GroupMembers::Handles members)
        : AsyncOperationBase<std::vector<T>, GroupMembers>(std::move(members)) {}
    std::string DebugName() const override {
        return "Group<" + ShortTypeName(typeid(T)) + "> " + std::to_string(this->Id());
    }

  private:
    void OnAllCompleted() override {
        std::vector<T> results;
        for (const auto& member : this->Members()) {
            results.push_back(member.IsValid() ? member.template Convert<T>().Result() : T());
        }
        const std::exception_ptr error = this->FirstError();
        this->Complete(std::move(results), !error, error);
    }
};

}
