/*
 * Moves the shared exit buttons from screen to screen. Changes to the newest set edit the stack
 * first, then fade out the buttons of the former set, and only after that show whichever set is
 * newest by then. Sets further down are edited without any animation. A click is looked up by its
 * button's type in the newest set, so one button can serve many screens.
 */
#include "ui/framework/ExitButtonController.h"

#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "ui/framework/UISound.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

COMPONENT(ExitButtonController);

void ExitButton::OnCreated() {
    // It comes and goes by itself, not with the window that it stands in.
    Appearance().SetIgnoreHierarchy(true);
}

void ExitButton::Show() {
    // A button that is already shown does not play its appearance again.
    if (Appearance().State() != "Show") Appearance().Show();
}

void ExitButton::Hide() { Appearance().Hide(); }
// The state alone is not enough: the wait has to end once the animation has stopped, even if the
// state is still "Hide".
bool ExitButton::IsHiding() const { return Appearance().State() == "Hide" && Appearance().IsPlaying(); }

// Inactive ones are included, so the button is also found while it is not on show.
UIButton& ExitButton::Button() const { return Need(Object().GetBelow<UIButton>(Inactive::Include)); }

UIAnimation& ExitButton::Appearance() const { return Need(Object().Get<UIAnimation>()); }

void ExitButtonController::Push(ExitButtonType type, Rectangle& buttonHolder, Delegate<void()> onClick) {
    Push({{type, buttonHolder, std::move(onClick)}});
}

void ExitButtonController::Push(std::vector<TransitionInfo> infos) {
    // A copy, because push_back may move the sets in memory and leave a reference dangling.
    const Set former = _history.empty() ? Set() : _history.back();
    _history.push_back(std::move(infos));
    Hide(former);
}

void ExitButtonController::Pop() {
    if (_history.empty()) return;
    const Set former = std::move(_history.back());
    _history.pop_back();
    Hide(former);
}

// The sets below the newest go without a sound or a fade, as they are not on show. Of three sets,
// two are erased and the third fades out through Pop.
void ExitButtonController::PopAll() {
    if (_history.size() > 1) _history.erase(_history.begin(), _history.end() - 1);
    Pop();
}

void ExitButtonController::ReplaseExitButtonType(size_t index, ExitButtonType type) {
    if (_history.empty() || index >= _history.back().size() || _history.back()[index].buttonType == type)
        return;
    // The copy still holds the old type, so Hide fades the old button and not its replacement.
    const Set former = _history.back();
    _history.back()[index].buttonType = type;
    Hide(former);
}

void ExitButtonController::ResetTrigger() {
    if (_history.empty()) return;
    for (const TransitionInfo& info : _history.back())
        GetButtonInfo(info.buttonType).button->Button().ResetTrigger();
}

// A set is known by the holder of its first entry; the holders of further entries are not looked
// at.
auto ExitButtonController::FindSet(const Rectangle& buttonHolder) -> std::vector<Set>::iterator {
    return std::ranges::find_if(
        _history, [&](const Set& set) { return !set.empty() && set.front().buttonHolder == &buttonHolder; });
}

void ExitButtonController::ReplaceIn(const Rectangle& buttonHolder, ExitButtonType type) {
    const auto set = FindSet(buttonHolder);
    if (set == _history.end()) return;
    // Only the newest set is on show and needs the fade. A deeper one takes the new type when it
    // comes up.
    if (set + 1 == _history.end()) {
        ReplaseExitButtonType(0, type);
    } else {
        set->front().buttonType = type;
    }
}

void ExitButtonController::RemoveFrom(const Rectangle& buttonHolder) {
    const auto set = FindSet(buttonHolder);
    if (set == _history.end()) return;
    if (set + 1 == _history.end()) {
        Pop();
    } else {
        // With sets A, B and C, removing B leaves C on show, and the next Pop brings back A.
        _history.erase(set);
    }
}

auto ExitButtonController::GetButtonInfo(ExitButtonType type) -> ExitButtonInfo& {
    auto* const info = FirstWith(_exitButtonInfos, &ExitButtonInfo::type, type);
    if (!info) throw ArgumentError("There is no exit button " + NameOf(type), "type");
    // It goes with a screen that it stands in.
    if (!info->button || info->button->Object().IsDying()) {
        info->button = Instantiate(info->buttonTemplate, &Object())->Add<ExitButton>();
        // The wiring belongs to the instance, so it is done again for each button that is made
        // anew.
        Wire(info->button->Button(), WhileAlive(*this, [this, type] { OnClickExitButton(type); }));
    }
    return *info;
}

void ExitButtonController::Hide(const Set& set) {
    std::vector<Ref<ExitButton>> buttons;
    for (const TransitionInfo& info : set)
        buttons.emplace_back(GetButtonInfo(info.buttonType).button)->Hide();
    // After the first Push there is no former set to wait for, so the new one is shown at once.
    if (buttons.empty()) return OnCompleteHideAnimation();
    _change.Start(*this, WaitForHideAnimation(std::move(buttons)));
}

// A button whose screen closes at once is destroyed before it has faded.
Routine<> ExitButtonController::WaitForHideAnimation(std::vector<Ref<ExitButton>> buttons) {
    co_await Until([&] {
        return std::ranges::none_of(buttons, [](const auto& button) { return button && button->IsHiding(); });
    });
    OnCompleteHideAnimation();
}

// Reads the stack now and not as it was when the fade began, so changes made meanwhile count. An
// entry whose holder is gone is skipped.
void ExitButtonController::OnCompleteHideAnimation() {
    if (_history.empty()) return;
    for (const TransitionInfo& info : _history.back()) {
        if (!info.buttonHolder) continue;
        ExitButton& button = *GetButtonInfo(info.buttonType).button;
        button.Object().SetParent(&info.buttonHolder->Object(), Keep::Local);
        button.Show();
        button.Button().ResetTrigger();
    }
}

void ExitButtonController::OnClickExitButton(ExitButtonType type) {
    if (_history.empty()) return;
    // A button that is still fading may have no entry in the newest set; its click then does
    // nothing.
    auto* const info = FirstWith(_history.back(), &TransitionInfo::buttonType, type);
    if (!info) return;
    // A copy, since the click changes the stack.
    Delegate(info->onClick)();
    // Looked up by type again, because the click may have removed the entry that info points to.
    PlayUISound(GetButtonInfo(type).soundName);
}

}
