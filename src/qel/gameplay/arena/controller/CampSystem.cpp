/*
 * Lets a player without a camp see the camps, hear who joined lately and enter one, with each
 * answer handed straight to the caller and none kept here.
 */
#include "qel/gameplay/arena/controller/CampSystem.h"

#include "config/ConfigReader.h"
#include "qel/gameplay/arena/model/GroupRow.h"
#include "qel/gameplay/arena/service/ArenaService.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

using namespace protocol::arena;

bool CampSystem::canChoose() const {
  const Player& player = world().get<Player>();
  // Both must hold. The level is read from the configuration, and an empty group id means that no
  // camp has been chosen.
  return player.getGroupId().empty() && player.getLevel() >= world().config().constant("Group_ChooseLevel").integer();
}

void CampSystem::requestQueryCampInfo(
    std::function<void(std::vector<Camp> camps, const std::string& recommended)> done) {
  get<ArenaService>().ask(kQueryGroups, {},
                          [done = std::move(done)](const Camps& all) { done(all.groups, all.recommended); });
}

void CampSystem::requestQueryBroadCast(std::function<void(const std::string& news)> done) {
  // `done` doesn't run when nobody has joined lately.
  const auto came = [this, done = std::move(done)](const Value& answer) {
    const auto lately = readFields<JoinedLately>(answer["data"]);
    if (!Service::succeeded(answer) || lately.joined.empty()) return;
    // Only the first entry becomes news, even if several players have joined.
    const GroupRow& camp = world().config().row<GroupRow>(lately.joined.front().groupId);
    done(text("Camp_Joined", Value::map({{"name", lately.joined.front().nickname}, {"camp", text(camp.name)}})));
  };
  get<ArenaService>().send(kQueryBroadCast, {}, came);
}

void CampSystem::requestEnterCamp(const std::string& campId, std::function<void()> done) {
  // `done` is called without a check, so it must not be empty.
  get<ArenaService>().ask(kEnterGroup, {campId}, [done = std::move(done)](const OneCamp&) { done(); });
}

}  // namespace qel
