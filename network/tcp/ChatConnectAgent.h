#pragma once

#include "network/tcp/ConnectionSession.h"
#include "platform/scene/Singletons.h"

namespace Network {

// Connects to the chat server and, whenever that link is lost, connects again once the game's own link is
// usable.
class ChatConnectAgent : public Platform::EngineSingleton<ChatConnectAgent>, public ConnectionSession {
  public:
    ServerConnection& Server() const override;

    // The callback may be none. False also when the chat is connected already.
    void StartConnect(Platform::Delegate<void(bool)> connectionResultCallback);

    // Lets the link go, and does not connect again until it is asked to.
    void EndSession();
    bool IsConnectingWork() const { return _connectTask.Running(); }

    Platform::Event<> OnReconnected;

    // Again when the system's events have been reset.
    void ListenToTheGameConnection();

    void OnCreated() override;

  private:
    Platform::SceneObject& BuildStates();

    Platform::Routine<> Connect(Platform::Delegate<void(bool)> callback);
    Platform::Routine<> Reconnect();
    void OnStateDisconnected() {
        if (_isWanted) _reconnection.Start(Reconnect());
    }
    void OnGameDisconnected() { _connectTask.Stop(); }

    Platform::RoutineSlot _connectTask;
    Platform::TaskSlot _reconnection;
    bool _isWanted = false;
    Platform::Subscription _gameDisconnected;
};

}
