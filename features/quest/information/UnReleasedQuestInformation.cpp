/*
 * Describes a quest that isn't open to the player yet in a modal window. The transition hands the
 * lookup to the window as it starts, and the window has its detail view describe the quest, hide
 * the parts that don't apply and show the buttons. The window closes itself if there is nothing to
 * describe, or when the player jumps to a quest map.
 */
#include "features/quest/information/QuestInformationView.h"
#include "platform/scene/ComponentFields.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"

// The window about a quest that is still closed: what it will give, and the way to its conditions.
namespace Tovanel::UI {

namespace {

class UnReleasedQuestInformationDetailView final : public QuestDescriptionNode {
  public:
    // False where the quest has no row.
    bool DoSetup(const IQuestInformationLookup& lookup) {
        // Returns before a part is hidden or a button shown, as the window closes on false anyway.
        if (!Describe(lookup.MasterQuestId(), lookup.LottedQuestMasterId(), lookup.QuestMapJump()))
            return false;
        for (const Ref<SceneObject>& part : _unplayeableQuestInvisibleTransforms) part->SetActive(false);
        ShowButtons();
        return true;
    }

    FIELDS_AFTER(QuestDescriptionNode, AS(_unplayeableQuestInvisibleTransforms, "hiddenParts"));

  private:
    std::vector<Ref<SceneObject>> _unplayeableQuestInvisibleTransforms;
};

class UnReleasedQuestInformationStationary final : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    void Setup(const IQuestInformationLookup& lookup) {
        // The lookup may come without a map, and then there is no jump to listen for.
        if (const Ref<IQuestMapJump> map = lookup.QuestMapJump())
            map->NotifyJumpQuestMap += WhileAlive(*this, [this](int32_t) { CloseWindow(); });
        // IsInitialized reports this result, so it stays false for a window that closes for want
        // of a quest.
        _initialized = Need(FindUIBehaviour<UnReleasedQuestInformationDetailView>()).DoSetup(lookup);
        if (!_initialized) CloseWindow();
    }

    bool IsInitialized() const override { return _initialized; }
    void OnCloseTriggered() override { CloseWindow(); }

  private:
    bool _initialized = false;
};

class OpenUnReleasedQuestInformationTransitionBehaviour final : public ModalWindowWithArgTransition {
  public:
    void OnStart() override {
        ModalWindowTransition::OnStart();
        Need(ISet<UnReleasedQuestInformationStationary>()).Setup(Need(IGet<IQuestInformationLookup>()));
    }
};

COMPONENT(UnReleasedQuestInformationDetailView);
COMPONENT(UnReleasedQuestInformationStationary);
COMPONENT(OpenUnReleasedQuestInformationTransitionBehaviour);

}

}
