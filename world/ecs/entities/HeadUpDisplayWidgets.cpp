/*
 * Fills the sprite and material slots of the skill balloon rows in the master data and empties
 * them again on release. Loading waits at each asset, so a release can come in the middle;
 * _isReleased then turns the remaining loads into no-ops.
 */
#include "world/ecs/entities/HeadUpDisplayWidgets.h"

#include "assets/AssetSystem.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Weapons.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/pictures/Sprite.h"

namespace World {

using Data::MasterDataTable;

// The path is taken by value so that the coroutine keeps its own copy across the wait.
template <class T>
Routine<> HeadUpDisplaySkillBalloonFactory::Load(std::string path, Asset<T>* into) {
    if (*into || path.empty() || _isReleased) co_return;
    const auto load = Foundation::AssetSystem::LoadAssetAsync<T>(path);
    // Stored before the wait, so that a release during the load finds this handle too.
    _assetsHandles.emplace_back(load);
    const Asset<T> loaded = co_await load;
    // A release during the wait has already emptied the slots, and this one must stay empty.
    if (!_isReleased) *into = loaded;
}

Routine<> HeadUpDisplaySkillBalloonFactory::LoadAssets() {
    for (const auto& row : Data::Master().SkillBalloonTable->items) {
        co_await Load(row.BackgroundPath, &row.BackgroundSprite);
        co_await Load(row.SkillNameMaterialPath, &row.SkillNameMaterial);
    }
}

void HeadUpDisplaySkillBalloonFactory::ReleaseAssets() {
    _isReleased = true;
    // The slots are emptied before the handles go, so no row keeps a released asset. Without
    // master data only the handles are left to release.
    if (const MasterDataTable* master = MasterDataTable::Get()) {
        for (const auto& row : master->SkillBalloonTable->items) {
            row.BackgroundSprite = {};
            row.SkillNameMaterial = {};
        }
    }
    for (auto& handle : std::exchange(_assetsHandles, {})) {
        if (handle.IsValid()) handle.Release();
    }
}

}
