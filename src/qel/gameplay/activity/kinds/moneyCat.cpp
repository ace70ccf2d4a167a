/*
 * Lets the player stake diamonds on one of several heaps and shows how many the server's answer
 * says he has won. enterWithData clones a node for each heap and names it with the heap's id;
 * refresh then redraws nodes, words and buttons from the activity. play checks the diamonds, sends
 * the claim and hands the answered number to playPaw, whose second timer ends the round. _busy
 * spans the request and the animation. While it is set, refresh returns at once, so the result
 * isn't given away before the paw is up.
 */
#include <algorithm>

#include "engine/Action.h"
#include "engine/Skin.h"
#include "engine/widgets/Label.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/MoneyCatActivity.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/recharge/api.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

constexpr View<OpenActivity> kMoneyCatActivityView{"MoneyCatActivityView"};

/// The screen of MoneyCatActivity. The player chooses a heap of diamonds as his stake. The cat lays his paw on the
/// heap, and when he lifts it, the player has won more diamonds.
class MoneyCatMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  void enterWithData(const OpenActivity& data);

 private:
  using Heap = MoneyCatActivity::Heap;
  using Closed = MoneyCatActivity::Closed;
  void refresh() override;
  void showTime() override { setText("time.text_time", timeLeft()); }
  void showHeap(const Heap& heap);
  void play();
  void playPaw(std::int64_t num);
  std::string wordsFor(const Heap& heap) const;
  const MoneyCatActivity& cat() const { return activityAs<MoneyCatActivity>(); }
  /// The heap that the player has chosen.
  Heap chosen() const;

  // An id instead of a copy of the heap, so that chosen() reads the present cost and state from
  // the activity whenever it is needed.
  std::string _chosen;
  // Whether an answer is awaited or the animation of the paw runs. Until then taps are ignored.
  bool _busy = false;
  CostWidget* _cost = nullptr;
};

void MoneyCatMediator::enterWithData(const OpenActivity& data) {
  if (!begin<MoneyCatActivity>(data)) return;
  showTopInfo(*this, activity()->getTitle(), {CurrencyIdKind::kDiamond});
  const std::vector<Heap> heaps = cat().getHeaps();
  // Preselects the first heap that isn't done, even if it is still closed for another reason, so
  // that the cat's words tell what is missing. If the first two of four heaps are done, the third
  // is chosen; if all are done, the last one.
  const auto next =
      std::ranges::find_if(heaps, [this](const Heap& heap) { return cat().whyClosed(heap) != Closed::Done; });
  _chosen = next == heaps.end() ? heaps.back().id : next->id;
  for (const Heap& heap : heaps) {
    // showHeap finds the node again by this name.
    Node& node = child("main.heaps").add(child("heap").clone()).setVisible(true).setName(heap.id);
    // The id is captured by value, because the list of heaps ends with this method.
    onTap(node, [this, id = heap.id] {
      if (_busy) return;
      _chosen = id;
      refresh();
    });
  }
  onTap("main.foot.btn_till", [this] { get<RechargeAndVipSystem>().enter(); });
  // Must be bound before the refresh below, which sets the amount through this pointer.
  _cost = &bindWidget<CostWidget>("main.foot.btn_play.cost", {.id = std::string(CurrencyIdKind::kDiamond)});
  onTap("main.foot.btn_play", &MoneyCatMediator::play);
  refresh();
}

MoneyCatActivity::Heap MoneyCatMediator::chosen() const {
  const std::vector<Heap> heaps = cat().getHeaps();
  // Relies on _chosen being the id of a heap that is still in the list; the result of find is
  // dereferenced without a test.
  return *std::ranges::find(heaps, _chosen, &Heap::id);
}

void MoneyCatMediator::refresh() {
  // A refresh during a round is dropped, not queued. playPaw makes up for it at its end.
  if (_busy) return;
  for (const Heap& heap : cat().getHeaps()) showHeap(heap);
  const Heap heap = chosen();
  const Closed why = cat().whyClosed(heap);
  setText("main.bubble.words", wordsFor(heap));
  setText("main.hoard.sum", GameStyle::amountText(heap.hoard));
  // At most one of the two buttons shows: playing for an open heap, the way to the recharge screen
  // for a heap that needs purchases or a VIP level, and neither for one that is done.
  child("main.foot.btn_play").setVisible(why == Closed::No);
  child("main.foot.btn_till").setVisible(why == Closed::TooFewBought || why == Closed::LowVipLevel);
  _cost->setCost({.id = std::string(CurrencyIdKind::kDiamond), .amount = heap.cost});
}

void MoneyCatMediator::showHeap(const Heap& heap) {
  Node& node = child("main.heaps").child(heap.id);
  node.child("lit").setVisible(heap.id == _chosen);
  node.child("tick").setVisible(heap.got > 0);
  node.child("pile").setOpacity(heap.id == _chosen ? 255 : 120);
  auto& sum = node.child<Label>("sum");
  sum.setStyle(Skin::text("number", heap.id == _chosen ? Surface::Lit : Surface::Night));
  // A heap that has been played shows its winnings, any other its cost.
  sum.setText(GameStyle::amountText(heap.got ? heap.got : heap.cost));
}

std::string MoneyCatMediator::wordsFor(const Heap& heap) const {
  switch (cat().whyClosed(heap)) {
    case Closed::Done:
      return text("MoneyCat_Done", Value::map({{"num", GameStyle::amountText(heap.got)}}));
    case Closed::LowVipLevel:
      return text("MoneyCat_Patron", Value::map({{"level", heap.vipLevel}}));
    case Closed::TooFewBought:
      return text("MoneyCat_Trust", Value::map({{"cost", GameStyle::amountText(heap.cost)},
                                                {"num", GameStyle::amountText(cat().getStakeable())}}));
    case Closed::No:
      break;
  }
  return text("MoneyCat_Wants", Value::map({{"cost", GameStyle::amountText(heap.cost)},
                                            {"least", GameStyle::amountText(heap.least)},
                                            {"most", GameStyle::amountText(heap.most)}}));
}

void MoneyCatMediator::play() {
  if (_busy || !activity()) return;
  const Heap heap = chosen();
  // Checked before _busy is set, so that a player with too few diamonds can go on tapping.
  if (!get<BagSystem>().checkCostEnough(CurrencyIdKind::kDiamond, heap.cost, Shortage::Source)) return;
  _busy = true;
  get<Audio>().play("Se_Click_Cat");
  _system.requestDoActivity(_id, Value::map({{"doActivityType", BaseActivity::kClaim}, {"id", heap.id}}),
                            bind([this](const Value& answer) { playPaw(answer["data"]["num"].integer()); }),
                            bind([this] { _busy = false; }));
}

/// Plays the animation of the cat's paw, which goes down, waits and goes up, and shows how many diamonds were won.
void MoneyCatMediator::playPaw(std::int64_t num) {
  // In seconds, but kReach is an angle. The prize appears after 0.18 + 0.7 = 0.88, just as the paw
  // starts to rise, and the round ends after 0.88 + 0.3 + 1.4 = 2.58.
  constexpr float kDown = 0.18f, kRests = 0.7f, kUp = 0.3f, kShown = 1.4f, kReach = 105;
  child("main.paw")
      .run(sequence(
          {rotateTo(kDown, kReach).eased(Ease::inQuad), delay(kRests), rotateTo(kUp, 0).eased(Ease::outBack)}));
  after(kDown + kRests, [this, num] {
    get<Audio>().play("Se_Alert_New_Reward");
    setText("main.won.sum", GameStyle::amountText(num));
    child("main.won").setVisible(true).setScale(0.7f).run(scaleTo(0.25f, 1).eased(Ease::outBack));
  });
  after(kDown + kRests + kUp + kShown, [this] {
    child("main.won").setVisible(false);
    // Has to come before refresh, which does nothing while the flag is set. The activity may have
    // gone during the animation, hence the test.
    _busy = false;
    if (activity()) refresh();
  });
}

}  // namespace

namespace kinds {

void moneyCat(Client& client) {
  client.views().add<MoneyCatMediator>(kMoneyCatActivityView, "asset/ui/MoneyCatActivityView.csb", {"Act_Cat"});
  for (const char* ui : {"WEALTHYCAT", "MoneyCatActivityView"})
    client.get<ActivityPages>().add(ui, kMoneyCatActivityView);
}

}  // namespace kinds
}  // namespace qel
