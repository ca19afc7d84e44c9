/*
 * Shows the player's guild coins in a window, with two pages that explain them. The window starts
 * the setup of its main state and counts as initialized once that is over. The setup listens to
 * the bag, shows placeholders and asks for the first amounts; later changes arrive through the
 * listener and take the same way into the texts.
 */
#include "features/menus/currency/CurrencyHeader.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/UITextReference.h"
#include "world/mediators/Asking.h"

namespace Tovanel::UI {

namespace {

using Types::ItemCategory;

// How many guild coins the player has and how many expire next, with the ways to two explanations.
class GuildCoinStatusMainState final : public UIBehaviour {
  public:
    void OnCreated() override {
        Wire(_obtainButton, WhileAlive(*this, [this] { Transition(_toObtain); }));
        Wire(_useButton, WhileAlive(*this, [this] { Transition(_toUse); }));
    }

    Routine<> SetupRoutine() {
        _bag.Register();
        // Listening starts before the question is asked, so a change during the wait is not
        // missed.
        _bag.Hear(&World::PlayerCurrencyBagMediator::NotifyCurrencyItemHandler,
                  [this](ItemCategory category, int32_t, int64_t num, int64_t nextRevokingNum, int64_t) {
                      if (category == ItemCategory::GuildCoin) ApplyGuidCoinNum(num, nextRevokingNum);
                  });
        // Both texts show an unknown amount until the answer comes, and keep it if none does.
        _textHave->SetText(AmountText({}));
        _textNextRevoke->SetText(AmountText({}));
        auto held = co_await Ask(_bag->RequestPlayerCurrencyItem, ItemCategory::GuildCoin,
                                 CurrencyHeader::NoMasterId);
        // The first value is the number held, the second the number that expires next.
        if (held) ApplyGuidCoinNum(held.Value<0>(), held.Value<1>());
    }

    FIELDS_AFTER(UIBehaviour, _toObtain, _toUse, _textHave, _textNextRevoke, _obtainButton, _useButton);

  private:
    // With 500 and 120 both numbers are shown. With 500 and 0, or a negative number, the second
    // text is set to 0 and its parent is hidden.
    void ApplyGuidCoinNum(int64_t num, int64_t revoke) const {
        _textHave->SetText(AmountText(num));
        _textNextRevoke->SetText(AmountText(std::max<int64_t>(revoke, 0)));
        // Coins that never expire need no word about it.
        _textNextRevoke->Object().Parent()->SetActive(revoke > 0);
    }

    UITransitionDestination _toObtain, _toUse;
    Ref<UITextReference> _textHave, _textNextRevoke;
    Ref<UIButton> _obtainButton, _useButton;

    World::Receiver<World::PlayerCurrencyBagMediator> _bag;
};

// That window, which opens with its first answer, or without it.
class GuildCoinStatusStationaryState final : public ModalWindowViewBaseWithEvent,
                                             public ICloseTriggerReceiver {
  public:
    // True again as soon as the setup has ended, whether or not it brought an answer, so a failed
    // request can't keep the window waiting.
    bool IsInitialized() const override { return !_setup.Running(); }

    void OnStart() override {
        // The base class has its own start, which this override would otherwise replace.
        ModalWindowViewBaseWithEvent::OnStart();
        _setup.Start(*this, World::InTime(Start(_stateMain->SetupRoutine())));
    }
    void OnCloseTriggered() override { CloseWindow(); }

    FIELDS_AFTER(ModalWindowViewBaseWithEvent, _stateMain);

  private:
    Ref<GuildCoinStatusMainState> _stateMain;

    RoutineSlot _setup;
};

// A page that only explains.
class GuildCoinHowToStationaryState final : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    // There is nothing to load, so the page need not be waited for.
    bool IsInitialized() const override { return true; }
    void OnCloseTriggered() override { CloseWindow(); }
};

COMPONENT(GuildCoinStatusMainState);
COMPONENT(GuildCoinStatusStationaryState);
COMPONENT(GuildCoinHowToStationaryState);

}

}
