/*
 * Turns taps on the field into at most one reserved command each. A tap is tried in a fixed order
 * on units, on the surroundings of the present target, on persons, on the ground and at last on
 * the sky, and the first that yields a command wins. Tapping a person also remembers him in
 * _addressed, and Update lets him speak once the player's commands are done and he is near enough.
 * Apart from taps, a quest button gives a walk, and leaving a skirmish puts the weapon away.
 */
#include <cmath>
#include <limits>

#include "data/events/GameEvents.h"
#include "data/sound/SoundManager.h"
#include "foundation/EventBus.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/core/VectorRules.h"
#include "platform/frame/Clock.h"
#include "platform/navigation/NavigationAgent.h"
#include "platform/navigation/NavigationSurface.h"
#include "platform/physics/Collider.h"
#include "platform/physics/Physics.h"
#include "platform/scene/Layers.h"
#include "ui/framework/GestureRecognizer.h"
#include "world/camera/ThirdPersonCamera.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldObjects.h"
#include "world/ecs/entities/PlayerControl.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/PlayerSelectTargetSequencer.h"
#include "world/ecs/sequencers/SkirmishSequencer.h"
#include "world/hud/balloons/TalkSign.h"
#include "world/player/PlayerQueries.h"

namespace World {

namespace {

using Tovanel::Events::QuestWarpButtonClickEvent;
using Command = std::shared_ptr<IPlayerCommand>;

constexpr float RayCheckLength = 500;
// After so many seconds without a tap the foremost unit is chosen again.
constexpr double CandidateSkipTime = 5;
// A target no larger than this one way is hit by a tap that is off by half the offset.
constexpr glm::vec2 DoubleTouchTestTriggerSize{2, 2};
constexpr glm::vec3 UnitDoubleTouchOffset{1.5f, 1.5f, 1};
constexpr float NearGroundRadius = 0.75f;
constexpr float MoveAssistMinDistance = 5;
// A person's figure, how far beside him the player comes to stand, and from how far one talks.
constexpr glm::vec3 PersonSize{0.9f, 1.9f, 0.4f};
// Standing 0.9 beside a person leaves 1.6 before TalkDistance is passed, so he may stroll on a
// little and still speak.
constexpr float BesideDistance = 0.9f, TalkDistance = 2.5f;
// So many pixels beside a person a finger still means him, or on his name. At his feet the ground begins
// after half as many.
constexpr float FingerReach = 80;

// How many pixels a tap is beside a body, and how far away the body stands.
using Nearness = std::pair<float, float>;

Nearness NearnessOf(const Bounds3& body, const glm::vec2& tap, const Camera& camera) {
    const glm::vec3 middle = camera.ToScreen(body.Center);
    // Infinity puts a body behind the camera beyond any reach.
    if (middle.z <= 0) return {std::numeric_limits<float>::infinity(), 0};
    // The corner is taken along world x and y, so its distance from the middle is half a size only
    // while world x runs to the right on the screen.
    const glm::vec2 corner = camera.ToScreen(body.Center + glm::vec3(body.Extents.x, body.Extents.y, 0));
    const glm::vec2 offset = tap - glm::vec2(middle);
    // Inside the body both parts are cut to 0, so that depth alone decides between bodies under
    // the finger.
    glm::vec2 beside = glm::max(glm::abs(offset) - (corner - glm::vec2(middle)), glm::vec2(0));
    // With half a size of 20 by 40 pixels and a tap 50 to the side and 60 below, the rest is 30
    // and 20, the latter doubled to 40, which makes 50.
    if (offset.y < 0) beside.y *= 2;
    return {glm::length(beside), middle.z};
}

// Taps on units that overlap go through them in turn.
const TouchableUnitNode& Choose(const std::vector<const TouchableUnitNode*>& candidates) {
    // Needs at least one candidate. Of two long untouched units a tap at second 100 takes the
    // front one, a tap at 101 the other, as it was touched longest ago, and one at 102 the front
    // one again. After a rest of more than 5 seconds the front one comes first.
    const auto touchedAt = [](const TouchableUnitNode* unit) { return unit->Touchable->LastTouchedTime; };
    const bool isRested = Clock::RealTime() - touchedAt(candidates.front()) > CandidateSkipTime;
    const TouchableUnitNode& chosen =
        *(isRested ? candidates.front() : std::ranges::min(candidates, {}, touchedAt));
    chosen.Touchable->LastTouchedTime = Clock::RealTime();
    return chosen;
}

Command Select(const TouchableUnitNode& unit, bool toHarvest) {
    using enum PlayerSelectTargetCondition::Value;
    return std::make_shared<PlayerSelectTargetCommand>(toHarvest ? SelectHarvestTarget : SelectSkillTarget,
                                                       unit.ID);
}

Command WalkTo(const glm::vec3& destination) {
    return std::make_shared<PlayerMoveToDestinationCommand>(destination, true);
}

// Makes commands of what the player does on the field itself.
class PlayerInputEngine : public Engine, public Steps<SkirmishEventInfo> {
  public:
    using Engine::Engine;

    void OnFrameworkInitialized() override {
        _taps = Tovanel::UI::GestureRecognizer::OnSingleTap.Add(
            Bind<&PlayerInputEngine::OnReceiveSingleTapNotify>(this));
        Foundation::EventBus::Subscribe<QuestWarpButtonClickEvent>(
            Bind<&PlayerInputEngine::OnReceiveNextAreaButtonClickEvent>(this));
    }

    // Who was touched speaks when the player has come up.
    void Update() override {
        const auto* const player = _addressed ? _field.Own<UnitViewNode>() : nullptr;
        const auto* const commands = player ? nodesDB.TryGetSingletonNode<PlayerCommandNode>() : nullptr;
        // The person stays remembered while a command waits or runs, so he speaks only after the
        // walk.
        if (!commands || commands->Command->ReserveCommand || commands->Command->IsBusy()) return;
        const float distance =
            glm::distance(player->Transform->Position(), _addressed->Transform->Position());
        TalkSign* const sign = _addressed->Transform->Transform().GetBelow<TalkSign>();
        const bool isElsewhere =
            distance > TalkDistance || _field.IsShowingMenu() || _field.IsUnitInCombat(PlayerId());
        // Speak returning false keeps him for the next frame; a missing sign, too great a
        // distance, a menu or a fight gives him up.
        if (!sign || isElsewhere || sign->Speak()) _addressed = nullptr;
    }

    void Step(SkirmishEventInfo& info, int condition) override {
        if (condition == SkirmishCondition::Leave && info.UnitId == PlayerId())
            ReserveCommand(nodesDB, std::make_shared<PlayerWithdrawWeaponCommand>());
    }

  private:
    bool OnReceiveNextAreaButtonClickEvent(QuestWarpButtonClickEvent& click) {
        ReserveCommand(nodesDB, WalkTo(click.Destination));
        return true;
    }

    void OnReceiveSingleTapNotify(const glm::vec2& tap) {
        const auto* const commands = nodesDB.TryGetSingletonNode<PlayerCommandNode>();
        const auto* const death = _field.Own<BattleStatusDeathNode>();
        if (!commands || !death) {
            return Log::Error(Format("playerCommandNode == null {0} || playerStatusDeathNode is null {1}",
                                     !commands, !death));
        }
        const auto* const camera = nodesDB.TryGetSingletonNode<CameraNode>();
        if (death->Death->IsDead || !camera || std::isnan(tap.x) || std::isnan(tap.y)) return;

        // Each tap forgets the last person first, as OnPerson takes a set _addressed to mean that
        // this tap has found one.
        _addressed = nullptr;
        const Camera& lens = *camera->ThirdPersonCamera->RenderCamera;
        const Ray ray = lens.Ray(tap);
        Command command = OnUnit(ray);
        if (!command) command = NearTarget(ray);
        if (!command) command = OnPerson(tap, lens);
        if (!command) command = OnGround(ray);
        if (!command) command = OnSky(*camera->ThirdPersonCamera, tap);
        // A tap that meets nothing leaves a command already reserved in place.
        if (command) commands->Command->SetReserveCommand(command);
    }

    Command OnUnit(const Ray& ray) const {
        const auto* const player = _field.Own<TouchableUnitNode>();
        const std::optional<int64_t> ownGroup = player ? player->Group->GroupId : std::nullopt;
        std::vector<const TouchableUnitNode*> candidates;
        for (const RayHit& hit : Physics::RayAll(ray, RayCheckLength, Layers::Mask(Layers::Unit))) {
            const auto* const touched = hit.Object->Get<ITouchableUnitComponent>();
            const auto* const unit =
                touched ? _field.TryGetNode<TouchableUnitNode>(touched->UnitId) : nullptr;
            // The player's own group is passed over, so a tap goes through him and his allies to
            // what stands behind. Without a group of his own every unit counts.
            if (unit && (!ownGroup || unit->Group->GroupId != ownGroup)) candidates.push_back(unit);
        }
        if (candidates.empty()) return nullptr;
        const TouchableUnitNode& unit = Choose(candidates);
        if (ownGroup && unit.Group->GroupId) return Select(unit, false);
        return unit.Visible->UnitKind == UnitKind::Harvest ? Select(unit, true) : nullptr;
    }

    Command NearTarget(const Ray& ray) const {
        const std::optional<int64_t> targetId = _field.TargetingUnitId();
        const auto* const target = targetId ? _field.TryGetNode<TouchableUnitNode>(*targetId) : nullptr;
        if (!target || !target->Touchable->Collider) return nullptr;
        const Bounds3 body = target->Touchable->Collider->Bounds();
        // One small side is enough: 1.5 wide and 3 high is small, 3 by 3 is not.
        const bool isSmall =
            body.Size().x <= DoubleTouchTestTriggerSize.x || body.Size().y <= DoubleTouchTestTriggerSize.y;
        // The offset is added to the whole size, so a body 1 wide becomes 2.5, which is 0.75 more
        // on each side.
        if (!isSmall || !Bounds3(body.Center, body.Size() + UnitDoubleTouchOffset).Meets(ray)) return nullptr;
        return Select(*target, target->Visible->UnitKind == UnitKind::Harvest);
    }

    // A finger is wide, and who is meant may be strolling: the nearest within its reach is walked up to.
    Command OnPerson(const glm::vec2& tap, const Camera& camera) {
        Nearness nearest{FingerReach, std::numeric_limits<float>::infinity()};
        for (NpcViewNode& person : nodesDB.QueryNodes<NpcViewNode>()) {
            // The position is taken as the feet, so the middle lies 0.95 higher.
            const glm::vec3 middle = person.Transform->Position() + glm::vec3{0, PersonSize.y / 2, 0};
            const Nearness there = NearnessOf({middle, PersonSize}, tap, camera);
            // Pairs are compared by pixels first and by depth only when these are equal. Against
            // the starting pair of 80 and infinity a person exactly 80 pixels off still counts.
            if (there >= nearest) continue;
            nearest = there;
            _addressed = person;
        }
        if (!_addressed) return nullptr;
        PlayTapSound();
        return WalkTo(Beside(_addressed->Transform->Position()));
    }

    Command OnGround(const Ray& ray) const {
        constexpr uint32_t ground = Layers::Mask(Layers::TerrainCollision);
        auto hit = Physics::Ray(ray, RayCheckLength, ground);
        // The sphere catches taps that pass just beside the ground's edge, up to 0.75 away.
        if (!hit) hit = Physics::Sphere(NearGroundRadius, ray, RayCheckLength, ground);
        if (!hit) return nullptr;
        PlayTapSound();
        // If Sample finds no point, the hit itself is the destination.
        return WalkTo(Navigation::Sample(hit->Point, 1).value_or(hit->Point));
    }

    // It leads some way in its direction.
    Command OnSky(const IThirdPersonCameraComponent& camera, const glm::vec2& tap) const {
        const NavigationAgent* const agent = camera.ThirdPersonCamera->TargetAgent();
        if (!agent) return nullptr;
        const glm::vec3 player = agent->Position();
        const glm::vec2 offset = tap - glm::vec2(camera.RenderCamera->ToScreen(player));
        const glm::vec3 direction = Normalize(glm::vec3(offset.x, player.y, offset.y));
        // At least 5: a tap 2 away along world x leads 5 on, one 12 away leads 12.
        const float distance =
            std::max(MoveAssistMinDistance, std::abs(camera.RenderCamera->ToWorld(tap, 0).x - player.x));
        const auto destination = Navigation::Sample(player + direction * distance, distance);
        return destination ? WalkTo(*destination) : nullptr;
    }

    static void PlayTapSound() {
        if (auto* sounds = Tovanel::Sound::SoundManager::Get(false)) sounds->PlayUISound("Tap");
    }

    // On the player's side of a person, where both are seen.
    glm::vec3 Beside(const glm::vec3& person) const {
        const auto* const player = _field.Own<UnitViewNode>();
        const bool isLeft = player && player->Transform->Position().x < person.x;
        // With the person at x 10 and the player at 7 this gives 9.1; a player further right, or
        // none at all, gives 10.9.
        const glm::vec3 place = person + glm::vec3(isLeft ? -BesideDistance : BesideDistance, 0, 0);
        return Navigation::Sample(place, 1).value_or(person);
    }

    const PlayerQueries _field{nodesDB};
    Subscription _taps;
    // Set by OnPerson, and cleared by the next tap or by Update.
    Ref<NpcViewNode> _addressed;
};
ENGINE(PlayerInputEngine);

}

}
