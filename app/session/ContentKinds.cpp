#include "app/session/ContentKinds.h"

#include "platform/core/Format.h"
#include "platform/core/Log.h"

namespace App {

using namespace Platform;

namespace {

// The types before this one are buttons that only the game knows; the others follow the categories.
constexpr int32_t FirstSealable = int32_t(ContentType::FoodCreate);

}

ContentType ToContentType(Types::ContentCategory category) {
    if (IsKnown(category)) return ContentType(int32_t(category) + FirstSealable);
    Log::Error(Format("this {0} is not implemented yet.", category));
    return ContentType::QuestEvent;
}

Types::ContentCategory ToContentCategory(ContentType type) {
    if (IsKnown(type) && int32_t(type) >= FirstSealable)
        return Types::ContentCategory(int32_t(type) - FirstSealable);
    Log::Error(Format("this {0} is not implemented yet.", type));
    return Types::ContentCategory::FoodCreate;
}

}
