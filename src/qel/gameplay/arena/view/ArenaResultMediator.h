#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/arena/keys.h"

namespace qel {

class AnyArena;

/// The curtain call after a fight, for all arenas: both teams as it left them, then what it changed. The fallen lie
/// first, then the others cheer, then comes the card.
class ArenaResultMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  // A tap beside the buttons doesn't end it.
  void onTouchMaskLayer() override {}
  void onBack() override { leave(); }

 protected:
  void showFight(const ArenaResult& data);
  /// Ends the card and goes back to the arena.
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
