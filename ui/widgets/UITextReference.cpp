/*
 * Gives one way to read and change a text, whether plain or rich, and fills texts from tables by
 * type and id. The short form "text" leads in from templates: AddText adds a UITextReferenceBind
 * where a value starts with '@', and ReadText then stores the type and id in it or sets the words
 * as they are. Stored ids become words in OnCreated, and OnRead checks them through CheckText.
 */
#include "ui/widgets/UITextReference.h"

#include <charconv>

#include "data/masterdata/MasterDataTable.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/ShortForm.h"

namespace Tovanel::UI {

COMPONENT(UITextReference);
COMPONENT(UITextReferenceBind);
COMPONENT(UITextBind);

// Checks only in strict reading and once the tables are loaded; otherwise a wrong id passes here
// without a word.
void CheckText(UiTextType type, int32_t id, AuthoredReader& reader) {
    if (type == UiTextType::None || !reader.IsStrict() || !Data::MasterDataTable::IsLoaded()) return;
    if (!UiText::Reference(type, id)) reader.Fail(Format("there is no text {0} in {1}", id, type));
}

namespace {

// Its own text or, of a part, its caption.
TextElement* TextOf(const SceneObject& object) {
    // An own text wins over any caption below, and a caption is found even where it is switched
    // off.
    if (TextElement* const own = object.Get<TextElement>()) return own;
    for (TextElement* text : object.GetAllBelow<TextElement>(Inactive::Include))
        if (text->Object().Name() == "Caption") return text;
    return nullptr;
}

// "Shop" of UiShopText.
std::string TableName(UiTextType type) {
    const std::string name = NameOf(type);
    // In "UiShopText" the last "Text" begins at 6, so 6 - 2 = 4 letters are taken from place 2. A
    // "Text" earlier in the name would be kept.
    return name.substr(2, name.rfind("Text") - 2);
}

// The text must begin with '@', which the caller has checked. "@Shop/10033042 {}" loses its last
// three characters and binds by format; then the table is "Shop" and the id 10033042. Anything
// left behind the number is an error.
void BindText(UITextReferenceBind& bind, std::string_view written, AuthoredReader& reader) {
    const bool byFormat = written.ends_with(" {}");
    if (byFormat) written.remove_suffix(3);
    const size_t slash = written.find('/');
    const char* const end = written.data() + written.size();
    int32_t id = 0;
    if (slash == written.npos || std::from_chars(written.data() + slash + 1, end, id).ptr != end)
        return reader.Fail("a text such as \"@Shop/10033042\" was expected");
    const std::string_view table = written.substr(1, slash - 1);
    // Gathers the names passed on the way, so that a failure can list every table there is.
    std::vector<std::string> tables;
    for (const UiTextType type : Values<UiTextType>()) {
        if (type == UiTextType::None || tables.emplace_back(TableName(type)) != table) continue;
        CheckText(type, id, reader);
        return bind.Bind(type, id, byFormat);
    }
    reader.FailUnknown("table of texts", table, tables);
}

// Must have run before ReadText gets the same value, which counts on the component being there for
// an '@' text.
void AddText(SceneObject& object, const JsonValue& from) {
    const TextElement* const text = TextOf(object);
    std::string written;
    from.Get(written);
    if (text && written.starts_with('@') && !text->Object().Get<UITextReferenceBind>())
        text->Object().Add<UITextReferenceBind>();
}

void ReadText(SceneObject& object, const JsonValue& from, AuthoredReader& reader) {
    TextElement* const text = TextOf(object);
    if (!text) return reader.Fail("a text needs a style, such as \"body\"");
    std::string written;
    reader.Read(from, written);
    // A caption may be switched off in the template; giving it words switches it on.
    if (&text->Object() != &object) text->Object().SetActive(true);
    UITextReferenceBind* const bind = text->Object().Get<UITextReferenceBind>();
    if (written.starts_with('@')) return BindText(*bind, written, reader);
    // The binding below is set to go by format, which keeps its OnCreated from writing over these
    // words.
    text->SetText(written);
    // The words win over an id that the template below has given.
    if (bind) bind->Bind(UiTextType::None, 0, true);
}

const ShortForm::Register s_text({{"text", &AddText, &ReadText}});

}

// As soon as one of the two references is set, both U and T go by the references alone; the
// components beside this one count only when neither is set.
PlainText* UITextReference::U() const {
    return _canvasUi || _richText ? _canvasUi.Get() : Object().Get<PlainText>();
}
RichText* UITextReference::T() const {
    return _canvasUi || _richText ? _richText.Get() : Object().Get<RichText>();
}

TextElement* UITextReference::Graphic() const {
    TextElement* const plain = U();
    return plain ? plain : T();
}

const std::string& UITextReference::Text() const {
    // Lives on after the call, so the reference returned stays valid where there is no text.
    static const std::string none;
    return Graphic() ? Graphic()->Text() : none;
}

void UITextReference::SetText(std::string text) {
    if (TextElement* const shown = Graphic()) shown->SetText(std::move(text));
}

float UITextReference::FontSize() const { return Graphic() ? Graphic()->FontSize() : 0; }

void UITextReference::SetFontSize(float size) {
    // A plain text takes whole sizes only, so 18.7 becomes 18; a rich one keeps the fraction.
    if (PlainText* const plain = U()) return plain->SetFontSize(int(size));
    if (RichText* const rich = T()) rich->SetFontSize(size);
}

Color UITextReference::GetColor() const { return Graphic() ? Graphic()->GetColor() : Color(0); }

void UITextReference::SetColor(const Color& color) {
    if (TextElement* const shown = Graphic()) shown->SetColor(color);
}

void UITextReference::SetMaterial(std::shared_ptr<Material> material) {
    if (TextElement* const shown = Graphic()) shown->SetMaterial(std::move(material));
}

void UITextReference::OnRead(AuthoredReader& reader) const {
    if (!Graphic()) reader.Complain(Object().Path() + " is named as a text and has none");
}

// Only stores. The words are set in OnCreated, so a call after that does not change what is shown.
void UITextReferenceBind::Bind(UiTextType type, int32_t id, bool byFormat) {
    _type = type;
    _id = id;
    _byFormat = byFormat;
}

// A text bound by format is left alone here. For the others an id without a text shows blank.
void UITextReferenceBind::OnCreated() {
    if (!_byFormat) SetText(UiText::Reference(_type, _id).value_or(""));
}

void UITextReferenceBind::OnRead(AuthoredReader& reader) const {
    UITextReference::OnRead(reader);
    CheckText(_type, _id, reader);
}

// All entries share one table. One without a target is skipped, and an id without a text blanks
// its target.
void UITextBind::OnCreated() {
    for (const auto& entry : _uiTextReferenceIds)
        if (entry.UITextReference)
            entry.UITextReference->SetText(UiText::Reference(_type, entry.Id).value_or(""));
}

void UITextBind::OnRead(AuthoredReader& reader) const {
    for (const auto& entry : _uiTextReferenceIds) CheckText(_type, entry.Id, reader);
}

// Goes by the name of the object and takes the first match; dead references are passed over, and
// null means no match.
UITextReference* UITextReferenceExt::At(std::span<const Ref<UITextReference>> references,
                                        std::string_view key) {
    for (const Ref<UITextReference>& reference : references)
        if (reference && reference->Object().Name() == key) return reference.Get();
    return nullptr;
}

}
