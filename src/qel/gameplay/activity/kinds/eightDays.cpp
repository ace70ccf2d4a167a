#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/widgets/Label.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/LoginActivity.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/RewardBoxView.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/eventpoints/api.h"
#include "qel/gameplay/hero/api.h"

namespace qel {
namespace {

constexpr View<OpenActivity> kEightDayLoginView{"EightDayLoginView"};
/// Opens the popup about the hero of the last day.
struct LastDayHero {
  std::string heroId;
};
constexpr Popup<LastDayHero> kTobrineShowUpView{"TobrineShowUpView"};

/// The key in CustomDataSystem for whether the player has seen the popup about the hero of the last day.
constexpr const char* kSeen = "mirendapailian";

/// Gives a balloon, or the empty skin of one, the colour of its day.
void setColour(Node& balloon, int day) {
  constexpr int kSkins = 5;
  for (int skin = 1; skin <= kSkins; ++skin)
    balloon.child("skin" + std::to_string(skin)).setVisible(day % kSkins + 1 == skin);
}

/// The screen of LoginActivity. Each day's reward hangs on a balloon, which comes within reach on that day. The reward
/// of the last day is a hero in a large balloon.
class EightDayLoginMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  void enterWithData(const OpenActivity& data);
  void onBack() override;

 private:
  void refresh() override;
  void addBalloon(const LoginActivity::Day& day, int place);
  Rewards rewardsOf(const LoginActivity::Day& day) const;
  void tapDay(const LoginActivity::Day& day);
  void claim(int day);
  std::string heroOfLastDay() const;
  /// On the first day shows a popup about the hero of the last day, until the first reward was taken. Then runs `then`.
  void showTobrine(std::function<void()> then);

  const LoginActivity& login() const { return activityAs<LoginActivity>(); }
};

void EightDayLoginMediator::enterWithData(const OpenActivity& data) {
  if (!begin<LoginActivity>(data)) return;
  showTopInfo(*this, activity()->getTitle());
  onTap("scenery.btn_get", [this] {
    if (const auto* next = login().getNext()) claim(next->day);
  });
  if (const std::string hero = heroOfLastDay(); !hero.empty()) {
    Node& basket = child("scenery.last.guest");
    basket.make<Figure>(hero, 0.98f).setTouchable(false).setPosition(basket.size().width / 2, 0);
  }
  onTap("scenery.last", [this] { tapDay(login().getList().back()); });
  refresh();
  get<EventPointsSystem>().showEventPoints(*this, "EightDayView");
}

/// The hero among the rewards of the last day; "" for none.
std::string EightDayLoginMediator::heroOfLastDay() const {
  if (login().getList().empty()) return {};
  for (const Reward& reward : world().get<RewardSystem>().getContent(login().getList().back().reward))
    if (reward.type == RewardType::kHero) return reward.code;
  return {};
}

void EightDayLoginMediator::refresh() {
  for (const char* row : {"scenery.taken", "scenery.balloons"}) child(row).removeChildren();
  const auto& days = login().getList();
  int place = 0;
  for (const LoginActivity::Day& day : days) {
    if (day.state == ActivityTaskStatus::kGet) {
      Node& skin = child("scenery.taken").add(child("limp").clone()).setVisible(true);
      setColour(skin, day.day);
      skin.child<Label>("day").setText(std::to_string(day.day));
      onTap(skin, [this, day] { tapDay(day); });
    } else if (&day != &days.back()) {
      addBalloon(day, place++);
    }
  }
  if (!days.empty()) {
    child("scenery.last").setVisible(days.back().state != ActivityTaskStatus::kGet);
    setText("scenery.last.day", std::to_string(days.back().day));
  }
  // The row of empty balloons grows to the right with each reward that was taken. So the button moves to the right, and
  // the text with the rule, which stands below the row, is hidden.
  constexpr float kFirst = 404, kSkin = 94, kHalf = 180;
  const auto taken = static_cast<float>(child("scenery.taken").children().size());
  placeAt(child("scenery.btn_get"), {std::max(kFirst, kHalf + kSkin * taken), 84});
  child("scenery.rule").setVisible(taken < 3);
  child("scenery.btn_get").setVisible(login().getNext() != nullptr);
}

Rewards EightDayLoginMediator::rewardsOf(const LoginActivity::Day& day) const {
  const RewardSystem& rewards = world().get<RewardSystem>();
  const Rewards all = rewards.getContent(day.reward);
  return day.state == ActivityTaskStatus::kGet ? all : rewards.withoutOwnedHeroes(all);
}

/// Hangs up a balloon, the higher the more days the player has to wait for its reward.
void EightDayLoginMediator::addBalloon(const LoginActivity::Day& day, int place) {
  constexpr float kLeft = 372, kStep = 79, kWithinReach = 236;
  // Days until the player can take the reward.
  const int daysLeft = day.day - login().getLoginDays();
  const float height =
      daysLeft <= 0 ? kWithinReach : std::min(kWithinReach + 84 + 30 * static_cast<float>(daysLeft), 500.0f);
  Node& balloon = child("scenery.balloons").add(child("balloon").clone()).setVisible(true);
  placeAt(balloon, {kLeft + kStep * static_cast<float>(place), height});
  setColour(balloon, day.day);
  balloon.child("glow").setVisible(login().isClaimable(day));
  balloon.child<Label>("day").setText(std::to_string(day.day));
  const Rewards rewards = rewardsOf(day);
  auto& present = balloon.child<Cell>("reward");
  if (!rewards.empty()) get<IconFactory>().show(present, rewards[0], {.tips = false});
  present.setChosen(login().isClaimable(day));
  const float pace = 1.4f + 0.1f * static_cast<float>(day.day);
  balloon.run(
      repeatForever(sequence({moveBy(pace, {0, 7}).eased(Ease::sine), moveBy(pace, {0, -7}).eased(Ease::sine)})));
  onTap(balloon, [this, day] { tapDay(day); });
}

/// Claims the reward of a day if it is ready. Otherwise shows what the reward is, and when it comes.
void EightDayLoginMediator::tapDay(const LoginActivity::Day& day) {
  if (login().isClaimable(day)) return claim(day.day);
  const Rewards rewards = rewardsOf(day);
  const bool taken = day.state == ActivityTaskStatus::kGet;
  if (!taken && !rewards.empty() && rewards[0].type == RewardType::kHero)
    return popup(kNewHeroView, {.heroId = rewards[0].code,
                                .arrivalText = text("EightDays_HeroComes", Value::map({{"num", day.day}}))});
  popup(
      kRewardBoxView,
      {.title = text("EightDays_Day", Value::map({{"num", day.day}})),
       .desc = taken ? std::string() : text("EightDays_Comes", Value::map({{"num", day.day - login().getLoginDays()}})),
       .rewards = rewards,
       .state = taken ? RewardBox::State::kReceived : RewardBox::State::kClosed});
}

void EightDayLoginMediator::claim(int day) {
  act(BaseActivity::kClaim, Value::map({{"targetDay", day}}), [this](const Value& answer) {
    popup(kGetRewardView, {.rewards = readFields<Rewards>(answer["data"]["rewards"])},
          [this](const None&) { showTobrine({}); });
  });
}

void EightDayLoginMediator::onBack() {
  showTobrine([this] { leave(); });
}

void EightDayLoginMediator::showTobrine(std::function<void()> then) {
  auto& notes = get<CustomDataSystem>();
  const std::string hero = activity() ? heroOfLastDay() : std::string();
  // A player who has this hero already gets pieces instead, and must not be promised the hero.
  const bool first = !hero.empty() && login().getLoginDays() == 1 && !world().get<HeroList>().hasHero(hero);
  if (!first || notes.has(PrefixType::kGlobal, kSeen)) {
    if (then) then();
    return;
  }
  if (login().getList().front().state == ActivityTaskStatus::kGet) notes.setValue(PrefixType::kGlobal, kSeen, true);
  popup(kTobrineShowUpView, {hero}, [then = std::move(then)](const None&) {
    if (then) then();
  });
}

class TobrineShowUpMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const LastDayHero& data) {
    child("main.guest").make<Figure>(data.heroId, 1.6f).setTouchable(false);
    setText("main.words.name", text(data.heroId + "_Name"));
  }
};

}  // namespace

namespace kinds {

void eightDays(Client& client) {
  client.views().add<EightDayLoginMediator>(kEightDayLoginView, "asset/ui/EightDayLoginView.csb", {"EightDaysCheckIn"});
  client.views().add<TobrineShowUpMediator>(kTobrineShowUpView, "asset/ui/TobrineShowUpView.csb", {"H035"});
  client.get<ActivityPages>().add("EightDaysCheckIn", kEightDayLoginView);
}

}  // namespace kinds
}  // namespace qel
