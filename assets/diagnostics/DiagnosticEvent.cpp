/*
 * Packs a diagnostic event into bytes and reads it back. Serialize and Deserialize must keep the
 * same fields, order and encodings, since nothing in the bytes marks where a field begins.
 */
#include "assets/diagnostics/DiagnosticEvent.h"

#include "foundation/bytes/ByteBuffer.h"
#include "foundation/bytes/ToStringBuilder.h"
#include "platform/core/Error.h"

namespace Foundation {

std::string GetDisplayName(DiagnosticEventType eventType) {
    if (!IsKnown(eventType)) throw ArgumentOutOfRange("eventType");
    return NameOf(eventType);
}

std::vector<uint8_t> DiagnosticEvent::Serialize() const {
    ByteBuffer to(128);
    to.WriteUtf8String(Graph);
    to.WriteCompressedInt32(int32_t(Stream));
    to.WriteInt32(Frame);
    to.WriteUtf8String(DisplayName);
    to.WriteInt32(Value);
    to.WriteInt32(ID);
    // The count also tells a missing list from an empty one: -1 for none, 0 for empty.
    to.WriteCompressedInt32(Dependencies ? int32_t(Dependencies->size()) : -1);
    if (Dependencies) {
        for (const int32_t id : *Dependencies) to.WriteInt32(id);
    }
    return to.ToArray();
}

DiagnosticEvent DiagnosticEvent::Deserialize(std::vector<uint8_t> bytes) {
    ByteBuffer from(std::move(bytes));
    DiagnosticEvent event;
    event.Graph = from.ReadUtf8String().value_or("");
    event.Stream = DiagnosticEventType(from.ReadCompressedInt32());
    event.Frame = from.ReadInt32();
    event.DisplayName = from.ReadUtf8String().value_or("");
    event.Value = from.ReadInt32();
    event.ID = from.ReadInt32();
    int32_t left = from.ReadCompressedInt32();
    // A count of 0 makes an empty list and -1 leaves it unset, so an event equals itself after the
    // round trip.
    if (left >= 0) event.Dependencies.emplace();
    for (; left > 0; --left) event.Dependencies->push_back(from.ReadInt32());
    return event;
}

std::string DiagnosticEvent::ToString() const {
    // A short form: graph, value and dependencies are left out.
    return ToStringBuilder(typeid(DiagnosticEvent))
        .Append("ID", ID)
        .Append("Stream", int32_t(Stream))
        .Append("Frame", Frame)
        .Append("DisplayName", DisplayName)
        .ToString();
}

}
