#pragma once

#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "server/field/Hero.h"

namespace Server {

// Everybody who is in play, and the areas that they share.
class Realm {
  public:
    static constexpr int32_t Channels = 3;

    explicit Realm(Servers& servers) : _servers(servers) {}

    // For all that is no character: units, points, skirmishes, teleports. Never the same twice.
    int64_t NewId() { return ++_lastId; }

    // Not yet in any area, but in the channel that it has left.
    Hero& Add(Account& account, Character& character);
    void Remove(Hero& hero);

    // Null for a character that is not in play.
    Hero* Find(int64_t characterId) const;
    const std::vector<std::unique_ptr<Hero>>& Heroes() const { return _heroes; }

    // Null for an area that the world lacks.
    std::shared_ptr<Area> SharedArea(int64_t masterAreaId, int32_t channel);
    // A copy of it that nobody else comes to.
    std::shared_ptr<Area> AreaOfOnesOwn(int64_t masterAreaId, int32_t channel);
    // The copy that this character would come to: its quest's, or its channel's.
    std::shared_ptr<Area> AreaFor(Hero& hero, int64_t masterAreaId);

    int64_t Population(int64_t masterFieldId, int32_t channel) const;
    bool HasRoom(const Hero& hero, int64_t masterFieldId, int32_t channel) const;

  private:
    Servers& _servers;
    std::vector<std::unique_ptr<Hero>> _heroes;
    // By character. Who comes back after a lost link finds the others again.
    std::map<int64_t, int32_t> _channels;
    std::map<std::pair<int64_t, int32_t>, std::weak_ptr<Area>> _shared;
    // Between the characters' numbers and the chat rooms'.
    int64_t _lastId = 100'000'000;
};

}
