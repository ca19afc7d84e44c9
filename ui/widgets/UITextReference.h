#pragma once

#include <span>

#include "platform/scene/OptionalRef.h"
#include "platform/text/PlainText.h"
#include "platform/text/RichText.h"
#include "ui/widgets/UiText.h"

namespace Platform {
class AuthoredReader;
}

namespace Tovanel::UI {

// A text, whichever renderer draws it: the one that it names, else the one on its object. Without any,
// writing does nothing and reading gives nothing.
class UITextReference : public Component {
  public:
    static constexpr bool ComesByItself = true;

    struct BindStringId {
        Ref<UI::UITextReference> UITextReference;
        int32_t Id = 0;
        int32_t Value = 0;
        FIELDS(UITextReference, Id, Value);
    };

    PlainText* U() const;
    RichText* T() const;
    // The plain one where there are both.
    TextElement* Graphic() const;

    const std::string& Text() const;
    void SetText(std::string text);
    float FontSize() const;
    void SetFontSize(float size);
    Color GetColor() const;
    void SetColor(const Color& color);
    void SetMaterial(std::shared_ptr<Material> material);

    void OnRead(AuthoredReader& reader) const;

    FIELDS(_canvasUi, _richText);

  private:
    OptionalRef<PlainText> _canvasUi;
    OptionalRef<RichText> _richText;
};

// A text of the master data. In a template it is written "text": "@Shop/10033042", with " {}" behind for a
// format.
class UITextReferenceBind final : public UITextReference {
  public:
    static constexpr int Order = 1;
    static constexpr bool ComesByItself = false;

    // A format keeps its authored text until it is filled.
    void Bind(UiTextType type, int32_t id, bool byFormat);

    template <class... Arguments>
    void Format(const Arguments&... arguments) {
        SetText(UiText::Format(_type, _id, arguments...));
    }

    void OnCreated() override;
    void OnRead(AuthoredReader& reader) const;

    FIELDS_AFTER(UITextReference, AS(_type, "table"), _id, _byFormat);

  private:
    UiTextType _type = UiTextType::None;
    int32_t _id = 0;
    bool _byFormat = false;
};

// Fills several texts from one table. Nothing uses it yet.
class UITextBind final : public Component {
  public:
    void OnCreated() override;
    void OnRead(AuthoredReader& reader) const;

    FIELDS(AS(_type, "table"), AS(_uiTextReferenceIds, "texts"));

  private:
    UiTextType _type = UiTextType::None;
    std::vector<UITextReference::BindStringId> _uiTextReferenceIds;
};

// For whatever names a text by its table and id: there must be one.
void CheckText(UiTextType type, int32_t id, AuthoredReader& reader);

namespace UITextReferenceExt {

// The first whose object has this name, or none.
UITextReference* At(std::span<const Ref<UITextReference>> references, std::string_view key);

}

}
