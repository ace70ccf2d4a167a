#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "legs/World.h"

namespace qel {

class HeroPrototype;
class SkillPrototype;

/// What heroes and skills are before anybody owns them, read once each.
class PrototypeFactory {
 public:
  explicit PrototypeFactory(World& world);
  ~PrototypeFactory();

  /// Throws for an id without a row, like getSkillPrototype.
  const HeroPrototype& getHeroPrototype(std::string_view heroId);
  const SkillPrototype& getSkillPrototype(std::string_view skillId);

 private:
  World& _world;
  std::map<std::string, std::unique_ptr<HeroPrototype>, std::less<>> _heroes;
  std::map<std::string, std::unique_ptr<SkillPrototype>, std::less<>> _skills;
};

}  // namespace qel
