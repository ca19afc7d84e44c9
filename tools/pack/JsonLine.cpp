/*
 * Finds the lines at which errors are reported, by walking over the text again, since a path or a
 * name is what the callers have. LineOf follows a path step by step with Walk and counts the line
 * breaks before the place it reaches; WithLine puts that line into a reader's message. LineOfName
 * and DoubledMember search the text directly, without a path.
 */
#include "tools/pack/JsonLine.h"

#include <algorithm>
#include <charconv>
#include <vector>

namespace Pack {

namespace {

int LineAt(std::string_view text, size_t at) { return 1 + int(std::ranges::count(text.substr(0, at), '\n')); }

// Walks over a text that is known to be JSON.
class Walk {
  public:
    explicit Walk(std::string_view json) : _json(json) {}

    size_t At() const { return _at; }

    // To the value of this member or number; false, and at the start again, when there is none.
    bool Enter(std::string_view step) {
        const size_t start = _at;
        int index = -1;
        // A step that is no number leaves the index at -1, which no element of a list has.
        std::from_chars(step.data(), step.data() + step.size(), index);
        const char open = Next();
        if (open != '{' && open != '[') {
            _at = start;
            return false;
        }
        ++_at;
        // Each turn begins before a comma or at the first entry. Whatever isn't the one sought is
        // skipped whole, so members of nested objects are never taken for those of this one.
        for (int i = 0; Next() != '}' && Next() != ']' && _at < _json.size(); ++i) {
            if (Next() == ',') ++_at;
            bool isIt = open == '[' && i == index;
            if (open == '{') {
                Next();
                const size_t name = _at + 1;
                SkipValue();
                // After SkipValue the position is behind the closing quote, hence the one less.
                // Names are compared as they are written, with escapes left in.
                isIt = _json.substr(name, _at - 1 - name) == step;
                Next();
                ++_at;  // the colon
            }
            Next();
            if (isIt) return true;
            SkipValue();
        }
        _at = start;
        return false;
    }

  private:
    // The next character that counts.
    char Next() {
        _at = std::min(_json.find_first_not_of(" \t\r\n", _at), _json.size());
        return _at < _json.size() ? _json[_at] : '\0';
    }

    // Leaves the position behind one value. A text or a plain value ends at once with the depth at
    // 0, while a list or an object goes on until its own bracket closes.
    void SkipValue() {
        int depth = 0;
        do {
            const char c = Next();
            if (c == '"') {
                // A backslash takes the next character along, so an escaped quote doesn't end the
                // text.
                for (++_at; _at < _json.size() && _json[_at] != '"'; ++_at) _at += _json[_at] == '\\';
                ++_at;
            } else if (c == '{' || c == '[') {
                ++depth;
                ++_at;
            } else if (c == '}' || c == ']') {
                --depth;
                ++_at;
            } else if (c == ',' || c == ':') {
                ++_at;
            } else {
                _at = std::min(_json.find_first_of(",:]} \t\r\n", _at), _json.size());
            }
        } while (depth > 0 && _at < _json.size());
    }

    const std::string_view _json;
    size_t _at = 0;
};

}

int LineOf(std::string_view json, std::string_view path) {
    Walk walk(json);
    while (!path.empty()) {
        const size_t end = std::min(path.find('/'), path.size());
        // A step that isn't found leaves the walk at the value of the step before, and its line is
        // the answer.
        if (!walk.Enter(path.substr(0, end))) break;
        path.remove_prefix(std::min(end + 1, path.size()));
    }
    return LineAt(json, walk.At());
}

std::string WithLine(const std::string& file, std::string_view json, const std::string& error) {
    const size_t start = error.find(' ') + 1, end = std::min(error.find(": "), error.size());
    std::string line = error.substr(start, end - start);
    if (error.starts_with("at ")) line = std::to_string(LineOf(json, line == "the top" ? "" : line));
    return file + ':' + line + error.substr(end);
}

std::optional<int> LineOfName(std::string_view text, std::string_view name) {
    const std::string whole(name), last(name.substr(name.rfind('/') + 1));
    // The strictest spelling comes first: the whole name in quotes, its last step in quotes, a
    // text that ends in the whole name, and at last the name behind a comma, as in a line of
    // cells. A looser one counts when the stricter ones are nowhere in the text.
    for (const std::string& written : {'"' + whole + '"', '"' + last + '"', whole + '"', ',' + whole}) {
        if (const size_t at = text.find(written); at != text.npos) return LineAt(text, at);
    }
    return {};
}

std::optional<WrittenName> DoubledMember(std::string_view json) {
    std::vector<std::vector<std::string_view>> objects;  // the open ones, with their members so far
    std::string_view text;
    for (size_t at = 0; at < json.size(); ++at) {
        if (json[at] == '"') {
            const size_t start = ++at;
            for (; at < json.size() && json[at] != '"'; ++at) at += json[at] == '\\';
            // The last text before a colon is the name of the member, so each text is remembered
            // and a value's is replaced by the next name.
            text = json.substr(start, at - start);
        } else if (json[at] == '{') {
            objects.emplace_back();
        } else if (json[at] == '}' && !objects.empty()) {
            objects.pop_back();
        } else if (json[at] == ':' && !objects.empty()) {
            if (std::ranges::count(objects.back(), text))
                return WrittenName{std::string(text), LineAt(json, at)};
            objects.back().push_back(text);
        }
    }
    return {};
}

}
