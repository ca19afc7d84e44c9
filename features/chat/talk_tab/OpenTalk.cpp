/*
 * Turns the information panel to its talk tab, has the talk page select Direct and enter the given
 * room, and then sends the player back to the field.
 */
#include "features/chat/talk_tab/OpenTalk.h"

#include "features/chat/talk_tab/TalkState.h"
#include "features/profile/characters/FriendWarp.h"
#include "features/profile/panel/GeneralInformationAdjuster.h"
#include "features/profile/panel/GeneralInformationTabView.h"
#include "foundation/EventBus.h"
#include "ui/framework/UIManager.h"

namespace Tovanel::UI {

void OpenTalk(World::TalkValue room) {
    const UIManager& screens = Need(UIManager::Get());
    auto* const panel = screens.GetUIBehaviour<GeneralInformationTabView>("GeneralInformationWindow");
    auto* const talk = screens.GetUIBehaviour<TalkState>("TalkPage");
    if (!panel || !talk) return;
    panel->ChangeToState(GeneralInformationTabView::TabType::Talk);
    panel->SelectTab(GeneralInformationTabView::TabType::Talk);
    talk->ChangeView(TalkState::TabType::Direct);
    // ChangeViewTo leaves the tab bar as it is, so the Direct tab is selected first.
    talk->ChangeViewTo(std::optional(room));
    if (auto* const adjuster = GeneralInformationAdjuster::Get(false)) adjuster->OpenForReading();
    // Posted without an adjuster too, but not when the panel or the talk page is missing: then
    // nothing changes.
    Foundation::EventBus::Post(BackToFieldEvent{});
}

}
