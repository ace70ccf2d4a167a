#include <gtest/gtest.h>

#include <cstdlib>

#include "common/File.h"
#include "common/Json.h"
#include "common/Log.h"
#include "engine/ImageFile.h"
#include "engine/Layout.h"
#include "engine/LayoutFaults.h"
#include "engine/Window.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/TableView.h"

namespace qel {
namespace {

/// Every widget on screens of their own. QEL_PICTURES=folder writes what they look like.
class Gallery : public testing::Test {
 protected:
  static Window& window() {
    static Window one({.offscreen = true});
    return one;
  }

  Node& open(const std::string& name) {
    const auto content = readFile(QEL_SOURCE_FOLDER "/tests/engine/data/" + name + ".json");
    const JsonResult result = parseJson(content.value_or(""));
    EXPECT_TRUE(result) << name << ": " << result.error;
    Log::setSink([](LogLevel, std::string_view, std::string_view line) { ADD_FAILURE() << line; });
    Node& view = stage.root().add(buildLayout(result.value, name));
    Log::setSink({});
    view.setSize(stage.size());
    stage.step(0.03f);
    for (const std::string& fault : findLayoutFaults(view)) ADD_FAILURE() << name << ": " << fault;
    return view;
  }

  void shoot(const std::string& name) {
    if (!stage.root().findByTag(1)) stage.root().add(std::make_unique<Grain>(), 1000, 1).setAnchor({0, 0}).setSize(stage.size());
    for (int i = 0; i < 10; ++i) stage.step(1 / 30.0f);
    window().draw(stage);
    const Bitmap picture = window().screenshot();
    ASSERT_FALSE(picture.empty());
    if (const char* folder = std::getenv("QEL_PICTURES")) writePng(std::string(folder) + "/" + name + ".png", picture);
  }

  Stage stage;
};

void each(Node& node, const std::function<void(Node&)>& visit) {
  visit(node);
  for (const auto& child : node.children()) each(*child, visit);
}

TEST_F(Gallery, Kit) {
  Node& view = open("kit");
  int id = 0;
  each(view, [&](Node& node) {
    auto* button = dynamic_cast<Button*>(&node);
    if (button && node.name() == "off") button->setEnabled(false);
    if (button && node.name() == "pressed") stage.touch({++id, Touch::Phase::Began, node.worldBounds().center()});
  });
  view.child<Cell>("chosen").setChosen(true);
  view.child<Cell>("locked").setLocked(true);
  shoot("kit");
}

TEST_F(Gallery, Home) {
  open("home");
  shoot("home");
}

TEST_F(Gallery, TextsListsMasksAndFields) {
  Node& view = open("more");
  for (int i = 1; i <= 12; ++i) {
    auto row = view.child("row").clone();
    row->child<Label>("name").setText("Row " + std::to_string(i));
    view.child<ScrollView>("rows").content().add(std::move(row));
  }
  view.child<EditBox>("name").focus();
  shoot("more");
  EXPECT_GT(view.child<ScrollView>("rows").range().y, 400);
  EXPECT_EQ(view.child<PageView>("pages").pages(), 2);
}

TEST_F(Gallery, Bag) {
  Node& view = open("bag");
  constexpr std::tuple<const char*, int, const char*> kGoods[] = {
      {"sword", 5, ""}, {"armour", 4, ""}, {"ring", 4, ""}, {"boots", 3, ""}, {"chest", 5, "2"}, {"potion", 4, "24"}, {"IM_Cocoa2", 2, "16"},
      {"ticket", 4, "5"}, {"soul", 5, "38"}, {"fragment", 3, "60"}, {"IM_FSoulH002", 5, "12"}, {"IR_Stone", 4, "9"}, {"IM_QS2011", 2, "41"}};
  auto& list = view.child<TableView>("goods.list");
  list.show(500, [&](Node& place, int row) {
    const auto& [icon, quality, count] = kGoods[static_cast<std::size_t>(row - 1) % std::size(kGoods)];
    Cell& cell = place.child<Cell>("cell");
    cell.setIcon(icon);
    cell.setQuality(quality);
    cell.setCount(count);
    cell.setChosen(row == 1);
  });
  shoot("bag");
  stage.wheel(list.worldBounds().center(), {0, -2});
  shoot("bag_scrolled");
}

TEST_F(Gallery, Popup) {
  open("bag");
  open("popup");
  shoot("popup");
}

}  // namespace
}  // namespace qel
