// Sects with their poses, and boards of signets.
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/sect/SectGrowth.h"
#include "qel/gameplay/develop/model/signet/SignetBag.h"
#include "qel/gameplay/develop/model/signet/SignetList.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

std::string posturePath(const SectPosture& posture) {
  return kDevelop + "sectInfo.sects." + posture.getSectId() + ".postures." + posture.getId() + ".";
}

/// All that its book shows by now.
void openPostures(PlayerData& player, const Sect& sect) {
  for (const auto& posture : sect.postures)
    if (posture->getLock() == SectLockType::kLock && SectGrowth(player.world()).isInCatalog(sect, *posture))
      player.set(posturePath(*posture) + "lock", static_cast<int>(SectLockType::kUnLock));
}

/// Whatever was raised rests; `id` is a key of the queue.
void rest(PlayerData& player, const std::string& id, const SectCoolDown& coolDown) {
  if (coolDown.cd > 0)
    player.set(kDevelop + "sectInfo.cdQueue." + id,
               player.world().serverMillis() + static_cast<std::int64_t>(coolDown.cd * 1000));
}

/// {sectId}
Answer raiseCatalog(Request request) {
  World& world = request.player.world();
  const Sect* sect = world.get<SectList>().getSectById(request.params["sectId"].text());
  if (!sect) return Answer::refuse(kBadRequest);
  if (const int code = pay(request.player, SectGrowth(world).catalogStep(*sect))) return Answer::refuse(code);
  const Value raised =
      Value::map({{"level", sect->catalog.getLevel() + 1}, {"lock", static_cast<int>(SectLockType::kUnLock)}});
  request.player.set(kDevelop + "sectInfo.sects." + sect->id + ".catalog", raised);
  openPostures(request.player, *sect);
  rest(request.player, sect->id, sect->catalog.getCDData());
  return {};
}

/// {postureId}
Answer raisePosture(Request request) {
  World& world = request.player.world();
  const SectPosture* posture = world.get<SectList>().getPostureById(request.params["postureId"].text());
  if (!posture) return Answer::refuse(kBadRequest);
  if (const int code = pay(request.player, SectGrowth(world).postureStep(*posture))) return Answer::refuse(code);
  if (const int quality = posture->getCurQualityUp()) {
    request.player.set(posturePath(*posture) + "quality", quality);
  } else {
    request.player.set(posturePath(*posture) + "level", posture->getLevel() + 1);
    rest(request.player, posture->getId(), posture->getCDData());
  }
  return {};
}

/// {id}
Answer endRest(Request request) {
  const std::string id = request.params["id"].text();
  if (const int code = pay(request.player, SectGrowth(request.player.world()).coolDownStep(id)))
    return Answer::refuse(code);
  request.player.remove(kDevelop + "sectInfo.cdQueue." + id);
  return {};
}

std::string piecePath(const std::string& piece) { return kDevelop + "signetInfo.signets." + piece; }

/// {signetId, index, pieceId}; without a piece the place becomes free.
Answer putSignet(Request request) {
  World& world = request.player.world();
  const Signet* board = world.get<SignetList>().getSignetById(request.params["signetId"].text());
  const int index = countOf(request.params["index"], 100);
  if (!board || !index) return Answer::refuse(kBadRequest);
  const std::string path = kDevelop + "signetInfo.signetForms." + board->getId() + ".pieces." + std::to_string(index);
  const std::string sitting = board->getPieceId(index), wanted = request.params["pieceId"].text();
  if (!wanted.empty()) {
    const SignetPiece* piece = world.get<SignetBag>().getPieceById(wanted);
    if (!piece || !piece->isIdle()) return Answer::refuse(kBadRequest);
    if (!board->takes(index, piece->getType(), world.get<Player>().getLevel())) return Answer::refuse(kLocked);
  } else if (sitting.empty()) {
    return Answer::refuse(kAlreadyDone);
  }
  if (!sitting.empty()) request.player.set(piecePath(sitting) + ".lock", 1);
  if (wanted.empty()) {
    request.player.remove(path);
  } else {
    request.player.set(piecePath(wanted) + ".lock", 0);
    request.player.set(path, wanted);
  }
  return {};
}

/// {pieceId, cost: [piece id]}: idle signets feed another one.
Answer feedSignet(Request request) {
  SignetBag& bag = request.player.world().get<SignetBag>();
  const SignetPiece* piece = bag.getPieceById(request.params["pieceId"].text());
  std::set<std::string> eaten;
  std::int64_t exp = 0;
  for (const Value& id : request.params["cost"].items()) {
    const SignetPiece* food = bag.getPieceById(id.text());
    if (!food || food == piece || !food->isIdle() || !eaten.insert(food->getId()).second)
      return Answer::refuse(kBadRequest);
    exp += food->getOwnerExp();
  }
  if (!piece || eaten.empty()) return Answer::refuse(kBadRequest);
  if (piece->getLevel() >= piece->getMaxLevel()) return Answer::refuse(kLevelLimit);
  const std::string path = piecePath(piece->getId());
  int level = std::max(piece->getLevel(), 1);
  exp += piece->getExp();
  for (; level < piece->getMaxLevel() && exp >= piece->getExpByLevel(level); ++level)
    exp -= piece->getExpByLevel(level);
  for (const std::string& id : eaten) request.player.remove(piecePath(id));
  request.player.set(path + ".level", level);
  request.player.set(path + ".exp", exp);
  return {};
}

}  // namespace

void sects(Server& server) {
  server.onLogin([](PlayerData& player) {  // an update may have added poses to books that were read before
    for (const auto& sect : player.world().get<SectList>().getSects()) openPostures(player, *sect);
  });
  server.handle(kUpSectCatalog, raiseCatalog);
  server.handle(kUpSectPosture, raisePosture);
  server.handle(kEndSectCd, endRest);
  server.handle(kPutSignet, putSignet);
  server.handle(kUpSignet, feedSignet);
}

}  // namespace qel::develop
