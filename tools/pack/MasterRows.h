#pragma once

#include <vector>

#include "platform/core/Result.h"
#include "platform/system/BundleFile.h"
#include "tools/pack/Kinds.h"

namespace Pack {

// Makes the master data of a folder with a file for each table, named as the game names the table. Two kinds
// of files are known, and both are checked against the fields of the table:
//
//     TicketTable.json    a list of rows: [{"ID": 1, "Name": "…", "Rarity": "Gold"}, …]
//                         or, of a table that holds several lists, an object of these
//     HelpTable.csv       a line with the names of the fields, then one line a row, for rows without lists
//                         of their own
//
// What a row leaves out has its usual value. Enumerations stand by name, dates as "2026-01-31" or
// "2026-01-31 12:00", rotations as three angles, pictures and templates by their address.
//
// In place of a date may stand a series: {"From": "2026-01-01", "To": "2040-12-31", "EveryDays": 7}. In a
// list of dates it gives them all; a row that has one stands once for each, with IDs that count on from its
// own.
Platform::Result<std::vector<Platform::BundleItem>> ConvertMasterData(const Source& source);

}
