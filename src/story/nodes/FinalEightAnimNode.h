#pragma once

#include <string>
#include <vector>

#include "story/StageNode.h"

namespace qel {

/// The eight troupes of the Cup, who is out, and the one that this is about.
class FinalEightAnimNode : public StageNode {
 public:
  using Config = StageNodeProps;
  struct Hero {
    // Unless told, whoever is on the troupe's card.
    std::string id;
    // Pixels from its place, the first on the left.
    float x = 0, y = 0;
    FIELDS(id, x, y)
  };
  struct Play {
    // A text key
    std::string teamName;
    // How many are out, from the end of the cards.
    int weedOutNums = 0;
    std::vector<std::string> cardData;
    // Those of the troupe stand before the cards.
    Hero hero1, hero2, hero3;
    FIELDS(teamName, weedOutNums, cardData, hero1, hero2, hero3)
  };
  FinalEightAnimNode(RootNode& scene, std::string id, const Config& config);
  /// With a troupe's name until a tap: there is much to look at.
  ActionDefinition::Stop play(const Play& args, ActionDefinition::Done done);
  bool hurry() override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  // What a tap ends.
  ActionDefinition::Done _seen;
};

}  // namespace qel
