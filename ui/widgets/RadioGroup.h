#pragma once

#include "ui/widgets/RadioButton.h"

namespace Tovanel::UI {

// Radio buttons of which one is selected: those of its template, or those that code registers.
class RadioGroup : public Component {
  public:
    // Raised when a tap selects a button, not when code does.
    Event<RadioButton&, int32_t> OnSelect;

    int32_t SelectedIndex() const { return _selectedIndex; }
    RadioButton* Selected() const;
    const std::vector<Ref<RadioButton>>& RadioButtons() const { return _radioButtons; }

    // Without event and sound. What is not in the group changes nothing.
    void Select(int32_t index) { SelectInternal(index, true); }
    void Select(const RadioButton& button) { Select(IndexOf(button)); }
    void SetSelectOnStartIndex(int32_t index) { _selectedIndexOnStart = index; }

    // A group that is filled by code selects nothing by itself.
    void RegisterRadioButton(RadioButton& button);
    void UnregisterRadioButton(RadioButton& button);
    void UnregisterAllRadioButton();

    void OnCreated() override;
    void OnStart() override;

    // Without a list: the buttons that stand below it in the template.
    FIELDS(_radioButtons, _selectedIndexOnStart, AS(_radioChangedUISoundName, "sound"));

  private:
    int32_t IndexOf(const RadioButton& button) const;
    void TakeAuthored();
    void SelectInternal(int32_t index, bool alsoTheButton);
    void OnSelectRadioButton(RadioButton& button);

    std::vector<Ref<RadioButton>> _radioButtons;
    int32_t _selectedIndexOnStart = 0;
    std::string _radioChangedUISoundName = "RadioChanged";

    int32_t _selectedIndex = 0;
    bool _hasTakenAuthored = false;
    // Code has filled it or chosen.
    bool _isInitialized = false;
};

}
