/*
 * Looks up a food in the master data, loads its sprite and puts it on an object's renderer. Load
 * has to succeed before ShowOn does anything.
 */
#include "world/views/skills/FoodIcon.h"

#include "assets/AssetSystem.h"
#include "data/masterdata/Foods.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/drawing/SpriteRenderer.h"

namespace World {

Routine<> FoodIcon::Load(int32_t masterFoodId) {
    const auto* const master = Data::MasterDataTable::Get();
    const auto* const food = master ? master->ExcelFoodTable->Find(masterFoodId) : nullptr;
    // Also covers master data that is not there yet, and drops any picture held from before.
    if (!food) co_return Release();
    _spriteHandle = Foundation::AssetSystem::LoadAssetAsync<Sprite>(food->Icon);
    co_await *_spriteHandle;
    if (!_spriteHandle.HasSucceeded()) Release();
}

void FoodIcon::ShowOn(const SceneObject& object) const {
    // Inactive objects are searched too, so a hidden renderer is found.
    auto* const renderer = object.GetBelow<SpriteRenderer>(Inactive::Include);
    if (!renderer || !_spriteHandle.HasSucceeded()) return;
    renderer->sprite = _spriteHandle->Result();
    // White, so that no earlier tint colors the picture.
    renderer->color = Color(1);
    renderer->SetEnabled(true);
}

// Static, as clearing a renderer needs no loaded picture.
void FoodIcon::HideOn(const SceneObject& object) {
    if (auto* const renderer = object.GetBelow<SpriteRenderer>(Inactive::Include)) {
        renderer->sprite = {};
        renderer->SetEnabled(false);
    }
}

}
