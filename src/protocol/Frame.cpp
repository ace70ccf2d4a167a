/*
 * Packs requests and envelopes into bytes and reads them back. A request is a version byte, two
 * short texts with a length byte each, and the parameters as JSON; an envelope is a kind byte, two
 * numbers of four bytes and the content up to the end. Each encoder and its decoder must keep the
 * same order. The take functions cut what they have read off the front of the view, and a decoder
 * returns nothing when a part is missing.
 */
#include "protocol/Frame.h"

#include <stdexcept>

#include "common/Json.h"

namespace qel {

namespace {

constexpr char kFrameVersion = 1;

void putShortText(std::string& to, const std::string& text, const char* what) {
  // The length has to fit into the single byte before the text.
  if (text.size() > 255) throw std::length_error(std::string("Longer than 255 bytes: ") + what);
  to += static_cast<char>(text.size());
  to += text;
}

std::optional<std::string> takeShortText(std::string_view& from) {
  if (from.empty()) return {};
  // Without the cast, lengths above 127 could come out negative.
  const std::size_t size = static_cast<unsigned char>(from[0]);
  if (from.size() < 1 + size) return {};
  std::string text(from.substr(1, size));
  from.remove_prefix(1 + size);
  return text;
}

void putNumber(std::string& to, std::uint32_t number) {
  // The highest byte goes first: 11603 becomes 0, 0, 45, 83.
  for (int shift = 24; shift >= 0; shift -= 8) to += static_cast<char>(number >> shift & 255);
}

std::optional<std::uint32_t> takeNumber(std::string_view& from) {
  if (from.size() < 4) return {};
  std::uint32_t number = 0;
  for (int i = 0; i < 4; ++i) number = number << 8 | static_cast<unsigned char>(from[static_cast<std::size_t>(i)]);
  from.remove_prefix(4);
  return number;
}

}  // namespace

std::string encodeRequest(const RequestFrame& frame) {
  std::string bytes(1, kFrameVersion);
  putShortText(bytes, frame.roleId, "role id");
  putShortText(bytes, frame.version, "game version");
  // decodeRequest() accepts only a map, so missing parameters are written as an empty one.
  return bytes += frame.params.isNull() ? "{}" : writeJson(frame.params);
}

std::optional<RequestFrame> decodeRequest(std::string_view bytes) {
  if (bytes.empty() || bytes[0] != kFrameVersion) return {};
  bytes.remove_prefix(1);
  auto role = takeShortText(bytes);
  // Without a role id there is no version either, so one check covers both.
  auto version = role ? takeShortText(bytes) : std::nullopt;
  if (!version) return {};
  JsonResult params = parseJson(bytes, kMessageLimits);
  // An empty table may come as a list: some writers can't tell the two apart.
  if (params && params.value.isList() && params.value.empty()) params.value = Value::map();
  if (!params || !params.value.isMap()) return {};
  return RequestFrame{std::move(*role), std::move(*version), std::move(params.value)};
}

std::string encodeEnvelope(const Envelope& envelope) {
  std::string bytes(1, envelope.kind);
  // One byte for the kind and four for each number.
  bytes.reserve(9 + envelope.content.size());
  putNumber(bytes, envelope.number);
  putNumber(bytes, envelope.opcode);
  return bytes += envelope.content;
}

std::optional<Envelope> decodeEnvelope(std::string_view bytes) {
  constexpr std::string_view kKinds = "HWRAPST";
  if (bytes.empty() || kKinds.find(bytes[0]) == std::string_view::npos) return {};
  Envelope envelope;
  envelope.kind = static_cast<Envelope::Kind>(bytes[0]);
  bytes.remove_prefix(1);
  const auto number = takeNumber(bytes);
  const auto opcode = takeNumber(bytes);
  // When too few bytes are left for `number`, the view stays as it was and `opcode` fails too, so
  // this check covers both.
  if (!opcode) return {};
  envelope.number = *number;
  envelope.opcode = *opcode;
  envelope.content = bytes;
  return envelope;
}

}  // namespace qel
