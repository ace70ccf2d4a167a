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

/// An army on its way: the dots that it follows, its pennant with whoever walks in front, and how long it still takes.
class CampWarArmyView {
 public:
  CampWarArmyView(const CampWarMapContext& context, const CampWarArmySheets& sheets, const CampWarMarch& march);

  /// The same way at the same time: it need not be drawn anew.
  bool shows(const CampWarMarch& march) const;
  void removeView();
  /// A ring around the one that the player has in hand.
  void refreshCircle(bool chosen);
  /// Puts everything where it belongs at this server time. Passed dots turn grey; whoever has arrived is gone.
  void onTick(std::int64_t now);

 private:
  void layDots(Node& lines, bool own);
  void buildFigure(Node& armies, bool own);
  void buildTimer(Node& texts, bool own);

  const CampWarMapContext& _context;
  const CampWarMarch _march;
  // From seat to seat.
  std::vector<Vec2> _way;
  struct Dot {
    Node* paper;
    // Of the way
    float share;
  };
  std::vector<Dot> _dots;
  std::size_t _greyed = 0;
  Node *_line = nullptr, *_figure = nullptr, *_circle = nullptr, *_timer = nullptr;
  Label* _time = nullptr;
  std::int64_t _seconds = -1;
};

}  // namespace qel
