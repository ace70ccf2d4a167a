/*
 * Shows how a match ended and animates what it did to both players. enterWithData stores the
 * result first, since own, rival and getResult read it from _data, then fills the two lines,
 * starts both climbs and shows either the points or the series. climb builds one chain of actions
 * per figure, which calls markRung on the way up and bringNextLadder after a new grade. Those
 * calls run later, so they carry copies of what they need.
 */
#include "qel/gameplay/ladder/view/LadderResultMediator.h"

#include <algorithm>
#include <cmath>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/FillBar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {

// The height of a figure's feet on the first rung, on the last one, and on the platform above.
constexpr float kLowestRung = 168, kHighestRung = 386, kPlatform = 544;
constexpr int kRungs = 10;
// The scale of the player's figure, and of the rival's.
constexpr float kOwn = 0.9f, kRival = 0.81f;
// Seconds before the figures move, and for the whole way.
constexpr float kWait = 0.4f, kClimb = 1.1f;

// Rungs lie 21.8 apart: rung 0 is at 168, rung 5 at 277 and rung 10 at 386.
float heightOf(int rung) { return kLowestRung + (kHighestRung - kLowestRung) * static_cast<float>(rung) / kRungs; }

}  // namespace

// Finds the side by the player's id. If the result has no such side, a static empty one is
// returned, so the reference stays valid and callers needn't check.
const LadderResult::Side& LadderResultMediator::own() const {
  static const LadderResult::Side kNobody;
  const auto side = _data.fightResult.results.find(world().get<Player>().getRid());
  return side == _data.fightResult.results.end() ? kNobody : side->second;
}

const LadderResult::Side& LadderResultMediator::rival() const {
  static const LadderResult::Side kNobody;
  const auto side = _data.fightResult.results.find(_data.rival.rid);
  return side == _data.fightResult.results.end() ? kNobody : side->second;
}

void LadderResultMediator::enterWithData(const LadderResult& data) {
  // Has to come first: the lines below read the match through _data.
  _data = data;
  const bool won = getResult();
  const Player& player = world().get<Player>();
  setText("main.ribbon.title", text(won ? "Ladder_Win" : "Ladder_Lose"));
  child("confetti").setVisible(won);
  child("main.burst").setVisible(won);
  get<Audio>().stopAll(AudioType::Music);
  get<Audio>().play(won ? "Mus_Battle_Win" : "Mus_Battle_Lose");
  showSide("main.own_line", player.getNickName(), own());
  showSide("main.rival_line", _data.rival.nickname, rival());
  climb("own", own(), player.getHeadId(), kOwn, false);
  climb("rival", rival(), _data.rival.headImg, kRival, true);

  const LadderGrade grade(world(), own().newGrade);
  view().child<Sprite>("main.prog.Image_grade").setPicture(Pictures::icon(grade.getPicture(), 60));
  child("main.next").setVisible(!grade.isScoreTypeGrade());
  const LadderGrade next(world(), own().newGrade + 1);
  view().child<Sprite>("main.next.icon").setPicture(Pictures::icon(next.getPicture(), 36));
  setText("main.next.name", next.getName());
  // During a series for promotion the stars of its matches take the place of the points bar.
  _data.status == LadderChallengeStatus::kPromote ? showSeries() : showScore();

  get<IconFactory>().fill(child("edges.reward"), _data.reward, {.size = 70});
  child("main.unpaid").setVisible(_data.reward.empty());
  // This text sits inside the part that is visible only when there is no reward.
  if (_data.tooShort) setText("main.unpaid.text", text("Ladder_TooShort"));
  onTap("edges.btn_exit", [this] { _system.enterLadderMainView(); });
  child("edges.btn_replay").setVisible(data.watched);
  onTap("edges.btn_replay",
        [this] { playBattle(client(), {.back = Route::to(kRTPvpEntranceView), .replay = "last"}); });
}

void LadderResultMediator::showSide(const char* line, const std::string& name, const LadderResult::Side& side) {
  const std::string path = std::string(line) + ".";
  setText(path + "Text_name", name);
  setText(path + "Text_grade", LadderGrade(world(), side.newGrade).getName());
  // Shown in whole thousands, cut off and not rounded: 12900 gives 12.
  setText(path + "Text_power", std::to_string(static_cast<int>(side.useEnergy / 1000)));
  setText(path + "Text_hero", std::to_string(side.deadHeroCnt));
}

/// Moves a figure rung by rung, and marks the rungs on the way up. With a new grade it steps onto the platform.
void LadderResultMediator::climb(const std::string& place, const LadderResult::Side& side, const std::string& head,
                                 float scale, bool mirrored) {
  // Rungs are measured on the grade held before the match, for the old score and the new one
  // alike.
  const LadderGrade grade(world(), side.grade);
  const auto rungOf = [&](int score) {
    // Takes at most 300 points as the whole ladder, so in a wider grade the figure reaches the
    // last rung 300 points above the bottom. In a grade from 1200 to 1500, a score of 1290 is a
    // share of 0.3 and stands on rung 3.
    const float range = static_cast<float>(std::min(grade.highestScore() - grade.lowestScore(), 300));
    const float share = std::clamp(static_cast<float>(score - grade.lowestScore()) / range, 0.0f, 1.0f);
    return static_cast<int>(std::round(share * kRungs));
  };
  Node& node = child("backgroundBG.scene." + place);
  Figure& figure = standOn(world(), node, head, scale, mirrored);
  figure.play(side.win == 1 ? "win" : "hurt", side.win == 1);
  const bool risen = side.newGrade > side.grade;
  // A new grade leads to the last rung whatever the new score is. A score below the old grade's
  // bottom is clamped to rung 0, so the figure slides to the ground.
  const int from = rungOf(side.score), to = risen ? kRungs : rungOf(side.newScore), step = to < from ? -1 : 1;
  // The whole way takes the same time however long it is: from rung 3 to 7 each of the 4 steps
  // lasts 0.275 seconds. The max avoids a division by zero when the rung stays the same.
  const float x = node.position().x, pace = kClimb / static_cast<float>(std::max(1, std::abs(to - from)));
  node.setPosition(x, heightOf(from));
  std::vector<Action> way{delay(kWait)};
  for (int rung = from; rung != to;) {
    // Steps before moving, so the starting rung gets no mark, and equal rungs leave just the wait.
    rung += step;
    way.push_back(moveTo(pace, {x, heightOf(rung)}).eased(Ease::inOutQuad));
    if (step > 0) way.push_back(call([this, place, rung] { markRung(place, rung); }));
  }
  if (risen) {
    way.push_back(moveTo(0.5f, {x, kPlatform}).eased(Ease::outQuad));
    way.push_back(call([this, place] { bringNextLadder(place); }));
  }
  node.run(sequence(std::move(way)));
}

void LadderResultMediator::markRung(const std::string& place, int rung) {
  Node& ladder = child("backgroundBG.scene.ladder_" + place);
  Node& mark = ladder.add(child("rung").clone());
  // heightOf counts in the scene, but the mark is a child of the ladder, so the ladder's foot is
  // subtracted. This takes the ladder's position as its middle: at y 280 with a height of 240 the
  // foot is at 160, and rung 5 lands at 277 - 160 = 117.
  const float foot = ladder.position().y - ladder.size().height / 2;
  mark.setPosition(10, heightOf(rung) - foot).setScale(0).run(scaleTo(0.2f, 1).eased(Ease::outBack));
}

/// Brings the ladder of the next grade: the platform at the top of the old one becomes its ground.
void LadderResultMediator::bringNextLadder(const std::string& place) {
  // The fall is 544 - 168 = 376, which brings the platform down to the height of the first rung.
  constexpr float kFall = kPlatform - kLowestRung, kSeconds = 0.9f;
  Node& scene = child("backgroundBG.scene");
  const auto fall = [&](Node& node) { node.run(moveBy(kSeconds, {0, -kFall}).eased(Ease::inOutQuad)); };
  for (const char* thing : {"ladder_", "next_"}) {
    Node& old = scene.child(thing + place);
    Node& fresh = scene.add(old.clone(), -1);
    // The copy starts one fall above the old piece and drops by the same distance, so it comes to
    // rest exactly where the old piece stood.
    fresh.setPosition(old.position() + Vec2{0, kFall});
    fall(fresh);
    fall(old);
    old.run(fadeOut(kSeconds));
  }
  // The figure drops with the rest and so stays on its platform.
  fall(scene.child(place));
}

void LadderResultMediator::showScore() {
  const LadderResult::Side& side = own();
  const LadderGrade grade(world(), side.newGrade);
  const int change = side.newScore - side.score, range = grade.highestScore() - grade.lowestScore();
  setText("main.prog.score_value", GameStyle::changeText(change));
  if (change > 0) GameStyle::setTrendText(label("main.prog.score_value"), true);
  // Returns before the bar is touched, as a place has no range to fill. A rank below 1 is shown as
  // 1.
  if (grade.isScoreTypeGrade()) {
    child("main.prog.bar1").setVisible(false);
    return setText("main.prog.Text_totalscore", text("Ladder_Place", Value::map({{"rank", std::max(1, _data.rank)}})));
  }
  setText("main.prog.Text_totalscore",
          side.newGrade < side.grade
              ? text("Ladder_GradeDown", Value::map({{"name", grade.getName()}}))
              : std::to_string(std::min(side.newScore - grade.lowestScore(), range)) + "/" + std::to_string(range));
  const auto percent = [&](int score) {
    return 100.0f * static_cast<float>(score - grade.lowestScore()) / static_cast<float>(range);
  };
  auto& bar = view().child<Bar>("main.prog.bar1");
  // The old score is measured on the new grade, where it may lie outside. After a rise it is below
  // the bottom, so the bar starts at 0.
  const float from = std::clamp(percent(side.score), 0.0f, 100.0f), to = percent(side.newScore);
  bar.setPercent(from);
  // The figure arrives after 0.4 + 1.1 = 1.5 seconds if it moves, so the bar, filling from 1.1 to
  // 1.4, ends just before it.
  bar.run(sequence({delay(kClimb), fillBar(0.3f, from, to)}));
}

/// The matches of a series so far: stars for those that were won.
void LadderResultMediator::showSeries() {
  // Uses the grade before the match: after a promotion the new grade's row would describe a
  // different series.
  const auto row = LadderGrade(world(), own().grade).getConfig();
  const std::vector<int>& series = _data.series;
  const int change = own().newScore - own().score;
  // Lost means that points fell without a new grade. Otherwise, unless the player has risen, the
  // text names the wins that are needed.
  const bool risen = own().newGrade > own().grade, lost = !risen && change < 0;
  child("main.prog.score_value").setVisible(lost);
  setText("main.prog.score_value", GameStyle::changeText(change));
  child("main.prog.bar1").setVisible(false);
  child("main.prog.risen").setVisible(risen);
  child("main.prog.Text_totalscore").setVisible(!risen);
  setText("main.prog.risen",
          text("Ladder_GradeUp", Value::map({{"name", LadderGrade(world(), own().newGrade).getName()}})));
  setText("main.prog.Text_totalscore",
          lost ? text("Ladder_SeriesLost") : text("RTPK_UI_03", Value::map({{"num", row["UpgradeWin"]}})));
  Node& strip = child("main.prog.promote");
  strip.setVisible(true);
  for (std::size_t i = 0; i < static_cast<std::size_t>(row["UpgradeMatch"].integer()); ++i) {
    Node& star = strip.add(child("series").clone());
    // The size is checked before the access, as a series may be shorter than its maximum. With 5
    // matches and results 1 and 0, the first star is bright, the second gray, and the other three
    // gray and faint.
    const bool won = i < series.size() && series[i] == 1;
    star.setGray(!won).setOpacity(i < series.size() ? 255 : 90);
  }
}

}  // namespace qel
