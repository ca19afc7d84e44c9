#include "features/social/characters/KnownCharacters.h"

#include "world/ecs/entities/UnitNodes.h"
#include "world/mediators/Asking.h"
#include "world/mediators/social/CharacterProfileCacheMediator.h"
#include "world/mediators/social/FollowingCharacterMediator.h"
#include "world/mediators/social/RecommendedCharacterMediator.h"
#include "world/mediators/units/AreaCharactersMediator.h"

namespace Tovanel::UI {

using namespace World;

std::vector<int64_t> AreaCharacterIds() {
    Receiver<AreaCharactersMediator> area;
    area.Register();
    std::vector<int64_t> ids;
    if (const auto nodes = area->RequestCurrentAreaAllCharacterInformation())
        for (const CharacterInformationNode* node : *nodes) ids.push_back(node->ID);
    return ids;
}

Routine<CharacterList> GatherCharacters(std::vector<int64_t> omit) {
    Receiver<CharacterProfileCacheMediator> profiles;
    Receiver<FollowingCharacterMediator> following;
    Receiver<RecommendedCharacterMediator> recommending;
    Register(profiles, following, recommending);
    auto near = Ask(profiles->RequestSimpleProfile, AreaCharacterIds()).Within(World::AnswerSeconds);
    auto followed = Ask(following->RequestFollowingList).Within(World::AnswerSeconds);
    auto recommended = Ask(recommending->RequestRecommendedSimpleProfiles).Within(World::AnswerSeconds);

    CharacterList all;
    const auto add = [&](auto answer, bool SimpleProfilePlus::* tag) {
        if (!answer) return;
        for (const Types::SimpleProfile& profile : answer.Value()) {
            if (std::ranges::count(omit, profile.CharacterId)) continue;
            CharacterList known = GroupUtility::Intersect(all, {profile.CharacterId});
            if (known.empty()) {
                known = ListOf({profile});
                all.push_back(known[0]);
            }
            (*known[0]).*tag = true;
        }
    };
    add(co_await std::move(near), &SimpleProfilePlus::TagArea);
    add(co_await std::move(followed), &SimpleProfilePlus::TagFollow);
    add(co_await std::move(recommended), &SimpleProfilePlus::TagRecommend);
    co_return all;
}

}
