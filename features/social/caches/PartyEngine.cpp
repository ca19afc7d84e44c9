/*
 * Answers requests about the player's party and his invitations out of two cached lists, and keeps
 * a node for each party the field is told of. Requests that change something first load a list
 * they depend on, then ask the servers, and edit the caches on the answer. Creating, accepting and
 * joining directly all meet in Belong, which also turns down the other invitations. Apart from
 * that, the servers' news of members builds, updates or deletes the nodes and passes each change
 * to the sequencer.
 */
#include "data/events/DialogEvents.h"
#include "features/social/caches/CachedList.h"
#include "features/social/circles/InvitationRules.h"
#include "platform/system/Json.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/sequencers/PartySequencer.h"
#include "world/mediators/Answers.h"
#include "world/mediators/social/PartyCacheMediator.h"

namespace World {

namespace {

using namespace Types;
using Ids = std::vector<int64_t>;
using Words = std::optional<std::string>;
using Invitations = std::vector<PartyGroupInvitation>;
using Rejections = std::vector<PartyGroupInvitationRejectionRequest>;

constexpr int32_t OthersRejectedNotification = 131010530;

// Keeps the player's party and the invitations to others, and tells the field who is in the party. An answer
// changes the cache first, then reaches its asker, then everybody else.
class PartyEngine : public Engine {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _server.NotifyPartyInvite += Bind<&PartyEngine::OnReceivePartyInviteNotify>(this);
        _server.NotifyPartyMemberUpdate += Bind<&PartyEngine::OnReceivePartyMemberUpdateNotify>(this);

        _cache.RequestPartyDetail = Bind<&PartyEngine::OnReceivePartyDetailRequest<false>>(this);
        _cache.RequestPartyDetailQuietly = Bind<&PartyEngine::OnReceivePartyDetailRequest<true>>(this);
        _cache.RequestPartyMyAffiliation = Bind<&PartyEngine::OnReceivePartyMyAffiliationRequest>(this);
        _cache.RequestPartyCreate = Bind<&PartyEngine::OnReceivePartyCreateRequest>(this);
        _cache.RequestPartyUpdate = Bind<&PartyEngine::OnReceivePartyUpdateRequest>(this);
        _cache.RequestPartyLeave = Bind<&PartyEngine::OnReceivePartyLeaveRequest>(this);
        _cache.RequestPartyInvitationAccept = Bind<&PartyEngine::OnReceivePartyInvitationAcceptRequest>(this);
        _cache.RequestPartyInvitationReject = Bind<&PartyEngine::OnReceivePartyInvitationRejectRequest>(this);
        _cache.RequestPartyInvitationList = Bind<&PartyEngine::OnReceivePartyInvitationListRequest>(this);
        _cache.RequestPartyDirectJoin = Bind<&PartyEngine::OnReceivePartyDirectJoin>(this);

        // Nothing of these is kept.
        _cache.RequestPartyAffiliation = PassedTo(_server.RequestPartyAffiliation);
        _cache.RequestPartyAffiliationQuietly = PassedTo(_server.RequestPartyAffiliationQuietly);
        _cache.RequestPartyInvite = PassedTo(_server.RequestPartyInvite);
        _cache.RequestPartyMemberCandidateStatusList =
            PassedTo(_server.RequestPartyMemberCandidateStatusList);
        // The servers want to know whose talks are meant, which the request does not say, so it
        // can't just be passed on.
        _cache.RequestPartyTalkList = [this](TalkListResponse success, FailedResponse failed) {
            _server.RequestPartyTalkList(PlayerId(), success, failed);
        };
    }

  private:
    auto Later(auto answer) { return WhileAlive(*this, std::move(answer)); }

    void WithOwnParty(FailedResponse failed, SuccessResponse then) {
        if (_cacheActive.IsLoaded()) return then();
        const auto loaded =
            Later([=, this, asked = _cacheActive.Ask()](const std::optional<PartyGroup>& party) {
                // No party is filled in as an empty list. The cache then counts as loaded, and a
                // player without a party is not asked about again each time.
                _cacheActive.Fill(asked, party ? std::vector{*party} : std::vector<PartyGroup>());
                then();
            });
        _server.RequestPartyAffiliation(PlayerId(), loaded, failed);
    }

    void WithInvitations(FailedResponse failed, SuccessResponse then) {
        if (_cacheReceiveInvitation.IsLoaded()) return then();
        // The question is taken before the request goes out, so that an invitation that comes in
        // meanwhile is still there after the fill.
        const auto loaded =
            Later([=, this, asked = _cacheReceiveInvitation.Ask()](const Invitations& invitations) {
                _cacheReceiveInvitation.Fill(asked, invitations);
                then();
            });
        _server.RequestPartyInvitationList(PlayerId(), loaded, failed);
    }

    template <bool IsQuiet>
    void OnReceivePartyDetailRequest(int64_t partyId, PartyDetailResponse success, FailedResponse failed) {
        WithOwnParty(AsUnprepared(failed), [=, this] {
            const auto told = Later([=, this, asked = _cacheActive.Ask()](
                                        const std::optional<PartyGroup>& party, const Ids& characterIds) {
                // Stays empty for a party that is not the player's own. The refresh then keeps
                // nothing, no update is told, and the asker gets the servers' answer as it came.
                const auto former = _cacheActive.Find(partyId);
                if (party) {
                    _cacheActive.Refresh(asked, *party);
                    // Compared with what the cache now holds and not with the answer, since a
                    // newer change of the player's own may have outlived it.
                    if (former && ToJson(*_cacheActive.Find(partyId)) != ToJson(*former)) TellUpdate(partyId);
                } else {
                    // No party in the answer means that it is gone, so it leaves both lists, with
                    // an event for each that held it.
                    if (const auto gone = _cacheActive.Sub(partyId))
                        _cache.NotifyPartyLeave.RaiseSafely(*gone);
                    DropInvitation(partyId);
                }
                // The player may have changed his own since it was asked for.
                const auto own = _cacheActive.Find(partyId);
                success(own ? own : party, characterIds);
            });
            const auto& request = IsQuiet ? _server.RequestPartyDetailQuietly : _server.RequestPartyDetail;
            request(partyId, told, failed);
        });
    }

    void OnReceivePartyMyAffiliationRequest(PartyAffiliationResponse success, FailedResponse failed) {
        WithOwnParty(AsUnprepared(failed), [=, this] {
            const auto parties = _cacheActive.All();
            // The list is filled with one party or none, so the first is the player's. Having none
            // is a success with nothing in it, not a failure.
            success(parties.empty() ? std::nullopt : std::optional(parties.front()));
        });
    }

    void OnReceivePartyCreateRequest(const std::string& name, const std::string& comment, int64_t iconId,
                                     const Ids& characterIds, PartyGroupRecruitmentState state,
                                     PartyCreateResponse success, Failed<PartyGroupCreateResultCode> failed) {
        const auto created = Later([=, this](const PartyGroup& party, const Ids& failedCharacterIds) {
            // Belong also raises the rejections of the other invitations, so those events go out
            // before the asker hears that his party is made.
            Belong(party);
            success(party, failedCharacterIds);
            _cache.NotifyPartyCreate.RaiseSafely(party);
        });
        WithOwnParty(AsUnprepared(failed), [=, this] {
            _server.RequestPartyCreate(name, comment, iconId, characterIds, state, created, failed);
        });
    }

    void OnReceivePartyUpdateRequest(int64_t partyId, const Words& name, const Words& comment,
                                     std::optional<int64_t> iconId,
                                     std::optional<PartyGroupRecruitmentState> state,
                                     PartyUpdateResponse success, Failed<PartyGroupUpdateResultCode> failed) {
        const auto updated = Later([=, this](const PartyGroup& party) {
            _cacheActive.Refresh(party);
            success(party);
            // Told without comparing, so saving a party unchanged also raises the event, unlike an
            // answer to a detail request.
            TellUpdate(partyId);
        });
        WithOwnParty(AsUnprepared(failed), [=, this] {
            _server.RequestPartyUpdate(partyId, name, comment, iconId, state, updated, failed);
        });
    }

    void OnReceivePartyLeaveRequest(int64_t partyId, SuccessResponse success, FailedResponse failed) {
        const auto left = Later([=, this] {
            // Read out of the cache as it is removed, so that listeners get the full record.
            // Without one they get a party that has only its id.
            const PartyGroup party = _cacheActive.Sub(partyId).value_or(PartyGroup{.Id = partyId});
            // The field is put right before anybody is told, without waiting for the servers' news
            // of the members.
            ExecutePlayerLeaveParty(partyId);
            success();
            _cache.NotifyPartyLeave.RaiseSafely(party);
        });
        WithOwnParty(AsUnprepared(failed), [=, this] { _server.RequestPartyLeave(partyId, left, failed); });
    }

    void OnReceivePartyInvitationAcceptRequest(const PartyGroup& party, SuccessResponse success,
                                               Failed<PartyGroupInvitationAcceptResultCode> failed) {
        using Code = PartyGroupInvitationAcceptResultCode;
        // The answer carries no party, so the one the asker passed in is what the cache keeps.
        const auto accepted = Later([=, this] {
            Belong(party);
            success();
            _cache.NotifyPartyAccept.RaiseSafely(party);
        });
        // An invitation to a party that no longer exists is dropped first, so the asker no longer
        // finds it in the list when he hears of the failure.
        const Failed<Code> refused = Later([=, this](Code code) {
            if (code == Code::NotExistsPartyGroup) DropInvitation(party.Id);
            failed(code);
        });
        // Belong edits both lists: Add keeps the party only in a loaded one, and the other
        // invitations can be turned down only if they are known.
        WithOwnParty(AsUnprepared(failed), [=, this] {
            WithInvitations([=](int64_t code) { refused(Code(code)); },
                            [=, this] { _server.RequestPartyInvitationAccept(party.Id, accepted, refused); });
        });
    }

    void OnReceivePartyInvitationRejectRequest(const Rejections& targets, SuccessResponse success,
                                               FailedResponse failed) {
        const auto rejected = Later([=, this] {
            Invitations removed;
            // All are taken out before the asker and the listeners are told, so none of them sees
            // a list that is half done. A target that isn't held, or is named twice, adds nothing
            // more to `removed`.
            for (const auto& target : targets)
                if (auto invitation = _cacheReceiveInvitation.Sub(target.PartyGroupId))
                    removed.push_back(*invitation);
            success();
            for (const auto& invitation : removed)
                _cache.NotifyPartyReject.RaiseSafely(invitation.PartyGroup);
        });
        WithInvitations(AsUnprepared(failed),
                        [=, this] { _server.RequestPartyInvitationReject(targets, rejected, {}); });
    }

    void OnReceivePartyInvitationListRequest(bool reset, PartyCacheInvitationListResponse success,
                                             FailedResponse failed) {
        // Without a reset nothing is compared, so the asker is told of no lost ones.
        if (!reset) return WithInvitations(failed, [=, this] { success(_cacheReceiveInvitation.All(), {}); });
        // A reset asks the servers even when the list is loaded, and finds out which invitations
        // have vanished since.
        const auto reloaded =
            Later([=, this, asked = _cacheReceiveInvitation.Ask()](const Invitations& invitations) {
                std::vector<PartyGroup> losts;
                // Fill gives the former list and leaves the new one in the cache, so Contains
                // below looks at the new. If it held 4, 4 and 6 and the servers now say 6, `losts`
                // gets 4 once. On a first load there is no former list and nothing is lost.
                for (const PartyGroupInvitation& former : _cacheReceiveInvitation.Fill(asked, invitations)) {
                    const bool isCounted = std::ranges::count(losts, IdOf(former), &PartyGroup::Id);
                    if (!isCounted && !_cacheReceiveInvitation.Contains(IdOf(former)))
                        losts.push_back(former.PartyGroup);
                }
                // Here the events go out before the asker is answered, unlike with the other
                // requests.
                for (const PartyGroup& lost : losts) _cache.NotifyPartyReject.RaiseSafely(lost);
                success(_cacheReceiveInvitation.All(), losts);
            });
        _server.RequestPartyInvitationList(PlayerId(), reloaded, failed);
    }

    void OnReceivePartyDirectJoin(int64_t partyId, PartyDirectJoinResponse success,
                                  Failed<PartyGroupJoinResultCode> failed) {
        // The party comes with the servers' answer here. Listeners get the same event as for an
        // accepted invitation and need not tell the two apart.
        const auto joined = Later([=, this](const PartyGroup& party) {
            Belong(party);
            success(party);
            _cache.NotifyPartyAccept.RaiseSafely(party);
        });
        // The invitations are loaded first because joining has to turn them down.
        WithInvitations(AsUnprepared(failed),
                        [=, this] { _server.RequestPartyDirectJoin(partyId, joined, failed); });
    }

    void OnReceivePartyInviteNotify(const PartyGroupInvitation& invitation) {
        // A former one is held until the player next looks, though it may have lapsed.
        const auto former = _cacheReceiveInvitation.Find(IdOf(invitation));
        // Whether the former one has lapsed is judged by the time at which the new one was
        // requested. If it has, it is dropped with its event and the new one takes its place; if
        // not, it stays and the new one is passed over below.
        if (former && Tovanel::UI::WhyLapsed(*former, invitation.RequestedAt))
            DropInvitation(IdOf(invitation));
        if (_cacheActive.Contains(IdOf(invitation)) || _cacheReceiveInvitation.Contains(IdOf(invitation)))
            return;
        // Keeps nothing while the invitations are not loaded, but the event goes out all the same.
        _cacheReceiveInvitation.Add(invitation);
        _cache.NotifyPartyInvite.RaiseSafely(invitation);
    }

    void TellUpdate(int64_t partyId) {
        // Silent for a party that is not in the cache.
        if (const auto party = _cacheActive.Find(partyId)) _cache.NotifyPartyUpdate.RaiseSafely(*party);
    }

    void DropInvitation(int64_t partyId) {
        if (const auto invitation = _cacheReceiveInvitation.Sub(partyId))
            _cache.NotifyPartyReject.RaiseSafely(invitation->PartyGroup);
    }

    void Belong(const PartyGroup& party) {
        _cacheActive.Add(party);
        // Has to come before the others are turned down, or the servers would also be sent a
        // rejection for the very party the player has joined. No rejection is raised for it.
        _cacheReceiveInvitation.Sub(party.Id);
        RejectInvitationAllByBelong();
    }

    // Nobody is in two parties. The servers' answer is not waited for.
    void RejectInvitationAllByBelong() {
        // Spares the servers an empty request and the player a notification about nothing. It also
        // ends here when the invitations were never loaded, since All is empty then too.
        if (_cacheReceiveInvitation.All().empty()) return;
        const Invitations others = _cacheReceiveInvitation.All();
        Rejections targets;
        for (const auto& invitation : others) {
            // All of them leave the cache before the request and the events. A player with
            // invitations to 5, 8 and 9 who joins 5 sends one request for 8 and 9, raises two
            // events and sees one notification.
            _cacheReceiveInvitation.Sub(IdOf(invitation));
            targets.push_back({IdOf(invitation), PartyGroupInvitationRejectReason::JoinPartyGroup});
        }
        _server.RequestPartyInvitationReject(targets, {}, {});
        for (const auto& invitation : others) _cache.NotifyPartyReject.RaiseSafely(invitation.PartyGroup);
        Tovanel::Events::SimpleNotificationEvent::Post(OthersRejectedNotification);
    }

    void OnReceivePartyMemberUpdateNotify(int64_t partyId, const Ids& memberIds) {
        // A party without members has ended. The news may be about other parties than the
        // player's: each gets its node, but only his own has its details asked for again.
        if (memberIds.empty()) {
            DeletePartyNode(partyId);
        } else {
            CreateOrUpdatePartyNode(partyId, memberIds);
            // A member's call for help also gives the party another name.
            if (_cacheActive.Contains(partyId)) OnReceivePartyDetailRequest<true>(partyId, {}, {});
        }
    }

    void CreateOrUpdatePartyNode(int64_t partyId, const Ids& memberIds) {
        // The members are replaced as a whole, so one who is no longer named is gone. They are set
        // before the sequencer runs, which gets only the party's id.
        auto* const node = nodesDB.TryQueryNode<PartyNode>(partyId);
        (node ? *node : _partyFactory.BuildParty(partyId)).Party->MemberIds = {memberIds.begin(),
                                                                               memberIds.end()};
        _partySequencer.Next(this, PartyEventInfo{partyId}, PartyCondition::Update);
    }

    void DeletePartyNode(int64_t partyId) {
        auto* const node = nodesDB.TryQueryNode<PartyNode>(partyId);
        if (!node) return;
        // The sequencer is told while the node still exists, as it could no longer be found by its
        // id afterwards.
        _partySequencer.Next(this, PartyEventInfo{partyId}, PartyCondition::Delete);
        node->RemoveEntity();
    }

    void ExecutePlayerLeaveParty(int64_t partyId) {
        auto* const node = nodesDB.TryQueryNode<PartyNode>(partyId);
        // The servers' news of the members may have come before their answer to the leave. The
        // player is then out already, and nothing is left to do.
        if (!node || !node->Party->MemberIds.contains(PlayerId())) return;
        // With the player as the only member the party ends, as no node is to stay without
        // members. Of a player and one other, the size is 2, so he is erased and the other stays
        // in an updated node.
        if (node->Party->MemberIds.size() < 2) return DeletePartyNode(partyId);
        node->Party->MemberIds.erase(PlayerId());
        _partySequencer.Next(this, PartyEventInfo{partyId}, PartyCondition::Update);
    }

    PartyMediator& _server = Get<PartyMediator>();
    PartyCacheMediator& _cache = Get<PartyCacheMediator>();
    PartyFactory& _partyFactory = Get<PartyFactory>();
    PartySequencer& _partySequencer = Get<PartySequencer>();

    // A list although it is filled with one party at most, so that it keeps the same order between
    // questions, answers and changes as the invitations do.
    CachedList<PartyGroup> _cacheActive;
    CachedList<PartyGroupInvitation> _cacheReceiveInvitation;
};
ENGINE(PartyEngine);

}

}
