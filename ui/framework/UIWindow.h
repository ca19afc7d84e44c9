#pragma once

#include "ui/framework/UIParent.h"

namespace Tovanel::UI {

// The runner at the top of a window's template. A window is made whenever its door is entered, fills its
// place, and is destroyed when the door is left.
class UIWindow final : public UIParent {
  public:
    // Walks to the exit, from where the opener goes on. Behaviours say CloseWindow.
    void Close(ExitResultPtr exitResult = nullptr);

    void OnCreated() override;
    void OnEnabled() override;

    // "exit" is the class for its edges to the exit, such as one that hands a result back. Without one a
    // modal window simply hides itself.
    FIELDS_AFTER(UIParent, AS(_exitClass, "exit"));

  private:
    void ChangeCurrentNode(UINode& nextNode, const ExitResultPtr& exitResult) override;
    void ForceClose(bool fade) override;
    void FollowWithBlur(const UINode& source, const UINode& destination) override;
    std::string ExitEdgeClass(const UINode& source) const override;
    bool IsModal() const;

    std::string _exitClass;
};

}
