#pragma once

#include <string>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/hero/view/HeroPageHost.h"

namespace qel {

/// Base of the pages. They show whoever stands on the stage: refreshView comes after every change of hero and data.
class HeroPage : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  /// Another page, another hero or another screen comes: the last moment for what still has to be sent.
  virtual void willBeLeft() {}

 protected:
  /// For when the player's data has changed. A page behind another one is refreshed when it comes back.
  void refreshIfShown() {
    if (view().shown()) refreshView();
  }
  HeroPageHost& screen() const;
  const std::string& heroId() const { return screen().heroId(); }
  /// Null for one that is not in the company.
  Hero* hero() const;
  /// The player still looks at this page of that hero, and at nothing above it.
  bool isWatched(const std::string& heroId) const;
};

}  // namespace qel
