#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "common/Value.h"

namespace qel {

/// The content of a request. The number of its kind is in the Envelope around it.
struct RequestFrame {
  std::string roleId;
  // "dev" in development builds.
  std::string version;
  Value params = Value::map();
};

/// Writes a version byte, role id and game version with their lengths, then the parameters as JSON. Throws when the
/// role id or the version is longer than 255 bytes, which only a programming error can cause.
std::string encodeRequest(const RequestFrame& frame);
/// Empty when `bytes` are no valid request.
std::optional<RequestFrame> decodeRequest(std::string_view bytes);

/// A message between client and server: one letter for its kind, two numbers, and the content.
///
/// Requests and pushes are numbered separately, in ascending order. After a lost connection the client repeats the
/// requests that have no answer yet, and the server the pushes that were not acknowledged. Each side knows by the
/// number what it has handled already.
struct Envelope {
  enum Kind : char {
    // The client's first message: JSON {ticket, role, session, entered, edition}. `entered` is set when the client only
    // reconnects and has the player's data already.
    kHello = 'H',
    // The server's reply to kHello: JSON {millis, zone}, or {resCode} when it refuses the client.
    kWelcome = 'W',
    // From the client: the bytes of encodeRequest().
    kRequest = 'R',
    // From the server: JSON, with the number of the request that it answers.
    kAnswer = 'A',
    // From the server: JSON.
    kPush = 'P',
    // From the client: it has received all pushes up to `number`, and the answers to all requests before number
    // `opcode`.
    kSeen = 'S',
    // From both sides: JSON without a number. It is not repeated when it is lost, because it would come too late.
    kTold = 'T',
  };
  Kind kind = kHello;
  std::uint32_t number = 0;
  // Which kind of request or push it is, except in a kSeen.
  std::uint32_t opcode = 0;
  std::string_view content;
};
/// The resCode of a kWelcome when the player's stored data can't be read. The server has left them as they are.
inline constexpr int GS_DAMAGED = 1007;
/// The resCode of a kWelcome while the server is closed to all players. The version service tells why.
inline constexpr int GS_CLOSED = 1008;

std::string encodeEnvelope(const Envelope& envelope);
/// Empty when `bytes` are no valid envelope. The envelope's content points into `bytes`.
std::optional<Envelope> decodeEnvelope(std::string_view bytes);

}  // namespace qel
