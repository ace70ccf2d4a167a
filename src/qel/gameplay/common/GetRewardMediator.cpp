/*
 * Plays the reward popup as a chain of delayed steps. `enterWithData` merges the rewards, fits and
 * unfolds the card, and then shows a head frame, a golden egg or pages of rewards. On a page,
 * `showNext` adds one entry and arranges its own next call: after a short delay, or when the
 * screen or popup for a special reward calls back. `_first` marks where the page starts and
 * `_shown` how far it has come; both also decide the layout. The button turns the pages and closes
 * the popup after the last one.
 */
#include "qel/gameplay/common/GetRewardMediator.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {
// The size of the player's head in a new frame.
constexpr float kPortrait = 76;
}  // namespace

void GetRewardMediator::enterWithData(const GetReward& data) {
  _data = data;
  // Equal rewards become one with the sum of their amounts.
  _data.rewards = RewardSystem::mergeRewards({data.rewards});
  const bool nothing = data.rewards.empty() && data.frameId.empty() && data.eggData.uiType == 0;
  // This return leaves the button without its handler, so the popup has to close by itself.
  if (nothing) return after(0, [this] { close(); });

  setText("main.ribbon.title", data.title.empty() ? text("Reward_Title") : data.title);
  // A new head frame comes with an empty list, which says nothing about heroes.
  const bool onlyHeroes = !data.rewards.empty() && std::ranges::all_of(data.rewards, [](const Reward& reward) {
    return reward.type == RewardType::kHero;
  });
  std::string desc = !data.desc.empty() ? data.desc : text(onlyHeroes ? "Reward_People" : "HeroReborn_UI20");
  if (data.potentialTimes >= 2)
    desc = text("DrawPotential_OpenTime", Value::map({{"num", data.potentialTimes}})) + " " + desc;
  setText("main.card.desc", desc);
  fitCard();
  onTap("main.btn_ok", &GetRewardMediator::onClickOk);
  setClickEnv("getReward.btnOk", "main.btn_ok");
  unfold();
  // The wait is longer than the 0.26 seconds in which `unfold` opens the card, so the first entry
  // appears on an open card. The order of the tests matters: a head frame goes before an egg, and
  // an egg before the pages.
  after(0.3f, [this] {
    if (!_data.frameId.empty()) return showHeadFrame();
    if (_data.eggData.uiType != 0) return showGoldenEgg();
    showPage();
  });
  after(0.7f, [this] { notifyWaiting("enter_get_reward_view"); });
}

/// Makes the card as wide as the rewards need, with its two doors at the sides.
void GetRewardMediator::fitCard() {
  // A card narrower than kNarrowest has no room for the title.
  constexpr float kNarrowest = 420, kEntry = 128, kSides = 44, kDoor = 31;
  // Two rows need half as many columns, rounded up. Seven rewards stand four across, which makes
  // the card 4 * 128 + 44 = 556 wide. Two rewards would need only 300 and get 420.
  const std::size_t across = inRows() ? (onPage() + 1) / 2 : onPage();
  const float width = std::max(kNarrowest, static_cast<float>(across) * kEntry + kSides);
  qel::adjustLayout(view());
  Node& card = child("main.card");
  card.setSize({width, card.size().height});
  Node& burst = child("main.burst");
  burst.setSize({width + 370, burst.size().height});
  // The doors are placed from the middle and not from where they stand now, so this method can run
  // again for each page.
  const float middle = child("main").size().width / 2;
  child("main.door_left").setPosition(middle - width / 2 - kDoor, child("main.door_left").position().y);
  child("main.door_right").setPosition(middle + width / 2 + kDoor, child("main.door_right").position().y);
}

// The movements overlap: card and ribbon open until 0.26 seconds, the doors from 0.12 to 0.32, and
// the button from 0.4 to 0.62. The doors and the button get the scale 0 before their delay, or
// they would be seen waiting at full size.
void GetRewardMediator::unfold() {
  get<Audio>().play("Se_Alert_New_Reward");
  Node& burst = child("main.burst");
  burst.setScale(0.6f).setRotation(-12);
  burst.run(together({scaleTo(0.26f, 1).eased(Ease::outBack), rotateTo(0.26f, 0).eased(Ease::outBack)}));
  for (const char* path : {"main.card", "main.ribbon"}) {
    Node& node = child(path);
    node.setScale(Vec2{0, 1});
    node.run(scaleTo(0.26f, Vec2{1, 1}).eased(Ease::outBack));
  }
  // The doors of the card stand open at its sides, seen from the front.
  for (const float side : {-1.0f, 1.0f}) {
    Node& door = child(side < 0 ? "main.door_left" : "main.door_right");
    door.setSkew({0, side * 8});
    door.setScale(Vec2{0, 1});
    door.run(sequence({delay(0.12f), scaleTo(0.2f, Vec2{1, 1}).eased(Ease::outBack)}));
  }
  Node& button = child("main.btn_ok");
  button.setScale(0);
  button.run(sequence({delay(0.4f), scaleTo(0.22f, 1).eased(Ease::outBack)}));
}

void GetRewardMediator::showPage() {
  ++_pageNumber;
  _shown = 0;
  // All three rows are emptied because the next page may use others: after ten rewards in two
  // rows, a last page with three stands in the single row.
  for (const char* row : {"icons", "rows.upper", "rows.lower"}) child("main.card." + std::string(row)).removeChildren();
  setText("main.btn_ok", text(isLastPage() ? "Reward_Claim" : "Common_Next"));
  showNext();
}

void GetRewardMediator::showNext() {
  const std::size_t place = _first + _shown;
  if (_shown == kPerPage || place >= _data.rewards.size()) return;
  // This has to come before `addEntry`, because `row` and the tilt of the entry take `_shown` as
  // the number of the entry being added, counted from 1.
  ++_shown;
  const Reward& reward = _data.rewards[place];
  const RewardSystem& rewards = world().get<RewardSystem>();

  Node& entry = addEntry(rewards.getName(reward), rewards.getQuality(reward));
  Cell& cell = entry.child<Cell>("icon");
  get<IconFactory>().show(cell, reward);
  const bool soul =
      reward.type == RewardType::kHeroSoul || reward.sourceType == static_cast<int>(RewardType::kHeroSoul);
  const bool doubled = _data.doubleRate > 1 && !soul;
  // The mark has room for one text, so for a surprise that is also multiplied, "surprise" wins
  // over the factor.
  entry.child("mark").setVisible(doubled || reward.isSurprise);
  entry.child<Label>("mark.text")
      .setText(reward.isSurprise ? text("Reward_Surprise") : "×" + numberText(_data.doubleRate));
  // The amount moves into the line that says what the reward was turned into, so the count on the
  // cell is emptied.
  if (!reward.targetItemId.empty()) {
    const Reward target{.code = reward.targetItemId};
    cell.setCount("");
    entry.child<Label>("name").setText(
        text("Reward_TurnedInto", Value::map({{"num", reward.amount}, {"itemname", rewards.getName(target)}})));
  }

  // When the screen of a new hero closes, the popup may show another page by now, or may be closed.
  const std::function<void()> next = bind([this, round = _pageNumber] {
    if (round == _pageNumber) showNext();
  });
  const bool hero = reward.type == RewardType::kHero || (reward.type == RewardType::kItem && !reward.heroId.empty());
  const bool frame =
      reward.type == RewardType::kHeadFrame || reward.sourceType == static_cast<int>(RewardType::kHeadFrame);
  if (hero) {
    // `resumeWithData` reads this flag, so the hero's screen has to run the callback before this
    // popup resumes. Otherwise the popup would close on its last page.
    const auto seen = bind([this, next] {
      _isBelowNewHero = true;
      next();
    });
    return push(kRecruitShowHeroView, {reward, seen, true});
  }
  if (frame) return popup(kGetHeroCardFrameRewardView, {reward, next});
  after(0.07f, next);
}

// Uses the same rounding as `fitCard`: of seven rewards, the first four go into the upper row and
// the other three into the lower one.
Node& GetRewardMediator::row() {
  if (!inRows()) return child("main.card.icons");
  return child(_shown <= (onPage() + 1) / 2 ? "main.card.rows.upper" : "main.card.rows.lower");
}

Node& GetRewardMediator::addEntry(std::string_view name, int quality) {
  Node& entry = row().add(child(inRows() ? "small_entry" : "reward_entry").clone());
  entry.setVisible(true);
  entry.child<Label>("name").setText(name);
  GameStyle::setQualityText(entry.child<Label>("name"), quality);
  entry.child<Cell>("icon").setQuality(quality);
  qel::adjustLayout(view());
  entry.setScale(0).setRotation(-8);
  entry.run(scaleTo(0.22f, 1).eased(Ease::outBack));
  entry.run(rotateTo(0.22f, _shown % 2 ? -1.5f : 1.5f).eased(Ease::outBack));
  return entry;
}

// `_shown` stays 0 here. With an empty list of rewards `onPage` is 0 as well, so the frame gets
// the single row and the large entry.
void GetRewardMediator::showHeadFrame() {
  const auto frame = world().config().row<"Frame">(_data.frameId);
  Node& entry = addEntry(frame.has("Name") ? text(frame["Name"].text()) : _data.frameId, 5);
  // The frame is shown around the player's own head.
  Node& cell = entry.child("icon");
  auto portrait = get<IconFactory>().createPlayerIcon(world().get<Player>().getHeadId(), kPortrait, _data.frameId);
  cell.add(std::move(portrait)).setPosition(cell.size().width / 2, cell.size().height / 2);
}

void GetRewardMediator::showGoldenEgg() {
  Node& egg = child("main.card.icons").add(child("egg_entry").clone()).setVisible(true);
  const bool opened = _data.eggData.uiType == 2;
  egg.child("closed").setVisible(!opened);
  egg.child("opened").setVisible(opened);
  egg.child("highest").setVisible(_data.eggData.isHighest);
  egg.child<Label>("name").setText(text("GoldenEggDiamond_UI11", Value::map({{"num", _data.eggData.eggRate}})));
  // `front` below needs at least one reward, so without one the part with the winnings is hidden
  // and the method ends.
  if (_data.rewards.empty()) return egg.child("won").setVisible(false), void();
  const Reward& reward = _data.rewards.front();
  egg.child<Sprite>("won.picture").setPicture(get<IconFactory>().createPic(reward.code));
  egg.child<Label>("won.amount").setText(GameStyle::amountText(reward.amount));
}

void GetRewardMediator::onClickOk() {
  if (isLastPage()) return close();
  // Moves on before `fitCard` and `showPage`, which measure the page from `_first`. With 23
  // rewards it goes from 0 to 10 to 20, where the next tap closes. The test above keeps it below
  // the number of rewards, so the unsigned subtraction in `onPage` can't wrap around.
  _first += kPerPage;
  protect();
  fitCard();
  showPage();
}

/// Closes the popup when the player comes back from another screen, where he may have spent the reward. After the
/// screen of a new hero the popup stays open.
void GetRewardMediator::resumeWithData(const Payload&) {
  // The exchange stands first so that the flag is cleared on every return, even when more pages
  // follow. One hero's screen thus excuses only one return.
  if (!std::exchange(_isBelowNewHero, false) && isLastPage()) close();
}

void GetRewardMediator::willBeClosed(Payload&) {
  notifyWaiting("close_getReward_view");
  dispatch(EVT_ARENA_GETSEASONREWARDSCUESS);
  // A frame can come by itself in `frameId` or as one of the rewards, so both places are looked
  // through.
  if (!_data.frameId.empty()) dispatch(EVT_HEAD_FRAME_SEEN, _data.frameId);
  for (const Reward& reward : _data.rewards)
    if (reward.type == RewardType::kHeadFrame) dispatch(EVT_HEAD_FRAME_SEEN, reward.code);
  if (_data.eggData.isHighest) dispatch(EVT_REFRESH_ALLGOLDEGGS);
}

}  // namespace qel
