#pragma once

#include "platform/scene/Singletons.h"

namespace Platform {
class Canvas;
}

namespace Tovanel::UI {

using namespace Platform;

// The mark in the corner that says that something loads, above the loading screen and the fade. The last call
// decides.
class NowLoadingView final : public SingletonComponent<NowLoadingView> {
  public:
    static constexpr SingletonOptions Options{.Persistent = true};

    // Nothing happens before the start-up has made it.
    static void Show() { SetShow(true); }
    static void Hide() { SetShow(false); }

    void OnCreated() override;
    void OnLateUpdate() override;

    FIELDS(_rootCanvas, _root);

  private:
    static void SetShow(bool isShow);

    Ref<Canvas> _rootCanvas;
    Ref<SceneObject> _root;
};

}
