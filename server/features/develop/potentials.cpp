// The eight creases of a hero.
#include "qel/gameplay/develop/model/potential/HeroPotential.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

/// {heroId, index}: acts on a potential that is in the state for it.
void handlePotential(Server& server, int opcode, PotentialState state,
                     std::function<Answer(PlayerData&, const HeroPotential&, const std::string& path)> act) {
  handleHero(server, opcode, [state, act = std::move(act)](Request request, Hero& hero) {
    const int index = countOf(request.params["index"], static_cast<int>(hero.getPotentialList().size()));
    if (!index) return Answer::refuse(kBadRequest);
    const HeroPotential& potential = *hero.getPotentialList()[static_cast<std::size_t>(index - 1)];
    if (potential.getState() != state)
      return Answer::refuse(potential.getState() == PotentialState::kLock ? kLocked : kBadRequest);
    return act(request.player, potential, heroPath(hero.getId(), "potentials." + std::to_string(index) + "."));
  });
}

}  // namespace

void potentials(Server& server) {
  handlePotential(server, kPotentialStart, PotentialState::kCanUnLock,
                  [](PlayerData& player, const HeroPotential&, const std::string& path) {
                    player.set(path + "open", 1);
                    return Answer();
                  });
  handlePotential(server, kPotentialUp, PotentialState::kUp,
                  [](PlayerData& player, const HeroPotential& potential, const std::string& path) {
                    if (const int code = spend(player, potential.getCost())) return Answer::refuse(code);
                    player.set(path + "lv", potential.getLv() + 1);
                    return Answer();
                  });
  handlePotential(server, kPotentialBreak, PotentialState::kBreak,
                  [](PlayerData& player, const HeroPotential& potential, const std::string& path) {
                    if (const int code = spend(player, potential.getCost())) return Answer::refuse(code);
                    player.set(path + "broken", 1);
                    return Answer();
                  });
  // What a break brought can be put aside and taken up again.
  handlePotential(server, kPotentialCancelSkill, PotentialState::kSucc,
                  [](PlayerData& player, const HeroPotential& potential, const std::string& path) {
                    player.set(path + "cancelled",
                               potential.getSkillStatus() == PotentialSkillStatus::KSkillCancel ? 0 : 1);
                    return Answer();
                  });
}

}  // namespace qel::develop
