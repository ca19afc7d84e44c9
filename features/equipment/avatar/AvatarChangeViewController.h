#pragma once

#include "features/equipment/avatar/AvatarChangeEditModel.h"
#include "features/menus/contents/ContentBase.h"
#include "world/mediators/equipment/PlayerAvatarBagMediator.h"

namespace Tovanel::UI {

// The dressing screen: holds the outfit that is being changed and all cards for it, and saves it on leaving.
class AvatarChangeViewController final : public ContentBase {
  public:
    UI::MenuType MenuType() const override { return UI::MenuType::AvatarChange; }
    bool IsInitialized() const override { return bool(_editModel); }

    bool IsChanged() const { return _editModel->IsChanged(); }
    const World::CharacterAvatarInformation& CurrentAvatarSet() const {
        return _editModel->CurrentAvatarSet();
    }
    AvatarChangeCards GetCards(const AvatarCategoryInfo& category) const;
    // What is worn but not owned has no card.
    AvatarChangeCards GetSelectedCards() const;

    // Puts it on, or takes it off.
    void SelectAvatarCard(const AvatarCardModel& card);
    void ResetAvatarSet() { _editModel->ResetCurrentAvatarSet(); }

    void OnClickBackButton() override { TransitionToExit(false); }
    void OnClickMainMenuButton() override { TransitionToExit(true); }

    void OnStart() override;
    void OnEnd() override;

    FIELDS_AFTER(ContentBase, _changeNote);

  private:
    Routine<> Load();
    void InitializeAvatarChangeWindow(int64_t currentSetId,
                                      const std::vector<World::CharacterAvatarInformation>& sets,
                                      World::AvatarPartId mainWeaponId,
                                      const std::vector<Types::Armor>& armors,
                                      const std::vector<Types::Accessory>& accessories);
    void TransitionToExit(bool toMainMenu);
    Routine<> SaveIfChanged();
    Routine<bool> Save();
    Routine<bool> RequestAvatarUpdate();

    Ref<SceneObject> _changeNote;

    World::Receiver<World::PlayerAvatarBagMediator> _bag;
    std::shared_ptr<AvatarChangeEditModel> _editModel;
    // Armor and accessories in the order of their bags, then hair and colours.
    AvatarChangeCards _cardModels;
    Subscription _quitting;
    bool _isLeaving = false;
};

}
