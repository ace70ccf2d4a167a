/*
 * Reports how far a hero's potentials have come and sends the requests that start, raise or break
 * them or cancel their skill. Every query goes through one lookup with positions counted from 1,
 * and a failed lookup reads as locked or as having no skill. The red point builds on the search
 * for the first locked potential. All requests share one helper that announces success with an
 * event.
 */
#include "qel/gameplay/develop/HeroPotentialSystem.h"

#include <algorithm>

#include "qel/gameplay/develop/DevelopService.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"

namespace qel {

using namespace protocol::develop;

// Position 1 is list entry 0. Zero, negative and too large positions give null, which the searches
// below use as the end of the list.
const HeroPotential* HeroPotentialSystem::getPotential(std::string_view heroId, int index) const {
  const Hero* hero = world().get<HeroList>().getHeroById(heroId);
  if (!hero || index < 1 || index > static_cast<int>(hero->getPotentialList().size())) return nullptr;
  return hero->getPotentialList()[static_cast<std::size_t>(index - 1)].get();
}

PotentialState HeroPotentialSystem::getPotentialBreakStatusByIndex(std::string_view heroId, int index) const {
  const HeroPotential* potential = getPotential(heroId, index);
  return potential ? potential->getState() : PotentialState::kLock;
}

// Walks up to the first locked potential. With three open ones before it the result is 4; with
// none locked it is one past the list, so 9 for a list of eight. An unknown hero gives 1.
int HeroPotentialSystem::getPotentialBreakLockIndex(std::string_view heroId) const {
  int index = 1;
  while (getPotential(heroId, index) && getPotentialBreakStatusByIndex(heroId, index) != PotentialState::kLock) ++index;
  return index;
}

// The last potential before the first locked one, but at least 1: a lock index of 4 gives 3, and 1
// stays 1.
int HeroPotentialSystem::getPotentialBreakInitIndex(std::string_view heroId) const {
  return std::max(getPotentialBreakLockIndex(heroId) - 1, 1);
}

bool HeroPotentialSystem::isPotentialBreakByIndex(std::string_view heroId, int index) const {
  return getPotentialBreakStatusByIndex(heroId, index) == PotentialState::kSucc;
}

PotentialSkillStatus HeroPotentialSystem::getPotentialSkillStatus(std::string_view heroId, int index) const {
  const HeroPotential* potential = getPotential(heroId, index);
  return potential ? potential->getSkillStatus() : PotentialSkillStatus::kSkillNone;
}

bool HeroPotentialSystem::hasRedPoint(std::string_view heroId) const {
  // The cap matters only for lists longer than eight.
  const HeroPotential* next = getPotential(heroId, std::min(getPotentialBreakInitIndex(heroId), 8));
  if (!next || next->getState() == PotentialState::kLock || next->getState() == PotentialState::kSucc) return false;
  // Unlocking raises the point without a look at the bag; in the other states left here the next
  // cost must be covered.
  return next->getState() == PotentialState::kCanUnLock || world().get<Bag>().covers(next->getCost());
}

void HeroPotentialSystem::request(const Ask<OnePotential>& ask, const std::string& heroId, int index,
                                  const Event<PotentialChanged>& event) {
  const HeroPotential* potential = getPotential(heroId, index);
  // The level is read before asking, so the event carries the one from the time of the call, or 0
  // when there is no such potential. A failed lookup does not hold the request back.
  const PotentialChanged change{heroId, index, potential ? potential->getLv() : 0};
  get<DevelopService>().ask(ask, {heroId, index}, bind([=, this](const Nothing&) { dispatch(event, change); }));
}

void HeroPotentialSystem::requestPotentialStart(const std::string& heroId, int index) {
  request(kPotentialStart, heroId, index, EVT_POTENTIAL_START_SUCC);
}
void HeroPotentialSystem::requestPotentialUp(const std::string& heroId, int index) {
  request(kPotentialUp, heroId, index, EVT_POTENTIAL_UP_SUCC);
}
void HeroPotentialSystem::requestPotentialBreak(const std::string& heroId, int index) {
  request(kPotentialBreak, heroId, index, EVT_POTENTIAL_BREAK_SUCC);
}
void HeroPotentialSystem::requestPotentialCancelSkill(const std::string& heroId, int index) {
  request(kPotentialCancelSkill, heroId, index, EVT_POTENTIAL_CANCELSKILL_SUCC);
}

}  // namespace qel
