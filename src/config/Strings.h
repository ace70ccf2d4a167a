#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "common/Value.h"

namespace qel {

/// The texts that players read, by key. They lie in data/text/<language>/<feature>.json, each a map from key to text.
class Strings {
 public:
  /// `folder` holds the files of one language; the default is English.
  explicit Strings(const std::string& folder = {});

  /// The text with its ${names} replaced by `params`. For an unknown key it is the key itself. If the text has marks
  /// such as <b>, the values are escaped, so that marks in a player's name or message have no effect.
  std::string get(std::string_view key, const Value& params = {}) const;
  std::string get(int resultCode, const Value& params = {}) const { return get(std::to_string(resultCode), params); }
  /// The text with its ${names} as they are, or nothing for an unknown key. Data from another server may lack a text on
  /// purpose, so those that came with the program don't count here.
  std::optional<std::string> find(std::string_view key) const;
  /// Whether the text has marks such as <b>.
  bool isMarked(std::string_view key) const;

  /// Times of the server's day are written as "${05:00}" in texts. `clock` turns them into the time that the player's
  /// own clock shows then. Until it is set, texts show the server's time.
  using Clock = std::function<std::string(std::string_view hour)>;
  void setClock(Clock clock) { _clock = std::move(clock); }

 private:
  /// The text as it stands in its file; empty for an unknown key.
  std::string_view wording(std::string_view key) const;
  /// The text with times such as "${05:00}" replaced, see setClock().
  std::string withLocalHours(std::string text) const;

  Value _texts;
  // What came with the program, when that plays with data from another server. Those may be older, and lack texts that
  // the program asks for.
  Value _shipped;
  Clock _clock;
};

}  // namespace qel
