/*
 * Separates the account agent from the way its servers are reached. The agent holds an
 * IAccountProvider and talks to it in two directions: it makes requests, whose outcome comes back
 * through the callbacks given with the call, and it listens to events for what the servers send
 * unasked. AccountProvider is the implementation over the network; its events start to flow once
 * RegisterProtocolContract has subscribed it to the game connection.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/session/AccountAgent.h"
#include "network/http/AccountEndpoints.h"
#include "platform/core/Event.h"

namespace App {

// The servers' side of the account agent. Of a request's two callbacks at most one is called, once.
class IAccountProvider {
  public:
    using Success = Platform::Delegate<void()>;
    // T is the full parameter type, so a reference such as const std::vector<int64_t>& reaches the
    // callback without a copy.
    template <class T>
    using Answered = Platform::Delegate<void(T)>;
    using Contents = std::vector<ContentType>;

    // The agent owns its provider through a unique_ptr to this interface, so deletion goes through
    // the base and needs a virtual destructor.
    virtual ~IAccountProvider() = default;

    // Listens to the game connection, in place of what it listened to before.
    virtual void RegisterProtocolContract() = 0;

    virtual void RequestCharacterIds(Answered<const std::vector<int64_t>&> success,
                                     Answered<Types::CharacterListResultCode> failed) = 0;
    // Both callbacks take an int64_t but mean different things: success gets the new character's
    // id, failed the server's result code. Swapping them would compile.
    virtual void RequestCreateCharacter(const std::string& characterName, const CharacterLook& look,
                                        Answered<int64_t> success, Answered<int64_t> failed) = 0;
    // The text given to failed may be empty, so the code is what identifies the error.
    virtual void RequestSelectCharacter(int64_t characterId, Success success,
                                        Platform::Delegate<void(int64_t, const std::string&)> failed) = 0;
    virtual void RequestUpdateCharacter(const std::string& characterName, const CharacterLook& look,
                                        Success success, Answered<Types::CharacterMakeResultCode> failed) = 0;
    virtual void RequestVerifyCharacterName(const std::string& characterName, Success success,
                                            Answered<Types::SystemWordCheckResultCode> failed) = 0;
    virtual void RequestChangeJob(int32_t masterJobId, Success success, Answered<int64_t> failed) = 0;
    virtual void RequestTutorialProgress(int64_t characterId, Answered<Types::TutorialProgress> success,
                                         Answered<Network::TutorialProgressGet::Error> failed) = 0;
    virtual void RequestUpdateTutorialProgress(Types::TutorialProgress progress, Success success,
                                               Answered<int64_t> failed) = 0;

    Platform::Event<> NotifyBeginSyncCharacterData, NotifyEndSyncCharacterData;
    Platform::Event<const CharacterInformation&> NotifySyncCharacterInfo;
    // The first event carries the contents that are still sealed, the second those that have just
    // been opened. Both use the same type, so a listener must not mix them up.
    Platform::Event<const Contents&> NotifySyncSealedContents, NotifySealedContentsReleased;
    Platform::Event<const Contents&> NotifyBannedContentsUpdate, NotifyEmergencyStopContentsUpdate;
};

// Asks the game server and the HTTP API.
class AccountProvider : public IAccountProvider {
  public:
    void RegisterProtocolContract() override;
    void RequestCharacterIds(Answered<const std::vector<int64_t>&> success,
                             Answered<Types::CharacterListResultCode> failed) override;
    void RequestCreateCharacter(const std::string& characterName, const CharacterLook& look,
                                Answered<int64_t> success, Answered<int64_t> failed) override;
    void RequestSelectCharacter(int64_t characterId, Success success,
                                Platform::Delegate<void(int64_t, const std::string&)> failed) override;
    void RequestUpdateCharacter(const std::string& characterName, const CharacterLook& look, Success success,
                                Answered<Types::CharacterMakeResultCode> failed) override;
    void RequestVerifyCharacterName(const std::string& characterName, Success success,
                                    Answered<Types::SystemWordCheckResultCode> failed) override;
    void RequestChangeJob(int32_t masterJobId, Success success, Answered<int64_t> failed) override;
    void RequestTutorialProgress(int64_t characterId, Answered<Types::TutorialProgress> success,
                                 Answered<Network::TutorialProgressGet::Error> failed) override;
    void RequestUpdateTutorialProgress(Types::TutorialProgress progress, Success success,
                                       Answered<int64_t> failed) override;

  private:
    // Being a member of the derived class, this is destroyed before the events in the base, so the
    // subscriptions go before the events their handlers raise.
    std::vector<Platform::Subscription> _receivers;
};

}
