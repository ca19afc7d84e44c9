#pragma once

#include <span>
#include <vector>

#include "network/records/Chat.h"
#include "network/records/Groups.h"
#include "network/records/News.h"
#include "network/records/Obtained.h"
#include "network/records/Profiles.h"
#include "world/mediators/talk/TalkValue.h"

// Questions that several menus ask of the servers' records. Where a pointer is taken, it may be null.
namespace Tovanel::UI {

namespace ChatRoomExt {
// Whom a direct room is shared with: null, and -1, for nobody.
const Types::ChatMember* OtherCharacter(const Types::ChatRoom& self, int64_t own);
int64_t OtherCharacterId(const Types::ChatRoom& self, int64_t own);
World::TalkType TalkType(const Types::ChatRoom* self);
World::TalkValue TalkValue(const Types::ChatRoom* self);
}

namespace GroupExt {
World::TalkValue TalkValue(const Types::Group* self);
}

namespace PartyGroupExt {
World::TalkValue TalkValue(const Types::PartyGroup* self);
// All parties show the default icon of groups.
int32_t MasterPartyIconId();
}

namespace NewsArticleExt {
// The largest time for one that never ends.
int64_t PublishedEndAt(const Types::NewsArticle& self);
}

namespace NotificationSettingExt {
bool GetValue(std::span<const Types::NotificationSetting> self, Types::NotificationSettingCategory category);
void SetValue(std::vector<Types::NotificationSetting>& self, Types::NotificationSettingCategory category,
              bool value);
}

// How much was gained.
namespace ObtainedExt {
int64_t BlanceAmount(const Types::ObtainedGuildCoin& self);
int64_t BlanceAmount(const Types::ObtainedTicket& self);
int64_t BlanceAmount(const Types::ObtainedExperienceMaterial& self);
int64_t BlanceAmount(const Types::ObtainedFood& self);
int64_t BlanceAmount(const Types::ObtainedFoodMaterial& self);
}

namespace ProfileAnswerExt {
bool NotSetAnswerChoice(std::span<const Types::ProfileAnswer> self, int64_t masterProfileQuestionId);
bool IsExistAnswerChoice(std::span<const Types::ProfileAnswer> self, int64_t masterProfileAnswerChoiceId);
}

}
