#include "app/session/AccountAgent.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "features/profile/panel/GeneralInformationAdjuster.h"
#include "features/profile/panel/GeneralInformationView.h"
#include "features/quest/QuestUtility.h"
#include "features/quest/progress/QuestPresenter.h"
#include "features/story/MentionView.h"
#include "foundation/EventBus.h"
#include "network/SystemEvents.h"
#include "platform/frame/Clock.h"
#include "platform/scene/Search.h"
#include "platform/ui/CanvasGroup.h"

// How the information panel shares the screen with the field and with what hangs below it.
namespace Tovanel::UI {

namespace {

using App::AccountAgent;

// Fights need the room, and so do a quest's goals: the panel is collapsed when the player leaves the town and
// when a quest begins, and comes back in town.
class PanelAwayFromTown final : public UIBehaviour {
  public:
    void OnStart() override {
        _teleport = App::SystemEvents::Get().OnBeginTeleport.Add(Bind<&PanelAwayFromTown::OnTeleport>(this));
        Foundation::EventBus::Subscribe<Events::QuestStartEvent>(Bind<&PanelAwayFromTown::OnQuest>(this));
    }
    void OnEnd() override {
        _teleport.End();
        Foundation::EventBus::Unsubscribe<Events::QuestStartEvent>(Bind<&PanelAwayFromTown::OnQuest>(this));
    }

  private:
    // One that is over at the board leaves the field as it was.
    bool OnQuest(Events::QuestStartEvent& start) {
        const QuestRow* const quest = QuestUtility::FindQuest(start.MasterQuestId);
        if (quest && World::AbleToCompleteInQuestBoard(quest->QuestKind)) return true;
        Need(GeneralInformationAdjuster::Get(false)).PutAway();
        _isAway = true;
        return true;
    }

    void OnTeleport() {
        if (!AccountAgent::Get().IsTutorialCompleted()) return;
        const auto& parameters = *Data::Master().CommonParametersTable;
        const bool isInTown = parameters.IsTownAreaId(AccountAgent::CurrentMasterAreaId());
        if (std::exchange(_isAway, !isInTown) == !isInTown) return;
        auto& adjuster = Need(GeneralInformationAdjuster::Get(false));
        if (isInTown) {
            adjuster.BringBack();
        } else {
            adjuster.PutAway();
        }
    }

    Subscription _teleport;
    bool _isAway = false;
};
COMPONENT(PanelAwayFromTown);

// Keeps its object below the panel: level with a quest's goals, or below these too.
class BelowInformationPanel final : public Component {
  public:
    bool belowGoals = false;
    FIELDS(belowGoals);

    void OnLateUpdate() override {
        const auto* const panel = GeneralInformationView::Find();
        if (!panel) return;
        const Rectangle& anchor =
            belowGoals ? panel->BelowProgressQuestAnchor() : panel->InprogressQuestAnchor();
        TakeHeightOf(Object(), anchor.Object());
    }
};
COMPONENT(BelowInformationPanel);

constexpr double FadeSeconds = 0.15;

void FadeInOrOut(CanvasGroup& group, bool isSeen) {
    const float step = float(Clock::UnscaledDelta() / FadeSeconds);
    group.SetAlpha(std::clamp(group.Alpha() + (isSeen ? step : -step), 0.0f, 1.0f));
    group.SetTakesHits(isSeen);
}

// The panel is out of sight while the guide speaks in its place: his balloon would cut what is open there.
// What the player has drawn out to read is left to him, and stands below the balloon.
class YieldsToGuide final : public Component {
  public:
    void OnLateUpdate() override {
        const bool isRead = Need(GeneralInformationAdjuster::Get(false)).IsDrawnOut();
        const MentionView* const guide = Find<MentionView>();
        const bool isSpeaking = guide && guide->IsSeen();
        FadeInOrOut(Need(Object().Get<CanvasGroup>()), isRead || !isSpeaking);

        const float room = isRead && isSpeaking ? Need(guide->Object().Get<Rectangle>()).Height() : 0;
        if (room > 0) _way = room;
        Rectangle& panel = Need(Object().Get<Rectangle>());
        const float step = _way * float(Clock::UnscaledDelta() / FadeSeconds),
                    y = -panel.AnchoredPosition().y;
        if (y != room) panel.SetAnchoredPosition({0, -std::clamp(room, y - step, y + step)});
    }

  private:
    float _way = 0;
};
COMPONENT(YieldsToGuide);

// For what the panel would push over the player or the cards. Its object fills the screen, and fades while
// the panel's edge is less than so far above the middle.
class YieldsToInformationPanel final : public Component {
  public:
    float room = 0;
    Ref<CanvasGroup> group;
    FIELDS(room, group);

    void OnLateUpdate() override {
        auto* const panel = GeneralInformationView::Find();
        const bool fits =
            !panel || Object().ToLocal(panel->AdjusterAnchor().Object().WorldPosition()).y >= room;
        FadeInOrOut(*group, fits);
    }
};
COMPONENT(YieldsToInformationPanel);

}

}
