#pragma once

#include "platform/scene/Component.h"

namespace Tovanel::UI {

using namespace Platform;

// Beside the canvas group of what is announced in the midst of play, such as a new level. While one can be
// seen, notices of lesser things wait.
class Announcement final : public Component {
  public:
    static bool IsAnyShown();
    // Or the banner of a new level would come over it.
    static bool IsAnyInTheBannersPlace();

    void OnEnabled() override;
    void OnDisabled() override;

    FIELDS(_takesTheBannersPlace);

  private:
    bool IsShown() const;

    bool _takesTheBannersPlace = false;
};

}
