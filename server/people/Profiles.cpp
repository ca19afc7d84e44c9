/*
 * Shows players to one another and keeps their follows, blocks, profile texts and notice settings.
 * What is kept lies in the character and is altered through hero.Change; rankings and
 * recommendations are worked out anew from all characters at each call. Ranking is the base of the
 * leaderboard, the place in a profile and the recommendations, and these in turn feed the channel
 * list. Follows and blocks decide who may be recommended, so a change to them is followed by a
 * notice that corrects the list sent at login.
 */
#include "server/people/Profiles.h"

#include <algorithm>

#include "network/http/AccountEndpoints.h"
#include "network/http/ProfilesEndpoints.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/SessionFamilies.h"
#include "network/tcp/SocialFamilies.h"
#include "server/Subjects.h"
#include "server/belongings/Looks.h"
#include "server/belongings/Status.h"
#include "server/field/Realm.h"
#include "server/people/Words.h"
#include "server/quests/Board.h"

// How players find, follow and block each other.
namespace Server {

using namespace Network;

namespace {

// MostFollows is also told to the game, along with the list of follows.
constexpr size_t MostFollows = 100, MostBlocks = 100, LeaderboardSize = 100;
constexpr int LongestSelfComment = 50;

SimpleProfile ProfileOf(const Character& character) {
    return {character.Id,      character.Name,      character.JobId,  character.CurrentJob().Level,
            character.Comment, AvatarOf(character), character.Answers};
}

// The strongest first; equals share a rank. Who is in the tutorial has no name or face of his own yet.
std::vector<CharacterRankingRecord> Ranking(const Servers& servers) {
    std::vector<CharacterRankingRecord> ranking;
    for (const Character* character : servers.Accounts.Characters()) {
        // The rank stays 0 until the list is sorted.
        if (!character->IsInTutorial())
            ranking.push_back({character->Id, 0, StatusOf(*character).OverallPower});
    }
    // The sort is stable, so characters of equal power keep the order in which the accounts list
    // them.
    std::ranges::stable_sort(ranking, std::greater(), &CharacterRankingRecord::Score);
    // After equals the count goes on by position: powers of 900, 700, 700 and 500 get the ranks 1,
    // 2, 2 and 4.
    for (size_t i = 0; i < ranking.size(); ++i)
        ranking[i].Rank =
            i > 0 && ranking[i].Score == ranking[i - 1].Score ? ranking[i - 1].Rank : int64_t(i + 1);
    return ranking;
}

// The id is the one to be shown, the character the one who would see it. Only the lists of the
// latter are looked at, and nobody is recommended to himself.
bool MayBeRecommended(int64_t id, const Character& character) {
    return id != character.Id && !Contains(character.Follows, id) && !Contains(character.Blocks, id);
}

// Walks down the ranking and takes the first 25 who may be recommended, fewer where there are not
// so many. The categories are dealt out by turn and say nothing about the character.
std::vector<RecommendedCharacter> RecommendedTo(const Servers& servers, const Character& character) {
    using enum RecommendedCharacterCategory;
    // As many of each as the game shows: of five, one strong, one of a high score and three others.
    constexpr RecommendedCharacterCategory turns[] = {Strong, HiScore, Other, Other, Other};
    std::vector<RecommendedCharacter> recommended;
    for (const CharacterRankingRecord& other : Ranking(servers)) {
        const int64_t id = other.CharacterId;
        if (!MayBeRecommended(id, character)) continue;
        // The turn goes by how many were taken so far, so those skipped use none up: the first,
        // sixth and eleventh taken are Strong, the second and seventh HiScore. 25 make five full
        // rounds.
        recommended.push_back({id, turns[recommended.size() % std::size(turns)], other.Score, Now()});
        if (recommended.size() == 25) break;
    }
    return recommended;
}

// To those whom it follows or has blocked. Neither are recommended any longer.
bool AddTo(Hero& hero, Ids& list, size_t most, int64_t id, const std::function<void()>& also = [] {}) {
    // Nobody can follow or block himself, nor an id without a character.
    if (id == hero.Id || !hero.Servers.Accounts.FindCharacter(id)) return false;
    // Asking again is a success, with no second entry, change or notice. It comes before the
    // limit, so it holds for a full list too.
    if (Contains(list, id)) return true;
    const auto add = [&] {
        list.push_back(id);
        // Runs within the same change, so that what belongs to the new entry is altered along with
        // it.
        also();
    };
    if (list.size() >= most || !hero.Change(add)) return false;
    // Sent without checking whether the game was showing this character. The id is captured by
    // value, the hero by reference.
    AfterAnswer([&hero, id] {
        hero.Tell(hero.Game.Recommended->OnRecommendedCharacterAssortNotification,
                  std::vector{RecommendedCharacterAssortResult{.RemoveCharacterId = id}});
    });
    return true;
}

// They may be recommended again.
void RemoveFrom(Hero& hero, Ids& list, const Ids& ids, int64_t& result) {
    // Ids that are not on the list are passed over and don't make it a failure.
    if (!hero.Change([&] { std::erase_if(list, [&](int64_t id) { return Contains(ids, id); }); })) {
        result = Refused;
        return;
    }
    AfterAnswer([&hero, ids] {
        std::vector<RecommendedCharacterAssortResult> again;
        // Worked out after the change, when the removed ids may be recommended again. Only those
        // of them who come among the 25 are announced: who is too weak for that, or is still on
        // the other list, stays away.
        for (const RecommendedCharacter& other : RecommendedTo(hero.Servers, hero.Character)) {
            if (Contains(ids, other.CharacterId))
                again.push_back({.AddCharacter = other, .RemoveCharacterId = other.CharacterId});
        }
        if (!again.empty()) hero.Tell(hero.Game.Recommended->OnRecommendedCharacterAssortNotification, again);
    });
}

// These handlers write the result only on refusal; on success it stays as it came.
void AnswerFollowsAndBlocks(Servers& servers) {
    GameGate& game = servers.Game;
    game.Follow->SendCreateRequest.Serve([](Hero& hero, int64_t id, int64_t& result) {
        if (!AddTo(hero, hero.Character.Follows, MostFollows, id)) result = Refused;
    });
    game.Follow->SendDeleteRequest.Serve([](Hero& hero, int64_t id, int64_t& result) {
        RemoveFrom(hero, hero.Character.Follows, {id}, result);
    });
    game.NgCharacter->SendCreateRequest.Serve([](Hero& hero, int64_t id, int64_t& result) {
        if (!AddTo(hero, hero.Character.Blocks, MostBlocks, id,
                   [&] { std::erase(hero.Character.Follows, id); }))
            result = Refused;
    });
    game.NgCharacter->SendDeleteRequest.Serve([](Hero& hero, const Ids& ids, int64_t& result) {
        RemoveFrom(hero, hero.Character.Blocks, ids, result);
    });
    servers.Api.Answer<CharacterFollowingList>(
        [](Character& character, const auto&, auto& answer) { answer = {MostFollows, character.Follows}; });
}

// The question must be known, each choice must belong to it, and there may be no more choices than
// it allows. An answer without choices passes, which lets a player clear one.
bool IsAnAnswer(const ProfileAnswer& answer) {
    const auto* question = RowOf(Rows().ProfileQuestionTable, answer.MasterProfileQuestionId);
    return question && std::ssize(answer.ProfileAnswerChoices) <= question->SelectableNum &&
           std::ranges::all_of(answer.ProfileAnswerChoices, [&](const ProfileAnswerChoice& choice) {
               const auto* row = RowOf(Rows().ProfileAnswerTable, choice.MasterProfileAnswerChoiceId);
               return row && row->questionId == question->ID;
           });
}

// What is not named stays.
void UpdateProfile(Hero& hero, int64_t characterId, const std::optional<std::string>& comment,
                   const std::vector<ProfileAnswer>& answers, CharacterProfileAnswerUpdateResultCode& result,
                   std::string& keptComment, std::vector<ProfileAnswer>& keptAnswers) {
    Character& character = hero.Character;
    // Only prepared here. It runs inside hero.Change, once the comment, the character and all the
    // answers have passed.
    const auto update = [&] {
        if (comment) character.Comment = Masked(hero.Servers.Menus, *comment);
        for (const ProfileAnswer& answer : answers) {
            // Looks for an earlier answer to the same question and overwrites it; otherwise a new
            // entry is appended and filled. So a question is answered once at most, and the last
            // answer counts if a request names it twice.
            ProfileAnswer* former = FirstWith(character.Answers, &ProfileAnswer::MasterProfileQuestionId,
                                              answer.MasterProfileQuestionId);
            (former ? *former : character.Answers.emplace_back()) = answer;
        }
    };
    // Measured before masking, and with a code of its own: 50 units pass, 51 don't.
    if (comment && Platform::Utf16Length(*comment) > LongestSelfComment) {
        result = CharacterProfileAnswerUpdateResultCode::CommentTooLong;
    } else if (characterId != hero.Id || !std::ranges::all_of(answers, IsAnAnswer) || !hero.Change(update)) {
        // Also where the request names a character other than the hero's own. One wrong answer
        // refuses the whole request, the comment included.
        result = CharacterProfileAnswerUpdateResultCode::Failure;
    }
    // Sent back whatever the result, so that the game can show what is kept: the old text after a
    // failure, the masked one after a success.
    keptComment = character.Comment;
    keptAnswers = character.Answers;
}

// Fills the profile of any character, in play or not. The asker matters only for the quest at the
// end.
void Describe(Servers& servers, const Character& asker, const Character& character,
              CharacterProfileGet::ResponseData& answer) {
    const CharacterStatus status = StatusOf(character);
    const auto ranking = Ranking(servers);
    // Null for who is in the tutorial, since Ranking leaves him out. The profile then has no
    // place.
    const auto* const place = FirstWith(ranking, &CharacterRankingRecord::CharacterId, character.Id);
    // Null where the character is not in play, which the answer shows as not logged in.
    const Hero* hero = servers.Realm.Find(character.Id);
    answer = {.Name = character.Name,
              .Avatar = Present(AvatarOf(character)),
              .OverallPower = status.OverallPower,
              .OverallPowerRanking = Present(
                  CharacterRankingForProfile{place ? std::optional(place->Rank) : std::nullopt, Now()}),
              .UnitStatus = Present(status.CappedUnitStatus),
              .Comment = character.Comment,
              .ProfileAnswers = character.Answers,
              .CurrentJob = Present(character.CurrentJob()),
              .SearchCode = character.SearchCode,
              .IsLoggedIn = hero != nullptr};
    // Who reads a story or opens a chest on the map is still where he was.
    if (!hero || !hero->Quest || !hero->Quest->Areas) return;
    answer.AcceptingQuest = Present(hero->Quest->Record);
    // Judged for the asker and not for the one who is playing the quest.
    answer.IsReleasedTargetCharacterQuest =
        IsReleased(asker, *RowOf(Rows().QuestTable, hero->Quest->Record.MasterQuestId));
}

void AnswerSearches(Servers& servers) {
    Api& api = servers.Api;
    api.Answer<CharacterProfileGet>([&servers](Character& asker, const auto& asked, auto& answer) {
        const Character* character = servers.Accounts.FindCharacter(asked.TargetCharacterId);
        if (character) Describe(servers, asker, *character, answer);
        return character ? Api::NoError : Api::NoCharacter;
    });
    // Unknown ids are left out, so the answer can be shorter than the request and can't be matched
    // to it by position.
    api.Answer<SimpleProfileList>([&servers](const auto& asked, auto& answer) {
        for (const int64_t id : asked.CharacterIds) {
            if (const Character* character = servers.Accounts.FindCharacter(id))
                answer.SimpleProfiles->push_back(ProfileOf(*character));
        }
    });
    api.Answer<CharacterSearch>([&servers](const auto& asked, auto& answer) {
        std::string code = asked.SearchCode;
        // Lets a code be typed in parts: 12-34 finds the character whose code is 1234. The kept
        // codes are compared as they are.
        std::erase(code, '-');
        for (const Character* character : servers.Accounts.Characters()) {
            if (character->SearchCode == code) answer.SimpleProfile = Present(ProfileOf(*character));
        }
    });
    // The own place is taken from the full ranking before it is cut, so the 250th still learns his
    // rank though the leaderboard ends at 100.
    api.Answer<RankingCharacterGet>([&servers](Character& character, const auto&, auto& answer) {
        auto ranking = Ranking(servers);
        answer.LastUpdatedAt = Now();
        if (const auto* own = FirstWith(ranking, &CharacterRankingRecord::CharacterId, character.Id))
            answer.Ranking = Present(*own);
        // The smaller of the two sizes, as resize would otherwise fill a short ranking up with
        // empty records.
        ranking.resize(std::min(ranking.size(), LeaderboardSize));
        answer.Leaderboard = ranking;
    });
}

// Answers for one field: how full each channel is, and which follows and recommended characters
// can be met there now.
void ListChannels(Servers& servers, const Character& character, int64_t fieldId,
                  ChannelSelectionList::ResponseData& answer) {
    const Realm& realm = servers.Realm;
    const Hero* hero = realm.Find(character.Id);
    answer.MaximumNumberOfConnections =
        Rows().ExcelFieldTable->FindOrDefault(int32_t(fieldId)).SystemCapacity;
    // Channels are numbered from 1, not from 0.
    for (int32_t number = 1; number <= Realm::Channels; ++number) {
        const Channel channel{{fieldId, 1, number}, realm.Population(fieldId, number), ChannelState::Enable};
        answer.Channels->push_back(channel);
        if (hero && hero->Channel == number) answer.OwnChannel = Present(channel);
    }
    // A quest has copies of its areas, where only those meet who play it together. Who then reads a story on
    // the map is still in one.
    const auto copies = [](const Hero* it) { return it && it->Quest ? it->Quest->Areas : nullptr; };
    const auto add = [&](std::vector<CharacterWithPosition>& list, int64_t id) {
        const Hero* other = realm.Find(id);
        // Listed is who is in play, in this field and in the same copies as the asker. Outside
        // quests both pointers are null and therefore equal, so the area must also be a shared
        // one; otherwise somebody in an area of his own would show up.
        if (!other || other->Whereabouts->Row().FieldId != fieldId || copies(other) != copies(hero) ||
            (!copies(other) && !other->Whereabouts->IsShared()))
            return;
        const GmclPosition at = other->Position();
        list.push_back(
            {id, {other->Whereabouts->Plan.Id, fieldId, other->Channel, at.X, at.Y, at.Z, at.Angle}});
    };
    // Recommendations leave out whom the character follows, so nobody comes into both lists.
    for (const int64_t id : character.Follows) add(*answer.FollowedCharacters, id);
    for (const RecommendedCharacter& other : RecommendedTo(servers, character))
        add(*answer.RecommendedCharacters, other.CharacterId);
}

void AnswerNotices(Servers& servers) {
    // Kept are only the categories that were switched off. One that was never touched is therefore
    // on.
    servers.Api.Answer<NotificationSettingList>([](Character& character, const auto&, auto& answer) {
        for (const auto category : Platform::Values<NotificationSettingCategory>())
            answer.NotificationSettings->push_back({category, !Contains(character.Silenced, category)});
    });
    auto& family = *servers.Game.Notification;
    family.SendNotificationSettingUpdateRequest.Serve(
        [](Hero& hero, const std::vector<NotificationSetting>& settings, int64_t& result) {
            const bool isSaved = hero.Change([&] {
                for (const NotificationSetting& setting : settings) {
                    // Erased in either case: switching on needs no more than this, and switching
                    // off twice leaves one entry. Where a request names a category twice, the last
                    // setting counts.
                    std::erase(hero.Character.Silenced, setting.SettingCategory);
                    // Keeps numbers that are no category out of the character.
                    if (!setting.CanReceive && Platform::IsKnown(setting.SettingCategory))
                        hero.Character.Silenced.push_back(setting.SettingCategory);
                }
            });
            if (!isSaved) result = Refused;
        });
    // Nothing is pushed to devices from here.
    family.SendNotificationTokenUpdateRequest.Handler = [](Player& player, const std::string&, PushPlatform,
                                                           int64_t& result) {
        // This handler is given the player and not a hero, so it checks the account itself. The
        // token is accepted and not kept.
        if (!player.Account) result = Refused;
    };
}

}

void TellAcquaintances(Hero& hero) {
    // Without this list, however empty, the game shows no balloon.
    hero.Tell(hero.Game.NgCharacter->OnListNotification, hero.Character.Blocks);
    // The whole list. The later notices add single characters to it or take them away.
    hero.Tell(hero.Game.Recommended->OnRecommendedCharacterNotification,
              RecommendedTo(hero.Servers, hero.Character));
}

// One record is made for everybody, with the category Other, and it goes out without regard to the
// 25 that RecommendedTo stops at.
void Introduce(Hero& newcomer) {
    const RecommendedCharacter record{newcomer.Id, RecommendedCharacterCategory::Other,
                                      StatusOf(newcomer.Character).OverallPower, Now()};
    for (const auto& hero : newcomer.Servers.Realm.Heroes()) {
        // Here the newcomer is the one shown, and each hero in play the one who sees. This also
        // passes over the newcomer himself if he is among them.
        if (MayBeRecommended(newcomer.Id, hero->Character))
            hero->Tell(hero->Game.Recommended->OnRecommendedCharacterAssortNotification,
                       std::vector{RecommendedCharacterAssortResult{.AddCharacter = record}});
    }
}

void AnswerProfiles(Servers& servers) {
    AnswerFollowsAndBlocks(servers);
    AnswerSearches(servers);
    AnswerNotices(servers);
    // Can be registered as it is, because its parameters are the hero, the values sent and the
    // fields of the answer, in this order.
    servers.Game.CharacterProfile->SendAnswerUpdateRequest.Serve(UpdateProfile);
    servers.Api.Answer<ChannelSelectionList>(
        [&servers](Character& character, const auto& asked, auto& answer) {
            ListChannels(servers, character, asked.MasterFieldId, answer);
        });
}

}
