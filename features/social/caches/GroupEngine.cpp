/*
 * Answers requests about groups out of two cached lists, the player's own groups and his
 * invitations, and passes changes on to the servers. Each list is loaded when a request first
 * needs it, and a request that changes something waits for the lists it will edit. The servers'
 * answer then edits them, and events tell the rest of the program. An answer that a group no
 * longer exists also clears its invitation.
 */
#include "features/social/caches/CachedList.h"
#include "platform/system/Json.h"
#include "world/ecs/core/Engine.h"
#include "world/mediators/Answers.h"
#include "world/mediators/social/GroupCacheMediator.h"

namespace World {

namespace {

using namespace Types;
using Ids = std::vector<int64_t>;
using Words = std::optional<std::string>;

// Keeps the player's groups and the invitations to others. An answer changes the cache first, then reaches
// its asker, then everybody else.
class GroupEngine : public Engine {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _server.NotifyGroupInvite += Bind<&GroupEngine::OnReceiveGroupInviteNotify>(this);

        _cache.RequestGroupGet = Bind<&GroupEngine::OnReceiveGroupGetRequest<false>>(this);
        _cache.RequestGroupGetQuietly = Bind<&GroupEngine::OnReceiveGroupGetRequest<true>>(this);
        _cache.RequestGroupList = Bind<&GroupEngine::OnReceiveGroupListRequest>(this);
        _cache.RequestGroupCreate = Bind<&GroupEngine::OnReceiveGroupCreateRequest>(this);
        _cache.RequestGroupUpdate = Bind<&GroupEngine::OnReceiveGroupUpdateRequest>(this);
        _cache.RequestGroupLeave = Bind<&GroupEngine::OnReceiveGroupLeaveRequest>(this);
        _cache.RequestGroupInvitationAccept = Bind<&GroupEngine::OnReceiveGroupInvitationAcceptRequest>(this);
        _cache.RequestGroupInvitationReject = Bind<&GroupEngine::OnReceiveGroupInvitationRejectRequest>(this);
        _cache.RequestGroupInvitationList = Bind<&GroupEngine::OnReceiveGroupInvitationListRequest>(this);

        _cache.RequestGroupTalkList = Bind<&GroupEngine::OnReceiveGroupTalkListRequest<false>>(this);
        _cache.RequestGroupTalkListQuietly = Bind<&GroupEngine::OnReceiveGroupTalkListRequest<true>>(this);
        // Nothing of it is kept.
        _cache.RequestGroupInvite = PassedTo(_server.RequestGroupInvite);
    }

  private:
    auto Later(auto answer) { return WhileAlive(*this, std::move(answer)); }

    // Runs `then` within the call when the list is loaded, and otherwise after the load, so
    // callers can't count on either. The list is captured by reference, which holds because it is
    // a member of this engine and the answer is bound to the engine's life.
    void With(CachedList<Group>& list, const auto& load, FailedResponse failed, SuccessResponse then) {
        if (list.IsLoaded()) return then();
        const auto loaded = Later([&list, asked = list.Ask(), then](const std::vector<Group>& groups) {
            list.Fill(asked, groups);
            then();
        });
        load(PlayerId(), loaded, failed);
    }
    void WithGroups(FailedResponse failed, SuccessResponse then) {
        With(_cacheActive, _server.RequestGroupList, failed, then);
    }
    void WithInvitations(FailedResponse failed, SuccessResponse then) {
        With(_cacheReceiveInvitation, _server.RequestGroupInvitationList, failed, then);
    }

    template <bool IsQuiet>
    void OnReceiveGroupGetRequest(int64_t groupId, GroupGetResponse success, FailedResponse failed) {
        // When this first load fails, the group itself is never asked for.
        WithGroups(AsUnprepared(failed), [=, this] {
            const auto told = Later([=, this, asked = _cacheActive.Ask()](const std::optional<Group>& group,
                                                                          const Ids& characterIds) {
                if (group) {
                    // Taken before the refresh, as there is nothing left to compare with
                    // afterwards.
                    const auto former = _cacheActive.Find(groupId);
                    _cacheActive.Refresh(asked, *group);
                    TellIfOtherThan(former);
                } else {
                    // No group in the answer means that it is gone. It leaves both lists, and an
                    // event goes out only for a list that held it.
                    if (const auto gone = _cacheActive.Sub(groupId)) Tell(_cache.NotifyGroupLeave, *gone);
                    DropInvitation(groupId);
                }
                // The player may have changed his own since it was asked for.
                const auto own = _cacheActive.Find(groupId);
                // For a group that is not the player's own the refresh has kept nothing, so the
                // servers' answer is handed on as it came.
                success(own ? own : group, characterIds);
            });
            (IsQuiet ? _server.RequestGroupGetQuietly : _server.RequestGroupGet)(groupId, told, failed);
        });
    }

    template <bool IsQuiet>
    void OnReceiveGroupTalkListRequest(TalkListResponse success, FailedResponse failed) {
        const auto listed = [=, this, asked = _cacheActive.Ask()](const std::vector<ChatRoom>& rooms) {
            // A message's toast is to have the icon that the list shows, whoever has chosen it.
            std::vector<Group> groups = _cacheActive.All();
            // A group without a room keeps its icon. If group 7 is cached with icon 3 and its room
            // says 5, it becomes 5.
            for (Group& group : groups)
                if (auto* const room = FirstWith(rooms, &ChatRoom::Id, group.Id))
                    group.MasterGroupIconId = room->IconId;
            // Filling marks a list as loaded. Without this check, a list never asked for would be
            // filled with nothing and from then on say that the player has no groups.
            if (_cacheActive.IsLoaded()) _cacheActive.Fill(asked, groups);
            success(rooms);
        };
        const auto& request = IsQuiet ? _server.RequestGroupTalkListQuietly : _server.RequestGroupTalkList;
        request(PlayerId(), Later(listed), failed);
    }

    void OnReceiveGroupListRequest(GroupListResponse success, FailedResponse failed) {
        // The load is the very thing asked for here, so its failure reaches the asker with its own
        // code and not through AsUnprepared.
        WithGroups(failed, [=, this] { success(_cacheActive.All()); });
    }

    void OnReceiveGroupInvitationListRequest(GroupInvitationListResponse success, FailedResponse failed) {
        WithInvitations(failed, [=, this] { success(_cacheReceiveInvitation.All()); });
    }

    void OnReceiveGroupCreateRequest(const std::string& name, const std::string& comment, int64_t iconId,
                                     const Ids& characterIds, GroupCreateResponse success,
                                     Failed<GroupCreateResultCode> failed) {
        const auto created = Later([=, this](const Group& group, const Ids& failedCharacterIds) {
            _cacheActive.Add(group);
            success(group, failedCharacterIds);
            Tell(_cache.NotifyGroupCreate, group);
        });
        // The load has to come first because Add leaves an unfilled list as it is. Tell would then
        // raise an empty list, as if the player had no groups, right after he made one.
        WithGroups(AsUnprepared(failed), [=, this] {
            _server.RequestGroupCreate(name, comment, iconId, characterIds, created, failed);
        });
    }

    void OnReceiveGroupUpdateRequest(int64_t groupId, const Words& name, const Words& comment,
                                     std::optional<int64_t> iconId, GroupUpdateResponse success,
                                     Failed<GroupUpdateResultCode> failed) {
        const auto updated = Later([=, this](const Group& group) {
            const auto former = _cacheActive.Find(groupId);
            _cacheActive.Refresh(group);
            success(group);
            // Others hear of it only if something differs: saving the same name and icon again
            // answers the asker and raises nothing.
            TellIfOtherThan(former);
        });
        WithGroups(AsUnprepared(failed), [=, this] {
            _server.RequestGroupUpdate(groupId, name, comment, iconId, updated, failed);
        });
    }

    void OnReceiveGroupLeaveRequest(int64_t groupId, SuccessResponse success, FailedResponse failed) {
        const auto left = Later([=, this] {
            // The cached record is handed on whole, so that listeners still have its name. If the
            // cache doesn't have it, they get a group with nothing but its id.
            const Group group = _cacheActive.Sub(groupId).value_or(Group{.Id = groupId});
            success();
            Tell(_cache.NotifyGroupLeave, group);
        });
        WithGroups(AsUnprepared(failed), [=, this] { _server.RequestGroupLeave(groupId, left, failed); });
    }

    void OnReceiveGroupInvitationAcceptRequest(const Group& group, SuccessResponse success,
                                               Failed<GroupInvitationAcceptResultCode> failed) {
        using Code = GroupInvitationAcceptResultCode;
        // The servers' answer carries no group, so the one the asker passed in becomes the cached
        // record. Both lists are changed before anybody is told, and no listener finds the group
        // still among the invitations.
        const auto accepted = Later([=, this] {
            _cacheReceiveInvitation.Sub(group.Id);
            _cacheActive.Add(group);
            success();
            Tell(_cache.NotifyGroupAccept, group);
        });
        const Failed<Code> refused = Refusal(group.Id, failed);
        // Both lists are loaded one after the other, since accepting takes from one and adds to
        // the other. The servers hear of it only when both are there.
        WithGroups(AsUnprepared(failed), [=, this] {
            WithInvitations([=](int64_t code) { refused(Code(code)); },
                            [=, this] { _server.RequestGroupInvitationAccept(group.Id, accepted, refused); });
        });
    }

    void OnReceiveGroupInvitationRejectRequest(int64_t groupId, SuccessResponse success,
                                               Failed<GroupInvitationRejectResultCode> failed) {
        const auto rejected = Later([=, this] {
            const auto invitation = _cacheReceiveInvitation.Sub(groupId);
            success();
            // The invitation may have been dropped while the answer was under way. Whoever dropped
            // it has told of it, so nothing is raised again.
            if (invitation) _cache.NotifyGroupReject.RaiseSafely(*invitation);
        });
        WithInvitations(AsUnprepared(failed), [=, this] {
            _server.RequestGroupInvitationReject(groupId, rejected, Refusal(groupId, failed));
        });
    }

    void OnReceiveGroupInviteNotify(const Group& group) {
        // An invitation that is already held, or one to a group the player is in, is passed over.
        // While the lists are not loaded neither check finds anything, and Add keeps nothing, but
        // the event is still raised.
        if (_cacheActive.Contains(group.Id) || _cacheReceiveInvitation.Contains(group.Id)) return;
        _cacheReceiveInvitation.Add(group);
        _cache.NotifyGroupInvite.RaiseSafely(group);
    }

    // An invitation does not outlast its group.
    template <class Code>
    Failed<Code> Refusal(int64_t groupId, Failed<Code> failed) {
        // Shared by accepting and rejecting, whose codes both have NotExistsGroup. The invitation
        // goes before the asker hears of the failure, so a list he reads in reply no longer has
        // it.
        return Later([=, this](Code code) {
            if (code == Code::NotExistsGroup) DropInvitation(groupId);
            failed(code);
        });
    }

    void DropInvitation(int64_t groupId) {
        // Sub gives the invitation only to the first who removes it, so dropping it twice tells of
        // it once.
        if (const auto invitation = _cacheReceiveInvitation.Sub(groupId))
            _cache.NotifyGroupReject.RaiseSafely(*invitation);
    }

    // The list of talks stands behind the window in which a group has got another icon.
    void TellIfOtherThan(const std::optional<Group>& former) {
        // Silent when there was no former record, and when the group has left the cache since. The
        // two are compared as JSON, which covers the fields that are written there.
        const auto now = former ? _cacheActive.Find(former->Id) : std::nullopt;
        if (now && ToJson(*now) != ToJson(*former)) _cache.NotifyGroups.RaiseSafely(_cacheActive.All());
    }

    // Of a change to the player's groups, and then of all of them.
    void Tell(Event<const Group&>& change, const Group& group) {
        // The cache must have been changed before this is called, because the second event carries
        // the whole list as it stands now.
        change.RaiseSafely(group);
        _cache.NotifyGroups.RaiseSafely(_cacheActive.All());
    }

    GroupMediator& _server = Get<GroupMediator>();
    GroupCacheMediator& _cache = Get<GroupCacheMediator>();

    CachedList<Group> _cacheActive, _cacheReceiveInvitation;
};
ENGINE(GroupEngine);

}

}
