#pragma once

#include "data/events/DialogEvents.h"
#include "data/events/GameEvents.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Layout.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"

namespace Tovanel::UI {

// One answer of a dialog.
class DialogButton final : public Component {
  public:
    void Setup(int32_t id, const std::string& captionText, Delegate<void(int32_t)> onClickCallback);
    int32_t ButtonId() const { return _buttonId; }

    bool Interactable() const { return _button->Interactable(); }
    void SetInteractable(bool interactable) { _button->SetInteractable(interactable); }

    FIELDS(_button, _caption);

  private:
    Ref<UIButton> _button;
    Ref<TextElement> _caption;

    int32_t _buttonId = 0;
};

// A title, a body and a row of buttons. It closes with "Close" and the id of the button, an int32_t. A tap
// beside it gives the default answer, Return the main one.
class DialogWindow final : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    void Initialize(const Events::DialogEvent& info);
    void Initialize(const Events::DialogEvent_CBT& info);
    bool IsInitialized() const override { return _isInitialized; }

    // For a body that allows an answer only once it is filled in. Null where there is none.
    DialogButton* GetButton(int32_t buttonId) const;
    void Close(int32_t result) { CloseWindow("Close", result); }

    void OnStart() override;
    void OnEnd() override;
    void OnCloseTriggered() override { Close(_defaultButtonId); }

    FIELDS_AFTER(ModalWindowViewBase, _panel, _title, _bodyParent, _buttonParent, _buttonColumn,
                 _dismissButton, _cover, _buttonTemplates, _graveDialogs, _graveButton, _dialogHeightMax);

  private:
    using ButtonInfo = Events::DialogEvent_CBT::ButtonInfo;

    void SetTitle(const std::string& title);
    void SetButtons(const std::vector<ButtonInfo>& entries, bool isGrave = false);
    void SetBody(SceneObject* body, int32_t id, const std::string& comment,
                 const std::vector<FormatArgument>& parameters);
    void SetDisplayPriority(Events::DisplayPriority priority);
    bool OnQuestDialogClose(Events::QuestDialogCloseEvent&);
    Routine<> WaitForOtherTouches();

    Ref<Rectangle> _panel;
    Ref<TextElement> _title;
    Ref<LayoutElement> _bodyParent;
    // More than two buttons stand below each other.
    Ref<Rectangle> _buttonParent, _buttonColumn;
    // A cross, for the default answer where no button gives it.
    Ref<UIButton> _dismissButton;
    Ref<SceneObject> _cover;
    // One for each kind of button, which the middle three digits of its id say.
    std::vector<Asset<DialogButton>> _buttonTemplates;
    // Those whose main answer can't be undone, and its button there.
    std::vector<int32_t> _graveDialogs;
    Asset<DialogButton> _graveButton;
    float _dialogHeightMax = 1500;

    std::vector<Ref<DialogButton>> _buttons;
    int32_t _defaultButtonId = 0;
    bool _autoCloseWhenQuestEnd = false;
    bool _isInitialized = false;
};

// Builds the window from the event with which its root was opened.
class TransitionToDialogWindow final : public ModalWindowWithArgTransition {
  public:
    void OnStart() override;
};

}
