/*
 * Builds weapons and accessories from rows of the master data, as operations whose handles a
 * caller can wait for. A subclass issues its loads first; once they are there, Build makes an
 * object of its own and calls Fill, which adds a hidden piece for a component of the row and sets
 * it up. Loads and components are paired by index, so both lists keep the same order and length. A
 * weapon fails as a whole when a piece cannot be made, while an accessory goes without it.
 */
#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Format.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/materials/Material.h"
#include "platform/scene/Template.h"
#include "world/views/animation/AnimationKit.h"
#include "world/views/builder/AsyncBuilder.h"
#include "world/views/builder/AsyncBuilderOperation.h"
#include "world/views/equipment/LegacyAccessory.h"
#include "world/views/equipment/LegacyWeapon.h"

namespace World::AsyncBuilder {

namespace {

using WeaponRow = Data::WeaponInfoTable::WeaponInfo;
using AccessoryRow = Data::AccessoryInfoTable::AccessoryInfo;

struct PieceLoads {
    Loaded<Asset<SceneObject>> Model;
    Loaded<Asset<Platform::Material>> Material;
    Loaded<Asset<AnimationKit>> Animations;
};

// Particles keep their own.
void GiveMaterial(SceneObject& model, const Asset<Material>& material) {
    for (Renderer* renderer : model.GetAllBelow<Renderer>(Inactive::Include)) {
        if (!dynamic_cast<MeshRenderer*>(renderer) && !dynamic_cast<SkinnedMeshRenderer*>(renderer)) continue;
        // A renderer without a slot gets one, and further slots keep their material: of three, the
        // first changes and the other two stay.
        renderer->SharedMaterials.resize(std::max<size_t>(renderer->SharedMaterials.size(), 1));
        renderer->SharedMaterials[0] = material;
    }
}

// Hidden, below the equipment. None where the model is no such piece.
template <class Piece>
Piece* MakePiece(const PieceLoads& loads, SceneObject& parent, bool playEffectsOnAwake) {
    const Asset<SceneObject> model = *loads.Model;
    // Looks for the piece on the top object alone, so a model that carries it further down counts
    // as none.
    if (!model || !model->Get<Piece>()) return nullptr;
    Piece* const piece = Instantiate(*model->Get<Piece>(), &parent);
    if (const Asset<Material> material = *loads.Material) GiveMaterial(piece->Object(), material);
    piece->SetVisible(false, true);
    piece->SetPlayEffectsOnAwake(playEffectsOnAwake);
    auto* const controller = piece->Object().template Get<ModelController>();
    // Without a kit in the row the controller is left as the model brought it.
    if (controller && *loads.Animations) controller->SetAnimations(*loads.Animations);
    return piece;
}

// Builds a weapon or an accessory on an object of its own. It copies its row, which may go meanwhile.
template <class T, class Row>
class EquipmentOperation : public AsyncBuilderOperation<T> {
  public:
    EquipmentOperation(const char* kind, int32_t id, const Row* info) : _name(Format("{0}<{1}>", kind, id)) {
        // Without a row _info stays empty, and IssueLoads of the subclass then answers false
        // before it loads anything.
        if (info) _info = *info;
    }

    std::string DebugName() const override { return _name; }

  protected:
    virtual void Fill(T& equipment) = 0;

    // The calls go through this-> because the base class depends on T, and the compiler would not
    // look there for a bare name.
    PieceLoads LoadPiece(const std::string& model, const std::string& material, const std::string& kit) {
        return {this->LoadModel(model), this->template Load<Material>(material),
                this->template Load<AnimationKit>(kit)};
    }

    std::optional<Row> _info;

  private:
    // _object is set before Fill runs, so TearDown still finds the half-made object if Fill
    // throws.
    void Build() final {
        _object = Create(_name);
        T* const equipment = _object->Add<T>();
        Fill(*equipment);
        this->Complete(equipment, true);
    }

    void TearDown() final { Platform::Destroy(_object); }

    const std::string _name;
    Ref<SceneObject> _object;
};

class WeaponOperation final : public EquipmentOperation<LegacyWeapon, WeaponRow> {
  public:
    WeaponOperation(int32_t id, const WeaponRow* info) : EquipmentOperation("Weapon", id, info) {}

  private:
    bool IssueLoads() override {
        if (!_info) return false;
        _characterAnimations = Load<AnimationKit>(_info->CharacterAnimationKitPath);
        _cloakAnimations = Load<AnimationKit>(_info->CloakAnimationKitPath);
        _hatAnimations = Load<AnimationKit>(_info->HatAnimationKitPath);
        _skills = LoadSkills(_info->SkillPaths);
        _sounds = LoadSounds(_info->SoundPaths);
        for (const auto& row : _info->Components)
            _pieces.push_back(LoadPiece(row.ModelPath, row.MaterialPath, row.AnimationKitPath));
        return true;
    }

    void Fill(LegacyWeapon& weapon) override {
        weapon.CharacterAnimations = *_characterAnimations;
        weapon.CloakAnimations = *_cloakAnimations;
        weapon.HatAnimations = *_hatAnimations;
        weapon.Sounds = *_sounds;
        for (const auto& skill : _skills) weapon.AddSkill(InstantiateSkill(*skill, weapon.Object()));
        for (size_t i = 0; i < _pieces.size(); ++i) {
            const auto& row = _info->Components[i];
            auto* const piece =
                MakePiece<LegacyWeaponComponent>(_pieces[i], weapon.Object(), row.PlayEffectsOnAwake);
            // One missing piece fails the whole weapon: the exception leaves Build before Complete
            // reports success.
            if (!piece) throw Error(row.ModelPath + " has no LegacyWeaponComponent at its top");
            piece->ActiveStates = row.ActiveStates;
            piece->DrawnAttachments = row.DrawnAttachments;
            piece->WithdrawnAttachments = row.WithdrawnAttachments;
            piece->RaisedAttachments = row.RaisedAttachments;
            piece->SetAttachments(row.Attachments);
            weapon.AddComponent(*piece);
        }
    }

    Loaded<Asset<AnimationKit>> _characterAnimations, _cloakAnimations, _hatAnimations;
    std::vector<Loaded<Asset<SceneObject>>> _skills;
    Loaded<SoundList> _sounds;
    std::vector<PieceLoads> _pieces;
};

class AccessoryOperation final : public EquipmentOperation<LegacyAccessory, AccessoryRow> {
  public:
    AccessoryOperation(int32_t id, const AccessoryRow* info, Types::Race race)
        : EquipmentOperation("Accessory", id, info), _race(race) {}

  private:
    bool IssueLoads() override {
        if (!_info) return false;
        const auto& models = *Data::Master().ModelInfoTable;
        for (const auto& row : _info->Components) {
            // The same component can have another model for another race, so the race picks the
            // row.
            const auto* const model = models.Find(Data::GetRef(row.Items, _race));
            // A component without a model for this race still gets an empty entry. Otherwise, with
            // the second of three missing, Fill would pair the third component's load with the
            // second row.
            _pieces.push_back(model ? LoadPiece(model->ModelPath, model->MaterialPath, row.AnimationKitPath)
                                    : PieceLoads());
        }
        return true;
    }

    void Fill(LegacyAccessory& accessory) override {
        accessory.Kind = _info->Type;
        for (size_t i = 0; i < _pieces.size(); ++i) {
            const auto& row = _info->Components[i];
            auto* const piece =
                MakePiece<LegacyAccessoryComponent>(_pieces[i], accessory.Object(), row.PlayEffectsOnAwake);
            // The accessory is still built with the pieces that could be made, even if there are
            // none.
            if (!piece) continue;
            piece->Attachments = row.Attachments;
            accessory.AddComponent(*piece);
        }
    }

    const Types::Race _race;
    std::vector<PieceLoads> _pieces;
};

WeaponHandle StartWeapon(int32_t id, const WeaponRow* info) {
    return BuilderOperation::Start(std::make_unique<WeaponOperation>(id, info)).Convert<Ref<LegacyWeapon>>();
}

AccessoryHandle StartAccessory(int32_t id, const AccessoryRow* info, Types::Race race) {
    return BuilderOperation::Start(std::make_unique<AccessoryOperation>(id, info, race))
        .Convert<Ref<LegacyAccessory>>();
}

}

// An unknown id, or a call before the master data is there, still starts an operation, but with no
// row. The caller gets a handle in either case.
WeaponHandle BuildWeaponAsync(int32_t id) {
    const auto* const master = Data::MasterDataTable::Get();
    return StartWeapon(id, master ? master->WeaponInfoTable->Find(id) : nullptr);
}

// The operation copies the row as it is made, so info need not outlive this call.
WeaponHandle BuildWeaponAsync(const WeaponRow& info) { return StartWeapon(info.ID, &info); }

AccessoryHandle BuildAccessoryAsync(int32_t id, Types::Race race) {
    const auto* const master = Data::MasterDataTable::Get();
    return StartAccessory(id, master ? master->AccessoryInfoTable->Find(id) : nullptr, race);
}

AccessoryHandle BuildAccessoryAsync(Types::Race race, const AccessoryRow& info) {
    return StartAccessory(info.ID, &info, race);
}

}
