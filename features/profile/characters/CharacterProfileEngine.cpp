#include <unordered_map>

#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/mediators/Answers.h"
#include "world/mediators/social/CharacterProfileCacheMediator.h"

namespace World {

namespace {

using Types::SimpleProfile;
using Ids = std::vector<int64_t>;

// Remembers the short profiles of other players, so that the servers are asked once for each. The player sees
// himself grow: his own is asked for every time.
class CharacterProfileEngine : public Engine {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        using Self = CharacterProfileEngine;
        _screens.RequestCharacterProfileGet = PassedTo(_server.RequestCharacterProfileGet);
        _screens.RequestCharacterProfileAnswerUpdate = PassedTo(_server.RequestCharacterProfileAnswerUpdate);
        _screens.RequestSimpleProfile = Bind<&Self::OnReceiveSimpleProfileRequest>(this);
        _screens.RequestSimpleProfileSearch = Bind<&Self::OnReceiveSimpleProfileSearchRequest>(this);
    }

  private:
    // In the order asked for, without those of whom the servers know nothing.
    void OnReceiveSimpleProfileRequest(const Ids& ids, SimpleProfileResponse success, FailedResponse failed) {
        const auto answer = [this, ids, success](const std::vector<SimpleProfile>& received) {
            for (const SimpleProfile& profile : received) _simpleProfileCache[profile.CharacterId] = profile;
            std::vector<SimpleProfile> profiles;
            for (const int64_t id : ids) {
                const auto known = _simpleProfileCache.find(id);
                if (known == _simpleProfileCache.end()) continue;
                if (id != PlayerId()) FollowWhatIsSeen(known->second);
                profiles.push_back(known->second);
            }
            success(profiles);
        };
        Ids missing = ids;
        std::erase_if(missing,
                      [this](int64_t id) { return id != PlayerId() && _simpleProfileCache.contains(id); });
        if (missing.empty()) return answer({});
        _server.RequestSimpleProfile(missing, WhileAlive(*this, answer), failed);
    }

    // Who is in the area bears his present job and level over his head.
    void FollowWhatIsSeen(SimpleProfile& profile) const {
        const auto* const seen = nodesDB.TryQueryNode<CharacterInformationNode>(profile.CharacterId);
        if (!seen || !seen->Information->Level) return;
        profile.MasterJobId = seen->Information->MasterJobId;
        profile.JobLevel = seen->Information->Level;
    }

    void OnReceiveSimpleProfileSearchRequest(const std::string& code, SimpleProfileSearchResponse success,
                                             FailedResponse failed) {
        const auto answer = [this, success](const std::optional<SimpleProfile>& found) {
            if (found) _simpleProfileCache[found->CharacterId] = *found;
            success(found);
        };
        _server.RequestSimpleProfileSearch(code, WhileAlive(*this, answer), failed);
    }

    CharacterProfileCacheMediator& _screens = Get<CharacterProfileCacheMediator>();
    CharacterProfileMediator& _server = Get<CharacterProfileMediator>();
    std::unordered_map<int64_t, SimpleProfile> _simpleProfileCache;
};
ENGINE(CharacterProfileEngine);

}

}
