#include "data/masterdata/MasterDataTable.h"

#include "data/masterdata/AllTables.h"

namespace Data {

MasterDataTable::MasterDataTable() = default;
MasterDataTable::~MasterDataTable() = default;

void MasterDataTable::OnLoaded() {
    Platform::EachField(*this, [](const char*, auto& table) { table->OnLoaded(); });
}

}
