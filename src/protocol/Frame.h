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
  // "dev" in development builds.
  std::string version;
  Value params = Value::map();
};

/// Version byte, role id and game version with their lengths, then the parameters as JSON. Throws when a text is longer
/// than 255 bytes: such a request is a mistake of ours.
std::string encodeRequest(const RequestFrame& frame);
/// Nothing for what is no such frame.
std::optional<RequestFrame> decodeRequest(std::string_view bytes);

/// What travels on the channel: one letter for the kind, two numbers, and the content.
///
/// Requests and pushes have numbers of their own that only grow. After a loss the client sends again what has no answer
/// yet, and the server what was not acknowledged; each side knows by the number what it has dealt with.
struct Envelope {
  enum Kind : char {
    // Client, first: JSON {ticket, role, session, entered, edition}
    kHello = 'H',
    // Server: JSON {millis, zone}; or {resCode}, and nothing more will come.
    kWelcome = 'W',
    // Client: the frame above.
    kRequest = 'R',
    // Server: JSON, with the request's number.
    kAnswer = 'A',
    // Server: JSON
    kPush = 'P',
    // Client: has the push of this number and all before, and, as `opcode`, no question about requests before that
    // number.
    kSeen = 'S',
    // Both: JSON. Without a number, never sent again: what comes late is worth nothing.
    kTold = 'T',
  };
  Kind kind = kHello;
  std::uint32_t number = 0;
  // Or the push op.
  std::uint32_t opcode = 0;
  std::string_view content;
};
/// In a kWelcome: what the player owns can't be read. It was left as it is.
inline constexpr int GS_DAMAGED = 1007;
/// In a kWelcome: nobody is let in at the moment. The version service says why.
inline constexpr int GS_CLOSED = 1008;

std::string encodeEnvelope(const Envelope& envelope);
/// The content points into `bytes`. Nothing for what is no envelope.
std::optional<Envelope> decodeEnvelope(std::string_view bytes);

}  // namespace qel
