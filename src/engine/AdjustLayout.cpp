#include <algorithm>
#include <cmath>
#include <memory>
#include <type_traits>
#include <typeinfo>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/Layout.h"
#include "engine/LayoutRules.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "engine/widgets/Sprite.h"

namespace qel {
namespace {

using Alignment = LayoutRules::Alignment;
using Flow = LayoutRules::Flow;

constexpr float kUnlimited = 1e6f;
// kUnlimited counts as no limit even when paddings and edges have been taken from it.
bool isLimited(float breadth) { return breadth < kUnlimited / 2; }
// Pixels by which a text may be too wide without being wrapped, because letters are measured in fractions.
constexpr float kTolerance = 0.5f;

const LayoutRules& rulesOf(const Node& node) {
  static const LayoutRules none;
  return node.layoutRules() ? *node.layoutRules() : none;
}

bool isSet(float value) { return !std::isnan(value); }
float orZero(float value) { return isSet(value) ? value : 0; }

/// The node as a `Kind`; null when it is of another class. Nothing derives from the classes asked for here, and
/// comparing types is much faster than a dynamic_cast, which took a third of the time.
template <class Kind>
Kind* as(Node& node) {
  return typeid(node) == typeid(Kind) ? static_cast<Kind*>(&node) : nullptr;
}

bool isText(const Node& node) { return typeid(node) == typeid(Label) || typeid(node) == typeid(RichText); }

/// True when code has given the node its size. Texts don't count, because they change their own size all the time.
bool sizedByCode(const Node& node) { return node.isSizedByCode() && !isText(node); }

float shareOf(Alignment align) { return align == Alignment::End ? 1.0f : align == Alignment::Center ? 0.5f : 0.0f; }

/// The alignment of a child: its own, or the one that its row or column has for all.
Alignment alignmentOf(const Node& child, Alignment ofAll) {
  const Alignment own = rulesOf(child).selfAlign;
  return own == Alignment::Unset ? ofAll : own;
}

/// Measures from the leaves up, then gives places from the root down.
class Arranger {
 public:
  /// The size that a node needs, at most `limit` wide. With `exact` it is exactly that wide, and only the height is
  /// asked for. Parents ask for the same sizes again, so the answers are kept; without that each level of the tree
  /// would double the work.
  Size measure(Node& node, float limit, bool exact = false) const {
    const Question question{&node, limit, exact};
    if (const auto known = _measured.find(question); known != _measured.end()) return known->second;
    const Size needed = measureAnew(node, limit, exact);
    _measured.emplace(question, needed);
    return needed;
  }

  /// Gives a node its size and places what stands in it.
  void place(Node& node, Size size) const {
    const LayoutRules& rules = rulesOf(node);
    if (auto* label = as<Label>(node)) {
      fitText(*label, rules, size);
    } else if (auto* rich = as<RichText>(node)) {
      wrap(*rich, rules, size.width);
    } else if (node.layoutRules() && size != node.size()) {
      node.setLaidSize(size);
    }
    const std::vector<Node*> line = linedUpChildren(node, rules);
    switch (rules.flow) {
      case Flow::Row:
        placeRow(rules, line, node.size());
        break;
      case Flow::Column:
        placeColumn(rules, line, node.size());
        break;
      case Flow::Grid:
        placeGrid(rules, line, node.size());
        break;
      case Flow::Free:
        break;
    }
    for (const auto& child : node.children())
      if (child->layoutRules() && standsFreely(rules, *child)) placeFreely(*child, node.size());
    node.laidOut();
  }

 private:
  struct Question {
    const Node* node;
    float limit;
    bool exact;
    bool operator==(const Question&) const = default;
  };
  struct Hash {
    std::size_t operator()(const Question& question) const {
      return std::hash<const void*>()(question.node) * 31 + std::hash<float>()(question.limit) * 2 + question.exact;
    }
  };
  mutable std::unordered_map<Question, Size, Hash> _measured;

  Size measureAnew(Node& node, float limit, bool exact) const {
    const LayoutRules& rules = rulesOf(node);
    if (!node.layoutRules()) {
      const Size size = node.size();
      return {exact ? limit : size.width * std::abs(node.scale().x), size.height * std::abs(node.scale().y)};
    }
    const float scale = rules.scale;
    limit /= scale;
    if (!exact) {
      if (sizedByCode(node)) {
        limit = node.size().width;
        exact = true;
      } else if (rules.width && (!rules.width.share || isLimited(limit))) {
        limit = rules.width.of(limit);
        exact = true;
      }
    }
    Size needed = contentSize(node, rules, limit, exact);
    if (exact) needed.width = limit;
    if (sizedByCode(node))
      needed.height = node.size().height;
    else if (rules.height && !rules.height.share)
      needed.height = rules.height.value;
    else if (rules.most > 0)
      needed.height = std::min(needed.height, rules.most);
    return {needed.width * scale, needed.height * scale};
  }

  static bool standsFreely(const LayoutRules& parent, const Node& child) {
    return parent.flow == Flow::Free || rulesOf(child).free;
  }

  /// The children that the row, column or grid of a node places, in their order.
  static std::vector<Node*> linedUpChildren(const Node& node, const LayoutRules& rules) {
    std::vector<Node*> line;
    if (rules.flow == Flow::Free) return line;
    for (const auto& child : node.children())
      if (child->visible() && (child->layoutRules() ? !child->layoutRules()->free : rules.takesAdded))
        line.push_back(child.get());
    return line;
  }

  /// The size that the content of a node needs, with the node's padding.
  Size contentSize(Node& node, const LayoutRules& rules, float limit, bool exact) const {
    if (auto* label = as<Label>(node)) return wrap(*label, rules, limit);
    if (auto* rich = as<RichText>(node)) return wrap(*rich, rules, limit);
    if (auto* sprite = as<Sprite>(node)) return pictureSize(*sprite, rules, limit, exact);
    Size needed = node.naturalSize(limit);
    const std::vector<Node*> line = linedUpChildren(node, rules);
    Size inside;
    const float inner = std::max(0.0f, limit - rules.padding.width());
    if (!line.empty()) {
      if (rules.flow == Flow::Row) inside = measureRow(rules, line, inner, exact);
      if (rules.flow == Flow::Column) inside = measureColumn(rules, line, inner, exact);
      if (rules.flow == Flow::Grid) inside = measureGrid(rules, line, inner);
    }
    needed.width = std::max(needed.width, inside.width + rules.padding.width());
    needed.height = std::max(needed.height, inside.height + rules.padding.height());
    if (rules.flow == Flow::Free)
      for (const auto& child : node.children()) {
        if (!child->layoutRules() || !child->visible()) continue;
        const LayoutRules& own = *child->layoutRules();
        const float sides = orZero(own.left) + orZero(own.right), ends = orZero(own.top) + orZero(own.bottom);
        const Size size = measure(*child, std::max(0.0f, limit - sides));
        needed.width = std::max(needed.width, size.width + sides);
        needed.height = std::max(needed.height, size.height + ends);
      }
    return needed;
  }

  /// A picture that keeps its shape takes its height from its width, or the other way round.
  static Size pictureSize(const Sprite& sprite, const LayoutRules& rules, float width, bool exact) {
    const Size own = sprite.picture() ? sprite.picture().size : sprite.size();
    if (!rules.keepsShape || own.width <= 0 || own.height <= 0) return own;
    if (exact) return {width, own.height * width / own.width};
    if (rules.height && !rules.height.share) return {own.width * rules.height.value / own.height, rules.height.value};
    return own;
  }

  // --- texts

  /// Breaks a text that is wider than the limit into lines. Returns the size that the text then needs.
  template <class Text>
  static Size wrap(Text& label, const LayoutRules& rules, float limit) {
    if constexpr (std::is_same_v<Text, Label>) label.setFit({});
    label.setWrapWidth(0);
    const Size size = label.textSize();
    if (size.width <= limit + kTolerance) return {std::ceil(size.width), size.height};
    if (rules.lines == 1) return {limit, size.height};
    label.setWrapWidth(limit);
    const Size wrapped = label.textSize();
    if constexpr (std::is_same_v<Text, Label>)
      if (rules.lines > 1) {
        const auto written = 1 + std::ranges::count(label.text(), '\n');
        const float line = size.height / static_cast<float>(written);
        return {limit, std::min(wrapped.height, line * static_cast<float>(rules.lines))};
      }
    return {std::min(limit, std::ceil(wrapped.width)), wrapped.height};
  }

  static void fitText(Label& label, const LayoutRules& rules, Size size) {
    wrap(label, rules, size.width);
    const bool limited = rules.height || rules.lines > 1;
    if (rules.lines == 1 || (limited && label.textSize().height > size.height + kTolerance)) label.setFit(size);
  }

  // --- rows, columns and grids

  static float gaps(const LayoutRules& rules, std::size_t count) {
    return count ? rules.gap * static_cast<float>(count - 1) : 0;
  }

  /// Where the first child stands, and the gap between the children.
  static std::pair<float, float> spread(Alignment align, float gap, float spare, std::size_t count) {
    if (align == Alignment::Spread && count > 1)
      return {0, gap + std::max(0.0f, spare) / static_cast<float>(count - 1)};
    return {std::max(0.0f, spare) * shareOf(align == Alignment::Spread ? Alignment::Center : align), gap};
  }

  /// True for a row (or column) with children that grow. It takes the whole width (or height) of its parent, because
  /// there would be no room for these children to share otherwise.
  static bool growsAlong(const Node& node, Flow flow) {
    return rulesOf(node).flow == flow && std::ranges::any_of(node.children(), [](const auto& child) {
             return child->visible() && !rulesOf(*child).free && rulesOf(*child).grow > 0;
           });
  }

  /// The height of a child in a parent with so much room. The child may ask for a share of that room.
  float heightIn(Node& node, float width, float room) const {
    const LayoutRules& rules = rulesOf(node);
    if (rules.height.share && rules.height && !sizedByCode(node)) return rules.height.of(room);
    return measure(node, width, true).height;
  }

  // --- rows

  /// True for nodes with a text that can be made narrower.
  static bool shrinks(const Node& node) {
    if (!node.layoutRules() || node.layoutRules()->width || sizedByCode(node)) return false;
    if (isText(node)) return true;
    return std::ranges::any_of(node.children(), [](const auto& child) { return shrinks(*child); });
  }

  /// Makes the texts of a row that is too long narrower until the row fits, the longest text first.
  static void shorten(std::vector<float>& widths, const std::vector<Node*>& line, float room) {
    std::vector<std::size_t> soft;
    for (std::size_t i = 0; i < line.size(); ++i)
      if (shrinks(*line[i]) && widths[i] > 0)
        soft.push_back(i);
      else
        room -= widths[i];
    std::ranges::sort(soft, [&](std::size_t a, std::size_t b) { return widths[a] < widths[b]; });
    room = std::max(0.0f, room);
    for (std::size_t i = 0; i < soft.size(); ++i) {
      widths[soft[i]] = std::min(widths[soft[i]], room / static_cast<float>(soft.size() - i));
      room -= widths[soft[i]];
    }
  }

  /// The widths of a row's children. Children that grow share the room that the others leave.
  std::vector<float> rowWidths(const LayoutRules& rules, const std::vector<Node*>& line, float room, bool exact) const {
    std::vector<float> widths;
    float taken = gaps(rules, line.size()), shares = 0;
    for (Node* child : line) {
      const float grow = exact ? rulesOf(*child).grow : 0;
      shares += grow;
      const float space = rulesOf(*child).space;
      widths.push_back(grow > 0 ? 0 : space >= 0 ? space : measure(*child, room).width);
      taken += widths.back();
    }
    if (taken > room + kTolerance) shorten(widths, line, room - gaps(rules, line.size()));
    if (shares > 0)
      for (std::size_t i = 0; i < line.size(); ++i)
        if (const float grow = rulesOf(*line[i]).grow; grow > 0)
          widths[i] = std::max(0.0f, room - taken) * grow / shares;
    return widths;
  }

  Size measureRow(const LayoutRules& rules, const std::vector<Node*>& line, float room, bool exact) const {
    Size needed{gaps(rules, line.size()), 0};
    const std::vector<float> widths = rowWidths(rules, line, room, exact);
    for (std::size_t i = 0; i < line.size(); ++i) {
      needed.width += widths[i];
      needed.height = std::max(needed.height, measure(*line[i], widths[i], true).height);
    }
    return needed;
  }

  void placeRow(const LayoutRules& rules, const std::vector<Node*>& line, Size size) const {
    const float room = size.width - rules.padding.width(), height = size.height - rules.padding.height();
    const std::vector<float> widths = rowWidths(rules, line, room, true);
    float spare = room - gaps(rules, line.size());
    for (const float width : widths) spare -= width;
    auto [x, gap] = spread(rules.alignX, rules.gap, spare, line.size());
    for (std::size_t i = 0; i < line.size(); ++i) {
      const Alignment align = alignmentOf(*line[i], rules.alignY);
      const bool whole = align == Alignment::Fill || (growsAlong(*line[i], Flow::Column) && !rulesOf(*line[i]).height);
      const float own = whole ? height : heightIn(*line[i], widths[i], height);
      const float y = (height - own) * (1 - shareOf(align));
      put(*line[i], {rules.padding.left + x, rules.padding.bottom + y, widths[i], own}, Alignment::Start);
      x += widths[i] + gap;
    }
  }

  // --- columns

  float columnWidth(const LayoutRules& rules, Node& child, float room) const {
    if (rulesOf(child).width || sizedByCode(child)) return std::min(room, measure(child, room).width);
    if (alignmentOf(child, rules.alignX) == Alignment::Fill || growsAlong(child, Flow::Row)) return room;
    return std::min(room, measure(child, room).width);
  }

  Size measureColumn(const LayoutRules& rules, const std::vector<Node*>& line, float room, bool exact) const {
    if (!exact) {
      float widest = 0;
      for (Node* child : line) widest = std::max(widest, measure(*child, room).width);
      room = std::min(room, widest);
    }
    Size needed{room, gaps(rules, line.size())};
    for (Node* child : line) {
      const float space = rulesOf(*child).space;
      needed.height += space >= 0 ? space : measure(*child, columnWidth(rules, *child, room), true).height;
    }
    return needed;
  }

  void placeColumn(const LayoutRules& rules, const std::vector<Node*>& line, Size size) const {
    const float room = size.width - rules.padding.width(), height = size.height - rules.padding.height();
    std::vector<Size> sizes;
    float spare = height - gaps(rules, line.size()), shares = 0;
    for (Node* child : line) {
      const float width = columnWidth(rules, *child, room);
      const float grow = rulesOf(*child).grow;
      const float space = rulesOf(*child).space;
      sizes.push_back({width, grow > 0 ? 0 : space >= 0 ? space : heightIn(*child, width, height)});
      spare -= sizes.back().height;
      shares += grow;
    }
    if (shares > 0) {
      for (std::size_t i = 0; i < line.size(); ++i)
        if (const float grow = rulesOf(*line[i]).grow; grow > 0)
          sizes[i].height = std::max(0.0f, spare) * grow / shares;
      spare = 0;
    }
    auto [y, gap] = spread(rules.alignY, rules.gap, spare, line.size());
    for (std::size_t i = 0; i < line.size(); ++i) {
      const Alignment align = alignmentOf(*line[i], rules.alignX);
      const float x = (room - sizes[i].width) * shareOf(align);
      put(*line[i],
          {rules.padding.left + x, size.height - rules.padding.top - y - sizes[i].height, sizes[i].width,
           sizes[i].height},
          align);
      y += sizes[i].height + gap;
    }
  }

  // --- grids

  struct Cells {
    std::size_t columns = 1;
    Size cell;
  };

  Cells cells(const LayoutRules& rules, const std::vector<Node*>& line, float room) const {
    Cells cells;
    for (Node* child : line) cells.cell.width = std::max(cells.cell.width, measure(*child, room).width);
    cells.columns = static_cast<std::size_t>(rules.columns);
    // Without a number of columns there are as many as fit.
    if (rules.columns <= 0)
      cells.columns = static_cast<std::size_t>(
          std::clamp((room + rules.gap + kTolerance) / std::max(1.0f, cells.cell.width + rules.gap), 1.0f, 1000.0f));
    const bool fills = rules.alignX == Alignment::Fill && isLimited(room);
    // Columns in which nothing stands need no room, unless the cells fill the whole width.
    const std::size_t across = fills ? cells.columns : std::min(cells.columns, std::max<std::size_t>(1, line.size()));
    const float share = (room - gaps(rules, across)) / static_cast<float>(across);
    cells.cell.width = fills ? share : std::min(cells.cell.width, share);
    for (Node* child : line)
      cells.cell.height = std::max(cells.cell.height, measure(*child, cells.cell.width, true).height);
    return cells;
  }

  Size measureGrid(const LayoutRules& rules, const std::vector<Node*>& line, float room) const {
    const Cells grid = cells(rules, line, room);
    const std::size_t across = std::min(grid.columns, line.size());
    const std::size_t rows = (line.size() + grid.columns - 1) / grid.columns;
    return {grid.cell.width * static_cast<float>(across) + gaps(rules, across),
            grid.cell.height * static_cast<float>(rows) + gaps(rules, rows)};
  }

  void placeGrid(const LayoutRules& rules, const std::vector<Node*>& line, Size size) const {
    if (line.empty()) return;
    const float room = size.width - rules.padding.width(), height = size.height - rules.padding.height();
    const Cells grid = cells(rules, line, room);
    const std::size_t across = std::min(grid.columns, line.size()),
                      rows = (line.size() + grid.columns - 1) / grid.columns;
    const float usedX = grid.cell.width * static_cast<float>(across) + gaps(rules, across);
    const float usedY = grid.cell.height * static_cast<float>(rows) + gaps(rules, rows);
    const auto [left, gapX] = spread(rules.alignX, rules.gap, room - usedX, across);
    const auto [top, gapY] = spread(rules.alignY, rules.gap, height - usedY, rows);
    for (std::size_t i = 0; i < line.size(); ++i) {
      const float x = left + static_cast<float>(i % grid.columns) * (grid.cell.width + gapX);
      const float y = top + static_cast<float>(i / grid.columns) * (grid.cell.height + gapY);
      Size own = grid.cell;
      if (rules.alignX != Alignment::Fill) own.width = std::min(own.width, measure(*line[i], own.width).width);
      if (rules.alignY != Alignment::Fill) own.height = heightIn(*line[i], own.width, own.height);
      put(*line[i],
          {rules.padding.left + x + (grid.cell.width - own.width) / 2,
           size.height - rules.padding.top - y - grid.cell.height + (grid.cell.height - own.height) / 2, own.width,
           own.height},
          Alignment::Center);
    }
  }

  // --- by edges

  void placeFreely(Node& child, Size parent) const {
    const LayoutRules& rules = *child.layoutRules();
    const float sides = orZero(rules.left) + orZero(rules.right), ends = orZero(rules.top) + orZero(rules.bottom);
    const bool wide = !rules.width && !sizedByCode(child) && (rules.fill || (isSet(rules.left) && isSet(rules.right)));
    const bool high = !rules.height && !sizedByCode(child) && (rules.fill || (isSet(rules.top) && isSet(rules.bottom)));
    // A parent without a size, such as a slot of a clip, doesn't limit how large its children are.
    const float room = rules.endless || parent == Size{} ? kUnlimited : std::max(0.0f, parent.width - sides);
    const float width = wide ? parent.width - sides : measure(child, room).width;
    const float height = high ? parent.height - ends : heightIn(child, width, parent.height);
    Vec2 at{(parent.width - sides - width) * rules.at.x + orZero(rules.left),
            (parent.height - ends - height) * rules.at.y + orZero(rules.bottom)};
    if (isSet(rules.left) != isSet(rules.right))
      at.x = isSet(rules.left) ? rules.left : parent.width - rules.right - width;
    if (isSet(rules.bottom) != isSet(rules.top))
      at.y = isSet(rules.bottom) ? rules.bottom : parent.height - rules.top - height;
    if (isSet(rules.point.x)) at = {rules.point.x - width / 2, rules.point.y - height / 2};
    Alignment textAlign = rules.at.x < 0.25f   ? Alignment::Start
                          : rules.at.x > 0.75f ? Alignment::End
                                               : Alignment::Center;
    if (isSet(rules.left) != isSet(rules.right)) textAlign = isSet(rules.left) ? Alignment::Start : Alignment::End;
    put(child, {at.x + rules.shift.x, at.y + rules.shift.y, width, height}, textAlign, false);
  }

  /// `textAlign` is the side on which a text stays put when it becomes longer before the next layout. Children of rows,
  /// columns and grids are `inLine`: they are placed even when code has moved them.
  void put(Node& child, Rect box, Alignment textAlign, bool inLine = true) const {
    const float scale = child.layoutRules() ? child.layoutRules()->scale : 1;
    if (isText(child)) {
      place(child, {box.width / scale, box.height / scale});
      const Alignment own = rulesOf(child).alignX;
      const float share = shareOf(own == Alignment::Unset ? textAlign : own);
      const Align lines = share == 0 ? Align::Left : share == 1 ? Align::Right : Align::Center;
      if (auto* label = as<Label>(child))
        label->setAlign(lines);
      else
        static_cast<RichText&>(child).setAlign(lines);
      child.setAnchor({share, 0.5f});
      child.setLaidPosition({box.x + share * box.width, box.y + box.height / 2}, inLine);
      return;
    }
    if (child.layoutRules()) place(child, {box.width / scale, box.height / scale});
    child.setLaidPosition({box.x + child.anchor().x * box.width, box.y + child.anchor().y * box.height}, inLine);
  }
};

}  // namespace

void adjustLayout(Node& node) {
  const Node::LayoutPause pause;
  const Arranger arranger;
  Size size = node.size();
  if (!node.isSizedByCode()) size = arranger.measure(node, kUnlimited);
  const float scale = node.layoutRules() ? node.layoutRules()->scale : 1;
  arranger.place(node, node.isSizedByCode() ? size : Size{size.width / scale, size.height / scale});
}

void adjustLayoutAround(Node& node) {
  Node* outermost = &node;
  while (outermost->parent() && outermost->parent()->layoutRules()) outermost = outermost->parent();
  adjustLayout(*outermost);
}

void placeAt(Node& node, Vec2 point) {
  auto rules =
      node.layoutRules() ? std::make_shared<LayoutRules>(*node.layoutRules()) : std::make_shared<LayoutRules>();
  rules->point = point;
  rules->shift = {};
  rules->left = rules->right = rules->top = rules->bottom = LayoutRules::kNone;
  node.setLayoutRules(std::move(rules));
}

}  // namespace qel
