#pragma once

#include <string>

#include "qel/gameplay/hero/api.h"

namespace qel {

class HeroStageWidget;
class TextFloatWidget;

/// What the hero's screen offers its pages.
class HeroPageHost {
 public:
  virtual ~HeroPageHost() = default;
  virtual const std::string& heroId() const = 0;
  virtual HeroStageWidget& getHeroShowWidget() = 0;
  /// Texts that rise beside the hero.
  virtual TextFloatWidget& getTextFloatWidget() = 0;
  /// Shows the hero's level and combat as they will be at `level`, and with `hasRisen` an animation for the new level.
  virtual void previewViewByLevelUp(int level, bool hasRisen) = 0;
  /// Opens another page of the hero's screen.
  virtual void openTab(StrengthenViewType type) = 0;
  /// Opens the page for skills with the skill in this slot chosen.
  virtual void openSkill(const std::string& slotId) = 0;
};

}  // namespace qel
