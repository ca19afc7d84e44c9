/*
 * Checks the experience gauge of a job on its own, then plays the job windows in the running game
 * with taps and drags. The tour is one long sequence in which steps build on the job focused or
 * chosen before them, so moving a step changes the ids expected later. Focus is read from the
 * job's name on the screen, while the player's real job is asked of the world, which keeps looking
 * and changing apart.
 */
#include "app/session/AccountAgent.h"
#include "data/masterdata/Jobs.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/equipment/jobs/JobModel.h"
#include "platform/ui/Rectangle.h"
#include "tests/TestGame.h"
#include "tests/whole/Tour.h"
#include "tools/fingers/Fingers.h"
#include "tools/fingers/OpenContent.h"
#include "ui/cards/ItemModel.h"
#include "ui/framework/windows/OpenWindow.h"
#include "world/mediators/equipment/JobWindowMediator.h"

using namespace Platform;
using namespace Fingers;

namespace {

// Takes its arguments by value because a coroutine may run on after the call that started it has
// returned.
Routine<> Visit(Tovanel::UI::Door door, std::any order = {}) { co_await OpenWindow(door, {}, order); }

class JobWindow : public TestGame {
  protected:
    // Asks through a receiver of its own and steps the game until the answer is there, so it works
    // whether or not a job window is open.
    int32_t CurrentJob() {
        World::Receiver<World::JobWindowMediator> jobs;
        jobs.Register();
        auto question = Ask(jobs->RequestPlayerJobInformation);
        StepUntil([&] { return question.Ready(); });
        return question.Result().Value<0>();
    }
    // Waits for the button to the next job, which is not shown when the player has a single job.
    // In that case call OpenContent directly.
    static void Open() {
        OpenContent("Job");
        PlaceOf("NextButton");
    }
    void Leave() {
        Back();
        WaitUntilGone("Reel");
        Pass(1);
    }
    static const std::string& NameOf(int32_t jobId) { return Data::Master().JobTable->Find(jobId)->Name; }
    void ExpectFocus(int32_t jobId) {
        Pass(0.6);
        EXPECT_TRUE(Shows(NameOf(jobId))) << jobId;
    }
};

}

TEST(JobModel, ExperienceStaysWithinItsGauge) {
    // 25 of 100 leaves 75 and fills a quarter. 150 of 100 stops at a full gauge with nothing
    // remaining, and a next value of 0 gives 0 for both instead of a division by zero.
    const struct {
        int64_t current, next, remaining;
        float ratio;
    } cases[] = {{25, 100, 75, 0.25f}, {150, 100, 0, 1}, {900, 0, 0, 0}};
    for (const auto& [current, next, remaining, ratio] : cases) {
        Tovanel::UI::JobModel job;
        job.CurrentExp = current;
        job.NextExp = next;
        EXPECT_EQ(job.RemainingExp(), remaining);
        EXPECT_EQ(job.ExpRatio(), ratio);
    }
}

TOUR(JobWindow, TheJobThatIsFocusedOnLeavingBecomesThePlayers) {
    Enter();
    const int32_t first = CurrentJob();
    OpenContent("Job");
    ExpectFocus(2);
    NotePicture("job: the only one");
    EXPECT_FALSE(Shows("NextButton"));
    Leave();

    servers->Stage.GiveAllJobs(App::AccountAgent::CurrentCharacterId());
    Open();
    Leave();
    EXPECT_EQ(CurrentJob(), first) << "only looking changes nothing";

    Open();
    ExpectFocus(2);
    EXPECT_TRUE(Shows("CurrentNote"));
    NotePicture("job");
    // Job 2 comes first on the reel, so going back from it wraps round to 7.
    Tap("PreviousButton");
    ExpectFocus(7);
    EXPECT_TRUE(Shows("ChangeNote")) << "leaving would change the job";
    const glm::vec2 banner = PlaceOf("Banner"), reel = PlaceOf("Reel");
    // The step follows the measured distance between the buttons: 848 apart gives 196, 424 apart
    // gives 98. A quick drag to the left moves on by one job, a tap two steps to the right by two,
    // and a slow drag to the right goes back by one.
    const glm::vec2 icon{(PlaceOf("NextButton").x - PlaceOf("PreviousButton").x) * 196 / 848, 0};
    Drag(banner + icon, banner - icon, 0.2);
    ExpectFocus(2);
    Tap(reel + icon * 2.0f);
    ExpectFocus(4);
    Drag(reel, reel + icon, 1.5);
    ExpectFocus(3);
    NotePicture("job: another");
    EXPECT_EQ(CurrentJob(), first);

    Tap("JobRewardButton");
    PlaceOf("LV.5");
    NotePicture("job: rewards");
    EXPECT_TRUE(Shows("LV.20")) << "every kind of reward has its name";
    Tap("LV.5");
    WaitFor("OtherDescription");
    NotePicture("job: a reward");
    Pass(0.6);
    Back();
    Pass(0.6);
    Back();
    WaitUntilGone("LV.5");
    for (const auto& [button, window] :
         {std::pair("WeaponCard", "WeaponDescription"), {"AvatarPassiveButton", "AvatarPassive"}}) {
        Tap(button);
        Pass(1);
        EXPECT_TRUE(Shows(window));
        NotePicture(window);
        Back();
    }
    Tap("NextButton");
    ExpectFocus(4);
    Back();
    WaitFor("ジョブが" + NameOf(4) + "になりました");
    WaitUntilGone("Reel");
    Pass(1);
    EXPECT_EQ(CurrentJob(), 4);

    using namespace Tovanel::UI;
    Door door;
    door.window = "ui/equipment/SimpleJob";
    Component& opener = *WaitFor("MenuButton").Get<Rectangle>();
    opener.Start(Visit(door));
    PlaceOf(NameOf(6));
    EXPECT_FALSE(Shows(NameOf(1))) << "the novice";
    Tap(NameOf(6));
    WaitUntilGone("SimpleJob");
    EXPECT_EQ(CurrentJob(), 6);

    // The refusal must still close the window, and job 6 must stay.
    servers->Tell("Character.JobChange error 1000");
    opener.Start(Visit(door));
    Tap(NameOf(3));
    WaitFor("ジョブを変更できませんでした");
    WaitUntilGone("SimpleJob");
    EXPECT_EQ(CurrentJob(), 6);

    door.window = "ui/equipment/JobInformation";
    door.in = "TransitionToJobInformation";
    const auto item = ItemModel::Create(Types::ItemCategory::Job, 5);
    // std::any gives back only the exact type that was put in, so the item is cast to its job type
    // before it is handed over.
    opener.Start(Visit(door, std::dynamic_pointer_cast<JobItemModel>(item)));
    ExpectFocus(5);
    NotePicture("a job as a reward");
}
