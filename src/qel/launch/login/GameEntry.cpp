/*
 * Takes a player from the chosen server to the main scene: enter() connects, connected() asks for
 * the player's data, takePlayerData() judges the answer, and load() fills the world behind the
 * loading screen. The caller's callback in _failed also shows that an entry is still wanted:
 * cancel(), a failure and the start of loading empty it, and an answer that comes later is
 * dropped. The connection is watched until it stands; after that the request for the player's data
 * reports its own errors. Failures in a row are counted across entries and lock the next one for a
 * while.
 */
#include "qel/launch/login/GameEntry.h"

#include <cmath>

#include "common/Json.h"
#include "config/ConfigReader.h"
#include "engine/Backdrop.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "legs/TimeUtil.h"
#include "protocol/Frame.h"
#include "protocol/ResultCode.h"
#include "qel/base/AlertView.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/LoadingView.h"
#include "qel/base/StatisticSystem.h"
#include "qel/battle/core/skill/SkillIndex.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/setting/model/PlayerLooks.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "qel/launch/api.h"
#include "qel/launch/login/EntryRules.h"
#include "qel/launch/login/LoginSystem.h"
#include "qel/utils/LocalStorage.h"
#include "sdk/Sdk.h"
#include "timesharding/TaskBuilder.h"

namespace qel {

namespace {

constexpr const char* kFirstFight = "M01P01";
// Milliseconds that loading may take of a frame.
constexpr double kFrameBudget = 30;

// Answers with which the player can't enter now: the account is being moved, or the server is about to close.
constexpr int kEntryBusy = 80104, kEntryClosing = 13701;

}  // namespace

GameEntry::GameEntry(Client& client) : Actor(client) { mapEvent(EVT_PLAYER_LEVELUP, &GameEntry::reportLevel); }

// `failed` runs at most once: at once while entry is locked, otherwise after a failure. It doesn't
// run after cancel(), once loading has begun, or when the game has to begin anew.
void GameEntry::enter(const ServerInfo& server, std::function<void()> failed) {
  // Rounded up, so that 9.2 seconds left are told as 10 and the player doesn't come back too
  // early.
  if (const double left = _lockedUntil - client().clock().seconds(); left > 0) {
    showTip(text("LOGIN_LIMIT", Value::map({{"time", TimeUtil::formatTime("${M}:${SS}", std::ceil(left))}})), 2);
    return failed();
  }
  _failed = std::move(failed);
  // The name is copied because report() needs it after loading, when `server` may be gone.
  _serverName = server.name;
  const LoginSystem& login = get<LoginSystem>();
  // Account 17 on server 3 becomes "17_3". report() gets the server back from what follows the
  // first underscore.
  client().setRoleId(login.getUid() + "_" + std::to_string(server.sec));
  get<StatisticSystem>().send("login_connect_game_server", "loginflow");
  GameServerAgent& agent = client().gameServer();
  agent.closeConnect();
  // Set before connect(), so that a loss while connecting is noticed, but after the old connection
  // was closed, so that this closing doesn't count against the new entry.
  _connectionWatch = agent.link().changed().connect([this, &link = agent.link()](GameLink::State state) {
    if (state != GameLink::State::Lost) return;
    if (link.refusal() == GS_DAMAGED) return tellOfDamage();
    // The server was updated after this client had asked for the newest version.
    if (link.refusal() == GS_VERSION_NOMATCH) return beginAnew();
    fail("LOGIN_CONNECT_FAIL");
  });
  agent.connect(server.ip, server.port, login.getTicket(), bind([this] { connected(); }));
}

// The callback and the watch go before the connection is closed. Otherwise the closing could pass
// for a failure, which would show a tip and bring the lock nearer.
void GameEntry::cancel() {
  _failed = {};
  _connectionWatch.disconnect();
  client().gameServer().closeConnect();
}

void GameEntry::fail(std::string_view reason) {
  _connectionWatch.disconnect();
  // Counted even if the player has given up, so that cancelling doesn't get round the lock. The
  // 4th failure in a row at second 100 locks entry until second 110; the first three lock nothing.
  _lockedUntil = client().clock().seconds() + lockSeconds(++_failures);
  // The player has given up already.
  if (!_failed) return;
  showTip(text(reason), 3);
  // Emptied before it is called, so that the callback may call enter() again without its new
  // callback being lost.
  std::exchange(_failed, {})();
}

/// Shows an alert that the player's data on the server are damaged. A tip wouldn't stay long enough to be read.
void GameEntry::tellOfDamage() {
  // Unlike fail(), this leaves the count of failures alone, so damaged data lock nobody out.
  _connectionWatch.disconnect();
  if (!_failed) return;
  popup(kAlertView, {.title = text("Start_Title"), .content = text("Login_Damaged"), .sureBtn = true});
  std::exchange(_failed, {})();
}

void GameEntry::connected() {
  _connectionWatch.disconnect();
  // Reaching the server ends the row of failures. If the request below fails, that is the first of
  // a new row.
  _failures = 0;
  get<StatisticSystem>().send("login_request_player_info", "loginflow");
  client().gameServer().doRequest({.opcode = kRequestPlayerInfo,
                                   .blockUI = true,
                                   .done = bind([this](GameLink::Error error, std::string_view body) {
                                     const JsonResult answer = parseJson(body);
                                     if (error != GameLink::kNoError || !answer) return fail("LOGIN_CONNECT_FAIL");
                                     takePlayerData(answer.value);
                                   })});
}

void GameEntry::takePlayerData(const Value& answer) {
  // Without a callback the player has cancelled, or loading has already begun; the answer must not
  // start it then.
  if (!_failed) return;
  // An answer without a code counts as -1, which is neither success nor busy, and so ends in
  // beginAnew().
  const std::int64_t code = answer["resCode"].integer(-1);
  const bool whole = answer["data"]["player"].isMap();
  if (code == kEntryBusy || code == kEntryClosing) return fail("Login_EntryBusy");
  if (code == GS_SUCCESS && whole) {
    get<StatisticSystem>().send("login_request_player_info_succ", "loginflow");
    get<StatisticSystem>().record(
        LogType::kClient,
        Value::map({{"type", "net"}, {"point", "delay"}, {"delay", client().gameServer().getNetDelay()}}));
    return load(answer["data"]);
  }
  // Also reached by a success without a player in it, which would leave load() nothing to fill the
  // world with.
  beginAnew();
}

/// Tells the player that the game has to begin anew, because what this client knows about the server is out of date.
void GameEntry::beginAnew() {
  // The caller's callback isn't run, because the alert leads to a reboot and not back to the
  // login.
  _connectionWatch.disconnect();
  popup(kAlertView,
        {.title = text("Login_EntryRefusedTitle"),
         .content = text("Login_EntryRefused"),
         .sureBtn = true,
         .notMaskClose = true},
        [this](const AlertAnswer&) { client().reboot(); });
}

/// Tells the publisher's accounts who has entered, and how far the player is.
void GameEntry::report(std::string_view type, Value more) {
  const Player& player = world().get<Player>();
  // Remembered for reportLevel(), which stays silent until these values change.
  _reported = {player.getLevel(), player.getVipLevel()};
  const std::string server = client().roleId().substr(client().roleId().find('_') + 1);
  Value report = Value::map({{"reportType", type},
                             {"serverId", server},
                             {"severCode", server},
                             {"serverName", _serverName},
                             {"roleName", player.getNickName()},
                             {"roleId", client().roleId()},
                             {"grade", std::to_string(player.getLevel())},
                             {"roleMoney", std::to_string(world().get<Bag>().count(CurrencyIdKind::kDiamond))},
                             {"vipLevel", std::to_string(player.getVipLevel())},
                             {"clubName", get<ClubSystem>().getName()},
                             {"roleCTime", std::to_string(player.getCreateTime())}});
  // Set last, so that an entry in `more` wins over one of the same name above.
  for (const auto& [key, value] : more.members()) report.set(key, value);
  get<Sdk>().report(report);
}

void GameEntry::reportLevel() {
  const Player& player = world().get<Player>();
  // A level of 0 means that nothing was reported yet, so level changes while the player's data are
  // being filled in aren't taken for progress. After a report with level 5 and VIP level 1, level
  // 6 is sent once, and a second event with the same values isn't.
  const bool entered = _reported.first > 0;
  if (entered && _reported != std::pair(player.getLevel(), player.getVipLevel()))
    report("levelUp", Value::map({{"roleLevelMTime", std::to_string(world().serverMillis() / 1000)}}));
}

/// Paints background and heroes of the first fight in advance, because newcomers go straight into it.
void GameEntry::prepareFirstFight(TaskBuilder& work) {
  const BaseStagePoint* point = world().get<Stages>().getPointById(kFirstFight);
  if (!point) return;
  // Looked up now and copied into the action, which runs later.
  const std::string place = world().config().row<"Background">(point->getBackground())["BackgroundPic"].text();
  work.DO_ACTION([this, place] { Backdrop::prepare(client().stage(), place, Backdrop::View::Battle); });
  for (const char* model : {"H001", "H003"}) work.DO_ACTION([model] { Figure figure(model); });
}

/// Finds the notes about this player on this device. Another server may move to another address, but each of its
/// players was created at a moment of their own.
void GameEntry::findNotes(const Value& player) {
  if (client().isAtHome()) return;
  // For example "17_3@1700000000", from the role and the moment of creation.
  const std::string own = client().roleId() + "@" + std::to_string(player["createTime"].integer());
  LocalStorage& storage = client().storage();
  // The note under this key marks that the old notes were dealt with. Copying them at a later
  // entry again could put old values over newer ones.
  if (!storage.boolean(own)) {
    // Earlier programs kept the notes of all servers like those at home.
    if (!player.has("isNew")) storage.copyNotes(client().roleId(), own);
    // Set for new players too, who have nothing to copy.
    storage.set(own, true);
  }
  client().setNoteId(own);
}

void GameEntry::load(const Value& playerInfo) {
  // From here on there is no way back to the caller.
  _failed = {};
  findNotes(playerInfo["player"]);
  _earlyPushes.clear();
  // Pushes can come while the tables still load, before there is a player whom they could change.
  // They are kept in their order and applied after the player's data.
  _pushListener = client().gameServer().link().pushed().connect(
      [this](int, std::string_view body) { _earlyPushes.push_back(parseJson(body).value); });
  const auto tables = [this] {
    return TaskBuilder::buildSequencialTask(kFrameBudget, [this](TaskBuilder& work) {
      // One action for each table, because the work can be spread over frames between actions but
      // not within one.
      for (const std::string& table : world().config().tables())
        work.DO_ACTION([this, table] { world().config().getDataTable(table); });
    });
  };
  const auto battle = [] {
    return TaskBuilder::buildSequencialTask(kFrameBudget,
                                            [](TaskBuilder& work) { work.DO_ACTION([] { SkillIndex::instance(); }); });
  };
  const auto player = [this, playerInfo] {
    return TaskBuilder::buildSequencialTask(kFrameBudget, [this, playerInfo](TaskBuilder& work) {
      // Data, waiting pushes and the end of listening share one action, so that no frame passes
      // between them in which the world is there but lacks a push.
      work.DO_ACTION([this, playerInfo] {
        client().synchronize(Value::map({{"d", playerInfo}}));
        _pushListener.disconnect();
        for (const Value& push : std::exchange(_earlyPushes, {})) client().synchronize(push);
        // The background of the home screen, painted while the rest loads, so that it is ready when the curtains open.
        Backdrop::prepare(client().stage(), PlayerLooks(world()).getBackground(), Backdrop::View::Home);
      });
      // Stays open until the custom data have come, since finish() is called from their callback.
      // The reports and EVT_ENTER_GAME below therefore wait for them.
      work.ADD_TASK(1, std::make_unique<CustomTask>([this](Task& task) {
                      get<CustomDataSystem>().load(task.bind([&task] { task.finish(); }));
                      return false;
                    }));
      work.DO_ACTION([this, playerInfo] {
        // Also sets what reportLevel() compares with, so level-ups are reported from here on.
        report("enterServer");
        if (playerInfo["player"].has("isNew"))
          report("createPlayer", Value::map({{"type", "10002"}, {"roleLevelMTime", -1}}));
        dispatch(EVT_ENTER_GAME);
      });
    });
  };
  const auto team = [this] {
    return TaskBuilder::buildSequencialTask(kFrameBudget, [this](TaskBuilder& work) {
      // The team is read while this task is being built, not in its actions. It must therefore be
      // built after the player's data are in the world. Places whose hero isn't found are passed
      // over.
      for (const Team::Places& wave : world().get<TeamBook>().activeTeam(TeamType::kMain).getWaves())
        for (const auto& [place, id] : wave)
          if (const Hero* hero = world().get<HeroList>().getHeroById(id))
            work.DO_ACTION([model = hero->getModelId()] { Pictures::get("tx_portraitpic_" + model); });
      if (!world().get<Stages>().isPass(kFirstFight)) prepareFirstFight(work);
    });
  };
  // The order matters: the tables come first, and the team needs the player. The shares add up to
  // 1, with 0.7 for the tables.
  switchView(kLoadingView, {.loadingTask = {{0.7, tables}, {0.1, battle}, {0.1, player}, {0.1, team}},
                            .onCompleted = [this] { client().switchScene("mainScene"); },
                            .screen = get<LoginSystem>().randomLoadingView(playerInfo["player"])});
}

}  // namespace qel
