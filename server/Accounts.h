#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "network/records/Areas.h"
#include "network/records/Characters.h"
#include "network/records/Schedules.h"
#include "platform/core/Fields.h"

// Who plays on these servers. Each account is a file, so that a later start finds it.
namespace Server {

struct Character {
    int64_t Id = 0;
    std::string Name;
    Types::Avatar Avatar;
    Types::Job Job;
    std::string SearchCode;
    // Where it was last.
    int64_t MasterAreaId = 1;
    Types::GmclPosition Position;
    FIELDS(Id, Name, Avatar, Job, SearchCode, MasterAreaId, Position);
};

struct Account {
    int64_t Id = 0;
    // Of the tokens that open it; they themselves are kept nowhere.
    std::string DeviceDigest, LinkDigest;
    bool IsInGame = false;  // or only linked so far
    std::vector<std::shared_ptr<Character>> Characters;
    FIELDS(Id, DeviceDigest, LinkDigest, IsInGame, Characters);

    // Null where it is none of this account.
    std::shared_ptr<Character> Find(int64_t characterId) const;
};

class Accounts {
  public:
    explicit Accounts(std::string folder);

    // The account link knows a device by the token that it once gave it; null for an unknown one. Each
    // session of the device gets a token of its own.
    std::string NewDevice();
    Account* OfDevice(std::string_view deviceToken) { return Find(&Account::DeviceDigest, deviceToken); }
    std::string NewLink(Account& account);

    // By the token of the account link; null where the game has no account for it yet. One that the link did
    // not give stands for itself.
    Account* OfLink(std::string_view linkSessionToken);
    Account& Create(std::string_view linkSessionToken);

    // A session of the game or of the chat. Its token is forgotten when the servers end.
    std::string NewSession(const Account& account);
    Account* OfSession(const std::string& token);

    Character& AddCharacter(Account& account, std::string name, Types::Race race,
                            Types::CharacterShape shape);
    void Save(const Account& account) const;

  private:
    Account* Find(std::string Account::* digest, std::string_view token);
    Account& Add();

    const std::string _folder;
    std::map<int64_t, Account> _accounts;
    int64_t _lastId = 0;
    std::map<std::string, int64_t> _sessions;
};

}
