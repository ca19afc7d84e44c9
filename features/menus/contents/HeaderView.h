#pragma once

#include <map>

#include "platform/text/TextElement.h"
#include "platform/ui/Image.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

// What the header says of a content: words, a text of the master data, a picture or a template.
struct Caption {
    std::string text;
    UiTextType table = UiTextType::None;
    int32_t id = 0;
    Asset<Sprite> picture;
    Asset<SceneObject> object;
    // Off for a content that shows currencies of its own there.
    bool currency = true;
    FIELDS(text, table, id, picture, object, currency);

    void OnRead(AuthoredReader& reader) const { CheckText(table, id, reader); }
};

// The bar above all contents.
class HeaderView final : public UIBehaviour {
  public:
    void Show() { _header->SetActive(true); }
    void Hide() { _header->SetActive(false); }
    void SetCaption(const Caption& caption);

    void OnStart() override { SetCaption({}); }

    FIELDS_AFTER(UIBehaviour, _header, _title, _captionImage, _captionHolder, _currency);

  private:
    Ref<SceneObject> _header;
    Ref<TextElement> _title;
    Ref<Image> _captionImage;
    Ref<SceneObject> _captionHolder, _currency;

    // By the id of their templates.
    std::map<int32_t, Ref<SceneObject>> _captionCache;
};

}
