/*
 * Gathers the marked classes in one list and finds out what their marked fields hold. For a
 * component known only by name there is no type to inspect, so sample values are written as JSON
 * in the shapes a template may use and read into a throwaway component; the first that reads
 * without error tells the type.
 */
#include "foundation/FieldMarks.h"

#include <algorithm>

#include "foundation/RendererSortingLayer.h"
#include "platform/scene/NoAssets.h"

namespace Foundation::FieldMarks {

// Only the float is written, so limits of 0.5 and 2 don't show up a second time as whole numbers.
static void WriteJson(JsonWriter& to, const ClampedValue::Value& value) { to.Put(value.Float); }
static void WriteJson(JsonWriter& to, Message::MessageType type) { to.Put(std::string_view(NameOf(type))); }

std::string ToText(const Mark& mark) {
    return std::visit([](const auto& is) { return ShortTypeName(typeid(is)) + ' ' + ToJson(is); }, mark.Is);
}

std::vector<MarkedClass>& MarkedClass::All() {
    // Made on first use, since marks in other files add to it while globals are still being set
    // up, in no fixed order between files.
    static std::vector<MarkedClass> all;
    return all;
}

namespace {

// How a template can write it: "a.b" as {"a": {"b": 1}} or, where a is a list, {"a": [{"b": 1}]}.
std::vector<std::string> Spellings(std::string_view field, const std::string& value) {
    std::vector<std::string> all{value};
    if (!field.empty()) {
        // Without a dot, end is the whole length and the rest is empty, which ends the recursion.
        // "a.b" splits into "a" and "b".
        const size_t end = std::min(field.find('.'), field.size());
        all = Spellings(field.substr(std::min(end + 1, field.size())), value);
        for (std::string& text : all) text = "{\"" + std::string(field.substr(0, end)) + "\":" + text + '}';
    }
    // Doubles the spellings with a bracketed twin of each: two for the bare value, four for "b",
    // eight for "a.b". Counting down from the old size keeps the new ones from being wrapped
    // again.
    for (size_t i = all.size(); i-- > 0;) all.push_back('[' + all[i] + ']');
    return all;
}

bool CanRead(const ComponentType& type, const std::string& fields) {
    const std::shared_ptr<SceneObject> object = MakeTemplate("");
    NoAssets none;
    AuthoredReader reader("", none, object.get());
    type.authored->read(*object->Add(type), JsonText(fields).Root(), reader);
    return reader.Error().empty();
}

// Null where there is none that holds numbers or texts.
const std::type_info* TypeOfField(const ComponentType& type, std::string_view field) {
    const std::pair<const char*, const std::type_info&> examples[] = {
        {"0.5", typeid(float)}, {"1", typeid(int32_t)}, {R"("")", typeid(std::string)}};
    // The order matters: 0.5 goes before 1, because a float field would read 1 as well and pass
    // for an integer.
    for (const auto& [value, held] : examples)
        for (const std::string& fields : Spellings(field, value))
            if (CanRead(type, fields)) return &held;
    return nullptr;
}

}

MarkedByName::MarkedByName(std::string name, std::initializer_list<Mark> marks) {
    // Runs when the members are asked for, not here, so the component type need not be known yet.
    // A field that no sample fits is left out.
    const auto members = [name, marks = std::vector(marks)] {
        std::vector<MarkedClass::Member> all;
        const ComponentType* const type = ComponentType::ByName(name);
        for (const Mark& mark : marks)
            if (const std::type_info* held = type ? TypeOfField(*type, mark.Field) : nullptr)
                all.push_back({std::string(mark.Field), held});
        return all;
    };
    MarkedClass::All().push_back({nullptr, name, marks, members});
}

const MarkedClass* MarkedClass::ByName(std::string_view name) {
    const auto found = std::ranges::find_if(All(), [&](const MarkedClass& marked) {
        // The colons in front make only whole names match: "Camera" finds World::Camera but not
        // World::ThirdPersonCamera.
        return ("::" + marked.Name).ends_with("::" + std::string(name));
    });
    return found == All().end() ? nullptr : &*found;
}

namespace {

const Marked<RendererSortingLayer> s_rendererSortingLayer{{"sortingLayer", SortingLayer{}}};

}

}
