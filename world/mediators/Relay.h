#pragma once

#include <cstdint>
#include <optional>

#include "network/records/Obtained.h"
#include "platform/core/Log.h"
#include "world/mediators/Answers.h"

// What providers share in passing messages on.
namespace World {

// Raises the event with the notification's fields as they are; ids are cut to the event's size.
template <class Notification, class... Args>
Subscription Relay(Notification& notification, const Event<Args...>& event) {
    return notification.Add([&event](Args... fields) { event.Raise(fields...); });
}

// Hears every grant of items.
Subscription OnObtained(Delegate<void(const Types::ObtainedResult&)> handler);
// The same, set by set.
Subscription OnObtainedSet(Delegate<void(const Types::ObtainedItemSet&)> handler);

// Raises the event once for each set that has something of this kind.
template <class List>
Subscription RelayObtained(List Types::ObtainedItemSet::* kind, const Event<const List&>& event) {
    return OnObtainedSet([kind, &event](const Types::ObtainedItemSet& set) {
        if (!(set.*kind).empty()) event.Raise(set.*kind);
    });
}

// Null where the grant has no set for that reason.
const Types::ObtainedItemSet* FirstSetFor(const Types::ObtainedResult& grant, Types::ObtainedReason reason);
const Types::ObtainedItemSet* LastSetFor(const Types::ObtainedResult& grant, Types::ObtainedReason reason);

// Raises the event for the skills of the player alone.
Subscription RelayPlayerSkillRecast(const Event<int64_t /*skillId*/, int64_t /*recastEndTime*/>& event);

// A success without the record that it is about is a failure without a code.
template <class Record, class Code>
bool Carries(const Record& record, const Delegate<void(Code)>& failed) {
    if (record) return true;
    Log::Error("The server reports a success, but its record is missing");
    failed(Code(-1));
    return false;
}

// For what screens ask of the servers directly: nothing is logged, and no code is the smallest number.
template <class Response>
bool SucceededUnlogged(const Response& response, const FailedResponse& failed) {
    if (response.Succeeded() && response.Data) return true;
    const auto code = response.Succeeded() ? std::nullopt : response.ErrorCode();
    failed(code ? int64_t(*code) : INT64_MIN);
    return false;
}

}
