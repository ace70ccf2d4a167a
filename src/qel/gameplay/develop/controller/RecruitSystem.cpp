#include "qel/gameplay/develop/controller/RecruitSystem.h"

#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/service/DevelopService.h"
#include "qel/utils/LocalStorage.h"

namespace qel {
namespace {

using namespace protocol::develop;

std::string noTipKey(World& world) { return world.get<Player>().getRid() + "_RecruitNoTip"; }

}  // namespace

bool RecruitSystem::hasNormalRecruitHeroRedPoint() const { return Recruit(world()).hasRedPoint(); }
bool RecruitSystem::hasRecruitEquipRedPoint() const { return Recruit(world()).isFree("EquipOnce"); }

bool RecruitSystem::getNoTip() const { return client().storage().boolean(noTipKey(world())); }
void RecruitSystem::setNoTip(bool noTip) { client().storage().set(noTipKey(world()), noTip); }

void RecruitSystem::requestRecruit(const std::string& poolId) {
  get<DevelopService>().request(kRecruit, Value::map({{"poolId", poolId}}), bind([=, this](const Value& data) {
                                  dispatch(EVT_RECRUIT_SUCC, {poolId, readFields<Rewards>(data["rewards"])});
                                }));
}

void RecruitSystem::requestFreeDraw(const std::string& poolId) {
  get<DevelopService>().request(kFreeRecruit, Value::map({{"poolId", poolId}}), bind([=, this](const Value& data) {
                                  dispatch(EVT_RECRUIT_SUCC, {poolId, readFields<Rewards>(data["rewards"])});
                                }));
}

void RecruitSystem::requestOpenRewardBox(int times) {
  get<DevelopService>().request(kOpenRecruitBox, Value::map({{"times", times}}), bind([=, this](const Value& data) {
                                  dispatch(EVT_RECRUIT_BOX_GET_SUCC, {times, readFields<Rewards>(data["rewards"])});
                                }));
}

}  // namespace qel
