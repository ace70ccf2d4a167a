/*
 * Keeps the run of the Moth Map in step with the server and tells the screens about it. Whole
 * states arrive in takeState() and changes in floorChanged(); both write to MythGame first and
 * send events afterwards, so that listeners read the new data. Effects wait in a playback queue,
 * where a handler either calls `next` or leaves it to a screen to go on. A fight goes from
 * showFight() through fight() to enterBattle(), and showResult() shows how it ended. The remaining
 * requests follow one pattern: ask the service, store what the answer changes, then send an event
 * or open a popup.
 */
#include "qel/gameplay/myth/controller/MythSystem.h"

#include <algorithm>
#include <utility>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "protocol/myth.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/Service.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/myth/api.h"
#include "qel/gameplay/myth/model/MythEnemyRow.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

using namespace protocol::myth;

namespace {
// An effect that the client adds by itself, so that an achievement is shown only when the map is visible.
constexpr const char* kAchievement = "FIND";
}  // namespace

MythSystem::MythSystem(Client& client)
    : GridRun(client, {.view = kMythMainView.name,
                       .keptResult = "MythResult",
                       .service = client.get<Service>(),
                       .enter = kEnter,
                       .actions = kActions}) {
  // `next` is called even if no popup opens, because otherwise the effects behind this one would
  // stay in the queue.
  effects().on(MythEffectType::kBattle, [this](const Value& effect, const EffectPlayback::Next& next) {
    // On a slow connection the player may already have opened another fight, or left the map.
    const auto* shown = this->client().scene().popups().top();
    const bool fights = shown && shown->getViewName() == kMythSingleBattleView.name;
    if (isMapShown() && !fights) showFight(GridPos::of(effect["pos"].asInt()), 1);
    next();
  });
  effects().on(MythEffectType::kFloorClear, [this](const Value& effect, const EffectPlayback::Next&) {
    // `next` isn't called here: the screen that shows the effect calls checkDisplayList() when it is done.
    dispatch(EVT_MYTH_PERFECT_FINISH, effect);
  });
  effects().on(MythEffectType::kPerfectKill, [this](const Value& effect, const EffectPlayback::Next& next) {
    dispatch(EVT_MYTH_ADD_REWARD, effect);
    next();
  });
  // As with the cleared floor, `next` stays uncalled, so the effects after the bubble don't start
  // from here.
  effects().on(MythEffectType::kBubble, [this](const Value& effect, const EffectPlayback::Next&) {
    dispatch(EVT_MYTH_SHOW_BUBBLE_TIP, effect);
  });
  effects().on(kAchievement, [this](const Value& effect, const EffectPlayback::Next& next) {
    dispatch(EVT_MYTH_DP_COMPLETE, effect);
    next();
  });
  // Creates MythGame, so that it takes changes before the screens that ask it.
  getMythGame();
  _synced = world().get<PlayerSync>().onChange("mythData", [this](const Value&) { dispatch(EVT_MYTH_DATA_DIFF); });
}

// --- the run

void MythSystem::requestSetOut(const std::string& pointId, std::function<void()> done) {
  get<Service>().ask(
      kSetOut, {pointId}, bind([this, done = std::move(done)](const Value& data) {
        // Effects left over from an earlier run are dropped before the new state arrives. The
        // order matters: clearing later would also remove the reward and the achievements that are
        // added below.
        effects().clear();
        takeState(data);
        const Value& passed = data["rewards"];
        if (!passed.empty())
          effects().add(Value::list({Value::map({{"type", MythEffectType::kReward}, {"reward", passed}})}));
        showNewAchievements(data["reached"]);
        dispatch(EVT_MYTH_NEWGAME_SUCC);
        // `done` runs exactly once here: at once if there is nothing to show, else when the popup
        // closes.
        if (data["finds"].empty()) return done();
        popup(kMythShowDpAchieveView, {readFields<std::vector<std::string>>(data["finds"])},
              [done](const None&) { done(); });
      }));
}

void MythSystem::takeState(const Value& state) {
  MythGame& game = getMythGame();
  // Read before the model changes, because it decides which event is sent: an open run that
  // vanishes closes the game, one that is replaced refreshes the map, and one that wasn't known
  // counts as entered.
  const bool known = game.isOpen();
  if (!state["gameInfo"].isMap()) {
    game.resetGameData();
    // The run has ended on another device.
    if (known) dispatch(EVT_CLOSE_MYTH_GAME);
    return;
  }
  // `state` is the whole run, so the old one is dropped.
  game.getMythPlayer().resetPlayer();
  game.synchronize(state);
  takeFloor(state);
  // Sets the base for the comparison in floorChanged(), so dust that comes with a whole state
  // isn't announced as found.
  _dust = game.getPerks();
  // Skipped once the run is won, because the point may count as passed by then and the note would
  // be wiped. For example, an unpassed point "P2" is noted on entering, survives a reload after
  // the win, and is then returned by takeNewPoint().
  if (!game.getWin()) _newPoint = game.isPassed(game.getPointId()) ? "" : game.getPointId();
  dispatch(known ? EVT_MYTH_REFRESH_MAIN_VIEW : EVT_MYTH_FIRST_ENTER_SUCC);
}

bool MythSystem::isMapShown() const {
  // Has to come first, since the scene is asked for right below.
  if (!client().hasScene()) return false;
  const QelSceneMediator& scene = client().scene();
  return scene.settled() && scene.getTopViewName() == kMythMainView.name;
}

void MythSystem::tryEnter() {
  // The choice is made inside the callback, because only the server's answer tells whether a run
  // is open.
  requestEnter([this] {
    if (getMythGame().isOpen())
      push(kMythMainView, {.isBackEntrance = true});
    else
      push(kMythMapView);
  });
}

void MythSystem::floorChanged(const Value& data) {
  MythGame& game = getMythGame();
  // A copy, so that the status can be blanked for the model while listeners still get `data` as
  // the server sent it.
  Value changes = data["d"];
  // No sweep waits to be confirmed any more: until then the server would have refused this action.
  changes.set("status", Value());
  // Without player data nothing may be reset, or the bag and the team would be empty with nothing
  // to fill them again.
  if (changes["player"].isMap()) {
    // Items and team are sent in full, so the old ones are dropped.
    game.getMythPlayer().getBag().resetBag();
    game.getMythPlayer().getTeam().resetTeam();
  }
  game.synchronize(changes);
  if (changes["floor"].isList()) dispatch(EVT_MYTH_GO_NEXT_FLOOR_START);
  dispatch(EVT_MYTH_SYNC_ACTIONS_SUCC, data);
  // The exchange stores the new amount and hands back the old one. Going from 40 to 55 sends the
  // event; going from 55 to 30 only moves the base, so a later rise to 35 counts again.
  if (game.getPerks() > std::exchange(_dust, game.getPerks())) dispatch(EVT_MYTH_GET_GROW_SUSS);
  showNewAchievements(changes["finds"]);
}

/// Achievements that were completed in a battle are shown when the player is back on the map.
void MythSystem::showNewAchievements(const Value& finds) {
  for (const Value& find : finds.items()) {
    // Both ways use the same value, so a listener finds "response" in the same place whether the
    // achievement is told now or from the queue. The queue needs "type" to find its handler.
    const Value told = Value::map({{"type", kAchievement}, {"response", find}});
    isMapShown() ? dispatch(EVT_MYTH_DP_COMPLETE, told) : effects().add(Value::list({told}));
  }
}

void MythSystem::quitGame(std::function<void(const RunResult& result)> done) {
  get<Service>().ask(kEndRun, {}, bind([this, done = std::move(done)](const RunResult& result) {
                       // Effects of the ended run must not play later. The event goes out before
                       // the callback or the popup, so listeners hear of the end first.
                       effects().clear();
                       dispatch(EVT_MYTH_QUIT_GAME_SUCC, result);
                       if (done) return done(result);
                       popup(kMythResultView, MythResult::of(result));
                     }));
}

std::string MythSystem::takeNewPoint() {
  const MythGame& game = getMythGame();
  // While the run is open this gives "" and keeps the note for a later call. The exchange empties
  // the note, so a point is handed out once.
  return !game.isOpen() && game.isPassed(_newPoint) ? std::exchange(_newPoint, {}) : "";
}

// --- the team

Value MythSystem::writeTeam(const Places& team) {
  // Places 1 and 3 with "A" and "B" become {waves: [{"1": "A", "3": "B"}], sub: {}}. There is
  // always one wave, even for an empty team.
  Value wave = Value::map();
  for (const auto& [position, id] : team) wave.set(std::to_string(position), id);
  return Value::map({{"waves", Value::list({wave})}, {"sub", Value::map()}});
}

void MythSystem::saveTeam(const Places& team, std::function<void()> done) {
  get<Service>().ask(kSaveTeam, {writeTeam(team)}, bind([this, done = std::move(done)](const Changes& data) {
                       // The model takes the change before the event and `done`, so both see the
                       // saved team.
                       getMythGame().synchronize(data.d);
                       dispatch(EVT_MYTH_CHANGETEAM_SUCC, writeFields(data));
                       if (done) done();
                     }));
}

void MythSystem::requestAutoTeamUp() {
  // The proposal is only passed on. The team in the model stays as it is until saveTeam() is
  // answered.
  get<Service>().ask(kAutoTeam, {},
                     bind([this](const RunTeam& proposal) { dispatch(EVT_MYTH_AUTO_TEAM_UP, writeFields(proposal)); }));
}

void MythSystem::revive(int reviveType, const std::vector<std::string>& chooseHeroes) {
  get<Service>().ask(kRevive, {reviveType, chooseHeroes}, bind([this](const Changes& data) {
                       getMythGame().synchronize(data.d);
                       dispatch(EVT_MYTH_REVIVE_SUCC, writeFields(data));
                     }));
}

// --- perks and achievements

void MythSystem::requestLearn(const std::string& growId) {
  get<Service>().ask(kLearnSkill, {growId}, bind([this](const LearntPerk& learnt) {
                       dispatch(EVT_MYTH_LEARNSKILL_SUCC, learnt);
                       // The perk makes the fighters stronger, so the run is loaded again.
                       if (getMythGame().isOpen()) requestEnter({});
                     }));
}

void MythSystem::requestBuyPerks() {
  get<Service>().ask(kBuyPerks, {}, bind([this](const DustBought& bought) {
                       getMythGame().getMythPlayer().sync(writeFields(bought));
                       dispatch(EVT_MYTH_BUY_PERKS_SUCCESS);
                     }));
}

void MythSystem::requestTakeDpReward(const std::string& mapId, int index) {
  const ClaimedReward prize{mapId.empty() ? std::nullopt : std::optional(mapId), index};
  get<Service>().ask(kTakeDpReward, prize, bind([this](const TakenReward& taken) {
                       dispatch(EVT_MYTH_REFRESH_DP_VIEW);
                       // A reward is either a list of things, shown in the popup, or a skill,
                       // shown as a tip.
                       if (!taken.skill) return popup(kGetRewardView, {.rewards = taken.rewards.read()});
                       showTip(describeSkill(*taken.skill));
                       // The skill makes the fighters stronger, as a perk does.
                       requestEnter();
                     }));
}

void MythSystem::openAchievements(std::string_view mapId) {
  const auto& maps = getMythGame().getMythAchieveMent().getMapList();
  const auto found = std::ranges::find_if(maps, [mapId](const auto& map) { return map->getId() == mapId; });
  constexpr int kAll = 1;
  // Tab 1 holds all maps, and the maps follow in the order of the list: the third one has offset 2
  // and gets tab 4. An unknown id falls back to tab 1.
  push(kMythAchieveMainView,
       {.tabType = found == maps.end() ? kAll : kAll + 1 + static_cast<int>(found - maps.begin())});
}

bool MythSystem::isInTeam(const std::string& fighter) {
  return std::ranges::any_of(getMythGame().getMythPlayer().getTeam().getPlaces(),
                             [&](const auto& place) { return place.second == fighter; });
}

// --- fights

void MythSystem::showFight(GridPos pos, int index) {
  popup(kMythSingleBattleView, {.pos = pos.code(), .index = index});
}

void MythSystem::fight(GridPos pos, int index, const Places& team) {
  beginFight(pos, index, writeTeam(team), [this, pos, index] {
    // The cell may be missing or hold something other than a choice of parties. The cast then
    // gives null and nothing is marked.
    const GridCell* cell = getMythGame().getFloor().getGrid(pos);
    if (auto* choice = dynamic_cast<GridEnemyChoice*>(cell ? cell->getElement() : nullptr))
      choice->setSelectedDifficult(index);
  });
}

void MythSystem::enterBattle(const Value& fight) {
  const Value& prepared = fight["battle"];
  // Without a prepared battle there is nothing to play, so no screen opens.
  if (!prepared.isMap()) return;
  const auto stage = world().config().requireRow<"MythStage">(prepared["stageId"].view());
  BattlePlay shown = battleScreen(stage);
  shown.options.title = text(stage["EnemyName"].view());
  // The way back is set before play(), which takes `shown` over. It leads to the map, with the
  // request to show a defeat there.
  shown.back = Route::to(kMythMainView, {.isBackEntrance = true, .showLose = true});
  play(std::move(shown), readFields<BattleSetup>(prepared["setup"]), fight);
}

void MythSystem::showResult(const Value& res, std::function<void()> leave) {
  const Value& result = res["result"];
  if (result["win"].boolean())
    return popup(kGetRewardView, {.rewards = readFields<Rewards>(res["reward"])}, [leave](const None&) { leave(); });
  // `leave` can be moved here, because the branch for a win has returned already. In both cases it
  // runs from the popup and not from this method.
  MythAccount account{.closeCallback = std::move(leave)};
  double hp = 0, all = 0;
  // Enemies with 30 of 100, 0 of 100 and 50 of 200 hit points left give a rate of 80 / 400 = 0.2
  // and a count of 2. Large units weigh more than in an average of the single rates.
  for (const Value& unit : result["enemyUnitStatus"].items()) {
    hp += unit["hp"].number();
    all += unit["hpMax"].number();
    if (unit["hp"].number() > 0) ++account.enemyCount;
  }
  // An empty list, or units without hit points, gives 0 instead of a division by zero.
  account.enemyHpRate = all > 0 ? hp / all : 0;
  popup(kMythBattleAccountView, std::move(account));
}

// --- texts

std::string MythSystem::getMythHeroName(std::string_view fighterId) const {
  return text(world().config().row<MythEnemyRow>(fighterId).name);
}

std::string MythSystem::describeSkill(std::string_view skillId) const {
  const auto effects = world().get<PrototypeFactory>().getSkillPrototype(skillId).getEffectDescs(1);
  // Only the first effect is described. A skill without effects gives "", without the label.
  return effects.empty() ? "" : text("Skill_MothMap") + ": " + effects.front();
}

bool MythSystem::hasHeritageFlag(std::string_view flag, std::string_view fighterId, std::string_view) const {
  // The fighter's row names the hero it is taken from, and that hero is looked up among the
  // player's own. An empty name or a hero he doesn't own gives false. The hero id that is passed
  // in isn't used.
  const std::string hero = world().config().row<MythEnemyRow>(fighterId).inheritHero;
  const Hero* own = hero.empty() ? nullptr : world().get<HeroList>().getHeroById(hero);
  return own && own->hasHeritageFlag(flag);
}

}  // namespace qel
