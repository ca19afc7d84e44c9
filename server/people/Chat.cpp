/*
 * Checks what players post, rewrites it and tells it to those who may read it: the area, the
 * world, or the members of a room. Each way of posting goes through Compose first, sends its
 * notice after the answer, and then calls the matching Hear function, or marks the quest for a
 * recruitment. Posts in direct and group rooms are also kept, through Rooms.Change, while a
 * party's are only passed on. The rest answers the requests for room lists, histories, new direct
 * rooms and word checks.
 */
#include "server/people/Chat.h"

#include <ranges>

#include "network/http/GroupsEndpoints.h"
#include "network/tcp/ChatsFamilies.h"
#include "network/tcp/SessionFamilies.h"
#include "platform/system/Json.h"
#include "server/Subjects.h"
#include "server/belongings/Looks.h"
#include "server/field/Realm.h"
#include "server/people/Residents.h"
#include "server/people/Rooms.h"
#include "server/people/Words.h"

namespace Server {

using namespace Network;
using Platform::FromJson;
using Platform::ToJson;

namespace {

// For each room; Publish drops the oldest post beyond it.
constexpr size_t KeptPosts = 100;
// Recruitments have this limit in place of the CHAT_LENGTH parameter.
constexpr int LongestRecruitment = 1000;
constexpr int64_t WorldGrace = 2;  // seconds, for the game's own count of the same wait

// Optional, so that JSON without a message can be told from an empty one: Compose refuses it, and
// RecordOf takes it for a stamp.
struct Text {
    std::optional<std::string> message;
    FIELDS(message);
};

struct Stamp {
    int64_t stamp_package = 0, stamp_id = -1;
    FIELDS(stamp_package, stamp_id);
};

// Writes it anew, so that nothing reaches the readers that they can't read.
ChatResult Compose(Hero& hero, const Post& post, ChatMessage& message,
                   int longest = Parameters().GetInt("CHAT_LENGTH")) {
    std::string json;
    // The type and the JSON must agree. A message type without a message field falls through to
    // InvalidState, as does any type other than the two handled here.
    if (Text text; post.Type == ChatMessageType::Message && FromJson(post.Json, text) && text.message) {
        // Measured before masking and in UTF-16 units, so a character outside the basic plane,
        // such as most emoji, counts as two.
        if (Platform::Utf16Length(*text.message) > longest) return ChatResult::TooLong;
        json = ToJson(Text{Masked(hero.Servers.Menus, *text.message)});
    } else if (Stamp stamp; post.Type == ChatMessageType::Stamp && FromJson(post.Json, stamp) &&
                            RowOf(Rows().StampTable, stamp.stamp_id)) {
        // Only the two fields of Stamp are written back; whatever else the JSON held is left
        // behind.
        json = ToJson(stamp);
    } else {
        return ChatResult::InvalidState;
    }
    // Written on success alone. On each earlier return the caller's message is untouched.
    message = {hero.Id,
               hero.Character.Name,
               AvatarOf(hero.Character),
               post.Type,
               json,
               hero.Servers.Rooms.NextPostTime()};
    return ChatResult::Success;
}

// The world and the recruitments share one wait.
bool TakeWorldTurn(Hero& hero) {
    // In milliseconds. With a parameter of 10 the wait is (10 - 2) * 1000 = 8000: a second post
    // after 7999 is refused, one after 8000 goes through.
    const int64_t wait = (Parameters().GetInt("WORLD_TALK_WAIT_TIME") - WorldGrace) * 1000;
    // Who has no game link does not wait. A refused try leaves LastWorldPostAt alone, so trying
    // again does not lengthen the wait.
    if (hero.GameLink && hero.LastWorldPostAt && Now() < *hero.LastWorldPostAt + wait) return false;
    hero.LastWorldPostAt = Now();
    return true;
}

void TellWorld(Servers& servers, const auto& notification, const auto& message,
               std::optional<int64_t> onlyReader = {}) {
    // The message is copied, but servers and the notification are held by reference and must
    // outlive the call. The readers are those in play when it runs, not when the post was made.
    AfterAnswer([&servers, &notification, message, onlyReader] {
        for (const auto& reader : servers.Realm.Heroes())
            if (!onlyReader || reader->Id == *onlyReader)
                reader->TellInChat(notification, std::vector{message});
    });
}

// The room as one reader sees it: name and last message can differ between its members.
ChatRoom RecordOf(Servers& servers, const Room& room, int64_t readerId) {
    ChatRoom record{.Id = room.Id,
                    .Category = room.Category,
                    .Name = room.Name,
                    .IconId = room.IconId,
                    .MaximumNumberOfMembers = room.Capacity()};
    for (const int64_t id : room.Members) {
        // A member whose character is no longer found is left out of the list.
        const Character* member = servers.Accounts.FindCharacter(id);
        if (!member) continue;
        record.ChatMembers.push_back({id, member->Name, servers.Realm.Find(id) != nullptr, true});
        // A direct room bears the name of the other one, so each of the two sees a different name.
        if (room.Category == ChatCategory::Direct && id != readerId) record.Name = member->Name;
    }
    // Between two the game keeps back what a blocked player says, until he is let go.
    const Character* const reader =
        room.Category == ChatCategory::Direct ? nullptr : servers.Accounts.FindCharacter(readerId);
    // From the latest back to the first post whose writer the reader has not blocked. If the last
    // is from a blocked player, the one before it is shown. Lines of the system have no
    // CharacterId and are not held back.
    for (const ChatMessage& post : room.Posts | std::views::reverse) {
        if (reader && post.CharacterId && Contains(reader->Blocks, *post.CharacterId)) continue;
        Text text;
        FromJson(post.MessageJson, text);
        // A stamp's JSON has no message, so the list shows a fixed line that a stamp was sent.
        record.LastMessage = text.message.value_or("スタンプを送りました");
        record.LastMessagedAt = post.MessagedAt;
        break;
    }
    return record;
}

// False where it can't be kept.
bool Publish(Servers& servers, ChatCategory category, int64_t roomId, ChatMessage message, Ids readers) {
    // The room must exist: the result is used unchecked, and the callers have looked it up before.
    Room& room = *servers.Rooms.Find(category, roomId);
    // A room keeps its order also where the clock was ahead.
    if (!room.Posts.empty())
        message.MessagedAt = std::max(message.MessagedAt, room.Posts.back().MessagedAt + 1);
    const auto keep = [&] {
        // With 100 posts kept, the next one pushes out the first. HasDroppedPosts then stays set,
        // and the history request passes it on.
        room.Posts.push_back(message);
        if (room.Posts.size() <= KeptPosts) return;
        room.Posts.erase(room.Posts.begin());
        room.HasDroppedPosts = true;
    };
    // A party has no history.
    if (!room.IsParty() && !servers.Rooms.Change(keep)) return false;

    // Reached only once the post is kept or the room is a party, so no reader is told of a post
    // that could not be stored.
    const auto& notification =
        category == ChatCategory::Direct  ? servers.Chat.DirectChat->OnDirectChatNotification
        : category == ChatCategory::Group ? servers.Chat.GroupChat->OnGroupChatNotification
                                          : servers.Chat.PartyGroupChat->OnPartyGroupChatNotification;
    // Readers and message are copies, as the members may change before this runs. Each reader is
    // looked up only then, and who is not in play is passed over.
    AfterAnswer([&servers, &notification, readers, roomId, message] {
        for (const int64_t id : readers) {
            if (Hero* reader = servers.Realm.Find(id)) reader->TellInChat(notification, roomId, message);
        }
    });
    return true;
}

void AnswerRooms(Servers& servers) {
    // The latest first: the game shows few at a time.
    const auto list = [&servers](ChatCategory category) {
        return [&servers, category](Character& character, const auto&, auto& answer) {
            for (const Room* room : servers.Rooms.Of(category, character.Id) | std::views::reverse)
                answer.ChatRooms->push_back(RecordOf(servers, *room, character.Id));
        };
    };
    servers.Api.Answer<ChatDirectList>(list(ChatCategory::Direct));
    servers.Api.Answer<ChatGroupList>(list(ChatCategory::Group));
    // Without a party the answer's ChatRoom is left as it was.
    servers.Api.Answer<ChatPartyGroupGet>([&servers](Character& character, const auto&, auto& answer) {
        if (const Room* party = servers.Rooms.PartyOf(character.Id))
            answer.ChatRoom = Present(RecordOf(servers, *party, character.Id));
    });

    // Both helpers build a handler for one category, so that direct, group and party rooms share
    // the same code. Parties get no history handler, as Publish keeps none of their posts.
    const auto post = [](ChatCategory category) {
        return [category](Hero& hero, int64_t roomId, ChatMessageType type, const std::string& json,
                          ChatResult& result) { result = PostInRoom(hero, category, roomId, {type, json}); };
    };
    const auto history = [](ChatCategory category) {
        return [category](Hero& hero, int64_t roomId, bool& hasDropped, std::vector<ChatMessage>& posts) {
            const Room* room = hero.Servers.Rooms.Find(category, roomId);
            // Who is not a member gets the answer as it stands, without posts and without an
            // error.
            if (!room || !Contains(room->Members, hero.Id)) return;
            hasDropped = room->HasDroppedPosts;
            posts = room->Posts;
        };
    };
    ChatGate& chat = servers.Chat;
    chat.DirectChat->SendDirectChatRequest.Serve(post(ChatCategory::Direct));
    chat.DirectChat->SendDirectChatHistoryRequest.Serve(history(ChatCategory::Direct));
    chat.GroupChat->SendGroupChatRequest.Serve(post(ChatCategory::Group));
    chat.GroupChat->SendGroupChatHistoryRequest.Serve(history(ChatCategory::Group));
    chat.PartyGroupChat->SendPartyGroupChatRequest.Serve(post(ChatCategory::PartyGroup));
    servers.Game.Chat->SendDirectChatCreateRequest.Serve(
        [](Hero& hero, int64_t otherId, ChatDirectCreateResultCode& result) {
            if (!OpenDirectRoom(hero, otherId)) result = ChatDirectCreateResultCode::Failure;
        });
}

}

// Wraps plain text in the JSON that Compose reads back, so that the server's own lines pass the
// same checks as a player's.
Post Post::Saying(const std::string& text) { return {ChatMessageType::Message, ToJson(Text{text})}; }

ChatResult PostInArea(Hero& hero, const Post& post) {
    ChatMessage message;
    if (const ChatResult result = Compose(hero, post, message); result != ChatResult::Success) return result;
    AfterAnswer([&hero, message] { hero.TellAround(hero.Game.Chat->OnAreaChatNotification, message); });
    // Only for a post that was accepted; a refused one is heard by nobody.
    HearInArea(hero);
    return ChatResult::Success;
}

ChatResult PostToWorld(Hero& hero, const Post& post) {
    ChatMessage message;
    if (const ChatResult result = Compose(hero, post, message); result != ChatResult::Success) return result;
    // After Compose, so that a text that is too long or unreadable does not use up the turn.
    if (!TakeWorldTurn(hero)) return ChatResult::WorldChatTimeRestricted;
    TellWorld(hero.Servers, hero.Servers.Chat.WorldChat->OnWorldChatNotification, message);
    HearInWorld(hero);
    return ChatResult::Success;
}

ChatResult Recruit(Hero& hero, const Post& post, PartyGroupRecruitmentState state,
                   std::optional<int64_t> latecomer) {
    // The state comes from the request as it is and may be a value that the enumeration lacks.
    if (!Platform::IsKnown(state)) return ChatResult::InvalidState;
    ChatMessage message;
    if (const ChatResult result = Compose(hero, post, message, LongestRecruitment);
        result != ChatResult::Success)
        return result;
    if (latecomer) {
        // The call is repeated for one newcomer. It takes no turn, so it neither waits nor delays
        // the next post, and it bears the time of his last world post instead of the present one.
        message.MessagedAt = hero.LastWorldPostAt.value_or(message.MessagedAt);
    } else if (!TakeWorldTurn(hero)) {
        return ChatResult::WorldChatTimeRestricted;
    }
    // A full party is open to nobody.
    const Room* party = hero.Servers.Rooms.PartyOf(hero.Id);
    if (party && std::ssize(party->Members) >= party->Capacity()) state = PartyGroupRecruitmentState::None;
    // With latecomer empty this goes to everybody in play, otherwise to that one character.
    TellWorld(hero.Servers, hero.Servers.Chat.RecruitmentChat->OnRecruitmentChatNotification,
              RecruitmentChatMessage{message, state}, latecomer);
    if (hero.Quest) hero.Quest->HasCalledForHelp = true;
    return ChatResult::Success;
}

ChatResult PostInRoom(Hero& hero, ChatCategory category, int64_t roomId, const Post& post) {
    const Room* room = hero.Servers.Rooms.Find(category, roomId);
    // Membership is checked here, since the room id comes from the request and Publish does not
    // ask who is writing.
    if (!room || !Contains(room->Members, hero.Id)) return ChatResult::InvalidState;
    ChatMessage message;
    if (const ChatResult result = Compose(hero, post, message); result != ChatResult::Success) return result;
    // Members is handed over as a copy, the writer included, so he gets his own post back as well.
    // If it can't be kept, nobody is told and HearInRoom is not reached.
    if (!Publish(hero.Servers, category, roomId, message, room->Members)) return ChatResult::InvalidState;
    HearInRoom(hero, category, roomId);
    return ChatResult::Success;
}

void AnnounceInRoom(Hero& hero, ChatCategory category, int64_t roomId, std::string_view text) {
    Rooms& rooms = hero.Servers.Rooms;
    const Room* room = rooms.Find(category, roomId);
    if (!room) return;
    // A copy, because the next line takes him out of the readers, and he must stay a member of the
    // room.
    Ids others = room->Members;
    std::erase(others, hero.Id);
    // Made without Compose, as this text is the server's own: no masking, no length limit and no
    // CharacterId, so that RecordOf shows it even to a reader who has blocked him.
    const ChatMessage line{.MessageType = ChatMessageType::SystemMessage,
                           .MessageJson = ToJson(Text{Platform::Format(text, hero.Character.Name)}),
                           .MessagedAt = rooms.NextPostTime()};
    // What it tells of has happened, whether it is kept or not.
    (void)Publish(hero.Servers, category, roomId, line, others);
}

std::optional<int64_t> OpenDirectRoom(Hero& hero, int64_t otherId) {
    Servers& servers = hero.Servers;
    const Character* other = servers.Accounts.FindCharacter(otherId);
    // Refused for an unknown character, for oneself, and where either of the two has blocked the
    // other.
    if (!other || otherId == hero.Id || Contains(other->Blocks, hero.Id) ||
        Contains(hero.Character.Blocks, otherId))
        return std::nullopt;
    // 0 stands for no room found, and decides below whether one is made.
    int64_t roomId = 0;
    for (const Room* room : servers.Rooms.Of(ChatCategory::Direct, hero.Id)) {
        if (Contains(room->Members, otherId)) roomId = room->Id;
    }
    const auto add = [&] {
        roomId = servers.Rooms.Add({.Category = ChatCategory::Direct, .Members = {hero.Id, otherId}});
    };
    // A room that can't be stored is not announced either.
    if (!roomId && !servers.Rooms.Change(add)) return std::nullopt;
    // Also of one that was there: only so does it join the game's list.
    AfterAnswer([&servers, roomId] {
        const Room& room = *servers.Rooms.Find(ChatCategory::Direct, roomId);
        // Each is told the id of the other: member 0 gets Members[1], member 1 gets Members[0].
        // Who is not in play is passed over, and finds the room in the list he asks for later.
        for (size_t i = 0; i < 2; ++i) {
            if (Hero* member = servers.Realm.Find(room.Members[i]))
                member->TellInChat(servers.Chat.DirectChat->OnDirectChatCreateNotification,
                                   room.Members[1 - i], RecordOf(servers, room, member->Id));
        }
    });
    return roomId;
}

void AnswerChat(Servers& servers) {
    AnswerRooms(servers);
    servers.Game.Chat->SendAreaChatRequest.Serve(
        [](Hero& hero, ChatMessageType type, const std::string& json, ChatResult& result) {
            result = PostInArea(hero, {type, json});
        });
    servers.Chat.WorldChat->SendWorldChatRequest.Serve(
        [](Hero& hero, ChatMessageType type, const std::string& json, ChatResult& result) {
            result = PostToWorld(hero, {type, json});
        });
    // Passes no latecomer, so a player's own request always takes a turn and goes to all.
    servers.Chat.RecruitmentChat->SendRecruitmentChatRequest.Serve(
        [](Hero& hero, ChatMessageType type, const std::string& json, PartyGroupRecruitmentState state,
           ChatResult& result) { result = Recruit(hero, {type, json}, state); });
    // The game takes the filtered text in place of its own, whatever the result.
    servers.Game.System->SendWordCheckRequest.Handler =
        [&servers](Player& player, std::string word, SystemWordCheckCategory category,
                   SystemWordCheckResultCode& result, std::optional<std::string>& filtered) {
            // A name is first brought into its plain form, and both the check and the filtered
            // text work on that. For other categories the result stays as it came, and the text is
            // only masked.
            if (category == SystemWordCheckCategory::Name) {
                word = PlainName(std::move(word));
                // Who is still in the tutorial names himself.
                const bool isCharacter = player.Hero && player.Hero->Character.IsInTutorial();
                // A blank is reported before the words are checked, and only for one who is in
                // play and still in the tutorial. Player.Hero may be null here.
                result = isCharacter && Platform::HasBlank(word) ? SystemWordCheckResultCode::WhiteSpace
                                                                 : CheckWords(servers.Menus, word);
            }
            filtered = Masked(servers.Menus, word);
        };
}

}
