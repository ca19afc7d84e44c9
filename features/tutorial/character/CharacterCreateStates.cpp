/*
 * Runs the character screen as three states in a row, all working on the one
 * CharacterCreateController. InitializeState builds a radio button per race and waits until the
 * controller is ready. SelectState passes race choices and names to the controller, and lets the
 * player go on only after the servers have accepted the name and he has confirmed it. FinishState
 * shows the final pose and then calls the controller's close handler. The name check, its slot and
 * the _isDecided flag tie typing, Return and clicks together.
 */
#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Races.h"
#include "features/tutorial/character/CharacterCreateController.h"
#include "platform/core/Text.h"
#include "platform/core/Waits.h"
#include "platform/scene/Template.h"
#include "platform/ui/Image.h"
#include "ui/widgets/FaceIconView.h"
#include "ui/widgets/RadioGroup.h"
#include "ui/widgets/UITextReference.h"
#include "ui/widgets/input/InputField.h"

// The screen on which a new player chooses his looks and his name.
namespace Tovanel::UI::CharacterCreate {

using Events::CommonButton, Events::DialogEvent, Utility::InputField;

constexpr int NameLimit = 8;
// Seconds without a change before a name is sent. Letters typed 0.3 seconds apart restart the wait
// each time, so only the last state of the name is checked.
constexpr double TypingPause = 0.5;
constexpr int32_t ConfirmDialogId = 20000000, BlankNameDialogId = 20010000;
constexpr int32_t CloseButtonId = 800000002;

class RaceButtonView final : public Component {
  public:
    Ref<RadioButton> radioButton;
    Ref<Image> icon;
    // Of the figure, in place of the race's picture.
    Ref<FaceIconView> face;
    FIELDS(radioButton, icon, face);

    void Initialize(Types::Race race, const Data::CharacterCreateInfo& info) {
        _race = race;
        Object().SetName(NameOf(race));
        icon->SetSprite(info.NormalIcon.Shared());
        _selectedIcon = info.SelectedIcon;
    }
    Types::Race Race() const { return _race; }
    // The figure that a touch takes. Before it is known there is nothing to choose from.
    void Offer(const Types::Avatar& figure) {
        _isOffered = true;
        face->Setup(figure);
    }

    void OnLateUpdate() override {
        // A null override brings back the normal icon that Initialize set.
        icon->SetOverrideSprite(radioButton->IsSelected() ? _selectedIcon.Shared() : nullptr);
        // The race's icon stands in for the face: it shows only once a figure has been offered,
        // the face view is no longer at work and its graphic is still not enabled.
        icon->SetEnabled(_isOffered && !face->IsWork() && !Need(face->Object().Get<Graphic>()).IsEnabled());
    }

  private:
    Types::Race _race{};
    Asset<Sprite> _selectedIcon;
    bool _isOffered = false;
};

class InitializeState final : public UIBehaviour {
  public:
    Ref<RadioGroup> raceGroup;
    Asset<RaceButtonView> raceButtonTemplate;
    Ref<InputField> inputField;
    Ref<UITextReference> nameLengthMax;
    UITransitionDestination toSelectState;
    FIELDS_AFTER(UIBehaviour, raceGroup, raceButtonTemplate, inputField, nameLengthMax, toSelectState);

    void OnStart() override {
        inputField->SetCharacterLimit(NameLimit);
        nameLengthMax->SetText(std::to_string(NameLimit));
        for (const auto& row : Data::Master().RaceInfoTable->items) {
            RaceButtonView& button = *Instantiate(raceButtonTemplate, &raceGroup->Object());
            button.Initialize(row.Race, row.CharacterCreateInfo);
            raceGroup->RegisterRadioButton(*button.radioButton);
        }
        // The buttons were registered in table order, so this marks the first race only for the
        // time being. SelectState selects the controller's race once it starts.
        raceGroup->Select(0);
        Start(WaitForFigure());
    }

  private:
    Routine<> WaitForFigure() {
        // Polled because the controller fetches the avatar in a routine of its own. SelectState
        // needs that avatar for CurrentRace and LookOf.
        co_await Until([this] { return Need(FindUIBehaviour<CharacterCreateController>()).IsInitialized(); });
        Transition(toSelectState);
    }
};

class SelectState final : public UIBehaviour {
  public:
    Ref<RadioGroup> raceGroup;
    Ref<InputField> inputField;
    Ref<UIButton> decideButton;
    Ref<UITextReference> nameLengthCounter;
    UITransitionDestination toFinishState;
    FIELDS_AFTER(UIBehaviour, raceGroup, inputField, decideButton, nameLengthCounter, toFinishState);

    void OnCreated() override {
        raceGroup->OnSelect += Bind<&SelectState::OnSelectRace>(this);
        inputField->OnValueChanged += Bind<&SelectState::OnNameChanged>(this);
        inputField->OnEndEdit += Bind<&SelectState::OnNameEdited>(this);
        WireRoutine(decideButton, Bind<&SelectState::OnClickDecide>(this));
        decideButton->OnDisableButtonClick += Bind<&SelectState::OnClickTooSoon>(this);
        SetInteractable(false);
    }

    void OnStart() override {
        for (const Ref<RadioButton>& button : raceGroup->RadioButtons()) {
            if (RaceOf(*button) == Controller().CurrentRace()) raceGroup->Select(*button);
        }
        ShowFaces();
        SetInteractable(true);
    }

    void OnEnd() override { SetInteractable(false); }

  private:
    CharacterCreateController& Controller() const {
        return Need(FindUIBehaviour<CharacterCreateController>());
    }
    static Types::Race RaceOf(const RadioButton& button) {
        return Need(button.Object().Get<RaceButtonView>()).Race();
    }

    void SetInteractable(bool isInteractable) {
        // Also called from OnEnd, so both references are tested before use.
        if (inputField) inputField->SetInteractable(isInteractable);
        // It waits for a name.
        if (decideButton) decideButton->SetInteractable(false);
    }

    void OnSelectRace(RadioButton& button, int32_t) {
        if (!IsEnable()) return;
        Controller().SetRace(RaceOf(button));
        // All faces are renewed, not just the chosen one: the race that was current until now must
        // show its next preset again instead of the looks it had.
        ShowFaces();
    }

    void ShowFaces() {
        for (const Ref<RadioButton>& button : raceGroup->RadioButtons()) {
            RaceButtonView& view = Need(button->Object().Get<RaceButtonView>());
            view.Offer(Controller().LookOf(view.Race()));
        }
    }

    // An answer about an earlier name says nothing about this one.
    void OnNameChanged(const std::string& name) {
        // Stopping the check and clearing the decision belong together. Otherwise a late answer
        // about the old name could enable the button, or even press it, for the new one.
        _check.Stop();
        _isDecided = false;
        nameLengthCounter->SetText(std::to_string(Utf16Length(name)));
        decideButton->SetInteractable(false);
        if (!IsBlank(name)) _check.Start(*this, CheckSoon(name));
    }

    // A name is looked at as soon as the typing pauses, so that the button does not stay grey beside it.
    Routine<> CheckSoon(std::string name) {
        // The name is held by value, since the routine outlives the event that brought it.
        co_await RealSeconds(TypingPause);
        co_await Check(std::move(name), true);
    }

    void OnNameEdited(const std::string& name, bool) {
        if (!IsEnable()) return;
        // Comes first because it clears _isDecided, which is set again below. It also begins a
        // delayed, silent check; the one started at the end goes out at once and tells the player
        // of a refusal.
        OnNameChanged(name);
        // Tests for empty and not for blank: a name of spaces alone is still sent, so that the
        // player hears why it is refused.
        if (name.empty()) return;
        _isDecided = inputField->Status() == KeyboardStatus::Done;
        // Return again leads on too, and not back into the name.
        if (_isDecided) Selection::Select(&decideButton->Object());
        _check.Start(*this, Check(name, false));
    }

    Routine<> Check(std::string name, bool isTyping) {
        const bool isAccepted = co_await Controller().RequestSetCharacterName(std::move(name), isTyping);
        decideButton->SetInteractable(isAccepted);
        // The button is enabled before it is pressed. The press leads to OnClickDecide, just as a
        // click by the player would.
        if (isAccepted && _isDecided) decideButton->Press();
    }

    // The Return or the click that ends the typing of a name counts as soon as the servers have accepted it.
    void OnClickTooSoon() {
        if (!IsEnable()) return;
        const std::string& name = inputField->Text();
        if (IsBlank(name)) return void(Start(AskForName()));
        // A check that is under way is kept, and its answer will find _isDecided set. With none
        // running, a new one starts that also reports a refusal.
        if (!_check.Running()) _check.Start(*this, Check(name, false));
        _isDecided = true;
    }

    static Routine<> AskForName() {
        co_await DialogEvent::ShowAsync({.MasterDialogNotificationId = BlankNameDialogId,
                                         .MasterButtonIds = {CloseButtonId},
                                         .DefaultButton = CloseButtonId});
    }

    Routine<> OnClickDecide() {
        if (IsBlank(inputField->Text())) co_return co_await AskForName();
        const int32_t button =
            co_await DialogEvent::ShowAsync({.MasterDialogNotificationId = ConfirmDialogId,
                                             .CommentFormatParameter = {inputField->Text()},
                                             .MasterButtonIds = {CommonButton::Cancel, CommonButton::Decide},
                                             .DefaultButton = CommonButton::Cancel});
        if (button != CommonButton::Decide) co_return;
        // Taken only after the dialog has closed, and held until the save has been answered. If
        // saving fails there is no transition, so the player stays here and can try again.
        const Busy busy;
        if (co_await Controller().RequestUpdateCharacterInfo()) Transition(toFinishState);
    }

    RoutineSlot _check;
    bool _isDecided = false;
};

class FinishState final : public UIBehaviour {
  public:
    void OnStart() override { Start(Pose()); }

  private:
    Routine<> Pose() {
        constexpr double duration = 2;
        CharacterCreateController& controller = Need(FindUIBehaviour<CharacterCreateController>());
        // Lives to the end of the routine, so touches stay blocked for the 2 seconds of the pose
        // and during the close handler.
        const TouchBlock block;
        controller.SetFinishPose();
        co_await Seconds(duration);
        controller.InvokeOnCloseHandler();
    }
};

COMPONENT(RaceButtonView);
COMPONENT(InitializeState);
COMPONENT(SelectState);
COMPONENT(FinishState);

}
