/*
 * Turns the JSON text of a template into a tree of objects outside every scene. ReadTemplate
 * parses the text and lets TreeReader work in passes: ReadObject walks the text, makes objects and
 * components and queues their fields in _waiting; AddImplied lets short forms add what they need;
 * ReadFields works through the queue; Complete finishes and checks the components. Errors gather
 * in the shared AuthoredReader, whose path and current tree follow the walk, and a recorded error
 * keeps the later passes from running.
 */
#include <algorithm>

#include "platform/scene/Layers.h"
#include "platform/scene/ShortForm.h"
#include "platform/scene/StyleSheet.h"
#include "platform/scene/Template.h"
#include "platform/scene/TemplateCopy.h"
#include "platform/scene/Validated.h"

namespace Platform {

std::vector<ShortForm>& ShortForm::All() {
    // Built on the first call, so forms can be registered while static objects of other files are
    // still being initialised, in whatever order.
    static std::vector<ShortForm> forms;
    return forms;
}

namespace {

constexpr std::string_view s_members[] = {"name",  "template",   "open",     "style",    "tag",
                                          "layer", "active",     "position", "rotation", "scale",
                                          "set",   "components", "into",     "children"};
// Styles that stand on each other more deeply do so in a circle.
constexpr int DeepestStyle = 16;

// Members that begin with a capital letter are taken as component types, which keeps them apart
// from the members of the object itself. The cast is there because isupper is undefined for
// negative chars.
bool NamesComponent(std::string_view member) { return !member.empty() && std::isupper(uint8_t(member[0])); }

// Makes the tree first, so that fields can name any object of it, then reads the fields.
class TreeReader {
  public:
    explicit TreeReader(AuthoredReader& reader) : _reader(reader) {}

    std::shared_ptr<SceneObject> Read(const JsonValue& from, const std::string& name) {
        SceneObject* const copy = CopyTemplate(from);
        const std::shared_ptr<SceneObject> top = copy ? TemplateCopy::Own(copy) : TemplateCopy::NewTop("");
        // The name from the file is set before ReadObject, so that a "name" in the text replaces
        // it.
        top->SetName(name);
        if (Member(from, "open", false)) _reader.LeaveOpen();
        _reader.SetTree(top.get());
        ReadObject(from, *top);
        if (_reader.Error().empty()) AddImplied(*top);
        if (_reader.Error().empty()) ReadFields();
        // ReadFields leaves the tree of its last entry behind, which may be a styled object, so
        // the whole tree is set again for Complete.
        _reader.SetTree(top.get());
        if (_reader.Error().empty()) Complete(*top);
        TemplateCopy::ForgetPlaces(*top);
        return top;
    }

  private:
    using Below = AuthoredReader::Below;

    // The fields of a component, or a short form.
    struct Waiting {
        SceneObject* object;
        Component* component;
        const ShortForm* form;
        JsonValue from;
        std::string path;
        // The tree in which names were being looked up when the entry was queued. Within a style
        // this is the styled object, not the whole template.
        SceneObject* tree;
    };

    // The given value doubles as the default: it comes back unchanged where the member is missing,
    // so passing the object's present value keeps what a template or style has set.
    template <class T>
    T Member(const JsonValue& from, std::string_view name, T otherwise) {
        const Below below(_reader, name);
        _reader.Read(from.Member(name), otherwise);
        return otherwise;
    }

    template <class F>
    void EachOf(const JsonValue& from, std::string_view name, const F& read) {
        const JsonValue list = from.Member(name);
        if (list.IsMissing()) return;
        const Below below(_reader, name);
        if (!list.IsList()) return _reader.Fail("a list was expected");
        for (size_t i = 0; i < list.Size(); ++i) {
            const Below element(_reader, std::to_string(i));
            read(list.Element(i));
        }
    }

    SceneObject* CopyTemplate(const JsonValue& from) {
        const auto original = Member(from, "template", Asset<SceneObject>());
        return original ? TemplateCopy::CopyTree(*original, nullptr, nullptr) : nullptr;
    }

    void ReadObject(const JsonValue& from, SceneObject& to) {
        if (!from.IsObject()) return _reader.Fail("an object was expected");
        CheckMembers(from);
        // Styles come first, so that the object's own members, read after them, win. The same
        // holds for fields, as ReadFields keeps the order in which entries were queued.
        ReadStyles(from.Member("style"), to);
        ReadSwitches(from, to);
        ReadPlace(from, to);
        ReadComponents(from, to);
        for (const ShortForm& form : ShortForm::All()) {
            if (from.Member(form.Name).IsMissing()) continue;
            const Below below(_reader, form.Name);
            _waiting.push_back({&to, nullptr, &form, from.Member(form.Name), _reader.Path(), _reader.Tree()});
        }
        // Done before the children, so "set" and "into" reach objects from the template or a
        // style, but none from this object's own "children".
        ReadChanges(from, to);
        ReadChildren(from, "children", to);
    }

    void CheckMembers(const JsonValue& from) {
        for (const std::string& name : from.Names()) {
            if (NamesComponent(name) || std::ranges::count(s_members, name)) continue;
            if (std::ranges::count(ShortForm::All(), name, &ShortForm::Name)) continue;
            std::vector<std::string> known(std::begin(s_members), std::end(s_members));
            for (const ShortForm& form : ShortForm::All()) known.emplace_back(form.Name);
            const Below below(_reader, name);
            _reader.FailUnknown("member", name, known);
        }
    }

    void ReadStyles(const JsonValue& names, SceneObject& to) {
        if (names.IsMissing()) return;
        const Below below(_reader, "style");
        if (!names.IsList()) return ReadStyle(names, to);
        for (size_t i = 0; i < names.Size(); ++i) ReadStyle(names.Element(i), to);
    }

    void ReadStyle(const JsonValue& from, SceneObject& to) {
        std::string name;
        if (!from.Get(name)) return _reader.Fail("the name of a style was expected");
        const StyleSheet* const sheet = _reader.Styles();
        // Without a style sheet the name is passed over in silence. After an error no further
        // style is entered, which also ends a circle quickly where styles name several others.
        if (!sheet || !_reader.Error().empty()) return;
        if (sheet->Style(name).IsMissing()) return _reader.FailUnknown("style", name, sheet->StyleNames());
        // Depths 0 to 15 are allowed. A style that names itself is entered 16 times and refused at
        // the 17th.
        if (_styleDepth == DeepestStyle) return _reader.Fail("the style \"" + name + "\" stands on itself");

        const Below below(_reader, name);
        SceneObject* const tree = _reader.Tree();
        // Names in the style's fields are looked up from the styled object, so one style can serve
        // several objects of a template.
        _reader.SetTree(&to);
        ++_styleDepth;
        ReadObject(sheet->Style(name), to);
        --_styleDepth;
        _reader.SetTree(tree);
    }

    void ReadSwitches(const JsonValue& from, SceneObject& to) {
        to.SetName(Member(from, "name", to.Name()));
        to.SetTag(Member(from, "tag", to.Tag()));
        to.SetActive(Member(from, "active", to.IsActive()));
        const Below below(_reader, "layer");
        int32_t layer = to.Layer();
        if (std::string name; from.Member("layer").Get(name)) {
            layer = Layers::ByName(name);
            if (layer < 0) _reader.FailUnknown("layer", name, Layers::Names());
        } else {
            _reader.Read(from.Member("layer"), layer);
        }
        if (layer < 0 || layer > 31) _reader.Fail("layers go from 0 to 31");
        to.SetLayer(layer);
    }

    void ReadPlace(const JsonValue& from, SceneObject& to) {
        const auto has = [&](const char* name) { return !from.Member(name).IsMissing(); };
        // Each part is set only when it's written, so the place from a template or style survives
        // a text that changes, say, the position alone.
        if (has("position")) to.SetLocalPosition(Member(from, "position", glm::vec3(0)));
        if (has("rotation")) to.SetLocalEuler(Member(from, "rotation", glm::vec3(0)));
        if (has("scale")) to.SetLocalScale(Member(from, "scale", glm::vec3(1)));
    }

    void ReadComponents(const JsonValue& from, SceneObject& to) {
        // What is there already is changed, not added again.
        std::vector<Component*> former = to.Components();
        for (const std::string& name : from.Names()) {
            if (!NamesComponent(name)) continue;
            const Below below(_reader, name);
            ReadComponent(name, from.Member(name), to, former);
        }
        EachOf(from, "components", [&](const JsonValue& fields) {
            ReadComponent(Member(fields, "type", std::string()), fields, to, former);
        });
    }

    void ReadComponent(const std::string& name, const JsonValue& from, SceneObject& to,
                       std::vector<Component*>& former) {
        const ComponentType* const type = ComponentType::ByName(name);
        if (!type || !type->make) return FailComponent(name);
        const auto known = std::ranges::find(former, type, [](const Component* c) { return &c->Type(); });
        Component* const component = known == former.end() ? to.Add(*type) : *known;
        // A found component is taken off the list, so one text changes it at most once here. If
        // the object has one component of a type and the text names two, the first entry changes
        // it and the second adds another.
        if (known != former.end()) former.erase(known);
        TemplateCopy::SetEnabled(*component, Member(from, "enabled", component->IsEnabled()));
        _waiting.push_back({&to, component, nullptr, from, _reader.Path(), _reader.Tree()});
    }

    void FailComponent(const std::string& name) {
        std::vector<std::string> known, fitting;
        for (const ComponentType* type : ComponentType::All()) {
            if (!type->authored || !type->make) continue;
            known.push_back(type->name);
            if (type->IsNamed(name)) fitting.push_back(TypeName(*type->info));
        }
        if (fitting.size() < 2) return _reader.FailUnknown("component", name, known);
        std::ranges::sort(fitting);
        _reader.Fail('"' + name + "\" may be " + fitting[0] + " or " + fitting[1]);
    }

    // All are found before any is changed, so that nothing new is taken for one of them.
    void ReadChanges(const JsonValue& from, SceneObject& top) {
        const auto find = [&](const char* member) {
            const JsonValue changes = from.Member(member);
            const Below below(_reader, member);
            if (!changes.IsMissing() && !changes.IsObject())
                _reader.Fail("objects by their names were expected");
            std::vector<std::pair<std::string, SceneObject*>> found;
            for (const std::string& name : changes.Names()) {
                const Below named(_reader, name);
                if (SceneObject* const object = _reader.FindBelow(top, name))
                    found.emplace_back(name, object);
            }
            return found;
        };
        const auto set = find("set"), into = find("into");
        for (const auto& [name, object] : set) {
            const Below below(_reader, "set/" + name);
            const JsonValue change = from.Member("set").Member(name);
            if (!change.Member("template").IsMissing())
                _reader.Fail("only a new object can stand on a template");
            ReadObject(change, *object);
        }
        const Below below(_reader, "into");
        // In "into", an object's name stands before a list of new children for it, so the list is
        // read as if it were that object's "children".
        for (const auto& [name, object] : into) ReadChildren(from.Member("into"), name, *object);
    }

    void ReadChildren(const JsonValue& from, std::string_view member, SceneObject& parent) {
        // A snapshot from before the list: a new child may not take the name of one of these, but
        // new ones aren't compared with each other.
        const std::vector<SceneObject*> former = parent.Children();
        EachOf(from, member, [&](const JsonValue& child) {
            const std::string name = Member(child, "name", std::string());
            if (!name.empty() && std::ranges::count(former, name, &SceneObject::Name))
                return _reader.Fail('"' + name + "\" is there already: \"set\" changes it");
            SceneObject* const copy = CopyTemplate(child);
            // Placed before it's read, so the child already hangs below its parent when its own
            // members and changes apply. The scene stays null, as for the whole template.
            if (copy) TemplateCopy::Place(*copy, &parent, nullptr);
            ReadObject(child, copy ? *copy : *TemplateCopy::NewChild(parent, "Object"));
        });
    }

    void AddImplied(SceneObject& top) {
        for (const Waiting& waiting : _waiting) {
            if (waiting.form && waiting.form->Add) waiting.form->Add(*waiting.object, waiting.from);
        }
        const std::vector<SceneObject*> all = top.Children(true, true);
        // Comes after the Add calls, so that Imply sees what those have put in. It goes through
        // the list from the back.
        if (ShortForm::Imply)
            std::for_each(all.rbegin(), all.rend(), [](auto* one) { ShortForm::Imply(*one); });
    }

    void ReadFields() {
        for (const Waiting& waiting : _waiting) {
            const Below below(_reader, waiting.path);
            _reader.SetTree(waiting.tree);
            if (waiting.form) {
                waiting.form->Read(*waiting.object, waiting.from, _reader);
            } else {
                waiting.component->Type().authored->read(*waiting.component, waiting.from, _reader);
            }
        }
    }

    // An error stands where the text has last spoken of the component, or else of its object.
    std::string PathOf(const Component& component) const {
        const Waiting* best = nullptr;
        for (const Waiting& waiting : _waiting) {
            if (waiting.object != &component.Object()) continue;
            // With entries for A, B, A and B, asking for A ends on the third. A component without
            // an entry of its own, such as an implied one, gets the object's last entry.
            if (waiting.component == &component || !best || best->component != &component) best = &waiting;
        }
        return best ? best->path : "";
    }

    void Complete(SceneObject& top) {
        for (const SceneObject* object : top.Children(true, true)) {
            // A copy of the list, so that complete may add components to the object while the loop
            // runs.
            for (Component* component : std::vector(object->Components())) {
                const AuthoredType* const authored = component->Type().authored;
                if (!authored) continue;
                const Below below(_reader, _reader.IsStrict() ? PathOf(*component) : "");
                authored->complete(*component, _reader);
                const auto* const ruled = _reader.IsStrict() ? dynamic_cast<Validated*>(component) : nullptr;
                const std::string wrong = ruled ? ruled->Validate(object->Name()) : "";
                if (!wrong.empty()) _reader.Fail(wrong);
            }
        }
    }

    AuthoredReader& _reader;
    std::vector<Waiting> _waiting;
    int _styleDepth = 0;
};

// Drops the type for the registry of assets. The pointer is made from one to a SceneObject, which
// is what makes the cast back in Details::TopOfTemplate valid.
Result<std::shared_ptr<void>> ReadTemplateAsset(const std::string& address, std::string_view bytes,
                                                AssetFinder& assets) {
    auto read = ReadTemplate(address, bytes, assets);
    if (!read) return Failure{read.Error()};
    return std::shared_ptr<void>(std::move(*read));
}
const RegisterAsset<SceneObject> s_template("Template", &ReadTemplateAsset);

}

Result<std::shared_ptr<SceneObject>> ReadTemplate(const std::string& file, std::string_view text,
                                                  AssetFinder& assets) {
    const JsonText json(text);
    if (!json.Error().empty()) return Failure{file + ", " + json.Error()};
    // From "kit/RowView.json" the name becomes "RowView": what follows the last slash, up to the
    // first dot. Without a slash, rfind gives npos, and adding 1 wraps to 0, so the whole text is
    // kept.
    const std::string name = file.substr(file.rfind('/') + 1);
    AuthoredReader reader(file, assets, nullptr);
    const auto top = TreeReader(reader).Read(json.Root(), name.substr(0, name.find('.')));
    if (!reader.Error().empty()) return Failure{reader.Error()};
    return top;
}

}
