#pragma once

#include "foundation/collections/LRUCache.h"
#include "network/records/Quests.h"
#include "platform/drawing/pictures/Sprite.h"
#include "platform/scene/Asset.h"
#include "platform/scene/Singletons.h"

namespace Tovanel::UI {

using namespace Platform;
class AssetImage;
class QuestTargetModelBuilder;

// One thing that a quest asks for, as every screen shows it: its kind, an icon, a line and a counter.
class QuestTargetModel {
  public:
    // As a target's id: any creature, or any item of the category.
    static constexpr int32_t AnythingTarget = -1;

    // Without a row it stays empty.
    QuestTargetModel(int32_t masterQuestEventId, const QuestTargetModelBuilder& builder);

    const std::string& GetTargetText() const { return _targetText; }
    // The goal alone; progress and goal.
    std::string GetCounterText() const;
    std::string GetCounterText(int32_t progress) const;
    bool IsClearEvent(int32_t progress) const;
    bool IsDisplayCounterText() const { return _necessaryProgress > (IsReachKind() ? 1 : 0); }
    bool IsReachKind() const;
    // The sprite, else the address; without either the image stays as it is.
    void LoadIcon(AssetImage& image) const;

    Types::QuestEventTriggerKind TriggerKind{};
    std::shared_ptr<Sprite> CategoryLabelSprite, CategoryMiniLabelSprite, CategoryIconSprite, IconSprite;
    std::string IconPath, TargetName;

  private:
    void SetUpCreature(int32_t masterCreatureId, const QuestTargetModelBuilder& builder);
    void SetUpItem(Types::ItemCategory category, int32_t masterId, const QuestTargetModelBuilder& builder);
    void SetUpRecipe(int32_t masterRecipeId, const QuestTargetModelBuilder& builder);
    // A text of the row's own stands.
    void Word(int32_t textId);

    int64_t _necessaryProgress = 0;
    std::string _counterTextFormat, _progressTextFormat, _targetText;
};

// Makes those models, keeps the latest, and holds their pictures:
// Need(QuestTargetModelBuilder::Get(true)).GetQuestTargetModel(id).
class QuestTargetModelBuilder final : public SingletonComponent<QuestTargetModelBuilder> {
  public:
    static constexpr SingletonOptions Options{.OrganizeInHierarchy = true, .Persistent = false};

    struct TriggerKindInformation {
        Types::QuestEventTriggerKind Kind{};
        Asset<Sprite> CategoryLabelSprite, CategoryMiniLabelSprite, CategoryIconSprite;
        FIELDS(Kind, CategoryLabelSprite, CategoryMiniLabelSprite, CategoryIconSprite);
    };
    struct ItemSprite {
        Types::ItemCategory Category{};
        Asset<Platform::Sprite> Sprite;
        FIELDS(Category, Sprite);
    };

    std::shared_ptr<const QuestTargetModel> GetQuestTargetModel(int32_t masterQuestEventId);
    // Every kind has one.
    TriggerKindInformation GetTriggerKindSprite(Types::QuestEventTriggerKind kind) const;
    // Empty for a category that has none.
    ItemSprite GetItemSprite(Types::ItemCategory category) const;

    Asset<Sprite> AllivarSprite, SpecialItemSprite, AnythingCreatureTargetSprite;
    FIELDS(AS(_triggerKindInformations, "triggerKinds"), AS(_otherTriggerKindSprites, "otherTriggerKinds"),
           AllivarSprite, SpecialItemSprite, AnythingCreatureTargetSprite, _itemSprites);

  private:
    std::vector<TriggerKindInformation> _triggerKindInformations;
    TriggerKindInformation _otherTriggerKindSprites;
    std::vector<ItemSprite> _itemSprites;
    Foundation::LRUCache<int32_t, std::shared_ptr<const QuestTargetModel>> _questTargetModelCache;
};

}
