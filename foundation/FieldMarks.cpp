#include "foundation/FieldMarks.h"

#include <algorithm>

#include "foundation/RendererSortingLayer.h"

namespace Foundation::FieldMarks {

static void WriteJson(JsonWriter& to, const ClampedValue::Value& value) { to.Put(value.Float); }
static void WriteJson(JsonWriter& to, Message::MessageType type) { to.Put(std::string_view(NameOf(type))); }

std::string ToText(const Mark& mark) {
    return std::visit([](const auto& is) { return ShortTypeName(typeid(is)) + ' ' + ToJson(is); }, mark.Is);
}

std::vector<MarkedClass>& MarkedClass::All() {
    static std::vector<MarkedClass> all;
    return all;
}

const MarkedClass* MarkedClass::ByName(std::string_view name) {
    const auto found = std::ranges::find_if(All(), [&](const MarkedClass& marked) {
        return ("::" + marked.Name).ends_with("::" + std::string(name));
    });
    return found == All().end() ? nullptr : &*found;
}

namespace {

const Marked<RendererSortingLayer> s_rendererSortingLayer{{"sortingLayer", SortingLayer{}}};

}

}
