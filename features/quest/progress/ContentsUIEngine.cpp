/*
 * Raises the notices that block and unblock the main menu and the dialog for quitting, driven by
 * combat, player state, AI type, quest state and teleports. One cause is enough to ask for a
 * block, while an unblock first looks at the nodes held here again, so changes may arrive in
 * either order. The engine also answers requests for the quest board or map. When a menu covers or
 * leaves the screen, it switches the cameras and the frame rate. What is showing is shared through
 * the status node, which is built in OnFrameworkInitialized.
 */
#include "app/session/AccountAgent.h"
#include "app/session/FrameRateController.h"
#include "app/session/Town.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "data/savedata/OptionSaveData.h"
#include "data/savedata/SaveDataManager.h"
#include "ui/framework/UIManager.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldObjects.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/PlayerControl.h"
#include "world/ecs/entities/QuestEntities.h"
#include "world/ecs/sequencers/QuestBoardSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/mediators/menus/ContentsUIMediator.h"

namespace World {

namespace {

using Types::QuestKind, Types::QuestState;

const Data::CommonParametersTable& Parameters() { return *Data::Master().CommonParametersTable; }

// Serves both the state notice and the check in UnblockMainMenuAccess, so the two cannot disagree
// on which states leave the menu free.
bool IsAtEase(PlayerState state) {
    return state == PlayerState::Idle || state == PlayerState::Emoting || state == PlayerState::Harvesting;
}

int32_t FieldFrameRate() {
    auto& saves = Data::SaveDataManager::Get();
    // Loaded first so that the lookup below can find the options; where there are none, level 0
    // picks the frame rate.
    saves.Load<Data::OptionSaveData>();
    const auto* const options = saves.TryGet<Data::OptionSaveData>();
    return Parameters().GetFpsLevel(options ? options->FpsLevel() : 0);
}

// Decides when the main menu and the dialog for quitting may open, and lets the field rest behind a menu.
class ContentsUIEngine
    : public Engine,
      public Follows<BattleStatusCombatNode, PlayerStateNode, QuestInProgressNode, PlayerAINode>,
      public Steps<QuestBoardOpenInfo, TeleportInformation> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _menus.NotifyContentsUIShowingState =
            Bind<&ContentsUIEngine::OnReceiveContentsUIShowingStateNotify>(this);
        _menus.NotifyContentsUIOpenMenuState = [this](MenuType type) {
            // The status is null until the framework is ready, and a notice that comes before is
            // dropped.
            if (_status) _status->Status->CurrentMenuType = type;
        };
    }

    void OnFrameworkInitialized() override { _status = _factory.Build(); }

    void AddNode(BattleStatusCombatNode& node) override {
        // Fights of other units must not shut the player's menu.
        if (node.ID != PlayerId()) return;
        _combat = node;
        node.Keep(node.Combat->OnCombatStatusChanged.Add([this](bool isInCombat) { Gate(!isInCombat); }));
    }
    void AddNode(PlayerStateNode& node) override {
        _player = node;
        node.Keep(node.State->OnPlayerStateChanged.Add([this](PlayerState state) { Gate(IsAtEase(state)); }));
    }
    void AddNode(PlayerAINode& node) override {
        _ai = node;
        node.Keep(node.AI->OnPlayerAITypeChanged.Add(
            [this](PlayerAIType type) { Gate(type == PlayerAIType::Manual); }));
    }
    void AddNode(QuestInProgressNode& node) override {
        _quest = node;
        node.Keep(node.QuestState->OnStateChanged.Add(Bind<&ContentsUIEngine::OnQuestStateUpdated>(this)));
    }
    // What would have opened the menu may have come while the quest still held it shut.
    void RemoveNode(QuestInProgressNode& node) override {
        // A newer quest may have taken the place of this one, and its reference must survive the
        // removal of the old.
        if (_quest.Get() != &node) return;
        // Cleared before the unblock, which refuses as long as a held quest is not in Play.
        _quest = nullptr;
        if (App::IsInTown()) UnblockMainMenuAccess();
    }

    void Step(QuestBoardOpenInfo& info, int) override {
        // It only opens from the field, and the asker may have darkened the screen for it.
        if (_status && _status->Status->IsShowingMenu) return info.FailedResponse(-1);
        if (info.OpenQuestMap) {
            _menus.NotifyOpenQuestMap.Raise(info.MasterQuestId);
        } else {
            _menus.NotifyOpenQuestBoard.Raise();
        }
        // Success means that the notice went out; it does not wait for the board to appear.
        info.SuccessResponse();
    }

    void Step(TeleportInformation& info, int condition) override {
        if (condition == TeleportStep::PrepareForTeleport) {
            BlockMainMenuAccess();
            _menus.NotifyBlockAppQuitDialogAccess.Raise();
        } else if (Parameters().IsTownAreaId(info.NextMasterAreaId)) {
            UnblockMainMenuAccess();
            _menus.NotifyUnblockAppQuitDialogAccess.Raise();
        }
    }

  private:
    // False blocks at once as far as the quest's kind allows; true is only a wish that
    // UnblockMainMenuAccess may turn down.
    void Gate(bool mayOpen) {
        if (mayOpen) {
            UnblockMainMenuAccess();
        } else {
            BlockMainMenuAccess();
        }
    }

    void BlockMainMenuAccess() {
        // Having no quest is treated like an ordinary one, so the block still goes out. Kinds
        // other than Quest and Search keep the menu as it is.
        const QuestKind kind = _quest ? _quest->AcceptedQuest->GetQuestKind() : QuestKind::Quest;
        if (kind == QuestKind::Quest || kind == QuestKind::Search) _menus.NotifyBlockMainMenuAccess.Raise();
    }

    // The menu opens only when no held node objects, and a node that is missing does not object.
    // If the player turns Idle during a fight, the combat check stops the notice; the end of the
    // fight then asks again and gets through.
    void UnblockMainMenuAccess() {
        if (!App::AccountAgent::Get().IsTutorialCompleted()) return;
        if (_quest && _quest->QuestState->CurrentState != QuestState::Play) return;
        if (_player && !IsAtEase(_player->State->CurrentState)) return;
        if (_combat && _combat->Combat->IsInCombat) return;
        if (_ai && _ai->AI->AIType != PlayerAIType::Manual) return;
        _menus.NotifyUnblockMainMenuAccess.Raise();
    }

    void OnQuestStateUpdated(QuestState state) {
        // The test relies on the numeric order of the states, with Startup and End both included.
        // Anything outside is logged and leaves the menu alone.
        if (state < QuestState::Startup || state > QuestState::End)
            return Log::Error(Format("this questState {0} is not implement yet.", int32_t(state)));
        // A dish is cooked in a menu, which would hold the clear back.
        const IAcceptedQuestComponent& quest = *_quest->AcceptedQuest;
        if ((state == QuestState::SuccessSkit || state == QuestState::Success) &&
            quest.GetQuestKind() == QuestKind::Quest && quest.IsCreateFoodQuest())
            _menus.NotifyCloseMenuWindow.Raise();
        // Each state but Play blocks. The unblock reads CurrentState again, so it works only if
        // the component already holds Play when it sends this notice.
        Gate(state == QuestState::Play);
    }

    void OnReceiveContentsUIShowingStateNotify(bool isShowingMenu) {
        if (_status) {
            _status->Status->SetShowingMenu(isShowingMenu);
            // The type is reset on closing, or readers would still see the menu that was open
            // last.
            if (!isShowingMenu) _status->Status->CurrentMenuType = MenuType::None;
        }
        if (auto* camera = nodesDB.TryGetSingletonNode<CameraNode>())
            camera->ThirdPersonCamera->SetEnabled(!isShowingMenu);
        if (auto* screens = Tovanel::UI::UIManager::Get()) {
            if (isShowingMenu) {
                screens->SwitchToFullScreenCamera();
            } else {
                screens->SwitchToFieldCamera();
            }
        }
        // The rate for the field is read from the options at each closing, so a level saved inside
        // a menu applies once that menu is gone.
        if (auto* pace = App::FrameRateController::Get())
            pace->FPS = float(isShowingMenu ? Parameters().FpsInFullScreenGUI() : FieldFrameRate());
    }

    ContentsUIMediator& _menus = Get<ContentsUIMediator>();
    ContentsUIStatusFactory& _factory = Get<ContentsUIStatusFactory>();
    Ref<ContentsUIStatusNode> _status;
    Ref<BattleStatusCombatNode> _combat;
    Ref<PlayerStateNode> _player;
    Ref<PlayerAINode> _ai;
    Ref<QuestInProgressNode> _quest;
};

ENGINE(ContentsUIEngine);

}

}
