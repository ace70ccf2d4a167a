#include "qel/gameplay/develop/RecruitSystem.h"

#include "qel/gameplay/develop/DevelopService.h"
#include "qel/gameplay/develop/Events.h"

namespace qel {
namespace {

using namespace protocol::develop;

}  // namespace

bool RecruitSystem::hasNormalRecruitHeroRedPoint() const { return Recruit(world()).hasRedPoint(); }
bool RecruitSystem::hasRecruitEquipRedPoint() const { return Recruit(world()).isFree("EquipOnce"); }

void RecruitSystem::requestRecruit(const std::string& poolId, bool savesCoupons) {
  get<DevelopService>().ask(kRecruit, Value::map({{"poolId", poolId}, {"savesCoupons", savesCoupons}}),
                            bind([=, this](const Value& data) {
                              dispatch(EVT_RECRUIT_SUCC, {poolId, readFields<Rewards>(data["rewards"])});
                            }));
}

void RecruitSystem::requestFreeDraw(const std::string& poolId) {
  get<DevelopService>().ask(kFreeRecruit, Value::map({{"poolId", poolId}}), bind([=, this](const Value& data) {
                              dispatch(EVT_RECRUIT_SUCC, {poolId, readFields<Rewards>(data["rewards"])});
                            }));
}

void RecruitSystem::requestOpenRewardBox(int times) {
  get<DevelopService>().ask(kOpenRecruitBox, Value::map({{"times", times}}), bind([=, this](const Value& data) {
                              dispatch(EVT_RECRUIT_BOX_GET_SUCC, {times, readFields<Rewards>(data["rewards"])});
                            }));
}

}  // namespace qel
