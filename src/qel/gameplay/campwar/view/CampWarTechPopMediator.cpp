/*
 * Shows one tech or the base and sends the request that raises it. Three cases run through the
 * code: the base, a tech of the player with a fixed price, and a shared tech to which he gives a
 * chosen amount. refresh() reads the state and sets _price, which the slider may change and
 * onClickLevelUp then checks and, for a shared tech, sends. _exp remembers the last progress, so
 * that the bar can move on from there. The cost and slider widgets must be bound before the first
 * refresh().
 */
#include "qel/gameplay/campwar/view/CampWarTechPopMediator.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "config/TextTemplate.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Pictures.h"
#include "engine/widgets/FillBar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/CountSliderWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/utils/Audio.h"

namespace qel {

void CampWarTechPopMediator::enterWithData(const CampWarTechPop& data) {
  _data = data;
  _cost = &bindWidget<CostWidget>("main.button_levelup.cost");
  // The check fails only when the bag holds less than the smallest gift, because showCamp
  // otherwise limits `most` to what is held. With a least amount of 10 and 4 held, `most` is 10
  // and the shortage tip appears instead of this one.
  const auto full = [this] {
    if (get<BagSystem>().checkCostEnough(_price.id, _amount->choice().most, Shortage::Tip))
      showTip(text("CampWar_TechLevelUP_Tip1"));
  };
  const auto step = world().config().constant("GB_GroupTechEach")["amount"].asInt();
  // Keeps _price equal to the slider's count, since onClickLevelUp reads the amount from _price
  // and not from the slider.
  const auto given = [this] {
    _price.amount = _amount->count();
    _cost->setCost({.id = _price.id, .amount = _price.amount});
  };
  // The empty choice only stands in until showCamp sets the real limits for a shared tech.
  _amount =
      &bindWidget<CountSliderWidget>("main.slider_panel", {.choice = {}, .changed = given, .step = step, .full = full});
  onTap("main.button_levelup", &CampWarTechPopMediator::onClickLevelUp);
  onTap("main.button_close", [this] {
    get<Audio>().play("Se_Click_Close_2");
    close();
  });
  refresh();
  mapEvent(EVT_CAMPWAR_PHASE_CHANGE, &CampWarTechPopMediator::refresh);
  // Other players raise the camp's techs, too, so the chosen amount may have become too large.
  mapEvent(EVT_CAMPWAR_TECH_LEVEL_UP, [this, given](const None&) {
    // refresh() puts the slider back to the largest amount, so the player's choice is read before
    // it and clamped to the new limits after it. If he chose 50 and only 30 still fit, he gets 30;
    // a choice of 20 stays 20.
    const std::int64_t chosen = _amount->choice().count;
    refresh();
    CountChoice choice = _amount->choice();
    choice.count = std::clamp(chosen, choice.least, choice.most);
    _amount->setChoice(choice);
    // For the base or a tech of the player, _price holds the fixed price, which the count of the
    // hidden slider must not replace.
    if (child("main.slider_panel").visible()) given();
  });
  setClickEnv("camp_tech_pop.levelUp_btn", "main.button_levelup");
  setClickEnv("camp_tech_pop.back_btn", "main.button_close");
  notifyWaiting("enter_campwar_tech_pop_view");
}

void CampWarTechPopMediator::refresh() {
  const CampWarTechnology techs = _game.getPlayerTech();
  const int level = _data.isBaseTech ? techs.getBaseLevel() : techs.getLevel(_data.point);
  const int highest = _data.isBaseTech ? techs.getMaxBaseLevel() : techs.getMaxLevel(_data.point);
  const Value& row = _data.isBaseTech ? techs.getBase(level).record() : techs.getPoint(_data.point);
  const bool shared = !_data.isBaseTech && techs.isShared(_data.point);
  setText("main.name", text(row["Name"].view()));
  setText("main.normal_icon.img_level.level_info", std::to_string(level) + "/" + std::to_string(highest));
  const std::string box = "seatBox" + std::to_string(_game.getShownCamp());
  view()
      .child<Sprite>("main.normal_icon.icon")
      .setPicture(Pictures::icon(_data.isBaseTech ? box : row["Icon"].view(), 128));
  showLevels(level, highest);

  // The top level is tested first, so a finished tech shows the sign for it and never a reason for
  // being locked. Otherwise an empty reason means that the level can be bought.
  const bool top = level >= highest;
  const std::string lock = top ? std::string() : whyLocked(techs);
  const bool open = !top && lock.empty();
  child("main.img_max_level").setVisible(top);
  child("main.lock_panel").setVisible(!lock.empty());
  setText("main.lock_panel.text", lock);
  child("main.button_levelup").setVisible(open);
  child("main.slider_panel").setVisible(open && shared);
  child("main.progress").setVisible(!top && shared);
  // showCamp sets _price and the cost itself; what follows is for fixed prices.
  if (shared) return showCamp(techs);
  _price =
      _data.isBaseTech ? techs.getBasePrice() : Amount{techs.getCurrency(_data.point), techs.getPrice(_data.point)};
  if (open) _cost->setCost({.id = _price.id, .amount = _price.amount});
}

/// Offers as much as the level still takes and the player has, but never less than the smallest amount, even if he
/// can't pay that.
void CampWarTechPopMediator::showCamp(const CampWarTechnology& techs) {
  const Value& smallest = world().config().constant("GB_GroupTechEach");
  const std::int64_t need = techs.getPrice(_data.point), exp = techs.getExp(_data.point), left = need - exp;
  _price.id = smallest["itemId"].text();
  // The smallest gift shrinks to what the level still takes. With a need of 100, an exp of 95 and
  // a smallest gift of 10, `least` is 5.
  const std::int64_t held = get<BagSystem>().getItemCount(_price.id),
                     least = std::min(smallest["amount"].integer(), left);
  // Taking `least` as the floor keeps `most` from falling below it, which the clamp after a
  // level-up event requires. With 60 left, a least amount of 10 and 3 held, `most` is 10.
  const std::int64_t most = std::max(least, std::min(left, held));
  _price.amount = most;
  _amount->setChoice({.count = most, .most = most, .least = least});
  _cost->setCost({.id = _price.id, .amount = most});
  // The old _exp is where the animation starts, so it may be overwritten only after this call.
  showLoadingBar(exp, need, _exp);
  _exp = exp;
}

void CampWarTechPopMediator::showLoadingBar(std::int64_t exp, std::int64_t need, std::int64_t before) {
  setText("main.progress.exp", GameStyle::amountText(exp) + "/" + GameStyle::amountText(need));
  if (before == exp) return;
  // The bar never falls below 1 percent: 0 of 200 gives 1, and 50 of 200 gives 25. Raising `need`
  // to at least 1 avoids a division by zero.
  const auto percent = [need](std::int64_t amount) {
    return std::max(1.0f, 100 * static_cast<float>(amount) / static_cast<float>(std::max<std::int64_t>(1, need)));
  };
  auto& bar = view().child<Bar>("main.progress.loading_bar");
  constexpr int kFilling = 1;
  // A filling that still runs would go on moving the bar against the new value.
  bar.stopActionsByTag(kFilling);
  // There is nothing to animate from when `before` is -1, nor when the exp has dropped, so the bar
  // jumps to its value.
  if (before < 0 || before > exp) return bar.setPercent(percent(exp));
  bar.run(fillBar(0.5f, percent(before), percent(exp)).tagWith(kFilling));
}

std::string CampWarTechPopMediator::whyLocked(const CampWarTechnology& techs) const {
  if (_data.isBaseTech || techs.isTechPointCanUnlock(_data.point)) return {};
  if (techs.isShared(_data.point)) return text("CampWar_Tech_UI23", Value::map({{"num", techs.getWeek(_data.point)}}));
  // The missing id may belong to a tech or to a level of the base. Whether getPoint knows it
  // decides the table for the name and the wording.
  const std::string missing = techs.getMissing(_data.point);
  const bool isTech = !techs.getPoint(missing).isNull();
  const std::string name =
      text(world().config().getDataByNameIdAndKey(isTech ? "GBCTechMain" : "GBCTechBase", missing, "Name").view());
  return text(isTech ? "CampWar_Tech_NeedTech" : "CampWar_Tech_NeedBase", Value::map({{"name", name}}));
}

void CampWarTechPopMediator::showLevels(int level, int highest) {
  struct Shown {
    std::string title;
    int level = 0;
  };
  const auto numbered = [this](int number) {
    return Shown{text("Task_UI29", Value::map({{"level", number}})) + ":", number};
  };
  const bool top = level >= highest;
  // At level 0 there is no present effect, so the cards show level 1 and the highest level. At
  // level 2 of 5 they show 2 and 3.
  const Shown first = level == 0 ? numbered(1) : Shown{text("CampWar_Tech_UI14"), level};
  const Shown second = level == 0 ? numbered(highest) : Shown{text("CampWar_Tech_UI15"), level + 1};
  const auto show = [this](const std::string& card, const Shown& shown) {
    setText(card + ".title", shown.title);
    setText(card + ".content", describe(shown.level));
  };
  show("main.now", first);
  // A tech with a single level would show level 1 on both cards at level 0, so the second card is
  // hidden then.
  child("main.next").setVisible(!top && second.level > 1);
  if (!top) show("main.next", second);
}

/// The effects at a level, one on each line.
std::string CampWarTechPopMediator::describe(int level) const {
  const CampWarTechnology techs = _game.getPlayerTech();
  const auto wording = [this](const Value& row) {
    return TextTemplate(world().strings().find(row["Desc"].view()).value_or(""));
  };
  if (_data.isBaseTech) return wording(techs.getBase(level)).stringify(techs.getBase(level));
  // A value that is a list has one entry for each level, starting with level 1, so level 3 reads
  // index 2. The level must be at least 1, which showLevels ensures by never describing level 0.
  const TextTemplate::Converters converters{
      {"custom", [level](const Value& byLevel) {
         return byLevel.isList() ? numberText(byLevel.at(static_cast<std::size_t>(level - 1)).number()) : std::string();
       }}};
  std::string lines;
  for (const Value& effect : techs.getPoint(_data.point)["Effect"].items()) {
    const auto row = world().config().row<"GBCTechEffect">(effect.view());
    // Effects without a description add no line, and the line break goes in front of all but the
    // first, so no empty lines arise.
    if (!row["Desc"].view().empty()) lines += (lines.empty() ? "" : "\n") + wording(row).stringify(row, converters);
  }
  return lines;
}

void CampWarTechPopMediator::onClickLevelUp() {
  if (!get<BagSystem>().checkCostEnough(_price.id, _price.amount, Shortage::Tip)) return;
  get<Audio>().play("Se_Click_Common_1");
  const CampWarTechnology techs = _game.getPlayerTech();
  if (_data.isBaseTech) {
    const auto next = techs.getBase(techs.getBaseLevel() + 1);
    if (next.isNull()) return;
    return _system.requestBaseTechUnlock(next["Id"].text(), bind([this] {
                                           get<Audio>().play("Se_Alert_Combat_Levelup");
                                           onTechLevelUpSuc();
                                         }));
  }
  if (!techs.isShared(_data.point))
    return _system.requestPlayerTechLevelUp(_data.point, bind([this] {
                                              onTechLevelUpSuc();
                                              get<Audio>().play("Se_Effect_Common_Levelup");
                                            }));
  // The state before the gift is kept for the callback, which tells by it what the gift did. The
  // same level with exp going from 40 to 55 gives a tip with 15; another level counts as a
  // level-up.
  const int level = techs.getLevel(_data.point);
  const std::int64_t exp = techs.getExp(_data.point);
  _system.requestCampTechLevelUp(
      _data.point, _price.amount, bind([this, level, exp] {
        const CampWarTechnology now = _game.getPlayerTech();
        if (now.getLevel(_data.point) != level) return onTechLevelUpSuc();
        showTip(text("CampWar_Tech_UI21", Value::map({{"exp", now.getExp(_data.point) - exp}})));
        get<Audio>().play("Se_Effect_Common_Levelup");
        refresh();
      }));
}

void CampWarTechPopMediator::onTechLevelUpSuc() {
  Clip& clip = child("main.normal_icon.anim_node").make<Clip>("levelup_zhenyingtianfushu");
  clip.playOnce();
  clip.atEnd([&clip] { clip.remove(); });
  // Must be reset before refresh(), or the bar of a shared tech could start from the exp of the
  // level just finished.
  _exp = -1;
  refresh();
}

}  // namespace qel
