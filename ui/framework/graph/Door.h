#pragma once

#include <string>
#include <vector>

#include "platform/core/Fields.h"
#include "platform/scene/Asset.h"
#include "platform/scene/SceneObject.h"
#include "ui/framework/ExitButtonType.h"

namespace Tovanel::UI {

// How a screen opens one window, and where it goes when that has closed.
struct Door {
    // Where an exit parameter leads.
    struct NextNodeInfo {
        std::string key, node;
        FIELDS(key, AS(node, "to"));
    };

    // What destinations call it; the last step of the window's address where there is none.
    std::string name;
    // The window's address, loaded at every opening; or a template that is loaded with the screen.
    std::string window;
    Platform::Asset<Platform::SceneObject> windowTemplate;

    // Classes for the edges into the door and out of it. Without one a modal window simply shows itself.
    std::string in, back;

    // Where any other exit leads: back to the node that opened the door where there is none.
    std::string nextNode;
    std::vector<NextNodeInfo> nextNodes;

    bool useBlocker = true;
    ExitButtonType blockerExitButtonType = ExitButtonType::Close;
    // The blurred field behind it; only a root's door can have it.
    bool useBlurBg = false;

    FIELDS(name, window, AS(windowTemplate, "loaded"), in, back, AS(nextNode, "to"), AS(nextNodes, "exits"),
           AS(useBlocker, "blocker"), AS(blockerExitButtonType, "button"), AS(useBlurBg, "blur"));

    std::string Name() const;
};

}
