/*
 * Checks the account agent's login sequence, its memory of the last character, and its content
 * seals and bans. A willing provider takes the server's place and answers inside the request call,
 * so the promises are settled when the agent returns them and no frames have to be stepped. Tests
 * hand that provider to the agent through Begin, then drive the agent by its own calls or by
 * raising the provider's notifications. The order Begin, Startup, SelectCharacter, Login matters,
 * and a step taken too early is refused with a code.
 */
#include "app/session/AccountProvider.h"
#include "data/masterdata/Quests.h"
#include "platform/system/Preferences.h"
#include "tests/app/scenes/SceneTest.h"

using namespace App;
using namespace Platform;
using Foundation::Promise;
using Types::TutorialProgress;
using enum AccountAgent::ClientErrorCode;

namespace {

// A server with the characters 3 and 4, which answers at once.
struct WillingProvider final : AccountProvider {
    void RegisterProtocolContract() override {}
    void RequestCharacterIds(Answered<const std::vector<int64_t>&> success,
                             Answered<Types::CharacterListResultCode>) override {
        // These two ids are the list that later selections are checked against, so 5 is refused as
        // unknown.
        success({3, 4});
    }
    void RequestSelectCharacter(int64_t, Success success,
                                Delegate<void(int64_t, const std::string&)>) override {
        success();
    }
    void RequestTutorialProgress(int64_t, Answered<TutorialProgress> success,
                                 Answered<Network::TutorialProgressGet::Error>) override {
        // Counted so that a test can tell remembered progress from progress asked for again.
        ++progressRequests;
        success(TutorialProgress::ProcCharaMake);
    }
    void RequestUpdateTutorialProgress(TutorialProgress, Success success, Answered<int64_t>) override {
        success();
    }

    int progressRequests = 0;
};

struct AccountAgentTest : TestGame {
    WillingProvider& Begin() {
        auto made = std::make_unique<WillingProvider>();
        // The reference is taken before the pointer is moved away. The agent owns the provider
        // afterwards, so the reference is good only while the agent keeps it.
        WillingProvider& provider = *made;
        agent.Initialize(std::move(made));
        return provider;
    }

    // Gives the code a promise was rejected with, or nothing if it was fulfilled or is still open,
    // because the answer is read straight after Then. Code must be the type the request failed
    // with, since the exception is looked up as RequestFailedException<Code>.
    template <class Code = int64_t>
    static std::optional<int64_t> RefusalOf(const Promise<>& promise) {
        std::optional<int64_t> code;
        promise.Then({}, [&](std::exception_ptr reason) {
            code = int64_t(Need(ErrorAs<RequestFailedException<Code>>(reason)).Error);
        });
        return code;
    }

    AccountAgent& agent = AccountAgent::Get();
};

}

TEST_F(AccountAgentTest, StepsOutOfOrderAreRefusedWithTheirOwnCodes) {
    // Without a provider even Startup is rejected.
    EXPECT_TRUE(agent.Startup().IsRejected());
    WillingProvider& provider = Begin();
    EXPECT_EQ(RefusalOf(agent.SelectCharacter(3)), int64_t(NotStartup));
    agent.Startup();
    EXPECT_EQ(RefusalOf(agent.Login()), int64_t(NotSelectedCharacter));
    EXPECT_EQ(RefusalOf(agent.SelectCharacter(5)), int64_t(DontContainCharacterId));
    // The name is an ordinary space and a full-width one, so blank names are recognised in both
    // widths.
    EXPECT_EQ(RefusalOf(agent.CreateCharacter(" 　", {})), int64_t(DontAllowCharacterName));
    EXPECT_EQ(RefusalOf<Types::CharacterMakeResultCode>(agent.UpdateCharacter(" ", {})), 1001);
    EXPECT_EQ(RefusalOf<Types::SystemWordCheckResultCode>(agent.VerifyCharacterName("　")), 1);
    agent.SelectCharacter(3);
    // The end of the character sync alone marks the character as logged in; Login was not
    // successfully called before.
    provider.NotifyEndSyncCharacterData.Raise();
    EXPECT_EQ(RefusalOf(agent.Login()), int64_t(AlreadyLoggedIn));
}

TEST_F(AccountAgentTest, TheLastLoginIsRememberedAndItsProgressOnlyGoesForward) {
    WillingProvider& provider = Begin();
    agent.MarkRestored();
    agent.Startup();
    // Startup fetches the list but picks no one, which shows as -1.
    EXPECT_EQ(AccountAgent::CurrentCharacterId(), -1);
    agent.SelectCharacter(3);
    EXPECT_TRUE(agent.Login().IsFulfilled());
    EXPECT_FALSE(agent.IsRestored());

    agent.UpdateTutorialProgress(TutorialProgress::Completed);
    // An earlier step reported after Completed is ignored, so the tutorial still counts as
    // completed below.
    agent.UpdateTutorialProgress(TutorialProgress::SkitDescGuild);
    agent.SelectCharacter(3);
    EXPECT_TRUE(agent.IsTutorialCompleted());
    // Character 3 was selected twice but asked about once: its progress is remembered. Selecting 4
    // drops that and takes the provider's answer.
    EXPECT_EQ(provider.progressRequests, 1);
    agent.SelectCharacter(4);
    EXPECT_EQ(agent.CurrentTutorialProgress(), TutorialProgress::ProcCharaMake);

    // A stored id must be a number as a whole; the leading 3 is not enough.
    Preferences::SetText("AccountAgent.LastLoginCharacterId", "3x");
    EXPECT_TRUE(agent.CheckLastLoginCharacterHasCompletedTutorial().IsRejected());
}

TEST_F(AccountAgentTest, AStrangersSearchCodeIsNotStored) {
    WillingProvider& provider = Begin();
    agent.Startup();
    // Unit 4 is in the provider's list and 9 is not, so the second code is dropped although 9
    // still becomes the current character.
    provider.NotifySyncCharacterInfo.Raise({.SearchCode = "mine", .UnitId = 4});
    provider.NotifySyncCharacterInfo.Raise({.SearchCode = "other", .UnitId = 9});
    EXPECT_EQ(agent.LastLoginSearchCode(), "mine");
    EXPECT_EQ(AccountAgent::CurrentCharacterId(), 9);
}

TEST_F(AccountAgentTest, ASealComesBeforeABanAndNamesTheQuestThatLiftsIt) {
    EnterTitle();
    WillingProvider& provider = Begin();
    const auto& tables = Data::Master();
    const auto& release = tables.ExcelReleaseContentTable->items.at(0);
    const ContentType content = ToContentType(release.Content);
    provider.NotifyBannedContentsUpdate.Raise({content});
    // The content is now banned and sealed at once. The seal is reported while it lasts, and
    // releasing it uncovers the ban, which stays until CleanUp.
    provider.NotifySyncSealedContents.Raise({content});

    const ContentStop stop = AccountAgent::IsContentStop(content);
    EXPECT_EQ(stop.Reason, ContentStopReason::Seal);
    // Parameter 1 of the message is the quest's name, found through the release row's
    // MasterQuestId.
    EXPECT_EQ(Format("{1}", stop.FormatParameter), tables.QuestTable->Find(release.MasterQuestId)->Name);
    provider.NotifySealedContentsReleased.Raise({content});
    EXPECT_EQ(AccountAgent::IsContentStop(content).Reason, ContentStopReason::Ban);
    agent.CleanUp();
    EXPECT_FALSE(AccountAgent::IsContentStop(content));
}
