#pragma once

#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

class HeroPotential;

/// What breaking through a potential brings, in a sentence.
std::string potentialBreakText(const Actor& actor, const HeroPotential& potential);

/// One potential on a card: name, level, what it gives now and after the next level, and what breaking through brings.
class HeroPotentialAttrlWidget : public BaseWidget {
 public:
  HeroPotentialAttrlWidget(Client& client, Node& view);
  void refreshView(const HeroPotential& potential, const std::string& heroId);
  /// Celebrates a new level of the potential.
  void refreshPotentialLv();

 private:
  void showAttribute(const char* line, std::string_view type, const HeroPotential& potential);
  std::string _heroId;
};

}  // namespace qel
