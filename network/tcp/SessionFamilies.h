/*
 * Describes the messages for signing in to the game and chat servers, choosing a character,
 * reading the server's time, debugging and push settings. Each family is a struct templated over
 * Side. For a REQUEST the sender passes a callback that takes the answer's fields:
 * GameServerClockSynchronizer calls SendGetServerTimeRequest and receives the serverTime declared
 * here.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/records/Battle.h"
#include "network/records/Channels.h"
#include "network/records/Characters.h"
#include "network/records/Chat.h"
#include "network/records/News.h"
#include "network/records/Schedules.h"
#include "network/records/Shops.h"
#include "network/tcp/Family.h"

namespace Network::Families {

using namespace Types;

template <class Side>
struct SessionProtocol : Side::Family {
    FAMILY(Session, 0xDFE383A3);
    /* The answer has a sessionToken field of its own, apart from the one sent. */
    REQUEST(Authentication, (std::string sessionToken),
            (AuthenticationResultCode result, std::string sessionToken));
    ANSWER_ONLY(SampleToServer, (AuthenticationResultCode, std::string, std::vector<AccountCharacter>,
                                 std::optional<AccountCharacter>));
    /* Here the roles are turned round: the first list is what the server asks with, the second
       what the client answers. */
    SERVER_REQUEST(SampleToClient, (std::string sessionToken, std::optional<AccountCharacter> samples),
                   (AuthenticationResultCode result, std::string sessionToken,
                    std::vector<AccountCharacter> characters, std::optional<AccountCharacter> character));
};

template <class Side>
struct ChatSessionProtocol : Side::Family {
    FAMILY(ChatSession, 0x33E82625);
    /* Has the same name as the request in SessionProtocol, but this answer also tells the
       characterId, so the two callbacks are not interchangeable. */
    REQUEST(Authentication, (std::string sessionToken),
            (AuthenticationResultCode result, int64_t characterId, std::string sessionToken));
    ANSWER_ONLY(SampleToServer, (AuthenticationResultCode, std::string, std::vector<AccountCharacter>,
                                 std::optional<AccountCharacter>));
    SERVER_REQUEST(SampleToClient, (std::string sessionToken, std::optional<AccountCharacter> samples),
                   (AuthenticationResultCode result, std::string sessionToken,
                    std::vector<AccountCharacter> characters, std::optional<AccountCharacter> character));
};

template <class Side>
struct LoginProtocol : Side::Family {
    FAMILY(Login, 0xE6AD6AEF);
    REQUEST(CharacterList, (std::string sessionToken, StoreType storeType),
            (CharacterListResultCode resultCode, std::vector<SelectableCharacter> characters));
    /* The result is a plain int64_t, not an enum as in CharacterList, so the compiler will not
       catch a comparison with the wrong kind of code. */
    REQUEST(CharacterCreate, (std::string name, Race race, CharacterShape characterShape),
            (int64_t resultCode, int64_t characterId));
    /* errorMessage may be absent, so test it before reading. */
    REQUEST(CharacterSelect, (int64_t characterId),
            (int64_t resultCode, std::optional<std::string> errorMessage));
    ANSWER_ONLY(CharacterProfileLike, (int64_t, int64_t));
    ANSWER_ONLY(TutorialProgressGet, (int64_t, TutorialProgress));
    /* The syncId is repeated in EndSyncData, which lets a begin be matched with its end. */
    NOTIFICATION(BeginSyncData, (int64_t syncId));
    NOTIFICATION(EndSyncData, (int64_t syncId));
    NOTIFICATION(CharacterInfo,
                 (int64_t characterId, std::string name, Avatar avatar, Job job, std::string searchCode));
    NOTIFICATION(LoginBanned, ());
};

template <class Side>
struct SystemProtocol : Side::Family {
    FAMILY(System, 0x64E93B2C);
    /* Sends nothing and brings no result code. The time is unsigned here, and the clock
       synchronizer casts it to int64_t when storing it. */
    REQUEST(GetServerTime, (), (uint64_t serverTime));
    REQUEST(WordCheck, (std::string word, SystemWordCheckCategory category),
            (SystemWordCheckResultCode resultCode, std::optional<std::string> filteredWord));
};

template <class Side>
struct DebugProtocol : Side::Family {
    FAMILY(Debug, 0xB6FF2A9C);
    ANSWER_ONLY(RemoteWatch, (std::string, std::string));
    ANSWER_ONLY(RemoteCommand, ());
    /* Shares its name with the answer above. Text, integers and floats each have a message of
       their own, so a value keeps its type on the way. */
    NOTIFICATION(RemoteWatch, (std::string key, std::string value));
    NOTIFICATION(RemoteWatchInt64, (std::string key, int64_t value));
    NOTIFICATION(RemoteWatchFloat, (std::string key, float value));
    NOTIFICATION(BattleStatusUpdate, (int64_t id, GmclBattleStatus status));
};

template <class Side>
struct NotificationProtocol : Side::Family {
    FAMILY(Notification, 0x4A1CE5DB);
    REQUEST(NotificationTokenUpdate, (std::string token, Types::PushPlatform platform), (int64_t resultCode));
    REQUEST(NotificationSettingUpdate, (std::vector<NotificationSetting> notificationSettings),
            (int64_t resultCode));
};

}

/* These names are pasted into both the struct and the Make function, so renaming a struct means
   renaming it here. */
#define SESSION_FAMILIES Session, ChatSession, Login, System, Debug, Notification
