#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <optional>
#include <vector>

#include "network/records/Areas.h"
#include "platform/core/Bounds.h"
#include "platform/core/Result.h"
#include "server/content/Rows.h"

namespace Server {

class Faults;

// A job's weapons, by their master ids.
struct WeaponDeck {
    int64_t Job = 0, Main = 0;
    Ids Lead, Sub;
    FIELDS(Job, Main, Lead, Sub);
};

// A creature's blow that takes the place of every so many, and is announced by a name over its head.
struct HeavyBlow {
    int64_t Sign = 0, Skill = 0;
    int32_t Every = 3;
    double Power = 2, WindUp = 3;  // of its attack; seconds
    FIELDS(Sign, Skill, Every, Power, WindUp);
};

// world.json: what only the servers know of the field. Every Id names a master row.
struct WorldPlan {
    struct Beginning {
        std::vector<Item> Items;  // beside the default weapons; armour is worn, food is at hand
        std::vector<WeaponDeck> Decks;
        FIELDS(Items, Decks);
    };
    struct Creature {
        int64_t Id = 0, Hp = 0, Attack = 0, Skill = 0, Exp = 0;
        double WindUp = 0.5;  // seconds between its threat and the blow
        std::optional<HeavyBlow> Heavy;
        std::vector<Data::Anima> Animas;
        std::vector<Item> Drops;  // each is rolled by itself
        FIELDS(Id, Hp, Attack, Skill, Exp, WindUp, Heavy, Animas, Drops);
    };
    struct Harvest {
        int64_t Id = 0;
        std::vector<Item> Lots;  // one is drawn
        FIELDS(Id, Lots);
    };
    struct Summon {
        int64_t Skill = 0, Servant = 0;
        FIELDS(Skill, Servant);
    };
    // A skill that strikes several times.
    struct Flurry {
        int64_t Skill = 0;
        int32_t Strikes = 2;
        FIELDS(Skill, Strikes);
    };
    struct Placed {
        int64_t Id = 0;
        glm::vec3 At;
        FIELDS(Id, At);
    };
    struct Warp {
        glm::vec3 At;
        glm::vec2 Size;
        WarpPointType Type{};
        int64_t To = 0;
        glm::vec3 Arrival;
        FIELDS(At, Size, Type, To, Arrival);
    };
    struct Spawn {
        int64_t Id = 0;
        glm::vec3 At;
        int32_t Count = 1;
        double Delay = 0;               // seconds
        std::optional<double> Respawn;  // seconds
        std::optional<int64_t> Hp, Attack;
        std::optional<std::vector<Item>> Drops;
        bool UntilDraw = false;  // in the tutorial it holds out until a card has been drawn
        bool Stays = false;      // it does not stroll out of a beginner's sight
        FIELDS(Id, At, Count, Delay, Respawn, Hp, Attack, Drops, UntilDraw, Stays);
    };
    struct Area {
        int64_t Id = 0;
        glm::vec3 Arrival;
        std::vector<Placed> Npcs, Points;
        std::vector<Warp> Warps;
        std::vector<Spawn> Spawns;
        FIELDS(Id, Arrival, Npcs, Points, Warps, Spawns);
    };
    struct Quest {
        int64_t Id = 0;
        std::vector<Spawn> Spawns;  // in place of those of its start area
        FIELDS(Id, Spawns);
    };

    Beginning Starter;
    Platform::Bounds3 Ground;  // open in every area: creatures walk straight lines
    std::vector<Creature> Creatures;
    std::vector<Harvest> Harvests;
    std::vector<Summon> Summons;
    std::vector<Flurry> Flurries;
    std::vector<Area> Areas;
    std::vector<Quest> Quests;
    FIELDS(Starter, Ground, Creatures, Harvests, Summons, Flurries, Areas, Quests);

    static Platform::Result<WorldPlan> Read(const std::string& file);
    void Check(Faults& faults) const;
};

// Read once for all servers of the process. Throws where it is wrong.
const WorldPlan& Plan();

}
