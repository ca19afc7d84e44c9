/*
 * Holds the accounts in memory, each kept one mirrored in a JSON file named by its number.
 * ReadRest fills the map at the start and can be called again for files that failed; from then on
 * Change writes the whole account after a change, or puts it back. Tokens lead to accounts in two
 * ways: device and link tokens through digests saved with the account, session tokens through a
 * map in memory alone.
 */
#include "server/Accounts.h"

#include <algorithm>
#include <cstdlib>

#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/system/Files.h"
#include "platform/system/Json.h"
#include "platform/system/KeptFile.h"
#include "platform/system/NewFile.h"
#include "server/Secrets.h"
#include "server/belongings/Character.h"

namespace Server {

using namespace Platform;

namespace {

constexpr int64_t MostWaited = 60 * 1000;  // milliseconds

}

std::shared_ptr<Character> Account::Find(int64_t characterId) const {
    auto* const found = FirstWith(Characters, &Character::Id, characterId);
    return found ? *found : nullptr;
}

Accounts::Accounts(std::string folder) : _folder(std::move(folder)) {
    RemoveUnfinished(_folder);
    ReadRest();
}

bool Accounts::ReadRest() {
    if (!Files::FolderExists(_folder)) return true;  // nobody has played yet
    const auto files = Files::List(_folder);
    if (!files) throw InvalidOperation(files.Error());
    std::set<int64_t> ids;
    // atoll takes the digits in front, so "12.json" gives 12, and a name without them gives 0,
    // which is skipped below. The set makes several files of one number count once.
    for (const Files::Entry& file : *files) ids.insert(std::atoll(file.Name.c_str()));
    const int64_t now = Clock::UtcMilliseconds();
    for (const int64_t id : ids) {
        if (id <= 0 || _accounts.contains(id) || _damaged.contains(id)) continue;
        // One that can't be read keeps its number, or the next player's would take its place.
        _lastId = std::max(_lastId, id);
        const auto json = KeptFile::Read(PathOf(id));
        if (!json) {
            if (_unreadSince.emplace(id, now).second) Log::Error("An account can't be read: " + json.Error());
            continue;
        }
        _unreadSince.erase(id);
        Account account;
        if (*json && FromJson(**json, account) && account.Id == id) {
            _accounts.emplace(id, std::move(account));
        } else {
            _damaged.insert(id);
            Log::Error("An account is damaged: " + PathOf(id));
        }
    }
    // A file first found unreadable at 1,000,000 makes this false until 1,060,000. From then on it
    // is true, though the number stays in _unreadSince and is tried again at the next call.
    return std::ranges::none_of(_unreadSince,
                                [now](const auto& unread) { return now < unread.second + MostWaited; });
}

bool Accounts::IsUnread(const std::string& deviceToken) const {
    return _unreadSince.contains(std::atoll(deviceToken.c_str()));
}

std::string Accounts::PathOf(int64_t accountId) const {
    return _folder + "/" + std::to_string(accountId) + ".json";
}

bool Accounts::Change(Account& account, const std::function<void()>& change) {
    if (account.Id < 0) {
        change();
        return true;
    }
    // This copy shares its characters with the account, for Characters holds pointers, so their
    // contents have to be copied one by one as well.
    const Account before = account;
    std::vector<Character> characters;
    for (const auto& character : before.Characters) characters.push_back(*character);
    // In place: those who play the characters hold them.
    const auto undo = [&] {
        // The old list has to come back first: characters that the change added drop out, and each
        // index again means the character that its copy was taken from.
        account = before;
        for (size_t i = 0; i < characters.size(); ++i) *account.Characters[i] = std::move(characters[i]);
    };
    try {
        change();
    } catch (...) {
        undo();
        throw;
    }
    const auto saved = KeptFile::Write(PathOf(account.Id), ToJson(account));
    if (saved) return true;
    Log::Error(saved.Error());
    undo();
    return false;
}

Account* Accounts::Find(std::string Account::* digest, std::string_view token) {
    auto* const found = FirstWith(
        _accounts, [&](const auto& entry) -> const std::string& { return entry.second.*digest; },
        Digest(token));
    return found ? &found->second : nullptr;
}

std::string Accounts::NewDeviceToken(const Account& account) {
    return std::to_string(account.Id) + "-" + Secret();
}

std::string Accounts::NewDevice() {
    // The number is used up only once the file is written: with _lastId at 7 this tries 8, and
    // after a failure the next device tries 8 again.
    Account account{.Id = _lastId + 1};
    const std::string token = NewDeviceToken(account);
    if (!Change(account, [&] { account.DeviceDigest = Digest(token); })) return "";
    _accounts.emplace(++_lastId, std::move(account));
    return token;
}

std::string Accounts::NewLink(Account& account) {
    const std::string token = Secret();
    return Change(account, [&] { account.LinkDigest = Digest(token); }) ? token : "";
}

std::string Accounts::NewSession(const Account& account) {
    std::string token = Secret();
    _sessions[token] = account.Id;
    return token;
}

Account* Accounts::OfSession(const std::string& token) {
    const auto session = _sessions.find(token);
    return session == _sessions.end() ? nullptr : &_accounts.at(session->second);
}

void Accounts::EndSessions(const Account& account) {
    std::erase_if(_sessions, [&](const auto& session) { return session.second == account.Id; });
}

Account& Accounts::AddUnkept() {
    // Counts down from -1, so these never meet the numbers of kept accounts, which start at 1. The
    // map leaves its entries in place as others are added, so the reference stays good.
    const int64_t id = --_lastUnkeptId;
    return _accounts[id] = {.Id = id, .IsInGame = true};
}

Account* Accounts::FindIf(const std::function<bool(const Account&)>& matches) {
    for (auto& [_, account] : _accounts) {
        if (matches(account)) return &account;
    }
    return nullptr;
}

Account* Accounts::OfCharacter(int64_t characterId) {
    return FindIf([&](const Account& account) { return account.Find(characterId) != nullptr; });
}

Character* Accounts::FindCharacter(int64_t characterId) {
    const Account* account = OfCharacter(characterId);
    return account ? account->Find(characterId).get() : nullptr;
}

std::vector<Character*> Accounts::Characters() const {
    std::vector<Character*> all;
    for (const auto& [_, account] : _accounts) {
        for (const auto& character : account.Characters) all.push_back(character.get());
    }
    return all;
}

}
