#pragma once

#include <deque>
#include <map>
#include <random>
#include <string>

#include "tools/fingers/Fingers.h"

// Taps, drags, types and goes back at random, and likes best what it has touched least. The same seed does
// the same again.
class Monkey {
  public:
    explicit Monkey(uint32_t seed) : _random(seed) {}

    void DoSomething();
    // As somebody who wants out: the back key, and in between whatever has not been tried.
    void LookForTheWayOut();
    // As a new player: the buttons that lead on, what the lessons' hands show, and in between anything.
    void FollowTheLesson();

    bool OneIn(int times) { return Below(times) == 0; }
    int Below(int end) { return int(_random() % uint32_t(end)); }
    template <class List>
    const auto& AnyOf(const List& list) {
        return *(std::begin(list) + Below(int(std::size(list))));
    }

    void Note(const std::string& deed);
    std::string LastDeeds() const;
    // How often, by their paths.
    const std::map<std::string, int>& Touched() const { return _touched; }

  private:
    const Fingers::Touchable& Choose(const std::vector<Fingers::Touchable>& all);
    glm::vec2 Anywhere();
    bool FollowTheHand();
    void Touch(const Fingers::Touchable& thing, const std::vector<Fingers::Touchable>& all);
    void Write();
    void GoBack();

    std::mt19937 _random;
    std::map<std::string, int> _touched;
    std::deque<std::string> _deeds;
};
