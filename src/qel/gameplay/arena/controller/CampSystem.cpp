#include "qel/gameplay/arena/controller/CampSystem.h"

#include "config/ConfigReader.h"
#include "qel/gameplay/arena/service/ArenaService.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

using namespace protocol::arena;

bool CampSystem::canChoose() const {
  const Player& player = world().get<Player>();
  return player.getGroupId().empty() && player.getLevel() >= world().config().constant("Group_ChooseLevel").integer();
}

void CampSystem::requestQueryCampInfo(
    std::function<void(std::vector<Camp> camps, const std::string& recommended)> done) {
  get<ArenaService>().ask(kQueryGroups, Value::map(), [done = std::move(done)](const Value& data) {
    done(readFields<std::vector<Camp>>(data["groups"]), data["recommended"].text());
  });
}

void CampSystem::requestQueryBroadCast(std::function<void(const std::string& news)> done) {
  get<ArenaService>().send(kQueryBroadCast, Value::map(), [this, done = std::move(done)](const Value& answer) {
    const Value& latest = answer["data"]["joined"].at(0);
    if (!Service::succeeded(answer) || latest.isNull()) return;
    const Value& camp = world().config().getRecordById("Group", latest["groupId"].view());
    done(text("Camp_Joined", Value::map({{"name", latest["nickname"]}, {"camp", text(camp["Name"].view())}})));
  });
}

void CampSystem::requestEnterCamp(const std::string& campId, std::function<void()> done) {
  get<ArenaService>().ask(kEnterGroup, Value::map({{"groupId", campId}}),
                          [done = std::move(done)](const Value&) { done(); });
}

}  // namespace qel
