// Schools with their poses, and boards of stamps.
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/sect/SectList.h"
#include "qel/gameplay/develop/model/signet/SignetBag.h"
#include "qel/gameplay/develop/model/signet/SignetList.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

/// {sectId}
Answer raiseCatalog(Request request) {
  const Sect* sect = request.player.world().get<SectList>().getSectById(request.params["sectId"].text());
  if (!sect) return Answer::refuse(kBadRequest);
  // An empty price is taken as the end of the catalog's levels. Without this check the raise would
  // go on with nothing to pay.
  const Amounts costs = sect->catalog.getUpgradeCostItem();
  if (costs.empty()) return Answer::refuse(kLevelLimit);
  // Nothing is stored before the payment, so a refused request leaves the level as it was.
  if (const int code = spend(request.player, costs)) return Answer::refuse(code);
  request.player.set(kDevelop + "sectInfo.sects." + sect->id + ".catalog.level", sect->catalog.getLevel() + 1);
  return {};
}

/// {postureId}
Answer raisePosture(Request request) {
  SectList& sects = request.player.world().get<SectList>();
  const SectPosture* posture = sects.getPostureById(request.params["postureId"].text());
  if (!posture) return Answer::refuse(kBadRequest);
  // Each condition in the list must hold. A condition with CatalogLevel 5 refuses a sect whose
  // catalog is at 4 and lets one at 5 pass.
  for (const Value& condition : posture->getConfig()["UnlockCondition"].items())
    if (sects.getSectById(posture->getSectId())->catalog.getLevel() < condition["CatalogLevel"].integer())
      return Answer::refuse(kLocked);
  const Amounts costs = posture->getUpgradeCostItem();
  if (costs.empty()) return Answer::refuse(kLevelLimit);
  if (const int code = spend(request.player, costs)) return Answer::refuse(code);
  const int level = posture->getLevel() + 1;
  // The quality is counted anew from the level being reached, not added to the old one. With steps
  // at levels 1, 5 and 10, going from 4 to 5 gives quality 2 in the same request that raises the
  // level.
  int quality = 0;
  for (const Value& step : posture->getConfig()["QualityData"].items())
    if (level >= step["Level"].integer()) ++quality;
  // Level and quality go out in one write, so that they agree with each other.
  request.player.set(kDevelop + "sectInfo.sects." + posture->getSectId() + ".postures." + posture->getId(),
                     Value::map({{"level", level}, {"lock", 1}, {"quality", quality}}));
  return {};
}

// putStamp writes the lock of a piece below this path, feedStamp its level and exp, and feedStamp
// removes the whole entry of a piece that was eaten.
std::string piecePath(const std::string& piece) { return kDevelop + "signetInfo.signets." + piece; }

/// {signetId, index, pieceId}; without a piece the place becomes free.
Answer putStamp(Request request) {
  World& world = request.player.world();
  const Signet* board = world.get<SignetList>().getSignetById(request.params["signetId"].text());
  // Zero stands for no usable index and is refused, so no piece is ever stored under place 0.
  const int index = countOf(request.params["index"], 100);
  if (!board || !index) return Answer::refuse(kBadRequest);
  const std::string path = kDevelop + "signetInfo.signetForms." + board->getId() + ".pieces." + std::to_string(index);
  // Which of the two is empty decides the work: both filled is a swap, only `wanted` fills a free
  // place, only `sitting` frees the place, and neither is refused as already done.
  const std::string sitting = board->getPieceId(index), wanted = request.params["pieceId"].text();
  if (!wanted.empty()) {
    const SignetPiece* piece = world.get<SignetBag>().getPieceById(wanted);
    // A piece in use is refused, so one that sits elsewhere has to be freed by a request of its
    // own first.
    if (!piece || piece->getIsInUse()) return Answer::refuse(kBadRequest);
    if (!board->takes(index, piece->getType(), world.get<Player>().getLevel())) return Answer::refuse(kLocked);
  } else if (sitting.empty()) {
    return Answer::refuse(kAlreadyDone);
  }
  // Here 1 marks a piece that leaves its place and 0 one that takes a place. In a swap both are
  // written, or the old piece would still count as placed.
  if (!sitting.empty()) request.player.set(piecePath(sitting) + ".lock", 1);
  if (wanted.empty()) {
    request.player.remove(path);
  } else {
    request.player.set(piecePath(wanted) + ".lock", 0);
    request.player.set(path, wanted);
  }
  return {};
}

/// {pieceId, cost: [piece id]}: idle stamps feed another one.
Answer feedStamp(Request request) {
  SignetBag& bag = request.player.world().get<SignetBag>();
  const SignetPiece* piece = bag.getPieceById(request.params["pieceId"].text());
  // Serves twice: a failed insert shows an id that was listed before, whose exp would otherwise
  // count double, and the set is later the list of pieces to remove.
  std::set<std::string> eaten;
  std::int64_t exp = 0;
  for (const Value& id : request.params["cost"].items()) {
    const SignetPiece* food = bag.getPieceById(id.text());
    // Comparing pointers is enough to keep a piece from feeding itself, as both come from the same
    // bag. An unknown target is null and equals no food, so it is refused after the loop.
    if (!food || food == piece || food->getIsInUse() || !eaten.insert(food->getId()).second)
      return Answer::refuse(kBadRequest);
    exp += food->getOwnerExp();
  }
  if (!piece || eaten.empty()) return Answer::refuse(kBadRequest);
  if (piece->getLevel() >= piece->getMaxLevel()) return Answer::refuse(kLevelLimit);
  const std::string path = piecePath(piece->getId());
  // A level below 1 is raised as if it were 1, so the exp table is first asked for level 1.
  int level = std::max(piece->getLevel(), 1);
  exp += piece->getExp();
  // With 250 exp at level 1 and steps of 100 and 120, the piece ends at level 3 with 30 left. At
  // the top level the loop stops and the exp that remains is stored with the piece.
  for (; level < piece->getMaxLevel() && exp >= piece->getExpByLevel(level); ++level)
    exp -= piece->getExpByLevel(level);
  // The food goes only after its exp has been summed and the new level worked out, so the removals
  // can't change the result.
  for (const std::string& id : eaten) request.player.remove(piecePath(id));
  request.player.set(path + ".level", level);
  request.player.set(path + ".exp", exp);
  return {};
}

}  // namespace

void schools(Server& server) {
  server.handle(kUpSectCatalog, raiseCatalog);
  server.handle(kUpSectPosture, raisePosture);
  server.handle(kPutSignet, putStamp);
  server.handle(kUpSignet, feedStamp);
}

}  // namespace qel::develop
