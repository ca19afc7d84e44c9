#pragma once

#include <array>
#include <string>

#include "platform/drawing/Camera.h"
#include "platform/drawing/pictures/RenderTexture.h"
#include "platform/scene/Singletons.h"

namespace World {

using namespace Platform;

// Lends menus a room off the screen: a texture, a camera that draws into it, and whatever stands before that.
// A screen locks one, adds its actors, shows the texture, and unlocks it when it closes.
class CaptureStudio final : public SingletonComponent<CaptureStudio> {
  public:
    static constexpr SingletonOptions Options{
        .OrganizeInHierarchy = true, .Persistent = false, .CreateOnRequest = true};
    static constexpr int32_t InvalidTicket = -1;
    static constexpr size_t MaximumRoomCount = 2;

    struct Wish {
        std::string Borrower;
        // The actors go onto a layer of the room's own, and its camera draws only that.
        bool UseDefaultLayer = true;
        // The screen's size where both are 0.
        int TextureWidth = 0, TextureHeight = 0;
    };

    // Each gives a ticket, an invalid one while all rooms are lent. A camera may come later, with an actor.
    int32_t Lock(const Wish& wish, Camera* camera = nullptr);
    // With a copy of this as its first actor, which must have a camera.
    int32_t Lock(const Wish& wish, const SceneObject* original);
    void Unlock(int32_t ticket);

    // None for a ticket that no room holds.
    SceneObject* AddActor(int32_t ticket, const SceneObject& original, bool takeCamera);
    std::shared_ptr<RenderTexture> GetTexture(int32_t ticket);
    Camera* GetCamera(int32_t ticket);

    void OnCreated() override;

  private:
    struct Room {
        int DefaultLayer = 0;
        int32_t Ticket = InvalidTicket;
        Wish Lent;
        std::shared_ptr<RenderTexture> TargetTexture;
        Ref<Camera> StudioCamera;
        std::vector<Ref<SceneObject>> Actors;

        bool IsInUse() const { return Ticket != InvalidTicket; }
        void SetCamera(Camera* camera);
    };

    Room* RoomOf(int32_t ticket);
    void OnLowMemory();

    std::array<Room, MaximumRoomCount> _rooms;
    int32_t _currentTicketId = InvalidTicket;
};

}
