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

/// A page of the halls' screen.
struct HeritagePage {
  std::vector<std::string> hallList;
  /// The page can be looked at from this hall's VisualLevel on.
  std::string lockHeritageId;
};

/// Something that the halls ask the company to do while their activity runs.
using protocol::develop::HeritageTask;

/// The mask halls for the screens.
class HeritageSystem : public Actor {
 public:
  using Actor::Actor;

  HeritageHallList& getHeritageHallListOj() const { return world().get<HeritageHallList>(); }
  HeritageHallModel* getHallById(std::string_view hallId) const { return getHeritageHallListOj().getHallById(hallId); }
  std::vector<HeritagePage> getPageList() const;
  /// "Dragon": the friends that a hall's skill helps have this flag.
  std::string getFlagName(std::string_view heritageFlag) const;
  /// What a bonus asks for and gives: at its level, or at its first one while it is locked.
  std::string getBonusDesc(const HeritageBonusModel& bonus) const;

  /// A mask can be hung there that is better than nothing.
  bool hasRedPointBySlot(std::string_view hallId, std::string_view slotId) const;
  /// Its hall is open, and it has never held a mask.
  bool hasNewOpenTagBySlot(std::string_view hallId, std::string_view slotId) const;
  bool hasActiveSkillRedPoint(std::string_view hallId) const;
  bool hasHallRedPoint(std::string_view hallId) const;
  bool hasRedPoint() const;
  /// There are goals for the halls: rows of "Activity".
  bool isActivityOpen() const;

  void requestUnLockHeritage(const std::string& hallId, std::function<void()> done = {});
  /// Hangs a mask up; a new one is paid for.
  void requestChangeHeritageHero(const std::string& hallId, const std::string& slotId, const std::string& heritageId);
  void requestUpHeritageSkill(const std::string& hallId);
  void requestGetHeritageTask(std::function<void(const std::vector<HeritageTask>&)> done);
};

}  // namespace qel
