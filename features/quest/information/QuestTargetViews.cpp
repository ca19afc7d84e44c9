/*
 * Fills two displays of a quest target from the model that QuestTargetModelBuilder gives for an
 * id: an icon with its caption, and a modal window that explains the target. The icon keeps its
 * id, because both the click event and ShowProgress work from it. The window shows the goal
 * without progress and counts as initialized once Setup has run.
 */
#include "features/quest/information/QuestTargetViews.h"

#include "features/quest/information/QuestLookups.h"
#include "features/quest/information/QuestTargetModel.h"
#include "platform/scene/ComponentFields.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

COMPONENT(QuestTargetIconView);

void QuestTargetIconView::OnCreated() {
    // The id is read when the click comes, not here, so the event names the target of the latest
    // Setup.
    Wire(_button, WhileAlive(*this, [this] { OnClick.Raise(_masterQuestEventId); }));
}

void QuestTargetIconView::Setup(int32_t masterQuestEventId, int32_t progress) {
    // Has to be stored before ShowProgress is called below, which looks its model up by this
    // field.
    _masterQuestEventId = masterQuestEventId;
    const auto model = Need(QuestTargetModelBuilder::Get(true)).GetQuestTargetModel(masterQuestEventId);
    _categoryLabelImage->Setup(model->CategoryMiniLabelSprite);
    model->LoadIcon(*_targetIconImage);
    _targetText->SetText(model->GetTargetText());
    _counterText->Object().SetActive(model->IsDisplayCounterText());
    ShowProgress(progress);
}

void QuestTargetIconView::ShowProgress(int32_t progress) {
    const auto model = Need(QuestTargetModelBuilder::Get(true)).GetQuestTargetModel(_masterQuestEventId);
    // With -1 the goal stands alone, while 0 already counts as progress. The check mark below gets
    // the same number, so IsClearEvent is asked with negative values too.
    _counterText->SetText(progress < 0 ? model->GetCounterText() : model->GetCounterText(progress));
    _checkMarkImage->SetActive(model->IsClearEvent(progress));
}

namespace {

// The window that explains one target.
class QuestTargetInformationView final : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    void Setup(int32_t masterQuestEventId) {
        const auto model = Need(QuestTargetModelBuilder::Get(true)).GetQuestTargetModel(masterQuestEventId);
        _categoryImage->Setup(model->CategoryLabelSprite);
        model->LoadIcon(*_iconImage);
        _descriptionText->SetText(model->GetTargetText());
        _counterText->SetText(model->GetCounterText());
        _counterText->Object().SetActive(model->IsDisplayCounterText());
        // Set last, so that IsInitialized turns true only when the parts above are filled.
        _isInitialized = true;
    }

    bool IsInitialized() const override { return _isInitialized; }
    void OnCloseTriggered() override { CloseWindow(); }
    FIELDS_AFTER(ModalWindowViewBase, AS(_categoryImage, "category"), AS(_iconImage, "icon"),
                 AS(_descriptionText, "description"), AS(_counterText, "counter"));

  private:
    Ref<AssetImage> _categoryImage, _iconImage;
    Ref<UITextReference> _descriptionText, _counterText;
    bool _isInitialized = false;
};

struct QuestTargetInformationTransition : OrderTransition<&IQuestTargetInformationLookup::MasterQuestEventId,
                                                          &QuestTargetInformationView::Setup> {};

COMPONENT(QuestTargetInformationView);
COMPONENT(QuestTargetInformationTransition);

}

}
