#pragma once

#include "world/views/animation/ModelController.h"
#include "world/views/equipment/EquipmentPiece.h"

namespace World {

// What weapons and accessories share: they are made of pieces, of which some have clips.
template <class Piece>
class Equipment : public Component {
  public:
    void AddComponent(Piece& component) {
        _components.emplace_back(component);
        if (auto* controller = component.Object().template Get<ModelController>())
            _controllers.emplace_back(controller);
    }
    const std::vector<Ref<Piece>>& Components() const { return _components; }
    const std::vector<Ref<ModelController>>& GetComponentControllers() const { return _controllers; }

    void SetEffectVisible(bool showEffect) {
        EachPiece([&](Piece& piece) { piece.SetEffectVisible(showEffect); });
    }
    void ApplyMaterialProperties(const PropertyBlock& block) {
        EachPiece([&](Piece& piece) { piece.ApplyMaterialProperties(block); });
    }

    // The pieces hang at the unit's bones, not below this.
    void OnDestroyed() override {
        EachPiece([](Piece& piece) { Destroy(&piece.Object()); });
    }

  protected:
    // The last first: of two in one hand the first counts as held.
    template <class Visit>
    void EachPiece(const Visit& visit) {
        for (size_t i = _components.size(); i-- > 0;) {
            if (_components[i]) visit(*_components[i]);
        }
    }

    bool _visible = true;

  private:
    std::vector<Ref<Piece>> _components;
    std::vector<Ref<ModelController>> _controllers;
};

}
