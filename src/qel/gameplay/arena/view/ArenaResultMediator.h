#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/arena/keys.h"

namespace qel {

class AnyArena;

/// The result of a fight, for all arenas: both teams as the fight has left them, then a card with what has changed.
class ArenaResultMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  // A tap beside the buttons doesn't close the popup.
  void onTouchMaskLayer() override {}
  void onBack() override { leave(); }

 protected:
  void showFight(const ArenaResult& data);
  /// Closes the popup and goes back to the arena.
  void leave();
  AnyArena& arena() const;
  const ArenaReport& report() const { return _data.fight.report; }

 private:
  void showSide(const ArenaReport::Side& side, bool left);
  void showTeam(const ArenaReport::Side& side, bool left, bool won);
  void compare();
  ArenaResult _data;
};

}  // namespace qel
