/*
 * Fills a small modal window with one banner for each job that can be shown, and changes the job
 * on a tap. Setup asks for the player's jobs, remembers the current one and then adds the banners,
 * which compare themselves with it for the cursor and the scrolling. A tap sends the request and
 * closes the window when that is done.
 */
#include "app/session/ProcessingScreen.h"
#include "data/masterdata/Jobs.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "features/equipment/jobs/JobChange.h"
#include "platform/core/Waits.h"
#include "platform/scene/Template.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Layout.h"
#include "platform/ui/controls/ScrollView.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/AssetImage.h"
#include "world/mediators/Asking.h"
#include "world/mediators/equipment/JobWindowMediator.h"

namespace Tovanel::UI {

namespace {

struct SimpleJobBanner final : Component {
    Ref<UIButton> button;
    Ref<AssetImage> icon;
    Ref<TextElement> caption;
    // Marks the current job.
    Ref<SceneObject> cursor;
    FIELDS(button, icon, caption, cursor);
};

// The quick change of job: a tap on a banner changes it at once.
class SimpleJobWindowView final : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    bool IsInitialized() const override { return _isInitialized; }
    void OnCloseTriggered() override { CloseWindow(); }
    void OnStart() override { Start(Setup()); }
    void OnEnd() override { _jobs.Unregister(); }

    FIELDS_AFTER(ModalWindowViewBase, _snapTrigger, _simpleJobBannerTemplate, _scroll);

  private:
    static constexpr int SnapWaitFrame = 15;

    Routine<> Setup() {
        _jobs.Register();
        const Busy busy;
        auto answer = co_await World::Loaded(Ask(_jobs->RequestPlayerJobInformation));
        if (!answer) co_return CloseWindow();
        // Must come before the banners are added, because AddBanner reads it to place the cursor
        // and to decide on scrolling.
        _currentMasterJobId = answer.Value<0>();
        for (const auto& job : answer.Value<1>()) AddBanner(job->MasterJobId);
        _isInitialized = true;
    }

    void AddBanner(int32_t jobId) {
        const auto& tables = Data::Master();
        if (jobId == tables.CommonParametersTable->NoviceJobId()) return;
        const auto* const row = tables.JobTable->Find(jobId);
        // A missing row leads to a missing visual, so one check covers both. Such a job is logged
        // and left out, and the others still get their banners.
        const auto* const visual = row ? tables.JobVisualTable->Find(row->VisualKitId) : nullptr;
        if (!visual) return Log::Error(Format("Not found job's masterData from id<{0}>", jobId));

        SceneObject& list = _scroll->content->Object();
        SimpleJobBanner& banner = *Instantiate(_simpleJobBannerTemplate, &list);
        banner.icon->Setup(visual->SmallBannerTexturePath);
        banner.caption->SetText(row->Name);
        banner.cursor->SetActive(jobId == _currentMasterJobId);
        WireRoutine(banner.button, [this, jobId] { return OnClickedJobBanner(jobId); });
        // The count already includes this banner. With a trigger of 3, a current job in third
        // place stays where it is and one in fourth place is scrolled to.
        if (jobId == _currentMasterJobId && list.ChildCount() > _snapTrigger)
            Start(SnapTo(banner.Object().Get<Rectangle>()));
    }

    Routine<> SnapTo(Ref<Rectangle> banner) {
        // The routine starts while later banners may still be missing. The wait lets them join the
        // list before its height is measured.
        co_await Frames(SnapWaitFrame);
        LayoutNow(_scroll->Object());
        Rectangle& content = *_scroll->content;
        // The furthest the content may move. A content of 900 in a viewport of 600 gives 300, so a
        // banner at -450 moves it by 300 and one at -200 by 200. A content that fits gives 0 and
        // stays in place.
        const float hidden = std::max(content.Height() - Need(_scroll->Viewport()).Height(), 0.0f);
        content.SetAnchoredPosition({content.AnchoredPosition().x, std::min(-banner->OffsetMax().y, hidden)});
    }

    Routine<> OnClickedJobBanner(int32_t jobId) {
        // A tap on the current job sends nothing and just closes the window.
        if (jobId != _currentMasterJobId) co_await RequestJobChange(_jobs, jobId);
        CloseWindow();
    }

    // A current job further down than this is scrolled to.
    int32_t _snapTrigger = 3;
    Asset<SimpleJobBanner> _simpleJobBannerTemplate;
    Ref<ScrollView> _scroll;

    World::Receiver<World::JobWindowMediator> _jobs;
    int32_t _currentMasterJobId = 0;
    bool _isInitialized = false;
};

COMPONENT(SimpleJobBanner);
COMPONENT(SimpleJobWindowView);

}

}
