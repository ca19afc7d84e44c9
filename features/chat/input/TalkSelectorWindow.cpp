#include "features/chat/input/TalkSelectorWindow.h"

#include "features/chat/talk_tab/TalkState.h"

namespace Tovanel::UI {

COMPONENT(TalkSelectorWindow);

void TalkSelectorWindow::OnCreated() {
    for (size_t i = 0; i < _toggles.size(); ++i) {
        _toggles[i]->Changed += WhileAlive(*this, [this, i](bool isOn) {
            TalkState* const tab = TalkState::Find();
            if (!isOn || !tab) return;
            tab->ChangeView(TalkState::TabType(i));
            // It may have refused.
            Setup();
        });
    }
}

void TalkSelectorWindow::Setup() {
    const TalkState* const tab = TalkState::Find();
    if (!tab) return;
    const auto [flags, selected] = tab->GetVisibleTabTypeFlags();
    for (size_t i = 0; i < _toggles.size(); ++i) _toggles[i]->Object().SetActive(flags >> i & 1);
    _toggles.at(size_t(selected))->SetSilently(true);
}

}
