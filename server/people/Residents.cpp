/*
 * Moves the residents, characters from the menus that stand in the world with no player behind
 * them. BringResidents puts them in play; from then on they act when somebody arrives, posts,
 * invites or leaves, and the recruiters also by a timer. What is heard goes through Soon, which
 * waits a little, looks the resident up again and then runs the act. They post, invite, join and
 * leave by the functions that serve players, so their own posts may be heard as well, and Answer
 * must drop those.
 */
#include "server/people/Residents.h"

#include <algorithm>

#include "server/belongings/Decks.h"
#include "server/belongings/Looks.h"
#include "server/belongings/NewCharacter.h"
#include "server/content/Menus.h"
#include "server/field/Realm.h"
#include "server/field/Teleport.h"
#include "server/people/Chat.h"
#include "server/people/Circles.h"

namespace Server {

namespace {

using Resident = Menus::Resident;
using Act = std::function<void(Hero&, const Resident&)>;

// Gathers the choices by question but compares only with the last answer, so choices of one
// question must stand side by side. If a and b belong to one question and c to another, the order
// a, b, c gives two answers, while a, c, b gives three.
std::vector<ProfileAnswer> AnswersOf(const Resident& resident) {
    std::vector<ProfileAnswer> answers;
    for (const int32_t id : resident.Answers) {
        const int64_t question = Platform::Need(Rows().ProfileAnswerTable->Find(id)).questionId;
        if (answers.empty() || answers.back().MasterProfileQuestionId != question)
            answers.push_back({question, {}});
        answers.back().ProfileAnswerChoices.push_back({id});
    }
    return answers;
}

constexpr double Hesitation = 2;  // seconds
// Games list a call for half an hour.
constexpr int64_t CallEvery = 20 * 60;  // seconds

// Null for anybody else.
const Resident* ResidentOf(Servers& servers, int64_t id) {
    return servers.Realm.Find(id) ? FirstWith(servers.Menus.Residents, &Resident::Id, id) : nullptr;
}

// Does nothing for who is no resident. They never leave their area, whose life is therefore theirs.
void Soon(Servers& servers, int64_t id, Act act) {
    if (!ResidentOf(servers, id)) return;
    // Tied to the life of the area where the resident stands. The resident is looked up once more
    // when the time comes, as it may be out of play by then.
    servers.Timers.After(Hesitation, servers.Realm.Find(id)->Whereabouts->Life, [&servers, id, act] {
        if (const Resident* resident = ResidentOf(servers, id)) act(*servers.Realm.Find(id), *resident);
    });
}

// They answer players only, or they would answer each other for ever.
void Answer(Hero& poster, const Ids& hearers, Act act) {
    if (!poster.GameLink) return;
    for (const int64_t id : hearers) Soon(poster.Servers, id, act);
}

// Where players can talk to each other, the residents don't butt in.
bool IsAlone(const Hero& poster, const auto& heroes) {
    // The form &*other gives the address for plain and for owning pointers, so lists of either
    // kind will do. Who has no GameLink doesn't count as company.
    return std::ranges::none_of(heroes,
                                [&](const auto& other) { return &*other != &poster && other->GameLink; });
}

Ids ResidentsWho(const Servers& servers, Menus::Role role) {
    Ids ids;
    for (const Resident& resident : servers.Menus.Residents) {
        if (resident.Role == role) ids.push_back(resident.Id);
    }
    return ids;
}

// Somebody is always looking for companions.
void CallForCompanions(Hero& hero, const Resident& resident) {
    Recruit(hero, Post::Saying(resident.Comment), PartyGroupRecruitmentState::DirectJoin);
    // Each call plans the next one 20 minutes on, ten before the games would drop it from their
    // lists.
    hero.NextWhim.Start(hero.Servers.Timers, CallEvery, [&hero] {
        if (const Resident* caller = ResidentOf(hero.Servers, hero.Id)) CallForCompanions(hero, *caller);
    });
}

// Whoever arrives hears the last call as the others have heard it.
void RepeatCall(Hero& hero, const Resident& resident, int64_t newcomerId) {
    // Posts are timed in milliseconds but CallEvery in seconds, hence the factor: after 1,200,000
    // ms a new call goes out. A repeated call does not move the timer.
    if (!hero.LastWorldPostAt || Now() >= *hero.LastWorldPostAt + 1000 * CallEvery)
        return CallForCompanions(hero, resident);
    Recruit(hero, Post::Saying(resident.Comment), PartyGroupRecruitmentState::DirectJoin, newcomerId);
}

// The id of the party or group that it keeps, which it founds where it has none.
int64_t CircleOf(Hero& hero, const Resident& resident, ChatCategory category) {
    for (const Room* room : hero.Servers.Rooms.Of(category, hero.Id)) {
        // A resident can also be a guest in circles of others. Its own is the one where it stands
        // first, since Found puts the founder there and Join appends at the end.
        if (room->Members[0] == hero.Id) return room->Id;
    }
    Room room{.Category = category,
              .Name = resident.Circle,
              .Comment = resident.Comment,
              .IconId = Parameters().GetId("DEFAULT_GROUP_ICON"),
              .Recruitment = PartyGroupRecruitmentState::DirectJoin};
    // Writes the new id into the room, which is what the caller gets.
    Found(hero, room);
    return room.Id;
}

// Each role greets in its own way: a talker writes directly, a host invites into its group, and a
// recruiter invites into its party and calls besides.
void Welcome(Hero& hero, const Resident& resident, int64_t newcomerId) {
    switch (resident.Role) {
        case Menus::Role::Talker:
            if (const auto roomId = OpenDirectRoom(hero, newcomerId))
                PostInRoom(hero, ChatCategory::Direct, *roomId, Post::Saying(resident.Comment));
            break;
        case Menus::Role::Host:
            Invite(hero, ChatCategory::Group, CircleOf(hero, resident, ChatCategory::Group), {newcomerId});
            break;
        case Menus::Role::Recruiter:
            Invite(hero, ChatCategory::PartyGroup, CircleOf(hero, resident, ChatCategory::PartyGroup),
                   {newcomerId});
            RepeatCall(hero, resident, newcomerId);
            break;
    }
}

}

Hero& AddPuppet(Servers& servers, int64_t id, const std::string& name, Race race) {
    Account& account = servers.Accounts.AddUnkept();
    // Picks by the remainder of the id, so a puppet looks the same at each start as long as the
    // tables do: id 17 in a table of 5 gets the item at index 2. The tables must not be empty.
    const auto pick = [id](const auto& table) { return table->items[size_t(id) % table->items.size()].ID; };
    const Data::MasterDataTable& rows = Rows();
    Character& character =
        AddCharacter(account, servers.Menus, id, name, race,
                     {pick(rows.FaceStyleTable), pick(rows.ExcelEyeColorTable), pick(rows.ExcelHairTable),
                      pick(rows.ExcelHairColorTable), pick(rows.ExcelSkinColorTable)});
    SkipTutorial(character);
    character.SearchCode = std::to_string(id);
    // Filled up with zeros to 13 digits, so id 42 gets 0000000000042. The id must not have more
    // digits than that.
    character.SearchCode.insert(0, 13 - character.SearchCode.size(), '0');
    return servers.Realm.Add(account, character);
}

void BringResidents(Servers& servers) {
    for (const Resident& resident : servers.Menus.Residents) {
        // Who is already in play is left alone, so this can be called again.
        if (servers.Realm.Find(resident.Id)) continue;
        Hero& hero = AddPuppet(servers, resident.Id, resident.Name, resident.Race);
        for (AvatarSet& set : hero.Character.AvatarSets) SetBody(set, resident.Race, resident.Shape);
        hero.Character.Comment = resident.Comment;
        hero.Character.Answers = AnswersOf(resident);
        // The job has to be there before it is made the current one and its level is set.
        if (!hero.Character.FindJob(resident.Job)) AddJob(hero.Character, resident.Job);
        hero.Character.JobId = resident.Job;
        hero.Character.JobOf(resident.Job).Level = resident.Level;
        // Right of the middle it faces left, otherwise right, and so looks towards the middle.
        Teleport(hero, {servers.Realm.SharedArea(Parameters().DefaultMasterAreaId(), resident.Channel),
                        PositionAt(resident.At, resident.At.x > 0 ? Angle::Left : Angle::Right)});
        // Founded at once, so that there is an open party to join before anybody has been greeted.
        if (resident.Role == Menus::Role::Recruiter) CircleOf(hero, resident, ChatCategory::PartyGroup);
    }
}

void Greet(Hero& arrived) {
    Servers& servers = arrived.Servers;
    Character& character = arrived.Character;
    // Returns without marking the arrival while a link or the area is missing, so that a later
    // call can still greet.
    if (arrived.HasBeenMet || character.IsInTutorial() || !arrived.ChatLink || !arrived.Area) return;
    // WasGreeted belongs to the character and HasBeenMet to the hero in play. The full welcome by
    // all residents comes once; at later arrivals only the recruiters call.
    if (character.WasGreeted) {
        Answer(arrived, ResidentsWho(servers, Menus::Role::Recruiter),
               [id = arrived.Id](Hero& hero, const Resident& resident) { RepeatCall(hero, resident, id); });
    } else {
        Ids present;
        for (const Resident& resident : servers.Menus.Residents) {
            if (servers.Realm.Find(resident.Id)) present.push_back(resident.Id);
        }
        // Without residents in play, or where the change fails, nothing is marked, and the next
        // call tries again.
        if (present.empty() || !arrived.Change([&] { character.WasGreeted = true; })) return;
        // The act gets the id and not the hero, who may be gone when the wait is over.
        Answer(arrived, present,
               [id = arrived.Id](Hero& hero, const Resident& resident) { Welcome(hero, resident, id); });
    }
    arrived.HasBeenMet = true;
}

void HearInArea(Hero& poster) {
    if (!poster.Area || !IsAlone(poster, poster.Area->Heroes)) return;
    Ids hearers = ResidentsWho(poster.Servers, Menus::Role::Talker);
    // Leaves the talkers who stand in the poster's own area.
    std::erase_if(hearers, [&](int64_t id) { return !poster.Area->FindHero(id); });
    Answer(poster, hearers,
           [](Hero& hero, const Resident& resident) { PostInArea(hero, Post::Saying(resident.Reply)); });
}

void HearInWorld(Hero& poster) {
    if (!IsAlone(poster, poster.Servers.Realm.Heroes())) return;
    Answer(poster, ResidentsWho(poster.Servers, Menus::Role::Talker),
           [](Hero& hero, const Resident& resident) { PostToWorld(hero, Post::Saying(resident.Reply)); });
}

// Here residents of any role reply if they are members, even with other players in the room. The
// room must exist.
void HearInRoom(Hero& poster, ChatCategory category, int64_t roomId) {
    Answer(poster, poster.Servers.Rooms.Find(category, roomId)->Members,
           [=](Hero& hero, const Resident& resident) {
               PostInRoom(hero, category, roomId, Post::Saying(resident.Reply));
           });
}

// Called for each guest who is told of an invitation; Soon drops those who are no residents.
void HearInvitation(Hero& invited, ChatCategory category, int64_t roomId) {
    Soon(invited.Servers, invited.Id, [=](Hero& hero, const Resident& resident) {
        Join(hero, category, roomId, true);
        if (category == ChatCategory::PartyGroup)
            PostInRoom(hero, category, roomId, Post::Saying(resident.StaysHome));
    });
}

// They leave with the last player, or they would soon have no room for another invitation.
void HearLeaving(Servers& servers, ChatCategory category, int64_t roomId) {
    const Room* room = servers.Rooms.Find(category, roomId);
    if (!room || !std::ranges::all_of(room->Members, [&](int64_t id) { return ResidentOf(servers, id); }))
        return;
    // The one role that keeps a circle of this kind open for others.
    const Menus::Role keeper = room->IsParty() ? Menus::Role::Recruiter : Menus::Role::Host;
    for (const int64_t id : room->Members) {
        Soon(servers, id, [=](Hero& hero, const Resident& resident) {
            // The keeper stays in the circle it founded, and the others go. The role is tested
            // first because CircleOf founds a circle for who has none. Each Leave leads back here
            // and may plan a second act for the same resident, which then finds itself no member
            // and does nothing.
            if (resident.Role != keeper || CircleOf(hero, resident, category) != roomId)
                Leave(hero, category, roomId);
        });
    }
}

}
