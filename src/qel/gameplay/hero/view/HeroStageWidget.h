#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/Picture.h"
#include "qel/base/BaseWidget.h"

namespace qel {

class Figure;

/// The hero on the podium of a Backdrop. A tap makes the hero perform the next skill.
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
  /// Celebrates a growth step: light appears behind the hero, who cheers. `done` runs when the light is gone.
  void playUpAnim(std::function<void()> done = {});
  /// Lets a picture fly from a point of the screen to the hero's face.
  void flyToHero(const Picture& picture, Vec2 from);
  /// The point of the screen beside the hero's head, where texts rise.
  Vec2 besideHead() const;

 private:
  Vec2 facePosition() const;
  Figure* _figure = nullptr;
  Node* _light = nullptr;
  std::string _heroId;
  int _skillsShown = 0;
};

}  // namespace qel
