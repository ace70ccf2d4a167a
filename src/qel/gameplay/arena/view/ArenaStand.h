#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/arena/model/ArenaReport.h"

namespace qel {

/// A player on a step: the higher the step, the better his place.
class ArenaStand : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/ArenaStand.csb";
  enum class Step { Plain, Lit, Own };
  struct Data {
    ArenaReport::Side side;
    std::string rank;
    float height = 60;
    Step step = Step::Plain;
    // The text on a tag above the name; "" for none.
    std::string note = {};
    // The club's name below the combat value; "" for none.
    std::string club = {};
  };
  ArenaStand(Client& client, Node& view, Data data);
  void setStep(Step step);
};

/// Shows the portraits of a team's first six heroes in a row.
void showHeads(Node& row, const std::vector<ArenaReport::Hero>& heroes, float size = 44);

}  // namespace qel
