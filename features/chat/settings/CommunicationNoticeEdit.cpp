/*
 * Lets the player turn kinds of notification on and off in a window. The window state starts
 * Setup(), which has the main state read the settings and put them on the switches. A close
 * trigger starts Close(), which compares the switches with what was read, sends the list if
 * something differs, and then shuts the window. Both run in the one _running slot, so they don't
 * overlap.
 */
#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "platform/ui/controls/Toggle.h"
#include "ui/cards/RecordExtensions.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/framework/windows/SaveBeforeQuitting.h"
#include "world/mediators/Asking.h"
#include "world/mediators/menus/PlayerNotificationSettingMediator.h"

namespace Tovanel::UI {

namespace {

constexpr int32_t NotSavedNotificationId = 200000000;

// A switch for each thing that the player may want to be told of.
class CommunicationNoticeEditMainState final : public UIBehaviour {
  public:
    struct Switch {
        Types::NotificationSettingCategory Category{};
        Ref<Toggle> Button;
        FIELDS(AS(Category, "category"), AS(Button, "button"));
    };

    // Until they have been read, none can be changed.
    Routine<> SetupRoutine() {
        _mediator.Register();
        for (const Switch& it : _tableBind) it.Button->SetInteractable(false);
        co_await World::InTime(Start(Load()));
    }

    Routine<> CloseRoutine() {
        // A copy is changed, so _settings stays what the server answered. If one switch of five
        // was flipped, the whole list goes out with that one value different.
        auto wanted = _settings;
        bool hasChanged = false;
        for (const Switch& it : _tableBind) {
            if (it.Button->IsOn() == NotificationSettingExt::GetValue(wanted, it.Category)) continue;
            NotificationSettingExt::SetValue(wanted, it.Category, it.Button->IsOn());
            hasChanged = true;
        }
        if (!hasChanged) co_return;
        const Busy busy;
        // A failed save ends in a notice and the routine still finishes, so Close() goes on to
        // shut the window.
        if (!co_await Ask(_mediator->RequestUpdateNotificationSetting, wanted))
            Events::SimpleNotificationEvent::Post(NotSavedNotificationId);
    }

    FIELDS_AFTER(UIBehaviour, AS(_tableBind, "switches"));

  private:
    Routine<> Load() {
        const auto read = co_await Ask(_mediator->RequestNotificationSettingList);
        if (!read) co_return Events::NotifyNotLoaded();
        _settings = *read;
        for (const Switch& it : _tableBind) {
            // The value goes in before the switch is unlocked, so the player can't flip one that
            // is about to be overwritten.
            it.Button->SetSilently(NotificationSettingExt::GetValue(_settings, it.Category));
            it.Button->SetInteractable(true);
        }
    }

    std::vector<Switch> _tableBind;
    World::Receiver<World::PlayerNotificationSettingMediator> _mediator;
    std::vector<Types::NotificationSetting> _settings;
};

// The window of the notifications. What was changed is sent when it closes.
class CommunicationNoticeEditStationaryState final : public ModalWindowViewBase,
                                                     public ICloseTriggerReceiver {
  public:
    bool IsInitialized() const override { return _isInitialized; }
    void OnStart() override {
        _quitting = SaveBeforeQuitting(*this, Bind<&CommunicationNoticeEditMainState::CloseRoutine>(&Main()));
        _running.Start(*this, Setup());
    }
    void OnEnd() override { _quitting.End(); }
    void OnCloseTriggered() override {
        // While Setup() or an earlier Close() runs the trigger is dropped, so a second tap can't
        // send the settings twice.
        if (!_running.Running()) _running.Start(*this, Close());
    }

  private:
    CommunicationNoticeEditMainState& Main() const {
        return Need(FindUIBehaviour<CommunicationNoticeEditMainState>());
    }

    Routine<> Setup() {
        const Waiting waiting;
        co_await Main().SetupRoutine();
        // Also reached when the read failed: Load() then returns after its notice, and the
        // switches stay locked.
        _isInitialized = true;
    }

    Routine<> Close() {
        const TouchBlock block;
        co_await Main().CloseRoutine();
        CloseWindow();
    }

    RoutineSlot _running;
    Subscription _quitting;
    bool _isInitialized = false;
};

COMPONENT(CommunicationNoticeEditMainState);
COMPONENT(CommunicationNoticeEditStationaryState);

}

}
