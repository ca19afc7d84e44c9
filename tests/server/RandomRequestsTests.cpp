/*
 * Plays two guests who send the servers a long run of requests with invented arguments, and passes
 * if nothing was logged and no guest's coins fell below zero. The protocol tables take AtRandom as
 * their template argument, so constructing one collects a maker for each usable request.
 * RequestsOf ties these makers to a guest's connections, and Fill invents the arguments only when
 * a maker runs. Fill draws on s_numbers, which must therefore be filled before anything is sent.
 */
#include "platform/frame/Random.h"
#include "server/field/Realm.h"
#include "server/people/Rooms.h"
#include "tests/data/LogLines.h"
#include "tests/server/Guest.h"

namespace Random = Platform::Random;

namespace {

// Numbers that mean something to the servers just now, and some that never do.
std::vector<int64_t> s_numbers;

// Returns a copy of one item. The list must not be empty, and the index relies on Range leaving
// out its upper bound: three items give 0, 1 or 2.
template <class List>
auto AnyOf(const List& list) {
    return list[size_t(Random::Range(0, int32_t(std::size(list))))];
}

// The type picks the branch at compile time. Fields, list items and optional contents call Fill
// again, so nested values are filled to the bottom. Strings need a branch of their own, or they
// would end up in the numeric cast at the end.
template <class T>
void Fill(T& value) {
    if constexpr (Platform::HasFields<T>) {
        Platform::EachField(value, [](const char*, auto& field) { Fill(field); });
    } else if constexpr (Platform::Enumeration<T>) {
        value = Server::Roll(90) ? AnyOf(Platform::Values<T>()) : T(AnyOf(s_numbers));
    } else if constexpr (std::is_same_v<T, std::string>) {
        constexpr const char* texts[] = {
            "", "なまえ", "ばか", "\xFF\xFE", R"({"message":"やあ"})", R"({"stamp_id":1})"};
        value = AnyOf(texts);
    } else if constexpr (std::is_floating_point_v<T>) {
        value = Random::Range(-12.0f, 12.0f);
    } else if constexpr (requires { value.emplace_back(); }) {
        for (int32_t count = Random::Range(0, 3); count > 0; --count) Fill(value.emplace_back());
    } else if constexpr (requires { value.has_value(); }) {
        if (Server::Roll(70)) Fill(value.emplace());
    } else {
        // The cast may cut a number down: in an int32_t, INT64_MAX becomes -1 and INT64_MIN
        // becomes 0.
        value = T(Server::Roll(50) ? Random::Range(0, 5) : AnyOf(s_numbers));
    }
}

// A reading of the families' tables in which every request makes itself up.
struct AtRandom {
    struct Family {
        Family(std::string_view, uint32_t id) : Id(id) {}
        const uint32_t Id;
        std::vector<std::function<Network::CircularBuffer()>> Makers;
    };
    template <class Arguments, class Results>
    struct Request;
    template <class... Arguments, class Results>
    struct Request<void(Arguments...), Results> {
        Request(Family& family, std::string_view name) {
            // These would end the visit.
            if (name == "CharacterSelect" || name == "Authentication") return;
            family.Makers.push_back([functionId = Network::FunctionId(name, "_Request")] {
                std::tuple<Arguments...> arguments;
                const int64_t requestId = 1;
                return std::apply(
                    [&](auto&... each) {
                        // Fills the arguments from left to right and yields the encoded message.
                        // For a request without arguments only Encode is left of the fold.
                        return (Fill(each), ..., Network::Encode(functionId, &requestId, each...));
                    },
                    arguments);
            });
        }
    };
    // Takes the same constructor arguments as Request but registers nothing, so these entries of a
    // table add no makers.
    template <class...>
    struct Unused {
        Unused(Family&, std::string_view) {}
    };
    template <class Results>
    using AnswerOnly = Unused<Results>;
    template <class Fields>
    using Notification = Unused<Fields>;
    template <class Fields, class Answer>
    using ServerRequest = Unused<Fields, Answer>;
};

std::vector<std::function<void()>> RequestsOf(Guest& guest) {
    std::vector<std::function<void()>> requests;
    const auto add = [&](const AtRandom::Family& table, Wire::Family& family) {
        // The maker is copied because the table is a temporary. The family is only referred to, so
        // the guest must outlive the list.
        for (const auto& make : table.Makers) requests.push_back([make, &family] { family.Send(make()); });
    };
#define ADD(Name) add(Network::Families::Name##Protocol<AtRandom>(), guest.Name);
    EACH(ADD, GAME_FAMILIES)
    EACH(ADD, GUEST_CHAT_FAMILIES)
    return requests;
}

}

using ServersAtRandom = GuestTest;

TEST_F(ServersAtRandom, NoRequestAtAnyMomentUpsetsThem) {
    Stage().BringResidents();
    Guest* const guests[] = {&Enter(), &Enter("トマ")};
    const std::vector<std::function<void()>> requests[] = {RequestsOf(*guests[0]), RequestsOf(*guests[1])};
    for (const Guest* guest : guests) Stage().MarkAllCleared(guest->Id);
    const LogLines log;

    for (int round = 0; round < 80; ++round) {
        // Even rounds belong to the first guest and odd ones to the second, 40 each.
        const size_t who = size_t(round % 2);
        Guest& guest = *guests[who];
        const Server::Hero& hero = *servers->Realm.Find(guest.Id);
        // Rebuilt in every round from the hero's present surroundings, before the requests below
        // draw on it.
        s_numbers = {-1,        101,           901,           INT64_MAX,
                     INT64_MIN, guests[0]->Id, guests[1]->Id, AnyOf(Server::Rows().QuestTable->items).ID};
        // Entered twice, so that this id is drawn twice as often as a number listed once.
        s_numbers.insert(s_numbers.end(), 2, hero.Quest ? hero.Quest->Record.MasterQuestId : 202);
        for (const int64_t id : Stage().CreaturesAround(guest.Id)) s_numbers.push_back(id);
        for (const auto& point : hero.Whereabouts->Points) s_numbers.push_back(point.Id);
        for (const auto& warp : hero.Whereabouts->Warps) s_numbers.push_back(warp.Id);
        s_numbers.push_back(AnyOf(servers->Rooms.All()).Id);

        for (int i = 0; i < 12; ++i) AnyOf(requests[who])();
        // What would be too rare by chance.
        if (!hero.Area && Server::Roll(50)) guest.Teleport.SendLoadEndRequest(hero.TeleportId);
        guest.Skill.SendUseSkillRequest(Random::Range(1, 6), AnyOf(s_numbers));
        if (hero.Area && hero.IsAlive() && Server::Roll(5)) Stage().SetHp(guest.Id, 0);
        if (hero.Quest && Server::Roll(20))
            guest.Quest.SendQuestAdvanceStateRequest(hero.Quest->Record.MasterQuestId,
                                                     hero.Quest->Record.State);
        if (hero.Quest && hero.Quest->IsInPlay() && Server::Roll(5)) Stage().WinQuest(guest.Id);
        if (!hero.Quest && Server::Roll(20))
            guest.Quest.SendQuestAcceptRequest(AnyOf(Server::Rows().QuestTable->items).ID, {});
        Wire::Pass(0.2);
    }
    EXPECT_EQ(log.Text(), "");
    for (const Guest* guest : guests) EXPECT_GE(guest->Kept().GuildCoins, 0);
}
