/*
 * Shows the success conditions of a quest on an animated banner, one page at a time. The notice of
 * a quest's start builds the target models and fills the first page while the banner is hidden;
 * the later request to show plays the pages and then reports the end to the mediator. Both work on
 * _modelList, and _preparedQuestId tells the second whether the first has already done its part.
 */
#include "features/quest/QuestUtility.h"
#include "features/quest/information/QuestTargetModel.h"
#include "platform/ui/Image.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/UITextReference.h"
#include "world/mediators/quests/QuestClearConditionViewMediator.h"

namespace Tovanel::UI {

namespace {

// One line of the banner.
class QuestClearConditionViewListItem final : public Component {
  public:
    void Setup(const QuestTargetModel& target) {
        _categoryLabel->SetSprite(target.CategoryLabelSprite);
        _targetText->SetText(target.GetTargetText());
        _counterText->SetText(target.GetCounterText());
        _counterText->Object().SetActive(target.IsDisplayCounterText());
        _targetIcon->Setup(std::string());
        target.LoadIcon(*_targetIcon);
    }

    FIELDS(_categoryLabel, _targetText, _counterText, _targetIcon);

  private:
    Ref<Image> _categoryLabel;
    Ref<UITextReference> _targetText, _counterText;
    Ref<AssetImage> _targetIcon;
};

// The banner that tells, as a quest begins, what it asks for: page after page where its lines don't suffice.
class QuestClearConditionView final : public UIBehaviour {
    using Self = QuestClearConditionView;

  public:
    void OnCreated() override { _banner->Object().SetActive(false); }
    void OnStart() override { _registration.Start(*this, Listen()); }
    void OnEnd() override {
        _registration.Stop();
        _engine.Unregister();
    }

    FIELDS_AFTER(UIBehaviour, _banner, AS(_questClearConditionItems, "items"));

  private:
    Routine<> Listen() {
        co_await _engine.Registered();
        using M = World::QuestClearConditionViewMediator;
        _engine.Hear(&M::NotifyQuestStart, Bind<&Self::OnReceiveQuestStartNotify>(this));
        _engine.Hear(&M::NotifyShowQuestClearConditionView, Bind<&Self::OnReceiverQuestClearCondition>(this));
    }

    // The first page is filled early, so that its pictures are there when it opens.
    void OnReceiveQuestStartNotify(int32_t masterQuestId) {
        // The running show reads _modelList as it turns pages, so it has to stop before the list
        // is cleared and refilled.
        _showing.Stop();
        _banner->Object().SetActive(false);
        _preparedQuestId = masterQuestId;
        _modelList.clear();
        // An unknown quest leaves the list empty, which hides each line of the page.
        if (const QuestRow* const quest = QuestUtility::FindQuest(masterQuestId)) {
            for (const int32_t id : quest->SuccessQuestEventIds)
                _modelList.push_back(Need(QuestTargetModelBuilder::Get(true)).GetQuestTargetModel(id));
        }
        SetViewData(0);
    }

    void OnReceiverQuestClearCondition(int32_t masterQuestId) {
        // A request without a matching start prepares the page itself.
        if (_preparedQuestId != masterQuestId) OnReceiveQuestStartNotify(masterQuestId);
        // Preparation counts for one show only. Asking again for the same quest prepares it anew,
        // which puts the first page back in place of the last one shown.
        _preparedQuestId = 0;
        _showing.Start(*this, DoQuestClearCondition());
    }

    void SetViewData(size_t first) {
        // With five models and three lines, a page starting at 3 fills two lines with models 3 and
        // 4 and hides the third. The index moves on only when a line is filled, so it stops at the
        // end of the list.
        for (size_t model = first; const auto& item : _questClearConditionItems) {
            item->Object().SetActive(model < _modelList.size());
            if (model < _modelList.size()) item->Setup(*_modelList[model++]);
        }
    }

    Routine<> DoQuestClearCondition() {
        for (size_t first = 0; first < _modelList.size(); first += _questClearConditionItems.size()) {
            // Page 0 was filled during preparation; filling it again would only load its icons a
            // second time.
            if (first > 0) SetViewData(first);
            _banner->Object().SetActive(true);
            for (const char* state : {"Start", "Idle", "Restart"}) {
                _banner->Play(state, PlayMode::Replay);
                // Each of the three animations is waited for, so the next page is not filled until
                // "Restart" has played out.
                co_await _banner->Played();
            }
        }
        _banner->Object().SetActive(false);
        // This is reached with an empty list too, so the engine gets its answer even when there
        // was no page to play.
        _engine->RequestEndQuestClearConditionAnimation();
    }

    Ref<UIAnimation> _banner;
    std::vector<Ref<QuestClearConditionViewListItem>> _questClearConditionItems;

    std::vector<std::shared_ptr<const QuestTargetModel>> _modelList;
    int32_t _preparedQuestId = 0;
    World::Receiver<World::QuestClearConditionViewMediator> _engine;
    RoutineSlot _registration, _showing;
};

COMPONENT(QuestClearConditionViewListItem);
COMPONENT(QuestClearConditionView);

}

}
