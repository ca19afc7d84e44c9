#pragma once

#include "platform/text/TextElement.h"

namespace Platform {

// Drawn from distance fields: sharp in every size, also in the world, with the outline, underlay and glow of
// its material, whose shader is "UI/DistanceField". Its tags are <color>, <size>, <b>, <cspace> and <sprite>.
class RichText final : public TextElement {
  public:
    void SetFontSize(float size) { Change(_fontSize, size, Size); }

    // Where <sprite=0> and the like are from.
    void SetSprites(std::shared_ptr<SpriteSheet> sprites) {
        Change(_sprites, Asset<SpriteSheet>(std::move(sprites)), Size);
    }

    TextSettings Settings() override;

    FIELDS_AFTER(TextElement, _sprites);

  private:
    Markup Tags() const override { return Markup::Rich; }
    bool IsForPixels() const override { return false; }
    std::shared_ptr<Material> UsualMaterial() const override;
    bool Draw(const TextLayout& layout, float scale, TextMesh& mesh, bool now) const override;

    Asset<SpriteSheet> _sprites;
};

}
