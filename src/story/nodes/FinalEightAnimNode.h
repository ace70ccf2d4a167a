#pragma once

#include <string>
#include <vector>

#include "story/StageNode.h"

namespace qel {

/// The eight troupes of the Cup, who is out, and the one that this is about.
class FinalEightAnimNode : public StageNode {
 public:
  using Config = StageNodeProps;
  struct Play {
    // A text key
    std::string teamName;
    // How many are out, from the end of the cards.
    int weedOutNums = 0;
    std::vector<std::string> cardData;
    FIELDS(teamName, weedOutNums, cardData)
  };
  FinalEightAnimNode(RootNode& scene, std::string id, const Config& config);
  /// With a troupe's name until a tap: there is much to look at.
  ActionDefinition::Stop play(const Play& args, ActionDefinition::Done done);

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  Connection _read;
};

}  // namespace qel
