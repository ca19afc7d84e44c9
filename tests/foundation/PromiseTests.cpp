/*
 * Checks how promises settle and how the outcome passes along a chain made with Then. A promise
 * settles once; handlers attached before that wait, and those attached later are called at once,
 * so the tests need no loop or frame. Account writes down the last call it got, either a name or
 * the description of a failure.
 */
#include <gtest/gtest.h>
#include <string>

#include "foundation/tasks/Promise.h"

using namespace Platform;
using Foundation::Promise;

namespace {

struct Account : Alive {
    void OnName(std::string name) { called = "name " + name; }
    void OnFailure(std::exception_ptr reason) { called = Describe(reason); }
    std::string called;
};

}

TEST(Promise, CallsExactlyOneHandlerOnceWhenItSettles) {
    Account account;
    Promise<std::string> promise;
    const Promise<> then =
        promise.Then(Bind<&Account::OnName>(&account), Bind<&Account::OnFailure>(&account));
    EXPECT_TRUE(then.IsPending());
    promise.Resolve("Aoi");
    // The promise is settled already, so this is ignored and the account keeps "name Aoi".
    promise.Reject(std::make_exception_ptr(InvalidOperation("late")));
    EXPECT_EQ(account.called, "name Aoi");
    EXPECT_TRUE(then.IsFulfilled());
    promise.Then([&](std::string name) { account.called = "again " + name; });
    EXPECT_EQ(account.called, "again Aoi");
}

TEST(Promise, IsRejectedByWhatItsExecutorThrowsAndARejectionEndsThere) {
    // The executor runs inside the constructor, and what it throws becomes the rejection instead
    // of leaving the constructor.
    const Promise<> promise([](auto, auto) { throw InvalidOperation("no net"); });
    ASSERT_TRUE(promise.IsRejected());
    Account account;
    EXPECT_TRUE(promise.Then(nullptr, Bind<&Account::OnFailure>(&account)).IsFulfilled());
    EXPECT_EQ(account.called, "InvalidOperation: no net");
    // Even with no handler for the failure the next promise is fulfilled: a rejection is not
    // handed down the chain.
    EXPECT_TRUE(promise.Then(nullptr).IsFulfilled());
}

TEST(Promise, AHandlerThatThrowsRejectsOnlyThePromiseMadeForIt) {
    const Promise<> promise([](auto resolve, auto) { resolve(); });
    EXPECT_TRUE(promise.Then([] { throw InvalidOperation("broken"); }).IsRejected());
    EXPECT_TRUE(promise.IsFulfilled());
}

TEST(Promise, SettlesTheNextOneAlsoWhenTheHandlersObjectHasGone) {
    Promise<std::string> promise;
    auto account = std::make_unique<Account>();
    const Promise<> then = promise.Then(Bind<&Account::OnName>(account.get()));
    // The handler can no longer be called, yet whoever waits on the next promise must not be left
    // pending.
    account.reset();
    promise.Resolve("Aoi");
    EXPECT_TRUE(then.IsFulfilled());
}

TEST(Promise, AHandlerMayGiveTheNextOneItsValue) {
    const Promise<> kept, broken;
    std::string values;
    const auto note = [&](int value) { values += std::to_string(value); };
    kept.Then<int>([] { return 7; }).Then(note);
    kept.Then<int>(nullptr).Then(note);
    broken.Then<int>([] { return 8; }).Then(note);
    kept.Resolve();
    broken.Reject(std::make_exception_ptr(InvalidOperation("no net")));
    // 7 comes from the handler. A missing handler gives 0, the default of int, and so does the one
    // skipped because its promise was rejected; hence "700".
    EXPECT_EQ(values, "700");
}

TEST(Promise, ResolvedWithAnotherItEndsAsThatDoesButNeverWithItself) {
    Account account;
    // Works for settled promises only, since it returns what the handler has written by the time
    // Then is back.
    const auto hear = [&](const Promise<std::string>& promise) {
        promise.Then(Bind<&Account::OnName>(&account), Bind<&Account::OnFailure>(&account));
        return account.called;
    };
    Promise<std::string> outer, inner, other, vain;
    outer.Resolve(inner);
    // Resolving with a pending promise ties outer to it: outer stays open until inner settles and
    // then takes its value.
    EXPECT_TRUE(outer.IsPending());
    inner.Resolve("Aoi");
    EXPECT_EQ(hear(outer), "name Aoi");
    other.Resolve(Promise<>([](auto, auto) { throw InvalidOperation("no net"); }));
    EXPECT_EQ(hear(other), "InvalidOperation: no net");
    // Waiting for itself would never end, so the promise is rejected instead.
    vain.Resolve(vain);
    EXPECT_TRUE(hear(vain).starts_with("SelfResolutionException"));
}
