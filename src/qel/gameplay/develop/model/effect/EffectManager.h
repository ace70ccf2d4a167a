#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "legs/World.h"
#include "qel/gameplay/develop/model/effect/AttrEffect.h"

namespace qel {

/// The effects that come from the player as a whole: artifacts, sects, the scrapbook. Heroes bring their own.
///
/// Nothing is added up here. Whoever needs a sum makes it from what is in force, always in the order of the sources'
/// names, so that client and server get the same number whatever came first.
class EffectManager {
 public:
  explicit EffectManager(World&) {}

  struct Group {
    std::vector<AttrEffect> attributes;
    std::vector<SpecialEffect> specials;
  };
  using Groups = std::multimap<std::string, Group>;
  /// What is in force, by source. SkillEffect is the only way in.
  const Groups& groups() const { return _state->groups; }

  /// Everything worked out from effects is out of date.
  void clearAttrFlag() { ++_state->version; }
  /// Another number means that attributes have to be worked out anew.
  std::uint64_t version() const { return _state->version; }

 private:
  friend class SkillEffect;
  struct State {
    Groups groups;
    std::uint64_t version = 1;
  };
  // Sources may end after the manager.
  std::shared_ptr<State> _state = std::make_shared<State>();
};

}  // namespace qel
