#pragma once

#include "app/session/AccountAgent.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"

namespace App {

// By the area that the account was last told of; false before the first.
inline bool IsInTown() {
    return AccountAgent::HasAreaInfo() &&
           Data::Master().CommonParametersTable->IsTownAreaId(AccountAgent::CurrentMasterAreaId());
}

}
