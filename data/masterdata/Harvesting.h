#pragma once

#include <cstdint>
#include <glm/vec3.hpp>
#include <string>
#include <vector>

#include "data/masterdata/DataTable.h"
#include "network/records/Drops.h"
#include "platform/scene/Asset.h"

namespace Platform {
class SceneObject;
}

namespace Data {

using namespace Platform;

// Harvest points.
struct ExcelCollectObjectTable : DataTable<ExcelCollectObjectTable> {
    struct CollectObject {
        int32_t ID = 0;
        int32_t VisualKitId = 0;     // row of CollectObjectDefTable
        int32_t HudVisualKitId = 0;  // row of HeadUpDisplayStyleTable
        Types::CollectMethod CollectMethod{};
        FIELDS(ID, VisualKitId, HudVisualKitId, CollectMethod);
    };

    std::vector<CollectObject> items;
    FIELDS(items);
};

// How a harvest point looks.
struct CollectObjectDefTable : DataTable<CollectObjectDefTable> {
    struct CollectObjectDef {
        int32_t ID = 0;
        float Scale = 0;
        std::string ModelAssetPath;
        Asset<SceneObject> Model;
        glm::vec3 Size;
        FIELDS(ID, Scale, ModelAssetPath, Model, Size);
    };

    std::vector<CollectObjectDef> items;
    FIELDS(items);
};

// Harvesting tools with their game values.
struct ExcelCollectToolTable : DataTable<ExcelCollectToolTable> {
    struct CollectTool {
        int32_t ID = 0;
        int32_t VisualKitId = 0;  // row of CollectToolDefTable
        Types::CollectMethod Method{};
        int32_t Durability = 0;
        bool Disposable = false;
        int32_t RecoveryInterval = 0;
        int32_t RecoveryAmount = 0;
        FIELDS(ID, VisualKitId, Method, Durability, Disposable, RecoveryInterval, RecoveryAmount);
    };

    std::vector<CollectTool> items;
    FIELDS(items);
};

// The emote that a character plays while harvesting, by method. Not searched by id.
struct CollectMethodEmotionTable : DataTable<CollectMethodEmotionTable> {
    struct CollectMethodEmotion {
        int32_t ID = 0;
        Types::CollectMethod CollectMethod{};
        int32_t EmotionVisualKitId = 0;  // ID of an EmotionKit in EmotionTable
        FIELDS(ID, CollectMethod, EmotionVisualKitId);
    };

    std::vector<CollectMethodEmotion> items;
    FIELDS(items);

    const int32_t* TryGet(Types::CollectMethod collectMethod) const {
        const CollectMethodEmotion* const row = _ofMethod.First(items, collectMethod);
        return row ? &row->EmotionVisualKitId : nullptr;
    }
    // The log tells of a method that is missing, and the answer is -1.
    int32_t Get(Types::CollectMethod collectMethod) const;
    void OnLoaded() {
        DataTable::OnLoaded();
        _ofMethod.LogDuplicates(items);
    }

  private:
    RowsBy<CollectMethodEmotion, Types::CollectMethod> _ofMethod{&CollectMethodEmotion::CollectMethod};
};

// Icons that a drop can show in place of its own.
struct DropVisualInfoTable : DataTable<DropVisualInfoTable> {
    struct DropVisualInfo {
        int32_t ID = 0;
        std::string DropIconSpritePath;
        FIELDS(ID, DropIconSpritePath);
    };

    std::vector<DropVisualInfo> items;
    FIELDS(items);
};

// How a dropped treasure box looks.
struct TreasureBoxInfoTable : DataTable<TreasureBoxInfoTable> {
    struct TreasureBoxInfo {
        int32_t ID = 0;
        std::string TreasureBoxCloseSpritePath;
        std::string TreasureBoxOpenSpritePath;
        Types::DropTreasureBoxRarity Rarity{};
        bool ShowItem = true;
        FIELDS(ID, TreasureBoxCloseSpritePath, TreasureBoxOpenSpritePath, Rarity, ShowItem);
    };

    std::vector<TreasureBoxInfo> items;
    FIELDS(items);
};

}
