/*
 * Merges the answers of three sources into one list in which a character stands once, with a tag
 * for each source that named him. Find starts the three together; each passes its answer through
 * Take, which lowers the count of missing answers and hands the profiles to List. An entry stays
 * for as long as one tag holds it, so a source can be renewed without losing what the others
 * found.
 */
#include "features/social/characters/KnownCharacters.h"

#include "world/ecs/entities/UnitNodes.h"
#include "world/mediators/Asking.h"
#include "world/mediators/units/AreaCharactersMediator.h"

namespace Tovanel::UI {

using namespace World;

// Empty when the area has no answer to give.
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
    // One for each Take that succeeds. The early list in TakeFollowed does not count, so a
    // following list whose profiles fail still leaves 1 here.
    _missing = 3;
    Register(_profiles, _following, _recommending);
    co_await Platform::All(
        TakeFollowed(),
        Take(Ask(_profiles->RequestSimpleProfile, AreaCharacterIds()), &SimpleProfilePlus::TagArea),
        Take(Ask(_recommending->RequestRecommendedSimpleProfiles), &SimpleProfilePlus::TagRecommend));
    if (!IsWhole()) Events::NotifyNotLoaded();
}

// The list names them as they were when it was last shown, which is all there is while the rest is late.
Routine<> KnownCharacters::TakeFollowed() {
    const auto followed = co_await Ask(_following->RequestFollowingList);
    if (!followed) co_return;
    const std::vector<Types::SimpleProfile>& known = std::get<0>(*followed);
    List(known, &SimpleProfilePlus::TagFollow);
    // The fresh profiles go through List with the same tag and so replace the stored ones just
    // shown.
    co_await Take(Ask(_profiles->RequestSimpleProfile, GroupUtility::IdsOf(ListOf(known))),
                  &SimpleProfilePlus::TagFollow);
}

template <class Question>
Routine<> KnownCharacters::Take(Question asked, bool SimpleProfilePlus::* tag) {
    auto answer = co_await std::move(asked);
    // Leaving before List keeps this source's old tags, and leaving before the count drops makes
    // IsWhole false.
    if (!answer) co_return;
    --_missing;
    List(*answer, tag);
}

void KnownCharacters::List(const std::vector<Types::SimpleProfile>& profiles, bool SimpleProfilePlus::* tag) {
    // Cleared first, so whoever is not in the new answer loses this tag. One with TagArea and
    // TagFollow who is no longer followed stays for TagArea; one with TagFollow alone is erased
    // below.
    for (const CharacterCatalog::Character& character : _all) (*character).*tag = false;
    for (const Types::SimpleProfile& profile : profiles) {
        if (std::ranges::count(_omit, profile.CharacterId)) continue;
        CharacterList known = GroupUtility::Intersect(_all, {profile.CharacterId});
        // The new entry goes into both lists as one shared object, so what is written through
        // `known[0]` also shows in `_all`. An id that comes twice finds the entry made the first
        // time.
        if (known.empty()) _all.push_back(known.emplace_back(std::make_shared<SimpleProfilePlus>()));
        known[0]->Simple = profile;
        (*known[0]).*tag = true;
    }
    std::erase_if(_all, [](const CharacterCatalog::Character& it) {
        return !it->TagArea && !it->TagFollow && !it->TagRecommend;
    });
}

}
