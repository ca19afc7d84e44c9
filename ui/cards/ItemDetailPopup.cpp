#include "platform/core/Log.h"
#include "ui/cards/CardModels.h"
#include "ui/cards/ItemOrders.h"
#include "world/ecs/components/RelicInfo.h"
#include "world/ecs/components/WeaponInfo.h"
#include "world/mediators/Asking.h"
#include "world/mediators/equipment/PlayerAccessoryBagMediator.h"
#include "world/mediators/equipment/PlayerArmorBagMediator.h"
#include "world/mediators/equipment/PlayerRelicBagMediator.h"
#include "world/mediators/equipment/PlayerWeaponBagMediator.h"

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
        if (const UITransitionDestination* window = Window()) return Transition(*window);
        if (_model) Log::Error(Format("Not supported type<{0}> yet.", _model->ItemCategory()));
        CloseWindow();
    }
    void OnSubWindowFailed() override { CloseWindow(); }

    WeaponOrder GetWeaponOrder() override { return {.Item0 = As<WeaponItemModel>(), .AsReward = true}; }
    AvatarDescriptionOrder GetAvatarOrder() override { return {_model, true}; }
    RelicDescriptionOrder GetRelicOrder() override { return {As<RelicItemModel>(), true}; }
    std::shared_ptr<JobItemModel> GetJobItemModel() override { return As<JobItemModel>(); }
    OtherItemOrder GetOtherItemOrder() override { return {As<OtherItemModel>()}; }
    FoodOrder GetFoodOrder() override {
        if (const auto food = As<FoodItemModel>())
            return {.AsReward = true, .Subject = FoodInformationModel::Create(*food)};
        if (const auto material = As<FoodMaterialItemModel>())
            return {.AsReward = true, .Subject = FoodInformationModel::Create(*material)};
        const auto recipe = FoodInformationModel::Create(*As<FoodRecipeItemModel>());
        recipe->ShowAsRecipe = true;
        return {.AsRecipe = true, .AsReward = true, .Subject = recipe};
    }

    FIELDS_AFTER(UIBehaviour, _toWeapon, _toAvatar, _toRelic, _toFood, _toJob, _toOther);

  private:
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
        if (!As<OtherItemModel>()) return nullptr;
        using enum Types::ItemCategory;
        for (const auto described : {Exp, LeadDeckSlot, GuildCoin, Ticket, ExperienceMaterial})
            if (_model->ItemCategory() == described) return &_toOther;
        return nullptr;
    }

    UITransitionDestination _toWeapon, _toAvatar, _toRelic, _toFood, _toJob, _toOther;
    std::shared_ptr<ItemModel> _model;
};
COMPONENT(ItemDetailPopupView);

// A copy of the model with the first record of the bag that is its own; the model itself where the player has
// none, or the bag can't be had.
template <class Model, class Record, class Bag, class Request, class IsOwn>
Routine<std::shared_ptr<ItemModel>> WithRecord(std::shared_ptr<Model> model, Record Model::* record,
                                               Request Bag::* request, IsOwn isOwn) {
    if ((*model).*record) co_return model;
    World::Receiver<Bag> bag;
    bag.Register();
    const auto records = co_await Ask(bag.operator->()->*request).Within(World::OpeningSeconds);
    if (!records) co_return model;
    const auto own = std::ranges::find_if(*records, isOwn);
    if (own == records->end()) co_return model;
    const auto owned = std::make_shared<Model>(*model);
    (*owned).*record = *own;
    co_return owned;
}

// What the player owns is described with its level, also where the screen didn't know of it.
Routine<std::shared_ptr<ItemModel>> WithRecord(std::shared_ptr<ItemModel> model) {
    using namespace World;
    if (const auto weapon = std::dynamic_pointer_cast<WeaponItemModel>(model)) {
        co_return co_await WithRecord(weapon, &WeaponItemModel::WeaponInfo,
                                      &PlayerWeaponBagMediator::RequestPlayerWeaponBag, [&](const auto& own) {
                                          return own->MasterWeaponId() ==
                                                 weapon->WeaponCardModel->MasterWeaponId();
                                      });
    }
    if (const auto relic = std::dynamic_pointer_cast<RelicItemModel>(model)) {
        co_return co_await WithRecord(
            relic, &RelicItemModel::RelicRef, &PlayerRelicBagMediator::RequestPlayerRelicBag,
            [&](const auto& own) { return own->Id() == relic->RelicCardModel->MasterRelicId(); });
    }
    if (const auto armor = std::dynamic_pointer_cast<ArmorItemModel>(model)) {
        co_return co_await WithRecord(
            armor, &ArmorItemModel::ArmorRef, &PlayerArmorBagMediator::RequestPlayerArmorBag,
            [&](const auto& own) { return own.MasterArmorId == armor->ArmorCardModel->MasterArmorId(); });
    }
    if (const auto accessory = std::dynamic_pointer_cast<AccessoryItemModel>(model)) {
        co_return co_await WithRecord(
            accessory, &AccessoryItemModel::AccessoryRef,
            &PlayerAccessoryBagMediator::RequestPlayerAccessoryBag, [&](const auto& own) {
                return own.MasterAccessoryId == accessory->AccessoryCardModel->MasterAccessoryId();
            });
    }
    co_return model;
}

Routine<> Describe(Ref<ItemDetailPopupView> popup, std::shared_ptr<ItemModel> model) {
    const TouchBlock block;
    popup->Describe(co_await WithRecord(std::move(model)));
}

// Takes the item from the screen that was tapped to the popup.
class OpenItemDetailPopupTransition final : public ModalWindowWithArgTransition {
  public:
    void OnStart() override {
        ItemDetailPopupView& popup = Need(GetDestinationNodeUIBehaviour<ItemDetailPopupView>());
        IItemDetailPopupLookup* const lookup = IGet<IItemDetailPopupLookup>();
        if (!lookup) Log::Error(SourceParent().Object().Name() + " has no item to describe");
        popup.Start(Describe(popup, lookup ? lookup->GetItemModel() : nullptr));
    }
};
COMPONENT(OpenItemDetailPopupTransition);

}

}
