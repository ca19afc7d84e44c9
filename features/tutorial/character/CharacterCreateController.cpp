/*
 * Holds the look and name of the character being made, takes the looks from each race's presets
 * and sends the result to the servers. OnStart picks a random starting preset per race, then
 * Initialize fetches the avatar the player wears, lays a preset over it and hands it to the
 * preview figure. From then on SetRace changes that one avatar record, while LookOf works on a
 * copy. Saving has a fixed order: RequestSetCharacterName must have stored an accepted name before
 * RequestUpdateCharacterInfo sends anything.
 */
#include "features/tutorial/character/CharacterCreateController.h"

#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "app/session/SceneDirector.h"
#include "data/events/DialogEvents.h"
#include "data/events/Notices.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Races.h"
#include "features/equipment/avatar/AvatarPreviewRenderObject.h"
#include "platform/core/Waits.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Random.h"
#include "world/mediators/Asking.h"
#include "world/mediators/equipment/AvatarDataConverter.h"

namespace Tovanel::UI {

COMPONENT(CharacterCreateController);

using App::AccountAgent, World::AvatarPartId;
using WordCheck = Types::SystemWordCheckResultCode;
using Making = Types::CharacterMakeResultCode;

namespace {

// No character in the field has this one.
constexpr const char* AvatarDigest = "CharacterCreateAvatarDigest_hoge";

constexpr int32_t NgWordId = 20000000, TooLongId = 20000001, WhiteSpaceId = 20000002, UnusableId = 20000003;
// Codes that are not listed end in the general failure notice. NgWord, for one, posts 20000000.
constexpr std::pair<WordCheck, int32_t> NameRefusals[] = {{WordCheck::WhiteSpace, WhiteSpaceId},
                                                          {WordCheck::IllegalCharacters, UnusableId},
                                                          {WordCheck::NgWord, NgWordId}};
constexpr std::pair<Making, int32_t> MakingRefusals[] = {{Making::NameTooLong, TooLongId},
                                                         {Making::NgWordName, NgWordId}};

const Data::RaceInfoTable& Races() { return *Data::Master().RaceInfoTable; }

// Only some codes are about the name.
template <class Code, size_t N>
void TellOfRefusal(const Foundation::Promise<>& asked, const std::pair<Code, int32_t> (&notifications)[N],
                   void (*tellOfFailure)()) {
    // Only the rejection handler is given, so a fulfilled promise passes without a notice. The
    // table is captured by reference and read when the promise fails, so it must outlive this
    // call, as the two static tables do.
    asked.Then({}, [&notifications, tellOfFailure](std::exception_ptr reason) {
        const auto* const refusal = ErrorAs<App::RequestFailedException<Code>>(reason);
        for (const auto& [code, id] : notifications) {
            if (refusal && refusal->Error == code) return Events::SimpleNotificationEvent::Post(id);
        }
        tellOfFailure();
    });
}

}

void CharacterCreateController::OnStart() {
    for (const auto& row : Races().items) {
        // A race without presets gets no index here. Dress returns for such a race before it
        // reaches at(), which would throw on a missing entry.
        if (const auto count = int32_t(row.CharacterCreateInfo.AvatarPresets.size()))
            _presetIndices[row.Race] = size_t(Random::Range(0, count));
    }
    _avatarBag.Register();
    Start(Initialize());
}

Routine<> CharacterCreateController::Initialize() {
    const Busy busy;
    auto bag = co_await Ask(_avatarBag->RequestPlayerAvatarBag);
    const World::CharacterAvatarInformation* const worn =
        bag ? FirstWith(bag.Value<1>(), &World::CharacterAvatarInformation::SetId, bag.Value<0>()) : nullptr;
    // Either the request failed or no set has the worn id. _isInitialized then stays false, so a
    // state that waits for it does not move on.
    if (!worn) {
        Log::Error("failed to get avatar bag.");
        co_return App::SceneDirector::MoveToErrorScene(App::SceneDirector::GeneralErrorDialogId);
    }
    _characterAvatarInformation = *worn;
    _characterAvatarInformation.AvatarDigest = AvatarDigest;
    _characterAvatarInformation.MainWeaponId = bag.Value<2>();
    ApplyPreset();
    _previewRenderObject->Initialize(AccountAgent::CurrentCharacterId(), _characterAvatarInformation);
    // Set last, so that whoever sees it finds the avatar dressed and the figure built.
    _isInitialized = true;
}

void CharacterCreateController::Dress(World::CharacterAvatarInformation& avatar) const {
    const auto* const row = Races().Find(avatar.Race);
    if (!row || row->CharacterCreateInfo.AvatarPresets.empty()) return;
    const auto& presets = row->CharacterCreateInfo.AvatarPresets;
    // The indices only count up, and the remainder brings them back into range: with 3 presets,
    // index 2 gives the last one and index 3 the first again.
    const auto& preset = presets[_presetIndices.at(avatar.Race) % presets.size()];
    avatar.EyeColorId = AvatarPartId(preset.MasterEyeColorId);
    avatar.FaceId = AvatarPartId(preset.MasterFaceId);
    avatar.HairColorId = AvatarPartId(preset.MasterHairColorId);
    avatar.HairStyleId = AvatarPartId(preset.MasterHairId);
    avatar.SkinColorId = AvatarPartId(preset.MasterSkinColorId);
}

void CharacterCreateController::ApplyPreset() {
    Dress(_characterAvatarInformation);
    // Counted up after dressing, so the index already stands at the preset that the next choice of
    // this race will bring.
    ++_presetIndices[CurrentRace()];
}

void CharacterCreateController::SetRace(Types::Race race) {
    _characterAvatarInformation.Race = race;
    ApplyPreset();
    _previewRenderObject->UpdateCharacter(_characterAvatarInformation, false);
}

Types::Avatar CharacterCreateController::LookOf(Types::Race race) const {
    World::CharacterAvatarInformation avatar = _characterAvatarInformation;
    // The exchange writes the new race and yields the old one. The current race keeps the looks it
    // has; another is dressed from its next preset without moving the index, so a later SetRace
    // brings the same looks.
    if (std::exchange(avatar.Race, race) != race) Dress(avatar);
    Types::Avatar look = World::AvatarDataConverter::ToAvatar(avatar);
    // Each look has a picture of its own.
    const Types::CharacterShape& shape = look.Shape;
    look.Digest += Format("_{0}_{1}_{2}_{3}", look.Race, shape.HairId, shape.HairColorId, shape.SkinColorId);
    return look;
}

void CharacterCreateController::OnCloseTriggered() {
    if (!_quitDialog.Running()) _quitDialog.Start(*this, OfferToQuit());
}

Routine<> CharacterCreateController::OfferToQuit() {
    if (co_await Events::AskWhetherToQuit()) Loop::Quit();
}

void CharacterCreateController::SetFinishPose() { _previewRenderObject->SetFinishPose(); }

Routine<bool> CharacterCreateController::RequestSetCharacterName(std::string characterName, bool isTyping) {
    // Cleared before the wait, so that an earlier accepted name cannot be saved while this one is
    // unanswered, refused or out of time.
    _characterName.clear();
    const Foundation::Promise<> check = AccountAgent::Get().VerifyCharacterName(characterName);
    co_await World::EndsInTime(check);
    if (check.IsFulfilled()) {
        _characterName = characterName;
    } else if (!isTyping && check.Ready()) {
        TellOfRefusal(check, NameRefusals, &Events::NotifyNotLoaded);
    } else if (!isTyping) {
        Events::NotifyNotLoaded();
    }
    co_return check.IsFulfilled();
}

Routine<bool> CharacterCreateController::RequestUpdateCharacterInfo() {
    if (_characterName.empty()) co_return false;
    const Foundation::Promise<> making = AccountAgent::Get().UpdateCharacter(
        _characterName, {CurrentRace(), _characterAvatarInformation.ToCharacterShapeType()});
    // Waits for an answer with no time limit of its own, unlike the name check.
    co_await Until([&] { return making.Ready(); });
    TellOfRefusal(making, MakingRefusals, &Events::NotifyNotSaved);
    co_return making.IsFulfilled();
}

}
