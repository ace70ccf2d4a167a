/*
 * Runs the screen where the heroes and the player hit the enemy who blocks the road, with the
 * cart, the box rack and the boss around it. A hit is shown at once with the damage that the stage
 * works out, counted in _hits, and later sent by report together with others. The server's answers
 * and player synchronizations lead to refresh, which redraws the screen from the stage. The fall
 * of an enemy leads to a report or a refresh, and so to the next enemy. While _hits waits for an
 * answer, the enemy on the screen isn't exchanged.
 */
#include "qel/gameplay/adventure/view/AdventureStageMediator.h"

#include <algorithm>

#include "common/Json.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/adventure/api.h"
#include "qel/gameplay/adventure/view/AdventureBg.h"
#include "qel/gameplay/adventure/view/AdventureEnemy.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/DailySilence.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/RewardBoxView.h"
#include "qel/gameplay/common/SkillTimeline.h"
#include "qel/gameplay/common/StarRow.h"
#include "qel/gameplay/common/TextBoardView.h"
#include "qel/gameplay/common/TimeAgo.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/stage/api.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {

using namespace protocol::adventure;

namespace {

// Where the heroes stand, from the front.
constexpr Vec2 kPlaces[] = {{672, 14}, {576, 52}, {490, 20}};
constexpr Vec2 kEnemyPlace{830, 24};
// Design pixels that an enemy walks, from outside the widest screen.
constexpr float kEnemyWay = 480;
// A note on the device: the player has seen the Road Show's help.
constexpr const char* kHelpShownKey = "AdventureKnown";

}  // namespace

void AdventureStageMediator::enterWithData() {
  // These widgets have to be bound before the first refresh below, because the show methods write
  // to them through the stored pointers.
  _top = &showTopInfo(*this, "", {CurrencyIdKind::kVigour, CurrencyIdKind::kVitality});
  _background = &bindWidget<AdventureBg>("cloth");
  _bossPrice = &bindWidget<CostWidget>("boss.btn_boss.cost", {});
  _allPrice = &bindWidget<CostWidget>("blows.btn_all.cost", {});
  AdventureSystem& system = get<AdventureSystem>();
  onTap("goods.btn_claim", [this] {
    if (const std::int64_t wait = stage().secondsToGoods(); wait > 0)
      return showTip(text("Adventure_NoGoods", Value::map({{"time", timeSpan(world(), wait)}})));
    // Hits that are still unsent go out before the claim does.
    report();
    get<AdventureSystem>().claim(kObtainAdventureReward);
  });
  onTap("goods.btn_roof", [&system] { system.offerRoof(); });
  onTap("boss.btn_boss", &AdventureStageMediator::onClickBoss);
  onTap("boss.head", &AdventureStageMediator::showBossRewards);
  onTap("ways.btn_stops", [this] { push(kAdventureMapView); });
  onTap("ways.btn_team", [this] { push(kAdventureEmbattleView); });
  onTap("ways.btn_help", [this] { popup(kStageElementBoardView, {text("Adventure_Title"), "Adventure_Help"}); });
  onTap("blows.btn_unique", [this] {
    // The tap only notes a wish. If the enemy is still walking in or an answer is pending, the
    // skill is played later, when one of these calls playUniqueSkill again.
    _wantsUniqueSkill = true;
    playUniqueSkill();
  });
  onTap("blows.btn_all", &AdventureStageMediator::onClickAll);
  onTap("enemy_area", &AdventureStageMediator::hitByPlayer);
  // The slots are cloned once, and showRack later finds them by their names, such as "rack.slot0".
  // So this loop has to run before the first refresh.
  for (const AdventureBox& box : stage().getOpenBoxMap()) {
    Node& slot = child("rack").add(child("slot").clone());
    slot.setVisible(true).setName("slot" + std::to_string(box.slot));
    onTap(slot.child("box"), [this, place = box.slot] { onClickBox(place); });
    // The slot number also serves as the index into the list of boxes, so a box has to stand in
    // the list at the position of its slot. onClickBox relies on this, too.
    redPoint(slot.child("box"), [this, place = box.slot] {
      return stage().getOpenBoxMap()[static_cast<std::size_t>(place)].readyAt(world().get<TimeUtil>().now());
    });
  }
  redPoint("ways.btn_team", [this] { return get<DevelopSystem>().isCanEmbattle(TeamType::kAdventure); });
  redPoint("ways.btn_stops", [this] { return !stage().getStopAhead().empty(); });
  setClickEnv("adventure.embattle_btn", "ways.btn_team");
  setClickEnv("adventure.help_btn", "ways.btn_help");
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &AdventureStageMediator::refresh);
  refresh();
  every(1, [this] { tick(); });
  // The interval of the automatic hits comes from the config, in seconds.
  every(static_cast<float>(world().config().constant("Adventure_HangUpSeconds").number()), [this] { hitByHeroes(); });
  get<Service>().ask(kEnterAdventureStage);
}

/// Spends all vigour on hits. New boxes are lost when all slots are taken and as many boxes wait. When there is
/// hardly room for all that the hits bring, the player is warned first, so that he can open some boxes.
void AdventureStageMediator::onClickAll() {
  constexpr const char* kWarning = "AdventureRackFull";
  const std::int64_t room = stage().boxRoom();
  // With room for 3 boxes, hits that bring 3 are spent without a question, and hits that bring 4
  // show the warning, unless the player has silenced it for today.
  if (stage().boxesForAllVigour() <= room || isSilentToday(client(), kWarning)) return spendAllVigour();
  popup(kAdventureWeakTipView,
        {.content = text("Adventure_RackFull", Value::map({{"num", room}})),
         .okText = text("Adventure_All"),
         .key = kWarning},
        [this](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) spendAllVigour();
        });
}

bool AdventureStageMediator::isRackFull() const {
  // Quality 0 marks an empty slot, so one such slot is enough for the rack not to be full.
  return std::ranges::all_of(stage().getOpenBoxMap(), [](const AdventureBox& box) { return box.quality > 0; });
}

void AdventureStageMediator::spendAllVigour() {
  report();
  // The request spends all vigour that the server knows of, also that for hits which are not reported yet.
  _hits.dropUnsent();
  get<Service>().ask(kWipeOneFinishAdEnemy, {}, bind([this](const EnemyRewards& gains) {
                       const Rewards rewards = gains.rewards.read();
                       const bool hasBoxes = gains.boxes > 0;
                       std::string beaten =
                           text(hasBoxes ? "Adventure_BeatenLuggage" : "Adventure_Beaten",
                                Value::map({{"num", gains.enemyNum.value_or(0)}, {"boxes", gains.boxes}}));
                       const std::size_t waiting = stage().getWaitingBoxes().size();
                       // Lines are added only for what happened: first the beaten enemies, then
                       // lost boxes, then boxes that still wait for a slot.
                       if (gains.lost > 0) beaten += "\n" + boxText(gains);
                       if (waiting > 0)
                         beaten += "\n" + text("Adventure_WaitingLuggage", Value::map({{"num", waiting}}));
                       // A reward popup without rewards would be empty, so the text alone appears
                       // as a tip.
                       if (rewards.empty()) return showTip(beaten);
                       popup(kGetRewardView, {.rewards = RewardSystem::mergeRewards({rewards}), .desc = beaten});
                     }));
}

void AdventureStageMediator::didFinishLaunching() {
  notifyWaiting("enter_adventureStage_view");
  // A player who knows the help is offered a new stop instead. The others get the help first, and
  // a new stop is offered to them when the screen resumes.
  if (notesOf(client()).boolean(kHelpShownKey)) return after(0.8f, [this] { offerNewPoint(); });
  // The Road Show's own tutorial explains all that the help says. Any other tutorial doesn't.
  if (get<StoryDirector>().getGuideAgent().getCurrentScriptName() == "adventureGuide")
    return notesOf(client()).set(kHelpShownKey, true);
  after(0.8f, [this] {
    // Checked after the delay, because a popup may have opened meanwhile. The note isn't set in
    // that case, so the help gets another chance at a later launch.
    if (client().scene().popups().getViewCount() > 0) return;
    notesOf(client()).set(kHelpShownKey, true);
    popup(kStageElementBoardView, {text("Adventure_Title"), "Adventure_Help"});
  });
}

void AdventureStageMediator::resumeWithData(const Payload&) {
  // The views for stops and teams that are opened from here can change the current stop and the
  // teams, so everything is read anew.
  refresh();
  offerNewPoint();
}

void AdventureStageMediator::onRemove() {
  // The last hits have to go out before the server is told that the player leaves.
  report();
  get<Service>().ask(kLeaveAdventureStage, {}, {}, {}, Service::Waiting::Hidden);
}

// --- what the screen shows

void AdventureStageMediator::refresh() {
  showCart();
  showBoss();
  showRack();
  showHitButtons();
  // The heroes come before the enemy: a new enemy starts the walk, which plays "run" on the
  // figures in _heroes. Figures made after that would stand still while the road moves.
  showHeroes();
  showCurrentEnemy();
  refreshRedPoints();
}

// Redraws only the parts that change with time or with unsent hits. Heroes, boss and enemy are
// left to refresh.
void AdventureStageMediator::tick() {
  showCart();
  showRack();
  showHitButtons();
  // Boxes get ready as time goes by.
  refreshRedPoints();
  // The value has to match the interval of the timer that calls this method, which is 1 second.
  _hits.addTime(1);
  if (_hits.shouldReport()) report();
}

void AdventureStageMediator::showCart() {
  Node& row = child("goods.rewards");
  const auto rows = stage().getAdventureCanGetRewards();
  // The clones are made anew only when the number of rows differs. On other calls just the amounts
  // are written.
  if (row.children().size() != rows.size()) {
    row.removeChildren();
    for (const auto& reward : rows) {
      Node& one = row.add(child("reward").clone());
      one.setVisible(true);
      one.child<Sprite>("icon").setPicture(Pictures::icon(reward.id, 28));
    }
  }
  bool some = false;
  for (std::size_t i = 0; i < rows.size(); ++i) {
    row.children()[i]->child<Label>("amount").setText(GameStyle::amountText(rows[i].amount));
    some |= rows[i].amount > 0;
  }
  const std::int64_t left = stage().secondsToFull();
  setText("goods.when", left > 0 ? text("Adventure_FullIn", Value::map({{"time", timeSpan(world(), left)}}))
                                 : text("Adventure_Full"));
  const double full = stage().fullness();
  view().child<Bar>("goods.full").setPercent(static_cast<float>(full * 100));
  child("goods.btn_claim").setGray(!some);
  // The fuller the cart, the more things lie on it, so that one sees at a glance whether it is worth unloading. The
  // sacks lie in front, and come first.
  const auto& pile = child("pile").children();
  // With 10 things and a cart 0.35 full, 3.5 is greater than 0.1, 1.1, 2.1 and 3.1, so the last
  // four children are visible. The 0.1 keeps the cart bare when it is empty.
  for (std::size_t i = 0; i < pile.size(); ++i)
    pile[pile.size() - 1 - i]->setVisible(full * static_cast<double>(pile.size()) > static_cast<double>(i) + 0.1);
  const std::int64_t bonus = stage().checkHasOnlineBuff();
  // A full cart gains nothing more, so the bonus is hidden then, even if its time still runs.
  child("bonus").setVisible(bonus > 0 && left > 0);
  // The constant is a share: 0.5 appears as 50.
  setText("bonus.text", text("Adventure_Bonus",
                             Value::map({{"num", world().config().constant("Adventure_OnlineAddition").number() * 100},
                                         {"time", TimeUtil::formatTime("${MM}:${SS}", static_cast<double>(bonus))}})));
}

void AdventureStageMediator::showBoss() {
  const std::string point = stage().getAdventurePoint();
  const int stars = stage().getStarCount(point), index = stage().getBattleIndex(point);
  // Once all fights are won, the button offers a sweep with its own price, and the comparison of
  // strengths is hidden.
  const bool all = stage().isAllPass(point);
  showStars(child("boss.stars"), stars, AdventureStage::kStars, 24);
  setText("boss.btn_boss.what", text(all ? "Adventure_Sweep" : "Adventure_Challenge"));
  _bossPrice->setCost(
      {.id = std::string(CurrencyIdKind::kVitality),
       .amount = world().config().constant(all ? "Adventure_SweepVitality" : "Adventure_BattleVitality").integer()});
  child("boss.numbers").setVisible(!all);
  const std::string why = stage().whyRoadEnds();
  // The reason why the road ends matters only after the last fight here is won. The text is set in
  // any case, but stays hidden until then.
  child("boss.next").setVisible(all && !why.empty());
  setText("boss.next", text("Adventure_RoadEnds", Value::map({{"why", why}})));
  const double own = stage().getTeamBattle(index);
  // The battle index counts from 1 and the list from 0, so the first fight reads entry 0.
  const double needed = stage().getPointConfig(point)["BattleFactor"].at(static_cast<std::size_t>(index) - 1).number();
  setText("boss.numbers.own", GameStyle::amountText(static_cast<std::int64_t>(own)));
  setText("boss.numbers.needed", "/ " + GameStyle::amountText(static_cast<std::int64_t>(needed)));
  GameStyle::setCostText(label("boss.numbers.own"), own >= needed);
}

void AdventureStageMediator::showRack() {
  const std::int64_t now = world().get<TimeUtil>().now();
  for (const AdventureBox& box : stage().getOpenBoxMap()) {
    Node& slot = child("rack.slot" + std::to_string(box.slot));
    auto& cell = slot.child<Cell>("box");
    const auto config = stage().getBoxConfig(box.quality);
    cell.setPicture(box.quality > 0 ? Pictures::icon(config["Picture"].view(), 52) : Picture());
    cell.setQuality(box.quality);
    // An empty slot invites the player to pick up a box while some are waiting. A tap on it then
    // sends a request for this slot, see onClickBox.
    const bool waits = box.quality == 0 && !stage().getWaitingBoxes().empty();
    // The empty slot is tested first, so its end time plays no part in the text.
    slot.child<Label>("time").setText(box.quality == 0   ? text(waits ? "Adventure_PickUp" : "Adventure_Empty")
                                      : box.readyAt(now) ? text("Adventure_Open")
                                                         : timeSpan(world(), box.endTime - now));
  }
}

// The bag doesn't yet reflect the player's hits that are ahead of the server, so they are
// subtracted: 10 in the bag and 3 hits ahead leave 7. The callers treat a result below 0 like 0.
std::int64_t AdventureStageMediator::vigour() const {
  return world().get<Bag>().count(CurrencyIdKind::kVigour) - _hits.playerHitsAhead();
}

void AdventureStageMediator::showHitButtons() {
  const auto [rage, most] = stage().getRage();
  // Each player hit ahead of the server adds 1 to the rage shown, up to the maximum: 18 of 20 with
  // 5 hits ahead shows 20. The maximum of at least 1 in the next line prevents a division by zero.
  const int shown = std::min(rage + _hits.playerHitsAhead(), most);
  view().child<Bar>("blows.flair").setPercent(100 * static_cast<float>(shown) / static_cast<float>(std::max(most, 1)));
  view().child<Button>("blows.btn_unique").setEnabled(shown >= most);
  view().child<Button>("blows.btn_all").setEnabled(vigour() > 0);
  _allPrice->setCost({.id = std::string(CurrencyIdKind::kVigour), .amount = std::max<std::int64_t>(vigour(), 0)});
}

void AdventureStageMediator::showHeroes() {
  const std::string point = stage().getAdventurePoint();
  const int index = stage().getBattleIndex(point);
  const Team team = stage().getTeam(index);
  // The text combines the stop, the fight and the whole team. While it stays the same, the figures
  // are kept, so an ordinary refresh doesn't interrupt their animations.
  const std::string shown = point + "/" + std::to_string(index) + writeJson(team.toValue());
  if (shown == _shownHeroes) return;
  _shownHeroes = shown;
  const std::string stop = text("Adventure_Stop", Value::map({{"num", stage().getNumber(point)}}));
  _top->updateTitle(stage().getMapName(point) + " \u00B7 " + stop);
  const auto map = world().config().row<"StageAdventureMap">(stage().getPointConfig(point)["Map"].view());
  _background->show(map["Cloth"].view());
  const auto boss = world().config().row<"StageAdventureBoss">(stage().getPointConfig(point)["Boss"].view());
  Node& head = child("boss.head");
  head.removeChildren();
  head.add(makePortrait(boss["Model"].view(), 64)).setPosition(32, 32);
  Node& heroes = child("company");
  heroes.removeChildren();
  // These pointers belong to the figures that have just been removed, so they must go before new
  // ones are collected.
  _heroes.clear();
  for (const Team::Places& wave : team.getWaves())
    for (const auto& [place, hero] : wave) {
      // This leaves only the inner loop, but later waves stop here at once, too. So there are at
      // most as many figures as places.
      if (_heroes.size() == std::size(kPlaces)) break;
      Figure& figure = heroes.make<Figure>(hero, 0.88f);
      figure.setPosition(kPlaces[_heroes.size()]).setTouchable(false);
      figure.play("stand", true);
      _heroes.push_back(&figure);
    }
}

// --- the enemy who blocks the road

void AdventureStageMediator::showCurrentEnemy() {
  const Value& enemy = stage().getEnemy();
  // While an answer is pending, the enemy in the stage and the hits on the screen may not match.
  // The answer brings the next refresh.
  if (_hits.isWaiting() || enemy.isNull()) return;
  if (!_enemy) return addEnemy();
  // A falling enemy is left alone, because onEnemyGone takes over when it has faded. An equal
  // number means that the right enemy is already on the screen.
  if (!_enemy->isLive() || _enemyNumber == enemy["number"].integer()) return;
  // The enemy on the screen was beaten on the server, so it falls. After a move to another stop it is removed at once.
  if (_enemy->isCanHurt() && _enemyPoint == stage().getAdventurePoint()) return _enemy->fall([this] { onEnemyGone(); });
  // An enemy that is still walking in is exchanged here at once as well, since it can't be hurt
  // yet.
  _enemy->remove();
  addEnemy();
}

void AdventureStageMediator::onEnemyGone() {
  _enemy->remove();
  // Has to be null before the calls below: showCurrentEnemy adds an enemy only when there is none,
  // and would otherwise use the removed node.
  _enemy = nullptr;
  // The next enemy comes when the server knows of the last hit.
  if (_hits.hasUnsent()) return report();
  refresh();
}

void AdventureStageMediator::addEnemy() {
  const Value& enemy = stage().getEnemy();
  // The number and the stop are kept so that showCurrentEnemy can tell a beaten enemy from one
  // that was left behind at another stop.
  _enemyNumber = enemy["number"].integer();
  _enemyPoint = stage().getAdventurePoint();
  _enemy = &child("enemy").add(std::make_unique<AdventureEnemy>(stage().getEnemyModel(), enemy["hp"].asInt(),
                                                                stage().getEnemyConfig()["Hp"].asInt()));
  // Has to come before walkIn, which takes the current position as its goal and starts 480 pixels
  // to the right of it. At 600 pixels a second the walk takes 0.8 seconds.
  _enemy->setPosition(kEnemyPlace);
  setWalking(true);
  _enemy->walkIn(kEnemyWay, [this] {
    setWalking(false);
    constexpr int kLines = 6;
    if (world().random().random(3) == 1)
      _enemy->showBubble(text("Adventure_Line" + std::to_string(world().random().random(kLines))));
    // Makes good a tap on the unique skill during the walk.
    playUniqueSkill();
  });
}

/// Starts or stops the walk: the heroes walk on the spot while the background moves past them.
void AdventureStageMediator::setWalking(bool walking) {
  for (Figure* figure : _heroes) figure->play(walking ? "run" : "stand", true);
  Node &crank = child("crank"), &wagon = child("wagon");
  // The old movements end first. Otherwise a second start would add another endless turn to the
  // one that still runs.
  for (Node* moved : {&crank, &wagon}) moved->stopActions();
  if (!walking) return _background->pause();
  _background->resume();
  crank.run(repeatForever(rotateBy(0.8f, 360)));
  wagon.run(repeatForever(rock(6, 3)));
}

void AdventureStageMediator::playMovement(int number, std::string_view movement) {
  // Also keeps the remainder below from dividing by zero.
  if (_heroes.empty()) return;
  // The heroes take turns by the number of the hit: with three heroes, hit 4 belongs to index 1.
  Figure& figure = *_heroes[static_cast<std::size_t>(number) % _heroes.size()];
  figure.play(movement);
  // In the Road Show the hits of all heroes have the same effects, from the rows for "Adventure".
  bindSkillTimeline(world().config(), "Adventure", figure, [this](const AnimationEvent& event) {
    // The enemy may have been removed while the hero's animation still runs, so this is checked at
    // each event.
    if (_enemy) _enemy->handle(event);
  });
}

void AdventureStageMediator::hitByPlayer() {
  if (!_enemy || !_enemy->isCanHurt() || !_enemy->isLive()) return;
  if (vigour() <= 0) {
    // Further taps don't open a second offer on top of a popup.
    if (client().scene().popups().getViewCount() == 0) get<AdventureSystem>().offerVigour();
    return;
  }
  const Value& enemy = stage().getEnemy();
  // The number of the hit decides both which hero moves and, through the stage, what damage is
  // shown. So the hit is counted first.
  const int number = _hits.addPlayerHit(enemy);
  playMovement(number, "skill1");
  showHit(stage().playerHit(enemy, number));
  showHitButtons();
}

/// The heroes hit the enemy by themselves, too.
void AdventureStageMediator::hitByHeroes() {
  // No automatic hits happen while the view isn't shown, during an enemy's walk or fall, or
  // without heroes.
  if (!_enemy || !_enemy->isCanHurt() || !_enemy->isLive() || _heroes.empty() || !view().shown()) return;
  const Value& enemy = stage().getEnemy();
  const int number = _hits.addAutoHit(enemy);
  playMovement(number, "skill2");
  showHit(stage().autoHit(enemy, number));
  // After the last automatic hit that is allowed, the server replaces the enemy.
  if (_hits.autoHitsAhead() >= stage().autoHitsLeft(stage().getEnemy())) report();
}

void AdventureStageMediator::showHit(const AdventureHit& hit) {
  get<Audio>().play(hit.critical ? "Se_Hit_Crit" : "Se_Hit_Light");
  // The callback runs only after the fall and a fade of 0.3 seconds, so _enemy is still valid in
  // the next line.
  _enemy->hurt(hit, [this] { onEnemyGone(); });
  // A hit that fells the enemy is reported right away, since the next enemy depends on the
  // server's knowledge of it.
  if (!_enemy->isLive() || _hits.shouldReport()) report();
}

void AdventureStageMediator::playUniqueSkill() {
  // The arrival of an enemy and the server's answer call this function again.
  if (!_wantsUniqueSkill || _hits.isWaiting() || !_enemy || !_enemy->isCanHurt()) return;
  // The rage that the server knows of has to include these hits. The wish stays set, so the answer
  // to the report tries again.
  if (_hits.hasUnsent()) return report();
  // Cleared before the rage is checked, so a wish that comes too early is dropped and not repeated
  // with each answer.
  _wantsUniqueSkill = false;
  if (const auto [rage, most] = stage().getRage(); rage < most) return refresh();
  // Meanwhile no hits are reported, so the server can't replace the enemy before the player has seen the unique skill.
  _hits.waitForAnswer();
  get<AdventureSystem>().askQuietly(kUniqueSkillDamage, {}, bind([this](const EnemyRewards* gains) {
                                      // Comes first because showCurrentEnemy, which refresh calls,
                                      // does nothing as long as an answer is awaited.
                                      _hits.answered();
                                      if (!gains) return refresh();
                                      playMovement(0, "unique");
                                      // The damage comes from the server here, with 0 if it is
                                      // missing, and is shown as a critical hit.
                                      if (_enemy) showHit({gains->damage.value_or(0), true});
                                      showRewards(*gains);
                                      refresh();
                                    }),
                                    Service::Waiting::Late);
}

void AdventureStageMediator::report() {
  // When there is nothing to take, nothing is sent. That is why other methods can call report
  // without checking first.
  const auto hits = _hits.takeReport();
  if (!hits) return;
  // Only without an enemy to hit does the player have to wait for the answer, and may see a sign for that.
  const bool fights = _enemy && _enemy->isLive();
  get<AdventureSystem>().askQuietly(
      kFinishAdEnemy, {hits->playerHits, hits->autoHits}, bind([this](const EnemyRewards* gains) {
        _hits.answered();
        if (gains) showRewards(*gains);
        // Hits made during the wait may have felled the enemy. They are sent first, and the answer
        // to them does the refresh.
        if (_hits.hasUnsent() && (!_enemy || !_enemy->isLive())) return report();
        const Value& enemy = stage().getEnemy();
        // The server's health is taken over only for the same enemy and without unsent hits.
        // Otherwise the bar would jump back up by damage that the player has already seen.
        if (_enemy && !_hits.hasUnsent() && _enemy->isCanHurt() && enemy["number"].integer() == _enemyNumber)
          _enemy->updateHp(enemy["hp"].asInt());
        refresh();
        playUniqueSkill();
      }),
      fights ? Service::Waiting::Hidden : Service::Waiting::Late);
}

void AdventureStageMediator::showRewards(const EnemyRewards& gains) {
  Node& road = child("road");
  float row = 0;
  for (const Reward& reward : gains.rewards.read()) {
    Node& gain = road.add(child("gain").clone());
    // The rows stand 34 apart so that they don't cover each other: three rewards start at heights
    // 114, 148 and 182. Each clone removes itself after its flight.
    gain.setVisible(true).setPosition(kEnemyPlace + Vec2{0, 90 + 34 * row++});
    gain.child<Sprite>("icon").setPicture(Pictures::icon(reward.code, 28));
    gain.child<Label>("amount").setText("+" + GameStyle::amountText(reward.amount));
    gain.run(sequence({moveBy(0.9f, {-40, 70}).eased(Ease::outQuad), fadeOut(0.3f), removeSelf()}));
  }
  const std::string boxes = boxText(gains);
  // A tip must not cover a popup, which may ask something.
  if (!boxes.empty() && client().scene().popups().getViewCount() == 0) showTip(boxes);
}

std::string AdventureStageMediator::boxText(const EnemyRewards& gains) const {
  if (gains.boxes == 0) return {};
  // Lost boxes come before the other cases, so the player learns of the loss even if some boxes
  // found room.
  if (gains.lost > 0) return text("Adventure_NoRoom");
  return text(isRackFull() && !stage().getWaitingBoxes().empty() ? "Adventure_LuggageWaits" : "Adventure_Luggage");
}

// --- taps

void AdventureStageMediator::onClickBox(int slot) {
  const AdventureBox box = stage().getOpenBoxMap()[static_cast<std::size_t>(slot)];
  const BoxSlot place{slot};
  // Only an empty slot can take a waiting box. Without one, the tap explains where boxes come
  // from. A ready box is claimed directly, and the popup is left for boxes that still need time.
  if (box.quality == 0 && !stage().getWaitingBoxes().empty()) return get<Service>().ask(kChangeAdBoxRewardIndex, place);
  if (box.quality == 0) return showTip(text("Adventure_WhereBoxes"));
  if (box.readyAt(world().get<TimeUtil>().now())) return get<AdventureSystem>().claim(kObtainAdBoxReward, place);
  popup(kAdventureBoxView, {slot});
}

void AdventureStageMediator::onClickBoss() {
  const std::string point = stage().getAdventurePoint();
  report();
  // As long as a fight here isn't won, the button starts a battle. The check of vitality below
  // applies only to the sweep, for which an amount equal to the price is enough.
  if (!stage().isAllPass(point)) return get<AdventureSystem>().requestEnterAdventureBattle(point);
  if (world().get<Bag>().count(CurrencyIdKind::kVitality) <
      world().config().constant("Adventure_SweepVitality").integer())
    return get<AdventureSystem>().offerVitality();
  get<AdventureSystem>().claim(kWipeAdventureStage, {point});
}

/// What the next fight with the boss brings.
void AdventureStageMediator::showBossRewards() {
  const std::string point = stage().getAdventurePoint();
  const auto config = stage().getPointConfig(point);
  // Battle index 2 gives 1 here, which is the second entry of the first rewards, while the text
  // shows 2 again. When all fights are won, the rewards come from the sweep's own entry.
  const auto next = static_cast<std::size_t>(stage().getBattleIndex(point)) - 1;
  const bool all = stage().isAllPass(point);
  popup(kRewardBoxView,
        {.title = text(world().config().row<"StageAdventureBoss">(config["Boss"].view())["Name"].view()),
         .desc = text(all ? "Adventure_Prize_Sweep" : "Adventure_Prize", Value::map({{"num", next + 1}})),
         .rewards = world().get<RewardSystem>().getContent(
             (all ? config["BossReward"] : config["FirstReward"].at(next)).text())});
}

void AdventureStageMediator::offerNewPoint() {
  // Comes before the new stop is taken, so that none is taken while its offer can't be shown.
  if (client().scene().popups().getViewCount() > 0) return;
  const std::string point = get<AdventureSystem>().takeNewOpenPoint();
  if (point.empty()) return;
  std::string news = text("Adventure_NewStop", Value::map({{"num", stage().getNumber(point)}}));
  // Reminds the player that a move now leaves fights with the boss of the current stop undone.
  if (!stage().isAllPass(stage().getAdventurePoint())) news += " " + text("Adventure_FightsLeft");
  popup(kAlertView, {.content = news, .sureBtn = true, .cancelBtn = true}, [this, point](const AlertAnswer& answer) {
    if (answer.response == AlertResponse::kOK) get<Service>().ask(kChangeAdventurePoint, {point});
  });
}

}  // namespace qel
