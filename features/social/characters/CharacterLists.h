/*
 * Pairs each list controller with its own row type, both working on the same shared entries. The
 * screen sets delegates on the controller, and BuildItem gives each new row relays to them, so a
 * screen does not deal with single rows. The toggle and delete rows build on the plain one and
 * keep its click.
 */
#pragma once

#include "features/social/GroupUtility.h"
#include "features/social/characters/CharacterBarView.h"
#include "platform/ui/controls/Toggle.h"
#include "ui/widgets/lists/GridLayoutListViewController.h"

// The three lists of players that windows have, and their rows. A screen sets its actions on the list.
namespace Tovanel::UI {

using CharacterAction = Delegate<void(CharacterCatalog::Character)>;

class CharacterListItem : public ListViewItem<CharacterCatalog::Character> {
  public:
    // Gets the entry itself, not a copy of the profile, so what a handler changes in it is seen by
    // whoever else holds it.
    CharacterAction OnClickAction;

    CharacterBarView& View() const { return *_view; }
    // The model must not be null, for the bar is filled from what it points to.
    void Setup(const CharacterCatalog::Character& model) override;
    void OnCreated() override;

    FIELDS(_view);

  private:
    Ref<CharacterBarView> _view;
};

// Its tick is the entry's `Selected`.
class CharacterToggleListItem final : public CharacterListItem {
  public:
    // Passes the entry without the new state, which is already in its `Selected`.
    CharacterAction OnChangeToggleAction;

    // Fills the bar first, then sets the tick from the entry.
    void Setup(const CharacterCatalog::Character& model) override;
    void OnCreated() override;

    FIELDS_AFTER(CharacterListItem, _toggle);

  private:
    Ref<Toggle> _toggle;
};

class CharacterDeleteListItem final : public CharacterListItem {
  public:
    // Only reports the press: the row takes nothing out of the list.
    CharacterAction OnClickDeleteAction;

    void OnCreated() override;

    FIELDS_AFTER(CharacterListItem, _deleteButton);

  private:
    Ref<UIButton> _deleteButton;
};

// ui/social/CharacterList
class CharacterListViewController final
    : public KeepPositionGridLayoutViewController<CharacterCatalog::Character, CharacterListItem> {
  public:
    CharacterAction OnClickAction;

  private:
    CharacterListItem* BuildItem(const CharacterListItem& original, SceneObject& parent) override;
};

// ui/social/CharacterToggleList
class CharacterToggleListViewController final
    : public GridLayoutListViewController<CharacterCatalog::Character, CharacterToggleListItem> {
  public:
    CharacterAction OnClickAction, OnChangeToggleAction;

  private:
    CharacterToggleListItem* BuildItem(const CharacterToggleListItem& original, SceneObject& parent) override;
};

// ui/social/CharacterDeleteList
class CharacterDeleteListViewController final
    : public KeepPositionGridLayoutViewController<CharacterCatalog::Character, CharacterDeleteListItem> {
  public:
    CharacterAction OnClickAction, OnClickDeleteAction;

  private:
    CharacterDeleteListItem* BuildItem(const CharacterDeleteListItem& original, SceneObject& parent) override;
};

}
