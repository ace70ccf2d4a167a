/*
 * Plays queued effects one at a time. add() fills the queue, a timer from checkDisplayList() looks
 * until the mode's screen is on top, and runCurEffect() then hands the front effect to the handler
 * for its "type". That handler's `next` starts the timer again, which closes the circle.
 * _doingAction tells whether an effect is running, and _shown numbers the effects so that a stale
 * `next` can be told from the current one.
 */
#include "qel/gameplay/common/grid/EffectPlayback.h"

#include <utility>

#include "config/ConfigReader.h"
#include "engine/Stage.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/condition/model/Conditionkeeper.h"
#include "qel/gameplay/grid/model/GridTypes.h"
#include "qel/gameplay/myth/model/MythEnemyRow.h"
#include "qel/utils/Audio.h"

namespace qel {

// The common handlers go in first, so a mode that later calls on() with the same type replaces
// them.
EffectPlayback::EffectPlayback(Client& client, Mode mode) : Actor(client), _mode(std::move(mode)) {
  addCommonHandlers();
}

void EffectPlayback::add(const Value& display) {
  // The new effects go in front as a block and keep their own order: with c waiting, adding a, b
  // gives a, b, c.
  _displayList.insert(_displayList.begin(), display.items().begin(), display.items().end());
  // While an effect runs, its `next` will start the timer, so it must not be started here.
  if (!_doingAction && waiting()) checkDisplayList();
}

void EffectPlayback::clear() {
  _displayList.clear();
  _doingAction = false;
  // Resetting _doingAction is not enough, because the next effect sets it again. The new number
  // makes a `next` from before the clearing fail its comparison.
  ++_shown;
  _checkDisplayList = {};
}

void EffectPlayback::checkDisplayList() {
  _doingAction = false;
  constexpr float kLook = 1;
  _checkDisplayList = client().stage().scheduler().every(
      kLook,
      [this](float) {
        if (!_mode.isOnTop()) return;
        // The timer is dropped before the effect runs. A handler may call `next` at once, which
        // stores a new timer here, and dropping it afterwards would lose that one.
        _checkDisplayList = {};
        runCurEffect();
      },
      true);
}

void EffectPlayback::runCurEffect() {
  if (_displayList.empty()) return;
  _doingAction = true;
  // Taken out of the queue before the handler runs, because the handler may add or clear effects.
  // The value ends with this method, so a handler that finishes later has to copy what it needs.
  const Value effect = std::move(_displayList.front());
  _displayList.pop_front();
  // If effect 5 calls this twice, the second call finds _doingAction false; if it calls after
  // effect 6 has begun, 5 no longer equals _shown. Both calls do nothing.
  const Next next = bind([this, number = ++_shown] {
    if (number == _shown && _doingAction) checkDisplayList();
  });
  const auto handler = _handlers.find(effect["type"].text());
  // An effect without a handler counts as seen, otherwise the queue would stop here.
  if (handler == _handlers.end()) return next();
  handler->second(effect, next);
}

void EffectPlayback::addCommonHandlers() {
  using namespace MythEffectType;
  // Registers an effect that is only a tip. Empty words mean neither sound nor tip, but `next`
  // runs in both cases. The handler keeps the bare pointer `sound`, so pass string literals.
  const auto shows = [this](const char* type, std::function<std::string(const Value&)> words, const char* sound = "") {
    on(type, [this, words = std::move(words), sound](const Value& effect, const Next& next) {
      if (const std::string tip = words(effect); !tip.empty()) {
        if (*sound) get<Audio>().play(sound);
        showTip(tip);
      }
      next();
    });
  };
  shows(kTip, [this](const Value& effect) { return text(effect["text"].text()); });
  shows(kCostFail, [this](const Value& effect) {
    const Reward cost = readFields<Reward>(effect["cost"].at(0));
    return text("Myth_COST_FAIL", Value::map({{"num", cost.amount}, {"name", RewardSystem(world()).getName(cost)}}));
  });
  shows(kConditionFail,
        [this](const Value& effect) { return world().get<Conditionkeeper>().getConditionDesc(effect["condition"]); });
  shows(kChangeHp, [this](const Value& effect) {
    // A share of 0.25 gives the recovery text with 25, and -0.1 the other text with 10. The sound
    // is played here because only a gain has one.
    const double share = effect["a"].number();
    if (share > 0) get<Audio>().play("Se_Alert_Add_Life");
    return text(share > 0 ? "MYTH_RECOVERY_RATE" : "MYTH_DELETE_RECOVERY_RATE",
                Value::map({{"hpRate", std::abs(share) * 100}}));
  });
  shows(kChangeAnger, [this](const Value& effect) {
    const double amount = effect["b"].number();
    if (amount == 0) return std::string();
    return text(amount > 0 ? "MYTH_ANGER_ADD_NUM" : "MYTH_ANGER_SUB_NUM", Value::map({{"count", amount}}));
  });
  shows(
      kAddBuff,
      [this](const Value& effect) {
        const auto buff = world().config().row<"MythBuff">(effect["buff"].text());
        return buff.isMap() ? text(buff["Name"].text()) + ". " + text(buff["Desc"].text(), buff) : "";
      },
      "Se_Alert_Add_Buff");
  // Gives an empty name for an unknown hero, which the handlers below take as "show no tip". They
  // capture it by value because it ends with this method.
  const auto nameOf = [this](const Value& id) {
    const auto* hero = world().config().find<MythEnemyRow>(id.view());
    return hero ? text(hero->name) : "";
  };
  shows(
      kAddHero,
      [this, nameOf](const Value& effect) {
        const std::string name = nameOf(effect["id"]);
        if (name.empty()) return name;
        return text(_mode.isInTeam(effect["id"].text()) ? "MYTH_HERO_ENTER_TEAM" : "MYTH_HERO_ENTER_HERO_LIST",
                    Value::map({{"heroName", name}}));
      },
      "Se_Alert_Add_Team");
  on(kSubHero, [this, nameOf](const Value& effect, const Next& next) {
    for (const Value& id : effect["idList"].items())
      if (const std::string name = nameOf(id); !name.empty())
        showTip(text("MYTH_HERO_LEAVE_TEAM", Value::map({{"heroName", name}})));
    next();
  });

  const auto gives = [this](const char* type, std::function<Value(const Value&)> goods) {
    on(type, [this, goods = std::move(goods)](const Value& effect, const Next& next) {
      // Adds up equal rewards, because a day in the tower may begin with those for many floors.
      const Rewards list = RewardSystem::mergeRewards({readFields<Rewards>(goods(effect))});
      if (list.empty()) return next();
      popup(kGetRewardView, {.rewards = list, .desc = effect["desc"].isText() ? text(effect["desc"].text()) : ""},
            [next](const None&) { next(); });
    });
  };
  gives(kReward, [](const Value& effect) { return effect["reward"]; });
  // "item" and "amount" are parallel lists: items a, b with amounts 2, 1 become two rewards, 2 of
  // a and 1 of b.
  gives(kGetItem, [](const Value& effect) {
    constexpr int kOfTheMap = static_cast<int>(RewardType::kMythGrow);
    Value list = Value::list();
    for (std::size_t i = 0; i < effect["item"].size(); ++i)
      list.push(Value::map({{"type", kOfTheMap}, {"code", effect["item"].at(i)}, {"amount", effect["amount"].at(i)}}));
    return list;
  });

  // The field holds either one name as text or a list of names. `next` goes on to playStories, so
  // the queue waits until the stories have ended.
  const auto plays = [this](const char* type, const char* key) {
    on(type, [this, key](const Value& effect, const Next& next) {
      std::vector<std::string> names;
      if (effect[key].isText()) names.push_back(effect[key].text());
      for (const Value& name : effect[key].items()) names.push_back(name.text());
      _mode.playStories(names, next);
    });
  };
  plays(kPlot, "id");
  plays(kStory, "story");
}

}  // namespace qel
