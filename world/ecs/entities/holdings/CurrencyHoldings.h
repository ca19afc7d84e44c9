#pragma once

#include <vector>

#include "network/records/Items.h"
#include "world/ecs/entities/PlainFactory.h"

// What a bag finds is null where it has none, and good until the bag changes.
namespace World {

struct IExperienceMaterialBagComponent : virtual IComponent {
    std::vector<Types::ExperienceMaterial> Materials;
    bool AlreadySetMaterialBag = false;

    void SetExperienceMaterialList(std::vector<Types::ExperienceMaterial> materials);
    // One that is held and used up leaves the bag.
    void AddOrUpdateExperienceMaterial(const Types::ExperienceMaterial& material);
    const Types::ExperienceMaterial* TryGetMaterial(int32_t masterExperienceMaterialId) const;
};

struct IGuildCoinBagComponent : virtual IComponent {
    int64_t Num = 0;
    // How many expire next, and when.
    int64_t NextRevokingNum = 0, NextExpireAt = 0;
    bool AlreadySetGuildCoinBag = false;

    void SetCoin(int64_t coinNum) { SetCoin(coinNum, NextRevokingNum, NextExpireAt); }
    void SetCoin(int64_t coinNum, int64_t nextRevokingCoinNum, int64_t nextExpireAt);
    void UpdateCoinNum(int64_t coinNum) { Num = coinNum; }
    // After an expiry: the next reader asks the server again.
    void RefreshAlreadySetGuildCoinBag();
};

struct IRozizIvuvoBagComponent : virtual IComponent {
    int64_t RozizIvuvoNum = 0;
    bool AlreadySetRozizIvuvoBag = false;

    void SetRozizIvuvo(int64_t num);
};

struct ITicketBagComponent : virtual IComponent {
    std::vector<Types::Ticket> Tickets;
    bool AlreadySetTicketBag = false;

    void SetTickets(std::vector<Types::Ticket> tickets);
    // One that is held and used up leaves the bag.
    void AddOrUpdateTicket(const Types::Ticket& ticket);
    // Changes only a ticket that is held, which stays at 0 too.
    void UpdateTicketNum(int64_t masterTicketId, int64_t amount);
    const Types::Ticket* FindTicket(int64_t masterTicketId) const;
};

struct CurrencyRelatedBagNode : Node {
    Ref<IGuildCoinBagComponent> GuildCoinBag;
    Ref<ITicketBagComponent> TicketBag;
    Ref<IExperienceMaterialBagComponent> ExperienceMaterialBag;
    Ref<IRozizIvuvoBagComponent> RozizIvuvoBag;
    FIELDS(GuildCoinBag, TicketBag, ExperienceMaterialBag, RozizIvuvoBag);
};

struct CurrencyBagFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    CurrencyRelatedBagNode& Build(int64_t id);
};

}
