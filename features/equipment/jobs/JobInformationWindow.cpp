/*
 * Fills a modal window with a job's name, banner picture and description. The transition at the
 * end gets the item through IJobInformationLookUp and passes it to Open, which only reads it and
 * keeps no pointer to it.
 */
#include "platform/text/TextElement.h"
#include "ui/cards/CardModels.h"
#include "ui/cards/ItemOrders.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/AssetImage.h"

namespace Tovanel::UI {

namespace {

// Tells of a job that is offered as an item.
class JobInformationWindow final : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    // The window has no preparation of its own to wait for, so it counts as ready from the start.
    bool IsInitialized() const override { return true; }
    void OnCloseTriggered() override { CloseWindow(); }

    void Open(std::shared_ptr<JobItemModel> item) {
        // Needs an item that carries a job card model.
        const JobCardModel& job = Need(Need(item).JobCardModel);
        _title->SetText(job.JobName());
        _jobBanner->Setup(job.PreviewTexturePath());
        _jobDescription->SetText(job.Description());
    }

    FIELDS_AFTER(ModalWindowViewBase, _title, _jobBanner, _jobDescription);

  private:
    Ref<TextElement> _title, _jobDescription;
    Ref<AssetImage> _jobBanner;
};

struct TransitionToJobInformation
    : OrderTransition<&IJobInformationLookUp::GetJobItemModel, &JobInformationWindow::Open, HandOver::Last> {
};

COMPONENT(JobInformationWindow);
COMPONENT(TransitionToJobInformation);

}

}
