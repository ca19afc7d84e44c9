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

// A quest has copies of its areas, with ids of their own.
inline bool IsInCopyOfArea() {
    return AccountAgent::HasAreaInfo() &&
           AccountAgent::CurrentAreaId() != AccountAgent::CurrentMasterAreaId();
}

}
