#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "network/records/Chat.h"
#include "server/Servers.h"
#include "tests/whole/Monkey.h"

// The way to the servers, on which answers take their time and the connections stall, so that lists and news
// overtake each other; that to the chat server also breaks. While a list is on its way, the player gets just
// what it does not have yet.
class BadLine {
  public:
    BadLine(Server::Servers& servers, Monkey& monkey, int64_t characterId);

    void Begin();
    // What was on its way has come when this returns.
    void End();
    // Anything, beside no list.
    void BringNews();

  private:
    void Bring(const std::function<void()>& news);
    void BreakChat();
    void Give(Types::ItemCategory category, int64_t masterId, int amount);
    void Invite(Types::ChatCategory category);

    Server::Servers& _servers;
    Monkey& _monkey;
    const int64_t _player;
    std::vector<int64_t> _others;
    std::map<std::string, std::function<void()>> _newsOf;  // by list
    std::shared_ptr<char> _isBad;
};
