/*
 * Runs the two harvest displays over the world: balloons for what was obtained, and the gauge of
 * the tool in use. The balloon view keeps a queue that a single routine works off, one animation
 * at a time. The gauge view loads the tool's picture, fades in, and then reads the tool again at
 * each update until it is hidden.
 */
#include "world/hud/overhead/HarvestViews.h"

#include "data/masterdata/Foods.h"
#include "data/masterdata/Icons.h"
#include "data/masterdata/MasterDataTable.h"
#include "network/ServerTime.h"
#include "platform/core/Format.h"
#include "platform/core/Id.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "ui/cards/UiCommonText.h"
#include "ui/framework/UISound.h"

namespace World {

COMPONENT(HeadUpDisplayHarvestBalloonView);
COMPONENT(HeadUpDisplayHarvestGaugeView);

namespace {

// Seconds for a whole fade.
constexpr double FadeSpeed = 0.5;
constexpr int32_t SecondsText = 10000060, MinutesText = 10000061;

struct BalloonInfo {
    std::string IconPath;
    int32_t ObtainedAmount;
    Types::Rarity Rarity;
};

std::vector<BalloonInfo> BalloonsOf(const HarvestObtainedItemInfo& info) {
    std::vector<BalloonInfo> balloons;
    for (const auto& material : info.FoodMaterialInfos) {
        // A material without a master row is logged and left out, and the others still get their
        // balloons.
        if (const auto* const row =
                Data::Master().ExcelFoodMaterialTable->Find(material.MasterFoodMaterialId)) {
            balloons.push_back({row->Icon, material.ObtainedAmount, row->Rarity});
        } else {
            Log::Error(
                Format("Not found FoodMaterial from ExcelFoodMaterialTable : MasterFoodMaterialId <{0}>",
                       material.MasterFoodMaterialId));
        }
    }
    return balloons;
}

const char* StateOf(const BalloonInfo& balloon) {
    using enum Types::Rarity;
    // The amount is tested before the rarity, so a Platinum material with an amount of 0 still
    // plays the Max state.
    if (balloon.ObtainedAmount < 1) return "GatherGetEffect_Max";
    if (balloon.Rarity == Platinum || balloon.Rarity == Rainbow) return "GatherGetEffect_SuperRare";
    return balloon.Rarity == Gold ? "GatherGetEffect_Rea" : "GatherGetEffect_Normal";
}

}

void HeadUpDisplayHarvestBalloonView::Show(const HarvestObtainedItemInfo& obtainedItemInfo) {
    _queue.push_back(obtainedItemInfo);
    // A routine that is already running takes the new entry in its own loop, and a second one
    // would play on the same animator.
    if (!_popups.Running()) _popups.Start(*this, ShowQueued());
}

// Taken from its character in the middle, it must not go on over the next.
void HeadUpDisplayHarvestBalloonView::OnDisabled() {
    _queue.clear();
    _popups.Stop();
}

Routine<> HeadUpDisplayHarvestBalloonView::ShowQueued() {
    while (!_queue.empty()) {
        // The entry leaves the queue before the wait, because Show and OnDisabled can change the
        // queue while the popup plays.
        HarvestObtainedItemInfo next = std::move(_queue.front());
        _queue.pop_front();
        co_await Popup(std::move(next));
    }
    // The call goes through a copy, so the receiver can replace or clear OnShowCompleted while it
    // runs.
    if (const auto completed = OnShowCompleted) completed();
}

Routine<> HeadUpDisplayHarvestBalloonView::Popup(HarvestObtainedItemInfo info) {
    const std::vector<BalloonInfo> balloons = BalloonsOf(info);
    // With no material to show, the Blank state plays once without icon, shine or sound, and the
    // loop below has nothing to do.
    if (balloons.empty()) {
        co_await Play("GatherGetEffect_Blank", false);
    } else {
        Tovanel::UI::PlayUISound("CollectGet");
    }
    for (const BalloonInfo& balloon : balloons) {
        _animator->Object().SetActive(false);
        _icon->Setup(balloon.IconPath);
        // The animator's object stays off until the icon has loaded, so the balloon does not open
        // with the picture of the one before.
        if (_icon->Handle().IsValid()) co_await _icon->Handle();
        if (balloon.ObtainedAmount >= 1) _counterText->SetText(std::to_string(balloon.ObtainedAmount));
        co_await Play(StateOf(balloon), true);
    }
}

Routine<> HeadUpDisplayHarvestBalloonView::Play(const char* state, bool showsImage) {
    _animator->Object().SetActive(true);
    _icon->SetIsShow(showsImage);
    _shineEffect->SetActive(showsImage);
    _animator->Play(Id(state));
    co_await Seconds(_animator->StateLength());
    _animator->Object().SetActive(false);
}

void HeadUpDisplayHarvestGaugeView::Show(SceneObject& target, Tool harvestTool) {
    Object().AttachAt(target);
    Object().SetActive(true);
    // The same tool shown again keeps its picture and alpha. After Hide, which lets go of
    // _harvestTool, even the same tool comes in here and fades in anew.
    if (harvestTool != _harvestTool) {
        // A fade-out from Hide may still be running, and its completion would switch off and
        // detach the gauge that is being shown.
        _fade.Kill();
        _gaugeGroup->SetAlpha(0);
        const auto* const visual = Data::Master().CollectToolDefTable->Find(harvestTool->VisualKitId);
        if (!visual)
            return Log::Error(Format("採取ツールビジュアルデータ<{0}>が見つかりません。",
                                     harvestTool->MasterHarvestToolId));
        _toolImage->Setup(visual->IconPath);
        _loading.Start(*this, FadeInWithTool());
    }
    _harvestTool = harvestTool;
    UpdateGauge(std::move(harvestTool));
}

Routine<> HeadUpDisplayHarvestGaugeView::FadeInWithTool() {
    // The group stays at alpha 0 until the picture is there.
    if (_toolImage->Handle().IsValid()) co_await _toolImage->Handle();
    _fade = FadeTo(1);
}

void HeadUpDisplayHarvestGaugeView::Hide(bool hideImmediate) {
    // Only _harvestTool is let go. The bar reads _gaugedTool and keeps its fill during the
    // fade-out, while the countdown goes away with the next update.
    _harvestTool.reset();
    _loading.Stop();
    // The fade in progress must end first, or two would drive the same alpha.
    _fade.Kill();
    if (!hideImmediate && IsActiveAndEnabled()) {
        // When the fade is done, the second call takes the immediate path, which switches the
        // object off and takes it from its target.
        _fade = FadeTo(0).OnComplete([this] { Hide(true); });
        return;
    }
    Object().SetActive(false);
    Object().SetParent(nullptr, Keep::Local);
}

// The time shrinks with the way left: from alpha 0.4 to 1 it takes 0.6 * 0.5 = 0.3 seconds, so a
// fade turned back halfway keeps its pace.
ValueAnimation<float> HeadUpDisplayHarvestGaugeView::FadeTo(float alpha) {
    return Animate([this] { return _gaugeGroup->Alpha(); }, [this](float now) { _gaugeGroup->SetAlpha(now); },
                   alpha, std::abs(alpha - _gaugeGroup->Alpha()) * FadeSpeed)
        .Target(this);
}

void HeadUpDisplayHarvestGaugeView::UpdateGauge(Tool harvestTool) {
    _gaugedTool = std::move(harvestTool);
    OnUpdate();
}

// A tool recovers by the clock, and nobody tells.
void HeadUpDisplayHarvestGaugeView::OnUpdate() {
    if (_gaugedTool) {
        // A tool whose MaxDurability is below one has no meaningful rate and shows a full bar.
        const bool isFull = _gaugedTool->MaxDurability < 1 || _gaugedTool->IsMaxDurability();
        _durabilityBar->SetFill(isFull ? 1 : _gaugedTool->CurrentDurabilityRate());
    }
    UpdateCountdown();
}

void HeadUpDisplayHarvestGaugeView::UpdateCountdown() {
    const std::optional<int64_t> recoveredAt =
        _harvestTool && !_harvestTool->IsMaxDurability() ? _harvestTool->NextRecoveredAt() : std::nullopt;
    // The division cuts toward zero, so a time passed by less than a second still counts as 0
    // seconds.
    const int64_t seconds = recoveredAt ? (*recoveredAt - App::ServerNow()) / 1000 : 0;
    // Once the time is further past, the countdown keeps its last text until the tool names a new
    // time or is full.
    if (seconds < 0) return;
    _countdown->SetActive(recoveredAt.has_value());
    if (!recoveredAt) return;
    // Whole minutes are cut, not rounded: 59 shows 59 seconds, and both 60 and 119 show 1 minute.
    _counterText->SetText(std::to_string(seconds < 60 ? seconds : seconds / 60));
    _timeUnitText->SetText(Tovanel::UI::UiCommonText::Reference(seconds < 60 ? SecondsText : MinutesText));
}

}
