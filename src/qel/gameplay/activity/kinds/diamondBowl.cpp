/*
 * Shows how many diamonds the player has spent in a DiamondBowlActivity, how many are saved in the
 * bowl and which steps are reached. enterWithData() does the work that is needed once: icons and
 * amounts of the steps, the button and the falling animation. refresh() then sets what depends on
 * progress, with showStep() for a single step, and adds no nodes, so it can run repeatedly. take()
 * sends one request per tap. diamondBowl() registers the screen under the key DIAMONDBOWL.
 */
#include "engine/Action.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/DiamondBowlActivity.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {
namespace {

constexpr View<OpenActivity> kDiamondBowlView{"DiamondBowlView"};

/// The screen of DiamondBowlActivity. A part of the diamonds that the player spends falls from a chandelier into a
/// bowl. Each step that is reached lights a candle, below which the reward of the step is shown.
class DiamondBowlMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  void enterWithData(const OpenActivity& data);

 private:
  void refresh() override;
  void showTime() override { setText("time.text_time", timeLeft()); }
  void showStep(const DiamondBowlActivity::Step& step);
  void take();
  const DiamondBowlActivity& bowl() const { return activityAs<DiamondBowlActivity>(); }
};

void DiamondBowlMediator::enterWithData(const OpenActivity& data) {
  if (!begin<DiamondBowlActivity>(data)) return;
  showTopInfo(*this, activity()->getTitle(), {CurrencyIdKind::kDiamond});
  for (const DiamondBowlActivity::Step& step : bowl().getSteps()) {
    Node& prize = child("main.tier_" + std::to_string(step.index));
    const Rewards inside = world().get<RewardSystem>().getContent(step.reward);
    // A step without content keeps an empty place, since inside[0] does not exist then. The icon
    // stands for the first reward alone.
    if (!inside.empty())
      prize.child("reward").add(get<IconFactory>().createRewardIcon(inside[0], {.size = 84})).setPosition(42, 42);
    prize.child<Label>("rank.text").setText(GameStyle::amountText(static_cast<std::int64_t>(step.sum)));
  }
  onTap("main.btn_get", &DiamondBowlMediator::take);
  // One round takes 2.6 seconds: 0.6 of falling and 2 of waiting out of sight. The second move
  // undoes the first one exactly; otherwise the start would shift with every round.
  child("main.falling")
      .run(repeatForever(
          sequence({moveBy(0.6f, {-18, -110}).eased(Ease::inQuad), hide(), moveBy(0, {18, 110}), delay(2), show()})));
  refresh();
}

void DiamondBowlMediator::refresh() {
  constexpr int kHeaps = 3;
  for (const DiamondBowlActivity::Step& step : bowl().getSteps()) showStep(step);
  const double most = bowl().getMaxConsume(), saved = bowl().isSaveTaken() ? 0 : bowl().getSaveAmount();
  setText("main.spent.num", GameStyle::amountText(static_cast<std::int64_t>(bowl().getConsumeAmount())));
  setText("main.saved.num", GameStyle::amountText(static_cast<std::int64_t>(saved)));
  const auto days = bowl().getDaysToOpen();
  setText("main.saved.opens", days ? text("DiamondBowl_Opens", Value::map({{"num", *days}})) : "");
  child("main.saved.opens").setVisible(days.has_value());
  // No heap is shown when nothing is saved. With most = 3000, 1000 spent gives 1 + 1 = 2, and 3000
  // spent gives 1 + 3 = 4, which is cut to 3. The divisor is at least 1, so a most of 0 does no
  // harm.
  const int heap =
      saved <= 0 ? 0 : std::min(1 + static_cast<int>(kHeaps * bowl().getConsumeAmount() / std::max(most, 1.0)), kHeaps);
  for (int i = 1; i <= kHeaps; ++i) child("main.bowl.heap" + std::to_string(i)).setVisible(i == heap);
  const bool full = bowl().getConsumeAmount() >= most;
  // Opacity is used because the endless animation calls hide() and show() itself, and its next
  // show() would undo a setVisible(false).
  child("main.falling").setOpacity(full ? 0 : 255);
  setText("main.bubble.words", text(full ? "DiamondBowl_Full" : "DiamondBowl_Bubble"));
  child("main.btn_get").setVisible(bowl().hasRewardToGet());
}

void DiamondBowlMediator::showStep(const DiamondBowlActivity::Step& step) {
  const std::string number = std::to_string(step.index), prize = "main.tier_" + number;
  // lit compares amounts alone, so a step stays lit after its reward was taken.
  const bool lit = step.sum <= bowl().getConsumeAmount(), ready = bowl().isReady(step);
  child("main.light_" + number).setVisible(lit);
  child("main.lit_" + number).setVisible(lit);
  child("main.dark_" + number).setVisible(!lit);
  child(prize + ".glow").setVisible(ready);
  child(prize + ".ready").setVisible(ready);
  child(prize + ".tick").setVisible(step.status != 0);
  child(prize + ".reward").setOpacity(step.status != 0 ? 110 : 255);
}

/// Claims the reward of the first step that is ready. When there is none, takes the diamonds from the bowl.
void DiamondBowlMediator::take() {
  // Several ready steps need several taps, because the return leaves after one request.
  for (const DiamondBowlActivity::Step& step : bowl().getSteps())
    if (bowl().isReady(step)) return actForReward(DiamondBowlActivity::kTakeStep, Value::map({{"index", step.index}}));
  actForReward(DiamondBowlActivity::kEmptyBowl);
}

}  // namespace

namespace kinds {

void diamondBowl(Client& client) {
  client.views().add<DiamondBowlMediator>(kDiamondBowlView, "asset/ui/DiamondBowlView.csb", {"Act_Bowl"});
  client.get<ActivityPages>().add("DIAMONDBOWL", kDiamondBowlView);
}

}  // namespace kinds
}  // namespace qel
