/*
 * Answers profile requests straight from the servers, reading over HTTP and updating answers over
 * the game server connection. The short profile is made by asking for the whole one and picking
 * fields from it, so both depend on the same checks. Missing lists become empty and missing
 * optional records become none, but a whole profile needs its avatar, unit status and job. The
 * handlers hold no state.
 */
#include "network/http/ProfilesEndpoints.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/social/CharacterProfileMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

// The profile does not tell these.
constexpr int64_t ShownDamageLimit = 100, ShownHealLimit = 50;

void OnReceiveProfileGetRequest(int64_t requesterId, int64_t targetId, CharacterProfileGetResponse success,
                                FailedResponse failed) {
    CharacterProfileGetRequest({requesterId, targetId})
        .Send([=](const Network::CharacterProfileGetResponse& response) {
            if (!Succeeded(response, failed)) return;
            // A reference into the response, good only while this callback runs.
            const auto& data = *response.Data;
            // These three are dereferenced below. If one is missing the whole profile is refused,
            // so an asker never gets one with a part left blank.
            if (!Carries(data.Avatar && data.UnitStatus && data.CurrentJob, failed)) return;
            const auto& quest = data.AcceptingQuest;
            // Designated initializers must follow the order in which the struct declares its
            // fields, so a field moved there has to move here too. The two quest ids are guarded
            // by the same test: quest 12 without a lot gives 12 and none, and no quest gives none
            // twice.
            success({.Name = data.Name,
                     .Avatar = *data.Avatar,
                     .OverallPower = data.OverallPower,
                     .OverallPowerRanking = IfAny(data.OverallPowerRanking),
                     .UnitStatus = *data.UnitStatus,
                     .AcceptingQuestMasterId = quest ? std::optional(quest->MasterQuestId) : std::nullopt,
                     .LottedMasterQuestId = quest ? quest->LottedMasterQuestId : std::nullopt,
                     .LikeCount = data.LikeCount,
                     .CanLike = data.CanLike,
                     .Comment = data.Comment,
                     .ProfileAnswers = OrEmpty(data.ProfileAnswers),
                     .CurrentJob = *data.CurrentJob,
                     .SearchCode = data.SearchCode,
                     .IsLoggedIn = data.IsLoggedIn,
                     .IsReleasedTargetCharacterQuest = data.IsReleasedTargetCharacterQuest});
        });
}

void OnReceiveProfileRequest(int64_t playerId, int64_t characterId, GetCharacterProfileResponse success,
                             FailedResponse failed) {
    // Takes copies, characterId among them, because it runs when the answer arrives.
    const auto loaded = [=](const CharacterProfileGetResponseData& profile) {
        // The weapon id is cut from the avatar's number to 32 bits to fit the field.
        success({.Attack = profile.UnitStatus.Attack,
                 .AvatarDigest = profile.Avatar.Digest,
                 .Critical = profile.UnitStatus.Critical,
                 .DamageLimit = ShownDamageLimit,
                 .HealLimit = ShownHealLimit,
                 .Hp = profile.UnitStatus.Hp,
                 .Id = characterId,
                 .MasterMainWeaponId = int32_t(profile.Avatar.MasterWeaponId),
                 .Name = profile.Name});
    };
    // The code is thrown away, so this asker learns that it failed but not why.
    OnReceiveProfileGetRequest(playerId, characterId, loaded, [=](int64_t) { failed(-1); });
}

void OnReceiveProfileAnswerUpdateRequest(int64_t characterId, const std::optional<std::string>& comment,
                                         const std::vector<ProfileAnswer>& answers,
                                         CharacterProfileAnswerUpdateResponse success,
                                         Failed<CharacterProfileAnswerUpdateResultCode> failed) {
    // The comment is optional and goes to the server as given, even when there is none.
    GameServer::Instance().CharacterProfileProtocol().SendAnswerUpdateRequest(
        characterId, comment, answers,
        [=](CharacterProfileAnswerUpdateResultCode code, const std::string& storedComment,
            const std::vector<ProfileAnswer>& storedAnswers) {
            // Hands on the comment and answers from the reply and not those that were sent, so the
            // asker should show these.
            if (Succeeded(code, failed)) success(storedComment, storedAnswers);
        });
}

// Being quiet is a template argument, not a parameter, so that both forms keep the signature of
// the request and can be assigned to it directly.
template <bool IsQuiet>
void OnReceiveSimpleProfileRequest(const std::vector<int64_t>& characterIds, SimpleProfileResponse success,
                                   FailedResponse failed) {
    SimpleProfileListRequest request({characterIds});
    // Has to be set before Send for the request to go out with it.
    request.IsQuiet = IsQuiet;
    request.Send([=](const SimpleProfileListResponse& response) {
        if (Succeeded(response, failed)) success(OrEmpty(response.Data->SimpleProfiles));
    });
}

void OnReceiveSimpleProfileSearchRequest(const std::string& searchId, SimpleProfileSearchResponse success,
                                         FailedResponse failed) {
    CharacterSearchRequest({searchId}).Send([=](const CharacterSearchResponse& response) {
        // A search that finds nobody is a success with none; failed is left for requests that went
        // wrong.
        if (Succeeded(response, failed)) success(IfAny(response.Data->SimpleProfile));
    });
}

// Only fills in requests and subscribes to nothing, so there is nothing to Keep.
struct CharacterProfileProvider : Provider {
    explicit CharacterProfileProvider(CharacterProfileMediator& mediator) {
        mediator.RequestCharacterProfile = OnReceiveProfileRequest;
        mediator.RequestCharacterProfileGet = OnReceiveProfileGetRequest;
        mediator.RequestCharacterProfileAnswerUpdate = OnReceiveProfileAnswerUpdateRequest;
        mediator.RequestSimpleProfile = OnReceiveSimpleProfileRequest<false>;
        mediator.RequestSimpleProfileQuietly = OnReceiveSimpleProfileRequest<true>;
        mediator.RequestSimpleProfileSearch = OnReceiveSimpleProfileSearchRequest;
    }
};
PROVIDER(CharacterProfileProvider, CharacterProfileMediator);

}

}
