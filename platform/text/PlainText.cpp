/*
 * Hands the text's colour and its outline to MakePlainMesh, which does the drawing from the
 * layout.
 */
#include "platform/text/PlainText.h"

#include "platform/scene/ComponentFields.h"

namespace Platform {

COMPONENT(PlainText);

bool PlainText::Draw(const TextLayout& layout, float scale, TextMesh& mesh, bool now) const {
    return MakePlainMesh(layout, {GetColor(), _outlineColor, _outlineWidth}, scale, mesh, now);
}

}
