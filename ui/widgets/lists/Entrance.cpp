/*
 * Fades cards in one after another through a component that is added to a card once and then used
 * again.
 */
#include "ui/widgets/lists/Entrance.h"

#include <algorithm>

#include "platform/scene/ComponentFields.h"
#include "platform/ui/CanvasAnimations.h"
#include "platform/ui/CanvasGroup.h"

namespace Tovanel::UI {

using namespace Platform;

namespace {

constexpr double FadeSeconds = 0.14, LongestTurn = 0.04, AllTurns = 0.25;

// A list uses its items again, so one that goes away must not stay half faded.
class CardEntrance final : public Component {
  public:
    void Begin(double delay) {
        // Has to come before the alpha is read, or a card still fading would take its half-faded
        // value as its full one.
        _fade.Complete();
        CanvasGroup* group = Object().Get<CanvasGroup>();
        if (!group) group = Object().Add<CanvasGroup>();
        const float whole = group->Alpha();
        group->SetAlpha(0);
        _fade = AnimateAlpha(*group, whole, FadeSeconds).Delay(delay).RealTime();
    }

    void OnDisabled() override { _fade.Complete(); }

  private:
    Animation _fade;
};

}

void ComeInTurn(const std::vector<SceneObject*>& cards) {
    // Three cards start 0.04 seconds apart, twenty only 0.0125. The floor of 1 avoids a division
    // by zero.
    const double turn = std::min(LongestTurn, AllTurns / double(std::max<size_t>(cards.size(), 1)));
    for (size_t i = 0; i < cards.size(); ++i) {
        CardEntrance* entrance = cards[i]->Get<CardEntrance>();
        if (!entrance) entrance = cards[i]->Add<CardEntrance>();
        entrance->Begin(turn * double(i));
    }
}

}
