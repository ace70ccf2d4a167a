#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "legs/World.h"
#include "qel/gameplay/develop/model/effect/AttrEffect.h"

namespace qel {

/// The effects that come from the player as a whole, such as artifacts, sects and the collection, not from heroes.
///
/// Nothing is added up here. Sums are made from groups(), in the order of sources, so that client and server agree.
class EffectManager {
 public:
  explicit EffectManager(World&) {}

  struct Group {
    std::vector<AttrEffect> attributes;
    std::vector<SpecialEffect> specials;
  };
  using Groups = std::multimap<std::string, Group>;
  /// All effects in force, by source. Only SkillEffect adds and removes them.
  const Groups& groups() const { return _state->groups; }

  /// Marks everything that was worked out from effects as out of date.
  void clearAttrFlag() { ++_state->version; }
  /// Rises whenever attributes have to be worked out anew.
  std::uint64_t version() const { return _state->version; }

 private:
  friend class SkillEffect;
  struct State {
    Groups groups;
    std::uint64_t version = 1;
  };
  // Shared, because a SkillEffect may live longer than the manager.
  std::shared_ptr<State> _state = std::make_shared<State>();
};

}  // namespace qel
