/*
 * Shows today's scratch card and takes it from covered to revealed together with the server. The
 * constructor fills in the texts and, depending on the card's status, either covers it or ends a
 * scratch that was begun before. Rubbing reports the start and later calls reveal(), as automatic
 * scratching does; reveal() sends its request through act(), fades the cover and opens the
 * rewards. The card is looked up anew at each use, since the lookup gives null once the activity
 * is closed, and _busy keeps a second reveal out while one is running.
 */
#include "qel/gameplay/monthsign/view/ScratchCardWidget.h"

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/art/Cutout.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScratchCover.h"
#include "legs/GameConfigs.h"
#include "qel/base/Events.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {

// The share of the cover that the player has to scratch off.
constexpr float kEnough = 0.25f;
constexpr float kFingerWidth = 60;

// Null stands for a missing activity, one of another type, a closed one and one that isn't open
// today, so callers need a single check.
const ScratchersActivity* cardOf(Client& client) {
  const auto* card = dynamic_cast<const ScratchersActivity*>(client.get<ActivitySystem>().getActivityByType("LOTTERY"));
  return card && card->isOpen() && card->getIsTodayOpen() ? card : nullptr;
}

}  // namespace

bool ScratchCardWidget::isOffered(Client& client) {
  return cardOf(client) && !client.world().get<GameConfigs>().has("closeScratActivity");
}

bool ScratchCardWidget::isWaiting(Client& client) { return isOffered(client) && cardOf(client)->hasRewardToGet(); }

// Needs a card that is open today: after refresh() its status is read directly.
ScratchCardWidget::ScratchCardWidget(Client& client, Node& view) : BaseWidget(client, view) {
  keep(view.child<CheckBox>("auto").changed().connect([this](bool) { switchAuto(); }));
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &ScratchCardWidget::refresh);
  mapEvent(EVT_ARENA_GETSEASONREWARDSCUESS, &ScratchCardWidget::scratchAutomatically);
  refresh();
  child("fortune.hand").setVisible(card()->getScratchStatus() == ScratchStatus::kNotScratch);
  if (card()->getScratchStatus() == ScratchStatus::kNotScratch) coverUp();
  // A scratch that was begun but not ended gets no new cover. It is ended at once, so the player
  // still comes to the reward.
  if (card()->getScratchStatus() == ScratchStatus::kBeginScratch) reveal(kEndScratching);
}

const ScratchersActivity* ScratchCardWidget::card() const { return cardOf(client()); }

void ScratchCardWidget::refresh() {
  if (!card()) return;
  const std::string outcome = world().config().row<"LotteryOutcome">(card()->getOutComeId())["Desc"].text();
  setText("fortune.words.fortune", text(outcome));
  setText("fortune.words.good", text("Lottery_Good", Value::map({{"what", text(card()->getGoodDescId())}})));
  setText("fortune.words.bad", text("Lottery_Bad", Value::map({{"what", text(card()->getBadDescId())}})));
  // With an OpenTime of 10 and 7 cards scratched, 3 are missing and the caption names that number.
  // From 0 down it shows the plain caption.
  const auto missing = card()->getActivityConfig()["OpenTime"].asInt() - card()->getTotalScratchNum();
  auto& alone = view().child<CheckBox>("auto");
  alone.setOn(card()->getIsAuto());
  alone.caption().setText(missing > 0 ? text("Lottery_Text6", Value::map({{"num", missing}})) : text("Lottery_Text3"));
}

void ScratchCardWidget::coverUp() {
  Node& place = child("fortune.cover");
  // The baked picture has a margin on both sides of the cutout, so the cover is larger than its
  // place by twice the margin. Centring it lets the margin stand out evenly.
  const Size size{place.size().width + 2 * art::kCutoutMargin, place.size().height + 2 * art::kCutoutMargin};
  const Picture soot = Pictures::bake(
      "soot", size, [inner = place.size()](float scale) { return art::paintCutout("soot", inner, scale); });
  auto& cover = place.make<ScratchCover>(soot, size, kFingerWidth);
  cover.setPosition(place.size().width / 2, place.size().height / 2);
  child("fortune.hand")
      .run(repeatForever(
          sequence({moveBy(0.9f, {-150, 30}).eased(Ease::sine), moveBy(0.9f, {150, -30}).eased(Ease::sine)})));
  keep(cover.rubbed().connect([this](float cleared) {
    child("fortune.hand").setVisible(false);
    // The signal can come many times during one scratch, but the exchange lets only the first one
    // report the beginning.
    if (!std::exchange(_begun, true)) act(kBeginScratching);
    // Exactly a quarter isn't enough yet. Further signals after this point end at the _busy check
    // in reveal().
    if (cleared > kEnough) reveal(kEndScratching);
  }));
}

void ScratchCardWidget::scratchAutomatically() {
  // The card may be behind the screen for sharing a picture.
  if (!view().shown()) return;
  if (card() && card()->getScratchStatus() == ScratchStatus::kNotScratch && card()->getIsAuto())
    reveal(kScratchAutomatically);
}

void ScratchCardWidget::reveal(int how) {
  if (std::exchange(_busy, true)) return;
  act(how, [this](const Value& answer) {
    get<Audio>().play("Se_Effect_Prize");
    child("fortune.hand").setVisible(false);
    child("fortune.cover").run(sequence({fadeTo(0.5f, 0), hide()}));
    // The wait outlasts the fade of 0.5 seconds, so the popup opens over an uncovered card. The
    // rewards are read now, because `answer` is only a reference and may be gone by then.
    after(0.8f, [this, rewards = readFields<Rewards>(answer["data"]["rewards"])] {
      _busy = false;
      // The card is looked up again, as it may have closed during the wait and the words below
      // depend on its outcome.
      if (rewards.empty() || !card()) return;
      std::string words;
      for (const Value& line : world().config().row<"LotteryOutcome">(card()->getOutComeId())["BodyDesc"].items())
        words += (words.empty() ? "" : " ") + text(line.text());
      popup(kGetRewardView, {.rewards = rewards, .desc = words});
    });
  });
}

void ScratchCardWidget::switchAuto() {
  if (!card()) return;
  const std::int64_t needed = card()->getActivityConfig()["OpenTime"].integer();
  // Shows the old state again, because only the server's answer changes it.
  refresh();
  // With 10 needed, a player with 9 cards gets the tip, and one with 10 sends the request.
  if (card()->getTotalScratchNum() < needed) return showTip(text("Lottery_Text5", Value::map({{"num", needed}})));
  act(kSwitchAuto);
}

void ScratchCardWidget::act(int operation, std::function<void(const Value& answer)> done) {
  // The activity may have ended while the player was scratching.
  if (!card()) return void(_busy = false);
  // The last callback gives up the lock that reveal() took, so that another attempt is possible.
  // After an answer, reveal() does this itself once its wait is over.
  get<ActivitySystem>().requestDoActivity(card()->getId(), Value::map({{"doActivityType", operation}}),
                                          done ? ActivitySystem::Done(bind(std::move(done))) : ActivitySystem::Done(),
                                          bind([this] { _busy = false; }));
}

}  // namespace qel
