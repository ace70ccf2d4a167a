#pragma once

#include <optional>
#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

/// The screen before a fight: the player buys corks, which come into the tray, and gives them seats, where they fight.
/// The first tap on a cork selects it and shows what it does; the second tap buys it or gives it a seat.
class BattleChessReadyMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  /// Closes the screen after a fight that ended the day's last run.
  void resumeWithData(const Payload&) override;

 private:
  /// The cork that the player has selected. With `isInShop`, `at` is a place of the shop, from 0; otherwise it is an
  /// index into AutoChessRun::pieces.
  struct Chosen {
    bool isInShop = false;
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
  /// Lets the player drag a cork. Dropping it among the seats does the same as a second tap.
  void makeDraggable(Node& node, const Chosen& what);
  /// Buys the selected cork, or gives it a seat.
  void buyOrSeat();
  void sell();
  /// The place in the tray of a cork that can get a seat; nothing when there is none.
  std::optional<int> corkToSeat() const;
  void onClickFight();
  /// Calls `request`, or shows the player the reason why he can't do this.
  void requestIfAllowed(const AutoChessFight::WhyNot& reason, const std::function<void()>& request);
  /// Lets corks that were just bought or seated jump to their place from where the player took them.
  void animateNewCorks();

  AutoChessSystem& _system = get<AutoChessSystem>();
  const AutoChessFight& _game = _system.getAutoChessFight();
  std::optional<Chosen> _chosen;
  // The id of the selected cork, to notice when another cork has taken its place.
  std::string _chosenId;
  // The corks by place, as the screen showed them last.
  std::vector<CorkPiece> _shown;
  // Where on the screen the cork was that the player has just bought or seated.
  std::optional<Vec2> _jumpsFrom;
};

}  // namespace qel
