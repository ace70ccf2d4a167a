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

  /// Some school has something to learn that the player could pay.
  bool hasRedPoint() const;

  void requestUpCatalog(const std::string& sectId, std::function<void()> done = {});
  /// Its next quality where one is due, else its next level.
  void requestUpPosture(const std::string& postureId, std::function<void()> done = {});
  /// Pays for ending the rest of a sect's book (by the sect's id) or of a pose.
  void requestEndCd(const std::string& id, std::function<void()> done = {});
  /// Without a piece the place becomes free.
  void requestPutSignet(const std::string& signetId, int index, const std::string& pieceId,
                        std::function<void()> done = {});
  void requestUpSignet(const std::string& pieceId, const std::vector<std::string>& food,
                       std::function<void()> done = {});
};

}  // namespace qel
