/*
 * Joins a socket observer and a scheduler of its own. Connect puts each client into that scheduler
 * as a task; the worker's turn waits for sockets and steps the clients, while onExecute, stepped
 * by the scheduler that holds this service, hands them their messages.
 */
#include "network/engine/NetworkService.h"

#include "network/engine/PropertyList.h"
#include "network/engine/Silence.h"
#include "platform/core/Format.h"

namespace ixengine::network::connection {

using foundation::PropertyList;
using foundation::ResourceLoader::AddResource;
using foundation::ResourceLoader::FindResource;

namespace {

// Times in milliseconds, sizes in bytes.
constexpr const char* DefaultConfig = R"(<PropertyList>
    <Property Name="PingInterval"               Type="u32"  Value="1000"/>
    <Property Name="ConnectTimeout"             Type="u32"  Value="10000"/>
    <Property Name="AllowedNoCommunicationTime" Type="u32"  Value="{0}"/>
    <Property Name="SendWorkBufferSize"         Type="u32"  Value="0"/>
    <Property Name="SendBufferSize"             Type="u32"  Value="1048576"/>
    <Property Name="RecvBufferSize"             Type="u32"  Value="1048576"/>
    <Property Name="SendWindowSize"             Type="u32"  Value="32768"/>
    <Property Name="RecvWindowSize"             Type="u32"  Value="65536"/>
    <Property Name="MinimumSizeOfTransmission"  Type="u32"  Value="1024"/>
    <Property Name="AllowedReuseAddress"        Type="bool" Value="true"/>
</PropertyList>)";

}

NetworkService::NetworkService() {
    // A list found here is used whole: values it lacks are not filled in from the defaults, and
    // PropertyList::GetValue throws for them.
    if (FindResource(DEFAULT_CONFIG)) return;
    const auto config = std::make_shared<PropertyList>();
    config->Load(Platform::Format(DefaultConfig, LongestSilence * 1000));
    AddResource(DEFAULT_CONFIG, config);
}

NetworkService::~NetworkService() { Dispose(); }

std::shared_ptr<Client> NetworkService::Connect(const foundation::IPEndPoint& endPoint, uint32_t interval,
                                                const channel::IChannelFactory& factory) {
    const auto client = std::make_shared<Client>(*this, endPoint, factory);
    client->StartConnect();
    // Add refuses an id in use, so ids are drawn until one is free. The generator starts at 100,
    // so the first is 101.
    while (!_scheduler.Add(static_cast<int32_t>(_scheduler.TaskIdGenerator.Generate()), client, interval)) {
    }
    return client;
}

// The worker's turn. Then, on the main thread, what has come of it.
void NetworkService::asyncExecute(int longestWait) {
    // Waiting comes first, so that the steps find the events just noted on their sockets.
    _observer.Wait(longestWait);
    _scheduler.ExecuteTasks();
}

foundation::Task::Result NetworkService::onExecute() {
    _scheduler.DischargeMessage();
    return TASK_PROCESSING;
}

void NetworkService::Dispose() {
    // The worker must have ended before the connections go, or it could still be stepping one. A
    // second call, from the destructor, finds no thread and no tasks.
    StopWorker();
    // Each connection says goodbye as it goes.
    _scheduler.Dispose();
}

}
