/*
 * Reads JSON text into a tree and writes values back as text. The library's parser calls
 * TreeBuilder, which fills the tree of Nodes that a JsonText owns; a JsonValue is a bare pointer
 * to one Node, so the templates of the header can walk the tree without knowing its type. An
 * object must pass through Index when it closes, since Member searches the order made there.
 * JsonWriter goes the other way and appends to one string, where its caller places the
 * punctuation.
 */
#include "platform/system/Json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <concepts>
#include <nlohmann/json.hpp>
#include <numeric>
#include <variant>

#include "platform/core/Error.h"

namespace Platform {

namespace {

using Json = nlohmann::json;

// The 101st bracket open at once is refused. This also bounds how deep the destructors of a tree
// recurse.
constexpr size_t DeepestNesting = 100;

// The library's own trees either forget the order of members or search them one by one.
struct Node {
    struct Children {
        bool IsObject = false;
        std::vector<Node> Nodes;
        std::vector<uint32_t> ByName;  // of an object: places in Nodes
    };

    std::string Name;
    // monostate stands for null, and for a member whose name was read but whose value was not yet.
    std::variant<std::monostate, bool, int64_t, uint64_t, double, std::string, Children> Value;
};

// Stands for what is not there, so that Member can be called on its own result without a check in
// between.
const Node s_missing;

// Null where the node holds another kind. The pointer must be one to a Node, since nothing checks
// the cast.
template <class T>
const T* As(const void* node) {
    return std::get_if<T>(&static_cast<const Node*>(node)->Value);
}

// A name that stands twice keeps its first place and gets its last value.
void Index(Node::Children& object) {
    std::vector<Node>& nodes = object.Nodes;
    std::vector<uint32_t>& byName = object.ByName;
    byName.resize(nodes.size());
    std::iota(byName.begin(), byName.end(), 0);
    const auto nameAt = [&](uint32_t at) -> const std::string& { return nodes[at].Name; };
    // The place breaks ties, so that repeats of a name stand in the order of the text.
    std::ranges::sort(byName, {},
                      [&](uint32_t at) { return std::pair<std::string_view, uint32_t>(nameAt(at), at); });
    if (std::ranges::adjacent_find(byName, {}, nameAt) == byName.end()) return;

    std::vector<bool> repeats(nodes.size());
    // Backwards, so that the last value travels to the first place over any number of repeats. For
    // {"a":1,"b":2,"a":3} byName is 0, 2, 1: place 0 takes the 3 and place 2 is dropped, which
    // leaves a=3, b=2.
    for (size_t i = byName.size() - 1; i > 0; --i) {
        if (nameAt(byName[i]) != nameAt(byName[i - 1])) continue;
        nodes[byName[i - 1]].Value = std::move(nodes[byName[i]].Value);
        repeats[byName[i]] = true;
    }
    std::vector<Node> once;
    for (size_t i = 0; i < nodes.size(); ++i) {
        if (!repeats[i]) once.push_back(std::move(nodes[i]));
    }
    nodes = std::move(once);
    // The places have shifted. No name repeats now, so this second pass returns early.
    Index(object);
}

// Hears what the library's parser reads.
class TreeBuilder final : public Json::json_sax_t {
  public:
    TreeBuilder(std::string_view text, Node& root, std::string& error)
        : _text(text), _root(root), _error(error) {}

    bool null() override { return Put(std::monostate()); }
    bool boolean(bool value) override { return Put(value); }
    bool number_integer(int64_t value) override { return Put(value); }
    bool number_unsigned(uint64_t value) override { return Put(value); }
    bool number_float(double value, const std::string&) override { return Put(value); }
    bool string(std::string& value) override { return Put(value); }
    bool binary(Json::binary_t&) override { return false; }

    bool start_array(size_t) override { return Open(false); }
    bool start_object(size_t) override { return Open(true); }
    bool key(std::string& name) override {
        // The value comes with a later event, and Next then finds this node at the back.
        _open.back()->Nodes.push_back({.Name = name});
        return true;
    }
    bool end_array() override {
        _open.pop_back();
        return true;
    }
    bool end_object() override {
        // The members are closed by now, so moving them leaves no pointer in _open dangling.
        Index(*_open.back());
        return end_array();
    }

    bool parse_error(size_t at, const std::string&, const Json::exception& error) override {
        _error =
            "line " + std::to_string(1 + std::ranges::count(_text.substr(0, at), '\n')) + ": " + error.what();
        return false;
    }

  private:
    // Where the next value belongs: the root, the member that key has just added, or a new element
    // of a list.
    Node& Next() {
        if (_open.empty()) return _root;
        return _open.back()->IsObject ? _open.back()->Nodes.back() : _open.back()->Nodes.emplace_back();
    }
    template <class T>
    bool Put(const T& value) {
        Next().Value.emplace<T>(value);
        return true;
    }
    bool Open(bool isObject) {
        _open.push_back(&Next().Value.emplace<Node::Children>(Node::Children{.IsObject = isObject}));
        // Returning false stops the parser without a call of parse_error, so the text is set here.
        if (_open.size() > DeepestNesting) _error = "it is nested too deeply";
        return _error.empty();
    }

    const std::string_view _text;
    Node& _root;
    std::string& _error;
    // From the outermost to the innermost. The pointers stay good because only the innermost gets
    // new nodes, and none of its own nodes is open then.
    std::vector<Node::Children*> _open;
};

template <std::integral Int>
bool GetWhole(const void* node, Int& to) {
    const auto take = [&](auto number) {
        // -1 does not fit a uint32_t, nor 4294967296 an int32_t; the target then keeps its value.
        if (std::in_range<Int>(number)) to = Int(number);
        return std::in_range<Int>(number);
    };
    if (const auto* number = As<uint64_t>(node)) return take(*number);
    if (const auto* number = As<int64_t>(node)) return take(*number);
    // 5.0 and 1e3 are whole numbers too.
    const auto* real = As<double>(node);
    // 9e15 is below 2^53: up to there a double holds whole numbers exactly, and the cast to
    // int64_t can't overflow. 5.5 fails at trunc.
    return real && std::trunc(*real) == *real && std::abs(*real) <= 9e15 && take(int64_t(*real));
}

template <class Stored, class T>
bool GetFrom(const void* node, T& to) {
    const Stored* const value = As<Stored>(node);
    if (value) to = T(*value);
    return value;
}

template <class Real>
bool GetReal(const void* node, Real& to) {
    // The parser delivers 3 as unsigned, -3 as signed and 3.5 as double, so all three are tried.
    return GetFrom<double>(node, to) || GetFrom<uint64_t>(node, to) || GetFrom<int64_t>(node, to);
}

template <class Real>
void WriteReal(std::string& to, Real value) {
    // JSON has no word for these.
    if (!std::isfinite(value)) value = 0;
    char text[32];
    // These are the shortest digits that read back as the same value. A float 0.1 is written as
    // 0.1; passed as a double it would get a long tail. The longest double takes 24 characters, so
    // 32 are enough.
    to.append(text, std::to_chars(text, std::end(text), value).ptr);
}

}

struct JsonText::Document {
    Node root;
    std::string error;
};

JsonText::JsonText(std::string_view text) : _document(std::make_unique<Document>()) {
    TreeBuilder builder(text, _document->root, _document->error);
    // A failed parse may leave half a tree. It is dropped, so that Root is missing and the error
    // alone remains. The tree holds copies of the strings, so the text need not outlive this
    // constructor.
    if (!Json::sax_parse(text, &builder)) _document->root = {};
}

JsonText::~JsonText() = default;

JsonValue JsonText::Root() const { return JsonValue(&_document->root); }
const std::string& JsonText::Error() const { return _document->error; }

bool JsonValue::IsMissing() const { return As<std::monostate>(_value); }
bool JsonValue::IsObject() const {
    return As<Node::Children>(_value) && As<Node::Children>(_value)->IsObject;
}
bool JsonValue::IsList() const { return As<Node::Children>(_value) && !IsObject(); }

JsonValue JsonValue::Member(std::string_view name) const {
    if (!IsObject()) return JsonValue(&s_missing);
    const Node::Children& object = *As<Node::Children>(_value);
    const auto nameAt = [&](uint32_t at) -> std::string_view { return object.Nodes[at].Name; };
    // ByName is sorted by the same comparison. Where the name is absent, lower_bound stops at the
    // next greater one, hence the second look at the name.
    const auto found = std::ranges::lower_bound(object.ByName, name, {}, nameAt);
    return JsonValue(found != object.ByName.end() && nameAt(*found) == name ? &object.Nodes[*found]
                                                                            : &s_missing);
}

std::vector<std::string> JsonValue::Names() const {
    std::vector<std::string> names;
    if (IsObject()) {
        for (const Node& member : As<Node::Children>(_value)->Nodes) names.push_back(member.Name);
    }
    return names;
}

size_t JsonValue::Size() const {
    const auto* const children = As<Node::Children>(_value);
    // A single value counts as 1, null as 0.
    return children ? children->Nodes.size() : !IsMissing();
}

JsonValue JsonValue::Element(size_t index) const {
    // An object has a Size too, but its members are reached by name: for it this throws.
    if (!IsList() || index >= Size()) throw ArgumentOutOfRange("index", "The JSON value has no such element");
    return JsonValue(&As<Node::Children>(_value)->Nodes[index]);
}

bool JsonValue::Get(bool& to) const { return GetFrom<bool>(_value, to); }
bool JsonValue::Get(int32_t& to) const { return GetWhole(_value, to); }
bool JsonValue::Get(int64_t& to) const { return GetWhole(_value, to); }
bool JsonValue::Get(uint32_t& to) const { return GetWhole(_value, to); }
bool JsonValue::Get(uint64_t& to) const { return GetWhole(_value, to); }
bool JsonValue::Get(float& to) const { return GetReal(_value, to); }
bool JsonValue::Get(double& to) const { return GetReal(_value, to); }
bool JsonValue::Get(std::string& to) const { return GetFrom<std::string>(_value, to); }

// A bare char pointer would choose this overload over the one for string_view, so texts must be
// wrapped first.
void JsonWriter::Put(bool value) { _text += value ? "true" : "false"; }
void JsonWriter::Put(int64_t value) { _text += std::to_string(value); }
void JsonWriter::Put(uint64_t value) { _text += std::to_string(value); }
void JsonWriter::Put(float value) { WriteReal(_text, value); }
void JsonWriter::Put(double value) { WriteReal(_text, value); }
void JsonWriter::Put(std::string_view value) {
    // Names and addresses: most texts.
    const auto isPlain = [](char c) { return c >= ' ' && c <= '~' && c != '"' && c != '\\'; };
    if (std::ranges::all_of(value, isPlain)) {
        Mark('"');
        _text += value;
        return Mark('"');
    }
    // Escapes quotes, backslashes and control characters, leaves UTF-8 as it is, and puts U+FFFD
    // for broken bytes instead of throwing.
    _text += Json(value).dump(-1, ' ', false, Json::error_handler_t::replace);
}

}
