/*
 * Supplies what the main world needs beyond FieldContext: its plan, the condition for its start, a
 * longer wait before memory is cleared, and an orderly end when the application quits.
 */
#include "world/ecs/contexts/GameContext.h"

#include "network/tcp/ServerConnection.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "world/ecs/core/Composition.h"
#include "world/ecs/entities/ContextTemplateHolder.h"

namespace World {

COMPONENT(GameContext);

WorldPlan GameContext::Plan() const { return WorldPlan::Whole(WorldKind::Main); }

bool GameContext::MayStart() const {
    // HasInstance comes first, so that Instance is not called before there is a connection object.
    return Network::GameServer::HasInstance() && Network::GameServer::Instance().IsConnect();
}

Routine<> GameContext::ClearResources() {
    // What the engines have just destroyed holds its assets until this frame ends.
    co_await NextFrame();
    co_await FieldContext::ClearResources();
}

void GameContext::OnQuit() {
    FieldContext::OnQuit();
    EndTasks();
    // The application can quit before the start has finished or after it failed, when the
    // composition may be missing or not initialized.
    if (IsInitialized()) GetComposition().OnApplicationQuit();
}

}
