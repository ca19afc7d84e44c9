#include "platform/text/RichText.h"

#include "platform/scene/ComponentFields.h"

namespace Platform {

COMPONENT(RichText);

bool RichText::Draw(const TextLayout& layout, float scale, TextMesh& mesh, bool now) const {
    return MakeFieldMesh(layout, GetColor(), scale, mesh, now);
}

}
