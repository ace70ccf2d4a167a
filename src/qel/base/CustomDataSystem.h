#pragma once

#include <string_view>

#include "qel/base/Service.h"

namespace qel {

enum class PrefixType { kGlobal, kStory, kGuide };

/// Notes that the client keeps for a player on the server, so that they follow the player to another device: which
/// tutorials were seen, which hints were sent away.
class CustomDataSystem : public Service {
 public:
  using Service::Service;

  /// Once after the login. `done` also runs when the notes can't be had: then everything counts as not yet seen.
  void load(std::function<void()> done);

  Value getValue(PrefixType prefix, std::string_view key, Value fallback = {}) const;
  bool has(PrefixType prefix, std::string_view key) const { return getValue(prefix, key).present(); }
  /// The new value counts at once. With `save` it also goes to the server, with all that were not saved before.
  void setValue(PrefixType prefix, std::string_view key, Value value, bool save = true);
  void setValues(PrefixType prefix, const Value& values);
  void removeValue(PrefixType prefix, std::string_view key);

 private:
  void save();
  Value _values = Value::map();
  Value _unsaved = Value::map();
};

}  // namespace qel
