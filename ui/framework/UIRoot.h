#pragma once

#include "ui/framework/SortOrderLevel.h"
#include "ui/framework/UIParent.h"

namespace Tovanel::UI {

class UIBlurBg;

// The runner of a screen with a canvas of its own: made by the UI manager by its key, or placed in a scene.
// One that is nested in another's template is a guest there, with its own graph and its host's layer.
class UIRoot final : public UIParent {
  public:
    // For one that stands in a scene; a key's row says it for the others.
    SortOrderLevel LevelSortOrder = SortOrderLevel::Game;
    FIELDS_AFTER(UIParent, AS(LevelSortOrder, "level"));

    // Closes its window at once, without an edge.
    void CloseToRoot();

    // Made when it is first needed.
    UIBlurBg& BlurBg();
    bool HasBlurBg() const;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDestroyed() override;

  private:
    void ForceClose(bool fade) override;
    void FollowWithBlur(const UINode& source, const UINode& destination) override;

    Ref<Component> _blurBg;
};

}
