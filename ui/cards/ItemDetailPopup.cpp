/*
 * Sends a tapped item on to the window that describes its kind. The opening transition fetches the
 * item from the screen and gives it to the popup, which picks a destination by the item's class.
 * The transition to that destination then gets its order from the popup's getters, so the item has
 * to be stored before it starts.
 */
#include "platform/core/Log.h"
#include "ui/cards/CardModels.h"
#include "ui/cards/ItemOrders.h"

namespace Tovanel::UI {

namespace {

// A window that nobody sees: it opens the description for the kind of its item, and closes with it.
class ItemDetailPopupView final : public UIBehaviour,
                                  public ISubWindowFailedReceiver,
                                  public IWeaponOrderGet,
                                  public IAvatarDescriptionOrderGet,
                                  public IRelicDescriptionOrderGet,
                                  public IFoodOrderGet,
                                  public IJobInformationLookUp,
                                  public IOtherItemOrderGet {
  public:
    void Describe(std::shared_ptr<ItemModel> model) {
        _model = std::move(model);
        // Window and the order getters both read _model, so this can't move above the assignment.
        if (const UITransitionDestination* window = Window()) return Transition(*window);
        if (_model) Log::Error(Format("Not supported type<{0}> yet.", _model->ItemCategory()));
        CloseWindow();
    }
    // The popup shows nothing itself, so it must not stay open when the window it opened fails.
    void OnSubWindowFailed() override { CloseWindow(); }

    WeaponOrder GetWeaponOrder() override { return {.Item0 = As<WeaponItemModel>(), .AsReward = true}; }
    // Armor and accessories share this window, so the order takes the base class and no cast is
    // needed.
    AvatarDescriptionOrder GetAvatarOrder() override { return {_model, true}; }
    RelicDescriptionOrder GetRelicOrder() override { return {As<RelicItemModel>(), true}; }
    std::shared_ptr<JobItemModel> GetJobItemModel() override { return As<JobItemModel>(); }
    OtherItemOrder GetOtherItemOrder() override { return {As<OtherItemModel>()}; }
    FoodOrder GetFoodOrder() override {
        if (const auto food = As<FoodItemModel>())
            return {.AsReward = true, .Subject = FoodInformationModel::Create(*food)};
        if (const auto material = As<FoodMaterialItemModel>())
            return {.AsReward = true, .Subject = FoodInformationModel::Create(*material)};
        // What is left must be a recipe, since Window sends just three classes to _toFood. The
        // cast is dereferenced unchecked, so a fourth class sent there needs its own branch above.
        const auto recipe = FoodInformationModel::Create(*As<FoodRecipeItemModel>());
        // The model carries the product's id and type, so this flag is what has the card drawn as
        // a recipe.
        recipe->ShowAsRecipe = true;
        return {.AsRecipe = true, .AsReward = true, .Subject = recipe};
    }

    FIELDS_AFTER(UIBehaviour, _toWeapon, _toAvatar, _toRelic, _toFood, _toJob, _toOther);

  private:
    // Gives null for an item of another class, and also when there is no item.
    template <class Model>
    std::shared_ptr<Model> As() const {
        return std::dynamic_pointer_cast<Model>(_model);
    }

    const UITransitionDestination* Window() const {
        if (As<WeaponItemModel>()) return &_toWeapon;
        if (As<ArmorItemModel>() || As<AccessoryItemModel>()) return &_toAvatar;
        if (As<RelicItemModel>()) return &_toRelic;
        if (As<FoodItemModel>() || As<FoodMaterialItemModel>() || As<FoodRecipeItemModel>()) return &_toFood;
        if (As<JobItemModel>()) return &_toJob;
        // A null model fails each cast and leaves here, before its category is read below.
        if (!As<OtherItemModel>()) return nullptr;
        using enum Types::ItemCategory;
        // ItemModel::Create makes an OtherItemModel for any category without a class of its own,
        // so the class alone doesn't prove that a window exists. Categories not listed end in
        // Describe's log entry and a closed popup.
        for (const auto described : {Exp, LeadDeckSlot, GuildCoin, Ticket, ExperienceMaterial})
            if (_model->ItemCategory() == described) return &_toOther;
        return nullptr;
    }

    UITransitionDestination _toWeapon, _toAvatar, _toRelic, _toFood, _toJob, _toOther;
    std::shared_ptr<ItemModel> _model;
};
COMPONENT(ItemDetailPopupView);

// Takes the item from the screen that was tapped to the popup.
class OpenItemDetailPopupTransition final : public ModalWindowWithArgTransition {
  public:
    void OnStart() override {
        ItemDetailPopupView& popup = Need(GetDestinationNodeUIBehaviour<ItemDetailPopupView>());
        IItemDetailPopupLookup* const lookup = IGet<IItemDetailPopupLookup>();
        if (!lookup) Log::Error(SourceParent().Object().Name() + " has no item to describe");
        // Called even without a lookup: given null, the popup closes instead of staying open with
        // nothing to describe.
        popup.Describe(lookup ? lookup->GetItemModel() : nullptr);
    }
};
COMPONENT(OpenItemDetailPopupTransition);

}

}
