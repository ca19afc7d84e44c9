/*
 * Keeps a list of recommended characters as server notifications arrive, and answers two requests
 * from it. A full notification replaces the list, an assort notification edits it by character id.
 * Both requests draw at random from copies, so the list itself changes by notifications alone and
 * two requests may get different characters.
 */
#include <algorithm>

#include "platform/frame/Random.h"
#include "world/ecs/core/Engine.h"
#include "world/mediators/social/CharacterProfileCacheMediator.h"
#include "world/mediators/social/FriendshipMediator.h"
#include "world/mediators/social/RecommendedCharacterMediator.h"

namespace World {

namespace {

using Types::RecommendedCharacter;
using Category = Types::RecommendedCharacterCategory;
using Characters = std::vector<RecommendedCharacter>;

// How many of each kind one selection has at most.
constexpr std::pair<Category, int> s_shares[] = {
    {Category::Other, 15}, {Category::Strong, 5}, {Category::HiScore, 5}};

// Keeps whom the servers recommend, and draws a few of them for each screen that asks.
class RecommendedCharacterEngine : public Engine {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _server.NotifyRecommendedCharacter += [this](const Characters& all) { _cache = all; };
        _server.NotifyRecommendedCharacterAssort +=
            Bind<&RecommendedCharacterEngine::OnReceiveRecommendedCharacterAssortNotify>(this);
        _screens.RequestRecommendedCharacters = [this](RecommendedCharactersResponse success,
                                                       FailedResponse) { success(RandomPickup()); };
        _screens.RequestRecommendedSimpleProfiles =
            Bind<&RecommendedCharacterEngine::OnReceiveRecommendedSimpleProfilesRequest>(this);
    }

  private:
    // Removal comes first, then the addition, so a result that removes and adds the same id leaves
    // the new record in place. Moves overwrite a whole record where it stands, and a move for an
    // id that is not in the list is ignored.
    void OnReceiveRecommendedCharacterAssortNotify(
        const std::vector<Types::RecommendedCharacterAssortResult>& results) {
        for (const auto& result : results) {
            std::erase_if(_cache, [&](const auto& it) { return it.CharacterId == result.RemoveCharacterId; });
            if (result.AddCharacter) _cache.push_back(*result.AddCharacter);
            for (const RecommendedCharacter& moved : result.MoveCharacters) {
                if (auto* const place =
                        FirstWith(_cache, &RecommendedCharacter::CharacterId, moved.CharacterId))
                    *place = moved;
            }
        }
    }

    void OnReceiveRecommendedSimpleProfilesRequest(SimpleProfileResponse success, FailedResponse failed) {
        std::vector<int64_t> ids;
        for (const RecommendedCharacter& character : RandomPickup()) ids.push_back(character.CharacterId);
        _profiles.RequestSimpleProfile(ids, success, failed);
    }

    // Draws without repeats, category by category in the order of s_shares, so at most 15 + 5 + 5
    // = 25 come back. With 3 Strong ones in the cache all 3 are drawn and the loop stops early; an
    // empty cache gives an empty result.
    Characters RandomPickup() const {
        Characters drawn;
        for (const auto& [category, share] : s_shares) {
            Characters candidates = _cache;
            std::erase_if(candidates, [&](const auto& it) { return it.Category != category; });
            for (int i = 0; i < share && !candidates.empty(); ++i) {
                // The upper bound has to be exclusive here, since begin() + size() is no element.
                const auto lot = candidates.begin() + Random::Range(0, int32_t(candidates.size()));
                drawn.push_back(*lot);
                candidates.erase(lot);
            }
        }
        return drawn;
    }

    RecommendedCharacterMediator& _screens = Get<RecommendedCharacterMediator>();
    FriendshipMediator& _server = Get<FriendshipMediator>();
    CharacterProfileCacheMediator& _profiles = Get<CharacterProfileCacheMediator>();

    Characters _cache;
};
ENGINE(RecommendedCharacterEngine);

}

}
