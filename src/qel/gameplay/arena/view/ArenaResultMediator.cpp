#include "qel/gameplay/arena/view/ArenaResultMediator.h"

#include <algorithm>
#include <string>
#include <vector>

#include "engine/Action.h"
#include "engine/Backdrop.h"
#include "engine/Figure.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/GameConfigs.h"
#include "qel/gameplay/arena/controller/Arenas.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/gameplay/playerinfo/CombatCompareSystem.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// The scale of the winners' figures, and of the loser's.
constexpr float kFigure = 0.66f, kFallen = 0.9f;
// The heights of the two rows of figures.
constexpr float kFar = 262, kNear = 166;
// Pixels from the screen's edge to the foremost figures, and from there to the next ones behind them.
constexpr float kFront = 344, kStep = 118;
// Seconds until the winners cheer, and until the card appears.
constexpr float kCheer = 0.5f, kCard = 0.9f;
// At most so many winners are shown as figures.
constexpr std::size_t kOnStage = 6;

/// The number of the team that fought last: the first one with a hero who is not defeated, or else the last of all.
int lastWave(const ArenaReport::Side& side) {
  int last = 1;
  for (const ArenaReport::Hero& hero : side.heroes) {
    if (hero.wave > 0 && hero.left > 0) return hero.wave;
    last = std::max(last, hero.wave);
  }
  return last;
}

}  // namespace

AnyArena& ArenaResultMediator::arena() const { return arenaOf(client(), _data.type); }

void ArenaResultMediator::showFight(const ArenaResult& data) {
  _data = data;
  const ArenaReport& report = data.fight.report;
  auto& place = view().child<Backdrop>("backgroundBG");
  if (const std::string scenery = arena().scenery(); place.scenery() != scenery) place.replaceBy(scenery);
  get<Audio>().stopAll(AudioType::Music);
  get<Audio>().play(report.won ? "Mus_Battle_Win" : "Mus_Battle_Lose");
  showSide(report.attacker, true);
  showSide(report.defender, false);
  showTeam(report.attacker, true, report.won);
  showTeam(report.defender, false, !report.won);

  const bool comparable = !world().get<GameConfigs>().has("closeCombatCompare") && !report.defender.rid.empty();
  child("edges.btn_again").setVisible(data.fight.records.present());
  child("edges.combat_compare_btn").setVisible(comparable && !report.isWipe);
  onTap("edges.btn_back", [this] { leave(); });
  onTap("edges.btn_again", [this] {
    // Replays the same records. This popup opens again afterwards.
    AnyArena& arena = this->arena();
    const ArenaFight fight = _data.fight;
    close();
    arena.enterBattle(fight, ArenaBattleFrom::kArenaChallenge);
  });
  onTap("edges.combat_compare_btn", &ArenaResultMediator::compare);
  for (const auto& event : {EVT_ARENA_GETDATACLOSEVIEW, EVT_ARENA_REFRESHARENABYERROR})
    mapEvent(event, [this](const None&) { leave(); });

  for (const char* node : {"main.card", "main.ribbon"}) {
    Node& part = child(node);
    const Vec2 scale = part.scale();
    part.setScale(0.01f).run(sequence({delay(kCard), scaleTo(0.3f, scale).eased(Ease::outBack)}));
  }
  setClickEnv("arena.win_back_btn", "edges.btn_back");
  after(kCard + 0.3f, [this] { notifyWaiting("enter_arena_result_view"); });
}

void ArenaResultMediator::leave() {
  // After a win without a fight there is no battle to leave.
  if (report().isWipe) return close();
  AnyArena& arena = this->arena();
  close();
  arena.leave();
}

void ArenaResultMediator::compare() {
  const ArenaReport::Side& rival = report().defender;
  get<CombatCompareSystem>().requestCombatCmpData(arena().infoType(), rival.rid, arena().infoExtra(rival));
}

void ArenaResultMediator::showSide(const ArenaReport::Side& side, bool left) {
  const std::string card = left ? "edges.left_player" : "edges.right_player";
  Node& place = child(card + ".head");
  Node& head = addWidget<PlayerHeadWidget>(place, {.id = side.headImg,
                                                   .frameId = side.headFrame,
                                                   .level = side.level,
                                                   .vipLevel = side.vip,
                                                   .rid = left ? std::string() : side.rid,
                                                   .showType = arena().infoType(),
                                                   .extraData = arena().infoExtra(side)})
                   .view();
  head.setPosition(place.size().width / 2, place.size().height / 2).setScale(0.82f);
  setText(card + ".name", arena().nameOf(side));
  setText(card + ".hp_text", side.hpMax > 0 ? side.healthText() : arena().standingText(side, false));
  child(card + ".hp").setVisible(side.hpMax > 0);
  view().child<Bar>(card + ".hp").setPercent(static_cast<float>(side.health()));
  // In arenas with grades, both sides show their grade.
  const std::string rank = left ? "edges.left_rank" : "edges.right_rank";
  setText(rank + ".text", arena().standingText(side, false));
  child(rank).setVisible(side.hpMax > 0 && !arena().gradeText(side).empty());
  // Small portraits show all heroes whose figures are not shown: those of other teams, on the bench, and defeated ones.
  Node& reserve = child(left ? "edges.left_reserve" : "edges.right_reserve");
  std::vector<ArenaReport::Hero> others = side.heroes;
  std::erase_if(others, [last = lastWave(side)](const auto& hero) { return hero.wave == last && hero.left > 0; });
  // Many portraits are drawn smaller, or they would lie over the ribbon.
  const float size = others.size() > 8 ? 26 : 40;
  for (const ArenaReport::Hero& hero : others) reserve.add(makePortrait(hero.id, size)).setGray(hero.left <= 0);
  reserve.setVisible(!others.empty());
}

/// The winners cheer. Of the losers only one lies in the middle of his side, because several would lie on each other.
void ArenaResultMediator::showTeam(const ArenaReport::Side& side, bool left, bool won) {
  constexpr std::size_t kMiddle = 3;
  const float middle = child("main.stage").size().width / 2;
  std::vector<std::string> shown;
  for (const ArenaReport::Hero& hero : side.heroes)
    if (hero.wave == lastWave(side) && (!won || hero.left > 0)) shown.push_back(hero.id);
  shown.resize(std::min(shown.size(), won ? kOnStage : 1));
  for (std::size_t i = 0; i < shown.size(); ++i) {
    const std::size_t spot = won ? i : kMiddle;
    const bool far = spot % 2 == 0;
    const float out = middle - kFront + kStep * static_cast<float>(spot / 2) + (far ? 0 : 34);
    auto& puppet = child("main.stage").make<Figure>(shown[i], won ? kFigure : kFallen);
    puppet.setPosition(left ? middle - out : middle + out, far ? kFar : kNear).setZ(far ? 0 : 1);
    if (!left) puppet.setScale({-1, 1});
    if (won) {
      puppet.play("stand");
      after(kCheer + 0.08f * static_cast<float>(spot), [&puppet] { puppet.play("win", true); });
    } else {
      puppet.play("down");
      puppet.setBrightness(-50);
    }
  }
}

}  // namespace qel
