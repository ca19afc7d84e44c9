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
#include "world/views/skeleton/CharacterComponent.h"
#include "world/views/skeleton/LegacySkeleton.h"
#include "world/views/skills/Skill.h"

namespace World::AsyncBuilder {

namespace {

// Loads a unit's model and parts, puts them together, then builds its accessories one by one and its weapon.
class UnitOperation final : public AsyncBuilderOperation<LegacyUnit> {
  public:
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
    void Assemble(LegacyUnit& unit);
    void AssembleBody(LegacyUnit& unit, const BodyInfo& body);
    Skill* MakeSkill(const Loaded<Asset<SceneObject>>& original);
    void LoadNextEquipment();
    template <class T>
    void OnEquipmentBuilt(Foundation::AsyncOperationHandle<Ref<T>> built);
    void Equip(LegacyAccessory& accessory) { _unit->AttachAccessory(accessory); }
    void Equip(LegacyWeapon& weapon) { _unit->SetMainWeapon(&weapon, false); }
    void TearDown() override;

    bool IsUnitValid() const { return _unit && _unit->IsValid() && !_unit->Object().IsDying(); }

    const Ref<LegacyUnit> _unit;
    std::optional<UnitInfo> _info;
    const std::string _debugName;

    Loaded<Asset<SceneObject>> _template, _deathEffect, _spawnEffect, _despawnEffect;
    std::vector<Loaded<Asset<SceneObject>>> _skills;
    Loaded<Asset<AnimationKit>> _animations, _hatAnimations, _cloakAnimations;
    Loaded<Asset<FaceExpressionData>> _inCombatExpression, _outOfCombatExpression;
    Loaded<Asset<FaceAnimationData>> _blinkAnimation;
    Loaded<SoundList> _sounds;
    std::vector<PartLoads> _parts;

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
    if (!IsUnitValid()) return Complete(_unit, false);
    try {
        Assemble(*_unit);
    } catch (...) {
        return Complete(_unit, false, std::current_exception());
    }
    LoadNextEquipment();
}

void UnitOperation::Assemble(LegacyUnit& unit) {
    RemoveStandIn(unit);
    unit.SetScale(_info->Scale);
    _model = Instantiate(**_template, unit.unitViewHolder.Get());
    unit.SetModelObject(_model.Get(), LegacySkeleton::OfModel(*_model));
    // Without clips it stands still, but still goes through its states: its skills end, and it can leave.
    unit.SetAnimations(*_animations ? *_animations : std::make_shared<AnimationKit>(), true);
    unit.SetViewVisible(false);
    if (_info->Body) AssembleBody(unit, *_info->Body);
    unit.SetAttachments(_info->Attachments);

    if (const auto& creature = _info->CreatureInfo) {
        unit.SpawnEffect = MakeSkill(_spawnEffect);
        unit.DespawnEffect = MakeSkill(_despawnEffect);
        unit.Skills.clear();
        for (const auto& skill : _skills) unit.Skills.emplace_back(MakeSkill(skill));
        unit.SetHasWeapon(creature->HasWeapon || _info->Weapon);
    }
    unit.SetDitherAlpha(1, 0);
    unit.ApplyMaterialProperties();
    unit.SetSounds(*_sounds);
    unit.DeathEffect = MakeSkill(_deathEffect);
}

void UnitOperation::AssembleBody(LegacyUnit& unit, const BodyInfo& body) {
    CharacterMesh merged;
    for (const PartLoads& part : _parts) {
        merged.SetTexture(part.Slot, (*part.Texture).Shared());
        for (const auto& load : part.Models) {
            if (const Asset<SceneObject> model = *load)
                merged.AddMesh(part.Slot, Need(model->GetBelow<CharacterComponent>()));
        }
    }
    SkinnedMeshRenderer& renderer = Need(_model->GetBelow<SkinnedMeshRenderer>(Inactive::Include));
    renderer.mesh = merged.BuildMesh();
    renderer.SharedMaterials = merged.BuildMaterials(renderer.SharedMaterials);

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
    if (skill) _skillObjects.emplace_back(skill->Object());
    return skill;
}

void UnitOperation::LoadNextEquipment() {
    // What is put on shows itself.
    _unit->SetAccessoriesVisible(false);
    if (!_info->Accessories.empty()) {
        const AccessoryHandle built = BuildAccessoryAsync(_unit->Race, _info->Accessories.back());
        _info->Accessories.pop_back();
        return built.CompletedT(Bind<&UnitOperation::OnEquipmentBuilt<LegacyAccessory>>(this));
    }
    if (const auto weapon = std::exchange(_info->Weapon, {}))
        return BuildWeaponAsync(*weapon).CompletedT(
            Bind<&UnitOperation::OnEquipmentBuilt<LegacyWeapon>>(this));

    _unit->SetViewVisible(true);
    _unit->SetAccessoriesVisible(true);
    _unit->SetWeaponVisible(true);
    Complete(_unit, true);
}

template <class T>
void UnitOperation::OnEquipmentBuilt(Foundation::AsyncOperationHandle<Ref<T>> built) {
    // Units leave at any time, which is no error to report: the tutorial would end over it.
    if (!IsUnitValid()) {
        Complete(_unit, false);
        if (built.IsValid()) built.Release();
        return;
    }
    try {
        if (built.Status() != Foundation::AsyncOperationStatus::Succeeded)
            throw Foundation::DependencyFailedException(built.Exception());
        Equip(*built.Result());
    } catch (...) {
        Complete(_unit, false, std::current_exception());
        if (built.IsValid()) built.Release();
        return;
    }
    LoadNextEquipment();
}

void UnitOperation::TearDown() {
    // A later build may have filled it anew.
    if (_unit && _model && _unit->GetModelObject() == _model.Get()) {
        _unit->RemoveWeapons();
        _unit->RemoveAllAccessories();
        _unit->RemoveModel();
    }
    Platform::Destroy(_model);
    for (const Ref<SceneObject>& skill : _skillObjects) Platform::Destroy(skill);
}

template <class... Which>
UnitHandle StartUnit(LegacyUnit& unit, const Which&... which) {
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
