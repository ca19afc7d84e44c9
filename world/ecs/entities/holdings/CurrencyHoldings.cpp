/*
 * Holds the amounts of guild coins, tickets, experience materials and one more currency, all
 * reached through a single node. A full answer replaces what is held and raises the bag's flag;
 * single updates then change the records without touching the flag.
 */
#include "world/ecs/entities/holdings/CurrencyHoldings.h"

#include "world/ecs/entities/holdings/Search.h"

namespace World {

using namespace Holdings;
using Types::ExperienceMaterial;
using Types::Ticket;

namespace {

// The record brings the new total, not a difference. With 5 held, an amount of 3 replaces the
// record and 0 removes it. A record that is not held is added whatever its amount.
template <class Record>
void UpdateAmount(std::vector<Record>& records, const Record& record, int64_t Record::* key) {
    const auto held = std::ranges::find(records, record.*key, key);
    if (held != records.end() && record.Amount < 1) {
        // Moves the later records forward, so pointers found earlier must not be kept.
        records.erase(held);
    } else {
        AddOrReplace(records, record, key);
    }
}

}

void IExperienceMaterialBagComponent::SetExperienceMaterialList(std::vector<ExperienceMaterial> materials) {
    Materials = std::move(materials);
    AlreadySetMaterialBag = true;
}

void IExperienceMaterialBagComponent::AddOrUpdateExperienceMaterial(const ExperienceMaterial& material) {
    UpdateAmount(Materials, material, &ExperienceMaterial::MasterExperienceMaterialId);
}

const ExperienceMaterial* IExperienceMaterialBagComponent::TryGetMaterial(
    int32_t masterExperienceMaterialId) const {
    return FirstWith(Materials, &ExperienceMaterial::MasterExperienceMaterialId, masterExperienceMaterialId);
}

void IGuildCoinBagComponent::SetCoin(int64_t coinNum, int64_t nextRevokingCoinNum, int64_t nextExpireAt) {
    Num = coinNum;
    NextRevokingNum = nextRevokingCoinNum;
    NextExpireAt = nextExpireAt;
    AlreadySetGuildCoinBag = true;
}

void IGuildCoinBagComponent::RefreshAlreadySetGuildCoinBag() {
    // Num keeps its last value, so there is still a number to show while the flag is down.
    NextRevokingNum = NextExpireAt = 0;
    AlreadySetGuildCoinBag = false;
}

void IRozizIvuvoBagComponent::SetRozizIvuvo(int64_t num) {
    RozizIvuvoNum = num;
    AlreadySetRozizIvuvoBag = true;
}

void ITicketBagComponent::SetTickets(std::vector<Ticket> tickets) {
    Tickets = std::move(tickets);
    AlreadySetTicketBag = true;
}

void ITicketBagComponent::AddOrUpdateTicket(const Ticket& ticket) {
    UpdateAmount(Tickets, ticket, &Ticket::MasterTicketId);
}

void ITicketBagComponent::UpdateTicketNum(int64_t masterTicketId, int64_t amount) {
    Ticket* const held = FirstWith(Tickets, &Ticket::MasterTicketId, masterTicketId);
    // Writes in place, so pointers into the list stay good. A negative amount is ignored, while 0
    // is stored and keeps the ticket, where AddOrUpdateTicket would remove it.
    if (held && amount >= 0) held->Amount = amount;
}

const Ticket* ITicketBagComponent::FindTicket(int64_t masterTicketId) const {
    return FirstWith(Tickets, &Ticket::MasterTicketId, masterTicketId);
}

CurrencyRelatedBagNode& CurrencyBagFactory::Build(int64_t id) {
    return BuildPlain<CurrencyRelatedBagNode, IGuildCoinBagComponent, ITicketBagComponent,
                      IExperienceMaterialBagComponent, IRozizIvuvoBagComponent>(id);
}

}
