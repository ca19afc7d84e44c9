#include "platform/text/RichText.h"

#include "platform/scene/ComponentFields.h"
#include "platform/text/SpriteSheet.h"

namespace Platform {

COMPONENT(RichText);

bool RichText::Draw(const TextLayout& layout, float scale, TextMesh& mesh, bool now) const {
    return MakeFieldMesh(layout, GetColor(), _sprites.Get(), scale, mesh, now);
}

TextSettings RichText::Settings() const {
    TextSettings settings = TextElement::Settings();
    settings.Sprites = _sprites.Shared();
    return settings;
}

}
