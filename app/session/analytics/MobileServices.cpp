/*
 * Keeps topics, token, events and crash lines in memory and answers each request with an outcome
 * settled during the call. Changes to topics and token take effect at once; only the answer is
 * delayed, through the main thread's queue. Crash lines are guarded by a lock, events are not.
 */
#include "app/session/analytics/MobileServices.h"

#include "platform/frame/Workers.h"

namespace App {

using namespace Platform;

namespace {

template <class T>
Later<T> Soon(T value) {
    // The posted copy and the returned one stand for the same answer. Posting it leaves the caller
    // time to attach its handler.
    const Later<T> later;
    PostToMain([later, value] { later.Finish(value); });
    return later;
}

template <class T>
void KeepLatest(std::deque<T>& kept, T item) {
    // The oldest goes before the new one is added, so the 201st item pushes out the first and the
    // size stays within 200.
    if (kept.size() == MobileServices::MostKept) kept.pop_front();
    kept.push_back(std::move(item));
}

}

Later<DependencyStatus> MobileServices::CheckDependencies() const { return Soon(Status); }
MobileServices::Call MobileServices::RequestPermission() const { return Soon(ServiceOutcome{}); }
MobileServices::Call MobileServices::GetToken() const { return Soon(ServiceOutcome{.Value = Token}); }

MobileServices::Call MobileServices::Subscribe(const std::string& topic) {
    Topics.insert(topic);
    return Soon(ServiceOutcome{});
}

MobileServices::Call MobileServices::Unsubscribe(const std::string& topic) {
    Topics.erase(topic);
    return Soon(ServiceOutcome{});
}

MobileServices::Call MobileServices::DeleteToken() {
    Token.clear();
    return Soon(ServiceOutcome{});
}

void MobileServices::AddCrashLog(std::string line) {
    const std::scoped_lock lock(_crashLogLock);
    KeepLatest(_crashLog, std::move(line));
}

std::deque<std::string> MobileServices::CrashLog() const {
    // The copy is made under the lock, so a reader can walk it while other threads add lines.
    const std::scoped_lock lock(_crashLogLock);
    return _crashLog;
}

void MobileServices::LogEvent(AnalyticsEvent event) { KeepLatest(Events, std::move(event)); }

}
