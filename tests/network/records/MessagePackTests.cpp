/*
 * Checks the MessagePack reader and writer on records of the web API, with the bytes written out
 * by hand. Two helpers convert a whole value in one step, and the reading one also insists that
 * nothing is left over. The tests cover tolerant reading (unknown keys, nil, unknown enum
 * numbers), the strict refusal of wrong kinds and truncated data, and the exact form of what is
 * written.
 */
#include <cmath>
#include <gtest/gtest.h>

#include "network/records/Channels.h"
#include "network/records/Characters.h"
#include "network/records/Gachas.h"
#include "network/records/MessagePack.h"
#include "network/records/News.h"
#include "network/records/Profiles.h"
#include "network/records/Shops.h"

using namespace Types;
using namespace std::string_literals;

namespace {

template <class T>
T Read(std::string_view bytes) {
    // The value starts out zeroed, so fields whose keys are missing can be compared with their
    // defaults.
    T value{};
    MessagePackReader reader(bytes);
    Unpack(reader, value);
    // Skip throws when there is no further value, so this fails if Unpack stopped before the end
    // of the bytes.
    EXPECT_THROW(reader.Skip(), MessagePackError) << "bytes are left";
    return value;
}

template <class T>
std::string Write(const T& value) {
    MessagePackWriter writer;
    Pack(writer, value);
    return writer.Take();
}

}

TEST(MessagePack, ReadsAMapInAnyOrderAndSkipsWhatItDoesNotKnow) {
    // A map of five keys. "other" holds a map with a list of nil and a double, which must be
    // skipped as a whole. The eight zero bytes of that double are added apart, since a plain
    // literal would end at the first of them. Kind 9 is unknown and becomes 0. "Amount" differs in
    // case, so its 7 doesn't replace the 50 (0x32) already read.
    const auto resource = Read<ShopConsumedResource>(
        "\x85\xA6"
        "amount\x32\xA5"
        "other\x81\xA1x\x92\xC0\xCB"s +
        std::string(8, '\0') +
        "\xA4kind\x09\xA9master_id\xC0\xA6"
        "Amount\x07");
    EXPECT_EQ(resource.Kind, ShopResourceKind(0));
    EXPECT_EQ(resource.MasterId, std::nullopt);
    EXPECT_EQ(resource.Amount, 50);
    // When a key is repeated, the last value wins.
    EXPECT_EQ(Read<ShopConsumedResource>("\x82\xA6"
                                         "amount\x01\xA6"
                                         "amount\x02")
                  .Amount,
              2);
    // The key on the wire is money_stone, while the field it fills has another name.
    EXPECT_EQ(Read<Product>("\x81\xAB"
                            "money_stone\x81\xAA"
                            "hard_point\x05")
                  .RozizIvuvo.HardPoint,
              5);
}

TEST(MessagePack, NilAndMissingKeysAreAbsentOrEmpty) {
    EXPECT_FALSE(Read<std::optional<Position>>("\xC0"));
    const auto article =
        Read<NewsArticle>("\x84\xA2id\xC0\xA5title\xC0\xADlink_open_way\x07\xA8priority\x64");
    // Nil leaves a plain number at 0 and a text empty, an unknown link_open_way of 7 becomes 0,
    // and 0x64 is 100, which is Pinned.
    EXPECT_EQ(article.Id, 0);
    EXPECT_EQ(article.Title, "");
    EXPECT_EQ(article.PublishedEndAt, std::nullopt);
    EXPECT_EQ(article.LinkOpenWay, NewsLinkOpenWay(0));
    EXPECT_EQ(article.Priority, NewsPriority::Pinned);
    const auto profile = Read<SimpleProfile>(
        "\x82\xA6"
        "avatar\xC0\xAFprofile_answers\x92\xC0\x80");
    EXPECT_EQ(profile.Avatar.Race, Race::None);
    EXPECT_EQ(profile.ProfileAnswers.size(), 1u) << "a nil in a list is no record";
    // 0x15 is 21, a sword; 0x63 is 99, which is unknown. It stays in the list as None and is not
    // dropped as a nil record is, so the list keeps its length.
    const auto job = Read<Job>("\x81\xB2speciality_weapons\x92\x15\x63");
    EXPECT_EQ(job.SpecialityWeapons, (std::vector{WeaponClass::Sword, WeaponClass::None}));
}

TEST(MessagePack, TakesNumbersInEveryWidth) {
    // Signed and unsigned forms of different widths must all give the same number through an
    // integer and a float. None of them is a known GachaGroup, so the enum falls back to 0.
    // Literals with zero bytes need the s suffix to keep their full length.
    const struct {
        std::string bytes;
        int64_t value;
    } cases[] = {
        {"\x7F", 127},
        {"\xE0", -32},
        {"\xCC\xFF", 255},
        {"\xCD\xFF\xFE", 65534},
        {"\xCE\xFF\xFF\xFF\xFF", 4294967295},
        {"\xCF\x7F\xFF\xFF\xFF\xFF\xFF\xFF\xFF", INT64_MAX},
        {"\xD0\x80", -128},
        {"\xD1\x80\x01", -32767},
        {"\xD2\x80\x00\x00\x00"s, INT32_MIN},
        {"\xD3\x80\x00\x00\x00\x00\x00\x00\x00"s, INT64_MIN},
    };
    for (const auto& [bytes, value] : cases) {
        EXPECT_EQ(Read<int64_t>(bytes), value);
        EXPECT_EQ(Read<float>(bytes), float(value));
        EXPECT_EQ(Read<GachaGroup>(bytes), GachaGroup(0));
    }
    EXPECT_EQ(Read<float>("\xCA\x3F\xC0\x00\x00"s), 1.5f);
    EXPECT_EQ(Read<float>("\xCB\xBF\xF8\x00\x00\x00\x00\x00\x00"s), -1.5f);
}

TEST(MessagePack, RefusesOtherKindsAndDataCutShort) {
    for (const std::string& bytes :
         {""s, "\xC1"s, "\xA1x"s, "\xC3"s, "\xCA\0\0\0\0"s, "\xCF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF"s}) {
        // The start value 7 shows that a refused read leaves its target untouched. The last of the
        // inputs is the largest unsigned 64-bit number, which has no place in a signed one.
        int64_t number = 7;
        MessagePackReader reader(bytes);
        EXPECT_THROW(Unpack(reader, number), MessagePackError);
        EXPECT_EQ(number, 7);
    }
    // The values need one, three or five bytes and the text is multi-byte, so the cuts below also
    // fall inside numbers and characters, not only between fields.
    const std::string whole = Write(Avatar{Race::Big, {1, 2, 300, 4, 5}, {70000}, {}, -1, "あ"});
    for (size_t size = 0; size < whole.size(); ++size) {
        Avatar avatar;
        MessagePackReader reader(std::string_view(whole).substr(0, size));
        EXPECT_THROW(Unpack(reader, avatar), MessagePackError) << size;
    }
    // Counts that nothing follows, and a nesting that no stack would hold.
    for (const std::string& bytes :
         {"\xDD\xFF\xFF\xFF\xFF"s, "\xDF\xFF\xFF\xFF\xFF"s, std::string(1000000, '\x91')}) {
        std::vector<Avatar> list;
        // Two readers over the same bytes, because both the typed path and Skip have to fail with
        // an error: neither may reserve memory for four billion entries or recurse a million
        // levels deep.
        MessagePackReader reader(bytes), skipping(bytes);
        EXPECT_THROW(Unpack(reader, list), MessagePackError);
        EXPECT_THROW(skipping.Skip(), MessagePackError);
    }
}

TEST(MessagePack, WritesTheFieldsInOrder) {
    // 300 is 0x012C and takes the 16-bit form CD 01 2C, while small numbers take one byte. A
    // missing id is written as nil and its key stays.
    EXPECT_EQ(Write(ShopConsumedResource{ShopResourceKind::GuildCoin, {}, 300}),
              "\x83\xA4kind\x02\xA9master_id\xC0\xA6"
              "amount\xCD\x01\x2C");
    // An enum number that is unknown is written as 0, as it is when read.
    EXPECT_EQ(Write(ShopResourceKind(9)), "\0"s);
    EXPECT_EQ(Write(std::vector<std::string>{"", "b"}),
              "\x92\xA0\xA1"
              "b");
    const Position position{1, 2, 3, 0.5f, -1, 0, Angle::Left};
    const auto read = Read<Position>(Write(position));
    EXPECT_EQ(read.ChannelNumber, 3);
    EXPECT_EQ(read.X, 0.5f);
    EXPECT_EQ(read.Angle, Angle::Left);
}
