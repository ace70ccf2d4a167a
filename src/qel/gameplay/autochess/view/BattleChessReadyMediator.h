#pragma once

#include <optional>
#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

/// The screen before a fight: the player buys corks from the shop into the tray, and moves them to seats. The first tap
/// on a cork explains it; the second one buys it or gives it a seat.
class BattleChessReadyMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  /// Closes the screen after a fight that ended the day's last run.
  void resumeWithData(const Payload&) override;

 private:
  /// What the player has selected: a bottle of the shop, from 0, or else a place of AutoChessRun::pieces.
  struct Chosen {
    bool bottle = false;
    int at = 0;
    bool operator==(const Chosen&) const = default;
  };

  void refresh();
  void showTeam();
  void showShop();
  void showTray();
  void showNote();
  Node& addPiece(Node& row, const char* pattern, int place);
  void choose(const Chosen& what);
  /// Lets the player drag a cork. Dropping it on the table does the same as a second tap.
  void makeDraggable(Node& node, const Chosen& what);
  void buyOrSeat();
  void sell();
  /// The place of a cork in the tray that could have a seat; nothing without one.
  std::optional<int> corkToSeat() const;
  void onClickFight();
  void requestIfAllowed(const AutoChessFight::WhyNot& reason, const std::function<void()>& request);
  void animateNewCorks();

  AutoChessSystem& _system = get<AutoChessSystem>();
  const AutoChessFight& _game = _system.getAutoChessFight();
  std::optional<Chosen> _chosen;
  // The id of the selected cork, to notice when another cork has taken its place.
  std::string _chosenId;
  // The corks by place, as the screen showed them last.
  std::vector<CorkPiece> _shown;
  // Where on the screen the cork stood that was last bought or given a seat.
  std::optional<Vec2> _jumpsFrom;
};

}  // namespace qel
