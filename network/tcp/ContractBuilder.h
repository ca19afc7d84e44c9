#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/Delegate.h"
#include "platform/core/Each.h"

namespace ixengine::network::connection {
class Connection;
}

namespace Network {

class ClientFamily;
struct ClientSide;

// The families of one of the two servers' connections: they live as long as the program and are added to
// every new connection. To use one, include the file with its table.
class ContractBuilder {
  public:
    void AddContractsTo(ixengine::network::connection::Connection& client);

    // For when the connection is released or lost.
    void ClearProtocolListener();

    void HookOnUnknownMessage(const Platform::Delegate<void(const std::string& functionId)>& handler);

    const std::vector<std::shared_ptr<ClientFamily>>& Families() const { return _families; }

  protected:
    std::vector<std::shared_ptr<ClientFamily>> _families;
};

#define GAME_FAMILIES                                                                                        \
    BattleGroup, Battle, CharacterDeck, CharacterProfile, Character, Chat, Collect, Creature, Debug,         \
        Emotion, Enchant, Follow, Food, Gacha, Gift, Group, Item, LoginBonus, Login, Mission, RozizIvuvo,    \
        Move, News, NgCharacter, Notification, PartyGroup, Quest, Recommended, Session, Shop, Skill, Summon, \
        System, Teleport, Telop, Tutorial

#define CHAT_FAMILIES                                                                                      \
    BattleGroup, CharacterProfile, ChatSession, DirectChat, Follow, Food, Gacha, Gift, GroupChat, Item,    \
        LoginBonus, Mission, RozizIvuvo, News, NgCharacter, Notification, PartyGroupChat, RecruitmentChat, \
        Telop, Tutorial, WorldChat

namespace Families {
// Each is made in the .cpp file beside its table (MakeFamilies.h), and added to the others.
#define DECLARE_FAMILY(Name)                                \
    template <class Side>                                   \
    struct Name##Protocol;                                  \
    std::shared_ptr<Name##Protocol<ClientSide>> Make##Name( \
        std::vector<std::shared_ptr<ClientFamily>>& others);
EACH(DECLARE_FAMILY, GAME_FAMILIES)
EACH(DECLARE_FAMILY, ChatSession, DirectChat, GroupChat, PartyGroupChat, RecruitmentChat, WorldChat)
#undef DECLARE_FAMILY
}

// game.LoginProtocol().SendCharacterListRequest(…)
#define FAMILY_ACCESS(Name)                                                           \
    Families::Name##Protocol<ClientSide>& Name##Protocol() const { return *_##Name; } \
                                                                                      \
  private:                                                                            \
    std::shared_ptr<Families::Name##Protocol<ClientSide>> _##Name;                    \
                                                                                      \
  public:

class GameContractBuilder : public ContractBuilder {
  public:
    GameContractBuilder();
    EACH(FAMILY_ACCESS, GAME_FAMILIES)
};

class ChatContractBuilder : public ContractBuilder {
  public:
    ChatContractBuilder();
    EACH(FAMILY_ACCESS, CHAT_FAMILIES)
};

#undef FAMILY_ACCESS

}
