#include "data/masterdata/MasterDataTable.h"
#include "features/menus/contents/FieldView.h"
#include "features/menus/main/MenuList.h"
#include "features/quest/QuestUtility.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "world/mediators/quests/QuestInprogressMediator.h"

namespace Tovanel::UI {

namespace {

// While a quest asks for a dish: a hand at the button of the main menu, and one at the kitchen's card there.
class WayToKitchen final : public UIBehaviour, public IUpdatableBehaviour {
  public:
    void OnEnd() override { _quest.Unregister(); }

    void OnUpdate() override {
        const bool isAsked = IsDishAsked();
        _hand->SetActive(isAsked && GetCurrentNodeUIBehaviour<FieldView>());
        if (MenuItem* const kitchen = _menuList->CardOf(MenuType::Cook)) kitchen->ShowHand(isAsked);
    }

    FIELDS_AFTER(UIBehaviour, _hand, _menuList);

  private:
    bool IsDishAsked() {
        // Its world may have come after it.
        _quest.Register();
        const std::optional<int32_t> accepted = _quest->TryGetAcceptedQuestMasterId();
        if (!accepted) return false;
        return std::ranges::any_of(
            Data::Master().QuestTable->FindOrDefault(*accepted).SuccessQuestEventIds, [this](int32_t id) {
                const auto* const goal = Data::Master().ExcelQuestEventTable->Find(id);
                return goal && goal->TriggerKind == Types::QuestEventTriggerKind::CreateFood &&
                       _quest->TryGetAcceptedQuestEventProgress(id).value_or(0) < goal->NecessaryProgress;
            });
    }

    Ref<SceneObject> _hand;
    Ref<MenuList> _menuList;
    World::Receiver<World::QuestInprogressMediator> _quest;
};
COMPONENT(WayToKitchen);

}

}
