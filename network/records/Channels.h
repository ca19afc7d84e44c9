/*
 * Tells where characters are and describes the channels, as plain records. A Channel wraps the
 * ChannelSource that identifies it and adds its load and state, so two Channel records with equal
 * sources are the same channel even when the rest differs.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "network/records/Areas.h"
#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

namespace Types {

// Where a character is among all fields and channels.
struct Position {
    int64_t MasterAreaId = 0;
    int64_t MasterFieldId = 0;
    // Absent when no channel is given, which is not the same as a channel numbered 0.
    std::optional<int64_t> ChannelNumber;
    float X = 0;
    float Y = 0;
    float Z = 0;
    Types::Angle Angle{};
    FIELDS(MasterAreaId, MasterFieldId, ChannelNumber, X, Y, Z, Angle);
};

struct CharacterWithPosition {
    int64_t CharacterId = 0;
    Types::Position Position;
    FIELDS(CharacterId, Position);
};

// Creating and Deleting are states of their own, so a channel that is not Disable need not be
// Enable.
ENUM(ChannelState, (Disable, 0), (Creating, 1), (Enable, 2), (Deleting, 3));

// What tells one channel from another.
struct ChannelSource {
    int64_t MasterFieldId = 0;
    int64_t GameServerId = 0;
    int64_t Number = 0;
    FIELDS(MasterFieldId, GameServerId, Number);
};

struct Channel {
    ChannelSource Source;
    int64_t NumberOfConnections = 0;
    ChannelState State{};
    FIELDS(Source, NumberOfConnections, State);
};

ENUM(SwitchChannelResultCode, (Success, 0), (Full, 1), (BadRequest, 2));

// The address of a game or chat server.
struct SocketAddress {
    std::string Ip;
    int64_t Port = 0;
    FIELDS(Ip, Port);
};

ENUM(AuthenticationResultCode, (Success, 0), (Failure, 1));

}
