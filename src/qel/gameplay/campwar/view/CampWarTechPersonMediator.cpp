#include "qel/gameplay/campwar/view/CampWarTechPersonMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "config/TextTemplate.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/AlertView.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

constexpr const char* kSketches = "IR_PlayerTech";
constexpr const char* kBlueprints = "IR_GroupTech";

}  // namespace

void CampWarTechPersonMediator::enterWithData() {
  onTap("btn_back", [this] { onBack(); });
  for (const bool ours : {false, true})
    onTap(ours ? "tabs.tab_ours" : "tabs.tab_mine", [this, ours] {
      get<Audio>().play("Se_Click_Common_Tab");
      _ours = ours;
      refresh();
    });
  onTap("main.base_tech.btn_base", [this] {
    const Value& next = _game.getPlayerTech().getBase(_game.getMember().base + 1);
    if (!next.isNull())
      _system.requestBaseTechUnlock(next["Id"].text(), [this](const Value&) { get<Audio>().play("Se_Alert_Combat_Levelup"); });
  });
  mapEvent(EVT_CAMPWAR_CHANGED, &CampWarTechPersonMediator::refresh);
  refresh();
  if (_game.isOpen()) _system.requestCampTechInfo();
}

void CampWarTechPersonMediator::refresh() {
  const Bag& bag = world().get<Bag>();
  setText("purse.sketches", std::to_string(bag.count(kSketches)));
  setText("purse.blueprints", std::to_string(bag.count(kBlueprints)));
  view().child<Button>("tabs.tab_mine").setRank(_ours ? Button::Rank::Quiet : Button::Rank::Plain);
  view().child<Button>("tabs.tab_ours").setRank(_ours ? Button::Rank::Plain : Button::Rank::Quiet);
  showBase();
  showLines();
}

void CampWarTechPersonMediator::showBase() {
  const CampWarTechnology techs = _game.getPlayerTech();
  const int level = techs.getBaseLevel();
  const Value &base = techs.getBase(level), &next = techs.getBase(level + 1);
  const int camp = std::max(1, _game.getMyCamp());
  view().child<Sprite>("main.base_tech.icon_bg.picture").setPicture(Pictures::icon("seatBox" + std::to_string(camp), 190));
  setText("main.base_tech.name", text(base["Name"].view()));
  setText("main.base_tech.level", std::to_string(level));
  setText("main.base_tech.sketches", text("CampWar_PerHour", Value::map({{"num", base["Sketches"]}})));
  setText("main.base_tech.blueprints", text("CampWar_PerHour", Value::map({{"num", base["Blueprints"]}})));
  child("main.base_tech.btn_base").setVisible(!next.isNull());
  setText("main.base_tech.btn_base.price", next["Cost"].at(0)["amount"].at(0).text());
}

void CampWarTechPersonMediator::showLines() {
  Node& list = view().child<ScrollView>("main.board").content();
  list.removeChildren();
  const CampWarTechnology techs = _game.getPlayerTech();
  int number = 0;
  if (_ours)
    for (const Value& line : techs.getGroupTechPointIdList()) {
      ++number;
      showLine(number, line, number <= _game.getCampSeason().week);
    }
  else
    for (const Value& line : techs.getPersonPosPointList().items()) {
      ++number;
      showLine(number, line, number <= techs.getBaseLevel());
    }
}

void CampWarTechPersonMediator::showLine(int number, const Value& ids, bool open) {
  const CampWarTechnology techs = _game.getPlayerTech();
  Node& line = view().child<ScrollView>("main.board").content().add(child("line").clone());
  line.setName("line" + std::to_string(number));
  line.child<Label>("number.text").setText(std::to_string(number));
  for (int column = 1; column <= 4; ++column) {
    Node& card = line.child("tech" + std::to_string(column));
    const std::string id = ids.at(static_cast<std::size_t>(column - 1)).text();
    card.setVisible(!id.empty());
    if (id.empty()) continue;
    const Value& point = techs.getPoint(id);
    card.child<Sprite>("icon").setPicture(Pictures::icon(point["Icon"].view(), 50));
    card.child<Label>("name").setText(text(point["Name"].view()));
    card.child<Label>("level").setText(std::to_string(techs.getLevel(id)) + "/" + std::to_string(techs.getMaxLevel(id)));
    card.setGray(!open);
    onTap(card, [this, id] { ask(id); });
  }
}

std::string CampWarTechPersonMediator::describe(const std::string& id, int level) const {
  std::string lines;
  for (const Value& effect : _game.getPlayerTech().getPoint(id)["Effect"].items()) {
    const Value& row = world().config().getRecordById("GBCTechEffect", effect.view());
    if (row["Desc"].view().empty()) continue;
    const TextTemplate wording(world().strings().find(row["Desc"].view()).value_or(""));
    lines += (lines.empty() ? "" : "\n") +
             wording.stringify(row, {{"custom", [level](const Value& byLevel) {
                                        return byLevel.at(static_cast<std::size_t>(std::max(1, level) - 1)).text();
                                      }}});
  }
  return lines;
}

/// Now and next, and what it takes.
void CampWarTechPersonMediator::ask(const std::string& id) {
  const CampWarTechnology techs = _game.getPlayerTech();
  const int level = techs.getLevel(id);
  const bool top = level >= techs.getMaxLevel(id), ours = techs.isShared(id);
  Alert alert{.title = text(techs.getPoint(id)["Name"].view()) + " " + std::to_string(level)};
  if (level > 0) alert.content = text("CampWar_Tech_UI14") + " " + describe(id, level) + "\n";
  if (!top) alert.content += text("CampWar_Tech_UI15") + " " + describe(id, level + 1) + "\n";
  const std::int64_t left = techs.getPrice(id) - techs.getExp(id);
  const std::int64_t price = ours ? std::min(left, world().get<Bag>().count(kBlueprints)) : left;
  const bool may = techs.isTechPointCanUnlock(id);
  const auto nameOf = [this](std::string_view table, std::string_view key) {
    return text(world().config().getDataByNameIdAndKey(table, key, "Name").view());
  };
  if (may) {
    alert.content += text("CampWar_Tech_UI3") + ": " + std::to_string(ours ? left : price) + " " + nameOf("Item", ours ? kBlueprints : kSketches);
    alert.okText = text("CampWar_Tech_UI6");
    alert.cancelBtn = true;
  } else if (!top) {
    const std::string missing = techs.getMissing(id);
    alert.content += ours ? text("CampWar_Tech_UI23", Value::map({{"num", techs.getPoint(id)["Id"].text().substr(5, 1)}}))
                     : missing.starts_with("GBT_") ? text("CampWar_Tech_NeedTech", Value::map({{"name", nameOf("GBCTechMain", missing)}}))
                                                   : text("CampWar_Tech_NeedBase", Value::map({{"name", nameOf("GBCTechBase", missing)}}));
  }
  alert.sureBtn = true;
  popup(kAlertView, alert, [this, id, may, ours, price](const AlertAnswer& answer) {
    if (!may || answer.response != AlertResponse::kOK) return;
    const auto done = [this](const Value&) { get<Audio>().play("Se_Effect_Common_Levelup"); };
    ours ? _system.requestCampTechLevelUp(id, price, done) : _system.requestPlayerTechLevelUp(id, done);
  });
}

}  // namespace qel
