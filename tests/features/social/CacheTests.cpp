/*
 * Drives the caches that stand between the screens and the servers for parties, groups and
 * followed characters, and checks what they keep and what they tell. A fixture builds a world,
 * gives the server-side mediator ready answers and then asks the cache mediator, as a screen
 * would. Events and callbacks add words to one string, so a single comparison covers what was
 * told, how often and in which order. Where timing matters, a test keeps the success callback,
 * lets something else happen and answers afterwards. An answer must be in place before the request
 * that needs it.
 */
#include "data/events/DialogEvents.h"
#include "foundation/EventBus.h"
#include "tests/features/belongings/Belongings.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/sequencers/PartySequencer.h"
#include "world/mediators/social/CharacterProfileCacheMediator.h"
#include "world/mediators/social/FollowingCharacterMediator.h"
#include "world/mediators/social/FriendshipMediator.h"
#include "world/mediators/social/GroupCacheMediator.h"
#include "world/mediators/social/NgCharacterMediator.h"
#include "world/mediators/social/PartyCacheMediator.h"
#include "world/mediators/social/RecommendedCharacterMediator.h"

using namespace World;
using namespace Types;

namespace {

using Ids = std::vector<int64_t>;

// Notes in one text what screens are told, in its order.
struct SocialCache : Belongings {
    template <class Record>
    void Note(Event<const Record&>& event, std::string word) {
        event += [=, this](const Record& record) { told += Format("{0}{1} ", word, record.Id); };
    }
    // It takes arguments of whatever kind and number, so the same words can serve as success
    // callback, failure callback and event handler.
    auto Says(std::string word) {
        return [=, this](const auto&...) { told += word + " "; };
    }
    // Reading empties the text, so each comparison covers what was told since the one before.
    // Leave a check out and the next one sees more words.
    std::string Told() { return std::exchange(told, {}); }

    std::string told;
};

struct PartyCache : SocialCache {
    static std::vector<PartyGroupInvitation> InvitationsTo(const Ids& ids) {
        std::vector<PartyGroupInvitation> invitations;
        for (const int64_t id : ids) invitations.push_back({{.Id = id, .MaximumNumberOfMembers = 5}});
        return invitations;
    }

    void SetUp() override {
        MakeWorld({EngineId::PartyEngine, Listener<PartyEventInfo>(EngineId::CharacterViewActiveEngine)});
        Note(Cache().NotifyPartyReject, "reject");
        Note(Cache().NotifyPartyAccept, "accept");
        Note(Cache().NotifyPartyCreate, "create");
        Note(Cache().NotifyPartyLeave, "leave");
        Cache().NotifyPartyInvite += Says("invite");
        Grants(Server().RequestPartyAffiliation, std::optional<PartyGroup>());
        Grants(Server().RequestPartyInvitationList, InvitationsTo({1, 2, 3}));
        Server().RequestPartyInvitationReject = [this](const auto& targets, SuccessResponse success, auto) {
            for (const auto& target : targets) told += Format("{0}{1} ", target.Reason, target.PartyGroupId);
            success();
        };
    }
    PartyMediator& Server() { return Get<PartyMediator>(); }
    PartyCacheMediator& Cache() { return Get<PartyCacheMediator>(); }
    // Without a party the empty PartyGroup steps in, so 0 stands for belonging to none.
    int64_t OwnParty() { return AnswerTo(Cache().RequestPartyMyAffiliation)->value_or(PartyGroup()).Id; }
    size_t Invitations() { return AnswerTo(Cache().RequestPartyInvitationList, false).Value().size(); }
};

TEST_F(PartyCache, WhoJoinsOnePartyTurnsTheOthersDown) {
    Foundation::EventBus::Subscribe<Tovanel::Events::SimpleNotificationEvent>([this](auto& event) {
        told += Format("{0} ", event.MasterNotificationId);
        return true;
    });
    Grants(Server().RequestPartyInvitationAccept);
    // The test has not asked for the list yet, so accepting has to load it to know of 1 and 3.
    // Both are declined at the servers first, then the screens hear of the rejections, then comes
    // the notification, and the asker's ok precedes accept2.
    Cache().RequestPartyInvitationAccept({.Id = 2}, Says("ok"), {});
    EXPECT_EQ(Told(), "JoinPartyGroup1 JoinPartyGroup3 reject1 reject3 131010530 ok accept2 ");
    EXPECT_EQ(OwnParty(), 2);
    EXPECT_EQ(Invitations(), 0u);

    // Of these three one is news: 2 is his own party by now, and the second 4 repeats the first.
    for (const auto& invitation : InvitationsTo({2, 4, 4})) Server().NotifyPartyInvite.Raise(invitation);
    EXPECT_EQ(Told(), "invite ");
    Grants(Server().RequestPartyCreate, PartyGroup{.Id = 9}, Ids());
    Cache().RequestPartyCreate("a", "", 1, {}, {}, Says("ok"), {});
    EXPECT_EQ(Told(), "JoinPartyGroup4 reject4 131010530 ok create9 ");
}

TEST_F(PartyCache, WhatIsGoneLeavesTheCacheBeforeTheAskerHears) {
    using Code = PartyGroupInvitationAcceptResultCode;
    Grants(Server().RequestPartyAffiliation, std::optional(PartyGroup{.Id = 1}));
    // A party at its limit still exists, so its invitation stays and there is just "failed". A
    // party that doesn't exist takes invitation 3 with it, before the caller hears of the failure.
    for (const Code code : {Code::PartyGroupReachLimit, Code::NotExistsPartyGroup}) {
        Refuses(Server().RequestPartyInvitationAccept, code);
        Cache().RequestPartyInvitationAccept({.Id = 3}, {}, Says("failed"));
    }
    EXPECT_EQ(Told(), "failed reject3 failed ");

    Grants(Server().RequestPartyDetail, std::optional<PartyGroup>(), Ids());
    Cache().RequestPartyDetail(1, Says("ok"), {});
    EXPECT_EQ(Told(), "leave1 reject1 ok ");
    // The servers' ready answer still names party 1, so the 0 comes from what the cache remembers.
    EXPECT_EQ(OwnParty(), 0);

    // Of 1, 2 and 3 the cache has lost 3 to the failed acceptance and 1 to the empty detail. The
    // new list holds 5 alone, so 2 is the one left to be rejected.
    Grants(Server().RequestPartyInvitationList, InvitationsTo({5}));
    auto reloaded = AnswerTo(Cache().RequestPartyInvitationList, true);
    EXPECT_EQ(Told(), "reject2 ");
    EXPECT_EQ(reloaded.Value<1>().size(), 1u);
}

TEST_F(PartyCache, AnotherMembersCallForHelpRenamesThePartyHereToo) {
    Grants(Server().RequestPartyAffiliation, std::optional(PartyGroup{.Id = 1, .Name = "スライム大発生"}));
    Grants(Server().RequestPartyDetailQuietly, std::optional(PartyGroup{.Id = 1, .Name = "竜骨の番人"}),
           Ids());
    EXPECT_EQ(OwnParty(), 1);
    std::string shown;
    Cache().NotifyPartyUpdate += [&](const PartyGroup& party) { shown = party.Name; };
    // The event carries member ids and no name, so the cache has to ask for the detail, and it
    // does so by the quiet request.
    Server().NotifyPartyMemberUpdate.Raise(1, {Player, 8});
    EXPECT_EQ(shown, "竜骨の番人");
    EXPECT_EQ(AnswerTo(Cache().RequestPartyMyAffiliation)->value().Name, shown);
}

TEST_F(PartyCache, AnInvitationThatComesBesideTheListIsKept) {
    PartyInvitationListResponse arrives;
    Server().RequestPartyInvitationList = [&](int64_t, auto success, auto) { arrives = success; };
    for (const bool isReloaded : {false, true}) {
        // The invitation arrives after the question and before its answer, so the servers' list
        // doesn't know of it. The first round ends with 1 from the list and 4 beside it. The
        // second ends with 1 and 5: 4 is older than the question and missing from the new list, so
        // it goes.
        auto question = Ask(Cache().RequestPartyInvitationList, isReloaded);
        Server().NotifyPartyInvite.Raise({{.Id = isReloaded ? 5 : 4}});
        arrives(InvitationsTo({1}));
        EXPECT_EQ(question.Result().Value().size(), 2u) << isReloaded;
    }
}

TEST_F(PartyCache, AnEarlyInvitationIsToldButIsNotTakenForTheWholeList) {
    // The list has not been asked for when 3 is announced. Were 3 taken for a loaded list, the
    // count would be 1, and were it not matched with the listed one, 4.
    Server().NotifyPartyInvite.Raise({{.Id = 3}});
    EXPECT_EQ(Told(), "invite ");
    EXPECT_EQ(Invitations(), 3u);
}

TEST_F(PartyCache, WhoIsInvitedAgainIsToldOnceTheFirstInvitationHasLapsed) {
    constexpr int64_t minute = 60'000;
    EXPECT_EQ(Invitations(), 3u);
    // After 10 minutes the first invitation still stands, and the repeat is passed over without
    // renewing it; otherwise the last one would come just 20 minutes later, too soon for a lapse.
    // At 30 minutes the old one is rejected and the new one takes its place, so the count stays 3.
    for (const int64_t at : {10 * minute, 30 * minute}) {
        PartyGroupInvitation again = InvitationsTo({2})[0];
        again.RequestedAt = at;
        Server().NotifyPartyInvite.Raise(again);
        EXPECT_EQ(Told(), at < 30 * minute ? "" : "reject2 invite ");
    }
    EXPECT_EQ(Invitations(), 3u);
}

TEST_F(PartyCache, AFailedFirstLoadHasNoCodeOfTheServersAndIsTriedAgain) {
    // Leaving has to load the affiliation first, and that load fails with 3. The asker must not
    // read 3 as a result code of leaving, so he gets INT32_MIN.
    Refuses(Server().RequestPartyAffiliation, 3);
    EXPECT_EQ(AnswerTo(Cache().RequestPartyLeave, 1).Error(), INT32_MIN);
    Grants(Server().RequestPartyAffiliation, std::optional(PartyGroup{.Id = 1}));
    EXPECT_EQ(OwnParty(), 1);
}

TEST_F(PartyCache, TheFieldLearnsWhoIsInTheParty) {
    Grants(Server().RequestPartyLeave);
    Server().NotifyPartyMemberUpdate.Raise(1, {Player, 8});
    Cache().RequestPartyLeave(1, Says("ok"), {});
    EXPECT_EQ(Told(), "ok leave1 ");
    EXPECT_EQ(NodesDB().TryQueryNode<PartyNode>(1)->Party->MemberIds, std::set<int64_t>{8});
    Server().NotifyPartyMemberUpdate.Raise(1, {});
    Server().NotifyPartyMemberUpdate.Raise(2, {Player});
    Cache().RequestPartyLeave(2, {}, {});
    EXPECT_FALSE(NodesDB().TryQueryNode<PartyNode>(1) || NodesDB().TryQueryNode<PartyNode>(2));
    std::vector<int> conditions;
    for (const auto& step : Heard<PartyEventInfo>()) conditions.push_back(step.Condition);
    // One step for each change, in order: party 1 gains members (0), loses Player (0) and is
    // emptied (1), party 2 gains Player (0) and is emptied (1).
    EXPECT_EQ(conditions, (std::vector{0, 0, 1, 0, 1}));
}

struct GroupCache : SocialCache {
    void SetUp() override {
        MakeWorld({EngineId::GroupEngine});
        Note(Cache().NotifyGroupReject, "reject");
        Note(Cache().NotifyGroupAccept, "accept");
        Note(Cache().NotifyGroupLeave, "leave");
        Cache().NotifyGroups +=
            [this](const std::vector<Group>& all) { told += Format("({0}) ", all.size()); };
        Grants(Server().RequestGroupList, std::vector<Group>{{.Id = 1}});
        Grants(Server().RequestGroupInvitationList, std::vector<Group>{{.Id = 2}, {.Id = 3}, {.Id = 4}});
    }
    GroupMediator& Server() { return Get<GroupMediator>(); }
    GroupCacheMediator& Cache() { return Get<GroupCacheMediator>(); }
};

TEST_F(GroupCache, GroupsAndInvitationsComeAndGoOneByOne) {
    Grants(Server().RequestGroupInvitationAccept);
    Cache().RequestGroupInvitationAccept({.Id = 2}, Says("ok"), {});
    EXPECT_EQ(Told(), "ok accept2 (2) ");
    Refuses(Server().RequestGroupInvitationReject, GroupInvitationRejectResultCode::NotExistsGroup);
    Cache().RequestGroupInvitationReject(3, {}, Says("failed"));
    EXPECT_EQ(Told(), "reject3 failed ");

    // Group 4 is just an invitation. Reading it must not make it one of his groups, so two are
    // told of below.
    Grants(Server().RequestGroupGet, std::optional(Group{.Id = 4}), Ids());
    Cache().RequestGroupGet(4, {}, {});
    Grants(Server().RequestGroupUpdate, Group{.Id = 2, .Comment = "new"});
    Cache().RequestGroupUpdate(2, {}, "new", {}, {}, {});
    EXPECT_EQ(Told(), "(2) ") << "a list of talks shows it too";
    // The same empty answer has two outcomes: for group 1, to which he belongs, a leaving and a
    // shorter list, for invitation 4 a rejection. Group 2 then stands first.
    Grants(Server().RequestGroupGet, std::optional<Group>(), Ids());
    for (const int64_t id : {1, 4}) Cache().RequestGroupGet(id, Says("ok"), {});
    EXPECT_EQ(Told(), "leave1 (1) ok reject4 ok ");
    EXPECT_EQ(AnswerTo(Cache().RequestGroupList)->at(0).Comment, "new");
}

TEST_F(GroupCache, TheListOfTalksTellsOfNewIcons) {
    AnswerTo(Cache().RequestGroupList);
    Grants(Server().RequestGroupTalkList, std::vector<ChatRoom>{{.Id = 1, .IconId = 5}});
    AnswerTo(Cache().RequestGroupTalkList);
    EXPECT_EQ(AnswerTo(Cache().RequestGroupList)->at(0).MasterGroupIconId, 5);
}

TEST_F(GroupCache, WhatIsToldOfOneGroupIsNewerThanTheListThatHadToComeFirst) {
    Grants(Server().RequestGroupGet, std::optional(Group{.Id = 1, .Comment = "new"}), Ids());
    // The list is loaded on the way, and its group 1 has no comment. Laid over the detail it would
    // wipe out "new".
    Cache().RequestGroupGet(1, {}, {});
    EXPECT_EQ(AnswerTo(Cache().RequestGroupList)->at(0).Comment, "new");
}

TEST_F(GroupCache, ALateListDoesNotUndoAFounding) {
    std::vector<GroupListResponse> waiting;
    Server().RequestGroupList = [&](int64_t, GroupListResponse success, auto) { waiting.push_back(success); };
    Grants(Server().RequestGroupCreate, Group{.Id = 9}, Ids());
    Cache().RequestGroupList({}, {});
    Cache().RequestGroupCreate("a", "", 1, {}, {}, {});
    // Founding asks for a list of its own, hence the second callback. Answered first, it lets the
    // founding finish with group 9. The older question is answered afterwards with an empty list,
    // which must not remove 9. The last question is met from the cache, as the servers here just
    // collect callbacks.
    waiting.at(1)({});
    waiting.at(0)({});
    EXPECT_EQ(AnswerTo(Cache().RequestGroupList)->size(), 1u);
}

struct FollowCache : SocialCache {
    void SetUp() override {
        MakeWorld({EngineId::FollowingCharacterEngine, EngineId::RecommendedCharacterEngine});
        Cache().NotifyFollowingList += Says("list");
        Grants(Server().RequestFollowingCharacterIds, Ids{1, 2}, 50);
        Get<CharacterProfileCacheMediator>().RequestSimpleProfile =
            [this](const Ids& ids, SimpleProfileResponse success, FailedResponse failed) {
                std::vector<SimpleProfile> profiles;
                for (const int64_t id : ids) profiles.push_back({.CharacterId = id});
                if (profilesFail) {
                    failed(5);
                } else {
                    success(profiles);
                }
            };
    }
    FriendshipMediator& Server() { return Get<FriendshipMediator>(); }
    FollowingCharacterMediator& Cache() { return Get<FollowingCharacterMediator>(); }
    static Ids IdsIn(const std::vector<SimpleProfile>& profiles) {
        Ids ids;
        for (const auto& profile : profiles) ids.push_back(profile.CharacterId);
        return ids;
    }
    Ids Followed() { return IdsIn(AnswerTo(Cache().RequestFollowingList).Value()); }

    bool profilesFail = false;
};

TEST_F(FollowCache, OnlyChangesReachTheServers) {
    const auto follows = Grants(Server().RequestFollowCharacter, 0);
    const auto unfollows = Grants(Server().RequestUnfollowCharacter, 0);
    // Each change is asked for twice, and the second time nothing reaches the servers, so one
    // follow and one unfollow make 2.
    for (const auto& [id, follow] : {std::pair{3, true}, {3, true}, {1, false}, {1, false}})
        EXPECT_EQ(*AnswerTo(Cache().RequestFollowSet, id, follow), follow);
    EXPECT_EQ(*follows + *unfollows, 2);
    EXPECT_EQ(Followed(), (Ids{2, 3}));
    // Of the blocked, 2 was followed and 7 was not. The three "list" come from following 3,
    // unfollowing 1 and blocking 2.
    Get<NgCharacterMediator>().NotifyNgCharacterList.Raise({2, 7});
    EXPECT_FALSE(*AnswerTo(Cache().RequestFollowContains, 2));
    EXPECT_EQ(Told(), "list list list ");
}

TEST_F(FollowCache, NobodyIsListedTwiceOrLostAndWhoIsBlockedMeanwhileNotAtAll) {
    std::vector<FollowingCharacterListResponse> waiting;
    Server().RequestFollowingCharacterIds = [&](int64_t, auto success, auto) { waiting.push_back(success); };
    // Both questions are open when 2 is blocked, and the answers still name 2. It has to be left
    // out, and 1 must not be added once per answer.
    for (int i = 0; i < 2; ++i) Cache().RequestFollowingList({}, {});
    Get<NgCharacterMediator>().NotifyNgCharacterList.Raise({2});
    for (const auto& answer : waiting) answer({1, 2}, 50);
    EXPECT_EQ(Followed(), Ids{1});

    Grants(Server().RequestFollowCharacter, 0);
    profilesFail = true;
    EXPECT_TRUE(*AnswerTo(Cache().RequestFollowSet, 3, true)) << "followed, though not named";
    profilesFail = false;
    Grants(Server().RequestFollowingCharacterIds, Ids{1, 3}, 50);
    EXPECT_EQ(Followed(), (Ids{1, 3}));
}

TEST_F(FollowCache, NobodyIsNoAnswerWhileSomebodyIsBeingFollowed) {
    Grants(Server().RequestFollowingCharacterIds, Ids(), 50);
    // The refusal has to come first, as it leaves nobody followed. After an accepted follow the
    // second round would change nothing, no request would go out and end would stay empty.
    for (const bool isAccepted : {false, true}) {
        std::function<void()> end;
        Server().RequestFollowCharacter = [&](int64_t id, FollowCharacterResponse success,
                                              FailedResponse failed) {
            end = [=] { isAccepted ? success(id) : failed(1); };
        };
        Cache().RequestFollowSet(3, true, {}, {});
        std::optional<Ids> listed;
        Cache().RequestFollowingList([&](const auto& follows, int64_t) { listed = IdsIn(follows); }, {});
        EXPECT_EQ(listed, std::nullopt);
        end();
        EXPECT_EQ(listed, isAccepted ? Ids{3} : Ids());
    }
}

TEST_F(FollowCache, HowTheyAreByNowIsNewsAndHoldsNobodyUp) {
    SimpleProfileResponse renew;
    int questions = 0;
    Get<CharacterProfileCacheMediator>().RequestSimpleProfileQuietly =
        [&](const Ids&, SimpleProfileResponse success, FailedResponse) {
            renew = success;
            ++questions;
        };
    for (int i = 0; i < 2; ++i) EXPECT_EQ(Followed(), (Ids{1, 2}));
    EXPECT_EQ(questions, 1) << "a slow line is not asked again and again";
    // The first answer changes the JobLevel of 2 and tells "list"; the same once more is no news.
    // Character 1, missing from the answer, stays, which keeps 2 at index 1.
    for (int i = 0; i < 2; ++i) renew({{.CharacterId = 2, .JobLevel = 7}});
    EXPECT_EQ(Told(), "list ");
    EXPECT_EQ(AnswerTo(Cache().RequestFollowingList).Value().at(1).JobLevel, 7);
}

TEST_F(FollowCache, RecommendationsAreDrawnByKind) {
    using enum RecommendedCharacterCategory;
    std::vector<RecommendedCharacter> all;
    for (int64_t id = 0; id < 39; ++id) all.push_back({id, id < 30 ? Other : id < 32 ? Strong : HiScore});
    Server().NotifyRecommendedCharacter.Raise(all);
    const auto& screens = Get<RecommendedCharacterMediator>();
    const Ids drawn = IdsIn(*AnswerTo(screens.RequestRecommendedSimpleProfiles));
    ASSERT_EQ(std::set(drawn.begin(), drawn.end()).size(), 22u);
    // There are just two Strong, 30 and 31, and they take places 15 and 16. Comparing the sum
    // leaves their order open.
    EXPECT_EQ(drawn[15] + drawn[16], 30 + 31);

    Server().NotifyRecommendedCharacter.Raise({{1, Other}, {2, Other}});
    // The assortment takes the place of the plain list: 2 is no longer drawn, and 1 comes out
    // behind 3.
    Server().NotifyRecommendedCharacterAssort.Raise({{{{3, Strong}}, {{1, HiScore}, {8, Other}}, 2}});
    EXPECT_EQ(IdsIn(*AnswerTo(screens.RequestRecommendedSimpleProfiles)), (Ids{3, 1}));
}

}
