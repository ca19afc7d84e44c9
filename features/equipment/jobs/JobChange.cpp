/*
 * Sends the request for another job and waits for the answer, then logs it, posts one of two
 * notices and returns whether it succeeded.
 */
#include "features/equipment/jobs/JobChange.h"

#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "data/masterdata/Jobs.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"

namespace Tovanel::UI {

using namespace Platform;

// Only the notice of success takes an argument, the job's name.
constexpr int32_t JobNotChangedNotice = 40020000, JobChangedNotice = 40020002;

Routine<bool> RequestJobChange(World::Receiver<World::JobWindowMediator>& jobs, int32_t masterJobId) {
    // Lives until the routine ends, so it covers the wait and both outcomes.
    const Busy busy;
    const auto changed = co_await Ask(jobs->RequestPlayerChangeJob, masterJobId);
    if (changed) {
        Log::Info("Players Job is Changed.");
        Events::SimpleNotificationEvent::Post(JobChangedNotice,
                                              {Data::Master().JobTable->FindOrDefault(masterJobId).Name});
    } else {
        Log::Error(Format("The change of job was refused: {0}", changed.Error()));
        Events::SimpleNotificationEvent::Post(JobNotChangedNotice);
    }
    co_return bool(changed);
}

}
