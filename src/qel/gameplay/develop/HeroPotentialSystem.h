#pragma once

#include <string>
#include <string_view>

#include "protocol/develop.h"
#include "qel/base/Actor.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/potential/HeroPotential.h"

namespace qel {

/// The eight creases of a hero for the screens. Places count from 1.
class HeroPotentialSystem : public Actor {
 public:
  using Actor::Actor;

  /// Null for a hero that is not owned.
  const HeroPotential* getPotential(std::string_view heroId, int index) const;
  PotentialState getPotentialBreakStatusByIndex(std::string_view heroId, int index) const;
  /// This one and all behind it are locked; 9 when none is.
  int getPotentialBreakLockIndex(std::string_view heroId) const;
  /// The one to look at first: the one that goes on.
  int getPotentialBreakInitIndex(std::string_view heroId) const;
  bool isPotentialBreakByIndex(std::string_view heroId, int index) const;
  PotentialSkillStatus getPotentialSkillStatus(std::string_view heroId, int index) const;

  /// The next step of one of them can be had now.
  bool hasRedPoint(std::string_view heroId) const;

  void requestPotentialStart(const std::string& heroId, int index);
  void requestPotentialUp(const std::string& heroId, int index);
  void requestPotentialBreak(const std::string& heroId, int index);
  /// Puts what a break brought aside, or takes it up again.
  void requestPotentialCancelSkill(const std::string& heroId, int index);

 private:
  void request(const Ask<protocol::develop::OneCrease>& ask, const std::string& heroId, int index,
               const Event<PotentialChanged>& event);
};

}  // namespace qel
