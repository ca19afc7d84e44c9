#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Platform {

// All but letters, digits and -._~ as %XX of their UTF-8 bytes.
std::string PercentEncode(std::string_view text);
// What is no whole %XX stays as it is.
std::string PercentDecode(std::string_view text);

// The keys and values behind a URL's question mark, in their order and decoded.
class UrlQuery {
  public:
    UrlQuery() = default;
    explicit UrlQuery(std::string_view text);

    // Replaces the value in its place, or adds the key at the end.
    void Set(std::string_view key, std::string value);
    const std::string* Find(std::string_view key) const;
    std::string Text() const;

  private:
    std::vector<std::pair<std::string, std::string>> _elements;
};

// A URL in its parts. Path, query and fragment are kept as written, the last two without their ? and #.
struct Url {
    std::string Scheme;  // lower case
    std::string Host;    // lower case; an IPv6 address has its brackets
    int Port = 0;        // the scheme's own, if the text names none; 0 when neither is known
    std::string Path;
    std::string Query;
    std::string Fragment;

    static std::optional<Url> Parse(std::string_view text);

    std::string Text() const;

    // Scheme, host and port of this URL, its path directly followed by the given one: no slash is added or
    // taken, query and fragment fall away.
    Url Resolve(std::string_view path) const;
};

}
