#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/arena/controller/Arenas.h"

namespace qel {

/// The player's last fights and the best of today: he can replay and share them, and fight the rival again.
class ArenaReportMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OfArena& data);

 private:
  void requestReports();
  void showTab(int tab);
  void fillCell(Node& cell, int row);
  /// Whether the player was the attacker.
  bool hasAttacked(const ArenaReport& report) const;
  /// Fights the rival again. Asks first if the player will almost surely lose once more.
  void fightBack(const ArenaReport& lost);
  void fillOwn(Node& cell, const ArenaReport& report);
  void fillGreat(Node& cell, const ArenaReport& report);
  Node& showHead(Node& place, const ArenaReport::Side& side);
  AnyArena& arena() const { return arenaOf(client(), _type); }

  ArenaSystemType _type = ArenaSystemType::kArena;
  /// A row of the list: a report, or the date of the reports above it.
  struct Row {
    std::size_t report = 0;
    bool isDate = false;
  };
  ArenaReport& at(int row) { return _lists[_tab - 1][_rows[static_cast<std::size_t>(row - 1)].report]; }

  std::vector<ArenaReport> _lists[2];
  std::vector<Row> _rows;
  int _tab = 1;
  // The server has answered. Before that, an empty list doesn't mean that there are no reports.
  bool _known = false;
};

}  // namespace qel
