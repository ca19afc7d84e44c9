/*
 * Reads a value whose first byte is a tag that tells its type. Read takes the tag, lets the buffer
 * decode what follows and calls itself for each item of a list, so that the buffer ends up just
 * behind the whole value. An unknown tag throws, as nobody could tell where the next value begins.
 */
#include "foundation/bytes/ObjectSerialization.h"

namespace Foundation::inline Utils {

namespace {

// Deeper than any catalog, and no strain on the stack.
constexpr int MaxDepth = 64;

TaggedValue Read(ByteBuffer& buffer, int depth) {
    const int tag = buffer.ReadByte();
    switch (tag) {
        case 0:
            return {};
        case 1: {
            auto text = buffer.ReadUtf8String();
            // A missing text becomes the empty value, just as tag 0 does.
            return text ? TaggedValue{*std::move(text)} : TaggedValue();
        }
        case 2:
            return {buffer.ReadUInt16()};
        case 3:
            return {buffer.ReadUInt32()};
        case 4:
            return {buffer.ReadUInt64()};
        case 5:
            return {buffer.ReadInt16()};
        case 6:
            return {buffer.ReadInt32()};
        case 7:
            return {buffer.ReadInt64()};
        case 8:
            // The buffer takes a new byte only for every eighth Boolean; the others add just their
            // tag.
            return {buffer.ReadBool()};
        case 9:
            return {buffer.ReadByte()};
        case 20:
            return {HashText{buffer.ReadAsciiString().value_or("")}};
        case 21: {
            const int32_t count = buffer.ReadCompressedInt32();
            // The outermost list has depth 0, so up to 64 lists may lie within each other.
            if (count < 0 || depth == MaxDepth) throw Platform::Error("A stored list cannot be read");
            TaggedValue::List list;
            // A count beyond the data ends in a throw, as each item takes at least its tag byte.
            for (int32_t i = 0; i < count; ++i) list.push_back(Read(buffer, depth + 1));
            return {std::move(list)};
        }
        case 22: {
            // The program has one namespace for its records, so the assembly tells nothing.
            buffer.ReadAsciiString();
            std::string type = buffer.ReadAsciiString().value_or("");
            return {JsonRecord{std::move(type), buffer.ReadUtf8String().value_or("")}};
        }
        default:
            throw Platform::Error("Unknown type tag: " + std::to_string(tag));
    }
}

}

TaggedValue ObjectSerializationUtil::ReadObject(ByteBuffer& buffer) { return Read(buffer, 0); }

}
