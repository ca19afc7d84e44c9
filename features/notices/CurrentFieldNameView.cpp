/*
 * Listens for area updates while it is active and writes the name of the field with the given id.
 */
#include "data/events/GameEvents.h"
#include "data/masterdata/Areas.h"
#include "data/masterdata/MasterDataTable.h"
#include "foundation/EventBus.h"
#include "platform/text/TextElement.h"
#include "ui/framework/UIBehaviour.h"

namespace Tovanel::UI {

namespace {

using Events::AreaInformationUpdateEvent;
using namespace Foundation;

// Names the field that the player is in.
class CurrentFieldNameView final : public UIBehaviour {
    using Self = CurrentFieldNameView;

  public:
    void OnStart() override { EventBus::Subscribe<AreaInformationUpdateEvent>(Bind<&Self::OnArea>(this)); }
    void OnEnd() override { EventBus::Unsubscribe<AreaInformationUpdateEvent>(Bind<&Self::OnArea>(this)); }

    FIELDS_AFTER(UIBehaviour, _fieldNameText);

  private:
    bool OnArea(AreaInformationUpdateEvent& event) {
        const auto* const field = Data::Master().ExcelFieldTable->Find(event.MasterFieldId);
        // For an id that the table does not have, the old name stays in the text, but the text is
        // switched off; the next known field sets the name and switches it on again.
        if (field) _fieldNameText->SetText(field->Name);
        _fieldNameText->SetEnabled(field);
        return true;
    }

    Ref<TextElement> _fieldNameText;
};

COMPONENT(CurrentFieldNameView);

}

}
