/*
 * Tells whether a sect can grow and sends the requests of the sect screens. Nothing is dispatched
 * here: each request hands its done callback, wrapped by then, to DevelopService::ask.
 */
#include "qel/gameplay/develop/SectSystem.h"

#include <algorithm>

#include "qel/base/Then.h"
#include "qel/gameplay/develop/DevelopService.h"
#include "qel/gameplay/develop/model/sect/SectGrowth.h"

namespace qel {
namespace {

using namespace protocol::develop;

}  // namespace

bool SectSystem::hasRedPoint() const {
  const auto& sects = getSectListOj().getSects();
  // SectGrowth is built once in the capture and reused for each sect; the search stops at the
  // first one that can grow. With no sects the result is false.
  return std::ranges::any_of(sects, [growth = SectGrowth(world())](const auto& sect) { return growth.canGrow(*sect); });
}

void SectSystem::requestUpCatalog(const std::string& sectId, std::function<void()> done) {
  get<DevelopService>().ask(kUpSectCatalog, {sectId}, then(std::move(done)));
}
void SectSystem::requestUpPosture(const std::string& postureId, std::function<void()> done) {
  get<DevelopService>().ask(kUpSectPosture, {postureId}, then(std::move(done)));
}
void SectSystem::requestEndCd(const std::string& id, std::function<void()> done) {
  get<DevelopService>().ask(kEndSectCd, {id}, then(std::move(done)));
}
void SectSystem::requestPutSignet(const std::string& signetId, int index, const std::string& pieceId,
                                  std::function<void()> done) {
  get<DevelopService>().ask(kPutSignet, {signetId, index, pieceId}, then(std::move(done)));
}
// pieceId is the piece that gains, while usedUp lists the ids sent along as its price.
void SectSystem::requestUpSignet(const std::string& pieceId, const std::vector<std::string>& usedUp,
                                 std::function<void()> done) {
  get<DevelopService>().ask(kUpSignet, {pieceId, usedUp}, then(std::move(done)));
}

}  // namespace qel
