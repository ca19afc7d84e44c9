/*
 * Holds what the client knows of the account and its character, and turns the provider's callbacks
 * into promises. The order of calls is Initialize, Startup, SelectCharacter, Login: Startup
 * fetches the character ids, selecting is checked against them, and Login sends the selection to
 * the server. The character itself then arrives through the sync events wired in Initialize, not
 * through Login's promise. Tutorial progress is kept here as a copy of the server's value. A few
 * marks live in the preferences and outlast the process: the last character, its search code and
 * whether the account was restored.
 */
#include "app/session/AccountAgent.h"

#include <algorithm>

#include "app/session/AccountProvider.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "data/masterdata/Quests.h"
#include "data/savedata/SaveData.h"
#include "foundation/EventBus.h"
#include "network/SystemEvents.h"
#include "platform/core/ParseNumber.h"
#include "platform/core/Text.h"
#include "platform/system/Preferences.h"

namespace App {

using namespace Foundation;
using namespace Platform;
using namespace Tovanel::Events;
using Types::TutorialProgress;
using ProgressError = Network::TutorialProgressGet::Error;

namespace {

constexpr const char* LastLoginCharacterIdKey = "AccountAgent.LastLoginCharacterId";
constexpr const char* LastLoginSearchCodeKey = "AccountAgent.LastLoginSearchCode";
constexpr const char* RestoredMarkKey = "AccountAgent.RestoredMark";
// A prefix: the id is appended directly, so character 42 has the key AccountAgent.FromElsewhere42.
constexpr const char* FromElsewhereKey = "AccountAgent.FromElsewhere";  // for each character

constexpr const char* NotStarted = "AccountAgent not Startup yet.";
constexpr const char* NoProvider = "AccountProvider not setting yet.";
constexpr const char* BlankName = "Don't allow CharacterName to null or whiteSpace";

using Resolve = Promise<>::Fulfilled;
using Reject = Promise<>::Rejected;

// Carries the client's own codes as int64_t, the type also used for the server's codes, so that a
// caller can handle both kinds of refusal in one place.
RequestFailedException<int64_t> Refusal(const std::string& message, AccountAgent::ClientErrorCode code) {
    return {message, int64_t(code)};
}

// A failure callback that rejects with the server's code, which also fills the message.
template <class Code>
Delegate<void(Code)> RejectWithCode(Reject reject, const char* message) {
    // Copies the pointer and not the text, so the message must outlive the request. The callers
    // here pass literals.
    return [=](Code code) {
        reject(std::make_exception_ptr(RequestFailedException<Code>(Format(message, code), code)));
    };
}

std::optional<int64_t> LastLoginCharacterId() {
    return ParseNumber<int64_t>(Preferences::GetText(LastLoginCharacterIdKey, ""));
}

template <class T>
bool Has(const std::vector<T>& list, T item) {
    return std::ranges::find(list, item) != list.end();
}

}

// Lets the save data ask for the character whose data is meant; the binding is held in a member
// for as long as the agent lives.
AccountAgent::AccountAgent() : _savesFor(Data::SaveData::CurrentCharacterId.Bind(&CurrentCharacterId)) {}
AccountAgent::~AccountAgent() = default;

int64_t AccountAgent::CurrentCharacterId() {
    const AccountAgent& agent = Get();
    // The character the server has sent goes before the one merely selected, and -1 stands for
    // neither. Between SelectCharacter and the first sync this already gives the selected id.
    return agent._character ? agent._character->UnitId : agent._selectedCharacter.value_or(-1);
}

const CharacterInformation& AccountAgent::Character() {
    if (!HasCharacterInfo()) throw InvalidOperation("The server has not told of the character yet");
    return *Get()._character;
}

const AreaInformation& AccountAgent::Area() {
    if (!HasAreaInfo()) throw InvalidOperation("The character is in no area yet");
    return *Get()._area;
}

void AccountAgent::SetCurrentMasterJobId(int32_t masterJobId) {
    // Dropped without notice while no character has been synced, since there is no record to
    // change.
    if (_character) _character->MasterJobId = masterJobId;
}

void AccountAgent::SetCurrentAreaInfo(int64_t areaId, int32_t masterAreaId, int32_t masterFieldId) {
    _area = {areaId, masterAreaId, masterFieldId};
}

bool AccountAgent::IsContentSealed(ContentType content) { return Has(Get()._sealedContents, content); }

ContentStop AccountAgent::IsContentStop(ContentType content) {
    using enum ContentStopReason;
    // A seal outranks the other two reasons, and a ban outranks an emergency stop: content that is
    // both sealed and banned is reported as sealed.
    if (!IsContentSealed(content)) {
        if (Has(Get()._bannedContents, content)) return {Ban};
        return {Has(Get()._emergencyStopContents, content) ? Emergency : None};
    }
    const auto& tables = Data::Master();
    const auto& releases = tables.ExcelReleaseContentTable->items;
    // Goes from the content to its release entry, on to the quest that opens it and then to that
    // quest's group. A gap at any step leaves a null that falls through to the plain seal below.
    auto* const release = FirstWith(releases, &Data::ExcelReleaseContentTable::ReleaseContent::Content,
                                    ToContentCategory(content));
    const auto* quest = release ? tables.QuestTable->Find(release->MasterQuestId) : nullptr;
    const auto* group = quest ? tables.ExcelQuestGroupTable->Find(quest->QuestGroupId) : nullptr;
    if (!group) return {Seal};
    // The arguments fill the format string: first the chapter number, then the quest's name.
    return {Seal, SealContentFormatStringId, {group->ChapterNumber, quest->Name}};
}

void AccountAgent::Initialize(std::unique_ptr<IAccountProvider> accountProvider) {
    // Drops the earlier provider and what came from it, so after a second Initialize the agent
    // needs Startup and a selection again.
    CleanUp();
    _accountProvider = std::move(accountProvider);
    IAccountProvider& provider = Need(_accountProvider);
    // Makes a handler that replaces the whole list and then posts the event, so listeners that ask
    // back see the new content. The reference it holds points to a member of the agent, which also
    // owns the provider.
    const auto stops = [](std::vector<ContentType>& list) {
        return [&list](const std::vector<ContentType>& contents) {
            list = contents;
            EventBus::Post(ContentAccessStatusUpdatedEvent{});
        };
    };
    // False for as long as a sync is running. Login refuses while this is true, and the tutorial
    // waits for it after logging in.
    provider.NotifyBeginSyncCharacterData += [this] { _syncedCharacterInfo = false; };
    provider.NotifyEndSyncCharacterData += [this] { _syncedCharacterInfo = true; };
    provider.NotifySyncCharacterInfo += Bind<&AccountAgent::OnSyncCharacterInfo>(this);
    provider.NotifyBannedContentsUpdate += stops(_bannedContents);
    provider.NotifyEmergencyStopContentsUpdate += stops(_emergencyStopContents);
    // Replaces the list without an event, unlike the two lists above; only a release is announced.
    provider.NotifySyncSealedContents +=
        [this](const std::vector<ContentType>& sealed) { _sealedContents = sealed; };
    provider.NotifySealedContentsReleased += Bind<&AccountAgent::OnSealedContentsReleased>(this);
}

void AccountAgent::CleanUp() {
    _alreadyStartup = _syncedCharacterInfo = false;
    _selectedCharacter.reset();
    _accountProvider.reset();
    _containsCharacters.reset();
    _character.reset();
    _area.reset();
    _bannedContents.clear();
    _emergencyStopContents.clear();
    _sealedContents.clear();
}

// The mildest of three checks: a provider must be set, but Startup need not have run.
IAccountProvider& AccountAgent::Provider() const {
    if (!_accountProvider) throw Error(NoProvider);
    return *_accountProvider;
}

IAccountProvider& AccountAgent::StartedProvider() const {
    // Checked first, so that an agent that was cleaned up reports the missing Startup and not the
    // missing provider.
    if (!_alreadyStartup) throw Error(NotStarted);
    return Provider();
}

// The same conditions as StartedProvider, but refused with a client code for callers that tell
// errors apart by number.
IAccountProvider& AccountAgent::StartedProviderOrCode() const {
    if (!_alreadyStartup) throw Refusal(NotStarted, ClientErrorCode::NotStartup);
    if (!_accountProvider) throw Refusal(NoProvider, ClientErrorCode::NotSettingAccountProvider);
    return *_accountProvider;
}

bool AccountAgent::Contains(int64_t characterId) const {
    // False as well while no list has arrived, which is why nothing can be selected before
    // Startup.
    return _containsCharacters && Has(*_containsCharacters, characterId);
}

Promise<bool> AccountAgent::CheckLastLoginCharacterHasCompletedTutorial() {
    return Promise<bool>([&](Promise<bool>::Fulfilled resolve, Reject reject) {
        // Startup is not needed, so this can be asked before the character list is fetched. It
        // relies on the id stored by the last successful login.
        IAccountProvider& provider = Provider();
        if (!Preferences::Has(LastLoginCharacterIdKey)) throw Error("Not found last login character id.");
        const std::optional<int64_t> id = LastLoginCharacterId();
        if (!id) throw Error("Failed to parse last login character id.");
        provider.RequestTutorialProgress(
            *id,
            WhileAlive(*this,
                       [=, this](TutorialProgress progress) {
                           // Forced, because the value held may belong to another character and be
                           // higher. Keeping it also lets SelectCharacter do without a second
                           // request.
                           SetTutorialProgress(progress, true);
                           resolve(IsTutorialCompleted());
                       }),
            [=](ProgressError error) { reject(std::make_exception_ptr(Error(NameOf(error)))); });
    });
}

Promise<> AccountAgent::Startup() {
    return Promise<>([&](Resolve resolve, Reject reject) {
        // The contract is registered before the first request goes out.
        Provider().RegisterProtocolContract();
        Provider().RequestCharacterIds(
            WhileAlive(*this,
                       [=, this](const std::vector<int64_t>& ids) {
                           _containsCharacters = ids;
                           // Set only when the list is there. Until then, and after a failure, the
                           // calls that need a started agent are refused.
                           _alreadyStartup = true;
                           resolve();
                       }),
            RejectWithCode<Types::CharacterListResultCode>(reject, "failed to login errorCode<{0}>"));
    });
}

Promise<> AccountAgent::CreateCharacter(const std::string& characterName, const CharacterLook& look) {
    return Promise<>([&](Resolve resolve, Reject reject) {
        IAccountProvider& provider = StartedProviderOrCode();
        if (IsBlank(characterName)) throw Refusal(BlankName, ClientErrorCode::DontAllowCharacterName);
        provider.RequestCreateCharacter(
            characterName, look,
            WhileAlive(*this,
                       [=, this](int64_t characterId) {
                           // The new character has to be in the list, or SelectCharacter would
                           // refuse it. An id that is already there is not added twice.
                           if (!_containsCharacters) _containsCharacters.emplace();
                           if (!Contains(characterId)) _containsCharacters->push_back(characterId);
                           resolve();
                       }),
            RejectWithCode<int64_t>(reject, "Failed to create character errorCode<{0}>"));
    });
}

// Tells the server nothing of the choice: it notes the id here and makes sure that the tutorial
// progress is known. The server hears of the selection in Login.
Promise<> AccountAgent::SelectCharacter(int64_t characterId) {
    return Promise<>([&](Resolve resolve, Reject reject) {
        IAccountProvider& provider = StartedProviderOrCode();
        if (!Contains(characterId)) {
            throw Refusal(Format("Account don't contains characterId<{0}>", characterId),
                          ClientErrorCode::DontContainCharacterId);
        }
        _selectedCharacter = characterId;
        // Saves a request when the progress was fetched for this same character. With 42 stored as
        // the last login and its progress known, selecting 42 resolves at once, while selecting 43
        // asks the server. Unstarted may just mean that nothing was fetched, so it asks as well.
        const bool progressIsKnown =
            LastLoginCharacterId() == characterId && _tutorialProgress != TutorialProgress::Unstarted;
        if (progressIsKnown) return resolve();
        provider.RequestTutorialProgress(
            characterId,
            WhileAlive(*this,
                       [=, this](TutorialProgress progress) {
                           SetTutorialProgress(progress, true);
                           resolve();
                       }),
            RejectWithCode<ProgressError>(reject, "Failed to get tutorialProgress errorCode<{0}>"));
    });
}

Promise<> AccountAgent::Login() {
    return Promise<>([&](Resolve resolve, Reject reject) {
        if (!_selectedCharacter)
            throw Refusal("character not selected yet.", ClientErrorCode::NotSelectedCharacter);
        if (_syncedCharacterInfo) throw Refusal("already logged in.", ClientErrorCode::AlreadyLoggedIn);
        // Copied, so that the answer is booked to the character that was asked for even if the
        // selection changes in the meantime.
        const int64_t id = *_selectedCharacter;
        // Needs no separate check for Startup: a selection can exist only after it, and CleanUp
        // clears both.
        Provider().RequestSelectCharacter(
            id,
            [=] {
                // Turns the mark for the whole installation into one for this character. It has to
                // be read before the removal below, and the first login after a restore uses it
                // up. If the login fails, nothing is touched and the mark waits for the next try.
                if (Preferences::Has(RestoredMarkKey))
                    Preferences::SetInt(FromElsewhereKey + std::to_string(id), 1);
                Preferences::Remove(RestoredMarkKey);
                Preferences::SetText(LastLoginCharacterIdKey, std::to_string(id));
                Preferences::Save();
                // Listeners hear of the login before the promise resolves, with the new id already
                // saved.
                SystemEvents::Get().OnLoggedIn.RaiseSafely(id);
                resolve();
            },
            [=](int64_t code, const std::string& message) {
                // Code and message are also passed on separately, so that a caller need not take
                // them out of the text.
                reject(std::make_exception_ptr(RequestSelectCharacterFailedException(
                    Format("Failed to login with characterId<{0}> errorCode<{1}> errorMessage<{2}>", id, code,
                           message),
                    code, message)));
            });
    });
}

Promise<> AccountAgent::VerifyCharacterName(const std::string& characterName) {
    using Code = Types::SystemWordCheckResultCode;
    return Promise<>([&](Resolve resolve, Reject reject) {
        IAccountProvider& provider = StartedProvider();
        // A blank name is refused without a request, but with a code of the server's own type, so
        // that the caller has one kind of error to handle.
        if (IsBlank(characterName)) throw RequestFailedException<Code>(BlankName, Code::WhiteSpace);
        provider.RequestVerifyCharacterName(
            characterName, resolve,
            RejectWithCode<Code>(reject, "Failed to create character errorCode<{0}>"));
    });
}

Promise<> AccountAgent::UpdateCharacter(const std::string& characterName, const CharacterLook& look) {
    using Code = Types::CharacterMakeResultCode;
    return Promise<>([&](Resolve resolve, Reject reject) {
        IAccountProvider& provider = StartedProvider();
        // The codes for this request differ from those of the name check; a blank name is reported
        // here as NgWordName.
        if (IsBlank(characterName)) throw RequestFailedException<Code>(BlankName, Code::NgWordName);
        provider.RequestUpdateCharacter(
            characterName, look, resolve,
            RejectWithCode<Code>(reject, "Failed to update character errorCode<{0}>"));
    });
}

// The copy held here follows the server: it is raised after the server has accepted the step and
// before the promise resolves. On a refusal it stays as it was.
Promise<> AccountAgent::UpdateTutorialProgress(TutorialProgress progress) {
    return Promise<>([&](Resolve resolve, Reject reject) {
        StartedProvider().RequestUpdateTutorialProgress(
            progress,
            WhileAlive(*this,
                       [=, this] {
                           // Not forced, so an answer that comes late for an earlier step cannot
                           // take the progress back.
                           SetTutorialProgress(progress, false);
                           resolve();
                       }),
            [=](int64_t code) {
                const Error error(
                    Format("Failed to update tutorialProgress{0} errorCode<{1}>", progress, code));
                reject(std::make_exception_ptr(error));
            });
    });
}

Promise<> AccountAgent::UpdateToFirstJob() {
    return Promise<>([&](Resolve resolve, Reject reject) {
        IAccountProvider& provider = StartedProvider();
        const int32_t firstJobId = Data::Master().TutorialParameterTable->FirstJobId();
        // Makes the call repeatable: a character that has the job already resolves without a
        // request.
        if (firstJobId == CurrentMasterJobId()) return resolve();
        provider.RequestChangeJob(firstJobId, resolve, [=](int64_t code) {
            reject(
                std::make_exception_ptr(Error(Format("Failed to change job request errorCode<{0}>", code))));
        });
    });
}

void AccountAgent::SetTutorialProgress(TutorialProgress progress, bool force) {
    // Unforced, the progress only rises, and an equal value is ignored too, so completing the
    // tutorial twice posts the event once. A forced value is taken as it is, and posts the event
    // each time it means completion.
    if (!force && _tutorialProgress >= progress) return;
    _tutorialProgress = progress;
    if (IsTutorialCompleted()) EventBus::Post(TutorialCompleteEvent{});
}

void AccountAgent::OnSyncCharacterInfo(const CharacterInformation& character) {
    _character = character;
    // The record is kept in either case. An id outside a known list only leaves the stored search
    // code alone and is logged; without a list there is nothing to check against.
    if (!_containsCharacters || Contains(character.UnitId)) {
        SetLastLoginSearchCode(character.SearchCode);
    } else {
        Log::Error(Format("Account not contain characterId : {0}", character.UnitId));
    }
}

void AccountAgent::OnSealedContentsReleased(const std::vector<ContentType>& contents) {
    // Removed before the event is posted, so that a listener that asks IsContentSealed gets the
    // new answer.
    std::erase_if(_sealedContents, [&](ContentType sealed) { return Has(contents, sealed); });
    EventBus::Post(ReleaseSealedContentEvent{contents});
}

bool AccountAgent::HasLastLoginSearchCode() const {
    return !Preferences::GetText(LastLoginSearchCodeKey, "").empty();
}
std::string AccountAgent::LastLoginSearchCode() const {
    return Preferences::GetText(LastLoginSearchCodeKey, "none");
}

void AccountAgent::SetLastLoginSearchCode(const std::string& searchCode) {
    Preferences::SetText(LastLoginSearchCodeKey, searchCode);
    Preferences::Save();
}

void AccountAgent::ForgetLastLogin() {
    // Clears the marks for the installation; the marks kept for single characters stay. The
    // removals are written out by the Save inside SetLastLoginSearchCode.
    for (const char* key : {LastLoginCharacterIdKey, RestoredMarkKey}) Preferences::Remove(key);
    SetLastLoginSearchCode("");
}

bool AccountAgent::IsRestored() const { return Preferences::Has(RestoredMarkKey); }

void AccountAgent::MarkRestored() {
    // Has to come first, since it removes the very mark that is set next.
    ForgetLastLogin();
    Preferences::SetInt(RestoredMarkKey, 1);
    Preferences::Save();
}

bool AccountAgent::HasComeFromElsewhere() {
    // The name built here has to match the key that Login writes: the prefix followed by the id of
    // the current character.
    return Preferences::Has(Data::SaveData::GetSaveDataName(FromElsewhereKey));
}

}
