/*
 * Declares the one place where screens get card models and card artwork. Models are built on first
 * request and then shared, with one cache for each model type; the artwork is held in lists and
 * single records that are read but not changed here. Model getters can give null, while artwork
 * getters fall back to empty records, so callers have to check the former. The lists of models and
 * most artwork are returned by reference and belong to the builder, so they must not be used after
 * it is gone.
 */
#pragma once

#include <unordered_map>

#include "platform/scene/Singletons.h"
#include "ui/cards/CardArtwork.h"
#include "ui/cards/CardModels.h"

namespace Tovanel::UI {

// A declaration is enough, as the header only names the type inside Asset; the source file
// includes the view's header.
class AnimaView;

// Turns master rows into card models, each once for the scene, and holds the artwork of the cards.
class CardModelBuilder final : public SingletonComponent<CardModelBuilder> {
  public:
    static constexpr SingletonOptions Options{.OrganizeInHierarchy = true, .Persistent = false};
    static constexpr const char* TemplateAddress = "ui/cards/CardModelBuilder";

    // Null outside the main and the tutorial scene.
    static CardModelBuilder* Get() { return SingletonComponent::Get(false); }

    // Null, and a line in the log, where a row is missing.
    std::shared_ptr<WeaponCardModel> GetWeaponCardModel(int32_t masterWeaponId);
    std::shared_ptr<ArmorCardModel> GetArmorCardModel(int32_t masterArmorId);
    // Null for the id of a relic too, though both are in one table; GetRelicCardModel refuses
    // accessories in the same way.
    std::shared_ptr<AccessoryCardModel> GetAccessoryCardModel(int32_t masterAccessoryId);
    std::shared_ptr<RelicCardModel> GetRelicCardModel(int32_t masterRelicId);
    std::shared_ptr<FoodCardModel> GetFoodCardModel(int32_t masterFoodId);
    std::shared_ptr<FoodMaterialCardModel> GetFoodMaterialCardModel(int32_t masterMaterialId);
    std::shared_ptr<ExperienceMaterialCardModel> GetExperienceMaterialCardModel(int32_t masterId);
    // Also null if the ticket exists but its icon row does not.
    std::shared_ptr<TicketCardModel> GetTicketCardModel(int32_t masterId);
    std::shared_ptr<JobCardModel> GetJobCardModel(int32_t masterJobId);
    // Nothing uses these yet.
    std::shared_ptr<HairStyleCardModel> GetHairStyleModel(int32_t masterHairStyleId);
    std::shared_ptr<HairColorCardModel> GetHairColorModel(int32_t masterHairColorId);
    std::shared_ptr<EyeColorCardModel> GetEyeColorModel(int32_t masterEyeColorId);
    std::shared_ptr<SkinColorCardModel> GetSkinColorModel(int32_t masterSkinColorId);

    // Models of a whole table, in the order in which they were built: those asked for singly come first.
    template <class Model>
    using Models = std::vector<std::shared_ptr<Model>>;
    // The first call builds what is still missing from the table, and later calls return the same
    // list at once. Rows that fail to load are absent, so a position here is not a position in the
    // table.
    const Models<WeaponCardModel>& GetAllWeaponCardModel();
    const Models<ArmorCardModel>& GetAllArmorCardModel();
    // Leaves out relics, which GetAllRelicCardModel lists.
    const Models<AccessoryCardModel>& GetAllAccessoryCardModel();
    const Models<RelicCardModel>& GetAllRelicCardModel();
    const Models<HairStyleCardModel>& GetAllHairStyleCardModel();
    const Models<HairColorCardModel>& GetAllHairColorCardModel();
    const Models<EyeColorCardModel>& GetAllEyeColorCardModel();
    const Models<SkinColorCardModel>& GetAllSkinColorCardModel();
    // Nothing uses these yet.
    const Models<FoodCardModel>& GetAllFoodCardModel();
    const Models<FoodMaterialCardModel>& GetAllFoodMaterialCardModel();
    const Models<ExperienceMaterialCardModel>& GetAllExperienceMaterialCardModel();
    const Models<JobCardModel>& GetAllJobCardModel();

    // An empty record, or no sprite, for what has no artwork.
    const CardRaritySprite& GetCardRaritySprite(Types::Rarity rarity) const;
    const ElementVisualInfo& GetElementVisualInfo(Types::Element element) const;
    // An element without a record gives the default colour, with zero in each channel.
    Color GetElementColor(Types::Element element) const { return GetElementVisualInfo(element).ElementColor; }
    SpritePtr GetSkillCategorySprite(Types::SkillCategory category) const;
    const WeaponClassSprite& GetWeaponClassSprite(Types::WeaponClass weaponClass) const;
    SpritePtr GetAccessoryCategorySprite(Types::AccessorySlot category) const;
    SpritePtr GetAccessoryClassSprite(Types::AccessorySlot type) const;
    SpritePtr GetArmorCategorySprite(Types::ArmorSlot category) const;
    SpritePtr GetArmorClassSprite(Types::ArmorSlot type) const;
    const BaseFoodMaterialGroupSprite& GetBaseFoodMaterialGroupSprite(
        Types::BaseFoodMaterialGroup value) const;
    const FoodCategorySprite& GetFoodCategorySprite(Types::FoodCategory value) const;
    const ItemCategorySprite& GetItemCategorySprite(Types::ItemCategory category) const;
    const StatusParamSprite& GetStatusParamSprite(StatusParamType type) const;
    const UnknownCardSprite& GetUnknownCardSprite() const { return _unknownCardSprite; }
    const ShapeCategorySprite& GetShapeCategorySprite() const { return _shapeCategorySprite; }

    // The sprites from here on come from a single record, so there is no key and no search.
    SpritePtr GetLeadEmptyCardFrame() const { return _extension.LeadEmptyCardFrame.Shared(); }
    SpritePtr GetMainEmptyCardFrame() const { return _extension.MainEmptyCardFrame.Shared(); }
    SpritePtr GetSubEmptyCardFrame() const { return _extension.SubEmptyCardFrame.Shared(); }
    SpritePtr GetLockedCardFrame() const { return _extension.LockedCardFrame.Shared(); }
    SpritePtr GetLevelUpSprite() const { return _extension.LevelUp.Shared(); }
    SpritePtr GetNewMarkSprite() const { return _extension.NewMark.Shared(); }
    SpritePtr GetRareBadgeSprite() const { return _extension.RareBadge.Shared(); }
    // Hands out the asset itself, where the getters above call Shared() and return the sprite.
    const Asset<AnimaView>& AnimaViewTemplate() const { return _animaViewTemplate; }

    // Names the artwork members only. The caches are left out, because they start empty and are
    // filled as models are asked for.
    FIELDS(_raritySprites, _elementVisualInfos, _skillCategorySprites, _weaponClassSprites,
           _accessoryCategorySprites, _accessoryClassSprites, _armorCategorySprites, _armorClassSprites,
           _baseFoodMaterialGroupSprites, _foodCategorySprites, _itemCategorySprites, _statusParamSprites,
           _extension, _unknownCardSprite, _shapeCategorySprite, _animaViewTemplate);

  private:
    // The models of one type. Each id in ById leads to a valid position in InOrder, and both grow
    // together in GetModel; adding to one alone would break later lookups.
    template <class Model>
    struct Cache {
        // Owns a share of each model, so a model lives at least as long as the builder, even if no
        // screen holds it.
        Models<Model> InOrder;
        // Master id to position in InOrder. Positions stay right when the vector moves its
        // contents to grow.
        std::unordered_map<int32_t, size_t> ById;
        // Set once the whole table has been gone through, even if some rows gave no model.
        bool HasCollectedAll = false;
    };
    // Defined in the source file, so this and GetAll can be used only there.
    template <class Model>
    std::shared_ptr<Model> GetModel(Cache<Model>& cache, int32_t masterId);
    template <class Model, class Rows>
    const Models<Model>& GetAll(Cache<Model>& cache, Rows&& rows);

    Cache<WeaponCardModel> _weapons;
    Cache<ArmorCardModel> _armors;
    // Kept apart from _relics although the ids come from one table, because the model types
    // differ.
    Cache<AccessoryCardModel> _accessories;
    Cache<RelicCardModel> _relics;
    Cache<FoodCardModel> _foods;
    Cache<FoodMaterialCardModel> _foodMaterials;
    Cache<ExperienceMaterialCardModel> _experienceMaterials;
    Cache<TicketCardModel> _tickets;
    Cache<JobCardModel> _jobs;
    Cache<HairStyleCardModel> _hairStyles;
    Cache<HairColorCardModel> _hairColors;
    Cache<EyeColorCardModel> _eyeColors;
    Cache<SkinColorCardModel> _skinColors;

    // The lists down to _statusParamSprites are searched by the key in their records, so the
    // position of an entry carries no meaning.
    std::vector<CardRaritySprite> _raritySprites;
    std::vector<ElementVisualInfo> _elementVisualInfos;
    std::vector<KeyedSprite<Types::SkillCategory>> _skillCategorySprites;
    std::vector<WeaponClassSprite> _weaponClassSprites;
    // A category is marked on the card, a class in its description.
    std::vector<KeyedSprite<Types::AccessorySlot>> _accessoryCategorySprites, _accessoryClassSprites;
    // Both lists have the same type and key, so take care not to swap them.
    std::vector<KeyedSprite<Types::ArmorSlot>> _armorCategorySprites, _armorClassSprites;
    std::vector<BaseFoodMaterialGroupSprite> _baseFoodMaterialGroupSprites;
    std::vector<FoodCategorySprite> _foodCategorySprites;
    std::vector<ItemCategorySprite> _itemCategorySprites;
    std::vector<StatusParamSprite> _statusParamSprites;
    // This record and the two after it exist once and are returned without a search.
    CardExtensionSprite _extension;
    UnknownCardSprite _unknownCardSprite;
    ShapeCategorySprite _shapeCategorySprite;
    Asset<AnimaView> _animaViewTemplate;
};

}
