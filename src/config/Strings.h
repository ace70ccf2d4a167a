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
  explicit Strings(std::string folder = {});

  /// The text with its ${names} filled in. A key without a wording shows itself. In a wording with marks what fills it
  /// is escaped: players' names and words are never read as marks.
  std::string get(std::string_view key, const Value& params = {}) const;
  std::string get(int resultCode, const Value& params = {}) const { return get(std::to_string(resultCode), params); }
  /// The text as it stands, or nothing.
  std::optional<std::string> find(std::string_view key) const;

  /// Hours of the server's day stand in texts as "${05:00}". Who shows texts to players tells what their own clock
  /// shows then; until that they are left as they are.
  using Clock = std::function<std::string(std::string_view hour)>;
  void setClock(Clock clock) { _clock = std::move(clock); }

 private:
  std::string withHours(std::string text) const;

  Value _texts = Value::map();
  Clock _clock;
};

}  // namespace qel
