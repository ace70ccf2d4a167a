#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/develop.h"
#include "qel/base/Actor.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"

namespace qel {

/// Souls for the screens: which there are, what can be made now, and the requests for it.
class HeroSoulSystem : public Actor {
 public:
  explicit HeroSoulSystem(Client& client);

  HeroSoulItem* getSoulById(std::string_view soulId) const { return world().get<HeroSoulBag>().getSoulById(soulId); }
  HeroSoulSlot* getSoulSlotById(std::string_view heroId, std::string_view slotId) const;
  std::vector<HeroSoulSlot*> getSoulSlotArray(std::string_view heroId) const;
  std::string getSoulTypeName(std::string_view soulType) const { return HeroSoulItem::getTypeName(world(), soulType); }
  /// The player's souls with this star, without the heroes' fixed souls.
  std::vector<std::string> hasHeroSoulListByStar(int star) const;

  /// Something that can go into the soul temple.
  struct TempleUnit {
    std::string id;
    // "soul" or "item"
    std::string type;
    FIELDS(id, type)
  };
  /// Those of a recipe's candidates that the player can give now, an item once for every soul that it could make.
  std::vector<TempleUnit> checkSoulTempleNeedCount(const std::vector<TempleUnit>& candidates) const;
  /// What a cost field of a recipe accepts, whether or not the player can give it now.
  std::vector<TempleUnit> templeCandidates(const Value& costField) const;
  /// What the player can give for one cost field of a recipe, when `given` goes into the others.
  std::vector<TempleUnit> unitsLeftFor(const Value& costField, const std::vector<TempleUnit>& given) const;
  /// Whether the player lacks the soul and can pay its whole recipe in the soul temple.
  bool canSoulTempleCompare(std::string_view soulId) const;
  /// Whether the hero has an open soul slot. Slots open with the hero's quality.
  bool hasOpenSlot(std::string_view heroId) const;
  /// Whether an open slot of the hero is empty and the player has a soul for it.
  bool hasRedPoint(std::string_view heroId) const;

  /// Asks for the hero's fixed souls that the player lacks. They come by themselves, but old saves may lack them.
  void requestOwnSouls(const std::string& heroId);
  /// Makes the soul from its pieces.
  void requesGetHeroSoul(const std::string& soulId, std::function<void()> done = {});
  void requesUpHeroSoul(const std::string& soulId, std::function<void()> done = {});
  void requesPutHeroSoul(const std::string& heroId, const std::string& slotId, const std::string& soulId);
  void requesDownHeroSoul(const std::string& heroId, const std::string& slotId, const std::string& soulId,
                          std::function<void()> done = {});
  void requesDownAndPutHeroSoul(const std::string& fromHeroId, const std::string& fromSlotId, const std::string& heroId,
                                const std::string& slotId, const std::string& soulId, std::function<void()> done = {});
  /// Makes the soul in the soul temple. `costs`: the chosen ids by cost field, "Item1" to "Item4".
  void requestHeroSoulCompare(const std::string& soulId, const std::map<std::string, std::vector<std::string>>& costs,
                              std::function<void()> done = {});
  /// Sets the soul back to level 1. Without `paid`, only a part of its costs comes back.
  void requestSoulRebirth(const std::string& soulId, bool paid);

 private:
  template <class Params, class Reply>
  void request(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params, const std::string& soulId,
               const Event<SoulChanged>& event, std::function<void()> done = {});
};

}  // namespace qel
