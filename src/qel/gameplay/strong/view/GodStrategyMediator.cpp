#include "qel/gameplay/strong/view/GodStrategyMediator.h"

#include "config/TextTemplate.h"
#include "engine/Figure.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/strong/model/GodStrategy.h"

namespace qel {

void GodStrategyMediator::enterWithData() {
  showTopInfo(*this, text("GodGuide_UI_4"), {CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  Node& list = view().child<ScrollView>("list").content();
  for (const Value* article : world().get<GodStrategy>().getListGodGuide()) {
    Node& cell = list.add(child("article").clone());
    // Pinned up by hand.
    cell.setVisible(true).setRotation(list.children().size() % 2 ? -1.2f : 0.9f);
    Node& head = cell.child("head");
    head.add(makePortrait((*article)["Head"].text(), head.size().width))
        .setPosition(head.size().width / 2, head.size().height / 2);
    for (const auto& [node, field] : {std::pair("title", "Title"), {"date", "Date"}})
      cell.child<Label>(node).setText(text((*article)[field].text()));
    cell.child<RichText>("words.preview").setText(markupOf((*article)["PreView"].text()));
    cell.child<Label>("author").setText(text((*article)["Author"].text()) + ", " + text((*article)["Server"].text()));
    cell.child("pinned").setVisible((*article)["Top"].integer() == 1);
    onTap(cell, [this, article] { read(*article); });
  }
  child("reading").setVisible(false);
}

void GodStrategyMediator::read(const Value& article) {
  child("list").setVisible(false);
  child("reading").setVisible(true);
  setText("reading.title", text(article["Title"].text()));
  setText("reading.author", text(article["Author"].text()) + ", " + text(article["Server"].text()));
  child("reading.pinned").setVisible(article["Top"].integer() == 1);
  setRichText("reading.texts.body", markupOf(article["Text"].text()));
  view().child<ScrollView>("reading.texts").scrollTo({0, 0});
}

/// Of a text with fonts of its own all marks count, of any other none.
std::string GodStrategyMediator::markupOf(const std::string& key) const {
  const std::string words = text(key);
  return words.find("<font") == std::string::npos ? escapeMarkup(words) : words;
}

/// First back to the list.
void GodStrategyMediator::onBack() {
  if (child("list").visible()) return dismiss();
  child("reading").setVisible(false);
  child("list").setVisible(true);
}

}  // namespace qel
