#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "legs/World.h"
#include "qel/gameplay/develop/model/sect/Sect.h"

namespace qel {

/// The sects that the player develops. All of them exist from the start, at level 0.
class SectList {
 public:
  explicit SectList(World& world);

  Sect* getSectById(std::string_view sectId) const;
  SectPosture* getPostureById(std::string_view postureId) const;
  const std::vector<std::unique_ptr<Sect>>& getSects() const { return _sects; }
  /// Seconds until the catalog of a sect (`id` of the sect) or a posture can be raised again; 0 when it can be now.
  double secondsToRaise(std::string_view id) const;
  /// Whether a posture has opened that the player has not looked at yet.
  bool getNewStatus() const { return _hasNew; }
  void setNewStatus(bool hasNew) { _hasNew = hasNew; }

 private:
  void refresh();

  World& _world;
  std::vector<std::unique_ptr<Sect>> _sects;
  bool _hasNew = false;
  std::vector<Connection> _connections;
};

}  // namespace qel
