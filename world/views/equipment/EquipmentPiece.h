#pragma once

#include "world/views/ViewTypes.h"

namespace Platform {
class ParticleSystem;
class PropertyBlock;
class Renderer;
}

namespace World {

class ParticlePlayer;

// One model of a weapon or an accessory, which hangs at a bone of the unit.
class EquipmentPiece : public Component {
  public:
    // That of the race, else the last one for all races, else one that is hidden at the root.
    static const ItemAttachment& GetAttachment(Types::Race race,
                                               const std::vector<ItemAttachment>& attachments);

    bool IsVisible() const { return _isVisible; }
    // What does not change does not restart its particles, unless forced.
    void SetVisible(bool value, bool force = false);
    // From the next time that it is shown.
    void SetEffectVisible(bool value) { _showEffect = value; }
    // All its particles play whenever it is shown; otherwise those that its clips have started.
    void SetPlayEffectsOnAwake(bool value) { _playEffectsOnAwake = value; }
    void ApplyMaterialProperties(const PropertyBlock& block);

    void OnCreated() override;

  protected:
    void Attach(LegacyUnit& unit, const ItemAttachment& attachment);

  private:
    void PlayEffects();

    Ref<Renderer> _renderer;
    std::vector<Ref<ParticleSystem>> _particleSystems;
    Ref<ParticlePlayer> _particlePlayer;
    bool _isVisible = true, _showEffect = true, _playEffectsOnAwake = false;
};

}
