#pragma once

#include "platform/ui/Rectangle.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIRoot.h"

namespace Tovanel::UI {

// The places below the information panel where a quest shows itself; they move as the panel is drawn out. A
// behaviour of the root GeneralInformationWindow offers them. Without one the views stay where they were put.
struct IQuestAnchors {
    virtual Rectangle& InprogressQuestAnchor() const = 0;
    virtual Rectangle& BelowProgressQuestAnchor() const = 0;
    virtual Rectangle& QuestTimeLimitGationAnchor() const = 0;
    virtual Rectangle& QuestNaviGationAnchor() const = 0;

    static const IQuestAnchors* Find() {
        const UIManager* const manager = UIManager::Get();
        return manager ? manager->GetUIBehaviour<IQuestAnchors>("GeneralInformationWindow") : nullptr;
    }
};

inline void SetHeightOf(SceneObject& object, float y) {
    const glm::vec3 place = object.WorldPosition();
    if (place.y != y) object.SetWorldPosition({place.x, y, place.z});
}
inline void TakeHeightOf(SceneObject& follower, const SceneObject& leader) {
    SetHeightOf(follower, leader.WorldPosition().y);
}

}
