/*
 * Turns hits and enchantment ticks into texts over units, unless the unit is hidden or in a closed
 * fight that is not the player's. Every text passes through ShowCombatText, which takes one from
 * the hidden stacks or the factory's ring, makes room for it and places it. A shown text stands in
 * the active list until its view reports that it has hidden, and then moves to the stack of its
 * kind. Display order is set later, in Update, and a teleport clears the list.
 */
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "platform/drawing/Camera.h"
#include "platform/frame/Random.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldObjects.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/EnchantEffectSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/hud/CombatTextFactory.h"
#include "world/views/LegacyUnit.h"

namespace World {

namespace {

using Types::EnchantEffect;
using Types::SkillEffectType;

// Of the AdditionalInfoBitflag of a hit, and of an enchantment.
constexpr int32_t ReachedLimit = 2 | 4, HitWeakness = 16;
constexpr int32_t WasGuarded = 4;

constexpr int32_t FirstDisplayOrder = 10000;

constexpr std::pair<SkillEffectType, CombatTextType> s_hitTexts[] = {
    {SkillEffectType::Damage, CombatTextType::Damage},
    {SkillEffectType::Healing, CombatTextType::Heal},
    {SkillEffectType::MpHeal, CombatTextType::MpRecovery},
    {SkillEffectType::CriticalDamage, CombatTextType::CriticalDamage},
    {SkillEffectType::OverCriticalDamage, CombatTextType::OverCriticalDamage},
    {SkillEffectType::CriticalHealing, CombatTextType::CriticalHeal},
    {SkillEffectType::OverCriticalHealing, CombatTextType::OverCriticalHeal},
    {SkillEffectType::Miss, CombatTextType::Miss},
    {SkillEffectType::Guard, CombatTextType::Guard},
};

constexpr std::pair<EnchantEffect, CombatTextType> s_tickTexts[] = {
    {EnchantEffect::Dot, CombatTextType::DamageOverTime}, {EnchantEffect::Poison, CombatTextType::Poison},
    {EnchantEffect::Burn, CombatTextType::Burn},          {EnchantEffect::HpHeal, CombatTextType::HpRegen},
    {EnchantEffect::HpRegen, CombatTextType::HpRegen},    {EnchantEffect::MpHeal, CombatTextType::MpRegen},
    {EnchantEffect::MpRegen, CombatTextType::MpRegen},
};

// An effect without a row gives None, which ShowCombatText drops without a word, so a new effect
// shows nothing until it has a row.
template <class Effect, size_t count>
CombatTextType TextOf(const std::pair<Effect, CombatTextType> (&table)[count], Effect effect) {
    const auto* const row = std::ranges::find(table, effect, &std::pair<Effect, CombatTextType>::first);
    return row == std::end(table) ? CombatTextType::None : row->second;
}

// Either of the two limit bits is enough, and both styles can hold at once: flags of 18, which are
// 16 and 2, give Limit and Weak.
CombatTextStyle StyleOf(int32_t flags) {
    using enum CombatTextStyle;
    return (flags & ReachedLimit ? Limit : None) | (flags & HitWeakness ? Weak : None);
}

// Lets numbers and words pop up over units: for the hits of skills, and for the ticks of enchantments.
class CombatTextSpawnEngine : public Engine,
                              public Steps<EnchantEffectInfo, SkillHitEffectInfo, TeleportInformation> {
  public:
    using Engine::Engine;

    void Step(EnchantEffectInfo& tick, int) override {
        if (CheckShowCombatTextCondition(tick.UnitId))
            ShowCombatText(tick.UnitId, TextOf(s_tickTexts, tick.EffectType),
                           std::to_string(tick.EffectAmount));
    }

    void Step(SkillHitEffectInfo& hit, int) override {
        const size_t count = hit.HitEffects.size() + hit.EnchantEffects.size();
        if (count == 0 || !CheckShowCombatTextCondition(hit.UnitId)) return;
        // A single effect appears at once; only several need a task to spread them over time.
        if (count == 1) return ShowEffect(hit, 0);
        // The routine takes its own copy of the hit, as it goes on reading it over later frames,
        // when this reference may no longer hold.
        StartTask(SpawnMultiHitTexts(hit));
    }

    void Step(TeleportInformation& teleport, int) override {
        while (!_activeNodeList.empty()) Hide(_activeNodeList.back());
        // Elsewhere than in a town the texts are only hidden, and stay ready for use.
        if (!Data::Master().CommonParametersTable->IsTownAreaId(teleport.NextMasterAreaId)) return;
        // The stacks refer to texts of the rings. They are emptied along with them, or Acquire
        // would hand out destroyed ones.
        _inactiveStacks.clear();
        _combatTextFactory.ClearAll();
    }

    // Newer ones over older ones.
    void Update() override {
        // However many texts came since the last update, the list is numbered once. It runs from
        // oldest to newest, so the newest gets the highest order.
        if (!std::exchange(_needsArranging, false)) return;
        int32_t order = FirstDisplayOrder;
        for (const Ref<CombatTextNode>& node : _activeNodeList) node->View().SetDisplayOrder(order++);
    }

    void OnLowMemory() override { _combatTextFactory.ClearInactiveInstances(_inactiveStacks); }

  private:
    // Empty for a unit that has no battle status or is not in combat, so that an old SkirmishId is
    // not taken for a present fight.
    std::optional<int64_t> SkirmishOf(int64_t unitId) const {
        const auto* const status = nodesDB.TryQueryNode<BattleStatusCombatNode>(unitId);
        return status && status->Combat->IsInCombat ? std::optional(status->Combat->SkirmishId)
                                                    : std::nullopt;
    }

    // A player in a closed fight is spared the numbers of the fights around it.
    bool CheckShowCombatTextCondition(int64_t unitId) const {
        const std::optional<int64_t> own = SkirmishOf(PlayerId()), theirs = SkirmishOf(unitId);
        // Only two different fights can hide a text. With the player in 7 and the unit in 9 the
        // member limit of 7 decides; with either of them out of combat the text is shown.
        if (!own || !theirs || own == theirs) return true;
        const auto* const node = nodesDB.TryQueryNode<SkirmishNode>(*own);
        return !node || !node->Skirmish->HasMemberLimit();
    }

    // The more hits, the faster they follow each other.
    Routine<> SpawnMultiHitTexts(SkillHitEffectInfo hit) {
        // Five hits come about 0.135 seconds apart, and from about 25 on the floor of 0.03 holds.
        // Enchantments take their turns too but do not shorten the interval.
        const double interval = std::max(0.1618 - 0.005272 * double(hit.HitEffects.size()), 0.03);
        for (size_t i = 0; i < hit.HitEffects.size() + hit.EnchantEffects.size(); ++i) {
            // Looked up again in every round, because the unit can vanish or start to despawn
            // during the wait.
            const auto* const unit = nodesDB.TryQueryNode<SkillExecutableNode>(hit.UnitId);
            if (!unit || unit->UnitView->UnitView->CurrentStateIs(UnitControllerState::Despawn)) co_return;
            ShowEffect(hit, i);
            co_await Seconds(interval);
        }
    }

    // The hits are counted first, then the enchantments.
    void ShowEffect(const SkillHitEffectInfo& hit, size_t index) {
        // With three hits, index 3 is the first enchantment. One that was not guarded shows
        // nothing, yet still takes up its interval.
        if (index >= hit.HitEffects.size()) {
            if (hit.EnchantEffects[index - hit.HitEffects.size()].AdditionalInfoBitflag & WasGuarded)
                ShowCombatText(hit.UnitId, CombatTextType::Guard, "");
            return;
        }
        const Types::GmclSkillEffectInfo& effect = hit.HitEffects[index];
        if (effect.EffectType >= SkillEffectType::Revive)
            return Log::Error(Format("Do not implement SkillEffectType<{0}>", effect.EffectType));
        ShowCombatText(hit.UnitId, TextOf(s_hitTexts, effect.EffectType), std::to_string(effect.EffectAmount),
                       StyleOf(effect.AdditionalInfoBitflag));
    }

    void ShowCombatText(int64_t unitId, CombatTextType type, const std::string& text,
                        CombatTextStyle style = {}) {
        const auto* const unit = nodesDB.TryQueryNode<SkillExecutableNode>(unitId);
        if (type == CombatTextType::None || !unit || !unit->Visible->IsVisible) return;
        // Taken only after the checks above, so that a text nobody would see does not use up a
        // turn of the ring.
        const Ref<CombatTextNode> node = Acquire(type);
        if (!node) return;
        // The ring may have given one that is still shown.
        std::erase(_activeNodeList, node);
        // At a limit of 3 with three shown, the oldest goes before the new one is added. The check
        // for an empty list keeps front() valid at a limit of 0, where one text is still shown.
        if (!_activeNodeList.empty() &&
            std::ssize(_activeNodeList) >= _combatTextFactory.MaxCombatTextOnScreen())
            Hide(_activeNodeList.front());
        _activeNodeList.push_back(node);
        ICombatTextView& view = node->View();
        // Set once for each view, as texts are used again and again. WhileAlive ties the call to
        // this engine, which a text may outlast.
        if (!view.NotifyHide) view.NotifyHide = WhileAlive(*this, [this, node] { Deactivate(node); });
        view.Show(unit->Transform->Position() + glm::vec3(NextOffset(*unit, type), 0), text, style);
        // Set even when a text is used again, since it has moved to the end of the list.
        _needsArranging = true;
    }

    Ref<CombatTextNode> Acquire(CombatTextType type) {
        std::vector<Ref<CombatTextNode>>& hidden = _inactiveStacks[type];
        // The ring still holds the texts that lie in the stacks. Turning to it only when the stack
        // of this kind is empty keeps it from giving out a text that is also waiting there.
        if (hidden.empty()) return _combatTextFactory.TryBuildCombatText(type);
        const Ref<CombatTextNode> node = hidden.back();
        hidden.pop_back();
        return node;
    }

    // Takes the reference by value: callers pass the list's own front or back, which the erasing
    // would change under it. The view is hidden before that, so that a notice sent at once still
    // finds the text in the list and stacks it.
    void Hide(Ref<CombatTextNode> node) {
        if (!node->IsGone()) node->View().Hide();
        std::erase(_activeNodeList, node);
    }

    void Deactivate(Ref<CombatTextNode> node) {
        // Only a text that was still active is stacked, so a second notice cannot put it there
        // twice.
        if (std::erase(_activeNodeList, node) > 0) _inactiveStacks[node->View().TextType()].push_back(node);
    }

    bool IsOnLeftHalf(const SkillExecutableNode& unit) const {
        // Without a camera the unit counts as being on the left.
        const auto* const camera = nodesDB.TryGetSingletonNode<CameraNode>();
        return !camera ||
               camera->ThirdPersonCamera->RenderCamera->ToViewport(unit.Transform->Position()).x < 0.5f;
    }

    // Texts lean to the middle of the screen. Heals fan out sideways, and misses wander up and down.
    glm::vec2 NextOffset(const SkillExecutableNode& unit, CombatTextType type) {
        const float height = unit.ViewScale->ViewScale.y;
        const float half = unit.ViewScale->ViewScale.x / 2, quarter = half / 2;
        const bool left = IsOnLeftHalf(unit);
        // At a width of 2, half is 1 and quarter 0.5. Damage then falls between -0.5 and 1 on the
        // left half of the screen, and between -1 and 0.5 on the right.
        const float near = left ? half : quarter, far = left ? quarter : half, side = left ? 1.f : -1.f;
        switch (type) {
            using enum CombatTextType;
            case Damage:
            case CriticalDamage:
            case OverCriticalDamage:
                return {Random::Range(-far, near), Random::Range(0.f, height)};
            case Heal:
            case CriticalHeal:
            case OverCriticalHeal:
                return {near * NextHealSpread(), 0.75f * height};
            case MpRecovery:
                return {0, 0.5f * height};
            case Miss:
                // The wandering part stays within 0.3 either way, so misses appear between about
                // 0.2 and 0.8 of the height.
                return {side * Random::Range(0.6f, 0.8f) * quarter, height * (NextMissHeight() + 0.5f)};
            case Guard:
                return {side * quarter, 0.25f * height};
            default:
                return {side * Random::Range(0.5f, 1.f) * half, Random::Range(0.f, height)};
        }
    }

    float NextHealSpread() {
        // Returns the present value and stores the next: 0, 0.1, 0.2 and so on, back to 0 once it
        // would pass 1. All units share this one row.
        const float next = _healTextSpawnInterval + 0.1f;
        return std::exchange(_healTextSpawnInterval, next > 1 ? 0.f : next);
    }

    float NextMissHeight() {
        // Goes down by 0.1 or up by 0.15 and starts again from 0 beyond 0.3 either way: 0.05 can
        // rise to 0.2, but the next rise would give 0.35 and so stores 0.
        const float next = _missTextSpawnInterval + (Random::Range(0, 5) < 3 ? -0.1f : 0.15f);
        return std::exchange(_missTextSpawnInterval, std::abs(next) > 0.3f ? 0.f : next);
    }

    CombatTextFactory& _combatTextFactory = Get<CombatTextFactory>();
    std::vector<Ref<CombatTextNode>> _activeNodeList;  // the oldest first
    CombatTextFactory::Stacks _inactiveStacks;
    bool _needsArranging = false;
    float _healTextSpawnInterval = 0, _missTextSpawnInterval = 0;
};

ENGINE(CombatTextSpawnEngine);

}

}
