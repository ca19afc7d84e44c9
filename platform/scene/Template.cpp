#include "platform/scene/Template.h"

#include <algorithm>

#include "platform/animation/PlainAnimator.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Hooks.h"
#include "platform/scene/Layers.h"
#include "platform/scene/Rotation.h"

namespace Platform {

// Builds trees outside every scene, and copies them into one.
class TemplateCopy {
  public:
    static std::shared_ptr<SceneObject> NewTop(std::string name) {
        return {new SceneObject(std::move(name)), [](SceneObject* top) { Hooks::Delete(*top); }};
    }

    static SceneObject* NewChild(SceneObject& parent, std::string name) {
        auto* child = new SceneObject(std::move(name));
        child->_parent = &parent;
        child->_scene = parent._scene;
        child->_dying = parent._dying;
        parent._children.push_back(child);
        return child;
    }

    static SceneObject* CopyTree(const SceneObject& original, SceneObject* parent, Scene* scene) {
        SceneObject* const copy = MakeObjects(original, parent, scene);
        CopyFields(original);
        return copy;
    }

    static void Place(SceneObject& copy, SceneObject* parent, Scene* scene) {
        copy._parent = parent;
        copy._scene = scene;
        if (auto* siblings = copy.Siblings()) siblings->push_back(&copy);
        copy._stale = false;
        copy.MarkMoved();
    }

    static SceneObject* CopyOf(const SceneObject* object) { return object ? object->_copy : nullptr; }
    static Component* CopyOf(const Component* component) { return component ? component->_copy : nullptr; }
    // For fields that were read after somebody asked for places.
    static void ForgetPlaces(const SceneObject& object) {
        object._stale = true;
        for (const SceneObject* child : object._children) ForgetPlaces(*child);
    }
    static void SwitchOff(SceneObject& object) { object._active = false; }
    static void SetEnabled(Component& component, bool enabled) { component._enabled = enabled; }

  private:
    static SceneObject* MakeObjects(const SceneObject& original, SceneObject* parent, Scene* scene) {
        auto* copy = new SceneObject(original._name);
        original._copy = copy;
        copy->_parent = parent;
        copy->_scene = scene;
        copy->_tag = original._tag;
        copy->_layer = original._layer;
        copy->_active = original._active;
        copy->_localPosition = original._localPosition;
        copy->_localRotation = original._localRotation;
        copy->_localScale = original._localScale;
        copy->_components.reserve(original._components.size());
        for (const Component* component : original._components) {
            if (component->_dying) continue;
            Component* const made = component->Type().make();
            component->_copy = made;
            made->_object = copy;
            made->_type = component->_type;
            made->_enabled = component->_enabled;
            copy->_components.push_back(made);
            copy->FollowRule(*made);
        }
        copy->_children.reserve(original._children.size());
        for (const SceneObject* child : original._children) {
            copy->_children.push_back(MakeObjects(*child, copy, scene));
        }
        return copy;
    }

    static void CopyFields(const SceneObject& original) {
        struct Forget {
            const SceneObject& top;
            ~Forget() { ForgetCopies(top); }
        } const forget{original};
        CopyFieldsBelow(original);
    }
    static void CopyFieldsBelow(const SceneObject& original) {
        for (const Component* component : original._components) {
            const AuthoredType* authored = component->Type().authored;
            if (authored && component->_copy) authored->copy(*component, *component->_copy);
        }
        for (const SceneObject* child : original._children) CopyFieldsBelow(*child);
    }
    static void ForgetCopies(const SceneObject& original) {
        original._copy = nullptr;
        for (const Component* component : original._components) component->_copy = nullptr;
        for (const SceneObject* child : original._children) ForgetCopies(*child);
    }
};

SceneObject* Details::CopyOf(const SceneObject* object) { return TemplateCopy::CopyOf(object); }
Component* Details::CopyOf(const Component* component) { return TemplateCopy::CopyOf(component); }
std::shared_ptr<SceneObject> Details::TopOfTemplate(const std::shared_ptr<void>& found) {
    return std::static_pointer_cast<SceneObject>(found);
}

std::shared_ptr<SceneObject> MakeTemplate(std::string name) { return TemplateCopy::NewTop(std::move(name)); }

SceneObject* Instantiate(const SceneObject& original, SceneObject* parent, const Place& place, Begin begin) {
    Scene* const scene = parent ? parent->GetScene() : ActiveScene().get();
    SceneObject* const copy = TemplateCopy::CopyTree(original, nullptr, nullptr);
    if (begin == Begin::Inactive) TemplateCopy::SwitchOff(*copy);
    const glm::vec3 position = copy->LocalPosition();
    const glm::quat rotation = copy->LocalRotation();
    for (SceneObject* object : copy->Children(true, true))
        Hooks::EnterScene(*object, scene, parent && parent->IsDying());
    TemplateCopy::Place(*copy, parent, scene);
    if (place.kind == Place::Origin || place.kind == Place::Given) {
        copy->SetLocalPosition(place.position);
        copy->SetLocalRotation(place.rotation);
    }
    if (parent && place.kind == Place::KeepWorld) {
        copy->SetWorldRotation(rotation);
        copy->SetWorldPosition(position);
    }
    Hooks::FollowActivity({&copy, 1});
    return copy;
}

void PlainTemplate::FillAll(Component& component) {
    const AuthoredType* authored = component.Type().authored;
    if (!authored) return;
    authored->fillPlain(component, *this);
    if (!authored->states.empty()) GivePlainStates(component, authored->states);
}

SceneObject* PlainTemplate::MakeChild(SceneObject& parent, std::string name) {
    return TemplateCopy::NewChild(parent, std::move(name));
}

std::shared_ptr<SceneObject> PlainTemplate::MakeRow(const ComponentType& type) const {
    const std::shared_ptr<SceneObject> top = MakeTemplate(type.name);
    PlainTemplate(_depth + 1).FillAll(*top->Add(type));
    if (Dress) Dress(*top, true);
    return top;
}

std::shared_ptr<SceneObject> MakePlainTemplate(const ComponentType& type) {
    const std::shared_ptr<SceneObject> top = MakeTemplate(type.name);
    PlainTemplate().FillAll(*top->Add(type));
    if (PlainTemplate::Dress) PlainTemplate::Dress(*top, false);
    return top;
}

// ---- reading ----

namespace {

constexpr std::string_view ObjectMembers[] = {"name",     "template", "tag",   "layer",      "active",
                                              "position", "rotation", "scale", "components", "children"};

// One more than the letters that differ, roughly: for "did you mean".
size_t Distance(std::string_view a, std::string_view b) {
    std::vector<size_t> row(b.size() + 1);
    for (size_t j = 0; j <= b.size(); ++j) row[j] = j;
    for (size_t i = 1; i <= a.size(); ++i) {
        size_t diagonal = std::exchange(row[0], i);
        for (size_t j = 1; j <= b.size(); ++j) {
            const bool same = std::tolower(a[i - 1]) == std::tolower(b[j - 1]);
            diagonal = std::exchange(row[j], std::min({row[j] + 1, row[j - 1] + 1, diagonal + !same}));
        }
    }
    return row.back();
}

// Makes the tree first, so that fields can name any object of it, then reads the fields.
class TreeReader {
  public:
    TreeReader(AuthoredReader& reader) : _reader(reader) {}

    void ReadObject(const JsonValue& from, SceneObject& to) {
        if (!from.IsObject()) return _reader.Fail("an object was expected");
        for (const std::string& name : from.Names()) {
            if (std::ranges::find(ObjectMembers, name) == std::end(ObjectMembers)) {
                _reader.FailUnknown("member", name, {std::begin(ObjectMembers), std::end(ObjectMembers)});
            }
        }
        ReadSwitches(from, to);
        ReadPlace(from, to);
        const JsonValue components = from.Member("components"), children = from.Member("children");
        // What a nested template has already is changed, not added again.
        std::vector<Component*> formerComponents = to.Components();
        const std::vector<SceneObject*> formerChildren = to.Children();
        for (size_t i = 0; components.IsList() && i < components.Size(); ++i) {
            const AuthoredReader::Below below(_reader, "components/" + std::to_string(i));
            ReadComponent(components.Element(i), to, formerComponents);
        }
        for (size_t i = 0; children.IsList() && i < children.Size(); ++i) {
            const AuthoredReader::Below below(_reader, "children/" + std::to_string(i));
            ReadChild(children.Element(i), to, formerChildren);
        }
    }

    void ReadFields() {
        for (const Waiting& waiting : _waiting) {
            const AuthoredReader::Below below(_reader, waiting.path);
            if (waiting.component->Type().authored) {
                waiting.component->Type().authored->read(*waiting.component, waiting.from, _reader);
            }
        }
    }

  private:
    struct Waiting {
        Component* component;
        JsonValue from;
        std::string path;
    };

    template <class T>
    T Member(const JsonValue& from, std::string_view name, T otherwise) {
        const AuthoredReader::Below below(_reader, name);
        _reader.Read(from.Member(name), otherwise);
        return otherwise;
    }

    void ReadSwitches(const JsonValue& from, SceneObject& to) {
        to.SetName(Member(from, "name", to.Name()));
        to.SetTag(Member(from, "tag", to.Tag()));
        to.SetActive(Member(from, "active", to.IsActive()));
        std::string layer;
        if (from.Member("layer").Get(layer)) {
            const int number = Layers::ByName(layer);
            if (number < 0) _reader.FailUnknown("layer", layer, Layers::Names());
            to.SetLayer(number);
        } else {
            to.SetLayer(Member(from, "layer", int32_t(to.Layer())));
        }
    }

    void ReadPlace(const JsonValue& from, SceneObject& to) {
        to.SetLocalPosition(Member(from, "position", to.LocalPosition()));
        if (!from.Member("rotation").IsMissing()) to.SetLocalEuler(Member(from, "rotation", glm::vec3(0)));
        to.SetLocalScale(Member(from, "scale", to.LocalScale()));
    }

    void ReadComponent(const JsonValue& from, SceneObject& to, std::vector<Component*>& former) {
        const std::string name = Member(from, "type", std::string());
        const ComponentType* type = ComponentType::ByName(name);
        if (!type || !type->make) {
            std::vector<std::string> known;
            for (const ComponentType* t : ComponentType::All()) known.push_back(t->name);
            return _reader.FailUnknown("component", name, known);
        }
        const auto known = std::ranges::find(former, type, [](const Component* c) { return &c->Type(); });
        Component* const component = known == former.end() ? to.Add(*type) : *known;
        if (known != former.end()) former.erase(known);
        TemplateCopy::SetEnabled(*component, Member(from, "enabled", component->IsEnabled()));
        _waiting.push_back({component, from, _reader.Path()});
    }

    void ReadChild(const JsonValue& from, SceneObject& parent, const std::vector<SceneObject*>& former) {
        if (from.Member("template").IsMissing()) {
            const auto known =
                std::ranges::find(former, Member(from, "name", std::string()), &SceneObject::Name);
            return ReadObject(from,
                              known == former.end() ? *TemplateCopy::NewChild(parent, "Object") : **known);
        }
        Asset<SceneObject> original;
        {
            const AuthoredReader::Below below(_reader, "template");
            _reader.Read(from.Member("template"), original);
        }
        if (!original) return;
        SceneObject* const copy = TemplateCopy::CopyTree(*original, nullptr, nullptr);
        TemplateCopy::Place(*copy, &parent, nullptr);
        ReadObject(from, *copy);
    }

    AuthoredReader& _reader;
    std::vector<Waiting> _waiting;
};

Result<std::shared_ptr<void>> ReadTemplateAsset(const std::string& address, std::string_view bytes,
                                                AssetFinder& assets) {
    auto read = ReadTemplate(address, bytes, assets);
    if (!read) return Failure{read.Error()};
    return std::shared_ptr<void>(std::move(*read));
}
const RegisterAsset<SceneObject> s_template("Template", &ReadTemplateAsset);

}

void AuthoredReader::Fail(const std::string& what) {
    if (_error.empty()) _error = Place() + ": " + what;
}

void AuthoredReader::FailUnknown(std::string_view kind, std::string_view name,
                                 const std::vector<std::string>& known) {
    std::string what = "there is no " + std::string(kind) + " \"" + std::string(name) + "\"";
    const auto nearest =
        std::ranges::min_element(known, {}, [&](const std::string& k) { return Distance(k, name); });
    if (nearest != known.end()) what += "; the nearest is \"" + *nearest + "\"";
    Fail(what);
}

SceneObject* AuthoredReader::FindObject(const JsonValue& from) {
    std::string path;
    if (!from.Get(path) || path.empty() || path[0] != '#') {
        Fail("an object of this tree was expected, written \"#Path/To/Child\"");
        return nullptr;
    }
    if (!_tree) {
        Fail("there is no tree here");
        return nullptr;
    }
    if (path == "#") return _tree;
    SceneObject* const found = _tree->ChildByPath(std::string_view(path).substr(1));
    if (!found) {
        std::vector<std::string> known;
        for (const SceneObject* object : _tree->Children(true)) {
            known.push_back('#' + object->Path().substr(_tree->Name().size() + 1));
        }
        FailUnknown("object", path, known);
    }
    return found;
}

std::shared_ptr<void> AuthoredReader::FindAsset(const std::type_info& type, const JsonValue& from,
                                                std::string& address) {
    if (!from.Get(address) || address.empty()) {
        Fail("an address was expected");
        return nullptr;
    }
    std::shared_ptr<void> found = _assets.Find(type, address);
    if (!found) Fail("there is no " + ShortTypeName(type) + " at \"" + address + "\"");
    return found;
}

Result<std::shared_ptr<SceneObject>> ReadTemplate(const std::string& file, std::string_view text,
                                                  AssetFinder& assets) {
    const JsonText json(text);
    if (!json.Error().empty()) return Failure{file + ", " + json.Error()};
    const std::shared_ptr<SceneObject> top = MakeTemplate("Object");
    AuthoredReader reader(file, assets, top.get());
    TreeReader tree(reader);
    tree.ReadObject(json.Root(), *top);
    if (reader.Error().empty()) tree.ReadFields();
    if (!reader.Error().empty()) return Failure{reader.Error()};
    TemplateCopy::ForgetPlaces(*top);
    return top;
}

namespace {

// Without an argument it only looks whether there is such a call.
bool CallEach(SceneObject& object, std::string_view name, const CallArgument* argument) {
    bool called = false;
    for (Component* component : std::vector(object.Components())) {
        const AuthoredType* authored = component->Type().authored;
        if (authored) called |= authored->call(*component, name, argument);
    }
    return called;
}

}

bool CallByName(SceneObject& object, std::string_view name, const CallArgument& argument) {
    return CallEach(object, name, &argument);
}

void AuthoredCall::OnRead(const AuthoredReader& from) const {
    if (target && !call.empty() && !CallEach(*target, call, nullptr))
        Log::Warning(from.Place() + ": " + target->Path() + " has no call \"" + call + "\"");
}

void AuthoredCall::Run() const {
    if (!target || call.empty()) return;
    CallArgument argument;
    if (!text.empty()) {
        argument = text;
    } else {
        argument = number;
    }
    if (!CallByName(*target, call, argument)) Log::Warning(target->Path() + " has no call \"" + call + "\"");
}

}
