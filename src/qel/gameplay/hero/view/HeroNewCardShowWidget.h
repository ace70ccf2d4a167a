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
    // Without it nothing changes.
    std::string id;
    // 0 takes what the hero is born with, as for star.
    int quality = 0;
    int star = 0;
    // 0 shows none
    int level = 0;
    // A row of "HeroCardFrame": the hero stands in this clip.
    std::string cardFrame = {};
  };
  struct Style {
    bool hideName = false;
    bool hideStars = false;
    // Cut from blue paper.
    bool notHasHero = false;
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
