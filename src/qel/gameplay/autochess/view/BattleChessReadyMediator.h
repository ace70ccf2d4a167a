#pragma once

#include <optional>
#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

/// The café table before a fight: corks are bought from the shelf, wait in the tray, and sit down. A first tap tells
/// what a cork does; a second one pops it from its bottle, or seats it.
class BattleChessReadyMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  /// Back from a fight that ended the day's last run, there is nothing to do here.
  void resumeWithData(const Payload&) override;

 private:
  /// A bottle, counted from 0, or a place of the run.
  struct Chosen {
    bool bottle = false;
    int at = 0;
    bool operator==(const Chosen&) const = default;
  };

  void refresh();
  void showTeam();
  void showShelf();
  void showTray();
  void showNote();
  Node& addPiece(Node& row, const char* pattern, int place);
  void choose(const Chosen& what);
  /// Dropped on the counter, it does what its second tap does.
  void letDrag(Node& node, const Chosen& what);
  void act();
  void sell();
  /// The place of a cork in the tray that may join the table.
  std::optional<int> whoCouldSit() const;
  void onClickFight();
  void tryTo(const AutoChessFight::WhyNot& reason, const std::function<void()>& request);
  void hopIn();

  AutoChessSystem& _system = get<AutoChessSystem>();
  const AutoChessFight& _table = _system.getAutoChessFight();
  std::optional<Chosen> _chosen;
  // The cork that stood there.
  std::string _chosenId;
  // By place, as the screen has them.
  std::vector<CorkPiece> _shown;
  // Where on the screen the last tapped cork stood.
  std::optional<Vec2> _hopsFrom;
};

}  // namespace qel
