#pragma once

#include <glm/vec3.hpp>
#include <optional>
#include <vector>

#include "network/records/Missions.h"
#include "network/records/Quests.h"
#include "platform/core/Result.h"
#include "server/content/Rows.h"

namespace Server {

struct Hero;

// Something that a character has done, and that quests and missions may count.
struct Deed {
    QuestEventTriggerKind Kind{};
    int64_t Id = 0;  // of the creature, item, food, area or quest
    int64_t Amount = 1;
    ItemCategory Category{};
    glm::vec3 From{}, To{};  // of a stretch that was walked
};

Deed Obtaining(const Item& item);

// A target of a quest or of a mission.
struct Goal {
    explicit Goal(const Data::ExcelQuestEventTable::QuestEvent& row);
    explicit Goal(const Data::ExcelMissionEventTable::MissionEvent& row);

    QuestEventTriggerKind Kind{};
    std::vector<int32_t> Targets;  // none for any
    std::string Tag;
    ItemCategory Category{};
    int32_t AreaId = 0, PointId = 0;
    int64_t Necessary = 0;

    bool IsTarget(int64_t id) const { return Targets.empty() || Contains(Targets, id); }
    // Where these deeds bring it from that progress: no farther than what is necessary.
    int64_t After(const std::vector<Deed>& deeds, int64_t progress) const;
};

// Fails where one can never be reached, since its target is not there. Only the build asks.
Platform::Result<> CheckGoals();

// What deeds count for, in the character's quest and missions. It is one write with what they bring:
//
//     Progress progress(hero, deeds);
//     if (!hero.Change([&] { grants.Grant(reason, items), progress.Save(); })) return;
//     progress.Tell();
class Progress {
  public:
    Progress(Hero& hero, std::vector<Deed> deeds) : _hero(hero), _deeds(std::move(deeds)) {}

    bool IsAny() const;
    void Save();
    void Tell() const;

  private:
    Hero& _hero;
    std::vector<Deed> _deeds;
    // The accepted quest; none where the deeds don't count for it.
    std::optional<AcceptingQuest> _quest;
    std::optional<std::vector<ReleasedMission>> _formerMissions;
};

// Deeds that bring nothing else.
void Count(Hero& hero, const std::vector<Deed>& deeds);

}
