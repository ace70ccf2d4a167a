#pragma once

#include <functional>
#include <limits>
#include <optional>
#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

class TableView;

/// The long list: rankings, members, reports, mails. It asks the server for the next page shortly before the player
/// gets to its end, keeps the player's own row in sight, and says so when there is nothing. A page that could not be
/// had is asked again with the next pull at the end of the list.
///
///   _ranks = &bindWidget<PagedList>("main.ranks", {
///       .ask = [this](int first, int last, PagedList::Came came) {
///         get<RankSystem>().requestRanks(first, last, came);  // ends with came(rows held by now), or came({})
///       },
///       .fill = [this](Node& cell, int row) { fillRank(cell, _ranking.at(row)); },
///       .fillOwn = [this](Node& cell) { return fillRank(cell, _ranking.own()); },
///       .empty = text("Rank_Empty")});
///
/// Its panel in the layout holds the table "rows" and, for the player, a node "own" that looks like a row.
class PagedList : public BaseWidget {
 public:
  /// How many rows there are by now, from the first; nothing when the page could not be had.
  using PageLoaded = std::function<void(std::optional<int> held)>;
  struct Data {
    /// The rows from `first` to `last`, counted from 1.
    std::function<void(int first, int last, PageLoaded loaded)> ask;
    std::function<void(Node& cell, int row)> fill;
    /// False when the player is not among them.
    std::function<bool(Node& cell)> fillOwn;
    std::string empty;
    /// Rows that the screen holds already. With none, the first page is asked for at once.
    int held = 0;
    int perPage = 20;
    int most = std::numeric_limits<int>::max();
  };
  PagedList(Client& client, Node& view, Data data);

  /// The rows have changed, the player's place in them is kept.
  void reload(int held);
  /// Other rows, from the beginning: another ranking, a new search. Answers that are still out are ignored.
  void restart(int held = 0);
  TableView& rows() const { return _rows; }

 private:
  void scrolled();
  void askNext();
  void showState();

  Data _data;
  TableView& _rows;
  Node& _notice;
  int _held = 0;
  // Counts restarts, so that answers for earlier rows are ignored.
  int _round = 0;
  enum class State { Resting, Asking, Failed, Complete } _state = State::Resting;
};

}  // namespace qel
