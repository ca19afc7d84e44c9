/*
 * Answers who is followed out of one cache, and sends follows and unfollows on to the servers.
 * Requests pass through WithList, which runs them at once when the list is loaded and otherwise
 * first fetches the ids and then their profiles. A follow or unfollow changes the cache only once
 * the servers have agreed; then the asker is answered, and then the list is raised for everybody.
 * Additions and removals go through _news, so that those made during a load are not lost to its
 * answer.
 */
#include <algorithm>

#include "foundation/Chronicle.h"
#include "platform/core/Log.h"
#include "platform/system/Json.h"
#include "world/ecs/core/Engine.h"
#include "world/mediators/social/CharacterProfileCacheMediator.h"
#include "world/mediators/social/FollowingCharacterMediator.h"
#include "world/mediators/social/FriendshipMediator.h"
#include "world/mediators/social/NgCharacterMediator.h"

namespace World {

namespace {

using Types::SimpleProfile;
using Ids = std::vector<int64_t>;
using Profiles = std::vector<SimpleProfile>;

// Keeps whom the player follows. The list is loaded once; from then on it follows what is done here. Whoever
// asks has it at once, and how they are by now as news.
class FollowingCharacterEngine : public Engine {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        using Self = FollowingCharacterEngine;
        _blocked.NotifyNgCharacterList += Bind<&Self::Remove>(this);
        _screens.RequestFollowingList = Bind<&Self::OnReceiveFollowingListRequest>(this);
        _screens.RequestFollowContains = Bind<&Self::OnReceiveFollowContainsRequest>(this);
        _screens.RequestFollowSet = Bind<&Self::OnReceiveFollowSetRequest>(this);
    }

  private:
    auto Later(auto answer) { return WhileAlive(*this, std::move(answer)); }

    // Requests that come before the list is there each start a load of their own. The first to end
    // fills the cache and sets the flag; a later one finds the flag set, leaves the cache alone
    // and only runs its `then`.
    void WithList(FailedResponse failed, SuccessResponse then) {
        if (_isInitialized) return then();
        // The question is taken here, before even the ids are asked for, so that a change between
        // the two steps still counts as news to the answer.
        const auto named = Later([=, this, asked = _news.Ask()](const Profiles& profiles) {
            if (!std::exchange(_isInitialized, true)) _news.Answer(asked, [=, this] { _cache = profiles; });
            then();
        });
        const auto listed = Later([=, this](const Ids& characterIds, int64_t maximum) {
            _maximumNumberOfFollowing = maximum;
            _profiles.RequestSimpleProfile(characterIds, named, failed);
        });
        _server.RequestFollowingCharacterIds(PlayerId(), listed, failed);
    }

    void OnReceiveFollowingListRequest(FollowingListResponse success, FailedResponse failed) {
        WithList(failed, [=, this] {
            // "None" is not true of a player who is just following somebody.
            if (_cache.empty() && _followsUnderWay) return void(_waiting.emplace_back(success, failed));
            // Renewing goes first: should the profiles be at hand at once, the asker already gets
            // the fresh ones.
            Renew();
            success(Profiles(_cache), _maximumNumberOfFollowing);
        });
    }

    // Inside the call where their profiles are fresh. What can't be had stays as it was. However long an
    // answer takes, there is one question at a time.
    void Renew() {
        // Both answers below must clear this flag again, or no later call would renew anything.
        if (std::exchange(_isRenewing, true)) return;
        Ids ids;
        for (const SimpleProfile& profile : _cache) ids.push_back(profile.CharacterId);
        const auto renewed = Later([this](const Profiles& profiles) {
            _isRenewing = false;
            bool hasChanged = false;
            // Goes by the cache as it is now, not as it was when the ids were sent: one unfollowed
            // meanwhile does not come back, and one followed meanwhile stays as he is.
            for (SimpleProfile& known : _cache) {
                auto* const now = FirstWith(profiles, &SimpleProfile::CharacterId, known.CharacterId);
                if (!now) continue;
                hasChanged |= ToJson(known) != ToJson(*now);
                known = *now;
            }
            if (hasChanged) TellList();
        });
        _profiles.RequestSimpleProfileQuietly(ids, renewed, Later([this](int64_t) { _isRenewing = false; }));
    }

    void OnReceiveFollowContainsRequest(int64_t targetId, FollowContainsResponse success,
                                        FailedResponse failed) {
        WithList(failed, [=, this] { success(Contains(targetId)); });
    }

    void OnReceiveFollowSetRequest(int64_t targetId, bool isFollow, FollowSetResponse success,
                                   FailedResponse failed) {
        WithList(failed, [=, this] {
            if (isFollow) {
                // Counted before Follow is called, since that may end within the call; counting
                // afterwards would let OnFollowEnd take the number below zero.
                ++_followsUnderWay;
                // Runs after the asker has been answered, on success as on refusal, so that a
                // follow that fails also lets the waiting list requests go on.
                const SuccessResponse end = Later([this] { OnFollowEnd(); });
                const auto followed = [=](bool is) {
                    success(is);
                    end();
                };
                const auto refused = [=](int64_t code) {
                    failed(code);
                    end();
                };
                Follow(targetId, followed, refused);
            } else {
                Unfollow(targetId, success, failed);
            }
        });
    }

    void OnFollowEnd() {
        --_followsUnderWay;
        // The queue is emptied before it is walked, because a request may put itself back. With
        // two follows under way and an empty cache, the first one's refusal leaves a count of 1
        // and the request waits again; the second's end leaves 0 and it is answered, whatever the
        // cache holds.
        for (const auto& [success, failed] : std::exchange(_waiting, {}))
            OnReceiveFollowingListRequest(success, failed);
    }

    void Follow(int64_t targetId, FollowSetResponse success, FailedResponse failed) {
        const auto named = Later([=, this](const Profiles& profiles) {
            _news.Tell([=, this] {
                // A load that ended in the meantime may have brought him already, and he must not
                // stand in the list twice.
                if (!Contains(targetId)) _cache.insert(_cache.end(), profiles.begin(), profiles.end());
            });
            success(true);
            TellList();
        });
        // He is followed all the same. The list has to come from the servers again.
        const auto unnamed = Later([=, this](int64_t) {
            // The flag is set again only by a load that succeeds, so after a failed one the next
            // request tries anew. Until then the old entries stay in the cache.
            _isInitialized = false;
            success(true);
            WithList({}, [this] { TellList(); });
        });
        const FollowCharacterResponse followed =
            Later([=, this](int64_t) { _profiles.RequestSimpleProfile({targetId}, named, unnamed); });
        // For one who is followed already the servers are not asked again, but his profile is
        // still fetched and the list is told.
        if (Contains(targetId)) return followed(targetId);
        _server.RequestFollowCharacter(targetId, followed, failed);
    }

    void Unfollow(int64_t targetId, FollowSetResponse success, FailedResponse failed) {
        // Read now and kept by value, since by the time of the news Remove has taken him out and
        // Contains would say no.
        const bool wasFollowed = Contains(targetId);
        const FollowCharacterResponse unfollowed = Later([=, this](int64_t) {
            Log::Info("Succeded Unfollow Character");
            Remove({targetId});
            // False is the new state, that he is not followed, and no sign of failure.
            success(false);
            if (wasFollowed) TellList();
        });
        if (!wasFollowed) return unfollowed(targetId);
        _server.RequestUnfollowCharacter(targetId, unfollowed, failed);
    }

    bool Contains(int64_t id) const { return std::ranges::count(_cache, id, &SimpleProfile::CharacterId); }

    void Remove(const Ids& ids) {
        _news.Tell([=, this] {
            std::erase_if(_cache,
                          [&](const SimpleProfile& it) { return std::ranges::count(ids, it.CharacterId); });
        });
    }

    void TellList() { _screens.NotifyFollowingList.RaiseSafely(Profiles(_cache), _maximumNumberOfFollowing); }

    FollowingCharacterMediator& _screens = Get<FollowingCharacterMediator>();
    FriendshipMediator& _server = Get<FriendshipMediator>();
    CharacterProfileCacheMediator& _profiles = Get<CharacterProfileCacheMediator>();
    NgCharacterMediator& _blocked = Get<NgCharacterMediator>();

    // Whether the list is loaded can't be read from the cache, as an empty one may also mean that
    // nobody is followed.
    bool _isInitialized = false, _isRenewing = false;
    Profiles _cache;
    Foundation::Chronicle _news;
    int64_t _maximumNumberOfFollowing = 0;
    int _followsUnderWay = 0;
    // For the list.
    std::vector<std::pair<FollowingListResponse, FailedResponse>> _waiting;
};
ENGINE(FollowingCharacterEngine);

}

}
