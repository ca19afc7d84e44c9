/*
 * Sets up a small world of its own in which units, areas and effects can be shown, moved on in
 * time and photographed. The constructor brings up the built-in assets, the master data, a camera
 * and a pool, and the other methods rely on these. Units and objects are placed through Add, which
 * remembers them, and unit builds are kept beside them until Clear lets go of both. Time does not
 * run by itself: loading steps the loop with zero seconds, and Pass moves it on in fixed frames. A
 * picture is taken by placing the camera with Follow or CloseUp and then calling Shoot.
 */
#include "tools/sheets/Showroom.h"

#include "data/masterdata/Areas.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Social.h"
#include "foundation/Reset.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/frame/Loop.h"
#include "platform/scene/InstancePool.h"
#include "platform/scene/Template.h"
#include "world/camera/ThirdPersonCamera.h"
#include "world/views/EmotionKit.h"
#include "world/views/skills/EnchantmentVisualKit.h"

namespace Sheets {

using namespace Foundation;
using namespace World;

namespace {

constexpr double Frame = 1.0 / 30;

}

// The look is fixed, so pictures of different weapons differ in the weapon alone.
CharacterConfig PlainHero(int32_t weapon) {
    return {.Race = Types::Race::Man,
            .FaceStyleRef = 1,
            .HairColorRef = 2,
            .HairStyleRef = 1,
            .SkinColorRef = 1,
            .EyeColorRef = 3,
            .ArmsRef = 12,
            .ChestRef = 11,
            .PantsRef = 13,
            .BootsRef = 14,
            .WeaponRef = weapon};
}

Showroom::Showroom() {
    // Clears what an earlier user of the process left behind. The assets must then be ready before
    // the field camera is loaded from them.
    ResetForTests();
    Finish(AssetSystem::InitializeAsync(InitializationMode::BuiltInOnly));
    Finish(Data::MasterDataTable::Initialize());
    _camera = Create("Camera")->Add<Camera>();
    _camera->background = {0.8f, 0.86f, 0.9f, 1};
    _camera->isMain = true;
    _fieldCamera = Load<SceneObject>("field/Camera");
    // The camera takes its angle from the game's field camera once; Follow and CloseUp change just
    // its place and field of view.
    _camera->Object().SetLocalRotation(_fieldCamera->LocalRotation());
    Create("Pool")->Add<InstancePool>();
}

Showroom::~Showroom() {
    // The shown objects and the camera template are let go while the systems they came from still
    // stand; the reset comes last.
    Clear();
    _fieldCamera = {};
    ResetForTests();
}

void Showroom::Finish(const OperationHandle& operation) {
    // Steps with zero seconds let loading go on without moving animations or timers forward. The
    // limit of 10,000 frames keeps a stuck operation from hanging the program.
    for (int frame = 0; frame < 10'000 && !operation.IsCompleted(); ++frame) Loop::Step(0);
    if (operation.IsValid() && operation.Status() != AsyncOperationStatus::Succeeded)
        throw Error(operation.DebugName() + " has failed: " + Describe(operation.Exception()));
}

void Showroom::EnterArea(int32_t id) {
    // The scenes are loaded on top of what is there, so the former area has to go first or both
    // would be seen.
    if (_area.IsValid()) Finish(AssetSystem::UnloadScenesAsync(_area.Result()));
    const auto& paths = Data::Master().AreaTable->FindOrDefault(id).ScenePaths;
    _area = Finished(AssetSystem::LoadScenesAsync(paths, LoadMode::Add));
    Loop::Step(0);
}

template <class View>
LegacyUnit& Showroom::AddView(const glm::vec3& place) {
    SceneObject& object = Add("field/units/View", place);
    // Kept inactive until the view has its holder, so that the view does not become active half
    // set up.
    object.SetActive(false);
    LegacyUnit& unit = *object.Add<View>();
    unit.unitViewHolder = object.ChildByName("UnitViewHolder");
    object.SetActive(true);
    // The shadow is an object of its own, slightly above the ground, and does not follow the unit
    // if that moves.
    Add("field/units/Shadow", place + glm::vec3(0, 0.03f, 0));
    return unit;
}

LegacyUnit& Showroom::AddCharacter(const CharacterConfig& config, const glm::vec3& place) {
    LegacyUnit& unit = AddView<LegacyCharacter>(place);
    // The handle is stored before it is waited for, so Clear releases it even where the build
    // fails and Finish throws.
    Finish(_builds.emplace_back(AsyncBuilder::BuildCharacterAsync(unit, config)));
    return unit;
}

LegacyUnit& Showroom::AddCreature(int32_t id, const glm::vec3& place) {
    LegacyUnit& unit = AddView<LegacyCreature>(place);
    Finish(_builds.emplace_back(AsyncBuilder::BuildCreatureAsync(unit, id)));
    unit.SetFacing(Facing::Left);
    return unit;
}

LegacyUnit& Showroom::AddNpc(int32_t id, const glm::vec3& place) {
    LegacyUnit& unit = AddView<Npc>(place);
    Finish(_builds.emplace_back(AsyncBuilder::BuildNpcAsync(unit, id)));
    return unit;
}

SceneObject& Showroom::Add(const std::string& address, const glm::vec3& place) {
    SceneObject& object = *Instantiate(*Load<SceneObject>(address));
    object.SetLocalPosition(place);
    _shown.emplace_back(&object);
    return object;
}

void Showroom::Clear() {
    // Both lists are emptied before their contents are let go, so a second call finds nothing to
    // do. References returned by the Add methods must not be used after this.
    for (auto& build : std::exchange(_builds, {})) build.Release();
    for (const Ref<SceneObject>& object : std::exchange(_shown, {})) Destroy(object.Get());
    Loop::Step(0);
}

void Showroom::Arm(LegacyUnit& unit, int32_t weapon) {
    unit.SetMainWeapon(Finished(AsyncBuilder::BuildWeaponAsync(weapon)).Result().Get(), true);
}

std::shared_ptr<const CastReport> Showroom::Aim(LegacyUnit& caster, LegacyUnit& target) {
    // The handlers share the report with the caller, who sees it change as later frames pass.
    const auto report = std::make_shared<CastReport>();
    caster.SkillTargetInfo = std::make_shared<SkillTargetInfo>(SkillTargetInfo::TargetInfo{.Unit = &target});
    caster.ImpactStateStarted += [report](const SkillTargetInfo::TargetInfo&) { ++report->Impacts; };
    caster.SkillFinished += [report](const std::shared_ptr<SkillTargetInfo>&) { report->Finished = true; };
    return report;
}

std::shared_ptr<const CastReport> Showroom::Cast(LegacyUnit& caster, int32_t skill, LegacyUnit& target,
                                                 bool charged) {
    std::shared_ptr<const CastReport> report;
    // Aim runs from inside the activation, once the skill has been accepted. If it was not called,
    // the report is still null, which is how an unknown skill shows.
    caster.ActivateSkill(skill, skill, charged, false, [&] { report = Aim(caster, target); });
    if (!report) throw ArgumentError("The unit has no skill " + std::to_string(skill));
    if (charged) {
        // A charged skill is held for nine frames before it is let go. In either case the skill is
        // still under way on return, and the caller must Pass time to see its impacts.
        Pass(0.3);
        caster.GetSkillExecutor().Cast();
    }
    return report;
}

void Showroom::Emote(LegacyUnit& unit, int32_t kit) {
    const auto& kits = Data::Master().EmotionTable->emotionKits;
    const auto row = std::ranges::find(kits, kit, &Data::EmotionTable::EmotionKit::ID);
    if (row == kits.end()) throw ArgumentError("There is no such kit of an emote");
    // Plays the first entry of the kit; a row without entries makes at() throw.
    unit.PlayEmote(Load<EmotionKit>(row->EmotionKits.at(0).EmotionKitPath), true);
}

void Showroom::Enchant(LegacyUnit& unit, int32_t kit) {
    const auto& row = Data::Master().EnchantmentVisualKitTable->FindOrDefault(kit);
    // The visuals are placed through Add, so Clear destroys them together with the units.
    auto& visuals = *Add(row.VisualKitPath).Get<EnchantmentVisualKit>();
    visuals.InitializeIfNeeded();
    unit.AddEnchantment(visuals, false);
}

void Showroom::Pass(double seconds) {
    // Stopping at half a frame rounds to whole frames and absorbs the error of repeated
    // subtraction: 0.3 seconds gives 9 frames, 0.02 gives one and 0.01 none.
    for (; seconds > Frame / 2; seconds -= Frame) Loop::Step(Frame);
}

void Showroom::Follow(const glm::vec3& hero, bool zoomedOut) {
    const auto& field = *_fieldCamera->Get<ThirdPersonCamera>();
    _camera->fieldOfView =
        glm::mix(field.MaxFieldOfView(), field.MinFieldOfView(), zoomedOut ? 0 : field.initialZoom);
    _camera->Object().SetLocalPosition(hero + field.lookAtOffset);
}

void Showroom::CloseUp(const glm::vec3& middle, float height) {
    constexpr float distance = 10;
    SceneObject& eye = _camera->Object();
    // Chooses the angle at which exactly this height fills the picture at that distance: for a
    // height of 2, twice atan(0.1) is about 11.4 degrees.
    _camera->fieldOfView = glm::degrees(2 * std::atan(height / 2 / distance));
    // Steps back along the line of sight, so the middle lands in the centre without turning the
    // camera.
    eye.SetLocalPosition(middle - eye.Forward() * distance);
}

Picture Showroom::Shoot(int width, int height) {
    _camera->target = std::make_shared<RenderTexture>(width, height, 24);
    _camera->RenderOnce();
    // The target must stay in use until the pixels have been read, which the scope of this object
    // ensures.
    const Graphics::UseTarget use(_camera->target.get());
    return Graphics::ReadPixels();
}

size_t Showroom::TrianglesInView() {
    // Takes away the texture that Shoot leaves on the camera, so the frames below are not drawn
    // into it.
    _camera->target = nullptr;
    // What was in view is remembered for a frame.
    Pass(3 * Frame);
    size_t corners = 0;
    for (Drawable* drawable : Drawable::All()) {
        const auto* const renderer = ComponentAs<MeshRenderer>(drawable);
        if (!renderer || !renderer->IsVisible()) continue;
        // Each part lists its corners, three to a triangle, so 3000 corners over all parts count
        // as 1000 triangles.
        for (const auto& part : renderer->mesh->SubMeshes) corners += part.size();
    }
    return corners / 3;
}
}
