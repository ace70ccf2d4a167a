#pragma once

#include <string>

namespace qel {

class Actor;
class CampWarTechnology;
class Node;

/// Fills a copy of the layout "CampWarTechLine", which shows one row of techs.
void showTechLine(Node& line, int number, bool open);

/// What showTechIcon shows of one tech, on a copy of the layout "CampWarTechIcon".
struct CampWarTechIcon {
  std::string id;
  // The tech's line is unlocked.
  bool open = true;
  bool recommended = false;
  enum class Select { None, Offered, Chosen } select = Select::None;
};
void showTechIcon(const Actor& screen, const CampWarTechnology& techs, Node& view, const CampWarTechIcon& icon);

/// Fills a place of a line that has no tech. `passing` shows the string between the techs above and below.
void showNoTech(Node& view, bool passing, bool open);

}  // namespace qel
