/*
 * Looks up the root bone by name once, when enabled, and on each update draws a line to every
 * object listed below it from that object's parent. Without a match it draws nothing.
 */
#include "foundation/debug/ShowBones.h"

#include <strings.h>

#include "foundation/debug/DebugLines.h"
#include "platform/scene/ComponentFields.h"

namespace Foundation {

COMPONENT(ShowBones);

void ShowBones::OnEnabled() {
    const std::vector<SceneObject*> below = Object().Children(true);
    const auto found = std::ranges::find_if(below, [&](const SceneObject* object) {
        return strcasecmp(object->Name().c_str(), rootName.c_str()) == 0;
    });
    _root = found == below.end() ? nullptr : *found;
    OnUpdate();
}

void ShowBones::OnUpdate() {
    if (!_root) return;
    for (const SceneObject* bone : _root->Children(true))
        DebugLines::Draw(bone->Parent()->WorldPosition(), bone->WorldPosition(), color);
}

}
