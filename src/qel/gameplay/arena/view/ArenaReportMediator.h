#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/arena/controller/Arenas.h"

namespace qel {

/// The player's last fights, and the best of today: to be watched, shown and avenged.
class ArenaReportMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OfArena& data);

 private:
  void ask();
  void showTab(int tab);
  void fillCell(Node& cell, int row);
  /// The player himself, not somebody who came to him.
  bool hasAttacked(const ArenaReport& report) const;
  /// Asks first where it is as good as lost once more.
  void fightBack(const ArenaReport& lost);
  void fillOwn(Node& cell, const ArenaReport& report);
  void fillGreat(Node& cell, const ArenaReport& report);
  Node& showHead(Node& place, const ArenaReport::Side& side);
  AnyArena& arena() const { return arenaOf(client(), _type); }

  ArenaSystemType _type = ArenaSystemType::kArena;
  /// A row of the list: a report, or the day that those above it are of.
  struct Row {
    std::size_t report = 0;
    bool day = false;
  };
  ArenaReport& at(int row) { return _lists[_tab - 1][_rows[static_cast<std::size_t>(row - 1)].report]; }

  std::vector<ArenaReport> _lists[2];
  std::vector<Row> _rows;
  int _tab = 1;
  // Before the first answer nobody can say that there are none.
  bool _known = false;
};

}  // namespace qel
