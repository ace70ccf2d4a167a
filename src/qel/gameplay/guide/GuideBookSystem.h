#pragma once

#include <string>

#include "qel/base/Actor.h"
#include "qel/gameplay/guide/model/GuideBook.h"

namespace qel {

/// Opens the guide book for all screens that have a button for it, and knows what the player has read on this device.
class GuideBookSystem : public Actor {
 public:
  using Actor::Actor;

  GuideBook getGuideBook() const { return GuideBook(world()); }
  bool isOpen() const { return !getGuideBook().entries().empty(); }
  /// Whether an open page has not been read yet, for red points.
  bool hasNew() const;
  /// Opens the book at this page, if it is open, or else at the first one.
  void tryEnter(const std::string& entry = {}) const;

  /// True while the page has not been read.
  bool getGuideBookRedPointState(const std::string& entry) const;
  void setGuideBookRedPointState(const std::string& entry) const;
};

}  // namespace qel
