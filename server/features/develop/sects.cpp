// Sects with their postures, and boards of signets.
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/sect/SectGrowth.h"
#include "qel/gameplay/develop/model/signet/SignetBag.h"
#include "qel/gameplay/develop/model/signet/SignetList.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

// Ends with a dot, so callers append the bare field name. piecePath below has no such dot, and its
// callers write ".lock" or ".level".
std::string posturePath(const SectPosture& posture) {
  return kDevelop + "sectInfo.sects." + posture.getSectId() + ".postures." + posture.getId() + ".";
}

/// Unlocks all postures that the sect's catalog shows at its level.
void openPostures(PlayerData& player, const Sect& sect) {
  // Only postures that are still locked are written, so this can run at each login and after each
  // catalog raise without touching those already open.
  for (const auto& posture : sect.postures)
    if (posture->getLock() == SectLockType::kLock && SectGrowth(player.world()).isInCatalog(sect, *posture))
      player.set(posturePath(*posture) + "lock", static_cast<int>(SectLockType::kUnLock));
}

/// Begins the pause after a catalog or a posture was raised; `id` is that of the sect or the posture.
void beginCoolDown(PlayerData& player, const std::string& id, const SectCoolDown& coolDown) {
  // The config gives seconds and the queue holds the end as server time in milliseconds: a cd of
  // 90 ends 90000 after now. With a cd of 0 no entry is made, and the next raise needn't wait.
  if (coolDown.cd > 0)
    player.set(kDevelop + "sectInfo.cdQueue." + id,
               player.world().serverMillis() + static_cast<std::int64_t>(coolDown.cd * 1000));
}

/// Ends pauses that began on a wrong date. No other lasts longer than a day.
void endWrongCoolDowns(PlayerData& player) {
  // Sects and postures share this one queue, so a single pass covers the pauses of both. An entry
  // with exactly a day left stays; a second more and it is removed.
  const Value queue = player.at(kDevelop + "sectInfo.cdQueue");
  for (const auto& [id, end] : queue.members())
    if (player.world().get<SectList>().secondsToRaise(id) > TimeUtil::kDaySeconds)
      player.remove(kDevelop + "sectInfo.cdQueue." + std::string(id));
}

int raiseCatalog(PlayerData& player, const OneSect& asked) {
  const Sect* sect = player.world().get<SectList>().getSectById(asked.sectId);
  if (!sect) return kBadRequest;
  // SectGrowth works out the step, and pay either takes its price or returns the code to refuse
  // with. Nothing is written before that, so a refusal changes nothing.
  if (const int code = pay(player, SectGrowth(player.world()).catalogStep(*sect))) return code;
  // The lock is opened along with the level, so a catalog that was still locked needs no separate
  // request.
  const Value raised =
      Value::map({{"level", sect->catalog.getLevel() + 1}, {"lock", static_cast<int>(SectLockType::kUnLock)}});
  player.set(kDevelop + "sectInfo.sects." + sect->id + ".catalog", raised);
  // Has to follow the write of the new level, because the postures are opened by the level of the
  // catalog. Run earlier, it would leave those of the new level locked until the next raise or
  // login.
  openPostures(player, *sect);
  beginCoolDown(player, sect->id, sect->catalog.getCDData());
  return 0;
}

int raisePosture(PlayerData& player, const OnePosture& asked) {
  const SectPosture* posture = player.world().get<SectList>().getPostureById(asked.postureId);
  if (!posture) return kBadRequest;
  if (const int code = pay(player, SectGrowth(player.world()).postureStep(*posture))) return code;
  // One request raises either the quality or the level. When a quality is due, only that is
  // written, the level stays and no pause begins; the next level takes another paid request.
  if (const int quality = posture->getCurQualityUp()) {
    player.set(posturePath(*posture) + "quality", quality);
  } else {
    player.set(posturePath(*posture) + "level", posture->getLevel() + 1);
    beginCoolDown(player, posture->getId(), posture->getCDData());
  }
  return 0;
}

int endCoolDown(PlayerData& player, const OneCoolDown& asked) {
  // The id may be that of a sect or of a posture. It becomes part of a path only after pay has
  // accepted the step for it.
  if (const int code = pay(player, SectGrowth(player.world()).coolDownStep(asked.id))) return code;
  player.remove(kDevelop + "sectInfo.cdQueue." + asked.id);
  return 0;
}

// A signet piece keeps its lock, level and exp here, while a board holds only the piece's id under
// the place's number.
std::string piecePath(const std::string& piece) { return kDevelop + "signetInfo.signets." + piece; }

int putSignet(PlayerData& player, const PutPiece& asked) {
  World& world = player.world();
  const Signet* board = world.get<SignetList>().getSignetById(asked.signetId);
  if (!board) return kBadRequest;
  const int index = static_cast<int>(asked.index);
  const std::string path = kDevelop + "signetInfo.signetForms." + board->getId() + ".pieces." + std::to_string(index);
  // A request without a piece and one with an empty id mean the same: free the place. The id of
  // the piece sitting there is kept as a string of its own, as it is needed for the unlocking
  // below.
  const std::string current = board->getPieceId(index), wanted = asked.pieceId.value_or("");
  if (!wanted.empty()) {
    const SignetPiece* piece = world.get<SignetBag>().getPieceById(wanted);
    // Only an idle piece can be put in, which keeps one piece from filling two places.
    if (!piece || !piece->isIdle()) return kBadRequest;
    // The board judges the place by its index, the type of the piece and the level of the player,
    // so a refusal here may pass once the player has grown.
    if (!board->takes(index, piece->getType(), world.get<Player>().getLevel())) return kLocked;
  } else if (current.empty()) {
    return kAlreadyDone;
  }
  // The piece that leaves gets lock 1 and the one that comes gets 0. Skipping the first write in a
  // swap would leave the old piece marked as placed though no board holds it.
  if (!current.empty()) player.set(piecePath(current) + ".lock", 1);
  if (wanted.empty()) {
    player.remove(path);
  } else {
    player.set(piecePath(wanted) + ".lock", 0);
    player.set(path, wanted);
  }
  return 0;
}

/// Raises a signet by using up others that are idle.
int raiseSignet(PlayerData& player, const RaisedSignet& asked) {
  SignetBag& bag = player.world().get<SignetBag>();
  const SignetPiece* piece = bag.getPieceById(asked.pieceId);
  // An id listed twice fails to insert and refuses the whole request, so that its exp can't count
  // twice.
  std::set<std::string> usedUp;
  std::int64_t exp = 0;
  for (const std::string& id : asked.cost) {
    const SignetPiece* other = bag.getPieceById(id);
    if (!other || other == piece || !other->isIdle() || !usedUp.insert(other->getId()).second) return kBadRequest;
    // This is what the other piece is worth as food; the raised piece's own progress is added
    // after the loop.
    exp += other->getOwnerExp();
  }
  // An empty cost list is refused too, as it would raise nothing.
  if (!piece || usedUp.empty()) return kBadRequest;
  if (piece->getLevel() >= piece->getMaxLevel()) return kLevelLimit;
  const std::string path = piecePath(piece->getId());
  int level = std::max(piece->getLevel(), 1);
  exp += piece->getExp();
  // Several levels can pass in one request: 500 exp at level 2, with steps of 200 and 250, gives
  // level 4 and leaves 50. At the top level the rest is kept as exp.
  for (; level < piece->getMaxLevel() && exp >= piece->getExpByLevel(level); ++level)
    exp -= piece->getExpByLevel(level);
  // All checks are over by now, so no piece is used up by a request that is then refused.
  for (const std::string& id : usedUp) player.remove(piecePath(id));
  player.set(path + ".level", level);
  player.set(path + ".exp", exp);
  return 0;
}

}  // namespace

void sects(Server& server) {
  // An update may have added postures for levels that a catalog has already.
  server.onLogin([](PlayerData& player) {
    for (const auto& sect : player.world().get<SectList>().getSects()) openPostures(player, *sect);
  });
  // Runs at login only, so a pause with a wrong end stays in force until the player comes back or
  // pays to end it.
  server.onLogin(endWrongCoolDowns);
  server.handle(kUpSectCatalog, raiseCatalog);
  server.handle(kUpSectPosture, raisePosture);
  server.handle(kEndSectCd, endCoolDown);
  server.handle(kPutSignet, putSignet);
  server.handle(kUpSignet, raiseSignet);
}

}  // namespace qel::develop
