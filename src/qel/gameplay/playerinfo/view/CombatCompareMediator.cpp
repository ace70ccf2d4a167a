#include "qel/gameplay/playerinfo/view/CombatCompareMediator.h"

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"

namespace qel {

void CombatCompareMediator::enterWithData(const CombatCompare& data) {
  showSide("own", data.data["own"]);
  showSide("other", data.data["other"]);
  for (const Value& way : data.data["ways"].items())
    if (way["own"].number() > 0 || way["other"].number() > 0) addWay(way);
}

void CombatCompareMediator::showSide(const char* name, const Value& card) {
  const std::string side = std::string("main.") + name + ".";
  Node& place = child(side + "head");
  auto& head = addWidget<PlayerHeadWidget>(
      place, {.id = card["headImg"].text(), .frameId = card["headFrame"].text(), .level = card["level"].asInt()});
  head.view().setPosition(place.size().width / 2, place.size().height / 2);
  setText(side + "name", card["nickname"].text());
  setText(side + "combat", GameStyle::amountText(card["combat"].integer()));
}

void CombatCompareMediator::addWay(const Value& way) {
  const auto config = world().config().row<"CombatCompare">(way["id"].view());
  const double own = way["own"].number(), other = way["other"].number();
  const bool behind = own < other;
  Node& row = view().child<ScrollView>("main.ways").content().add(child("way").clone());
  row.child<Sprite>("icon").setPicture(Pictures::icon(config["Icon"].text(), 40));
  row.child<Label>("name").setText(text(config["Name"].text()));
  row.child<Label>("desc").setText(text(config["UpDesc"].text()));
  row.child("desc").setVisible(behind);
  row.child<Label>("own").setText(GameStyle::amountText(static_cast<std::int64_t>(own)));
  GameStyle::setTrendText(row.child<Label>("own"), !behind);
  row.child<Label>("other").setText(GameStyle::amountText(static_cast<std::int64_t>(other)));
  row.child<Bar>("scales").setPercent(static_cast<float>(100 * own / (own + other)));
  const std::string link = config["URL"].text();
  row.child("btn_go").setVisible(behind && !link.empty());
  onTap(row.child("btn_go"), [this, link] { openLink(link); });
}

}  // namespace qel
