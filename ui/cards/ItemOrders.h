#pragma once

#include "data/masterdata/Items.h"
#include "data/masterdata/Weapons.h"
#include "ui/cards/FoodInformationModel.h"
#include "ui/cards/ItemModel.h"
#include "ui/framework/windows/OtherItemOrder.h"

// What the windows that describe an item are opened with. The opener gives the order, the window takes it,
// and the class named with each is the door's "in".
namespace Tovanel::UI {

// OpenFoodOrderTransition, into ui/items/FoodDescription and the windows of cooking.
struct FoodOrder {
    bool AsRecipe = false;
    // Never secret, and with the amount that the player owns.
    bool AsReward = false;
    // Cooking opens its own window for a recipe that is owned.
    bool CanCreate = false;
    std::shared_ptr<FoodInformationModel> Subject;

    void Clear() { Subject = nullptr; }
};
struct IFoodOrderGet {
    virtual FoodOrder GetFoodOrder() = 0;
};
struct IFoodOrderSet {
    virtual void SetFoodOrder(const FoodOrder& order) = 0;
};

// WeaponOrderTransition, into ui/items/WeaponDescription and the build-up.
struct WeaponOrder {
    std::shared_ptr<WeaponItemModel> Item0;
    // To compare with.
    std::shared_ptr<WeaponItemModel> Item1 = {};
    // Never secret, and without the build-up.
    bool AsReward = false;
    // With the costs as the current job lowers them.
    bool ShowReduceEpCost = false;
};
struct IWeaponOrderGet {
    virtual WeaponOrder GetWeaponOrder() = 0;
};
struct IWeaponOrderSet {
    virtual void SetWeaponOrder(const WeaponOrder& order) = 0;
};

// OpenAvatarDescriptionOrderTransition, into ui/items/AvatarDescription.
struct AvatarDescriptionOrder {
    // Armor or an accessory.
    std::shared_ptr<ItemModel> AvatarItemModel;
    bool AsReward = false;
};
struct IAvatarDescriptionOrderGet {
    virtual AvatarDescriptionOrder GetAvatarOrder() = 0;
};
struct IAvatarDescriptionOrderSet {
    virtual void SetAvatarOrder(const AvatarDescriptionOrder& order) = 0;
};

// OpenRelicDescriptionOrderTransition, into ui/items/RelicDescription.
struct RelicDescriptionOrder {
    std::shared_ptr<UI::RelicItemModel> RelicItemModel;
    bool AsReward = false;
};
struct IRelicDescriptionOrderGet {
    virtual RelicDescriptionOrder GetRelicOrder() = 0;
};
struct IRelicDescriptionOrderSet {
    virtual void SetRelicOrder(const RelicDescriptionOrder& order) = 0;
};

// OpenBonusOrderTransition, into ui/items/BonusDescription. The rows of one item are set; a material may
// bring its recipe along.
struct BonusOrder {
    const Data::WeaponTable::Weapon* MasterWeapon = nullptr;
    const Data::ExcelArmorTable::Armor* MasterArmor = nullptr;
    const Data::ExcelAccessoryTable::Accessory* MasterAccessory = nullptr;
    const Data::ExcelAccessoryTable::Accessory* MasterRelic = nullptr;
    const Data::ExcelFoodRecipeTable::FoodRecipe* MasterRecipe = nullptr;
    const Data::FoodMaterialTable::FoodMaterial* MasterMaterial = nullptr;
    int32_t Level = 0;
};
struct IBonusOrderGet {
    virtual BonusOrder GetBonusOrder() = 0;
};
struct IBonusOrderSet {
    virtual void SetBonusOrder(const BonusOrder& order) = 0;
};

// OpenSkillEnchantDetailOrderTransition, into ui/items/SkillEnchant.
struct SkillEnchantDetailOrder {
    const Data::SkillTable::Skill* MasterSkill = nullptr;
};
struct ISkillEnchantDetailOrderGet {
    virtual SkillEnchantDetailOrder GetSkillEnchantDetailOrder() = 0;
};
struct ISkillEnchantDetailOrderSet {
    virtual void SetSkillEnchantDetailOrder(const SkillEnchantDetailOrder& order) = 0;
};

// TextDescriptionTransition, into ui/items/TextDescription: all of a text that was cut.
struct TextDescriptionOrder {
    std::string Text;
    float FontSize = 0;
    // The width of the box in which it was cut.
    float WindowWidth = 0;
};
struct ITextDescriptionOrderGet {
    virtual TextDescriptionOrder GetTextDescriptionOrder() = 0;
};
struct ITextDescriptionOrderSet {
    virtual void SetTextDescriptionOrder(const TextDescriptionOrder& order) = 0;
};

// For TransitionToJobInformation.
struct IJobInformationLookUp {
    virtual std::shared_ptr<JobItemModel> GetJobItemModel() = 0;
};

}
