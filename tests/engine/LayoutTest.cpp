/*
 * Builds layouts from short JSON texts, shows them on a stage and checks where their nodes end up
 * in world coordinates, in which y grows upwards. Tests of the fixture usually go through open(),
 * which parses, builds and runs a frame, and then read rectangles with area(). What a test changes
 * afterwards shows in the rectangles once the stage has stepped again. Log lines are collected
 * meanwhile, so that a test can demand silence or a certain number of complaints. The tests named
 * Assets need no stage: they read the real layout and clip files and check rules that hold across
 * them.
 */
#include "engine/Layout.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <map>

#include "common/File.h"
#include "common/Json.h"
#include "common/Log.h"
#include "engine/Figure.h"
#include "engine/LayoutRules.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/TableView.h"
#include "support/LayoutFaults.h"

namespace qel {
namespace {

class LayoutTest : public testing::Test {
 protected:
  // The sink is shared by the whole program and holds a pointer to this fixture. The destructor
  // therefore has to take it away before `lines` is gone, or the next message would be written
  // into freed memory.
  LayoutTest() {
    Log::setSink([this](LogLevel, std::string_view, std::string_view line) { lines.push_back(std::string(line)); });
  }
  ~LayoutTest() override { Log::setSink({}); }

  /// Builds a layout and shows it on the stage in the size of a view.
  Node& open(std::string_view json) {
    const JsonResult result = parseJson(json);
    EXPECT_TRUE(result) << result.error;
    // The stage owns the view, so the reference stays valid after the return. Views add up on the
    // stage when a test calls open() repeatedly; the tests with loops remove theirs at the end of
    // each round.
    Node& view = stage.root().add(buildLayout(result.value, "test"));
    view.setSize({1136, 640});
    // The layout gets one frame to place its nodes in the size just set. Rectangles read before
    // that needn't be right.
    stage.step(0.03f);
    return view;
  }
  static Rect area(Node& view, std::string_view path) { return view.child(path).worldBounds(); }

  Stage stage;
  // Messages of every level land here, since the sink ignores the level.
  std::vector<std::string> lines;
};

// The keys "at" and "shift" take btn_close out of the column, so it neither adds to the height of
// the card nor moves the other rows.
constexpr const char* kPopup = R"({"card": "main", "look": "lit", "width": 500, "column": [
  {"label": "title", "text": "Sell this prop?", "style": "title"},
  {"label": "note", "text": "Tarvik will ask about it."},
  {"row": [{"button": "btn_keep", "text": "Keep", "grow": 1}, {"button": "btn_sell", "text": "Sell", "grow": 1}]},
  {"button": "btn_close", "look": "close", "at": "top right", "shift": [10, 10]}
]})";

TEST_F(LayoutTest, APopupIsCentredAndItsButtonsShareItsWidth) {
  Node& view = open(kPopup);
  const Rect main = area(view, "main"), keep = area(view, "main.btn_keep"), sell = area(view, "main.btn_sell");
  // The middle of the view is 1136 / 2 = 568 and 640 / 2 = 320.
  EXPECT_NEAR(main.center().x, 568, 0.6f);
  EXPECT_NEAR(main.center().y, 320, 0.6f);
  EXPECT_FLOAT_EQ(main.width, 500);
  EXPECT_FLOAT_EQ(keep.width, sell.width);
  // The card keeps 24 free on either side, which leaves 500 - 48 = 452. With a gap of 12 between
  // them, each button is (452 - 12) / 2 = 220 wide.
  EXPECT_NEAR(keep.x, main.x + 24, 0.1f);
  EXPECT_NEAR(sell.right(), main.right() - 24, 0.1f);
  EXPECT_NEAR(sell.x - keep.right(), 12, 0.1f);
  EXPECT_NEAR(keep.y, main.y + 24, 0.1f) << "the card is as high as its content";
  EXPECT_NEAR(area(view, "main.btn_close").right(), main.right() + 10, 0.1f)
      << "the button stands over the corner, not in the column";
  EXPECT_TRUE(lines.empty()) << lines.front();
}

TEST_F(LayoutTest, ALayoutAdjustsItselfWhenTextsOrVisibilityChange) {
  Node& view = open(kPopup);
  const Rect before = area(view, "main");
  view.child<Label>("main.note")
      .setText(
          "Tarvik will ask about it, and so will everybody else who ever saw him on stage with it, which is a long "
          "list.");
  view.child("main.btn_keep").setVisible(false);
  stage.step(0.03f);
  const Rect after = area(view, "main"), note = area(view, "main.note");
  EXPECT_GT(after.height, before.height + 20) << "the text wraps and the card grows";
  // 452 is the width inside the card, plus half a unit for rounding.
  EXPECT_LE(note.width, 452.5f);
  EXPECT_NEAR(after.center().y, 320, 0.6f);
  // Without its neighbour there is no gap either, so the button grows from 220 to the full 452.
  EXPECT_NEAR(area(view, "main.btn_sell").width, 452, 0.1f) << "a hidden button takes no room";
}

TEST_F(LayoutTest, TextsBecomeNarrowerInARowThatIsTooLong) {
  Node& view = open(R"({"panel": "main", "width": 300, "row": [
    {"icon": "icon"}, {"label": "long", "text": "A rather long name of a thing nobody needs"}, {"label": "short", "text": "5"}]})");
  // The icon keeps its size and the long label gives way, so that the row of 300 still holds the
  // short label at its end.
  EXPECT_NEAR(area(view, "main.icon").width, 40, 0.1f);
  EXPECT_GE(area(view, "main.icon").x, area(view, "main").x - 0.1f);
  EXPECT_LE(area(view, "main.short").right(), area(view, "main").right() + 0.6f);
  EXPECT_LE(area(view, "main.long").right(), area(view, "main.short").x);
}

TEST_F(LayoutTest, NodesKeepTheirDistanceFromEdgesWhenTheWindowChanges) {
  Node& view = open(R"({"children": [
    {"panel": "bar", "left": 20, "right": 30, "top": 10, "height": 50},
    {"panel": "half", "at": "bottom left", "size": ["50%", "25%"]},
    {"panel": "point", "at": [100, 200], "size": 40},
    {"panel": "moved", "at": "top right", "size": 40}]})");
  // The width is 1136 - 20 - 30 = 1086. The distance "top" counts from the upper edge, so the
  // lower edge of the bar is at 640 - 10 - 50 = 580.
  EXPECT_EQ(area(view, "bar"), (Rect{20, 580, 1086, 50}));
  // A position set by code replaces the rule "at" of the layout. Otherwise the new size of the
  // view would send the node back to its corner.
  view.child("moved").setPosition(500, 500);
  view.setSize({1386, 640});
  stage.step(0.03f);
  EXPECT_EQ(area(view, "bar"), (Rect{20, 580, 1336, 50}));
  // Shares follow the new size: 50% of 1386 is 693 and 25% of 640 is 160.
  EXPECT_EQ(area(view, "half"), (Rect{0, 0, 693, 160}));
  // A point given in "at" is where the middle of the node goes: 100 - 20 = 80 and 200 - 20 = 180.
  EXPECT_EQ(area(view, "point"), (Rect{80, 180, 40, 40}));
  EXPECT_EQ(area(view, "moved"), (Rect{480, 480, 40, 40})) << "what code moved stays";
}

TEST_F(LayoutTest, CodeFillsAnEmptyGridFromATemplate) {
  Node& view = open(R"({"card": "main", "width": 448, "grid": [], "columns": 3, "gap": 10, "templates": [
    {"panel": "cell_template", "size": 100, "children": [{"label": "name", "text": "x"}]}]})");
  for (int i = 0; i < 4; ++i) {
    // clone() hands over a node that belongs to no parent yet. It needs a name of its own, because
    // the paths below look it up by that name.
    auto cell = view.child("cell_template").clone();
    cell->setName("cell" + std::to_string(i));
    view.child("main").add(std::move(cell));
  }
  stage.step(0.03f);
  const Rect main = area(view, "main"), first = area(view, "main.cell0"), last = area(view, "main.cell3");
  EXPECT_TRUE(view.child("main.cell0.name").shown());
  // Four cells in three columns make two lines of 100 with a gap of 10, and the card adds 24 above
  // and below: 258.
  EXPECT_NEAR(main.height, 2 * 100 + 10 + 48, 0.1f);
  // The fourth cell begins the second line, right below the first cell.
  EXPECT_NEAR(last.x, first.x, 0.1f);
  EXPECT_NEAR(first.y - last.top(), 10, 0.1f);
  // Three columns take 320 of the 400 inside the card. The second cell stands in the middle of the
  // card, so the columns are centred as a block.
  EXPECT_NEAR(area(view, "main.cell1").center().x, main.center().x, 0.6f);
}

TEST_F(LayoutTest, FewCellsOfAShortListStandInItsMiddle) {
  Node& view = open(R"({"card": "main", "width": 500, "column": [
    {"table": "list", "most": 200, "columns": 4, "gap": 10, "templates": [{"panel": "", "size": [90, 50]}]}]})");
  auto& list = view.child<TableView>("main.list");
  // Returns the middle between the left edge of the first cell and the right edge of the last. The
  // cells of a list count from 1. The three frames let list and card settle before anything is
  // measured.
  const auto middleWith = [&](std::size_t cells) {
    list.show(cells, [](Node&, int) {});
    for (int frame = 0; frame < 3; ++frame) stage.step(0.03f);
    return (list.cell(1)->worldBounds().x + list.cell(static_cast<int>(cells))->worldBounds().right()) / 2;
  };
  const float middle = area(view, "main").center().x;
  for (const std::size_t cells : {1, 3, 4}) EXPECT_NEAR(middleWith(cells), middle, 0.6f) << cells;
  // With four columns, the fifth cell stands under the first, so the result is the middle of the
  // first column.
  EXPECT_LT(middleWith(5), middle) << "a second line begins at the left";
}

TEST_F(LayoutTest, TheLastLineOfGrowingCellsStandsInTheMiddle) {
  Node& view = open(R"({"panel": "main", "size": [500, 220], "children": [
    {"table": "list", "at": "fill", "columns": 3, "gap": 10, "templates": [{"panel": "", "grow": 1, "size": [90, 80]}]}]})");
  auto& list = view.child<TableView>("main.list");
  list.show(5, [](Node&, int) {});
  for (int frame = 0; frame < 3; ++frame) stage.step(0.03f);
  const float middle = area(view, "main").center().x;
  EXPECT_NEAR(list.cell(2)->worldBounds().center().x, middle, 0.6f);
  // Five cells in three columns leave the fourth and fifth for the last line. As a pair they are
  // centred, not lined up with the columns above.
  EXPECT_NEAR((list.cell(4)->worldBounds().x + list.cell(5)->worldBounds().right()) / 2, middle, 0.6f);
}

TEST_F(LayoutTest, GrowingCellsFillTheViewWithWholeCells) {
  for (const float width : {500.0f, 640.0f, 90.0f}) {
    Node& view = open(R"({"panel": "main", "size": [)" + std::to_string(width) + R"(, 100], "children": [
      {"table": "list", "toward": "right", "at": "fill", "gap": 10, "templates": [
        {"panel": "", "grow": 1, "size": [100, 50]}]}]})");
    auto& list = view.child<TableView>("main.list");
    list.show(30, [](Node&, int) {});
    for (int frame = 0; frame < 3; ++frame) stage.step(0.03f);
    list.showRow(30, false);
    // A view that holds n whole cells has width = n * cell + (n - 1) * 10, so n = (width + 10) /
    // (cell + 10). Four cells of 117.5 fill 500, for example: 510 / 127.5 = 4. A result that isn't
    // whole means that a cell is cut off at the edge.
    const float cell = list.cell(30)->size().width, fit = (width + 10) / (cell + 10);
    EXPECT_NEAR(fit, std::round(fit), 0.01f) << width;
    EXPECT_NEAR(list.cell(30)->worldBounds().right(), list.worldBounds().right(), 0.1f) << width;
    view.remove();
  }
}

TEST_F(LayoutTest, ACardIsAsHighAsTheRowsOfItsList) {
  // Both kinds of list must behave alike: a table that makes cells from a template, and a
  // scrolling list that code fills with nodes.
  for (const char* list :
       {R"({"table": "list", "most": 200, "gap": 0, "templates": [{"panel": "row", "size": [300, 50]}]})",
        R"({"list": "list", "most": 200, "gap": 0, "column": []})"}) {
    Node& view = open(R"({"card": "main", "width": 400, "column": [)" + std::string(list) + R"(,
      {"use": "EmptyList.csb", "name": "empty", "text": "Nothing yet"}]})");
    // The text given beside "use" reaches the label inside the layout that is used.
    EXPECT_EQ(view.child<Label>("main.empty.words").text(), "Nothing yet");
    const auto heightWith = [&](std::size_t rows) {
      // The note about an empty list is hidden as soon as there are rows. A hidden node takes no
      // room, so the heights below consist of rows and the 48 of the card's edges.
      view.child("main.empty").setVisible(rows == 0);
      if (auto* table = dynamic_cast<TableView*>(&view.child("main.list"))) {
        table->show(rows, [](Node&, int) {});
      } else {
        Node& content = view.child<ScrollView>("main.list").content();
        // The same view is measured several times, so the rows of the call before have to go
        // first.
        content.removeChildren();
        for (std::size_t i = 0; i < rows; ++i) content.make<Node>().setSize({300, 50});
      }
      for (int frame = 0; frame < 3; ++frame) stage.step(0.03f);
      return area(view, "main").height;
    };
    EXPECT_GT(heightWith(0), 48 + 80) << "the picture of an empty list needs some room";
    EXPECT_FLOAT_EQ(heightWith(1), 48 + 50);
    EXPECT_FLOAT_EQ(heightWith(3), 48 + 150);
    // Thirty rows would need 1500, but "most" limits the list to 200.
    EXPECT_FLOAT_EQ(heightWith(30), 48 + 200) << "from here on it scrolls";
    view.remove();
  }
  EXPECT_TRUE(lines.empty()) << lines.front();
}

TEST_F(LayoutTest, AGridWithFewerItemsThanColumnsLeavesThemTheirSize) {
  Node& view = open(R"({"panel": "", "size": [600, 300], "children": [
    {"panel": "few", "grid": [{"panel": "one", "size": 100}, {"panel": "two", "size": 100}], "columns": 4, "gap": 10}]})");
  // The grid is as wide as its two items and the gap, 2 * 100 + 10 = 210, and reserves nothing for
  // the two columns that stay empty.
  EXPECT_EQ(area(view, "few").size(), (Size{210, 100}));
  EXPECT_EQ(area(view, "few.two").size(), (Size{100, 100}));
}

TEST_F(LayoutTest, TheErrorForAMissingLayoutNamesIt) {
  // Names can't lead out of the folder.
  for (const char* missing : {"asset/ui/NoSuchView.csb", "asset/ui/../../config/economy/Item.csb"})
    for (int time = 0; time < 2; ++time) try {
        // The second attempt must fail like the first, so a failed load can't leave something
        // behind that a later call would return.
        loadLayout(missing);
        ADD_FAILURE() << missing;
      } catch (const std::runtime_error& error) {
        EXPECT_NE(std::string_view(error.what()).find(missing), std::string_view::npos) << error.what();
      }
}

TEST_F(LayoutTest, EachMistakeInALayoutGivesOneLineInTheLog) {
  Node& view = open(
      R"({"panel": "main", "colour": "red", "column": ["text", {"label": "l", "text": 12, "width": -5}, {"nonsense": 1}]})");
  EXPECT_EQ(lines.size(), 3u);
  // The label is built in spite of the mistakes around it, and a number serves as its text.
  EXPECT_EQ(view.child<Label>("main.l").text(), "12");

  // The second layout is counted from zero.
  lines.clear();
  open(R"({"panel": "main", "grid": true, "children": [{"panel": "lost"}]})");
  EXPECT_EQ(lines.size(), 1u) << "a grid without a list lines up nothing";
}

TEST_F(LayoutTest, ATextHasNoMoreLinesThanAllowed) {
  // This piece of JSON is shared by three labels, so that they differ in nothing but their limits.
  const std::string text = R"("text": "Tarvik will ask about it, and then about everything else", "width": 160)";
  Node& view = open(R"({"column": [{"label": "one", "text": "Tarvik", "width": 160},
    {"label": "two", "lines": 2, )" +
                    text + R"(}, {"label": "low", "height": 30, )" + text + R"(}, {"label": "free", )" + text + "}]}");
  EXPECT_NEAR(area(view, "two").height, 2 * area(view, "one").height, 2);
  // Without a limit the text needs more than three lines. This shows that the label "two" really
  // was cut down to two.
  EXPECT_GT(area(view, "free").height, 3 * area(view, "one").height);
  EXPECT_LE(view.child<Label>("low").textSize().height, 30.1f) << "smaller letters, for longer languages";
}

TEST_F(LayoutTest, LayoutFaultsOfAScreenAreFound) {
  EXPECT_TRUE(findLayoutFaults(open(kPopup)).empty());
  // Four of these nodes are at fault in different ways. The button in the hidden panel lies where
  // "a" does and must not be reported, which is why the number of faults is checked as well.
  Node& view = open(R"({"children": [
    {"button": "small", "size": 30, "left": 10, "top": 10},
    {"button": "a", "text": "A", "at": [300, 300]}, {"button": "b", "text": "B", "at": [320, 310]},
    {"button": "tight", "text": "A caption that nobody can read", "at": [600, 100], "size": [90, 50]},
    {"label": "out", "text": "beyond the edge", "at": [1130, 500]},
    {"panel": "gone", "hidden": true, "at": [300, 300], "children": [{"button": "c", "text": "C"}]}]})");
  const std::vector<std::string> faults = findLayoutFaults(view);
  const auto mentions = [&](std::string_view text) {
    return std::ranges::any_of(faults, [text](const auto& fault) { return fault.find(text) != std::string::npos; });
  };
  EXPECT_EQ(faults.size(), 4u);
  for (const char* expected :
       {"small is too small for a thumb", "a lies over b", "tight.name", "out \"beyond the edge\" reaches out"})
    EXPECT_TRUE(mentions(expected)) << expected;
}

TEST_F(LayoutTest, TextKeysAreReplacedByTheirWords) {
  // The function returns a key that it doesn't know unchanged, so plain texts such as "5/10" pass
  // through it.
  setLayoutTexts([](std::string_view key) { return key == "Common_Ok" ? std::string("Fine") : std::string(key); });
  Node& view = open(R"({"column": [{"button": "ok", "text": "Common_Ok"}, {"label": "n", "text": "5/10"}]})");
  // The function is shared by all layouts and must not stay for later tests. The words were
  // already put in while the view was built, so they survive this.
  setLayoutTexts({});
  EXPECT_EQ(view.child<Label>("ok.name").text(), "Fine");
  EXPECT_EQ(view.child<Label>("n").text(), "5/10");
}

/// Layouts and clips are found by their names alone, so two files of the same name would hide each other.
TEST(Assets, NoTwoFilesHaveTheSameName) {
  for (const char* folder : {"asset/ui", "asset/clips"}) {
    std::map<std::string, std::string> known;
    for (const std::string& path : dataFiles(folder)) {
      const std::string name = path.substr(path.rfind('/') + 1);
      // emplace() keeps the first path for a name and reports false for the second, so the message
      // can show both files.
      EXPECT_TRUE(known.emplace(name, path).second) << path << " and " << known[name];
    }
    // A wrong folder would give an empty list and pass without a check. The number guards against
    // that.
    EXPECT_GT(known.size(), 30u) << folder;
  }
}

/// Calls `callback` with the layout and all maps inside it.
void forEachMap(const Value& layout, const std::function<void(const Value&)>& callback) {
  // The outer map comes before those inside it. Lists and maps are both entered, and the recursion
  // ends at values that contain nothing.
  if (layout.isMap()) callback(layout);
  for (const Value& inner : layout.items()) forEachMap(inner, callback);
  for (const auto& [name, inner] : layout.members()) forEachMap(inner, callback);
}

/// Costly buttons ignore taps that follow each other too quickly.
TEST(Assets, ButtonsThatTakeStaminaOrATicketAreCostly) {
  int costly = 0;
  for (const std::string& path : dataFiles("asset/ui"))
    forEachMap(parseJson(readFile(path).value()).value, [&](const Value& node) {
      if (!node.has("button")) return;
      bool takes = false;
      // The picture may lie at any depth inside the button, so the whole button is searched and
      // one match is enough.
      forEachMap(node, [&takes](const Value& inner) {
        takes |= inner["picture"].view() == "IR_Power" || inner["picture"].view() == "ticket";
      });
      // The rule works in one direction: a button may be marked as costly without showing either
      // picture.
      EXPECT_TRUE(!takes || node["costly"].boolean()) << path << ": " << node["button"].text();
      costly += takes;
    });
  // If the pictures were renamed, no button would match and the rule would hold for nothing.
  EXPECT_GT(costly, 10);
}

TEST_F(LayoutTest, MeasuresDeeplyNestedNodesOnlyAFewTimes) {
  // Counts how often the layout asks for its size.
  struct Asked : Node {
    int times = 0;
    Size naturalSize(float) override { return ++times, Size{40, 20}; }
  };
  Node& view = open(R"({"children": []})");
  Node* inner = &view;
  // Twelve containers end up inside each other. If each of them measured its child twice, the
  // innermost node would be asked 2^12 = 4096 times.
  for (int level = 0; level < 6; ++level)
    for (const char* around : {R"({"row": []})", R"({"column": []})"})
      inner = &inner->add(buildLayout(parseJson(around).value, "test"));
  Asked& asked = inner->make<Asked>();
  // The node comes from code and not from a layout, so it is given rules and marked as not sized
  // by code. Then its natural size counts.
  asked.setLayoutRules(std::make_shared<LayoutRules>());
  asked.setSizedByCode(false);
  adjustLayout(view);
  EXPECT_EQ(asked.size(), (Size{40, 20}));
  EXPECT_LT(asked.times, 10);
}

TEST_F(LayoutTest, SceneryHasTheSizeThatTheLayoutGivesIt) {
  Node& view = open(R"({"children": [
    {"cutout": "doorHole"}, {"cutout": "beam", "size": [120, 80], "light": true}, {"light": "glow"},
    {"string": "line", "through": [[10, 20], [200, 20]], "sag": 8},
    {"figure": "hero", "hero": "H002", "scale": 2}]})");
  EXPECT_GT(area(view, "doorHole").width, 10);
  EXPECT_EQ(area(view, "beam").size(), (Size{120, 80}));
  // No size is given for the light, so it gets its standard one.
  EXPECT_EQ(area(view, "glow").size(), (Size{160, 160}));
  EXPECT_EQ(area(view, "line").size(), (Size{1136, 640}));
  // If the scale went into both the height of the figure and the scale of the node, the product
  // would be four times the plain height instead of twice.
  EXPECT_NEAR(view.child<Figure>("hero").height() * view.child("hero").scale().y, 2 * Figure("H002").height(), 0.1f)
      << "the scale is applied once";
  EXPECT_TRUE(lines.empty()) << lines.front();
}

}  // namespace
}  // namespace qel
