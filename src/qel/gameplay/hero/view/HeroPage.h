#pragma once

#include <string>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/hero/view/HeroPageHost.h"

namespace qel {

/// Base of the pages of the hero's screen, which all show the same hero. refreshView is called after every change of
/// the hero or of the player's data.
class HeroPage : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  /// Called before another page, hero or screen is shown, so that the page can send what it hasn't sent yet.
  virtual void willBeLeft() {}

 protected:
  /// Call this when the player's data has changed. A hidden page is refreshed when it comes back.
  void refreshIfShown() {
    if (view().shown()) refreshView();
  }
  HeroPageHost& screen() const;
  const std::string& heroId() const { return screen().heroId(); }
  /// Null for a hero that the player doesn't own.
  Hero* hero() const;
  /// Whether the player still looks at this page of this hero, with nothing above it.
  bool isWatched(const std::string& heroId) const;
};

}  // namespace qel
