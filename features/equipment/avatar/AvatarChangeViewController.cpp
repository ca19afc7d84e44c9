/*
 * Loads the player's outfits and bags, makes the cards and saves the current outfit on leaving.
 * The edit model is the sign that loading is done: IsInitialized tests it, and most other methods
 * need it. Clicks change the model through SelectAvatarCard, and both the exit buttons and
 * quitting end in Save, which first stores the outfit and then asks for it to be worn.
 */
#include "features/equipment/avatar/AvatarChangeViewController.h"

#include <algorithm>

#include "app/session/ProcessingScreen.h"
#include "app/session/SceneDirector.h"
#include "data/events/DialogEvents.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/framework/windows/SaveBeforeQuitting.h"

namespace Tovanel::UI {

COMPONENT(AvatarChangeViewController);

constexpr int32_t OutfitNotSavedNotice = 40030000;

void AvatarChangeViewController::OnStart() {
    _quitting = SaveBeforeQuitting(*this, Bind<&AvatarChangeViewController::SaveIfChanged>(this));
    Start(Load());
}

void AvatarChangeViewController::OnEnd() {
    _quitting.End();
    _bag.Unregister();
}

Routine<> AvatarChangeViewController::Load() {
    _bag.Register();
    co_await EndOfFrame();
    Busy busy;
    auto bag = co_await Ask(_bag->RequestPlayerAvatarBag);
    busy.Hide();
    // At least one outfit is needed, since the current index falls back to 0 and has to exist. The
    // tuple's values go to the method in the order of its parameters.
    if (bag && !bag.Value<1>().empty())
        co_return std::apply(Bind<&AvatarChangeViewController::InitializeAvatarChangeWindow>(this), *bag);
    Log::Info("failed to get avatar bag.");
    App::SceneDirector::MoveToErrorScene(App::SceneDirector::GeneralErrorDialogId);
}

void AvatarChangeViewController::InitializeAvatarChangeWindow(
    int64_t currentSetId, const std::vector<World::CharacterAvatarInformation>& sets,
    World::AvatarPartId mainWeaponId, const std::vector<Types::Armor>& armors,
    const std::vector<Types::Accessory>& accessories) {
    size_t current = 0;
    for (size_t i = 0; i < sets.size(); ++i) {
        // For ids 7 and 9, a current id of 9 gives index 1, while an unknown one leaves 0.
        if (sets[i].SetId == currentSetId) current = i;
    }
    // Comes before the cards, whose constructor asks it for the race. Nothing is awaited from here
    // to the end, so a routine that waits for IsInitialized on the same thread finds the cards
    // complete.
    _editModel = std::make_shared<AvatarChangeEditModel>(current, sets, mainWeaponId);

    const auto add = [this](const auto& model, int64_t obtainedAt = 0) {
        // An item without a card model is left out, so the lists may yield fewer cards than the
        // bags hold.
        if (model)
            _cardModels.push_back(std::make_shared<AvatarChangeCardModel>(_editModel, model, obtainedAt));
    };
    CardModelBuilder& builder = Need(CardModelBuilder::Get());
    for (const Types::Armor& armor : armors)
        add(builder.GetArmorCardModel(int32_t(armor.MasterArmorId)), armor.ObtainedAt);
    for (const Types::Accessory& accessory : accessories)
        add(builder.GetAccessoryCardModel(int32_t(accessory.MasterAccessoryId)), accessory.ObtainedAt);
    std::ranges::for_each(builder.GetAllHairStyleCardModel(), add);
    std::ranges::for_each(builder.GetAllHairColorCardModel(), add);
    std::ranges::for_each(builder.GetAllEyeColorCardModel(), add);
    std::ranges::for_each(builder.GetAllSkinColorCardModel(), add);
}

AvatarChangeCards AvatarChangeViewController::GetCards(const AvatarCategoryInfo& category) const {
    AvatarChangeCards cards = _cardModels;
    std::erase_if(cards, [&](const AvatarChangeCard& card) { return card->CategoryInfo() != category; });
    return cards;
}

AvatarChangeCards AvatarChangeViewController::GetSelectedCards() const {
    AvatarChangeCards worn;
    for (const AvatarChangeCard& card : _cardModels) {
        // The first match in a category wins. Of two owned copies of the same worn armor, only the
        // earlier one is returned and framed.
        if (_editModel->IsSelectedCard(*card) &&
            !std::ranges::count(worn, card->CategoryInfo(), &AvatarCardModel::CategoryInfo))
            worn.push_back(card);
    }
    return worn;
}

void AvatarChangeViewController::SelectAvatarCard(const AvatarCardModel& card) {
    if (_editModel->IsSelectedCard(card)) {
        _editModel->UnsetParts(card);
    } else {
        _editModel->SetParts(card);
    }
}

void AvatarChangeViewController::TransitionToExit(bool toMainMenu) {
    // The order matters: a click during loading returns before _isLeaving is set, so it doesn't
    // block a later one. After that, a second click can't start another save.
    if (!IsInitialized() || std::exchange(_isLeaving, true)) return;
    // Its card would go on promising what has been done.
    _changeNote->SetActive(false);
    Start(CloseAfter(Save(), toMainMenu ? MainMenuExit : ""));
}

Routine<> AvatarChangeViewController::SaveIfChanged() {
    // IsChanged follows the edit model, so the first test has to guard it.
    if (IsInitialized() && IsChanged()) co_await Save();
}

Routine<bool> AvatarChangeViewController::Save() {
    const Busy busy;
    // A failed update skips the second request, so an outfit that wasn't stored isn't put on. With
    // nothing to commit the first succeeds at once, and the set is still requested.
    const bool isWorn = co_await RequestAvatarUpdate() &&
                        co_await Ask(_bag->RequestPlayerAvatarSetChange, CurrentAvatarSet().SetId);
    if (!isWorn) Events::SimpleNotificationEvent::Post(OutfitNotSavedNotice);
    co_return isWorn;
}

Routine<bool> AvatarChangeViewController::RequestAvatarUpdate() {
    if (!_editModel->NeedsCommit()) co_return true;
    // Held across the wait, so that EndCommit marks the outfit the request was begun for.
    const size_t index = _editModel->CurrentIndex();
    _editModel->BeginCommit(index);
    const auto saved = co_await Ask(_bag->RequestPlayerUpdateAvatar, CurrentAvatarSet());
    if (saved) {
        _editModel->EndCommit(index);
    } else {
        Log::Error(Format("Failed to request player update avatar. : errorCode : {0}", saved.Error()));
    }
    co_return bool(saved);
}

}
