/*
 * Plays emotions: a request is checked, noted on the hero and then shown to those around it. The
 * hero remembers a looping emotion only, and 0 stands for none.
 */
#include "server/field/Emotes.h"

#include "network/tcp/FieldFamilies.h"
#include "server/Subjects.h"

namespace Server {

UseEmotionRequestResult Emote(Hero& hero, int64_t masterEmotionId) {
    const auto* row = RowOf(Rows().EmotionTable, masterEmotionId);
    // Stopping skips both checks, so it succeeds even in a fight or when the hero can't act.
    if (masterEmotionId != -1) {
        if (!row) return UseEmotionRequestResult::NotFound;
        if (hero.Foe || !hero.CanAct()) return UseEmotionRequestResult::Unusable;
    }
    hero.EmotionId = row && row->LoopType == EmotionLoopType::Loop ? row->ID : 0;
    const Emotion emotion{row ? std::optional(masterEmotionId) : std::nullopt, masterEmotionId};
    // Told behind the answer, when this call is over: the emotion is therefore captured by value.
    AfterAnswer([&hero, emotion] {
        hero.TellAround(hero.Game.Emotion->OnExecuteEmotionNotification, hero.Id, emotion);
    });
    return UseEmotionRequestResult::Success;
}

void TellEmotions(Hero& hero) {
    std::vector<Emotion> emotions;
    for (const auto& row : Rows().EmotionTable->items) emotions.push_back({row.ID, row.ID});
    hero.Tell(hero.Game.Emotion->OnEmotionListNotification, emotions);
}

void AnswerEmotes(Servers& servers) {
    servers.Game.Emotion->SendUseEmotionRequest.Serve(
        [](Hero& hero, int64_t id, UseEmotionRequestResult& result) { result = Emote(hero, id); });
}

}
