#include "network/http/AccountEndpoints.h"
#include "network/tcp/SessionFamilies.h"
#include "platform/core/Text.h"
#include "platform/frame/Clock.h"
#include "server/Family.h"
#include "server/Servers.h"

// From the account-link token to a character that is ready to play.
namespace Server {

using namespace Network;
using namespace Platform;
using namespace Types;

namespace {

int64_t s_lastSync = 0;

std::shared_ptr<Types::SocketAddress> AddressOf(const Gate& gate) {
    const auto at = gate.Peer.EndPoint();
    return std::make_shared<Types::SocketAddress>(at.Address, at.Port);
}

void AnswerAccounts(Servers& servers) {
    Accounts& accounts = servers.Accounts;

    servers.Api.Answer<StartupAccountCreate>([&](const auto& asked, auto& answer) {
        using enum StartupAccountCreate::Error;
        if (asked.LinkSessionToken.empty()) return LinkAccountNotFound;
        if (accounts.OfLink(asked.LinkSessionToken)) return AlreadyCreatedAccount;
        accounts.Create(asked.LinkSessionToken);
        answer.Ok = true;
        return None;
    });

    servers.Api.Answer<LoginSessionTokenCreate>([&](const auto& asked, auto& answer) {
        using enum LoginSessionTokenCreate::Error;
        const Account* account = accounts.OfLink(asked.LinkSessionToken);
        if (!account) return AccountNotFound;
        answer.SessionToken = accounts.NewSession(*account);
        answer.Proxy = AddressOf(servers.Game);
        return None;
    });

    servers.Api.Answer<ChatLoginSessionTokenCreate>([&](const auto& asked, auto& answer) {
        using enum ChatLoginSessionTokenCreate::Error;
        const Account* account = accounts.OfLink(asked.LinkSessionToken);
        if (!account) return InvalidRequestParameter;
        answer.SessionToken = accounts.NewSession(*account);
        answer.ChatServer = AddressOf(servers.Chat);
        return None;
    });
}

AuthenticationResultCode LetIn(Accounts& accounts, Player& player, const std::string& token) {
    player.Account = accounts.OfSession(token);
    return player.Account ? AuthenticationResultCode::Success : AuthenticationResultCode::Failure;
}

void AnswerSessions(Servers& servers) {
    servers.Game.Session->SendAuthenticationRequest.Handler = [&](Player& player, const std::string& token,
                                                                  AuthenticationResultCode& result,
                                                                  std::string& sessionToken) {
        result = LetIn(servers.Accounts, player, token);
        sessionToken = token;
    };

    servers.Chat.ChatSession->SendAuthenticationRequest.Handler =
        [&](Player& player, const std::string& token, AuthenticationResultCode& result, int64_t& characterId,
            std::string& sessionToken) {
            result = LetIn(servers.Accounts, player, token);
            sessionToken = token;
            // The one that is played over the other connection.
            for (const auto& other : servers.Game.Players()) {
                if (player.Account && other->Account == player.Account) player.Character = other->Character;
            }
            if (player.Character) characterId = player.Character->Id;
        };

    servers.Game.System->SendGetServerTimeRequest.Handler = [](Player&, uint64_t& serverTime) {
        serverTime = uint64_t(Clock::UtcMilliseconds());
    };
}

void AnswerCharacters(Servers& servers) {
    auto& login = *servers.Game.Login;

    login.SendCharacterListRequest.Handler = [&](Player&, const std::string& token, StoreType,
                                                 CharacterListResultCode& result,
                                                 std::vector<SelectableCharacter>& characters) {
        const Account* account = servers.Accounts.OfSession(token);
        result = account ? CharacterListResultCode::Success : CharacterListResultCode::Unknown;
        if (!account) return;
        for (const auto& character : account->Characters) characters.push_back({character->Id});
    };

    login.SendCharacterCreateRequest.Handler = [&](Player& player, const std::string& name, Race race,
                                                   const CharacterShape& shape, int64_t& result,
                                                   int64_t& characterId) {
        if (!player.Account || IsBlank(name)) {
            result = int64_t(CharacterMakeResultCode::Failure);
        } else {
            characterId = servers.Accounts.AddCharacter(*player.Account, name, race, shape).Id;
        }
    };

    login.SendCharacterSelectRequest.Handler = [&](Player& player, int64_t characterId, int64_t& result,
                                                   std::optional<std::string>& errorMessage) {
        const std::shared_ptr<Character> character =
            player.Account ? player.Account->Find(characterId) : nullptr;
        if (!character) {
            result = 1;
            errorMessage = "このキャラクターは選べません。";
            return;
        }
        // Whoever plays it already has left without a word, or plays it twice.
        for (const auto& other : servers.Game.Players()) {
            if (other.get() != &player && other->Character == character) other->Link.HangUp();
        }
        servers.Field.Leave(player);
        player.Character = character;
        const int64_t syncId = ++s_lastSync;
        player.Tell(login.OnBeginSyncDataNotification, syncId);
        player.Tell(login.OnCharacterInfoNotification, character->Id, character->Name, character->Avatar,
                    character->Job, character->SearchCode);
        player.Tell(login.OnEndSyncDataNotification, syncId);
        servers.Field.Enter(player);
    };
}

}

void AnswerLogin(Servers& servers) {
    AnswerAccounts(servers);
    AnswerSessions(servers);
    AnswerCharacters(servers);
}

}
