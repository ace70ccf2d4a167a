#pragma once

#include <string>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/hero/api.h"

namespace qel {

class HeroStageWidget;
class TextFloatWidget;

/// What the hero's screen lends its pages.
class HeroPageHost {
 public:
  virtual ~HeroPageHost() = default;
  virtual const std::string& heroId() const = 0;
  virtual HeroStageWidget& getHeroShowWidget() = 0;
  /// Texts that rise beside the hero.
  virtual TextFloatWidget& getTextFloatWidget() = 0;
  /// Shows the hero's level and strength as they will be at that level; what rose is celebrated.
  virtual void previewViewByLevelUp(int level, bool hasRisen) = 0;
  /// Turns to another page, where something that is missing can be had.
  virtual void openTab(StrengthenViewType type) = 0;
};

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
