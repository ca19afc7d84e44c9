/*
 * Keeps a row of icons in step with the enchantments on the player. The panel registers with its
 * mediator and then hears two kinds of update: one for enchantments grouped by icon, one for area
 * passives, which share a single fixed icon. Both also feed the information window, so that
 * holding an icon merely has to choose which of the two lists is shown.
 */
#include "data/masterdata/Icons.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/scene/Template.h"
#include "world/hud/panel/ActiveDeckPanelController.h"
#include "world/hud/panel/EnchantInformationView.h"
#include "world/hud/panel/PressSession.h"

namespace World {

namespace {

// Stands for all enchantments that have one icon.
class ActiveEnchantView final : public Component {
  public:
    void Setup(int32_t enchantIconId) {
        _enchantIconId = enchantIconId;
        const auto* const icon = Data::Master().EnchantIconTable->Find(enchantIconId);
        // An unknown id gives an empty path. The id is kept all the same, so later updates still
        // match this view and do not add a second one.
        _iconImage->Setup(icon ? icon->IconPath : std::string());
    }
    int32_t EnchantIconId() const { return _enchantIconId; }

    FIELDS(_iconImage);

  private:
    Ref<Tovanel::UI::AssetImage> _iconImage;
    int32_t _enchantIconId = 0;
};
COMPONENT(ActiveEnchantView);

// The icons of what acts on the player. Each keeps its place as long as it lasts; holding one explains them.
class ActiveEnchantPanelView final : public Tovanel::UI::UIBehaviour {
    using Self = ActiveEnchantPanelView;

  public:
    void OnCreated() override {
        // There is no Select here, as the icons can be explained but not chosen. While a deck is
        // busy, explaining is held back.
        _press->Follow({.Explain = Bind<&Self::Explain>(this), .IsHeldBack = Bind<&Self::IsDeckBusy>(this)});
    }
    void OnStart() override { _joining.Start(*this, Join()); }
    void OnEnd() override {
        // Stopped first, so that a Join still waiting cannot add its handlers after the panel has
        // unregistered.
        _joining.Stop();
        Unregister(_panel);
    }

    FIELDS_AFTER(UIBehaviour, _activeEnchantViewPrefab, _activeAreaEnchantView, _press,
                 _enchantInformationView);

  private:
    Routine<> Join() {
        using M = ActiveEnchantPanelMediator;
        // The handlers are added once the mediator is there to be heard.
        co_await _panel.Registered();
        _panel.Hear(&M::NotifyActiveEnchantUpdate, Bind<&Self::OnReceiveActiveEnchantUpdateNotify>(this));
        _panel.Hear(&M::NotifyActiveAreaEnchantUpdate,
                    Bind<&Self::OnReceiveActiveAreaEnchantUpdateNotify>(this));
    }

    void OnReceiveActiveEnchantUpdateNotify(const EnchantsByIcon& activeEnchants) {
        for (const Ref<ActiveEnchantView>& view : _activeEnchantViews)
            if (!activeEnchants.Contains(view->EnchantIconId())) Destroy(&view->Object());
        // Destroyed views test as null and must go before the search below, which reads the icon
        // id of each one left.
        std::erase_if(_activeEnchantViews, [](const Ref<ActiveEnchantView>& view) { return !view; });

        for (const auto& [iconId, enchants] : activeEnchants) {
            const auto shows = [&](const Ref<ActiveEnchantView>& view) {
                return view->EnchantIconId() == iconId;
            };
            // Views that remain are not touched, and new ones are added at the end. With icons 3
            // and 5 showing, an update with 5 and 9 removes 3, keeps 5 and appends 9.
            if (std::ranges::none_of(_activeEnchantViews, shows))
                _activeEnchantViews.emplace_back(Instantiate(_activeEnchantViewPrefab, &Object()))
                    ->Setup(iconId);
        }

        // With nothing left to explain the press is ended, and the window is not given the empty
        // list.
        if (activeEnchants.empty()) return _press->End();
        _enchantInformationView->SetActiveEnchants(activeEnchants);
    }

    void OnReceiveActiveAreaEnchantUpdateNotify(const AreaPassives& activeAreaPassives) {
        _enchantInformationView->SetActiveAreaPassives(activeAreaPassives);
        _activeAreaEnchantView->SetActive(!activeAreaPassives.empty());
    }

    void Explain(SceneObject& icon) {
        // Any object other than the area icon counts as an enchantment icon, and the window is not
        // told which one was held.
        if (_activeAreaEnchantView == &icon) {
            _enchantInformationView->ShowAreaActiveEnchants();
        } else {
            _enchantInformationView->ShowActiveEnchants();
        }
    }

    bool IsDeckBusy() { return Need(FindUIBehaviour<ActiveDeckPanelController>()).IsDeckPanelBusy(); }

    Asset<ActiveEnchantView> _activeEnchantViewPrefab;
    Ref<SceneObject> _activeAreaEnchantView;
    Ref<PressSession> _press;
    Ref<EnchantInformationView> _enchantInformationView;

    Receiver<ActiveEnchantPanelMediator> _panel;
    RoutineSlot _joining;
    std::vector<Ref<ActiveEnchantView>> _activeEnchantViews;
};
COMPONENT(ActiveEnchantPanelView);

}

}
