#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/session/AccountErrors.h"
#include "app/session/ContentKinds.h"
#include "foundation/Singleton.h"
#include "foundation/tasks/Promise.h"
#include "network/records/Characters.h"
#include "platform/core/Event.h"
#include "platform/core/Format.h"

namespace App {

class IAccountProvider;

// What the servers are told of an appearance: {avatar.Race, avatar.ToCharacterShapeType()}.
struct CharacterLook {
    Types::Race Race{};
    Types::CharacterShape Shape;
};

// The character in play, as the server last reported it.
struct CharacterInformation {
    std::string AvatarDigest;
    int32_t MasterJobId = 0;
    std::string Name;
    Types::Race Race{};
    std::string SearchCode;
    int64_t UnitId = 0;
};

struct AreaInformation {
    int64_t AreaId = 0;
    int32_t MasterAreaId = 0;
    int32_t MasterFieldId = 0;
};

ENUM(ContentStopReason, (None, 0), (Seal, 1), (Ban, 2), (Emergency, 3));

// Why a content is closed, and the short notification that says what opens it, if there is one.
struct ContentStop {
    ContentStopReason Reason{};
    int32_t SimpleNotificationId = -1;
    std::vector<Platform::FormatArgument> FormatParameter{};

    explicit operator bool() const { return Reason != ContentStopReason::None; }
};

// The session of the account: who is played, where, how far the tutorial has come, and what is still closed.
class AccountAgent : public Foundation::Singleton<AccountAgent>, public Platform::Alive {
  public:
    template <class T = void>
    using Promise = Foundation::Promise<T>;

    // The agent's own rejections, carried by RequestFailedException<int64_t>.
    ENUM(ClientErrorCode, (NotStartup, 0x7FFF0001), (NotSettingAccountProvider, 0x7FFF0002),
         (DontAllowCharacterName, 0x7FFF0003), (NotSelectedCharacter, 0x7FFF0004),
         (AlreadyLoggedIn, 0x7FFF0005), (DontContainCharacterId, 0x7FFF0006));
    static constexpr int32_t SealContentFormatStringId = 190000000;

    // The one reported, else the one selected, else -1.
    static int64_t CurrentCharacterId();
    // The five below throw without it.
    static bool HasCharacterInfo() { return Get()._character.has_value(); }
    static const std::string& CurrentCharacterName() { return Character().Name; }
    static Types::Race CurrentCharacterRace() { return Character().Race; }
    static const std::string& CurrentCharacterAvatarDigest() { return Character().AvatarDigest; }
    static const std::string& CurrentSearchCode() { return Character().SearchCode; }
    static int32_t CurrentMasterJobId() { return Character().MasterJobId; }
    void SetCurrentMasterJobId(int32_t masterJobId);

    // The three below throw without it.
    static bool HasAreaInfo() { return Get()._area.has_value(); }
    static int64_t CurrentAreaId() { return Area().AreaId; }
    static int32_t CurrentMasterAreaId() { return Area().MasterAreaId; }
    static int32_t CurrentMasterFieldId() { return Area().MasterFieldId; }
    static int32_t CurrentChannelNumber() { return Get()._channelNumber; }
    void SetCurrentAreaInfo(int64_t areaId, int32_t masterAreaId, int32_t masterFieldId);
    void SetChannelNumber(int32_t channelNumber) { _channelNumber = channelNumber; }

    static bool IsContentSealed(ContentType content);
    // if (const ContentStop stop = AccountAgent::IsContentStop(content)) …
    static ContentStop IsContentStop(ContentType content);

    Types::TutorialProgress CurrentTutorialProgress() const { return _tutorialProgress; }
    bool IsTutorialCompleted() const { return _tutorialProgress == Types::TutorialProgress::Completed; }

    // The way in, in this order.
    void Initialize(std::unique_ptr<IAccountProvider> accountProvider);
    Promise<bool> CheckLastLoginCharacterHasCompletedTutorial();
    Promise<> Startup();
    // In the server's order; none before the start-up.
    const std::optional<std::vector<int64_t>>& ContainsCharacters() const { return _containsCharacters; }
    bool IsContainsCharacters() const { return _containsCharacters && !_containsCharacters->empty(); }
    Promise<> CreateCharacter(const std::string& characterName, const CharacterLook& look);
    Promise<> SelectCharacter(int64_t characterId);
    Promise<> Login();
    bool SyncedCharacterInfo() const { return _syncedCharacterInfo; }

    // For the tutorial.
    Promise<> VerifyCharacterName(const std::string& characterName);
    Promise<> UpdateCharacter(const std::string& characterName, const CharacterLook& look);
    Promise<> UpdateTutorialProgress(Types::TutorialProgress progress);
    Promise<> UpdateToFirstJob();

    // Keeps the tutorial's progress, the channel and what is stored on the device.
    void CleanUp();

    // Stored on the device.
    bool HasLastLoginSearchCode() const;
    std::string LastLoginSearchCode() const;
    void SetLastLoginSearchCode(const std::string& searchCode);
    // Where the device gets another account: who was played last is nobody's business any more.
    void ForgetLastLogin();
    // From a restore to the next login.
    bool IsRestored() const;
    // Forgets the last login too.
    void MarkRestored();
    // Whether the character began on another device, and came here by a restore.
    static bool HasComeFromElsewhere();

  private:
    friend Singleton;
    AccountAgent();
    ~AccountAgent();

    static const CharacterInformation& Character();
    static const AreaInformation& Area();

    // These throw what the operation's promise is then rejected with.
    IAccountProvider& Provider() const;
    IAccountProvider& StartedProvider() const;
    IAccountProvider& StartedProviderOrCode() const;

    bool Contains(int64_t characterId) const;
    void SetTutorialProgress(Types::TutorialProgress progress, bool force);
    void OnSyncCharacterInfo(const CharacterInformation& character);
    void OnSealedContentsReleased(const std::vector<ContentType>& contents);

    std::unique_ptr<IAccountProvider> _accountProvider;
    bool _alreadyStartup = false, _syncedCharacterInfo = false;
    std::optional<std::vector<int64_t>> _containsCharacters;
    std::optional<int64_t> _selectedCharacter;
    std::optional<CharacterInformation> _character;
    std::optional<AreaInformation> _area;
    int32_t _channelNumber = 0;
    Types::TutorialProgress _tutorialProgress{};
    std::vector<ContentType> _bannedContents, _emergencyStopContents, _sealedContents;
    Platform::Subscription _savesFor;
};

}
