/*
 * Keeps one button of a list selected. A tap arrives through the button's OnClick, updates the
 * others and the index, then raises the group's event and plays the sound; Select from code takes
 * the same inner path without these two. TakeAuthored gathers the template's buttons and
 * subscribes to them, and the methods that select or register call it first because they may run
 * before the created hook.
 */
#include "ui/widgets/RadioGroup.h"

#include "platform/scene/ComponentFields.h"
#include "ui/framework/UISound.h"

namespace Tovanel::UI {

COMPONENT(RadioGroup);

void RadioGroup::OnCreated() { TakeAuthored(); }

// Also before its own created hook, in which a screen above it may select already.
void RadioGroup::TakeAuthored() {
    // Runs once, as a second pass would subscribe to the same buttons again.
    if (std::exchange(_hasTakenAuthored, true)) return;
    if (_radioButtons.empty())
        for (RadioButton* button : Object().GetAllBelow<RadioButton>(Inactive::Include))
            _radioButtons.emplace_back(button);
    for (const Ref<RadioButton>& button : _radioButtons)
        if (button) button->OnClick += Bind<&RadioGroup::OnSelectRadioButton>(this);
}

void RadioGroup::OnStart() {
    if (!_isInitialized) Select(_selectedIndexOnStart);
}

RadioButton* RadioGroup::Selected() const {
    // The cast turns a negative index into a huge one, so a single comparison rejects both ends.
    return size_t(_selectedIndex) < _radioButtons.size() ? _radioButtons[size_t(_selectedIndex)].Get()
                                                         : nullptr;
}

int32_t RadioGroup::IndexOf(const RadioButton& button) const {
    for (size_t i = 0; i < _radioButtons.size(); ++i)
        if (_radioButtons[i] == &button) return int32_t(i);
    return -1;
}

void RadioGroup::RegisterRadioButton(RadioButton& button) {
    // Must come before the new button is added: a list that is no longer empty would keep the
    // buttons below from being gathered.
    TakeAuthored();
    if (IndexOf(button) >= 0) return;
    // Keeps OnStart from selecting its start index.
    _isInitialized = true;
    _radioButtons.emplace_back(button);
    button.OnClick += Bind<&RadioGroup::OnSelectRadioButton>(this);
}

void RadioGroup::UnregisterRadioButton(RadioButton& button) {
    if (std::erase(_radioButtons, Ref(button)))
        button.OnClick.Remove(Bind<&RadioGroup::OnSelectRadioButton>(this));
}

void RadioGroup::UnregisterAllRadioButton() {
    TakeAuthored();
    for (const Ref<RadioButton>& button : std::exchange(_radioButtons, {}))
        if (button) button->OnClick.Remove(Bind<&RadioGroup::OnSelectRadioButton>(this));
}

void RadioGroup::SelectInternal(int32_t index, bool alsoTheButton) {
    TakeAuthored();
    // Also stops the -1 that IndexOf gives for a stranger, before any button is deselected.
    if (size_t(index) >= _radioButtons.size()) return;
    for (size_t i = 0; i < _radioButtons.size(); ++i) {
        const bool isIt = i == size_t(index);
        // After a tap the tapped button is left out, because it selects itself in
        // UpdateSelectionState once OnClick returns.
        if (_radioButtons[i] && (!isIt || alsoTheButton)) _radioButtons[i]->SetSelected(isIt);
    }
    _selectedIndex = index;
    _isInitialized = true;
}

void RadioGroup::OnSelectRadioButton(RadioButton& button) {
    const int32_t index = IndexOf(button);
    if (index < 0) return;
    // Comes before the event, so listeners already read the new index.
    SelectInternal(index, false);
    OnSelect.Raise(button, index);
    PlayUISound(_radioChangedUISoundName);
}

}
