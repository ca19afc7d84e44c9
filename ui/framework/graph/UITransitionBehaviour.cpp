/*
 * Ties a transition to the nodes and screens at both ends of its edge, and looks things up there
 * on demand. Setup has to come before the getters, which dereference the two parents it stores.
 */
#include "ui/framework/graph/UITransitionBehaviour.h"

namespace Tovanel::UI {

COMPONENT(EmptyTransition);

void UITransitionBehaviour::Setup(int32_t sourceNodeId, int32_t destinationNodeId, UIParent& sourceParent,
                                  UIParent& destinationParent, ExitResultPtr exitResult) {
    _sourceNodeId = sourceNodeId;
    _destinationNodeId = destinationNodeId;
    _sourceParent = sourceParent;
    _destinationParent = destinationParent;
    _exitResult = std::move(exitResult);
}

ExitResultPtr UITransitionBehaviour::SourceExitResult() const {
    const SubWindowNode* const door = SourceParent().Blueprint().GetSubWindowNodeFromId(_sourceNodeId);
    // A source id that belongs to no door gives null.
    return door ? door->CurrentExitResult : nullptr;
}

std::vector<UIBehaviour*> UITransitionBehaviour::GetSourceNodeUIBehaviours() const {
    return SourceParent().GetUIBehaviours(_sourceNodeId);
}

std::vector<UIBehaviour*> UITransitionBehaviour::GetDestinationNodeUIBehaviours() const {
    return DestinationParent().GetUIBehaviours(_destinationNodeId);
}

}
