/*
 * Answers each dialog event by opening a solo window and calling the event's OnClick with the id
 * of the button that closed it. A DialogEvent is first checked against the dialog table, while a
 * DialogEvent_CBT brings its own texts and goes straight to Open. Open makes a body where the
 * event has none and passes the event on as the window's order. The rich body comes from an asset
 * handle that is held until the singleton is destroyed or loads it again.
 */
#include "ui/framework/windows/DialogController.h"

#include "assets/AssetSystem.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Texts.h"
#include "foundation/EventBus.h"
#include "platform/core/Log.h"
#include "platform/scene/Template.h"
#include "ui/framework/windows/SoloWindowView.h"

namespace Tovanel::UI {

using namespace Events;

COMPONENT(DialogController);

void DialogController::OnCreated() {
    SingletonComponent::OnCreated();
    Foundation::EventBus::Subscribe<DialogEvent>(Bind<&DialogController::OnReceiveMessage>(this));
    Foundation::EventBus::Subscribe<DialogEvent_CBT>(Bind<&DialogController::OnReceiveMessageForCBT>(this));
}

Routine<> DialogController::SetupDfaultDialogRichBody() {
    // A second call would otherwise overwrite a handle that still holds its asset.
    ReleaseRichBody();
    _handleDefaultDialogRichBody =
        Foundation::AssetSystem::LoadAssetAsync<SceneObject>(_defaultDialogRichBodyTemplate);
    co_await _handleDefaultDialogRichBody;
}

void DialogController::ReleaseRichBody() {
    if (_handleDefaultDialogRichBody.IsValid()) _handleDefaultDialogRichBody.Release();
}

template <class Dialog>
void DialogController::Open(Dialog info, SceneObject* parent) {
    SoloWindowView* const view = SoloWindowView::Instantiate(_dialog, parent);
    // Without a window nobody can choose, so the opener gets the default answer at once.
    if (!view) return info.OnClick(info.DefaultButton);
    if (!info.DialogBody) {
        const bool isRich = info.Type == DialogEvent::DialogType::RichText;
        const Asset<SceneObject> rich =
            isRich ? _handleDefaultDialogRichBody.AwaitedResult() : Asset<SceneObject>();
        info.DialogBody = Instantiate(rich ? rich : _defaultDialogBodyTemplate, &view->Object());
    }
    // The event keeps its own type on the way, because the window's edge asks for exactly a
    // DialogEvent or a DialogEvent_CBT. An exit that holds no int32_t, such as that of a destroyed
    // window, counts as the default answer.
    view->Open(true, nullptr, info,
               [onClick = info.OnClick, otherwise = info.DefaultButton](const WindowExit& exit) {
                   onClick(exit.Value<int32_t>() ? *exit.Value<int32_t>() : otherwise);
               });
}

bool DialogController::OnReceiveMessage(DialogEvent& info) {
    const int32_t id = info.MasterDialogNotificationId;
    const auto* const masterData = Data::MasterDataTable::Get();
    // The window looks up the same row and could not fill itself without it. A body that came with
    // the event is destroyed here, as no window will take it over.
    if (!masterData || !masterData->ExcelDialogNotificationTable->Contains(id)) {
        Log::Error(Format("Not found such Dialog Notification ID : {0}", id));
        Destroy(info.DialogBody);
        info.OnClick(info.DefaultButton);
        return true;
    }
    Log::Info(Format("Show Dialog : {0}", id));
    Open(info, info.DisplayPriority == DisplayPriority::System ? &Object() : nullptr);
    return true;
}

bool DialogController::OnReceiveMessageForCBT(DialogEvent_CBT& info) {
    Open(info, nullptr);
    return true;
}

}
