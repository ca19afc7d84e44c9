/*
 * Reads single facts out of the servers' records and gives each missing record or field a fixed
 * meaning, so that menus need no checks of their own. The functions keep no state, and SetValue is
 * the one that changes its record. The fallbacks differ: a missing room has no talk type, a
 * missing group keeps its type with the id -1, and a missing setting counts as off.
 */
#include "ui/cards/RecordExtensions.h"

#include <algorithm>
#include <limits>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "world/mediators/ObtainedChange.h"

namespace Tovanel::UI {

const Types::ChatMember* ChatRoomExt::OtherCharacter(const Types::ChatRoom& self, int64_t own) {
    // The first member with another id wins: with members 7 and 9 and own 7 it is 9. In a room of
    // more than two the order of the list decides. The pointer leads into the room's own list and
    // is good only while that list stays unchanged.
    for (const Types::ChatMember& member : self.ChatMembers)
        if (member.CharacterId != own) return &member;
    return nullptr;
}

int64_t ChatRoomExt::OtherCharacterId(const Types::ChatRoom& self, int64_t own) {
    const Types::ChatMember* const other = OtherCharacter(self, own);
    return other ? other->CharacterId : -1;
}

World::TalkType ChatRoomExt::TalkType(const Types::ChatRoom* self) {
    if (!self) return World::TalkType::None;
    switch (self->Category) {
        case Types::ChatCategory::Direct:
            return World::TalkType::Direct;
        case Types::ChatCategory::Group:
            return World::TalkType::Group;
        case Types::ChatCategory::PartyGroup:
            return World::TalkType::Party;
    }
    // A category that the switch does not name is treated like a missing room.
    return World::TalkType::None;
}

World::TalkValue ChatRoomExt::TalkValue(const Types::ChatRoom* self) {
    // A missing room gives the type None with the id 0, not the -1 that groups and parties use.
    return {TalkType(self), self ? self->Id : 0};
}

World::TalkValue GroupExt::TalkValue(const Types::Group* self) {
    // A missing group still has the type Group, so only the id -1 tells it from a real one.
    return {World::TalkType::Group, self ? self->Id : -1};
}

World::TalkValue PartyGroupExt::TalkValue(const Types::PartyGroup* self) {
    return {World::TalkType::Party, self ? self->Id : -1};
}

int32_t PartyGroupExt::MasterPartyIconId() {
    return Data::Master().CommonParametersTable->GetId("DEFAULT_GROUP_ICON");
}

int64_t NewsArticleExt::PublishedEndAt(const Types::NewsArticle& self) {
    // With the largest value as the end, a caller can compare it with the current time and needs
    // no special case.
    return self.PublishedEndAt.value_or(std::numeric_limits<int64_t>::max());
}

bool NotificationSettingExt::GetValue(std::span<const Types::NotificationSetting> self,
                                      Types::NotificationSettingCategory category) {
    auto* const found = Platform::FirstWith(self, &Types::NotificationSetting::SettingCategory, category);
    // A category without a record reads as false, the same as one that was switched off.
    return found && found->CanReceive;
}

void NotificationSettingExt::SetValue(std::vector<Types::NotificationSetting>& self,
                                      Types::NotificationSettingCategory category, bool value) {
    auto* const found = Platform::FirstWith(self, &Types::NotificationSetting::SettingCategory, category);
    // Appending may move the vector's storage, so pointers and spans into it must not be kept
    // across this call.
    if (!found) return self.push_back({category, value});
    found->CanReceive = value;
}

int64_t ObtainedExt::BlanceAmount(const Types::ObtainedGuildCoin& self) {
    // This record carries the totals before and after, so the gain is taken from those two, while
    // the overloads below go through ChangeOf.
    return World::Gain(self.BeforeGuildCoin, self.AfterGuildCoin);
}
int64_t ObtainedExt::BlanceAmount(const Types::ObtainedTicket& self) {
    return World::ChangeOf(self).Gained();
}
int64_t ObtainedExt::BlanceAmount(const Types::ObtainedExperienceMaterial& self) {
    return World::ChangeOf(self).Gained();
}
int64_t ObtainedExt::BlanceAmount(const Types::ObtainedFood& self) { return World::ChangeOf(self).Gained(); }
int64_t ObtainedExt::BlanceAmount(const Types::ObtainedFoodMaterial& self) {
    return World::ChangeOf(self).Gained();
}

bool ProfileAnswerExt::NotSetAnswerChoice(std::span<const Types::ProfileAnswer> self,
                                          int64_t masterProfileQuestionId) {
    auto* const found =
        Platform::FirstWith(self, &Types::ProfileAnswer::MasterProfileQuestionId, masterProfileQuestionId);
    // A record whose list of choices is empty counts as unanswered, just as no record does.
    return !found || found->ProfileAnswerChoices.empty();
}

bool ProfileAnswerExt::IsExistAnswerChoice(std::span<const Types::ProfileAnswer> self,
                                           int64_t masterProfileAnswerChoiceId) {
    // Looks through the choices of all questions, and the question a choice belongs to plays no
    // part.
    for (const Types::ProfileAnswer& answer : self)
        for (const Types::ProfileAnswerChoice& choice : answer.ProfileAnswerChoices)
            if (choice.MasterProfileAnswerChoiceId == masterProfileAnswerChoiceId) return true;
    return false;
}

}
