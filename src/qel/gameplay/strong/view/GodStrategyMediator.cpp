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
    // Each article is turned a little, as if pinned up by hand.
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

/// A text with "<font" in it is markup. In all other texts, characters like "<" are shown as they are.
std::string GodStrategyMediator::markupOf(const std::string& key) const {
  const std::string words = text(key);
  return words.find("<font") == std::string::npos ? escapeMarkup(words) : words;
}

/// Leads from an article back to the list, and from the list back to the screen before.
void GodStrategyMediator::onBack() {
  if (child("list").visible()) return dismiss();
  child("reading").setVisible(false);
  child("list").setVisible(true);
}

}  // namespace qel
