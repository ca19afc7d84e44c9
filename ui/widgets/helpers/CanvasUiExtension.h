#pragma once

#include "platform/ui/Image.h"

namespace Tovanel::UI {

using namespace Platform;

// Nothing uses it yet.
namespace LayoutRebuilderExt {

// Lays out what lies below an object that may be switched off: that is on for this call, and the action's.
void ForceRebuildLayoutImmediate(SceneObject& layoutRoot, SceneObject& authority,
                                 const Delegate<void()>& action = {});

}

// Nothing happens without a target. Nothing uses it yet.
namespace CanvasUiExtension {

enum class EnableOperation { Disable = -1, Keep = 0, Enable = 1 };

void SetTexture(RawImage* target, std::shared_ptr<Texture> texture, bool setNativeSize,
                EnableOperation enable);
void SetSprite(Image* target, std::shared_ptr<Sprite> sprite, bool setNativeSize, EnableOperation enable);

}

}
