/*
 * Checks that the accounts and rooms on disk survive new code, damage and read errors, and that a
 * player reaches only what is their own. The storage tests write files straight into the server's
 * folder, call Restart so that they are read again, and look at the outcome through Stage or a
 * Guest. The login tests let two guests act side by side and compare the answers they get.
 */
#include "network/http/HoldingsEndpoints.h"
#include "platform/system/Json.h"
#include "platform/system/KeptFile.h"
#include "server/people/Rooms.h"
#include "tests/platform/system/UnreadableFile.h"
#include "tests/server/Guest.h"

using namespace Network;
using namespace Platform;
using namespace Types;

using ServersAccounts = GuestTest;

namespace {

// What of a sample is gone or has another value.
void AddLost(const JsonValue& sample, const JsonValue& now, const std::string& name,
             std::vector<std::string>& lost) {
    // The arguments only choose the type and give Get a place to write to. Both values have to be
    // readable as that type and be equal.
    const auto isSame = [&]<class T>(T was, T is) { return sample.Get(was) && now.Get(is) && was == is; };
    // Walks the sample's members only, so fields that were added since do not count as a loss.
    if (sample.IsObject() && now.IsObject()) {
        for (const std::string& member : sample.Names())
            AddLost(sample.Member(member), now.Member(member), name + "." + member, lost);
    } else if (sample.IsList() && now.IsList() && sample.Size() == now.Size()) {
        // Elements share the list's name, without an index. Lists of different length end up in
        // the last branch and are reported once as a whole.
        for (size_t i = 0; i < sample.Size(); ++i) AddLost(sample.Element(i), now.Element(i), name, lost);
    } else if (!isSame(false, false) && !isSame(0.0, 0.0) && !isSame(std::string(), std::string())) {
        lost.push_back(name);
    }
}

}

// The samples hold all that is kept, with an entry in each list.
TEST(KeptPlayers, LoseNothingThatWasStoredBefore) {
    const std::string samples = "tests/server/kept", files[] = {"/accounts/1.json", "/social.json"};
    const TemporaryFolder folder;
    // Works on copies in a temporary folder, so the samples stay as they are.
    for (const std::string& file : files)
        ASSERT_TRUE(KeptFile::Write(folder.Path + file, *Files::ReadAll(samples + file)));
    Server::Accounts accounts(folder.Path + "/accounts");
    Server::Rooms rooms(folder.Path + "/social.json");
    // A change that does nothing still has the account written, so the file now holds what today's
    // code has kept of the sample. The same goes for the rooms below.
    ASSERT_TRUE(accounts.Change(Need(accounts.OfCharacter(1001)), [] {}));
    ASSERT_TRUE(rooms.Change([] {}));
    std::vector<std::string> lost;
    for (const std::string& file : files) {
        const JsonText sample(*Files::ReadAll(samples + file)), now(**KeptFile::Read(folder.Path + file));
        AddLost(sample.Root(), now.Root(), file, lost);
    }
    EXPECT_THAT(lost, testing::IsEmpty())
        << R"(A renamed field is stored as before by AS(NewName, "OldName"))";
}

TEST_F(ServersAccounts, ADamagedFileCostsNothing) {
    const int64_t id = Enter().Id;
    // A new player has 500 coins, so 277 more make 777, a number that can be found in the file's
    // text.
    Stage().Give(id, ItemCategory::GuildCoin, 0, 277);
    const std::string file = folder.Path + "/players/accounts/1.json", good = *Files::ReadAll(file);
    // This version still reads as proper JSON and only has another amount, so the damage has to be
    // noticed by more than parsing.
    std::string changed = good;
    changed.replace(changed.find("777"), 3, "999");
    for (const std::string& damage : {std::string(), good.substr(0, 300), std::string("rubbish"), changed}) {
        ASSERT_TRUE(Files::WriteAll(file, damage));
        Restart();
        EXPECT_EQ(Stage().Of(id).GuildCoins, 777);
        // The damaged text is kept beside the file, and each round replaces the one before.
        EXPECT_EQ(*Files::ReadAll(file + ".damaged"), damage);
    }
    ASSERT_TRUE(Files::Remove(file));
    // Writing a file below this path makes the account's own path a folder, which can be neither
    // read nor replaced as a file. The coin given next must still be kept, for 777 + 1.
    ASSERT_TRUE(Files::WriteAll(file + "/a-folder-in-its-place", ""));
    Restart();
    Stage().Give(id, ItemCategory::GuildCoin, 0, 1);
    Restart();
    EXPECT_EQ(Stage().Of(id).GuildCoins, 778);
}

TEST_F(ServersAccounts, WhatIsDamagedBeyondMendingKeepsItsNumbers) {
    ASSERT_NE(servers->Accounts.NewDevice(), "");
    // The copy is spoiled too, so there is nothing left to restore the first account from.
    for (const char* name : {"1.json", "1.json.copy"})
        ASSERT_TRUE(Files::WriteAll(folder.Path + "/players/accounts/" + name, "{}"));
    Restart();
    // 1001 belongs to the first account. Its number stays taken, so the newcomer is the second
    // account with 2001.
    EXPECT_EQ(Enter().Id, 2001);
}

TEST_F(ServersAccounts, AFileThatCannotBeReadJustNowIsNotWrittenOver) {
    const auto found = [&](const char* name) {
        return std::get<0>(Enter().Group.SendGroupCreateRequest(name, "", 1, {}));
    };
    ASSERT_EQ(found("山歩き会"), GroupCreateResultCode::Success);
    {
        // The file can be read again once this block ends.
        const UnreadableFile file(folder.Path + "/players/social.json");
        Restart();
        // Had the server started with an empty list instead, this group would be stored over the
        // first one.
        EXPECT_NE(found("川下り会"), GroupCreateResultCode::Success);
    }
    EXPECT_EQ(found("川下り会"), GroupCreateResultCode::Success);
    // No restart was needed for the second attempt, and the first group is still there.
    EXPECT_EQ(servers->Rooms.All().size(), 2u);
}

TEST_F(ServersAccounts, NobodyGetsAtAnotherPlayersThings) {
    using Error = GuildCoinGet::Error;
    Guest &lina = Enter(), &toma = Enter("トマ");
    EXPECT_EQ(toma.Call<GuildCoinGet>({lina.Id}).ErrorCode(), Error::CharacterNotFound);
    EXPECT_NE(std::get<0>(toma.Login.SendCharacterSelectRequest(lina.Id)), 0);
    // Neither another player's valid token nor an invented one is accepted on a session that
    // already has its own.
    for (const std::string& token : {lina.Token, std::string("guess")})
        EXPECT_EQ(std::get<0>(toma.Session.SendAuthenticationRequest(token)),
                  AuthenticationResultCode::Failure)
            << "a second one";
    // The refused attempts have not harmed her own session.
    EXPECT_EQ(toma.Get<GuildCoinGet>({toma.Id}).GuildCoin, 500);

    toma.Token = "guess";
    EXPECT_EQ(toma.Call<GuildCoinGet>({toma.Id}).ErrorCode(), Error::InvalidRequestParameter);
}

TEST_F(ServersAccounts, ASecondLoginTakesTheCharacterOver) {
    Guest &lina = Enter(), &toma = Enter("トマ");
    // Connects once more with the account that lina is already using.
    Guest second(*servers, *servers->Accounts.OfCharacter(lina.Id));
    second.Login.SendCharacterSelectRequest(lina.Id);
    second.Arrive();
    // The others see the old figure leave before the new one appears, and the count below stays at
    // two.
    EXPECT_EQ(toma.Heard(), "Disappear AppearPlayer Battle.StatusUpdate");
    EXPECT_EQ(servers->Game.Players().size(), 2u);
    EXPECT_EQ(second.WorldChat.SendWorldChatRequest(ChatMessageType::Message, R"({"message":"やあ"})"),
              ChatResult::Success);
}
