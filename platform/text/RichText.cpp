/*
 * Draws through MakeFieldMesh and adds the sprite sheet to the settings that the base class gives.
 */
#include "platform/text/RichText.h"

#include "platform/drawing/materials/Shader.h"
#include "platform/scene/ComponentFields.h"
#include "platform/text/SpriteSheet.h"

namespace Platform {

COMPONENT(RichText);

std::shared_ptr<Material> RichText::UsualMaterial() const {
    // Made on the first call and never deleted, so no destructor of the material runs at the end
    // of the program.
    static const auto& usual =
        *new std::shared_ptr<Material>(std::make_shared<Material>(Shader::Find("UI/DistanceField")));
    return usual;
}

bool RichText::Draw(const TextLayout& layout, float scale, TextMesh& mesh, bool now) const {
    return MakeFieldMesh(layout, GetColor(), _sprites.Get(), scale, mesh, now);
}

TextSettings RichText::Settings() {
    TextSettings settings = TextElement::Settings();
    settings.Sprites = _sprites.Shared();
    return settings;
}

}
