#pragma once

#include <string>

#include "qel/base/Actor.h"
#include "qel/gameplay/guide/model/GuideBook.h"

namespace qel {

/// The guide book for whoever has a button for it, and what the player has read of it on this device.
class GuideBookSystem : public Actor {
 public:
  using Actor::Actor;

  GuideBook getGuideBook() const { return GuideBook(world()); }
  bool isOpen() const { return !getGuideBook().entries().empty(); }
  /// For red points.
  bool hasNew() const;
  /// At a page, if it is open; else at the first one.
  void tryEnter(const std::string& entry = {}) const;

  /// Not read yet.
  bool getGuideBookRedPointState(const std::string& entry) const;
  void setGuideBookRedPointState(const std::string& entry) const;
};

}  // namespace qel
