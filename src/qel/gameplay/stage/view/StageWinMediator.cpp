#include "qel/gameplay/stage/view/StageWinMediator.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Sprite.h"
#include "qel/battle/view/LastBattle.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/stage/controller/MapWay.h"
#include "qel/gameplay/stage/controller/PointSummary.h"
#include "qel/gameplay/stage/controller/StageSystem.h"
#include "qel/gameplay/stage/model/EliteStagePoint.h"
#include "qel/gameplay/stage/model/HardStagePoint.h"
#include "qel/gameplay/stage/view/PopIn.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {

void StageWinMediator::enterWithData(const StageWin& data) {
  _data = data;
  get<Audio>().stopAll(AudioType::Music);
  get<Audio>().play("Mus_Battle_Win");
  const BaseStagePoint* point = get<StageSystem>().getPointById(data.pointId);
  if (!point) return after(0, [this] { close(); });
  get<StageSystem>().noteNewHeroes(data.firstRewards);
  if (!data.firstRewards.empty() && !point->isHide() && point->getOwner().isPass())
    get<StageSystem>().noteWonMap(point->getOwner().getId());
  onTap("main.btn_ok", [this] { leave(); });
  onTap("main.btn_again", [this] { leave(_data.pointId); });
  const std::string next = nextFight(*point);
  child("main.btn_next").setVisible(!next.empty());
  onTap("main.btn_next", [this, next] { leave(next); });
  setClickEnv("stageWin.ok_btn", "main.btn_ok");

  // Stars from earlier victories are kept.
  const int held = std::max(data.stars, point->getStarCount());
  const Value& star = point->getConfig()["StarCondition"].at(static_cast<std::size_t>(held));
  std::string hint = whoHasFallen(client());
  if (!star.isNull())
    hint = text("Stage_NextStar", Value::map({{"what", starText(world(), star)}})) + (hint.empty() ? "" : "\n") + hint;
  child("main.card.hint").setVisible(!hint.empty());
  setText("main.card.hint", hint);
  child("main.btn_again").setVisible(held < point->getTotalStarCount());
  setText("main.btn_again.cost", std::to_string(point->getCostEnergy()));
  const auto* elite = dynamic_cast<const EliteStagePoint*>(point);
  child("main.btn_again").setGray(elite && elite->getChallengeTimes() <= 0);
  if (!next.empty()) {
    const BaseStagePoint& nextPoint = *get<StageSystem>().getPointById(next);
    setText("main.btn_next.cost", std::to_string(nextPoint.getCostEnergy()));
    // Players who begin the next fight from here don't see the point's description on the map.
    setText("main.btn_next.advice", nextPoint.getDesc());
  }
  showWinners(client(), child("main.winners"));
  showExp();
  showStars(held, point->getTotalStarCount());
  showRewards();
  const auto* hard = dynamic_cast<const HardStagePoint*>(point);
  child("main.card.waits").setVisible(hard && hard->getRewardStatus() == kHardPointRewardStatus::kCanGet);

  Node& burst = child("main.burst");
  burst.setScale(0.6f).setRotation(-12);
  burst.run(together({scaleTo(0.26f, 1).eased(Ease::outBack), rotateTo(0.26f, 0).eased(Ease::outBack)}));
  for (const char* path : {"main.card", "main.ribbon"}) {
    child(path).setScale(Vec2{0, 1});
    child(path).run(scaleTo(0.26f, Vec2{1, 1}).eased(Ease::outBack));
  }
  after(0.8f, [this] { notifyWaiting("battle_finish"); });
}

void StageWinMediator::showStars(int stars, int most) {
  constexpr float kSize = 84;
  for (int i = 0; i < most; ++i) {
    const float wait = 0.4f + 0.24f * static_cast<float>(i);
    Node& star = popIn(child("main.card.stars"), std::make_unique<Sprite>(Pictures::icon("star", kSize)), wait);
    if (i < stars) {
      after(wait, [this] { get<Audio>().play("Se_Alert_Gain"); });
    } else {
      star.setGray(true).setOpacity(90);
    }
  }
}

void StageWinMediator::showRewards() {
  // kRoom icons fit in full size; more of them are drawn smaller.
  constexpr float kSize = 84, kRoom = 6;
  const Rewards all = RewardSystem::mergeRewards({_data.firstRewards, _data.rewards});
  const float size = kSize * std::min(1.0f, kRoom / static_cast<float>(all.size()));
  float wait = 1.1f;
  for (const Reward& reward : all)
    popIn(child("main.card.icons"), get<IconFactory>().createRewardIcon(reward, {.size = size}), wait += 0.07f);
  // The buttons appear last, so that the player sees the rewards first.
  for (const char* way : {"main.btn_again", "main.btn_ok", "main.btn_next"})
    Movements::slideIn(child(way), {0, -60}, wait);
  client().stage().protect(view(), wait + kGlance);
}

/// Fills the bar with the experience that the fight gave. At a new level the bar begins again from 0.
void StageWinMediator::showExp() {
  const Player& player = get<DevelopSystem>().getPlayer();
  const auto exp = static_cast<double>(player.getExp() - _data.exp);
  const auto need = static_cast<double>(player.getNeedExp());
  const bool isNewLevel = exp < 0;
  const auto showLevel = [this](int level) {
    setText("main.card.exp.level", text("Stage_Level", Value::map({{"num", level}})));
  };
  const auto fill = [](double from, double to) {
    return scrollNumber(0.5f, from, to,
                        [](Node& bar, double percent) { bar.as<Bar>().setPercent(static_cast<float>(percent)); });
  };
  const auto percent = [need](double held) { return need > 0 ? std::clamp(100 * held / need, 0.0, 100.0) : 100; };
  setText("main.card.exp.gained", text("Stage_Exp", Value::map({{"num", _data.exp}})));
  showLevel(player.getLevel() - (isNewLevel ? 1 : 0));
  const double before = percent(isNewLevel ? need + exp : exp), now = percent(exp + static_cast<double>(_data.exp));
  Node& bar = child("main.card.exp.bar");
  bar.as<Bar>().setPercent(static_cast<float>(before));
  if (!isNewLevel) return bar.run(sequence({delay(0.6f), fill(before, now)}));
  bar.run(sequence({delay(0.6f), fill(before, 100), call([this, showLevel, level = player.getLevel()] {
                      showLevel(level);
                      child("main.card.exp.level").run(swell(0.4f));
                      get<Audio>().play("Se_Alert_Gain");
                    }),
                    fill(0, now)}));
}

/// The id of the next point; "" when it isn't open, or the player should see the map first.
std::string StageWinMediator::nextFight(const BaseStagePoint& won) const {
  // After a hard point the player claims the rewards and reads about the next point's two enemies first.
  if (won.getType() == StageType::kHard) return {};
  if (won.getConfig()["ButtonNextPoint"].integer() == 0) return {};
  const BaseStagePoint* next = get<StageSystem>().getPointById(won.getConfig()["NextPoint"].at(0).view());
  if (!next || next->isPass() || !next->isUnlock()) return {};
  // The map says what helps a weak team, and warns of fights that end in an unusual way, so the player goes there
  // first.
  if (const PointSummary summary = PointSummary::of(world(), *next); summary.weak() || !summary.ends.empty()) return {};
  if (get<StageSystem>().hasNewHeroes() || hasNewFunctions(client())) return {};
  return next->getId();
}

void StageWinMediator::leave(const std::string& toFight) {
  const auto go = [this, toFight] {
    // The popup stays open until the next fight begins, because a player without stamina still needs its other buttons.
    if (!toFight.empty()) return get<StageSystem>().requestEnter(toFight);
    close();
    const BaseStagePoint& point = *get<StageSystem>().getPointById(_data.pointId);
    OpenStage next{.stageType = point.getType(), .mapId = point.getOwner().getId()};
    if (point.getType() == StageType::kHard) next.pointId = point.getId();
    next.won = get<StageSystem>().takeWonMap(next.mapId);
    // Always goes to the map. A tutorial that is due waits until the player goes home by himself.
    leaveBattle(client(), Route::to(kStageView, next));
  };
  if (!get<DevelopSystem>().popupPlayerLevelup(true, bind(go))) go();
}

}  // namespace qel
