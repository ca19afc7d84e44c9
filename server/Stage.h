#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/records/Areas.h"
#include "network/records/Items.h"
#include "network/records/Quests.h"

namespace Server {

class Servers;
struct Character;
struct Hero;

// Sets the stage for a test or a benchmark. All of it goes the ways that play goes: it is saved, and the
// games are told. It throws where it can't be done.
class Stage {
  public:
    explicit Stage(Servers& servers) : _servers(servers) {}

    // As it is kept (belongings/Character.h), to look at.
    const Character& Of(int64_t characterId) const;

    // For a character in play or not. What the game fetches once, such as its quests, it learns at its next
    // login.
    void Give(int64_t characterId, Types::ItemCategory category, int64_t masterId, int64_t amount = 1);
    void GiveAllJobs(int64_t characterId);
    // Which it may lack.
    void SetJob(int64_t characterId, int64_t masterJobId);
    // Raises its current job, and never lowers it.
    void RaiseToLevel(int64_t characterId, int64_t level);
    void MarkCleared(int64_t characterId, const std::vector<int64_t>& questIds);
    void MarkAllCleared(int64_t characterId);
    void SetTutorial(int64_t characterId, Types::TutorialProgress progress);

    // For a character in play; whatever is still locked, and for nothing.
    void SendTo(int64_t characterId, int64_t masterAreaId, std::optional<Types::GmclPosition> position = {});
    void StartQuest(int64_t characterId, int64_t questId);
    void WinQuest(int64_t characterId);
    void LoseQuest(int64_t characterId, Types::ReasonToFailQuest reason = Types::ReasonToFailQuest::Timeout);
    void SetMp(int64_t characterId, int32_t mp);

    // The living ones in that character's area, of one kind or of all.
    std::vector<int64_t> CreaturesAround(int64_t characterId, int64_t masterCreatureId = 0) const;
    int64_t SpawnNear(int64_t characterId, int64_t masterCreatureId, const Types::GmclPosition& position);
    // For characters and creatures. At 0 it dies.
    void SetHp(int64_t unitId, int64_t hp);
    void Enchant(int64_t unitId, int64_t masterEnchantId);
    Types::GmclPosition PositionOf(int64_t unitId) const;

    // Other players, whom the servers play: in channel 1, and not kept. Answers with the character's id.
    int64_t AddPlayer(const std::string& name, int64_t masterAreaId,
                      const Types::GmclPosition& position = {});
    void RemovePlayer(int64_t playerId);
    void Walk(int64_t playerId, const Types::GmclPosition& to);
    // Walks up to it and strikes until one of the two is down.
    void Fight(int64_t playerId, int64_t creatureId);
    void Emote(int64_t playerId, int64_t masterEmotionId);
    void Say(int64_t playerId, const std::string& text);
    void WriteTo(int64_t playerId, int64_t characterId, const std::string& text);
    // They stroll about for good.
    void AddWalkers(int64_t masterAreaId, int count);
    // The town's people, who answer and accept invitations. Outside tests they are always there.
    void BringResidents();

  private:
    Hero& InPlay(int64_t characterId) const;

    Servers& _servers;
    int64_t _lastPlayerId = 90'000'000;
};

}
