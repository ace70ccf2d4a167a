/*
 * Sums up the opened boxes in one popup. enterWithData merges the reward lists into one, picks a
 * single reward for the middle of the star and hands the others to the numbered cells. The first
 * hero takes the middle; without a hero, the first merged reward does. revealedName words the name
 * of that middle reward and is a free function, so that other screens can word it alike.
 */
#include "qel/gameplay/recruit/view/HeroBoxActivityResultMediator.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/widgets/Cell.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/recruit/model/HeroBoxReveal.h"
#include "qel/utils/Audio.h"

namespace qel {

std::string revealedName(const Actor& screen, const Reward& found) {
  World& world = screen.world();
  if (!isHeroReveal(world, found)) return world.get<RewardSystem>().getName(found);
  const std::string name = screen.get<HeroSystem>().getHeroName(getHeroOfReward(world, found)).name;
  if (getRecruitRewardType(world, found) != RecruitRewardType::kHeroConvert) return name;
  return name + " · " + screen.text("HeroBox_Snippets", Value::map({{"count", found.amount}}));
}

void HeroBoxActivityResultMediator::enterWithData(const HeroBoxResult& data) {
  constexpr std::size_t kPlaces = 5;
  const Reward* hero = nullptr;
  Rewards rewards;
  for (const Rewards& box : data.rewardLists)
    for (const Reward& reward : box) {
      // Equal items of several boxes are added up.
      const auto known = std::ranges::find_if(
          rewards, [&](const Reward& other) { return !isHeroReveal(world(), reward) && other.code == reward.code; });
      // A hero never matches an earlier entry: the first one goes to the middle, and further ones
      // keep entries of their own. Items with equal codes grow one entry, so 10, 10 and 5 from
      // three boxes become 25.
      if (known != rewards.end())
        known->amount += reward.amount;
      else if (!hero && isHeroReveal(world(), reward))
        hero = &reward;
      else
        rewards.push_back(reward);
    }
  Node& middle = child("main.star.middle");
  if (hero) {
    auto figure = std::make_unique<Figure>(getHeroOfReward(world(), *hero), 1.08f);
    figure->play("win", true);
    middle.add(std::move(figure)).setTouchable(false).setPosition(5, -102);
    setText("main.name.text", revealedName(*this, *hero));
  } else if (!rewards.empty()) {
    middle.add(get<IconFactory>().createRewardIcon(rewards.front(), {.size = 130})).setPosition(5, 5);
    setText("main.name.text", revealedName(*this, rewards.front()));
    // The middle has taken this reward. It leaves the list only after its icon and name were read,
    // and before the cells are filled, so that it isn't shown twice.
    rewards.erase(rewards.begin());
  }
  for (std::size_t place = 0; place < kPlaces; ++place) {
    auto& cell = view().child<Cell>("main.star.reward_" + std::to_string(place + 1));
    cell.setVisible(place < rewards.size());
    if (place < rewards.size()) get<IconFactory>().show(cell, rewards[place]);
  }
  child("main.rays").run(repeatForever(rotateBy(60, 360)));
  onTap("main.btn_sure", [this] { close(); });
  get<Audio>().play("Se_Alert_New_Reward");
}

}  // namespace qel
