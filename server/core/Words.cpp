/*
 * Cleans a player's text before measuring it, so the limit counts UTF-8 characters of the cleaned
 * text, and replaces forbidden words last.
 */
#include "server/core/Words.h"

#include "common/Utf8.h"
#include "legs/StringChecker.h"

namespace qel {

std::optional<std::string> wordsForOthers(Server& server, const Value& sent, std::int64_t most) {
  if (!sent.isText()) return std::nullopt;
  const std::string words = cleanText(sent.view());
  if (static_cast<std::int64_t>(utf8Length(words)) > most) return std::nullopt;
  return server.world().get<StringChecker>().checkString(words).text;
}

}  // namespace qel
