/*
 * A row carries an entry to its widgets and carries the player's taps back to the list that built
 * it. OnCreated hooks up the widgets, Setup fills them, and BuildItem ties the row's actions to
 * those of the list. Entries are shared pointers, so a tick changes the very object that the
 * screen handed to the list.
 */
#include "features/social/characters/CharacterLists.h"

#include "platform/scene/ComponentFields.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

COMPONENT(CharacterListItem);
COMPONENT(CharacterToggleListItem);
COMPONENT(CharacterDeleteListItem);
COMPONENT(CharacterListViewController);
COMPONENT(CharacterToggleListViewController);
COMPONENT(CharacterDeleteListViewController);

namespace {

// To whatever the list's action is at the time: a screen may set it after the rows were made.
CharacterAction RelayTo(const CharacterAction& action) {
    // The capture is a reference into the list controller, so a row must not fire once its list is
    // gone.
    return [&action](CharacterCatalog::Character character) { action(character); };
}

}

void CharacterListItem::OnCreated() {
    // Data() is read at the click, since no entry exists yet when this is hooked up.
    _view->OnClickAction = [this](const SimpleProfilePlus&) { OnClickAction(Data()); };
}

void CharacterListItem::Setup(const CharacterCatalog::Character& model) {
    ListViewItem::Setup(model);
    _view->Setup(*model);
}

void CharacterToggleListItem::OnCreated() {
    CharacterListItem::OnCreated();
    _toggle->Changed += [this](bool isOn) {
        // Written before the action runs, so a handler that reads `Selected` finds the new state.
        Data()->Selected = isOn;
        OnChangeToggleAction(Data());
    };
}

void CharacterToggleListItem::Setup(const CharacterCatalog::Character& model) {
    CharacterListItem::Setup(model);
    // Silently, or filling the row would run the Changed handler and report a choice that the
    // player did not make.
    _toggle->SetSilently(model->Selected);
}

void CharacterDeleteListItem::OnCreated() {
    CharacterListItem::OnCreated();
    Wire(_deleteButton, [this] { OnClickDeleteAction(Data()); });
}

CharacterListItem* CharacterListViewController::BuildItem(const CharacterListItem& original,
                                                          SceneObject& parent) {
    // The base makes the row; only then are there actions to tie.
    CharacterListItem* const row = GridLayoutListViewController::BuildItem(original, parent);
    row->OnClickAction = RelayTo(OnClickAction);
    return row;
}

CharacterToggleListItem* CharacterToggleListViewController::BuildItem(const CharacterToggleListItem& original,
                                                                      SceneObject& parent) {
    CharacterToggleListItem* const row = GridLayoutListViewController::BuildItem(original, parent);
    row->OnClickAction = RelayTo(OnClickAction);
    row->OnChangeToggleAction = RelayTo(OnChangeToggleAction);
    return row;
}

CharacterDeleteListItem* CharacterDeleteListViewController::BuildItem(const CharacterDeleteListItem& original,
                                                                      SceneObject& parent) {
    CharacterDeleteListItem* const row = GridLayoutListViewController::BuildItem(original, parent);
    row->OnClickAction = RelayTo(OnClickAction);
    row->OnClickDeleteAction = RelayTo(OnClickDeleteAction);
    return row;
}

}
