#pragma once

#include <string>
#include <string_view>

#include "protocol/develop.h"
#include "qel/base/Actor.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/potential/HeroPotential.h"

namespace qel {

/// The eight potentials of a hero for the screens. `index` counts from 1.
class HeroPotentialSystem : public Actor {
 public:
  using Actor::Actor;

  /// Null for a hero that is not owned.
  const HeroPotential* getPotential(std::string_view heroId, int index) const;
  PotentialState getPotentialBreakStatusByIndex(std::string_view heroId, int index) const;
  /// The first locked potential; all behind it are locked, too. 9 when none is locked.
  int getPotentialBreakLockIndex(std::string_view heroId) const;
  /// The potential to show first: the last one that isn't locked.
  int getPotentialBreakInitIndex(std::string_view heroId) const;
  bool isPotentialBreakByIndex(std::string_view heroId, int index) const;
  PotentialSkillStatus getPotentialSkillStatus(std::string_view heroId, int index) const;

  /// Whether the next step of the hero's current potential is allowed and can be paid now.
  bool hasRedPoint(std::string_view heroId) const;

  void requestPotentialStart(const std::string& heroId, int index);
  void requestPotentialUp(const std::string& heroId, int index);
  void requestPotentialBreak(const std::string& heroId, int index);
  /// Switches the skill of a broken potential off, or on again.
  void requestPotentialCancelSkill(const std::string& heroId, int index);

 private:
  void request(const Ask<protocol::develop::OnePotential>& ask, const std::string& heroId, int index,
               const Event<PotentialChanged>& event);
};

}  // namespace qel
