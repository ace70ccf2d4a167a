/*
 * Checks PagedList, which loads a ranking page by page, and TaskRowWidget, which shows a task and
 * its buttons. The view Ranks builds both places from a layout and keeps the list's requests
 * instead of answering them. A test therefore decides when a page arrives, by calling `came` with
 * the number of rows known so far, or with nothing for a failure. TestClient runs the frames in
 * between and tells which texts are on the screen.
 */
#include <gtest/gtest.h>

#include "qel/gameplay/common/PagedList.h"

#include "common/Json.h"
#include "engine/Layout.h"
#include "engine/widgets/TableView.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ScreenLayers.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/common/TaskRowWidget.h"
#include "support/LayoutFaults.h"
#include "support/TestClient.h"

namespace qel {
namespace {

constexpr View<> kRanks{"ranks"};
// The own row takes the lowest 52 of the panel and the table ends 60 above its bottom, which
// leaves a gap of 8. The table is 240 high, so 20 rows of 40 have to be scrolled.
constexpr const char* kLayout = R"({"card": "main", "width": 800, "height": 500, "children": [
  {"panel": "ranks", "left": 10, "right": 10, "top": 10, "height": 300, "children": [
    {"table": "rows", "left": 0, "right": 0, "top": 0, "bottom": 60, "templates": [
      {"card": "row", "look": "plum flat", "width": 700, "height": 40, "padding": 4, "row": [{"label": "name"}]}]},
    {"card": "own", "left": 0, "right": 0, "bottom": 0, "height": 52, "padding": 4, "row": [{"label": "name"}]}]},
  {"panel": "tasks", "column": [], "left": 10, "right": 10, "bottom": 10, "gap": 8}
]})";

/// A ranking of 45 players whose pages come when the test says so.
class Ranks : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData() {
    addFilling(view(), buildLayout(parseJson(kLayout).value, "ranks"));
    list = &bindWidget<PagedList>(
        "main.ranks",
        {.ask =
             [this](int first, int last, PagedList::PageLoaded answer) {
               // Keeps the callback without calling it, so the page stays on its way. A new
               // request replaces the old callback.
               asked += std::to_string(first) + "-" + std::to_string(last) + " ";
               came = std::move(answer);
             },
         .fill = [](Node& cell, int row) { cell.child<Label>("name").setText("#" + std::to_string(row)); },
         .fillOwn =
             [](Node& cell) {
               cell.child<Label>("name").setText("You: #31");
               return true;
             },
         .empty = "Nobody yet"});
  }
  PagedList* list = nullptr;
  // Answers the list's last request for a page.
  PagedList::PageLoaded came;
  // The pages for which the list has asked, such as "1-20 21-40 ".
  std::string asked;
};

class PagedListTest : public testing::Test {
 protected:
  PagedListTest() : client({}, {.client = [](Client& client) { client.views().add<Ranks>(kRanks, ""); }}) {
    client.open(kRanks);
  }
  Ranks& ranks() { return static_cast<Ranks&>(*client.client().scene().topView()); }
  // The frames after the scrolling give the list time to notice its end and ask for more.
  void toEnd() {
    ranks().list->rows().scrollTo(ranks().list->rows().range());
    client.run(0.2);
  }
  TestClient client;
};

TEST_F(PagedListTest, AsksForPagesAsThePlayerScrolls) {
  EXPECT_EQ(ranks().asked, "1-20 ");
  ranks().came(20);
  client.run(0.2);
  EXPECT_TRUE(client.shows("#1"));
  EXPECT_TRUE(client.shows("You: #31")) << "the player's own row is always shown";
  toEnd();
  toEnd();
  EXPECT_EQ(ranks().asked, "1-20 21-40 ") << "once, however long it takes";
  // The number is the total and not the size of the page: 20, then 40, then 45. As 45 is short of
  // the 60 asked for, the ranking has ended and no further page is requested.
  ranks().came(40);
  toEnd();
  ranks().came(45);
  toEnd();
  EXPECT_TRUE(client.shows("#45"));
  EXPECT_EQ(ranks().asked, "1-20 21-40 41-60 ");
}

TEST_F(PagedListTest, AFailedPageIsAskedForAgainWhenThePlayerPullsTheList) {
  // An answer without a number means failure. The list doesn't try again by itself in the next
  // half second; pulling it asks for the same rows.
  ranks().came({});
  client.run(0.5);
  EXPECT_EQ(ranks().asked, "1-20 ");
  client.drag("main.ranks.rows", {0, 150}).run(0.5);
  EXPECT_EQ(ranks().asked, "1-20 1-20 ");
  ranks().came(0);
  client.run(0.2);
  EXPECT_TRUE(client.shows("Nobody yet"));
  // A copy, since `came` is overwritten as soon as the list asks again.
  const auto late = ranks().came;
  ranks().list->restart();
  late(7);
  EXPECT_EQ(ranks().list->rows().rows(), 0u) << "an answer from before restart() is ignored";
}

TEST_F(PagedListTest, TasksAreClaimedOnceTheyAreDone) {
  std::string done;
  const TaskRow task{.title = "A Long Day",
                     .desc = "Use 60 Pep.",
                     .rewards = {{.code = "IR_Gold", .amount = 5000}, {.code = "IR_Diamond", .amount = 20}},
                     .done = 42,
                     .needed = 60,
                     .tag = "Offer",
                     .claim = [&] { done += "claimed "; },
                     .go = [&] { done += "went "; }};
  auto& row = ranks().addWidget<TaskRowWidget>(ranks().child("main.tasks"), task);
  ranks().addWidget<TaskRowWidget>(ranks().child("main.tasks"),
                                   {.title = "Good Manners", .state = TaskRow::State::Received});
  client.run(0.1);
  EXPECT_TRUE(client.shows("42/60"));
  EXPECT_FALSE(client.shows("Claim"));
  client.tap("Go");
  // Copies the callbacks too, so the row can be claimed after show(). With 42 of 60 done it
  // offered "Go" and no "Claim".
  TaskRow ready = task;
  ready.state = TaskRow::State::Ready;
  row.show(ready);
  client.run(0.1).tap("Claim");
  EXPECT_EQ(done, "went claimed ");
  for (const auto& fault : findLayoutFaults(ranks().view())) ADD_FAILURE() << fault;
  client.savePictureIfWanted("tasks.png");
}

}  // namespace
}  // namespace qel
