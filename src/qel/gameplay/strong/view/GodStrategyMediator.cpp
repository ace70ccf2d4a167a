#include "qel/gameplay/strong/view/GodStrategyMediator.h"

#include "engine/Figure.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/strong/model/GodStrategy.h"

namespace qel {

namespace {
void showHead(Node& place, const Value& article) {
  place.removeChildren();
  place.add(makePortrait(article["Head"].text(), place.size().width))
      .setPosition(place.size().width / 2, place.size().height / 2);
}
}  // namespace

void GodStrategyMediator::enterWithData() {
  showTopInfo(*this, text("GodGuide_UI_4"), {CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  Node& list = child("board.list.pages");
  for (const Value* article : world().get<GodStrategy>().getListGodGuide()) {
    Node& cell = list.add(child("article").clone());
    cell.setVisible(true);
    for (const auto& [node, field] : {std::pair("title", "Title"), {"preview", "PreView"}})
      cell.child<Label>(node).setText(text((*article)[field].text()));
    cell.child<Label>("author").setText(text((*article)["Author"].text()) + ", " + text((*article)["Server"].text()));
    showHead(cell.child("head"), *article);
    cell.child("pinned").setVisible((*article)["Top"].integer() == 1);
    onTap(cell, [this, article] { read(*article); });
  }
  child("reading").setVisible(false);
}

void GodStrategyMediator::read(const Value& article) {
  child("board").setVisible(false);
  child("reading").setVisible(true);
  showHead(child("reading.head"), article);
  setText("reading.title", text(article["Title"].text()));
  setText("reading.author",
          text(article["Author"].text()) + ", " + text(article["Server"].text()) + ". " + text(article["Date"].text()));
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
