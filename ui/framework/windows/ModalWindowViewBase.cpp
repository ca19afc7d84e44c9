/*
 * Switches a picture-drawn window between its two backgrounds, and runs the authored calls of a
 * window's start and end in the order of their lists.
 */
#include "ui/framework/windows/ModalWindowViewBase.h"

namespace Tovanel::UI {

void ModalWindowViewBase::SetBgType(BgType typeRequest) {
    const std::shared_ptr<Sprite>& sprite = _bgSprite.at(size_t(typeRequest)).Shared();
    // The height changes by a difference, so a repeated request must stop here. With 123 for the
    // button space, a background of 500 grows to 623 with a button and returns to 500 without.
    if (_imageBg->GetSprite() == sprite) return;
    Rectangle& background = _imageBg->GetRectangle();
    const float change = typeRequest == BgType::WithButton ? _buttonSpaceHeight : -_buttonSpaceHeight;
    background.SetHeight(background.Height() + change);
    _imageBg->SetSprite(sprite);
    if (_transformBody) _transformBody->SetSize(background.Size());
}

void ModalWindowViewBaseWithEvent::OnStart() {
    for (const AuthoredCall& call : onStartEvent) call.Run();
}

void ModalWindowViewBaseWithEvent::OnEnd() {
    for (const AuthoredCall& call : onEndEvent) call.Run();
}

}
