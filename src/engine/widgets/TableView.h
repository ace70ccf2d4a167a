#pragma once

#include <functional>
#include <map>
#include <vector>

#include "engine/widgets/ScrollView.h"

namespace qel {

/// A list of any length that only has nodes for the cells in view. Rows count from 1.
class TableView : public ScrollView {
 public:
  using Fill = std::function<void(Node& cell, int row)>;

  explicit TableView(Toward toward = Toward::Down) : ScrollView(toward) {}

  /// Shows so many rows, from the beginning unless `keepPlace`.
  void show(std::size_t rows, Fill fill, bool keepPlace = false);
  /// Fills the cells in view again. Called when rows have changed, come or gone. The table stays at its place.
  void reload(std::size_t rows);
  void reload() { reload(_rows); }
  void refresh(int row);
  std::size_t rows() const { return _rows; }

  /// Lets the rows in view rise to their places, one after another.
  void raiseRows();

  /// Calls back when this node of a cell is tapped; "" is the cell itself.
  void onTap(std::string_view path, std::function<void(int row)> handler);

  /// Says whom or what a cell shows, while it is filled. When that changes under a finger, the finger has meant the one
  /// before, and taps nothing. For lists that change their order by themselves.
  void identify(Node& cell, std::string_view id);

  /// Sets the node of which cells are copies, in place of the template in the layout. The table copies it at once.
  void setCell(const Node& prototype);
  /// Gives rows heights of their own (widths, when the table goes to the right).
  void setRowLength(std::function<float(int row)> length);
  /// Several cells side by side; 0 is as many as fit.
  void setColumns(int columns) { _columns = columns, _measured = false; }
  void setGap(float gap) { _gap = gap, _measured = false; }

  /// Null for a row out of view.
  Node* cell(int row);
  /// The row that a node inside a cell belongs to, or 0.
  int rowOf(const Node& node) const;
  void showRow(int row, bool animated = true);

  Size naturalSize(float limit) override;
  void laidOut() override;
  std::unique_ptr<Node> clone() const override;

 protected:
  TableView(ForClone, Toward toward) : ScrollView(ForClone{}, toward) {}
  void offsetChanged() override { showCells(); }

 private:
  struct Tap {
    std::string path;
    std::function<void(int)> handler;
  };
  struct Cell {
    Node* node = nullptr;
    // The cell has listeners for its row, so it can't serve another one.
    bool once = false;
  };
  const Node* prototype();
  /// Finds out how large the cells are and where they stand, unless rows and size are the same as the last time.
  void measure();
  /// How many cells stand side by side.
  std::size_t acrossIn(float breadth, float cell) const;
  /// The area of a cell, from the beginning of the content, y downwards.
  Rect areaOf(std::size_t index) const;
  void showCells();
  void fillRow(std::size_t index, Cell cell);
  /// Hides a cell for later use, or removes one that can't serve another row.
  void putAway(Cell cell);
  void connectTaps(Node& cell);
  /// True when `fill` has added listeners to the cell, besides those of onTap().
  bool hasAddedListeners(const Node& node, const Node& cell) const;

  std::unique_ptr<Node> _prototype;
  std::size_t _rows = 0;
  Fill _fill;
  std::function<float(int)> _rowLength;
  std::vector<Tap> _taps;
  int _columns = 1;
  float _gap = 8;

  bool _measured = false;
  Size _measuredFor;
  // How many cells stand side by side
  std::size_t _across = 1;
  Size _cellSize;
  // The cells grow until whole ones fill the view.
  bool _cellsGrow = false;
  // Where each line starts, and the end of the last one. Empty when all rows have the same length.
  std::vector<float> _starts;
  std::map<std::size_t, Cell> _shown;
  // Hidden cells, ready for another row
  std::vector<Node*> _spare;
  bool _filling = false;
};

}  // namespace qel
