#pragma once

#include <string>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/collection/view/CollectionViews.h"

namespace qel {

/// A page of the Scrapbook: what the book asks of it when its tab is chosen, and what all of them do with a hero.
class CollectionPage : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  /// Opens where something new waits, if the page is longer than the book.
  virtual void setTableViewOffset() {}
  /// The papers rise onto the page, one after another.
  virtual void playAppearAnim() = 0;

 protected:
  /// Leads to what the Scrapbook keeps of a hero. Whoever is missing joins if there are enough pieces; if not, the
  /// player sees where they are had.
  void onClickHero(const std::string& heroId);
};

}  // namespace qel
