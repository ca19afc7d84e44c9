/*
 * Takes a client from an account-link token over HTTP to a hero in the realm over two socket
 * connections. HTTP answers turn a link token into a session token and a server address; LetIn
 * binds a connection to its account by that token, and choosing a character makes Enter create the
 * hero and tie the connections to it. Player.Hero, Hero.GameLink and Hero.ChatLink point at one
 * another without owning, so dropping one side means clearing the other. The chat may authenticate
 * before or after the character is chosen, so both paths look for the other half.
 */
#include <algorithm>

#include "network/http/AccountEndpoints.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/QuestsFamilies.h"
#include "network/tcp/SessionFamilies.h"
#include "server/Subjects.h"
#include "server/battle/Hand.h"
#include "server/belongings/Decks.h"
#include "server/belongings/Looks.h"
#include "server/belongings/NewCharacter.h"
#include "server/field/Emotes.h"
#include "server/field/Harvest.h"
#include "server/field/Realm.h"
#include "server/field/Teleport.h"
#include "server/people/Circles.h"
#include "server/people/Profiles.h"
#include "server/people/Residents.h"
#include "server/people/Words.h"
#include "server/quests/Missions.h"
#include "server/quests/Quests.h"

// From the account-link token to a character that is in play.
namespace Server {

using namespace Network;

namespace {

// Compared with < before the new one is added: an account with 9 may get a tenth, one with 10 is
// refused.
constexpr size_t MostCharacters = 10;

std::shared_ptr<Types::SocketAddress> AddressOf(const Gate& gate) {
    const auto at = gate.Peer.EndPoint();
    return std::make_shared<Types::SocketAddress>(at.Address, at.Port);
}

void AnswerAccounts(Servers& servers) {
    Accounts& accounts = servers.Accounts;

    servers.Api.AnswerAnybody<StartupAccountCreate>([&](const auto& asked, auto& answer) {
        using enum StartupAccountCreate::Error;
        Account* account = accounts.OfLink(asked.LinkSessionToken);
        if (!account) return LinkAccountNotFound;
        if (account->IsInGame) return AlreadyCreatedAccount;
        answer.Ok = accounts.Change(*account, [&] { account->IsInGame = true; });
        return answer.Ok ? None : FailedToGenerateId;
    });

    servers.Api.AnswerAnybody<LoginSessionTokenCreate>([&](const auto& asked, auto& answer) {
        using enum LoginSessionTokenCreate::Error;
        const Account* account = accounts.OfLink(asked.LinkSessionToken);
        if (!account) return LinkAccountNotFound;
        if (!account->IsInGame) return AccountNotFound;
        answer.SessionToken = accounts.NewSession(*account);
        answer.Proxy = AddressOf(servers.Game);
        return None;
    });

    servers.Api.AnswerAnybody<ChatLoginSessionTokenCreate>([&](const auto& asked, auto& answer) {
        using enum ChatLoginSessionTokenCreate::Error;
        const Account* account = accounts.OfLink(asked.LinkSessionToken);
        if (!account || !account->IsInGame) return InvalidRequestParameter;
        answer.SessionToken = accounts.NewSession(*account);
        answer.ChatServer = AddressOf(servers.Chat);
        return None;
    });
}

// A link belongs to one account for good.
AuthenticationResultCode LetIn(Accounts& accounts, Player& player, const std::string& token) {
    // A connection is bound once: a second token is refused even if it is valid, and the first
    // account stays.
    if (player.Account) return AuthenticationResultCode::Failure;
    player.Account = accounts.OfSession(token);
    return player.Account ? AuthenticationResultCode::Success : AuthenticationResultCode::Failure;
}

// The chat speaks for the character that is played over the other connection.
void LinkChat(Hero& hero, Player& chat) {
    // The former chat must forget the hero first. Otherwise its OnGone would later clear ChatLink,
    // which by then points at the new connection.
    if (hero.ChatLink) hero.ChatLink->Hero = nullptr;
    hero.ChatLink = &chat;
    chat.Hero = &hero;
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
            if (result != AuthenticationResultCode::Success) return;
            // If no character is in play yet, nothing matches, characterId stays as it was, and
            // Enter makes the link later.
            for (const auto& hero : servers.Realm.Heroes()) {
                if (&hero->Account != player.Account) continue;
                LinkChat(*hero, player);
                characterId = hero->Id;
                Greet(*hero);
            }
        };

    servers.Game.OnGone = [&](Player& player) {
        if (!player.Hero) return;
        // Cleared before the removal, so the hero no longer points at a connection that is gone
        // while it is taken out of the realm.
        player.Hero->GameLink = nullptr;
        servers.Realm.Remove(*player.Hero);
    };
    servers.Chat.OnGone = [](Player& player) {
        if (player.Hero) player.Hero->ChatLink = nullptr;
    };

    servers.Game.System->SendGetServerTimeRequest.Handler = [](Player&, uint64_t& serverTime) {
        serverTime = uint64_t(Now());
    };
}

// In this order: the deck needs the character, and a quest that is told after the end is accepted a second
// time.
void Synchronize(Hero& hero) {
    GameGate& game = hero.Game;
    // The begin and the end carry the same id, which brackets everything told between them.
    const int64_t syncId = hero.Servers.Realm.NewId();
    hero.Tell(game.Login->OnBeginSyncDataNotification, syncId);
    TellCharacterInfo(hero);
    hero.Tell(game.Character->OnMainDeckNotification, JobRecord(hero.Character, hero.Character.JobId),
              Deal(hero));
    TellCostCorrections(hero);
    hero.TellStatus();
    TellFoodDeck(hero);
    TellTools(hero);
    TellEmotions(hero);
    TellSeals(hero);
    TellAcquaintances(hero);
    TellParty(hero);
    // Resume has to succeed before hero.Quest is read, which is null for a hero without a quest.
    if (Resume(hero)) hero.Tell(game.Quest->OnAcceptingQuestNotification, hero.Quest->Record);
    hero.Tell(game.Login->OnEndSyncDataNotification, syncId);
    // Both ways come after the end of the synchronization: a resumed quest starts, and a hero
    // without one goes to town.
    if (hero.Quest) {
        Start(hero);
    } else {
        TeleportToTown(hero);
    }
}

void Enter(Servers& servers, Player& player, Character& character) {
    // Whoever plays the account already has left without a word, or plays it twice.
    for (const auto& other : servers.Game.Players()) {
        if (other->Account != player.Account || !other->Hero) continue;
        servers.Realm.Remove(*other->Hero);
        // A client that picks another character on the same connection loses its old hero but
        // keeps the connection.
        if (other.get() != &player) other->Link.HangUp();
    }
    Hero& hero = servers.Realm.Add(*player.Account, character);
    // The links are set before BeginDay and Synchronize, as a hero without GameLink has no game
    // connection to be told over.
    hero.GameLink = &player;
    player.Hero = &hero;
    // Finds a chat that authenticated first. If several match, each LinkChat unhooks the one
    // before, and the last stays.
    for (const auto& chat : servers.Chat.Players()) {
        if (chat->Account == player.Account) LinkChat(hero, *chat);
    }
    BeginDay(hero);
    Synchronize(hero);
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

    login.SendCharacterCreateRequest.Handler = [&](Player& player, std::string name, Race race,
                                                   const CharacterShape& shape, int64_t& result,
                                                   int64_t& characterId) {
        Account* account = player.Account;
        result = int64_t(CheckCharacterName(servers.Menus, name));
        if (result != 0) return;
        // Run by Accounts.Change, so the new character and its skipped tutorial are one change,
        // saved or refused together.
        const auto create = [&] {
            Character& character =
                AddCharacter(*account, servers.Menus, account->NextCharacterId(), name, race, shape);
            if (servers.SkipsTutorial) SkipTutorial(character);
        };
        // The order of the tests matters: create dereferences account, so the null check comes
        // first, and a full account is turned away before anything changes.
        if (account && account->Characters.size() < MostCharacters &&
            servers.Accounts.Change(*account, create)) {
            characterId = account->Characters.back()->Id;
        } else {
            result = Refused;
        }
    };

    login.SendCharacterSelectRequest.Handler = [&](Player& player, int64_t characterId, int64_t& result,
                                                   std::optional<std::string>& errorMessage) {
        // Enter sends a whole synchronization, so it waits until this answer is out. The lambda
        // holds player by reference and the character by pointer, and both must still exist when
        // it runs.
        if (const auto character = player.Account ? player.Account->Find(characterId) : nullptr)
            return AfterAnswer([&servers, &player, character] { Enter(servers, player, *character); });
        result = 1;
        errorMessage = "このキャラクターは選べません。";
    };
}

void AnswerTutorial(Servers& servers) {
    // The title asks this before there is a session.
    servers.Api.AnswerAnybody<TutorialProgressGet>([&servers](const auto& asked, auto& answer) {
        const Character* character = servers.Accounts.FindCharacter(asked.CharacterId);
        if (character) answer.Progress = character->Tutorial;
        return character ? Api::NoError : Api::NoCharacter;
    });
    servers.Game.Tutorial->SendTutorialProgressUpdateRequest.Serve(
        [](Hero& hero, TutorialProgress progress, int64_t& result) {
            TutorialProgress& kept = hero.Character.Tutorial;
            // Taken before the change, because the update itself may end the tutorial; comparing
            // before and after finds the one that does.
            const bool wasInTutorial = hero.Character.IsInTutorial();
            // An unknown enum value is refused before anything is saved. The maximum keeps
            // progress from going back: with 5 kept, an update to 3 leaves 5 and is no error.
            if (!Platform::IsKnown(progress) || !hero.Change([&] { kept = std::max(kept, progress); })) {
                result = Refused;
            } else if (wasInTutorial && !hero.Character.IsInTutorial()) {
                AfterAnswer([&hero] { Introduce(hero); });
            }
        });
}

}

void AnswerLogin(Servers& servers) {
    AnswerAccounts(servers);
    AnswerSessions(servers);
    AnswerCharacters(servers);
    AnswerTutorial(servers);
}

}
