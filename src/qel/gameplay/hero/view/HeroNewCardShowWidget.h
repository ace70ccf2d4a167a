#pragma once

#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// A hero as a card: figure, name in the colour of its quality, stars, how rare it is, and the sign of its role. Rare
/// ones have a trim, the rarest a frame that moves.
class HeroNewCardShowWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/heroNewCardInfo.csb";
  using BaseWidget::BaseWidget;

  struct Info {
    std::string id;   // without it nothing changes
    int quality = 0;  // 0 takes what the hero is born with, as for star
    int star = 0;
    int level = 0;               // 0 shows none
    std::string cardFrame = {};  // a row of "HeroCardFrame": the hero stands in this clip
  };
  struct Style {
    bool hideName = false;
    bool hideStars = false;
    bool notHasHero = false;  // cut from blue paper
  };
  void updateRoleInfo(const Info& info, const Style& style);
  /// The parts of the card come in one after another.
  void runAnim();

  /// What a hero's cards have for a frame; "" for most.
  static std::string cardFrameOf(World& world, std::string_view heroId);

 private:
  void setAnim(const Info& info, const Style& style);
};

}  // namespace qel
