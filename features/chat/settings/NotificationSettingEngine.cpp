/*
 * Stands between the screens and the server for the notification settings. Until a list has been
 * kept in _cacheSettings, a request for it goes to the server; later ones are answered from there.
 * An update goes to the server each time, and its success replaces a kept list and notifies the
 * screens. Both paths report to _news, since a list and an update can be under way together.
 */
#include "foundation/Chronicle.h"
#include "world/ecs/core/Engine.h"
#include "world/mediators/menus/PlayerNotificationSettingMediator.h"

namespace World {

namespace {

using Settings = std::vector<Types::NotificationSetting>;

// Keeps what the player wants to be told of, so that the servers are asked once.
class NotificationSettingEngine : public Engine {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        using Self = NotificationSettingEngine;
        _screens.RequestNotificationSettingList = Bind<&Self::OnReceiveNotificationSettingListRequest>(this);
        _screens.RequestUpdateNotificationSetting =
            Bind<&Self::OnReceiveUpdateNotificationSettingRequest>(this);
    }

  private:
    void OnReceiveNotificationSettingListRequest(NotificationSettingListResponse success,
                                                 FailedResponse failed) {
        // Answers within the call itself, so the caller's success runs before its request returns.
        if (_cacheSettings) return success(*_cacheSettings);
        // The mark in asked is drawn as the lambda is built, before the request goes out, and is
        // handed back with the answer.
        const auto listed = [this, success, asked = _news.Ask()](const Settings& settings) {
            _news.Answer(asked, [=, this] { _cacheSettings = settings; });
            success(*_cacheSettings);
        };
        _server.RequestNotificationSettingListHandler(WhileAlive(*this, listed), failed);
    }

    void OnReceiveUpdateNotificationSettingRequest(const Settings& settings, SuccessResponse success,
                                                   FailedResponse failed) {
        // The settings are captured by value, because the answer may come after the caller's
        // reference is gone.
        const auto updated = [this, settings, success] {
            // Without a list to begin with only a part was sent, which must not pass for the whole.
            _news.Tell([=, this] {
                if (_cacheSettings) _cacheSettings = settings;
            });
            _screens.NotifyUpdateNotificationSettingHandler.RaiseSafely(settings);
            success();
        };
        // A refused update goes straight to failed and leaves the cache as it was.
        _server.RequestNotificationSettingUpdateHandler(settings, WhileAlive(*this, updated), failed);
    }

    PlayerNotificationSettingMediator& _screens = Get<PlayerNotificationSettingMediator>();
    NotificationSettingMediator& _server = Get<NotificationSettingMediator>();
    std::optional<Settings> _cacheSettings;
    Foundation::Chronicle _news;
};
ENGINE(NotificationSettingEngine);

}

}
