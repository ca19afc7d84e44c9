#pragma once

#include <deque>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <optional>

#include "server/belongings/Character.h"
#include "server/field/Unit.h"

namespace Server {

// The cards of a character in play. Each of their skills has an id of its own.
struct Hand {
    struct Card {
        int64_t WeaponId = 0, SkillId = 0;
    };
    Card Main;
    std::vector<std::optional<Card>> Slots;
    std::deque<Card> Stock;
    std::map<int64_t, int64_t> ReadyAt;  // by skill
    int64_t TrashReadyAt = 0;
};

struct Prey;

struct Servant {
    int64_t Id = 0;
    const Data::ExcelServantTable::Servant* Row = nullptr;
    Timer End, NextBlow;
};

// The areas of one run of a quest, by master id. Friends who follow share them.
using QuestAreas = std::map<int64_t, std::shared_ptr<Area>>;

// A quest that is being played.
struct Run {
    AcceptingQuest Record;
    const Data::QuestTable::Quest* Row = nullptr;  // of a random quest the drawn one
    std::shared_ptr<QuestAreas> Areas;             // none for what happens at the board
    bool SkipsFirstSkit = false;
    bool IsDecided = false;
    bool HasDrawn = false;
    bool HasCalledForHelp = false;
    Timer Next;

    bool IsInPlay() const { return Record.State == QuestState::Play && !IsDecided; }
    bool Owns(const Area& area) const {
        return Areas && Areas->contains(area.Plan.Id) && Areas->at(area.Plan.Id).get() == &area;
    }
};

// Where a teleport leads.
struct Destination {
    std::shared_ptr<Server::Area> Area;
    GmclPosition Position;
};

// A character in play: a player's, or one that the servers play themselves, which has no links.
struct Hero : Unit {
    Hero(Server::Servers& servers, Server::Account& account, Server::Character& character);

    Server::Account& Account;
    Server::Character& Character;
    Player* GameLink = nullptr;
    Player* ChatLink = nullptr;

    std::shared_ptr<Server::Area> Whereabouts;  // where it is, or is on the way to
    int32_t Channel = 1;
    int64_t TeleportId = 0;
    std::optional<Destination> NextTeleport;
    Timer NextLook, NextRest;

    Server::Hand Hand;
    std::map<Element, int64_t> Animas;
    Tally Eaten;              // by food, since the arrival
    Creature* Foe = nullptr;  // whose skirmish it is in
    std::list<Servant> Servants;
    Timer Revival;

    int64_t HarvestPointId = 0, EmotionId = 0;  // 0 for none
    Timer NextLot;
    std::unique_ptr<Run> Quest;
    std::optional<int64_t> LastWorldPostAt;
    bool HasBeenMet = false;  // by the residents, since the login
    // When one whom the servers play does something new.
    Timer NextWhim;
    // What it has felled, until the blows have been seen. See Collect.
    std::vector<std::shared_ptr<const Prey>> Preys;

    Hero* AsHero() override { return this; }

    // It has taken a quest, and is not yet on its way there.
    bool IsDeparting() const {
        return Quest && Quest->Record.State == QuestState::Startup && !Quest->Owns(*Whereabouts);
    }

    // See Accounts::Change.
    [[nodiscard]] bool Change(const std::function<void()>& change) {
        return Servers.Accounts.Change(Account, change);
    }

    // Takes over the greatest HP that the character now has.
    void FitHp(bool fills = false);
    void TellStatus();

    template <class Notification, class... Fields>
    void Tell(const Notification& notification, const Fields&... fields) {
        if (GameLink) GameLink->Tell(notification, fields...);
    }
    // Everybody in its area; itself alone while it is on the way.
    template <class Notification, class... Fields>
    void TellAround(const Notification& notification, const Fields&... fields) {
        if (Area) {
            Area->Tell(notification, fields...);
        } else {
            Tell(notification, fields...);
        }
    }
    template <class Notification, class... Fields>
    void TellInChat(const Notification& notification, const Fields&... fields) {
        if (ChatLink) ChatLink->Tell(notification, fields...);
    }
};

}
