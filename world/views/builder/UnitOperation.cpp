/*
 * Gives a unit a new model and equipment. StartUnit looks up the info and starts an operation,
 * which first issues the loads of the unit's own assets. Build is then entered again and again: a
 * pass starts one accessory or the weapon and returns, and the callback keeps the handle and calls
 * Build anew. When none is left, Assemble swaps the model and Equip puts on what was built. Until
 * the unit has them, the operation holds the handles, and TearDown releases what remains.
 */
#include "assets/operations/AssetErrors.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/scene/Template.h"
#include "world/views/FaceAnimator.h"
#include "world/views/LegacyUnit.h"
#include "world/views/animation/AnimationKit.h"
#include "world/views/builder/AsyncBuilder.h"
#include "world/views/builder/AsyncBuilderOperation.h"
#include "world/views/builder/StandIn.h"
#include "world/views/builder/UnitInfo.h"
#include "world/views/equipment/LegacyAccessory.h"
#include "world/views/equipment/LegacyWeapon.h"
#include "world/views/skeleton/BoneJiggler.h"
#include "world/views/skeleton/CharacterComponent.h"
#include "world/views/skeleton/LegacySkeleton.h"
#include "world/views/skills/Skill.h"

namespace World::AsyncBuilder {

namespace {

// It forgets its model, and lets go of all that it wore and did with it.
void Undress(LegacyUnit& unit) {
    // Serves both before a new model goes on and when the operation that made the present one is
    // torn down. The model object itself is left for the caller to destroy.
    unit.RemoveWeapons();
    unit.RemoveAllAccessories();
    unit.ClearSkills();
    unit.RemoveModel();
}

// All heads have the bones of braids.
bool MovesAnything(const SkinnedMeshRenderer& renderer, const SceneObject& bone) {
    // A bone that is not in the list gets the list's length as its index, which the weights of a
    // proper mesh do not name: with 40 bones the indices end at 39 and this gives 40.
    const auto index =
        std::ranges::find(renderer.bones, &bone, &Ref<SceneObject>::Get) - renderer.bones.begin();
    return std::ranges::any_of(renderer.mesh->BoneWeights, [&](const Platform::BoneWeight& weight) {
        return std::ranges::count(weight.Bones, int32_t(index)) > 0;
    });
}

// Loads a unit's model and parts, then builds its accessories one by one and its weapon. All are put on in
// one step: until then the unit is seen as it was.
class UnitOperation final : public AsyncBuilderOperation<LegacyUnit> {
  public:
    // The name is taken now, because the unit may be gone when somebody asks for it.
    UnitOperation(LegacyUnit& unit, std::optional<UnitInfo> info)
        : _unit(unit), _info(std::move(info)), _debugName("Unit" + unit.Object().Name()) {}

    std::string DebugName() const override { return _debugName; }

  private:
    struct PartLoads {
        BodySlot Slot;
        std::vector<Loaded<Asset<SceneObject>>> Models;
        Loaded<Asset<Platform::Texture>> Texture;
    };

    bool IssueLoads() override;
    void IssueBodyLoads(const BodyInfo& body);
    void Build() override;
    void OnAccessoryBuilt(AccessoryHandle built) { GoOnWith(_accessories, built); }
    void OnWeaponBuilt(WeaponHandle built) { GoOnWith(_weapons, built); }
    template <class Handle>
    void GoOnWith(std::vector<Handle>& equipment, Handle built);
    void Assemble(LegacyUnit& unit);
    void AssembleBody(LegacyUnit& unit, const BodyInfo& body);
    Skill* MakeSkill(const Loaded<Asset<SceneObject>>& original);
    void Equip(LegacyUnit& unit);
    void TearDown() override;

    // A unit can be marked for destruction and still be there, so the reference alone does not
    // tell.
    bool IsUnitValid() const { return _unit && _unit->IsValid() && !_unit->Object().IsDying(); }

    const Ref<LegacyUnit> _unit;
    // Build empties its accessories and its weapon as it goes; the rest stays as it was for
    // Assemble.
    std::optional<UnitInfo> _info;
    const std::string _debugName;

    Loaded<Asset<SceneObject>> _template, _deathEffect, _spawnEffect, _despawnEffect;
    std::vector<Loaded<Asset<SceneObject>>> _skills;
    Loaded<Asset<AnimationKit>> _animations, _hatAnimations, _cloakAnimations;
    Loaded<Asset<FaceExpressionData>> _inCombatExpression, _outOfCombatExpression;
    Loaded<Asset<FaceAnimationData>> _blinkAnimation;
    Loaded<SoundList> _sounds;
    std::vector<PartLoads> _parts;

    // Until the unit gets them.
    std::vector<AccessoryHandle> _accessories;
    std::vector<WeaponHandle> _weapons;

    Ref<SceneObject> _model;
    std::vector<Ref<SceneObject>> _skillObjects;
};

bool UnitOperation::IssueLoads() {
    if (!_info) return false;
    _template = LoadModel(_info->ModelPath);
    if (_info->Body) IssueBodyLoads(*_info->Body);
    _animations = Load<AnimationKit>(_info->AnimationKitPath);
    _sounds = LoadSounds(_info->SoundPaths);
    _deathEffect = Load<SceneObject>(_info->DeathEffectPath);
    if (const auto& creature = _info->CreatureInfo) {
        _spawnEffect = Load<SceneObject>(creature->SpawnSkillPath);
        _despawnEffect = Load<SceneObject>(creature->DespawnSkillPath);
        // A weapon brings skills of its own, so those of the creature are loaded only without one.
        // The test must stand here, as Build empties Weapon later.
        if (!_info->Weapon) _skills = LoadSkills(creature->SkillPaths);
    }
    return true;
}

void UnitOperation::IssueBodyLoads(const BodyInfo& body) {
    _hatAnimations = Load<AnimationKit>(body.RaceInfo.HatAnimationKitPath);
    _cloakAnimations = Load<AnimationKit>(body.RaceInfo.CloakAnimationKitPath);
    _inCombatExpression = Load<FaceExpressionData>(body.RaceInfo.InCombatExpressionPath);
    _outOfCombatExpression = Load<FaceExpressionData>(body.RaceInfo.OutOfCombatExpressionPath);
    _blinkAnimation = Load<FaceAnimationData>(body.RaceInfo.BlinkAnimationPath);
    for (const BodyInfo::Part& part : body.Parts) {
        _parts.push_back({part.Slot, {}, Load<Texture>(part.TexturePath)});
        for (const std::string& path : part.ModelPaths) _parts.back().Models.push_back(LoadModel(path));
    }
}

void UnitOperation::Build() {
    // Units leave at any time, which is no error to report: the tutorial would end over it.
    if (!IsUnitValid()) return Complete(_unit, false);
    // With two accessories and a weapon Build runs four times: for the second accessory, for the
    // first, for the weapon, and to assemble. Each is taken out of the info before its build
    // starts, or the next pass would begin it again.
    if (!_info->Accessories.empty()) {
        const auto accessory = std::move(_info->Accessories.back());
        _info->Accessories.pop_back();
        // Body is there whenever accessories are, as FindUnitInfo adds them for characters alone.
        return BuildAccessoryAsync(_info->Body->RaceInfo.Race, accessory)
            .CompletedT(Bind<&UnitOperation::OnAccessoryBuilt>(this));
    }
    if (const auto weapon = std::exchange(_info->Weapon, {}))
        return BuildWeaponAsync(*weapon).CompletedT(Bind<&UnitOperation::OnWeaponBuilt>(this));
    try {
        Assemble(*_unit);
        Equip(*_unit);
    } catch (...) {
        // Build also runs from callbacks, so an error is handed to the operation's result and not
        // thrown on.
        return Complete(_unit, false, std::current_exception());
    }
    Complete(_unit, true);
}

template <class Handle>
void UnitOperation::GoOnWith(std::vector<Handle>& equipment, Handle built) {
    // Kept even when it failed, so that TearDown releases it.
    equipment.push_back(built);
    if (built.Status() != Foundation::AsyncOperationStatus::Succeeded)
        return Complete(_unit, false,
                        std::make_exception_ptr(Foundation::DependencyFailedException(built.Exception())));
    // Still hidden, it goes wherever the unit goes.
    if (IsUnitValid()) built.Result()->Object().SetParent(&_unit->Object(), Keep::Local);
    // If the unit has left meanwhile, the first test in Build ends the operation.
    Build();
}

void UnitOperation::Assemble(LegacyUnit& unit) {
    RemoveStandIn(unit);
    // Taken before Undress, after which the unit no longer names it.
    const Ref<SceneObject> former = unit.GetModelObject();
    // Whom one sees through stays so in new clothes. Others begin all but whole: what the device needs to
    // draw fading units is then made while the world loads, and does not hold up the first fight.
    if (!former) {
        unit.SetDitherAlpha(0.999f, 0);
        unit.SetDitherAlpha(1, 0.1f);
    }
    Undress(unit);
    Platform::Destroy(former);
    unit.SetScale(_info->Scale);
    // Remembered at once, so that TearDown can destroy it if a later step throws.
    _model = Instantiate(**_template, unit.unitViewHolder.Get());
    unit.SetModelObject(_model.Get(), LegacySkeleton::OfModel(*_model));
    // Without clips it stands still, but still goes through its states: its skills end, and it can leave.
    unit.SetAnimations(*_animations ? *_animations : std::make_shared<AnimationKit>(), true);
    if (_info->Body) AssembleBody(unit, *_info->Body);
    unit.SetAttachments(_info->Attachments);

    if (const auto& creature = _info->CreatureInfo) {
        unit.SpawnEffect = MakeSkill(_spawnEffect);
        unit.DespawnEffect = MakeSkill(_despawnEffect);
        unit.Skills.clear();
        // A skill that could not be made still takes its place as null, so the others keep their
        // index.
        for (const auto& skill : _skills) unit.Skills.emplace_back(MakeSkill(skill));
        // Asks _weapons, since _info->Weapon was emptied when the build of the weapon began.
        unit.SetHasWeapon(creature->HasWeapon || !_weapons.empty());
    }
    unit.ApplyMaterialProperties();
    unit.SetSounds(*_sounds);
    unit.DeathEffect = MakeSkill(_deathEffect);
}

void UnitOperation::AssembleBody(LegacyUnit& unit, const BodyInfo& body) {
    CharacterMesh merged;
    for (const PartLoads& part : _parts) {
        merged.SetTexture(part.Slot, (*part.Texture).Shared());
        for (const auto& load : part.Models) {
            // The merger keeps a bare pointer to the part, so _parts must hold on to its loads
            // until the mesh is built.
            if (const Asset<SceneObject> model = *load)
                merged.AddMesh(part.Slot, Need(model->GetBelow<CharacterComponent>()));
        }
    }
    SkinnedMeshRenderer& renderer = Need(_model->GetBelow<SkinnedMeshRenderer>(Inactive::Include));
    renderer.mesh = merged.BuildMesh();
    renderer.SharedMaterials = merged.BuildMaterials(renderer.SharedMaterials);
    // Needs the merged mesh, whose weights show whether the chosen parts hang on the bone. A
    // jiggler whose bone moves no vertex is switched off.
    for (BoneJiggler* sway : _model->GetAllBelow<BoneJiggler>())
        sway->SetEnabled(MovesAnything(renderer, sway->Object()));

    unit.Race = body.RaceInfo.Race;
    unit.SetHatAnimations(*_hatAnimations);
    unit.SetCloakAnimations(*_cloakAnimations);
    unit.SetHairColors(body.HairColor.PrimaryColor, body.HairColor.SecondaryColor);
    unit.SetSkinColors(body.SkinColor.PrimaryColor, body.SkinColor.SecondaryColor);
    unit.SetEyeColors(body.EyeColor.PrimaryColor, body.EyeColor.SecondaryColor);
    unit.SetOutline(body.RaceInfo.OutlineColor, body.RaceInfo.OutlineThickness);
    unit.GetFaceAnimator().Init(*_inCombatExpression, *_outOfCombatExpression, *_blinkAnimation);
    unit.GetFaceAnimator().SetDefaultExpression();
}

Skill* UnitOperation::MakeSkill(const Loaded<Asset<SceneObject>>& original) {
    Skill* const skill = InstantiateSkill(*original, _unit->Object());
    // Noted for TearDown, which destroys these objects even if the unit has gone.
    if (skill) _skillObjects.emplace_back(skill->Object());
    return skill;
}

void UnitOperation::Equip(LegacyUnit& unit) {
    // The list is emptied before the unit gets its contents, so TearDown does not release what the
    // unit now wears.
    for (const AccessoryHandle& accessory : std::exchange(_accessories, {}))
        unit.AttachAccessory(*accessory.Result());
    for (const WeaponHandle& weapon : std::exchange(_weapons, {}))
        unit.SetMainWeapon(weapon.Result().Get(), false);
}

void UnitOperation::TearDown() {
    // Those that the unit has not been given.
    for (AccessoryHandle& accessory : _accessories) accessory.Release();
    for (WeaponHandle& weapon : _weapons) weapon.Release();
    // A later build may have filled it anew.
    if (_unit && _model && _unit->GetModelObject() == _model.Get()) Undress(*_unit);
    Platform::Destroy(_model);
    for (const Ref<SceneObject>& skill : _skillObjects) Platform::Destroy(skill);
}

// The pack is either a config or an id and a flag, and picks the matching FindUnitInfo.
template <class... Which>
UnitHandle StartUnit(LegacyUnit& unit, const Which&... which) {
    // Without master data or a needed row the operation starts with empty info, and its IssueLoads
    // answers false.
    const auto* const master = Data::MasterDataTable::Get();
    auto info = master ? FindUnitInfo(*master, which...) : std::nullopt;
    return BuilderOperation::Start(std::make_unique<UnitOperation>(unit, std::move(info)))
        .template Convert<Ref<LegacyUnit>>();
}

}

UnitHandle BuildCharacterAsync(LegacyUnit& unit, const CharacterConfig& config) {
    return StartUnit(unit, config);
}

UnitHandle BuildCreatureAsync(LegacyUnit& unit, int32_t creatureID) {
    return StartUnit(unit, creatureID, false);
}

UnitHandle BuildNpcAsync(LegacyUnit& unit, int32_t creatureID) { return StartUnit(unit, creatureID, true); }

}
