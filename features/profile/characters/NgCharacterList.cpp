/*
 * Lists the blocked characters with a switch each, and collects those switched off instead of
 * unblocking them at once. Load first fills the models with bare ids and then puts the profiles in
 * their places; BuildRow draws a row from the models and from the collected ids. Closing runs
 * Save, which sends the collected ids in one request, and then closes the window. Save is also
 * handed to SaveBeforeQuitting, for as long as the window lives.
 */
#include <ranges>

#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "features/social/characters/CharacterBarView.h"
#include "platform/core/Log.h"
#include "platform/ui/controls/Toggle.h"
#include "platform/ui/controls/VirtualList.h"
#include "ui/cards/OwnedAmount.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/framework/windows/SaveBeforeQuitting.h"
#include "ui/widgets/UITextReference.h"
#include "world/mediators/Asking.h"
#include "world/mediators/social/CharacterProfileCacheMediator.h"
#include "world/mediators/social/NgCharacterMediator.h"

namespace Tovanel::UI {

namespace {

using Types::SimpleProfile;

// A blocked character with its switch.
class NgCharacterListItemView final : public Component {
  public:
    Ref<CharacterBarView> view;
    Ref<Toggle> buttonNg;
    FIELDS(view, buttonNg);
};
COMPONENT(NgCharacterListItemView);

// Whom the player has blocked, the latest first. Those that are switched off are let go when it closes.
class NgCharacterListStationaryState final : public ModalWindowViewBase, public ICloseTriggerReceiver {
    using Self = NgCharacterListStationaryState;

  public:
    void OnStart() override {
        World::Register(_blocked, _profiles);
        _quitting = SaveBeforeQuitting(*this, Bind<&Self::Save>(this));
        Start(Open());
    }
    void OnEnd() override {
        // Save asks through _blocked, so this ends before the receivers are unregistered.
        _quitting.End();
        World::Unregister(_blocked, _profiles);
    }
    bool IsInitialized() const override { return _listView->IsInitialized(); }

    void OnCloseTriggered() override {
        // A second trigger while the first is still saving is ignored, so the ids are not sent
        // twice by it.
        if (!_closing.Running()) _closing.Start(*this, Close());
    }

    FIELDS_AFTER(ModalWindowViewBase, _listView, _countText, _empty);

  private:
    Routine<> Open() {
        const Busy busy;
        co_await World::InTime(Start(Load()));
        // A list that could not be read also leaves the models empty, so emptiness is shown only
        // when the ids did arrive.
        _empty->SetActive(_isLoaded && _models.empty());
        _listView->Init(int(_models.size()), Bind<&Self::BuildRow>(this));
        UpdateCount();
    }

    Routine<> Load() {
        const auto blocked = co_await Ask(_blocked->RequestNgCharacterList);
        if (!blocked) co_return Events::NotifyNotLoaded();
        // One without a profile can still be let go.
        for (const int64_t id : *blocked | std::views::reverse)
            _models.push_back({.CharacterId = id, .CharacterName = std::to_string(id)});
        // Set before the profiles are asked for, since the count and the switches need no more
        // than the ids.
        _isLoaded = true;
        const auto profiles = co_await Ask(_profiles->RequestSimpleProfile, *blocked);
        if (!profiles) co_return Events::NotifyNotLoaded();
        // Profiles are matched by id and not by position, so the order of the rows stays as it is.
        // A character without one keeps its number.
        for (const SimpleProfile& profile : *profiles)
            if (auto* const known = FirstWith(_models, &SimpleProfile::CharacterId, profile.CharacterId))
                *known = profile;
        // The rows may have been built with bare ids by now; before Init there is nothing to
        // refresh.
        if (_listView->IsInitialized()) _listView->RefreshAll();
    }

    VirtualRow* BuildRow(VirtualList& list, int index) {
        VirtualRow* const row = list.NewRow(0);
        const auto& item = Need(row->Object().Get<NgCharacterListItemView>());
        const SimpleProfile& profile = _models.at(size_t(index));
        item.view->Setup({profile});
        // The state comes from _unblocked and not from the row, which may have shown another
        // character before.
        item.buttonNg->SetSilently(!std::ranges::count(_unblocked, profile.CharacterId));
        // A row that is used again already has its handler, and a second one would handle each
        // click twice. The handler reads the id from the view at the time of the click, as the row
        // may by then show someone else.
        if (!std::exchange(row->IsSetUp, true)) {
            item.buttonNg->Changed += WhileAlive(*this, [this, view = item.view](bool isNg) {
                OnClickSwitchNG(view->Model().Simple.CharacterId, isNg);
            });
        }
        return row;
    }

    void OnClickSwitchNG(int64_t characterId, bool isNg) {
        // Erasing first keeps each id in the collection at most once; switching on again needs
        // nothing more.
        std::erase(_unblocked, characterId);
        if (!isNg) _unblocked.push_back(characterId);
        UpdateCount();
    }

    void UpdateCount() {
        // Those switched off are no longer counted, though they are still blocked until the save:
        // 12 rows with 2 off show 10.
        const int64_t count = std::ssize(_models) - std::ssize(_unblocked);
        _countText->Format(_isLoaded ? OwnedAmount(count) : OwnedAmount(), World::MostBlocked);
    }

    Routine<> Save() {
        if (_unblocked.empty()) co_return;
        const Busy busy;
        if (co_await Ask(_blocked->RequestNgCharacterDelete, _unblocked)) co_return;
        Log::Error("The characters that were to be unblocked are still blocked");
        Events::NotifyNotSaved();
    }

    Routine<> Close() {
        // A failed save is told to the player inside Save and does not keep the window open.
        co_await Save();
        CloseWindow();
    }

    Ref<VirtualList> _listView;
    Ref<UITextReferenceBind> _countText;
    Ref<SceneObject> _empty;

    World::Receiver<World::NgCharacterMediator> _blocked;
    World::Receiver<World::CharacterProfileCacheMediator> _profiles;
    std::vector<SimpleProfile> _models;
    std::vector<int64_t> _unblocked;
    bool _isLoaded = false;
    RoutineSlot _closing;
    Subscription _quitting;
};
COMPONENT(NgCharacterListStationaryState);

}

}
