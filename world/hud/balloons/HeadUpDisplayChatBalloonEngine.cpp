/*
 * Turns chat messages and stamps into balloons over the characters that sent them. A ChatSubstance
 * is sifted first, then the docker of its character is looked up, a balloon is taken for that
 * docker and told what to show. The balloon goes back through the returner it is handed, or when
 * the docker node is removed.
 */
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Social.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/hud/balloons/BalloonViews.h"
#include "world/hud/overhead/DockedWidget.h"

namespace World {

namespace {

// Another player's game may send any number.
bool IsKnownStamp(int64_t id) {
    // The range is tested before the cast, since a wider number would wrap onto a real id:
    // 4294967297 would be looked up as stamp 1.
    return std::in_range<int32_t>(id) && Data::Master().StampTable->Find(int32_t(id));
}

// Shows what characters in the field say, in whichever room.
class HeadUpDisplayChatBalloonEngine : public Engine,
                                       public Follows<HeadUpDisplayDockerNode>,
                                       public Steps<ChatSubstance> {
  public:
    using Engine::Engine;

    void RemoveNode(HeadUpDisplayDockerNode& node) override { _activeNodes.Return(node.ID); }

    void Step(ChatSubstance& said, int) override {
        const bool isStamp = said.Type == ChatSubstanceType::Stamp;
        if (!isStamp && (said.Type != ChatSubstanceType::Message || said.Message.message.empty())) return;
        if (isStamp && !IsKnownStamp(said.Stamp.stamp_id)) return;
        const auto* const docker = nodesDB.TryQueryNode<HeadUpDisplayDockerNode>(said.CharacterId);
        if (!docker) return;
        auto* const balloon = _activeNodes.Take(docker->ID, *docker->HUDDocker->ChatBalloonRoot);
        if (!balloon) return;
        // Set before Show, so that the way back is in place by the time the balloon has faded.
        balloon->OnShowCompleted = _activeNodes.ReturnerOf(docker->ID);
        const bool isPlayer = docker->ID == PlayerId();
        if (isStamp) {
            balloon->Show(said.TalkValue.Type, int32_t(said.Stamp.stamp_id), isPlayer);
        } else {
            balloon->Show(said.TalkValue.Type, said.Message.message, isPlayer);
        }
    }

  private:
    DockedWidgets<HeadUpDisplayChatBalloonView, HeadUpDisplayChatBalloonFactory> _activeNodes{
        Get<HeadUpDisplayChatBalloonFactory>()};
};
ENGINE(HeadUpDisplayChatBalloonEngine);

}

}
