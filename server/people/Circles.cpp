/*
 * Serves parties and groups, both of which are rooms told apart by their category. AnswerParties
 * and AnswerGroups register the handlers, which shape the answers and leave the work to Found,
 * Update, Invite, Join and Leave; the residents go through the same functions as the players'
 * requests. Each of these checks first and then alters the shared rooms inside Rooms.Change, whose
 * failure becomes the caller's failure. Members, guests and residents are told only after a change
 * has succeeded, and the work handed to AfterAnswer looks rooms and heroes up again by id.
 */
#include "server/people/Circles.h"

#include "network/http/GroupsEndpoints.h"
#include "network/tcp/SocialFamilies.h"
#include "server/Subjects.h"
#include "server/field/Realm.h"
#include "server/people/Chat.h"
#include "server/people/Residents.h"
#include "server/people/Words.h"

namespace Server {

using namespace Network;

namespace {

constexpr ChatCategory OfParty = ChatCategory::PartyGroup, OfGroup = ChatCategory::Group;
// Both limits are inclusive. The comment is measured in UTF-16 units, whatever its length in
// bytes.
constexpr int LongestName = 16, LongestCircleComment = 90;
constexpr size_t MostGroups = 50;

// Builds the network record of a room for either family. The member count is taken at this moment,
// so a record made before a change is out of date after it.
template <class Record>
Record RecordOf(const Room& room) {
    Record record{.Id = room.Id,
                  .Name = room.Name,
                  .MasterGroupIconId = room.IconId,
                  .Comment = room.Comment,
                  .NumberOfMembers = std::ssize(room.Members),
                  .MaximumNumberOfMembers = room.Capacity()};
    // For Group this line is discarded at compile time, so that record needs no such field.
    if constexpr (std::is_same_v<Record, PartyGroup>) record.RecruitmentState = room.Recruitment;
    return record;
}

// Leaves the record unset where the room is null, so that the result of a Find can be passed on
// unchecked.
template <class Record>
void Fill(std::optional<Record>& record, const Room* room) {
    if (room) record = RecordOf<Record>(*room);
}

// The test is strictly below the limit: who is in 49 groups may join a 50th, who is in 50 may not.
// For a party the limit is 1, so a member has to leave the old one first.
bool MayJoinAnother(Servers& servers, ChatCategory category, int64_t characterId) {
    return servers.Rooms.Of(category, characterId).size() < (category == OfParty ? 1 : MostGroups);
}

// Null both for an unknown room and for one without this hero, so callers refuse the two alike.
// Membership is the only right asked for. The pointer leads to the shared room: write through it
// only inside Rooms.Change.
Room* OwnRoom(Hero& hero, ChatCategory category, int64_t roomId) {
    Room* room = hero.Servers.Rooms.Find(category, roomId);
    return room && Contains(room->Members, hero.Id) ? room : nullptr;
}

// Masks the comment, and makes the name a plain one.
PartyGroupCreateResultCode CheckTexts(const Menus& menus, Room& room) {
    using Code = PartyGroupCreateResultCode;
    // An unknown icon or recruitment state has no code of its own and ends as a general failure.
    if (!RowOf(Rows().GroupIconTable, room.IconId) || !Platform::IsKnown(room.Recruitment))
        return Code::Failure;
    // Measured before masking, on the text as it was sent: 90 units pass, 91 don't.
    if (Platform::Utf16Length(room.Comment) > LongestCircleComment) return Code::CommentTooLong;
    room.Comment = Masked(menus, room.Comment);
    return CheckName<Code>(menus, room.Name, LongestName);
}

// Removes this character's invitations to the room, and does nothing where there are none. It
// alters the room, so callers run it inside Rooms.Change.
void Uninvite(Room& room, int64_t characterId) {
    std::erase_if(room.Invitations,
                  [&](const Room::Invitation& it) { return it.CharacterId == characterId; });
}

// Sends a party's member list to those of its members who are in play. Groups are passed over.
void TellMembers(Servers& servers, ChatCategory category, int64_t roomId) {
    if (category != OfParty) return;
    // Captures the id instead of the room. A party that is gone by then yields an empty list, and
    // nobody is told.
    AfterAnswer([&servers, roomId] {
        const Room* party = servers.Rooms.Find(OfParty, roomId);
        // The conditional yields a copy of the list, which lasts as long as the loop.
        for (const int64_t id : party ? party->Members : Ids()) {
            if (Hero* member = servers.Realm.Find(id)) TellParty(*member);
        }
    });
}

// Refuses unknown characters, members, those who have blocked the inviter, and everybody once the
// room is full. A party also wants its guest in play and in no other party, while a group may
// invite who is offline. Open invitations don't count towards the capacity, which is why Join
// checks it again.
bool CanBeInvited(Hero& hero, const Room& room, int64_t characterId) {
    Servers& servers = hero.Servers;
    const Character* character = servers.Accounts.FindCharacter(characterId);
    if (!character || Contains(room.Members, characterId) || Contains(character->Blocks, hero.Id) ||
        std::ssize(room.Members) >= room.Capacity())
        return false;
    return !room.IsParty() || (servers.Realm.Find(characterId) && !servers.Rooms.PartyOf(characterId));
}

// The invitation must be stored before this runs, since a party's notice takes its time from it.
void TellInvitation(Hero& invited, const Room& room) {
    GameGate& game = invited.Game;
    if (room.IsParty()) {
        invited.Tell(
            game.PartyGroup->OnPartyGroupInviteNotification,
            PartyGroupInvitation{RecordOf<PartyGroup>(room), room.InvitationOf(invited.Id)->RequestedAt});
    } else {
        invited.Tell(game.Group->OnGroupInviteNotification, GroupInvitation{RecordOf<Group>(room)});
    }
    // A resident has no game to answer with, so its own code accepts for it. For other guests this
    // does nothing.
    HearInvitation(invited, room.Category, room.Id);
}

// Code and Record are deduced from the answer's fields, so one function serves both families. The
// room comes by value because Found writes the id, the texts and the first member into it.
template <class Code, class Record>
void Create(Hero& hero, Room room, const Ids& invited, Code& result, std::optional<Record>& record,
            Ids& failed) {
    // The codes are carried over by number, so the group's enum has to keep the same numbers as
    // the party's.
    result = Code(Found(hero, room));
    if (result != Code::Success) return;
    record = RecordOf<Record>(room);
    // Where Invite refuses altogether, all of the invited are reported as failed, but the new room
    // stands.
    failed = Invite(hero, room.Category, room.Id, invited).value_or(invited);
}

// What is absent stays.
template <class Code, class Record>
void Update(Hero& hero, ChatCategory category, int64_t roomId, const std::optional<std::string>& name,
            const std::optional<std::string>& comment, std::optional<int64_t> iconId,
            std::optional<PartyGroupRecruitmentState> recruitment, Code& result,
            std::optional<Record>& record) {
    Room* room = OwnRoom(hero, category, roomId);
    // Stands as the answer where there is no such room or the hero isn't in it.
    result = Code::Failure;
    if (!room) return;
    // The changes go into a copy, so a refused text leaves the shared room as it was. The copy
    // replaces it whole inside the change.
    Room updated = *room;
    updated.Name = name.value_or(room->Name);
    updated.Comment = comment.value_or(room->Comment);
    updated.IconId = iconId.value_or(room->IconId);
    updated.Recruitment = recruitment.value_or(room->Recruitment);
    // Looks at the whole copy, so an icon, comment or name that the request left out is checked
    // again too.
    result = Code(CheckTexts(hero.Servers.Menus, updated));
    if (result == Code::Success && !hero.Servers.Rooms.Change([&] { *room = updated; }))
        result = Code::Failure;
    if (result != Code::Success) return;
    record = RecordOf<Record>(updated);
    TellMembers(hero.Servers, category, roomId);
}

// Makes the invitation handler for one category, as a template because the type of the result code
// is the family's. A list from Invite is a success even if everybody on it was refused; no list is
// a failure, and all the ids go back as failed.
auto Invites(ChatCategory category) {
    return [category]<class Code>(Hero& hero, int64_t roomId, const Ids& invited, Code& result, Ids& failed) {
        const std::optional<Ids> refused = Invite(hero, category, roomId, invited);
        result = refused ? Code::Success : Code::Failure;
        failed = refused.value_or(invited);
    };
}

// The flag tells accepting an invitation from walking into an open party. Groups are registered
// with the first way only.
auto Joins(ChatCategory category, bool wasInvited) {
    return [=]<class Code>(Hero& hero, int64_t roomId, Code& result, auto& record) {
        result = Code(Join(hero, category, roomId, wasInvited));
        // Looked up after the join, so that the record counts the newcomer.
        if (result == Code::Success) Fill(record, hero.Servers.Rooms.Find(category, roomId));
    };
}

auto Leaves(ChatCategory category) {
    return [category](Hero& hero, int64_t roomId, int64_t& result) {
        result = Leave(hero, category, roomId) ? 0 : Refused;
    };
}

// Registers the party requests and queries. A request handler gets the hero, then the values sent,
// then references to the fields of the answer, which is why the tail of the parameters can be
// handed on unopened.
void AnswerParties(Servers& servers) {
    auto& family = *servers.Game.PartyGroup;
    family.SendPartyGroupCreateRequest.Serve(
        [](Hero& hero, const std::string& name, const std::string& comment, int64_t iconId,
           const Ids& invited, PartyGroupRecruitmentState recruitment, auto&... answer) {
            Create(hero,
                   {.Category = OfParty,
                    .Name = name,
                    .Comment = comment,
                    .IconId = iconId,
                    .Recruitment = recruitment},
                   invited, answer...);
        });
    // The pack holds the room id, four optional values, the result and the record, in the order of
    // Update's parameters. Moving one there breaks this call.
    family.SendPartyGroupUpdateRequest.Serve(
        [](Hero& hero, auto&... rest) { Update(hero, OfParty, rest...); });
    family.SendPartyGroupInviteRequest.Serve(Invites(OfParty));
    family.SendPartyGroupInvitationAcceptRequest.Serve(Joins(OfParty, true));
    family.SendPartyGroupJoinRequest.Serve(Joins(OfParty, false));
    family.SendPartyGroupLeaveRequest.Serve(Leaves(OfParty));
    family.SendPartyGroupInvitationRejectRequest.Serve(
        [](Hero& hero, const std::vector<PartyGroupInvitationRejectionRequest>& rejections) {
            Rooms& rooms = hero.Servers.Rooms;
            // The answer has no code: an invitation that could not be removed lapses.
            (void)rooms.Change([&] {
                for (const auto& rejection : rejections) {
                    // The id of a party that is gone is skipped, and the other rejections still
                    // count.
                    if (Room* party = rooms.Find(OfParty, rejection.PartyGroupId)) Uninvite(*party, hero.Id);
                }
            });
        });

    // No party is a success without the record.
    const auto describe = [](const Room* party, auto& answer) {
        if (party) answer = {Present(RecordOf<PartyGroup>(*party)), party->Members};
    };
    Api& api = servers.Api;
    api.Answer<PartyGroupGet>([&servers, describe](const auto& asked, auto& answer) {
        describe(servers.Rooms.PartyOf(asked.CharacterId), answer);
        // The error depends on the character, not on the party: a known character without a party
        // is no error.
        return servers.Accounts.FindCharacter(asked.CharacterId) ? Api::NoError : Api::NoCharacter;
    });
    api.Answer<PartyGroupDetailGet>([&servers, describe](const auto& asked, auto& answer) {
        describe(servers.Rooms.Find(OfParty, asked.PartyGroupId), answer);
    });
    // Invitations are kept in the rooms and not with the character, so all rooms have to be
    // searched.
    api.Answer<PartyGroupInvitationList>([&servers](Character& character, const auto&, auto& answer) {
        for (const Room& room : servers.Rooms.All()) {
            if (const auto* invitation = room.IsParty() ? room.InvitationOf(character.Id) : nullptr)
                answer.PartyGroupInvitations->push_back(
                    {RecordOf<PartyGroup>(room), invitation->RequestedAt});
        }
    });
    // After each id comes first whether it is in a party, then whether it is in play.
    api.Answer<PartyGroupMemberCandidateStatusList>([&servers](Character&, const auto& asked, auto& answer) {
        for (const int64_t id : asked.TargetCharacterIds)
            answer.Statuses->push_back(
                {id, servers.Rooms.PartyOf(id) != nullptr, servers.Realm.Find(id) != nullptr});
    });
}

void AnswerGroups(Servers& servers) {
    auto& family = *servers.Game.Group;
    family.SendGroupCreateRequest.Serve([](Hero& hero, const std::string& name, const std::string& comment,
                                           int64_t iconId, const Ids& invited, auto&... answer) {
        Create(hero, {.Category = OfGroup, .Name = name, .Comment = comment, .IconId = iconId}, invited,
               answer...);
    });
    family.SendGroupUpdateRequest.Serve(
        [](Hero& hero, int64_t id, auto& name, auto& comment, auto& iconId, auto&... answer) {
            // Groups send no recruitment state. The empty value holds its place among the
            // parameters, and the room keeps what it had.
            Update(hero, OfGroup, id, name, comment, iconId, std::nullopt, answer...);
        });
    family.SendGroupInviteRequest.Serve(Invites(OfGroup));
    family.SendGroupInvitationAcceptRequest.Serve(Joins(OfGroup, true));
    family.SendGroupLeaveRequest.Serve(Leaves(OfGroup));
    // The result is written only on failure. Rejecting without having an invitation is a success,
    // since there is nothing to remove.
    family.SendGroupInvitationRejectRequest.Serve(
        [](Hero& hero, int64_t id, GroupInvitationRejectResultCode& result) {
            Room* group = hero.Servers.Rooms.Find(OfGroup, id);
            if (!group) {
                result = GroupInvitationRejectResultCode::NotExistsGroup;
            } else if (!hero.Servers.Rooms.Change([&] { Uninvite(*group, hero.Id); })) {
                result = GroupInvitationRejectResultCode::Failure;
            }
        });

    Api& api = servers.Api;
    api.Answer<GroupGet>([&servers](const auto& asked, auto& answer) {
        if (const Room* group = servers.Rooms.Find(OfGroup, asked.GroupId))
            answer = {Present(RecordOf<Group>(*group)), group->Members};
    });
    api.Answer<GroupList>([&servers](Character& character, const auto&, auto& answer) {
        for (const Room* group : servers.Rooms.Of(OfGroup, character.Id))
            answer.Groups->push_back(RecordOf<Group>(*group));
    });
    api.Answer<GroupInvitationList>([&servers](Character& character, const auto&, auto& answer) {
        for (const Room& room : servers.Rooms.All()) {
            if (room.Category == OfGroup && room.InvitationOf(character.Id))
                answer.GroupInvitations->push_back({RecordOf<Group>(room)});
        }
    });
}

}

// Founds a room with the hero as its first member. The limit is checked before the texts, which
// decides the code where both are wrong. The caller's room is altered on the way: its comment
// comes back masked.
PartyGroupCreateResultCode Found(Hero& hero, Room& room) {
    using Code = PartyGroupCreateResultCode;
    Servers& servers = hero.Servers;
    if (!MayJoinAnother(servers, room.Category, hero.Id)) return Code::CharacterReachLimit;
    if (const Code code = CheckTexts(servers.Menus, room); code != Code::Success) return code;
    room.Members = {hero.Id};
    // Add hands out the id, which is written back into the caller's room for the notice below and
    // for invitations.
    if (!servers.Rooms.Change([&] { room.Id = servers.Rooms.Add(room); })) return Code::Failure;
    TellMembers(servers, room.Category, room.Id);
    return Code::Success;
}

// Sorts the ids into those who can be invited and those who can't, then stores all the invitations
// in one change. An empty list means that everybody was invited; nothing means that the hero isn't
// in the room or that the change failed.
std::optional<Ids> Invite(Hero& hero, ChatCategory category, int64_t roomId, const Ids& characterIds) {
    Servers& servers = hero.Servers;
    Room* room = OwnRoom(hero, category, roomId);
    if (!room) return std::nullopt;
    Ids invited, failed;
    for (const int64_t id : characterIds) {
        // A repeated guest is invited once. With 5, 5 and 7, of whom 7 has blocked the hero, 5 is
        // invited once and 7 is answered as failed.
        if (!Contains(invited, id)) (CanBeInvited(hero, *room, id) ? invited : failed).push_back(id);
    }
    const auto invite = [&] {
        for (const int64_t id : invited) {
            // The former invitation goes first, so that a guest has at most one for a room, with
            // the latest time.
            Uninvite(*room, id);
            room->Invitations.push_back({id, Now()});
        }
    };
    // With nobody left to invite nothing is changed, and the answer is still the list of the
    // refused.
    if (!invited.empty() && !servers.Rooms.Change(invite)) return std::nullopt;
    AfterAnswer([&servers, category, roomId, invited] {
        for (const int64_t id : invited) {
            if (Hero* guest = servers.Realm.Find(id))
                TellInvitation(*guest, *servers.Rooms.Find(category, roomId));
        }
    });
    return failed;
}

// Checks the room, the hero's limit, the right to enter and the free places, in this order, and
// answers with the first that fails.
PartyGroupJoinResultCode Join(Hero& hero, ChatCategory category, int64_t roomId, bool wasInvited) {
    using Code = PartyGroupJoinResultCode;
    Servers& servers = hero.Servers;
    Room* room = servers.Rooms.Find(category, roomId);
    if (!room) return Code::NotExistsPartyGroup;
    if (!MayJoinAnother(servers, category, hero.Id)) return Code::CharacterReachLimit;
    // It has lapsed. The party may go on.
    if (wasInvited && !room->InvitationOf(hero.Id)) return Code::Failure;
    if (!wasInvited && room->Recruitment != PartyGroupRecruitmentState::DirectJoin) return Code::NotAllowJoin;
    // Others may have taken the last place since the invitation was sent.
    if (std::ssize(room->Members) >= room->Capacity()) return Code::PartyGroupReachLimit;
    const bool isSaved = servers.Rooms.Change([&] {
        // Goes in the same change as the joining. An invitation left behind could be accepted
        // again and list the member twice.
        Uninvite(*room, hero.Id);
        room->Members.push_back(hero.Id);
    });
    if (!isSaved) return Code::Failure;
    TellMembers(servers, category, roomId);
    AnnounceInRoom(hero, category, roomId, "{0}が参加しました");
    return Code::Success;
}

bool Leave(Hero& hero, ChatCategory category, int64_t roomId) {
    Servers& servers = hero.Servers;
    Room* room = OwnRoom(hero, category, roomId);
    if (!room || !servers.Rooms.Change([&] { std::erase(room->Members, hero.Id); })) return false;
    AnnounceInRoom(hero, category, roomId, "{0}が脱退しました");
    // Has to follow the change, because the residents judge by who is left in the room.
    HearLeaving(servers, category, roomId);
    if (category != OfParty) return true;
    // TellMembers reaches only those who are still in the party, so the leaver gets a notice of
    // its own, with an empty list.
    AfterAnswer(
        [&hero, roomId] { hero.Tell(hero.Game.PartyGroup->OnPartyGroupMembersNotification, roomId, Ids()); });
    TellMembers(servers, category, roomId);
    return true;
}

// Sends nothing to who is in no party. TellMembers uses it for each member as well.
void TellParty(Hero& hero) {
    if (const Room* party = hero.Servers.Rooms.PartyOf(hero.Id))
        hero.Tell(hero.Game.PartyGroup->OnPartyGroupMembersNotification, party->Id, party->Members);
}

void AnswerCircles(Servers& servers) {
    AnswerParties(servers);
    AnswerGroups(servers);
}

}
