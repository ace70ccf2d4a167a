#include "qel/launch/login/GameEntry.h"

#include "common/Json.h"
#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/Place.h"
#include "protocol/ResultCode.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/DiffParts.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/LoadingView.h"
#include "qel/base/StatisticSystem.h"
#include "qel/battle/core/skill/SkillIndex.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/launch/api.h"
#include "qel/launch/login/LoginSystem.h"
#include "timesharding/TaskBuilder.h"

namespace qel {

namespace {

constexpr double kFrameBudget = 30;  // milliseconds that loading may take of a frame

/// How long the door stays shut after so many failures in a row: a server that struggles needs the rest.
double lockSeconds(int failures) { return failures > 6 ? 360 : failures > 3 ? 10 : 0; }

}  // namespace

GameEntry::GameEntry(Client& client) : Actor(client) {}

std::string GameEntry::refusal(const ServerInfo& server) const {
  if (client().clock().seconds() < _lockedUntil) return text("LOGIN_LIMIT");
  if (server.onlineFull == 1) return text("Game_onlineFull");
  const Value& version = server.version.isMap() ? server.version["linux"] : server.version;
  if (server.version.isMap() && version.isNull()) return text("LOGIN_VERSION_NO_MATCH");
  const bool any = version.number() == 0 || client().assetVersion() == 0;
  return any || version.number() == client().assetVersion() ? "" : text("VERSION_NO_MATCH_DESC");
}

void GameEntry::enter(const ServerInfo& server, std::function<void()> failed) {
  _failed = std::move(failed);
  const LoginSystem& login = get<LoginSystem>();
  client().setRoleId(login.getUid() + "_" + std::to_string(server.sec));
  get<StatisticSystem>().send("login_connect_game_server", "loginflow");
  GameServerAgent& agent = client().gameServer();
  agent.closeConnect();
  _watching = agent.link().changed().connect([this](GameLink::State state) {
    if (state == GameLink::State::Lost) fail();
  });
  agent.connect(server.ip, server.port, login.getTicket(), bind([this] { connected(); }));
}

void GameEntry::fail() {
  _watching.disconnect();
  _lockedUntil = client().clock().seconds() + lockSeconds(++_failures);
  showTip(text("LOGIN_CONNECT_FAIL"), 2);
  if (_failed) std::exchange(_failed, {})();
}

void GameEntry::connected() {
  _watching.disconnect();
  _failures = 0;
  get<StatisticSystem>().send("login_request_player_info", "loginflow");
  client().gameServer().doRequest({.opcode = kRequestPlayerInfo,
                                   .blockUI = true,
                                   .done = bind([this](GameLink::Error error, std::string_view body) {
                                     const JsonResult answer = parseJson(body);
                                     if (error != GameLink::kNoError || !answer) return fail();
                                     if (answer.value["resCode"].integer() != GS_SUCCESS) return client().reboot();
                                     get<StatisticSystem>().send("login_request_player_info_succ", "loginflow");
                                     load(answer.value["data"]);
                                   })});
}

void GameEntry::load(const Value& playerInfo) {
  _failed = {};
  Place::prepare("court", Place::View::Home);  // painted beside the loading, so the curtain opens on a finished stage
  const auto tables = [this] {
    return TaskBuilder::buildSequencialTask(kFrameBudget, [this](TaskBuilder& work) {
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
      work.DO_ACTION([this, playerInfo] {
        client().diffParts().synchronize(world(), Value::map({{"d", playerInfo}}));
      });
      work.ADD_TASK(1, std::make_unique<CustomTask>([this](Task& task) {
                      get<CustomDataSystem>().load(task.bind([&task] { task.finish(); }));
                      return false;
                    }));
      work.DO_ACTION([this] { dispatch(EVT_ENTER_GAME); });
    });
  };
  const auto team = [this] {
    return TaskBuilder::buildSequencialTask(kFrameBudget, [this](TaskBuilder& work) {
      for (const Team::Places& wave : world().get<TeamBook>().activeTeam(TeamType::kMain).getWaves())
        for (const auto& [place, id] : wave)
          if (const Hero* hero = world().get<HeroList>().getHeroById(id))
            work.DO_ACTION([model = hero->getModelId()] { Pictures::get("tx_portraitpic_" + model); });
    });
  };
  switchView(kLoadingView, {.loadingTask = {{0.7, tables}, {0.1, battle}, {0.1, player}, {0.1, team}},
                            .onCompleted = [this] { client().switchScene("mainScene"); }});
}

}  // namespace qel
