/*
 * Plays the whole life of a dropped treasure box as one routine. Drop hides the pictures and
 * starts Run, which loads them, lets the box fall and bounce, shows it opened or shut for a while,
 * flies it to the owner and reports completion. The sideways speeds come from a cache shared by
 * all boxes; without it, Run goes straight to the report. The falling, bouncing and waiting loops
 * watch _owner and end early once it is gone.
 */
#include "world/hud/drops/TreasureDropView.h"

#include "data/masterdata/Harvesting.h"
#include "data/masterdata/MasterDataTable.h"
#include "foundation/EventBus.h"
#include "platform/core/Id.h"
#include "platform/core/Waits.h"
#include "platform/frame/Random.h"
#include "platform/physics/Physics.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Layers.h"
#include "ui/framework/UISound.h"

namespace World {

COMPONENT(TreasureDropView);

namespace {

using BoxRarity = Types::DropTreasureBoxRarity;

constexpr float Gravity = 40, DampingY = 0.5f, DropScaling = 2;
constexpr int MaxBounceCount = 3;
constexpr float IconOffsetY = 0.75f;  // of a box at rest, above the ground
constexpr float RaycastMaxDistance = 20;
constexpr glm::vec3 RaycastOffset(0, 3, 0);
constexpr glm::vec3 DropConsumeOffset(0, -1, 0);  // the item floats above its box
constexpr double IdleDuration = 3, ShowItemTime = 0.2;

// Of the speeds sideways.
std::optional<RandomAnimationInformationCache<float>> s_treasureAnimationInfoCache;

float LaunchSpeedOf(BoxRarity rarity) {
    return rarity > BoxRarity::Gold ? 11 : rarity == BoxRarity::Gold ? 8 : 5;
}
float ScaleOf(BoxRarity rarity) { return rarity >= BoxRarity::Gold ? 1.4f : 1; }

// The ray starts 3 above the position and is 20 long, so it finds terrain from 3 above down to 17
// below; otherwise there is none.
std::optional<float> GroundBelow(const glm::vec3& position) {
    const auto hit = Physics::Ray({position + RaycastOffset, {0, -1, 0}}, RaycastMaxDistance,
                                  1u << Layers::TerrainCollision);
    return hit ? std::optional(hit->Point.y) : std::nullopt;
}

}

// Two boxes in a row never land on each other.
void TreasureDropView::CacheAnimationInfo() {
    if (s_treasureAnimationInfoCache) return;
    auto& forces = s_treasureAnimationInfoCache.emplace().Entries;
    // A speed within 1 of its predecessor is drawn again: after 2.5, 3.2 is rejected while 3.6 or
    // -1 is kept. The last is also held against the first, so the row can be used in a circle.
    const auto isNear = [&](size_t a, size_t b) { return std::abs(forces[a] - forces[b]) <= 1; };
    for (size_t i = 0; i < forces.size(); ++i) {
        do forces[i] = Random::Range(1.f, 4.f) * (Random::Uniform() < 0.5 ? -1.f : 1.f);
        while ((i > 0 && isNear(i, i - 1)) || (i == forces.size() - 1 && isNear(i, 0)));
    }
}

void TreasureDropView::Drop(const Item& item, SceneObject& owner, SceneObject* ownerConsumeRoot,
                            const glm::vec3& dropPosition, Delegate<void()> consumeCompleted) {
    _owner = owner;
    _dropPosition = dropPosition;
    animator->SetEnabled(false);
    for (const auto& picture : {dropIcon, treasureBoxCloseIcon, treasureBoxOpenIcon})
        picture->SetIsShow(false);
    for (const Ref<SceneObject>& root : {rearEffectRoot, frontEffectRoot}) {
        for (SceneObject* effect : root->Children()) effect->SetActive(false);
    }
    ShowEffects(false);
    _routine.Start(*this, Run(item, ownerConsumeRoot, std::move(consumeCompleted)));
}

// The item and the root are held by value because the routine outlives the call to Drop that
// passed them.
Routine<> TreasureDropView::Run(Item item, Ref<SceneObject> consumeRoot, Delegate<void()> consumeCompleted) {
    const auto& box = Data::Master().TreasureBoxInfoTable->FindOrDefault(item.TreasureBoxVisualKitId);
    if (s_treasureAnimationInfoCache) {
        SetupDropIcon(item);
        treasureBoxCloseIcon->Setup(box.TreasureBoxCloseSpritePath);
        treasureBoxOpenIcon->Setup(box.TreasureBoxOpenSpritePath);
        // The box stays hidden until both of its pictures are there; the item's own picture is not
        // waited for.
        co_await treasureBoxCloseIcon->Handle();
        co_await treasureBoxOpenIcon->Handle();

        for (const auto& picture : {treasureBoxCloseIcon, treasureBoxOpenIcon})
            picture->Object().SetLocalScale(glm::vec3(ScaleOf(box.Rarity)));
        treasureBoxCloseIcon->SetIsShow(true);
        co_await DropAnimation({s_treasureAnimationInfoCache->Get(), LaunchSpeedOf(box.Rarity), 0});

        // A box that stays shut waits just as long and then flies itself. An opened one has hidden
        // its box by then, so only the item flies.
        const bool opens = box.ShowItem && item.ItemCategory != Types::ItemCategory::SpecialItem;
        if (opens) {
            co_await IdleAnimation(box.Rarity);
        } else {
            co_await Linger(IdleDuration);
        }
        co_await FlyTo(consumeRoot, opens ? DropConsumeOffset : glm::vec3(0));
        ReleaseIcon();
    }
    // Completion is reported even without a cache or an owner; only the sound needs the owner.
    if (_owner) Tovanel::UI::PlayUISound("TreasureOpen");
    consumeCompleted();
}

void TreasureDropView::SetupDropIcon(const Item& item) {
    const auto info =
        settings->TryGetDropItemInfo(item.ItemCategory, item.MasterItemId, item.OverwriteDropIconId);
    dropIcon->Object().SetActive(info.has_value());
    _itemRarity = info ? info->Rarity : Types::Rarity::Common;
    if (info && info->Icon) {
        dropIcon->Setup(info->Icon.Shared());
    } else if (info) {
        dropIcon->Setup(info->IconPath);
    }
    for (const Ref<Image>& aura : auraRarityEffect)
        aura->SetSprite(info ? settings->GetAuraRarityEffectSprite(_itemRarity).Shared() : nullptr);
}

void TreasureDropView::ReleaseIcon() {
    for (const auto& picture : {dropIcon, treasureBoxCloseIcon, treasureBoxOpenIcon}) picture->Release();
}

void TreasureDropView::ShowEffects(bool show) {
    rearEffectRoot->SetActive(show);
    frontEffectRoot->SetActive(show);
}

// The box grows to full size in half a second while it falls, and the first loop ends when both
// are done. On level ground a launch at 5 lands after about 0.29 seconds and finishes growing
// where it lies; one at 11 lands after about 0.57, already full size.
Routine<> TreasureDropView::DropAnimation(glm::vec3 speed) {
    glm::vec3 position = _dropPosition + glm::vec3(0, 1, 0);
    float restingHeight = _dropPosition.y + IconOffsetY, scale = 0;
    bool hasLanded = false;
    const auto show = [&] {
        Object().SetWorldPosition(position);
        SetBodyScale(scale);
        return NextFrame();
    };
    co_await show();

    while (_owner && (scale < 1 || !hasLanded)) {
        const auto delta = float(Clock::GameDelta());
        scale = std::min(scale + DropScaling * delta, 1.f);
        if (!hasLanded) {
            speed.y -= Gravity * delta;
            // The ground is sought where this step would end, before the move, so the box can turn
            // without first leaving the terrain.
            if (const std::optional<float> ground = GroundBelow(position + speed * delta)) {
                restingHeight = *ground + IconOffsetY;
            } else {
                speed.x = -speed.x;  // it turns back at an edge
            }
            position += speed * delta;
            hasLanded = position.y < restingHeight;
            position.y = std::max(position.y, restingHeight);
        }
        co_await show();
    }

    speed.y *= -DampingY;
    // Counts touches of the ground, not frames. Each keeps half the speed: a box that lands at 8
    // rises at about 4, then 2, then 1, and the third touch in this loop ends it. It no longer
    // moves sideways.
    for (int bounces = 0; _owner && bounces < MaxBounceCount;) {
        const auto delta = float(Clock::GameDelta());
        speed.y -= Gravity * delta;
        position.y += speed.y * delta;
        if (position.y < restingHeight) {
            ++bounces;
            speed.y *= -DampingY;
            position.y = restingHeight;
        }
        co_await show();
    }
}

// A box does not outstay an owner who has left for another area.
Routine<> TreasureDropView::Linger(double seconds) {
    const double end = Clock::GameTime() + seconds;
    co_await Until([&] { return !_owner || Clock::GameTime() >= end; });
}

Routine<> TreasureDropView::IdleAnimation(BoxRarity boxRarity) {
    treasureBoxCloseIcon->SetIsShow(false);
    treasureBoxOpenIcon->SetIsShow(true);
    dropIcon->SetIsShow(true);
    ShowEffects(true);
    animator->SetEnabled(true);
    animator->SetInt(Platform::Id("rarity"), int32_t(boxRarity));
    animator->SetTrigger(Platform::Id("show"));
    co_await NextFrame();
    co_await Linger(ShowItemTime);
    // Linger may have returned because the owner left, so the owner is asked for again before the
    // event goes out.
    if (_owner && _itemRarity >= Types::Rarity::Platinum)
        Foundation::EventBus::Post(Tovanel::Events::GetRainbowRarityDropItemEvent{});
    co_await Linger(IdleDuration - ShowItemTime);
    animator->SetEnabled(false);
    ShowEffects(false);
    treasureBoxOpenIcon->SetIsShow(false);
}

}
