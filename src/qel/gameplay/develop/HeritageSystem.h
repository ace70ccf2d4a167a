#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/develop.h"
#include "qel/base/Actor.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallList.h"

namespace qel {

/// A page of the screen with all mask halls.
struct HeritagePage {
  std::vector<std::string> hallList;
  /// The id of the hall whose VisualLevel opens the page.
  std::string lockHeritageId;
};

/// A task of the halls' activity, with the player's progress.
using protocol::develop::HeritageTask;

/// The mask halls for the screens.
class HeritageSystem : public Actor {
 public:
  using Actor::Actor;

  HeritageHallList& getHeritageHallListOj() const { return world().get<HeritageHallList>(); }
  HeritageHallModel* getHallById(std::string_view hallId) const { return getHeritageHallListOj().getHallById(hallId); }
  std::vector<HeritagePage> getPageList() const;
  /// The flag's name on the screen, such as "Dragon". A hall's skill helps heroes that have its flags.
  std::string getFlagName(std::string_view heritageFlag) const;
  /// The bonus in words: what it asks for and gives at its level, or at level 1 while it is locked.
  std::string getBonusDesc(const HeritageBonusModel& bonus) const;

  /// Whether the slot is empty and the player can hang a mask there now.
  bool hasRedPointBySlot(std::string_view hallId, std::string_view slotId) const;
  /// Whether the slot is empty and its hall open.
  bool hasNewOpenTagBySlot(std::string_view hallId, std::string_view slotId) const;
  /// Whether the hall's skill can be unlocked and paid now.
  bool hasActiveSkillRedPoint(std::string_view hallId) const;
  bool hasHallRedPoint(std::string_view hallId) const;
  bool hasRedPoint() const;
  /// Whether "Activity" has tasks for the halls.
  bool isActivityOpen() const;

  void requestUnLockHeritage(const std::string& hallId, std::function<void()> done = {});
  /// Hangs a mask in the slot. Each mask costs something only the first time.
  void requestChangeHeritageHero(const std::string& hallId, const std::string& slotId, const std::string& heritageId);
  void requestUpHeritageSkill(const std::string& hallId);
  void requestGetHeritageTask(std::function<void(const std::vector<HeritageTask>&)> done);
};

}  // namespace qel
