#pragma once

#include "assets/operations/AsyncOperationHandle.h"
#include "data/events/DialogEvents.h"
#include "platform/scene/Singletons.h"
#include "ui/framework/graph/Door.h"

namespace Tovanel::UI {

using namespace Platform;

// Turns every dialog event into a window, at once: several can be open at a time.
class DialogController final : public SingletonComponent<DialogController> {
  public:
    static constexpr SingletonOptions Options{.Persistent = true};

    // Fetches the body for rich texts, once the asset system is there; until then they get the plain one.
    Routine<> SetupDfaultDialogRichBody();

    void OnCreated() override;
    void OnDestroyed() override { ReleaseRichBody(); }

    FIELDS(_dialog, AS(_defaultDialogBodyTemplate, "body"), AS(_defaultDialogRichBodyTemplate, "richBody"));

  private:
    bool OnReceiveMessage(Events::DialogEvent& info);
    bool OnReceiveMessageForCBT(Events::DialogEvent_CBT& info);
    template <class Dialog>
    void Open(Dialog info, SceneObject* parent);
    void ReleaseRichBody();

    Door _dialog;
    Asset<SceneObject> _defaultDialogBodyTemplate;
    std::string _defaultDialogRichBodyTemplate;

    Foundation::AsyncOperationHandle<Asset<SceneObject>> _handleDefaultDialogRichBody;
};

}
