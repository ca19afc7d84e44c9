#pragma once

#include <span>

#include "foundation/ManagedBehaviour.h"
#include "platform/drawing/materials/PropertyBlock.h"
#include "world/views/ViewTypes.h"

namespace Platform {
class Material;
class Renderer;
}

namespace World {

// Gathers what is to change in the look of a model, and applies it once, late in the frame. The renderers
// then carry the values of that frame and no earlier ones; keywords are switched on the shared materials, and
// stay.
class MaterialPropertyOverrides : public Foundation::ManagedBehaviour {
  public:
    using Keywords = std::span<const std::string_view>;

    void SetColor(int32_t name, const Color& value) { Pending().SetColor(name, value); }
    void SetFloat(int32_t name, float value) { Pending().SetFloat(name, value); }
    void SetVector(int32_t name, const glm::vec2& value) { Pending().SetVector(name, {value, 0, 0}); }
    void SetTexture(int32_t name, std::shared_ptr<Texture> value) {
        Pending().SetTexture(name, std::move(value));
    }

    void EnableKeyword(std::string_view keyword) {
        _keywordOperations.push_back({std::string(keyword), true});
    }
    void DisableKeyword(std::string_view keyword) {
        _keywordOperations.push_back({std::string(keyword), false});
    }
    // Nothing uses these yet.
    void EnableKeywords(Keywords keywords);
    void DisableKeywords(Keywords keywords);
    // This one of them, and none of the others.
    void EnableKeyword(std::string_view keyword, Keywords keywords);

    void OnCreated() override;
    void OnStart() override { RegisterLateUpdate(); }
    void ManagedLateUpdate() override;

  private:
    struct KeywordOperation {
        std::string Keyword;
        bool Enabled;
    };

    PropertyBlock& Pending() {
        _hasPendingProperties = true;
        return _propertyBlock;
    }

    std::vector<Ref<Renderer>> _renderers;
    std::vector<Asset<Material>> _materials;
    std::vector<KeywordOperation> _keywordOperations;
    PropertyBlock _propertyBlock;
    bool _hasPendingProperties = false;
};

// The three below work through the overrides beside them, which they bring along.
class MaterialController : public Component {
  public:
    void OnCreated() override { _overrides = GetOrAdd<MaterialPropertyOverrides>(Object()); }

  protected:
    Ref<MaterialPropertyOverrides> _overrides;
};

// Nothing uses it yet.
class HitColorController : public MaterialController {
  public:
    void SetColor(const Color& color);
    void ResetColor() { SetColor(Color(0)); }
};

// Nothing uses it yet.
class OutlineController : public MaterialController {
  public:
    void SetOutline(const Color& color, float thickness);
};

// Lays a pattern over the whole model. Nothing uses it yet.
class MaterialOverlayController : public MaterialController {
  public:
    struct OverlayConfig {
        std::shared_ptr<Platform::Texture> Texture;
        Platform::Color Color{1};
        glm::vec2 Speed{};
        float Scale = 1;
        bool Animated = false;
        // It multiplies instead of adding light.
        bool Modulate = false;
    };

    struct Keywords {
        static constexpr std::string_view Overlay = "_OVERLAY_ON", OverlayMod = "_OVERLAYMOD_ON",
                                          AnimatedOverlay = "_ANIMATEDOVERLAY_ON",
                                          AnimatedOverlayMod = "_ANIMATEDOVERLAYMOD_ON";
        // By 2 for animated, plus 1 for modulating.
        static constexpr std::string_view All[] = {Overlay, OverlayMod, AnimatedOverlay, AnimatedOverlayMod};
    };

    void EnableOverlay(const OverlayConfig& config);
    void DisableOverlay();
};

}
