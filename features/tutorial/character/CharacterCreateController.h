#pragma once

#include <map>

#include "ui/framework/UIBehaviour.h"
#include "world/mediators/equipment/PlayerAvatarBagMediator.h"

namespace Tovanel::UI {

class AvatarPreviewRenderObject;

// The character that a new player is making: its looks, its name, and the figure that shows it.
class CharacterCreateController final : public UIBehaviour, public ICloseTriggerReceiver {
  public:
    // Called when he has finished.
    void SetCloseHandler(Delegate<void()> onClose) { _onClose = std::move(onClose); }
    void InvokeOnCloseHandler() { _onClose(); }
    bool IsInitialized() const { return _isInitialized; }

    Types::Race CurrentRace() const { return _characterAvatarInformation.Race; }
    // What a touch on this race's button would bring; of the current race, what it has brought.
    Types::Avatar LookOf(Types::Race race) const;
    // With the race's next preset, also where it is the current one.
    void SetRace(Types::Race race);
    void SetFinishPose();

    // Whether the servers accept it. A refusal is told to the player, unless he is still typing.
    Routine<bool> RequestSetCharacterName(std::string characterName, bool isTyping);
    Routine<bool> RequestUpdateCharacterInfo();

    void OnStart() override;
    void OnEnd() override { _avatarBag.Unregister(); }
    // There is no way back but out of the game.
    void OnCloseTriggered() override;

    FIELDS_AFTER(UIBehaviour, _previewRenderObject);

  private:
    Routine<> Initialize();
    Routine<> OfferToQuit();
    // The race's next preset.
    void Dress(World::CharacterAvatarInformation& avatar) const;
    void ApplyPreset();

    Ref<AvatarPreviewRenderObject> _previewRenderObject;

    World::Receiver<World::PlayerAvatarBagMediator> _avatarBag;
    World::CharacterAvatarInformation _characterAvatarInformation;
    // The next one of each race.
    std::map<Types::Race, size_t> _presetIndices;
    // Empty unless the servers have accepted it.
    std::string _characterName;
    Delegate<void()> _onClose;
    bool _isInitialized = false;
    RoutineSlot _quitDialog;
};

}
