/*
 * Lends out a fixed set of rooms, each found again by the ticket that Lock returns. Lock picks a
 * free room, fits its texture to the wish and points the camera at it, AddActor puts copies of
 * objects into it, and Unlock destroys those copies and frees the room. The texture object stays
 * with the room, so that a later loan of the same size uses it again.
 */
#include "world/studio/CaptureStudio.h"

#include <algorithm>

#include "platform/scene/ComponentFields.h"
#include "platform/scene/Layers.h"
#include "platform/scene/Template.h"
#include "platform/system/Device.h"
#include "platform/system/System.h"

namespace World {

COMPONENT(CaptureStudio);

void CaptureStudio::OnCreated() {
    SingletonComponent::OnCreated();
    _rooms[0].DefaultLayer = Layers::UIRenderTarget1;
    _rooms[1].DefaultLayer = Layers::UIRenderTarget2;
    System::OnLowMemory += Bind<&CaptureStudio::OnLowMemory>(this);
}

int32_t CaptureStudio::Lock(const Wish& wish, Camera* camera) {
    auto* const room = FirstWith(_rooms, &Room::IsInUse, false);
    if (!room) return InvalidTicket;
    // One zero is not enough for the screen's size: 256 by 0 becomes 256 by 1.
    const bool asScreen = wish.TextureWidth == 0 && wish.TextureHeight == 0;
    const int width = asScreen ? Device::ScreenWidth() : std::max(wish.TextureWidth, 1);
    const int height = asScreen ? Device::ScreenHeight() : std::max(wish.TextureHeight, 1);
    std::shared_ptr<RenderTexture>& texture = room->TargetTexture;
    if (!texture || texture->Width() != width || texture->Height() != height)
        texture = std::make_shared<RenderTexture>(width, height, 24);
    // SetCamera reads both the wish and the texture, so they are in place before it.
    room->Lent = wish;
    room->SetCamera(camera);
    // Tickets run from 0 up to INT32_MAX and then start at 0 again, so the invalid -1 is not given
    // out.
    return room->Ticket = _currentTicketId = _currentTicketId == INT32_MAX ? 0 : _currentTicketId + 1;
}

int32_t CaptureStudio::Lock(const Wish& wish, const SceneObject* original) {
    if (!original || !original->GetBelow<Camera>()) return InvalidTicket;
    const int32_t ticket = Lock(wish);
    // Without a free room the ticket is invalid, and AddActor then makes no copy.
    AddActor(ticket, *original, true);
    return ticket;
}

void CaptureStudio::Unlock(int32_t ticket) {
    Room* const room = RoomOf(ticket);
    if (!room) return;
    room->Ticket = InvalidTicket;
    room->StudioCamera = nullptr;
    for (const Ref<SceneObject>& actor : std::exchange(room->Actors, {})) Destroy(actor);
}

SceneObject* CaptureStudio::AddActor(int32_t ticket, const SceneObject& original, bool takeCamera) {
    Room* const room = RoomOf(ticket);
    if (!room) return nullptr;
    SceneObject* const actor = Instantiate(original, &Object());
    room->Actors.emplace_back(actor);
    if (takeCamera) room->SetCamera(actor->GetBelow<Camera>());
    if (room->Lent.UseDefaultLayer) actor->SetLayerRecursively(room->DefaultLayer);
    return actor;
}

std::shared_ptr<RenderTexture> CaptureStudio::GetTexture(int32_t ticket) {
    const Room* const room = RoomOf(ticket);
    return room ? room->TargetTexture : nullptr;
}

Camera* CaptureStudio::GetCamera(int32_t ticket) {
    const Room* const room = RoomOf(ticket);
    return room ? room->StudioCamera.Get() : nullptr;
}

void CaptureStudio::Room::SetCamera(Camera* camera) {
    if (!camera) return;
    StudioCamera = camera;
    camera->target = TargetTexture;
    if (Lent.UseDefaultLayer) camera->cullingMask = Layers::Mask(DefaultLayer);
}

CaptureStudio::Room* CaptureStudio::RoomOf(int32_t ticket) {
    // Free rooms carry the invalid ticket themselves, so a search for it would find one of them.
    return ticket == InvalidTicket ? nullptr : FirstWith(_rooms, &Room::Ticket, ticket);
}

void CaptureStudio::OnLowMemory() {
    for (const Room& room : _rooms) {
        // A lent room keeps its texture, as its camera may still draw into it.
        if (!room.IsInUse() && room.TargetTexture) room.TargetTexture->Release();
    }
}

}
