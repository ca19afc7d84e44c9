/*
 * Turns what a hero has done into progress on the goals of quests and missions. Count hands the
 * deeds to a Progress, which first asks whether anything would move, then saves the new state
 * within a change of the account, and tells the game only once that has succeeded. Goal::After
 * does the counting for one goal, and Fits decides which deeds belong to it. CheckGoals tests the
 * goals of the master rows for targets that don't exist.
 */
#include "server/quests/Deeds.h"

#include <algorithm>

#include "server/content/Reading.h"
#include "server/quests/Missions.h"
#include "server/quests/Quests.h"

namespace Server {

using enum QuestEventTriggerKind;

namespace {

bool Crosses(const Deed& walk, int32_t areaId, int32_t pointId) {
    const auto& area = Rows().ExcelAreaTable->FindOrDefault(areaId);
    const auto* layout = Rows().AreaTable->TryFind(area.VisualKitId, area.TargetLayoutId);
    const auto* point =
        layout ? FirstWith(layout->TargetPoints, &Data::AreaTable::TargetPoint::Id, pointId) : nullptr;
    if (!point || walk.Id != areaId) return false;
    Platform::Ray stretch;
    stretch.Origin = walk.From;
    stretch.Direction = walk.To - walk.From;
    // The direction is the whole step, so an entry of 0.4 lies on the way and 1.5 beyond its end.
    // The 2 stands for no entry at all and fails the comparison.
    return point->Bounds.EntryOf(stretch).value_or(2) <= 1;
}

// Goals have more kinds than deeds need. One killed creature serves goals for its id and for its
// tags, and a clear serves the plain goal as well as the one from release.
bool Fits(const Goal& goal, const Deed& deed) {
    switch (goal.Kind) {
        case KillCreatureTag:
            return deed.Kind == KillCreature &&
                   Contains(Rows().CreatureTable->FindOrDefault(int32_t(deed.Id)).QuestTargetTags, goal.Tag);
        case ObtainedItem:
            return deed.Kind == ObtainedItem && deed.Category == goal.Category && goal.IsTarget(deed.Id);
        case ReachPosition:
            return deed.Kind == ReachPosition && Crosses(deed, goal.AreaId, goal.PointId);
        case QuestClearFromRelease:
            return deed.Kind == QuestClear && goal.IsTarget(deed.Id);
        case QuestFirstClearFromRelease:
            return deed.Kind == QuestFirstClear && goal.IsTarget(deed.Id);
        default:
            return deed.Kind == goal.Kind && goal.IsTarget(deed.Id);
    }
}

bool HasTarget(const Goal& goal, int32_t id) {
    switch (goal.Kind) {
        case KillCreature:
            return RowOf(Rows().CreatureTable, id);
        case EnterArea:
            return RowOf(Rows().ExcelAreaTable, id);
        case QuestClear:
        case QuestFirstClear:
        case QuestClearFromRelease:
        case QuestFirstClearFromRelease:
            return RowOf(Rows().QuestTable, id);
        case MissionClear:
            return RowOf(Rows().MissionTable, id);
        case ObtainedItem:
            return Exists({goal.Category, id});
        case ObtainedSpecialItem:
            return Exists({ItemCategory::SpecialItem, id});
        case CreateFood:
            return Exists({ItemCategory::Food, id});
        case JobLevel:
            return Exists({ItemCategory::Job, id});
        // The other kinds have no table here to look their targets up in, so they pass unchecked.
        default:
            return true;
    }
}

void Read(Goal& goal, const auto& row) {
    goal.Kind = row.TriggerKind;
    // Mission rows have already put their list into the targets, and this adds to it. An id of 0
    // or less means no target.
    if (row.TargetId > 0) goal.Targets.push_back(row.TargetId);
    goal.Tag = row.TargetTag;
    goal.Category = row.ItemCategory;
    goal.AreaId = row.DestinationArea;
    goal.PointId = row.TargetPointId;
    goal.Necessary = row.NecessaryProgress;
}

}

Deed Obtaining(const Item& item) {
    // A special item makes a deed of its own kind, so goals for ordinary items never count it. The
    // amount becomes the progress: five pieces count five.
    return {.Kind = item.Category == ItemCategory::SpecialItem ? ObtainedSpecialItem : ObtainedItem,
            .Id = item.Id,
            .Amount = item.Amount,
            .Category = item.Category};
}

Goal::Goal(const Data::ExcelQuestEventTable::QuestEvent& row) { Read(*this, row); }
Goal::Goal(const Data::ExcelMissionEventTable::MissionEvent& row) : Targets(row.TargetIds) {
    Read(*this, row);
}

Platform::Result<> CheckGoals() {
    // Gathers the faults of both tables before it fails, so that one run shows them all.
    Faults faults;
    const auto check = [&](const char* table, const auto& rows) {
        for (const auto& row : rows) {
            const Goal goal(row);
            for (const int32_t id : goal.Targets)
                faults.Expect(HasTarget(goal, id), Platform::Format("{0}, row {1}: {2} has no target {3}",
                                                                    table, row.ID, goal.Kind, id));
        }
    };
    check("ExcelQuestEventTable", Rows().ExcelQuestEventTable->items);
    check("ExcelMissionEventTable", Rows().ExcelMissionEventTable->items);
    if (!faults.Text().empty()) return Platform::Failure{"masterdata.asset:" + faults.Text()};
    return {};
}

int64_t Goal::After(const std::vector<Deed>& deeds, int64_t progress) const {
    for (const Deed& deed : deeds) {
        if (Fits(*this, deed)) progress += deed.Amount;
    }
    // Progress never passes what is necessary: 8 of 10 and a deed of 5 give 10.
    return std::min(progress, Necessary);
}

// Works the results out without storing them, so deeds that move nothing cost no change of the
// account.
bool Progress::IsAny() const { return QuestAfter(_hero, _deeds) || MissionsAfter(_hero, _deeds); }

void Progress::Save() {
    _quest = QuestAfter(_hero, _deeds);
    if (_quest) _hero.Character.Quest = _quest;
    _formerMissions = MissionsAfter(_hero, _deeds);
    // After the swap the member holds the missions as they were, which Tell needs beside the new
    // ones.
    if (_formerMissions) _hero.Character.Missions.swap(*_formerMissions);
}

void Progress::Tell() const {
    if (_quest) Proceed(_hero, *_quest);
    if (_formerMissions) TellMissions(_hero, *_formerMissions);
}

void Count(Hero& hero, const std::vector<Deed>& deeds) {
    Progress progress(hero, deeds);
    // The order matters: if the change fails, the game must not hear of progress that wasn't kept.
    if (progress.IsAny() && hero.Change([&] { progress.Save(); })) progress.Tell();
}

}
