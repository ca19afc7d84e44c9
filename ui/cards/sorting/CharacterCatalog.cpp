#include "ui/cards/sorting/CharacterCatalog.h"

#include "platform/core/Text.h"
#include "ui/cards/RecordExtensions.h"

namespace Tovanel::UI::CharacterCatalog {

namespace {

// A group for one question of the profile. The Value of an element is an answer; that of the element for
// those who gave none is the question.
FilterElementFuncs<Character> ProfileIconXxxFilterItemFunc(const std::string& keyFilterGroups,
                                                           int32_t idFilterGroup, int32_t noSettingItem) {
    auto funcs = FilterItemFuncCreate::ByFilterGroup<Character>(
        keyFilterGroups, idFilterGroup, [](const Character& character, int32_t answer) {
            return ProfileAnswerExt::IsExistAnswerChoice(character->Simple.ProfileAnswers, answer);
        });
    const auto unanswered =
        FilterItemFuncCreate::GetFilterGroupItem(keyFilterGroups, idFilterGroup, noSettingItem);
    if (unanswered.id < 0) return funcs;
    funcs[noSettingItem] = [question = unanswered.Value](const Character& character) {
        return ProfileAnswerExt::NotSetAnswerChoice(character->Simple.ProfileAnswers, question);
    };
    return funcs;
}

}

const UI::SortItemFuncs<Character>& SortItemFuncs() {
    using C = const Character&;
    static const UI::SortItemFuncs<Character> funcs = {
        {10, [](C a, C b) { return Compare(a->Simple.CharacterId, b->Simple.CharacterId); }},
        {20, [](C a, C b) { return Compare(a->Simple.JobLevel, b->Simple.JobLevel); }},
        {30, [](C a, C b) { return CompareNames(a->Simple.CharacterName, b->Simple.CharacterName); }},
    };
    return funcs;
}

FilterItemFuncs<Character> NewFilterItemFuncs(const std::string& keyFilterGroups) {
    using enum Types::Race;
    FilterItemFuncs<Character> funcs;
    funcs[TagGroup] = {{TagFollow, &SimpleProfilePlus::TagFollow},
                       {TagRecommend, &SimpleProfilePlus::TagRecommend},
                       {TagArea, &SimpleProfilePlus::TagArea}};
    for (const Types::Race race : {Man, Woman, Big, Small})
        funcs[20][int32_t(race)] = [race](const Character& character) {
            return character->Simple.Avatar.Race == race;
        };
    funcs[30] = FilterItemFuncCreate::Job<Character>(
        [](const Character& character, int32_t job) { return character->Simple.MasterJobId == job; });
    for (const auto& [group, unanswered] : {std::pair{40, 11001}, {50, 21001}, {60, 31001}, {70, 41001}})
        funcs[group] = ProfileIconXxxFilterItemFunc(keyFilterGroups, group, unanswered);
    return funcs;
}

}
