#include "server/Api.h"

#include "network/http/AccountEndpoints.h"
#include "network/http/EconomyEndpoints.h"
#include "network/http/GroupsEndpoints.h"
#include "network/http/HoldingsEndpoints.h"
#include "network/http/MissionsEndpoints.h"
#include "network/http/ProfilesEndpoints.h"
#include "network/http/QuestsEndpoints.h"
#include "platform/core/Each.h"

namespace Server {

using namespace Network;

#define ENDPOINTS                                                                                           \
    StartupAccountCreate, LoginSessionTokenCreate, ChatLoginSessionTokenCreate, TutorialProgressGet,        \
        ChannelSelectionList, PurchaseProductList, GachaList, GachaGet, GachaProbabilityList, GiftBoxCheck, \
        GiftHistoryList, ShopList, ShopContentList, NewsArticleList, TelopArticleList, CharacterWeaponList, \
        CharacterArmorList, CharacterAccessoryList, CharacterAvatarGet, CharacterAvatarSetList,             \
        CharacterAvatarPassiveGet, CharacterJobList, CharacterFavoriteDeckList,                             \
        CharacterExperienceMaterialList, CharacterFoodList, CharacterFoodMaterialList,                      \
        CharacterFoodRecipeList, TicketList, GuildCoinGet, FieldMissionGroupList, FieldMissionList,         \
        EventMissionGroupList, EventMissionList, PlayerMissionList, MissionSearch, CharacterFollowingList,  \
        CharacterProfileGet, CharacterSearch, SimpleProfileList, RankingCharacterGet,                       \
        NotificationSettingList, ChatDirectList, ChatGroupList, ChatPartyGroupGet, GroupGet,                \
        GroupInvitationList, GroupList, PartyGroupDetailGet, PartyGroupGet, PartyGroupInvitationList,       \
        PartyGroupMemberCandidateStatusList, QuestGroupList, QuestGroupSummaryList,                         \
        QuestAcceptanceConditionGet, QuestReleaseConditionGet
#define ANSWER(Endpoint) Answer<Endpoint>([](const auto&, auto&) {});

Api::Api(HttpServer& http, std::string path) : _http(http), _path(std::move(path)) {
    EACH(ANSWER, ENDPOINTS)
    // Records that are better missing than empty.
    Answer<ChatPartyGroupGet>([](const auto&, auto& answer) { answer.ChatRoom.reset(); });
    Answer<PartyGroupGet>([](const auto&, auto& answer) { answer.PartyGroup.reset(); });
}

std::string Api::Envelope(const Types::ResponseHeader& header, std::string_view body) {
    Types::MessagePackWriter envelope;
    envelope.Map(2);
    envelope.Text("header");
    Types::Pack(envelope, header);
    envelope.Text("body");
    return envelope.Take().append(body);
}

}
