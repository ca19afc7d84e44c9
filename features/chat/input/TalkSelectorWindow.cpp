/*
 * Ties a row of toggles to the tabs of the talk page: turning one on asks the page to change its
 * view, and Setup then reads back from the page which toggles to show and which one is on.
 */
#include "features/chat/input/TalkSelectorWindow.h"

#include "features/chat/talk_tab/TalkState.h"
#include "ui/framework/UIManager.h"

namespace Tovanel::UI {

COMPONENT(TalkSelectorWindow);

namespace {

TalkState* FindTalkState() { return Need(UIManager::Get()).GetUIBehaviour<TalkState>("TalkPage"); }

}

void TalkSelectorWindow::OnCreated() {
    for (size_t i = 0; i < _toggles.size(); ++i) {
        _toggles[i]->Changed += WhileAlive(*this, [this, i](bool isOn) {
            TalkState* const tab = FindTalkState();
            if (!isOn || !tab) return;
            tab->ChangeView(TalkState::TabType(i));
            // It may have refused.
            Setup();
        });
    }
}

void TalkSelectorWindow::Setup() {
    const TalkState* const tab = FindTalkState();
    if (!tab) return;
    const auto [flags, selected] = tab->GetVisibleTabTypeFlags();
    // Bit i of the flags decides on toggle i: flags of 5 show toggles 0 and 2 and hide 1.
    for (size_t i = 0; i < _toggles.size(); ++i) _toggles[i]->Object().SetActive(flags >> i & 1);
    _toggles.at(size_t(selected))->SetSilently(true);
}

}
