#include "features/quest/QuestUtility.h"
#include "features/quest/results/CountdownView.h"
#include "platform/core/Waits.h"
#include "platform/scene/Template.h"
#include "platform/ui/Rectangle.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/overlays/TouchBlock.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {
namespace {

// After a quest that was lost: the way back to town, taken by itself when the time has run out.
class QuestFailView final : public UIBehaviour {
  public:
    void OnCreated() override { Wire(_returnTownButton, Bind<&QuestFailView::OnClickReturnTown>(this)); }

    void OnStart() override {
        _window->Show();
        StartCountdown();
    }

    FIELDS_AFTER(UIBehaviour, _window, AS(_countdownView, "countdown"), _returnTownButton);

  private:
    void StartCountdown() { _countdownView->StartCoutDown(Bind<&QuestFailView::OnClickReturnTown>(this), 0); }

    void OnClickReturnTown() {
        if (!_returning.Running()) _returning.Start(*this, ReturnTown());
    }

    // It stays until the servers have agreed: nothing else leads out of the quest's area.
    Routine<> ReturnTown() {
        _countdownView->Finish();
        const TouchBlock block;
        if (co_await QuestUtility::AdvanceQuestState()) co_return CloseWindow();
        QuestUtility::NotifyLeavingFailed();
        StartCountdown();
    }

    Ref<UIAnimation> _window;
    Ref<CountdownView> _countdownView;
    Ref<UIButton> _returnTownButton;
    RoutineSlot _returning;
};

// Banners of what might help next time, for ten seconds. They lead nowhere.
class QuestFailRecommendView final : public UIBehaviour {
  public:
    void OnStart() override {
        _recommendQuestObject->SetActive(_isQuestRecommend);
        _recommendGachaObject->SetActive(_isGachaRecommend);
        _viewRect->SetHeight(_isQuestRecommend && _isGachaRecommend ? TwoBannarHeight : OneBannarHeight);
        for (int32_t i = 0; _isQuestRecommend && i < _recommendQuestCount; ++i)
            _banners.emplace_back(Instantiate(*_questRecommendTemplate, _recommendQuestObject.Get()));
        if (_isGachaRecommend)
            _banners.emplace_back(Instantiate(*_gachaRecommendTemplate, _recommendGachaObject.Get()));
        _count.Start(*this, Count());
    }

    void OnEnd() override {
        _count.Stop();
        for (const Ref<SceneObject>& banner : std::exchange(_banners, {})) {
            if (banner) Destroy(banner.Get());
        }
    }

    FIELDS_AFTER(UIBehaviour, AS(_viewRect, "view"), _countDownText, AS(_recommendQuestObject, "quests"),
                 AS(_recommendGachaObject, "gacha"), _isQuestRecommend, _isGachaRecommend,
                 _recommendQuestCount, _questRecommendTemplate, _gachaRecommendTemplate);

  private:
    static constexpr int32_t CountDownCounter = 10;
    static constexpr float TwoBannarHeight = 1120, OneBannarHeight = 750;

    Routine<> Count() {
        for (int32_t left = CountDownCounter; left >= 0; --left) {
            _countDownText->SetText(std::to_string(left));
            if (left > 0) co_await Seconds(1);
        }
        CloseWindow();
    }

    Ref<Rectangle> _viewRect;
    Ref<UITextReference> _countDownText;
    Ref<SceneObject> _recommendQuestObject, _recommendGachaObject;
    bool _isQuestRecommend = false, _isGachaRecommend = false;
    int32_t _recommendQuestCount = 0;
    Asset<SceneObject> _questRecommendTemplate, _gachaRecommendTemplate;

    std::vector<Ref<SceneObject>> _banners;
    RoutineSlot _count;
};

COMPONENT(QuestFailView);
COMPONENT(QuestFailRecommendView);

}
}
