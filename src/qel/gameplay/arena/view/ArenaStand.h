#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/arena/model/ArenaReport.h"

namespace qel {

/// Somebody on his step: the higher it is, the better his place.
class ArenaStand : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/ArenaStand.csb";
  enum class Step { Plain, Lit, Own };
  struct Data {
    ArenaReport::Side side;
    std::string rank;
    float height = 60;
    Step step = Step::Plain;
    // On a tag above his name.
    std::string note = {};
    // Below his strength.
    std::string club = {};
  };
  ArenaStand(Client& client, Node& view, Data data);
  void setStep(Step step);
};

/// The heads of a team in a row, the first six.
void showHeads(Node& row, const std::vector<ArenaReport::Hero>& heroes, float size = 44);

}  // namespace qel
