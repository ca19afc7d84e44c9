/*
 * Makes mediator requests fail and checks which code reaches the asker's failure callback and what
 * is logged on the way. A case pairs a message or endpoint with a request; Refused tells the
 * scripted servers the trouble, asks, and steps the game until a Refusal has caught a code. Check
 * runs the tables in which the code sent is also the code expected, while the later tests cover
 * answers that mediators translate, keep back or take for success. Requests go through ASK, which
 * joins a new mediator whenever it runs, so cases share the servers but no mediator.
 */
#include "network/http/GroupsEndpoints.h"
#include "network/http/HoldingsEndpoints.h"
#include "network/http/WebApi.h"
#include "tests/world/mediators/ScriptedServers.h"
#include "world/mediators/battle/PlayerSkillMediator.h"
#include "world/mediators/battle/PlayerSkirmishMediator.h"
#include "world/mediators/currency/ExperienceMaterialBagMediator.h"
#include "world/mediators/currency/GuildCoinBagMediator.h"
#include "world/mediators/currency/TicketBagMediator.h"
#include "world/mediators/equipment/AvatarBagMediator.h"
#include "world/mediators/equipment/JobMediator.h"
#include "world/mediators/equipment/WeaponBagMediator.h"
#include "world/mediators/equipment/WeaponDeckMediator.h"
#include "world/mediators/food/FoodBagMediator.h"
#include "world/mediators/food/FoodDeckMediator.h"
#include "world/mediators/food/FoodMaterialBagMediator.h"
#include "world/mediators/food/FoodRecipeBagMediator.h"
#include "world/mediators/harvest/PlayerHarvestMediator.h"
#include "world/mediators/menus/NewsMediator.h"
#include "world/mediators/menus/NotificationSettingMediator.h"
#include "world/mediators/menus/TelopMediator.h"
#include "world/mediators/quests/MissionRecordMediator.h"
#include "world/mediators/quests/QuestProgressMediator.h"
#include "world/mediators/quests/QuestRecordMediator.h"
#include "world/mediators/shops/GachaMediator.h"
#include "world/mediators/shops/GiftMediator.h"
#include "world/mediators/shops/ShopMediator.h"
#include "world/mediators/social/CharacterProfileMediator.h"
#include "world/mediators/social/FriendshipMediator.h"
#include "world/mediators/social/GroupMediator.h"
#include "world/mediators/social/PartyMediator.h"
#include "world/mediators/social/RankingMediator.h"
#include "world/mediators/talk/DirectTalkMediator.h"
#include "world/mediators/talk/WordCheckMediator.h"
#include "world/mediators/units/CharacterViewMediator.h"
#include "world/mediators/units/EmotionMediator.h"
#include "world/mediators/units/PlayerMoveMediator.h"
#include "world/mediators/units/TeleportMediator.h"
#include "world/mediators/units/WarpMediator.h"

using namespace Types;
using namespace World;

namespace {

// Takes any failure callback's place, and keeps the code.
struct Refusal {
    // Shared, because the callback is handed on by copy: whichever copy is called writes where the
    // test reads, and an answer that comes late still has somewhere to write. Empty means that
    // nobody has called. A plain number could not say that, since 0 is a code that one of the
    // cases expects.
    std::shared_ptr<std::optional<int64_t>> code = std::make_shared<std::optional<int64_t>>();

    // A failure callback without arguments has no code to keep, so it counts as -1.
    void operator()() const { *code = -1; }
    void operator()(auto error) const { *code = int64_t(error); }
    // Where the callback also brings a ResponseResult, only the error is kept and compared.
    void operator()(Network::ResponseResult, auto error) const { *code = int64_t(error); }
};

struct Case {
    const char* place;  // the message or the endpoint that the request must reach
    // Check both sends this code and expects it back; the test with a table of its own only
    // expects it.
    int64_t code;
    std::function<void(Refusal)> ask;
    std::string logLine = {};  // without one nothing is logged as an error
};

struct Refusals : ScriptedServers {
    // Returns the code that the failure callback brought, or an empty optional if none came, which
    // then equals no expected code. Forget precedes Tell so that a case starts with its own
    // trouble and not with that of the case before.
    std::optional<int64_t> Refused(const std::string& trouble, const std::function<void(Refusal)>& ask) {
        servers->Forget();
        servers->Tell(trouble);
        const Refusal refusal;
        ask(refusal);
        // The wait has a limit of its own, so a request that never calls back ends as an empty
        // result and the remaining cases still run.
        StepUntil([&] { return refusal.code->has_value(); }, 3);
        return *refusal.code;
    }

    // For requests that hand the server's code on unchanged. The log is part of the expectation: a
    // case fails on a missing error line, on a different one and on one too many.
    void Check(const std::vector<Case>& cases) {
        for (const Case& c : cases) {
            SCOPED_TRACE(c.place);
            std::string errors;
            // Lines below Error are passed over. The others are joined without a separator, so two
            // error lines can't pass for one. The sink writes to a local of this round and
            // therefore has to be removed before the round ends.
            const int64_t sink = Log::AddSink([&](Log::Level level, std::string_view text, std::string_view) {
                if (level >= Log::Level::Error) errors += text;
            });
            // With the place "Teleport.LoadEnd" and the code 1, the servers are told
            // "Teleport.LoadEnd error 1" and the asker must receive 1. A request that went to
            // another message would not meet this trouble.
            EXPECT_EQ(Refused(Format("{0} error {1}", c.place, c.code), c.ask), c.code);
            Log::RemoveSink(sink);
            EXPECT_EQ(errors, c.logLine);
        }
    }
};

// Builds the question of a case: ASK(Job, RequestJobList, Me) joins a JobMediator and calls
// RequestJobList(Me, {}, failed). The {} stands where the success callback goes, so a success
// leaves the Refusal empty. __VA_OPT__ adds the comma only if there are arguments; ASK(TicketBag,
// RequestTicketBag) becomes RequestTicketBag({}, failed). The lambda captures this for Join, so
// the macro works only inside the fixture's tests, and nothing is joined before the case is asked.
#define ASK(M, request, ...) \
    [this](Refusal failed) { Join<M##Mediator>().request(__VA_ARGS__ __VA_OPT__(, ){}, failed); }

}

// Codes belong to their message: 1003 is logged as AlreadyAcceptedQuest for QuestAccept but as
// LackClosingCondition for QuestReaccept. A number without a name is logged as it is, as the
// QuestAccept case with 7 shows, and still reaches the asker. MissionRewardReceive passes on even
// 0.
TEST_F(Refusals, OfTheGameServerReachTheAskerWithTheirCode) {
    // Some requests share a message and differ only in their log line: weapon skills and food both
    // go out as Skill.UseSkill, and starting and stopping an emotion both as Emotion.UseEmotion.
    // RequestStopMove is sent as Move.BeginMoveUnit. Codes that count as success, such as 2 for
    // BattleGroup.Join, don't belong in this table, because the failure callback would not be
    // called.
    Check({
        {"Teleport.TeleportByWarpPoint", 1, ASK(Warp, RequestEntryWarpPoint, 5)},
        {"Teleport.LoadEnd", 1, ASK(Teleport, RequestLoadEnd, 5), "Failed LoadEndRequest : FAILURE"},
        {"Teleport.TeleportToArea", 2, ASK(Teleport, RequestTeleportToArea, 5),
         "Failed To Teleport Because : Busy"},
        {"Move.BeginMoveUnit", 4, ASK(PlayerMove, RequestStopMove, {}, {}, {}),
         "[StopMove] BeginMoveUnitRequest Failed : MovePathFailed"},
        {"Emotion.UseEmotion", 2, ASK(Emotion, RequestPlayerStartEmotion, 1),
         "Failed Request use emotion because <Unusable>"},
        {"Emotion.UseEmotion", 1, ASK(Emotion, RequestPlayerStopEmotion),
         "Failed Request stop emotion because <NotFound>"},
        {"Collect.CollectBegin", 1003, ASK(PlayerHarvest, RequestBeginHarvest, 5)},
        {"Collect.CollectEnd", 1, ASK(PlayerHarvest, RequestEndHarvest)},
        {"Skill.UseSkill", 8, ASK(PlayerSkill, RequestUseWeaponSkill, 1, 2),
         "Use Weapon Skill Request Failed<NotRecastEnd>"},
        {"Skill.UseSkill", 7, ASK(PlayerSkill, RequestUseFood, 1, 2),
         "Use Food Skill Request Failed<NotEnoughCost>"},
        {"BattleGroup.Join", 3, ASK(PlayerSkirmish, RequestJoinSkirmish, 5)},
        {"BattleGroup.Leave", 3, ASK(PlayerSkirmish, RequestLeaveSkirmish)},
        {"Character.DeckUpdate", 1000, ASK(WeaponDeck, RequestUpdateWeaponDeck, {})},
        {"CharacterDeck.FavoriteDeckLoad", 1000, ASK(WeaponDeck, RequestLoadFavoriteDeck, 1),
         "Failed to load favoriteDeck error<1000>"},
        {"CharacterDeck.FavoriteDeckSave", 1000, ASK(WeaponDeck, RequestSaveFavoriteDeck, 1),
         "Failed to save favoriteDeck error<1000>"},
        {"CharacterDeck.FavoriteDeckNameUpdate", 1002, ASK(WeaponDeck, RequestChangeFavoriteDeckName, 1, "x"),
         "Failed to change favoriteDeckName error<NameTooLong>"},
        {"Character.JobChange", 1000, ASK(Job, RequestPlayerChangeJob, 2)},
        {"Character.CurrentAvatarSetChange", 1000, ASK(AvatarBag, RequestAvatarSetChange, 2)},
        {"Character.AvatarSetUpdate", 1000, ASK(AvatarBag, RequestPlayerUpdateAvatar, {})},
        {"Character.ExperienceMaterialWeaponConsume", 1001,
         ASK(ExperienceMaterialBag, RequestConsumeExperienceMaterial, 1, 2, 3, 4, 5)},
        {"Food.CreateFood", 1000, ASK(FoodBag, RequestFoodCreate, 1, 1),
         "SendCreateFoodRequest Failed : 1000"},
        {"Food.CreateMaterial", 1000, ASK(FoodMaterialBag, RequestFoodMaterialCreate, 1, 1),
         "SendCreateFoodRequest Failed : 1000"},
        {"Food.CreateFoodRecipe", -1, ASK(FoodRecipeBag, RequestFoodRecipeCreate, {})},
        {"Food.DeckUpdate", 1000, ASK(FoodDeck, RequestUpdateActiveFoodDeck, {}),
         "Failed to update food deck. error<1000>"},
        {"Quest.QuestAccept", 1003, ASK(QuestProgress, RequestQuestAccept, 1, {}),
         "Failed QuestAcceptRequest : AlreadyAcceptedQuest"},
        {"Quest.QuestAccept", 7, ASK(QuestProgress, RequestQuestAccept, 1, {}),
         "Failed QuestAcceptRequest : 7"},
        {"Quest.QuestReaccept", 1003, ASK(QuestProgress, RequestQuestReaccept, 1, 2, {}),
         "Failed QuestReacceptRequest : LackClosingCondition"},
        {"Quest.QuestAdvanceState", 3, ASK(QuestProgress, RequestQuestAdvanceState, 1, {}),
         "Failed AdvanceQuestStateRequest : NotMatchState"},
        {"Quest.QuestRetire", 3, ASK(QuestProgress, RequestQuestRetire, 1),
         "Failed QuestRetireRequest : NotAcceptRetire"},
        {"Quest.QuestContinue", 1002, ASK(QuestProgress, RequestQuestContinue, {}),
         "Failed QuestContinueRequest : LackContinueResource"},
        {"Quest.RandomQuestLot", 1000, ASK(QuestRecord, RequestRandomQuestLot, 1)},
        {"Mission.MissionRewardReceive", 1001, ASK(MissionRecord, RequestMissionRewardReceive, {1})},
        {"Mission.MissionRewardReceive", 0, ASK(MissionRecord, RequestMissionRewardReceive, {1})},
        {"Mission.MissionReset", 1000, ASK(MissionRecord, RequestMissionReset, {1})},
        {"Notification.NotificationSettingUpdate", 1000,
         ASK(NotificationSetting, RequestNotificationSettingUpdateHandler, {})},
        {"System.WordCheck", 4, ASK(WordCheck, RequestWordCheck, "x", {})},
        {"Chat.DirectChatCreate", 1, ASK(DirectTalk, RequestDirectTalkCreate, Other)},
        {"PartyGroup.PartyGroupCreate", 1003, ASK(Party, RequestPartyCreate, "", "", 1, {}, {})},
        {"PartyGroup.PartyGroupUpdate", 1005, ASK(Party, RequestPartyUpdate, 1, {}, {}, {}, {})},
        {"PartyGroup.PartyGroupInvite", 1000, ASK(Party, RequestPartyInvite, 1, {})},
        {"PartyGroup.PartyGroupLeave", 1000, ASK(Party, RequestPartyLeave, 1)},
        {"PartyGroup.PartyGroupInvitationAccept", 1003, ASK(Party, RequestPartyInvitationAccept, 1)},
        {"PartyGroup.PartyGroupJoin", 1004, ASK(Party, RequestPartyDirectJoin, 1)},
        {"Group.GroupCreate", 1002, ASK(Group, RequestGroupCreate, "", "", 1, {})},
        {"Group.GroupUpdate", 1003, ASK(Group, RequestGroupUpdate, 1, {}, {}, {})},
        {"Group.GroupInvite", 1000, ASK(Group, RequestGroupInvite, 1, {})},
        {"Group.GroupLeave", 1000, ASK(Group, RequestGroupLeave, 1)},
        {"Group.GroupInvitationAccept", 1002, ASK(Group, RequestGroupInvitationAccept, 1)},
        {"Group.GroupInvitationReject", 1001, ASK(Group, RequestGroupInvitationReject, 1)},
        {"NgCharacter.Create", 1000, ASK(Friendship, RequestNgCharacterCreate, Other)},
        {"NgCharacter.Delete", 1000, ASK(Friendship, RequestNgCharacterDelete, {Other})},
        {"Follow.Create", 9, ASK(Friendship, RequestFollowCharacter, Other),
         "SendCreateFollowRequest Failed : 9"},
        {"Follow.Delete", 9, ASK(Friendship, RequestUnfollowCharacter, Other),
         "SendDeleteFollowRequest Failed : 9"},
        {"CharacterProfile.AnswerUpdate", 1002,
         ASK(CharacterProfile, RequestCharacterProfileAnswerUpdate, Me, {}, {})},
    });
}

// The same check over HTTP, where the place is the endpoint's path. Cases without a log line still
// bring the code to the asker; their mediators just don't report it as an error.
TEST_F(Refusals, OfTheApiReachTheAskerWithTheirCode) {
    // Most of the logged cases differ only in the request's name: line("TicketList") gives
    // "TicketListRequest Failed : CharacterNotFound", the text for code 3. The three food bags add
    // the character's id, which is 7 because they ask for Me.
    const auto line = [](const char* request) {
        return Format("{0}Request Failed : CharacterNotFound", request);
    };
    Check({
        {"/character/weapon/list", 3, ASK(WeaponBag, RequestWeaponBag, Me), line("CharacterWeaponList")},
        {"/character/favorite_deck/list", 3, ASK(WeaponDeck, RequestFavoriteDeckList, Me),
         line("CharacterFavoriteDeckList")},
        {"/character/job/list", 3, ASK(Job, RequestJobList, Me), line("CharacterJobList")},
        {"/character/avatar_passive/get", 3, ASK(Job, RequestJobAvatarPassiveList, Me),
         line("CharacterAvatarPassiveGet")},
        {"/character/armor/list", 3, ASK(AvatarBag, RequestArmorBag, Me), line("CharacterArmorList")},
        {"/character/accessory/list", 3, ASK(AvatarBag, RequestAccessoryBag, Me),
         line("CharacterAccessoryList")},
        {"/character/avatar_set/list", 3, ASK(AvatarBag, RequestAvatarSet, Me),
         line("CharacterAvatarSetList")},
        {"/character/avatar/get", 3, ASK(CharacterView, RequestPlayerAvatarInformation, Me),
         line("CharacterAvatarGet")},
        {"/character/avatar/get", 3, ASK(CharacterView, RequestCharacterAvatarInformation, Other),
         line("CharacterAvatarGet")},
        {"/character/food/list", 3, ASK(FoodBag, RequestFoodBag, Me),
         line("CharacterFoodList") + "  characterId  7"},
        {"/character/food_material/list", 3, ASK(FoodMaterialBag, RequestFoodMaterialBag, Me),
         line("CharacterFoodMaterialList") + "  characterId  7"},
        {"/character/food_recipe/list", 3, ASK(FoodRecipeBag, RequestFoodRecipeBag, Me),
         line("CharacterFoodRecipeList") + "  characterId  7"},
        {"/character/experience_material/list", 3, ASK(ExperienceMaterialBag, RequestExperienceMaterialBag),
         line("CharacterExperienceMaterialList")},
        {"/guild_coin/get", 3, ASK(GuildCoinBag, RequestGuildCoinBag), line("GuildCoinGet")},
        {"/ticket/list", 3, ASK(TicketBag, RequestTicketBag), line("TicketList")},
        {"/notification/setting/list", 3, ASK(NotificationSetting, RequestNotificationSettingListHandler),
         line("NotificationSettingList")},
        {"/gacha/list", 3, ASK(Gacha, RequestGachaListHandler)},
        {"/gacha/get", 3, ASK(Gacha, RequestGachaGetHandler, 1)},
        {"/gacha/probability/list", 3, ASK(Gacha, RequestGachaProbabilityListHandler, 1)},
        {"/gift/box/check", 3, ASK(Gift, RequestGiftCheck)},
        {"/gift/history/list", 3, ASK(Gift, RequestGiftHistory)},
        {"/shop/list", 3, ASK(Shop, RequestShopListHandler)},
        {"/shop/content/list", 3, ASK(Shop, RequestShopContentListHandler, 1)},
        {"/news/article/list", 3, ASK(News, RequestNewsArticleList)},
        {"/telop/article/list", 3, ASK(Telop, RequestTelopArticleHandler)},
        {"/quest/group/list", 1002, ASK(QuestRecord, RequestQuestMap, Me, 1)},
        {"/quest/group_summary/list", 3, ASK(QuestRecord, RequestQuestGroupSummary, Me, {})},
        {"/mission/group/field/list", 3, ASK(MissionRecord, RequestFieldMissionGroupList, Me)},
        {"/mission/group/event/list", 3, ASK(MissionRecord, RequestEventMissionGroupList, Me)},
        {"/mission/field/list", 3, ASK(MissionRecord, RequestFieldMissionList, Me, 1)},
        {"/mission/event/list", 3, ASK(MissionRecord, RequestEventMissionList, Me, 1)},
        {"/mission/player/list", 3, ASK(MissionRecord, RequestPlayerMissionList, Me)},
        {"/mission/search", 3, ASK(MissionRecord, RequestMissionSearch, Me, {})},
        {"/chat/direct/list", 3, ASK(DirectTalk, RequestDirectTalkList, Me)},
        {"/party_group/detail_get", 3, ASK(Party, RequestPartyDetail, 1)},
        {"/party_group/get", 3, ASK(Party, RequestPartyAffiliation, Me)},
        {"/chat/party_group/get", 3, ASK(Party, RequestPartyTalkList, Me)},
        {"/party_group/invitation/list", 3, ASK(Party, RequestPartyInvitationList, Me)},
        {"/party_group/member_candidate_status/list", 3,
         ASK(Party, RequestPartyMemberCandidateStatusList, Me, {})},
        {"/group/get", 3, ASK(Group, RequestGroupGet, 1)},
        {"/group/list", 3, ASK(Group, RequestGroupList, Me)},
        {"/chat/group/list", 3, ASK(Group, RequestGroupTalkList, Me)},
        {"/group/invitation/list", 3, ASK(Group, RequestGroupInvitationList, Me)},
        {"/character/profile/get", 3, ASK(CharacterProfile, RequestCharacterProfileGet, Me, Other)},
        {"/simple_profile/list", 3, ASK(CharacterProfile, RequestSimpleProfile, {Other})},
        {"/character/search", 3, ASK(CharacterProfile, RequestSimpleProfileSearch, "x")},
        {"/ranking/character/get", 3, ASK(Ranking, RequestRankingCharacterGet, {})},
    });
}

// When a response is unreadable, refused or carries a code the request doesn't know, the mediator
// picks a code, and the choice differs: "http error 42" becomes -1 for the party detail but
// INT64_MIN for the telop, and "http refuse" becomes INT64_MIN for the gacha list but 2 for the
// quest map. Askers compare against these values, so they must stay as they are for each request.
TEST_F(Refusals, WithoutAKnownCodeEachFamilyHasItsOwn) {
    // Here the place is the whole trouble told to the servers. Check can't run these cases, since
    // it would append the expected code as the one to send.
    const Case cases[] = {
        {"http rubbish", -1, ASK(WeaponBag, RequestWeaponBag, Me),
         "CharacterWeaponListRequest Failed : Unknown Error"},
        {"http error 42", -1, ASK(Party, RequestPartyDetail, 1)},
        {"http error 42", INT64_MIN, ASK(Telop, RequestTelopArticleHandler)},
        {"http refuse", INT64_MIN, ASK(Gacha, RequestGachaListHandler)},
        {"http refuse", 2, ASK(QuestRecord, RequestQuestMap, Me, 1)},
        {"http error 3", -1, ASK(QuestRecord, RequestAcceptQuestCondition, 1)},
        {"http error 3", -1, ASK(QuestRecord, RequestReleaseQuestCondition, 1)},
        {"http error 77", -1, ASK(MissionRecord, RequestFieldMissionList, Me, 1),
         "FieldMissionListRequestで不明なエラーコードが返っています。"},
        {"http error 3", -1, ASK(CharacterProfile, RequestCharacterProfile, Me, Other)},
        {"http error 3", 1, ASK(Friendship, RequestFollowingCharacterIds, Me)},
        {"http maintenance", 2, ASK(Friendship, RequestFollowingCharacterIds, Me)},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(Refused(c.place, c.ask), c.code) << c.place;
        // Looks for the line anywhere in the log, whereas Check compares the error text as a
        // whole; a case without a line asks nothing of the log here.
        EXPECT_LOGGED(c.logLine);
    }
}

// A response can succeed and still lack the record that was asked for. The asker then gets the
// failure callback rather than a success with nothing in it.
TEST_F(Refusals, ASuccessWithoutItsRecordIsOne) {
    // MessagePack's nil, in place of the whole response data.
    const std::string nothing = "\xC0";
    Serve("/guild_coin/get", nothing);
    Serve("/gift/box/check", nothing);
    // Here the response data is present, but its fields have their defaults, so it is the avatar
    // inside that is missing.
    Serve<Network::CharacterAvatarGet>({});
    EXPECT_EQ(Refused("", ASK(GuildCoinBag, RequestGuildCoinBag)), -1);
    EXPECT_EQ(Refused("", ASK(Gift, RequestGiftCheck)), INT64_MIN);
    EXPECT_EQ(Refused("", ASK(CharacterView, RequestPlayerAvatarInformation, Me)), -1);
    // Over the game server the error 0 stands for success. As no record comes with it, the asker
    // hears -1 and not 0, unlike with MissionRewardReceive above.
    EXPECT_EQ(Refused("Quest.QuestAccept error 0", ASK(QuestProgress, RequestQuestAccept, 1, {})), -1);
    EXPECT_EQ(Refused("Character.DeckUpdate error 0", ASK(WeaponDeck, RequestUpdateWeaponDeck, {})), -1);

    // A history is the exception: nil is answered as a success with an empty list.
    Serve("/gift/history/list", nothing);
    EXPECT_TRUE(AnswerTo(Join<GiftMediator>().RequestGiftHistory)->empty());
}

// During maintenance these requests call nobody back. What can be observed is the number in the
// log, so the test waits for that and then finds the Refusal still empty.
TEST_F(Refusals, MaintenanceDuringQuestsAndMissionsLeavesForTheErrorScene) {
    servers->Tell("http maintenance");
    const std::function<void(Refusal)> asks[] = {ASK(QuestRecord, RequestQuestMap, Me, 1),
                                                 ASK(QuestRecord, RequestAcceptQuestCondition, 1),
                                                 ASK(MissionRecord, RequestPlayerMissionList, Me)};
    for (const auto& ask : asks) {
        // New for each ask; otherwise the number logged for the first would end the wait for the
        // next at once, before its answer had come.
        const LogLines lines;
        const Refusal refusal;
        ask(refusal);
        StepUntil([&] { return lines.Text().find("803000000") != std::string::npos; });
        EXPECT_FALSE(*refusal.code);
    }
    EXPECT_LOGGED("HTTP Error : MaintenanceMode");

    // But not on behalf of a world that has gone meanwhile.
    const LogLines lines;
    // Declared before the subscription that counts into it, so that it is destroyed after it.
    size_t ended = 0;
    const auto counting = Network::WebApi::Get().OnWebApiRequestEnd.Add(
        [&](uint64_t, const Network::WebAPIRequest&, int64_t, bool) { ++ended; });
    // The providers end before the game is stepped again, so the answers find their world gone.
    // The mediators stay, because the requests were made through them.
    for (const auto& ask : asks) ask(Refusal());
    EndProviders();
    // The number's absence proves something only once all three requests have ended; checked
    // earlier, it would hold simply because no answer had arrived.
    StepUntil([&] { return ended == std::size(asks); });
    EXPECT_EQ(lines.Text().find("803000000"), std::string::npos);
}

// Some error codes are results that the asker wants to know, so they arrive through the success
// callback. The neighbouring codes are real refusals: BattleGroup.Join fails with 3 and
// System.WordCheck with 4 in the first table.
TEST_F(Refusals, SomeAreAsGoodAsSuccess) {
    servers->Tell(
        "BattleGroup.Join error 2\nBattleGroup.Leave error 2\nFood.CreateFoodRecipe error "
        "2\nSystem.WordCheck error 3");
    // Kept by reference, as another Join would make a second mediator; the fixture owns it until
    // the test ends.
    auto& skirmish = Join<PlayerSkirmishMediator>();
    EXPECT_TRUE(AnswerTo(skirmish.RequestJoinSkirmish, 5));
    EXPECT_TRUE(AnswerTo(skirmish.RequestLeaveSkirmish));
    // Code 2 becomes the value BadAssortment: the research was answered, only with a poor outcome.
    // In the same way, code 3 becomes NgWord below.
    EXPECT_EQ(AnswerTo(Join<FoodRecipeBagMediator>().RequestFoodRecipeCreate, std::vector<FoodRecipeSlot>())
                  .Value(),
              FoodRecipeResearchResult::BadAssortment);
    EXPECT_EQ(
        AnswerTo(Join<WordCheckMediator>().RequestWordCheck, "x", SystemWordCheckCategory::Name).Value(),
        SystemWordCheckResultCode::NgWord);
}
