#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/Picture.h"
#include "qel/base/BaseWidget.h"

namespace qel {

class Figure;

/// The hero on the podium of a Place: it acts, celebrates, and drinks what flies to it. A tap makes it show a skill.
class HeroStageWidget : public BaseWidget {
 public:
  HeroStageWidget(Client& client, Node& place);

  /// A hero that the player doesn't own looks like cut from blue paper.
  void setHero(const std::string& heroId, bool owned = true);
  /// The hero comes down from above and bows.
  void dropIn();
  void runStandAction();
  /// "skill1", "unique", "win" ...
  void runBehavioralAction(std::string_view action);
  /// Celebrates a step: light behind the hero, who cheers. `done` runs when the light is gone.
  void playUpAnim(std::function<void()> done = {});
  /// A picture that flies to the hero's mouth from a point of the screen.
  void drink(const Picture& picture, Vec2 from);
  /// Where texts rise: beside the hero's head, on the screen.
  Vec2 besideHead() const;

 private:
  Vec2 middle() const;
  Figure* _figure = nullptr;
  Node* _light = nullptr;
  std::string _heroId;
  int _skill = 0;
};

}  // namespace qel
