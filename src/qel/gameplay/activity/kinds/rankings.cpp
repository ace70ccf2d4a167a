#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/BattleValueActivity.h"
#include "qel/gameplay/activity/model/RankActivity.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/rank/api.h"

namespace qel {
namespace {

constexpr Popup<OpenActivity> kActivityRankView{"ActivityRankView"};
constexpr Popup<OpenActivity> kBattleValueView{"BattleValueView"};

/// What the popup shows of a RankActivity or a BattleValueActivity.
struct Standing {
  struct Prize {
    double score = 0;
    // The lowest place that gets the prize; 0 for any place.
    int within = 0;
    std::string reward;
  };
  // Sorted by score, the highest first.
  std::vector<Prize> prizes;
  // The number of the highest prize that the player has reached, from 1; 0 for none.
  int reached = 0;
  // The player's own score.
  double score = 0;
  // Server ms when the ranking closes.
  std::int64_t closes = 0;
};

Standing standingOf(const BaseActivity& activity) {
  Standing now;
  if (const auto* ranking = dynamic_cast<const RankActivity*>(&activity)) {
    for (const RankActivity::Tier& tier : ranking->getTaskRewardList())
      now.prizes.push_back({tier.score, tier.rank, tier.reward});
    now.reached = ranking->getTaskDoneIndex(), now.score = ranking->getRankScore(),
    now.closes = ranking->getCloseTime();
  } else if (const auto* teams = dynamic_cast<const BattleValueActivity*>(&activity)) {
    for (const BattleValueActivity::Tier& tier : teams->getTaskList())
      now.prizes.push_back({tier.target, tier.rank.value_or(0), tier.reward});
    now.reached = teams->getTaskDoneIndex();
    now.score = teams->getCurCombat();
    now.closes = teams->getCloseTime();
  }
  return now;
}

/// The popup of a ranking that runs for some days: the prizes for scores and places, and the player's own score.
class ActivityRankMediator : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;
  void enterWithData(const OpenActivity& data);

 private:
  void refresh() override;
  std::int64_t closes() const override;
  void addPrize(const std::string& goal, std::string_view rewardId, bool reached);
};

void ActivityRankMediator::enterWithData(const OpenActivity& data) {
  if (!begin(data)) return;
  onTap("main.own.btn_rank", [this] {
    const BaseActivity& shown = *activity();
    push(kSubRankView, {.type = shown.getNeedRankType().value_or(0),
                        .subId = shown.getRunId(),
                        .title = world().config().row<ActivityRow>(_id).title,
                        .value = shown.getActivityConfig()["title"].text()});
  });
  refresh();
  // Asks for new data, because the places of other players have changed, too.
  _system.requestActicityById(_id);
}

std::int64_t ActivityRankMediator::closes() const { return standingOf(*activity()).closes; }

void ActivityRankMediator::refresh() {
  const Standing now = standingOf(*activity());
  const Value& settings = activity()->getActivityConfig();
  const std::string unit = text(settings["title"].text());
  setText("main.own.score", unit + ": " + GameStyle::amountText(static_cast<std::int64_t>(now.score)));
  view().child<ScrollView>("main.list").content().removeChildren();
  int place = 0;
  for (const Standing::Prize& prize : now.prizes) {
    const Value words = Value::map({{"value", unit},
                                    {"num", GameStyle::amountText(static_cast<std::int64_t>(prize.score))},
                                    {"rank", prize.within}});
    addPrize(text(prize.within > 0 ? "Activity_RankWithin" : "Activity_RankScore", words), prize.reward,
             ++place == now.reached);
  }
  // Neighbouring places with the same prize share a line.
  const Value& places = settings["rank"];
  for (std::size_t first = 0; first < places.size();) {
    std::size_t last = first;
    while (last + 1 < places.size() && places.at(last + 1).view() == places.at(first).view()) ++last;
    addPrize(text(first == last ? "Activity_RankPlace" : "Activity_RankPlaces",
                  Value::map({{"from", first + 1}, {"to", last + 1}})),
             places.at(first).view(), false);
    first = last + 1;
  }
}

void ActivityRankMediator::addPrize(const std::string& goal, std::string_view rewardId, bool reached) {
  Node& row = view().child<ScrollView>("main.list").content().add(child("prize").clone());
  row.setVisible(true);
  row.child<Label>("goal").setText(goal);
  get<IconFactory>().fill(row.child("rewards"), world().get<RewardSystem>().getContent(rewardId), {.size = 60});
  row.child("reached").setVisible(reached);
}

}  // namespace

namespace kinds {

void rankings(Client& client) {
  ViewRegistry& views = client.views();
  views.add<ActivityRankMediator>(kActivityRankView, "asset/ui/ActivityRankView.csb", {"Act_Rank_Star"});
  views.add<ActivityRankMediator>(kBattleValueView, "asset/ui/ActivityRankView.csb", {"Act_Strongest"});
  client.get<ActivityPages>().add("RANK", kActivityRankView);
  client.get<ActivityPages>().add("BATTLEVALUE", kBattleValueView);
}

}  // namespace kinds
}  // namespace qel
