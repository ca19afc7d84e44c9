#include "features/social/characters/KnownCharacters.h"

#include "world/ecs/entities/UnitNodes.h"
#include "world/mediators/Asking.h"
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

Routine<> KnownCharacters::Find(std::vector<int64_t> omit) {
    _omit = std::move(omit);
    _missing = 3;
    Register(_profiles, _following, _recommending);
    co_await Platform::All(
        Take(Ask(_profiles->RequestSimpleProfile, AreaCharacterIds()), &SimpleProfilePlus::TagArea),
        Take(Followed(), &SimpleProfilePlus::TagFollow),
        Take(Ask(_recommending->RequestRecommendedSimpleProfiles), &SimpleProfilePlus::TagRecommend));
    if (!IsWhole()) Events::NotifyNotLoaded();
}

// The list names them as they were when it was last shown.
Routine<std::optional<std::vector<Types::SimpleProfile>>> KnownCharacters::Followed() {
    const auto followed = co_await Ask(_following->RequestFollowingList);
    if (!followed) co_return std::nullopt;
    const CharacterList known = ListOf(std::get<0>(*followed));
    auto profiles = co_await Ask(_profiles->RequestSimpleProfile, GroupUtility::IdsOf(known));
    if (!profiles) co_return std::nullopt;
    co_return std::move(*profiles);
}

template <class Question>
Routine<> KnownCharacters::Take(Question asked, bool SimpleProfilePlus::* tag) {
    auto answer = co_await std::move(asked);
    if (!answer) co_return;
    --_missing;
    for (const CharacterCatalog::Character& character : _all) (*character).*tag = false;
    for (const Types::SimpleProfile& profile : *answer) {
        if (std::ranges::count(_omit, profile.CharacterId)) continue;
        CharacterList known = GroupUtility::Intersect(_all, {profile.CharacterId});
        if (known.empty()) _all.push_back(known.emplace_back(std::make_shared<SimpleProfilePlus>()));
        known[0]->Simple = profile;
        (*known[0]).*tag = true;
    }
    std::erase_if(_all, [](const CharacterCatalog::Character& it) {
        return !it->TagArea && !it->TagFollow && !it->TagRecommend;
    });
}

}
