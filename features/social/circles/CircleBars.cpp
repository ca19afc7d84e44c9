/*
 * Fills a one-line bar from a party or group record and hands that record out on a click. The
 * template's bodies stand here, so both kinds are instantiated at the end.
 */
#include "features/social/circles/CircleBars.h"

#include "features/social/GroupUtility.h"
#include "features/social/characters/CharacterBarBase.h"
#include "platform/scene/ComponentFields.h"
#include "ui/cards/RecordExtensions.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

namespace {

int64_t IconOf(const Types::Group& group) { return group.MasterGroupIconId; }
// The record is not read: parties do not differ by icon.
int64_t IconOf(const Types::PartyGroup&) { return PartyGroupExt::MasterPartyIconId(); }

}

template <class Record>
void CircleBar<Record>::OnCreated() {
    // A copy, so a handler that sets up this bar anew keeps the record it was given.
    Wire(_button, [this] { OnClickAction(Record(_model)); });
}

template <class Record>
void CircleBar<Record>::Setup(const Record& src) {
    _model = src;
    _nameText->SetText(src.Name);
    ShowOnOneLine(*_commentText, src.Comment);
    _iconView->Setup(GroupUtility::IconAddress(IconOf(src)));
}

template class CircleBar<Types::Group>;
template class CircleBar<Types::PartyGroup>;

COMPONENT(GroupBarMiniView);
COMPONENT(GroupListItem);
COMPONENT(PartyListItem);

}
