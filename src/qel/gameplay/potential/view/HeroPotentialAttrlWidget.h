#pragma once

#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

class HeroPotential;

/// What breaking through a potential brings, in a sentence.
std::string potentialBreakText(const Actor& actor, const HeroPotential& potential);

/// One potential on a card: its name, its level, what it gives now and after the next level, and what waits at the end.
class HeroPotentialAttrlWidget : public BaseWidget {
 public:
  HeroPotentialAttrlWidget(Client& client, Node& view);
  void refreshView(const HeroPotential& potential, const std::string& heroId);
  /// It has just risen.
  void refreshPotentialLv();

 private:
  void showAttribute(const char* line, std::string_view type, const HeroPotential& potential);
  std::string _heroId;
};

}  // namespace qel
