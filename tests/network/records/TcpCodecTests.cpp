/*
 * Checks the binary codec of the TCP servers on records of many kinds. Expected bytes are given as
 * spaced hexadecimal, and one helper writes a record, measures it, reads it back and writes it
 * again, so that Push, GetActualSize and Pop are held to the same layout. The remaining tests
 * cover the sizes of further records, unknown enum numbers, payloads that end too soon, impossible
 * counts and missing values.
 */
#include <gtest/gtest.h>

#include "network/records/Areas.h"
#include "network/records/Battle.h"
#include "network/records/Decks.h"
#include "network/records/Gachas.h"
#include "network/records/Groups.h"
#include "network/records/Missions.h"
#include "network/records/News.h"
#include "network/records/Obtained.h"
#include "network/records/Profiles.h"
#include "network/records/Quests.h"
#include "network/records/Shops.h"
#include "network/records/TcpCodec.h"

using namespace Types;

namespace {

// Bytes in hexadecimal, spaces between them at will.
CircularBuffer Sample(std::string_view hex) {
    // A byte takes two characters of the text, so its length is more than enough room.
    CircularBuffer buffer(int32_t(hex.size()));
    std::string digits;
    for (const char c : hex) {
        if (c != ' ') digits += c;
        // Digits are collected until there are two, so a space does no harm wherever it stands.
        if (digits.size() < 2) continue;
        buffer.Push(uint8_t(std::stoi(digits, nullptr, 16)));
        digits.clear();
    }
    return buffer;
}

std::string Hex(const CircularBuffer& buffer) {
    std::string text;
    for (int32_t i = 0; i < buffer.GetUsedSize(); ++i) {
        text += "0123456789ABCDEF"[buffer.GetByte(i) / 16];
        text += "0123456789ABCDEF"[buffer.GetByte(i) % 16];
    }
    return text;
}

// Written, measured, and read back from the bytes.
template <class T>
void ExpectBytes(const T& record, std::string_view hex) {
    // Passing the text through both helpers removes the spaces, which makes it comparable, and two
    // digits per byte give the expected size.
    const std::string expected = Hex(Sample(hex));
    CircularBuffer buffer(1024);
    EXPECT_EQ(Push(buffer, record), int32_t(expected.size() / 2));
    EXPECT_EQ(GetActualSize(record), int32_t(expected.size() / 2));
    EXPECT_EQ(Hex(buffer), expected);
    // The record read back is compared by writing it once more, so record types need no equality
    // operator.
    T read;
    EXPECT_EQ(Pop(read, buffer), int32_t(expected.size() / 2));
    CircularBuffer again(1024);
    Push(again, read);
    EXPECT_EQ(Hex(again), expected);
}

}

TEST(TcpCodec, WritesTheBytesThatTheServersExpect) {
    // Numbers are little-endian: 1.5f is 0x3FC00000 and appears as 0000C03F. An enum takes four
    // bytes.
    ExpectBytes(GmclPosition{1.5f, 0, -2, Angle::Left}, "0000C03F 00000000 000000C0 01000000");
    // An optional number is a flag byte, followed by its eight bytes only if it is present. This
    // record therefore takes 4 + 1 + 8 + 8 = 21 bytes, and the next one, without the id, 13.
    ExpectBytes(ShopConsumedResource{ShopResourceKind::Ticket, 4, 1},
                "03000000 01 0400000000000000 0100000000000000");
    ExpectBytes(ShopConsumedResource{ShopResourceKind::RozizIvuvo, {}, 300}, "01000000 00 2C01000000000000");
    // A list is a four-byte count followed by its elements.
    ExpectBytes(ProfileAnswer{3, {{10}, {11}}},
                "0300000000000000 02000000 0A00000000000000 0B00000000000000");
    ExpectBytes(NotificationSetting{NotificationSettingCategory::GroupChatInGame, true}, "02000000 01");
    ExpectBytes(PartyGroupInvitationRejectionRequest{7, PartyGroupInvitationRejectReason::Full},
                "0700000000000000 02000000");
    ExpectBytes(AccountCharacter{UINT64_MAX, true}, "FFFFFFFFFFFFFFFF 01");
    // The length of a text counts UTF-8 bytes, not characters: three for the first and one for "b"
    // make 4.
    ExpectBytes(AvatarSet{1, "あb", Race::Small, {1, 2, 3, 4, 5}, {-1}, {}},
                "0100000000000000 04000000 E3818262 04000000 0100000000000000 0200000000000000"
                "0300000000000000 0400000000000000 0500000000000000 01000000 FFFFFFFFFFFFFFFF 00000000");
    // One weapon in the first list: six numbers and then its own list with the 7. The two zero
    // counts at the end are the empty lists.
    Deck deck{1, 2, 0, {{1, 2, 3, 4, 5, 6, {7}}}, {}, {}};
    ExpectBytes(deck,
                "0100000000000000 0200000000000000 0000000000000000 01000000 0100000000000000"
                "0200000000000000 0300000000000000 0400000000000000 0500000000000000 0600000000000000"
                "01000000 0700000000000000 00000000 00000000");
}

TEST(TcpCodec, KnowsTheSizeOfEveryRecord) {
    // Sizes can be checked by adding up. An empty Weapon is six numbers and a count, 52 bytes, so
    // the last case is 4 + 52 + 60 = 116. The two optional numbers of AcceptingQuest add 8 bytes
    // each, 54 to 70, as their flags are counted even when they are absent.
    const struct {
        int32_t size, expected;
    } cases[] = {
        {GetActualSize(CharacterStatus()), 208},
        {GetActualSize(GmclAppearCreature{.Unit = {.Name = "abc"}}), 55},
        {GetActualSize(GmclAreaWarpPoint()), 57},
        {GetActualSize(GmclSkillTargetEffectInfo{.SkillEffectInfos = {{}, {}}}), 68},
        {GetActualSize(GmclSkirmishInfo{.OwnerUnitId = 1, .CharacterIds = {1, 2}}), 49},
        {GetActualSize(AcceptingQuest()), 54},
        {GetActualSize(AcceptingQuest{.ContinueCountLimit = 1, .LottedMasterQuestId = 1}), 70},
        {GetActualSize(MissionGroup()), 26},
        {GetActualSize(EventSchedule()), 25},
        {GetActualSize(GachaPayment()), 19},
        {GetActualSize(GmclActiveDeck()), 28},
        {GetActualSize(GmclFoodDeckSlot()), 5},
        {GetActualSize(ObtainedItemSet()), 46},
        {GetActualSize(ObtainedAccessory{.BeforeAccessory = Accessory()}), 65},
        {GetActualSize(RecommendedCharacterAssortResult()), 6},
        {GetActualSize(std::vector<Weapon>{{}, {.MasterPassiveIds = {1}}}), 116},
    };
    for (const auto& [size, expected] : cases) EXPECT_EQ(size, expected);
}

TEST(TcpCodec, TakesUnknownNumbersAndAnyFlagAsTheyCome) {
    Ticket ticket;
    // Kind 7 is kept as it is, unlike in the MessagePack reader, which turns unknown numbers into
    // 0. The flag byte is 02, and anything but zero has to mean that a value follows. The fields
    // add up to 8 + 8 + 4 + 8 + 1 + 8 = 37.
    CircularBuffer bytes =
        Sample("0100000000000000 0200000000000000 07000000 0300000000000000 02 0400000000000000");
    EXPECT_EQ(Pop(ticket, bytes), 37);
    EXPECT_EQ(ticket.Kind, TicketKind(7));
    EXPECT_EQ(ticket.ExpireAt, 4);
}

TEST(TcpCodec, FailsOnAPayloadThatEndsTooSoon) {
    CircularBuffer whole(1024);
    Push(whole, Deck{.MainWeapons = {{.MasterPassiveIds = {1, 2}}}, .SubWeapons = {{}}});
    for (int32_t size = 0; size < whole.GetUsedSize(); ++size) {
        // Each round needs the full bytes again, so it shortens a copy. The nested lists make some
        // cuts fall right after a count whose elements are gone.
        CircularBuffer part = whole.Clone();
        part.SetUsedSize(size);
        Deck deck;
        EXPECT_THROW(Pop(deck, part), CircularBuffer::BufferUsedSizeTooShortException) << size;
    }
}

TEST(TcpCodec, BelievesNoCountThatTheBytesCannotHold) {
    // The first count is 2147483647 with one byte behind it, the second 3 with two bytes. Both
    // must fail as too short, without first making room for that many records.
    for (const char* count : {"FFFFFF7F 00", "03000000 0000"}) {
        std::vector<ObtainedItemSet> list;
        CircularBuffer bytes = Sample(count);
        EXPECT_THROW(Pop(list, bytes), CircularBuffer::BufferUsedSizeTooShortException);
    }
    std::vector<int64_t> ids;
    // A count of -1 is an error of its own kind, not a lack of bytes.
    CircularBuffer negative = Sample("FFFFFFFF 00");
    EXPECT_THROW(Pop(ids, negative), ::Platform::ArgumentOutOfRange);
}

TEST(TcpCodec, WritesNoListOrRecordThatIsMissing) {
    CircularBuffer buffer(64);
    std::optional<std::vector<int64_t>> list;
    std::shared_ptr<Armor> armor;
    // A missing list is refused, not written as an empty one. These failures must also leave
    // nothing in the buffer, since the reads at the end of the test start with its first byte.
    EXPECT_THROW(Push(buffer, list), ::Platform::NullReference);
    EXPECT_THROW(GetActualSize(armor), ::Platform::NullReference);
    list = {5};
    armor = std::make_shared<Armor>(Armor{1, 2, 3, 4});
    // A count and one number make 4 + 8 = 12 bytes; the four numbers of the armor make 32. Neither
    // has a flag in front, which is why a missing one can't be expressed.
    EXPECT_EQ(Push(buffer, list), 12);
    EXPECT_EQ(Push(buffer, armor), 32);
    std::optional<std::vector<int64_t>> readList;
    std::shared_ptr<Armor> readArmor;
    Pop(readList, buffer);
    Pop(readArmor, buffer);
    EXPECT_EQ(readList, list);
    EXPECT_EQ(readArmor->ObtainedAt, 4);
}
