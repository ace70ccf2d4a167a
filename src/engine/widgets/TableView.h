#pragma once

#include <functional>
#include <map>
#include <vector>

#include "engine/widgets/ScrollView.h"

namespace qel {

/// A list of any length that only keeps the cells in view. Rows count from 1.
///
///   auto& table = view.child<TableView>("main.list");
///   table.onTap("btn_buy", [this](int row) { buy(_offers[row - 1]); });
///   table.show(_offers.size(), [this](Node& cell, int row) { fillOffer(cell, _offers[row - 1]); });
///
/// Cells are copies of the first template that its layout holds. They are used again for other rows: `fill` sets all
/// that differs between them. A cell to which `fill` adds listeners or widgets is made anew instead.
class TableView : public ScrollView {
 public:
  using Fill = std::function<void(Node& cell, int row)>;

  explicit TableView(Toward toward = Toward::Down) : ScrollView(toward) {}

  /// Shows so many rows, from the beginning unless the place is kept.
  void show(std::size_t rows, Fill fill, bool keepPlace = false);
  /// Fills the cells in view again, and learns of rows that came or went. The place is kept.
  void reload(std::size_t rows);
  void reload() { reload(_rows); }
  void refresh(int row);
  std::size_t rows() const { return _rows; }

  /// The rows in view rise to their places, one after another.
  void enter();

  /// A tap on this node of a cell; "" is the cell itself.
  void onTap(std::string_view path, std::function<void(int row)> handler);

  /// In place of the template's own. Copied at once.
  void setCell(const Node& prototype);
  /// Rows of their own heights (widths, when it goes to the right).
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
  TableView(Empty, Toward toward) : ScrollView(Empty{}, toward) {}
  void offsetChanged() override { showCells(); }

 private:
  struct Tap {
    std::string path;
    std::function<void(int)> handler;
  };
  struct Cell {
    Node* node = nullptr;
    // Somebody listens to it: it can't serve another row.
    bool once = false;
  };
  const Node* prototype();
  void measure();
  std::size_t acrossIn(float breadth, float cell) const;
  /// From the beginning of the content, y downwards.
  Rect areaOf(std::size_t index) const;
  void showCells();
  void fillRow(std::size_t index, Cell cell);
  void putAway(Cell cell);
  void connectTaps(Node& cell);
  bool listened(const Node& node, const Node& cell) const;

  std::unique_ptr<Node> _prototype;
  std::size_t _rows = 0;
  Fill _fill;
  std::function<float(int)> _length;
  std::vector<Tap> _taps;
  int _columns = 1;
  float _gap = 8;

  bool _measured = false;
  Size _measuredFor;
  // Cells side by side.
  std::size_t _across = 1;
  Size _cellSize;
  // By cells that grow.
  bool _filled = false;
  // Of each line, and the end of the last; only when rows have lengths of their own.
  std::vector<float> _starts;
  std::map<std::size_t, Cell> _shown;
  // Hidden, ready for another row.
  std::vector<Node*> _spare;
  bool _filling = false;
};

}  // namespace qel
