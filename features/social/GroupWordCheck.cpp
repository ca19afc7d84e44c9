/*
 * Asks the servers to check a text and turns their answer into one of three results: words to use,
 * words marked as unchecked, or none. Only a refusal gives none.
 */
#include "features/social/GroupWordCheck.h"

#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "world/mediators/Asking.h"
#include "world/mediators/talk/WordCheckMediator.h"

namespace Tovanel::UI {

using namespace Platform;

namespace {

constexpr int32_t NotChecked = 140010000, NameRefused = 130010110, CommentRefused = 130010111;

}

Routine<std::optional<GroupWordCheck::Words>> GroupWordCheck::WordCheckRoutine(
    std::string source, Types::SystemWordCheckCategory category) {
    using Code = Types::SystemWordCheckResultCode;
    World::Receiver<World::WordCheckMediator> words;
    words.Register();
    const Waiting waiting;
    auto checked = co_await Ask(words->RequestWordCheck, source, category).Within(World::AnswerSeconds);
    // No answer in time counts as Unknown, so silence and the servers' own Unknown end alike, with
    // the source unchanged.
    const Code code = checked ? checked.Value<0>() : Code::Unknown;
    if (code == Code::Ok) {
        // An Ok without a filtered text, or with an empty one, means the source itself is used.
        const std::string filtered = checked.Value<1>().value_or("");
        co_return Words{filtered.empty() ? source : filtered};
    }
    if (code == Code::Unknown) {
        Events::SimpleNotificationEvent::Post(NotChecked);
        co_return Words{source, false};
    }
    const bool isName = category == Types::SystemWordCheckCategory::Name;
    Events::SimpleNotificationEvent::Post(isName ? NameRefused : CommentRefused);
    co_return std::nullopt;
}

}
