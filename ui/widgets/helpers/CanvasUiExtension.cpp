/*
 * Lays out objects while one that may be inactive is switched on for the moment, and puts new
 * pictures on image elements. Both setters end in the same helper, after the picture is in place.
 */
#include "ui/widgets/helpers/CanvasUiExtension.h"

#include "platform/core/GiveBack.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Layout.h"

namespace Tovanel::UI {

void LayoutRebuilderExt::ForceRebuildLayoutImmediate(SceneObject& layoutRoot, SceneObject& authority,
                                                     const Delegate<void()>& action) {
    // The state is read here, before the next line changes it, and is put back when the function
    // is left.
    const GiveBack restore([&, wasActive = authority.IsActive()] { authority.SetActive(wasActive); });
    authority.SetActive(true);
    action();
    LayoutNow(layoutRoot);
}

namespace CanvasUiExtension {

namespace {

void Finish(auto& target, bool setNativeSize, EnableOperation enable) {
    // The native size comes from the picture, so this has to follow its setting.
    if (setNativeSize) target.SetNativeSize();
    if (enable != EnableOperation::Keep) target.SetEnabled(enable == EnableOperation::Enable);
}

}

void SetTexture(RawImage* target, std::shared_ptr<Texture> texture, bool setNativeSize,
                EnableOperation enable) {
    if (!target) return;
    target->SetTexture(std::move(texture));
    Finish(*target, setNativeSize, enable);
}

void SetSprite(Image* target, std::shared_ptr<Sprite> sprite, bool setNativeSize, EnableOperation enable) {
    if (!target) return;
    target->SetSprite(std::move(sprite));
    Finish(*target, setNativeSize, enable);
}

}

}
