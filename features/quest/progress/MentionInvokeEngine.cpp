/*
 * Turns events in the field into mentions by the guide. An event is matched to a master row,
 * counted by trigger and target, and queued when CheckTriggerCount agrees; Show runs from the
 * queue and tests again whether the mention is still due and allowed. Quest steps reset the counts
 * and set the flags that these tests read. Counting pauses while a mention is on screen, so the
 * view has to report that it was hidden before anything more is counted.
 */
#include <algorithm>
#include <map>
#include <numeric>
#include <set>

#include "app/session/AccountAgent.h"
#include "data/masterdata/Areas.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/MasterIdUtility.h"
#include "features/quest/progress/MentionRules.h"
#include "world/ecs/components/HarvestObtainedItemInfo.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/QuestEntities.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/DropSequencer.h"
#include "world/ecs/sequencers/MentionInvokeSequencer.h"
#include "world/ecs/sequencers/QuestProgressSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UIQueueingSequencer.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitReviveSequencer.h"
#include "world/mediators/menus/MentionInvokeMediator.h"
#include "world/mediators/menus/MentionViewMediator.h"
#include "world/views/skills/SkillTargetInfo.h"

namespace World {

namespace {

using Data::MasterIdUtility::MasterIdToString, Types::ItemCategory, Types::QuestState;
using Mention = Data::MentionTable::Mention;
using Trigger = Types::MentionTriggerKind;
using Stage = QuestProgressStep;

// A row with IgnoreTargetId stands for whatever target there is, while NoTarget is the key for
// events that have none, such as the player's revival.
constexpr int32_t IgnoreTargetId = 0, NoTarget = -1;

// Item categories that are missing here never lead to a mention, as TryItem finds no trigger for
// them.
constexpr std::pair<ItemCategory, Trigger> ItemTriggers[] = {
    {ItemCategory::Weapon, Trigger::ObtainedWeapon},
    {ItemCategory::Armor, Trigger::ObtainedArmor},
    {ItemCategory::Accessory, Trigger::ObtainedAccessory},
    {ItemCategory::Food, Trigger::ObtainedFood},
    {ItemCategory::FoodMaterial, Trigger::ObtainedFoodMaterial},
    {ItemCategory::FoodRecipe, Trigger::ObtainedFoodRecipe},
    {ItemCategory::GuildCoin, Trigger::ObtainedGuildCoin},
};

// Decides when the guide has something to say. What it counts lasts as long as one quest.
class MentionInvokeEngine
    : public Engine,
      public Follows<MovableUnitNode, QuestInProgressNode>,
      public Steps<QuestProgressInfo, SkillActionFinishedInfo, PreDropExperienceInfo,
                   ConsumeDropItemCompleteEvent, HarvestObtainedItemInfo, UnitDeadInfo, UnitReviveInfo,
                   MentionInvokeInfo, CreatureAppearInfo, TeleportInformation> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        // Nothing else lowers this flag, so without this notice the guide would stay silent after
        // the first mention.
        _view.NotifyMentionHidden = [this] { _isShowingMentionView = false; };
        // True tells the asker that the mention was queued, not that it was shown; Show may still
        // drop it.
        _menus.RequestMentionInvokeShowHandler = [this](int32_t id) {
            return !_isShowingMentionView && Queue(Data::Master().MentionTable->Find(id));
        };
    }

    void AddNode(MovableUnitNode& node) override {
        // Destinations are reached by the player alone, so the movement of other units is ignored.
        if (node.ID != PlayerId()) return;
        node.Keep(node.Transform->OnTransformChanged.Add(
            [this, &node] { CheckDestinations(node.Transform->Position()); }));
    }
    void AddNode(QuestInProgressNode& node) override {
        _quest = node;
        // What was said before it began.
        _view.NotifyEndMention.Raise();
        // Long before the steps tell, where a dish has won it: those wait until the menu has closed.
        node.Keep(node.QuestState->OnStateChanged.Add([this](QuestState state) {
            if (state == QuestState::SuccessSkit || state == QuestState::Success) OnQuestCleared();
        }));
    }

    void Step(QuestProgressInfo& info, int condition) override {
        // Each of these steps does the whole reset, so counts gathered before the later one are
        // lost. The creatures already seen are kept until the quest ends.
        if (condition == Stage::Start || condition == Stage::Accepting || condition == Stage::Play) {
            _isQuestCleared = false;
            _isShowableMentionView = true;
            // Has to be set before SetUpDestinations, which looks up its rows by this id.
            _masterQuestId = info.GetMasterQuestId();
            _triggerTargetCounts.clear();
            SetUpDestinations();
        } else if (condition == Stage::Failure || condition == Stage::Result) {
            // From here until End or a new start, MayShow refuses every mention, also those that
            // are already queued.
            _isShowableMentionView = false;
            _view.NotifyHideMention.Raise();
            _destinationInfos.clear();
        } else if (condition == Stage::End) {
            _isShowableMentionView = true;
            ForgetQuest();
        } else if (condition == Stage::PreQuestClear) {
            OnQuestCleared();
        }
        // The bookkeeping above must run even while the guide speaks; only the new mentions below
        // are skipped.
        if (_isShowingMentionView) return;
        if (condition == Stage::Play && !GoesOn()) Queue(RowFor(Trigger::QuestStart, IgnoreTargetId));
        if (condition == Stage::Succeed) Queue(RowFor(Trigger::QuestSuccess, IgnoreTargetId));
    }

    // Looks at the main target first and stops at the first creature that queues a mention, so one
    // skill brings at most one. Targets behind that creature are not counted.
    void Step(SkillActionFinishedInfo& skill, int) override {
        if (skill.UnitId != PlayerId() || !skill.SkillTargetInfo) return;
        const SkillTargetInfo& targets = *skill.SkillTargetInfo;
        if (targets.MainTarget && TryCreature(Trigger::AttackCreature, targets.MainTarget->UnitId)) return;
        for (const auto& target : targets.SubTargets) {
            if (TryCreature(Trigger::AttackCreature, target.UnitId)) return;
        }
    }

    void Step(PreDropExperienceInfo& drop, int) override { TryCreature(Trigger::KillCreature, drop.UnitId); }
    void Step(ConsumeDropItemCompleteEvent& treasure, int) override {
        TryItem(treasure.ItemCategory, treasure.MasterItemId);
    }
    void Step(HarvestObtainedItemInfo& harvest, int) override {
        for (const auto& material : harvest.FoodMaterialInfos) {
            // Materials behind the one that queued a mention are not counted, so one harvest
            // brings at most one.
            if (TryItem(ItemCategory::FoodMaterial, material.MasterFoodMaterialId)) return;
        }
    }
    void Step(UnitDeadInfo&, int) override {
        // It tells how to get up.
        if (!_quest || !_quest->AcceptedQuest->IsLostByFalling()) Try(Trigger::Dead, NoTarget);
    }
    void Step(UnitReviveInfo&, int) override { Try(Trigger::Revive, NoTarget); }
    void Step(MentionInvokeInfo& info, int) override {
        // An unknown id is reported as dropped, just as Show does for a row it may not show, so
        // the asker hears of both cases.
        if (!Queue(Data::Master().MentionTable->Find(info.MasterMentionId)))
            _view.NotifyMentionDropped.Raise(info.MasterMentionId);
    }

    void Step(CreatureAppearInfo& creature, int) override {
        const Mention* const row = RowFor(Trigger::CreaturePopup, creature.MasterCreatureId);
        // Tested before the creature is noted as seen. One that appears during a teleport is
        // therefore not used up and can still count when it appears again.
        if (!row || !MayShow(*row)) return;
        std::set<int64_t>& seen = _creaturePopupUnitIds[creature.MasterCreatureId];
        // Counts different units, not appearances. With a TriggerCount of 2 and no limit, unit 10
        // gives a count of 1 and nothing happens, unit 10 again is not inserted, and unit 11 gives
        // 2 and queues the mention.
        if (seen.insert(creature.UnitId).second && CheckTriggerCount(int32_t(seen.size()), *row)) Queue(row);
    }

    void Step(TeleportInformation&, int condition) override {
        // Any step other than PrepareForTeleport ends the pause for creature popups.
        _inTeleporting = condition == TeleportStep::PrepareForTeleport;
    }

  private:
    struct DestinationInfo {
        const Mention* MentionData;
        int32_t AreaId;
        Bounds3 Bounds;
        // The result of the last check, kept so that only stepping in counts and not standing
        // inside.
        bool IsInBounds = false;
        int32_t Count = 0;
    };

    // May run twice for one quest, from the state change and again from the PreQuestClear step.
    // The second call just raises the same notice again.
    void OnQuestCleared() {
        _isQuestCleared = true;
        _view.NotifyEndMention.Raise();
    }

    // After another start of the game, or beside a friend: what is said at first may ask for what is done.
    bool GoesOn() const {
        // Progress on a Death event alone does not count as having begun, so a quest with nothing
        // but falls still gets its opening words.
        return _quest && std::ranges::any_of(_quest->AcceptedQuest->GetQuestEvents(), [](const auto& event) {
                   return event.ProgressCount > 0 && event.TriggerKind != Types::QuestEventTriggerKind::Death;
               });
    }

    void ForgetQuest() {
        // Mentions that are still queued carry the old number, and IsStillDue recognises them by
        // it.
        ++_endedQuests;
        // Zero means that no quest is running, and lookups after this use it as the quest id.
        _masterQuestId = 0;
        _triggerTargetCounts.clear();
        _creaturePopupUnitIds.clear();
        _destinationInfos.clear();
    }

    // What is said on every quest would be cut short by the lessons of the first.
    const Mention* RowFor(Trigger kind, int32_t targetId) const {
        const Mention* const row = Data::Master().MentionTable->TryFind(_masterQuestId, kind, targetId);
        const bool isLesson =
            Data::Master().QuestTable->FindOrDefault(_masterQuestId).QuestKind == Types::QuestKind::Tutorial;
        // A row with a quest id of zero or less belongs to no single quest. During a tutorial
        // quest such rows are withheld, and only the tutorial's own rows get through.
        return row && isLesson && row->MasterQuestId <= 0 ? nullptr : row;
    }

    // Whether a mention has become due. Nothing counts while the guide is speaking.
    bool Try(Trigger kind, int32_t targetId, bool anyCountsForAll = false) {
        // No row means no count either, so events without a mention leave no entries in the map.
        const Mention* const row = _isShowingMentionView ? nullptr : RowFor(kind, targetId);
        if (!row) return false;
        std::map<int32_t, int32_t>& counts = _triggerTargetCounts[kind];
        // A target that is new to the map starts at zero, so its first event counts as 1.
        int32_t count = ++counts[targetId];
        if (anyCountsForAll && row->TargetId == IgnoreTargetId) {
            // A row for any target is measured by the sum over all targets of this trigger. If
            // item 5 was picked up twice and item 7 once, the sum is 3, while a row for item 5
            // alone would see 2.
            count = std::accumulate(counts.begin(), counts.end(), 0,
                                    [](int32_t sum, const auto& entry) { return sum + entry.second; });
        }
        return CheckTriggerCount(count, *row) && Queue(row);
    }

    bool TryCreature(Trigger kind, int64_t unitId) {
        const auto* const node = nodesDB.TryQueryNode<CreatureInformationNode>(unitId);
        // Units without creature data cannot match a row by creature id, so they are passed over
        // uncounted.
        const auto* const creature = node ? node->Information->CreatureMasterData : nullptr;
        return creature && Try(kind, creature->ID);
    }

    bool TryItem(ItemCategory category, int32_t masterItemId) {
        for (const auto& [of, kind] : ItemTriggers) {
            // Items may share one row for their whole category, hence the sum over all targets in
            // Try.
            if (of == category) return Try(kind, masterItemId, true);
        }
        return false;
    }

    bool Queue(const Mention* row) {
        // The number of ended quests is taken now and compared when Show runs, which may be after
        // this quest is over.
        if (row) _uiQueueingSequencer.Next(this, UIQueueingInfo{Show(row, _endedQuests)});
        return row;
    }

    bool MayShow(const Mention& row) const {
        // The reward would cut it off.
        const bool comesTooLate = _isQuestCleared && _masterQuestId > 0 &&
                                  row.TriggerKind != Trigger::Request &&
                                  row.TriggerKind != Trigger::QuestSuccess;
        if (row.TriggerKind != Trigger::CreaturePopup) return _isShowableMentionView && !comesTooLate;
        // Only creature popups give way to a performance such as the banner with the clear
        // condition; other mentions pass through it.
        const bool isPerforming =
            _quest && _quest->QuestPerformance->QuestPerformanceState != QuestPerformanceState::None;
        return _isShowableMentionView && !_inTeleporting && !_isQuestCleared && !isPerforming;
    }

    // A quest that is played at the board is over, and the next one may have begun, before the field is seen
    // again. Only a success is still news then.
    bool IsStillDue(const Mention& row, int32_t endedQuests) const {
        // A mention queued at 3 ended quests is due while the number is 3. At 4 only a
        // QuestSuccess passes, and only if no new quest is held; at 5 that is dropped too. A
        // Request does not age.
        if (row.TriggerKind == Trigger::Request || endedQuests == _endedQuests) return true;
        return row.TriggerKind == Trigger::QuestSuccess && endedQuests + 1 == _endedQuests && !_quest;
    }

    // The queue does not wait until the guide has spoken.
    Routine<> Show(const Mention* row, int32_t endedQuests) {
        // Nothing may be marked as showing without a listener, because then nobody would report it
        // hidden and the guide would be blocked.
        if (!IsStillDue(*row, endedQuests) || !MayShow(*row) || _view.NotifyShowMention.Empty())
            co_return _view.NotifyMentionDropped.Raise(row->ID);
        // Set before the notice, so that a view which hides the mention at once still clears the
        // flag last.
        _isShowingMentionView = true;
        _view.NotifyShowMention.Raise(*row);
    }

    void SetUpDestinations() {
        _destinationInfos.clear();
        const auto rows = Data::Master().MentionTable->TryFind(_masterQuestId, Trigger::DestinationArrival);
        // Leaves before the quest is looked up, so a quest without destinations, or no quest at
        // all, logs no error here.
        if (rows.empty()) return;
        const auto* const quest = Data::Master().QuestTable->Find(_masterQuestId);
        if (!quest) return Data::MasterIdUtility::LogMissing("クエストデータ", _masterQuestId, "Quest");
        for (const Mention* row : rows) {
            // A row without an area of its own uses the quest's start area. A missing area or
            // layout ends the setup, but the places added before it stay.
            if (!AddDestination(*row, row->AreaId >= 1 ? row->AreaId : quest->StartAreaId)) return;
        }
    }

    // False where the area itself is not known.
    bool AddDestination(const Mention& row, int32_t areaId) {
        const auto id = MasterIdToString;
        const auto* const area = Data::Master().ExcelAreaTable->Find(areaId);
        if (!area) {
            Data::MasterIdUtility::LogMissing("エリアデータ", areaId, "Area");
            return false;
        }
        const auto* const layout = Data::Master().AreaTable->TryFind(area->VisualKitId, area->TargetLayoutId);
        if (!layout) {
            Log::Error(Format("エリアレイアウトデータが見つかりません。\nAreaId:{0}\nLayoutId:{1}",
                              id(areaId), id(area->LayoutId)));
            return false;
        }
        if (const auto* point =
                FirstWith(layout->TargetPoints, &Data::AreaTable::TargetPoint::Id, row.TargetId)) {
            // The place starts as not entered, so a player who already stands in it counts as
            // arriving with the next movement.
            _destinationInfos.push_back({&row, areaId, point->Bounds});
        } else if (!layout->TargetPoints.empty()) {
            Log::Error(
                Format("目的地データが見つかりません。Mention.xlsxを確認してください。\nMentionId:{0}\n"
                       "TargetId:{1}\nAreaId:{2}\nAreaVisualKitId:{3}\nAreaLayoutId:{4}",
                       id(row.ID), id(row.TargetId), id(areaId), id(area->VisualKitId), id(area->LayoutId)));
        }
        return true;
    }

    void CheckDestinations(const glm::vec3& position) {
        // The places keep their last result while the guide speaks, so one entered meanwhile is
        // noticed on the first movement afterwards if the player is still inside.
        if (_isShowingMentionView) return;
        for (auto place = _destinationInfos.begin(); place != _destinationInfos.end(); ++place) {
            // The area is compared as well, since the same coordinates can occur in another area.
            const bool isInside =
                App::AccountAgent::CurrentMasterAreaId() == place->AreaId && place->Bounds.Contains(position);
            // The new result is stored in every case, but only a change from outside to inside
            // goes on.
            if (std::exchange(place->IsInBounds, isInside) || !isInside) continue;
            Queue(place->MentionData);
            // Asks whether the next arrival would still be due and forgets the place if not. With
            // a TriggerCount of 1 and a limit of 2, the first arrival tests 2 and keeps the place;
            // the second tests 3 and removes it.
            if (!CheckTriggerCount(++place->Count + 1, *place->MentionData)) _destinationInfos.erase(place);
            // Removing the place invalidates the iterator, so the loop must end here. Another
            // place entered by the same movement keeps its old flag and is handled by the next
            // one.
            return;
        }
    }

    MentionViewMediator& _view = Get<MentionViewMediator>();
    MentionInvokeMediator& _menus = Get<MentionInvokeMediator>();
    UIQueueingSequencer& _uiQueueingSequencer = Get<UIQueueingSequencer>();

    Ref<QuestInProgressNode> _quest;
    int32_t _masterQuestId = 0, _endedQuests = 0;
    // Keyed by the trigger, then by the target's id.
    std::map<Trigger, std::map<int32_t, int32_t>> _triggerTargetCounts;
    // By the creatures' master ids.
    std::map<int32_t, std::set<int64_t>> _creaturePopupUnitIds;
    std::vector<DestinationInfo> _destinationInfos;
    // The first flag is false from Failure or Result until End or a new start; the second is true
    // while a mention is on screen.
    bool _isShowableMentionView = true, _isShowingMentionView = false;
    bool _inTeleporting = false, _isQuestCleared = false;
};

ENGINE(MentionInvokeEngine);

}

}
