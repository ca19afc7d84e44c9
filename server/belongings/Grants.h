#pragma once

#include <map>
#include <optional>
#include <vector>

#include "network/records/Obtained.h"
#include "server/belongings/Character.h"

namespace Server {

struct Account;
struct Hero;
struct Menus;

// What became of one item that was granted.
struct Outcome {
    Server::Item Item;
    int64_t Lost = 0;
    ItemLostReason Reason{};
    std::optional<Server::Item> Replaced;

    // As receipts name them.
    std::optional<DistributableObject> ObtainedPart() const;
    std::optional<DistributableObject> LostPart() const;
    std::optional<DistributableObject> Replacement() const;
};

// All that a character gains and pays on one occasion. Nothing else adds to its belongings.
//
//     Grants grants(hero);
//     if (!hero.Change([&] { grants.Pay(price), grants.Grant(reason, goods); })) return Failure;
//     grants.Tell(hero);
class Grants {
  public:
    explicit Grants(Hero& hero);
    Grants(Account& account, Character& character, const Menus& menus);

    // How many the player has of a currency, a ticket, a food or a material.
    int64_t Held(const Item& item) const;
    bool CanPay(const Item& price) const { return price.Amount >= 0 && Held(price) >= price.Amount; }

    // Within a change of the account.
    void Pay(const Item& price);
    std::vector<Outcome> Grant(ObtainedReason reason, const std::vector<Item>& items);

    // There is one set for each reason, with the records before and after.
    ObtainedItemSet& SetOf(ObtainedReason reason);

    // Once it is saved.
    void Tell(Hero& hero) const;

  private:
    int64_t* AmountOf(const Item& item) const;
    Outcome Add(ObtainedItemSet& set, const Item& item);
    void AddWeapon(ObtainedItemSet& set, Outcome& outcome);
    void AddJob(ObtainedItemSet& set, Outcome& outcome);
    void AddToJob(ObtainedItemSet& set, Outcome& outcome);
    void RewardLevels(int64_t above);
    AvatarPassiveResult PassiveChanges() const;

    Account& _account;
    Character& _character;
    const Menus& _menus;
    std::vector<ObtainedItemSet> _sets;

    // As they were before.
    int64_t _balance = 0, _level = 0;
    CharacterStatus _status;
    Ids _passives;
    std::map<int64_t, Ids> _duplicates;  // by job
};

}
