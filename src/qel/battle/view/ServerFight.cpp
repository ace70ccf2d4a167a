#include "qel/battle/view/ServerFight.h"

#include <optional>
#include <utility>

#include "config/ConfigReader.h"
#include "qel/base/AlertView.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

namespace {

constexpr const char* kAutoKey = "Battle_Auto";
constexpr const char* kSpeedKey = "Battle_Speed";  // in hundredths

/// The two things that come in any order.
struct Ending {
  std::optional<Value> answer;  // null when none came
  bool seen = false;
};

void tryDisplayResult(Actor& mode, const ServerFight& fight, Ending& ending) {
  if (!ending.seen || !ending.answer) return;
  const Value answer = *std::exchange(ending.answer, std::nullopt);
  const auto leave = [&client = mode.client(), back = fight.back] { leaveBattle(client, back); };
  if (!answer.isNull() && Service::succeeded(answer)) return fight.done(answer["data"], leave);
  mode.popup(kAlertView, {.title = mode.text("Stage_NoResult"), .content = mode.text(fight.lost), .sureBtn = true},
             [leave](const AlertAnswer&) { leave(); });
}

}  // namespace

void playServerFight(Actor& mode, ServerFight wanted) {
  World& world = mode.world();
  LocalStorage& storage = mode.client().storage();
  const auto fight = std::make_shared<ServerFight>(std::move(wanted));
  const auto ending = std::make_shared<Ending>();
  BattlePlay play{.session = std::make_shared<BattleSession>(fight->setup, fight->seeds, BattleSession::Sends::Inputs)};
  takeBattleConfig(world.config().getRecordById("BattleConfig", fight->config), play.options);
  if (!fight->mayBeSkipped) play.options.skipButton.shown = false;
  const Value& background = world.config().getRecordById("Background", fight->background);
  play.options.place = background["BackgroundPic"].text();
  play.options.music = background["BackgroundMusic"].text();
  play.options.title = fight->title;
  play.options.speed = storage.integer(kSpeedKey, 100) / 100.0;
  takeAuto(mode.client(), storage.boolean(kAutoKey), play.options);
  play.speedChanged = [&storage](double speed) { storage.set(kSpeedKey, static_cast<int>(speed * 100)); };
  play.autoChanged = [&storage](bool on) { storage.set(kAutoKey, on); };
  play.decided = mode.bind([&mode, fight, ending](BattleSession& session) {
    const auto answered = [&mode, fight, ending](const Value& answer) {
      ending->answer = answer;
      tryDisplayResult(mode, *fight, *ending);
    };
    fight->finish(Value::map({{"battle", fight->seeds.logic}, {"resultData", session.resultSummary()}}),
                  mode.bind(answered), mode.bind([answered] { answered({}); }));
  });
  play.seen = mode.bind([&mode, fight, ending](const BattleEnd&) {
    ending->seen = true;
    tryDisplayResult(mode, *fight, *ending);
  });
  playBattle(mode.client(), std::move(play));
}

}  // namespace qel
