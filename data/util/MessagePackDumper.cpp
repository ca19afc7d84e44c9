/*
 * Writes MessagePack bytes out as indented text. The public Dump unpacks one value after another
 * until the bytes run out, and the inner one calls itself for what arrays and maps hold. Bytes
 * that can't be unpacked end the text with a mark, behind the values read before them.
 */
#include "data/util/MessagePackDumper.h"

#include <msgpack.hpp>
#include <sstream>

namespace Data::MessagePackDumper {

namespace {

// The inner Dump calls itself once for each level, so this also bounds the stack it takes.
constexpr size_t DeepestNesting = 100;

// Names the kinds that stand on one line. Dump deals with NIL, ARRAY and MAP before it asks, so
// the default is left for binary and extension data.
const char* KindOf(const msgpack::object& value) {
    switch (value.type) {
        case msgpack::type::BOOLEAN:
            return "Boolean";
        case msgpack::type::POSITIVE_INTEGER:
            return "UInt64";
        case msgpack::type::NEGATIVE_INTEGER:
            return "Int64";
        case msgpack::type::FLOAT32:
            return "Single";
        case msgpack::type::FLOAT64:
            return "Double";
        case msgpack::type::STR:
            return "String";
        default:
            return "Byte[]";
    }
}

void Dump(std::ostream& to, const msgpack::object& value, int indent) {
    const std::string margin(size_t(indent) * 2, ' ');
    switch (value.type) {
        case msgpack::type::NIL:
            to << margin << "(null)\n";
            return;
        case msgpack::type::ARRAY:
            to << margin << "(\n";
            for (uint32_t i = 0; i < value.via.array.size; ++i) Dump(to, value.via.array.ptr[i], indent + 1);
            to << margin << ")\n";
            return;
        case msgpack::type::MAP:
            to << margin << "{\n";
            for (uint32_t i = 0; i < value.via.map.size; ++i) {
                Dump(to, value.via.map.ptr[i].key, indent + 1);
                to << margin << "  = \n";
                // One step deeper than its key: in a map at the margin the key has 2 blanks before
                // it and the value 4.
                Dump(to, value.via.map.ptr[i].val, indent + 2);
            }
            to << margin << "}\n";
            return;
        default:
            to << margin << value << " : " << KindOf(value) << '\n';
    }
}

}

std::string Dump(std::string_view bytes) {
    std::ostringstream text;
    try {
        // Each element takes at least one byte, so no honest count exceeds the input's size. A
        // short input that claims a huge array is refused by this limit.
        const msgpack::unpack_limit limit(bytes.size(), bytes.size(), bytes.size(), bytes.size(),
                                          bytes.size(), DeepestNesting);
        for (size_t at = 0; at < bytes.size();) {
            // This moves at behind the value. The handle that owns the value's memory lasts only
            // until the statement ends.
            Dump(text, msgpack::unpack(bytes.data(), bytes.size(), at, nullptr, nullptr, limit).get(), 0);
        }
    } catch (const msgpack::unpack_error&) {
        text << "(damaged)\n";
    }
    return text.str();
}

}
