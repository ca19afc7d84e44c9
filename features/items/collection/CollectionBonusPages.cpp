/*
 * Holds the six pages of the collection, which differ in the bag they ask for and in how they turn
 * it into models. The shared base loads a bag on the first start after the window opens and shows
 * the list. Later starts, such as the return from a description, reuse the models after Renew. On
 * the pages of weapons, armors, accessories and relics a tap stores the item and moves to its
 * description, which can fetch the item through the page's getter. The food pages build on
 * FoodListPage instead.
 */
#include "app/session/ProcessingScreen.h"
#include "features/items/collection/CollectionBonusCards.h"
#include "features/items/lists/FoodListPage.h"
#include "platform/scene/ComponentFields.h"
#include "ui/framework/UISound.h"
#include "world/mediators/Asking.h"
#include "world/mediators/equipment/PlayerAvatarBagMediator.h"
#include "world/mediators/equipment/PlayerRelicBagMediator.h"
#include "world/mediators/equipment/PlayerWeaponBagMediator.h"
#include "world/mediators/food/FoodOperationMediator.h"
#include "world/mediators/food/PlayerFoodMaterialBagMediator.h"

namespace Tovanel::UI {

namespace {

using Card = CollectionBonusCardModel;
using WeaponCard = CollectionBonusWeaponCardModel;

// The key comes from the table that CollectionBonusView also reads when it marks the tabs, so page
// and tab speak of the same log.
Listing Now(CollectionLists::Page page) { return Listing::Now(CollectionLists::LogKeys[page]); }

// A page that makes its list from the bag of a mediator, once for each opening of the collection.
template <class Page, class Bag>
class CollectionBonusListViewBase : public Page {
  public:
    void OnStart() final {
        // True means that the models of this opening are still there. Renew comes before Show, so
        // that what it corrects is in the list that is shown.
        if (_isStoredData) {
            Renew();
            return Show();
        }
        // A bag that is at hand would only make the overlay flash.
        if (this->Start(LoadAndShow()).Running()) _busy.emplace();
    }

    // The next start makes the list anew.
    void OnWindowStart() { _isStoredData = false; }
    CALLS(OnWindowStart);

  protected:
    using Page::Page;

    // False where the bag can't be had, which the player has read then.
    virtual Routine<bool> Load() = 0;
    // Back from a description.
    virtual void Renew() {}

    World::Receiver<Bag> _bag;

  private:
    Routine<> LoadAndShow() {
        // Load asks through _bag, so the overrides rely on its being registered here first.
        _bag.Register();
        // A failed load leaves the flag false, and the next start tries again.
        _isStoredData = co_await Load();
        // Takes away the overlay that OnStart put up while the answer was on its way. When the
        // answer was there at once there is none yet, and this does nothing.
        _busy.reset();
        if (_isStoredData) co_return Show();
        // Not from within the start of the node, which an answer that is there at once would be.
        co_await NextFrame();
        this->GetUIParent().ForceCloseToRoot();
    }

    void Show() { this->ShowList(this->Content().PopChangeViewFlag()); }

    bool _isStoredData = false;
    // The overlay lasts as long as the object does, hence an optional that can be filled in
    // OnStart and emptied in the routine.
    std::optional<Busy> _busy;
};

// A page of what is wielded, worn or carried, on which a tap opens the description of an item.
template <class Model, class Item>
class ItemPage : public ListPage<Model, Item> {
  public:
    FIELDS_AFTER(ListPageBase, _toWindow);

  protected:
    // The item of the last tap. It outlives the transition, because the getters of the derived
    // pages read it.
    std::shared_ptr<ItemModel> _tapped;

  private:
    void Prepare(Item& item) final { item.ActionOnClick = Bind<&ItemPage::OnClickListCard>(this); }

    // The item has to be stored before the transition, since the destination is given nothing and
    // depends on the getter. A weapon's model arrives here as the plain card model, so the derived
    // page has to cast the item back.
    void OnClickListCard(const Card& model) {
        PlayUISound("Tap");
        _tapped = model.ItemModel;
        this->Transition(_toWindow);
    }

    UITransitionDestination _toWindow;
};

using CardPage = ItemPage<Card, CollectionBonusAvatarListViewItem>;

class CollectionBonusWeaponListView final
    : public CollectionBonusListViewBase<ItemPage<WeaponCard, CollectionBonusWeaponListViewItem>,
                                         World::PlayerWeaponBagMediator>,
      public IWeaponOrderGet {
    // The cast checks nothing. It holds because the cards of this page come from OfWeapons, and an
    // empty pointer stays empty.
    WeaponOrder GetWeaponOrder() override { return {std::static_pointer_cast<WeaponItemModel>(_tapped)}; }
    ListRules<WeaponCard> Rules() const override { return CollectionLists::WeaponRules(); }

    Routine<bool> Load() override {
        const auto bag = co_await World::Loaded(Ask(_bag->RequestPlayerWeaponBag));
        // The list is replaced only when a bag came. The result tells LoadAndShow whether to show
        // the page or to close to the root.
        if (bag) _allModels = CollectionLists::OfWeapons(Now(CollectionLists::Weapons), *bag);
        co_return bool(bag);
    }
    // Else it would not stand where its level belongs.
    void Renew() override {
        // Brings the existing models up to date without asking for the bag again. A weapon raised
        // from level 5 to 6 in its description is then listed by its new level.
        for (const auto& weapon : _allModels) CollectionLists::FollowGrowth(*weapon);
    }
};

// Its pictures are those for the race that the player has on.
class AvatarPage : public CollectionBonusListViewBase<CardPage, World::PlayerAvatarBagMediator>,
                   public IAvatarDescriptionOrderGet {
    // Both vectors are passed, as one answer holds them both, and each derived page uses its own
    // and ignores the other.
    virtual Listed<Card> List(const std::vector<Types::Armor>& armors,
                              const std::vector<Types::Accessory>& accessories, Types::Race race) const = 0;

    AvatarDescriptionOrder GetAvatarOrder() final { return {_tapped}; }

    Routine<bool> Load() final {
        const auto bag = co_await World::Loaded(Ask(_bag->RequestPlayerAvatarBag));
        if (!bag) co_return false;
        // The names are bound by position, so they must follow the order of the mediator's answer.
        // The main weapon goes unused here.
        const auto& [currentSetId, sets, mainWeaponId, armors, accessories] = *bag;
        const auto* worn = FirstWith(sets, &World::CharacterAvatarInformation::SetId, currentSetId);
        // With a current set of 3 and only sets 1 and 2 in the answer, the race of set 1 is taken.
        // With no sets at all the race falls back to Man.
        if (!worn && !sets.empty()) worn = &sets.front();
        _allModels = List(armors, accessories, worn ? worn->Race : Types::Race::Man);
        co_return true;
    }
};

class CollectionBonusArmorListView final : public AvatarPage {
    ListRules<Card> Rules() const override { return CollectionLists::ArmorRules(); }

    Listed<Card> List(const std::vector<Types::Armor>& armors, const std::vector<Types::Accessory>&,
                      Types::Race race) const override {
        return CollectionLists::OfArmors(Now(CollectionLists::Armors), armors, race);
    }
};

class CollectionBonusAccessoryListView final : public AvatarPage {
    ListRules<Card> Rules() const override { return CollectionLists::AccessoryRules(); }

    Listed<Card> List(const std::vector<Types::Armor>&, const std::vector<Types::Accessory>& accessories,
                      Types::Race race) const override {
        return CollectionLists::OfAccessories(Now(CollectionLists::Accessories), accessories, race);
    }
};

class CollectionBonusRelicListView final
    : public CollectionBonusListViewBase<CardPage, World::PlayerRelicBagMediator>,
      public IRelicDescriptionOrderGet {
    RelicDescriptionOrder GetRelicOrder() override {
        // As with the weapons, the unchecked cast relies on OfRelics having made all the cards of
        // this page.
        return {std::static_pointer_cast<RelicItemModel>(_tapped)};
    }
    ListRules<Card> Rules() const override { return CollectionLists::RelicRules(); }

    Routine<bool> Load() override {
        const auto bag = co_await World::Loaded(Ask(_bag->RequestPlayerRelicBag));
        if (bag) _allModels = CollectionLists::OfRelics(Now(CollectionLists::Relics), *bag);
        co_return bool(bag);
    }
};

class CollectionBonusFoodMaterialListView final
    : public CollectionBonusListViewBase<FoodListPage, World::PlayerFoodMaterialBagMediator> {
  public:
    // The constructor of FoodListPage is passed on by the base. HasProduct is handed over here,
    // and the recipe page below gives HasRecipe instead.
    CollectionBonusFoodMaterialListView() : CollectionBonusListViewBase({}, FoodLists::HasProduct) {}

  private:
    ListRules<FoodInformationModel> Rules() const override { return FoodLists::CollectedMaterialRules(); }

    Routine<bool> Load() override {
        const auto bag = co_await World::Loaded(Ask(_bag->RequestPlayerFoodMaterialBag));
        if (bag) _allModels = FoodLists::OfMaterials(Now(CollectionLists::FoodMaterials), *bag);
        co_return bool(bag);
    }
};

class CollectionBonusFoodRecipeListView final
    : public CollectionBonusListViewBase<FoodListPage, World::FoodOperationMediator> {
  public:
    CollectionBonusFoodRecipeListView()
        : CollectionBonusListViewBase({.AsRecipe = true, .Subject = {}}, FoodLists::HasRecipe) {}

  private:
    ListRules<FoodInformationModel> Rules() const override { return FoodLists::CollectedRecipeRules(); }

    Routine<bool> Load() override {
        const auto bags = co_await World::Loaded(Ask(_bag->RequestFoodOperationInformation));
        if (!bags) co_return false;
        // A recipe's model is made from all three parts, which is why this page asks for the whole
        // food information and not for the recipes alone. The names go by position here too.
        const auto& [foods, materials, recipes] = *bags;
        _allModels = FoodLists::OfRecipes(Now(CollectionLists::FoodRecipes), foods, materials, recipes);
        co_return true;
    }
};

COMPONENT(CollectionBonusWeaponListView);
COMPONENT(CollectionBonusArmorListView);
COMPONENT(CollectionBonusAccessoryListView);
COMPONENT(CollectionBonusRelicListView);
COMPONENT(CollectionBonusFoodMaterialListView);
COMPONENT(CollectionBonusFoodRecipeListView);

}

}
