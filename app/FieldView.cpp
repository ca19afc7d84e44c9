/*
 * Draws the units of the field as markers seen from above, with the player's own unit in the
 * middle. Server notifications fill and change _units, and OnUpdate places each marker from there
 * on every frame. A tap is turned back into a field position and sent as a move request; the
 * marker itself moves only when the server reports the move. Listen must run for each new
 * connection, which the OnConnected subscription sees to.
 */
#include "app/FieldView.h"

#include "network/SystemEvents.h"
#include "network/tcp/FieldFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "platform/core/VectorRules.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "platform/ui/Rectangle.h"

namespace App {

using namespace Network;
using namespace Platform;
using Types::GmclPosition;

COMPONENT(FieldMarker);
COMPONENT(FieldView);

namespace {

constexpr Color OwnColor{1, 0.85f, 0.4f, 1}, PlayerColor{0.5f, 0.8f, 1, 1},
    CreatureColor{0.95f, 0.45f, 0.4f, 1}, OtherColor{0.6f, 0.85f, 0.55f, 1};

// Height is dropped: the y of a flat place is the Z of the position.
glm::vec2 FromAbove(const GmclPosition& position) { return {position.X, position.Z}; }

}

// Works out the place from the time passed, without stepping. From (0, 0) to (3, 4) at speed 2, it
// is (1.2, 1.6) after one second, and To from 2.5 seconds on.
glm::vec2 FieldView::Unit::Place() const {
    return MoveTowards(From, To, float((Clock::GameTime() - Since) * Speed));
}

void FieldView::OnStart() {
    // The template itself stays hidden; only its copies are shown.
    marker->Object().SetActive(false);
    _connected = SystemEvents::Get().OnConnected.Add(Bind<&FieldView::Listen>(this));
}

// Every new link begins without listeners.
void FieldView::Listen() {
    Clear();
    // Drops the subscriptions of the former link before new ones are added.
    _heard.clear();
    auto& teleport = GameServer::Instance().TeleportProtocol();
    _heard.push_back(
        teleport.OnTeleportNotification.Add(WhileAlive(*this, [this](int64_t, int64_t) { Clear(); })));
    // The load end is reported at once with the same id, as this view loads nothing for the new
    // area.
    _heard.push_back(teleport.OnEndTeleportNotification.Add(
        [&teleport](int64_t id) { teleport.SendLoadEndRequest(id, [](Types::TeleportResultCode) {}); }));
    _heard.push_back(teleport.OnBeginAppearNotification.Add(
        WhileAlive(*this, [this](int64_t, const Types::GmclAppearPlayer& own) {
            // Remembered so that OnUpdate can centre on this unit and WalkTo can start from it.
            _own = own.Unit.Id;
            Appear(own.Unit.Id, own.Unit.Position, own.Unit.Name, OwnColor);
        })));
    _heard.push_back(teleport.OnAppearPlayerNotification.Add(
        WhileAlive(*this, [this](int64_t, const Types::GmclAppearPlayer& player) {
            Appear(player.Unit.Id, player.Unit.Position, player.Unit.Name, PlayerColor);
        })));
    _heard.push_back(teleport.OnAppearCreatureNotification.Add(
        WhileAlive(*this, [this](int64_t, const Types::GmclAppearCreature& creature, std::optional<int32_t>) {
            Appear(creature.Unit.Id, creature.Unit.Position, creature.Unit.Name, CreatureColor);
        })));
    _heard.push_back(teleport.OnAppearNpcNotification.Add(WhileAlive(
        *this,
        [this](int64_t, const Types::GmclAppearNpc& npc) { Appear(npc.Id, npc.Position, "", OtherColor); })));
    _heard.push_back(teleport.OnDisappearNotification.Add(
        WhileAlive(*this, [this](int64_t, int64_t id) { Disappear(id); })));
    _heard.push_back(GameServer::Instance().MoveProtocol().OnMoveUnitNotification.Add(
        WhileAlive(*this, [this](int64_t id, float speed, const GmclPosition& from, const GmclPosition& to) {
            const auto unit = _units.find(id);
            // Moves of units that have not appeared are ignored.
            if (unit == _units.end()) return;
            // Keeps the marker but restarts from the server's position, not from where the unit
            // was last drawn.
            unit->second = {unit->second.Marker, FromAbove(from), FromAbove(to), speed, Clock::GameTime()};
        })));
}

void FieldView::Appear(int64_t id, const GmclPosition& position, const std::string& name,
                       const Color& color) {
    // An id that appears twice replaces its marker instead of leaving the old one behind.
    Disappear(id);
    // Begins inactive, so it is not seen before colour and name are set.
    FieldMarker& shown = *Instantiate(*marker, &Object(), {}, Begin::Inactive);
    shown.dot->SetColor(color);
    shown.caption->SetText(name);
    shown.Object().SetActive(true);
    // Speed stays 0, so the unit stands still until a move arrives.
    _units[id] = {&shown, FromAbove(position), FromAbove(position)};
}

void FieldView::Disappear(int64_t id) {
    const auto unit = _units.find(id);
    if (unit == _units.end()) return;
    Destroy(unit->second.Marker);
    _units.erase(unit);
}

// Disappear takes the id by value, so erasing the entry it came from does no harm.
void FieldView::Clear() {
    while (!_units.empty()) Disappear(_units.begin()->first);
}

glm::vec2 FieldView::PlaceOf(int64_t id) const {
    const auto unit = _units.find(id);
    // Unknown ids give the origin, which is also the middle of the view until the own unit
    // appears.
    return unit == _units.end() ? glm::vec2(0) : unit->second.Place();
}

void FieldView::OnUpdate() {
    const glm::vec2 middle = PlaceOf(_own);
    for (auto& [id, unit] : _units) {
        // At 60 pixels per unit, someone 2 units to the right is drawn 120 pixels from the middle.
        unit.Marker->Object().Get<Rectangle>()->SetAnchoredPosition((unit.Place() - middle) * pixelsPerUnit);
    }
}

void FieldView::OnPointerClick(PointerEvent& event) {
    const auto point = ScreenToLocal(*Object().Get<Rectangle>(), event.Position, event.PressCamera.Get());
    // The reverse of OnUpdate: a tap 120 pixels right of the middle aims 2 units to the right.
    if (point) WalkTo(PlaceOf(_own) + *point / pixelsPerUnit);
}

void FieldView::WalkTo(const glm::vec2& place) {
    // Without an own unit there is no start to walk from.
    if (!_units.contains(_own)) return;
    const glm::vec2 now = PlaceOf(_own);
    const auto facing = place.x < now.x ? Types::Angle::Left : Types::Angle::Right;
    // The height is sent as 0, and the path has just two points, start and end.
    const GmclPosition start{now.x, 0, now.y, facing}, end{place.x, 0, place.y, facing};
    GameServer::Instance().MoveProtocol().SendBeginMoveUnitRequest(
        start, {start, end}, [](Types::MoveResult, float, const std::vector<GmclPosition>&) {});
}

}
