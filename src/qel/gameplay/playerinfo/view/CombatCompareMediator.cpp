/*
 * Fills the popup that sets two teams side by side. enterWithData shows the comparison it was
 * given and keeps the request; resumeWithData sends that request again and shows the fresh answer.
 * Both go through show, which updates the two heads in place but builds the rows anew, so it can
 * run any number of times.
 */
#include "qel/gameplay/playerinfo/view/CombatCompareMediator.h"

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "protocol/playerinfo.h"
#include "qel/base/Service.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"

namespace qel {

using namespace protocol::playerinfo;

void CombatCompareMediator::enterWithData(const CombatCompare& data) {
  _asked = data.asked;
  show(data.data);
}

/// The player comes back from where a row has led him, and his heroes may have grown there.
void CombatCompareMediator::resumeWithData(const Payload&) {
  get<Service>().ask(kCompareTeams, _asked,
                     bind([this](const Comparison& compared) { show(writeFields(compared)); }));
}

void CombatCompareMediator::show(const Value& compared) {
  showSide("own", compared["own"]);
  showSide("other", compared["other"]);
  // Without this, the rows of the earlier comparison would stay above the new ones after a resume.
  view().child<ScrollView>("main.ways").content().removeChildren();
  // Ways in which neither side has anything are left out. This also keeps the sum by which addWay
  // divides above 0.
  for (const Value& way : compared["ways"].items())
    if (way["own"].number() > 0 || way["other"].number() > 0) addWay(way);
}

void CombatCompareMediator::showSide(const char* name, const Value& card) {
  const std::string side = std::string("main.") + name + ".";
  const PlayerHeadWidget::Data shown{
      .id = card["headImg"].text(), .frameId = card["headFrame"].text(), .level = card["level"].asInt()};
  // The map creates a null pointer for a new name, and the reference lets the branch below store
  // the widget in it. The keys are string_views, so `name` must outlive the map, as the literals
  // in show do.
  if (PlayerHeadWidget*& head = _heads[name]) {
    head->refresh(shown);
  } else {
    Node& place = child(side + "head");
    head = &addWidget<PlayerHeadWidget>(place, shown);
    head->view().setPosition(place.size().width / 2, place.size().height / 2);
  }
  setText(side + "name", card["nickname"].text());
  setText(side + "combat", GameStyle::amountText(card["combat"].integer()));
}

void CombatCompareMediator::addWay(const Value& way) {
  const auto config = world().config().row<"CombatCompare">(way["id"].view());
  const double own = way["own"].number(), other = way["other"].number();
  // A tie doesn't count as behind, so it gets neither the advice nor the button.
  const bool behind = own < other;
  Node& row = view().child<ScrollView>("main.ways").content().add(child("way").clone());
  row.child<Sprite>("icon").setPicture(Pictures::icon(config["Icon"].text(), 40));
  row.child<Label>("name").setText(text(config["Name"].text()));
  row.child<Label>("desc").setText(text(config["UpDesc"].text()));
  row.child("desc").setVisible(behind);
  row.child<Label>("own").setText(GameStyle::amountText(static_cast<std::int64_t>(own)));
  GameStyle::setTrendText(row.child<Label>("own"), !behind);
  row.child<Label>("other").setText(GameStyle::amountText(static_cast<std::int64_t>(other)));
  // The bar shows the own share of both numbers together: 8 against 14 gives 800 / 22, about 36
  // percent, and a tie gives 50.
  row.child<Bar>("scales").setPercent(static_cast<float>(100 * own / (own + other)));
  const std::string link = config["URL"].text();
  // The button needs both a reason and a target: a row that is behind but has no URL shows just
  // the advice.
  row.child("btn_go").setVisible(behind && !link.empty());
  onTap(row.child("btn_go"), [this, link] { openLink(link); });
}

}  // namespace qel
