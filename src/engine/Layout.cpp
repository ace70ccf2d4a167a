/*
 * Builds trees of nodes from layouts written in JSON. loadLayout() gets the parsed file from a
 * cache and hands it to buildLayout(), whose LayoutReader goes through it from the root down: each
 * object becomes a node with rules for its place, then looks, then children. The positions are
 * worked out once at the end, when the whole tree stands. Mistakes inside a layout are logged and
 * reading goes on, while a file that is missing or can't be parsed throws. The cache, the text
 * lookup and the count of nested loads are shared by all callers.
 */
#include "engine/Layout.h"

#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#include <unordered_map>

#include "common/File.h"
#include "common/Json.h"
#include "common/Log.h"
#include "engine/LayoutKinds.h"
#include "engine/LayoutRules.h"
#include "engine/widgets/Button.h"

namespace qel {
namespace {

using Alignment = LayoutRules::Alignment;
using Flow = LayoutRules::Flow;

// Members that are accepted for every kind of node. One that is read below but not listed here,
// nor among the members of its kind, brings a warning from reportUnknown().
constexpr std::string_view kCommonMembers[] = {
    "name",   "children", "row",   "column", "grid",    "templates", "columns",  "gap",    "padding",
    "align",  "grow",     "self",  "at",     "left",    "right",     "top",      "bottom", "shift",
    "width",  "height",   "size",  "hidden", "opacity", "scale",     "turn",     "z",      "tag",
    "mirror", "gray",     "touch", "costly", "anchor",  "clip",      "property", "#"};

// Created at the first call, so it can be set and asked at any time, even while other static
// objects are still being made.
std::function<std::string(std::string_view)>& textLookup() {
  static std::function<std::string(std::string_view)> lookup;
  return lookup;
}

bool contains(std::string_view words, std::string_view word) { return LayoutWords(words).has(word); }

// "50%" gives 0.5 and true, since strtof stops at the sign; 50 gives 50 and false. Negative
// lengths become 0, and null gives a default Length.
LayoutRules::Length readLength(const Value& value) {
  if (value.isNull()) return {};
  const std::string text = value.text();
  if (text.ends_with('%')) return {std::clamp(std::strtof(text.c_str(), nullptr) / 100, 0.0f, 100.0f), true};
  return {std::max(0.0f, layoutNumber(value)), false};
}

/// "top left" as shares of the room that is left over.
Vec2 readCorner(std::string_view words) {
  // y counts upwards, so "top left" is {0, 1}. A direction without a word is centred: "top" alone
  // is {0.5, 1}.
  const LayoutWords all(words);
  return {all.has("left")    ? 0.0f
          : all.has("right") ? 1.0f
                             : 0.5f,
          all.has("bottom") ? 0.0f
          : all.has("top")  ? 1.0f
                            : 0.5f};
}

/// Reads [x, y]; a single number stands for both.
Vec2 readPair(const Value& value) {
  if (!value.isList()) return {layoutNumber(value), layoutNumber(value)};
  return {layoutNumber(value.at(0)), layoutNumber(value.at(1))};
}

// Reads one layout. The origin goes into its warnings and is stored in the root node.
class LayoutReader {
 public:
  explicit LayoutReader(std::string_view origin) : _origin(origin) {}

  /// A named node gets a root around it, so that code finds it by its name.
  std::unique_ptr<Node> readRoot(const Value& description, Surface surface) {
    // The layout is adjusted once, when all nodes are there.
    const Node::LayoutPause pause;
    std::unique_ptr<Node> node = read(description, surface);
    // An unnamed node serves as the root itself. The added root gets empty rules.
    if (!node->name().empty()) {
      auto root = std::make_unique<Node>();
      root->setLayoutRules(std::make_shared<LayoutRules>());
      root->add(std::move(node));
      node = std::move(root);
    }
    // Comes after reading, so it overrides an anchor that the layout gives its outermost node.
    node->setAnchor({0, 0});
    node->setOrigin(_origin);
    adjustLayout(*node);
    return node;
  }

 private:
  template <class... Args>
  void complain(std::string_view format, const Args&... args) const {
    Log("layout").warn("{}: " + std::string(format), _origin, args...);
  }

  // The order matters: the kind gets the rules while it makes the node and may change them, and
  // the looks come afterwards, so that the layout has the last word over what the kind has set.
  // Children are read last, into the node that the kind names for them.
  std::unique_ptr<Node> read(const Value& description, Surface surface) {
    // An empty node takes its place, so the rest of the layout still appears.
    if (!description.isMap()) {
      complain("a node must be an object, not \"{}\"", description.text());
      return std::make_unique<Node>();
    }
    const EngineLayoutKind* kind = nullptr;
    std::string_view kindName;
    std::string name = description["name"].text();
    // The first member that names a kind decides. `kind` is null again after every other member,
    // so it is null if none fits. The text of that member also serves as the name when there is no
    // "name", except for "use".
    for (const auto& [key, value] : description.members()) {
      if (!(kind = findEngineLayoutKind(key))) continue;
      kindName = key;
      if (name.empty() && value.isText() && key != "use") name = value.text();
      break;
    }
    auto rules = std::make_shared<LayoutRules>();
    readRules(description, *rules);
    std::unique_ptr<Node> node = kind ? kind->make(description, surface, *rules) : std::make_unique<Node>();
    if (!name.empty()) node->setName(name);
    reportUnknown(description, kindName, kind);
    readLooks(description, *rules, *node);
    // Children may belong in a part of the node instead of the node itself. The rules still go to
    // the outer one.
    Node& inside = kind && kind->inside ? kind->inside(*node, *rules) : *node;
    node->setLayoutRules(rules);
    if (!kind || !kind->keepsSize) node->setSizedByCode(false);
    readChildren(description, inside, surfaceOn(*node, surface));
    return node;
  }

  // Tells the children what they lie on. Buttons and panels with a look have a surface of their
  // own; other nodes pass on the one around them, including a panel without a look.
  static Surface surfaceOn(const Node& node, Surface around) {
    if (const auto* button = dynamic_cast<const Button*>(&node)) return button->surface();
    const auto* panel = dynamic_cast<const Panel*>(&node);
    return panel && !panel->look().empty() ? panel->surface() : around;
  }

  // A second member that names a kind is reported here too, unless the first kind knows it.
  void reportUnknown(const Value& description, std::string_view kindName, const EngineLayoutKind* kind) const {
    for (const auto& [key, value] : description.members()) {
      const bool common =
          std::find(std::begin(kCommonMembers), std::end(kCommonMembers), key) != std::end(kCommonMembers);
      if (!common && key != kindName && !(kind && contains(kind->members, key)))
        complain("\"{}\" means nothing for {} \"{}\"", key, kindName.empty() ? "node" : kindName,
                 description[kindName].text());
    }
  }

  void readRules(const Value& from, LayoutRules& rules) const {
    const Value* children = nullptr;
    // If several are given, row wins over column and column over grid.
    if ((children = from.find("row")))
      rules.flow = Flow::Row;
    else if ((children = from.find("column")))
      rules.flow = Flow::Column;
    else if ((children = from.find("grid")))
      rules.flow = Flow::Grid;
    if (children && !children->isList()) complain("A row, column or grid needs a list of children, if only []");
    // An empty list is meaningful: `"row": []` marks a node whose children are added later.
    rules.takesAdded = children && children->empty();
    // "fit" becomes 0; a number is at least 1, so 0 can't be mistaken for "fit".
    rules.columns = from["columns"].text() == "fit" ? 0 : std::max(1, layoutInteger(from["columns"], 4));
    rules.gap = layoutNumber(from["gap"], rules.gap);
    // One number serves all four sides, and [10, 5] gives {10, 5, 10, 5}. Only a list of exactly
    // four sets right and bottom separately.
    if (const Value* padding = from.find("padding")) {
      const Vec2 pair = readPair(*padding);
      rules.padding = {pair.x, pair.y, pair.x, pair.y};
      if (padding->size() == 4) {
        rules.padding.right = layoutNumber(padding->at(2));
        rules.padding.bottom = layoutNumber(padding->at(3));
      }
      rules.paddingSet = true;
    }
    const std::string align = from["align"].text();
    const LayoutWords words(align);
    rules.alignX = words.has("left") ? Alignment::Start : words.has("right") ? Alignment::End : Alignment::Center;
    rules.alignY = words.has("top") ? Alignment::Start : words.has("bottom") ? Alignment::End : Alignment::Center;
    // "fill" works across the flow and "spread" along it: in a row, fill sets the vertical
    // alignment and spread the horizontal one. They come after the plain words and so override
    // them.
    if (words.has("fill")) (rules.flow == Flow::Row ? rules.alignY : rules.alignX) = Alignment::Fill;
    if (words.has("spread")) (rules.flow == Flow::Column ? rules.alignY : rules.alignX) = Alignment::Spread;

    // Read before "width" and "height", so that either can replace its half of the size.
    if (const Value* size = from.find("size")) {
      rules.width = readLength(size->isList() ? size->at(0) : *size);
      rules.height = readLength(size->isList() ? size->at(1) : *size);
    }
    if (from.contains("width")) rules.width = readLength(from["width"]);
    if (from.contains("height")) rules.height = readLength(from["height"]);
    rules.grow = std::max(0.0f, layoutNumber(from["grow"], 0));
    // Kept above 0. readLooks() gives the node this same value, so that the layout and the node
    // agree.
    rules.scale = std::max(0.01f, layoutNumber(from["scale"], 1));
    const std::string self = from["self"].text();
    // Any other word leaves the alignment as it was.
    if (self == "left" || self == "top") rules.selfAlign = Alignment::Start;
    if (self == "right" || self == "bottom") rules.selfAlign = Alignment::End;
    if (self == "center") rules.selfAlign = Alignment::Center;
    if (self == "fill") rules.selfAlign = Alignment::Fill;

    // "at" and the four edges take a node out of the flow. "at" is either a point, [x, y], or
    // words such as "top left". "fill" holds no such word, so it also centres the node.
    if (const Value* at = from.find("at")) {
      rules.free = true;
      if (at->isList()) {
        rules.point = readPair(*at);
      } else {
        rules.at = readCorner(at->view());
        rules.fill = at->view() == "fill";
      }
    }
    // An edge counts as soon as it is named: `"left": 0` is not the same as no "left".
    for (const auto& [key, edge] :
         {std::pair{"left", &rules.left}, {"right", &rules.right}, {"top", &rules.top}, {"bottom", &rules.bottom}})
      if (from.contains(key)) {
        *edge = layoutNumber(from[key], 0);
        rules.free = true;
      }
    rules.shift = readPair(from["shift"]);
  }

  // Nearly all looks are set only when the layout names them, so those that the kind chose
  // survive. Clipping is the exception: a panel gets it from "clip" in any case.
  static void readLooks(const Value& from, const LayoutRules& rules, Node& node) {
    if (from["hidden"].boolean()) node.setVisible(false);
    if (from.contains("opacity")) node.setOpacity(layoutNumber(from["opacity"], 255));
    if (from.contains("scale")) node.setScale(rules.scale);
    if (from.contains("turn")) node.setRotation(layoutNumber(from["turn"], 0));
    if (from.contains("z")) node.setZ(from["z"].asInt());
    if (from.contains("tag")) node.setTag(from["tag"].asInt());
    if (from["mirror"].boolean()) node.setFlippedX(true);
    if (from["gray"].boolean()) node.setGray(true);
    if (from.contains("touch")) node.setTouchable(from["touch"].boolean(true));
    if (from["costly"].boolean()) node.setCostly(true);
    if (from.contains("anchor")) node.setAnchor(readPair(from["anchor"]));
    if (from.contains("property")) node.setCustomProperty(from["property"].text());
    if (auto* panel = dynamic_cast<Panel*>(&node)) panel->setClipping(from["clip"].boolean());
  }

  void readChildren(const Value& from, Node& parent, Surface surface) {
    // The lists are read in this fixed order, which is also the order of adding. Only one of them
    // sets the flow, but the children of all are added.
    for (const char* key : {"row", "column", "grid", "children"})
      for (const Value& child : from[key].items()) {
        auto node = read(child, surface);
        // Taken before the call below, where the node may already have been moved when z is asked
        // for.
        const int z = node->z();
        // The file has a child with the name of the button's caption. Code that asks for it must not find the caption.
        if (auto* button = dynamic_cast<Button*>(&parent); button && node->name() == "name")
          button->caption().setName("");
        parent.add(std::move(node), z);
      }
    if (from["templates"].empty()) return;
    // Templates are visible nodes inside an invisible one: found like any other, and a copy shows at once.
    auto holder = std::make_unique<Node>();
    holder->setVisible(false);
    // Each template is adjusted by itself, since the holder has no rules that would arrange it.
    for (const Value& child : from["templates"].items()) adjustLayout(holder->add(read(child, surface)));
    parent.add(std::move(holder));
  }

  std::string _origin;
};

/// "asset/ui/BagView.csb" is BagView.json, in the folder of whichever feature.
std::string fileOf(std::string_view asset) {
  // Without a "/" rfind returns npos, and npos + 1 is 0.
  asset.remove_prefix(asset.rfind('/') + 1);
  // Only these two endings are removed; a name with another dot in it stays whole.
  if (asset.ends_with(".csb") || asset.ends_with(".json")) asset = asset.substr(0, asset.rfind('.'));
  return findDataFile("asset/ui", std::string(asset) + ".json");
}

/// The content of a layout file. It is read once, because screens open again and lists copy it for every cell.
const Value& description(std::string_view asset) {
  // The map keeps its values in place when it grows. That is needed because a layout may load
  // others while its own content is still being read.
  static std::unordered_map<std::string, Value> known;
  Value& content = known[std::string(asset)];
  // A load that failed leaves a null entry, so the next call tries again.
  if (!content.isNull()) return content;
  const std::string file = fileOf(asset);
  const auto written = file.empty() ? std::nullopt : readFile(file);
  // Always throws, so the lines after each check can count on what was checked.
  const auto fail = [asset](const std::string& why) { throw std::runtime_error(std::string(asset) + ": " + why); };
  if (!written) fail("there is no such layout");
  JsonResult result = parseJson(*written);
  if (!result) fail(result.error);
  if (!result.value.isMap()) fail("a layout must be an object");
  return content = std::move(result.value);
}

}  // namespace

// Without a lookup the key itself is shown. An empty key is never looked up.
std::string layoutText(const Value& text) {
  const std::string key = text.text();
  return textLookup() && !key.empty() ? textLookup()(key) : key;
}

// Only looks for the file; one that can't be parsed counts as well.
bool hasLayout(std::string_view asset) { return !fileOf(asset).empty(); }

// The depth counts loads that run inside one another. Files that include each other in a circle
// would go on until the stack is full; the 17th nested load throws instead. Deeper takes its count
// back on exceptions too, so a failed load doesn't bring later ones closer to the limit.
std::unique_ptr<Node> loadLayout(std::string_view asset, Surface surface) {
  static int depth = 0;
  const struct Deeper {
    Deeper() { ++depth; }
    ~Deeper() { --depth; }
  } deeper;
  if (depth > 16) throw std::runtime_error(std::string(asset) + ": includes itself");
  return buildLayout(description(asset), asset, surface);
}

// Needs no file; `origin` only says where the description comes from.
std::unique_ptr<Node> buildLayout(const Value& description, std::string_view origin, Surface surface) {
  return LayoutReader(origin).readRoot(description, surface);
}

// An empty function switches the lookup off again.
void setLayoutTexts(std::function<std::string(std::string_view key)> lookup) { textLookup() = std::move(lookup); }

}  // namespace qel
