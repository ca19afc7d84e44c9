#include "server/Accounts.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <openssl/sha.h>
#include <unistd.h>

#include "foundation/Hashing.h"
#include "platform/core/Error.h"
#include "platform/core/Log.h"
#include "platform/system/Files.h"
#include "platform/system/Json.h"
#include "platform/system/NewFile.h"

namespace Server {

using namespace Platform;

namespace {

// Characters and all that lives in the areas share their numbers.
constexpr int64_t FirstCharacterId = 1001;

std::string Secret() {
    std::array<uint8_t, 16> bytes;
    if (getentropy(bytes.data(), bytes.size()) != 0)
        throw InvalidOperation("The system gives no random numbers");
    return Foundation::ToHashString(bytes);
}

std::string Digest(std::string_view text) {
    std::array<uint8_t, SHA256_DIGEST_LENGTH> digest;
    SHA256(reinterpret_cast<const uint8_t*>(text.data()), text.size(), digest.data());
    return Foundation::ToHashString(digest);
}

}

std::shared_ptr<Character> Account::Find(int64_t characterId) const {
    const auto found = std::ranges::find(Characters, characterId, &Character::Id);
    return found == Characters.end() ? nullptr : *found;
}

Accounts::Accounts(std::string folder) : _folder(std::move(folder)) {
    RemoveUnfinished(_folder);
    const auto files = Files::List(_folder);
    if (!files) return;  // nobody has played yet
    for (const Files::Entry& file : *files) {
        // One that can't be read keeps its number, or the next player's would take its place.
        _lastId = std::max<int64_t>(_lastId, std::atoll(file.Name.c_str()));
        const auto text = Files::ReadAll(_folder + "/" + file.Name);
        Account account;
        if (text && FromJson(*text, account) && account.Id > 0) {
            _accounts.emplace(account.Id, std::move(account));
        } else {
            Log::Error("This account can't be read: " + _folder + "/" + file.Name);
        }
    }
}

Account* Accounts::Find(std::string Account::* digest, std::string_view token) {
    const auto found =
        std::ranges::find(_accounts, Digest(token),
                          [&](const auto& entry) -> const std::string& { return entry.second.*digest; });
    return found == _accounts.end() ? nullptr : &found->second;
}

Account& Accounts::Add() {
    const int64_t id = ++_lastId;
    _accounts[id].Id = id;
    return _accounts[id];
}

std::string Accounts::NewDevice() {
    std::string token = Secret();
    Account& account = Add();
    account.DeviceDigest = Digest(token);
    Save(account);
    return token;
}

std::string Accounts::NewLink(Account& account) {
    std::string token = Secret();
    account.LinkDigest = Digest(token);
    Save(account);
    return token;
}

Account* Accounts::OfLink(std::string_view linkSessionToken) {
    Account* account = Find(&Account::LinkDigest, linkSessionToken);
    return account && account->IsInGame ? account : nullptr;
}

Account& Accounts::Create(std::string_view linkSessionToken) {
    Account* linked = Find(&Account::LinkDigest, linkSessionToken);
    Account& account = linked ? *linked : Add();
    account.LinkDigest = Digest(linkSessionToken);
    account.IsInGame = true;
    Save(account);
    return account;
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

Character& Accounts::AddCharacter(Account& account, std::string name, Types::Race race,
                                  Types::CharacterShape shape) {
    int64_t id = FirstCharacterId;
    for (const auto& [_, other] : _accounts) {
        for (const auto& character : other.Characters) id = std::max(id, character->Id + 1);
    }
    auto character = std::make_shared<Character>();
    character->Id = id;
    character->Name = std::move(name);
    character->Avatar = {.Race = race, .Shape = shape};
    character->Avatar.Digest = Digest(ToJson(character->Avatar)).substr(0, 16);
    character->Job = {
        .MasterJobId = 1, .Level = 1, .MainDeckSlotCount = 1, .LeadDeckSlotCount = 4, .SubDeckSlotCount = 4};
    // The game looks for codes of 13 characters.
    character->SearchCode = Secret().substr(0, 13);
    account.Characters.push_back(character);
    Save(account);
    return *character;
}

void Accounts::Save(const Account& account) const {
    const auto saved =
        Files::WritePrivate(_folder + "/" + std::to_string(account.Id) + ".json", ToJson(account));
    if (!saved) Log::Error(saved.Error());
}

}
