#include "tools/pack/Marks.h"

#include <algorithm>
#include <glm/vec2.hpp>
#include <ranges>

#include "foundation/FieldMarks.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "tools/pack/JsonLine.h"

namespace Pack {

using namespace Platform;
using namespace Foundation::FieldMarks;

namespace {

// Null where there is no such field or call.
const std::type_info* TypeOf(const MarkedClass& marked, std::string_view member) {
    const auto members = marked.Members();
    const auto found = std::ranges::find(members, member, &MarkedClass::Member::Name);
    return found == members.end() ? nullptr : found->Type;
}

// What a mark says against a value. One of another kind is none of its business.
struct Judge {
    const MarkedClass& Class;
    std::string_view Field;
    const JsonValue& Value;

    std::string operator()(const ClampedValue& mark) const {
        const std::type_info* const type = TypeOf(Class, Field);
        const bool isWhole = type && *type != typeid(float);
        return Within(Value, isWhole ? float(mark.MinValue.Int) : mark.MinValue.Float,
                      isWhole ? float(mark.MaxValue.Int) : mark.MaxValue.Float);
    }
    std::string operator()(const MinMax& mark) const {
        glm::vec2 bounds;
        if (ReadJson(Value, bounds) && bounds.x > bounds.y) return "the lower bound stands first";
        return EachWithin(mark.MinLimit, mark.MaxLimit);
    }
    std::string operator()(const VectorRange& mark) const { return EachWithin(mark.Left, mark.Right); }
    std::string operator()(const EnumField& mark) const {
        std::string name;
        return !Value.Get(name) || std::ranges::count(mark.Names, name) ? "" : "there is no \"" + name + '"';
    }
    std::string operator()(const auto&) const { return ""; }

  private:
    static std::string Within(const JsonValue& value, float min, float max) {
        float number = min;
        return value.Get(number) && (number < min || number > max)
                   ? Format("{0} to {1} was expected, not {2}", min, max, number)
                   : "";
    }
    std::string EachWithin(float min, float max) const {
        std::string wrong;
        for (size_t i = 0; wrong.empty() && Value.IsList() && i < Value.Size(); ++i)
            wrong = Within(Value.Element(i), min, max);
        return wrong;
    }
};

class MarkedValues {
  public:
    explicit MarkedValues(const Item& item) : _item(item) { See(JsonText(item.Bytes()).Root(), ""); }

    std::vector<std::string> Errors;

  private:
    void See(const JsonValue& value, const std::string& path) {
        for (size_t i = 0; value.IsList() && i < value.Size(); ++i)
            See(value.Element(i), path + '/' + std::to_string(i));
        std::string type;
        if (value.Member("type").Get(type)) SeeFields(type, value, path);
        for (const std::string& name : value.Names()) {
            SeeFields(name, value.Member(name), path + '/' + name);
            See(value.Member(name), path + '/' + name);
        }
    }

    void SeeFields(const std::string& className, const JsonValue& fields, const std::string& path) {
        const MarkedClass* const marked = fields.IsObject() ? MarkedClass::ByName(className) : nullptr;
        if (!marked) return;
        for (const Mark& mark : marked->Marks) {
            JsonValue value = fields;
            std::string steps(mark.Field);
            std::ranges::replace(steps, '.', '/');
            for (const auto step : std::views::split(steps, '/'))
                value = value.Member(std::string_view(step.begin(), step.end()));
            if (value.IsMissing()) continue;

            const auto say = [&](std::string_view what) {
                const int line = LineOf(_item.Bytes(), (path + '/' + steps).substr(1));
                return Format("{0}:{1}: {2}.{3}: {4}", _item.Path, line, className, mark.Field, what);
            };
            const std::string wrong = std::visit(Judge{*marked, mark.Field, value}, mark.Is);
            if (!wrong.empty()) Errors.push_back(say(wrong));
            const auto* const message = std::get_if<Message>(&mark.Is);
            if (message && message->Type == Message::MessageType::Warning) Log::Warning(say(message->Text));
        }
    }

    const Item& _item;
};

}

std::string AgainstMarks(const std::type_info& record, std::string_view field, const JsonValue& value) {
    std::string wrong;
    for (const MarkedClass& marked : MarkedClass::All())
        for (const Mark& mark : marked.Marks)
            if (*marked.Type == record && mark.Field == field && wrong.empty())
                wrong = std::visit(Judge{marked, field, value}, mark.Is);
    return wrong;
}

std::vector<std::string> CheckMarks(const Item& item) { return std::move(MarkedValues(item).Errors); }

std::vector<std::string> MarksOfNothing() {
    std::vector<std::string> errors;
    for (const MarkedClass& marked : MarkedClass::All())
        for (const Mark& mark : marked.Marks)
            if (!mark.Field.empty() && !TypeOf(marked, mark.Field))
                errors.push_back(Format("{0} has no \"{1}\" that could be marked", marked.Name, mark.Field));
    return errors;
}

}
