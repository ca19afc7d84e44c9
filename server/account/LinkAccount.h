#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "platform/core/Fields.h"

namespace Server {

// What the account server keeps of an account: its backups and its purchases. Of all that would open it, only
// digests.
struct LinkAccount {
    struct ExportToken {
        std::string Digest;
        int64_t MadeAt = 0;
        bool IsUsed = false;
        FIELDS(Digest, MadeAt, IsUsed);
    };

    // Kept from before its id is answered, and for ever: what is paid may be told long after.
    struct Order {
        std::string Id, ProductId, GameInfo, WorldName;
        int64_t Price = 0;
        int64_t DeliveredAt = 0;  // 0 until then
        FIELDS(Id, ProductId, GameInfo, WorldName, Price, DeliveredAt);
    };

    std::string Email, PasscodeDigest, PasswordDigest;
    std::vector<ExportToken> ExportTokens;
    std::string NextDeviceDigest;           // from a restore until that device logs in
    int32_t BirthYear = 0, BirthMonth = 0;  // 0 until they are given
    std::vector<Order> Orders;
    // Since the last right one. They are forgotten when the servers end.
    int WrongPasscodes = 0;
    int64_t WrongPasscodeAt = 0;
    // Stored by these names: a field that is renamed stays AS(NewName, "OldName").
    FIELDS(Email, PasscodeDigest, PasswordDigest, ExportTokens, NextDeviceDigest, BirthYear, BirthMonth,
           Orders);
};

}
