/*
 * Answers the red points of recruiting from the Recruit model and sends the draw requests. Draws
 * pass no handler of their own; only the reward box does.
 */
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
  get<DevelopService>().ask(kRecruit, {poolId, savesCoupons});
}

void RecruitSystem::requestFreeDraw(const std::string& poolId) {
  get<DevelopService>().ask(kFreeRecruit, {.poolId = poolId});
}

void RecruitSystem::requestOpenRewardBox(int times) {
  // times is copied into the handler, so the event can name the box together with its rewards.
  get<DevelopService>().ask(kOpenRecruitBox, {times}, bind([=, this](const Given& given) {
                              dispatch(EVT_RECRUIT_BOX_GET_SUCC, {times, given.rewards.read()});
                            }));
}

}  // namespace qel
