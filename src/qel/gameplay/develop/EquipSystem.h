#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/develop.h"
#include "qel/base/Actor.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"

namespace qel {

/// Equipment for the screens: what may be done with a piece now, and the requests for it.
class EquipSystem : public Actor {
 public:
  using Actor::Actor;

  /// Position from 1; null for a hero that is not owned.
  HeroEquip* getEquipByPos(std::string_view heroId, int position) const;
  HeroEquip* getEquipById(std::string_view heroId, std::string_view equipId) const;

  /// Whether the piece's next level or quality is allowed and can be paid now.
  bool hasLevelUpTip(std::string_view heroId, std::string_view equipId) const;
  /// Whether the piece's next awakening is allowed and can be paid now.
  bool hasSingleEquipRedPointByEvolve(std::string_view heroId, std::string_view equipId) const;
  /// Whether the piece's next star or awakening is allowed and can be paid now.
  bool hasSingleEquipRedPointByHeroId(std::string_view heroId, std::string_view equipId) const;
  /// Whether one of the hero's pieces can be raised in any way now.
  bool hasRedPoint(std::string_view heroId) const;

  void requestUpEquipLevel(const std::string& heroId, const std::string& equipId);
  /// Raises a piece by all levels that can be paid. Without `equipId` it raises all pieces of the hero evenly, with
  /// their qualities; of pieces at the same level, `first` comes first.
  void requestOnceUpEquipLevel(const std::string& heroId, const std::string& equipId = {},
                               const std::string& first = {});
  void requestUpEquipQuality(const std::string& heroId, const std::string& equipId, bool withDiamonds = false);
  void requestUpEquipStar(const std::string& heroId, const std::string& equipId);
  /// Awakens the piece.
  void requestFadteEquipStar(const std::string& heroId, const std::string& equipId);
  /// Rolls new numbers for the piece's refine slots, except `lockedSlots`. They don't count until
  /// requestEquipRefineSave. `special`: see EquipGrowth::refineStep.
  void requestEquipRefine(const std::string& heroId, const std::string& equipId, bool special,
                          const std::vector<std::string>& lockedSlots);
  void requestEquipRefineSave(const std::string& heroId, const std::string& equipId);
  /// Raises the limits of all refined slots. The new limits don't count until requestEquipRefineUpLimitSave;
  /// requestClearEquipRefineLimit throws them away.
  void requestEquipRefineUpLimit(const std::string& heroId, const std::string& equipId,
                                 std::function<void()> done = {});
  void requestEquipRefineUpLimitSave(const std::string& heroId, const std::string& equipId);
  void requestClearEquipRefineLimit(const std::string& heroId, const std::string& equipId);

 private:
  template <class Params>
  void request(const Ask<Params>& ask, const std::type_identity_t<Params>& piece, const Event<EquipChanged>& event,
               std::function<void()> done = {});
  /// Asks for a step that a held button repeats. The waiting layer comes late, because it would end the touch; further
  /// steps are ignored until this one is answered.
  void requestStep(const Ask<protocol::develop::OnePiece>& ask, const protocol::develop::OnePiece& piece,
                   const Event<EquipChanged>& event);

  // Whether a request of requestStep is still unanswered.
  bool _stepping = false;
};

}  // namespace qel
