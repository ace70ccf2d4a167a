/*
 * Builds battle sessions for practice: one from a stage point and the player's main team, the
 * other from the setup of a session that already exists. Both draw new seeds from the world's
 * random generator, so a repeated battle keeps its setup but not its luck.
 */
#include "qel/battle/view/Rehearsal.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"

namespace qel {

namespace {

BattleSeeds newSeeds(World& world) {
  BattleSeeds seeds;
  seeds.logic = world.random().random(1, 1 << 30);
  seeds.ai = world.random().random(1, 1 << 30);
  return seeds;
}

}  // namespace

std::shared_ptr<BattleSession> rehearse(World& world, std::string_view pointId, BattleOptions& options) {
  const Value* point = &world.config().getRecordById("StagePoint", pointId);
  // An unknown id falls back to this point; the null check below covers the case that it is
  // missing, too.
  if (point->isNull()) point = &world.config().getRecordById("StagePoint", "M01P01");
  const Team& team = world.get<TeamBook>().activeTeam(TeamType::kMain);
  if (point->isNull() || team.empty()) return nullptr;
  const auto background = world.config().row<"Background">((*point)["Background"].text());
  // The options change only after the checks above. A background without a picture or music leaves
  // the caller's value.
  if (background.has("BackgroundPic")) options.place = background["BackgroundPic"].text();
  if (background.has("BackgroundMusic")) options.music = background["BackgroundMusic"].text();
  options.title = world.strings().get((*point)["Name"].text());
  options.skipButton.shown = true;
  return std::make_shared<BattleSession>(
      stageBattle(world, *point, battlePlayerData(world, team, GameEnvType::kNormal)), newSeeds(world),
      BattleSession::Sends::Inputs);
}

// Doesn't read the team again.
std::shared_ptr<BattleSession> again(const BattleSession& session, World& world) {
  return std::make_shared<BattleSession>(session.simulator().setup(), newSeeds(world), BattleSession::Sends::Inputs);
}

}  // namespace qel
