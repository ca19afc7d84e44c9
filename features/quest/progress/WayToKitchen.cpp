/*
 * Shows the player the way to the kitchen while the current quest still lacks a dish. The answer
 * is worked out anew at each update from the state of the quest, its goals in the master data and
 * the progress made, so the hands vanish by themselves once the goal is met.
 */
#include "data/masterdata/MasterDataTable.h"
#include "features/menus/contents/FieldView.h"
#include "features/menus/main/MenuList.h"
#include "features/quest/QuestUtility.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "world/mediators/quests/QuestBoardMediator.h"
#include "world/mediators/quests/QuestInprogressMediator.h"

namespace Tovanel::UI {

namespace {

// While a quest asks for a dish: a hand at the button of the main menu, and one at the kitchen's card there.
class WayToKitchen final : public UIBehaviour, public IUpdatableBehaviour {
  public:
    void OnEnd() override { Unregister(_board, _quest); }

    void OnUpdate() override {
        const bool isAsked = IsDishAsked();
        // The hand at the button also needs the field view to be the current one; the one on the
        // card follows the quest alone.
        _hand->SetActive(isAsked && GetCurrentNodeUIBehaviour<FieldView>());
        if (MenuItem* const kitchen = _menuList->CardOf(MenuType::Cook)) kitchen->ShowHand(isAsked);
    }

    FIELDS_AFTER(UIBehaviour, _hand, _menuList);

  private:
    bool IsDishAsked() {
        // Its world may have come after it.
        Register(_board, _quest);
        const auto quest = _board->RequestTryGetCurrentQuestState();
        if (!quest || quest->QuestState != Types::QuestState::Play) return false;
        const QuestRow& row = Data::Master().QuestTable->FindOrDefault(quest->AcceptedMasterQuestId);
        // One unfinished goal is enough. A goal of 2 dishes counts as open at progress 1 and as
        // met at 2; a goal without recorded progress counts as 0.
        return std::ranges::any_of(row.SuccessQuestEventIds, [this](int32_t id) {
            const auto* const goal = Data::Master().ExcelQuestEventTable->Find(id);
            return goal && goal->TriggerKind == Types::QuestEventTriggerKind::CreateFood &&
                   _quest->TryGetAcceptedQuestEventProgress(id).value_or(0) < goal->NecessaryProgress;
        });
    }

    Ref<SceneObject> _hand;
    Ref<MenuList> _menuList;
    World::Receiver<World::QuestBoardMediator> _board;
    World::Receiver<World::QuestInprogressMediator> _quest;
};
COMPONENT(WayToKitchen);

}

}
