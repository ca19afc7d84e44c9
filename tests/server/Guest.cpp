/*
 * Runs servers and their clients in one process, where time and network move on only while
 * StepUntil() steps them. A guest holds two links, one to the game and one to the chat, whose
 * families turn each incoming message into a word in the guest's shared notes; Heard() and Hears()
 * read these. The fixture owns the servers and the guests by name. Guests refer to the servers, so
 * they have to be destroyed first.
 */
#include "tests/server/Guest.h"

#include <filesystem>

#include "foundation/Reset.h"
#include "network/engine/Connection.h"
#include "network/engine/NetworkService.h"
#include "network/engine/Scheduler.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Random.h"
#include "platform/system/Web.h"
#include "server/battle/Hand.h"
#include "server/field/Realm.h"

using namespace Platform;
using namespace Types;
using ixengine::foundation::Engine;

namespace Wire {

// The condition is checked before each step and once more at the end, so one that already holds
// costs no step. The limit counts steps, not elapsed time: 0.08 makes two of 0.04.
bool StepUntil(const std::function<bool()>& condition, double seconds) {
    constexpr double step = 0.04;
    for (double passed = 0; passed < seconds && !condition(); passed += step) {
        Loop::Step(step);
        Engine::GetScheduler().Update(0);
    }
    return condition();
}

void Pass(double seconds) {
    StepUntil([] { return false; }, seconds);
}

// The function's number comes first and picks the reader, which takes the rest and gives the word
// to note. Bytes left over mean that reader and sender disagree about the layout, and fail the
// test. An unknown number makes at() throw.
void Family::ReceiveSendDataMessage(ixengine::network::channel::TransactionData& data) {
    const auto [functionId] = Network::Decode<uint32_t>(data.Payload);
    Notes->push_back(Readers.at(functionId)(data.Payload));
    EXPECT_EQ(data.Payload.GetUsedSize(), 0) << "after " << Notes->back();
}

}

struct Guest::Link {
    Link(const Server::Gate& gate, const Wire::Families& families, std::vector<std::string>& notes) {
        const auto service = std::make_shared<ixengine::network::connection::NetworkService>();
        Engine::GetScheduler().Add(TaskId, service, 0);
        Client = service->Connect(gate.Peer.EndPoint());
        Client->onException.Add([](const auto& error) { ADD_FAILURE() << Describe(error); }).Forever();
        // Notes is set before the contract is added, since a message may come in as soon as the
        // family is attached.
        for (const auto& family : families) {
            family->Notes = &notes;
            Client->AddContract("Guest" + family->Word, *family);
        }
        Wire::StepUntil([&] { return Client->IsEstablished(); });
    }
    ~Link() { Engine::GetScheduler().Remove(TaskId); }

    static inline int32_t s_lastTask = 5000;
    // A number of its own for each link, so that the destructor removes no other link's task.
    const int32_t TaskId = ++s_lastTask;
    std::shared_ptr<ixengine::network::connection::Client> Client;
};

// Members are set up in the order of their declaration: Token comes before _servers and so has to
// use the parameter. The families and the notes precede the links that point to them, and outlive
// them.
Guest::Guest(Server::Servers& servers, const Server::Account& account)
    : Token(servers.Accounts.NewSession(account)),
      _servers(servers),
      _game(new Link(servers.Game, _gameFamilies, _notes)),
      _chat(new Link(servers.Chat, _chatFamilies, _notes)) {
    Session.SendAuthenticationRequest(Token);
    ChatSession.SendAuthenticationRequest(Token);
}

// Defined here because unique_ptr needs the complete Link to delete it.
Guest::~Guest() = default;

std::string Guest::Heard() {
    Wire::Pass(0.08);
    std::string text;
    for (const std::string& note : std::exchange(_notes, {})) {
        // Walkers' moves are left out, so their number cannot change the text.
        if (note != "MoveUnit") text += (text.empty() ? "" : " ") + note;
    }
    return text;
}

bool Guest::Hears(const std::string& name, double seconds) {
    return Wire::StepUntil([&] { return Server::Contains(_notes, name); }, seconds);
}

// Each arrival adds one EndAppear, so more EndTeleport than EndAppear means a teleport waiting to
// be ended. After a login that is 1 against 0, after the arrival 1 against 1.
void Guest::Arrive() {
    Wire::StepUntil([&] {
        return Teleport.OnEndTeleportNotification.All.size() > Teleport.OnEndAppearNotification.All.size();
    });
    EXPECT_EQ(Teleport.SendLoadEndRequest(Teleport.OnEndTeleportNotification.Last()),
              TeleportResultCode::SUCCESS);
}

void Guest::WalkTo(GmclPosition to) {
    const GmclPosition from = _servers.Stage.PositionOf(Id);
    Move.SendBeginMoveUnitRequest(from, {to});
    Wire::Pass(Server::Distance(from, to) / Server::Parameters().DefaultCharacterMoveSpeed() + 0.25);
}

int64_t Guest::Hp() const { return _servers.Realm.Find(Id)->Hp; }

// Gives false too if the creature still stands after 120 s. Each round strikes with the normal
// skill first, and a refused strike starts the round anew. With cards and at least 2 Mp, it plays
// the first slot; if that is empty, it draws from 3 Mp on and uses the main skill below that.
bool Guest::Defeat(int64_t creatureId, bool usesCards) {
    const Server::Hero& hero = *_servers.Realm.Find(Id);
    const auto isUp = [&] { return Server::Contains(_servers.Stage.CreaturesAround(Id), creatureId); };
    GmclPosition beside = _servers.Stage.PositionOf(creatureId);
    beside.X -= 1.5f;
    WalkTo(beside);
    BattleGroup.SendJoinRequest(creatureId);
    const double deadline = Clock::RealTime() + 120;
    while (isUp() && hero.IsAlive() && Clock::RealTime() < deadline) {
        if (Skill.SendUseSkillRequest(Server::NormalSkillId, creatureId) != 0) continue;
        const double next = Clock::RealTime() + 1.3;
        if (usesCards && hero.Mp >= 2) {
            const auto& card = hero.Hand.Slots[0];
            if (card) {
                Skill.SendUseSkillRequest(card->SkillId, creatureId);
            } else if (hero.Mp >= 3) {
                Skill.SendDrawWeaponSkillRequest(1);
            } else {
                Skill.SendUseSkillRequest(Server::MainSkillId, creatureId);
            }
        }
        Wire::StepUntil([&] { return !isUp() || Clock::RealTime() >= next; });
    }
    return !isUp();
}

GuestTest::GuestTest() {
    Foundation::ResetForTests();
    Random::Seed(7);
    Clock::SetUtcMilliseconds(Clock::FromCalendar({2026, 6, 10, 3}));
    Restart();
}

GuestTest::~GuestTest() {
    _guests.clear();
    servers.reset();
    Web::ResetForTests();
    Foundation::ResetForTests();
}

Guest& GuestTest::LogIn(const std::string& name) {
    if (!_devices.contains(name)) _devices[name] = servers->Accounts.NewDevice();
    const Server::Account& account = Need(servers->Accounts.OfDevice(_devices[name]));
    // The new guest is made before a former one of this name is destroyed; references to the
    // former are then no longer valid.
    Guest& guest = *(_guests[name] = std::make_unique<Guest>(*servers, account));
    if (account.Characters.empty())
        guest.Login.SendCharacterCreateRequest(name, Race::Woman, {1, 1, 3, 1, 1});
    guest.Id = account.Characters.at(0)->Id;
    guest.Heard();
    guest.Login.SendCharacterSelectRequest(guest.Id);
    return guest;
}

Guest& GuestTest::Enter(const std::string& name) {
    Guest& guest = LogIn(name);
    guest.Arrive();
    guest.Heard();
    return guest;
}

void GuestTest::SendTo(Guest& guest, int64_t masterAreaId, std::optional<GmclPosition> position) {
    Stage().SendTo(guest.Id, masterAreaId, position);
    guest.Arrive();
    guest.Heard();
}

// Fits only quests that begin with a teleport, as Arrive() waits for one.
void GuestTest::StartQuest(Guest& guest, int64_t questId) {
    Stage().StartQuest(guest.Id, questId);
    guest.Arrive();
    guest.Heard();
}

void GuestTest::Leave(const std::string& name) {
    _guests.erase(name);
    Wire::Pass(0.1);
}

void GuestTest::Restart() {
    // Made while the former servers still run, so nothing those do on their way out precedes it.
    // The web host is set anew because the address belongs to the new servers.
    auto next = std::make_unique<Server::Servers>(folder.Path + "/players");
    _guests.clear();
    servers = std::move(next);
    Network::WebApi::Get().SetHost(*Url::Parse(servers->Url() + servers->Api.Path()));
}

void GuestTest::BreakDisk() {
    // With a plain file in the folder's place, no path below it can be opened or created. The
    // rename throws if there is no folder yet.
    std::filesystem::rename(folder.Path + "/players", folder.Path + "/elsewhere");
    ASSERT_TRUE(Files::WriteAll(folder.Path + "/players", "no folder"));
}
