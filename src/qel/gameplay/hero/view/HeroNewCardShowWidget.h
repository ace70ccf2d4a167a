#pragma once

#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// A hero as a card: figure, name in the colour of its quality, stars, rarity, and the icon of its role. Rare heroes
/// have a RarityFrame, and some an animated frame.
class HeroNewCardShowWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/heroNewCardInfo.csb";
  using BaseWidget::BaseWidget;

  struct Info {
    // With "" the card stays as it is.
    std::string id;
    // 0 means the hero's base quality, and for `star` the hero's base star.
    int quality = 0;
    int star = 0;
    // 0 shows no level.
    int level = 0;
    // A row of "HeroCardFrame": the animated frame in which the hero stands; "" for none.
    std::string cardFrame = {};
  };
  struct Style {
    bool hideName = false;
    bool hideStars = false;
    // The player doesn't own the hero, who then looks like cut from blue paper.
    bool notHasHero = false;
  };
  void updateRoleInfo(const Info& info, const Style& style);
  /// Lets the parts of the card appear one after another.
  void runAnim();

  /// The `cardFrame` of a hero's cards; "" for most heroes.
  static std::string cardFrameOf(World& world, std::string_view heroId);

 private:
  void setAnim(const Info& info, const Style& style);
};

}  // namespace qel
