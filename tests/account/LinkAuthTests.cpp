/*
 * Tests login, account backup, restore and deep links through the LinkTest fixture. Most tests
 * initialize, log in and then compare the uid, which tells whether a device token or a restore
 * still leads to the same account. AnswerWith replaces a server's answer where a certain reply is
 * needed, and otherwise the servers in the same process reply. Time limits are reached by moving
 * the clock.
 */
#include <filesystem>
#include <thread>

#include "account/LinkAuthUtil.h"
#include "account/sdk/LinkBridges.h"
#include "account/sdk/LinkDeepLink.h"
#include "account/sdk/LinkDictionaryExtensions.h"
#include "foundation/bytes/Hashing.h"
#include "platform/frame/Clock.h"
#include "platform/system/Device.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "platform/system/Url.h"
#include "tests/account/LinkTest.h"
#include "tests/data/LogLines.h"
#include "tests/platform/system/UnreadableFile.h"

using namespace Platform;
using namespace QuelorLink;
namespace LinkAuthUtil = App::LinkAuthUtil;
using RestoreCode = LinkRestoreAccountResultCode;

// Each throw belongs to a state: nothing initialized, no session yet, an empty token, and a second
// initialization.
TEST_F(LinkTest, WrongUseThrowsAtOnce) {
    EXPECT_THROW(Auth(), LinkException);
    Initialize();
    EXPECT_THROW(Auth().CreateLinkExportToken(), LinkSessionTokenNotFoundException);
    EXPECT_THROW(Auth().RestoreLinkAccountWithToken(""), LinkException);
    LinkSystem::PostAction([] {});
    EXPECT_THROW(Initialize(), LinkException);
}

TEST_F(LinkTest, TheDeviceTokenIsPrivateAndOpensTheSameAccountAtTheNextStart) {
    Initialize();
    Login();
    const std::string uid = Auth().Uid();
    using std::filesystem::perms;
    // The permissions are compared as a whole, so one extra right for the group or others fails
    // the test.
    EXPECT_EQ(std::filesystem::status(Folders::Data() + "/link/device-token.json").permissions(),
              perms::owner_read | perms::owner_write);
    RestartGame();
    Initialize();
    Login();
    EXPECT_EQ(Auth().Uid(), uid);
    // Without its device token the next login opens a new account.
    Auth().ClearLinkDeviceToken();
    Login();
    EXPECT_NE(Auth().Uid(), uid);
}

// Either file may be broken or absent as long as the other is whole. The check is the CRC32 of the
// token.
TEST_F(LinkTest, TheTokenOfAnEarlierVersionIsTakenOverFromWhicheverFileIsWhole) {
    const std::string file = Folders::Data() + "/link/device-token.json",
                      copy = Folders::Data() + "/link/device-token.copy.json",
                      check = std::to_string(Foundation::CRC32::GetCrc32("7-a")),
                      whole = R"({"Token":"7-a","Check":)" + check + "}";
    LinkAuthDeviceBridge bridge;
    const std::pair<std::string, std::string> cases[] = {
        {whole, whole}, {"{", whole}, {"", whole}, {whole, ""}};
    for (const auto& [first, second] : cases) {
        SCOPED_TRACE(first + " " + second);
        if (!first.empty()) ASSERT_TRUE(Files::WriteAll(file, first));
        if (!second.empty()) ASSERT_TRUE(Files::WriteAll(copy, second));
        // The second read shows that taking the token over leaves it in a form that can be read
        // again.
        for (int start = 0; start < 2; ++start) EXPECT_EQ(bridge.GetLinkDeviceToken(), "7-a");
        // Clearing has to cover both files, or the copy would bring the token back. It also lets
        // the next case begin without one.
        bridge.SetLinkDeviceToken("");
        EXPECT_EQ(bridge.GetLinkDeviceToken(), "");
    }
}

// The bodies are compared as text, so the order of the members matters too.
TEST_F(LinkTest, RequestsHaveTheFormThatTheServerSpeaks) {
    Initialize();
    AnswerWith("/auth/sessions", 200, R"({"link_session_token":"s/1","uid":"7"})");
    Auth().SetLinkDeviceToken("d");
    Login();
    EXPECT_EQ(lastRequest.Header("Authorization"), "Bearer bearer");
    EXPECT_EQ(lastRequest.Body, R"({"os_name":"android","os_version":)" + ToJson(Device::System()) +
                                    R"(,"device":)" + ToJson(Device::Model()) +
                                    R"(,"idfv":"","link_device_token":"d"})");
    // A GET carries its fields in the query, where the session token s/1 becomes s%2F1.
    AnswerWith("/auth/registration", 200, "{}");
    EXPECT_TRUE(Await(Auth().ShowEmailBackup()).Result.IsSuccess());
    EXPECT_EQ(lastRequest.Method, "GET");
    EXPECT_EQ(lastRequest.Query, "os_name=android&os_version=" + PercentEncode(Device::System()) +
                                     "&device=" + PercentEncode(Device::Model()) +
                                     "&link_session_token=s%2F1");
}

TEST_F(LinkTest, AFailedLoginTellsWhyAndKeepsTheDeviceToken) {
    // The last member is a part of the result's text, not all of it. The error named success has
    // to stay a failure, and so does status 200 without the expected members.
    const struct {
        int status;
        const char *body, *told;
    } cases[] = {
        {400, R"({"error":"auth/banned","error_description":"x"})",
         "[LinkLoginResult LoginBanned [LinkAPIResult AUTH_BANNED  x] x]"},
        {401, R"({"error":"auth/device_revoked"})", "DeviceRevoked"},
        {401, R"({"error":"unauthorized_client"})", "UnauthorizedClient"},
        {400, R"({"error":"never/heard"})", "Failure [LinkAPIResult UNKNOWN"},
        {400, R"({"error":"success"})", "Failure [LinkAPIResult UNKNOWN"},
        {500, "<html>", "INTERNAL_SERVER_ERROR  HTTP error 500"},
        {200, "[]", "INTERNAL_SERVER_ERROR  Invalid JSON"},
        {200, "{}", "Failure"},
    };
    Initialize();
    Auth().SetLinkDeviceToken("mine");
    for (const auto& c : cases) {
        AnswerWith("/auth/sessions", c.status, c.body);
        const std::string told = Await(Auth().LoginToLinkServer()).Result.ToString();
        EXPECT_NE(told.find(c.told), std::string::npos) << told;
        // A failed login must not leave a session behind.
        EXPECT_EQ(Auth().GetLinkSessionToken(), "");
    }
    // An answer without a token must not replace the device token that is already there.
    AnswerWith("/auth/restore_tokens/consume", 200, "{}");
    EXPECT_FALSE(Await(Auth().RestoreLinkAccountWithToken("t")).Result.IsSuccess());
    EXPECT_EQ(Auth().GetLinkDeviceToken(), "mine");
}

// Two email codes are made first, and the older one must be refused once it has been regenerated.
// Then the three ways of restoring run one after another on the same account.
TEST_F(LinkTest, EachKindOfBackupMovesTheAccountAndLocksOutTheFormerDevice) {
    const LogLines log;
    // Debug and API logs are switched on, as the later searches of the log would prove little
    // without them.
    LinkSystem::SetDebugEnabled(true);
    LinkSystem::SetLogAPIEnabled(true);
    Initialize();
    Login();
    const std::string uid = Auth().Uid();
    const std::string oldCode = Await(Auth().CreateEmailBackup("me@here.example")).Value;
    const std::string code = Await(Auth().RegenerateEmailBackup()).Value;
    const PasswordBackupAnswer passwords = Await(Auth().RegisterPasswordBackup("long enough"));
    const std::string exported = Await(Auth().CreateLinkExportToken()).Value;
    EXPECT_EQ(Await(Auth().RestoreLinkAccountWithEmailBackup("me@here.example", oldCode)).Result.Code(),
              RestoreCode::Invalid);

    // Functions rather than running requests, so that each restore is sent in its turn and the
    // last can be repeated.
    const std::function<LinkAuth::Answered<LinkRestoreAccountResult>()> restores[] = {
        [&] { return Auth().RestoreLinkAccountWithEmailBackup("me@here.example", code); },
        [&] { return Auth().RestoreWithPasswordBackup(passwords.UserPassword, passwords.GeneratedPassword); },
        [&] { return Auth().RestoreLinkAccountWithToken(exported); }};
    for (const auto& restore : restores) {
        // Read before the restore, which puts another device token in its place.
        const std::string former = Auth().GetLinkDeviceToken();
        const auto [result, token] = Await(restore());
        ASSERT_TRUE(result.IsSuccess());
        // A restore ends the session, so a new login has to follow.
        EXPECT_EQ(Auth().GetLinkSessionToken(), "");
        Login();
        EXPECT_EQ(Auth().Uid(), uid);
        EXPECT_FALSE(servers->Accounts.OfDevice(former));
        EXPECT_EQ(log.Text().find(token), std::string::npos);
    }
    // The export token was spent by the last round of the loop.
    EXPECT_EQ(Await(restores[2]()).Result.Code(), RestoreCode::AlreadyUsed);
    // The mail address is searched for by its beginning, so a shortened one is found too.
    for (const std::string& secret : {code, exported, passwords.GeneratedPassword, std::string("me@here")})
        EXPECT_EQ(log.Text().find(secret), std::string::npos) << secret;

    const std::string late = Await(Auth().CreateLinkExportToken()).Value;
    // Eleven minutes are enough for an export token to expire.
    Clock::SetUtcMilliseconds(Clock::UtcMilliseconds() + 11 * 60'000);
    EXPECT_EQ(Await(Auth().RestoreLinkAccountWithToken(late)).Result.Code(), RestoreCode::Expired);
}

TEST_F(LinkTest, ARestoreWhoseAnswerIsLostLeavesTheAccountWhereItWas) {
    Initialize();
    Login();
    const std::string uid = Auth().Uid(), exported = Await(Auth().CreateLinkExportToken()).Value;
    // Sent past Auth, so the client never learns of the new token and keeps its former one, as if
    // the answer had been lost.
    Await(LinkWebAPI(*LinkSystem::Config())
              .Send(LinkAPI::Post, "/auth/restore_tokens/consume", {{"link_restore_token", exported}}));
    // The account has to survive a restart of the servers with the former token still valid.
    RestartServers();
    Login();
    EXPECT_EQ(Auth().Uid(), uid);
}

// 4294967298 is 2 to the power of 32 plus 2, and its low 32 bits give 2. A null counts as 0, and
// only an absent member gets the default 7.
TEST(LinkDictionary, TellsAnAbsentMemberFromANullAndRefusesAnotherKind) {
    using namespace LinkDictionaryExtensions;
    const JsonText text(R"({"big":4294967298,"null":null,"list":[1,2]})");
    EXPECT_EQ(GetIntOrDefault(text.Root(), "big", 7), 2);
    EXPECT_EQ(GetIntOrDefault(text.Root(), "null", 7), 0);
    EXPECT_EQ(GetIntOrDefault(text.Root(), "absent", 7), 7);
    EXPECT_EQ(TryGetList(text.Root(), "list")->Size(), 2u);
    EXPECT_THROW(TryGetString(text.Root(), "list"), InvalidOperation);
}

TEST_F(LinkTest, AnAddressBelongsToOneAccount) {
    using enum LinkEmailBackupResultCode;
    const auto backUp = [&](const char* email) {
        return Await(Auth().CreateEmailBackup(email)).Result.Code();
    };
    Initialize();
    Login();
    EXPECT_EQ(backUp("nobody"), InvalidEmailFormat);
    EXPECT_EQ(backUp("a@b.c"), Success);
    // An account that already has a code can't take a second address.
    EXPECT_EQ(backUp("d@b.c"), AlreadyCodeGenerated);
    // The next login makes another account, which tries the same address.
    Auth().ClearLinkDeviceToken();
    Login();
    // Capital letters do not make it a different address.
    EXPECT_EQ(backUp("A@b.C"), EmailAlreadyUsed);
}

// After ten wrong tries even the right code is refused, with Failure instead of Invalid. A minute
// later it works, so the pause does not use the code up.
TEST_F(LinkTest, APasscodeCanNotBeGuessed) {
    Initialize();
    Login();
    const std::string code = Await(Auth().CreateEmailBackup("me@here.example")).Value;
    const auto restore = [&](const std::string& passcode) {
        return Await(Auth().RestoreLinkAccountWithEmailBackup("me@here.example", passcode)).Result.Code();
    };
    for (int i = 0; i < 10; ++i) EXPECT_EQ(restore("wrong"), RestoreCode::Invalid);
    EXPECT_EQ(restore(code), RestoreCode::Failure);
    Clock::SetUtcMilliseconds(Clock::UtcMilliseconds() + 60'000);
    EXPECT_EQ(restore(code), RestoreCode::Success);
}

// While its file can't be read, the account answers with a plain failure. Nothing may be taken for
// lost, replaced or used up, so everything works again afterwards.
TEST_F(LinkTest, AnAccountThatCannotBeReadJustNowIsNeitherLostNorUnknown) {
    Initialize();
    Login();
    const std::string uid = Auth().Uid();
    const std::string code = Await(Auth().CreateEmailBackup("me@here.example")).Value;
    const PasswordBackupAnswer passwords = Await(Auth().RegisterPasswordBackup("long enough"));
    const std::string exported = Await(Auth().CreateLinkExportToken()).Value;
    {
        const UnreadableFile file(folder + "/players/accounts/1.json");
        // The new servers have to read the account from its file instead of knowing it already.
        RestartServers();
        // The login has to fail, but not in the way that IsAccountLost takes for a lost account.
        const auto isNotLost = [&] {
            const LinkLoginResult login = Await(Auth().LoginToLinkServer()).Result;
            return !login.IsSuccess() && !LinkAuthUtil::IsAccountLost(login);
        };
        EXPECT_TRUE(isNotLost());
        // The list starts all three restores before the first one is awaited.
        for (const auto& restore :
             {Auth().RestoreLinkAccountWithEmailBackup("me@here.example", code),
              Auth().RestoreWithPasswordBackup(passwords.UserPassword, passwords.GeneratedPassword),
              Auth().RestoreLinkAccountWithToken(exported)})
            EXPECT_EQ(Await(restore).Result.Code(), RestoreCode::Failure);

        Clock::SetUtcMilliseconds(Clock::UtcMilliseconds() + 60'000);
        EXPECT_EQ(Await(Auth().RestoreLinkAccountWithEmailBackup("you@here.example", code)).Result.Code(),
                  RestoreCode::Invalid)
            << "others learn that they have mistyped";
        EXPECT_TRUE(isNotLost());
    }
    // The refused attempt has not spent the export token.
    EXPECT_TRUE(Await(Auth().RestoreLinkAccountWithToken(exported)).Result.IsSuccess());
    Login();
    EXPECT_EQ(Auth().Uid(), uid);

    const std::string token = Auth().GetLinkDeviceToken();
    {
        // Now the device's own file is unreadable. The token still counts as present and the login
        // fails, instead of opening a new account.
        const UnreadableFile file(Folders::Data() + "/link/device-token.json");
        EXPECT_TRUE(Auth().HasLinkDeviceToken());
        EXPECT_EQ(Await(Auth().LoginToLinkServer()).Result.Code(), LinkLoginResultCode::Failure);
    }
    EXPECT_EQ(Auth().GetLinkDeviceToken(), token);
}

// The first link waits a second without a listener and then goes to the only one there is,
// although it is a restore link.
TEST_F(LinkTest, ALinkIsHeldUntilSomebodyListensAndARestoreLinkGoesToItsOwnListener) {
    Initialize();
    std::vector<std::string> heard;
    LinkDeepLinkDeviceBridge::Open("dravik://restore/first");
    Pass(1);
    LinkDeepLink::Get().AcceptUrl([&](const std::string& url) { heard.push_back(url); });
    // Delivers the first link before the token listener exists.
    Step();
    LinkDeepLink::Get().AcceptLinkToken(
        [&](auto, const std::string& token) { heard.push_back("token " + token); });
    // The token is everything after restore/, with the query. In the second link restore is not
    // the host, so the link goes to the general listener.
    for (const char* url : {"dravik://restore/abc?x=1", "dravik://a/restore/"})
        LinkDeepLinkDeviceBridge::Open(url);
    Step();
    EXPECT_EQ(heard,
              (std::vector<std::string>{"dravik://restore/first", "token abc?x=1", "dravik://a/restore/"}));
}

// Only the first link has a token. Its host is matched whatever the case, and the token ends at
// the next slash. The two broken links after it do not replace it.
TEST_F(LinkTest, TheGameTakesItsLinkOnceAndIgnoresBrokenOnes) {
    for (const char* url : {"dravik://RESTORE/abc/more", "dravik://restore", "no link"})
        LinkDeepLinkDeviceBridge::Open(url);
    const RoutineHandle listening = Tasks::Start(LinkAuthUtil::Initialize("", servers->Url()));
    StepUntil([&] { return listening.Ready(); });
    EXPECT_TRUE(LinkAuthUtil::HasRestoreToken());
    EXPECT_EQ(LinkAuthUtil::GetDeepLinkInfo().Token, "abc");
    EXPECT_EQ(LinkAuthUtil::GetDeepLinkInfo().Kind, "");
}

// A line from another thread reaches the listener only when the loop steps, hence 0 at first. The
// echo logged by the listener doesn't come back to it, so the count stays at 1.
TEST_F(LinkTest, LogListenersHearOtherThreadsAndNotThemselves) {
    Initialize();
    LinkSystem::SetDebugEnabled(true);
    int heard = 0;
    const Subscription listening = LinkSystem::AddLogListener([&](const std::string&) {
        ++heard;
        LinkSystem::Log("an echo");
    });
    std::thread([] { LinkSystem::Log("from elsewhere"); }).join();
    EXPECT_EQ(heard, 0);
    Pass(1);
    EXPECT_EQ(heard, 1);
}
