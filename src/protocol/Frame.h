#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "common/Value.h"

namespace qel {

/// What a request says about itself: who asks, with which version of the game, and for what.
struct RequestFrame {
  std::string roleId;
  std::string version;  // "dev" in development builds
  Value params = Value::map();
};

/// Version byte, role id and game version with their lengths, then the parameters as JSON. Throws when a text is longer
/// than 255 bytes: such a request is a mistake of ours.
std::string encodeRequest(const RequestFrame& frame);
/// Nothing for what is no such frame.
std::optional<RequestFrame> decodeRequest(std::string_view bytes);

/// What travels on the channel: one letter for the kind, a number, and the content.
struct Envelope {
  enum Kind : char {
    kHello = 'H',    // client, first: JSON {ticket, role, session}
    kWelcome = 'W',  // server: JSON {millis, zone}; or {resCode}, and nothing more will come
    kRequest = 'R',  // client: the request's number, its opcode, the frame above
    kAnswer = 'A',   // server: the request's number, JSON
    kPush = 'P',     // server: the push op, JSON
  };
  Kind kind = kHello;
  std::uint32_t number = 0;
  std::uint32_t opcode = 0;  // of requests alone
  std::string_view content;
};
std::string encodeEnvelope(const Envelope& envelope);
/// The content points into `bytes`. Nothing for what is no envelope.
std::optional<Envelope> decodeEnvelope(std::string_view bytes);

}  // namespace qel
