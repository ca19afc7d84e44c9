/*
 * Shows a content's caption as text, picture or a copy of a template, and clears what the former
 * caption left.
 */
#include "features/menus/contents/HeaderView.h"

#include "platform/scene/Template.h"

namespace Tovanel::UI {

COMPONENT(HeaderView);

void HeaderView::SetCaption(const Caption& caption) {
    _title->SetText(UiText::Reference(caption.table, caption.id).value_or(caption.text));
    _currency->SetActive(caption.currency);

    _captionImage->SetEnabled(bool(caption.picture));
    _captionImage->SetSprite(caption.picture.Shared());
    if (caption.picture) _captionImage->SetNativeSize();

    for (SceneObject* other : _captionHolder->Children()) other->SetActive(false);
    if (!caption.object) return;
    // A template is copied the first time only; later captions with the same one switch its copy
    // back on.
    Ref<SceneObject>& made = _captionCache[caption.object->InstanceId()];
    if (!made) made = Instantiate(caption.object, _captionHolder.Get());
    made->SetActive(true);
}

}
