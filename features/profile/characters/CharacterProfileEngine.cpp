/*
 * Stands between the screens' profile requests and the mediator that passes them to the servers.
 * Full profiles, lists and searches all feed one map of short profiles, but only the list request
 * reads from it, asking the servers just for the ids that are not fresh. Entries are not removed:
 * age decides only whether to ask again, and an old entry can still answer when the servers
 * refuse. Before a list goes out, what the field shows of the others is laid over their stored
 * profiles.
 */
#include <algorithm>
#include <unordered_map>

#include "platform/frame/Clock.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/mediators/Answers.h"
#include "world/mediators/equipment/AvatarDataConverter.h"
#include "world/mediators/social/CharacterProfileCacheMediator.h"

namespace World {

namespace {

using Types::SimpleProfile;
using Ids = std::vector<int64_t>;

// An entry stored at 100 is fresh until just before 110. From then on it is asked for again, but
// stays as a fallback.
constexpr double StaysTrue = 10;  // seconds

// Remembers the short profiles of other players, so that lists which come one after the other ask the servers
// once. What is seen of them meanwhile, in the field or in a profile, is newer. The player sees himself grow:
// his own is asked for every time.
class CharacterProfileEngine : public Engine {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        using Self = CharacterProfileEngine;
        _screens.RequestCharacterProfileGet = Bind<&Self::OnReceiveCharacterProfileGetRequest>(this);
        _screens.RequestCharacterProfileAnswerUpdate = PassedTo(_server.RequestCharacterProfileAnswerUpdate);
        _screens.RequestSimpleProfile = Bind<&Self::OnReceiveSimpleProfileRequest<false>>(this);
        _screens.RequestSimpleProfileQuietly = Bind<&Self::OnReceiveSimpleProfileRequest<true>>(this);
        _screens.RequestSimpleProfileSearch = Bind<&Self::OnReceiveSimpleProfileSearchRequest>(this);
    }

  private:
    struct Known {
        SimpleProfile Profile;
        double At = 0;
    };

    // Replaces the whole entry and restarts its time.
    void Remember(const SimpleProfile& profile) {
        _simpleProfileCache[profile.CharacterId] = {profile, Clock::RealTime()};
    }
    // The player's own id does not count as known even when it is in the map, which is what sends
    // it to the servers each time.
    bool IsKnown(int64_t id) const { return id != PlayerId() && _simpleProfileCache.contains(id); }
    bool IsFresh(int64_t id) const {
        // IsKnown has to come first, since at() throws for an id that is not in the map.
        return IsKnown(id) && Clock::RealTime() < _simpleProfileCache.at(id).At + StaysTrue;
    }

    void OnReceiveCharacterProfileGetRequest(int64_t requesterId, int64_t id,
                                             CharacterProfileGetResponse success, FailedResponse failed) {
        // Boils the full profile down to a short one for the cache, then passes the full one on.
        // This callback uses the engine and is therefore tied to its life; failed does not and
        // goes on as it is.
        const auto seen = [this, id, success](const CharacterProfileGetResponseData& it) {
            Remember({id, it.Name, it.CurrentJob.MasterJobId, it.CurrentJob.Level, it.Comment, it.Avatar,
                      it.ProfileAnswers});
            success(it);
        };
        _server.RequestCharacterProfileGet(requesterId, id, WhileAlive(*this, seen), failed);
    }

    // In the order asked for, without those of whom the servers know nothing.
    template <bool IsQuiet>
    void OnReceiveSimpleProfileRequest(const Ids& ids, SimpleProfileResponse success, FailedResponse failed) {
        // Builds the result from the cache, as received holds only what was missing. For ids {1,
        // 2, 3} with 2 fresh, the servers are asked for {1, 3}; if they send only 3 and 1 was not
        // cached before, the result is 2, 3. An id given twice comes out twice.
        const auto answer = [this, ids, success](const std::vector<SimpleProfile>& received) {
            for (const SimpleProfile& profile : received) Remember(profile);
            std::vector<SimpleProfile> profiles;
            for (const int64_t id : ids) {
                const auto known = _simpleProfileCache.find(id);
                if (known == _simpleProfileCache.end()) continue;
                // Writes into the cached entry but leaves its time alone, so being seen in the
                // field does not put off the next request.
                if (id != PlayerId()) FollowWhatIsSeen(known->second.Profile);
                profiles.push_back(known->second.Profile);
            }
            success(profiles);
        };
        // What was true a while ago is better than nothing.
        const auto refused = [this, ids, answer, failed](int64_t code) {
            // All or nothing: a single unknown id fails the whole list. The player's own id is
            // such a one, so a refused list that contains it always fails.
            const bool areKnown = std::ranges::all_of(ids, [this](int64_t id) { return IsKnown(id); });
            if (!areKnown) return failed(code);
            answer({});
        };
        Ids missing = ids;
        std::erase_if(missing, [this](int64_t id) { return IsFresh(id); });
        // Here the answer comes within the call itself, before it returns. An empty list of ids
        // ends here too.
        if (missing.empty()) return answer({});
        const auto& request = IsQuiet ? _server.RequestSimpleProfileQuietly : _server.RequestSimpleProfile;
        request(missing, WhileAlive(*this, answer), WhileAlive(*this, refused));
    }

    // Who is in the area bears his present job and level over his head, and wears what he wears.
    void FollowWhatIsSeen(SimpleProfile& profile) const {
        // Characters without such a node keep what is stored, and so do those whose level is still
        // 0.
        const auto* const seen = nodesDB.TryQueryNode<CharacterInformationNode>(profile.CharacterId);
        if (seen && seen->Information->Level) {
            profile.MasterJobId = seen->Information->MasterJobId;
            profile.JobLevel = seen->Information->Level;
        }
        const auto* const figure = nodesDB.TryQueryNode<CharacterViewNode>(profile.CharacterId);
        if (figure && figure->View->AvatarInfo)
            profile.Avatar = AvatarDataConverter::ToAvatar(*figure->View->AvatarInfo);
    }

    void OnReceiveSimpleProfileSearchRequest(const std::string& code, SimpleProfileSearchResponse success,
                                             FailedResponse failed) {
        const auto answer = [this, success](const std::optional<SimpleProfile>& found) {
            // Finding nobody is still a success, passed on as an empty optional. The cache is
            // keyed by character id, so a code cannot be looked up in it first.
            if (found) Remember(*found);
            success(found);
        };
        _server.RequestSimpleProfileSearch(code, WhileAlive(*this, answer), failed);
    }

    CharacterProfileCacheMediator& _screens = Get<CharacterProfileCacheMediator>();
    CharacterProfileMediator& _server = Get<CharacterProfileMediator>();
    std::unordered_map<int64_t, Known> _simpleProfileCache;
};
ENGINE(CharacterProfileEngine);

}

}
