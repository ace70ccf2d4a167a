#include "qel/gameplay/strong/view/GodStrategyMediator.h"

#include <utility>

#include "engine/Figure.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/strong/model/GodStrategy.h"

namespace qel {
namespace {

constexpr float kTurn = 1.2f;  // degrees: no two pages hang alike

std::unique_ptr<Node> headOf(const Value& article, float size) {
  auto head = makePortrait(article["Head"].view(), size);
  head->setPosition(size / 2, size / 2);
  return head;
}

}  // namespace

void GodStrategyMediator::enterWithData() {
  showTopInfo(*this, text("GodGuide_UI_4"), {CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  Node& list = view().child<ScrollView>("list").content();
  float turn = -kTurn;
  for (const Value* article : world().get<GodStrategy>().getListGodGuide()) {
    Node& cell = list.add(child("article").clone());
    cell.setVisible(true);
    cell.child("page").setRotation(std::exchange(turn, -turn));
    cell.child("head").add(headOf(*article, 72));
    for (const auto& [node, field] : {std::pair("title", "Title"), {"preview", "PreView"}})
      cell.child<Label>(node).setText(text((*article)[field].text()));
    cell.child<Label>("author").setText(text((*article)["Author"].text()) + ", " + text((*article)["Server"].text()));
    cell.child("pinned").setVisible((*article)["Top"].integer() == 1);
    onTap(cell, [this, article] { read(*article); });
  }
  child("reading").setVisible(false);
}

void GodStrategyMediator::read(const Value& article) {
  child("board").setVisible(false);
  child("reading").setVisible(true);
  setText("reading.title", text(article["Title"].text()));
  child("reading.head").removeChildren();
  child("reading.head").add(headOf(article, 84));
  setText("reading.author", text(article["Author"].text()) + ", " + text(article["Server"].text()) + ". " +
                                text(article["Date"].text()));
  setText("reading.texts.body", text(article["Text"].text()));
  view().child<ScrollView>("reading.texts").scrollTo({0, 0});
}

/// First back to the list.
void GodStrategyMediator::onBack() {
  if (child("board").visible()) return dismiss();
  child("reading").setVisible(false);
  child("board").setVisible(true);
}

}  // namespace qel
