/*
 * Runs the screen between the start of a search and the pick phase. Events and timers set up in
 * enterWithData move it on: a found rival leads to showFoundRival, which enters the realtime fight
 * after a short entrance, and the start of the pick phase leads to startBanpick, which switches
 * the view. The flags _matched and _started are set once and not cleared here, so repeated events
 * have no further effect. tick runs beside this once a second, keeps the clock and gives up if a
 * found match doesn't begin.
 */
#include "qel/gameplay/ladder/view/LadderMatchMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/widgets/Sprite.h"
#include "legs/GameConfigs.h"
#include "qel/base/Events.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/ladder/controller/LadderController.h"
#include "qel/gameplay/ladder/controller/RTPVPController.h"
#include "qel/gameplay/ladder/view/LadderViews.h"

namespace qel {

namespace {

constexpr float kRivalScale = 1.15f;
// Seconds that the rival is shown before the match goes on.
constexpr float kEntrance = 2.4f;
// Seconds until the next attempt to connect, and between two heartbeats of the search.
constexpr float kRetry = 3, kAskEvery = 5;
// Seconds that the match may take to begin once a rival is found.
constexpr int kLongestStart = 20;

}  // namespace

void LadderMatchMediator::enterWithData() {
  onTap("main.btn_cancel", [this] { _system.requestCancelMatch(); });
  mapEvent(EVT_LADDER_MATCH_SUCC, [this](const auto&) { showFoundRival(); });
  // A failed search is cancelled, too. This handler doesn't close the screen; that is left to
  // EVT_LADDER_CANCELMATCH_SUCC.
  mapEvent(EVT_LADDER_MATCH_FAIL, [this](const auto&) {
    showTip(text("RTPK_UI_58"));
    _system.requestCancelMatch();
  });
  mapEvent(EVT_LADDER_CANCELMATCH_SUCC, [this](const auto&) { dismiss(); });
  mapEvent(EVT_LADDER_BANPICK_START, [this](const auto&) { startBanpick(); });
  mapEvent(EVT_RTPVP_CONN_SUCC, [this](const auto&) { get<RTPVPController>().connectSucc(); });
  mapEvent(EVT_RTPVP_CONN_FAIL, [this](const auto&) { after(kRetry, [this] { _system.enterRtPvp(); }); });
  // Events may have been missed while the connection was down, so the state is requested again. A
  // ticket in the reply leads to a request for that match's result; without one the screen closes.
  mapEvent(EVT_RECONNECTION_SUCC, [this](const auto&) {
    _system.refreshMatch(bind([this](const std::string& ticket) {
      if (!ticket.empty()) return _system.requestBattleResult(ticket);
      showTip(text("RTPK_UI_58"));
      dismiss();
    }));
  });
  mapEvent(EVT_RTPVP_BATTLE_RESULT, [this](const RTPVPResult& result) {
    // Results of other matches are ignored by comparing tickets.
    if (result.ticket == _system.getLadderSeason().ticket) _system.enterLadderMainView(text("RTPK_UI_68tip"));
  });

  const Player& player = world().get<Player>();
  setText("main.my_name.name", player.getNickName());
  standOn(world(), child("backgroundBG.scene.my_hero"), player.getHeadId(), kRivalScale);
  showRival();
  setText("main.battlemap.place", text("Ladder_Searching"));
  // The speed divides the duration: at speed 2 one sweep takes 0.8 seconds instead of 1.6.
  const float sweep = 1.6f / speedOf("jjcPickMapRingAniSpeed");
  child("backgroundBG.scene.beam")
      .run(repeatForever(sequence({rotateTo(sweep, -6).eased(Ease::sine), rotateTo(sweep, 14).eased(Ease::sine)})));
  // Swaps the silhouette about once a second at the usual speed. The timer keeps running after a
  // rival is known, but the check stops it from drawing over him.
  every(1 / speedOf("jjcPickPlayerAniSpeed"), [this] {
    if (!_matched && _system.getLadderSeason().rival.rid.empty()) showRival();
  });
  // Called once by hand, so the clock starts at 1 and the cancel button gets its proper state
  // before the first second has passed.
  tick();
  every(1, [this] { tick(); });
  askEvery(kAskEvery, [this] { _system.refreshMatchingHeartbeat(); });
  // The rival may have been found before this screen began to listen, so the state is checked as
  // well as the event.
  if (_system.getLadderSeason().state == LadderPlayerStatus::kMatched) showFoundRival();
}

// Going back counts as a tap on the cancel button, and does nothing while that button is hidden.
void LadderMatchMediator::onBack() {
  if (child("main.btn_cancel").visible()) _system.requestCancelMatch();
}

// Without a rival id the place is filled with the shadow of a random head and a placeholder name;
// with one, the real rival is shown.
void LadderMatchMediator::showRival() {
  const LadderRival& rival = _system.getLadderSeason().rival;
  Node& place = child("backgroundBG.scene.hero_searched");
  setText("main.player_name.name", rival.rid.empty() ? text("FriendPvp_UI29") : rival.nickname);
  if (!rival.rid.empty()) {
    standOn(world(), place, rival.headImg, kRivalScale, true).play("win");
    return;
  }
  const std::vector<std::string>& heads = world().config().getKeysOfTable("PlayerHead");
  const int lot = world().random().random(static_cast<int>(heads.size()));
  // The lot is taken as counting from 1, hence the subtraction for the index.
  makeShadow(standOn(world(), place, heads[static_cast<std::size_t>(lot) - 1], kRivalScale, true));
}

float LadderMatchMediator::speedOf(std::string_view part) const {
  constexpr double kUsual = 0.3;
  // A configured 0.3 gives 1 and 0.6 gives 2. The lower bound of 0.1 matters because callers
  // divide by the result.
  return static_cast<float>(std::clamp(world().get<GameConfigs>()[part].number(kUsual) / kUsual, 0.1, 10.0));
}

void LadderMatchMediator::showFoundRival() {
  // Both the event and enterWithData can lead here; a second pass would schedule enterRtPvp twice.
  if (std::exchange(_matched, true)) return;
  showRival();
  child("main.btn_cancel").setVisible(false);
  const LadderMatchSystem::Map map = _system.getMapInfo();
  setText("main.battlemap.place", map.name);
  setText("main.battlemap.city", map.city + ", " + map.time);
  child("main.battlemap.city").setVisible(true);
  child("main.battlemap.view").setVisible(true).child<Sprite>("map").setPicture("place:" + map.path + "/battle");
  child("backgroundBG.scene.waiting").run(sequence({moveBy(1.6f, {-700, 0}), hide()}));
  after(kEntrance, [this] { _system.enterRtPvp(); });
}

void LadderMatchMediator::tick() {
  ++_seconds;
  setText("main.battlemap.clock.Text_tips",
          text(_matched ? "RTPK_UI_06" : "RTPK_UI_04", Value::map({{"sec", _seconds}})));
  const auto cancelTime = world().config().constant("RTPK_CancelMatchTime").integer();
  // With a limit of 10 the button appears when the count reaches 11, and it goes for good once a
  // rival is found.
  child("main.btn_cancel").setVisible(!_matched && _seconds > cancelTime);
  // _sinceFound grows only while a rival is found and the pick phase hasn't started. It equals the
  // limit just once, so giving up happens once although the timer runs on.
  if (!_matched || _started || ++_sinceFound != kLongestStart) return;
  get<RTPVPController>().leave();
  dispatch(EVT_RTPVP_CONN_ERROR);
  showTip(text("RTPK_UI_65"));
  leaveBattle(client());
}

void LadderMatchMediator::startBanpick() {
  // The flag is set before the delay, so tick can't give up during the half second until the view
  // changes.
  if (std::exchange(_started, true)) return;
  after(0.5f, [this] {
    _system.requestEnsureConnectPvp();
    switchView(kLadderBanpickView);
  });
}

}  // namespace qel
