#include "qel/gameplay/ladder/view/LadderResultMediator.h"

#include <algorithm>
#include <cmath>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {

constexpr float kGround = 168, kTop = 386;  // feet on the first and on the last rung
constexpr float kOwn = 0.9f, kRival = 0.81f;
constexpr float kClimb = 1.1f;  // seconds

}  // namespace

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
  _data.status == LadderChallengeStatus::kPromote ? showSeries() : showScore();

  get<IconFactory>().fill(child("edges.reward"), _data.reward, {.size = 70});
  child("edges.unpaid").setVisible(_data.reward.empty() && _system.getStanding().paid == 0);
  onTap("edges.btn_exit", [this] { _system.enterLadderMainView(); });
  child("edges.btn_replay").setVisible(data.watched);
  onTap("edges.btn_replay",
        [this] { playBattle(client(), {.back = Route::to(kRTPvpEntranceView), .replay = "last"}); });
}

void LadderResultMediator::showSide(const char* line, const std::string& name, const LadderResult::Side& side) {
  const std::string path = std::string(line) + ".";
  setText(path + "Text_name", name);
  setText(path + "Text_grade", LadderGrade(world(), side.newGrade).getName());
  setText(path + "Text_power", std::to_string(static_cast<int>(side.useEnergy / 1000)));
  setText(path + "Text_hero", std::to_string(side.deadHeroCnt));
}

void LadderResultMediator::climb(const char* place, const LadderResult::Side& side, const std::string& head,
                                 float scale, bool mirrored) {
  const LadderGrade grade(world(), side.grade);
  const auto rung = [&](int score) {
    const float range = static_cast<float>(std::min(grade.high() - grade.low(), 300));
    const float share = std::clamp(static_cast<float>(score - grade.low()) / range, 0.0f, 1.0f);
    return kGround + (kTop - kGround) * std::round(share * 10) / 10;
  };
  Node& node = child(std::string("backgroundBG.scene.") + place);
  Figure& figure = standOn(world(), node, head, scale, mirrored);
  figure.play(side.win == 1 ? "win" : "hurt", side.win == 1);
  const float x = node.position().x;
  node.setPosition(x, rung(side.score));
  node.run(sequence({delay(0.4f), moveTo(kClimb, {x, rung(side.newScore)}).eased(Ease::inOutQuad)}));
}

void LadderResultMediator::showScore() {
  const LadderResult::Side& side = own();
  const LadderGrade grade(world(), side.newGrade);
  const int change = side.newScore - side.score, range = grade.high() - grade.low();
  setText("main.prog.score_value", GameStyle::changeText(change));
  if (change > 0) GameStyle::setTrendText(label("main.prog.score_value"), true);
  if (grade.isScoreTypeGrade()) {
    child("main.prog.bar1").setVisible(false);
    return setText("main.prog.Text_totalscore", text("Ladder_Place", Value::map({{"rank", std::max(1, _data.rank)}})));
  }
  setText("main.prog.Text_totalscore",
          side.newGrade < side.grade
              ? text("Ladder_GradeDown", Value::map({{"name", grade.getName()}}))
              : std::to_string(std::min(side.newScore - grade.low(), range)) + "/" + std::to_string(range));
  const auto percent = [&](int score) {
    return 100.0f * static_cast<float>(score - grade.low()) / static_cast<float>(range);
  };
  auto& bar = view().child<Bar>("main.prog.bar1");
  const float from = std::clamp(percent(side.score), 0.0f, 100.0f), to = percent(side.newScore);
  bar.setPercent(from);
  bar.run(sequence({delay(kClimb), progress(0.3f, [from, to](Node& node, float share) {
                      static_cast<Bar&>(node).setPercent(from + (to - from) * share);
                    })}));
}

/// The matches of a series so far: stars for those that were won.
void LadderResultMediator::showSeries() {
  const Value& row = LadderGrade(world(), own().grade).getConfig();
  const std::vector<int> series = _system.getStanding().series;
  const bool up = own().newGrade > own().grade;
  setText("main.prog.score_value",
          up ? text("Ladder_GradeUp", Value::map({{"name", LadderGrade(world(), own().newGrade).getName()}})) : "");
  child("main.prog.score_value").setScale(1);
  child("main.prog.bar1").setVisible(false);
  child("main.prog.Text_totalscore").setVisible(!up);
  setText("main.prog.Text_totalscore", text("RTPK_UI_03", Value::map({{"num", row["UpgradeWin"]}})));
  Node& strip = child("main.prog.promote");
  strip.setVisible(true);
  for (std::size_t i = 0; i < static_cast<std::size_t>(row["UpgradeMatch"].integer()); ++i) {
    Node& star = strip.add(child("series").clone());
    const bool won = i < series.size() && series[i] == 1;
    star.setGray(!won).setOpacity(i < series.size() ? 255 : 90);
  }
}

}  // namespace qel
