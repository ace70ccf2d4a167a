#pragma once

#include <string>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/collection/view/CollectionViews.h"

namespace qel {

/// Base of the collection's pages: what the main screen calls when a tab is chosen, and what a tap on a hero does.
class CollectionPage : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  /// Scrolls or turns the page to the first entry with a red point.
  virtual void setTableViewOffset() {}
  /// Lets the entries of the page rise into their places, one after another.
  virtual void playAppearAnim() = 0;

 protected:
  /// Opens the screen about a hero. A hero whom the player lacks is composed if there are enough pieces; else a popup
  /// tells where to get them.
  void onClickHero(const std::string& heroId);
};

}  // namespace qel
