#pragma once

#include <string>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/hero/view/HeroPageHost.h"

namespace qel {

/// Base of the pages of the hero's screen, which show its hero. refreshView comes after every change of hero or data.
class HeroPage : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  /// Called before another page, hero or screen comes: the last moment to send what still has to be sent.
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
