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
  HeroPageHost& screen() const;
  const std::string& heroId() const { return screen().heroId(); }
  /// Null for one that is not in the company.
  Hero* hero() const;
};

}  // namespace qel
