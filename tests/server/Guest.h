#pragma once

#include <gmock/gmock.h>

#include "network/http/Endpoint.h"
#include "network/tcp/BattleFamilies.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/ChatsFamilies.h"
#include "network/tcp/EconomyFamilies.h"
#include "network/tcp/FieldFamilies.h"
#include "network/tcp/QuestsFamilies.h"
#include "network/tcp/SessionFamilies.h"
#include "network/tcp/SocialFamilies.h"
#include "server/Servers.h"
#include "server/belongings/Character.h"
#include "tests/platform/system/TemporaryFolder.h"
#include "tests/server/Wire.h"

#define GUEST_CHAT_FAMILIES ChatSession, DirectChat, GroupChat, PartyGroupChat, RecruitmentChat, WorldChat

// A game that is nothing but its two connections and its calls.
class Guest {
    Wire::Families _gameFamilies, _chatFamilies;

  public:
    // Connected and let in.
    Guest(Server::Servers& servers, const Server::Account& account);
    ~Guest();

#define GUEST_FAMILY(Name, families)                      \
    Network::Families::Name##Protocol<Wire::Side>& Name = \
        Wire::Make<Network::Families::Name##Protocol>(families);
#define GAME_FAMILY(Name) GUEST_FAMILY(Name, _gameFamilies)
#define CHAT_FAMILY(Name) GUEST_FAMILY(Name, _chatFamilies)
    EACH(GAME_FAMILY, GAME_FAMILIES)
    EACH(CHAT_FAMILY, GUEST_CHAT_FAMILIES)
#undef CHAT_FAMILY
#undef GAME_FAMILY
#undef GUEST_FAMILY

    int64_t Id = 0;
    std::string Token;

    // The names of what has come since this was last asked, but for who walks: "answer Teleport
    // BeginTeleport". A quest's state stands for its update.
    std::string Heard();
    bool Hears(const std::string& name, double seconds = 5);

    // Ends the teleport that is under way.
    void Arrive();
    void WalkTo(Types::GmclPosition to);
    // As a player would: draws and plays cards whenever it can, if it is to use them. False where it falls.
    bool Defeat(int64_t creatureId, bool usesCards = true);
    int64_t Hp() const;
    const Server::Character& Kept() const { return _servers.Stage.Of(Id); }

    template <class Endpoint>
    Network::EndpointResponse<Endpoint> Call(typename Endpoint::Arguments arguments) {
        std::optional<Network::EndpointResponse<Endpoint>> response;
        Network::WebApi::Get().SivvoSessionId = Token;
        Network::EndpointRequest<Endpoint>(arguments).Send([&](const auto& it) { response = it; });
        Wire::StepUntil([&] { return response.has_value(); }, 60);
        return response.value();
    }
    // The body of a call that has to succeed.
    template <class Endpoint>
    typename Endpoint::ResponseData Get(typename Endpoint::Arguments arguments) {
        return Platform::Need(Call<Endpoint>(arguments).Data);
    }

  private:
    struct Link;

    Server::Servers& _servers;
    std::vector<std::string> _notes;
    std::unique_ptr<Link> _game, _chat;
};

// Servers, and guests who come and go by name.
class GuestTest : public testing::Test {
  protected:
    GuestTest();
    ~GuestTest() override;

    // With the character selected, which is made at the first visit, and its first teleport under way.
    Guest& LogIn(const std::string& name = "リナ");
    // It has arrived, and nothing is left to be heard.
    Guest& Enter(const std::string& name = "リナ");
    // The same for another area, or a quest.
    void SendTo(Guest& guest, int64_t masterAreaId, std::optional<Types::GmclPosition> position = {});
    void StartQuest(Guest& guest, int64_t questId);
    void Leave(const std::string& name);

    // As after a kill: the former servers save nothing more. All guests are gone.
    void Restart();
    // Nothing can be saved from now on.
    void BreakDisk();
    Server::Stage& Stage() { return servers->Stage; }

    TemporaryFolder folder;
    std::unique_ptr<Server::Servers> servers;

  private:
    std::map<std::string, std::string> _devices;
    std::map<std::string, std::unique_ptr<Guest>> _guests;
};
