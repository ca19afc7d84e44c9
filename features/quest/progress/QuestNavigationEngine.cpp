/*
 * Picks the first goal that has a place and is not reached yet, keeps the arrow's view supplied
 * with positions, and sends the player there on a tap. A quest step starts a routine that waits
 * for the player and the area, chooses the goal and shows the arrow. After that, movement and
 * teleports refresh the view, and progress moves on to the next goal. The end of navigation
 * cancels the routine and clears the goal, and without a goal the other methods do nothing.
 */
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/MasterIdUtility.h"
#include "platform/core/Waits.h"
#include "platform/navigation/NavigationSurface.h"
#include "platform/physics/Physics.h"
#include "platform/scene/Layers.h"
#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/QuestEntities.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/QuestProgressSequencer.h"
#include "world/mediators/quests/QuestNavigationMediator.h"
#include "world/player/PlayerQueries.h"

namespace World {

namespace {

using Data::MasterIdUtility::MasterIdToString;
using Stage = QuestProgressStep;

// The ground is looked for this far above and below the target, and walkable ground this far around it.
constexpr float RayHeight = 50, SampleRadius = 128;

// Tells the arrow where the first of a quest's goals lies that is not reached yet, and walks the player there
// when it is tapped.
class QuestNavigationEngine
    : public Engine,
      public Follows<MovableUnitNode, QuestInProgressNode>,
      public Steps<QuestProgressInfo, TeleportInformation, PlayerSelectTargetCommand> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _view.NotifyQuestNavigationButtonClicked = Bind<&QuestNavigationEngine::WalkToTarget>(this);
    }

    void AddNode(MovableUnitNode& node) override {
        if (node.ID != PlayerId()) return;
        _player = node;
        node.Keep(node.Transform->OnTransformChanged.Add([this] { OnTransformChanged(false); }));
    }
    void AddNode(QuestInProgressNode& node) override {
        _quest = node;
        node.Keep(
            node.AcceptedQuest->OnProgressChanged.Add(Bind<&QuestNavigationEngine::TurnToNextGoal>(this)));
    }
    void RemoveNode(QuestInProgressNode&) override {
        // Hides the arrow as well, in case the quest goes away without a step that would have
        // ended the navigation.
        OnEndNavigationTarget();
        _quest = nullptr;
    }

    void Step(QuestProgressInfo& info, int condition) override {
        const auto* const quest = Data::Master().QuestTable->Find(info.GetMasterQuestId());
        if (!quest) {
            return Log::Error(Format("クエストデータ<{0}>が見つかりません。Quest.xlsxを確認してください。",
                                     MasterIdToString(info.GetMasterQuestId())));
        }
        if (quest->QuestKind != Types::QuestKind::Quest) return;
        if (condition == Stage::Accepting || condition == Stage::Play) {
            // An earlier start may still be waiting for the player or the area; it is cancelled so
            // that two do not go on together.
            if (_starting) _starting.Cancel();
            _starting = StartTask(OnStartNavigationTarget(quest));
        } else {
            OnEndNavigationTarget();
        }
    }

    void Step(TeleportInformation& info, int) override {
        // Besides deciding whether the arrow shows, a first value here lets a waiting start go on.
        _currentAreaId = info.NextMasterAreaId;
        OnTransformChanged(true);
    }

    // The player has chosen another target, so the arrow must no longer count the movement as its
    // own.
    void Step(PlayerSelectTargetCommand&, int) override { _destination.reset(); }

  private:
    Routine<> OnStartNavigationTarget(const Data::QuestTable::Quest* quest) {
        if (_currentQuestEvent) {
            co_return Log::Error(
                "プログラムエラー　クエストナビの呼び出しが2回行われています"
                "クエスト班プログラマに連絡をお願いします");
        }
        // Neither is certain to be known when the quest starts, and both are needed to fill the
        // view.
        co_await Until([this] { return _player && _currentAreaId; });
        const std::vector<int32_t>& goals = quest->SuccessQuestEventIds;
        // The first goal is taken even if it has no place, because TurnToNextGoal does nothing
        // without a current one.
        _currentQuestEvent =
            goals.empty() ? nullptr : Data::Master().ExcelQuestEventTable->Find(goals.front());
        if (!_currentQuestEvent) {
            co_return Log::Error(
                Format("受託したクエストID（{0}）が対応しているイベントIDが見つかりません"
                       "Quest.xlsxの{0}の達成条件カラム（SUCCESS_QUEST_EVENT_IDSと"
                       "紐づいたイベントデータをQuestEvent.xlsxで確認してください",
                       MasterIdToString(quest->ID)));
        }
        TurnToNextGoal();
        // An area of 0 means that the goal has no place. The view is then told that it cannot
        // navigate, or is not shown at all for a dish.
        const bool canNavigate = _currentQuestEvent->DestinationArea != 0;
        // A hand leads to the kitchen, through the menu.
        if (canNavigate || _currentQuestEvent->TriggerKind != Types::QuestEventTriggerKind::CreateFood)
            _view.NotifyShowQuestNavigation.Raise(canNavigate);
        OnTransformChanged(true);
    }

    // Those without a place of their own are found where the last one was.
    void TurnToNextGoal() {
        if (!_currentQuestEvent || !_quest) return;
        for (const QuestEventData& goal : _quest->AcceptedQuest->GetQuestEvents()) {
            const auto* const row = Data::Master().ExcelQuestEventTable->Find(goal.MasterQuestEventId);
            // Unknown goals, those without a place and those already reached are passed over. With
            // a NecessaryProgress of 3, a count of 3 is skipped and a count of 2 is chosen. If
            // none is left, the current goal stays.
            if (!row || row->DestinationArea == 0 || goal.ProgressCount >= row->NecessaryProgress) continue;
            // Progress within the same goal must not reset the destination, or the view would stop
            // showing a walk that is still under way.
            if (row == _currentQuestEvent) return;
            _currentQuestEvent = row;
            _destination.reset();
            return OnTransformChanged(true);
        }
    }

    void OnEndNavigationTarget() {
        if (_starting) std::exchange(_starting, {}).Cancel();
        _destination.reset();
        // Raised only if there was a goal, so ending twice hides the arrow once.
        if (std::exchange(_currentQuestEvent, nullptr)) _view.NotifyHideQuestNavigation.Raise();
    }

    // The master data gives only x and z. The height stays 0 here, and WalkToTarget finds the real
    // ground with a ray.
    glm::vec3 Target() const {
        return {_currentQuestEvent->DestinationPointX, 0, _currentQuestEvent->DestinationPointZ};
    }

    void OnTransformChanged(bool initialize) {
        if (!_currentQuestEvent || !_player) return;
        // The walk counts as automatic while the player's heading still matches the point last
        // sent, in x and z only. A fresh goal or a teleport reports it as false.
        const glm::vec3& heading = _player->Movable->Destination;
        _view.NotifyUpdateViewQuestNavigation.Raise({
            .AutoMoving =
                !initialize && _destination && heading.x == _destination->x && heading.z == _destination->z,
            .PlayerPosition = _player->Transform->Position(),
            .TargetPosition = Target(),
            .IsDisplay = _currentAreaId == _currentQuestEvent->DestinationArea,
        });
    }

    void WalkToTarget() {
        if (!_currentQuestEvent) return;
        // The ray starts at a height of 50 and runs 100 down, so ground between 50 and -50 is
        // found.
        const auto ground = Physics::Ray({Target() + glm::vec3(0, RayHeight, 0), {0, -1, 0}}, 2 * RayHeight,
                                         Layers::Mask(Layers::TerrainCollision));
        if (!ground) {
            return Log::Error(
                Format("不正な達成地点が設定されているため地面との当たりが取れずナビが開始できませんでした"
                       " QuestEvnet.xlsxの{0}の x,zの設定値を見直してください",
                       MasterIdToString(_currentQuestEvent->ID)));
        }
        const std::optional<glm::vec3> walkable = Navigation::Sample(ground->Point, SampleRadius);
        // Without walkable ground nearby, the point on the terrain is remembered but no command to
        // move is sent.
        _destination = walkable.value_or(ground->Point);
        if (walkable)
            ReserveCommand(nodesDB, std::make_shared<PlayerMoveToDestinationCommand>(*walkable, true));
    }

    QuestNavigationMediator& _view = Get<QuestNavigationMediator>();
    Ref<MovableUnitNode> _player;
    Ref<QuestInProgressNode> _quest;
    Task _starting;
    // Null while there is nowhere to lead.
    const Data::ExcelQuestEventTable::QuestEvent* _currentQuestEvent = nullptr;
    // Where the player was last sent.
    std::optional<glm::vec3> _destination;
    // Empty until the first teleport step, which keeps a starting navigation waiting.
    std::optional<int32_t> _currentAreaId;
};

ENGINE(QuestNavigationEngine);

}

}
