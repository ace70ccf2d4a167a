#pragma once

#include <string>

namespace qel {

class Actor;
class CampWarTechnology;
class Node;

/// The washing line itself, on a copy of "CampWarTechLine".
void showTechLine(Node& line, int number, bool open);

/// One invention on its washing line, on a copy of "CampWarTechIcon".
struct CampWarTechIcon {
  std::string id;
  // Its line hangs already.
  bool open = true;
  bool recommended = false;
  enum class Select { None, Offered, Chosen } select = Select::None;
};
void showTechIcon(const Actor& screen, const CampWarTechnology& techs, Node& view, const CampWarTechIcon& icon);

/// No invention hangs here; `passing` is the string between those above and below.
void showNoTech(Node& view, bool passing, bool open);

}  // namespace qel
