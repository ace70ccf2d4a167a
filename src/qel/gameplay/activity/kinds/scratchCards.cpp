/*
 * Runs the page of a scratch card: it shows the card's outcome, lays a cover over it that a finger
 * rubs away, and sends the steps of scratching as requests. When the page opens, the card's status
 * picks the path: a scratched card is only shown, a begun one or one that scratches itself is
 * revealed at once, and any other gets the cover. Rubbing and those shortcuts both end in
 * reveal(), which takes the cover off and shows the reward from the answer. Texts and check box
 * are drawn from the activity's model in refresh().
 */
#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/art/Cutout.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/ScratchCover.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/ScratchersActivity.h"
#include "qel/gameplay/common/GetRewardView.h"

namespace qel {
namespace {

constexpr View<OpenActivity> kScratchCardView{"ScratchCardView"};

constexpr float kEnough = 0.25f;  // of the cover
constexpr float kFinger = 60;

/// The card of the day below its cover. A finger rubs the cover away; who has rubbed enough of them may let the next
/// ones rub themselves.
class ScratchCardMediator : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;
  void enterWithData(const OpenActivity& data);

 private:
  static constexpr int kBegin = 101, kEnd = 102, kSwitchAuto = 103, kByItself = 104;
  void refresh() override;
  void coverUp();
  void reveal(int how);
  void switchAuto();

  // Set by the first rub, so that kBegin is sent once however many rub signals follow.
  bool _asked = false;
};

void ScratchCardMediator::enterWithData(const OpenActivity& data) {
  if (!begin(data)) return;
  keep(view().child<CheckBox>("main.auto").changed().connect([this](bool) { switchAuto(); }));
  refresh();
  const auto& card = activityAs<ScratchersActivity>();
  if (card.getScratchStatus() == ScratchStatus::kScratched) return;
  // A card that was begun but not ended is finished at once and not covered a second time.
  if (card.getScratchStatus() == ScratchStatus::kBeginScratch) return reveal(kEnd);
  card.getIsAuto() ? reveal(kByItself) : coverUp();
}

void ScratchCardMediator::coverUp() {
  // The picture is larger than the place by the margin on both sides: with a margin of 10, a place
  // 200 wide needs a picture 220 wide. The painter still gets the inner size.
  Node& place = child("main.card.cover");
  const Size size{place.size().width + 2 * art::kCutoutMargin, place.size().height + 2 * art::kCutoutMargin};
  const Picture paper = Pictures::bake("scratchCover", size, [inner = place.size()](float scale) {
    return art::paintCutout("scratchCover", inner, scale);
  });
  auto& cover = place.make<ScratchCover>(paper, size, kFinger);
  cover.setPosition(place.size().width / 2, place.size().height / 2);
  keep(cover.rubbed().connect([this](float cleared) {
    // exchange() returns the old value, so only the first signal sees false. If that signal
    // already clears more than a quarter, kBegin still goes out before kEnd.
    if (!std::exchange(_asked, true)) act(kBegin);
    if (cleared > kEnough) reveal(kEnd);
  }));
}

void ScratchCardMediator::reveal(int how) {
  // The cover goes before the request is sent, so the outcome is visible while the answer is
  // awaited. Cards revealed on opening never had a cover.
  child("main.card.cover").removeChildren();
  act(how, {}, [this](const Value& answer) {
    const auto& card = activityAs<ScratchersActivity>();
    std::string words;
    for (const Value& line :
         world().config().getDataByNameIdAndKey("LotteryOutcome", card.getOutComeId(), "BodyDesc").items())
      words += (words.empty() ? "" : " ") + text(line.text());
    popup(kGetRewardView, {.rewards = readFields<Rewards>(answer["data"]["rewards"]), .desc = words});
  });
}

void ScratchCardMediator::refresh() {
  const auto& card = activityAs<ScratchersActivity>();
  const std::string outcome =
      world().config().getDataByNameIdAndKey("LotteryOutcome", card.getOutComeId(), "Desc").text();
  setText("main.card.outcome", text(outcome));
  setText("main.card.good", text("Lottery_Good", Value::map({{"what", text(card.getGoodDescId())}})));
  setText("main.card.bad", text("Lottery_Bad", Value::map({{"what", text(card.getBadDescId())}})));
  // The cards still to scratch before the box may be used: with an "OpenTime" of 10 and 7
  // scratched, the caption names 3. At 0 or below it changes to the other text.
  const auto missing = static_cast<int>(card.getActivityConfig()["OpenTime"].integer()) - card.getTotalScratchNum();
  auto& alone = view().child<CheckBox>("main.auto");
  alone.setOn(card.getIsAuto());
  alone.caption().setText(missing > 0 ? text("Lottery_Text6", Value::map({{"num", missing}})) : text("Lottery_Text3"));
}

void ScratchCardMediator::switchAuto() {
  // The box has already changed when this runs. refresh() puts it back to the model's value, and
  // only then is the count checked and the request sent.
  const auto& card = activityAs<ScratchersActivity>();
  const std::int64_t needed = card.getActivityConfig()["OpenTime"].integer();
  refresh();  // the server decides whether it is on
  if (card.getTotalScratchNum() < needed) return showTip(text("Lottery_Text5", Value::map({{"num", needed}})));
  act(kSwitchAuto);
}

}  // namespace

namespace kinds {

void scratchCards(Client& client) {
  client.views().add<ScratchCardMediator>(kScratchCardView, "asset/ui/ScratchCardView.csb", {"Act_Scratch"});
  client.get<ActivityPages>().add("LOTTERY", kScratchCardView);
}

}  // namespace kinds
}  // namespace qel
