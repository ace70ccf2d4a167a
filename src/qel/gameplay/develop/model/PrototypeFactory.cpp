/*
 * Makes the prototype of a hero or skill when its id is first asked for, and returns the same
 * object from then on.
 */
#include "qel/gameplay/develop/model/PrototypeFactory.h"

#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {
namespace {

template <class Prototypes>
const auto& findOrMake(World& world, Prototypes& known, std::string_view id) {
  using Prototype = typename Prototypes::mapped_type::element_type;
  const auto found = known.find(id);
  if (found != known.end()) return *found->second;
  // The prototype is made before the map changes, so a constructor that throws leaves no entry
  // behind.
  return *known.emplace(id, std::make_unique<Prototype>(world, std::string(id))).first->second;
}

}  // namespace

PrototypeFactory::PrototypeFactory(World& world) : _world(world) {}
// Stands here because unique_ptr needs the complete types to destroy them, and the header only
// declares them.
PrototypeFactory::~PrototypeFactory() = default;

const HeroPrototype& PrototypeFactory::getHeroPrototype(std::string_view heroId) {
  return findOrMake(_world, _heroes, heroId);
}
const SkillPrototype& PrototypeFactory::getSkillPrototype(std::string_view skillId) {
  return findOrMake(_world, _skills, skillId);
}

}  // namespace qel
