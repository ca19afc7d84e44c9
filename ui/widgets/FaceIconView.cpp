/*
 * Asks the face service for a picture of an avatar and keeps the image hidden until it comes.
 * Setup starts with Unsetup, which cancels what is still awaited and raises a counter that tells
 * the requests apart.
 */
#include "ui/widgets/FaceIconView.h"

#include "foundation/ServiceRegistry.h"
#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(FaceIconView);

using Foundation::ServiceRegistry;

void FaceIconView::Setup(const Types::Avatar& avatar) {
    Unsetup();
    IFaceIconManager* const builder = ServiceRegistry::GetService<IFaceIconManager>();
    // Whose looks aren't known has no face.
    if (!builder || avatar.Race == Types::Race::None) return;
    // Before the request, since an icon that comes inside the call clears it again.
    _isWork = true;
    // A build that is under way can't be cancelled any more.
    const auto show = [this, request = _requests](std::shared_ptr<Texture> icon) {
        RawImage* const image = Shown();
        if (!image || request != _requests) return;
        _isWork = false;
        image->SetEnabled(icon != nullptr);
        image->SetTexture(std::move(icon));
    };
    _requestToken = builder->RequestIcon(avatar, WhileAlive(*this, show));
}

void FaceIconView::Unsetup() {
    // Makes older answers stale: a request made at 1 finds 2 here after the next Setup and is
    // dropped.
    ++_requests;
    IFaceIconManager* const builder = ServiceRegistry::GetService<IFaceIconManager>();
    // Once the icon has come, its token is no longer cancelled.
    if (std::exchange(_isWork, false) && builder) builder->CancelRequest(_requestToken);
    if (RawImage* const image = Shown()) {
        image->SetEnabled(false);
        image->SetTexture(nullptr);
    }
}

}
