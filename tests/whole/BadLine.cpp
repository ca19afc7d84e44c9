/*
 * Puts a bad connection between a test and the servers: while it lasts, HTTP answers come after a
 * random delay, and a request for a list may set off a change to that very list while its answer
 * is under way. Begin installs the hook and creates the token _isBad, which the hook checks and
 * which the timers are given. End drops the token and lets time pass until what was under way has
 * come. Whatever is chosen here is drawn from the Monkey, and both ways to bring news pass through
 * Bring.
 */
#include "tests/whole/BadLine.h"

#include "data/masterdata/AllTables.h"
#include "platform/core/Format.h"
#include "server/field/Realm.h"
#include "server/people/Circles.h"
#include "tests/Fixtures.h"

using namespace Platform;
using Types::ChatCategory, Types::ItemCategory;

namespace {

// In seconds. News are mostly the faster ones.
constexpr double LongestAnswer = 2.5, LongestStall = 1;
// Without this limit End would wait forever for a chat link that does not come back.
constexpr int LongestChatBreak = 60;

}

BadLine::BadLine(Server::Servers& servers, Monkey& monkey, int64_t characterId)
    : _servers(servers), _monkey(monkey), _player(characterId) {
    for (const char* name : {"ソラ", "ユキ", "レン"}) _others.push_back(servers.Stage.AddPlayer(name, 1));
    const auto& rows = Server::Rows();
    // Keeps a reference to the table's items and draws the row when the news come, so the tables
    // must outlive this object.
    const auto any = [this](ItemCategory category, const auto& table) {
        return [=, this, &items = table->items] { Give(category, _monkey.AnyOf(items).ID, 1); };
    };
    const auto grow = [this] { Give(ItemCategory::Exp, 0, 50 * (1 + _monkey.Below(40))); };
    _newsOf = {
        {"/character/weapon/list", any(ItemCategory::Weapon, rows.WeaponTable)},
        {"/character/armor/list", any(ItemCategory::Armor, rows.ExcelArmorTable)},
        {"/character/accessory/list", any(ItemCategory::Accessory, rows.ExcelAccessoryTable)},
        {"/character/food/list", any(ItemCategory::Food, rows.ExcelFoodTable)},
        {"/character/food_material/list", any(ItemCategory::FoodMaterial, rows.ExcelFoodMaterialTable)},
        {"/character/food_recipe/list", any(ItemCategory::FoodRecipe, rows.ExcelFoodRecipeTable)},
        {"/character/experience_material/list",
         any(ItemCategory::ExperienceMaterial, rows.ExperienceMaterialTable)},
        {"/ticket/list", any(ItemCategory::Ticket, rows.TicketTable)},
        {"/guild_coin/get", [this] { Give(ItemCategory::GuildCoin, 0, 100); }},
        {"/purchase/balance", [this] { Give(ItemCategory::RozizIvuvo, 0, 10); }},
        {"/character/job/list", grow},
        {"/mission/player/list", grow},
        {"/mission/search", grow},
        {"/group/invitation/list", [this] { Invite(ChatCategory::Group); }},
        {"/party_group/invitation/list", [this] { Invite(ChatCategory::PartyGroup); }},
        {"/chat/direct/list",
         [this] {
             // Whoever the player has blocked does not write. There is no second draw, so this
             // news is then left out.
             const int64_t other = _monkey.AnyOf(_others);
             if (!Server::Contains(_servers.Stage.Of(_player).Blocks, other))
                 _servers.Stage.WriteTo(other, _player, "やあ");
         }},
        {"/quest/group/list",
         [this] {
             const Server::Hero* const hero = _servers.Realm.Find(_player);
             if (hero && hero->Area && hero->Quest && hero->Quest->IsInPlay())
                 _servers.Stage.WinQuest(_player);
         }},
        {"", [this] { BreakChat(); }},
    };
}

void BadLine::Begin() {
    _monkey.Note("the line is bad");
    _isBad = std::make_shared<char>();
    _servers.Tell(Format("game lag {0}\nchat lag {0}", LongestStall));
    // Once End has cleared the token, the hook lets each answer pass undelayed.
    _servers.Http.Spoil([this](const Server::HttpRequest& request, Server::HttpAnswer& answer) {
        const auto isBelow = [&](const char* place) { return request.Path.starts_with(place); };
        if (!_isBad || isBelow("/content") || isBelow("/guide") || isBelow("/status")) return;
        answer.Delay = LongestAnswer * _monkey.Below(100) / 100;
        // Cuts off "/api" if it is there, so "/api/ticket/list" is looked up as "/ticket/list".
        const auto news = _newsOf.find(request.Path.substr(isBelow("/api") ? 4 : 0));
        // A share below one of the answer's own delay, so that the news are due no later than the
        // answer: 2 s and a draw of 50 bring them after 1 s.
        if (news != _newsOf.end())
            _servers.Timers.After(answer.Delay * _monkey.Below(100) / 100, _isBad,
                                  [this, &bring = news->second] { Bring(bring); });
    });
}

void BadLine::End() {
    _isBad = nullptr;
    _servers.Forget();
    const auto isChatAway = [this] {
        const Server::Hero* const hero = _servers.Realm.Find(_player);
        return hero && hero->GameLink && !hero->ChatLink;
    };
    // Ends as soon as the link is back, and at once for a player who is not in the game.
    for (int i = 0; i < LongestChatBreak && isChatAway(); ++i) Fixtures::Pass(1, 0.1);
    // 10 seconds, four times the longest delay that Begin and BreakChat give.
    Fixtures::Pass(4 * LongestAnswer, 0.1);
}

void BadLine::BringNews() { Bring(std::next(_newsOf.begin(), _monkey.Below(int(_newsOf.size())))->second); }

void BadLine::Bring(const std::function<void()>& news) {
    // Before the login nobody is told anything, nor given.
    const Server::Hero* const hero = _servers.Realm.Find(_player);
    if (hero && hero->GameLink) news();
}

void BadLine::BreakChat() {
    _monkey.Note("the line to the chat server breaks");
    _servers.Tell("chat hang-up");
    _servers.Timers.After(LongestAnswer, _isBad,
                          [this] { _servers.Tell(Format("chat lag {0}", LongestStall)); });
}

void BadLine::Give(ItemCategory category, int64_t masterId, int amount) {
    _monkey.Note(Format("the player gets {0} {1}", category, masterId));
    _servers.Stage.Give(_player, category, masterId, amount);
}

void BadLine::Invite(ChatCategory category) {
    const int64_t other = _monkey.AnyOf(_others);
    Server::Hero& hero = Need(_servers.Realm.Find(other));
    // Read before Found, because it also decides below whose Id is used: that of the first room he
    // has, or that of the new one.
    const auto rooms = _servers.Rooms.Of(category, other);
    Server::Room room{.Category = category, .Name = "輪"};
    if (rooms.empty()) Server::Found(hero, room);
    _monkey.Note(Format("{0} invites to a {1}", other, category));
    Server::Invite(hero, category, rooms.empty() ? room.Id : rooms[0]->Id, {_player});
}
