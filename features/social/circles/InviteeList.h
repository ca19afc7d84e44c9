#pragma once

#include "features/profile/characters/BackToField.h"
#include "features/social/characters/CharacterListWindow.h"
#include "features/social/characters/CharacterLists.h"
#include "features/social/circles/Circles.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

// A window that gathers whom to invite: people are added through a door, and struck out here.
class InviteeList : public CharacterListWindow,
                    public ICharactersSet,
                    public IInviteOrderGet,
                    public IDraftHolder {
  public:
    void SetCharacters(CharacterList src) final;
    InviteOrder GetInviteOrder() final { return {.Existing = _existing, .Invite = _listInvite}; }
    bool HasDraft() const override { return !_listInvite.empty(); }

    void OnCreated() override;

    FIELDS_AFTER(CharacterListWindow, AS(_toSelectNewGroupMember, "toPicker"), _addButton, _cancelButton,
                 AS(_characterListController, "characterList"), _capacityText,
                 AS(_goZeroContentsText, "zeroContents"));

  protected:
    explicit InviteeList(const CircleKind& kind) : _kind(kind) {}

    virtual void UpdateList();
    // False, and the player is told, where one request can't take them all.
    bool CheckCount() const;
    // Names them in a dialog, if there are any.
    Routine<> TellNotInvited(std::vector<int64_t> failedCharacterIds);

    const CircleKind& _kind;
    CharacterList _existing, _listInvite;
    Ref<UITextReferenceBind> _capacityText;

  private:
    UITransitionDestination _toSelectNewGroupMember;
    Ref<UIButton> _addButton, _cancelButton;
    Ref<CharacterDeleteListViewController> _characterListController;
    Ref<SceneObject> _goZeroContentsText;
};

}
