/*
 * Gives the views of the talk their common colours, shortened texts and input limit.
 */
#include "features/chat/talk_tab/TalkLook.h"

#include "data/events/DialogEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "platform/core/Text.h"
#include "ui/widgets/UIPreloadResources.h"
#include "ui/widgets/input/InputField.h"

namespace Tovanel::UI::TalkLook {

namespace {

constexpr int LongestMessage = 1000;
constexpr int32_t StampTextId = 100084010, NoRoomNotificationId = 140010003;

}

Color Tinted(const Color& ground, World::TalkType type, float strength) {
    const UIPreloadResources* const resources = UIPreloadResources::Get();
    if (!resources) return ground;
    // The type is the index, so the table needs a colour for each type.
    const Color color = resources->TalkTypeColors.at(size_t(type));
    // A straight blend that keeps the ground's alpha: a channel of 0.2 under a colour of 1.0 at
    // strength 0.25 becomes 0.15 + 0.25 = 0.4.
    return Color(glm::vec3(ground) * (1 - strength) + glm::vec3(color) * strength, ground.a);
}

std::string Words(const World::ChatSubstance& item) {
    return std::string(CutUtf16(item.Message.message, LongestMessage));
}

std::string Summary(const World::ChatSubstance& item) {
    return item.Type == World::ChatSubstanceType::Stamp ? Text(StampTextId) : Words(item);
}

void LimitToOneMessage(Utility::InputField& field) {
    const int limit = Data::Master().CommonParametersTable->GetInt("CHAT_LENGTH");
    field.SetCharacterLimit(limit);
    // The limit is captured by value, since the handler runs long after this call.
    field.OnLeftOut += [limit] { Events::SimpleNotificationEvent::Post(NoRoomNotificationId, {limit}); };
}

}
