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

/// The mask halls for the screens.
class HeritageSystem : public Actor {
 public:
  using Actor::Actor;

  HeritageHallList& getHeritageHallListOj() const { return world().get<HeritageHallList>(); }
  HeritageHallModel* getHallById(std::string_view hallId) const { return getHeritageHallListOj().getHallById(hallId); }
  /// One hall a page.
  std::vector<std::vector<std::string>> getPageList() const;

  /// A mask can be hung there that is better than nothing.
  bool hasRedPointBySlot(std::string_view hallId, std::string_view slotId) const;
  bool hasActiveSkillRedPoint(std::string_view hallId) const;
  bool hasHallRedPoint(std::string_view hallId) const;
  /// Hall tasks come with an activity of their own.
  bool isActivityOpen() const { return false; }

  void requestUnLockHeritage(const std::string& hallId, std::function<void()> done = {});
  /// Hangs a mask up; a new one is paid for.
  void requestChangeHeritageHero(const std::string& hallId, const std::string& slotId, const std::string& heritageId);
  void requestUpHeritageSkill(const std::string& hallId);

 private:
  void request(protocol::develop::Opcode opcode, Value params, std::function<void()> done);
};

}  // namespace qel
