#pragma once

#include "data/events/GameEvents.h"
#include "data/savedata/SaveData.h"
#include "platform/ui/Rectangle.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/widgets/UIAnimation.h"
#include "world/mediators/quests/QuestInprogressMediator.h"

namespace Tovanel::UI {

class ContentBase;

// The round button that opens the main menu, with a mark for a new weapon.
class OpenMainMenuButton final : public Component {
  public:
    Event<> OpenMainMenu;

    bool Interactable() const { return _button->Interactable(); }
    void SetInteractable(bool interactable);
    void SetActiveNewWeaponBadge(bool isActive);

    void OnCreated() override;

    FIELDS(_button, AS(_weaponGetBadgeTemplate, "weaponGetBadge"));

  private:
    void PlayBadge() const;

    Ref<UIButton> _button;
    // With the states "Badge" and "Disable".
    Asset<UIAnimation> _weaponGetBadgeTemplate;

    Ref<UIAnimation> _cloneWeaponGetBadge;
};

// The two lower corners of all contents and of the field: the way back, and the way to the main menu.
class FooterView final : public UIBehaviour {
  public:
    void Show(bool offersMainMenu = true);
    void Hide() { _footer->SetActive(false); }
    // There the menu button stands lower, in the input bar.
    void SetOverField(bool isOverField);

    // Every one of these ends in the content's OnClickBackButton.
    void PushExitButton(ExitButtonType type);
    void PopExitButton();
    void HideExitButton();
    void ClickBackButton();

    // It stays off while the menu is stopped, and in a quest that forbids it.
    void SetOpenMainMenuButtonInteractable(bool requested);
    // One that came since he last opened the deck.
    bool TellsOfNewWeapon() const { return *_hasNewWeapon; }

    void OnStart() override;
    void OnEnd() override;

    FIELDS_AFTER(UIBehaviour, _footer, _exitButtonHolder, _openMainMenuButton, _fieldOffset);

  private:
    // Its own screen's, else those of the first window above that has any.
    std::vector<ContentBase*> GetContents() const;
    void OnOpenMainMenu();
    bool OnNewWeaponReceived(Events::NewWeaponEvent& event);
    bool QuestAllowsMenu();

    Ref<SceneObject> _footer;
    Ref<Rectangle> _exitButtonHolder;
    Ref<OpenMainMenuButton> _openMainMenuButton;
    glm::vec2 _fieldOffset{0};

    Data::StoredRecord<bool> _hasNewWeapon{"NewWeapon"};
    World::Receiver<World::QuestInprogressMediator> _quest;
    Subscription _menuButton;
};

}
