/*
 * Runs the activity kind "TIMELIMITUP": players draw from pools that belong to the activity and
 * get reward boxes for their number of draws. Drawing raises `drawTimes`; taking a box marks its
 * place under `boxes`. Whether a box can be taken is asked of the model, and at the end the boxes
 * still open to the player are mailed and marked in the same way.
 */
#include "protocol/develop.h"
#include "qel/gameplay/recruit/model/LimitHeroUpActivity.h"
#include "server/core/Goods.h"
#include "server/features/activity/Activities.h"
#include "server/features/develop/Draws.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

void beginHeroUp(PlayerData& player, const std::string& path, const ActivityRow&) {
  player.set(path + "drawTimes", 0);
  player.set(path + "boxes", Value::map());
}

/// kDraw draws heroes from the pool {drawCardId}. kTakeBox takes the reward box {rewardRank, from 0} for a number of
/// draws.
Answer answerHeroUp(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  const auto operation = param["doActivityType"].integer();
  if (operation == LimitHeroUpActivity::kDraw) {
    const std::string pool = param["drawCardId"].text();
    const Recruit recruit(player.world());
    if (recruit.pool(pool)["OfActivity"].view() != row.id) return Answer::refuse(codes::kBadRequest);
    Answer answer = develop::payAndDraw(player, pool);
    if (answer.resCode != GS_SUCCESS) return answer;
    // Counted after the draw has succeeded, so a refused one brings no progress. The pool decides
    // how much one request counts.
    player.add(path + "drawTimes", recruit.timesOfDraw(pool));
    return answer;
  }
  const auto boxes = modelOf<LimitHeroUpActivity>(player, row).getTimesBoxList();
  // A negative rank turns into a huge unsigned number here and fails the comparison with the
  // number of boxes below, so it needs no test of its own.
  const auto place = static_cast<std::size_t>(param["rewardRank"].integer());
  if (operation != LimitHeroUpActivity::kTakeBox || param["rewardRank"].isNull() || place >= boxes.size())
    return Answer::refuse(codes::kBadRequest);
  if (boxes[place].state == RecruitBoxState::kHasReceived) return Answer::refuse(codes::kAlreadyDone);
  if (boxes[place].state != RecruitBoxState::kCanReceive) return Answer::refuse(codes::kConditionMissing);
  player.set(path + "boxes." + std::to_string(place), 1);
  return Value::map({{"rewards", give(player, *boxes[place].rewards)}});
}

void endHeroUp(PlayerData& player, const std::string& path, const ActivityRow& row) {
  const auto boxes = modelOf<LimitHeroUpActivity>(player, row).getTimesBoxList();
  mailUnclaimed(player, row, develop::untakenRewards(boxes));
  // Goes by the states read before the mail, and marks those boxes as taken so that they don't
  // count as unclaimed again.
  for (std::size_t place = 0; place < boxes.size(); ++place)
    if (boxes[place].state == RecruitBoxState::kCanReceive) player.set(path + "boxes." + std::to_string(place), 1);
}

}  // namespace

namespace kinds {

void heroUp(Server& server) {
  server.get<Activities>().add("TIMELIMITUP", {.begin = beginHeroUp, .act = answerHeroUp, .end = endHeroUp});
}

}  // namespace kinds
}  // namespace qel
