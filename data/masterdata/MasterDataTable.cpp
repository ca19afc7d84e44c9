#include "data/masterdata/MasterDataTable.h"

#include "data/masterdata/AllTables.h"
#include "foundation/Reset.h"

namespace Data {

static const Foundation::OnReset s_reset([] { MasterDataTable::Set(nullptr); });

MasterDataTable::MasterDataTable() = default;
MasterDataTable::~MasterDataTable() = default;

void MasterDataTable::OnLoaded() {
    Platform::EachField(*this, [](const char*, auto& table) { table->OnLoaded(); });
}

}
