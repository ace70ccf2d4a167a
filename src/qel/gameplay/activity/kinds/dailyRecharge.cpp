#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/DailyRechargeNewActivity.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/RewardBoxView.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/soul/HeroSoulItem.h"
#include "qel/gameplay/recharge/api.h"
#include "qel/utils/Movements.h"

namespace qel {
namespace {

constexpr View<OpenActivity> kDailyRechargeActivityNewView{"DailyRechargeActivityNewView"};

/// The screen of DailyRechargeNewActivity. The picture is a street with a door for each day's reward, and a satchel
/// with the free reward of the day.
class DailyRechargeNewActivityMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  void enterWithData(const OpenActivity& data);

 private:
  void refresh() override;
  void showTime() override { setText("Panel_time.left", timeLeft()); }
  void showToday();
  void showStreet();
  void showSouls();
  void startBubble();
  void slideIn();
  void openDoor(int day);
  void openSatchel();
  const DailyRechargeNewActivity& days() const { return activityAs<DailyRechargeNewActivity>(); }
  int _bubbleSecond = 0;
};

void DailyRechargeNewActivityMediator::enterWithData(const OpenActivity& data) {
  if (!begin<DailyRechargeNewActivity>(data)) return;
  showTopInfo(*this, activity()->getTitle(), {CurrencyIdKind::kDiamond});
  auto hero = std::make_unique<Figure>(days().getShowHeroId(), 1.9f);
  hero->setPose("cast");
  child("main.Node_hero").add(std::move(hero)).setTouchable(false);
  setText("main.banner.Text_rewardName", text(days().getShowTitle()));
  onTap("main.pay.recharge_btn", [this] { get<RechargeAndVipSystem>().enter(); });
  onTap("main.pay.get_btn", [this] { actForReward(DailyRechargeNewActivity::kTakeDayReward); });
  onTap("main.street.Panel_surprise", &DailyRechargeNewActivityMediator::openSatchel);
  showWhileHeld("main.Button_herosoul", "main.Panel_soulInfo");
  showSouls();
  startBubble();
  refresh();
  slideIn();
}

/// Slides the parts of the screen in when it opens.
void DailyRechargeNewActivityMediator::slideIn() {
  Movements::slideIn(child("main.street"), {0, -120});
  Movements::slideIn(child("main.Node_hero"), {-280, 0}, 0.13f);
  Movements::slideIn(child("main.Button_herosoul"), {-280, 0}, 0.13f);
  Movements::slideIn(child("main.banner"), {0, 125}, 0.2f);
  Movements::slideIn(child("main.Panel_todayreward"), {0, 125}, 0.3f);
  Movements::slideIn(child("main.pay"), {280, 0}, 0.3f);
}

void DailyRechargeNewActivityMediator::refresh() {
  if (!days().getTodayTask()) return;
  showToday();
  showStreet();
  const bool free = days().isFreeGiftReady();
  for (const char* part : {"full", "free", "ready"})
    child(std::string("main.street.Panel_surprise.") + part).setVisible(free);
  child("main.street.Panel_surprise.empty").setVisible(!free);
}

void DailyRechargeNewActivityMediator::showToday() {
  const ActivityTask& today = *days().getTodayTask();
  const auto& value = today.getTaskValueList().at(0);
  const auto paid = static_cast<std::int64_t>(value.currentValue);
  const auto missing = static_cast<std::int64_t>(value.targetValue) - paid;
  const ActivityTaskStatus status = today.getStatus();
  Node& goods = child("main.Panel_todayreward.goods");
  goods.removeChildren();
  get<IconFactory>().fill(goods, world().get<RewardSystem>().getContent(today.getReward()), {.size = 104});
  const auto place = static_cast<std::size_t>(days().getCurTaskIndex());
  setText("main.Panel_todayreward.Panel_price.Text_num", activity()->getActivityConfig()["valueList"].at(place).text());
  child("main.pay.recharge_btn").setVisible(status == ActivityTaskStatus::kUnfinish);
  child("main.pay.get_btn").setVisible(status == ActivityTaskStatus::kFinishNotGet);
  child("main.pay.Image_done").setVisible(status == ActivityTaskStatus::kGet);
  // What is paid above today's target counts for the next days, as long as one of them has an unfinished task.
  bool countsAhead = false;
  for (int day = days().getCurTaskIndex() + 1; day < static_cast<int>(days().getTaskList().size()); ++day)
    if (const ActivityTask* task = days().getTaskOf(day))
      countsAhead |= task->getStatus() == ActivityTaskStatus::kUnfinish;
  setText("main.pay.ahead", (countsAhead ? text("DailyCharge_Ahead") + " " : "") + text("DailyCharge_Letter"));
  const bool last = place + 1 == days().getTaskList().size();
  setText("main.pay.paid", status == ActivityTaskStatus::kGet ? text(last ? "DailyCharge_UI6" : "DailyCharge_UI5")
                           : status == ActivityTaskStatus::kFinishNotGet
                               ? text("DailyCharge_UI4")
                               : text("DailyCharge_UI3", Value::map({{"num1", paid}, {"num2", missing}})));
  setText("main.Panel_qipao.Text_tips",
          status == ActivityTaskStatus::kUnfinish
              ? text("DailyCharge_UI11", Value::map({{"num", missing}}))
              : text(status == ActivityTaskStatus::kGet ? "DailyCharge_UI13" : "DailyCharge_UI12"));
}

void DailyRechargeNewActivityMediator::showStreet() {
  Node& street = child("main.street.listview");
  street.removeChildren();
  const Value& settings = activity()->getActivityConfig();
  std::size_t shown = 0;
  for (int day = 0; day < static_cast<int>(days().getTaskList().size()); ++day) {
    Node& door = street.add(child("Panel_gift").clone()).setVisible(true);
    const int today = days().getCurTaskIndex();
    const ActivityTask* task = days().getTaskOf(day);
    const bool taken = task && task->getStatus() == ActivityTaskStatus::kGet;
    door.child("glow").setVisible(day == today && !taken);
    door.child("done").setVisible(day < today || taken);
    door.child("today").setVisible(day == today && !taken);
    door.child("later").setVisible(day > today && !taken);
    for (const char* part : {"boximg", "Image_done"}) door.child(part).setVisible(taken);
    door.child<Label>("text").setText(text("DailyChargeNew_Days", Value::map({{"num", day + 1}})));
    const bool preview = settings["showPosition"].at(static_cast<std::size_t>(day)).integer() == 1;
    door.child("tips").setVisible(preview && !taken);
    if (preview) {
      std::string picture = settings["showReward"].at(shown++).text();
      door.child<Sprite>("tips.picture").setPicture(get<IconFactory>().createPic(picture.substr(0, picture.find('.'))));
    }
    onTap(door, [this, day] { openDoor(day); });
  }
}

/// Claims the reward of a day if it is today's and paid for. Otherwise shows a popup about that reward.
void DailyRechargeNewActivityMediator::openDoor(int day) {
  const ActivityTask* task = days().getTaskOf(day);
  if (!task) return;
  const bool taken = task->getStatus() == ActivityTaskStatus::kGet;
  const int today = days().getCurTaskIndex();
  const bool paid = task->getStatus() == ActivityTaskStatus::kFinishNotGet;
  if (paid && day == today) return actForReward(DailyRechargeNewActivity::kTakeDayReward);
  popup(kRewardBoxView, {.title = text("DailyChargeNew_Days", Value::map({{"num", day + 1}})),
                         .desc = text(!paid         ? "DailyCharge_UI7"
                                      : day > today ? "DailyCharge_PaidAhead"
                                                    : "DailyCharge_PaidBefore",
                                      Value::map({{"num", day + 1}})),
                         .rewards = world().get<RewardSystem>().getContent(task->getReward()),
                         .state = taken ? RewardBox::State::kReceived : RewardBox::State::kClosed});
}

void DailyRechargeNewActivityMediator::openSatchel() {
  popup(kRewardBoxView,
        {.title = activity()->getTitle(),
         .desc = text("DailyCharge_UI8"),
         .rewards = world().get<RewardSystem>().getContent(days().getDailyFreeReward()),
         .state = days().isFreeGiftReady() ? RewardBox::State::kReady : RewardBox::State::kReceived},
        [this](const RewardBoxAnswer& answer) {
          if (answer.claim) actForReward(DailyRechargeNewActivity::kTakeFreeGift);
        });
}

/// Lists the souls that suit the hero who is shown on the screen.
void DailyRechargeNewActivityMediator::showSouls() {
  ConfigReader& config = world().config();
  const Value& souls = config.row<"HeroSoulRecommend">(days().getShowHeroId())["HeroSoul"];
  child("main.Button_herosoul").setVisible(souls.size() > 0);
  setText(
      "main.Button_herosoul.whom",
      text("DailyCharge_Shadows", Value::map({{"hero", get<HeroSystem>().getHeroName(days().getShowHeroId()).name}})));
  for (const Value& id : souls.items()) {
    Node& row = child("main.Panel_soulInfo").add(child("soul").clone()).setVisible(true);
    const HeroSoulItem soul(world(), id.text());
    const Reward shown{.type = RewardType::kBattleSoul, .code = soul.getId()};
    row.child("icon").add(get<IconFactory>().createRewardIcon(shown, {.showAmount = false, .tips = false, .size = 64}));
    row.child<Label>("name").setText(soul.getName());
    GameStyle::setQualityText(row.child<Label>("name"), world().get<RewardSystem>().getQuality(shown));
    row.child<Label>("desc").setText(soul.getSkill().getDesc(soul.getAttrLevel()));
  }
}

/// Shows the speech bubble for some seconds, hides it for some, and so on.
void DailyRechargeNewActivityMediator::startBubble() {
  const auto popUp = [this](float wait) {
    child("main.Panel_qipao").setScale(0).run(sequence({delay(wait), scaleTo(0.2f, 1).eased(Ease::outBack)}));
  };
  // The first time the speech bubble waits until all parts of the screen have slid in.
  popUp(0.6f);
  every(1, [this, popUp] {
    const auto speaks = world().config().constant("DailyChargeBubbleDuration").asInt();
    const auto quiet = world().config().constant("DailyChargeBubbleGap").asInt();
    _bubbleSecond = (_bubbleSecond + 1) % std::max(speaks + quiet, 1);
    child("main.Panel_qipao").setVisible(_bubbleSecond < speaks);
    if (_bubbleSecond == 0) popUp(0);
  });
}

}  // namespace

namespace kinds {

void dailyRecharge(Client& client) {
  client.views().add<DailyRechargeNewActivityMediator>(kDailyRechargeActivityNewView,
                                                       "asset/ui/DailyRechargeActivityNewView.csb", {"Act_Turns"});
  client.get<ActivityPages>().add("DAILYCHARGENEW", kDailyRechargeActivityNewView);
}

}  // namespace kinds
}  // namespace qel
