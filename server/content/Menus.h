#pragma once

#include <algorithm>
#include <glm/vec3.hpp>
#include <optional>
#include <string>
#include <vector>

#include "network/records/Characters.h"
#include "network/records/Gachas.h"
#include "platform/core/Result.h"
#include "server/content/Rows.h"

namespace Server {

class Faults;

// menus.json: what only the servers know of events, the shops, the news and the town's people. Dates are
// written 2026-01-31, and begin at midnight in Japan; hours 18:00, as clocks there show them.
struct Menus {
    struct Period {
        std::string From, To;
        FIELDS(From, To);
    };
    // What can be closed, for a time or until further notice.
    struct Offer {
        std::optional<Period> Schedule;
        bool Stopped = false;
        // Where set, the schedule is prolonged by so many days at a time: the game is told the nearest end.
        int64_t RoundDays = 0;
        // Within the schedule it is open on these days of the week only, and in these hours. Those that end
        // before they begin go on after midnight.
        std::vector<DayOfWeek> Days;
        std::vector<Period> Hours;
        FIELDS(Schedule, Stopped, RoundDays, Days, Hours);

        bool IsInSchedule() const;
        // How often it has been prolonged, and since when. Its limits count in each round anew.
        int64_t Round() const;
        int64_t RoundStart() const;
        std::optional<EventSchedule> ScheduleRecord() const;
        ContentStop StopRecord() const {
            return {Stopped ? ContentStopState::Closed : ContentStopState::Opened};
        }
    };
    struct ShopContent : Offer {
        int64_t Id = 0;
        int64_t Limit = 0;  // of purchases by one character; 0 for none
        FIELDS_AFTER(Offer, Id, Limit);
    };
    struct Shop : Offer {
        int64_t Id = 0;
        Ids Groups;                         // of the contents that it sells, and no other shop
        std::vector<ShopContent> Contents;  // those that have terms of their own
        FIELDS_AFTER(Offer, Id, Groups, Contents);

        bool Sells(int64_t contentGroupId) const { return std::ranges::count(Groups, contentGroupId); }
    };
    // A group of quests that has terms of its own.
    struct Chapter : Offer {
        int64_t Id = 0;
        FIELDS_AFTER(Offer, Id);
    };
    // A group of an event's missions. Deeds count within its schedule; rewards can be had for some days more.
    struct MissionEvent : Offer {
        int64_t Id = 0;
        int64_t ReceiptDays = 0;
        FIELDS_AFTER(Offer, Id, ReceiptDays);

        std::optional<int64_t> ReceiptEnd() const;
    };
    struct Payment : Item {
        int64_t Coins = 0;  // that come with a draw
        std::optional<int64_t> Limit;
        bool Sale = false;
        FIELDS_AFTER(Item, Coins, Limit, Sale);
    };
    struct Lot {
        Types::Rarity Rarity{};
        // Of 1,000,000, for every weapon of that rarity. One that is yet to come leaves its share to the
        // others.
        int64_t Each = 0;
        FIELDS(Rarity, Each);
    };
    struct Gacha : Offer {
        int64_t Id = 0;
        std::string Name, Description;
        GachaGroup Group = GachaGroup::RozizIvuvo;
        std::string Banner;
        Ids Pickups;  // weapons, each with a picture Pickup<id>.png
        std::vector<Item> Omake;
        std::vector<Payment> Payments;
        std::vector<Lot> Lots;
        FIELDS_AFTER(Offer, Id, Name, Description, Group, Banner, Pickups, Omake, Payments, Lots);

        // The one list that is both shown and rolled.
        std::vector<GachaRarityProbability> Rates() const;
    };
    // How the draw of a weapon of this rarity is shown.
    struct DrawEffect {
        Types::Rarity Rarity{};
        int64_t Effect = 0;
        FIELDS(Rarity, Effect);
    };
    // Its schedule is a campaign: the game counts the days that are left.
    struct Product : Offer {
        std::string Id, Name, Description;
        int64_t Price = 0, Paid = 0, Free = 0, Icon = 0;
        int64_t Limit = 0;  // of purchases by one account; 0 for none
        std::vector<Item> Bonus;
        FIELDS_AFTER(Offer, Id, Name, Description, Price, Paid, Free, Icon, Limit, Bonus);
    };
    struct Present {
        std::string Message;
        std::vector<Item> Items;
        FIELDS(Message, Items);
    };
    struct Article {
        int64_t Id = 0;
        std::string Title, Message, From, To;
        std::string Link;  // one of the pages
        std::string Icon;  // the name of a face that the game has, or the address of a picture
        FIELDS(Id, Title, Message, From, To, Link, Icon);
    };
    struct Telop {
        int64_t Id = 0;
        std::string Message, From, To;
        // It lies over the field: a game shows it only so long after it has heard of it.
        std::optional<int64_t> Seconds;
        std::vector<Period> Hours;  // of every day; none for all of it
        bool Urgent = false;        // it takes the place of all others
        FIELDS(Id, Message, From, To, Seconds, Hours, Urgent);
    };
    // A talker answers in the area and the world too and writes to newcomers, a host invites them to a group,
    // a recruiter to its party.
    ENUM(Role, (Talker, 0), (Host, 1), (Recruiter, 2));
    struct Resident {
        int64_t Id = 0;
        std::string Name, Comment, Reply;
        std::string StaysHome;         // what it says to a party that it joins, for it never leaves the town
        std::vector<int32_t> Answers;  // to the profile's questions
        Types::Race Race = Types::Race::Man;
        Types::CharacterShape Shape;  // none of those that a new player is offered
        int64_t Job = 0, Level = 1;
        glm::vec3 At;
        int32_t Channel = 1;
        Menus::Role Role{};
        std::string Circle;  // the name of its group or party
        FIELDS(Id, Name, Comment, Reply, StaysHome, Answers, Race, Shape, Job, Level, At, Channel, Role,
               Circle);
    };

    std::vector<TicketKind> TicketKinds;  // of tickets 1, 2, 3…
    std::vector<std::string> NgWords;
    Present Welcome;
    std::vector<Chapter> Chapters;
    std::vector<MissionEvent> MissionEvents;
    std::vector<Shop> Shops;
    std::vector<DrawEffect> DrawEffects;
    std::vector<Gacha> Gachas;
    std::vector<Product> Products;
    std::vector<Article> News;
    std::vector<Telop> Telops;
    std::vector<Resident> Residents;
    FIELDS(TicketKinds, NgWords, Welcome, Chapters, MissionEvents, Shops, DrawEffects, Gachas, Products, News,
           Telops, Residents);

    static constexpr int64_t AllChances = 1'000'000;

    static Platform::Result<Menus> Read(const std::string& file);
    void Check(Faults& faults) const;

    // Unix milliseconds; none for what is no date.
    static std::optional<int64_t> MomentOf(const std::string& date);
    static std::vector<EventScheduleOpenPeriod> OpenPeriodsOf(const std::vector<Period>& hours);
};

}
