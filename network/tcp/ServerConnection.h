#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "network/engine/TcpSocket.h"
#include "network/tcp/ContractBuilder.h"
#include "platform/core/Alive.h"
#include "platform/core/Event.h"
#include "platform/core/Routine.h"

namespace ixengine::network::connection {
class Connection;
class NetworkService;
}

namespace Network {

enum class ConnectionStatus : int32_t { Established = 0, Disconnected = 1 };

// The link to one of the two servers: it connects, tells whether the link is usable, and lets it go. Who
// connects again, and when, is the agents' business.
class ServerConnection : public Platform::Alive {
  public:
    using Client = ixengine::network::connection::Connection;
    using IPEndPoint = ixengine::foundation::IPEndPoint;

    void SetHostIp(const IPEndPoint& ip) { IpAddress = ip; }
    std::optional<IPEndPoint> IpAddress;

    // Ends the former link and starts a new one. The response is true once that is established, and false
    // when it cannot even begin; a link that never comes about answers nothing.
    void Connect(Platform::Delegate<void(bool)> response);

    // Established, and not silent for too long.
    bool IsConnect() const;
    bool IsEstablished() const;

    // Ends the link. All that can be seen changes at once; the server still hears the goodbye.
    void ReleaseClient();
    bool IsReleased() const { return !_client; }

    // Once a frame: tells exactly once that an established link fell silent.
    ConnectionStatus Update();

  protected:
    ServerConnection(int32_t taskId, ContractBuilder& contracts) : _taskId(taskId), _contracts(contracts) {}
    virtual ~ServerConnection() = default;

    virtual void OnEstablished() = 0;
    virtual void OnSilent() {}

  private:
    Platform::Routine<> WaitUntilConnected(Platform::Delegate<void(bool)> response);

    const int32_t _taskId;
    ContractBuilder& _contracts;
    std::shared_ptr<Client> _client;
    bool _toldOfSilence = false;
    Platform::TaskSlot _waiting;
};

class GameServer final : public GameContractBuilder, public ServerConnection {
  public:
    static GameServer& Instance();
    static bool HasInstance();

  private:
    GameServer();
    void OnEstablished() override;
    void OnSilent() override;
};

class ChatServer final : public ChatContractBuilder, public ServerConnection {
  public:
    static ChatServer& Instance();
    static bool HasInstance();

    // Each time a link is established.
    Platform::Event<> OnConnected;

  private:
    ChatServer();
    void OnEstablished() override { OnConnected.Raise(); }
};

}
