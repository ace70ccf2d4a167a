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

  /// Its next level or step can be had now.
  bool hasLevelUpTip(std::string_view heroId, std::string_view equipId) const;
  /// Its next awakening can be had now.
  bool hasSingleEquipRedPointByEvolve(std::string_view heroId, std::string_view equipId) const;
  /// A star or an awakening can be had now.
  bool hasSingleEquipRedPointByHeroId(std::string_view heroId, std::string_view equipId) const;
  /// Something can be had now for one of the hero's pieces.
  bool hasRedPoint(std::string_view heroId) const;

  void requestUpEquipLevel(const std::string& heroId, const std::string& equipId);
  /// All levels that can be paid; without a piece those of the whole costume, and its finer cuts, where `first` goes
  /// before pieces that are as far.
  void requestOnceUpEquipLevel(const std::string& heroId, const std::string& equipId = {},
                               const std::string& first = {});
  void requestUpEquipQuality(const std::string& heroId, const std::string& equipId, bool withDiamonds = false);
  void requestUpEquipStar(const std::string& heroId, const std::string& equipId);
  void requestFadteEquipStar(const std::string& heroId, const std::string& equipId);
  /// The results wait on the slots until they are taken.
  void requestEquipRefine(const std::string& heroId, const std::string& equipId, bool special,
                          const std::vector<std::string>& lockedSlots);
  void requestEquipRefineSave(const std::string& heroId, const std::string& equipId);
  /// Raises the limits of all refined slots. These results wait, too: they are saved or thrown away.
  void requestEquipRefineUpLimit(const std::string& heroId, const std::string& equipId,
                                 std::function<void()> done = {});
  void requestEquipRefineUpLimitSave(const std::string& heroId, const std::string& equipId);
  void requestClearEquipRefineLimit(const std::string& heroId, const std::string& equipId);

 private:
  template <class Params>
  void request(const Ask<Params>& ask, const std::type_identity_t<Params>& piece, const Event<EquipChanged>& event,
               std::function<void()> done = {});
  /// A step that a resting finger repeats: no cover takes the finger away, so each waits for the answer to the last.
  void requestStep(const Ask<protocol::develop::OnePiece>& ask, const protocol::develop::OnePiece& piece,
                   const Event<EquipChanged>& event);

  bool _stepping = false;
};

}  // namespace qel
