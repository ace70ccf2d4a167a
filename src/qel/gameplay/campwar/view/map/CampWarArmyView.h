#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

#include "qel/gameplay/campwar/view/map/CampWarMapContext.h"

namespace qel {

class Label;
class Node;

/// Where the parts of an army on its way are drawn.
struct CampWarArmySheets {
  Node &lines, &armies, &texts;
};

/// An army on its way: the dots that it follows, its pennant with the head of its leading hero, and the time that it
/// still takes.
class CampWarArmyView {
 public:
  CampWarArmyView(const CampWarMapContext& context, const CampWarArmySheets& sheets, const CampWarMarch& march);

  /// True when `march` is what is drawn already.
  bool shows(const CampWarMarch& march) const;
  void removeView();
  /// Shows or hides the ring that marks the chosen army.
  void refreshCircle(bool chosen);
  /// Draws the army as it is at `now`, in server ms. Dots that it has passed turn grey; an army that has arrived is
  /// hidden.
  void onTick(std::int64_t now);

 private:
  void layDots(Node& lines, bool own);
  void buildFigure(Node& armies, bool own);
  void buildTimer(Node& texts, bool own);

  const CampWarMapContext& _context;
  const CampWarMarch _march;
  // The pixels of the seats on its way, from the first to the last.
  std::vector<Vec2> _way;
  struct Dot {
    Node* picture;
    // Where on the way the dot lies, from 0 to 1.
    float share;
  };
  std::vector<Dot> _dots;
  // The number of dots that are grey.
  std::size_t _greyed = 0;
  Node *_line = nullptr, *_figure = nullptr, *_circle = nullptr, *_timer = nullptr;
  Label* _time = nullptr;
  std::int64_t _seconds = -1;
};

}  // namespace qel
