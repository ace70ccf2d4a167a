/*
 * Lets the player break small stones, which are free after a wait and cost diamonds before, and
 * large stones, which cost diamonds, and then take or double what he found. On the page,
 * breakStone sends the request, reveal plays the animation and showReward opens the popup; the
 * popup sends its own requests and closes. Both mediators look the activity up anew and ask
 * getDrawNotObtainType which stone's reward is still to be taken. So a reward left behind is shown
 * again at a later refresh of the page, and a large stone broken from the popup goes through
 * reveal like any other.
 */
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Skin.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/Label.h"
#include "legs/GameConfigs.h"
#include "legs/TimeUtil.h"
#include "qel/base/AlertView.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/Events.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/base/ViewNode.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/PotentialTreasureActivity.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"
#include "qel/utils/Movements.h"

namespace qel {
namespace {

using Stones = PotentialTreasureActivity;

// The cast doesn't check the type; it relies on kId belonging to this kind of activity. A null
// pointer stays null, so callers can test the result.
const Stones* stonesOf(const Actor& who) {
  return static_cast<const Stones*>(who.get<ActivitySystem>().getActivityById(Stones::kId));
}

/// False when the player has too few diamonds; then a popup shows where they come from.
bool canPay(const Actor& who, int diamonds) {
  return who.get<BagSystem>().checkCostEnough(CurrencyIdKind::kDiamond, diamonds, Shortage::Source);
}

// hasOwnConfirmation is true for the prices on the page, where an alert asks before anything is
// paid. In the popup it stays false, because a tap there sends the request without a further
// question.
CostWidget::Data diamonds(int amount, bool hasOwnConfirmation = false) {
  return {.id = std::string(CurrencyIdKind::kDiamond), .amount = amount, .hasOwnConfirmation = hasOwnConfirmation};
}

/// The key of a note about this player on this device.
std::string key(const char* note, Client& client) { return note + client.noteId(); }
constexpr const char* kSkipAnim = "PotentialTreasureSystem_SkipAnim";
// Despite its wording, true means that the page has been opened: setupView sets it, and
// hasPotentialTreasureRedPoint shows the point while it is missing.
constexpr const char* kSeenTreasure = "hasRedPointByPotentialTreasureActivity";

/// The popup with the reward of a stone. The player can take the reward or pay to double it. After a large stone he can
/// also break the next one at once.
constexpr Popup<> kPotentialTreasureShowRewardView{"PotentialTreasureShowRewardView"};

/// The page with the small and the large stone. A tap breaks a stone. The player must take its reward before he can
/// break another one.
class PotentialTreasureMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();
  void refreshView() override;

 private:
  const Stones* stones() const;
  void showTime();
  void breakFree();
  void breakLarge();
  void sayNoneLeft();
  // The type is 0 for the small stone and 1 for the large one.
  void breakStone(int type);
  /// Plays the animation of the broken stone, unless the player skips it, and then shows the reward.
  void reveal();
  void leapOnto(const Node& stone);
  void showReward();
  /// Points out the large stone after the player has broken his first small one. This happens only once.
  void pointOut();

  // The prices of breaking the free stone before its time, and of breaking a large one.
  CostWidget *_soonerCost = nullptr, *_largeStoneCost = nullptr;
  // Set from the request until the reward popup closes. It blocks further breaking, freezes the
  // size of the small stone and keeps refreshView from opening a second popup.
  bool _busy = false;
};

class PotentialTreasureShowRewardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  // Taps beside the popup don't close it.
  void onTouchMaskLayer() override {}

 private:
  void refresh();
  /// The text key of a tag for special rewards; "" for others.
  std::string markOf(const Reward& found) const;
  // The obtainType matters for taking: 1 takes the reward doubled, 0 takes it as it is.
  void act(int operation, int obtainType = 0);
  void doubleReward();
  void breakNext();
  const Stones* stones() const;

  // The prices of doubling the reward, and of breaking the next stone.
  CostWidget *_doubleCost = nullptr, *_nextStoneCost = nullptr;
  // While a request is under way, further taps on the buttons send nothing, and synchronized data
  // doesn't redraw the popup.
  bool _awaitsAnswer = false;
};

const Stones* PotentialTreasureMediator::stones() const { return stonesOf(*this); }

void PotentialTreasureMediator::setupView() {
  _soonerCost = &bindWidget<CostWidget>("main.free.btn_soon.cost");
  _largeStoneCost = &bindWidget<CostWidget>("main.pay.btn_break.cost");
  // The stone and both buttons share one handler. breakFree finds out itself whether the stone is
  // ripe or has to be paid for.
  for (const char* path : {"main.free.stone", "main.free.btn_break", "main.free.btn_soon"})
    onTap(path, &PotentialTreasureMediator::breakFree);
  for (const char* path : {"main.pay.stone", "main.pay.btn_break"}) onTap(path, &PotentialTreasureMediator::breakLarge);
  setClickEnv("potentialTreasure.lowSton_btn", "main.free.stone");
  auto& skip = view().child<CheckBox>("main.skip");
  skip.setOn(client().storage().boolean(key(kSkipAnim, client())));
  keep(skip.changed().connect([this](bool on) { client().storage().set(key(kSkipAnim, client()), on); }));
  showWhileHeld("main.btn_info", "main.rules");
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &PotentialTreasureMediator::refreshView);
  every(1, [this] { showTime(); });
  // From now on the red point depends on a ripe small stone alone.
  client().storage().set(key(kSeenTreasure, client()), true);
  refreshView();
  // The wait grows before each call, so the four parts get 0.1, 0.2, 0.3 and 0.4 and come in one
  // after another.
  float wait = 0;
  for (const char* part : {"main.today", "main.free", "main.pay", "main.skip"})
    Movements::slideIn(child(part), {0, -130}, wait += 0.1f);
  notifyWaiting("enter_potential_treasure_activity_view");
}

void PotentialTreasureMediator::refreshView() {
  const Stones* now = stones();
  child("main").setVisible(now != nullptr);
  if (!now) return;
  const Value& today = now->getCurrentConfig();
  setText("main.today.title", text(today["title"].text()));
  Node& goods = child("main.today.goods");
  // This runs again at each synchronization, so the old icons have to go before new ones are
  // added.
  goods.removeChildren();
  get<IconFactory>().fill(goods, world().get<RewardSystem>().getContent(today["reward"].view()), {.size = 68});
  setText("main.today.words",
          text(today["desc"].text(), Value::map({{"chance", today["probability"].number() * 100}})));
  // The count turns to the "bad" style when nothing is left: 2 of 3 is still quiet, 3 of 3 is not.
  const auto count = [&](const char* path, int made, int allowed) {
    setText(path, text("DrawPotential_Broken", Value::map({{"num", made}, {"all", allowed}})));
    view().child<Label>(path).setStyle(Skin::text(made < allowed ? "small quiet" : "small bad"));
  };
  count("main.free.count", now->getFreeDrawTimes(), now->getFreeTotalNum());
  count("main.pay.count", now->getPayDrawTimes(), now->getPayTotalNum());
  _largeStoneCost->setCost(diamonds(now->getPayCostDiamond(), true));
  child("main.pay.btn_break").setVisible(now->hasPayDraw());
  child("main.pay.none").setVisible(!now->hasPayDraw());
  child("main.free.none").setVisible(!now->hasFreeDraw());
  // The waiting time is in seconds and is rounded up to full hours: 7200 gives 2, 7201 gives 3.
  setText("main.rules.text",
          text("DrawPotential_Rule", Value::map({{"freeNum", now->getFreeTotalNum()},
                                                 {"payNum", now->getPayTotalNum()},
                                                 {"cdTime", (now->getFreeCloodsTimes() + 3599) / 3600}})));
  showTime();
  const bool waits = now->getDrawNotObtainType() != Stones::Pending::kNone;
  // Brings back a reward that wasn't taken, for example after the player left the page. During a
  // round reveal does this itself, after the animation, and on a hidden page the popup would cover
  // another tab.
  if (waits && !_busy && ViewNode::of(*this).visible()) showReward();
}

void PotentialTreasureMediator::showTime() {
  const Stones* now = stones();
  if (!now) return;
  const bool ready = now->isFreeReady(), any = now->hasFreeDraw();
  child("main.free.btn_break").setVisible(any && ready);
  child("main.free.btn_soon").setVisible(any && !ready);
  // The time is hidden during the animation of breaking, because the hero lands on its place.
  child("main.free.time").setVisible(any && !ready && !_busy);
  // The small stone grows while the player waits, and its lower edge stays on the mat. During the animation of breaking
  // its size doesn't change.
  const double left = static_cast<double>(now->getFreeEndTime() - world().serverMillis()) / 1000;
  // With a wait of 7200 seconds and 1800 left, grown is 1 - 0.25 = 0.75 and the scale below 0.5 +
  // 0.375 = 0.875. The max prevents a division by zero, and the clamp keeps the scale between 0.5
  // and 1 if the clocks or the data disagree.
  const double grown = ready ? 1 : 1 - left / std::max(now->getFreeCloodsTimes(), 1);
  if (Node& stone = child("main.free.stone"); !_busy) {
    stone.setScale(static_cast<float>(0.5 + 0.5 * std::clamp(grown, 0.0, 1.0)));
    // The centre moves with the scale: at a height of 200 it lies at 121 + 100 = 221 when fully
    // grown and at 121 + 50 = 171 at half size, so the lower edge is at 121 both times.
    placeAt(stone, {150, 121 + stone.size().height / 2 * stone.scale().y});
  }
  // The remaining time and the price belong to a stone that isn't ripe; its label and button are
  // hidden now.
  if (ready) return;
  setText("main.free.time",
          text("DrawPotential_Grows", Value::map({{"time", TimeUtil::formatTime("${HH}:${MM}:${SS}", left)}})));
  _soonerCost->setCost(diamonds(now->getFreeCostDiamond(), true));
}

void PotentialTreasureMediator::breakFree() {
  if (_busy || !stones()) return;
  if (!stones()->hasFreeDraw()) return sayNoneLeft();
  // A ripe stone costs nothing, so it needs neither the check of the diamonds nor the alert.
  if (stones()->isFreeReady()) return breakStone(0);
  const int price = stones()->getFreeCostDiamond();
  if (!canPay(*this, price)) return;
  popup(kAlertView,
        {.content = text("DrawPotential_Sooner", Value::map({{"num", price}})),
         .sureBtn = true,
         .cancelBtn = true,
         .pays = true},
        [this](const AlertAnswer& answer) {
          // Any other response leaves everything as it was, because _busy is set in breakStone and
          // not when the alert opens.
          if (answer.response == AlertResponse::kOK) breakStone(0);
        });
}

void PotentialTreasureMediator::breakLarge() {
  if (_busy || !stones()) return;
  // The hint has done its work with the first tap, even if the stone can't be broken now.
  child("main.pay.hint").setVisible(false);
  if (!stones()->hasPayDraw()) return sayNoneLeft();
  const int price = stones()->getPayCostDiamond();
  if (!canPay(*this, price)) return;
  popup(kAlertView,
        {.content = text("DrawPotential_Sure", Value::map({{"num", price}})),
         .sureBtn = true,
         .cancelBtn = true,
         .pays = true},
        [this](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) breakStone(1);
        });
}

void PotentialTreasureMediator::sayNoneLeft() {
  get<Audio>().play("Se_Ty_Error");
  showTip(text("DrawPotential_Exhaustion"));
}

// Sets _busy before sending, so a second tap can't send another draw. A failure clears it here;
// after a success reveal and showReward take care of it.
void PotentialTreasureMediator::breakStone(int type) {
  _busy = true;
  get<ActivitySystem>().requestDoActivity(Stones::kId,
                                          Value::map({{"doActivityType", Stones::kDraw}, {"drawType", type}}),
                                          bind([this](const Value&) { reveal(); }), bind([this] { _busy = false; }));
}

void PotentialTreasureMediator::reveal() {
  // The player may have opened another tab before the answer came. Then the reward is shown when he comes back.
  if (!ViewNode::of(*this).visible()) return void(_busy = false);
  // Without the animation the popup comes at once. It also does so if the activity has gone; the
  // popup then closes itself in its first refresh.
  if (!stones() || client().storage().boolean(key(kSkipAnim, client()))) return showReward();
  // Set again, because the callback in showReward clears it before it calls reveal for the next
  // large stone.
  _busy = true;
  // Each true is followed by a false when the animation ends, so that listeners can return to
  // their normal state.
  dispatch(EVT_STONE_BREAKS, true);
  // The kind of stone comes from the activity and not from breakStone, because the popup can have
  // broken this one.
  const bool small = stones()->getDrawNotObtainType() == Stones::Pending::kFree;
  Node& stone = child(small ? "main.free.stone" : "main.pay.stone");
  // One wobble takes 0.24 seconds and its angles add up to 0, so the stone stands upright after
  // four of them, at 0.96. That is when the hero of leapOnto lands; squashing and springing back
  // take 0.24 more and end at 1.2, when the reward appears.
  stone.run(sequence({repeat(sequence({rotateBy(0.06f, 7), rotateBy(0.12f, -14), rotateBy(0.06f, 7)}), 4),
                      scaleTo(0.12f, Vec2{1.25f, 0.7f}), scaleTo(0.12f, Vec2{1, 1})}));
  leapOnto(stone);
  // Falls into the squashing, which lasts from 0.96 to 1.08.
  after(1.05f, [this] { get<Audio>().play("Se_Effect_Gem_Break"); });
  after(1.2f, [this] {
    dispatch(EVT_STONE_BREAKS, false);
    showReward();
  });
}

/// Lets the hero jump from the springboard onto the stone, and back once it is broken.
void PotentialTreasureMediator::leapOnto(const Node& stone) {
  constexpr float kSinks = 30;
  const Rect area = stone.worldBounds();
  auto& jumper = view().child<Figure>("main.jumper");
  // The stone and the hero have different parents, so the landing point goes through world
  // coordinates into those of "main". It lies kSinks below the upper edge, and subtracting the
  // hero's position turns it into the offset that jumpBy takes.
  const Vec2 way = child("main").fromWorld({area.center().x, area.top() - kSinks}) - jumper.position();
  jumper.setPose("strike");
  // The 0.96 and 0.24 match the wobbling and the squashing in reveal; change them together. The
  // jump back uses the negated offset and so ends where the hero started.
  jumper.run(sequence({jumpBy(0.96f, way, 120, 1), delay(0.24f), jumpBy(0.4f, way * -1, 60, 1),
                       callWithNode([](Node& landed) { static_cast<Figure&>(landed).setPose("win"); })}));
}

void PotentialTreasureMediator::showReward() {
  // Needed for the call from refreshView, which comes without a running round. Otherwise the next
  // synchronization would open another popup.
  _busy = true;
  popup(kPotentialTreasureShowRewardView, {}, [this](const None&) {
    // Cleared first, because showTime lets the small stone grow and shows its time only when no
    // round is running.
    _busy = false;
    // The player has broken the next large stone in the popup.
    if (stones() && stones()->getDrawNotObtainType() != Stones::Pending::kNone) return reveal();
    showTime();
    pointOut();
  });
}

void PotentialTreasureMediator::pointOut() {
  auto& notes = get<CustomDataSystem>();
  // The role's id is part of the key, so each role gets the hint once.
  const std::string told = client().roleId() + "potentialTreasureGuideTip";
  Node& hint = child("main.pay.hint");
  hint.setVisible(false);
  if (notes.has(PrefixType::kGlobal, told) || !stones()) return;
  // Returns before the note is written, so the hint isn't used up while no small stone has been
  // broken or no large one is left.
  if (stones()->getFreeDrawTimes() == 0 || !stones()->hasPayDraw()) return;
  notes.setValue(PrefixType::kGlobal, told, true);
  hint.setVisible(true).run(repeat(swell(0.6f), 5));
}

const Stones* PotentialTreasureShowRewardMediator::stones() const { return stonesOf(*this); }

void PotentialTreasureShowRewardMediator::enterWithData() {
  _doubleCost = &bindWidget<CostWidget>("main.buttons.btn_double.cost");
  _nextStoneCost = &bindWidget<CostWidget>("main.buttons.btn_more.cost");
  onTap("main.buttons.btn_take", [this] { act(Stones::kTake); });
  onTap("main.buttons.btn_double", &PotentialTreasureShowRewardMediator::doubleReward);
  onTap("main.buttons.btn_more", &PotentialTreasureShowRewardMediator::breakNext);
  // Synchronized data may already say that the reward is gone while the answer is still awaited. A
  // refresh would then close the popup before act has handled the answer.
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) {
    if (!_awaitsAnswer) refresh();
  });
  get<Audio>().play("Se_Alert_New_Reward");
  refresh();
}

void PotentialTreasureShowRewardMediator::refresh() {
  const Stones* now = stones();
  // The reward may be gone: on Mondays the server mails rewards that were not taken.
  if (!now || now->getDrawNotObtainType() == Stones::Pending::kNone) return close();
  const bool large = now->getDrawNotObtainType() == Stones::Pending::kPay;
  child("main.rewards").removeChildren();
  const auto& rewards = world().get<RewardSystem>();
  for (const Reward& reward : now->getRewards()) {
    Node& found = child("main.rewards").add(child("find").clone()).setVisible(true);
    get<IconFactory>().show(found.child<Cell>("icon"), reward, {.showAmount = false});
    auto& name = found.child<Label>("name");
    name.setText(text("DrawPotential_Found",
                      Value::map({{"name", rewards.getName(reward)}, {"num", GameStyle::amountText(reward.amount)}})));
    GameStyle::setQualityText(name, rewards.getQuality(reward));
    const std::string mark = markOf(reward);
    found.child("mark").setVisible(!mark.empty());
    if (!mark.empty()) found.child<Label>("mark.text").setText(text(mark));
  }
  // A reward can be doubled once; after that only taking it or breaking the next stone remains.
  child("main.buttons.btn_double").setVisible(!now->getIsRewardDoubled());
  _doubleCost->setCost(diamonds(now->getDoubleRewardDiamond()));
  child("main.buttons.btn_more").setVisible(large && now->hasPayDraw());
  _nextStoneCost->setCost(diamonds(now->getPayCostDiamond()));
}

// The first list maps reward codes to least amounts, and reaching the amount is enough: with 50 in
// the list, 50 gets the tag and 49 doesn't. The second list holds bare codes and counts for any
// amount. A reward that fits both gets the tag of the first.
std::string PotentialTreasureShowRewardMediator::markOf(const Reward& found) const {
  ConfigReader& config = world().config();
  for (const Value& least : config.constant("DrawCard_Potential_Eu").items())
    if (least.has(found.code) && found.amount >= least[found.code].integer()) return "DrawPotential_Surprise1";
  for (const Value& rare : config.constant("DrawCard_Potential_GL").items())
    if (rare.view() == found.code) return "DrawPotential_Surprise2";
  return {};
}

void PotentialTreasureShowRewardMediator::act(int operation, int obtainType) {
  // Reads the old value and sets the flag in one step, so only the first of two quick taps gets
  // through. Both callbacks clear it again.
  if (std::exchange(_awaitsAnswer, true)) return;
  get<ActivitySystem>().requestDoActivity(
      Stones::kId, Value::map({{"doActivityType", operation}, {"obtainType", obtainType}}),
      bind([this, operation](const Value& answer) {
        _awaitsAnswer = false;
        // After doubling, the popup stays open, because the reward is still to be taken. Taking
        // shows what was received and then closes, while kContinue only closes: the page's
        // callback finds the new stone and reveals it.
        if (operation == Stones::kDouble) return refresh();
        if (operation == Stones::kTake)
          popup(kGetRewardView, {.rewards = readFields<Rewards>(answer["data"]["rewards"]),
                                 .potentialTimes = answer["data"]["inARowTimes"].asInt()});
        close();
      }),
      bind([this] {
        _awaitsAnswer = false;
        // The server may have refused because it has mailed the reward already.
        refresh();
      }));
}

void PotentialTreasureShowRewardMediator::doubleReward() {
  if (!canPay(*this, stones()->getDoubleRewardDiamond())) return;
  // For a small stone, doubling and taking are one request, and the popup closes. For a large one,
  // doubling is a step of its own, so that the player can still choose between taking and breaking
  // the next stone.
  stones()->getDrawNotObtainType() == Stones::Pending::kFree ? act(Stones::kTake, 1) : act(Stones::kDouble);
}

void PotentialTreasureShowRewardMediator::breakNext() {
  if (canPay(*this, stones()->getPayCostDiamond())) act(Stones::kContinue);
}

}  // namespace

bool isPotentialTreasureOpen(Client& client) {
  // The mere presence of the setting closes the feature, whatever its value.
  return client.get<ActivitySystem>().isActivityOpen(Stones::kId) &&
         !client.world().get<GameConfigs>().has("closeDrawPotential");
}

bool hasPotentialTreasureRedPoint(Client& client) {
  const auto* stones = stonesOf(client.get<ActivitySystem>());
  if (!stones || !isPotentialTreasureOpen(client)) return false;
  // A stone that could be broken early for diamonds doesn't count; the point promises something
  // free.
  return !client.storage().boolean(key(kSeenTreasure, client)) || (stones->hasFreeDraw() && stones->isFreeReady());
}

namespace kinds {

void potentialTreasure(Client& client) {
  client.views().add<PotentialTreasureMediator>(kPotentialTreasureView, "asset/ui/PotentialTreasureView.csb");
  client.views().add<PotentialTreasureShowRewardMediator>(kPotentialTreasureShowRewardView,
                                                          "asset/ui/PotentialTreasureShowRewardView.csb");
}

}  // namespace kinds
}  // namespace qel
