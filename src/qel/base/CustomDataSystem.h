#pragma once

#include <string_view>

#include "qel/base/Service.h"

namespace qel {

enum class PrefixType { kGlobal, kStory, kGuide };

/// Notes that the client keeps for a player on the server, so that they follow the player to another device: which
/// tutorials were seen, which hints were closed.
class CustomDataSystem : public Service {
 public:
  using Service::Service;

  /// Fetches the notes, once after the login. `done` also runs when that fails: then everything counts as not yet seen.
  void load(std::function<void()> done);

  Value getValue(PrefixType prefix, std::string_view key, Value fallback = {}) const;
  bool has(PrefixType prefix, std::string_view key) const { return getValue(prefix, key).present(); }
  /// The new value counts at once. With `save` it is also sent to the server, together with all unsaved ones.
  void setValue(PrefixType prefix, std::string_view key, Value value, bool save = true);
  void setValues(PrefixType prefix, const Value& values);
  void removeValue(PrefixType prefix, std::string_view key);

 private:
  void save();
  Value _values = Value::map();
  Value _unsaved = Value::map();
};

}  // namespace qel
