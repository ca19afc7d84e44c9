/*
 * Reads the typed year and month again whenever either field changes, keeps the last pair that
 * made a valid month in Result, and allows the Decide button only while the present text is valid.
 */
#include "features/account/InputAgeBody.h"

#include "data/events/DialogEvents.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(InputAgeBody);

void InputAgeBody::OnCreated() {
    for (const auto& field : {_yearInputField, _monthInputField})
        field->OnValueChanged += WhileAlive(*this, [this](const std::string&) { Validate(); });
}

void InputAgeBody::Validate() {
    const auto month = ReadBirthMonth(_yearInputField->Text(), _monthInputField->Text(),
                                      Clock::LocalTime(Clock::UtcMilliseconds()));
    if (month) *Result = *month;
    AllowButton(Events::CommonButton::Decide, month.has_value());
}

}
