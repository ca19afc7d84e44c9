/*
 * Makes each family of a connection once and treats them as one list, to add them to a client,
 * silence them or watch for unknown messages.
 */
#include "network/tcp/ContractBuilder.h"

#include "network/engine/Connection.h"
#include "network/tcp/Family.h"

namespace Network {

// MAKE_FAMILY(Gift) fills _Gift and passes _families, to which the maker adds the family.
#define MAKE_FAMILY(Name) _##Name = Families::Make##Name(_families);

GameContractBuilder::GameContractBuilder(){EACH(MAKE_FAMILY, GAME_FAMILIES)}

ChatContractBuilder::ChatContractBuilder() {
    EACH(MAKE_FAMILY, CHAT_FAMILIES)
}

#undef MAKE_FAMILY

void ContractBuilder::AddContractsTo(ixengine::network::connection::Connection& client) {
    for (const auto& family : _families) client.AddContract(family->Word + "ProtocolContract", *family);
}

void ContractBuilder::ClearProtocolListener() {
    for (const auto& family : _families) family->ClearNotificationListener();
}

void ContractBuilder::HookOnUnknownMessage(const Platform::Delegate<void(const std::string&)>& handler) {
    for (const auto& family : _families) family->OnUnknownMessage.Add(handler).Forever();
}

}
