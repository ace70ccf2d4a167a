#pragma once

#include <string>

#include "qel/base/Actor.h"
#include "qel/gameplay/develop/model/sect/SectList.h"

namespace qel {

/// Sects and signets for the screens.
class SectSystem : public Actor {
 public:
  using Actor::Actor;

  SectList& getSectListOj() const { return world().get<SectList>(); }
  Sect* getSectById(std::string_view sectId) const { return getSectListOj().getSectById(sectId); }

  /// Whether the catalog or a posture of any sect can be raised and paid now.
  bool hasRedPoint() const;

  void requestUpCatalog(const std::string& sectId, std::function<void()> done = {});
  /// Gives the posture its next quality where one is due, else its next level.
  void requestUpPosture(const std::string& postureId, std::function<void()> done = {});
  /// Pays to end the cool-down of a sect's catalog (`id` of the sect) or of a posture.
  void requestEndCd(const std::string& id, std::function<void()> done = {});
  /// Puts a signet piece on a board. An empty `pieceId` frees the place.
  void requestPutSignet(const std::string& signetId, int index, const std::string& pieceId,
                        std::function<void()> done = {});
  void requestUpSignet(const std::string& pieceId, const std::vector<std::string>& usedUp,
                       std::function<void()> done = {});
};

}  // namespace qel
