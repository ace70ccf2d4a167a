#pragma once

#include <string>
#include <vector>

#include "story/StageNode.h"

namespace qel {

/// The board with the eight teams of the Cup. It shows who is out, and may show one team that is leaving now.
class FinalEightAnimNode : public StageNode {
 public:
  using Config = StageNodeProps;
  struct Hero {
    // The hero's id; "" for the hero on the team's card.
    std::string id;
    // Pixels from the hero's usual place.
    float x = 0, y = 0;
    FIELDS(id, x, y)
  };
  struct Play {
    // A text key
    std::string teamName;
    // Number of heroes that are out, counted from the end of `cardData`. With `teamName` the first team of these is
    // leaving now.
    int weedOutNums = 0;
    // The heroes on the cards, three for each team; empty for the usual ones.
    std::vector<std::string> cardData;
    // The heroes of the team that is leaving now, who stand before the cards.
    Hero hero1, hero2, hero3;
    FIELDS(teamName, weedOutNums, cardData, hero1, hero2, hero3)
  };
  FinalEightAnimNode(RootNode& scene, std::string id, const Config& config);
  /// With `teamName` the board waits for a tap, because there is much to look at.
  ActionDefinition::Stop play(const Play& args, ActionDefinition::Done done);
  bool completeText() override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  // Called by the tap that the board waits for; empty when it waits for none.
  ActionDefinition::Done _onTap;
};

}  // namespace qel
