#pragma once

#include <string>

#include "qel/base/Actor.h"
#include "qel/gameplay/guide/model/GuideBook.h"

namespace qel {

/// Opens the guide book for all screens that have a button for it, and knows which pages the player has read on this
/// device.
class GuideBookSystem : public Actor {
 public:
  using Actor::Actor;

  GuideBook getGuideBook() const { return GuideBook(world()); }
  bool isOpen() const { return !getGuideBook().entries().empty(); }
  /// Whether the book has an unlocked page that has not been read yet, for red points.
  bool hasNew() const;
  /// Opens the book at this page, or at the first page if this one is locked. Does nothing while the whole book is
  /// locked.
  void tryEnter(const std::string& entry = {}) const;

  /// True while the page has not been read.
  bool getGuideBookRedPointState(const std::string& entry) const;
  /// Notes the page as read.
  void setGuideBookRedPointState(const std::string& entry) const;
};

}  // namespace qel
