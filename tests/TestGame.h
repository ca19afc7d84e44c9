#pragma once

#include <functional>
#include <gtest/gtest.h>
#include <memory>
#include <string>

#include "server/Servers.h"

// The game, its servers and a clock in one process, stepped by hand: a test asks for a player as far in as it
// wants, and ten minutes pass in a moment. From there on it plays with tools/fingers/Fingers.h.
class TestGame : public testing::Test {
  protected:
    TestGame();
    ~TestGame() override;

    // Each goes on from wherever the game is, through the real scenes, and throws where it does not get
    // there.
    void StartGame();
    // Until the title waits for its tap.
    void EnterTitle();
    // With the terms agreed to and everything downloaded.
    void TapTheTitle();
    // Until the character stands in the field and the screen is clear. The terms count as accepted, and all
    // content as downloaded.
    void Enter();
    // Until it does so again, or for the first time, without any help.
    void WaitForField(double seconds = 30);

    // With the players' folder as it is, and at the same address.
    void RestartServers();
    // The game ends. It begins again on the same device, or on another that knows nothing of it.
    void RestartGame();
    void ChangeDevice();
    // What tests have downloaded is otherwise kept for the next. Before the game starts.
    void ForgetDownloads();

    static std::string SceneName();
    void Step(double seconds = 1.0 / 60);
    void Pass(double seconds, double step = 0.1);
    // False, and a failed test, when it does not come true in this time.
    bool StepUntil(const std::function<bool()>& condition, double seconds = 10);
    // In long steps, for fades and loading. It throws where it does not come true.
    void HurryUntil(const std::function<bool()>& condition, const char* what, double seconds = 30);

    std::unique_ptr<Server::Servers> servers;
    const std::string folder;

  private:
    int _device = 1, _port = 0;
    std::string _cache;
    bool _hasStarted = false;
};
