/*
 * Shows and hides one equipment model together with its particles, and hangs it at a bone of the
 * unit. OnCreated finds the renderer and the particles below the object once, and the later calls
 * work on what it found. Becoming visible leads on to PlayEffects, while hiding stops the particle
 * systems directly.
 */
#include "world/views/equipment/EquipmentPiece.h"

#include "platform/animation/ParticleSystem.h"
#include "platform/drawing/Renderer.h"
#include "world/views/LegacyUnit.h"

namespace World {

const ItemAttachment& EquipmentPiece::GetAttachment(Types::Race race,
                                                    const std::vector<ItemAttachment>& attachments) {
    // Static, since callers get a reference that must outlive the call.
    static const ItemAttachment none{};
    const ItemAttachment* const found = Data::ForRace(attachments, race);
    return found ? *found : none;
}

void EquipmentPiece::OnCreated() {
    _renderer = Object().GetBelow<Renderer>();
    _particleSystems = RefsOf(Object().GetAllBelow<ParticleSystem>());
    _particlePlayer = Object().Get<ParticlePlayer>();
}

void EquipmentPiece::SetVisible(bool value, bool force) {
    if (!force && value == _isVisible) return;
    // Set before SetActive, so that an OnEnabled which reads IsVisible() finds the new value.
    _isVisible = value;
    Object().SetActive(value);
    if (value) return PlayEffects();
    for (const Ref<ParticleSystem>& system : _particleSystems) {
        if (system) system->Stop();
    }
}

void EquipmentPiece::PlayEffects() {
    if (!_playEffectsOnAwake) {
        // _showEffect plays no part on this path.
        if (_particlePlayer) _particlePlayer->ReplayActiveParticleSystems();
        return;
    }
    for (const Ref<ParticleSystem>& system : _particleSystems) {
        if (!system) continue;
        if (_showEffect) {
            system->Play();
        } else {
            system->Stop();
        }
    }
}

void EquipmentPiece::ApplyMaterialProperties(const PropertyBlock& block) {
    if (_renderer) _renderer->SetBlock(block);
}

void EquipmentPiece::Attach(LegacyUnit& unit, const ItemAttachment& attachment) {
    unit.AttachTo(Object(), attachment.BoneName, {attachment.Offset, attachment.Rotation, attachment.Scale},
                  true);
}

}
