// The eight potentials of a hero.
#include "qel/gameplay/develop/model/potential/HeroPotential.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

/// Handles a request about a potential, which is refused in any other state than this one.
void handlePotential(Server& server, const Ask<OnePotential>& ask, PotentialState state,
                     int (*act)(PlayerData&, const HeroPotential&, const std::string& path)) {
  handleHero(server, ask, [state, act](PlayerData& player, Hero& hero, const OnePotential& asked) -> int {
    // Places count from 1: place 3 is entry 2 of the list, but it stays 3 in the data path,
    // potentials.3.
    const auto place = static_cast<std::size_t>(asked.index);
    if (place > hero.getPotentialList().size()) return kBadRequest;
    const HeroPotential& potential = *hero.getPotentialList()[place - 1];
    // One state per request keeps the steps in order: a potential that is ready to break can't be
    // raised. A locked one answers kLocked, any other mismatch kBadRequest.
    if (potential.getState() != state) return potential.getState() == PotentialState::kLock ? kLocked : kBadRequest;
    // The path ends with a dot, so the actions append just their field.
    return act(player, potential, heroPath(hero.getId(), "potentials." + std::to_string(place) + "."));
  });
}

// Opening is free; the state kCanUnLock, checked in handlePotential(), is its one condition.
int open(PlayerData& player, const HeroPotential&, const std::string& path) {
  player.set(path + "open", 1);
  return 0;
}

int raise(PlayerData& player, const HeroPotential& potential, const std::string& path) {
  if (const int code = spend(player, potential.getCost())) return code;
  player.set(path + "lv", potential.getLv() + 1);
  return 0;
}

// The level stays as it is; the break is a mark of its own, paid at the price that getCost()
// gives.
int breakThrough(PlayerData& player, const HeroPotential& potential, const std::string& path) {
  if (const int code = spend(player, potential.getCost())) return code;
  player.set(path + "broken", 1);
  return 0;
}

/// Switches the skill of a broken potential off, or on again.
int toggleSkill(PlayerData& player, const HeroPotential& potential, const std::string& path) {
  // A cancelled skill gets 0 and is on again; in any other status it gets 1.
  player.set(path + "cancelled", potential.getSkillStatus() == PotentialSkillStatus::KSkillCancel ? 0 : 1);
  return 0;
}

}  // namespace

void potentials(Server& server) {
  handlePotential(server, kPotentialStart, PotentialState::kCanUnLock, open);
  handlePotential(server, kPotentialUp, PotentialState::kUp, raise);
  handlePotential(server, kPotentialBreak, PotentialState::kBreak, breakThrough);
  handlePotential(server, kPotentialCancelSkill, PotentialState::kSucc, toggleSkill);
}

}  // namespace qel::develop
