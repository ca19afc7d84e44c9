/*
 * Plays a unit's skills on its view: charges, skills, food and cancelling, along with the enchant
 * effects and summons that are held back for them. The Do methods only append coroutines, which
 * run over many frames, so the sequences ask again after their waits whether the model can still
 * act. _presentation holds the callbacks and targets of the running skill, and
 * ListenToPresentation ties it to the events of the view. FinishPresentation empties it before
 * reporting the end, so a second caller finds nothing left to tell.
 */
#include <limits>

#include "assets/AssetSystem.h"
#include "data/events/GameEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Weapons.h"
#include "foundation/EventBus.h"
#include "network/GameTime.h"
#include "network/ServerTime.h"
#include "platform/core/Waits.h"
#include "world/mediators/Asking.h"
#include "world/units/actions/UnitViewHandler.h"
#include "world/views/equipment/LegacyWeapon.h"
#include "world/views/skills/FoodSkill.h"
#include "world/views/skills/MissileSkill.h"

namespace World {

namespace {

using Tovanel::Events::ActionGaugeStartEvent;

constexpr double FoodTimeOut = 5;  // real seconds

// In milliseconds, like the server times it is added to.
int64_t Latency() { return Need(App::GameTime::Get(true)).Latency(); }

const Data::WeaponTable::Weapon* FindWeapon(std::optional<int32_t> masterWeaponId) {
    return masterWeaponId ? Data::Master().WeaponTable->Find(*masterWeaponId) : nullptr;
}

// A weapon is held up for its fatal skill.
bool NeedShowWeapon(std::optional<int32_t> masterWeaponId, int32_t masterSkillId) {
    const auto* const weapon = FindWeapon(masterWeaponId);
    return weapon && weapon->FatalSkillId == masterSkillId;
}

// Empty if there are no visuals or the kit is not among them, which callers must tell apart from a
// duration of zero.
template <class Visuals>
std::optional<double> DurationIn(const Visuals* visuals, int32_t visualKitId) {
    if (!visuals) return {};
    for (const auto& skill : visuals->SkillDurations) {
        if (skill.SkillVisualKitId == visualKitId) return skill.Duration;
    }
    return {};
}

}

// What an earlier skill still holds back comes with this one.
void UnitViewHandler::AppendPresentation(Routine<> routine) {
    // The flags make the emit and spawn sequences that already wait give up, while the lists keep
    // their entries. With |= a request that no sequence has taken up yet survives a further skill
    // that finds the lists empty. Summons kept this way appear at the next impact or at the end of
    // the presentation.
    if (HasTask()) {
        _cancelEnchantEmitSequence |= !_enchantToEmitInfos.empty();
        _cancelSummonSequence |= !_summonInfos.empty();
    }
    AppendAction(std::move(routine));
}

// Appended even without an active model, unlike a charge: the sequence then skips the show but
// still reports start and end.
void UnitViewHandler::DoSkillAction(StartSkillActionInfo action, Callback started) {
    AppendPresentation(SkillActionSequence(std::move(action), std::move(started)));
}

void UnitViewHandler::DoFoodAction(StartFoodSkillActionInfo action, Callback started) {
    AppendPresentation(FoodSequence(std::move(action), std::move(started)));
}

void UnitViewHandler::DoChargeAction(ChargeSkillInfo charge, Callback changeWeapon) {
    if (IsActiveModel()) AppendAction(ChargeSequence(std::move(charge), std::move(changeWeapon)));
}

void UnitViewHandler::DoCancelSkill(Callback cancelled) {
    if (IsActiveModel()) AppendAction(CancelSkillSequence(std::move(cancelled)));
}

void UnitViewHandler::CancelSkill() {
    if (IsActiveModel() && (_view->IsChannelling || _view->GetSkillExecutor().IsActive()))
        _view->CancelCurrentSkill();
}

// The callback is called even if there was no skill to cancel.
Routine<> UnitViewHandler::CancelSkillSequence(Callback cancelled) {
    CancelSkill();
    cancelled();
    co_return;
}

bool UnitViewHandler::CanAct() const { return IsActiveModel() && _view->IsInCombat() && !_view->IsDead(); }

// False also when no weapon is asked for, the model is gone or the hand is empty, so waits for the
// right weapon end in those cases too.
bool UnitViewHandler::HoldsAnotherWeapon(std::optional<int32_t> masterWeaponId) const {
    return masterWeaponId && IsActiveModel() && _view->CurrentWeapon() &&
           _view->CurrentWeapon()->ID != *masterWeaponId;
}

// Without a weapon id the skill is taken for a creature's own and looked up in the creature's
// visuals. An unknown weapon gives no duration.
std::optional<double> UnitViewHandler::SkillDuration(std::optional<int32_t> masterWeaponId,
                                                     int32_t visualKitId) const {
    if (!masterWeaponId) return DurationIn(CreatureVisualData(), visualKitId);
    const auto* const weapon = FindWeapon(masterWeaponId);
    if (!weapon) return {};
    return DurationIn(Data::Master().WeaponInfoTable->Find(weapon->DisplayInfoId), visualKitId);
}

Routine<> UnitViewHandler::ChargeSequence(ChargeSkillInfo charge, Callback changeWeapon) {
    // A charge counts as over one latency early: with 80 ms, one that ends at 10000 is over from
    // 9920.
    const auto isOver = [&] { return charge.ChargeEndTime <= App::ServerNow() + Latency(); };
    if (changeWeapon && HoldsAnotherWeapon(charge.MasterWeaponId)) {
        changeWeapon();
        co_await Until([&] { return isOver() || !HoldsAnotherWeapon(charge.MasterWeaponId); });
    }
    if (isOver() || !IsActiveModel()) co_return;
    _view->SetRunning(false);
    // Checked after the running has stopped, so a charge without a look of its own (a negative
    // kit) still halts the unit.
    if (charge.SkillVisualKitId < 0 || _isDead || _isStun || !IsInCombat() || !_view->IsInCombat()) co_return;
    _view->ActivateSkill(charge.MasterSkillId, charge.SkillVisualKitId, true,
                         NeedShowWeapon(charge.MasterWeaponId, charge.MasterSkillId));
}

Routine<> UnitViewHandler::SkillActionSequence(StartSkillActionInfo action, Callback started) {
    // Filled before the first wait, so that each way out below can report through
    // FinishPresentation.
    _presentation = {action.SkillTargetInfo, std::move(started), action.SkillImpactStartedCallback,
                     action.SkillActionFinishedCallback};
    const int64_t endTime = action.SkillActionEndTime;
    co_await CancelEmotionSequence();
    if (!CanAct() || action.SkillVisualKitId < 0) co_return SkipPresentation();

    // The charge has sent for the weapon.
    const int64_t waitBegan = App::ServerNow();
    // Bounded by the end of the skill, as the weapon may never come. The time spent here counts as
    // lost below, together with the latency.
    co_await Until([&] { return App::ServerNow() >= endTime || !HoldsAnotherWeapon(action.MasterWeaponId); });
    const int64_t now = App::ServerNow(), lost = now - waitBegan + Latency();

    std::optional<double> duration = SkillDuration(action.MasterWeaponId, action.SkillVisualKitId);
    // Stretched to the time that the server leaves: a skill of 1.5 s with 2 s to go counts as 2 s.
    // It is never shortened, which is what lets the next check find the late ones.
    if (duration) duration = std::max(*duration, double(endTime - now) / 1000);
    const int64_t milliseconds = std::llround(duration.value_or(0) * 1000);
    // Late means that the skill is longer than what remains plus what was lost. With 1500 ms of
    // skill, 1000 left and 200 lost, 1500 > 1200 and it is skipped; with 600 lost it still plays.
    // The player's own skills are never dropped for this.
    const bool isLate = duration && !_isPlayer && milliseconds > endTime - now + lost;
    // CanAct is asked a second time because the unit may have died, left combat or lost its model
    // during the wait. Only characters are refused for holding the wrong weapon.
    if (isLate || !CanAct() || (_view->IsCharacter() && HoldsAnotherWeapon(action.MasterWeaponId)))
        co_return SkipPresentation();

    _view->SetRunning(false);
    StandReady();
    // ChargeSequence may have activated this skill already. Then it only needs to be cast, and
    // listening starts before the cast so that its events are not missed.
    if (_view->IsActivatingSkill(action.MasterSkillId, action.SkillVisualKitId)) {
        ListenToPresentation();
        _view->GetSkillExecutor().Cast();
    } else {
        _view->ActivateSkill(action.MasterSkillId, action.SkillVisualKitId, false,
                             NeedShowWeapon(action.MasterWeaponId, action.MasterSkillId),
                             Bind<&UnitViewHandler::ListenToPresentation>(this));
    }
    // Taken out before the call, so that FinishPresentation does not report the start again.
    std::exchange(_presentation.Started, {})();
    if (_isPlayer && duration)
        Foundation::EventBus::Post(ActionGaugeStartEvent{now, now + milliseconds + 2 * lost});

    // Twice the duration, so 3 s of real time for a skill of 1.5 s. Without a duration only the
    // end of the presentation ends the wait.
    const double timeOut = duration ? Clock::RealTime() + 2 * *duration : std::numeric_limits<double>::max();
    // OnImpactStateStarted and the end listener run during this wait.
    co_await Until([&] { return !IsPresenting() || Clock::RealTime() >= timeOut; });
    // One that ran out of time, was cancelled or has no look on this view has not told of its end.
    const bool isCutShort = bool(_presentation.Targets);
    FinishPresentation();
    // Comes after FinishPresentation, which has emptied _presentation: an end reported by the
    // cancelling finds nothing to report twice.
    if (isCutShort) CancelSkill();
    // The player's sequence lasts until the server's end of the skill even if the show was
    // shorter, unless the view goes or the time runs out.
    if (_isPlayer)
        co_await Until([&] { return !_view || App::ServerNow() >= endTime || Clock::RealTime() >= timeOut; });
    if (_cancelEnchantEmitSequence) _enchantToEmitInfos.clear();
}

Routine<> UnitViewHandler::FoodSequence(StartFoodSkillActionInfo action, Callback started) {
    _presentation = {action.SkillTargetInfo, std::move(started), action.SkillImpactStartedCallback,
                     action.SkillActionFinishedCallback};
    const auto* const data = FindEmotionKitData(action.EmotionVisualKitId);
    if (!data) co_return;
    EmotionHandle kit = Foundation::AssetSystem::LoadAssetAsync<EmotionKit>(data->EmotionKitPath);
    // The kit is loaded before the running emotion is cancelled, so a failed load leaves that
    // emotion alone.
    co_await *kit;
    if (!kit.HasSucceeded()) co_return;
    co_await CancelEmotionSequence();
    if (!IsActiveModel()) co_return;

    PlayEmote(std::move(kit), true);
    ListenToPresentation();
    std::exchange(_presentation.Started, {})();
    // Eaten and thrown food are separate skill classes; the one that is current gets the id, and
    // the other cast yields null.
    if (auto* meal = dynamic_cast<FoodSkill*>(_view->CurrentSkill()))
        meal->SetMasterFoodId(action.MasterFoodId);
    if (auto* thrown = dynamic_cast<MissileFoodSkill*>(_view->CurrentSkill()))
        thrown->SetMasterFoodId(action.MasterFoodId);
    if (_isPlayer && data->EmotionDuration > 0)
        Foundation::EventBus::Post(ActionGaugeStartEvent{
            App::ServerNow(), App::ServerNow() + int64_t(data->EmotionDuration * 1000)});

    // Ends early when the view drops the targets or the model goes. After the time-out an executor
    // that is still active is stopped by hand.
    const bool hasEnded = co_await HappensInTime([this] { return !IsPresenting(); }, FoodTimeOut);
    FinishPresentation();
    if (!hasEnded && IsActiveModel() && _view->GetSkillExecutor().IsActive()) _view->StopEmote();
    _enchantToEmitInfos.clear();
}

// The first blow of a fight may come together with the joining, or with one that he takes himself. Its
// effects would not wait for the swing.
void UnitViewHandler::StandReady() {
    using enum UnitControllerState;
    // Any other state is left as it is, so a swing or a combat stance that has begun is not
    // interrupted.
    constexpr UnitControllerState unready[] = {Idle, Walk, DrawWeapon, Damage};
    if (std::ranges::none_of(unready,
                             [this](UnitControllerState state) { return _view->CurrentStateIs(state); }))
        return;
    if (_view->MainWeapon()) _view->DrawWeapon();
    _view->PlayState(CombatIdle);
}

// For a skill that cannot be shown: whoever waits for its callbacks still gets them. Reporting
// comes first so that the cancelling cannot report again.
void UnitViewHandler::SkipPresentation() {
    FinishPresentation();
    CancelSkill();
}

void UnitViewHandler::ListenToPresentation() {
    // Targets must not be null while presenting: IsPresenting compares this very pointer with the
    // one the view holds, and a null would read as ended.
    if (!_presentation.Targets) _presentation.Targets = std::make_shared<SkillTargetInfo>();
    _view->SkillTargetInfo = _presentation.Targets;
    _presentation.HearsImpact =
        _view->ImpactStateStarted.Add(Bind<&UnitViewHandler::OnImpactStateStarted>(this));
    _presentation.HearsEnd =
        _view->SkillFinished.Add([this](const std::shared_ptr<SkillTargetInfo>&) { FinishPresentation(); });
}

// The view forgets the targets when their skill ends, in whatever way.
bool UnitViewHandler::IsPresenting() const {
    return IsActiveModel() && _presentation.Targets && _view->SkillTargetInfo == _presentation.Targets;
}

void UnitViewHandler::OnImpactStateStarted(const SkillTargetInfo::TargetInfo& target) {
    _presentation.ImpactStarted(target);
    SpawnAllSummon();
}

void UnitViewHandler::FinishPresentation() {
    // Moved out before the callbacks run, so that a callback which starts or ends a presentation
    // meets an empty one and its changes are not overwritten.
    const Presentation ended = std::exchange(_presentation, {});
    // Nothing was begun, or it has been reported already.
    if (!ended.Started && !ended.Finished) return;
    ended.Started();
    ended.Finished(ended.Targets);
    SpawnAllSummon();
}

void UnitViewHandler::AddEnchantToEmit(const EnchantEmitInfo& emitInfo) {
    // With no task running there is no skill to wait for, so the effect shows at once.
    if (!HasTask()) return emitInfo.EmitImmediatelyCallback();
    _enchantToEmitInfos.push_back(emitInfo);
    AppendTask(EnchantEmitSequence());
}

Routine<> UnitViewHandler::EnchantEmitSequence() {
    co_await Frames(2);
    if (std::exchange(_cancelEnchantEmitSequence, false)) co_return;
    // The list is swapped for an empty one first, so callbacks may add entries safely. Each added
    // effect starts its own sequence; the first to get here emits them all and the others find
    // nothing.
    for (const EnchantEmitInfo& info : std::exchange(_enchantToEmitInfos, {})) info.EmitImmediatelyCallback();
}

void UnitViewHandler::AddSummonToSpawn(const SummonAppearBySkillInfo& info) {
    if (!HasTask()) return info.SpawnSummon();
    _summonInfos.push_back(info);
    AppendTask(SpawnSummonSequence());
}

Routine<> UnitViewHandler::SpawnSummonSequence() {
    co_await Frames(2);
    // The flag is cleared by the sequence that obeys it, so one request stops one sequence.
    if (!std::exchange(_cancelSummonSequence, false)) SpawnAllSummon();
}

void UnitViewHandler::SpawnAllSummon() {
    for (const SummonAppearBySkillInfo& info : std::exchange(_summonInfos, {})) info.SpawnSummon();
}

}
