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
    std::string LinkDigest;  // of the token that opens it: the token itself is kept nowhere
    std::vector<std::shared_ptr<Character>> Characters;
    FIELDS(Id, LinkDigest, Characters);

    // Null where it is none of this account.
    std::shared_ptr<Character> Find(int64_t characterId) const;
};

class Accounts {
  public:
    explicit Accounts(std::string folder);

    // By the account-link token that the game shows; null where it has no account yet.
    Account* OfLink(std::string_view linkSessionToken);
    Account& Create(std::string_view linkSessionToken);

    // A session of the game or of the chat. Its token is forgotten when the servers end.
    std::string NewSession(const Account& account);
    Account* OfSession(const std::string& token);

    Character& AddCharacter(Account& account, std::string name, Types::Race race,
                            Types::CharacterShape shape);
    void Save(const Account& account) const;

  private:
    const std::string _folder;
    std::map<int64_t, Account> _accounts;
    int64_t _lastId = 0;
    std::map<std::string, int64_t> _sessions;
};

}
