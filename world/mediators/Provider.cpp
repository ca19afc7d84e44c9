/*
 * Collects the provider types that the PROVIDER lines register, and leaves for the error scene
 * after an HTTP error.
 */
#include "world/mediators/Provider.h"

#include "app/session/SceneDirector.h"

namespace World {

namespace {

constexpr int32_t HttpErrorDialog = 803000000;

std::vector<ProviderType>& Registered() {
    // Made at first use, since PROVIDER lines in other .cpp files come here during static
    // initialisation, in no fixed order.
    static std::vector<ProviderType> types;
    return types;
}

}

bool ProviderType::Register() const {
    Registered().push_back(*this);
    return true;
}

const std::vector<ProviderType>& ProviderType::All() { return Registered(); }

void LeaveOnHttpError(Network::ResponseResult result) {
    Log::Error(Format("HTTP Error : {0}", result));
    App::SceneDirector::MoveToErrorScene(HttpErrorDialog, {});
}

}
