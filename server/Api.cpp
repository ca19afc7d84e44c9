/*
 * Joins a packed header and an already packed body into one MessagePack map of two entries.
 */
#include "server/Api.h"

namespace Server {

std::string Api::Envelope(const Types::ResponseHeader& header, std::string_view body) {
    Types::MessagePackWriter envelope;
    envelope.Map(2);
    envelope.Text("header");
    Types::Pack(envelope, header);
    envelope.Text("body");
    return envelope.Take().append(body);
}

}
