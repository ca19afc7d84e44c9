/*
 * Joins a relic's record from the server with its rows of master data, so that a reader gets both
 * from one object. Updates replace the record alone.
 */
#pragma once

#include "data/masterdata/Icons.h"
#include "data/masterdata/Items.h"
#include "network/records/Items.h"

namespace World {

// An accessory that is collected and not worn.
struct RelicInfo {
    using Row = ::Data::ExcelAccessoryTable::Accessory;
    using VisualRow = ::Data::IconTable::IconRow;

    // The record is copied, but of the rows only the addresses are kept, so both rows must outlive
    // this object.
    RelicInfo(const Types::Accessory& relic, const Row& data, const VisualRow& visualData)
        : Relic(relic), Data(&data), VisualData(&visualData) {}

    // Another relic's record changes nothing.
    void UpdateRelic(const Types::Accessory& relic) {
        if (relic.MasterAccessoryId == Relic.MasterAccessoryId) Relic = relic;
    }

    // Comes from the master row, whereas the level and experience below follow the latest record.
    int32_t Id() const { return Data->ID; }
    int64_t Level() const { return Relic.Level; }
    int64_t ExperiencePoint() const { return Relic.ExperiencePoint; }

    Types::Accessory Relic;
    const Row* Data;
    const VisualRow* VisualData;
};

}
