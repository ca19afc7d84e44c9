/*
 * Reveals obtained rewards in a modal window that closes itself once the last effect is over. Two
 * transitions lead to the same view: each fetches its order through the order's interface and
 * hands it to the matching setter. Either setter fills _items, and that alone makes the view count
 * as initialized. When the opening transition ends, Reveal starts and reads the list.
 */
#include "features/rewards/UniversalRewardEffect.h"

#include "features/rewards/CoRewardEffect.h"
#include "platform/core/Waits.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"

namespace Tovanel::UI {

namespace {

// Either window: reveals what it is given and closes.
class UniversalRewardEffectsView final : public ModalWindowViewBase,
                                         public ICloseTriggerReceiver,
                                         public ITransitionEndToSubWindowNodeReceiver {
  public:
    void SetUniversalRewardEffectsOrder(const UniversalRewardEffectsOrder& order) {
        _items = RewardItemUtility::CreateRewardItems(order.ObtainedItemSet);
    }
    void SetUniversalRewardEffectOrder(const UniversalRewardEffectOrder& order) {
        // An empty list is not the same as no list: an order without weapons still makes
        // IsInitialized true, so the window is not left waiting.
        _items.emplace();
        if (!order.ObtainedWeapons.empty())
            _items->push_back({0, Types::ItemCategory::Weapon, order.ObtainedWeapons.front()});
    }

    bool IsInitialized() const override { return _items.has_value(); }
    void OnReceiveTransitionEndToSubWindowNode() override { Start(Reveal()); }
    // It closes by itself. Until then the back key does what a tap would.
    void OnCloseTriggered() override {
        // The effects are made below this node one at a time as the reveal goes on, so there may
        // be none at the moment of the key press.
        if (auto* const effect = _nodeRewardEffect->GetBelow<RewardEffect>()) effect->Hurry();
    }

    FIELDS_AFTER(ModalWindowViewBase, _templateRewardEffect, _nodeRewardEffect, _skipButton);

  private:
    Routine<> Reveal() {
        co_await NextFrame();
        // Needs one of the setters to have run, since _items is dereferenced unchecked. The lambda
        // also holds this across the suspensions, so the routine must not outlive the view.
        co_await RewardEffect::DoGetAll(*_items, _skipButton, [this](RewardItem item) {
            return CoRewardEffect::DoGet({_templateRewardEffect, _nodeRewardEffect, &_skipButton->OnClick},
                                         std::move(item));
        });
        CloseWindow();
    }

    Asset<RewardEffect> _templateRewardEffect;
    Ref<SceneObject> _nodeRewardEffect;
    Ref<UIButton> _skipButton;

    std::optional<std::vector<RewardItem>> _items;
};
COMPONENT(UniversalRewardEffectsView);

struct UniversalRewardEffectOrderTransition
    : OrderTransition<&IUniversalRewardEffectOrderGet::GetUniversalRewardEffectOrder,
                      &UniversalRewardEffectsView::SetUniversalRewardEffectOrder, HandOver::Last> {};
COMPONENT(UniversalRewardEffectOrderTransition);

struct UniversalRewardEffectsOrderTransition
    : OrderTransition<&IUniversalRewardEffectsOrderGet::GetUniversalRewardEffectsOrder,
                      &UniversalRewardEffectsView::SetUniversalRewardEffectsOrder, HandOver::Last> {};
COMPONENT(UniversalRewardEffectsOrderTransition);

}

}
