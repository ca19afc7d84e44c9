#pragma once

#include <array>

#include "assets/operations/AsyncOperationHandle.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/pictures/Sprite.h"
#include "platform/scene/DataAsset.h"
#include "platform/text/Font.h"
#include "ui/cards/sorting/SortFilterTable.h"
#include "ui/widgets/UIAnimationData.h"

namespace Tovanel::UI {

// The lines that tell of a risen status.
struct StatusUpNotificationViewParam {
    struct TextParam {
        int32_t flag = 0;    // one of UpdateFlag
        int32_t textId = 0;  // of the quest texts
        Asset<Material> material;
        FIELDS(flag, textId, material);
    };

    std::vector<TextParam> StatusUp;
    int32_t CollectionStatusUpTextId = 0;
    FIELDS(StatusUp, CollectionStatusUpTextId);
};

// What many screens share. A scene loads it before it makes any.
class UIPreloadResources : public DataAsset {
  public:
    static constexpr const char* AssetName = "uipreloadresources.asset";

    static Foundation::AsyncOperationHandle<> Initialize();
    // None until a load has completed.
    static const UIPreloadResources* Get();
    static bool IsLoaded() { return Get(); }

    // For names over the field and the costs on cards; green marks a cost that is reduced.
    Asset<Font> FontStandard_D_SDF;
    Asset<Material> FontStandard_D_SDF_DefaultMaterial, FontStandard_D_SDF_GreenMaterial;
    std::array<Color, 7> TalkTypeColors{};  // by TalkType
    Asset<UIRelatableAnimationPreset> DefaultGridLayoutListViewAnimation;
    UI::StatusUpNotificationViewParam StatusUpNotificationViewParam;
    Asset<Sprite> GuildCoinIconS, RozizIvuvoIconS;
    Asset<UI::SortFilterTable> SortFilterTable;

    FIELDS(FontStandard_D_SDF, FontStandard_D_SDF_DefaultMaterial, FontStandard_D_SDF_GreenMaterial,
           TalkTypeColors, DefaultGridLayoutListViewAnimation, StatusUpNotificationViewParam, GuildCoinIconS,
           RozizIvuvoIconS, SortFilterTable);
};

}
