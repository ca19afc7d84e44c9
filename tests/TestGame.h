#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>

#include "server/Servers.h"

namespace App {
class Entrance;
}

// The game, its servers and a clock in one process, stepped by hand: a test asks for a player as far in as it
// wants, and ten minutes pass in a moment.
class TestGame : public testing::Test {
  protected:
    TestGame();
    ~TestGame() override;

    // With the players' folder as it is.
    void RestartServers();
    // The game ends and begins again on the same device.
    void RestartGame();

    // Begins to enter, or goes on until the character is on the field.
    App::Entrance& BeginEntering();
    void Enter();

    void Step(double seconds = 1.0 / 60);
    void Pass(double seconds, double step = 0.1);
    // False, and a failed test, when it does not come true in this time.
    bool StepUntil(const std::function<bool()>& condition, double seconds = 10);

    std::unique_ptr<Server::Servers> servers;
    const std::string folder;

  private:
    void BeginGame();
};
