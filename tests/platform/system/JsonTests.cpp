/*
 * Turns records described by FIELDS into JSON and back, and pins down the exact text as well as
 * what reading does to a record that already holds values. Item is the plain record and Deck adds
 * to it an example of the harder kinds of field: optional, shared, enum, nested and vector.
 * Records are mostly compared through their JSON, which covers their fields without needing an
 * equality operator.
 */
#include <cmath>
#include <glm/vec2.hpp>
#include <gtest/gtest.h>

#include "platform/core/Enum.h"
#include "platform/system/Json.h"

using namespace Platform;

namespace {

ENUM(Kind, (None, 0), (Sword, 5));

struct Item {
    int64_t Id = 0;
    std::string Name;
    std::vector<int32_t> List;
    FIELDS(Id, Name, List);
};

// FIELDS_AFTER puts the fields of Item before those of Deck, so the base comes first in the text.
struct Deck : Item {
    bool Open = false;
    Kind Main = Kind::Sword;
    float Weight = 0.1f;
    std::optional<uint64_t> Owner;
    std::optional<std::vector<int64_t>> Tags;
    std::shared_ptr<Item> Best;
    std::vector<Item> Items;
    std::vector<bool> Flags;
    glm::vec2 Place{1, 2.5f};
    FIELDS_AFTER(Item, Open, Main, Weight, Owner, Tags, Best, Items, Flags, Place);
};

}

TEST(Json, WritesFieldsInOrderAndLeavesOutWhatIsAbsent) {
    EXPECT_EQ(ToJson(Item{.Id = 5}), R"({"Id":5,"Name":"","List":[]})");
    Deck deck;
    EXPECT_EQ(
        ToJson(deck),
        R"({"Id":0,"Name":"","List":[],"Open":false,"Main":5,"Weight":0.1,"Items":[],"Flags":[],"Place":[1,2.5]})");
    // This is the largest 64-bit number. It would lose its last digits if it passed through a
    // double.
    deck.Owner = 18446744073709551615u;
    // An optional list that is present but empty is written as [], while an absent one is left
    // out.
    deck.Tags.emplace();
    // The byte \xff is not valid UTF-8 and is written as the replacement character, so the output
    // stays valid text.
    deck.Best = std::make_shared<Item>(Item{1, "\"猫\"\n\xff", {-1, 2}});
    // JSON has no infinity, so 0 is written.
    deck.Weight = INFINITY;
    deck.Flags = {true, false};
    EXPECT_EQ(
        ToJson(std::vector{deck}),
        R"([{"Id":0,"Name":"","List":[],"Open":false,"Main":5,"Weight":0,"Owner":18446744073709551615,"Tags":[],)"
        R"("Best":{"Id":1,"Name":"\"猫\"\n�","List":[-1,2]},"Items":[],"Flags":[true,false],"Place":[1,2.5]}])");
}

TEST(Json, ReadsBackWhatItWrote) {
    Deck deck;
    deck.Name = "\"猫\"\\\t";
    // No enumerator has the value 77, yet the number must survive the round trip.
    deck.Main = Kind(77);
    deck.Weight = 1.0f / 3;
    deck.Owner = 18446744073709551615u;
    deck.Tags = {INT64_MIN};
    deck.Best = std::make_shared<Item>(Item{7, "b", {1}});
    deck.Items = {{1, "a", {}}, {2, "", {3}}};
    deck.Flags = {true, false};
    deck.Place = {-0.1f, 3e20f};
    Deck read;
    ASSERT_TRUE(FromJson(ToJson(deck), read));
    EXPECT_EQ(ToJson(read), ToJson(deck));
    EXPECT_EQ(read.Weight, deck.Weight);
}

TEST(Json, MissingAndNullMembersLeaveTheirFieldsAndAListIsReplaced) {
    Item item{5, "a", {1, 2}};
    EXPECT_TRUE(FromJson(R"({"Zz":1})", item));
    // The null leaves Id at 5, 3.0 passes as a whole number, and [3] replaces {1, 2} instead of
    // being appended. The unknown Zz is skipped, whatever lies in it.
    EXPECT_TRUE(FromJson(R"( {"Id":null,"List":[3.0],"Zz":{"Id":[1]}} )", item));
    EXPECT_EQ(ToJson(item), R"({"Id":5,"Name":"a","List":[3]})");
    std::vector<Item> list{item};
    // Elements start from a fresh Item and not from the old one at their place: {} gives Id 0, not
    // 5.
    EXPECT_TRUE(FromJson(R"([{},{"Id":1e3}])", list));
    EXPECT_EQ(ToJson(list), R"([{"Id":0,"Name":"","List":[]},{"Id":1000,"Name":"","List":[]}])");
}

TEST(Json, ABadTextLeavesTheRecordUntouched) {
    // Brackets nested this deep could exhaust the stack of a recursive reader, even in a member
    // that is skipped.
    const std::string deep = R"({"Id":1,"Zz":)" + std::string(100000, '[') + std::string(100000, ']') + "}";
    const Item before{5, "a", {1, 2}};
    // Many of the texts begin with a good Id of 1 and break later, which would show if fields were
    // stored before the whole text was accepted. 2147483648 is one more than an int32_t holds.
    for (const std::string& text : std::vector<std::string>{
             "", "null", "[]", "5", R"({"Id":1)", R"({"Id":1} x)", R"({"Id":"1"})", R"({"Id":1.5})",
             R"({"Id":1,"Name":7})", R"({"Id":1,"List":{}})", R"({"Id":1,"List":[2147483648]})",
             R"({"Id":1,"List":[3e9]})", R"({"Id":1,"List":["a"]})", "{\"Id\":1,\"Name\":\"\xff\"}",
             R"({"Id":1,"Zz":1e999})", deep}) {
        Item item = before;
        EXPECT_FALSE(FromJson(text, item)) << text.substr(0, 40);
        EXPECT_EQ(ToJson(item), ToJson(before));
    }
}

TEST(Json, ARecordThatOthersHoldIsNotChangedByReading) {
    Deck deck;
    deck.Best = std::make_shared<Item>(Item{7, "b", {}});
    // A second owner of the same Item. Reading has to put a changed copy into the deck, which is
    // why Name is still "b" there while held keeps Id 7.
    const std::shared_ptr<Item> held = deck.Best;
    ASSERT_TRUE(FromJson(R"({"Best":{"Id":8}})", deck));
    EXPECT_EQ(held->Id, 7);
    EXPECT_EQ(deck.Best->Id, 8);
    EXPECT_EQ(deck.Best->Name, "b");
}

TEST(Json, MembersKeepTheirOrderAndTheLastOfOneNameCounts) {
    const JsonText json(R"({"b":1,"c":2,"b":3,"a":4,"b":5})");
    // A repeated name keeps its first place in the order but takes its last value.
    EXPECT_EQ(json.Root().Names(), (std::vector<std::string>{"b", "c", "a"}));
    int32_t b = 0;
    EXPECT_TRUE(json.Root().Member("b").Get(b));
    EXPECT_EQ(b, 5);
}

// Searching them one by one takes minutes here.
TEST(Json, AnObjectOfVeryManyMembersIsReadAtOnce) {
    constexpr int32_t many = 100'000;
    std::string text = "{";
    for (int i = 1; i < many; ++i) text += '"' + std::to_string(i) + "\":0,";
    // The clock counts processor time, so waiting for other programs does not use up the ten
    // seconds.
    const std::clock_t before = std::clock();
    Item item;
    EXPECT_TRUE(FromJson(text + R"("Id":7})", item));
    EXPECT_EQ(item.Id, 7);
    EXPECT_LT(std::clock() - before, 10 * CLOCKS_PER_SEC);
}
