/*
 * Registers a provider that subscribes to nothing and leaves its mediator as it is.
 */
#include "world/mediators/Provider.h"
#include "world/mediators/currency/CurrencyBagMediator.h"

namespace World {

namespace {

struct CurrencyBagProvider : Provider {
    explicit CurrencyBagProvider(CurrencyBagMediator&) {}
};
PROVIDER(CurrencyBagProvider, CurrencyBagMediator);

}

}
