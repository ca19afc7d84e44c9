#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "network/records/Shops.h"
#include "platform/core/Fields.h"
#include "server/account/LinkAccount.h"

// Who plays on these servers. Each account is a file, so that a later start finds it, and a payment and its
// goods are one write.
namespace Server {

struct Character;

struct Account {
    int64_t Id = 0;  // below 0 for those whom the servers play themselves, which are not kept
    // Digests of the tokens that open it; they themselves are kept nowhere.
    std::string DeviceDigest, LinkDigest;
    bool IsInGame = false;  // or only linked so far
    LinkAccount Link;
    Types::RozizIvuvo Wallet;
    std::vector<std::shared_ptr<Character>> Characters;
    // Stored by these names: a field that is renamed stays AS(NewName, "OldName").
    FIELDS(Id, DeviceDigest, LinkDigest, IsInGame, Link, Wallet, Characters);

    // Null where it is none of this account.
    std::shared_ptr<Character> Find(int64_t characterId) const;
    // It follows from the account's own, so that none is given twice whatever is lost.
    int64_t NextCharacterId() const { return Id * 1000 + 1 + std::ssize(Characters); }
};

class Accounts {
  public:
    explicit Accounts(std::string folder);

    // The one way to change an account or its characters. False, with all of it undone, where it can't be
    // saved.
    [[nodiscard]] bool Change(Account& account, const std::function<void()>& change);

    // Tries whoever could not be read so far. False where a file can't be read just now: until then nobody
    // can say that an account is not there. After a minute it no longer counts, or whoever mistypes his
    // passcode would be told to try later for ever.
    bool ReadRest();
    // Whether this device's account is one of those, however long it has been.
    bool IsUnread(const std::string& deviceToken) const;

    // The account link knows a device by the token that it once gave it; null for an unknown one. Each
    // session of the device gets a token of its own. Both are empty where they can't be saved.
    std::string NewDevice();
    static std::string NewDeviceToken(const Account& account);
    Account* OfDevice(std::string_view deviceToken) { return Find(&Account::DeviceDigest, deviceToken); }
    std::string NewLink(Account& account);

    // By the token of the account link; null for one that it did not give.
    Account* OfLink(std::string_view linkSessionToken) {
        return Find(&Account::LinkDigest, linkSessionToken);
    }

    // A session of the game or of the chat. Its token is forgotten when the servers end.
    std::string NewSession(const Account& account);
    Account* OfSession(const std::string& token);
    void EndSessions(const Account& account);

    Account& AddUnkept();
    Account* FindIf(const std::function<bool(const Account&)>& matches);

    // Null for an unknown character.
    Account* OfCharacter(int64_t characterId);
    Character* FindCharacter(int64_t characterId);
    std::vector<Character*> Characters() const;

  private:
    Account* Find(std::string Account::* digest, std::string_view token);
    std::string PathOf(int64_t accountId) const;

    const std::string _folder;
    std::map<int64_t, Account> _accounts;
    std::set<int64_t> _damaged;
    std::map<int64_t, int64_t> _unreadSince;
    int64_t _lastId = 0, _lastUnkeptId = 0;
    std::map<std::string, int64_t> _sessions;
};

}
