#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "protocol/Frame.h"

namespace qel {

/// For TestOptions::changeMessage: lets the server say something else. `change` returns the new content of a message,
/// or nothing to leave it alone. The welcome always stays, because nobody plays without it.
inline std::function<std::string(std::string_view)> changeContent(
    std::function<std::optional<std::string>(const Envelope&)> change) {
  return [change = std::move(change)](std::string_view message) {
    const auto envelope = decodeEnvelope(message);
    if (!envelope || envelope->kind == Envelope::kWelcome) return std::string(message);
    const std::optional<std::string> content = change(*envelope);
    if (!content) return std::string(message);
    return encodeEnvelope({envelope->kind, envelope->number, envelope->opcode, *content});
  };
}

}  // namespace qel
