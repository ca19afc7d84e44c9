/*
 * Turns account requests into messages to the game server, or in one case an HTTP call, and turns
 * server notifications into the provider's events. A request hands its two callbacks to the reply
 * handler, which tests the result code, logs most failures and calls success or failed.
 * Notifications take the other path: RegisterProtocolContract subscribes to the login and
 * character protocols, and its handlers convert wire types to the app's own before raising an
 * event. Requests keep no state in the provider; its own field holds just the subscriptions.
 * Analytics events go out only after a reply that reports success.
 */
#include "app/session/AccountProvider.h"

#include "app/session/analytics/AdSdk.h"
#include "app/session/analytics/MobileServicesManager.h"
#include "network/BuildInformation.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/ConnectAgent.h"
#include "network/tcp/ServerConnection.h"
#include "network/tcp/SessionFamilies.h"
#include "platform/core/Guarded.h"
#include "platform/core/Log.h"

namespace App {

using namespace Network;
using namespace Platform;

namespace {

// The step has succeeded, whatever becomes of its statistics.
template <class Send>
void Report(const Send& send) {
    Guarded("Sending an analytics event", send);
}

}

// Clearing the old subscriptions first keeps a second call from leaving two handlers on one
// notification, which would raise each event twice. The handlers capture this, so their
// subscriptions are kept in a member of the same object.
void AccountProvider::RegisterProtocolContract() {
    auto& login = GameServer::Instance().LoginProtocol();
    auto& character = GameServer::Instance().CharacterProtocol();
    _receivers.clear();
    _receivers.push_back(
        login.OnBeginSyncDataNotification.Add([this](int64_t) { NotifyBeginSyncCharacterData.Raise(); }));
    _receivers.push_back(
        login.OnEndSyncDataNotification.Add([this](int64_t) { NotifyEndSyncCharacterData.Raise(); }));
    _receivers.push_back(login.OnCharacterInfoNotification.Add(
        [this](int64_t characterId, const std::string& name, const Types::Avatar& avatar,
               const Types::Job& job, const std::string& searchCode) {
            Log::Info("AccountProvider.OnReceiveSyncCharacterInfoNotification");
            // The braces fill CharacterInformation by position, so this order must follow its
            // fields. The name and the search code are both strings: swapping them would still
            // compile. The job id needs its cast because braces refuse a narrowing conversion.
            NotifySyncCharacterInfo.Raise(
                {avatar.Digest, int32_t(job.MasterJobId), name, avatar.Race, searchCode, characterId});
        }));
    // Passes on just the contents whose reason is NotReleased. Of three seals with two such
    // reasons, two contents reach the event; with none, the event is still raised, with an empty
    // list.
    _receivers.push_back(
        character.OnSealContentsListNotification.Add([this](const std::vector<Types::SealContent>& sealed) {
            Contents contents;
            for (const Types::SealContent& seal : sealed) {
                if (seal.SealReason == Types::SealReason::NotReleased)
                    contents.push_back(ToContentType(seal.ContentCategory));
            }
            NotifySyncSealedContents.Raise(contents);
        }));
    // Carries the released categories over in the order received, without filtering or removing
    // duplicates.
    _receivers.push_back(character.OnReleaseContentsListNotification.Add(
        [this](const std::vector<Types::ContentCategory>& released) {
            Contents contents;
            for (const Types::ContentCategory category : released)
                contents.push_back(ToContentType(category));
            NotifySealedContentsReleased.Raise(contents);
        }));
}

// Reduces the server's characters to their ids, keeping their order. An account with no characters
// is a success with an empty list, not a failure. The handler captures by value, as do those of
// the other requests, so it has its own copies of the callbacks once this call has returned.
void AccountProvider::RequestCharacterIds(Answered<const std::vector<int64_t>&> success,
                                          Answered<Types::CharacterListResultCode> failed) {
    Log::Info("CharacterListRequest");
    GameServer::Instance().LoginProtocol().SendCharacterListRequest(
        Need(ConnectAgent::Get()).SessionToken(), BuildInformation::Load().GetStoreType(),
        [=](Types::CharacterListResultCode code, const std::vector<Types::SelectableCharacter>& characters) {
            if (code != Types::CharacterListResultCode::Success) {
                Log::Error("Failed CharacterListRequest : " + NameOf(code));
                return failed(code);
            }
            std::vector<int64_t> ids;
            for (const Types::SelectableCharacter& character : characters)
                ids.push_back(character.CharacterId);
            success(ids);
        });
}

// A result of 0 means created, and only then is the new character's id passed on. Any other result
// goes to failed unchanged, so the caller sees the server's own number.
void AccountProvider::RequestCreateCharacter(const std::string& characterName, const CharacterLook& look,
                                             Answered<int64_t> success, Answered<int64_t> failed) {
    Log::Info("CharacterCreateRequest");
    GameServer::Instance().LoginProtocol().SendCharacterCreateRequest(
        characterName, look.Race, look.Shape, [=](int64_t result, int64_t characterId) {
            if (result == 0) return success(characterId);
            Log::Error(Format("Failed CharacterCreateRequest : {0}", result));
            failed(result);
        });
}

// On success the caller's callback runs first, so whatever it sets up is in place before the
// mobile services and the login event follow. An id of 0 skips SystemInit, but the event is still
// sent. On failure a missing server message becomes an empty string, so failed always gets a text.
void AccountProvider::RequestSelectCharacter(int64_t characterId, Success success,
                                             Delegate<void(int64_t, const std::string&)> failed) {
    Log::Info("CharacterSelectRequest");
    GameServer::Instance().LoginProtocol().SendCharacterSelectRequest(
        characterId, [=](int64_t result, const std::optional<std::string>& message) {
            if (result != 0) {
                Log::Error(Format("Failed CharacterSelectRequest : errorCode<{0}> errorMessage<{1}>", result,
                                  message));
                return failed(result, message.value_or(""));
            }
            success();
            if (characterId != 0) Need(MobileServicesManager::Get(true)).SystemInit(characterId);
            Report([] { AdSdk::SendCharLoginEvent(0); });
        });
}

// Although look comes in as a reference, the by-value capture copies the whole object, so the race
// is still there for the analytics event when the reply comes. That event follows the success
// callback.
void AccountProvider::RequestUpdateCharacter(const std::string& characterName, const CharacterLook& look,
                                             Success success,
                                             Answered<Types::CharacterMakeResultCode> failed) {
    Log::Info("CharacterMakeRequest");
    GameServer::Instance().CharacterProtocol().SendCharacterMakeRequest(
        characterName, look.Race, look.Shape, [=](Types::CharacterMakeResultCode code) {
            if (code != Types::CharacterMakeResultCode::Success) {
                Log::Error(Format("Failed to make character : {0}", code));
                return failed(code);
            }
            success();
            Report([&] { AdSdk::SendCharCreateEvent(int32_t(look.Race)); });
        });
}

// Has the server check the word under the Name category. The optional text in the reply is
// ignored, and a refusal is not logged here: the code handed to failed is its only trace.
void AccountProvider::RequestVerifyCharacterName(const std::string& characterName, Success success,
                                                 Answered<Types::SystemWordCheckResultCode> failed) {
    GameServer::Instance().SystemProtocol().SendWordCheckRequest(
        characterName, Types::SystemWordCheckCategory::Name,
        [=](Types::SystemWordCheckResultCode code, const std::optional<std::string>&) {
            if (code == Types::SystemWordCheckResultCode::Ok) {
                success();
            } else {
                failed(code);
            }
        });
}

// The job in the reply is dropped, so success tells the caller only that the change to the
// masterJobId it asked for went through.
void AccountProvider::RequestChangeJob(int32_t masterJobId, Success success, Answered<int64_t> failed) {
    GameServer::Instance().CharacterProtocol().SendJobChangeRequest(
        masterJobId, [=](int64_t result, const Types::Job&) {
            if (result == 0) return success();
            Log::Error(Format("Failed SendJobChangeRequest : {0}", result));
            failed(result);
        });
}

// Goes over HTTP and names the character explicitly, whereas the update below uses the game
// connection and sends the progress alone.
void AccountProvider::RequestTutorialProgress(int64_t characterId, Answered<Types::TutorialProgress> success,
                                              Answered<TutorialProgressGet::Error> failed) {
    using Error = TutorialProgressGet::Error;
    Log::Info("CharacterTutorialProgressRequest");
    TutorialProgressGetRequest({characterId}).Send([=](const TutorialProgressGetResponse& response) {
        std::optional<Error> error = response.ErrorCode();
        // Success needs both the code None and a body. An absent code compares unequal to None, so
        // it falls through to the failure path too.
        if (error == Error::None && response.Data) {
            Log::Info(Format("CharacterTutorialProgressReceive - {0}", response.Data->Progress));
            return success(response.Data->Progress);
        }
        // None without a body is no usable error, so it is cleared and treated like an absent
        // code: the log says "Unknown Error" and failed gets InvalidRequestParameter. Any other
        // code is logged by name and passed on as it is.
        if (error == Error::None) error.reset();
        Log::Error(Format("CharacterTutorialProgressRequest Failed : {0}",
                          error ? NameOf(*error) : "Unknown Error"));
        failed(error.value_or(Error::InvalidRequestParameter));
    });
}

// Each accepted step ends in success, but only Completed sends the tutorial event. Here the event
// goes out before the callback, unlike in the select and update requests.
void AccountProvider::RequestUpdateTutorialProgress(Types::TutorialProgress progress, Success success,
                                                    Answered<int64_t> failed) {
    Log::Info(Format("CharacterTutorialProgressUpdateRequest : {0}", progress));
    GameServer::Instance().TutorialProtocol().SendTutorialProgressUpdateRequest(
        progress, [=](int64_t result) {
            if (result != 0) {
                Log::Error(Format("Failed to update tutorialProgress : {0}", result));
                return failed(result);
            }
            Log::Info(Format("SuccessSendTutorialProgressUpdateRequest : {0} {1}", progress, result));
            if (progress == Types::TutorialProgress::Completed)
                Report([] { AdSdk::SendTutorialCompleteEvent(); });
            success();
        });
}

}
