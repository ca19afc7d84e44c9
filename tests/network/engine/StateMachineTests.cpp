/*
 * Records enter, execute and exit of named states to show that a change is only noted when asked
 * for and carried out at the next update.
 */
#include <gmock/gmock.h>
#include <string>
#include <vector>

#include "network/engine/StateMachine.h"

using namespace ixengine::foundation;
using testing::ElementsAre;

namespace {

using Log = std::vector<std::string>;

struct Named final : IState<Log> {
    Named(int32_t i, std::string n) : id(i), name(std::move(n)) {}
    void Enter(Log& log) const override { log.push_back("enter " + name); }
    void Execute(Log& log) const override { log.push_back(name); }
    void Exit(Log& log) const override { log.push_back("exit " + name); }
    int32_t GetStateId() const override { return id; }

    int32_t id;
    std::string name;
};

}

TEST(NetworkStateMachine, ChangesAtAnUpdateToTheStateAskedForLast) {
    const Named a{1, "a"}, b{2, "b"}, c{3, "c"}, otherC{3, "c again"};
    Log log;
    StateMachine<Log> machine(log, a);
    machine.Update();
    machine.ChangeState(b);
    // Replaces the request for b, which is therefore never entered.
    machine.ChangeState(c);
    EXPECT_TRUE(machine.IsMatchState(1));
    machine.Update();
    EXPECT_TRUE(machine.IsMatchState(3));
    // States are compared by id. This one has the id of the current state, so nothing is left or
    // entered, and c goes on running.
    machine.ChangeState(otherC);
    machine.Update();
    machine.Update();
    EXPECT_THAT(log, ElementsAre("enter a", "a", "exit a", "enter c", "c", "c"));
}
