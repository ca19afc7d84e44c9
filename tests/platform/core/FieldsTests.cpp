/*
 * Checks the macros that let code walk over a record's fields by name, and those that give enums
 * names. EachField hands a visitor each name with the field itself, so it can read or write.
 */
#include <gtest/gtest.h>
#include <string>

#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

using namespace Platform;

namespace {

struct Holding {
    int64_t Id = 1;
    std::string _nickname = "a";
    // AS gives a field another name for visitors than the one in the code.
    FIELDS(Id, AS(_nickname, "nick_name"));
};

struct Weapon : Holding {
    bool Locked = true;
    FIELDS_AFTER(Holding, Locked);
};

// The field is private, yet visitors reach it, and they get its name without the leading
// underscore.
class Sealed {
    int _depth = 3;
    FIELDS(_depth);
};

struct Empty {
    FIELDS();
};

// Common and Plain share 0. Both count as members, but the number leads back to the first name.
ENUM(Rarity, (Common, 0), (Silver, 10), (Plain, 0), (Broken, -1));

struct Quest {
    ENUM(State, (Open, 1), (Done, 2));
    State Now = State::Done;
};

template <class T>
std::string NamesOf(T& record) {
    std::string names;
    EachField(record, [&](const char* name, auto&) { names += std::string(name) + " "; });
    return names;
}

}

TEST(Fields, AreVisitedInOrderThoseOfTheBaseFirst) {
    const Weapon weapon;
    EXPECT_EQ(NamesOf(weapon), "Id nick_name Locked ");
    Sealed sealed;
    EXPECT_EQ(NamesOf(sealed), "depth ");
    Empty empty;
    EXPECT_EQ(NamesOf(empty), "");
    static_assert(HasFields<const Weapon> && HasFields<Sealed> && !HasFields<std::string>);
}

TEST(Fields, AVisitorWritesIntoTheRecord) {
    Weapon weapon;
    EachField(weapon, []<class T>(const char*, T& field) { field = T(); });
    EXPECT_EQ(weapon.Id, 0);
    EXPECT_EQ(weapon._nickname, "");
    EXPECT_FALSE(weapon.Locked);
}

TEST(Enum, KnowsItsMembers) {
    static_assert(Count<Rarity>() == 4 && Values<Rarity>()[3] == Rarity::Broken);
    EXPECT_EQ(NameOf(Rarity::Plain), "Common");
    // A number without a member is written as digits.
    EXPECT_EQ(NameOf(Rarity(7)), "7");
    EXPECT_FALSE(IsKnown(Rarity(7)));
    EXPECT_TRUE(IsKnown(Rarity::Broken));
    EXPECT_EQ(FromName<Rarity>("Silver"), Rarity::Silver);
    EXPECT_EQ(FromName<Rarity>("silver"), std::nullopt);
    EXPECT_EQ(NameOf(Quest().Now), "Done");
}
