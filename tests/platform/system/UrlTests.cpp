/*
 * Checks how addresses are split, joined and escaped. Parse either gives all the parts of a URL or
 * nothing, Text writes the parts back in one normal form, and Resolve and UrlQuery build new
 * addresses from them. Expected texts are compared exactly, so a change to the normal form shows
 * up here.
 */
#include <gtest/gtest.h>

#include "platform/system/Url.h"

using namespace Platform;

TEST(Url, IsReadInItsPartsAndWrittenBack) {
    // Scheme and host are put in lower case, while path, query and fragment keep theirs. A missing
    // port becomes the usual one of the scheme, or 0 where none is known, and the usual one is not
    // written back. In 0x7f.1 the first number is 127 and the last fills the other three bytes,
    // giving 127.0.0.1.
    const struct {
        const char *text, *scheme, *host;
        int port;
        const char *path, *query, *fragment, *written;
    } cases[] = {
        {"HTTP://Example.COM/A?b=C#d", "http", "example.com", 80, "/A", "b=C", "d",
         "http://example.com/A?b=C#d"},
        {"https://h:443", "https", "h", 443, "", "", "", "https://h"},
        {"http://[::1]:3000/x", "http", "[::1]", 3000, "/x", "", "", "http://[::1]:3000/x"},
        {"http://0x7f.1/", "http", "127.0.0.1", 80, "/", "", "", "http://127.0.0.1/"},
        {"game-app://", "game-app", "", 0, "", "", "", "game-app:"},
        {"game-app://restore/ToKeN", "game-app", "restore", 0, "/ToKeN", "", "", "game-app://restore/ToKeN"},
        {"mailto:a@b?subject=x", "mailto", "", 0, "a@b", "subject=x", "", "mailto:a@b?subject=x"},
        {"file:///tmp/x", "file", "", 0, "/tmp/x", "", "", "file:///tmp/x"},
    };
    for (const auto& c : cases) {
        const auto url = Url::Parse(c.text);
        ASSERT_TRUE(url) << c.text;
        EXPECT_EQ(url->Scheme, c.scheme);
        EXPECT_EQ(url->Host, c.host);
        EXPECT_EQ(url->Port, c.port) << c.text;
        EXPECT_EQ(url->Path, c.path);
        EXPECT_EQ(url->Query, c.query);
        EXPECT_EQ(url->Fragment, c.fragment);
        EXPECT_EQ(url->Text(), c.written);
    }
}

TEST(Url, ABrokenOneIsNone) {
    // 65536 is one above the highest port. In a%2533c a single decoding leaves %33, which still
    // holds an escape.
    for (const char* text :
         {"", "x", "/path", "http:", "http://", "http:///x", "http://h:0", "http://h:65536", "http://h:1x",
          "http://[::1", "http://[x]/", "http://a\\b/", "http://user@h/", "http://a%2533c/", "http://%37/",
          "1a://h", "http://a b/", "http://h/\r\nX: y", "://h"}) {
        EXPECT_FALSE(Url::Parse(text)) << text;
    }
}

TEST(Url, APathIsPutBehindTheBasePathAsItIs) {
    // Query and fragment of the base are dropped. The path is simply appended, so a base ending in
    // a slash gives two in a row.
    EXPECT_EQ(Url::Parse("http://h:3000/api?q#f")->Resolve("/gacha/list").Text(),
              "http://h:3000/api/gacha/list");
    EXPECT_EQ(Url::Parse("http://h/api/")->Resolve("/gacha/list").Text(), "http://h/api//gacha/list");
    EXPECT_EQ(Url::Parse("http://h")->Resolve("/x").Text(), "http://h/x");
}

TEST(Url, AQueryKeepsTheOrderOfItsKeys) {
    // The empty piece between the two & is dropped, and a key without = has an empty value.
    UrlQuery query("b=1&a=x%20y+z&&flag&b=2");
    EXPECT_EQ(*query.Find("a"), "x y z");
    EXPECT_EQ(*query.Find("flag"), "");
    EXPECT_EQ(query.Find("none"), nullptr);
    // Set changes the first b at its place and leaves the second one; a new key goes to the end.
    query.Set("b", "LTE・3G");
    query.Set("new", "&=");
    EXPECT_EQ(query.Text(), "b=LTE%E3%83%BB3G&a=x%20y%20z&flag=&b=2&new=%26%3D");
}

TEST(Url, PercentEncodingTurnsBack) {
    EXPECT_EQ(PercentEncode("aZ09-._~ /%+あ"), "aZ09-._~%20%2F%25%2B%E3%81%82");
    // A + is read as a space, which is why encoding writes %2B for it. Incomplete or wrong escapes
    // stay as they are.
    EXPECT_EQ(PercentDecode("%E3%81%82+%2f%zz%4"), "あ+/%zz%4");
}
