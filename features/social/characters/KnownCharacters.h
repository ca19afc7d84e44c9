#pragma once

#include "features/social/GroupUtility.h"
#include "platform/core/Routine.h"
#include "world/mediators/social/CharacterProfileCacheMediator.h"
#include "world/mediators/social/FollowingCharacterMediator.h"
#include "world/mediators/social/RecommendedCharacterMediator.h"

namespace Tovanel::UI {

// The characters in the player's area, the player too.
std::vector<int64_t> AreaCharacterIds();

// Who is near, followed or recommended: each once, with a tag for each reason.
class KnownCharacters final : public Platform::Alive {
  public:
    // Asks for all but these, and ends with the last answer. A source that fails leaves its own as they were,
    // and the player is told.
    Platform::Routine<> Find(std::vector<int64_t> omit);

    const CharacterList& All() const { return _all; }
    // Whether all sources have answered.
    bool IsWhole() const { return _missing == 0; }

  private:
    Platform::Routine<> TakeFollowed();
    template <class Question>
    Platform::Routine<> Take(Question asked, bool SimpleProfilePlus::* tag);
    void List(const std::vector<Types::SimpleProfile>& profiles, bool SimpleProfilePlus::* tag);

    World::Receiver<World::CharacterProfileCacheMediator> _profiles;
    World::Receiver<World::FollowingCharacterMediator> _following;
    World::Receiver<World::RecommendedCharacterMediator> _recommending;
    std::vector<int64_t> _omit;
    CharacterList _all;
    int _missing = 0;
};

}
