#pragma once

#include <functional>
#include <limits>
#include <optional>
#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

class TableView;

/// A long list whose rows come from the server page by page: rankings, members, reports, mails. The widget requests the
/// next page shortly before the player reaches the end of the list, always shows the player's own row, and shows a text
/// when the list is empty. A page that failed to load is requested again when the player pulls the list beyond its end.
///
///   _ranks = &bindWidget<PagedList>("main.ranks", {
///       .ask = [this](int first, int last, PagedList::PageLoaded loaded) {
///         get<RankSystem>().requestRanks(first, last, loaded);  // ends with loaded(all rows so far), or loaded({})
///       },
///       .fill = [this](Node& cell, int row) { fillRank(cell, _ranking.at(row)); },
///       .fillOwn = [this](Node& cell) { return fillRank(cell, _ranking.own()); },
///       .empty = text("Rank_Empty")});
///
/// Its panel in the layout holds the table "rows" and, for the player, a node "own" that looks like a row.
class PagedList : public BaseWidget {
 public:
  /// Must be called when a page has come. `held` is the number of rows so far, from the first; nullopt when the page
  /// failed to load.
  using PageLoaded = std::function<void(std::optional<int> held)>;
  struct Data {
    /// Requests the rows from `first` to `last`, counted from 1, and calls `loaded`.
    std::function<void(int first, int last, PageLoaded loaded)> ask;
    std::function<void(Node& cell, int row)> fill;
    /// Fills the player's own row. Returns false to hide that row, when the player is not in the list.
    std::function<bool(Node& cell)> fillOwn;
    /// The text for an empty list.
    std::string empty;
    /// The number of rows that the screen has already. With 0 the first page is requested at once.
    int held = 0;
    int perPage = 20;
    /// The largest number of rows that the list can have.
    int most = std::numeric_limits<int>::max();
  };
  PagedList(Client& client, Node& view, Data data);

  /// Must be called when rows have changed. The list stays where the player has scrolled it.
  void reload(int held);
  /// Begins again with other rows, such as another ranking or a new search. Pages that were requested before are
  /// ignored when they come.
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
