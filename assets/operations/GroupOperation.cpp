/*
 * Waits for a set of operations by counting down those still running, then leaves the outcome to
 * the derived class through OnAllCompleted. Execute subscribes to the members that still run, and
 * each that ends lowers the count. GroupOperation passes the members' handles on as its result, so
 * they are released in Destroy and not on completion.
 */
#include "assets/operations/GroupOperation.h"

#include <algorithm>
#include <utility>

#include "foundation/bytes/ToStringBuilder.h"

namespace Foundation {

void GroupMembers::Execute() {
    // One more, so that the first that has completed already does not end the group.
    _awaited = 1;
    for (const auto& member : _members) {
        if (member.IsCompleted()) continue;
        ++_awaited;
        member.Completed(Bind<&GroupMembers::OnMemberCompleted>(this));
    }
    // Takes back the extra one. With three members, one of them completed, the count is 1 + 2 = 3;
    // this makes it 2, and the two callbacks bring it to 0. A group without members ends here at
    // once.
    OnMemberCompleted({});
}

void GroupMembers::OnMemberCompleted(AsyncOperationHandle<>) {
    if (--_awaited == 0) OnAllCompleted();
}

float GroupMembers::Progress() const {
    if (_members.empty()) return 1;
    float sum = 0;
    for (const auto& member : _members) sum += member.IsValid() ? member.Progress() : 1;
    return sum / float(_members.size());
}

std::string GroupMembers::ToString() const {
    std::vector<std::string> names;
    for (const auto& member : _members) names.push_back(member.DebugName());
    return ToStringBuilder(*this, ToStringStyle::Compact)
        .Append("Id", Id())
        .Append("Status", NameOf(Status()))
        .Append("RefCount", ReferenceCount())
        .Append("Operations", names, false, names.size())
        .ToString();
}

void GroupMembers::GetDependencies(Handles& list) const {
    std::ranges::copy_if(_members, std::back_inserter(list), &OperationHandle::IsValid);
}

void GroupMembers::Destroy() {
    // The list is emptied before the first release, so that no member can be released twice.
    for (auto& member : std::exchange(_members, {})) {
        if (member.IsValid()) member.Release();
    }
}

std::exception_ptr GroupMembers::FirstError() const {
    for (const auto& member : _members) {
        if (!member.IsValid()) continue;
        if (member.Status() == AsyncOperationStatus::Failed && member.Exception()) return member.Exception();
    }
    return nullptr;
}

GroupOperation::GroupOperation(Handles members)
    : AsyncOperationBase<Handles, GroupMembers>(std::move(members)) {}

void GroupOperation::OnAllCompleted() {
    const auto failed = std::ranges::find_if(Members(), [](const auto& member) {
        return !member.IsValid() || member.Status() != AsyncOperationStatus::Succeeded;
    });
    const bool allWell = failed == Members().end();
    Complete(Members(), allWell, allWell || !failed->IsValid() ? nullptr : failed->Exception());
}

}
