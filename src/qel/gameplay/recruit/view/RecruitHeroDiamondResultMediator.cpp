/*
 * Plays the result of a draw card by card and then offers another draw. showDraw deals the cards
 * face down, turnNext and turn call each other through timers until the last card is open, and
 * finish brings up the tips, the price and the buttons. _busy is true from showDraw to finish;
 * meanwhile it blocks leaving, drawing again and switching to another draw. A further draw doesn't
 * return here directly: it arrives with the synchronization of the player, which starts showDraw
 * again.
 */
#include "qel/gameplay/recruit/view/RecruitHeroDiamondResultMediator.h"

#include <utility>

#include "engine/Action.h"
#include "engine/Device.h"
#include "engine/Layout.h"
#include "engine/Stage.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Sprite.h"
#include "legs/GameConfigs.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PriceGuard.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/recruit/Recruit.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/recruit/view/DrawPriceWidget.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/share/api.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {
namespace {

// Seconds from one dealt card to the next.
constexpr float kDealInterval = 0.05f;
// Seconds for half a turn of a card.
constexpr float kHalfTurn = 0.11f;
// Seconds that a rare card trembles before it turns.
constexpr float kTremble = 0.7f;

}  // namespace

void RecruitHeroDiamondResultMediator::enterWithData(const ShowDraw& data) {
  // Rewards handed in get the serial 0, which keeps finish() from marking them as seen. Without
  // rewards the last draw known to Recruit is shown, with its own serial.
  _draw = data.rewards.empty() ? Recruit(world()).lastDraw() : Recruit::LastDraw{0, data.recruitId, data.rewards};
  _wasLeft = data.wasLeft;
  _price = &bindWidget<DrawPriceWidget>("rebuy_btn.cost");
  const auto pool = Recruit(world()).pool(_draw.poolId);
  std::vector<std::string> purse{pool["Coupon"].text(), pool["Currency"].text()};
  std::erase(purse, "");
  bindWidget<TopInfoWidget>("purse", {.currencyInfo = std::move(purse)});
  onTap("sure_btn", &RecruitHeroDiamondResultMediator::onBack);
  onTap("rebuy_btn", &RecruitHeroDiamondResultMediator::onClickAgain);
  onTap("btn_share", [this] {
    get<Audio>().play("Se_Click_Common_1");
    child("btn_share").setVisible(false);
    get<ShareSystem>().openShareView(ShareId::kNewHero, {.heroId = newHero(), .isNewHero = true});
  });
  child("rays").run(repeatForever(rotateBy(60, 360)));
  child("buttons_panel").setVisible(false);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) {
    refreshPrice();
    // The pending timers read _draw by index, so it must not be replaced while cards are still
    // turning. The price may change at any time.
    if (_busy) return;
    if (get<RecruitDraws>().hasUnseenDraw()) return showDraw(Recruit(world()).lastDraw());
    // The day may have ended the activity that has promised something here.
    showTips();
  });
}

// The cards are dealt only here and not in enterWithData, which just prepares the view and hides
// the buttons.
void RecruitHeroDiamondResultMediator::didFinishLaunching() { showDraw(_draw); }

void RecruitHeroDiamondResultMediator::showDraw(Recruit::LastDraw draw) {
  _draw = std::move(draw);
  _busy = true;
  _turned = 0;
  // Further draws show their number, because two draws may bring the same.
  const bool isFirst = ++_drawsShown == 1;
  // The first draw has a label only if it was left over from before. The second draw shows the
  // number 2, the third 3.
  child("which").setVisible(!isFirst || _wasLeft);
  setText("which.call",
          isFirst ? text("Recruit_WasLeft") : text("Recruit_CallNum", Value::map({{"num", _drawsShown}})));
  Movements::dropIn(child("which"));
  child("buttons_panel").setVisible(false);
  dealCards();
  get<Audio>().play("Se_Effect_Card_1");
  // Waits until the last card has been dealt and had 0.35 seconds to land. Ten cards take 0.35 +
  // 10 * 0.05 = 0.85 seconds, a single one 0.4.
  after(0.35f + kDealInterval * static_cast<float>(_draw.rewards.size()), [this] { turnNext(); });
}

void RecruitHeroDiamondResultMediator::dealCards() {
  Node& cards = child("cards");
  cards.removeChildren();
  // The lights belong to the cards of the previous draw and lie in a node of their own, so
  // removing the cards doesn't remove them.
  child("lights").removeChildren();
  cards.setScale(_draw.rewards.size() == 1 ? 1.5f : 1.0f);
  for (const Reward& reward : _draw.rewards) {
    Node& card = cards.add(child("drawn").clone());
    card.setVisible(true);
    fillFront(card.child("front"), reward, DrawnCard::of(world(), reward));
  }
  // The cards need their places from the layout before dropIn moves them.
  qel::adjustLayout(view());
  float wait = 0;
  // The wait grows before each call, so the first card starts after 0.05 seconds and the tenth
  // after 0.5.
  for (const auto& card : cards.children()) Movements::dropIn(*card, wait += kDealInterval);
}

// Fills the front while the card still lies face down. Heroes and things have separate parts, of
// which one is visible. The note under them tells the pieces for a hero drawn again, or how many
// pieces the player holds, and is hidden when there is nothing to tell.
void RecruitHeroDiamondResultMediator::fillFront(Node& front, const Reward& reward, const DrawnCard& drawn) {
  front.child("hero").setVisible(drawn.showsHero());
  front.child("thing").setVisible(!drawn.showsHero());
  std::string note;
  if (drawn.showsHero()) {
    showHeroCard(client(), front.child("hero"), {.id = drawn.heroId});
    // The rarer the hero, the warmer the colour of his card.
    front.child<Cell>("hero.paper").setQuality(drawn.rarity - 8);
    front.child("hero.stars").setVisible(drawn.kind == DrawnCard::Kind::Hero);
    if (drawn.kind == DrawnCard::Kind::HeroAgain) {
      note = text("RecruitResult_Text2", Value::map({{"piecesCount", reward.amount}}));
      front.child<Sprite>("note.piece")
          .setPicture(get<IconFactory>().createPic(HeroGrowth(world()).composeCost(drawn.heroId).id));
    }
  } else {
    const RewardSystem& rewards = world().get<RewardSystem>();
    get<IconFactory>().show(front.child<Cell>("icon"), reward);
    auto& name = front.child<Label>("thing.name");
    name.setText(rewards.getName(reward));
    GameStyle::setQualityText(name, rewards.getQuality(reward));
    const bool arePieces = drawn.kind == DrawnCard::Kind::Pieces;
    front.child<Label>("thing.rare").setText(arePieces ? text("Rarity_" + std::to_string(drawn.rarity)) : "");
    auto& filled = front.child<Bar>("thing.filled");
    filled.setVisible(drawn.needed > 0);
    // The test also keeps the division from a needed amount of 0. Holding 30 of 80 fills the bar
    // to 37.5 percent.
    if (drawn.needed > 0) filled.setPercent(100 * static_cast<float>(drawn.held) / static_cast<float>(drawn.needed));
    // With no amount needed, the note is the held number alone, without a slash.
    if (arePieces)
      note = drawn.needed > 0 ? GameStyle::amountText(drawn.held) + " / " + GameStyle::amountText(drawn.needed)
                              : GameStyle::amountText(drawn.held);
  }
  front.child("note").setVisible(!note.empty());
  front.child("note.piece").setVisible(drawn.kind == DrawnCard::Kind::HeroAgain);
  front.child<Label>("note.text").setText(note);
}

// One link in a chain: each call opens one card, and turn() arranges the next call. Exactly one
// call must follow each card; with two, cards would open in parallel and finish() would run twice.
void RecruitHeroDiamondResultMediator::turnNext() {
  if (_turned >= _draw.rewards.size()) return finish();
  // Counted up before the animation starts, so the next call takes the next card. The place goes
  // along by value into the timers.
  const std::size_t place = _turned++;
  const DrawnCard drawn = DrawnCard::of(world(), _draw.rewards[place]);
  if (!drawn.isRare()) return turn(place, drawn);
  // A rare card trembles before it turns.
  Node& card = *child("cards").children()[place];
  card.run(scaleTo(kTremble, 1.16f).eased(Ease::inQuad));
  card.run(rock(12, 5).atSpeed(0.7f));
  // Lights lie behind all cards, because they would hide other cards.
  Node& lights = child("lights");
  Node& light = lights.add(child("light").clone());
  light.setVisible(true);
  // The layout has to run first; afterwards it leaves the light where code puts it.
  qel::adjustLayout(view());
  light.setPosition(lights.fromWorld(card.worldBounds().center())).setScale(0);
  // The light grows to the scale of the cards, which is 1.5 for a single card and 1 otherwise, so
  // that it fits the card in front of it.
  light.run(scaleTo(kTremble, child("cards").scale().x).eased(Ease::outBack));
  get<Audio>().play("Se_Effect_Card_2");
  after(kTremble, [this, place, drawn] { turn(place, drawn); });
}

void RecruitHeroDiamondResultMediator::turn(std::size_t place, const DrawnCard& drawn) {
  Node& card = *child("cards").children()[place];
  Node& front = card.child("front");
  // The turn is faked by width. The back shrinks to nothing in 0.11 seconds and hides, and then
  // the front appears at width 0 and widens for another 0.11. Both times must be the same, or
  // there would be a gap or an overlap in the middle.
  card.child("back").run(sequence({scaleTo(kHalfTurn, Vec2{0, 1}), hide()}));
  front.setScale(Vec2{0, 1});
  front.run(sequence({delay(kHalfTurn), show(), scaleTo(kHalfTurn, Vec2{1, 1}).eased(Ease::outBack)}));
  // Brings a rare card back from the 1.16 of its trembling once the turn is over. For other cards
  // this changes nothing.
  card.run(sequence({delay(2 * kHalfTurn), scaleTo(0.14f, 1)}));
  get<Audio>().play("Se_Alert_Card_Turn");
  // A thing lets the next card turn right after its own turn of 0.22 seconds.
  if (!drawn.showsHero()) return after(2 * kHalfTurn, [this] { turnNext(); });
  animateHeroCard(client(), front.child("hero"));
  // A hero is seen on the card for a second before the hero view opens. The chain goes on only
  // from the callback of that view, 0.4 seconds later, so the other cards wait for the player.
  // _draw is still the same then, because _busy holds.
  after(1, [this, place] {
    push(kRecruitShowHeroView, {.heroData = _draw.rewards[place],
                                .callback = bind([this] { after(0.4f, [this] { turnNext(); }); }),
                                .shownAgain = true});
  });
}

void RecruitHeroDiamondResultMediator::finish() {
  _busy = false;
  // Ignores taps for a moment, so that the player sees the rewards before he draws again.
  client().stage().protect(view());
  // Only a draw that came from Recruit has a serial above 0; rewards that were handed in have
  // nothing to mark.
  if (_draw.serial > 0) get<RecruitDraws>().markSeen();
  showTips();
  refreshPrice();
  child("btn_share")
      .setVisible(!newHero().empty() && !world().get<GameConfigs>().has("closeShareBtn") &&
                  get<ShareSystem>().isOffered(ShareId::kNewHero, newHero()));
  // Sharing has a reward only where the device can save a picture.
  child("btn_share.reward")
      .setVisible(world().get<Player>().getLeftShareRewardTimes() > 0 && Device::canSaveScreenshot());
  Node& buttons = child("buttons_panel");
  buttons.setVisible(true);
  // The buttons need their final places before slideIn moves them, and they are laid out after
  // being made visible.
  qel::adjustLayout(view());
  Movements::slideIn(buttons, {0, -60});
  notifyWaiting("recruit_result_done");
}

// Gives an id only for a draw of one card that brought a hero of the kind Hero, not HeroAgain. An
// empty result keeps the share button hidden.
std::string RecruitHeroDiamondResultMediator::newHero() const {
  if (_draw.rewards.size() != 1) return {};
  const DrawnCard drawn = DrawnCard::of(world(), _draw.rewards.front());
  return drawn.kind == DrawnCard::Kind::Hero ? drawn.heroId : std::string();
}

// Speaks only of a single card with pieces that can be put to use. The text depends on whether the
// player has the hero: the pieces then make a star, otherwise the hero. The space at the end
// separates it from the next tip in showTips.
std::string RecruitHeroDiamondResultMediator::useOfPieces() const {
  if (_draw.rewards.size() != 1) return {};
  const DrawnCard drawn = DrawnCard::of(world(), _draw.rewards.front());
  if (drawn.kind != DrawnCard::Kind::Pieces || drawn.needed == 0) return {};
  const bool owned = world().get<HeroList>().hasHero(drawn.heroId);
  return text(owned ? "RecruitResult_MakeStar" : "RecruitResult_MakeHero",
              Value::map({{"num", drawn.needed}, {"name", text(drawn.heroId + "_Name")}})) +
         " ";
}

/// Tells what the cards are good for, and what the pool promises next.
void RecruitHeroDiamondResultMediator::showTips() {
  const Value& also = Recruit(world()).pool(_draw.poolId)["NormalReward"].at(0);
  // The pool's extra reward comes once per card, so an amount of 2 in a draw of ten is told as 20.
  // If the pool has no such reward, these words are made but not used.
  const Value words = Value::map({{"itemName", world().get<RewardSystem>().getName({.code = also["code"].text()})},
                                  {"itemCount", also["amount"].integer() * static_cast<int>(_draw.rewards.size())}});
  const std::string tips = useOfPieces() + (also.isNull() ? "" : text("RecruitGoldResult_Text3", words) + " ") +
                           get<RecruitDraws>().promiseText(_draw.poolId);
  child("said").setVisible(!tips.empty());
  setText("said.tips", tips);
}

void RecruitHeroDiamondResultMediator::refreshPrice() {
  const Amounts costs = get<RecruitDraws>().price(_draw.poolId).costs;
  // Empty costs mean a free draw. The flag is never cleared, so one free offer counts for as long
  // as this screen is open.
  _wasFree |= costs.empty();
  // A player who goes on tapping expects to pay as for the last draw. So after a free draw no button with a price
  // appears, and after a draw for coupons the button moves aside when it costs another currency.
  const bool endsFree = _wasFree && !costs.empty();
  // costs.back() may be read only if there are costs, so that test comes first. A price in the
  // pool's coupon doesn't count as money here.
  const bool takesMoney = !costs.empty() && costs.back().id != Recruit(world()).pool(_draw.poolId)["Coupon"].text();
  child("rebuy_btn").setVisible(get<RecruitDraws>().isOpen(_draw.poolId) && !endsFree);
  child("kept").setVisible(takesMoney);
  _price->show(costs);
  PriceGuard::cover(client(), view().child<Button>("rebuy_btn")).setBefore(get<RecruitDraws>().lastPrice());
  setText("rebuy_btn.what", costs.empty() ? get<RecruitDraws>().freeDrawText(_draw.poolId) : text("Recruit_Again"));
}

void RecruitHeroDiamondResultMediator::onBack() {
  // While cards are turning, the way back is closed, because the timers still work on this view.
  if (!_busy) dismiss();
}

void RecruitHeroDiamondResultMediator::onClickAgain() {
  // Taps during the animation are dropped and not stored, so one tap can't start a draw on top of
  // a running one.
  if (!_busy) get<RecruitDraws>().draw(_draw.poolId);
}

}  // namespace qel
